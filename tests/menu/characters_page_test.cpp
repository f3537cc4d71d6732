/*
 * Plays the page for dressing characters inside the whole game, by taps, keys and direct calls.
 * The helpers choose a side, open a category and press the arrow of a switch, and input being
 * enabled again is the sign that the new look is on. The tests compare three things that have to
 * agree: the data read from the panel, the data of the body on show, and the record in PlayerData.
 * The last is to change only when the player saves.
 */
#include "content/whole_game.h"

#include "appearance/character_customization_camera.h"
#include "appearance/character_customization_menu.h"
#include "appearance/character_customization_widgets.h"
#include "appearance/character_generator.h"
#include "appearance/characters_manager.h"
#include "appearance/generated_character_assets.h"
#include "appearance/part_selectors.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "engine/input.h"
#include "engine/ui.h"
#include "engine/ui_frame.h"
#include "menu/main_menu.h"
#include "menu/main_menu_characters.h"
#include "menu/menu_button.h"
#include "player/character_info.h"
#include "player/fp_button.h"
#include "support/thumb.h"
#include "weapons/character_weapons.h"

using namespace game;

namespace {

/// On the page on which players dress their characters.
class CharactersPageTest : public WholeGame {
protected:
    CharactersPageTest() {
        tour.Wait(0.5f);
        tour.Tap("Characters");
        tour.Wait(0.5f);
    }
    CharacterCustomizationMenu &Page() { return *CharacterCustomizationMenu::Instance; }
    void AwaitDressed() { tour.WaitUntil("he is dressed", 2, Input::IsEnabled); }
    // Ends only when the character is dressed and has had another half second, so a caller can use
    // the current character straight away.
    void Choose(const char *side) {
        tour.Tap(side);
        tour.Wait(0.5f);
        tour.Tap("Select");
        AwaitDressed();
        tour.Wait(0.5f);
    }
    void Open(const char *category) {
        Page().OnCategorySelected(category);
        PassFrame();
    }
    /// The arrow of the uppermost switch, if fingers are let through.
    void Step(Ref<MenuButton> CustomizationMenuSwitch::*arrow) {
        // Headers and messages stand in the same list, so the cast picks out the first real
        // switch. Press() would work even while input is locked, hence the check; a press that
        // comes too early is dropped like a finger's, but the time passes all the same. Without a
        // switch in the list nothing happens.
        for (const Ref<CustomizationMenuOption> &option : Page().optionsPanel->currentOptions) {
            auto *first = dynamic_cast<CustomizationMenuSwitch *>(option.Get());
            if (!first) continue;
            if (Input::IsEnabled()) (first->*arrow)->buttonButton->Press();
            return tour.Wait(0.1f);
        }
    }
    // Reads the selectors of the panel and not the body, so comparing it with generatedData shows
    // whether the two have drifted apart.
    CustomCharacterData Chosen() { // as the panel shows it
        Page().OpenCatalogue();
        return CharacterGenerator::Instance->customizations->SerializeData();
    }
    static int PeopleShown() {
        int shown = 0;
        // Looks at the whole tree above each character, since one under a hidden parent is not
        // seen. The bool adds 1 or 0.
        for (const CharacterInfo *one : Scenes::Main().All<CharacterInfo>())
            shown += one->Object().IsActiveInTree();
        return shown;
    }
    content::Tour tour{{}};
};

}

