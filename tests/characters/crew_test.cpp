/*
 * Tests the player's crew and the fights and accidents around it: changing from one member to
 * another, riding along, sharing money, damage, recovery and following through houses. Most tests
 * gather a team, bring about one situation by setting positions, health or speed directly, let
 * game time pass and then look at the members. The times and distances are chosen on both sides of
 * a limit, so a change of such a limit shows up here.
 */
#include "appearance/generated_character_assets.h"
#include "characters/ai_aggressive.h"
#include "characters/ai_character.h"
#include "core/vehicles.h"
#include "core/weapons.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "houses/house_interior_ai.h"
#include "houses/house_interiors_data.h"
#include "houses/interiors.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/player_controller.h"
#include "player/ragdoll.h"
#include "support/crew.h"
#include "vehicles/vehicle_info.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

class CrewTest : public Crew {
protected:
    // Only those in activeActors count as being in the world; passengers are taken off that list
    // while they ride.
    bool IsInWorld(int id) { return std::ranges::count(ActorsManager::Instance->activeActors, Member(id).characterAI); }
};

TEST_F(CrewTest, TheNextOfTheCrewGoesOnWithHisOwnHealthAndMoney) {
    Gather(Team::Robbers);
    ASSERT_EQ(crew->playerCharacters.size(), 3u);
    EXPECT_EQ(PlayerController::Instance->current3RDCharacter, &Member(0));
    EXPECT_LT(Distance(Member(1).Position(), Member(2).Position()), 9);
    EXPECT_EQ(crew->AvailableForControlCount(), 3);

    // Health, money and place of the second member are set or noted before the change, so that
    // what the player has afterwards can be traced to him and not to the first.
    Member(1).characterInfo->health->SetHealth(60, 20);
    PlayerData::Instance->GivePlayerMoney(500, CurrentTeam, 1);
    PlayerData::Instance->AdjustWeaponAmmo(weapon::M4, 30, CurrentTeam, 1);
    const int money = PlayerData::Instance->GetPlayerMoney(1);
    const Vec3 place = Member(1).Position();
    crew->TakeControl(Member(1));
    Pass(0.2f);
    EXPECT_EQ(PlayerController::Instance->current3RDCharacter, &Member(1));
    EXPECT_NEAR(Player().health->GetHealth(), 60, 1); // he recovers
    EXPECT_EQ(Player().health->GetArmour(), 20);
    EXPECT_EQ(GameManager::Instance->currentMoney, static_cast<float>(money));
    EXPECT_TRUE(FP_WeaponList::Instance->GetWeapon(weapon::M4)->available) << "he has the first one's weapons";
    EXPECT_LT(Distance(PlayerPosition::Instance->GetPlayerPosition(true), place), 0.3f);
    EXPECT_TRUE(Member(0).Object().IsActive()) << "he whom one left stays in the street";
    EXPECT_FALSE(Member(1).Object().IsActive()) << "one does not see oneself";
    EXPECT_EQ(PlayerData::Instance->GetCurrentCharacter(Number(Team::Robbers)), 1);

    // Half a metre on either side of 100 m: at 100.5 m a member can no longer be taken over, at
    // 99.5 m he can.
    Member(2).Object().SetPosition(PlayerPosition::Instance->position() + Vec3(100.5f, 0, 0));
    EXPECT_FALSE(crew->AvailableForControl(Member(2)));
    Member(2).Object().SetPosition(PlayerPosition::Instance->position() + Vec3(99.5f, 0, 0));
    EXPECT_TRUE(crew->AvailableForControl(Member(2)));
}

TEST_F(CrewTest, AMateLeavesTheMiddleOfTheView) {
    Gather(Team::Robbers);
    const Camera &eyes = *Camera::Main();
    // Puts him two metres straight ahead of the camera, in the middle of the view.
    Member(1).Object().SetPosition(PlayerPosition::Instance->GetPlayerPosition(true) + Flat(eyes.ForwardAxis()) * 2.0f);
    // Both directions are flattened, so a difference in height adds nothing to the angle.
    const auto aside = [&] { return Angle(Flat(Member(1).Position() - eyes.Position()), Flat(eyes.ForwardAxis())); };
    // Right afterwards he is still within 15 degrees; two seconds later he must be beyond 25. He
    // thus steps aside by himself and is not just put elsewhere.
    Pass(0.1f);
    EXPECT_LT(aside(), 15);
    Pass(2);
    EXPECT_GT(aside(), 25);
}

