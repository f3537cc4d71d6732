/*
 * Gives the first-person player a shadow by keeping a second, complete figure that is drawn into
 * shadows only. OnFrame decides whether it shows, has Make build it when there is none or the body
 * type has changed, then dresses it, sets it where the player stands and lets Move copy his
 * movement and weapon. Clothes and body type come from his third-person character, which is itself
 * hidden at that time.
 */
#include "content/people/person.h"
#include "content/scenes/game_scene.h"
#include "content/weapons/models.h"
#include "engine/graphics.h"
#include "player/character_animations.h"
#include "player/character_info.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "weapons/weapon_info.h"
#include "weapons/weaps_manager.h"

namespace content {

namespace {

/// Through his own eyes the player sees nothing of himself but his hands. His shadow is a whole person's all the same.
class OwnShadow : public Component {
public:
    Ref<SceneObject> player; // the first-person rig

private:
    Ref<SceneObject> figure;
    Ref<MeshRenderer> held;
    Person person{};
    SkeletonType build{};
    int weapon = 0;

    void OnFrame() override {
        const PlayerController &controller = *PlayerController::Instance;
        const Player3RDCharacter *body = controller.current3RDCharacter.Get();
        const CharacterInfo *look = body ? body->characterInfo.Get() : nullptr;
        const SkinnedRenderer *clothes = look && !look->renderers.empty() ? look->renderers.front().Get() : nullptr;
        // The order counts: clothes is set only if look is, so the first test protects
        // look->Object() after it. The third-person body has to be inactive, or there would be two
        // shadows.
        const bool shows = clothes && clothes->mesh && !look->Object().IsActiveInTree() &&
                           Environment::Get().outdoors > 0 && // in a room nothing else throws one: it looks like dirt
                           controller.playerState == PlayerState::OnFoot && player->IsActiveInTree() && player::Lives();
        // Must come before the return below, or the last shadow would stay behind when the
        // conditions end.
        if (figure) figure->SetActive(shows);
        if (!shows) return;
        if (!figure || build != look->skeletonType) Make(look->skeletonType);
        // Set on every frame, so a change of clothes shows without building the figure again.
        person.renderer->mesh = clothes->shadowMesh ? clothes->shadowMesh : clothes->mesh;
        // Only the yaw is taken over, so the figure stays upright when the player looks up or
        // down.
        figure->SetPose(PlayerPosition::Instance->GetPlayerPosition(true), FromAngles(0, YawOf(player->Rotation()), 0));
        Move(*GameManager::Instance->playerCharacterInfo->animations);
    }

    void Make(SkeletonType wanted) {
        if (figure) figure->Destroy();
        build = wanted;
        // The new figure's hand is empty, so the remembered number has to be forgotten too. With
        // weapon 3 drawn, Move then sees 0 turn into 3 and builds the mesh; had 3 been kept, the
        // hand would stay empty.
        weapon = 0;
        figure = player->AddChild("Shadow"); // drawn as smoothly as he moves
        person = BuildPerson(*figure, build == SkeletonType::Female ? Build::Female : Build::Male);
        person.renderer->onlyShadow = true;
        constexpr Vec3 Palm{0, -0.01f, 0.08f}; // in the hand
        SceneObject &hand = *person.animator->bones[bone::RightHand];
        held = hand.AddChild("Weapon", Palm).Add<MeshRenderer>([](MeshRenderer &one) { one.onlyShadow = true; });
    }

    void Move(const CharacterAnimations &moves) {
        const WeaponInfo *drawn = WeapsManager::Instance->CurrentWeapon();
        const int number = drawn ? drawn->weapIndex : 0;
        // Stores the new number and compares the old one in a single step, so the mesh is put
        // together only when the weapon changes.
        if (std::exchange(weapon, number) != number) {
            auto shape = std::make_shared<Mesh>();
            const weapons::Model &model = weapons::ModelOf(number);
            if (model.body) shape->Add(*model.body);
            // The parts are merged into one mesh, each moved to its pivot, so they do not move on
            // their own in the shadow. The shell is left out.
            for (const weapons::Model::Part &part : model.parts)
                if (part.name != "Shell") shape->Add(*part.mesh, glm::translate(Mat4(1), part.pivot));
            held->mesh = shape;
        }
        const weapons::Hold hold = weapons::ModelOf(number).hold;
        Animator &animator = *person.animator;
        animator.Set("Idle", moves.currentMovement == MovementState::Idle);
        animator.Set("Walking", moves.currentMovement == MovementState::Walking);
        animator.Set("Jogging", moves.currentMovement == MovementState::Jogging);
        animator.Set("Running", moves.currentMovement == MovementState::Running);
        animator.Set("Crouching", moves.HasAdditive(AdditiveFlag::Crouching));
        animator.Set("Tasered", moves.HasAdditive(AdditiveFlag::Tasered));
        animator.Set("Aiming", number > 0);
        // The animator knows three ways to hold: 0 for nothing, 1 for a pistol and 2 for whatever
        // else there is.
        animator.Set("Weapon", hold == weapons::Hold::None ? 0 : hold == weapons::Hold::Pistol ? 1 : 2);
    }
};

void MakeOwnShadow(GameScene &game) {
    // The component sits on an object of its own and the figure under the rig. game.player is
    // dereferenced here, so it has to exist already.
    SceneObject::New("Own shadow", nullptr, &game.scene).Add<OwnShadow>().player = *game.player;
}

const ScenePart part{67, MakeOwnShadow};

}

}
