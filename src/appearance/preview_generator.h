#pragma once

#include "core/game.h"

namespace game {

/// A request for a small portrait.
class GeneratePreview {
public:
    bool waitReadyCall = false, isReady = false;
    int previewId = 0;
};

class PreviewGenerator : public Component {
public:
    static inline Ref<PreviewGenerator> Instance;
    static inline int characterId = 0;
    void AddForGenerate(const std::shared_ptr<GeneratePreview> &preview);
    void DeletePreview(const std::shared_ptr<GeneratePreview> &preview);
};

}