TEST_F(CrewTest, TheDeadPlayerGoesOnAsATeammate) {
    Gather(Team::Robbers);
    Player().health->TakeDamage(500, {0, 10, 40}, nullptr, true);
    Pass(0.5f);
    ASSERT_FALSE(Player().IsAlive());
    // The player's death has to show on the member he was playing too. That body stays dead when
    // he goes on as another, who starts with full health.
    ASSERT_FALSE(Member(0).characterInfo->IsAlive());
    EXPECT_FALSE(crew->AvailableForControl(Member(0)));
    crew->TakeControl(Member(2));
    Pass(1);
    EXPECT_TRUE(Player().IsAlive());
    EXPECT_EQ(Player().health->GetHealth(), 100);
    EXPECT_FALSE(Member(0).characterInfo->IsAlive());
    EXPECT_EQ(Member(2).characterInfo->animations->CurrentOtherAnimation(), OtherAnimation::None) << "he stands";
}

TEST_F(CrewTest, TheOtherSideHasACrewOfItsOwn) {
    Gather(Team::Robbers);
    const std::string first = Member(0).characterInfo->dataString;
    // Counted before the change of sides, to show that the second crew takes over the bodies of
    // the first instead of adding three.
    const std::size_t bodies = Scenes::Main().All<Player3RDCharacter>().size();
    // The change leaves no crew and no controlled character behind; both exist again only after
    // the next Gather.
    single->ChangePlayerTeam();
    EXPECT_TRUE(crew->playerCharacters.empty());
    EXPECT_FALSE(PlayerController::Instance->current3RDCharacter);
    Gather(Team::Cops);
    ASSERT_EQ(crew->playerCharacters.size(), 3u);
    EXPECT_NE(Member(0).characterInfo->dataString, first);
    EXPECT_TRUE(FP_WeaponList::Instance->GetWeapon(weapon::CopShotgun)->available) << "cops have the robbers' weapons";
    EXPECT_LE(Scenes::Main().All<Player3RDCharacter>().size(), bodies + 1)
        << "men's bodies serve again, one cop is a woman";
    // Money given to the second member must not make a difference of his own here: after the
    // change his sum and the one the player spends are the same.
    PlayerData::Instance->GivePlayerMoney(700, CurrentTeam, 1);
    crew->TakeControl(Member(1));
    Pass(0.2f);
    EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(), PlayerData::Instance->GetPlayerMoney(1))
        << "he spends the first one's";
}

TEST_F(CrewTest, TeammatesDrownToo) {
    Gather(Team::Robbers);
    struct Case {
        // The limit for a teammate lies between these heights: at -1.3 he loses nothing, at -1.5
        // one call of WaterDamage takes 20.
        float height, lost;
    } cases[] = {{-1.3f, 0}, {-1.5f, 20}};
    for (const Case &one : cases) {
        CharacterInfo &teammate = *Member(1).characterInfo;
        // Health is filled for each case, so that the loss of one does not carry over. Armour must
        // still be 50 afterwards: water goes past it.
        teammate.health->SetHealth(100, 50);
        teammate.Object().SetPosition({20, one.height, 0});
        crew->WaterDamage();
        EXPECT_EQ(teammate.health->GetHealth(), 100 - one.lost);
        EXPECT_EQ(teammate.health->GetArmour(), 50);
    }
}

