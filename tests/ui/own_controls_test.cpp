/*
 * Checks the editor for touch controls against the layouts it stores. The tests start with the
 * editor open on the on-foot layout, work it by finger or by direct calls, and read the result
 * from the control rectangles and from PlayerData. Rebuilding the editor between two checks makes
 * it load the stored layout, so what is still in place afterwards came from storage.
 */
#include "content/scenes/controls_editor.h"
#include "content/scenes/touch_controls.h"
#include "content/tour/tour.h"
#include "core/player_data.h"
#include "engine/settings.h"
#include "menu/main_menu.h"
#include "player/fp_joystick.h"
#include "support/world.h"
#include "ui/control_info.h"
#include "ui/controls_customizations.h"

using namespace content;

/// The editor as the menu shows it.
class OwnControlsTest : public World {
protected:
    OwnControlsTest() {
        data = &SceneObject::New("data").Add<PlayerData>();
        Open();
    }
    void Open() {
        SceneObject &root = SceneObject::New("menu");
        root.SetActive(false);
        editor = &MakeControlsEditor(Scenes::Main(), root.Add<MainMenu>());
        Pass(0.3f);
        editor->layoutKind = ControlsCustomizations::OnFoot;
        editor->ShowCustomizations();
        PassFrame();
    }
    /// The stored layouts are read as at the next start.
    void OpenAgain() {
        // Only the editor is built anew. PlayerData stays the same object, so a flag set on it
        // before this call is still there when the new editor reads it.
        editor->Object().Destroy();
        PassFrame();
        Open();
    }
    ControlInfo &Control(int id) const { return *editor->controls.at(static_cast<std::size_t>(id)); }

    PlayerData *data = nullptr;
    ControlsCustomizations *editor = nullptr;
    Tour fingers{""};
};

// Positions in editor->controls. Jump's 4 is also the number in the key "control4CustomData", so
// both have to change together.
enum { Jump = 4, MoveStick = 2, LookPad = 1 };

TEST_F(OwnControlsTest, AControlStaysWhereItWasDraggedAndHangsFromTheNearerSide) {
    editor->snapStep = 5;
    EXPECT_EQ(Control(Jump).controlRect->AnchorLow().x, 1);
    fingers.Drag("Jump", {-900, 60}, 0.3f);
    const Vec2 place = Control(Jump).controlRect->PivotPlace();
    // Places count from the middle of the canvas, so a negative x means the left half, and the
    // anchor has to change from 1 to 0. The remainder is the signed distance to the nearest
    // multiple of 5, so 4.99 passes just as 5.01 does.
    EXPECT_LT(place.x, 0);
    EXPECT_NEAR(std::remainder(place.x, 5.0f), 0, 0.01f);
    EXPECT_EQ(Control(Jump).controlRect->AnchorLow().x, 0);
    EXPECT_FALSE(editor->controlOptionsDialog->IsActive());
    OpenAgain();
    EXPECT_NEAR(Control(Jump).controlRect->PivotPlace().x, place.x, 0.01f);
    fingers.Tap("Jump");
    EXPECT_TRUE(editor->controlOptionsDialog->IsActive());
    editor->ControlOptionsReset();
    EXPECT_EQ(Control(Jump).controlRect->AnchoredPosition(), TouchControlOf("Jump").place);
    EXPECT_TRUE(data->GetControlCustomData(Jump).useDefault);
}

TEST_F(OwnControlsTest, NoLayoutHidesAControl) {
    const auto store = [&](const char *text) { Settings::SetText("control4CustomData", text); };
    const Vec2 designed = Control(Jump).controlRect->PivotPlace();
    // The fourth and fifth numbers are the size. With zeros there the control would vanish, so the
    // whole entry gives way to the designed place.
    store("0,-300,40,0,0,1,1");
    OpenAgain();
    EXPECT_EQ(Control(Jump).Object().LocalScale().x, 1) << "a size of nothing";
    EXPECT_EQ(Control(Jump).controlRect->PivotPlace(), designed);
    store("0,2500,-900,1,1,1,1");
    OpenAgain();
    const Vec2 half = Control(Jump).controlRect->GetCanvas()->Size() / 2.0f,
               place = Control(Jump).controlRect->PivotPlace();
    // The edges 27 units from the pivot must lie within the canvas, although 2500 and -900 were
    // stored.
    EXPECT_LE(place.x + 27, half.x + 0.01f) << "from a larger screen";
    EXPECT_GE(place.y - 27, -half.y - 0.01f);
}

TEST_F(OwnControlsTest, SizesAndSensitivitiesAreStoredAtOnce) {
    fingers.Tap("Move stick");
    // The slider counts in tenths: 15 means 1.5, which turns the rectangle's 150 into 225.
    editor->controlSizeSlider->Change(15);
    EXPECT_EQ(editor->controlSizeText->Text(), "Size multiplication: 1.5");
    EXPECT_FLOAT_EQ(Control(MoveStick).controlChild->Size().x, 93);
    EXPECT_FLOAT_EQ(data->GetControlCustomData(MoveStick).size.x, 225);
    editor->ShowControlOptions(LookPad);
    editor->controlSensitivitySlider->Change(80);
    EXPECT_EQ(data->GetFPLookSensitivity(), 80);
    editor->ResetEverything();
    EXPECT_EQ(data->GetFPLookSensitivity(), 50);
    EXPECT_FLOAT_EQ(Control(MoveStick).controlRect->Size().x, 150);
}

TEST_F(OwnControlsTest, LayoutsOfAnEarlierVersionAreResetOnce) {
    // This layout is valid in itself, so only the flag can send the control back to its default.
    Settings::SetText("control4CustomData", "0,-300,40,1,1,1,1");
    data->VersionUpdate_ResetAllControls = true;
    OpenAgain();
    EXPECT_FALSE(data->VersionUpdate_ResetAllControls);
    EXPECT_TRUE(data->GetControlCustomData(Jump).useDefault);
}
