/*
 * Ties one character's body, AI, map icon, name tag and portrait together and lets the game switch
 * him between two roles, the player's own body and a teammate. The private handlers run on events
 * of the character and of the player, so a change of role goes through the two Config methods,
 * which swap the subscriptions along with the components.
 */
#pragma once

#include "core/game.h"

namespace game {

class AICharacter;
class AICharacterMapIcon;
class CharacterInfo;
class GeneratePreview;
class HouseInteriorAI;
class MPFloatingNickname;
class PlayerTeammateAI;
class SyncPlayerControlledPosition;
class TeammateSelfHeal;
class VehicleInfo;

/// The player's own body as others see it, and his teammates.
class Player3RDCharacter : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    Ref<GeneratePreview> preview;
    Ref<SceneObject> cameraFocus;
    Ref<SyncPlayerControlledPosition> syncPosition;
    Ref<AICharacter> characterAI;
    Ref<PlayerTeammateAI> teammateAI;
    Ref<AICharacterMapIcon> characterMapIcon;
    Ref<MPFloatingNickname> floatingInfo;
    Ref<TeammateSelfHeal> selfHeal;
    Ref<HouseInteriorAI> houseInteriorAI;
    Ref<SceneObject> characterHead;
    // Set while ApplyHands() waits for the hands mesh.
    bool handsPending = false;
    // Working list of ChooseWeapon(), emptied at the start of each choice.
    std::vector<int> weaponCandidates;

    void Initialize();
    void Dispose();
    void ConfigPlayerControlled();
    void ShowBody(bool on); // through his own eyes he sees it only when he is dead
    void ConfigPlayerTeammate();
    void UpdateWantedIcon();
    void OnPlayerControlledGetHit(CharacterInfo *attacker);
    void OnTeammateSpawned();
    void SelectWeapon(int weapon); // -1 chooses
    void OnRevive();
    void TeammateCommand(int command);

private:
    void OnSetUp() override;
    void OnCreated() override;
    void OnStart() override;
    void OnLateFrame() override;
    // A body hidden by OnLateFrame() must not stay undrawn when it is used again.
    void OnDisabled() override { Draw(true); }
    void Draw(bool on);

    void RequestPortrait();
    void OnGenerated();
    void ApplyHands();
    void ListenToPlayer(bool on);
    void CopyHealth();
    void CopyAnimations();
    void CopyWeapon();
    void OnStreamedOut();
    void OnVehicleChange(VehicleInfo *vehicle, int seat);
    void SetUpNameTag();
    void RefreshNameTag();
    int ChooseWeapon();

    // Set only while seated.
    Ref<VehicleInfo> mountedOn;
    // The last value given to Draw().
    bool drawn = true;
};

}