TEST_F(CrewTest, AMateWhomThePlayerRunsOverDoesNotTurnOnHim) {
    Gather(Team::Robbers);
    Member(1).TeammateCommand(1);
    Pass(0.5f);
    // The player is named as the one who did the damage, which for anybody else would be a reason
    // to fight back. The mate must still have no target half a second later.
    Member(1).characterInfo->health->TakeDamage(20, Zero, &Player(), true);
    Pass(0.5f);
    EXPECT_FALSE(Member(1).characterAI->aiAggressive->HaveTarget());
}

TEST_F(CrewTest, TeammatesRideAlongAndGetOutWithThePlayer) {
    Gather(Team::Robbers);
    // The two models differ in what is seen: in the closed car the members' bodies are switched
    // off, on the motorcycle they stay active and must sit near their seats.
    for (int model : {vehicle::Hatchback, vehicle::Motorcycle}) {
        const bool open = model == vehicle::Motorcycle; // riders are seen
        VehicleInfo &vehicle = Park(model, {open ? 15.0f : 0, 3.05f, 12});
        GetIn(vehicle);
        ASSERT_TRUE(Player().InVehicle());
        EXPECT_EQ(Member(0).characterInfo->GetVehicle(), &vehicle);
        // Leaves an old seat number on a member who is not in this vehicle. Seat 1 must still be
        // offered to the other one, so the number alone must not make a seat taken.
        Member(2).characterInfo->SetVehicleSeat(1); // in another car, or before he fell
        const int seat = crew->GetVehicleFreePassengerSeat(Member(1).characterAI.Get(), vehicle);
        EXPECT_EQ(seat, 1);
        crew->PutTeammateInVehicle(*Member(1).characterInfo, vehicle, seat);
        Pass(0.5f);
        // With seat 1 taken, the hatchback offers seat 2. The motorcycle has no more room, and the
        // answer is 0, the driver's seat, which stands for none.
        EXPECT_EQ(crew->GetVehicleFreePassengerSeat(Member(2).characterAI.Get(), vehicle), open ? 0 : 2);
        EXPECT_FALSE(crew->AvailableForControl(Member(2))) << "nobody leaves a wheel while he drives";
        for (int id : {0, 1}) {
            EXPECT_EQ(Member(id).Object().IsActive(), open);
            const float away =
                Distance(Member(id).Position(), vehicle.seats.at(static_cast<std::size_t>(id))->Position());
            EXPECT_TRUE(!open || away < 1.2f) << away;
        }

        fingers.Tap("Leave vehicle");
        Pass(1);
        ASSERT_FALSE(Player().InVehicle());
        EXPECT_FALSE(Member(0).characterInfo->InVehicle());
        EXPECT_FALSE(Member(1).characterInfo->InVehicle());
        EXPECT_TRUE(Member(1).Object().IsActive());
        // Measured in the vehicle's own space and without height: he must stand beside its middle
        // and not in it, and at the height of the ground, about 3.
        EXPECT_GT(Length(Flat(vehicle.Object().ToLocal(Member(1).Position()))), 0.6f);
        EXPECT_NEAR(Member(1).Position().y, 3, 0.2f);
    }
}

TEST_F(CrewTest, NobodyWaitsInAStandingCarToBeShot) {
    Gather(Team::Robbers);
    VehicleInfo &car = Park(vehicle::Saloon, {0, 3.05f, 12});
    CharacterInfo &cop = Somebody(CharacterConfigType::StreetCop, {0, 3.05f, 30}, 180);
    // The cop has the player as his target, so there is an enemy about for as long as he lives.
    cop.Get<AICharacter>()->MakeAggressive(&Player(), 1);
    // A hit of a single point tells the mate that he is under fire without putting his life at
    // risk.
    const auto isHit = [&] { Member(1).characterInfo->health->TakeDamage(1, Zero, &cop, true); };
    const auto sits = [&] { return Member(1).characterInfo->InVehicle(); };
    GetIn(car);
    crew->PutTeammateInVehicle(*Member(1).characterInfo, car, 1);
    // The same hit is tried twice. After 4 s in the standing car he stays seated; after about 9 s
    // he gets out within the next 3 s and takes a target.
    Pass(4);
    isHit();
    EXPECT_TRUE(sits()) << "the player waits for the others";
    Pass(5);
    isHit();
    Pass(3);
    EXPECT_FALSE(sits());
    EXPECT_TRUE(Member(1).characterAI->aiAggressive->HaveTarget());
    // With the only enemy dead, six seconds are enough for the mate to come back to the car by
    // himself.
    cop.health->TakeDamage(500, Zero, &Player(), true);
    Pass(6);
    EXPECT_TRUE(sits()) << "it is quiet again";
}

