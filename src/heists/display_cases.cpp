/*
 * Keeps the state of the glass cases and makes the two shared meshes, the button and the colliders
 * follow it. Select picks a case by its zone, Press breaks the glass or takes one jewel and moves
 * on to the next, and the server's bit masks reach the same Break and TakeOut through ShowBroken
 * and ShowTaken. Cutting a piece out moves everything behind it in the mesh, so triIndexAdjusted
 * follows the cuts while triIndex keeps the first place. After cuts, mesh and indices must be
 * renewed together, as a mask of 0 does.
 */
#include "heists/display_cases.h"

#include "engine/graphics.h"
#include "engine/mesh.h"
#include "engine/physics.h"
#include "heists/heist_props.h"
#include "player/interact_area.h"
#include "ui/objectives_ui.h"
#include "world/small_components.h"

namespace game {

namespace {

constexpr Color ActionColour{2.07f, 0, 0.22f, 0.7f};

}

// Averages the jewels' places: x = 1 and x = 3 add 0.5 and 1.5 and give 2. Without jewels nothing
// is divided, and the result is just the height above the origin.
Vec3 GlassData::Above() const {
    constexpr float Height = 0.22f; // metres
    Vec3 middle = Zero;
    for (const JewelleryData &jewel : jewellery)
        middle += jewel.jewel / static_cast<float>(jewellery.size());
    return middle + Up * Height;
}

// With the scene

int DisplayCases::Count() const {
    std::size_t count = 0;
    for (const GlassData &glass : jewelleryData)
        count += glass.jewellery.size();
    return static_cast<int>(count);
}

int DisplayCases::Worth() const {
    int worth = 0;
    for (const GlassData &glass : jewelleryData)
        for (const JewelleryData &jewel : glass.jewellery)
            worth += jewel.cashValue;
    return worth;
}

/// The piece may come again when the city was away meanwhile: what is broken by then stays broken.
void DisplayCases::Holder::Take(SpecialObject &piece) {
    if (renderer) return;
    renderer = piece.Object().GetBelow<MeshRenderer>();
    // Kept on the first call only, before a copy takes its place in the renderer, so the original
    // is not cut.
    if (!original) original = renderer->mesh;
    if (working) {
        renderer->mesh = working;
    } else {
        Renew();
    }
}

void DisplayCases::Holder::Renew() {
    if (!original) return;
    // After earlier cuts the caller has to put triIndexAdjusted back as well, since the pieces are
    // at their first places again.
    working = std::make_shared<Mesh>(*original);
    if (renderer) renderer->mesh = working;
}

void DisplayCases::TakeGlass(SpecialObject &panes) {
    theGlass.Take(panes);
    std::size_t glass = 0;
    // Panes are matched to cases by their order among the children that have a box; a child
    // without one uses up no number.
    for (SceneObject *child : panes.Object().Children()) {
        auto *collider = child->Get<BoxCollider>();
        if (!collider || glass >= jewelleryData.size()) continue;
        collider->SetTrigger(jewelleryData[glass].destroyed);
        jewelleryData[glass++].glassCollider = collider;
    }
}

void DisplayCases::Take(SpecialObject &piece, pieces::Cases numbers) {
    if (piece.elementId == numbers.panes) TakeGlass(piece);
    if (piece.elementId == numbers.goods) theJewellery.Take(piece);
    if (piece.elementId == numbers.burst) glassBreak = piece.Object().GetBelow<TheGlassBreak>();
}

// Zones that Press has switched off stay off here; SetOpen(true) brings them back.
void DisplayCases::Restore() {
    Leave();
    ShowBroken(0);
    ShowTaken(0);
}

void DisplayCases::SetOpen(bool open) {
    if (!open) Leave();
    for (const GlassData &glass : jewelleryData)
        if (glass.glassTrigger) glass.glassTrigger->Object().SetActive(open);
}

const GlassData *DisplayCases::NearestFull(Vec3 place) const {
    const GlassData *nearest = nullptr;
    for (const GlassData &glass : jewelleryData) {
        // A case that never had jewels counts as empty too, since all_of is true for an empty
        // list.
        const bool empty = std::ranges::all_of(glass.jewellery, &JewelleryData::destroyed);
        if (!empty && (!nearest || Distance(glass.zone.centre, place) < Distance(nearest->zone.centre, place)))
            nearest = &glass;
    }
    return nearest;
}

int DisplayCases::FindGlass(const CustomTrigger &zone) const {
    for (std::size_t i = 0; i < jewelleryData.size(); ++i)
        if (jewelleryData[i].glassTrigger == &zone) return static_cast<int>(i);
    return -1;
}

// The player before a case

int DisplayCases::NextJewel(const GlassData &glass) const {
    for (std::size_t i = 0; i < glass.jewellery.size(); ++i)
        if (!glass.jewellery[i].destroyed) return static_cast<int>(i);
    return -1;
}

void DisplayCases::Select(const CustomTrigger &zone, SceneObject &owner) {
    // Read before the selection is replaced: if the new case turns out empty, an earlier button
    // has to go.
    const bool offered = selectedGlass != -1;
    selectedGlass = FindGlass(zone);
    selectedJewel = -1;
    if (selectedGlass == -1) return;
    const GlassData &glass = jewelleryData[static_cast<std::size_t>(selectedGlass)];
    if (glass.destroyed) {
        selectedJewel = NextJewel(glass);
        if (selectedJewel == -1) {
            selectedGlass = -1; // nothing is left in it
            if (offered) Tell(&ObjectivesUI::HideObjectiveButton);
            return;
        }
    }
    ShowButton(owner);
}

void DisplayCases::ShowButton(SceneObject &owner) const {
    const GlassData &glass = jewelleryData[static_cast<std::size_t>(selectedGlass)];
    if (selectedJewel == -1) {
        ObjectivesUI::Instance->ShowObjectiveButton(
            glass.glassTrigger->Position(), "BREAK GLASS", ActionColour, &owner, true);
    } else {
        ObjectivesUI::Instance->ShowObjectiveButton(
            glass.jewellery[static_cast<std::size_t>(selectedJewel)].jewel, "STEAL", ActionColour, &owner, true);
    }
}

void DisplayCases::Leave() {
    if (selectedGlass != -1) Tell(&ObjectivesUI::HideObjectiveButton);
    selectedGlass = selectedJewel = -1;
}

// A case with two jewels takes three presses: the first breaks the glass and returns null, the
// others return jewels 0 and 1, and after the last the zone is off. The pointer leads into
// jewelleryData, so it holds only while that list is not rebuilt.
const JewelleryData *DisplayCases::Press(SceneObject &owner) {
    if (selectedGlass == -1) return nullptr;
    Tell(&ObjectivesUI::HideObjectiveButton);
    GlassData &glass = jewelleryData[static_cast<std::size_t>(selectedGlass)];
    const JewelleryData *taken = nullptr;
    if (selectedJewel == -1) {
        if (glassBreak) glassBreak->Play(glass.glassTrigger->Position());
        Break(selectedGlass);
    } else {
        TakeOut(selectedGlass, selectedJewel);
        taken = &glass.jewellery[static_cast<std::size_t>(selectedJewel)];
    }
    selectedJewel = NextJewel(glass);
    if (selectedJewel != -1) {
        ShowButton(owner);
    } else {
        glass.glassTrigger->Object().SetActive(false);
        selectedGlass = -1;
    }
    return taken;
}

// Meant to run once per pane: a second cut would take out whatever has moved into its place.
void DisplayCases::Break(int glass) {
    GlassData &broken = jewelleryData[static_cast<std::size_t>(glass)];
    broken.destroyed = true;
    if (theGlass.working) RemoveMesh(*theGlass.working, Pane, glass, 0);
    if (broken.glassCollider) broken.glassCollider->SetTrigger(true);
}

void DisplayCases::TakeOut(int glass, int jewel) {
    jewelleryData[static_cast<std::size_t>(glass)].jewellery[static_cast<std::size_t>(jewel)].destroyed = true;
    if (theJewellery.working) RemoveMesh(*theJewellery.working, Jewel, glass, jewel);
    ++jewelsStolen;
}

// Online

int DisplayCases::OfAll(int glass, int jewel) const {
    // With 3, 2 and 4 jewels in the cases, jewel 1 of case 2 is 3 + 2 + 1 = 6. ShowTaken counts in
    // the same order, and the two have to agree.
    int number = jewel;
    for (int before = 0; before < glass; ++before)
        number += static_cast<int>(jewelleryData[static_cast<std::size_t>(before)].jewellery.size());
    return number;
}

// A mask of 5 breaks cases 0 and 2. A clear bit mends nothing; only a mask of 0 does. Negative
// masks change nothing, which leaves bits 0 to 30.
void DisplayCases::ShowBroken(int panes, bool burst) {
    if (panes == 0) {
        theGlass.Renew();
        for (GlassData &glass : jewelleryData) {
            glass.destroyed = false;
            glass.triIndexAdjusted = glass.triIndex;
            if (glass.glassCollider) glass.glassCollider->SetTrigger(false);
        }
    }
    for (int i = 0; panes > 0 && i < static_cast<int>(jewelleryData.size()); ++i) {
        const GlassData &glass = jewelleryData[static_cast<std::size_t>(i)];
        if (glass.destroyed || !(panes >> i & 1)) continue;
        if (std::exchange(burst, false) && glassBreak) glassBreak->Play(glass.glassTrigger->Position()); // one for all
        Break(i);
    }
}

void DisplayCases::ShowTaken(int jewels) {
    if (jewels == 0) {
        theJewellery.Renew();
        jewelsStolen = 0;
        for (GlassData &glass : jewelleryData)
            for (JewelleryData &jewel : glass.jewellery) {
                jewel.destroyed = false;
                jewel.triIndexAdjusted = jewel.triIndex;
            }
    }
    // Counts on past jewels already taken, so that each keeps its bit: with three jewels per case,
    // bit 4 is jewel 1 of case 1.
    int number = 0;
    for (int i = 0; jewels > 0 && i < static_cast<int>(jewelleryData.size()); ++i)
        for (int k = 0; k < static_cast<int>(jewelleryData[static_cast<std::size_t>(i)].jewellery.size());
             ++k, ++number)
            if (!jewelleryData[static_cast<std::size_t>(i)].jewellery[static_cast<std::size_t>(k)].destroyed &&
                (jewels >> number & 1))
                TakeOut(i, k);
}

void DisplayCases::RemoveMesh(Mesh &mesh, int kind, int glass, int jewel) {
    const auto cut = [&](int start, int count) {
        std::vector<std::uint32_t> &corners = mesh.parts.at(0);
        const auto first = corners.begin() + start;
        // Both numbers count corners, the entries of this list, not triangles.
        corners.erase(first, first + count);
        mesh.Changed();
    };
    const auto number = static_cast<std::size_t>(glass);
    if (kind == Pane) {
        const GlassData &broken = jewelleryData.at(number);
        cut(broken.triIndexAdjusted, broken.triCount);
        // Needs the panes to lie in the mesh in the order of the cases. With 36 corners each at 0,
        // 36 and 72, breaking case 0 moves the others to 0 and 36.
        for (std::size_t later = number + 1; later < jewelleryData.size(); ++later)
            jewelleryData[later].triIndexAdjusted -= broken.triCount;
        return;
    }
    const JewelleryData &taken = jewelleryData.at(number).jewellery.at(static_cast<std::size_t>(jewel));
    cut(taken.triIndexAdjusted, taken.triCount);
    for (std::size_t later = number; later < jewelleryData.size(); ++later) {
        std::vector<JewelleryData> &jewels = jewelleryData[later].jewellery;
        // In the jewel's own case only those after it move, in later cases all of them.
        for (std::size_t i = later == number ? static_cast<std::size_t>(jewel) + 1 : 0; i < jewels.size(); ++i)
            jewels[i].triIndexAdjusted -= taken.triCount;
    }
}

}
