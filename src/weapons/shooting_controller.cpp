/*
 * Turns the player's trigger into shots, grenade throws and handcuffing. OnFrame looks at the held
 * weapon and passes control to one of three paths: PullTrigger for guns, ChargeGrenade for hand
 * grenades and HandcuffStep for handcuffs; when the trigger is let go, it ends whichever of them
 * is under way. Shots are rays from the camera, and what they hit goes to GameManager as a list.
 * The paths share lastShotTime as their common clock, while a grenadeCharge or handcuffProgress
 * above 0 marks an action that has begun.
 */
#include "weapons/shooting_controller.h"

#include "characters/ai_character.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/tags.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "engine/time.h"
#include "engine/ui.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/mp_client_positions_update.h"
#include "multiplayer/multiplayer.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "player/fp_camera_look.h"
#include "player/game_manager.h"
#include "player/the_player.h"
#include "ui/objectives_ui.h"
#include "ui/weaps_stats_ui.h"
#include "weapons/grenade.h"
#include "weapons/impact_effects.h"
#include "weapons/taser_wire.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"
#include "world/pool_manager.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr float ImpactSeconds = 0.9f;
constexpr std::size_t PassSurface = 1, PushSurface = 3; // among the impact effects
constexpr int ShotgunPellets = 6;
constexpr float LeastKick = 2, LeastShotgunKick = 10, MostKick = 200;
constexpr float LauncherForce = 4, AtOnce = 10;        // metres within which a launched grenade explodes on the wall
constexpr float LeastCharge = 0.6f, FullCharge = 2.5f; // seconds, and the force of the throw
constexpr float HandcuffSeconds = 4;

}

void ShootingController::OnCreated() {
    if (!Instance) Instance = this;
}

void ShootingController::OnStart() {
    weapsManager = Get<WeapsManager>();
    weapsAnimations = Get<WeapsAnimations>();
    cameraLook = Get<FP_CameraLook>();
    if (!audioSource) audioSource = Get<SoundSource>();
    // Rays pass through these layers, so neither the player's own helpers nor the network
    // colliders stop a shot.
    shotLayerMask =
        AllLayers & ~Bits(layer::VehicleColliderFC, layer::PlayerPosition, layer::IgnoreRaycast, layer::MpCharCollider);
    // Fills the pools in advance, so that a shot merely has to place an effect that already
    // exists.
    for (const std::shared_ptr<ImpactEffects> &effects : bulletImpactEffects)
        for (Ref<SelfDisable> &slot : effects->pool)
            slot = effects->effect.Copy(nullptr, Zero, NoRotation, &Object().Scene()).Get<SelfDisable>();
}

void ShootingController::OnEnabled() { CleanWeapon(); }

void ShootingController::OnDisabled() {
    HideSniperScope();
    // A grenade that was being charged is not thrown.
    grenadeCharge = 0;
    if (handcuffProgress > 0) StopHandcuffing(); // he gets into a car instead
    if (crosshit) crosshit->SetEnabled(false);   // its fading ends here
    if (crosshair) crosshair->Object().SetLocalScale(One);
    Tell(&ObjectivesUI::HideGrenadeDistance);
}

bool ShootingController::Shoot() const { return shotButton && shotButton->IsPressed(); }
bool ShootingController::Reload() const { return reloadButton && reloadButton->OnRelease(); }

/// Once a frame: fire, stop firing, or reload.
void ShootingController::OnFrame() {
    WeaponInfo *weapon = weapsManager ? weapsManager->CurrentWeapon() : nullptr;
    // A reload blocks the trigger, except with a shotgun, whose shells go in one by one and which
    // may be interrupted.
    const bool firing = weapon && Shoot() && weapsManager->CanShoot() && !(reloading && !weapon->isShotgun);
    if (!firing) {
        // Ends one action a frame. ReleaseGrenade may need several frames, and it is called again
        // as long as the charge is above 0.
        if (shooting)
            StopShooting();
        else if (grenadeCharge > 0)
            ReleaseGrenade();
        else if (handcuffProgress > 0)
            StopHandcuffing();
    } else if (reloading) {
        // Asks the reload to end; the shot itself has to wait for a later frame.
        stopShotgunReload = true;
        return;
    } else if (weapon->isGrenade) {
        ChargeGrenade(*weapon);
    } else if (weapon->isHandcuffs) {
        HandcuffStep(*weapon);
    } else {
        PullTrigger(*weapon);
    }
    if (Reload() && weapon && CanReload(*weapon)) StartReload();
}