TEST_F(CrewTest, BothFlyFromAMotorcycleThatCrashes) {
    Gather(Team::Robbers);
    VehicleInfo &bike = Park(vehicle::Motorcycle, {15, 3.05f, 12});
    GetIn(bike);
    crew->PutTeammateInVehicle(*Member(1).characterInfo, bike, 1);
    Pass(0.5f);
    // The wall's near side is about 17.5 m ahead of the motorcycle, which at 30 m/s gets there in
    // some 0.6 s. The 1.2 s below leave time for the crash and the fall.
    SceneObject::New("Wall").Add<BoxCollider>().Set({15, 5, 30}, {20, 6, 1});
    bike.Get<Body>()->SetVelocity(Forward * 30.0f);
    Pass(1.2f);
    ASSERT_FALSE(Player().InVehicle());
    for (int id : {0, 1})
        EXPECT_EQ(Member(id).characterInfo->animations->CurrentOtherAnimation(), OtherAnimation::Ragdoll) << id;
    EXPECT_TRUE(IsInWorld(1)) << "left behind, he would be lost for ever";
}

TEST_F(CrewTest, WhoIsShotOnAMotorcycleLiesInTheWorld) {
    Gather(Team::Robbers);
    VehicleInfo &bike = Park(vehicle::Motorcycle, {15, 3.05f, 12});
    GetIn(bike);
    crew->PutTeammateInVehicle(*Member(1).characterInfo, bike, 1);
    Pass(0.5f);
    // The passenger is off the list of actors while he rides, so the check after his death shows
    // that dying has put him back on it.
    EXPECT_FALSE(IsInWorld(1));
    Member(1).characterInfo->health->TakeDamage(500, Zero, nullptr, true);
    Pass(0.5f);
    EXPECT_TRUE(IsInWorld(1)) << "he would never be taken away, and never come back";
}

TEST_F(CrewTest, StolenMoneyIsSharedAmongThoseWhoAreNear) {
    Gather(Team::Robbers);
    std::vector<int> totals(3);
    EXPECT_EQ(crew->ShareHeistMoneyWithNearbyTeammates(totals, 1001, 100), (std::vector{0, 1, 2}));
    // 1001 among three is 333 each, and the 2 left over go to the first: 335.
    EXPECT_EQ(totals, (std::vector{335, 333, 333}));
    // Now 150 m away and beyond the 100 m asked for, he gets nothing. The other two share 101: 51
    // and 50 are added, which makes 386 and 383.
    Member(1).Object().SetPosition({150, 3.05f, 0});
    EXPECT_EQ(crew->ShareHeistMoneyWithNearbyTeammates(totals, 101, 100), (std::vector{0, 2}));
    EXPECT_EQ(totals, (std::vector{386, 333, 383}));

    const int before = PlayerData::Instance->GetPlayerMoney(2);
    // Pays out what the crew itself has kept from the sharing, 383 for the third member, and
    // clears it; the second call must therefore change nothing.
    crew->RewardEveryoneHeistMoney();
    EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(2), before + 383);
    crew->RewardEveryoneHeistMoney(); // there is nothing left
    EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(2), before + 383);
    // This share is never paid out, since the respawn that follows must forget it.
    crew->ShareHeistMoneyWithNearbyTeammates(totals, 900, 100);
    crew->RespawnPlayerCharacters(Zero);
    crew->RewardEveryoneHeistMoney();
    EXPECT_EQ(PlayerData::Instance->GetPlayerMoney(2), before + 383) << "the next life is paid for the last one's loot";
}

