/*
 * Builds two scenes: the start scene, with the objects that run the game, and the logo scene with
 * the game's name. In the start scene one controller object carries the managers, and the loading
 * screen, the dialogs and the sound sources hang below it as children. Each builder returns its
 * component, which is then stored in GameController, so that one is added before them. Sounds are
 * connected last, as they use what was stored.
 */
#include "content/scenes/game_scene.h"
#include "content/scenes/kit.h"
#include "content/scenes/screen.h"

#include "ads/ads_consent.h"
#include "ads/custom_ads_manager.h"
#include "content/sounds/interface_sounds.h"
#include "content/sounds/menu_music.h"
#include "content/sounds/world_sounds.h"
#include "core/addressables_manager.h"
#include "core/game_colors.h"
#include "core/game_controller.h"
#include "core/player_data.h"
#include "core/production_error_log.h"
#include "engine/app.h"
#include "engine/jobs.h"
#include "engine/sound.h"
#include "engine/ui.h"
#include "menu/loading_screen.h"
#include "menu/logo.h"
#include "menu/main_dialog.h"
#include "multiplayer/mp_client.h"
#include "ui/fps_counter.h"
#include "ui/game_screen.h"
#include "ui/time_notification.h"

namespace content {

using namespace look;

namespace {

/// Covers everything while scenes change: the city at night, which is about to appear.
LoadingScreen &MakeLoadingScreen(SceneObject &controller) {
    // The canvas numbers decide what covers what: consent has 990, this screen 1000 and the main
    // dialog 1010, so a message can still be read while a scene loads.
    SceneObject &canvas = ui::NewCanvas("Loading screen", &controller, 1000);
    FitNarrow(canvas);
    Image &night = ui::NewImage(canvas, "Night", Middle, {0, 0}, {0, 0}, colors::White, icons::NightCity());
    // Fill stretches the picture over the whole canvas, which is why it was made with a size of
    // zero.
    night.Get<UiRect>()->Fill();
    SceneObject &view = night.Object();
    GameName(view, Middle, {-20, 118}, 79); // clear of the moon

    return view.Add<LoadingScreen>([&](LoadingScreen &screen) {
        screen.logo = Picture(view, "Badge", Below, {-52, 30}, {28, 28}, icons::Get(icons::Icon::Badge));
        screen.loadingText = Text(view, "Text", Below, {50, 30}, {160, 30}, "", 20, Label::Align::Left);
        screen.titleText = Text(view, "Passing time", Middle, {0, 0}, {700, 60}, "", 34);
        // Off at first, as it shares the middle of the screen with nothing else and is wanted only
        // when there is a time to tell.
        screen.titleText->SetEnabled(false);
    });
}

/// Lies over everything, the loading screen too.
MainDialog &MakeMainDialog(SceneObject &controller) {
    // The width follows from the kit's height at 16:9; a height of 450 would give 800.
    SceneObject &layer = ui::NewCanvas("Main dialog", &controller, 1010, {kit::High * 16 / 9, kit::High});
    FitNarrow(layer);
    Image &shade = ui::NewImage(layer, "Shade", Middle, {0, 0}, {0, 0}, colors::Black.WithAlpha(0.55f));
    shade.Get<UiRect>()->Fill();

    // The component sits on the controller, not on the layer, because the layer is switched off
    // below and the dialog must still be able to answer.
    MainDialog &dialog = controller.Add<MainDialog>();
    dialog.layer = layer;
    SceneObject &box = kit::Box(layer, "Message", 320, 180);
    dialog.dialog = box.Get<UiRect>();
    dialog.titleText = kit::Words(box, "", kit::Title, {}, Label::Align::Middle);
    dialog.messageText = kit::Words(box, "", kit::Body, {0, 0, 1}, Label::Align::Middle);
    SceneObject &keys = kit::Across(box, "Keys");
    // The message has a single key, so it serves both for going on and for going back.
    dialog.button = kit::LeadsBack(kit::GoesOn(kit::Key(keys, "OK")));
    dialog.buttonText = dialog.button->face->Object().Find("Text")->Get<Label>();

    SceneObject &review = kit::Ask(layer, "Do you like the game?", "Rate it in the store, so that others find it, too!",
        "Rate it", "Later", kit::Yes);
    dialog.reviewDialog = review;
    // These paths repeat the key texts given to kit::Ask above. Whoever rewords a key must change
    // its path too, or it is not found.
    dialog.reviewButton = review.Find("Keys/Rate it")->Get<Button>();
    dialog.laterButton = review.Find("Keys/Later")->Get<Button>();
    layer.SetActive(false);
    return dialog;
}

/// Comes before the first menu, and slides in from above.
AdsConsent &MakeConsent(SceneObject &controller) {
    SceneObject &layer = ui::NewCanvas("Consent", &controller, 990, {kit::High * 16 / 9, kit::High});
    FitNarrow(layer);
    kit::Sheet(layer, 0.35f);
    // Unlike the main dialog, this component lives on the layer itself and is switched off along
    // with it below.
    AdsConsent &consent = layer.Add<AdsConsent>();
    SceneObject &box = kit::Box(layer, "Consent dialog", 460, 275);
    consent.consentDialogRect = box.Get<UiRect>();
    kit::Words(box, "Adverts keep Tarvello free", 22, {0, 40}, Label::Align::Middle);
    kit::Words(box,
        "We and our partners store data on this device to show adverts. If you agree, they may fit what you like.", 16,
        {0, 0, 1}, Label::Align::Middle);
    consent.optionsButton = kit::Key(box, "Options", kit::Plain, icons::Icon::Settings, {0, kit::Row});
    SceneObject &options = kit::Line(box, "Choices");
    consent.allowPersonalizedToggle = kit::Switch(options, "Allow personalized adverts", false);
    consent.optionsPanel = options;
    consent.androidAcceptButton = kit::GoesOn(kit::Key(box, "Accept", kit::Yes, icons::Icon::Tick, {0, kit::Row}));
    layer.Add<CoversGame>(); // who went past the first menu is asked in the city
    layer.SetActive(false);
    return consent;
}

SoundSource &MakeSource(SceneObject &parent, const char *name) {
    SoundSource &source = parent.AddChild(name).Add<SoundSource>();
    source.placed = 0;
    return source;
}

/// What one hears on touching it.
ClipPtr SoundOf(const Control &control) {
    // Checked first, so an unusable control refuses even if it would lead back.
    if (!control.IsUsable()) return InterfaceSounds::Refuse();
    // Only a control whose single key is Escape sounds like going back. One that has Escape and
    // another key as well gets the press sound.
    return control.keys == std::vector<std::string>{"Escape"} ? InterfaceSounds::Back() : InterfaceSounds::Press();
}

/// Music is computed beside the game. Whoever opens the menu sooner hears it as soon as it is there.
void MakeSounds(GameController &controller) {
    // Filled before the sound option is checked, so the list is complete even when sound is off.
    controller.audioList = {WorldSounds::Death(), InterfaceSounds::Won(Team::Cops), InterfaceSounds::Won(Team::Robbers),
        WorldSounds::Blinded()};
    if (!App::Options().sound) return;
    // Touched belongs to the class, so this one listener serves every button. Its source is made
    // once, here, while the player's setting is read on each touch and a change counts at once.
    Button::Touched.Add(&controller, [click = Ref(MakeSource(controller.Object(), "Fingers"))](const Control &control) {
        if (Setting(BoolSetting::Sound)) click->PlayOnce(SoundOf(control));
    });
    // The job writes the clip into this shared cell and the second function reads it. Both hold a
    // copy of the pointer, so the cell lives on after MakeSounds has returned.
    const auto music = std::make_shared<ClipPtr>();
    Jobs::Run([=] { *music = MakeMenuMusic(); },
        [=, game = Ref(controller)] {
            // The controller may be gone by the time the music is ready; the clip is then dropped.
            if (!game) return;
            game->mainMenuMusic = *music;
            if (!game->musicPlaying) return;
            game->musicAudioSource->clip = *music;
            game->musicAudioSource->Play();
        });
}

}

void BuildStartScene(Scene &scene) {
    SceneObject::New("Player data", nullptr, &scene).Add<PlayerData>(AddAchievements);
    SceneObject::New("Assets", nullptr, &scene).Add<AddressablesManager>();

    SceneObject &controller = SceneObject::New("Game controller", nullptr, &scene);
    controller.Add<MPClient>();
    controller.Add<ProductionErrorLog>();
    controller.Add<GameColors>();
    controller.Add<FPSCounter>().SetEnabled(false); // until the device is checked
    controller.AddChild("Reminder").Add<TimeNotification>();
    GameController &game = controller.Add<GameController>();
    game.loading = MakeLoadingScreen(controller);
    game.musicAudioSource = MakeSource(controller, "Music");
    game.soundsAudioSource = MakeSource(controller, "Sounds");
    game.mainDialog = MakeMainDialog(controller);
    game.adsConsent = MakeConsent(controller);
    controller.Add<CustomAdsManager>();
    // Must follow the music source above, since the finished job plays through it.
    MakeSounds(game);
}

// The logo is a bold text label on a sheet of black, and the label is what game::Logo gets to work
// on. The menu's preparation is given the same canvas.
void BuildLogoScene(Scene &scene) {
    SceneObject &canvas = kit::Layer(scene, "Logo", 0);
    Image &night = ui::NewImage(canvas, "Black", Middle, {0, 0}, {0, 0}, colors::Black);
    night.Get<UiRect>()->Fill();
    Label &name = ui::NewLabel(canvas, "Name", Middle, {0, 0}, {600, 80}, "TARVELLO", 56);
    name.bold = true;
    PrepareMenuBeside(canvas);
    canvas.Add<game::Logo>([&](game::Logo &logo) { logo.logo = name; });
}

}
