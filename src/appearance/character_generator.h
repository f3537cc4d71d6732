#pragma once

#include "appearance/generated_character_assets.h"

namespace game {

class CharacterInfo;
class FinalMeshData;
class RCC_Component;
class RCC_MeshInfo;
class RCCM_Colors;
class RCCM_Customizations;

/// One character that waits for its looks.
struct WaitingCharacter {
    std::vector<int> data;        // element 0 is the skeleton's kind
    Ref<CharacterInfo> character; // none: cancelled
    bool combine = false, fast = false, fpsHands = false, giveWeapon = false, freeAddressables = false;
    bool failed = false;                  // wears the default look instead
    std::vector<AssetReferencePtr> ahead; // parts that are loaded before its turn comes
};

enum class GenerationStage : int {
    Start = 0,
    AddressablesWait,
    AdjustmentsWait,
    CombineTextures,
    CombineMeshes,
    CombineMeshesWait,
    SeparateMeshes,
    FPSHandsStart,
    FPSHandsCombine
};
enum class MeshCombineStep : int { GetData = 0, ModifyUVS, ApplyTransforms, Saving, Done };

/// Makes what people show from the numbers of their looks: one after the other, those in a hurry first, in slices so
/// small that no frame waits for them. What somebody else wears already is not made again.
class CharacterGenerator : public Component {
public:
    static inline Ref<CharacterGenerator> Instance;

    // Set with the scene
    Ref<RCCM_Customizations> customizations;
    std::vector<std::shared_ptr<Mesh>> baseSkeletons;   // one for each kind; every mesh takes its bind poses
    std::vector<Ref<RCC_Component>> components;         // all parts, by number
    std::array<std::shared_ptr<Material>, 3> materials; // for a whole sheet, for a part, for a part with a mask
    Ref<RCCM_Colors> allColors;

    CharacterGeneratorCache cache;
    std::vector<std::shared_ptr<WaitingCharacter>> generateQueue;
    std::vector<Ref<RCC_MeshInfo>> currentMeshes; // of the character that is being made

    void GenerateCharacter(const std::vector<int> &data, CharacterInfo &character, bool combine, bool fast,
        bool fpsHands, bool giveWeapon, bool freeAddressables);
    void CancelGeneration(CharacterInfo &character);
    /// For somebody who is dressed later; release them then. Not while another is being dressed.
    std::vector<AssetReferencePtr> LoadParts(const std::vector<int> &data);
    int generateQueueCount() const { return static_cast<int>(generateQueue.size()); }
    static const std::vector<int> &DefaultLook(SkeletonType skeleton);

    // For the choices and rules of the catalogue
    void AddToCurrentMeshes(RCC_MeshInfo &part);
    void RemoveFromCurrentMeshes(RCC_MeshInfo &part);
    void RemoveNotAvailableForFps();
    bool IsCurrentMesh(const RCC_MeshInfo *part) const;
    void AddNeutralColor(FinalMeshData &part) const;

    // One mesh from all current parts
    std::shared_ptr<TextureAtlas> CombineTextures() const;
    void CombineMeshesStep(const TextureAtlas &atlas, bool fast);
    std::shared_ptr<WornMesh> TakeCombinedMesh(); // none until it is done
    void ResetCombine();
    MeshCombineStep combineStep = MeshCombineStep::GetData;

private:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

    // Each returns whether it goes on at once
    bool GenerateStep();
    bool Begin();
    void LoadAhead();
    void CollectParts(const std::vector<int> &data);
    bool WaitForAddressables();
    bool Adjust();
    bool MakeSheet();
    bool FindMesh();
    bool MakeMesh();
    bool MakeSeparateMeshes();
    bool MakeHands();
    bool Finish();
    bool ToHands();

    void Dress(CharacterInfo &character);
    void ClearGeneration(GeneratedCharacterAssets *record);
    void GenerateErrorCatch(const std::string &reason);
    void EndEntry();
    void SumUp();

    // Takes from a record what it wears, each with one more use, in place of what was there
    void CopyMeshes(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source);
    void CopyTextures(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source);
    void CopyHandsMesh(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source);
    void ReuseAssetReferences(GeneratedCharacterAssets &target);

    std::shared_ptr<WaitingCharacter> currentEntry;
    GenerationStage stage = GenerationStage::Start;
    GeneratedCharacterAssets workingAssets;
    std::shared_ptr<GeneratedCharacterAssets> duplicate; // wears exactly the same
    int skeletonIndex = 0;
    std::size_t adjustmentIndex = 0;
    float loadTimeout = 0; // seconds
    int finishedNow = 0;   // in this frame
    bool hopeless = false; // the log has been told that even the default look fails
    int generatedCount = 0, texturesReusedCount = 0, meshesReusedCount = 0;

    // The mesh that is being put together
    std::shared_ptr<Mesh> CombineFarForm(const TextureAtlas &atlas) const;
    std::shared_ptr<WornMesh> combinedMesh;
    std::size_t combineMeshIndex = 0, vertexStart = 0; // the current part and its first vertex
};

}
