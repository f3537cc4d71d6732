#pragma once

#include "core/game.h"

namespace game {

/// The game's colours, set with the scene. The last created instance counts.
class GameColors : public Component {
public:
    static inline Ref<GameColors> Instance;

    // Light enough to be read on the screen's dark cards
    Color robberRed{1, 0.44f, 0.38f}, copBlue{0.38f, 0.64f, 1}, copBlueBrighter{0.58f, 0.78f, 1};
    Color robberGreen{0.36f, 0.88f, 0.4f}; // money of a robbery on public servers and alone
    Color robberGrey{0.82f, 0.82f, 0.82f}; // the same on private servers

    Color teamColor() const;
    Color heistMoneyColor() const;
    static bool IsHexColor(const std::string &text); // six digits, safe to put into a tag
    static Color HexStringToColor(const std::string &text);
    static std::string ColorToHexString(Color colour);

private:
    void OnCreated() override;
};

std::string Colored(const std::string &text, Color color);
std::string Dollars(int amount);

}