TEST_F(CharactersPageTest, AfterQuickTapsHeWearsWhatThePanelSaysWhoeverIsDressedMeanwhile) {
    Choose("Dress robbers");
    Open("Outfit");
    // Orders three more characters with changing weapons into the same scene, so that work for
    // others falls between his own changes of clothes.
    const auto dressOthers = [] {
        for (int weapon : {3, 5, 3})
            CharactersManager::Instance->CreateCharacter({0, 40, 1, 8, 103, 1, weapon}, CharacterConfigType::Selection,
                true, false, false, true, true, &Scenes::Main());
    };
    const CustomCharacterData before = Chosen();
    constexpr auto Next = &CustomizationMenuSwitch::nextButton, Previous = &CustomizationMenuSwitch::prevButton;
    // Seven steps forward and three back would end four further on, but steps taken while input is
    // locked are dropped. The end is therefore not fixed, and the checks ask only that the look
    // has changed and that panel and body agree.
    for (auto arrow : {Next, Next, Next, Previous, Next, Next, Previous, Next, Next, Previous}) {
        dressOthers();
        Step(arrow);
    }
    AwaitDressed();
    EXPECT_NE(Chosen(), before);
    EXPECT_EQ(Page().currentCharacter()->generatedData->data, Chosen());
    // Neither the others nor a body he wore on the way may be left standing beside him.
    EXPECT_EQ(PeopleShown(), 1);

    Open("Weapon");
    const CharacterInfo *same = Page().currentCharacter();
    Step(Next);
    // Compares addresses: the very same character must still be there, only with another weapon in
    // hand.
    EXPECT_EQ(Page().currentCharacter(), same) << "a weapon needs no other body";
    Page().OpenCatalogue();
    const int weapon = CharacterGenerator::Instance->customizations->weaponSelect->GetWeaponId();
    EXPECT_EQ(same->weapons->CurrentWeaponId(), weapon);
}

TEST_F(CharactersPageTest, ASwipeTurnsHimAlikeAtEveryFrameRate) {
    Choose("Dress robbers");
    tour.Wait(1);
    // The reference is kept across both swipes, which holds because turning him does not replace
    // his body.
    const SceneObject &him = Page().currentCharacter()->Object();
    const Vec2 place = *PlaceToTouch(Page().cameraControls->rotateLookpad->Object());
    // A swipe of 0.3 seconds has 6 frames at the first rate and 36 at the second. The distance is
    // a tenth of the screen both times, so the angle must be the same.
    for (const float frame : {1 / 20.0f, 1 / 120.0f}) {
        const float before = YawOf(him.Rotation());
        Swipe(1, place, {static_cast<float>(App::ScreenWidth()) * 0.1f, 0}, 0.3f, frame);
        PassFrame();
        // DeltaAngle takes the short way round: from 20 to 327.2 it is -52.8, where plain
        // subtraction would give 307.2.
        EXPECT_NEAR(DeltaAngle(before, YawOf(him.Rotation())), -52.8f, 1) << frame;
    }
}

TEST_F(CharactersPageTest, OnlyWhatIsSavedStays) {
    const CustomCharacterData first = PlayerData::Instance->GetCustomCharacterData(1, 0);
    // Giving up comes first, while the record still holds the first look; the round that saves
    // then changes it. After giving up he is still on the characters page, so the second round can
    // choose a side without opening it again.
    for (const bool save : {false, true}) {
        Choose("Dress cops");
        Open("Outfit");
        for (const Ref<MenuButton> &key : {Page().optionsPanel->saveButton, Page().optionsPanel->cancelButton})
            EXPECT_TRUE(PlaceToTouch(key->Object())) << "in sight, however long the list is";
        Step(&CustomizationMenuSwitch::nextButton);
        AwaitDressed();
        const CustomCharacterData chosen = Chosen();
        if (save) {
            Page().SaveButtonPressed();
        } else {
            // The key is held for a frame so that the page can notice it before it is let go.
            Input::KeyDown("Escape");
            PassFrame();
            Input::KeyUp("Escape");
        }
        tour.Wait(1);
        EXPECT_TRUE(Input::IsEnabled());
        EXPECT_EQ(PlayerData::Instance->GetCustomCharacterData(1, 0), save ? chosen : first);
        // The figure standing in the menu has to follow the record too, and must not keep a look
        // that was tried on and given up.
        EXPECT_EQ(MainMenu::Instance->characters->GetCharacter(1, 0)->generatedData->data, save ? chosen : first);
        EXPECT_EQ(PeopleShown(), 6);
        EXPECT_EQ(tour.Shows("Achievements"), save) << "after saving the main page comes back";
    }
    const CustomCharacterData saved = PlayerData::Instance->GetCustomCharacterData(1, 0);
    // Saving led back to the main page, so the characters page has to be opened again first.
    tour.Tap("Characters");
    tour.Wait(0.5f);
    tour.Tap("Dress cops");
    tour.Wait(0.5f);
    tour.Tap("Next character");
    tour.Tap("Select");
    AwaitDressed();
    EXPECT_NE(Chosen(), saved) << "the second person begins with the look of the first";
    Page().SaveButtonPressed();
    tour.Wait(1);
    EXPECT_EQ(PlayerData::Instance->GetCustomCharacterData(1, 0), saved)
        << "the second's look is written over the first";
    tour.Tap("Characters");
    tour.Wait(0.5f);
    Choose("Dress cops");
    // The second person was dressed last, but the page opens with the first on show. The choice
    // has to begin with the first again, or what is seen and what is changed would be two
    // different people.
    EXPECT_EQ(Chosen(), saved) << "he sees the first and changes the second, whom he dressed before";
}

