#pragma once

#include "core/game.h"

namespace game {

/// The game's colours, set with the scene. The last created instance counts.
class GameColors : public Component {
public:
    static inline Ref<GameColors> Instance;

    Color robberRed{0.86f, 0.2f, 0.18f}, copBlue{0.16f, 0.42f, 0.9f}, copBlueBrighter{0.4f, 0.65f, 1};
    Color robberGreen{0.25f, 0.8f, 0.3f};  // money of a robbery on public servers and alone
    Color robberGrey{0.65f, 0.65f, 0.65f}; // the same on private servers

    Color teamColor() const;
    Color heistMoneyColor() const;
    static bool IsHexColor(const std::string &text); // six digits, safe to put into a tag
    static Color HexStringToColor(const std::string &text);
    static std::string ColorToHexString(Color colour);

private:
    void OnCreated() override;
};

}
