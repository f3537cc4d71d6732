#include "content/people/catalogue.h"

#include "content/people/catalogue_rack.h"
#include "content/people/colors.h"
#include "core/weapons.h"
#include "core/weapons_catalog.h"
#include "player/character_info.h"
#include "weapons/character_weapon_info.h"

namespace content {

using namespace catalogue;

namespace {

const std::vector<int> Pinstripes{PlainCloth, Pinstriped}, Camouflaged{PlainCloth, Camouflage},
    Denim{PlainCloth, WornOut};
constexpr int GenderNumber = 99, EyesNumber = 94, WeaponNumber = 103, CapNumber = 95, BadgeNumber = 96;

using Info = MeshGroup::MeshInfo;

/// The colour in which a garment is offered first; suits match.
int First(std::string_view name, std::initializer_list<int> of, int number) {
    return name.find("suit") != name.npos ? 8 : of.begin()[static_cast<std::size_t>(number) % of.size()];
}

/// Parts in the making: cloth that can be dyed, with the number of its colour.
class Closet {
public:
    explicit Closet(Rack &rack) : rack(rack) {}

    Info Top(const char *name, int dye, Look::Top top, const std::function<void(Look &)> &change = {}) {
        return Cloth(name, dye, {Piece::Top}, [&](Look &look) {
            look.top = top;
            if (change) change(look);
        });
    }
    /// Worn over something else, from which it keeps that distance.
    Info Over(const char *name, int dye, Look::Top top, float loose, const std::vector<int> &patterns = Plain) {
        return Cloth(
            name, dye, {Piece::Top},
            [&](Look &look) {
                look.top = top;
                look.open = true;
                look.loose = loose;
            },
            patterns);
    }
    Info Legs(const char *name, int dye, Look::Legs legs, const std::vector<int> &patterns = Plain, float weight = 0) {
        const Look look = rack.With([&](Look &one) { one.legs = legs, one.weight = weight; });
        return {rack.Trousers(name, look), {rack.Dye(dye, "Trousers", patterns, First(name, {3, 13, 15, 5}, dye))}};
    }
    /// What clothes leave bare.
    Info Arms(const char *name, Look::Top below, float weight = 0) {
        const Look look = rack.With([&](Look &one) { one.top = below, one.weight = weight; });
        return {rack.Part(name, look, {Piece::Arms}, Sheet::Skin), {}};
    }
    Info Calves(const char *name, Look::Legs below) {
        const Look look = rack.With([&](Look &one) { one.legs = below; });
        return {rack.Part(name, look, {Piece::Calves}, Sheet::Skin), {}};
    }
    Info Shoes(const char *name, int dye, bool formal = false) {
        const Look look = rack.With([&](Look &one) { one.top = formal ? Look::Top::Suit : one.top; });
        return {rack.Part(name, look, {Piece::Shoes}), {rack.Dye(dye, "Shoes", Plain, formal ? 11 : 7)}};
    }
    Info Cloth(const char *name, int dye, std::vector<Piece> pieces, const std::function<void(Look &)> &change,
        const std::vector<int> &patterns = Printed) {
        return {rack.Part(name, rack.With(change), std::move(pieces)),
            {rack.Dye(dye, "Clothes", patterns, First(name, {0, 4, 55, 50, 21, 16, 38}, dye))}};
    }

private:
    Rack &rack;
};

void Belted(Look &look) { look.belt = true; }
void Formal(Look &look) { look.belt = look.tie = true; }

RCCM_Gender Gender(
    int id, const char *name, Rack &rack, Ref<RCCM_Customization> outfits, Ref<RCCM_Customization> weapon) {
    RCCM_Gender gender;
    gender.customizationId = id;
    gender.name = name;
    gender.customizations = {rack.face, std::move(outfits), std::move(weapon)};
    rack.skinTone->bodyParts = rack.skin;
    return gender;
}

/// Who comes at Halloween: a robe, and bones in it.
Ref<RCCM_MeshSelect> MakeRobe(Rack &rack) {
    constexpr Color Cloth{0.045f, 0.04f, 0.05f, 1}, Bone{0.62f, 0.62f, 0.58f, 1};
    const Look robe = rack.With([&](Look &look) {
        look.weight = -1;
        look.top = Look::Top::Hoodie;
        look.topColor = look.underColor = look.legsColor = look.headwearColor = look.shoes = Cloth;
        look.legs = Look::Legs::Trousers;
        look.headwear = Look::Headwear::Hood;
        look.mask = Look::Mask::Skull;
        look.maskColor = {0.88f, 0.86f, 0.78f, 1};
    });
    Look painted = robe;
    painted.skin = Bone;
    RCC_MeshInfo *skull = rack.Part("skull", robe, {Piece::Neck, Piece::Head}, Sheet::Face,
        {Register("people/skull", [painted] { return PaintFaceOnly(painted); })});
    RCC_MeshInfo *hands = rack.Part("bony hands", robe, {Piece::Arms, Piece::Hands}, Sheet::Own,
        {Register("people/bone", [=] { return PlainPicture(Bone); })});
    std::vector<Ref<RCC_MeshInfo>> head = rack.heads;
    head.emplace_back(rack.eyes);
    return rack.Choose(54, "Robe",
        {{"Robe", {{rack.Part("robe", robe, {Piece::Top, Piece::Legs, Piece::Shoes, Piece::Rest}), {}},
                      {skull, {rack.Replace(skull, head, {}), rack.TakeHair(skull)}}, {hands, {}}}}});
}

RCCM_Gender MakeMen(Rack &rack, const Service &service, const Ref<RCCM_Customization> &weapon) {
    Closet closet(rack);
    const Info forearms = closet.Arms("forearms", Look::Top::TShirt), arms = closet.Arms("bare arms", Look::Top::Vest);
    const Ref<RCCM_MeshSelect> hats = rack.hats, glasses = rack.spectacles, masks = rack.masks, vests = rack.Vests(145),
                               hands = rack.Hands(134);

    // Street clothes
    const auto over = rack.Choose(59, "Over it",
        {{"Nothing", {}}, {"Open jacket", {closet.Over("open jacket", 1, Look::Top::Jacket, 0.004f)}},
            {"Waistcoat", {closet.Over("waistcoat", 2, Look::Top::Waistcoat, 0.002f, {PlainCloth, Striped})}}});
    const auto tops = rack.Choose(60, "Top",
        {{"T-shirt", {closet.Top("T-shirt", 5, Look::Top::TShirt), forearms}},
            {"Shirt", {closet.Top("shirt", 14, Look::Top::Shirt, Belted)}},
            {"Pullover", {closet.Top("pullover", 15, Look::Top::Pullover)}},
            {"Sleeveless", {closet.Top("sleeveless top", 16, Look::Top::Vest), arms}}});
    const auto trousers = rack.Choose(61, "Trousers",
        {{"Jeans", {closet.Legs("jeans", 4, Look::Legs::Jeans, Denim)}},
            {"Trousers", {closet.Legs("trousers", 10, Look::Legs::Trousers)}},
            {"Shorts", {closet.Legs("shorts", 11, Look::Legs::Shorts, Printed),
                           closet.Calves("bare legs", Look::Legs::Shorts)}},
            {"Cargo trousers", {closet.Legs("cargo trousers", 13, Look::Legs::Cargo, Camouflaged)}}});
    // Suit
    const auto jackets = rack.Choose(63, "Jacket",
        {{"With tie", {closet.Over("suit jacket", 6, Look::Top::Suit, 0.002f, Pinstripes),
                          closet.Top("shirt and tie", 7, Look::Top::Shirt, Formal)}},
            {"Open collar", {closet.Over("casual suit jacket", 26, Look::Top::Suit, 0.002f, Pinstripes),
                                closet.Top("open collar", 33, Look::Top::Shirt, Belted)}}});
    const auto suitTrousers = rack.Choose(64, "Trousers",
        {{"Suit trousers", {closet.Legs("suit trousers", 8, Look::Legs::Trousers, Pinstripes),
                               closet.Shoes("leather shoes", 9, true)}}});
    // Gang clothes
    const auto bomber = rack.Choose(68, "Over it",
        {{"Nothing", {}}, {"Bomber jacket", {closet.Over("bomber jacket", 3, Look::Top::Jacket, 0.016f)}}});
    const auto hood = [](Look &look) { look.headwear = Look::Headwear::Hood; };
    Info raised = closet.Cloth("raised hood", 24, {Piece::Top, Piece::Rest}, [&](Look &look) {
        look.top = Look::Top::Hoodie;
        hood(look);
    });
    raised.customizations.push_back(rack.TakeHair(raised.mesh.Get()));
    raised.customizations.push_back(rack.Forbid(MeshesOf(*hats), "Not over a hood"));
    const auto gangTops = rack.Choose(69, "Top",
        {{"Sleeveless", {closet.Top("gang top", 18, Look::Top::Vest), arms}},
            {"Hooded top", {closet.Top("hooded top", 19, Look::Top::Hoodie)}}, {"Hood up", {raised}}});
    const auto gangTrousers = rack.Choose(70, "Trousers",
        {{"Track trousers", {closet.Legs("track trousers", 17, Look::Legs::Trousers, {PlainCloth, SideStripes})}},
            {"Cargo trousers", {closet.Legs("wide cargo trousers", 12, Look::Legs::Cargo, Camouflaged)}}});
    // In one colour, in combat gear, in the office, and for stout people
    const auto overall = rack.Choose(49, "Overall",
        {{"Overall", {closet.Cloth("overall", 27, {Piece::Top, Piece::Legs},
                         [](Look &look) {
                             look.top = Look::Top::Uniform;
                             look.legs = Look::Legs::Cargo;
                         },
                         {PlainCloth, TwoTone})}}});
    const auto combat = rack.Choose(50, "Combat gear",
        {{"Combat gear",
            {closet.Cloth("combat pullover", 28, {Piece::Top}, [](Look &look) { look.top = Look::Top::Pullover; },
                 {PlainCloth, Striped, Checked, Camouflage}),
                closet.Legs("combat cargo", 29, Look::Legs::Cargo, Camouflaged)}}});
    const auto office = rack.Choose(51, "Clothes",
        {{"Shirt and tie", {closet.Top("office shirt and tie", 30, Look::Top::Shirt, Formal),
                               closet.Legs("office trousers", 31, Look::Legs::Trousers)}},
            {"Open collar", {closet.Top("office shirt", 32, Look::Top::Shirt, Belted),
                                closet.Legs("light office trousers", 34, Look::Legs::Trousers)}}});
    const auto wide = [](Look &look) { look.weight = 0.8f; };
    const auto wideTops = rack.Choose(52, "Top",
        {{"Wide shirt",
             {closet.Top("wide shirt", 130, Look::Top::Shirt, [&](Look &look) { wide(look), Belted(look); })}},
            {"Wide T-shirt", {closet.Top("wide T-shirt", 129, Look::Top::TShirt, wide),
                                 closet.Arms("wide forearms", Look::Top::TShirt, 0.8f)}}});
    const auto wideTrousers = rack.Choose(
        53, "Trousers", {{"Wide trousers", {closet.Legs("wide trousers", 35, Look::Legs::Trousers, Plain, 0.8f)}}});

    std::vector<RCCM_Outfit> cops = ServiceOutfits(rack, service, {41, 42, 46, 48, 43, 45, 0, 44}, vests, hands);

    // Boots know all trousers by now. Their picture is their colour.
    const Look white = rack.With([](Look &look) { look.shoes = colors::White; });
    Info boots = rack.Boots("boots", white);
    boots.mesh->texturesAssetReference = {Register("people/black",
                                              [] {
                                                  return PlainPicture({0.08f, 0.075f, 0.075f});
                                              }),
        Register("people/brown", [] {
            return PlainPicture({0.3f, 0.19f, 0.11f});
        })};
    auto &leather = rack.shelf.Choice<RCCM_TextureSelect>(21);
    leather.name = "Boots";
    for (int i = 0; i < 2; i++) {
        RCCM_Texture &picture = leather.textureList.emplace_back();
        picture.customizationId = i;
        picture.shades = {i};
    }
    boots.customizations.insert(boots.customizations.begin(), leather);
    const auto shoes = rack.Choose(62, "Shoes",
        {{"Leather shoes", {rack.Shoes("plain shoes", {0.12f, 0.09f, 0.07f, 1})}},
            {"Sneakers", {closet.Shoes("sneakers", 20)}}, {"Boots", {boots}}});

    auto &outfits = rack.shelf.Choice<RCCM_OutfitSelect>(40);
    constexpr Team Robbers = Team::Robbers;
    outfits.outfits = {
        Outfit(5, Robbers, "Street clothes", {over, tops, trousers, shoes, hats, glasses, masks, vests, hands}),
        Outfit(6, Robbers, "Suit", {jackets, suitTrousers, hats, glasses, masks, vests, hands}),
        Outfit(8, Robbers, "Gang clothes", {bomber, gangTops, gangTrousers, shoes, hats, glasses, masks, vests, hands}),
        Outfit(7, Robbers, "Overall", {overall, shoes, hats, glasses, masks, vests, hands}),
        Outfit(9, Robbers, "Combat gear", {combat, shoes, hats, masks, vests, hands})};
    outfits.outfits.insert(outfits.outfits.end(), cops.begin(), cops.end());
    outfits.outfits.push_back(
        Outfit(10, Robbers, "Office", {office, rack.shelf.Shared<RCCM_MeshSelect>(42), glasses, hands}, true));
    outfits.outfits.push_back(
        Outfit(11, Robbers, "Wide street clothes", {wideTops, wideTrousers, shoes, hats, glasses, hands}, true));
    outfits.outfits.push_back(Outfit(12, Robbers, "Robe", {MakeRobe(rack)}, true));
    return Gender(0, "Male", rack, outfits, weapon);
}

RCCM_Gender MakeWomen(Rack &rack, const Service &service, const Ref<RCCM_Customization> &weapon) {
    Closet closet(rack);
    const Info forearms = closet.Arms("forearms", Look::Top::TShirt), arms = closet.Arms("bare arms", Look::Top::Vest),
               legs = closet.Calves("bare legs", Look::Legs::Skirt);
    const Ref<RCCM_MeshSelect> hats = rack.hats, glasses = rack.spectacles, masks = rack.masks, vests = rack.Vests(148),
                               hands = rack.Hands(135);
    const auto skirt = [&](const char *name, int dye) {
        return Info{rack.Trousers(name, rack.With([](Look &look) { look.legs = Look::Legs::Skirt; })),
            {rack.Dye(dye, "Skirt", std::string_view(name) == "suit skirt" ? Pinstripes : Printed,
                First(name, {13, 20}, dye))}};
    };
    const auto tucked = [](Look &look) { look.legs = Look::Legs::Skirt; };

    const auto over = rack.Choose(
        84, "Over it", {{"Nothing", {}}, {"Open jacket", {closet.Over("open jacket", 55, Look::Top::Jacket, 0.004f)}}});
    const auto tops = rack.Choose(85, "Top",
        {{"T-shirt", {closet.Top("T-shirt", 22, Look::Top::TShirt), forearms}},
            {"Blouse", {closet.Top("blouse", 56, Look::Top::Blouse, Belted)}},
            {"Pullover", {closet.Top("pullover", 57, Look::Top::Pullover)}},
            {"Sleeveless", {closet.Top("sleeveless top", 58, Look::Top::Vest), arms}}});
    const auto trousers = rack.Choose(86, "Trousers",
        {{"Jeans", {closet.Legs("jeans", 23, Look::Legs::Jeans, Denim)}},
            {"Trousers", {closet.Legs("trousers", 65, Look::Legs::Trousers)}},
            {"Shorts", {closet.Legs("shorts", 66, Look::Legs::Shorts, Printed),
                           closet.Calves("legs below shorts", Look::Legs::Shorts)}}});
    const auto skirtTops = rack.Choose(88, "Top",
        {{"Tucked blouse", {closet.Top("tucked blouse", 67, Look::Top::Blouse, tucked)}},
            {"Tucked sleeveless", {closet.Top("tucked top", 83, Look::Top::Vest, tucked), arms}}});
    const auto skirts = rack.Choose(89, "Skirt", {{"Skirt", {skirt("skirt", 90), legs}}});
    const auto suits = rack.Choose(104, "Suit",
        {{"Trouser suit", {closet.Over("suit jacket", 114, Look::Top::Suit, 0.002f, Pinstripes),
                              closet.Top("open collar", 115, Look::Top::Blouse, Belted),
                              closet.Legs("suit trousers", 116, Look::Legs::Trousers, Pinstripes)}},
            {"Skirt suit",
                {closet.Over("short suit jacket", 127, Look::Top::Suit, 0.002f, Pinstripes),
                    closet.Top("tucked collar", 128, Look::Top::Blouse, tucked), skirt("suit skirt", 117), legs}}});
    Info raised = closet.Cloth("raised hood", 93, {Piece::Top, Piece::Rest}, [](Look &look) {
        look.top = Look::Top::Hoodie;
        look.headwear = Look::Headwear::Hood;
    });
    raised.customizations.push_back(rack.TakeHair(raised.mesh.Get()));
    raised.customizations.push_back(rack.Forbid(MeshesOf(*hats), "Not over a hood"));
    const auto gangTops = rack.Choose(
        91, "Top", {{"Hooded top", {closet.Top("hooded top", 92, Look::Top::Hoodie)}}, {"Hood up", {raised}}});
    const auto gangTrousers = rack.Choose(98, "Trousers",
        {{"Track trousers", {closet.Legs("track trousers", 100, Look::Legs::Trousers, {PlainCloth, SideStripes})}}});
    const auto overall = rack.Choose(118, "Overall",
        {{"Overall", {closet.Cloth("overall", 119, {Piece::Top, Piece::Legs},
                         [](Look &look) {
                             look.top = Look::Top::Uniform;
                             look.legs = Look::Legs::Cargo;
                         },
                         {PlainCloth, TwoTone})}}});
    const auto wideTops = rack.Choose(123, "Top",
        {{"Wide blouse",
            {closet.Top("wide blouse", 124, Look::Top::Pullover, [](Look &look) { look.weight = 0.8f; })}}});
    const auto wideTrousers = rack.Choose(
        125, "Trousers", {{"Wide trousers", {closet.Legs("wide trousers", 126, Look::Legs::Trousers, Plain, 0.8f)}}});

    std::vector<RCCM_Outfit> cops = ServiceOutfits(rack, service, {75, 76, 80, 81, 77, 78, 82, 79}, vests, hands);

    const Look dark = rack.With([](Look &look) { look.shoes = {0.2f, 0.13f, 0.09f, 1}; });
    Info sneakers{rack.Part("sneakers", rack.Plain(), {Piece::Shoes}), {}};
    auto &canvas = rack.shelf.Choice<RCCM_TextureSelect>(25);
    canvas.name = "Sneakers";
    sneakers.mesh->texturesAssetReference.clear();
    for (Color color :
        {Color{0.92f, 0.92f, 0.9f}, Color{0.1f, 0.1f, 0.11f}, Color{0.7f, 0.2f, 0.18f}, Color{0.22f, 0.34f, 0.55f}}) {
        const int place = static_cast<int>(canvas.textureList.size());
        RCCM_Texture &picture = canvas.textureList.emplace_back();
        picture.customizationId = place;
        picture.shades = {place};
        sneakers.mesh->texturesAssetReference.push_back(
            Register("people/canvas/" + std::to_string(place), [color] { return PaintCanvas(color); }));
    }
    sneakers.customizations = {canvas};
    const auto shoes = rack.Choose(87, "Shoes",
        {{"Sneakers", {sneakers}}, {"Boots", {rack.Boots("boots", dark)}},
            {"Court shoes", {rack.Shoes("court shoes", {0.12f, 0.09f, 0.09f, 1})}}});

    auto &outfits = rack.shelf.Choice<RCCM_OutfitSelect>(74);
    constexpr Team Robbers = Team::Robbers;
    outfits.outfits = {
        Outfit(3, Robbers, "Street clothes", {over, tops, trousers, shoes, hats, glasses, masks, vests, hands}),
        Outfit(8, Robbers, "Skirt", {skirtTops, skirts, shoes, hats, glasses, masks, vests, hands}),
        Outfit(5, Robbers, "Suit", {suits, shoes, hats, glasses, masks, vests, hands}),
        Outfit(6, Robbers, "Gang clothes", {gangTops, gangTrousers, shoes, hats, glasses, masks, vests, hands}),
        Outfit(7, Robbers, "Overall", {overall, shoes, hats, glasses, masks, vests, hands})};
    outfits.outfits.insert(outfits.outfits.end(), cops.begin(), cops.end());
    outfits.outfits.push_back(
        Outfit(9, Robbers, "Wide street clothes", {wideTops, wideTrousers, shoes, hats, glasses, hands}, true));
    return Gender(1, "Female", rack, outfits, weapon);
}

Ref<RCCM_Customization> MakeWeapons(Shelf &shelf) {
    auto &choice = shelf.Choice<RCCM_WeaponSelect>(WeaponNumber);
    SceneObject &records = shelf.root.AddChild("Weapons");
    records.SetActive(false);
    for (int i = 0; i < weapon::Count; i++) {
        RCCM_Weapon &one = choice.weapons.emplace_back();
        one.customizationId = i;
        const WeaponDefinition &known = WeaponsCatalog::Weapon(i);
        one.availableForRobbers = known.availableForRobbers && i != weapon::Handcuffs;
        one.availableForCops = known.availableForCops;
        if (i > 0) one.weapon = records.Add<CharacterWeaponInfo>([&](auto &weapon) { weapon.weaponId = i; });
    }
    shelf.catalogue.weaponSelect = choice;
    return choice;
}

Service MakeService(Rack &him, Rack &her) {
    const auto both = [](std::vector<Ref<RCC_MeshInfo>> his, const std::vector<Ref<RCC_MeshInfo>> &hers) {
        his.insert(his.end(), hers.begin(), hers.end());
        return his;
    };
    const auto hair = both(him.hairParts, her.hairParts), flat = both(him.flatHair, her.flatHair),
               helmeted = both(him.helmetHair, her.helmetHair);
    const auto cap = [&](const char *name, Look::Headwear kind, Color color = wear::PoliceCap) {
        RCC_MeshInfo *part = him.Part(
            name, him.With([&](Look &look) { look.headwear = kind, look.headwearColor = color; }), {Piece::Rest});
        FitToHer(*part, her.heads, true);
        return Info{part, {him.Replace(part, hair, kind == Look::Headwear::Helmet ? helmeted : flat)}};
    };
    RCC_MeshInfo *glasses =
        him.Part("patrol glasses", him.With([](Look &look) { look.glasses = Look::Glasses::Dark; }), {Piece::Rest});
    FitToHer(*glasses, her.heads, true);
    const auto pinned = [&](const char *name, bool radio) {
        RCC_MeshInfo *part = him.Part(name, him.With([&](Look &look) {
            look.top = Look::Top::Uniform;
            look.badge = !radio;
            look.radio = radio;
        }),
            {Piece::Badge});
        FitToHer(*part, her.heads, false);
        return Info{part, {}};
    };
    const Info badge = pinned("badge", false), radio = pinned("shoulder radio", true);
    const Info peaked = cap("peaked cap", Look::Headwear::PeakedCap), soft = cap("service cap", Look::Headwear::Cap),
               helmet = cap("patrol helmet", Look::Headwear::Helmet, wear::MotorcycleHelmet);
    return {him.Choose(CapNumber, "Cap",
                {{"Peaked cap", {peaked}}, {"None", {}}, {"Cap", {soft}},
                    {"Peaked cap, dark glasses", {peaked, {glasses, {}}}}, {"Cap, dark glasses", {soft, {glasses, {}}}},
                    {"Dark glasses", {{glasses, {}}}}, {"Motorcycle helmet", {helmet}},
                    {"Motorcycle helmet, dark glasses", {helmet, {glasses, {}}}}}),
        him.Choose(BadgeNumber, "Badge", {{"Badge", {badge}}, {"None", {}}, {"Badge and radio", {badge, radio}}})};
}

}

Person BuildPerson(SceneObject &root, const CustomCharacterData &look) {
    const auto skeleton = static_cast<SkeletonType>(look.front());
    const Person person = BuildPerson(root, skeleton == SkeletonType::Female ? Build::Female : Build::Male);
    CharacterInfo &info = person.model->Add<CharacterInfo>([&](CharacterInfo &one) { one.skeletonType = skeleton; });
    if (info.renderers.empty()) info.renderers = {person.renderer}; // its scene may take frames to stand
    Tell(&CharacterGenerator::GenerateCharacter, look, info, true, true, false, false, true);
    return person;
}

void BuildCatalogue(CharacterGenerator &generator) {
    Shelf shelf(generator);
    auto &eyes = shelf.Choice<RCCM_EyesColorSelect>(EyesNumber);
    for (int i = 0; i < wear::Natural; i++) {
        RCCM_EyesColor &color = eyes.eyeColors.emplace_back();
        color.customizationId = color.textureId = i;
        color.color = wear::Eyes[i];
    }
    Rack him(shelf, Build::Male), her(shelf, Build::Female);
    him.MakeHead(36, 38, 37, 39, eyes);
    her.MakeHead(71, 73, 72, -1, eyes);
    him.MakeHeadwear(139, 101, 105);
    her.MakeHeadwear(141, 102, 106);
    const Service service = MakeService(him, her);
    const Ref<RCCM_Customization> weapon = MakeWeapons(shelf);
    auto &genders = shelf.Choice<RCCM_GenderSelect>(GenderNumber);
    shelf.catalogue.genderSelect = genders;
    genders.genders.push_back(MakeMen(him, service, weapon));
    genders.genders.push_back(MakeWomen(her, service, weapon));

    for (Build build : {Build::Male, Build::Female}) {
        auto skeleton = std::make_shared<Mesh>();
        for (const Pose &pose : Skeleton::Of(build).standing)
            skeleton->bindPoses.push_back(
                glm::inverse(glm::translate(Mat4(1), pose.position) * glm::mat4_cast(pose.rotation)));
        generator.baseSkeletons.push_back(skeleton);
    }
    for (std::size_t i = 0; i < generator.materials.size(); i++) {
        generator.materials[i] = std::make_shared<Material>();
        generator.materials[i]->SetNumber("_Dyed", i == 0);
    }
}

// People at random

namespace {

/// Picks by number, as data would.
class Draw {
public:
    Draw(RCCM_Customizations &catalogue, Random &random) : catalogue(catalogue), random(random) {}

