#include "appearance/preview_generator.h"

namespace game {

void PreviewGenerator::AddForGenerate(const std::shared_ptr<GeneratePreview> &) {
    Unbuilt("PreviewGenerator::AddForGenerate");
}

void PreviewGenerator::DeletePreview(const std::shared_ptr<GeneratePreview> &) {
    Unbuilt("PreviewGenerator::DeletePreview");
}

}