void ShootingController::PullTrigger(WeaponInfo &weapon) {
    if (Time::Now() - lastShotTime <= weapon.fireRate || weapon.ammo < 0) return;
    // While he holds on, shots are due between two frames, and the next one counts from there
    const float due = lastShotTime + weapon.fireRate;
    // With the last shot at 1.00, a fireRate of 0.10 and a frame of 0.03 at 1.12, the shot was due
    // at 1.10, after the previous frame at 1.09. It counts as 1.10, so the next is due at 1.20 and
    // not 1.22. After a longer pause the present time counts, so that no shots pile up.
    lastShotTime = due > Time::Now() - Time::Delta() ? due : Time::Now();
    // The time is already noted, so the click of an empty weapon keeps to the fire rate as well.
    if (weapon.ammo == 0) {
        StopShooting();
        if (Setting(BoolSetting::Sound) && weapon.emptySound) audioSource->PlayOnce(weapon.emptySound);
        if (weapon.GetReserveAmmo() >= 1) StartReload();
        return;
    }
    weapon.AdjustAmmo(-1);
    ShowAmmo(weapon);
    weapsAnimations->ShotWeapon();
    if (Setting(BoolSetting::Sound)) audioSource->PlayOneOf(weapon.shotSounds);
    if (Setting(BoolSetting::Sound) && weapon.actionSound && weapon.ammo > 0)
        Start(PlayClipDelayed(weapon.actionSound, 0.3f));
    if (weapon.muzzleFlash) weapon.muzzleFlash->Play();
    // Other weapons lose the scope with the shot, while the sniper rifle keeps it.
    if (ScopeActive() && weapon.weapIndex != weapon::Sniper) HideSniperScope();
    FireWeapon(weapon);
    // Marks continuous fire, which OnFrame ends with StopShooting. A single shot has nothing to
    // end.
    if (!weapon.singleShot) shooting = true;
}

void ShootingController::StopShooting() {
    // The weapon may be gone by now, but the end of the shooting is noted and sent all the same.
    const WeaponInfo *weapon = weapsManager->CurrentWeapon();
    if (weapon && !weapon->singleShot && weapon->muzzleFlash) weapon->muzzleFlash->StopEmitting();
    shooting = false;
    if (Online()) MPClient::Instance->SendShootingInfo(false, {}, {}, true);
}

