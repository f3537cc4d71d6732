/*
 * Tries the controls of a player on foot: moving, the outside view, doors, falls, loss of control
 * and other screen sizes. The stations put him at a known place, press buttons as fingers would,
 * and compare position, heading, height or health with the values before. Just MoveOnFoot and
 * UseDoors call BeInCity; the others need a city to be there already. What a station changes, such
 * as the view, the handcuffs or the screen size, it puts back at its end, because the next one
 * goes on with the same player.
 */
#include "content/city/city.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "player/character_animations.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_controller.h"
#include "player/game_manager.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "weapons/weaps_manager.h"

#include <stdexcept>

namespace content {

using namespace engine;
using namespace game;

namespace {

// The numbers differ so that releasing one finger leaves the others down.
constexpr int Thumb = 4, Other = 5, Rests = 6; // fingers that stay while others tap

// The second of waiting lets him settle, so that measurements do not start in the middle of his
// arrival.
void AppearAt(Tour &tour, const city::Spot &spot) {
    Appear(tour, spot.position, {0, spot.yaw, 0});
    tour.Wait(1);
}

// An angle that can wrap round, so two of them are compared with DeltaAngle and not by
// subtraction.
float Heading() { return PlayerPosition::Instance->GetPlayerRotation(); }
float Health() { return GameManager::Instance->playerCharacterInfo->health->GetHealth(); }
FP_Controller &Legs() { return *PlayerController::Instance->fp_Controller; }

}

// Rests lies on the look pad from start to end, so stick and buttons are tried with another finger
// already down.
static void MoveOnFoot(Tour &tour) {
    BeInCity(tour);
    AppearAt(tour, city::TheCity().robberSpawns.front());
    const BusyPhone phone;
    tour.Press("Look pad", Rests);
    Vec3 from = player::Place();
    tour.Press("Move stick", Thumb, {0, 0.9f});
    tour.Wait(1.5f);
    tour.Picture("walk", "walking: the left thumb on the stick");
    // 6 in 1.5 seconds asks for an average of 4 a second, including the start from rest.
    Expect(Distance(from, player::Place()) > 6, "the stick moves nobody");

    const float heading = Heading();
    tour.Drag("Look pad", {240, 30}, 0.5f);
    tour.Wait(0.3f);
    tour.Picture("look", "he looks to the right while he walks on");
    // From 350 to 15 degrees counts as 25 and not as 335. Either direction passes; that he turns
    // to the right is for the picture to show.
    Expect(std::abs(DeltaAngle(heading, Heading())) > 20, "the look pad turns nobody");
    tour.Release(Thumb);

    AppearAt(tour, city::TheCity().robberSpawns.front());
    tour.Press("Run", Other); // ahead, also without the stick
    // He gets up to speed first, so the half second measured next holds running only.
    tour.Wait(0.4f);
    from = player::Place();
    tour.Wait(0.5f);
    // 3.2 in half a second is 6.4 a second, well above the 4 asked of walking, so a mere walk does
    // not pass for a run.
    Expect(Distance(from, player::Place()) > 3.2f, "he does not run");
    tour.Picture("run", "running: one thumb on the button above the stick is enough");
    tour.Tap("Jump");
    // Asked straight after the tap, while he must still be in the air.
    Expect(!Legs().IsGrounded(), "he does not jump");
    tour.Wait(0.15f);
    tour.Picture("jump", "in the air");
    tour.Release(Other);
    tour.WaitUntil("landing", 3, [] { return Legs().IsGrounded(); });

    tour.Wait(0.7f);
    // Taken after the landing has settled; both checks below measure against this height.
    const float standing = PlayerController::Instance->PlayerCamera->Position().y;
    tour.Tap("Crouch");
    tour.Wait(0.7f);
    tour.Picture("crouch", "crouching");
    // The camera must sink by more than 0.4, and after the second tap come back to within 0.1. The
    // same button does both.
    Expect(PlayerController::Instance->PlayerCamera->Position().y < standing - 0.4f, "he does not crouch");
    tour.Tap("Crouch");
    tour.Wait(0.7f);
    Expect(PlayerController::Instance->PlayerCamera->Position().y > standing - 0.1f, "he does not stand up");
    tour.Release(Rests);
}

// Pictures alone judge the view and the animations. The wait at the end makes sure that the next
// station starts in first person.
static void LookFromOutside(Tour &tour) {
    AppearAt(tour, city::TheCity().robberSpawns.front());
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Picture("outside", "the player from behind");
    tour.Drag("Third-person look pad", {500, 0}, 0.8f);
    tour.Wait(0.7f);
    tour.Picture("round", "the view goes round him");
    tour.Hold("Zoom", 0.8f);
    tour.Wait(0.7f);
    tour.Picture("near", "and comes nearer");
    PlayerController::Instance->PlayAnimation(OtherAnimation::Dance2);
    tour.Wait(1.2f);
    tour.Picture("dance", "he dances");
    PlayerController::Instance->PlayAnimation(OtherAnimation::Sit1);
    tour.Wait(1.2f);
    tour.Picture("sit", "he sits");
    tour.Tap("Own eyes");
    tour.WaitUntil("seeing with his own eyes", 2,
        [] { return PlayerController::Instance->playerCameraState == PlayerCameraState::FirstPerson; });
    tour.Wait(0.5f);
    tour.Picture("own-eyes", "back in his own eyes");
}

static void UseDoors(Tour &tour) {
    BeInCity(tour);
    // Takes the first door of the building whose entry flag matches, goes through it and returns;
    // it throws if there is none. An index outside the list throws too, through at().
    const auto use = [&](int business, bool entry, const std::string &name) {
        for (const city::DoorPlace &door : city::TheCity().openBuildings.at(static_cast<std::size_t>(business)).doors) {
            if (door.entry != entry) continue;
            // The hinge is at one edge, so half the width along the turned door gives its middle:
            // with yaw 0 and width 1 that is hinge + (0.5, 0, 0).
            const Vec3 across = FromAngles(0, door.yaw, 0) * Vec3(door.width / 2, 0, 0), middle = door.hinge + across;
            const Vec3 out = FromAngles(0, door.yaw, 0) * Vec3(0, 0, 1.1f);
            // 1.1 in front of the door, turned by 180 degrees to face it.
            AppearAt(tour, {middle + out + Up, door.yaw + 180});
            tour.Wait(1.5f); // who has just appeared is noticed by doors a little later
            tour.Picture(name + "-door", "before a door: its handle is offered");
            const Vec3 before = player::Place();
            tour.Tap("Door handle");
            tour.Wait(1);
            // A door without the entry flag merely opens, so he walks through it; at an entry door
            // the tap alone has to bring him to the other side.
            if (!entry) {
                tour.Press("Move stick", Thumb, {0, 0.9f});
                tour.Wait(0.8f);
                tour.Release(Thumb);
            }
            tour.Wait(1);
            tour.Picture(name + "-inside", "on the other side");
            // He started 1.1 before the door, so more than 2 cannot be reached by walking up to it
            // and stopping there.
            Expect(Distance(before, player::Place()) > 2, "the door leads nowhere");
            return;
        }
        throw std::runtime_error("there is no such door");
    };
    use(2, false, "shop");
    use(5, true, "bank");
}

static void Fall(Tour &tour) {
    AppearAt(tour, city::TheCity().robberSpawns.front());
    const auto drop = [&](float metres) {
        // Measured anew for each drop, so the height counts from where he stands now.
        const Vec3 ground = PlayerPosition::Instance->GetPlayerPosition(true);
        GameManager::Instance->TeleportPlayer(ground + Up * metres, false);
        // Without this pause the wait could see the ground contact from before the teleport and
        // take it for the landing.
        tour.Wait(0.3f);
        tour.WaitUntil("landing", 5, [] { return Legs().IsGrounded(); });
        tour.Wait(0.2f);
    };
    // He may come here from a door, so this also shows that the handle vanishes once he is away
    // from it.
    Expect(!PlayerController::Instance->fpDoorHandle->IsEnabled(), "a door handle is offered in the street");
    drop(9);
    // Needs full health at the start, which is why the harmless fall comes before the harmful one.
    Expect(Health() == 100, "9 metres do harm");
    drop(13);
    // Bounded on both sides: the fall must hurt, but he must survive it for the stations that
    // follow.
    Expect(Health() < 100 && Health() > 0, "13 metres do no harm");
    tour.Picture("hurt", "fallen from 13 metres: it hurts");
}

static void LoseControl(Tour &tour) {
    AppearAt(tour, city::TheCity().robberSpawns.front());
    PlayerController &player = *PlayerController::Instance;
    player.StartTaserOnPlayer(2);
    tour.Wait(0.5f);
    tour.Picture("tasered", "hit by a taser: no controls");
    // Taken during the taser, 0.5 seconds in; with the 2 seconds that follow, the stick is pressed
    // after 2.5, when an effect of 2 must be over.
    const Vec3 from = player::Place();
    tour.Wait(2);
    tour.Press("Move stick", Thumb, {0, 0.9f});
    tour.Wait(1);
    tour.Release(Thumb);
    Expect(Distance(from, player::Place()) > 2, "the taser never ends");

    player.SetHandcuffed(true);
    tour.Tap("Switch view");
    tour.Wait(1);
    tour.Drag("Third-person look pad", {700, 0}, 0.8f);
    tour.Wait(0.5f);
    tour.Picture("handcuffed", "handcuffed, seen from outside");
    // Freed before the view goes back, so no later station gets a player in handcuffs.
    player.SetHandcuffed(false);
    tour.Tap("Own eyes");
    tour.WaitUntil("seeing with his own eyes", 2,
        [] { return PlayerController::Instance->playerCameraState == PlayerCameraState::FirstPerson; });
}

static void HoldOtherScreens(Tour &tour) {
    AppearAt(tour, city::TheCity().robberSpawns.front());
    constexpr int pistol = 2;
    // With a weapon in hand its buttons belong to the picture as well.
    PlayerController::Instance->weapsManager->SelectWeapon(pistol, true, false);
    const int width = App::ScreenWidth(), height = App::ScreenHeight();
    // A wide and a narrow shape: 1600 to 720 is about 2.2, 1024 to 768 about 1.3.
    for (auto [name, wide, high] : {std::tuple{"phone", 1600, 720}, {"tablet", 1024, 768}}) {
        App::SetScreenSize(wide, high);
        tour.Wait(0.5f);
        tour.Picture(name, fmt::format("all buttons on a screen of {} x {}", wide, high));
    }
    // Without this, all later pictures would have the size of the tablet.
    App::SetScreenSize(width, height);
    tour.Wait(0.1f);
}

const Tour::Station playerMoveStation{190, "player: move", MoveOnFoot};
const Tour::Station playerOutsideStation{200, "player: outside", LookFromOutside};
const Tour::Station playerDoorsStation{210, "player: doors", UseDoors};
const Tour::Station playerFallStation{220, "player: fall", Fall};
const Tour::Station playerTaserStation{230, "player: taser", LoseControl};
const Tour::Station playerScreensStation{240, "player: screens", HoldOtherScreens};

}
