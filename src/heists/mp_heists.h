#pragma once

#include "core/game.h"
#include "heists/online_robberies.h"

namespace game {

class HeistsUpdateMessage;
class MPBusinessHeist;
class MPDeathWishHeist;
class MPHeistActor;

/// A robbery of the online game, as the server tells it, with its icons on the map and the people of the business. What
/// one sees of it inside is its `business`, on the same object.
class MPHeist : public Component, public HeistState {
public:
    // Set with the scene
    std::string heistName;
    int minCrew = 1;
    int startTime = RobberyStartTime, robberyCooldown = RobberyCooldown; // seconds
    Ref<SceneObject> highRiskArea;                                       // its place, and its size in metres
    Ref<BoxCollider> mainTrigger;                                        // whoever is in it stands in the business
    SpritePtr robbersIconSprite, copsIconSprite;
    std::vector<Ref<SceneObject>> heistActorSpawn;
    std::vector<std::string> heistActorCharacter; // their looks

    float stolenMoney = 0; // in this robbery, by the whole crew
    int highRiskAreaId = -1;
    std::vector<int> heistElements; // shared objects by their number in the business
    float startTimer = 0;           // when the countdown ends
    int startCrewCount = 0;
    int robbersIconId = -1, copsIconId = -1;
    std::vector<Ref<MPHeistActor>> heistActors;
    Ref<MPBusinessHeist> business;

    void Setup(const SceneObject &iconPlace);
    void SyncWithTeam();
    void ShowHeistInfoDialog();
    int Share() const; // dollars for each who began it

private:
    int AddIcon(const SpritePtr &sprite, Vec3 place) const;
};

/// Somebody in a business of the online game. The server leads him.
class MPHeistActor : public Component {
public:
    Ref<CharacterInfo> characterInfo;
    int mpHeistId = -1;

    CharacterAnimations *animations() const;

private:
    void OnSetUp() override;
    void OnCharacterStreamIn();
};

class MPHeists : public Component {
public:
    static inline Ref<MPHeists> Instance;

    std::vector<Ref<MPHeist>> heistInfo; // by number
    Ref<MPDeathWishHeist> mpDeathWishHeistA, mpDeathWishHeistB;
    int currentHeistInfo = -1; // in whose business the player stands

    MPHeist *HeistInfo(int number) const;
    MPHeist *CurrentHeistInfo() const { return currentHeistInfo == -1 ? nullptr : HeistInfo(currentHeistInfo); }
    int FindPlayerHeistId(int playerNumber) const; // -1: in no crew
    void UpdateAllHeists();                        // the player's team was set
    void HeistsUpdateReceived(const HeistsUpdateMessage &message);
    void ElementStatusChanged(int heist, int element);

private:
    void OnCreated() override;
    void Apply(MPHeist &heist, const HeistData &record);
};

}