/// One shot with all its pellets, from the middle of the view.
void ShootingController::FireWeapon(WeaponInfo &weapon) {
    const Vec3 eye = weapsCamera->Position();
    Vec3 direction = weapsCamera->ForwardAxis();
    std::vector<Hit> results(weapon.isShotgun ? ShotgunPellets : 1);
    float side = -1;
    for (Hit &result : results) {
        // Called for each pellet, so a shotgun kicks six times. Its recoil counts as at least 10,
        // that of other weapons as at least 2.
        ApplyRecoil(Clamp(weapon.recoil, weapon.isShotgun ? LeastShotgunKick : LeastKick, MostKick));
        if (weapon.isShotgun) { // the pellets wander from one another
            const auto spread = [&] { return Random::Shared().Real(0, 0.003f * weapon.recoil); };
            const float x = spread() * side, y = spread() * -side, z = spread() * side;
            // The change adds up from pellet to pellet, while the alternating side pulls the
            // direction back. A recoil of 20 shifts each axis by up to 0.06 before normalizing.
            direction = Normalized(direction + Vec3(x, y, z));
            side = -side;
        }
        result = CastShot(eye, direction, weapon, true);
        // CastShot has dealt with a hit already. What follows is for a shot into the air: the
        // grenade still flies, and the wire is drawn to its full reach.
        if (result) continue;
        if (weapon.projectileType == ProjectileType::GunGrenade) LaunchGrenade();
        if (weapon.projectileType == ProjectileType::TaserWire)
            DeployWire(
                weapon, (weapon.muzzleFlash ? weapon.muzzleFlash->Position() : eye) + direction * weapon.reachDistance);
    }

    if (Online()) {
        for (Hit &result : results) {
            if (!result || (result.Object().Tag() != tag::Character && result.Object().Tag() != tag::Car)) continue;
            // Looks back from the target to the eye. If something other than the player lies
            // between, it takes the hit in the target's place.
            if (const Hit between = Physics::Line(result.point, eye, shotLayerMask);
                between && between.Object().Tag() != tag::Player)
                result = between;
        }
    }
    std::vector<TargetHitInfo> hits;
    // A launched grenade does its harm when it explodes, so the list stays empty for it. For the
    // other weapons a miss still gets a blank entry, which keeps one entry for each pellet.
    if (weapon.projectileType != ProjectileType::GunGrenade) {
        for (const Hit &result : results) {
            TargetHitInfo &hit = hits.emplace_back();
            if (!result) continue;
            hit.transform = result.Object();
            hit.point = result.point;
            hit.damage = weapon.damage;
            hit.force = GameManager::Instance->CalculateDamageForce(nullptr);
        }
    }
    GameManager::Instance->OnPlayerShoot(hits);
}

// Sends one ray and shows what it does where it lands. mayPass is false on the second call, so a
// shot goes through one surface at most, and the hit behind that surface is the one returned.
Hit ShootingController::CastShot(Vec3 origin, Vec3 direction, WeaponInfo &weapon, bool mayPass) {
    const Hit hit = Physics::Ray(origin, direction, weapon.reachDistance, shotLayerMask);
    if (!hit) return hit;
    const std::size_t count = bulletImpactEffects.size();
    if (weapon.projectileType == ProjectileType::GunGrenade) {
        // A grenade from the pool explodes on a near wall without flying at all. From 10 metres on
        // it is launched and finds its own way.
        if (hit.distance < AtOnce)
            PoolManager::Instance->GetFreeGunGrenade().Explode(hit.point);
        else
            LaunchGrenade();
        return hit;
    }
    if (weapon.projectileType == ProjectileType::TaserWire) {
        // The last two entries of the list are no ordinary surfaces: the one before the last
        // belongs to the wire, the last serves when no tag fits.
        if (count >= 2) bulletImpactEffects[count - 2]->Spawn(hit.point, ImpactSeconds);
        DeployWire(weapon, hit.point);
        return hit;
    }
    if (count == 0) return hit;
    std::size_t surface = count - 1;
    // Leaves out those two: of six entries, 0 to 3 are compared by tag, and 5 is the fallback. The
    // first match wins.
    for (std::size_t i = 0; i + 2 < count; ++i) {
        if (bulletImpactEffects[i]->SurfaceTag != hit.Object().Tag()) continue;
        surface = i;
        break;
    }
    bulletImpactEffects[surface]->Spawn(hit.point, ImpactSeconds);
    if (surface == PassSurface && mayPass)
        return CastShot(hit.point + direction * 0.001f, direction, weapon,
            false); // from just behind the surface, so as not to hit it again
    // Not everything with this surface has a body that can be pushed.
    if (surface == PushSurface && hit.collider->GetBody())
        hit.collider->GetBody()->AddForce(GameManager::Instance->Player->ForwardAxis() * 150.0f);
    return hit;
}

void ShootingController::LaunchGrenade() {
    const Vec3 forward = weapsCamera->ForwardAxis();
    // Starts 1.5 metres ahead of the camera, clear of the player.
    PoolManager::Instance->GetFreeGunGrenade().LocalThrow(
        weapsCamera->Position() + forward * 1.5f, weapsCamera->Angles(), forward, LauncherForce);
}

