#pragma once

#include "core/game.h"

namespace game {

/// Describes the small picture of its object.
class GeneratePreview : public Component {
public:
    int previewId = 0; // those with the same share one picture
    Vec2 previewSize{64, 64};
    Vec3 cameraPosition{0, 0, 2}, cameraRotation{0, 180, 0}; // relative to the object
    Vec3 lightDirection{40, 150, 0};                         // likewise
    bool useLight = false;
    bool fastGenerate = false; // go on with the next in the same frame
    bool waitReadyCall = false, isReady = false;
    Ref<Animator> hasAnimator; // brought up to date first
    struct Limb {
        Ref<SceneObject> part;
        Pose pose; // within its parent
    };
    std::vector<Limb> posture;                 // for the picture only; none: as it stands or lies just now
    std::shared_ptr<Texture> generatedPreview; // goes with its last user
};

/// Takes the pictures of people, vehicles, loot and candies, one after the other.
class PreviewGenerator : public Component {
public:
    static inline Ref<PreviewGenerator> Instance; // the first stays

    // Added to the numbers of each kind, so that they never meet
    static constexpr int houseObjectId = 1000000, houseObjectMaterialId = 10000, characterId = 2000000,
                         vehicleId = 3000000, candyId = 20000;

    // Set with the scene
    Ref<Camera> previewCamera;
    Ref<SceneObject> previewLight;

    std::vector<Ref<GeneratePreview>> generated, waiting; // with gaps
    RoutineHandle generateRoutine;

    void AddForGenerate(GeneratePreview *preview);
    bool HavePreview(const GeneratePreview *preview) const;
    bool IsWaiting(const GeneratePreview *preview) const;
    std::shared_ptr<Texture> PictureOf(int previewId) const; // none: not made yet
    void DeletePreview(GeneratePreview *preview);
    void ReplaceGenerated(GeneratePreview *old, GeneratePreview *now);

private:
    void OnCreated() override;
    Routine GeneratePreviews();
    std::shared_ptr<Texture> Render(GeneratePreview &preview);
};

/// Puts a character of its own in its place.
class AutoGenerateCharacter : public Component {
public:
    std::string customizationsData; // numbers parted by commas

private:
    void OnStart() override;
    Routine GenerateWhenReady();
};

/// Shows its object for two seconds, so that its materials are ready later.
class MaterialsWarming : public Component {
public:
    float timeLeft = 2;

private:
    void OnStart() override { timeLeft = 2; }
    void OnFrame() override;
};

}
