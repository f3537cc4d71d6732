/*
 * Describes chat, report, clan and administration messages, and prepares received text for
 * display. Each Fields serves reading and writing alike, so a command or kind that decides what
 * follows must travel before it. Checks stand after the value they concern: some replace it with a
 * default, others drop the message.
 */
#include "multiplayer/protocol/social_messages.h"

#include "core/game_colors.h"
#include "engine/text.h"
#include "engine/ui.h"

#include <algorithm>

#include <unicode/uchar.h>

namespace game {

constexpr std::size_t ColorDigits = 6;

std::string ShownText(const std::string &received) {
    std::u16string shown;
    for (const char16_t unit : engine::ToUtf16(received)) {
        const auto within = [unit](char16_t first, char16_t last) { return unit >= first && unit <= last; };
        // Thai and Arabic vowel signs are marks, not letters, and would turn into spaces if these
        // ranges were not kept whole.
        const bool arabic =
            within(0x600, 0x6FF) || within(0x750, 0x77F) || within(0xFB50, 0xFC3F) || within(0xFE70, 0xFEFC);
        const bool kept = within(0x20, 0x7E) || within(0xE00, 0xE7F) || arabic;
        const std::uint32_t kind = U_GET_GC_MASK(unit);
        // Symbols outside the kept ranges vanish, so € leaves no gap, while + stays. Of the rest,
        // letters such as é and digits stay, and a line break, for instance, becomes a space.
        if (kind & U_GC_S_MASK && !kept) continue;
        shown += kept || kind & (U_GC_L_MASK | U_GC_ND_MASK) ? unit : u' ';
    }
    return engine::Label::Plain(engine::ToUtf8(shown));
}

void ChatMessage::Fields(MessageFields &fields) {
    fields.Byte(sender);
    fields.Byte(color);
    // An unknown colour costs a reader only the colour, not the message.
    if (color > static_cast<int>(ChatColor::Orange)) color = static_cast<int>(ChatColor::White);
    fields.Byte(chat);
    fields.WideRest(text, 88, 88);
}

void PrivateMessage::Fields(MessageFields &fields) {
    fields.Byte(player);
    fields.WideRest(text, 120, 121);
}

void PlayerReportMessage::Fields(MessageFields &fields) {
    fields.Byte(player);
    fields.ShortText(name);
    // Travels with a count, as a flag follows and a form that runs to the end would swallow it.
    fields.WideText(reason, 250);
    fields.Flag(includeChat);
}

void ClanListMessage::Fields(MessageFields &fields) {
    fields.List(clans, [&](Entry &clan) {
        fields.Int(clan.clanId);
        fields.Int(clan.updates);
        fields.ShortText(clan.name);
        fields.ShortText(clan.tag);
        fields.FixedText(clan.color, ColorDigits);
        // A colour that fails the test becomes white, and the rest of the list is still read.
        if (!GameColors::IsHexColor(clan.color)) clan.color = "FFFFFF"; // it goes into tags
        fields.Short(clan.totalLevel);
    });
}

void ClanRanksMessage::Fields(MessageFields &fields) {
    fields.List(permissions, [&](int &mask) { fields.Int(mask); });
    // Pairs with permissions by index and has no count of its own.
    fields.Entries(names, static_cast<int>(permissions.size()), [&](std::string &name) { fields.ShortText(name); });
}

void ClanMemberRanksMessage::Fields(MessageFields &fields) {
    fields.List(members, [&](Entry &member) {
        fields.Byte(member.player);
        fields.Byte(member.rank);
    });
}

void AdminCommandMessage::Fields(MessageFields &fields) {
    fields.Byte(command);
    switch (command) {
    case GameSettings:
        return fields.FromServer() ? fields.Drop() : data.Fields(fields, "ttbbbbbbbb");
    case TimeWeather:
        return fields.FromServer() ? fields.Drop() : data.Fields(fields, "iii");
    case KickOrBan:
        // The one command with a form in both directions; the server's has one byte less.
        return data.Fields(fields, fields.FromServer() ? "bt" : "bbt");
    case SpawnVehicle:
        return fields.FromServer() ? fields.Drop() : data.Fields(fields, "iffff");
    case ClanKick:
        return fields.FromServer() ? fields.Drop() : data.Fields(fields, "bt");
    default:
        fields.Drop();
    }
}

void BannedPlayersMessage::Fields(MessageFields &fields) {
    fields.Byte(kind);
    // Drop does not leave the function: a reader still takes the count, but no entries, as Good is
    // false by then.
    if (kind < Add || kind > Replace) fields.Drop();
    fields.List(players, [&](Entry &player) {
        fields.Byte(player.number);
        if (kind != Remove) fields.ShortText(player.name);
    });
}

void TeleportMessage::Fields(MessageFields &fields) {
    fields.Byte(player);
    fields.Flag(withVehicle);
    fields.Vector(position);
}

}