void ShootingController::DeployWire(WeaponInfo &weapon, Vec3 end) {
    // A weapon without a muzzle flash has no known muzzle, so the wire starts at the camera.
    PoolManager::Instance->GetFreeTaserWire().Deploy(
        weapon.muzzleFlash ? weapon.muzzleFlash->Position() : weapsCamera->Position(), end);
}

// Crosshair and recoil

void ShootingController::ApplyRecoil(float kick) {
    // For a kick of 10 the spread becomes 2, and the routine started below cuts it to 1. That
    // makes most 11, so the view jumps 5.5 to 11 sideways and 11 to 22 upwards.
    crosshairSpread = 0.2f * kick;
    crosshairRoutine.Stop();
    Start(crosshairRoutine, ShrinkCrosshair()); // limits the spread at once
    const float most = Clamp(crosshairSpread + kick, LeastKick, MostKick);
    const Vec2 random = Random::Shared().InCircle() * most;
    // Limits the size apart from the sign, so the kick goes to either side but is never too small
    // to notice.
    const float across = std::copysign(Clamp(std::abs(random.x), most / 2, most), random.x);
    if (cameraLook) cameraLook->SetRecoil({across, 2 * Clamp(std::abs(random.y), most / 2, most)});
}

Routine ShootingController::ShrinkCrosshair() {
    crosshairSpread = Clamp01(crosshairSpread);
    while (crosshair && crosshairSpread > 0) {
        crosshair->Object().SetLocalScale(One * (1 + crosshairSpread));
        co_await Seconds(0.05f);
        // Takes 5 percent off the whole scale each time: 2, 1.9, 1.805 and so on. From the full
        // spread it takes 14 rounds, about 0.7 seconds, to get back to normal size.
        crosshairSpread -= (crosshairSpread + 1) * 0.05f;
    }
    if (crosshair) crosshair->Object().SetLocalScale(One);
}

void ShootingController::ShowHitCrosshair() {
    // A new hit starts the fading over; two routines would fight over the opacity.
    hitCrosshairRoutine.Stop();
    Start(hitCrosshairRoutine, FadeHitCrosshair());
}

Routine ShootingController::FadeHitCrosshair() {
    if (!crosshit) co_return;
    crosshit->SetEnabled(true);
    // Fades out in steps of a tenth, over about half a second.
    for (float opacity = 1; opacity >= 0; opacity -= 0.1f) {
        crosshit->color = colors::White.WithAlpha(opacity);
        co_await Seconds(0.05f);
    }
    crosshit->SetEnabled(false);
}

// Hand grenades: charged while held, thrown on release

void ShootingController::ChargeGrenade(WeaponInfo &weapon) {
    // A charge above 0 means that the swing has begun, so the ammunition and the fire rate are
    // tested just at the start.
    if (grenadeCharge > 0) {
        grenadeCharge += Time::Delta();
    } else if (Time::Now() - lastShotTime > weapon.fireRate && weapon.ammo > 0) {
        weapsAnimations->ShotGrenade();
        if (Setting(BoolSetting::Sound) && !weapon.shotSounds.empty()) audioSource->PlayOnce(weapon.shotSounds.front());
        grenadeCharge = Time::Delta();
    }
    // The display is full after 2.5 seconds. The charge may grow beyond that, and ThrowHeldGrenade
    // limits the force.
    if (grenadeCharge > 0) Tell(&ObjectivesUI::ShowGrenadeDistance, grenadeCharge / FullCharge);
}

