/*
 * Builds the dialog where free supplies are claimed: a row of four tiles, and below it a wide key
 * for watching a video. MakeTile fills a RewardItemInfo from the table of timed rewards and gives
 * it the labels for time and stock. Offer then reads those same labels back to colour the tile.
 * MakeSupplies puts the dialog together, leaves it hidden and hands it to the DialogsUI objects in
 * the scene, which have to exist by then.
 */
#include "content/scenes/players_part.h"

#include "multiplayer/mp_player_stats.h"
#include "ui/dialogs_ui.h"
#include "ui/game_screen.h"
#include "ui/rewards_dialog.h"

/// Free supplies, and how long they take.
namespace content {

using namespace look;
using kit::Icon;

namespace {

/// What can be taken now is green.
class Offer : public Component {
public:
    Ref<RewardItemInfo> item;

private:
    // The item's state is read off its labels: a time in pure green (0, 1, 0) means ready, and the
    // stock text "full" means there is no room. Whoever writes those labels must keep to exactly
    // these values, or the tile stays plain. It runs late in the frame to see what was written
    // earlier in it.
    void OnLateFrame() override {
        const bool ready = item->timeText->color == Color(0, 1, 0), full = item->ammoText->Text() == "full";
        Get<Image>()->color = ready && !full ? kit::Yes : kit::Plain;
    }
};

// The reward is both the item's id and its index in the table of definitions; an index beyond the
// table's end fails at the lookup.
Ref<RewardItemInfo> MakeTile(SceneObject &row, const char *name, Icon icon, int reward) {
    Button &key = kit::Key(row, "", kit::Plain, icon, {0, 0, 1});
    key.Object().SetName(name);
    SceneObject &face = key.face->Object();
    face.Find("Icon")->Need<UiRect>().Place(Middle, {0, 4}, {46, 46});
    Image &pill = ui::NewImage(face, "Stock", UpperRight, {-21, -12}, {34, 17}, kit::Well);
    pill.corner = 8;
    // The press should land on the tile's key and not on the pill above it.
    pill.takesFingers = false;
    Label &stock = ui::NewLabel(pill.Object(), "Text", Middle, {0, 0}, {34, 17}, "", 12);
    stock.bold = true;
    Label &time = ui::NewLabel(face, "Time", Below, {0, 14}, {0, 20}, "", 15);
    time.Get<UiRect>()->SetAnchors({0, 0}, {1, 0});
    time.bold = time.fits = true;
    time.wraps = false;
    time.ground = kit::Yes;
    time.outline = {0, 0, 0, 0.55f}; // green on green
    time.sprites = icons::For(icons::Label::Rewards);
    RewardItemInfo &item = key.Object().Add<RewardItemInfo>([&](RewardItemInfo &made) {
        made.timeText = time;
        made.ammoText = stock;
        const TimedRewardDefinition &values = TimedRewardDefinitions::All().at(static_cast<std::size_t>(reward));
        made.rewardId = reward;
        made.price = values.minutes;
        made.rewardAmmo = values.amount;
        made.maxAmmo = values.most;
        made.availableForRobbers = values.forRobbers;
        made.availableForCops = values.forCops;
    });
    key.Pressed.Add(&item, &RewardItemInfo::ClaimReward);
    // Offer belongs on the face, because it colours the image of the object it sits on.
    face.Add<Offer>().item = item;
    return item;
}

}

void MakeSupplies(GameScene &game) {
    SceneObject &layer = kit::Layer(game.scene, "Supplies layer", 50, 280);
    // Holds the sheet, the box and the dialog, so that switching this one object shows or hides
    // them together.
    SceneObject &place = ui::NewRect(layer, "Supplies", Middle, {0, 0}, {0, 0}).Object();
    place.Need<UiRect>().Fill();
    kit::Sheet(place);
    SceneObject &box = kit::Box(place, "Free supplies", 430, 190);
    RewardsDialog &dialog = place.Add<RewardsDialog>();
    dialog.mainRect = box.Get<UiRect>();

    SceneObject &head = kit::Across(box, "Head", {0, 42});
    kit::Words(head, "Free supplies", 19, {0, 0, 1});
    Button &close = kit::LeadsBack(kit::Key(head, "", kit::Plain, Icon::Cross, {46, 42}));
    close.Object().SetName("Close supplies");
    // Closing goes through DialogsUI, which also holds the reference to this dialog.
    close.Pressed.Add(&dialog, [] { Tell(&DialogsUI::HideRewardsDialog); });

    SceneObject &row = kit::Across(box, "Row", {0, 0, 1});
    dialog.rewardsList = {MakeTile(row, "Free drugs", Icon::Drugs, RewardItemInfo::Drugs),
        MakeTile(row, "Free stun grenade", Icon::StunGrenade, RewardItemInfo::StunGrenades),
        MakeTile(row, "Free grenade", Icon::Grenade, RewardItemInfo::Grenades),
        MakeTile(row, "Free gun grenades", Icon::Ammo, RewardItemInfo::GunGrenades)};

    SceneObject &video = kit::Across(box, "Watch video", {0, 60}, 10);
    Image &ground = kit::Paint(video, kit::Yes);
    ground.edge = 3;
    // This empty column and its twin on the right take equal shares of the spare width, which
    // keeps the sign and words in the middle.
    kit::Column(video, "Left", {0, 0, 1});
    kit::Sign(video, icons::Get(Icon::Video), 30);
    dialog.watchVideoButtonText = kit::Words(video, "", 16, {90, 0}, Label::Align::Middle);
    dialog.watchVideoButtonText->bold = true;
    kit::Column(video, "Right", {0, 0, 1});
    // The whole strip is the button, and its painted ground serves as the face that shows the
    // press.
    video.Add<Button>([&](Button &button) {
        button.face = ground;
        button.Pressed.Add(&dialog, &RewardsDialog::WatchVideoPressed);
    });
    video.Add<kit::Painted>();
    dialog.watchVideoButton = ground;
    place.SetActive(false);
    place.Add<CoversGame>();
    // Runs once, so a DialogsUI added to the scene later would not know the dialog.
    for (DialogsUI *dialogs : game.scene.All<DialogsUI>())
        dialogs->rewardsDialog = dialog;
}

static const ScenePart part{98, MakeSupplies};

}
