#include "content/sounds/synthesizer.h"

#include "engine/sound.h"

#include <gtest/gtest.h>

namespace content {
namespace {

TEST(Synthesizer, ALoopRunsOnIntoItsBeginning) {
    const auto clip =
        Wave::Noise(0.5f).Loop().LowPass(300).Add(Wave::Tone(Wave::Sine, 0.5f, 80), 0.5f).Echo(0.11f, 0.4f).Clip();

    int greatestStep = 0;
    for (std::size_t i = 1; i < clip->Samples().size(); ++i)
        greatestStep = std::max(greatestStep, std::abs(clip->Samples()[i] - clip->Samples()[i - 1]));
    EXPECT_LE(std::abs(clip->Samples().front() - clip->Samples().back()), greatestStep);
}

TEST(Synthesizer, AClipKeepsItsPeakAndEndsInSilence) {
    const auto clip =
        Wave::Noise(0.2f).Drive(4).Add(Wave::Tone(Wave::Saw, 0.2f, {{0, 900}, {0.2f, 200}}), 3, 0.1f).Clip(0.5f);

    EXPECT_NEAR(clip->Length(), 0.3f, 0.001f);
    const auto [lowest, highest] = std::minmax_element(clip->Samples().begin(), clip->Samples().end());
    EXPECT_NEAR(std::max(-*lowest, +*highest), 16384, 2); // to whichever side it swings further
    EXPECT_LT(std::abs(clip->Samples().back()), 400);
}

}
}