void ShootingController::ReleaseGrenade() {
    Tell(&ObjectivesUI::ShowGrenadeDistance, grenadeCharge / FullCharge);
    // A short tap goes on charging after the release: let go at 0.2 seconds, the grenade leaves
    // about 0.4 seconds later.
    if (grenadeCharge < LeastCharge) {
        grenadeCharge += Time::Delta();
        return;
    }
    // Set to 0 at once, or OnFrame would come back for a second throw.
    const float charge = std::exchange(grenadeCharge, 0.0f);
    WeaponInfo *weapon = weapsManager->CurrentWeapon();
    // He may have changed the weapon while the charge was still growing; then nothing is thrown.
    if (!weapon || !weapon->isGrenade) {
        Tell(&ObjectivesUI::HideGrenadeDistance);
        return;
    }
    lastShotTime = Time::Now();
    weapon->AdjustAmmo(-1);
    if (Alone()) PlayerData::Instance->UpdateWeaponsData(Number(player::Team())); // others store when loaded
    ShowAmmo(*weapon);
    weapsAnimations->ThrowGrenade();
    if (Setting(BoolSetting::Sound) && weapon->shotSounds.size() > 1) audioSource->PlayOnce(weapon->shotSounds[1]);
    Start(ThrowHeldGrenade(charge));
}

Routine ShootingController::ThrowHeldGrenade(float force) {
    co_await Seconds(0.1f);
    // Looked up again after the wait, since the weapon may have changed in that tenth of a second.
    const Ref<WeaponInfo> weapon = weapsManager->CurrentWeapon();
    Tell(&ObjectivesUI::HideGrenadeDistance);
    if (!weapon || (weapon->weapIndex != weapon::Grenade && weapon->weapIndex != weapon::StunGrenade)) co_return;
    Ref<Grenade> grenade = weapon->weapIndex == weapon::StunGrenade ? PoolManager::Instance->GetFreeStunGrenade()
                                                                    : PoolManager::Instance->GetFreeGrenade();
    // The grenade starts a little to the right of the eye, so the direction runs from the hand to
    // the point in the middle of the view. With nothing within 30 metres, straight ahead will do.
    const Vec3 hand = weapsCamera->Position() + weapsCamera->RightAxis() * 0.1f;
    const Hit aim = Physics::Ray(weapsCamera->Position(), weapsCamera->ForwardAxis(), 30, shotLayerMask);
    grenade->LocalThrow(
        hand, aim ? Normalized(aim.point - hand) : weapsCamera->ForwardAxis(), Clamp(force, LeastCharge, FullCharge));

    co_await Seconds(MPClientPositionsUpdate::positionsUpdateRate);
    if (Alone())
        GameManager::Instance->OnPlayerShoot({});
    else if (Online() && grenade)
        MPClient::Instance->SendGrenadeThrowInfo(*grenade);
    co_await Seconds(0.35f);
    // Puts the empty weapon away, unless he has picked another or is about to.
    const bool stillHeld = weapon && weapsManager->CurrentWeapon() == weapon.Get() && !weapsManager->changingWeapon;
    if (stillHeld && weapon->ammo < 1) weapsManager->SelectWeapon(0);
}

// Handcuffs: the same suspect must stay in the middle of the view

void ShootingController::ShowHandcuffing(float share) {
    Tell(&ObjectivesUI::MPShowBasicLoading, "HANDCUFFING", share, GameColors::Instance->copBlue);
}

/// He kneels down, and the view passes over him: it counts as if he still stood.
bool ShootingController::StillFaces(const CharacterInfo &suspect, float reach) const {
    constexpr float Standing = 1.8f, Wide = 0.45f;
    const Vec3 eye = weapsCamera->Position(), ahead = weapsCamera->ForwardAxis();
    const float flat = std::hypot(ahead.x, ahead.z), far = glm::dot(Flat(suspect.Position() - eye), Flat(ahead));
    // Looking almost straight up or down would make the division below blow up, and somebody
    // behind him does not count.
    if (flat < 0.1f || far <= 0) return false;
    // The point on the line of sight that is level with the suspect, seen from above. With a
    // horizontal part of 0.6 and the suspect 1.2 metres ahead, far is 0.72, and 0.72 / 0.36 puts
    // the point 2 metres along the view.
    const Vec3 beside = eye + ahead * (far / (flat * flat));
    const float height = beside.y - suspect.Position().y;
    // Near enough means within 0.45 metres of him seen from above, and between his feet and the
    // height of a standing man.
    return Distance(beside, eye) < reach + Wide && Distance(Flat(beside), Flat(suspect.Position())) < Wide &&
           height > 0 && height < Standing;
}

