/*
 * Makes the player's robbers and cops for the menu's stage, replaces those whose look has changed,
 * and leads the camera back to where it began. CreatePlayerCharacters gives each position an empty
 * slot and MakeOneAFrame fills them; the characters may go on being generated after that, so
 * CharactersReady asks for both. ShowCharacters puts them on their points, and
 * WaitAndShowCharacters does so once they are ready. HideCharacters also cancels a showing that
 * still waits and a camera still on its way.
 */
#include "menu/main_menu_characters.h"

#include "appearance/character_customization_menu.h"
#include "appearance/characters_manager.h"
#include "appearance/generated_character_assets.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "player/character_body.h"
#include "player/character_info.h"
#include "player/ik_controller.h"

#include <algorithm>

namespace game {

namespace {

constexpr int Robbers = Number(Team::Robbers), Cops = Number(Team::Cops);

bool AllDressed(const std::vector<Ref<CharacterInfo>> &people) {
    // An empty list is not ready, as nobody has been asked for yet. An empty slot counts as
    // dressed, or one character that could not be made would keep CharactersReady false for good.
    return !people.empty() &&
           std::all_of(people.begin(), people.end(), [](const auto &one) { return !one || one->GenerationComplete(); });
}

}

void MainMenuCharacters::OnCreated() {
    cameraStartPosition = camera3D->LocalPosition();
    cameraStartRotation = camera3D->LocalRotation();
    // The points are turned towards the camera once, where it stands at the start; ShowCharacters
    // later hands their rotation to the characters.
    for (const auto *points : {&robbersPositions, &copsPositions})
        for (const Ref<SceneObject> &point : *points)
            point->SetRotation(LookRotation(Flat(camera3D->Position() - point->Position())));
}

// Making them

void MainMenuCharacters::Prepare(CharacterInfo &character) {
    if (character.collider) character.collider->ToggleCollider(false);
    if (character.ikController) character.ikController->ApplyMainMenuOffset(true);
}

CharacterInfo *MainMenuCharacters::Make(int team, int slot) const {
    CharacterInfo *character =
        CharactersManager::Instance->CreateCharacter(PlayerData::Instance->GetCustomCharacterData(team, slot),
            CharacterConfigType::MainMenu, true, true, false, true, true, &Object().Scene());
    if (character) Prepare(*character);
    return character;
}

std::vector<Ref<CharacterInfo>> *MainMenuCharacters::Side(int team) {
    return team == Robbers ? &robberCharacters : team == Cops ? &copCharacters : nullptr;
}

void MainMenuCharacters::CreatePlayerCharacters() {
    // The slots exist before anybody is in them, so counts and slot numbers hold while the making
    // goes on.
    robberCharacters.assign(robbersPositions.size(), nullptr);
    copCharacters.assign(copsPositions.size(), nullptr);
    Start(making, MakeOneAFrame());
}

// Spreads the work: with three positions a side, six characters take six frames instead of holding
// up one.
Routine MainMenuCharacters::MakeOneAFrame() {
    for (int team : {Robbers, Cops})
        for (std::size_t slot = 0; slot < Side(team)->size(); ++slot) {
            Side(team)->at(slot) = Make(team, static_cast<int>(slot));
            co_await NextFrame();
        }
}

void MainMenuCharacters::UpdatePlayerCharacter(int team, int slot) {
    std::vector<Ref<CharacterInfo>> *side = Side(team);
    if (!side || slot < 0 || slot >= static_cast<int>(side->size())) return;
    Ref<CharacterInfo> &place = side->at(static_cast<std::size_t>(slot));
    // The old character goes before the new one is made. The new one is not put on its point here;
    // that is left to ShowCharacters.
    if (place) place->DeleteCharacter();
    place = Make(team, slot);
}

void MainMenuCharacters::UpdateAllPlayerCharacters() {
    // Has to be read before HideCharacters, which clears shown and stops the waiting routine.
    const bool seen = shown || showing.Running(); // else somebody has hidden them, and will show them himself
    HideCharacters();
    for (int team : {Robbers, Cops})
        for (int slot = 0; slot < static_cast<int>(Side(team)->size()); ++slot) {
            const CharacterInfo *character = GetCharacter(team, slot);
            const PlayerData::Look &wanted = PlayerData::Instance->GetCustomCharacterData(team, slot);
            // Whoever already wears the wanted look is kept, which spares making him again.
            if (!character || !character->generatedData ||
                !CharactersManager::MatchingCustomizations(&character->generatedData->data, &wanted))
                UpdatePlayerCharacter(team, slot);
        }
    if (seen)
        Start(showing, WaitAndShowCharacters());
    else
        Tell(&CharacterCustomizationMenu::OnCharactersReplaced);
}

Routine MainMenuCharacters::WaitAndShowCharacters() {
    while (!CharactersReady())
        co_await NextFrame();
    ShowCharacters();
}

// Showing them

CharacterInfo *MainMenuCharacters::GetCharacter(int team, int slot) const {
    const auto *side = const_cast<MainMenuCharacters *>(this)->Side(team);
    if (!side || slot < 0 || slot >= static_cast<int>(side->size())) return nullptr;
    return side->at(static_cast<std::size_t>(slot)).Get();
}

bool MainMenuCharacters::CharactersReady() const {
    return !making.Running() && AllDressed(robberCharacters) && AllDressed(copCharacters);
}

void MainMenuCharacters::ShowCharacters() {
    shown = true;
    const auto show = [](const std::vector<Ref<CharacterInfo>> &people, const std::vector<Ref<SceneObject>> &points) {
        for (std::size_t i = 0; i < people.size(); ++i) {
            if (!people[i]) continue;
            // One index serves both lists because CreatePlayerCharacters sized the people by the
            // points.
            people[i]->Object().SetPose(points[i]->Position(), points[i]->Rotation());
            people[i]->Object().SetActive(true);
            people[i]->CharacterStreamedIn();
        }
    };
    show(robberCharacters, robbersPositions);
    show(copCharacters, copsPositions);
}

void MainMenuCharacters::HideCharacters() {
    shown = false;
    // Otherwise a WaitAndShowCharacters still waiting would bring them back after they were
    // hidden.
    showing.Stop();
    restoring.Stop(); // whoever hides them looks elsewhere
    for (const auto *side : {&robberCharacters, &copCharacters})
        for (const Ref<CharacterInfo> &character : *side)
            if (character) character->Object().SetActive(false);
}

// The camera

void MainMenuCharacters::RestoreCamera() { Start(restoring, RestoreCameraRoutine()); }

Routine MainMenuCharacters::RestoreCameraRoutine() {
    constexpr float Near = 0.0005f; // metres, and half of an angle's sine
    for (;; co_await NextFrame()) {
        const Vec3 place = camera3D->LocalPosition();
        const Quat turn = camera3D->LocalRotation();
        // A quaternion and its negative are the same rotation, hence the absolute value: the dot
        // product is near 1 or -1 when the camera has turned back.
        const bool arrived = Distance(place, cameraStartPosition) < Near &&
                             1 - std::abs(glm::dot(turn, cameraStartRotation)) < Near * Near;
        if (arrived) break;
        // A share of what is left, so the camera slows down as it comes near and needs Near to
        // finish at all. At speed 5 and 60 frames a second it is about 0.083; a frame of 0.3
        // seconds would give 1.5, and the clamp makes that 1, which lands on the start instead of
        // beyond it.
        const float part = Clamp01(Time::Delta() * cameraRestoreSpeed);
        camera3D->SetLocalPosition(Lerp(place, cameraStartPosition, part));
        camera3D->SetLocalRotation(Slerp(turn, cameraStartRotation, part));
    }
}

}
