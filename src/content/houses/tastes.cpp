/*
 * Decides the colours of each house: furniture dyes, floor, tiles, ceiling and walls. A fixed
 * palette is chosen by the house's place in its plan, spread over the dyes, then worn and shifted
 * a little by dice seeded with the house number. TasteOf does this for all houses at its first
 * call and afterwards only looks them up. WallOf then chooses among a finished taste's colours by
 * the kind of room.
 */
#include "content/houses/tastes.h"

#include "content/houses/plans.h"
#include "core/world_numbers.h"
#include "engine/random.h"

#include <algorithm>

namespace content::houses {

namespace {

// Takes red, green and blue from the high byte down: 0xd9b98c gives about 0.85, 0.73 and 0.55. Red
// is not masked, so the number must not have more than 24 bits.
constexpr Color Of(std::uint32_t rgb) {
    return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
        static_cast<float>(rgb & 255) / 255};
}

/// Colours that go together. Everything else is the same everywhere.
struct Style {
    // The tables below fill these fields by position and nearly all have the same type. A field
    // moved or inserted here would therefore compile and quietly give the colours to the wrong
    // things.
    std::uint32_t wood, woodLight, woodDark, front, worktop, metal;
    std::uint32_t cloth[4], cover, linen, towel, curtain, hem, leather;
    std::uint32_t pot, potDark, doorWood, doorDark;
    // The places in walls have fixed meanings: 0 for rooms without a rule of their own, 1 for
    // living and dining rooms, 2 for kitchens and pantries, 3 to 5 for bedrooms and studies. The
    // ceiling is also derived from 0.
    std::uint32_t floor, tiles, walls[6];
};

// Make picks from this list with a remainder by 10, so that number has to follow the count of
// entries. The mansion's palette stands apart and cannot fall to another house.
constexpr Style styles[]{
    // Light and northern
    {0xd9b98c, 0xeadbc0, 0x8a6a4c, 0xeef0ec, 0xc9a878, 0xb9bfc2, {0x8fa3ad, 0xd8cfc0, 0xe0a458, 0x5f7f86}, 0x9db4b8,
        0xf5f2ea, 0x9cc0bd, 0xe6e4da, 0x8fa3ad, 0x9c6b48, 0xe3d9c8, 0x5f7f86, 0xd9b98c, 0x8a6a4c, 0xe2c69b, 0xdfe9e8,
        {0xf0ede4, 0xdde5e2, 0xf3efe2, 0xd5e0e4, 0xeadfcf, 0xdbe5d6}},
    // The sixties: walnut, mustard, petrol
    {0x9c6a43, 0xc89b6c, 0x6b432c, 0xd98f3f, 0xefe6d6, 0xb99a5b, {0x2f6f73, 0xd99b2b, 0xc8552f, 0x7a8b4a}, 0xd9a441,
        0xf2e8d5, 0xe0a45a, 0xd9b15c, 0x2f6f73, 0x7d4a2c, 0xc8552f, 0x2f6f73, 0x9c6a43, 0x6b432c, 0xb8804f, 0x9fc3b8,
        {0xf1e6cf, 0xe4c98c, 0xf0e3c4, 0xb9cfc4, 0xe8c6a4, 0xd5d7a8}},
    // A country house: cream, sage, checked blue
    {0xc49a66, 0xe1c79c, 0x7d5a3a, 0xa9b894, 0xb98b58, 0x5b5b57, {0x9aa888, 0xc8a98a, 0xb5524a, 0x5f7da0}, 0x7f9bb8,
        0xf7f0e0, 0xb7c7a3, 0xf0e5cd, 0xb5524a, 0x8c5a36, 0xc9825a, 0x6f7f5c, 0xc49a66, 0x7d5a3a, 0xc99b69, 0xe9e2cc,
        {0xf3ead6, 0xd9dfc6, 0xf4e6c3, 0xcfdbe4, 0xf0d9cf, 0xe6e0c4}},
    // City loft: brick, black steel, leather
    {0x8b6b50, 0xb89a78, 0x4d3a2e, 0x3d4347, 0x8d8a85, 0x4a4d50, {0x5c646b, 0x8f5a3a, 0xc9843e, 0x3f5560}, 0x6d7a82,
        0xe6e3de, 0x6d7a82, 0x7a7f84, 0xc9843e, 0x85502f, 0x9b9b98, 0x3b3f42, 0x6e543f, 0x3a3f43, 0xa08262, 0xb9bdc0,
        {0xd9d6d0, 0xb98872, 0xd8d8d4, 0xa9b4ba, 0xcfc4b6, 0xbfc2b8}},
    // By the sea: white boards, blue, sand
    {0xe0cba6, 0xf1e6d0, 0xa88a66, 0x8db9cf, 0xf0efe9, 0xc4c9cb, {0x5d93b3, 0xe7d5b2, 0xe2735e, 0x2f5d82}, 0x6fa5c4,
        0xffffff, 0x7fb5cf, 0xf3f6f6, 0x5d93b3, 0xb98a5c, 0xf0e3cc, 0x2f5d82, 0xe9e4d8, 0x5d93b3, 0xe6d2ac, 0xcfe6ee,
        {0xf6f6f2, 0xd3e7ee, 0xf8f2e0, 0xc2dcea, 0xf5e3d3, 0xdcefe8}},
    // An old family: mahogany, bottle green, wine red
    {0x7a3f2a, 0xa9683f, 0x4a2419, 0x6a3826, 0xd8cdb8, 0xc09a4e, {0x3f5b45, 0x7d2f34, 0xc7a04a, 0x344a63}, 0x7d2f34,
        0xf1e7d2, 0xb79a6b, 0x6f2b30, 0xc7a04a, 0x6a3323, 0x9a7d4f, 0x3f5b45, 0x7a3f2a, 0x4a2419, 0x8d4f33, 0xd9cfb4,
        {0xe8dcc0, 0xaab894, 0xeadfbd, 0xc3b6cc, 0xd9b3a0, 0xb4c3c6}},
    // Somebody who travels: terracotta, turquoise, rattan
    {0xb98550, 0xe0bd85, 0x71492c, 0xe8dcc5, 0xc9785a, 0xa9834a, {0xd07a54, 0x3f9a95, 0xe8b04a, 0xa2486a}, 0xa2486a,
        0xf8edd9, 0x3f9a95, 0xe6a66d, 0x3f9a95, 0x9b5c34, 0xc96a44, 0x2f7f86, 0x3f9a95, 0x71492c, 0xc4824f, 0x7fc4bb,
        {0xf6e6cd, 0xf0c6a0, 0xf7e3b4, 0xb7dcd4, 0xeebfb6, 0xe3dc9f}},
    // Quiet and modern: greys, oak, one strong colour
    {0xcdb08a, 0xe3d3b8, 0x5b5148, 0x8e9594, 0xf2f2f0, 0x9aa0a3, {0x9a9d9e, 0x6d7477, 0xf0c53f, 0x3f464a}, 0x6d7477,
        0xf4f4f2, 0xb9bdbd, 0xd5d6d4, 0xf0c53f, 0x4f4640, 0xe6e6e3, 0x4a5053, 0xf0efec, 0x4a5053, 0xcfb694, 0xd6dada,
        {0xf0efec, 0xdcdcd8, 0xf2f0ea, 0xcdd3d6, 0xe4ded5, 0xd7ddd2}},
    // Much pink and violet
    {0xe8cfb4, 0xf5e7d5, 0x9c7658, 0xf3c9ce, 0xf4efe9, 0xd8b27c, {0xd98fa3, 0xb9a3d0, 0xf2c6a0, 0x7f6a9c}, 0xb9a3d0,
        0xfff7f2, 0xf0a9b7, 0xf6dbe0, 0xb9a3d0, 0xb98068, 0xf3d7cc, 0x7f6a9c, 0xfaf3ec, 0x9c7658, 0xe2c4a4, 0xf3d6dc,
        {0xfaf0ea, 0xf6d9d6, 0xfbeed9, 0xdfd3ee, 0xfbd9cf, 0xd6ebe3}},
    // A gardener: greens, ochre, clay
    {0xae8a5a, 0xd8bd8f, 0x64492f, 0x5f7a56, 0xd7c39b, 0x7a6f52, {0x6f8f5a, 0xcfa65a, 0xd9793f, 0x42604a}, 0x8fa96f,
        0xf5efdc, 0xc9d39b, 0xb9c78f, 0x6f8f5a, 0x875a34, 0xc4714a, 0x5a7048, 0xae8a5a, 0x42604a, 0xb98f5f, 0xc6d6b4,
        {0xf2ecd6, 0xc9d6ae, 0xf1e3b3, 0xb9d0bf, 0xeccfa6, 0xdbe2bd}},
};

/// The mansion's: dark wood, brass, velvet.
constexpr Style mansion{0x6b3d26, 0x9c6a43, 0x3b2117, 0x57301f, 0x4b4f52, 0xcaa04a,
    {0x6a1f2c, 0x2f4a3f, 0xc9a14a, 0x2b3350}, 0x6a1f2c, 0xefe3c8, 0xcdb98f, 0x5e1c28, 0xcaa04a, 0x54291b, 0xb08d4a,
    0x2f4a3f, 0x5a3220, 0x3b2117, 0xc9a47a, 0xd9d2c2, {0xd8c8a4, 0xb4564e, 0xe2d6b8, 0x8fa39a, 0xa9a0bd, 0xcbb27f}};

// Mixes two sources: what the style names, and fixed colours for things such as metal, plants,
// books and gems. The style's metal goes to Brass, while Steel and DarkMetal are alike in all
// houses. It writes the clean colours, so it has to run before Make wears them.
void Fill(Dyes &dyes, const Style &style) {
    const auto set = [&](Dye dye, std::uint32_t rgb) { dyes[static_cast<std::size_t>(dye)] = Of(rgb); };
    set(Dye::White, 0xf4f2ec), set(Dye::Cream, 0xe9dcc2);
    set(Dye::Wood, style.wood), set(Dye::WoodLight, style.woodLight), set(Dye::WoodDark, style.woodDark);
    set(Dye::Front, style.front), set(Dye::Worktop, style.worktop), set(Dye::Steel, 0xb9c0c4),
        set(Dye::DarkMetal, 0x4c5156), set(Dye::Brass, style.metal);
    set(Dye::Black, 0x26292d), set(Dye::Grey, 0x8d9296), set(Dye::Porcelain, 0xf8f8f5);
    set(Dye::Cloth1, style.cloth[0]), set(Dye::Cloth2, style.cloth[1]), set(Dye::Cloth3, style.cloth[2]),
        set(Dye::Cloth4, style.cloth[3]);
    set(Dye::Linen, style.linen), set(Dye::Cover, style.cover), set(Dye::Towel, style.towel),
        set(Dye::Curtain, style.curtain), set(Dye::CurtainHem, style.hem), set(Dye::Leather, style.leather);
    set(Dye::Shade, 0xf6e3bd), set(Dye::Glow, 0xfff1cf);
    set(Dye::Leaf, 0x5f9a54), set(Dye::LeafDark, 0x3f7549), set(Dye::LeafPale, 0x9abb66), set(Dye::Bloom, 0xef8fa0),
        set(Dye::Earth, 0x5a4434);
    set(Dye::Pot, style.pot), set(Dye::PotDark, style.potDark), set(Dye::Paper, 0xf6f1e4);
    set(Dye::Book1, 0xa8483f), set(Dye::Book2, 0x3f6a85), set(Dye::Book3, 0xd7a64a), set(Dye::Book4, 0x5b7d5e),
        set(Dye::Book5, 0x6a5577), set(Dye::Book6, 0xe4d9c4);
    set(Dye::Red, 0xd9534a), set(Dye::Orange, 0xec9546), set(Dye::Yellow, 0xf3cd55), set(Dye::Green, 0x67a867),
        set(Dye::Blue, 0x4f86bd), set(Dye::Violet, 0x8b6fb0), set(Dye::Pink, 0xf0a5b5), set(Dye::Brown, 0x94694a);
    set(Dye::Gold, 0xf2c14e), set(Dye::Silver, 0xd9dfe3), set(Dye::Gem, 0x4fc3d9), set(Dye::Cash, 0x8fb885),
        set(Dye::Velvet, 0x3c3558);
    set(Dye::DoorWood, style.doorWood), set(Dye::DoorDark, style.doorDark), set(Dye::Stone, 0xcfc8bb),
        set(Dye::Ember, 0xff7a33), set(Dye::Wine, 0x7a2638);
}

Color Worn(Color color, float wear) { // greyer and paler with the years
    // The weights add up to 1, so a grey comes back as the same grey.
    const float grey = color.r * 0.35f + color.g * 0.45f + color.b * 0.2f;
    // The colour moves towards its own grey, itself mixed with 35% of a pale beige, and wear says
    // how far. At 0 nothing changes; at 0.32 a pure red goes from 1, 0, 0 to about 0.84, 0.16,
    // 0.15.
    return Lerp(color, Lerp(Color{grey, grey, grey}, Color{0.80f, 0.76f, 0.68f}, 0.35f), wear);
}

// The order of the draws is part of the result: wear and light first, then three per dye, then the
// turn of the bedroom walls. A draw put in between changes the look of the house from that point
// on.
Taste Make(int house) {
    const Plan &plan = PlanOf(house);
    // The plan must list at least one house, as its first one sets the shift and so lets plans
    // start at different palettes.
    const int place = PlaceInPlan(house), shift = plan.houses.front() * 3 % 10;
    // Steps of 3 through ten palettes meet each once before any returns, so up to ten houses of
    // one plan all differ. With a first house of 4 the shift is 2, and places 0, 1 and 2 get
    // palettes 2, 5 and 8.
    const Style &style =
        house == game::Mansion ? mansion : styles[(place * 3 + shift) % 10]; // no neighbour lives alike
    // Seeded by the house number alone, so a house looks the same in every run.
    Random dice(static_cast<std::uint64_t>(house) * 2654435761u + 17);
    Taste taste;
    Fill(taste.dyes, style);
    const float wear = dice.Real(0, 0.32f), light = dice.Real(0.95f, 1.04f);
    // Only wood, fronts, textiles and leather age. Dyes missing from this list, such as the door's
    // wood or the porcelain, stay just as Fill set them.
    for (const Dye dye : {Dye::Wood, Dye::WoodLight, Dye::WoodDark, Dye::Front, Dye::Cloth1, Dye::Cloth2, Dye::Cloth3,
             Dye::Cloth4, Dye::Cover, Dye::Towel, Dye::Curtain, Dye::CurtainHem, Dye::Leather}) {
        Color &color = taste.dyes[static_cast<std::size_t>(dye)];
        color = Worn(color, wear);
        // Wear and light are shared by the whole house, but each channel gets its own shift of up
        // to 3%, so hues drift slightly apart. The clamp is needed because light can reach 1.04
        // and the shift 1.03.
        for (float *part : {&color.r, &color.g, &color.b})
            *part = std::clamp(*part * light * dice.Real(0.97f, 1.03f), 0.0f, 1.0f);
    }
    // The floor ages at 0.6 of the furniture's rate; tiles and walls do not age at all.
    taste.floor = Worn(Of(style.floor), wear * 0.6f) * light;
    taste.tiles = Of(style.tiles);
    taste.ceiling = Lerp(Of(style.walls[0]), colors::White, 0.6f);
    // One index runs over both arrays, so Taste must not have more walls than Style.
    for (std::size_t i = 0; i < taste.walls.size(); ++i)
        taste.walls[i] = Of(style.walls[i]);
    // Turns only the last three, the bedroom colours, because the first three belong to certain
    // rooms. A turn by 1 makes 3, 4, 5 into 4, 5, 3, so houses with the same palette can still
    // differ in their bedrooms.
    std::rotate(taste.walls.begin() + 3, taste.walls.begin() + 3 + dice.Below(3), taste.walls.end());
    return taste;
}

}