TEST_F(CrewTest, ShotsHarmWhomTheTeamMayHarm) {
    struct Case {
        Team team;
        CharacterConfigType kind;
        bool harmed;
    } cases[] = {{Team::Robbers, CharacterConfigType::StreetCop, true},
        {Team::Robbers, CharacterConfigType::Civilian, false}, {Team::Cops, CharacterConfigType::StreetCop, false},
        {Team::Cops, CharacterConfigType::RobberGangster, true}};
    for (const Case &one : cases) {
        GameManager::Instance->playerTeam = one.team;
        CharacterInfo &target = Somebody(one.kind, {0, 3.05f, 5});
        // The shot also holds an empty hit, which must do no harm. The first shot takes 30 and
        // leaves 70; the second, of 90, then kills whoever may be harmed, and the others keep all
        // 100.
        GameManager::Instance->OnPlayerShoot({Hitting(target.Object(), 30), {}});
        EXPECT_EQ(target.health->GetHealth(), one.harmed ? 70 : 100) << static_cast<int>(one.kind);
        GameManager::Instance->OnPlayerShoot({Hitting(target.Object(), 90)});
        EXPECT_EQ(target.IsAlive(), !one.harmed);
        target.DeleteCharacter();
    }
}

TEST_F(CrewTest, BlastsFadeWithDistanceAndSpareThePlayerTwoThirds) {
    GameManager::Instance->playerTeam = Team::Robbers;
    GameManager::Instance->SetPlayerHealth(100, 0);
    PlayerData::Instance->AdjustWeaponAmmo(weapon::Taser, 1);
    WeapsManager::Instance->SyncWithTeamWeapons();
    // The weapon in hand at the time of the blast must not decide the kind of damage, so the check
    // below is that nobody was tasered.
    WeapsManager::Instance->SelectWeapon(weapon::Taser, true, false); // by the time it explodes
    CharacterInfo &near = Somebody(CharacterConfigType::StreetCop, {0, 3.05f, 5}),
                  &far = Somebody(CharacterConfigType::StreetCop, {3, 3.05f, 5});
    // Close by, the blast takes 150, more than the usual 100. With 200 he survives with 50, and
    // the full damage can be read off.
    near.health->SetHealth(200);
    // At 0.5 m the cop loses 150 and the player only a third of that, 50. At 8 m the loss is down
    // to 30.
    single->ApplyGrenadeExplosionDamage(
        {Hitting(near.Object(), 0, 0.5f), Hitting(far.Object(), 0, 8), Hitting(Player().Object(), 0, 0.5f)});
    EXPECT_EQ(near.health->GetHealth(), 50);
    EXPECT_FALSE(near.IsTasered());
    EXPECT_EQ(far.health->GetHealth(), 70);
    EXPECT_EQ(Player().health->GetHealth(), 50);

    // Who looks away is blinded only nearby.
    const auto blinded = [&](float distance, float yaw) {
        // The blast is at the origin, so with a yaw of 180 he faces it and with 0 he looks away.
        // At 6 m only the one who faces it is blinded, at 4 m the other one too.
        CharacterInfo &one = Somebody(CharacterConfigType::StreetCop, {0, 3.05f, distance}, yaw);
        single->ApplyStunGrenadeExplosionDamage({0, 3.05f, 0}, {Hitting(one.Object(), 0, distance)});
        const bool stunned = one.animations->HasAdditive(AdditiveFlag::Blinded);
        one.DeleteCharacter();
        return stunned;
    };
    EXPECT_TRUE(blinded(6, 180));
    EXPECT_FALSE(blinded(6, 0));
    EXPECT_TRUE(blinded(4, 0));
}

TEST_F(CrewTest, PlayerAndTeammatesRecover) {
    Gather(Team::Cops);
    GameManager::Instance->SetPlayerHealth(90, 0);
    Member(1).characterInfo->health->SetHealth(50);
    // In 5.2 s both gain about ten: the player goes from 90 to his full 100, the mate from 50 to
    // about 60.
    Pass(5.2f);
    EXPECT_EQ(Player().health->GetHealth(), 100);
    EXPECT_NEAR(Member(1).characterInfo->health->GetHealth(), 60, 1);
}

