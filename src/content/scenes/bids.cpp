/*
 * Builds one row for a house or business: its value and owner at the left, the keys and the field
 * for an offer at the right. The widgets are made first, then handed to a PropertyBidPanel, and
 * only then are the keys and the field connected to its methods. The row begins with "Offer more"
 * in view, while the field, "Pay" and the busy sign are hidden.
 */
#include "content/scenes/bids.h"

#include "content/scenes/kit.h"
#include "houses/property_bid_panel.h"
#include "menu/loading_screen.h"

namespace content {

using namespace look;

/// The rules put the owner behind the value, so both hang from the left.
game::PropertyBidPanel &AddBids(SceneObject &parent) {
    constexpr float KeyWidth = 110, PayWidth = 90, FieldWidth = 130, High = BidsHigh;
    constexpr Vec2 Right{1, 0.5f};
    SceneObject &panel = kit::Column(parent, "Bids", {0, High});
    // The children get fixed places below, so the column's stack has no work here.
    panel.Get<kit::Stack>()->Destroy();
    kit::Paint(panel, kit::Well, 8);
    UiRect &value = ui::NewRect(panel, "Value", Left, {30, 0}, {70, High}, Left);
    UiRect &owner = ui::NewRect(panel, "Owner", Left, {100, 0}, {170, High}, Left);
    Picture(panel, "Icon", Left, {16, 0}, {18, 18}, icons::Get(icons::Icon::Shop));
    const auto words = [](UiRect &in, float width) -> Label & {
        Label &label = ui::NewLabel(in.Object(), "Text", Left, {0, 0}, {width, 22}, "", 15);
        label.Get<UiRect>()->Place(Left, {0, 0}, {width, 22}, Left);
        label.align = Label::Align::Left;
        label.ground = kit::Well;
        label.wraps = false;
        label.fits = true;
        label.takesFingers = false;
        return label;
    };
    Label &cash = words(value, 70), &name = words(owner, 170);
    const auto key = [&](const char *text, Color color, float width) -> Button & {
        Button &made = kit::Key(panel, text, color, icons::Icon::Count, {width, High + kit::Gap});
        // The offset of half the width puts the key's right edge on the panel's: "Pay", 90 wide,
        // is centred at -45. Both keys end there and would overlap if shown together.
        made.Get<UiRect>()->Place(Right, {-width / 2, 0}, {width, High + kit::Gap});
        return made;
    };
    Button &more = key("Offer more", kit::Plain, KeyWidth), &pay = kit::GoesOn(key("Pay", kit::Yes, PayWidth));
    // Centred at -90 - 6 - 65 = -161, the field ends 6 units before "Pay" begins.
    TextInput &amount =
        ui::NewTextInput(panel, "Offer", Right, {-PayWidth - 6 - FieldWidth / 2, 0}, {FieldWidth, High}, "");
    amount.mostUnits = 10;
    SceneObject &busy = *kit::Busy(panel, 24).Object().Parent();
    busy.Need<UiRect>().Place(Right, {-22, 0}, {24, 24});
    auto &made = panel.Add<PropertyBidPanel>([&](PropertyBidPanel &bids) {
        bids.panelRect = panel.Get<UiRect>();
        bids.valueRect = value;
        bids.ownedByRect = owner;
        bids.valueCashText = cash;
        bids.ownerText = name;
        bids.offerMoreButton = kit::Hold<MenuButton>(more);
        bids.payButton = kit::Hold<MenuButton>(pay);
        bids.offerInput = amount;
        bids.loading = busy;
    });
    more.Pressed.Add(&made, &PropertyBidPanel::OfferMoreButtonPressed);
    pay.Pressed.Add(&made, &PropertyBidPanel::BuyButtonPressed);
    amount.Changed.Add(&made, [&made](const std::string &) { made.OnOfferInputChange(); });
    pay.Object().SetActive(false);
    amount.Object().SetActive(false);
    busy.SetActive(false);
    return made;
}

}
