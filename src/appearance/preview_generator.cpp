/*
 * Takes small pictures of scene objects one at a time and keeps them for lookup by id.
 * AddForGenerate puts a request in waiting and starts a routine, which takes the first filled
 * place, waits until the request is ready and the light is set, renders it and moves it to
 * generated. Both lists keep null gaps where entries were taken out. Render lends the object to
 * the camera for one call, and two scope guards put back its layers, parent and posture. Two small
 * components besides place a main menu character and switch an object off after a delay.
 */
#include "appearance/preview_generator.h"

#include "appearance/characters_manager.h"
#include "core/layers.h"
#include "engine/animation.h"
#include "engine/graphics.h"
#include "engine/time.h"
#include "player/character_info.h"

#include <algorithm>

namespace game {

namespace {

constexpr Color Background{0.2f, 0.2f, 0.2f, 0};
constexpr int FramesBetween = 5;

using List = std::vector<Ref<GeneratePreview>>;

// Skips gaps and compares ids, so two components with the same previewId count as one entry. Gives
// end() if there is none.
auto Find(List &list, int id) {
    return std::find_if(
        list.begin(), list.end(), [id](const Ref<GeneratePreview> &entry) { return entry && entry->previewId == id; });
}
bool Holds(const List &list, const GeneratePreview *preview) {
    List &entries = const_cast<List &>(list);
    return preview && Find(entries, preview->previewId) != entries.end();
}
void Put(List &list, GeneratePreview &preview) {
    // Reusing the first gap keeps the list from growing with every request. A newcomer can thus
    // get ahead: with a gap before B, C goes into the gap, and the routine, which searches from
    // the front, takes C first.
    const auto gap = std::find(list.begin(), list.end(), nullptr);
    if (gap == list.end())
        list.emplace_back(preview);
    else
        *gap = preview;
}

/// As long as it lives, things show their near form, and people stand in their posture, also those who are hidden.
class Sitting {
public:
    explicit Sitting(GeneratePreview &preview) : preview(preview) {
        // The swap is its own inverse: it leaves the former pose in the limb, so the same call in
        // the destructor brings it back. In between, posture holds the real pose and not the one
        // for the picture.
        SwapPosture();
        ShowLevel(0);
        if (preview.posture.empty()) return;
        for (SkinnedRenderer *skin : preview.Object().AllBelow<SkinnedRenderer>()) {
            if (skin->IsEnabled() || !skin->mesh) continue;
            // Just those switched on here are remembered, so that the destructor leaves alone the
            // skins that were on before.
            hidden.push_back(skin);
            skin->SetEnabled(true);
        }
    }
    ~Sitting() {
        SwapPosture();
        ShowLevel(-1);
        for (SkinnedRenderer *skin : hidden)
            skin->SetEnabled(false);
    }
    // A copy would swap the posture once more when it dies and leave the object in the picture's
    // pose.
    Sitting(const Sitting &) = delete;
    Sitting &operator=(const Sitting &) = delete;

private:
    void SwapPosture() const {
        for (GeneratePreview::Limb &limb : preview.posture) {
            if (!limb.part) continue;
            const Pose now{limb.part->LocalPosition(), limb.part->LocalRotation()};
            limb.part->SetLocalPose(limb.pose.position, limb.pose.rotation);
            limb.pose = now;
        }
    }
    void ShowLevel(int level) const {
        for (DetailLevels *details : preview.Object().AllBelow<DetailLevels>())
            details->forced = level;
    }

    GeneratePreview &preview;
    std::vector<SkinnedRenderer *> hidden;
};

}

void PreviewGenerator::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}

void PreviewGenerator::AddForGenerate(GeneratePreview *preview) {
    if (!preview || HavePreview(preview) || IsWaiting(preview)) return;
    Put(waiting, *preview);
    // One routine serves all requests; while its handle is set, a new request needs no more than
    // its place in the list.
    if (!generateRoutine) Start(generateRoutine, GeneratePreviews());
}

bool PreviewGenerator::HavePreview(const GeneratePreview *preview) const { return Holds(generated, preview); }
bool PreviewGenerator::IsWaiting(const GeneratePreview *preview) const { return Holds(waiting, preview); }

std::shared_ptr<Texture> PreviewGenerator::PictureOf(int previewId) const {
    List &entries = const_cast<List &>(generated);
    const auto found = Find(entries, previewId);
    return found == entries.end() ? nullptr : (*found)->generatedPreview;
}

void PreviewGenerator::DeletePreview(GeneratePreview *preview) {
    if (!preview) return;
    // Entries are emptied and not erased. The routine notices this when it looks for its entry
    // again after a wait. Others with the same id lose their entries too, but keep the texture
    // they hold.
    for (List *list : {&waiting, &generated})
        for (Ref<GeneratePreview> &entry : *list)
            if (entry && entry->previewId == preview->previewId) entry = nullptr;
    preview->generatedPreview = nullptr;
}

void PreviewGenerator::ReplaceGenerated(GeneratePreview *old, GeneratePreview *now) {
    for (Ref<GeneratePreview> &entry : generated)
        if (entry && entry->previewId == old->previewId) entry = now;
}