TEST_F(CrewTest, WhoIsRunOverLiesAndGetsUpAgain) {
    // Takes the player off the road on which the car will drive.
    Place({30, 4, 0});
    for (float speed : {2.0f, 8.0f, 20.0f}) {
        CharacterInfo &walker = Somebody(CharacterConfigType::Civilian, {0, 3.05f, 4});
        VehicleInfo &car = Park(vehicle::Hatchback, {0, 3.05f, 0});
        Pass(0.3f);
        walker.Object().Need<AICharacter>().GetTasered(5, nullptr);
        // Goes 2.4 m at any speed: 1.2 s at 2 m/s, 0.12 s at 20 m/s. The speed is set again before
        // each step, so neither the impact nor friction slows the car.
        for (float way = 0; way < 2.4f; way += speed * Time::Step) {
            car.Object().Need<Body>().SetVelocity({0, 0, speed});
            Pass(Time::Step);
        }
        Pass(0.5f);
        // There is a ragdoll only if he fell. Its third body must then be at most 0.3 m above its
        // first, or he would be upright.
        if (const Ragdoll *fallen = walker.animations->ragdollController->ragdoll.Get())
            EXPECT_LT(fallen->bodies[2]->Transform().Position().y, fallen->bodies[0]->Transform().Position().y + 0.3f)
                << "stands on the bumper at " << speed;
        const bool fell = walker.animations->CurrentOtherAnimation() == OtherAnimation::Ragdoll;
        // At 2 m/s he keeps his feet, at 8 he falls and lives, at 20 he dies.
        EXPECT_EQ(fell, speed > 4) << speed;
        EXPECT_EQ(walker.IsAlive(), speed < 15) << speed;
        Pass(8);
        // Eight seconds are enough for the one hit at 8 m/s to stand again and for the five
        // seconds of the taser to run out; the dead one stays a ragdoll.
        EXPECT_EQ(walker.animations->CurrentOtherAnimation() == OtherAnimation::Ragdoll, !walker.IsAlive()) << speed;
        EXPECT_FALSE(walker.IsAlive() && walker.IsTasered()) << speed;
        walker.DeleteCharacter();
        car.Object().Destroy();
        PassFrame();
    }
}

TEST_F(CrewTest, LooksThatNobodyCanReadGiveSomebodyOrNobody) {
    CharactersManager &manager = *CharactersManager::Instance;
    expectedErrors = 1;
    EXPECT_FALSE(manager.CreateCharacter(std::string("0,somebody"), CharacterConfigType::Civilian, true, true, false));
    EXPECT_EQ(
        manager.CreateCharacter(std::vector{7, 36}, CharacterConfigType::Civilian, true, true, Scenes::Main(), false)
            ->skeletonType,
        SkeletonType::Male);
    // From an empty list comes a complete look with more than 50 numbers, not an empty character.
    EXPECT_GT(
        manager.CreateCharacter(std::vector<int>{}, CharacterConfigType::Civilian, true, true, Scenes::Main(), false)
            ->generatedData->data.size(),
        50u);

    // Who is done with is used again, under a new number.
    CharacterInfo &first =
        *manager.CreateCharacter(std::string("1,36,1"), CharacterConfigType::Civilian, true, true, false);
    EXPECT_EQ(first.dataString, "1,36,1");
    const int id = first.CharacterID();
    first.DeleteCharacter();
    // The order matters: the deleted character is free when both are asked for. The look that
    // starts with 0 must not get him; the one that starts with 1, like his own, must.
    EXPECT_NE(manager.CreateCharacter(std::string("0,36,1"), CharacterConfigType::Civilian, true, true, false), &first);
    EXPECT_EQ(manager.CreateCharacter(std::string("1,9"), CharacterConfigType::Civilian, true, true, false), &first);
    // The object is the same but the number is new and higher, so an old number does not point to
    // the new person.
    EXPECT_GT(first.CharacterID(), id);
}