    void Set(int choice, int first, int second = 0) {
        const CustomCharacterData data{first, second};
        catalogue.deserializables.at(static_cast<std::size_t>(choice))->DeserializeData(&data, 0);
    }
    int Any(std::initializer_list<int> of) { return of.begin()[random.Below(static_cast<int>(of.size()))]; }
    void Pick(int choice, std::initializer_list<int> of) { Set(choice, Any(of)); }

    /// Clothes in colours that such people wear.
    void Dye(bool robber) {
        const auto from = [&](const std::vector<int> &of) {
            return of[static_cast<std::size_t>(random.Below(static_cast<int>(of.size())))];
        };
        const int suit = from(robber ? wear::RobberTrousers : wear::CrowdSuits),
                  pinstripes = !robber && random.Chance(0.3f);
        const auto is = [](int number, std::initializer_list<int> of) {
            return std::find(of.begin(), of.end(), number) != of.end();
        };
        for (const Ref<RCCM_Customization> &one : catalogue.deserializables) {
            auto *dye = dynamic_cast<RCCM_TextureSelect *>(one.Get());
            if (!dye) continue;
            const int number = dye->customizationId, patterns = static_cast<int>(dye->textureList.size());
            const bool solid = robber || !dye->textureList.front().colors || random.Chance(0.65f);
            const bool ofSuit = is(number, {6, 8, 26, 114, 116, 117, 127});
            const int pattern = ofSuit                                     ? pinstripes
                                : solid && dye->textureList.front().colors ? 0
                                                                           : random.Below(patterns);
            const std::vector<int> &colors = is(number, {7, 30, 32, 33, 115, 128}) ? wear::Shirts
                                             : robber && is(number, {3, 15, 18, 19, 24, 27, 28, 57, 92, 93, 119})
                                                 ? wear::RobberTops
                                             : robber ? wear::RobberTrousers
                                             : is(number, {1, 2, 3, 9, 20, 55, 4, 10, 11, 12, 13, 17, 23, 31, 34, 35,
                                                              65, 66, 90, 100, 126, 110, 111, 120, 121})
                                                 ? wear::CrowdTrousers
                                                 : wear::CrowdTops;
            const int color = ofSuit ? suit : from(colors);
            Set(number, pattern, color);
        }
    }

private:
    RCCM_Customizations &catalogue;
    Random &random;
};

void DrawHead(Draw &draw, Random &random, bool woman, bool fit) {
    const int tone = random.Below(wear::Natural), faces = woman ? 4 : 5;
    const int face = random.Below(fit ? faces - 1 : faces);
    const bool old = face == faces - 1;
    const int hair = old && random.Chance(0.7f) ? 5 : tone > 2 ? draw.Any({0, 0, 1}) : draw.Any({0, 1, 1, 2, 2, 3, 4});
    draw.Set(woman ? 71 : 36, face);
    draw.Set(woman ? 72 : 37, tone);
    draw.Set(EyesNumber, tone > 2 ? draw.Any({0, 1}) : random.Below(wear::Natural));
    if (woman) {
        draw.Set(73, fit ? draw.Any({1, 2, 3, 5}) : draw.Any({0, 0, 1, 2, 3, 4, 5}), hair);
    } else {
        draw.Set(38, fit ? draw.Any({0, 1, 2, 3, 7}) : draw.Any({0, 0, 1, 2, 2, 3, 4, 5, 7}), hair);
        draw.Set(39, draw.Any({0, 0, 0, 1, 1, 2, 3, 4, 5}), hair);
    }
}

}

CustomCharacterData DrawLook(CharacterGenerator &generator, PersonRole role, Random &random) {
    RCCM_Customizations &all = *generator.customizations;
    const float women = role == PersonRole::Civilian || role == PersonRole::Clerk ? 0.5f
                        : role == PersonRole::Swat || role == PersonRole::Gunman  ? 0
                                                                                  : 0.25f;
    const bool woman = random.Chance(women),
               fit = role != PersonRole::Civilian && role != PersonRole::Clerk && role != PersonRole::Guard;
    all.DeserializeData({woman ? 1 : 0});
    Draw draw(all, random);
    draw.Dye(role == PersonRole::Robber || role == PersonRole::Gunman || role == PersonRole::Gangster);
    DrawHead(draw, random, woman, fit);
    const int outfit = woman ? 74 : 40, mask = woman ? 106 : 105, gloves = woman ? 135 : 134;
    // What several roles wear in their own ways
    draw.Pick(59, {0, 0, 0, 1, 2}), draw.Pick(60, {0, 0, 1, 2, 3}), draw.Pick(61, {0, 0, 1, 2, 3});
    draw.Pick(62, {0, 1, 1, 2}), draw.Pick(63, {0, 1}), draw.Pick(69, {0, 1, 1, 2}), draw.Pick(70, {0, 1});
    draw.Pick(68, {0, 0, 1}), draw.Pick(51, {0, 1}), draw.Pick(52, {0, 1});
    draw.Pick(84, {0, 0, 1}), draw.Pick(85, {0, 1, 2, 3}), draw.Pick(86, {0, 0, 1, 2}), draw.Pick(87, {0, 0, 1, 2});
    draw.Pick(88, {0, 1}), draw.Pick(104, {0, 1}), draw.Pick(91, {0, 1});

    switch (role) {
    case PersonRole::Civilian:
        if (woman)
            draw.Pick(outfit, {3, 3, 3, 3, 8, 8, 5, 9});
        else
            draw.Pick(outfit, {5, 5, 5, 5, 5, 6, 8, 11});
        draw.Pick(woman ? 141 : 139, {0, 0, 0, 0, 0, 0, 1, 2, 3});
        draw.Pick(woman ? 102 : 101, {0, 0, 0, 0, 0, 1, 2});
        break;
    case PersonRole::Clerk:
        if (woman)
            draw.Pick(outfit, {5, 8});
        else
            draw.Set(outfit, 10);
        draw.Set(87, 2);
        draw.Pick(woman ? 102 : 101, {0, 0, 2});
        break;
    case PersonRole::Police:
        draw.Set(outfit, 0);
        draw.Pick(CapNumber, {0, 0, 0, 0, 2}), draw.Pick(BadgeNumber, {0, 2, 2});
        draw.Pick(woman ? 75 : 41, {0, 0, 1, 1, 2});
        break;
    case PersonRole::Swat:
        draw.Set(outfit, 1);
        draw.Pick(45, {0, 0, 0, 1});
        break;
    case PersonRole::Fbi:
        draw.Set(outfit, 2);
        draw.Set(46, 0), draw.Set(80, 0); // in vests: a suit could be anybody's
        draw.Pick(woman ? 102 : 101, {0, 1});
        break;
    case PersonRole::Guard:
        draw.Set(outfit, woman ? 4 : 3);
        draw.Pick(CapNumber, {1, 2});
        break;
    case PersonRole::Gangster:
        draw.Set(outfit, woman ? 6 : 8);
        draw.Set(mask, 4); // the red scarf is the hero's
        break;
    case PersonRole::Robber:
        draw.Pick(outfit, woman ? std::initializer_list<int>{3, 7} : std::initializer_list<int>{5, 7});
        draw.Set(60, 2), draw.Set(85, 2), draw.Set(61, 0), draw.Set(86, 0);
        draw.Pick(mask, {1, 3});
        draw.Set(107, 0, 0), draw.Set(108, 0, 0); // light masks
        draw.Set(109, random.Below(2), 0), draw.Set(113, random.Below(2), 0);
        draw.Set(gloves, 1);
        break;
    case PersonRole::Gunman:
        draw.Set(outfit, 9);
        draw.Set(62, 2);
        draw.Set(mask, 1);
        draw.Set(107, 0, 0);
        draw.Set(145, 2);
        draw.Set(gloves, 2);
        break;
    }
    return all.SerializeData();
}

std::vector<std::string> LooksOf(PersonRole role, int count) {
    std::vector<std::string> looks;
    CharacterGenerator *generator = CharacterGenerator::Instance.Get();
    Random random(static_cast<std::uint64_t>(role) * 977 + 5);
    for (int i = 0; generator && i < count; i++) {
        std::string &text = looks.emplace_back();
        for (int number : DrawLook(*generator, role, random))
            text += (text.empty() ? "" : ",") + std::to_string(number);
    }
    return looks;
}

}
