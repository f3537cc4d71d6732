/*
 * Puts together the four cop outfits for one rack: patrol, FBI, guard and SWAT. Whole looks are
 * described first, some of them copied from a finished one and changed, and parts are then cut
 * from them and grouped into numbered choices. The rack must have made its head and headwear
 * before, because its hair lists and glasses are read here.
 */
#include "content/people/catalogue_rack.h"
#include "content/people/colors.h"

namespace content::catalogue {

RCCM_Outfit Outfit(int id, Team team, const char *name, std::vector<Ref<RCCM_MeshSelect>> collections, bool hidden) {
    RCCM_Outfit outfit;
    outfit.customizationId = id;
    outfit.team = Number(team);
    outfit.hidden = hidden;
    outfit.name = name;
    outfit.collections = std::move(collections);
    return outfit;
}

std::vector<RCCM_Outfit> ServiceOutfits(Rack &rack, const Service &service, const ServiceNumbers &numbers,
    const Ref<RCCM_MeshSelect> &vests, const Ref<RCCM_MeshSelect> &hands) {
    const auto dressed = [&](Look::Top top, Color topColor, Color legs, const char *word = "") {
        return rack.With([&](Look &look) {
            look.top = top;
            look.topColor = topColor;
            look.underColor = {0.93f, 0.94f, 0.95f, 1};
            look.legs = Look::Legs::Trousers;
            look.legsColor = legs;
            look.belt = true;
            look.tie = top == Look::Top::Uniform || top == Look::Top::Shirt || top == Look::Top::Suit;
            look.lettering = word;
        });
    };
    // A look with a word passes no pictures, so that Part goes on to paint the lettering. Without
    // a word Part would give it all the patterns; handing in the first one keeps the garment to
    // that.
    const auto top = [&](const char *name, const Look &look) {
        return MeshGroup::MeshInfo{
            rack.Part(name, look, {Piece::Top}, Sheet::Letters,
                look.lettering.empty() ? std::vector{rack.shelf.patterns.front()} : std::vector<AssetReferencePtr>{}),
            {}};
    };
    const auto legs = [&](const char *name, const Look &look) {
        return MeshGroup::MeshInfo{rack.Trousers(name, look), {}};
    };
    const Look police = dressed(Look::Top::Uniform, wear::PoliceShirt, wear::PoliceTrousers, "POLICE");
    Look summer = police;
    summer.shortSleeves = true;
    summer.tie = false;
    Look wide = police;
    wide.weight = 0.8f;
    const Look shirt = dressed(Look::Top::Shirt, wear::FbiShirt, wear::FbiSuit),
               suit = dressed(Look::Top::Suit, wear::FbiSuit, wear::FbiSuit);
    const Look guard = dressed(Look::Top::Uniform, wear::GuardShirt, wear::GuardTrousers, "GUARD");
    Look combat = dressed(Look::Top::Jacket, wear::SwatSuit, wear::SwatTrousers);
    combat.underColor = wear::SwatSuit;
    combat.legs = Look::Legs::Cargo;
    combat.armour = Look::Armour::Heavy;
    combat.armourColor = wear::SwatVest;
    combat.gloves = true;
    // Copied from looks that are already complete, so each vest is cut over the clothes it is worn
    // with. The word is set on the copies alone, and the combat jacket stays without lettering.
    Look swatVest = combat, fbiVest = shirt;
    swatVest.lettering = "SWAT";
    fbiVest.armour = Look::Armour::Vest;
    fbiVest.armourColor = wear::FbiVest;
    fbiVest.lettering = "FBI";

    // Made once each, as the police and the dark trousers appear in two groups. Going through
    // Trousers gives each a twin for boots.
    const auto policeLegs = legs("police trousers", police), suitLegs = legs("dark trousers", shirt),
               guardLegs = legs("guard's trousers", guard), combatLegs = legs("combat trousers", combat);
    auto wideShirt = top("wide police shirt", wide);
    // The rule hangs on this shirt and lists the meshes of the vests, so None remains possible
    // with it.
    wideShirt.customizations = {rack.Forbid(MeshesOf(*vests), "Not over this shirt")};
    // Short sleeves leave the forearms open, so that group adds them as a part with the skin
    // tones.
    const auto uniform = rack.Choose(numbers.uniform, "Uniform",
        {{"Long sleeves", {top("police shirt", police), policeLegs}},
            {"Short sleeves", {top("short police shirt", summer), policeLegs,
                                  {rack.Part("officer's forearms", summer, {Piece::Arms}, Sheet::Skin), {}}}},
            {"Wide", {wideShirt, legs("wide police trousers", wide)}}});
    const auto agent = rack.Choose(numbers.fbi, "Clothes",
        {{"Shirt and vest", {top("agent's shirt", shirt), suitLegs,
                                {rack.Part("FBI vest", fbiVest, {Piece::Rest}, Sheet::Letters), {}}}},
            {"Suit", {top("agent's suit", suit), suitLegs}}});
    const auto guards = rack.Choose(numbers.guard, "Uniform", {{"Shirt", {top("guard's shirt", guard), guardLegs}}});
    // The SWAT outfit below has no choice of hands, so the gloves belong to the suit.
    const auto swat = rack.Choose(numbers.swat, "Combat suit",
        {{"Combat suit", {top("combat jacket", combat), combatLegs,
                             {rack.Part("SWAT vest", swatVest, {Piece::Rest}, Sheet::Letters), {}},
                             {rack.Part("combat gloves", combat, {Piece::Arms, Piece::Hands}), {}}}}});

    const Look black = rack.With([](Look &look) { look.shoes = wear::ServiceShoes; });
    // Both calls of Boots copy the list of trousers, to which nothing more is added from here on.
    // Each makes its own rule, because a rule is tied to one boots mesh.
    const auto shoes = rack.Choose(numbers.shoes, "Shoes",
        {{"Service shoes", {rack.Shoes("service shoes", wear::ServiceShoes)}},
            {"Boots", {rack.Boots("service boots", black)}}});
    const auto boots = rack.Choose(numbers.boots, "Boots", {{"Boots", {rack.Boots("combat boots", black)}}});
    const Look helmet = rack.With([](Look &look) {
        look.headwear = Look::Headwear::Helmet;
        look.headwearColor = colors::White; // its picture is its colour
    });
    const Look hood = rack.With([](Look &look) {
        look.mask = Look::Mask::Balaclava;
        look.maskColor = {0.07f, 0.075f, 0.08f, 1};
    });
    auto &helmetPicture = rack.shelf.Choice<RCCM_TextureSelect>(numbers.helmetPicture);
    helmetPicture.name = "Helmet";
    std::vector<AssetReferencePtr> paints;
    // place is the id, the shade and the index in paints at once, so it is read before the push.
    // Part takes a copy of the list, hence the helmet is made after the loop.
    for (Color paint : {Color{0.1f, 0.11f, 0.11f}, Color{0.22f, 0.24f, 0.14f}}) {
        const int place = static_cast<int>(paints.size());
        RCCM_Texture &picture = helmetPicture.textureList.emplace_back();
        picture.customizationId = place;
        picture.shades = {place};
        paints.push_back(Register("people/helmet/" + std::to_string(place), [paint] { return PlainPicture(paint); }));
    }
    RCC_MeshInfo *combatHelmet = rack.Part("combat helmet", helmet, {Piece::Rest}, Sheet::Cloth, paints);
    // One helmet mesh stands in both groups under different rules: the closed one adds a balaclava
    // and takes all hair away, the open one swaps in the hair cut for helmets.
    const auto helmets = rack.Choose(numbers.helmet, "Helmet",
        {{"Helmet", {{combatHelmet, {helmetPicture, rack.TakeHair(combatHelmet)}},
                        {rack.Part("combat balaclava", hood, {Piece::Mask}), {}}}},
            {"Helmet, open face",
                {{combatHelmet, {helmetPicture, rack.Replace(combatHelmet, rack.hairParts, rack.helmetHair)}}}}});

    std::vector<Ref<RCCM_MeshSelect>> patrol{uniform, service.caps, service.badges, shoes, vests, hands},
        agents{agent, shoes, rack.spectacles, hands}, watch{guards, service.caps, service.badges, shoes, hands};
    // The guard alone has an id per gender, 3 for him and 4 for her; 0, 1 and 2 mean the same
    // outfit for both.
    return {Outfit(0, Team::Cops, "Patrol", patrol), Outfit(2, Team::Cops, "FBI", agents),
        Outfit(rack.woman ? 4 : 3, Team::Cops, "Guard", watch), Outfit(1, Team::Cops, "SWAT", {swat, helmets, boots})};
}

}
