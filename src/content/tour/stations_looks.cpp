/*
 * Sets people up in rows and takes pictures of their looks, movements, garments and headwear, on a
 * bare stage or in a street of the city. A look is a list of numbers: Draws makes some by role,
 * others are spelled out or gathered from the catalogue. LineUp turns looks into dressed people,
 * Look aims the camera on the stage, and Send removes the people before the next group. The stage
 * must be registered before LineUp loads it.
 */
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/part_selectors.h"
#include "content/people/catalogue.h"
#include "content/people/ready_made.h"
#include "content/scenes/game_scene.h"
#include "content/tour/road.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "engine/animation.h"
#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/physics.h"
#include "engine/ui.h"
#include "player/character_info.h"
#include "world/sky_manager.h"

#include <set>

namespace content {

namespace {

constexpr float Ahead = 1.3f, Aside = 0.95f; // metres between people

// The collider and the mesh are the same box, 1 high with its centre at -0.5, so its upper side
// lies at 0, where people stand.
void BuildStage(Scene &scene) {
    AddDaylight(scene);
    SceneObject &floor = SceneObject::New("Floor", nullptr, &scene);
    floor.Add<BoxCollider>().Set({0, -0.5f, 0}, {80, 1, 80});
    floor.Add<MeshRenderer>([](MeshRenderer &renderer) {
        renderer.mesh = std::make_shared<Mesh>();
        renderer.mesh->AddBox({0, -0.5f, 0}, {80, 1, 80}, {0.55f, 0.57f, 0.6f});
        renderer.materials = {std::make_shared<Material>()};
    });
    // Look searches only the roots of the scene for cameras, so this one must stay a root.
    SceneObject::New("Eye", nullptr, &scene).Add<Camera>().farPlane = 300;
}

/// Places are seen from those who stand there: z ahead of them. The sun shines into their faces.
const Quat Facing = FromAngles(0, 180, 0);

// Both points are given as seen from the people and turned half round here: (1, 2, 5) lies at (-1,
// 2, -5) in the scene.
void Look(Vec3 from, Vec3 at, float fieldOfView) {
    for (SceneObject *object : Scenes::Main().Roots()) {
        Camera *camera = object->Get<Camera>();
        if (!camera) continue;
        camera->fieldOfView = fieldOfView;
        object->SetPose(Facing * from, LookRotation(Facing * (at - from)));
    }
}

using Looks = std::vector<CustomCharacterData>;

/// Everybody in rows, dressed by the game's own generator. Returns them.
std::vector<Ref<CharacterInfo>> LineUp(
    Tour &tour, const Looks &looks, int row, Vec3 middle = Zero, Quat facing = Facing) {
    // The default middle means the stage, which is loaded afresh. Any other place belongs to the
    // scene that is already there, which then stays loaded.
    if (middle == Zero) Scenes::Load("Stage");
    tour.Wait(0.1f);
    std::vector<Ref<CharacterInfo>> people;
    for (std::size_t i = 0; i < looks.size(); i++) {
        CharacterInfo *one = CharactersManager::Instance->CreateCharacter(
            looks[i], CharacterConfigType::Selection, true, true, Scenes::Main(), false);
        const int place = static_cast<int>(i);
        // Columns are centred on the middle, and further rows stand behind the first. In rows of
        // 12, place 13 is in the second column of the second row: (1 - 5.5) * 0.95 = -4.275
        // sideways and 1.3 back.
        one->Object().SetPose(
            middle + facing * Vec3((static_cast<float>(place % row) - static_cast<float>(row - 1) / 2) * Aside, 0,
                                  -static_cast<float>(place / row) * Ahead),
            facing);
        people.emplace_back(one);
    }
    // Garments arrive over time, so nobody is switched on before the last one is complete.
    tour.WaitUntil("everybody is dressed", 60, [&] {
        return std::all_of(people.begin(), people.end(), [](const auto &one) { return one->GenerationComplete(); });
    });
    for (std::size_t i = 0; i < people.size(); i++) {
        people[i]->Object().SetActive(true);
        // Neighbours get different manners: 0, 7, 5, 3, 1, 8, 6, 4, 2, and then from the start
        // again.
        people[i]->Object().GetBelow<Animator>()->Set("Manner", static_cast<int>(i * 7 % 9));
    }
    tour.Wait(1.5f);
    return people;
}

// The list is emptied too, so that it doesn't go on holding people who have been deleted.
void Send(std::vector<Ref<CharacterInfo>> &people) {
    for (const Ref<CharacterInfo> &one : people)
        one->DeleteCharacter();
    people.clear();
}

// Has its own generator, so what was drawn before has no influence, and the same seed starts the
// same row of numbers each time.
Looks Draws(PersonRole role, int count, std::uint64_t seed) {
    Random random(seed);
    Looks looks;
    for (int i = 0; i < count; i++)
        looks.push_back(DrawLook(*CharacterGenerator::Instance, role, random));
    return looks;
}

/// The first passer-by whose look holds these numbers.
CustomCharacterData SomebodyWith(const CustomCharacterData &choice) {
    // The numbers must stand in the look side by side and in the same order. Among 400 draws the
    // first match is returned, and an empty look if there is none.
    for (const CustomCharacterData &look : Draws(PersonRole::Civilian, 400, 2))
        if (std::search(look.begin(), look.end(), choice.begin(), choice.end()) != look.end()) return look;
    return {};
}

/// All kinds of people, and two of them closely.
void Parade(Tour &tour) {
    Scenes::Register("Stage", std::function<void(Scene &)>(BuildStage));

    auto people = LineUp(tour, Draws(PersonRole::Civilian, 60, 1), 12);
    Look({0, 3.6f, 5.4f}, {0, 0.2f, -1.9f}, 64);
    tour.Picture("passers-by", "sixty passers-by, hardly two alike");
    Look({-5.2f, 1.45f, 2.6f}, {-4.2f, 1.05f, 0}, 52);
    tour.Picture("passers-by-near", "some of them, as one meets them");
    Send(people);

    people = LineUp(tour, Draws(PersonRole::Civilian, 20, 7), 10);
    // Twenty people get the numbers 2 to 21, a different one each.
    for (std::size_t i = 0; i < people.size(); i++) // surrendering, dancing, singing, on the phone, seated …
        people[i]->Object().GetBelow<Animator>()->Set("OtherAnimation", static_cast<int>(i + 2));
    tour.Wait(1.5f);
    Look({0, 1.7f, 4.4f}, {0, 0.75f, -0.4f}, 58);
    tour.Picture("movements", "nothing comes apart whatever they do");
    for (std::size_t i = 0; i < people.size(); i++) {
        Animator &body = *people[i]->Object().GetBelow<Animator>();
        // The movement from before is ended first. In each row of ten, the first two then crouch
        // idly, the next three walk crouching, and the last five walk upright with gaits 0 to 4.
        body.Set("OtherAnimation", 0), body.Set("Manner", 0);
        body.Set("Idle", i % 10 < 2), body.Set("Walking", i % 10 >= 2);
        body.Set("Crouching", i % 10 < 5);
        body.Set("Gait", static_cast<int>(i % 5));
    }
    tour.Wait(1.3f);
    tour.Picture("walks", "crouching, and four ways to walk");
    Send(people);

    Looks all;
    for (PersonRole role : {PersonRole::Police, PersonRole::Swat, PersonRole::Fbi, PersonRole::Guard,
             PersonRole::Gangster, PersonRole::Robber, PersonRole::Gunman, PersonRole::Clerk}) {
        // Three for each of eight roles make 24, which fill two rows of twelve.
        const Looks some = Draws(role, 3, 3);
        all.insert(all.end(), some.begin(), some.end());
    }
    people = LineUp(tour, all, 12);
    Look({0, 2.4f, 6.6f}, {0, 0.85f, -0.6f}, 52);
    tour.Picture("services", "cops, guards, gangsters, robbers and clerks");
    Send(people);

    // What players may put on besides
    people = LineUp(tour,
        {{0, 40, 1, 5, 139, 1, 4, 112, 2, 0, 43}, {0, 40, 1, 5, 105, 1, 3, 109, 2, 1, 0, 60, 1, 1},
            {0, 40, 1, 7, 27, 2, 0, 55}, {0, 40, 1, 9, 28, 2, 3, 17, 29, 2, 1, 17},
            {0, 40, 1, 8, 69, 1, 2, 68, 1, 1, 3, 2, 0, 11}, {0, 40, 1, 0, 41, 1, 1, 96, 1, 2, 37, 1, 3},
            {1, 74, 1, 5, 104, 1, 1, 127, 2, 1, 13, 117, 2, 1, 13}, {1, 74, 1, 7, 119, 2, 0, 38},
            {1, 74, 1, 9, 141, 1, 3}, {1, 74, 1, 3, 141, 1, 4, 122, 2, 0, 30}, {1, 74, 1, 6, 106, 1, 1, 108, 2, 0, 11}},
        11);
    Look({0, 1.5f, 6.2f}, {0, 0.9f, 0}, 50);
    tour.Picture("wardrobe", "helmets, masks, overalls and what else there is");
    Send(people);

    Looks own;
    // The looks in the slots of both teams come first, then the default look of each skeleton.
    for (int team : {0, 1})
        for (int slot = 0; slot < PlayerData::Instance->CustomCharactersCount(team); slot++)
            own.push_back(PlayerData::Instance->GetCustomCharacterData(team, slot));
    for (SkeletonType skeleton : {SkeletonType::Male, SkeletonType::Female})
        own.push_back(CharacterGenerator::DefaultLook(skeleton));
    people = LineUp(tour, own, 8);
    Look({0, 1.5f, 5.2f}, {0, 0.95f, 0}, 42);
    tour.Picture("players-looks", "those with whom players begin");
    Send(people);

    for (Team team : {Team::Robbers, Team::Cops}) {
        Looks readyMade;
        // These looks are kept as text and have to be parsed into numbers before LineUp can use
        // them.
        for (const std::string &look : ReadyMadeLooks(team))
            readyMade.push_back(PlayerData::ParseNumbers(look, {}));
        people = LineUp(tour, readyMade, 6);
        Look({0, 1.7f, 4.1f}, {0, 0.82f, -0.4f}, 50);
        tour.Picture(team == Team::Cops ? "ready-made-cops" : "ready-made-robbers", "whom else one can play online");
        Send(people);
    }
}

/// Face to face with four of them, and with their shoulders.
void Meet(Tour &tour) {
    // Registered here again, so that this station doesn't depend on Parade having run.
    Scenes::Register("Stage", std::function<void(Scene &)>(BuildStage));
    auto people = LineUp(tour,
        {SomebodyWith({38, 2, 2, 2}), SomebodyWith({73, 2, 0, 1}), SomebodyWith({38, 2, 0, 0}),
            SomebodyWith({73, 2, 1, 4})},
        4);
    for (std::size_t i = 0; i < people.size(); i++) {
        // Position is a place in the scene. Facing is half a turn, so applying it once more gives
        // the place as Look expects it, and Look turns it back.
        const Vec3 head = Facing * people[i]->Object().Position() + Vec3(0, 1.66f, 0);
        Look(head + Vec3(0.18f, 0.02f, 0.85f), head, 42);
        tour.Picture("portrait-" + std::to_string(i + 1), "face to face");
        Look(head + Vec3(-0.75f, 0.1f, 0.75f), head - Vec3(0, 0.13f, 0), 52);
        tour.Picture("portrait-side-" + std::to_string(i + 1), "half from the side");
    }
    Send(people);
}

/// Everything that one can put on, each garment once on both builds, from ahead and from behind.
void TryGarments(Tour &tour) {
    constexpr int Row = 7;
    Scenes::Register("Stage", std::function<void(Scene &)>(BuildStage));
    // Larger pictures for this station only; the size is set back at the end, or the stations
    // after it would keep it.
    engine::App::SetScreenSize(1920, 1080);
    Looks looks;
    for (const RCCM_Gender &gender : CharacterGenerator::Instance->customizations->genderSelect->genders) {
        // The customizations are of several kinds, and the one with the outfits is known by its
        // type. Each gender must have one, since the result is used without a check.
        const auto outfits = std::find_if(gender.customizations.begin(), gender.customizations.end(),
            [](const auto &one) { return dynamic_cast<RCCM_OutfitSelect *>(one.Get()); });
        // One set for each gender: a garment that belongs to several of its outfits is taken once,
        // but again for the other build.
        std::set<const RCCM_MeshSelect *> seen;
        for (const RCCM_Outfit &outfit : static_cast<RCCM_OutfitSelect *>(outfits->Get())->outfits)
            for (const auto &choice : outfit.collections)
                for (int group = 0; seen.insert(choice.Get()).second || group > 0; group++) {
                    // Insertion succeeds only the first time, so a garment met before is skipped
                    // at group 0, while later groups pass because group is above 0. With three
                    // groups, 0, 1 and 2 are added, and the loop ends here at 3.
                    if (group == static_cast<int>(choice->meshGroups.size())) break;
                    // The way down the catalogue as numbers: gender, outfit select, outfit,
                    // garment and last the mesh group.
                    looks.push_back({gender.customizationId, (*outfits)->customizationId, 1, outfit.customizationId,
                        choice->customizationId, 1, group});
                }
    }
    for (std::size_t i = 0; i < looks.size(); i += Row) {
        // The last row may be shorter than seven; std::min keeps the end of the range within the
        // looks.
        auto people = LineUp(tour, Looks(looks.begin() + i, looks.begin() + std::min(i + Row, looks.size())), Row);
        // The camera changes sides, and the people stay as they are.
        for (float side : {1.0f, -1.0f}) {
            Look({0, 1.5f, 7.3f * side}, {0, 0.85f, 0}, 30);
            tour.Picture(
                fmt::format("garments-{}-{}", i / Row + 1, side > 0 ? "ahead" : "behind"), "what one can wear");
        }
        Send(people);
    }
    engine::App::SetScreenSize(1280, 720);
}

/// What one can put on a head, over each kind of hair: a choir on steps that turns round.
void TryHeads(Tour &tour) {
    // All has 16 entries, which makes four sheets of four rows. The loop below reads whole sheets,
    // so their number must stay a multiple of this.
    constexpr std::size_t Rows = 4;
    constexpr Vec3 Step{0.6f, 0.42f, -0.8f}; // metres from one to the next, and from row to row
    Scenes::Register("Stage", std::function<void(Scene &)>(BuildStage));
    engine::App::SetScreenSize(1920, 1080);
    struct Kind { // numbers of the catalogue
        const char *name;
        // The field styles is how many kinds of hair are shown, and so also the number of people
        // in a row; the others are numbers that go into the look.
        int gender, outfit, street, hair, styles, hat, glasses, mask;
    };
    struct Worn {
        int uniform, hat, glasses, mask; // without a uniform, street clothes
    };
    // None is -1 because 0 is already a uniform, Patrol.
    constexpr int Cap = 95, Patrol = 0, Swat = 1, None = -1;
    constexpr Worn All[] = {{None, 0, 0, 0}, {None, 1, 0, 0}, {None, 2, 0, 0}, {None, 3, 0, 0}, {None, 0, 1, 0},
        {None, 0, 0, 2}, {None, 0, 0, 3}, {None, 1, 1, 2}, {None, 2, 2, 5}, {None, 3, 0, 6}, {None, 1, 0, 3},
        {None, 2, 0, 3}, {Patrol, 0, 0, 0}, {Patrol, 2, 0, 0}, {Swat, 0, 0, 0}, {None, 0, 0, 1}};
    for (const Kind &kind : {Kind{"his", 0, 40, 5, 38, 8, 139, 101, 105}, {"her", 1, 74, 3, 73, 6, 141, 102, 106}}) {
        for (std::size_t first = 0; first < std::size(All); first += Rows) {
            Looks looks;
            for (std::size_t row = first; row < first + Rows; row++)
                for (int hair = 0; hair < kind.styles; hair++) {
                    const Worn &worn = All[row];
                    // Worn.hat is entered twice, for the kind's own hat and for Cap, so that both
                    // follow the same entry. The number after the hair style runs through 0 to 5
                    // and starts again: 2, 3, 4, 5, 0, 1, 2, 3 for eight styles.
                    looks.push_back({kind.gender, kind.outfit, 1, worn.uniform == None ? kind.street : worn.uniform,
                        kind.hair, 2, hair, (hair + 2) % 6, kind.hat, 1, worn.hat, Cap, 1, worn.hat, kind.glasses, 1,
                        worn.glasses, kind.mask, 1, worn.mask});
                }
            auto people = LineUp(tour, looks, kind.styles);
            // Undoes the different manners from LineUp, so that all hold themselves alike and only
            // the heads differ.
            for (const Ref<CharacterInfo> &one : people)
                one->Object().GetBelow<Animator>()->Set("Manner", 0);
            tour.Wait(2);
            // The people are turned, not the camera, so one line-up serves for all three pictures.
            for (const auto &[side, turn] : {std::pair{"ahead", 20.0f}, {"aside", 100.0f}, {"behind", 190.0f}}) {
                for (std::size_t i = 0; i < people.size(); i++) {
                    const auto styles = static_cast<std::size_t>(kind.styles);
                    // The row comes from a whole division. Number 10 of eight styles is in row 1,
                    // column 2: 0.6 * (2 - 3.5) = -0.9 sideways, 0.42 up and 0.8 back. Each row
                    // stands higher than the one before it, so its heads show above.
                    const auto row = static_cast<float>(i / styles), column = static_cast<float>(i % styles);
                    people[i]->Object().SetPose(
                        Facing * (Step * Vec3(column - static_cast<float>(styles - 1) / 2, row, row)),
                        Facing * FromAngles(0, turn, 0));
                }
                Look({0, 2.9f, 6.4f}, {0, 2.2f, -1.2f}, 20);
                tour.Wait(0.03f);
                tour.Picture(fmt::format("heads-{}-{}-{}", kind.name, first / Rows + 1, side), "what sits on heads");
            }
            Send(people);
        }
    }
    engine::App::SetScreenSize(1280, 720);
}

/// Friend and foe in a street, as the player sees them: who is who?
void TellApart(Tour &tour) {
    BeginAnew(tour);
    const Stretch street = StretchNear(BusyCorner);
    Looks all;
    for (int slot : {0, 2}) // the hero and his first mate
        all.push_back(PlayerData::Instance->GetCustomCharacterData(0, slot));
    for (const auto &[role, count] :
        {std::pair{PersonRole::Civilian, 3}, {PersonRole::Robber, 1}, {PersonRole::Gangster, 1},
            {PersonRole::Gunman, 1}, {PersonRole::Police, 2}, {PersonRole::Swat, 1}, {PersonRole::Fbi, 1}}) {
        // Ten people in all, who with the two of the crew make a single row of twelve.
        const Looks some = Draws(role, count, 3);
        all.insert(all.end(), some.begin(), some.end());
    }
    Appear(tour, street.At(-10) + Up, {0, street.Heading(), 0});
    std::vector<Canvas *> hidden;
    for (const auto &[side, turn] : {std::pair{"ahead", 180.0f}, {"behind", 0.0f}}) {
        // The street is in the city, so the middle must not be Zero, or LineUp would load the
        // stage instead. With 180 added they face the player, with 0 they look the way he does.
        auto people =
            LineUp(tour, all, static_cast<int>(all.size()), street.At(0), FromAngles(0, street.Heading() + turn, 0));
        for (const float metres : {10.0f, 30.0f}) {
            Appear(tour, street.At(-metres) + Up, {0, street.Heading(), 0});
            // Exchange returns the old value, so only canvases that were drawn are noted, and none
            // twice; those already off stay off at the end. It is done again at each distance, as
            // more may have appeared.
            for (const Scene *scene : Scenes::All())
                for (Canvas *canvas : scene->All<Canvas>(false))
                    if (std::exchange(canvas->drawn, false)) hidden.push_back(canvas);
            for (const auto &[hour, time] : {std::pair{12.0f, "noon"}, {19.0f, "dusk"}}) {
                game::SkyManager::Instance->SetTime(hour, true);
                tour.Wait(0.3f);
                tour.Picture(fmt::format("{}-{}-{}", side, metres, time), "who is who?");
            }
        }
        // The other side gets people made anew, since LineUp fixes the way they face.
        Send(people);
    }
    for (Canvas *canvas : hidden)
        canvas->drawn = true;
    game::SkyManager::Instance->SetTime(12, false);
}

const Tour::Station apartStation{98, "told apart", TellApart};
const Tour::Station looksStation{1012, "looks", Parade}, portraitsStation{1013, "portraits", Meet},
    garmentsStation{1014, "garments", TryGarments}, headsStation{1015, "heads", TryHeads};

}

}