TEST_F(CrewTest, HandcuffsTakeFourSecondsOnOneAndTheSamePerson) {
    GameManager::Instance->playerTeam = Team::Cops;
    // One place is within reach of the cuffs and the other 40 m off, so that changing places swaps
    // the person while the finger stays down.
    const Vec3 inReach{0, 3.05f, 1.3f}, away{40, 3.05f, 0};
    CharacterInfo &first = Somebody(CharacterConfigType::Civilian, inReach),
                  &second = Somebody(CharacterConfigType::Civilian, away);
    PlayerData::Instance->AdjustWeaponAmmo(weapon::Handcuffs, 1);
    WeapsManager::Instance->SyncWithTeamWeapons();
    WeapsManager::Instance->SelectWeapon(weapon::Handcuffs, true, false);
    PlayerController::Instance->fP_CameraLook->rotationY = -32; // he will kneel
    Pass(0.5f);
    fingers.Press("Fire", 0);
    Pass(3);
    EXPECT_GT(ShootingController::Instance->handcuffProgress, 2);
    first.Object().SetPosition(away + Vec3(5, 0, 0));
    second.Object().SetPosition(inReach);
    // Three seconds on the first and three on the second make six in all. If the progress had been
    // carried over, the second would be in handcuffs by now; he is so only after five of his own.
    Pass(3);
    EXPECT_FALSE(second.animations->IsHandcuffed()) << "he counts from the beginning";
    Pass(2);
    EXPECT_TRUE(second.animations->IsHandcuffed());
    EXPECT_FALSE(first.animations->IsHandcuffed());
    fingers.Release(0);
}

TEST_F(CrewTest, FollowsOutOfHousesByDoorsThatLeadOn) {
    Gather(Team::Robbers);
    const Vec3 below{0, -17, 0}, balcony{20, 10, 20}, porch{-20, 4, 20}, street{0, 3, 0};
    // A floor under the balcony, with its top a metre below the balcony's position, so that he
    // does not fall while time passes between the last two checks.
    SceneObject::New("Balcony").Add<BoxCollider>().Set(balcony - Up * 1.5f, {4, 1, 4});
    HouseInteriorLayout house;
    house.objects.resize(2);
    house.objects[0].position = below;
    house.objects[1].position = below + Forward * 30.0f;
    house.doors.resize(2);
    // Each door belongs to the object of the same index: the one to the balcony is where the mate
    // starts, the one to the porch 30 m farther on.
    for (int i = 0; i < 2; ++i) {
        house.doors[static_cast<std::size_t>(i)].objectIndex = i;
        house.doors[static_cast<std::size_t>(i)].hasTeleport = true;
    }
    house.doors[0].teleportPosition = balcony;
    house.doors[1].teleportPosition = porch;
    HouseInteriorsData::Instance->interiorData = {house};
    auto &interior = SceneObject::New("House").Add<InteriorConfig>();
    interior.interiorId = 0;

    const auto follow = [&](Vec3 leader) {
        // The first call may only bring him to the door, and then a second one is needed to lead
        // him through. Where he ends up is returned.
        HouseInteriorAI &way = *Member(1).houseInteriorAI;
        if (way.GetHouseInteriorDestination(leader) != HouseInteriorAI::Handled)
            way.GetHouseInteriorDestination(leader); // he stands at the door by now
        return Member(1).Position();
    };
    // Each check starts from the same state, inside and at the balcony's door. The last one leaves
    // this out on purpose, as it goes on from the balcony.
    const auto goIn = [&] {
        Member(1).characterInfo->SetInterior(&interior);
        Member(1).Object().SetPosition(below);
    };
    goIn();
    EXPECT_LT(Distance(follow(street), porch), 2) << "not by the balcony, though its door is nearer";
    goIn();
    EXPECT_LT(Distance(follow(balcony), balcony), 2) << "where the player is";
    Pass(0.1f);
    EXPECT_LT(Distance(follow(street), porch), 2) << "the player jumped down";
}