Routine PreviewGenerator::GeneratePreviews() {
    while (true) {
        const auto next = std::find_if(
            waiting.begin(), waiting.end(), [](const Ref<GeneratePreview> &entry) { return static_cast<bool>(entry); });
        if (next == waiting.end()) break;
        // A copy is kept, because AddForGenerate can make the list grow during a wait, which would
        // invalidate the iterator.
        const Ref<GeneratePreview> entry = *next;
        if (HavePreview(entry.Get())) {
            *next = nullptr;
            continue;
        }
        // The search starts over after a frame, so a request that is not ready also holds up those
        // behind it.
        if (entry->waitReadyCall && !entry->isReady) {
            co_await NextFrame();
            continue;
        }
        // A frame passes between a change of the light and the picture. If the light is off
        // already and not wanted, no frame is spent.
        if (previewLight && entry->useLight) {
            previewLight->SetRotation(entry->Rotation() * FromAngles(entry->lightDirection));
            previewLight->SetActive(true);
            co_await NextFrame();
        } else if (previewLight && previewLight->IsActive()) {
            previewLight->SetActive(false);
            co_await NextFrame();
        }
        // There must be no wait between this search and the last use of place, since the list can
        // change during one.
        const auto place = std::find(waiting.begin(), waiting.end(), entry);
        if (!entry || place == waiting.end()) continue;        // taken back meanwhile
        if (entry->waitReadyCall && !entry->isReady) continue; // and asked for anew
        try {
            entry->generatedPreview = Render(*entry);
        } catch (const std::exception &error) {
            Log::Error("{}: no picture: {}", entry->Describe(), error.what());
        }
        *place = nullptr;
        // A request whose rendering failed comes here too. Left in waiting, it would be picked
        // again without end.
        Put(generated, *entry);
        if (entry->fastGenerate) continue;
        for (int frame = 0; frame < FramesBetween; ++frame)
            co_await NextFrame();
    }
    if (previewLight) previewLight->SetActive(false);
}

/// Shows the object alone to the camera for a moment, wherever it stands and whether it is on or not.
std::shared_ptr<Texture> PreviewGenerator::Render(GeneratePreview &preview) {
    if (!previewCamera) return {};
    SceneObject &object = preview.Object();
    struct Before { // is put back however this ends
        SceneObject &object;
        Camera &camera;
        // Reads object, which must therefore be declared before it.
        bool active = object.IsActive();
        Ref<SceneObject> parent;
        std::vector<int> layers;

        ~Before() {
            if (!active) object.SetActive(false);
            if (parent) object.SetParent(parent.Get());
            camera.Object().SetActive(false);
            std::size_t next = 0;
            // The parts must come in the same order as when layers was filled, because the numbers
            // are matched by position.
            object.Visit([&](SceneObject &part) {
                if (next < layers.size()) part.SetLayer(layers[next++]);
            });
        }
    } before{object, *previewCamera};
    object.Visit([&](SceneObject &part) {
        before.layers.push_back(part.Layer());
        part.SetLayer(layer::Pictures);
    });

    Camera &camera = *previewCamera;
    const Vec3 scale = glm::abs(object.WorldScale()); // a larger safe is seen from farther away
    // The largest axis counts: at scale (1, 2, 1.5) and the default camera position (0, 0, 2) the
    // camera stands 4 units away.
    camera.Object().SetPose(
        object.Position() + object.Rotation() * preview.cameraPosition * std::max({scale.x, scale.y, scale.z}),
        object.Rotation() * FromAngles(preview.cameraRotation));
    camera.layers = Bit(layer::Pictures);
    camera.background = Camera::Background::Colour;
    camera.backgroundColor = Background;
    camera.orthographic = false;
    camera.aspect = preview.previewSize.x / preview.previewSize.y;
    camera.Object().SetActive(true);

    object.SetActive(true);
    // Switching the object on is not enough under a parent that is off, so it leaves the tree for
    // the picture.
    if (!object.IsActiveInTree()) {
        before.parent = object.Parent();
        object.SetParent(nullptr);
    }
    if (preview.hasAnimator) preview.hasAnimator->Advance(Time::Delta());
    // Made after Advance, so that the posture has the last word over the animation, and after the
    // other guard, so that it is undone first.
    const Sitting sitting(preview);
    const std::shared_ptr<Texture> picture =
        camera.TakePicture(static_cast<int>(preview.previewSize.x), static_cast<int>(preview.previewSize.y), true);
    picture->keepsPixels = false;
    return picture;
}

void AutoGenerateCharacter::OnStart() { Start(GenerateWhenReady()); }

Routine AutoGenerateCharacter::GenerateWhenReady() {
    // The manager may come into being later than this component, so it is looked for once a frame.
    while (!CharactersManager::Instance)
        co_await NextFrame();
    CharacterInfo *character = CharactersManager::Instance->CreateCharacter(
        customizationsData, CharacterConfigType::MainMenu, true, true, false);
    if (!character) co_return;
    character->Object().SetPose(Position(), Rotation());
    character->Object().SetActive(true);
}

void MaterialsWarming::OnFrame() {
    timeLeft -= Time::Delta();
    // Exactly 0 still counts as time left: with frames of 0.5 seconds, 2 falls to 0 in four frames
    // and the fifth switches the object off.
    if (timeLeft >= 0) return;
    Object().SetActive(false);
    Object().SetParent(nullptr);
}

}
