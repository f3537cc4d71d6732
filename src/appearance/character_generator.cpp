/*
 * Dresses queued characters one after the other, a few slices a frame. OnFrame calls GenerateStep,
 * which runs the handler of the current stage; a handler does its piece, may set the next stage,
 * and returns false to end the frame. Begin collects and loads the parts, later stages adjust them
 * and make either one sheet and mesh or separate ones, and Finish dresses the character. The look
 * in progress lives in shared members such as currentMeshes and workingAssets, so there is one at
 * a time and ClearGeneration empties them before the next. A failure goes to GenerateErrorCatch,
 * which retries with a default look.
 */
#include "appearance/character_generator.h"

#include "appearance/character_parts.h"
#include "appearance/characters_manager.h"
#include "appearance/part_selectors.h"
#include "core/production_error_log.h"
#include "engine/graphics.h"
#include "engine/rehearsal.h"
#include "engine/text.h"
#include "engine/time.h"
#include "player/character_info.h"
#include "player/fp_weapon_list.h"
#include "player/fps_hands_rig.h"
#include "weapons/character_weapons.h"

#include <algorithm>

namespace game {

namespace {

constexpr int HurriedAFrame = 2; // each copies half a megabyte of pictures: one to three milliseconds
constexpr int SlicesAFrame = 24; // half a millisecond together; a look takes some forty
constexpr float LoadSeconds = 30;

}

void CharacterGenerator::OnCreated() {
    if (Instance && Instance != this) {
        Object().Destroy();
        return;
    }
    Instance = *this;
    Object().SurviveSceneChanges();
}

/// From now on two references are one object exactly when they load the same.
void CharacterGenerator::OnStart() {
    std::map<std::string, AssetReferencePtr> known;
    const auto unify = [&](AssetReferencePtr &reference) {
        // try_emplace keeps the first reference met under a key and hands it back for later ones,
        // so three references with one key all become the first; null ones stay null.
        if (reference) reference = known.try_emplace(reference->key, reference).first->second;
    };
    for (const Ref<RCC_Component> &component : components) {
        if (auto *set = dynamic_cast<RCC_TextureSet *>(component.Get())) {
            std::for_each(set->texturesAssetReference.begin(), set->texturesAssetReference.end(), unify);
        } else if (auto *part = dynamic_cast<RCC_MeshInfo *>(component.Get())) {
            unify(part->meshAssetReference);
            std::for_each(part->texturesAssetReference.begin(), part->texturesAssetReference.end(), unify);
        }
    }
}

// Requests

void CharacterGenerator::GenerateCharacter(const std::vector<int> &data, CharacterInfo &character, bool combine,
    bool fast, bool fpsHands, bool giveWeapon, bool freeAddressables) {
    // Only queued here; the work begins in OnFrame. The entry is shared, so the queue, the
    // reordered copy in LoadAhead and currentEntry all see the same ahead, character and failed.
    generateQueue.push_back(std::make_shared<WaitingCharacter>(WaitingCharacter{data, character,
        combine || fpsHands, // hands take their places from the whole sheet
        fast, fpsHands, giveWeapon, freeAddressables}));
}

void CharacterGenerator::CancelGeneration(CharacterInfo &character) {
    const auto found = std::find_if(
        generateQueue.begin(), generateQueue.end(), [&](const auto &one) { return one->character == &character; });
    // The entry stays in the queue without a character. If it is waiting, Begin drops it; if it is
    // being made, the work runs on and Finish dresses nobody. Either way EndEntry still releases
    // its loads.
    if (found != generateQueue.end()) (*found)->character = nullptr;
}

// Parts of the current character

void CharacterGenerator::AddToCurrentMeshes(RCC_MeshInfo &part) {
    part.finalMeshData.ClearMessage();
    currentMeshes.emplace_back(part);
}

void CharacterGenerator::RemoveFromCurrentMeshes(RCC_MeshInfo &part) {
    part.Reset();
    const auto found = std::find(currentMeshes.begin(), currentMeshes.end(), &part);
    if (found != currentMeshes.end()) currentMeshes.erase(found);
}

void CharacterGenerator::RemoveNotAvailableForFps() {
    // Loops over a copy, because RemoveFromCurrentMeshes erases from currentMeshes and would break
    // the iteration.
    for (const Ref<RCC_MeshInfo> &part : std::vector(currentMeshes))
        if (!part->fpsAvailable) RemoveFromCurrentMeshes(*part);
}

bool CharacterGenerator::IsCurrentMesh(const RCC_MeshInfo *part) const {
    return part && std::find(currentMeshes.begin(), currentMeshes.end(), part) != currentMeshes.end();
}

/// A part whose colour nobody chose shows its own.
void CharacterGenerator::AddNeutralColor(FinalMeshData &part) const {
    part.AddTexture(allColors->GetColorsTexture(0), allColors->GetColorUvCoords(0));
}

// One character after the other

void CharacterGenerator::OnFrame() {
    if (generateQueue.empty()) {
        SumUp();
        return;
    }
    finishedNow = 0;
    for (int slice = 0; slice < SlicesAFrame && !generateQueue.empty(); ++slice) {
        try {
            if (!GenerateStep()) return;
        } catch (const std::exception &error) {
            // The stage is back at Start afterwards, so the loop may go on in this frame, either
            // with the same entry and its default look or with the next one.
            GenerateErrorCatch(error.what());
        }
    }
}

void CharacterGenerator::SumUp() {
    // Called in every idle frame, but the counts are zeroed below, so a batch is reported once.
    // Ten characters with four reused textures are logged as 6 textures (4 reused).
    if (generatedCount == 0) return;
    Log::Info("Generated {} characters. Textures: {} ({} reused), Meshes: {} ({} reused)", generatedCount,
        generatedCount - texturesReusedCount, texturesReusedCount, generatedCount - meshesReusedCount,
        meshesReusedCount);
    if (generatedCount > 5) cache.Clean();
    generatedCount = texturesReusedCount = meshesReusedCount = 0;
}

/// One slice; a character in a hurry takes a single one from the moment its parts are there. False: no more in this
/// frame.
bool CharacterGenerator::GenerateStep() {
    const auto next = [this] {
        switch (stage) {
        case GenerationStage::Start:
            return Begin();
        case GenerationStage::AddressablesWait:
            return WaitForAddressables();
        case GenerationStage::AdjustmentsWait:
            return Adjust();
        case GenerationStage::CombineTextures:
            return MakeSheet();
        case GenerationStage::CombineMeshes:
            return FindMesh();
        case GenerationStage::CombineMeshesWait:
            return MakeMesh();
        case GenerationStage::SeparateMeshes:
            return MakeSeparateMeshes();
        case GenerationStage::FPSHandsStart:
            // Only now, when the body mesh is done: the parts dropped here are reset and gone from
            // currentMeshes, and the hands are combined from the rest.
            RemoveNotAvailableForFps();
            stage = GenerationStage::FPSHandsCombine;
            return true;
        case GenerationStage::FPSHandsCombine:
            return MakeHands();
        }
        return false;
    };
    while (next()) {
        // Read anew after each stage, since EndEntry clears it. A hurried entry goes on until a
        // stage returns false or the entry is done; any other gets one stage per slice.
        if (!currentEntry || !currentEntry->fast) return true;
    }
    return false;
}

/// Puts the parts of a look together, without their meshes and pictures.
void CharacterGenerator::CollectParts(const std::vector<int> &data) {
    currentMeshes.clear();
    // Overwrites the shared catalogue with this look; code that relies on another look must
    // deserialize again, as Finish does for the weapon.
    customizations->DeserializeData(data);
    customizations->CollectMeshes();
    for (const Ref<RCC_MeshInfo> &part : currentMeshes)
        part->Reset(); // one that a rule had dropped was filled all the same
    customizations->ApplyCustomizations();
}

/// Parts are made beside the game. While one character is dressed, those of the next are on their way.
void CharacterGenerator::LoadAhead() {
    constexpr std::size_t Most = 8;
    // A copy, so the real queue keeps its order. Hurried ones move to the front, each group in its
    // old order: a, B, c, D with B and D in a hurry becomes B, D, a, c.
    auto order = generateQueue;
    std::stable_partition(order.begin(), order.end(), [](const auto &one) { return one->fast; });
    for (std::size_t i = 0; i < std::min(Most, order.size()); ++i) {
        WaitingCharacter &next = *order[i];
        if (!next.ahead.empty() || !next.character) continue;
        next.ahead.push_back(nullptr); // not tried again, should this fail
        next.ahead = LoadParts(next.data);
    }
}

std::vector<AssetReferencePtr> CharacterGenerator::LoadParts(const std::vector<int> &data) {
    std::vector<AssetReferencePtr> parts;
    // Borrows currentMeshes and the catalogue, so it may run only while no look is in progress;
    // Begin gets here through LoadAhead before it collects its own parts.
    CollectParts(data);
    for (const Ref<RCC_MeshInfo> &part : currentMeshes) {
        const FinalMeshData &one = part->finalMeshData;
        parts.push_back(one.meshReference ? one.meshReference : part->meshAssetReference);
        parts.insert(parts.end(), one.textureReferences.begin(), one.textureReferences.end());
        part->Reset();
    }
    currentMeshes.clear();
    // Each non-null entry, doubles included, is loaded here and released once in EndEntry.
    for (const AssetReferencePtr &part : parts)
        if (part) AddressablesManager::Instance->LoadAddressable<void>(part, {});
    return parts;
}

/// Who is in a hurry goes first, but never interrupts.
bool CharacterGenerator::Begin() {
    LoadAhead();
    const auto hurried =
        std::find_if(generateQueue.begin(), generateQueue.end(), [](const auto &one) { return one->fast; });
    // After a first failure currentEntry is still set, and the same character is tried again with
    // the default look. Should somebody hurried go first, the failed one waits in the queue.
    if (hurried != generateQueue.end())
        currentEntry = *hurried;
    else if (!currentEntry)
        currentEntry = generateQueue.front();
    if (!currentEntry->character) {
        EndEntry();
        return !generateQueue.empty();
    }
    workingAssets.data = currentEntry->data;
    workingAssets.combined = currentEntry->combine;
    skeletonIndex = static_cast<int>(currentEntry->character->skeletonType);
    if (CharactersManager *manager = CharactersManager::Instance.Get())
        duplicate = manager->FindDuplicate(workingAssets, currentEntry->fpsHands);
    // Somebody already wears the whole look: nothing is loaded, the stage stays at Start, and
    // Finish copies from duplicate.
    if (duplicate) {
        ++texturesReusedCount;
        ++meshesReusedCount;
        return Finish();
    }

    CollectParts(currentEntry->data);
    std::vector<RCC_MeshInfo *> loaded; // a part may be worn twice
    for (const Ref<RCC_MeshInfo> &part : currentMeshes) {
        if (std::find(loaded.begin(), loaded.end(), part.Get()) != loaded.end()) continue;
        loaded.push_back(part.Get());
        part->LoadAddressables(workingAssets);
    }
    loadTimeout = LoadSeconds;
    stage = GenerationStage::AddressablesWait;
    return true;
}

bool CharacterGenerator::WaitForAddressables() {
    // all_of is true for an empty list, so without the first test a look without parts would pass;
    // this way it runs into the timeout and gets the default.
    const bool ready = !currentMeshes.empty() && std::all_of(currentMeshes.begin(), currentMeshes.end(),
                                                     [](const auto &part) { return part->AddressablesDoneLoading(); });
    if (!ready) {
        loadTimeout -= Time::Delta();
        if (loadTimeout < 0) GenerateErrorCatch("its parts are not loaded");
        return false;
    }
    for (const Ref<RCC_MeshInfo> &part : currentMeshes)
        part->SendToProcessingRoom();
    adjustmentIndex = 0;
    stage = GenerationStage::AdjustmentsWait;
    return true;
}

bool CharacterGenerator::Adjust() {
    while (adjustmentIndex < currentMeshes.size()) {
        // The index moves on before the work, so the next slice starts at the next part. If only
        // the second and fourth of five parts return true, an unhurried look takes three slices:
        // two parts, two parts, then the last one with the change of stage.
        const Ref<RCC_MeshInfo> &part = currentMeshes[adjustmentIndex++];
        if (part->ApplyAdjustments(currentMeshes) && !currentEntry->fast) return true;
    }
    stage = currentEntry->combine ? GenerationStage::CombineTextures : GenerationStage::SeparateMeshes;
    return true;
}

bool CharacterGenerator::MakeSheet() {
    std::shared_ptr<GeneratedCharacterAssets> lender;
    if (CharactersManager *manager = CharactersManager::Instance.Get())
        lender = manager->FindTexturesDuplicate(workingAssets, false);
    if (lender) {
        CopyTextures(workingAssets, *lender);
        ++texturesReusedCount;
    } else {
        workingAssets.atlas = CombineTextures();
        // Caught in OnFrame, which turns it into a retry with the default look.
        if (!workingAssets.atlas) throw std::runtime_error("too few pictures for a sheet");
        // A copy, or setting the texture would change the shared material for everybody made from
        // it.
        const auto material = std::make_shared<Material>(*materials[0]);
        material->SetTexture(workingAssets.atlas->texture);
        cache.AddMaterial(material);
        cache.AddTexture(workingAssets.atlas->texture);
        workingAssets.materials.push_back(material);
        workingAssets.textures.push_back(workingAssets.atlas->texture);
    }
    stage = GenerationStage::CombineMeshes;
    return true;
}

bool CharacterGenerator::FindMesh() {
    for (const Ref<RCC_MeshInfo> &part : currentMeshes)
        workingAssets.uvRects.insert(
            workingAssets.uvRects.end(), part->finalMeshData.uvRects.begin(), part->finalMeshData.uvRects.end());
    std::shared_ptr<GeneratedCharacterAssets> lender;
    if (CharactersManager *manager = CharactersManager::Instance.Get())
        lender = manager->FindMeshesDuplicate(workingAssets);
    if (!lender) {
        stage = GenerationStage::CombineMeshesWait;
        return true;
    }
    CopyMeshes(workingAssets, *lender);
    // If the lender has hands, ToHands finishes at once; if not, the hands are made from this
    // look's parts.
    if (currentEntry->fpsHands) CopyHandsMesh(workingAssets, *lender);
    ++meshesReusedCount;
    return ToHands();
}

bool CharacterGenerator::MakeMesh() {
    // One piece per call: until TakeCombinedMesh yields a mesh the stage stays the same, and the
    // next slice goes on from here.
    CombineMeshesStep(*workingAssets.atlas, currentEntry->fast);
    if (const std::shared_ptr<WornMesh> mesh = TakeCombinedMesh()) {
        mesh->keepsVertices = false;
        cache.AddMesh(mesh);
        workingAssets.meshes.push_back(mesh);
        return ToHands();
    }
    return true;
}

bool CharacterGenerator::MakeSeparateMeshes() {
    for (const Ref<RCC_MeshInfo> &part : currentMeshes) {
        const FinalMeshData &data = part->finalMeshData;
        const bool masked = data.mode == TextureMode::Detail;
        data.GetMesh()->bindPoses = baseSkeletons.at(static_cast<std::size_t>(skeletonIndex))->bindPoses;
        part->ApplyTransformToMesh();
        cache.AddMesh(data.GetMesh());
        workingAssets.meshes.push_back(data.GetMesh());
        // Detail parts take material 2 with a second picture as mask, others material 1 with a
        // tint. A missing picture makes at() throw, which leads to the default look.
        const auto material = std::make_shared<Material>(*materials[masked ? 2 : 1]);
        material->SetTexture(data.textures.at(0));
        if (masked)
            material->SetTexture("_MaskTex", data.textures.at(1));
        else
            material->SetColor("_TintColor", data.tintColor);
        cache.AddMaterial(material);
        workingAssets.materials.push_back(material);
    }
    return ToHands();
}

bool CharacterGenerator::ToHands() {
    if (!currentEntry->fpsHands || workingAssets.handsMesh) return Finish();
    stage = GenerationStage::FPSHandsStart;
    return true;
}

bool CharacterGenerator::MakeHands() {
    // The sheet is there because GenerateCharacter turns combine on for hands, so they come
    // through MakeSheet first.
    CombineMeshesStep(*workingAssets.atlas, currentEntry->fast);
    std::shared_ptr<Mesh> hands = TakeCombinedMesh();
    if (!hands) return true;
    if (const FP_WeaponList *list = FP_WeaponList::Instance.Get())
        if (FPSHandsRig *rig = list->GetHands(0, skeletonIndex)) hands = rig->DeleteUnnecessaryTris(hands);
    hands->keepsVertices = false;
    cache.AddMesh(hands);
    workingAssets.handsMesh = hands;
    return Finish();
}

bool CharacterGenerator::Finish() {
    // Keeps the entry alive: EndEntry erases it from the queue and clears currentEntry, while the
    // lines below still read it.
    const std::shared_ptr<WaitingCharacter> entry = currentEntry;
    if (CharacterInfo *character = entry->character.Get()) {
        if (duplicate) {
            CopyMeshes(workingAssets, *duplicate);
            CopyTextures(workingAssets, *duplicate);
            if (entry->fpsHands) CopyHandsMesh(workingAssets, *duplicate);
        }
        Dress(*character);
        if (entry->giveWeapon && character->weapons) {
            customizations->DeserializeData(entry->data); // others may have stood in the catalogue since
            character->weapons->SetWeapon(customizations->weaponSelect->GetWeaponId(), true);
        }
        ++generatedCount;
    }
    ClearGeneration(entry->freeAddressables ? &workingAssets : nullptr);
    EndEntry();
    // Told last, when stage, parts and queue are ready again, so a new look asked for at this
    // moment doesn't meet the remains of this one.
    if (entry->character) entry->character->SetGenerationComplete(true);
    // The first hurried look finished in a frame returns true if others wait; the second returns
    // false, as 2 < 2 fails. An unhurried one always ends the frame.
    const bool more = ++finishedNow < HurriedAFrame || Rehearsal::LeavesWorldOut(); // there nothing jerks
    return entry->fast && more && !generateQueue.empty();
}

void CharacterGenerator::Dress(CharacterInfo &character) {
    if (!character.generatedData) character.generatedData = std::make_shared<GeneratedCharacterAssets>();
    GeneratedCharacterAssets &worn = *character.generatedData;
    CopyMeshes(worn, workingAssets);
    CopyTextures(worn, workingAssets);
    CopyHandsMesh(worn, workingAssets);
    worn.data = workingAssets.data;
    worn.combined = workingAssets.combined;
    if (!worn.combined) ReuseAssetReferences(worn);

    if (character.renderers.empty()) throw std::runtime_error("a character without renderers");
    for (std::size_t i = 0; i < worn.meshes.size(); ++i) {
        // Three meshes on a character with one renderer add two more. Going back to one mesh later
        // empties those two and switches them off, but keeps them for another look.
        if (i == character.renderers.size()) {
            const SkinnedRenderer &first = *character.renderers.front();
            character.renderers.emplace_back(
                first.Object().Parent()->AddChild("Body").Add<SkinnedRenderer>([&](SkinnedRenderer &one) {
                    one.bones = first.bones;
                    one.Object().SetLayer(first.Object().Layer());
                }));
        }
        SkinnedRenderer &renderer = *character.renderers[i];
        renderer.mesh = worn.meshes[i];
        renderer.shadowMesh = worn.meshes[i]->farForm;
        renderer.materials = {worn.materials[i]};
        renderer.SetEnabled(true);
    }
    for (std::size_t i = worn.meshes.size(); i < character.renderers.size(); ++i) { // he wore more parts before
        character.renderers[i]->mesh = character.renderers[i]->shadowMesh = nullptr;
        character.renderers[i]->SetEnabled(false);
    }
    character.handsMesh = worn.handsMesh;
}

void CharacterGenerator::EndEntry() {
    // Balances the loads of LoadParts. A character of separate parts already has its own hold from
    // Dress.
    for (const AssetReferencePtr &reference : currentEntry->ahead)
        if (reference) Tell(&AddressablesManager::ReleaseAddressable, reference);
    std::erase(generateQueue, currentEntry);
    currentEntry = nullptr;
}

void CharacterGenerator::ClearGeneration(GeneratedCharacterAssets *record) {
    // Adjustments are undone first, before the record lets its references go and the parts are
    // reset.
    for (const Ref<RCC_MeshInfo> &part : currentMeshes)
        if (part) part->RemoveAdjustments();
    if (record) record->ReleaseAssetReferences();
    for (const Ref<RCC_MeshInfo> &part : currentMeshes)
        if (part) part->Reset();
    currentMeshes.clear();
    workingAssets.ReleaseAll();
    // Begin sets it only when there is a CharactersManager; an old one left here would put the
    // wrong look on the next character.
    duplicate = nullptr;
    stage = GenerationStage::Start;
}

/// The default look takes the place of one that cannot be made. If that fails as well, the character goes as it is, so
/// that the others get their turn.
void CharacterGenerator::GenerateErrorCatch(const std::string &reason) {
    // Meshes are combined over several slices, so a half-made one must not reach the next attempt.
    ResetCombine();
    ClearGeneration(&workingAssets);
    // Reached, for instance, when LoadAhead throws before Begin has chosen anybody. The entry at
    // fault keeps its null mark in ahead and still gets its turn.
    if (!currentEntry) {
        Log::Error("GnerateErrorCatch no data: {}", reason);
        return;
    }
    const std::shared_ptr<WaitingCharacter> entry = currentEntry;
    if (entry->failed) {
        if (!std::exchange(hopeless, true)) Log::Error("The default look cannot be made either: {}", reason);
        EndEntry();
        if (entry->character) entry->character->SetGenerationComplete(true);
        return;
    }
    entry->failed = true;
    std::vector<std::string> numbers;
    for (int number : entry->data)
        numbers.push_back(ToText(number));
    const std::string text = "GenerateErrorCatch data: " + Join(numbers, ",");
    Log::Error("{}: {}", text, reason);
    Tell(&ProductionErrorLog::ForceLog, text, "", LogLevel::Error);
    // Without a character there is no skeleton to pick a look for; Begin drops the entry.
    if (!entry->character) return;
    // The entry stays current and queued, so Begin takes it up again with these numbers, while
    // ahead keeps the loads of the first look until EndEntry.
    entry->data = DefaultLook(entry->character->skeletonType);
    if (entry->character->generatedData) entry->character->generatedData->data = entry->data;
}

// Taking from others what they wear

void CharacterGenerator::CopyMeshes(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source) {
    // New ones are added before old ones are released: a mesh in both lists, used by nobody else,
    // goes from one user to two and back, never to none.
    for (const auto &mesh : source.meshes)
        cache.AddMesh(mesh);
    for (const auto &mesh : target.meshes)
        cache.ReleaseMesh(mesh);
    target.meshes = source.meshes;
    target.meshReferences = source.meshReferences;
    target.uvRects = source.uvRects;
}

void CharacterGenerator::CopyTextures(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source) {
    for (const auto &texture : source.textures)
        cache.AddTexture(texture);
    for (const auto &material : source.materials)
        cache.AddMaterial(material);
    for (const auto &texture : target.textures)
        cache.ReleaseTexture(texture);
    for (const auto &material : target.materials)
        cache.ReleaseMaterial(material);
    // The sheet goes along with its textures and materials, since MakeMesh and MakeHands read
    // atlas from workingAssets even when it was lent.
    target.atlas = source.atlas;
    target.textures = source.textures;
    target.materials = source.materials;
    // A lender's sheet may hold more than what was asked for, which stays what it was.
    if (target.textureReferences.empty()) target.textureReferences = source.textureReferences;
}

void CharacterGenerator::CopyHandsMesh(GeneratedCharacterAssets &target, const GeneratedCharacterAssets &source) {
    if (source.handsMesh) cache.AddMesh(source.handsMesh);
    if (target.handsMesh) cache.ReleaseMesh(target.handsMesh);
    target.handsMesh = source.handsMesh;
}

/// A character of separate parts goes on showing the loader's pictures.
void CharacterGenerator::ReuseAssetReferences(GeneratedCharacterAssets &target) {
    target.ReleaseAssetReferences();
    for (const auto *references : {&target.textureReferences, &target.meshReferences}) {
        for (const AssetReferencePtr &reference : *references) {
            if (!reference) continue;
            Tell(&AddressablesManager::ReuseAddressable, reference);
            target.heldReferences.push_back(reference);
        }
    }
}

// Who has no look, or one that fails

const std::vector<int> &CharacterGenerator::DefaultLook(SkeletonType skeleton) {
    static const std::vector<int> Male{0, 36, 1, 0, 94, 1, 0, 38, 2, 0, 0, 39, 1, 0, 37, 1, 0, 40, 1, 5, 59, 1, 0, 60,
        1, 0, 5, 2, 0, 0, 61, 1, 0, 4, 2, 0, 3, 62, 1, 0, 139, 1, 0, 101, 1, 0, 105, 1, 0, 145, 1, 0, 134, 1, 0, 103, 1,
        0},
        Female{1, 71, 1, 0, 94, 1, 0, 73, 2, 0, 0, 72, 1, 0, 74, 1, 3, 84, 1, 0, 85, 1, 0, 22, 2, 0, 0, 86, 1, 0, 23, 2,
            0, 5, 87, 1, 0, 25, 1, 0, 141, 1, 0, 102, 1, 0, 106, 1, 0, 148, 1, 0, 135, 1, 0, 103, 1, 0};
    // The lists are static, so the returned reference stays valid; GenerateErrorCatch copies the
    // numbers into the entry. Every skeleton type but Female gets Male.
    return skeleton == SkeletonType::Female ? Female : Male;
}

}
