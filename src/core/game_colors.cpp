/*
 * Chooses the colours of teams and robbery money and converts between Color values and hex digits.
 * The colour choices ask the running game for its team and server type, while the conversions need
 * no instance. Colored builds on ColorToHexString to wrap a text in a colour tag.
 */
#include "core/game_colors.h"

#include "core/game_controller.h"
#include "engine/text.h"
#include "multiplayer/mp_client.h"
#include "player/game_manager.h"
#include "player/the_player.h"

namespace game {

void GameColors::OnCreated() { Instance = this; }

Color GameColors::teamColor() const {
    // Without a running game there is no team to ask for, so the result is the robbers' red.
    return GameManager::Instance && player::Team() != Team::Robbers ? copBlue : robberRed;
}

Color GameColors::heistMoneyColor() const {
    // Online is tested first, so the client's server data is not touched in the menu or when
    // playing alone.
    const bool privateServer = Online() && MPClient::Instance->serverInfo.serverType != ServerType::Public;
    return privateServer ? robberGrey : robberGreen;
}

bool GameColors::IsHexColor(const std::string &text) {
    // A leading "#" is refused, as Colored adds its own.
    return text.size() == 6 && text.find_first_not_of("0123456789abcdefABCDEF") == std::string::npos;
}

/// Three, four, six or eight digits, with or without "#", or one of the common names. Black when it can't be read.
Color GameColors::HexStringToColor(const std::string &text) {
    static const std::map<std::string, Color> names{{"white", colors::White}, {"black", colors::Black},
        {"red", colors::Red}, {"green", {0, 0.5f, 0}}, {"blue", colors::Blue}, {"yellow", {1, 1, 0}},
        {"orange", {1, 0.647f, 0}}, {"grey", colors::Grey}, {"gray", colors::Grey}, {"cyan", {0, 1, 1}},
        {"magenta", {1, 0, 1}}, {"lime", colors::Green}, {"purple", {0.5f, 0, 0.5f}},
        {"brown", {0.647f, 0.165f, 0.165f}}, {"silver", {0.75f, 0.75f, 0.75f}}, {"teal", {0, 0.5f, 0.5f}},
        {"navy", {0, 0, 0.5f}}};
    std::string digits = StartsWith(text, "#") ? text.substr(1) : text;
    // The lookup comes after the "#" is cut off and ignores case, so "#Red" finds the name as
    // well.
    if (const auto name = names.find(ToLower(digits)); name != names.end()) return name->second;
    if (digits.size() == 3 || digits.size() == 4) {
        std::string doubled;
        // Short forms repeat each digit: "f80" becomes "ff8800", and "f80c" becomes "ff8800cc".
        for (char digit : digits)
            doubled += {digit, digit};
        digits = doubled;
    }
    if ((digits.size() != 6 && digits.size() != 8) ||
        digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos)
        return colors::Black;
    // Reads two digits per channel. With six digits, index 3 lies past the end and gives 1, so the
    // colour is opaque.
    const auto channel = [&](std::size_t index) {
        return index * 2 < digits.size() ? static_cast<float>(std::stoi(digits.substr(index * 2, 2), nullptr, 16)) / 255
                                         : 1;
    };
    return {channel(0), channel(1), channel(2), channel(3)};
}

std::string GameColors::ColorToHexString(Color colour) {
    // Clamping keeps each channel at two digits. A value of 0.5 gives 127.5, which rounds to 128
    // and prints as "80". Alpha is dropped.
    const auto channel = [](float value) { return static_cast<int>(std::lround(Clamp01(value) * 255)); };
    return fmt::format("{:02X}{:02X}{:02X}", channel(colour.r), channel(colour.g), channel(colour.b));
}

std::string Colored(const std::string &text, Color color) {
    return "<color=#" + GameColors::ColorToHexString(color) + ">" + text + "</color>";
}

std::string Dollars(int amount) { return "$" + std::to_string(amount); }

}