const Taste &TasteOf(int house) {
    // Built once, at the first call, and C++ makes other threads wait until that is done. The list
    // is never freed or changed afterwards, so the references given out stay valid to the end of
    // the program, even while other statics are being destroyed.
    static const auto &tastes = *new auto([] {
        std::vector<Taste> made;
        for (int i = 0; i < game::house::Count; ++i)
            made.push_back(Make(i));
        return made;
    }());
    // A number outside the list throws std::out_of_range; a negative one turns into a huge index
    // and throws as well.
    return tastes.at(static_cast<std::size_t>(house));
}

// Compares whole names, except that any name containing "bedroom" counts as a bedroom. A kind that
// matches nothing gets the first wall colour, so an unknown or empty name is no error.
Color Taste::WallOf(const std::string &kindOfRoom, int room) const {
    if (kindOfRoom == "living_room" || kindOfRoom == "lounge" || kindOfRoom == "great_hall" ||
        kindOfRoom == "dining_room")
        return walls[1];
    if (kindOfRoom == "kitchen" || kindOfRoom == "pantry") return walls[2];
    // Wet rooms take the tile colour instead of one of the wall colours.
    if (kindOfRoom == "bathroom" || kindOfRoom == "washroom") return tiles;
    if (kindOfRoom.find("bedroom") != std::string::npos || kindOfRoom == "study" || kindOfRoom == "library")
        return walls[3 + static_cast<std::size_t>(room) % 3];
    return walls[0];
}

}
