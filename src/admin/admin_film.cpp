/*
 * Carries the movie camera's settings between the page, the stored wishes and the camera, and
 * keeps the list of its poses. UpdateMovieCameraPage writes the data into the controls;
 * MovieCameraSettingsUpdated reads the controls back and then renews the texts through the first.
 * When nothing glides, row n of poseRows stands for pose n of savedPoses, with spare rows behind.
 * Deleting or moving a pose reorders the rows at once, a routine lets them glide, and a Finish
 * method settles numbers and places; until then further saving, deleting and moving is refused.
 */
#include "admin/admin_items.h"
#include "admin/admin_panel.h"
#include "admin/movie_camera.h"

#include "core/game_colors.h"
#include "core/player_data.h"
#include "engine/time.h"
#include "player/player_controller.h"
#include "ui/players_dialogs.h"
#include "ui/single_button.h"

/// The movie camera's page: its settings, its target and its poses.
namespace game {

namespace {

constexpr float RowHigh = 40, FirstRow = -57.5f;
constexpr std::size_t MostPoses = 99;
constexpr float GlideSpeed = 2; // rows a second

MovieCamera &Film() { return *MovieCamera::Instance; }
PlayerData &Wishes() { return *PlayerData::Instance; }

// Rows go downwards, so y falls: row 0 lies at -57.5 and row 2 at -57.5 - 80 = -137.5.
float PlaceOf(int row) { return FirstRow - RowHigh * static_cast<float>(row); }
MovieCameraPoseRow &At(MovieCameraPage &page, int row) { return *page.poseRows.at(static_cast<std::size_t>(row)); }
void Put(MovieCameraPoseRow &row, int id) {
    row.UpdateRowId(id);
    row.rect->SetAnchoredPosition({0, PlaceOf(id)});
}

struct Smoothness {
    const char *title;
    Ref<Slider> MovieCameraPage::*slider;
    Ref<Label> MovieCameraPage::*text;
    float (PlayerData::*speed)() const; // 0: off, else (101 - smoothness) / 10
    void (PlayerData::*store)(int);
};
constexpr Smoothness Smoothnesses[]{
    {"Move Start Smoothness: ", &MovieCameraPage::moveStartSmoothSlider, &MovieCameraPage::moveStartSmoothText,
        &PlayerData::GetMovieCameraMoveStartSmoothSpeed, &PlayerData::SetMovieCameraMoveStartSmooth},
    {"Move Stop Smoothness: ", &MovieCameraPage::moveStopSmoothSlider, &MovieCameraPage::moveStopSmoothText,
        &PlayerData::GetMovieCameraMoveStopSmoothSpeed, &PlayerData::SetMovieCameraMoveStopSmooth},
    {"Look Start Smoothness: ", &MovieCameraPage::lookStartSmoothSlider, &MovieCameraPage::lookStartSmoothText,
        &PlayerData::GetMovieCameraLookStartSmoothSpeed, &PlayerData::SetMovieCameraLookStartSmooth},
    {"Look Stop Smoothness: ", &MovieCameraPage::lookStopSmoothSlider, &MovieCameraPage::lookStopSmoothText,
        &PlayerData::GetMovieCameraLookStopSmoothSpeed, &PlayerData::SetMovieCameraLookStopSmooth}};

}

// Start and stop

bool AdminPanel::CanToggleMovieCamera() { return PlayerController::Instance->playerState == PlayerState::OnFoot; }

void AdminPanel::ToggleMovieCameraButton() {
    if (!CanToggleMovieCamera()) return;
    PlayerController::Instance->ToggleMovieCamera(!MovieCamera::Filming());
    Tell(&PlayersDialogs::HideAdminPanel, false);
}

// Settings

void AdminPanel::UpdateMovieCameraPage(bool setControls) {
    MovieCameraPage &page = movieCameraPage;
    const PlayerData &wishes = Wishes();
    const MovieCamera &film = Film();
    const bool running = MovieCamera::Filming();
    page.toggleMovieCameraButton->SetInteractable(CanToggleMovieCamera());
    const Color color = running ? GameColors::Instance->robberRed : GameColors::Instance->robberGreen;
    page.toggleMovieCameraButton->SetButtonColor(color.WithAlpha(color.a * 0.5f));
    page.toggleMovieCameraButton->buttonText->SetText(running ? "Stop Movie Camera" : "Start Movie Camera");

    // The texts are rewritten each time, the sliders only with setControls, so a slider that the
    // player is moving isn't set by its own report.
    const auto show = [setControls](Slider &slider, Label &text, const std::string &title, int value) {
        text.SetText(title + std::to_string(value));
        if (setControls) slider.Set(static_cast<float>(value));
    };
    // The wish is half the slider's number: 7 is stored as 3.5 and shown again as 7.
    show(*page.moveSpeedSlider, *page.moveSpeedText,
        "Move Speed: ", static_cast<int>(wishes.GetMovieCameraMoveSpeed() * 2));
    show(*page.lookSpeedSlider, *page.lookSpeedText,
        "Look Speed: ", static_cast<int>(wishes.GetMovieCameraLookSpeed() * 2));
    for (const Smoothness &one : Smoothnesses) {
        // Undoes (101 - smoothness) / 10: speed 10 gives 1 and speed 0.1 gives 100. Speed 0 is
        // taken out first, or off would show as 101.
        const float speed = (wishes.*one.speed)();
        show(*(page.*one.slider), *(page.*one.text), one.title,
            speed == 0 ? 0 : static_cast<int>(std::lround(101 - 10 * speed)));
    }

    // Indexed by CurrentTargetType, so the names must keep the order of that enum.
    const char *const targets[]{"None", "Position", "Character", "Vehicle"};
    page.currentTargetText->SetText(
        fmt::format("Current Target: <i>{}</i>", targets[static_cast<int>(film.CurrentTargetType)]));

    if (setControls) {
        page.hideNicknames->Set(wishes.GetMovieCameraHideNicknames());
        page.instantMoveToggle->Set(wishes.GetMovieCameraInstantMove());
        page.instantLookToggle->Set(wishes.GetMovieCameraInstantLook());
        page.swipeToSpinToggle->Set(wishes.GetMovieCameraSwipeSpin());
        page.moveXAxisToggle->Set(wishes.GetMovieCameraMoveAxes(0));
        page.moveYAxisToggle->Set(wishes.GetMovieCameraMoveAxes(1));
        page.lookXAxisToggle->Set(wishes.GetMovieCameraLookAxes(0));
        page.lookYAxisToggle->Set(wishes.GetMovieCameraLookAxes(1));
        page.lookAtTargetToggle->Set(film.AlwaysLookAtTarget);
        page.moveWithTargetToggle->Set(film.MoveWithTarget);
        page.rotateWithTargetToggle->Set(film.RotateWithTarget);
        page.customActionDropdown->Set(static_cast<int>(film.CustomAction));
    }
    // Runs without setControls too, since this switch depends on another one. When MoveWithTarget
    // goes off it is locked and cleared; when it comes on it is unlocked.
    if (Toggle &rotates = *page.rotateWithTargetToggle; rotates.usable != film.MoveWithTarget) {
        rotates.usable = film.MoveWithTarget;
        rotates.Set(film.RotateWithTarget && film.MoveWithTarget);
    }
}

/// Every control of the page tells it; what the page itself sets is no wish of the player.
void AdminPanel::MovieCameraSettingsUpdated() {
    // OpenPage prepares the page before activating it, so a call set off by that filling ends here
    // and stores nothing.
    if (!pages.at(admin_page::MovieCamera)->IsActiveInTree()) return;
    const MovieCameraPage &page = movieCameraPage;
    PlayerData &wishes = Wishes();
    MovieCamera &film = Film();
    wishes.SetMovieCameraHideNicknames(page.hideNicknames->IsOn());
    wishes.SetMovieCameraMoveSpeed(page.moveSpeedSlider->Value() * 0.5f);
    wishes.SetMovieCameraLookSpeed(page.lookSpeedSlider->Value() * 0.5f);
    for (const Smoothness &one : Smoothnesses)
        (wishes.*one.store)(static_cast<int>(std::lround((page.*one.slider)->Value())));
    wishes.SetMovieCameraInstantMove(page.instantMoveToggle->IsOn());
    wishes.SetMovieCameraInstantLook(page.instantLookToggle->IsOn());
    wishes.SetMovieCameraSwipeSpin(page.swipeToSpinToggle->IsOn());
    wishes.SetMovieCameraMoveAxes(0, page.moveXAxisToggle->IsOn());
    wishes.SetMovieCameraMoveAxes(1, page.moveYAxisToggle->IsOn());
    wishes.SetMovieCameraLookAxes(0, page.lookXAxisToggle->IsOn());
    wishes.SetMovieCameraLookAxes(1, page.lookYAxisToggle->IsOn());
    film.AlwaysLookAtTarget = page.lookAtTargetToggle->IsOn();
    film.MoveWithTarget = page.moveWithTargetToggle->IsOn();
    // Rotating needs moving; a switch that is still on is cleared by the update below.
    film.RotateWithTarget = film.MoveWithTarget && page.rotateWithTargetToggle->IsOn();
    film.CustomAction = static_cast<CustomActionType>(page.customActionDropdown->Value());
    UpdateMovieCameraPage(false);
}

void AdminPanel::MovieCameraResetSettings() {
    Wishes().ResetMovieCameraSettings();
    MovieCamera &film = Film();
    // These options are kept in the camera, not in the wishes, and must be reset before the page
    // copies them into its controls.
    film.AlwaysLookAtTarget = film.MoveWithTarget = film.RotateWithTarget = false;
    film.CustomAction = CustomActionType::None;
    UpdateMovieCameraPage(true);
}

void AdminPanel::MovieCameraSetTargetPosition() {
    Film().SetTarget(Film().Position());
    MovieCameraSettingsUpdated();
}

// Poses

void MovieCameraPoseRow::UpdateRowId(int to) {
    // Ids count from 0, the text from 1. The first row has nothing above it to change places with,
    // so it shows no move button.
    id = to;
    loadText->SetText("Load Pose #" + std::to_string(id + 1));
    moveButton->SetActive(id != 0);
}

void MovieCameraPoseRow::LoadPose() {
    if (!MovieCamera::Filming()) AdminPanel::Instance->ToggleMovieCameraButton();
    // Asked again because the start is refused unless the player is on foot; then no pose is
    // loaded.
    if (MovieCamera::Filming()) Film().LoadCameraPose(id);
}

void MovieCameraPoseRow::DeletePose() { AdminPanel::Instance->MovieCameraDeletePose(id); }
void MovieCameraPoseRow::MovePose() { AdminPanel::Instance->MovieCameraMovePose(id); }

void AdminPanel::MovieCameraSavePose() {
    if (PoseGlides()) return;
    if (!MovieCamera::Filming()) return ShowInfo("<color=red>Movie Camera is not started!</color>", true);
    MovieCameraPage &page = movieCameraPage;
    // The count before saving is both the new pose's number and the index of the first spare row,
    // if there is one.
    const int id = static_cast<int>(Film().savedPoses.size());
    if (id >= static_cast<int>(page.poseRows.size())) {
        // All 99 rows are in use, so nothing is saved.
        if (page.poseRows.size() >= MostPoses) return;
        page.poseRows.emplace_back(page.poseRow.Copy(&page.contentRect->Object()).Need<MovieCameraPoseRow>());
    }
    MovieCameraPoseRow &row = At(page, id);
    Put(row, id);
    row.Object().SetActive(true);
    UiRect &list = *page.contentRect;
    list.SetHeight(list.Size().y + RowHigh);
    // Scrolls to the new row at the end: a list 500 high in a parent 300 high gets y = 200, while
    // a list that fits stays at 0.
    const float hidden = list.Size().y - list.ParentRect()->Size().y;
    list.SetAnchoredPosition({list.AnchoredPosition().x, std::max(hidden, 0.0f)});
    Film().SaveCameraPose();
}

void AdminPanel::MovieCameraDeletePose(int id) {
    if (PoseGlides()) return;
    auto &rows = movieCameraPage.poseRows;
    At(movieCameraPage, id).Object().SetActive(false);
    // With rows A B C D and id 1 the order becomes A C D B, so the indexes match the poses again
    // once the pose is deleted below.
    std::rotate(rows.begin() + id, rows.begin() + id + 1, rows.end()); // waits at the end to be used again
    Film().DeleteCameraPose(id);
    deletingPoseIndex = id;
    Start(poseRoutine, AnimatePoseDelete(GlideSpeed));
}

Routine AdminPanel::AnimatePoseDelete(float speed) {
    // At speed 2 this lasts half a second. It ends early when HidePanel has already called
    // FinishPoseDelete, which sets the index to -1; the call after the loop then does nothing.
    for (float remaining = 1; remaining > 0 && deletingPoseIndex != -1; co_await NextFrame()) {
        remaining -= Time::Delta() * speed;
        for (int row = deletingPoseIndex; row < static_cast<int>(Film().savedPoses.size()); ++row) {
            UiRect &rect = *At(movieCameraPage, row).rect;
            rect.SetAnchoredPosition(
                {0, std::min(rect.AnchoredPosition().y + Time::Delta() * RowHigh * speed, PlaceOf(row))});
        }
    }
    FinishPoseDelete();
}

// Gives the rows behind the gap their new ids and exact places, and takes back the height that
// saving added. Setting the index to -1 last makes sure the list shrinks once for each deleted
// pose.
void AdminPanel::FinishPoseDelete() {
    if (deletingPoseIndex == -1) return;
    for (int row = deletingPoseIndex; row < static_cast<int>(Film().savedPoses.size()); ++row)
        Put(At(movieCameraPage, row), row);
    movieCameraPage.contentRect->SetHeight(movieCameraPage.contentRect->Size().y - RowHigh);
    deletingPoseIndex = -1;
}

void AdminPanel::MovieCameraMovePose(int id) {
    // Row 0 has nothing above it, and 0 in movingPoseIndex means that no row moves.
    if (id <= 0 || PoseGlides()) return;
    // Only the rows change places now; the camera's poses follow in FinishPoseMove.
    std::swap(movieCameraPage.poseRows.at(static_cast<std::size_t>(id)),
        movieCameraPage.poseRows.at(static_cast<std::size_t>(id - 1)));
    movingPoseIndex = id;
    Start(poseRoutine, AnimatePoseMove(GlideSpeed));
}

/// The two change places.
Routine AdminPanel::AnimatePoseMove(float speed) {
    // The rows are already swapped, so the one at movingPoseIndex is the one that was above. For
    // index 2 it sinks from -97.5 to -137.5 while the other rises the opposite way.
    UiRect &sinks = *At(movieCameraPage, movingPoseIndex).rect, &rises = *At(movieCameraPage, movingPoseIndex - 1).rect;
    const float upper = PlaceOf(movingPoseIndex - 1), lower = PlaceOf(movingPoseIndex);
    for (float t = 0; t < 1 && movingPoseIndex != 0; co_await NextFrame()) {
        t = std::min(t + Time::Delta() * speed, 1.0f);
        sinks.SetAnchoredPosition({0, Lerp(upper, lower, t)});
        rises.SetAnchoredPosition({0, Lerp(lower, upper, t)});
    }
    FinishPoseMove();
}

void AdminPanel::FinishPoseMove() {
    if (movingPoseIndex == 0) return;
    // Clearing the index makes a second call return at once, as when the routine ends after
    // HidePanel. Otherwise the two poses would be swapped back.
    const int moved = std::exchange(movingPoseIndex, 0);
    for (int row : {moved, moved - 1})
        Put(At(movieCameraPage, row), row);
    Film().MoveCameraPose(moved);
}

}
