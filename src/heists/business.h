#pragma once

#include "core/businesses.h"
#include "heists/business_places.h"

namespace game {

class SpecialObject;

/// The pieces of the businesses by their numbers (`SpecialObject::elementId`). Doors come first, from 0 on.
namespace pieces {
namespace tills {
enum : int { Drawer = 3, SecondDrawer, Notes, SecondNotes, Coins };
}
namespace vault {
enum : int { Door = 5, Charges, Explosion, Money, Bare, Fragments };
}
namespace safe { // from the business's first one on
enum : int { Door, Drill, Money, Notes };
constexpr int FirstAtBets = 2, FirstAtJewels = 4;
}
struct Cases {
    int panes, goods, burst;
};
constexpr Cases Jewels{8, 9, 10}, Watches{3, 4, 5};
namespace servers {
enum : int { Console = 9, Screen };
}
namespace evidence {
enum : int { Money = 25, Bare };
}
}

/// What is heard of a robbery, beside its machines.
struct HeistSounds {
    ClipPtr alarm;                                  // rings on
    ClipPtr chargeSet, chargeBeep, chargeCountdown; // the last lasts five seconds and ends with the blast
    ClipPtr vaultLands, till, safeOpens, consoleDone, consoleRefuses;
    std::vector<ClipPtr> cash, jewels; // a bundle, a piece
};

/// One business as robberies see it, whoever commits them: where everything is, its zones and its alarm.
class Business : public Component {
public:
    // Set with the scene
    int heistId = -1;
    BusinessPlaces places;
    HeistSounds sounds;

protected:
    void OnCreated() override;
    const business::Facts &About() const { return business::facts[heistId]; }

    CustomTrigger &AddZone(const char *name, const HeistZone &zone); // off at first
    /// Its object stands elsewhere than in the middle, where its button belongs.
    CustomTrigger &AddZone(const char *name, const HeistZone &zone, Vec3 stands);
    void RingAlarm(float seconds = 0); // so long at full volume; 0: until it is silenced
    void SilenceAlarm();
    void PlaySound(const ClipPtr &clip, Vec3 place);
    void PlaySound(const std::vector<ClipPtr> &takes, Vec3 place); // one of them
    void HearNotes(); // goes into the bag by the bundle, as long as this is called
    static void Notify(const std::string &title, const std::string &text, float seconds);
    static void Show(const Ref<SceneObject> &piece, bool on);

private:
    Routine SoftenLater(float seconds);

    Ref<SoundSource> alarm, effects;
    float nextBundle = 0; // when one is heard
    RoutineHandle alarmRoutine;
};

/// A business when one plays alone: the player's side of its robbery, offered on the map, with the doors and the clerk
/// that belong to it.
class BusinessMission : public Business {
public:
    SpritePtr iconSprite;

    int heistComplete = 0; // stars earned so far
    bool heistCreated = false, heistAvailable = false, heistRunning = false;
    int heistIconId = -1;
    int heistStep = 0; // 0: not begun; then the steps of each one
    Ref<AICharacter> worker;
    std::vector<Ref<Door>> doors;

    // From the heists manager
    void CreateHeist();
    void RemoveHeist();
    virtual void MakeHeistAvailable() = 0;
    virtual void MakeHeistUnavailable() = 0;
    virtual void ForceEndHeist() = 0;
    void OnElementCreated(Ref<SpecialObject> element);

protected:
    struct Offer {
        Team team;
        std::string reward; // on the map
        int marker;         // what the map's button does: 1 marks the place, 2 begins
    };
    explicit BusinessMission(int doors) : doors(static_cast<std::size_t>(doors)) {}
    void OnSetUp() override;

    virtual Offer Offered() const = 0;
    virtual void OnWithdrawn() {}
    virtual void OnDoor(Door &) = 0;           // has come with its street
    virtual void TakePiece(SpecialObject &) {} // all but doors

    // The clerk
    virtual void EmployWorker();
    void Employ(CharacterConfigType kind); // or puts him back who was pushed aside
    void Pose(OtherAnimation pose);
    void DismissWorker() { LetWorkerGo(true); }

private:
    void OnWorkerDied(CharacterInfo *victim);
    void LetWorkerGo(bool streamOut);
};

}
