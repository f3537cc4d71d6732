#include "appearance/preview_generator.h"

namespace game {

void PreviewGenerator::OnCreated() {
    if (Instance)
        Object().Destroy();
    else
        Instance = this;
}
void PreviewGenerator::AddForGenerate(GeneratePreview *) { Unbuilt("PreviewGenerator::AddForGenerate"); }
bool PreviewGenerator::HavePreview(const GeneratePreview *) const { return false; }
bool PreviewGenerator::IsWaiting(const GeneratePreview *) const { return false; }
void PreviewGenerator::DeletePreview(GeneratePreview *) { Unbuilt("PreviewGenerator::DeletePreview"); }
void PreviewGenerator::ReplaceGenerated(GeneratePreview *, GeneratePreview *) {}

void AutoGenerateCharacter::OnStart() { Unbuilt("AutoGenerateCharacter::GenerateWhenReady"); }
void MaterialsWarming::OnStart() { timeLeft = 2; }
void MaterialsWarming::OnFrame() { Unbuilt("MaterialsWarming::OnFrame"); }

}
