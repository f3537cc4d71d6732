/*
 * Scripted walks through the houses: a robbery alone, one online with a second client, a walk in
 * and out by the doors, and a look at furnished rooms with no game going on. Each walk is handed
 * to a Tour::Station and drives the game by taps, waits and pictures, while Expect checks the
 * state in between. The robberies share their steps: GoIn enters, Use puts the player before a
 * thing and triggers it, StealLoot and CrackSafe build on Use, and LeaveHouse goes out. Use works
 * only while the player is inside, since AreaOf searches the interior he is in.
 */
#include "characters/actors_manager.h"
#include "characters/ai_character.h"
#include "characters/single_player_characters.h"
#include "characters/singleplayer.h"
#include "content/city/city.h"
#include "content/houses/house_scene.h"
#include "content/houses/plans.h"
#include "content/tour/burglary.h"
#include "content/tour/errand.h"
#include "content/tour/online.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/layers.h"
#include "core/player_data.h"
#include "core/world_numbers.h"
#include "engine/graphics.h"
#include "engine/navigation.h"
#include "engine/physics.h"
#include "engine/scene.h"
#include "engine/ui.h"
#include "houses/door.h"
#include "houses/house_creator.h"
#include "houses/house_heists.h"
#include "houses/house_interior.h"
#include "houses/house_interiors_data.h"
#include "houses/house_loot.h"
#include "houses/house_object.h"
#include "houses/house_safe.h"
#include "houses/interiors.h"
#include "multiplayer/mp_client.h"
#include "multiplayer/protocol/client_commands.h"
#include "player/character_health.h"
#include "player/character_info.h"
#include "player/fp_camera_look.h"
#include "player/fp_weapon_list.h"
#include "player/game_manager.h"
#include "player/interact_area.h"
#include "player/interactable_object.h"
#include "player/player_3rd_character.h"
#include "player/player_controller.h"
#include "player/player_position.h"
#include "player/the_player.h"
#include "services/bare_client.h"
#include "services/game_server.h"
#include "ui/objectives_ui.h"
#include "ui/win_screen_ui.h"

#include <fmt/format.h>

#include <numeric>
#include <stdexcept>
#include <thread>

