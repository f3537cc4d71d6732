/*
 * Plays a cop's answer to a robbery by tapping buttons, walking and shooting, and follows the
 * mission's own state to know when to go on. Defend runs the four parts in their order, and each
 * begins where the one before it ended: the call leads to being on duty, the walk to having
 * arrived, the fight to the end of the heist, and that to the win screen. The waits on the mission
 * have limits in seconds. At chosen moments Look hands a name and a description to the caller's
 * function, if there is one.
 */
#include "content/tour/defences.h"

#include "characters/ai_character.h"
#include "content/city/city.h"
#include "engine/ui.h"
#include "heists/business_defence.h"
#include "heists/heists_manager.h"
#include "player/the_player.h"
#include "ui/map_ui_manager.h"
#include "ui/win_screen_ui.h"

#include <stdexcept>

namespace content {

using namespace game;

namespace {

constexpr int Shotgun = 9;
constexpr Vec3 ToFeet{0, -1, 0};

// The same number picks the heist here and the building in TheCity, so both lists must keep the
// same order. A number outside the list throws.
BusinessDefence &MissionOf(int business) {
    return HeistsManager::Instance->heists.at(static_cast<std::size_t>(business)).copHeist->Need<BusinessDefence>();
}

}

DefencePlay::DefencePlay(Tour &tour, int business, See see)
    : mission(MissionOf(business)), cop(tour), tour(tour), business(business), see(std::move(see)) {}

void DefencePlay::Defend() {
    TakeCall();
    GoThere();
    Fight();
    Finish();
}

void DefencePlay::TakeCall() {
    cop.LetGo();
    tour.Tap("Small map");
    tour.Wait(1);
    MapUIManager &map = *MapUIManager::Instance;
    constexpr Vec2 Middle{-300, 300}, BelowIcon{0, 60}; // so that the whole panel can be seen
    // Moves the map by the reverse of the mission's place on it. Adding that place again gives
    // (-300, 360), wherever the business lies.
    map.bigMapRoot->SetAnchoredPosition(Middle - MapUIManager::WorldToMap(mission.places.centre) + BelowIcon);
    map.ShowHeistInfo(mission.heistIconId);
    tour.Wait(1);
    Look("map", "robbers are at work: the panel on the big map");
    tour.Tap("Robbery button");
    // Steps are compared with "at least", so that one which passes between two looks is not waited
    // for in vain.
    tour.WaitUntil("the title", 20, [&] { return mission.heistStep >= BusinessDefence::TitleShown; });
    tour.Wait(1.5f);
    Look("title", "some hours later");
    tour.WaitUntil("the begin scene", 20, [&] { return mission.heistStep >= BusinessDefence::SceneShown; });
    tour.Wait(3.2f);
    Look("car", "the police car sets out");
    tour.WaitUntil("the dialog", 20, [&] { return mission.heistStep >= BusinessDefence::DialogShown; });
    tour.Wait(1.5f);
    Look("dialog", "where it is, and what it pays");
    tour.Tap("Start");
    tour.WaitUntil("the way", 5, [&] { return mission.heistStep >= BusinessDefence::OnDuty; });
}

void DefencePlay::GoThere() {
    cop.Arm(Shotgun);
    const city::DoorPlace &door = city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).doors.at(0);
    const Vec3 out = FromAngles(0, door.outside.yaw, 0) * Forward;
    // The goal lies six metres out from the first door, in the direction in which its outside
    // place looks.
    cop.WalkTo(door.outside.position + ToFeet + out * 6.0f, 1.5f, 90);
    // Coming near is not enough: the mission must have noticed it, or the fight would start from a
    // wrong state.
    if (!mission.playerArrived) throw std::runtime_error("nobody notices that he has arrived");
    Look("arrived", "shoot to kill");
}

/// First those on the same side of the doors.
const AICharacter *DefencePlay::NextRobber() const {
    const Vec3 player = player::Place();
    const auto far = [&](const AICharacter &robber) {
        // A robber 40 m away on his side counts as 40, one 5 m away behind the wall as 1005, so he
        // clears his own side before he goes through a door. With nobody left the result is null.
        constexpr float OtherSide = 1000;
        return Distance(robber.Position(), player) + (IsInside(robber.Position()) != IsInside(player) ? OtherSide : 0);
    };
    const AICharacter *next = nullptr;
    for (const Ref<AICharacter> &robber : mission.robbers)
        if (robber && (!next || far(*robber) < far(*next))) next = robber.Get();
    return next;
}

bool DefencePlay::IsInside(Vec3 place) const {
    return city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).area.Contains(city::FromAbove(place));
}

// One leg for each call: when a wall lies between them he just goes through the door, and the walk
// up to the robber follows on the next round of Fight.
void DefencePlay::GoTo(const AICharacter &robber, float near) {
    if (IsInside(robber.Position()) == IsInside(player::Place()))
        cop.WalkTo(robber.Position(), near, 40);
    else if (IsInside(robber.Position()))
        cop.EnterBusiness(business);
    else
        cop.LeaveBusiness(business);
}

/// They come out, too.
void DefencePlay::Fight() {
    bool seen = false, entered = false, hidden = false;
    cop.Wait(4);
    // The number of tries bounds the fight, in case a robber can't be reached or hit.
    for (int tries = 0; tries < 60 && mission.heistRunning; ++tries) {
        const AICharacter *robber = NextRobber();
        if (!robber) break;
        const int before = mission.robbersAlive;
        // Ends the walk early once the number of robbers changes. It refers to a variable of this
        // round, so it is taken away again right after the walk.
        cop.spared = [&] { return mission.robbersAlive != before; }; // his team was faster
        // First from seven metres; if six seconds of waiting there brought nobody down, the next
        // approach goes up to 1.5 metres.
        GoTo(*robber, hidden ? 1.5f : 7.0f);
        cop.spared = nullptr;
        if (!entered && IsInside(player::Place())) {
            entered = true;
            Look("inside", "the robbers are inside");
        }
        for (float waited = 0; waited < 6 && mission.robbersAlive == before && mission.heistRunning; waited += 0.2f)
            cop.Wait(0.2f);
        hidden = mission.robbersAlive == before; // behind something: nearer
        if (!hidden && !std::exchange(seen, true)) Look("fight", "one robber less");
    }
    cop.WaitUntil("the end of the robbers", 3, [&] { return !mission.heistRunning; });
}

void DefencePlay::Finish() {
    cop.LetGo();
    tour.WaitUntil("the win screen", 5, [] { return WinScreenUI::Instance->IsVisible(); });
    tour.Wait(8);
    Look("won", "the reward is counted up");
    // The button becomes active later than the screen, so the wait is for the button itself.
    tour.WaitUntil("the button that closes it", 40, [] { return WinScreenUI::Instance->closeButton->IsActive(); });
    tour.Tap("Close");
    tour.Wait(1);
}

}