void ShootingController::HandcuffStep(WeaponInfo &weapon) {
    // Moves the display on in each frame, although the suspect is checked just once per fireRate.
    // Online the bar runs on at the last known rate until new word comes; offline the time itself
    // is the progress.
    const auto advance = [&] {
        if (handcuffProgress <= 0) return;
        if (Online()) {
            handcuffShown += Time::Delta() * handcuffRate / weapon.fireRate;
            ShowHandcuffing(handcuffShown);
        } else {
            handcuffProgress += Time::Delta();
            ShowHandcuffing(handcuffProgress / HandcuffSeconds);
        }
    };
    advance();
    if (Time::Now() - lastShotTime <= weapon.fireRate) return;
    lastShotTime = Time::Now();

    const Hit hit =
        Physics::Ray(weapsCamera->Position(), weapsCamera->ForwardAxis(), weapon.reachDistance, shotLayerMask);
    CharacterInfo *suspect = hit && hit.Object().Tag() == tag::Character ? hit.Object().Get<CharacterInfo>() : nullptr;
    // The ray may miss a kneeling suspect. What it hits instead limits the reach, so a wall well
    // in front of him still ends the handcuffing.
    if (!suspect && handcuffTarget && StillFaces(*handcuffTarget, hit ? hit.distance : weapon.reachDistance))
        suspect = handcuffTarget.Get();
    if (!suspect || (suspect->animations && suspect->animations->IsHandcuffed()) ||
        !GameManager::Instance->CanHandcuffCharacter(suspect)) {
        StopHandcuffing();
        return;
    }
    if (!Online() && handcuffTarget != suspect) handcuffProgress = 0; // somebody else: from the beginning
    handcuffTarget = suspect;

    if (Online()) {
        if (handcuffProgress == 0) {
            handcuffRate = handcuffShown = 0;
            // Any value above 0 marks the beginning, and UpdateMPHandcuffingStatus replaces it
            // with the real progress.
            handcuffProgress = 0.01f;
        }
        TargetHitInfo touched;
        touched.transform = suspect->Object(); // the view may have slipped off him
        touched.point = hit ? hit.point : suspect->Position();
        // Online the touch is reported like a shot, and nothing is decided here.
        Multiplayer::Instance->OnPlayerShoot({touched});
        return;
    }
    AICharacter *mind = suspect->Get<AICharacter>();
    if (handcuffProgress == 0) {
        // Must be above 0 before advance is called, which does nothing at 0.
        handcuffProgress = 0.01f;
        advance();
        ShowCuffing(true);
        if (mind) mind->PrepareForHandcuffs(*GameManager::Instance->playerCharacterInfo);
    } else if (handcuffProgress >= HandcuffSeconds) {
        StopHandcuffing();
        if (mind) mind->GetHandcuffed();
    }
}

/// As others see the player.
void ShootingController::ShowCuffing(bool on) {
    const CharacterInfo *himself = player::Himself();
    CharacterAnimations *body = himself ? himself->animations.Get() : nullptr;
    // Changes the task just when needed. Switching off leaves a task other than cuffing as it is.
    if (body && on != (body->currentTask == CharacterTask::Cuffing))
        body->SetTask(on ? CharacterTask::Cuffing : CharacterTask::None);
}

void ShootingController::StopHandcuffing() {
    ShowCuffing(false);
    Tell(&ObjectivesUI::HideBasicLoading);
    handcuffProgress = 0;
    handcuffTarget = nullptr;
}

void ShootingController::UpdateMPHandcuffingStatus(int percent) {
    if (percent < 1) {
        StopHandcuffing();
        return;
    }
    handcuffProgress = static_cast<float>(percent) / 100;
    // The rate closes the gap within one fireRate: with 0.2 shown and 30 percent reported it is
    // 0.1, so the bar reaches 0.3 when the next check is due. If the bar has run ahead, the rate
    // is negative and it goes back.
    handcuffRate = handcuffProgress - handcuffShown;
}

}