namespace content {

using namespace engine;
using namespace game;

namespace {

// Use puts his middle 1.05 above the floor, so the eyes come to 1.7.
constexpr float Eyes = 0.65f; // above the player's middle

// Gives -1 while he is in no house, which is what LeaveHouse checks for.
int HouseOfPlayer() { return GameManager::Instance->PlayerInHouseInterior(); }

// The player must already stand before a door, as he does after ComeToHouse or LeaveHouse. The
// wait leaves time for the change of interior before the numbers are compared.
void GoIn(Tour &tour, int number) {
    tour.Tap("Door handle");
    tour.Wait(1.5f);
    Expect(HouseOfPlayer() == number, "the door leads elsewhere");
}

/// Where there is most to see: many doors open towards a wall.
void LookIntoHouse(Tour &tour) {
    const Vec3 here = player::Place();
    float clearest = 0, farthest = 0;
    // Tries 24 directions, 15 degrees apart, and keeps the one whose wall is farthest. A ray that
    // meets nothing within 30 doesn't count, and if none meets anything he looks along yaw 0.
    for (float yaw = 0; yaw < 360; yaw += 15)
        if (const Hit wall = Physics::Ray(here + Up * Eyes, FromAngles(0, yaw, 0) * Forward, 30,
                Bits(layer::Default, layer::InteriorCollider, layer::InteriorProps));
            wall && wall.distance > farthest)
            clearest = yaw, farthest = wall.distance;
    PlayerPosition::Instance->SetPlayerPosition(here, {0, clearest, 0}, false, false);
    tour.Wait(0.2f);
}

/// The space from which a thing can be used.
const BoxCollider &AreaOf(const InteractableObject &thing) {
    // Only the interior the player is in now is searched, so a thing from another house ends in
    // the exception below. The first area that lists the thing is taken.
    for (const Ref<InteractArea> &area : HouseCreator::Instance->Interior(HouseOfPlayer())->interactAreas)
        for (const Ref<InteractableObject> &other : area->interactableObjects)
            if (other == &thing) return area->Object().Need<BoxCollider>();
    throw std::runtime_error("the thing can't be used from anywhere");
}

/// Stands where it can be seen, looks at it and does what is offered.
void Use(Tour &tour, const InteractableObject &thing, const char *name, const char *seen) {
    const Vec3 middle = thing.objCollider->Bounds().Centre();
    const BoxCollider &area = AreaOf(thing);
    // The floor is sought up to 4 below the thing. It gives the height to stand at, whether the
    // thing lies low or hangs on a wall.
    const Hit floor = Physics::Ray(middle, -Up, 4, Bits(layer::InteriorCollider));
    if (!floor) throw std::runtime_error("the thing hangs over nothing");
    const float height = floor.point.y + 1.05f;
    // Searches in growing rings, so the nearest fitting place wins. The first ring grows with the
    // drop from the eyes to the thing, which keeps the look down at about 53 degrees or less: a
    // thing 0.5 above the floor gives (1.7 - 0.5) * 0.75 = 0.9, while one at 1.0 gives 0.525 and
    // so starts at 0.7.
    for (float metres = std::max(0.7f, (height + Eyes - middle.y) * 0.75f); metres < 2.5f; metres += 0.3f)
        for (int turn = 0; turn < 16; ++turn) {
            // Sixteen places on each ring, 22.5 degrees apart. A place must pass the three tests
            // below: sight, area and room to stand.
            const Vec3 aside = FromAngles(0, 22.5f * static_cast<float>(turn), 0) * Vec3(0, 0, metres);
            const Vec3 place = Vec3(middle.x, height, middle.z) + aside, eye = place + Up * Eyes;
            const Hit sight =
                Physics::Ray(eye, glm::normalize(middle - eye), 5, SeenLayers & ~Bits(layer::PlayerPosition));
            // The first thing the ray meets must be the thing's own object; a wall or a prop in
            // between rules the place out.
            if (!sight || &sight.collider->Object() != &thing.Object()) continue;
            // The height is replaced by that of the area's own centre, so only the position on the
            // floor decides.
            if (!area.Contains({place.x, area.Bounds().Centre().y, place.z})) continue;
            // The capsule ends 0.82 below his middle, which is 0.23 above the floor, so the floor
            // itself doesn't count as an obstacle.
            if (!Physics::InCapsule(place + Up * 0.5f, place - Up * 0.5f, 0.32f,
                    Bits(layer::Default, layer::InteriorCollider, layer::InteriorProps))
                     .empty())
                continue;
            const Vec3 angles = ToAngles(LookRotation(middle - eye));
            PlayerPosition::Instance->SetPlayerPosition(place, {0, angles.y, 0}, false, false);
            // The body takes only the yaw; the pitch goes to the camera, which counts it the other
            // way round and with a sign: 350 becomes 10, and 30 becomes -30.
            GameManager::Instance->Player->Need<FP_CameraLook>().rotationY =
                angles.x > 180 ? 360 - angles.x : -angles.x;
            tour.Wait(1.5f); // who has just appeared is noticed a little later
            tour.WaitUntil(
                "an action to be offered", 4, [] { return ObjectivesUI::Instance->ObjectiveButtonVisible(); });
            // An empty name means that no picture is wanted; the thing is used all the same.
            if (*name) tour.Picture(name, seen);
            tour.Tap("Objective button");
            tour.Wait(0.8f);
            return;
        }
    throw std::runtime_error("the thing can't be seen from anywhere");
}

// The number is the objectId that the heist records keep, and serves as an index into the
// interior's list. The interior must be loaded; a number outside the list makes at() throw.
HouseObject &ObjectOf(int house, int number) {
    return *HouseCreator::Instance->Interior(house)->objectList.at(static_cast<std::size_t>(number));
}

}

// Doesn't walk to the door: the player is set down where one arrives by it and turned half round,
// so that he faces it. Doors count from 0, and it need not be the one he came in by.
void LeaveHouse(Tour &tour, int number, std::size_t door) {
    const HouseInteriorLayout &layout = HouseInteriorsData::Instance->interiorData.at(static_cast<std::size_t>(number));
    const houses::Arrival inside = houses::ArrivalsOf(number, layout).at(door);
    PlayerPosition::Instance->SetPlayerPosition(inside.position, {0, inside.yaw + 180, 0}, false, false);
    tour.Wait(2); // who has just appeared is noticed a little later
    tour.Tap("Door handle");
    tour.Wait(1.5f);
    // No house and a place less than 3 from the spot before this very door: together they tie the
    // way out to the door that was asked for.
    Expect(HouseOfPlayer() == -1 && Distance(player::Place(), BeforeHouse(number, door).position) < 3,
        "the door does not lead before the house");
}

// The player must be in this house and the loot not yet taken. Without pictures, empty names are
// passed on to Use.
void StealLoot(Tour &tour, int house, int object, bool pictures) {
    HouseLoot &loot = *ObjectOf(house, object).houseLoot;
    // Loot whose parent can itself be used is reached by using the parent first; otherwise the
    // cash is taken straight away.
    if (auto *drawer = loot.Object().Parent()->Get<InteractableObject>())
        Use(tour, *drawer, pictures ? "drawer" : "", "a drawer may hold something");
    Use(tour, *loot.cashInteractable, pictures ? "loot" : "", "there it is"); // online the server gives it to him
    Expect(loot.houseLootState == HouseLootState::Stolen, "the loot is still there");
}

namespace {

/// Mounts the drill, which soon runs.
HouseSafe &DrillSafe(Tour &tour, int house) {
    // The record names the safe by its objectId. Only the first safe is drilled, and the house
    // must have one, since front() of an empty list is undefined.
    HouseSafe &safe =
        *ObjectOf(house, HouseHeists::Instance->houseHeists.at(static_cast<std::size_t>(house)).safes.front().objectId)
             .houseSafe;
    if (InteractableObject *cover = safe.interactableBlocker.Get()) {
        Use(tour, *cover, "cover", "the safe stands behind this door");
        // Using the cover moves it on by one state. If the next state is 1 again, that use has
        // just shut it, and a second one opens it.
        if (cover->NextStateId() == 1) Use(tour, *cover, "", ""); // it was open
    }
    // Nothing is tapped after this. The safe's own state tells when the drill has been mounted and
    // runs.
    FP_WeaponList::Instance->SetDrill(1);
    tour.Wait(3);
    tour.Picture("mounting", "the drill is being mounted");
    tour.WaitUntil("the drill to run", 12, [&] { return safe.houseSafeState == HouseSafeState::Cracking; });
    return safe;
}

// Follows the safe from Cracking through Cracked to Stolen. The player isn't moved in between, so
// he stays before the safe, which he must do to get the money.
void CrackSafe(Tour &tour, int house) {
    const HouseSafe &safe = DrillSafe(tour, house);
    tour.Wait(2);
    tour.Picture("cracking", "a safe is being cracked");
    tour.WaitUntil("the safe to open", 60, [&] { return safe.houseSafeState == HouseSafeState::Cracked; });
    tour.Wait(6);
    tour.Picture("safe-open", "and emptied: who stands before it takes the money");
    tour.WaitUntil("the safe to be empty", 40, [&] { return safe.houseSafeState == HouseSafeState::Stolen; });
    tour.Wait(0.5f);
    tour.Picture("safe-empty", "nothing is left");
}

// Adds up all the purses, so a payout is noticed whichever of them it goes to.
int CrewMoney() {
    const auto &purses = PlayerData::Instance->sgRobberMoney;
    return std::accumulate(purses.begin(), purses.end(), 0);
}

// Robs house 0 to the last note and waits for the pay, then resets the house and checks that it
// can be robbed again.
void RobHouse(Tour &tour) {
    constexpr int House = 0;
    BeginAnew(tour);
    ComeToHouse(tour, House);
    tour.Picture("front-door", "before a front door: the house behind it stands ready");
    GoIn(tour, House);
    LookIntoHouse(tour);
    tour.Picture("inside", "the robbery has begun");
    const HouseHeists &heists = *HouseHeists::Instance;
    const HouseHeistData &record = heists.houseHeists.at(House);
    // Both have to be read before the first theft. With 1500 in the purses and 4000 in the house,
    // the purses must hold 5500 at the end.
    const int all = heists.GetHouseRemainingCash(House), before = CrewMoney();
    StealLoot(tour, House, record.loot.front().objectId, true);
    tour.Tap("House robbery");
    tour.Wait(1);
    tour.Picture("dialog", "what can be stolen here, and what is gone already");
    tour.Tap("Close house robbery");
    CrackSafe(tour, House);
    // Begins at 1, because the first loot was taken above, with pictures.
    for (std::size_t i = 1; i < record.loot.size(); ++i)
        StealLoot(tour, House, record.loot[i].objectId, false);
    Expect(heists.GetHouseRemainingCash(House) == 0, "something is left in the house");
    tour.WaitUntil("the police to give up", 120, [] { return WinScreenUI::Instance->IsVisible(); });
    // The screen can be seen before its close button is active, so a tap on Close has to wait for
    // the button too.
    tour.WaitUntil("the end of the celebration", 40, [] { return WinScreenUI::Instance->closeButton->IsActive(); });
    tour.Picture("paid", "the police have lost him");
    // The sums must match exactly, so anything else that changed the purses since the start would
    // fail here as well.
    Expect(CrewMoney() - before == all, "not all was paid at once");
    tour.Tap("Close");
    if (tour.Shows("Later")) tour.Tap("Later"); // whether he likes the game
    tour.Wait(1);

    // The house is reset while the player is outside, so that he comes into it again by the door
    // as on a first visit.
    LeaveHouse(tour, House);
    HouseHeists::Instance->ResetHouseHeist(House);
    ComeToHouse(tour, House);
    GoIn(tour, House);
    Expect(HouseHeists::Instance->GetHouseRemainingCash(House) > 0, "there is nothing new to steal");
    // A drill that runs again shows that the safe has been reset along with the loot; its opening
    // isn't awaited.
    DrillSafe(tour, House);
}

/// What somebody else takes is gone for all, and the safe opens for all.
void RobHouseTogether(Tour &tour) {
    constexpr int House = 0;
    auto &server = NewOnline<services::GameServer>("Game server");
    auto &max = NewOnline<services::BareClient>("Max");
    const city::Spot before = BeforeHouse(House);
    JoinServer(tour, before.position - Up, before.yaw);
    // The id comes with the connection, so the guest can be looked up only after JoinServer.
    const services::Guest &guest = *server.Find(MPClient::Instance->myPlayerId);
    // The same 5000 are booked twice, in the server's records and in the player's own data, so
    // that both sides agree when the drill is bought.
    server.records->Earn(guest.account, guest.TheTeam(), 0, 5000);
    PlayerData::Instance->GivePlayerMoney(5000);
    Errand(tour).Buy("Drill");
    AwaitHouse(tour, House);
    GoIn(tour, House);
    max.Spawn(player::Place(), 0);
    tour.Wait(1);
    const HouseHeistData &record = HouseHeists::Instance->houseHeists.at(House);
    // Max acts through commands alone: he is told into the house first and takes the loot after
    // that.
    max.Command(client_command::HouseInterior, 1, House);
    // He takes the last loot and the player the first, so the house needs at least two.
    max.Command(client_command::StealsLoot, House, record.loot.back().objectId);
    tour.Wait(1);
    // The player did nothing to this loot himself; the other's command alone must have changed its
    // record.
    Expect(record.loot.back().state == HouseLootState::Stolen, "what another has taken is still there");
    StealLoot(tour, House, record.loot.front().objectId, false);
    tour.Tap("House robbery");
    tour.Wait(1);
    tour.Picture("online", "two things are gone: one has been taken by another player");
    tour.Tap("Close house robbery");
    CrackSafe(tour, House);
    // Max goes first, then the player, and the server is destroyed last, when both have left it.
    max.Leave();
    max.Object().Destroy();
    LeaveServer(tour);
    server.Object().Destroy();
}

const Tour::Station togetherStation{1102, "houses: online", RobHouseTogether};
const Tour::Station robStation{1100, "houses: rob", RobHouse};

/// In by one door and out by the next, with a teammate; through the mansion alone.
void WalkThroughHouses(Tour &tour) {
    constexpr int First = 3;
    BeginAnew(tour);
    Player3RDCharacter *follower = nullptr;
    // Keeps the last member of the crew who isn't being played. The lines below need that there is
    // one.
    for (const Ref<Player3RDCharacter> &member : SinglePlayerCharacters::Instance->playerCharacters)
        if (member != PlayerController::Instance->current3RDCharacter) follower = member.Get();
    for (const int number : {First, 10, Mansion}) {
        const auto waitFor = [&](const char *what) {
            if (number == Mansion) return;
            // The condition does work as well: whenever it is asked, it restores the teammate's
            // health and shakes off the cops, so that he survives the wait.
            tour.WaitUntil(what, 40, [&] {
                follower->characterInfo->health->SetHealth(100, 100);
                ActorsManager::Instance->ClearChasingCops(); // or he would fight before the house
                // Comparing with the player's own number serves both ways, into the house and out
                // of it.
                return follower->characterInfo->GetInteriorId() == HouseOfPlayer();
            });
        };
        ComeToHouse(tour, number);
        // He has to walk from there by himself, so he is set down on the nearest navigable point
        // and not on the spot itself.
        const NavPoint near = Navigation::Nearest(BeforeHouse(number, 0, 6).position, 6);
        ActorsManager::Instance->SpawnActor(*follower->characterAI, near.position, Zero);
        if (follower->characterAI->GetActiveAI() != ActiveAIType::Aggressive) follower->TeammateCommand(1); // follow me
        const std::size_t doors = city::TheCity().houses.at(static_cast<std::size_t>(number)).doors.size();
        for (std::size_t door = 0; door < doors; ++door) {
            GoIn(tour, number);
            waitFor("the teammate to come in");
            LookIntoHouse(tour);
            tour.Picture(fmt::format("house-{}-door-{}", number, door + 1),
                fmt::format("in by door {} of house {}", door + 1, number));
            // With three doors he goes in by 0 and out by 1, in by 1 and out by 2, in by 2 and out
            // by 0. So each door is used both ways, and he comes out before the one that the next
            // round enters. A single door serves for both.
            LeaveHouse(tour, number, (door + 1) % doors);
            waitFor("the teammate to come out");
            // Wanted for one visit, he would otherwise still be so on the next.
            Singleplayer::Instance->ClearWantedLevel(false, false);
            tour.Wait(1);
        }
    }
}

const Tour::Station doorsStation{1105, "houses: doors", WalkThroughHouses};

/// From a corner of a room to its middle.
struct View {
    int house;
    // An index into the rooms of the house's plan.
    std::size_t room;
    // The corner with the highest coordinates instead of the one with the lowest.
    bool farCorner;
    const char *name, *seen;
};

constexpr View views[]{
    {7, 0, true, "green-sofa", "a living room with a fire"},
    {20, 0, false, "quiet", "a quiet living room"},
    {28, 0, false, "blue", "a blue one, where books are read"},
    {45, 0, false, "kitchen", "a kitchen for five"},
    {45, 5, true, "bedroom", "a bedroom"},
    {50, 6, true, "desk", "a bedroom with a desk"},
    {34, 3, true, "mansion", "the mansion's hall"},
};

void BuildHouses(Scene &scene) {
    SceneObject &managers = SceneObject::New("Managers", nullptr, &scene);
    managers.Add<HouseInteriorsData>();
    SceneObject &asleep = managers.AddChild("Asleep");
    // Switched off before it gets its GameManager; Instance is then set by hand, so that the
    // manager can be found without a game being run.
    asleep.SetActive(false);
    GameManager::Instance = asleep.Add<GameManager>(); // nobody plays, but safes ask who does
    // Slices are counted from 0 until BuildHouseScene returns false, with a short pause after
    // each.
    for (int slice = 0; houses::BuildHouseScene(scene, slice); ++slice)
        std::this_thread::sleep_for(std::chrono::milliseconds(2)); // others draw the surfaces
    Environment &air = Environment::Get();
    air.outdoors = 0;
    air.ambientSky = {0.75f, 0.75f, 0.75f, 1};
    air.ambientEquator = {1, 1, 1, 1};
}

/// The rooms, without a game going on in them.
void LookIntoRooms(Tour &tour) {
    Scenes::Register("Rooms", std::function<void(Scene &)>(BuildHouses));
    Scenes::Load("Rooms");
    tour.Wait(0.1f);
    auto &camera = SceneObject::New("Eye").Add<Camera>();
    camera.fieldOfView = 62;
    camera.layers = AllLayers & ~Bits(4, 8, 10, 11, 14, 15, 16);
    constexpr float Aside = 0.35f, Height = 1.65f;
    HouseInterior *seen = nullptr;
    for (const View &view : views) {
        HouseCreator &creator = *HouseCreator::Instance;
        creator.LoadInterior(view.house);
        // The safes appear while the house is being built, so they are switched off anew each time
        // the condition is asked.
        tour.WaitUntil("the house to be built", 30, [&] {
            for (HouseSafe *safe : Scenes::Main().All<HouseSafe>())
                safe->SetEnabled(false); // nobody is there to crack it
            return creator.IsInteriorLoaded(view.house);
        });
        // House 45 is shown twice in a row; its interior is then just switched off and on again.
        if (seen) seen->Object().SetActive(false);
        seen = creator.Interior(view.house);
        seen->Object().SetActive(true);
        const houses::Plan &plan = houses::PlanOf(view.house);
        const houses::Plan::Room &room = plan.rooms.at(view.room);
        const houses::Plan::Area &floor = room.floors.front();
        // The corner is drawn in by 0.35 both ways to keep the camera out of the walls. On a floor
        // from (0, 0) to (4, 6) the far corner gives (3.65, 5.65), the near one (0.35, 0.35), and
        // the middle is (2, 3).
        const Vec2 corner = view.farCorner ? floor.high - Aside : floor.low + Aside,
                   middle = (floor.low + floor.high) * 0.5f;
        // Measured from the floor of the room's own storey, so that rooms upstairs are seen from
        // the same height.
        const float eyes = plan.FloorOf(room.storey) + Height;
        // Plans are flat: their y becomes the interior's z, and ToWorld carries the point to where
        // the interior stands.
        camera.Object().SetPosition(seen->Object().ToWorld({corner.x, eyes, corner.y}));
        camera.Object().LookAt(seen->Object().ToWorld({middle.x, eyes - 0.75f, middle.y}));
        tour.Wait(0.3f);
        tour.Picture(view.name, view.seen);
    }
}

const Tour::Station roomsStation{1110, "houses: rooms", LookIntoRooms};

}

}