TEST_F(CharactersPageTest, WhatDoesNotFitSaysWhy) {
    Choose("Dress robbers");
    Open("Outfit");
    // Finds the first switch under the header with this title. Each header sets the mark anew, so
    // a switch that belongs to the following part is not taken by mistake; null means the part has
    // none.
    const auto switchOf = [&](const std::string &part) -> CustomizationMenuSwitch * {
        bool below = false;
        for (const Ref<CustomizationMenuOption> &option : Page().optionsPanel->currentOptions) {
            if (const auto *header = dynamic_cast<CustomizationMenuHeader *>(option.Get()))
                below = header->title->Text() == part;
            auto *found = dynamic_cast<CustomizationMenuSwitch *>(option.Get());
            if (below && found) return found;
        }
        return nullptr;
    };
    // Presses backwards up to eight times and then forwards, reading the name before each press.
    // The switch is looked up again every time, so no pointer is kept across a change of clothes.
    // ASSERT_TRUE and FAIL leave only this lambda, and the test itself goes on.
    const auto wear = [&](const char *part, const char *wanted) {
        for (auto arrow : {&CustomizationMenuSwitch::prevButton, &CustomizationMenuSwitch::nextButton})
            for (int i = 0; i < 8; i++) {
                CustomizationMenuSwitch *shown = switchOf(part);
                ASSERT_TRUE(shown) << part;
                if (shown->nameText->Text() == wanted) return;
                (shown->*arrow)->buttonButton->Press();
                AwaitDressed();
            }
        FAIL() << wanted;
    };
    const auto says = [&] {
        for (const Ref<CustomizationMenuOption> &option : Page().optionsPanel->currentOptions)
            if (const auto *message = dynamic_cast<CustomizationMenuMessage *>(option.Get()))
                return message->title->Text();
        return std::string();
    };
    // The glasses come off first, so that the mask starts without a conflict and the empty message
    // means something.
    wear("Glasses", "None");
    wear("Mask", "Plastic mask");
    EXPECT_EQ(says(), "");
    wear("Glasses", "Dark glasses");
    EXPECT_EQ(says(), "Not over this mask");
    // Only the mask changes here and the glasses stay on, so the message has to be worked out
    // again after each change, not just when glasses are chosen.
    wear("Mask", "Balaclava");
    EXPECT_EQ(says(), "");
}

TEST_F(CharactersPageTest, ADamagedLookBecomesAWearableOne) {
    // Far too few values, one of them negative. The figures in the menu have to survive this as
    // well as the page.
    PlayerData::Instance->SetCustomCharacterData(0, 0, {7, 250, -3, 40});
    MainMenu::Instance->characters->UpdateAllPlayerCharacters();
    Choose("Dress robbers");
    EXPECT_EQ(Page().currentCharacter()->generatedData->data, Chosen());
    // The four values must have been completed to a full set, not merely cut to something that
    // loads.
    EXPECT_GT(Chosen().size(), 20u);
}
