/*
 * Builds the catalogue from which a character's look is chosen, as numbered parts and the rules
 * between them. A shelf holds what both builds share, and a rack makes the parts of one build and
 * puts its choices on that shelf by number. Parts just get an address here; the mesh or picture
 * behind it is made when first asked for. Order matters within a rack: the head fills the lists of
 * heads and hair that the headwear rules copy, and trousers come before the boots that swap them.
 */
#include "content/people/catalogue_rack.h"

#include "content/people/colors.h"
#include "content/people/dressmaker.h"

#include "engine/ui.h"

#include <mutex>

namespace content::catalogue {

namespace {

constexpr int Swatch = 8, Row = 12, HairRow = 7; // pixels of a colour on the palette, colours in a row

// Lays the colours out in rows of 12 squares of 8 pixels, 96 by 64 in all: cloth from place 0 on,
// natural hair in the last row from place 84. Place 85 is column 1, row 7, so it fills x 8 to 15
// and y 56 to 63. More than 84 cloth colours would run into the hair row.
std::shared_ptr<Texture> PaintPalette() {
    auto palette =
        std::make_shared<Texture>(Row * Swatch, (HairRow + 1) * Swatch, std::vector<std::uint8_t>(), true, false);
    const auto fill = [&](int place, Color color) {
        for (int i = 0; i < Swatch * Swatch; i++)
            palette->SetPixel(place % Row * Swatch + i % Swatch, place / Row * Swatch + i / Swatch, color.WithAlpha(0));
    };
    for (std::size_t i = 0; i < wear::Cloth().size(); i++)
        fill(static_cast<int>(i), wear::Cloth()[i]);
    for (int i = 0; i < wear::Natural; i++)
        fill(HairRow * Row + i, wear::Hair[i]);
    return palette;
}

/// The middle of a colour's square.
Vec4 SwatchAt(int place) {
    // The added half hits the middle of the square, away from its neighbours. Place 85 gives 1.5 /
    // 12 = 0.125 across and 1 - 7.5 / 8 = 0.0625 up, since v runs against the palette's rows.
    return {(static_cast<float>(place % Row) + 0.5f) / Row,
        1 - (static_cast<float>(place / Row) + 0.5f) / (HairRow + 1), 0, 0};
}

}

const std::vector<int> Plain{PlainCloth}, Printed{PlainCloth, Striped, Checked};

Shelf::Shelf(CharacterGenerator &generator)
    : generator(generator), root(generator.Object().AddChild("Catalogue")), catalogue(root.Add<RCCM_Customizations>()) {
    generator.customizations = catalogue;
    palette = Add<RCC_TextureSet>("Palette");
    palette->texturesAssetReference = {Register("people/palette", PaintPalette)};
    colors = &root.Add<RCCM_Colors>();
    hairColors = &root.Add<RCCM_Colors>();
    static const auto swatch = std::make_shared<const Sprite>();
    const auto add = [&](RCCM_Colors &list, Color color, int place) {
        RCCM_Color entry;
        entry.customizationId = list.Count();
        entry.sprite = swatch;
        entry.color = color;
        entry.uvInfo = SwatchAt(place);
        list.colors.push_back(entry);
    };
    for (RCCM_Colors *list : {colors, hairColors})
        list->textureSet = palette;
    for (std::size_t i = 0; i < wear::Cloth().size(); i++)
        add(*colors, wear::Cloth()[i], static_cast<int>(i));
    // Takes entry 0, so natural hair colour i lies at entry i + 1; MakeHead relies on this for
    // colorId.
    add(*hairColors, colors::White, 0); // none
    for (int i = 0; i < wear::Natural; i++)
        add(*hairColors, wear::Hair[i], HairRow * Row + i);
    generator.allColors = colors;
    // The position in this list is the pattern's number, which Dye writes into shades. The
    // painters run later and so capture i by value.
    for (int i = 0; i < Patterns; i++)
        patterns.push_back(Register("people/pattern/" + std::to_string(i), [i] { return PaintPattern(i); }));
    for (int i = 0; i < wear::Natural; i++) {
        tones.push_back(Register("people/skin/" + std::to_string(i), [i] { return PlainPicture(wear::Skin[i]); }));
        irises.push_back(Register("people/eyes/" + std::to_string(i), [i] { return PaintEyes(wear::Eyes[i]); }));
    }
}

// Registers the mesh under an address made of gender and name, then picks the textures by sheet. A
// name may be used once per rack: Register keeps what already stands at an address, so a second
// part of that name would get the first one's mesh.
RCC_MeshInfo *Rack::Part(const std::string &name, const Look &look, std::vector<Piece> pieces, Sheet sheet,
    std::vector<AssetReferencePtr> pictures) {
    const std::string address = (woman ? "people/her " : "people/his ") + name;
    const bool own = std::find_if(pieces.begin(), pieces.end(), [](Piece piece) {
        return piece == Piece::Hands || piece == Piece::Arms || piece == Piece::Top;
    }) != pieces.end();
    auto *part = shelf.Add<RCC_MeshInfo>(name);
    part->fpsAvailable = own;
    // Kept once it is cut: that takes milliseconds, and all parts together weigh less than a picture of the city
    struct Kept {
        std::mutex lock;
        std::shared_ptr<WornMesh> mesh;
    };
    // The lambda goes into a std::function, which needs it to be copyable, and a mutex is not.
    // Through the shared pointer all copies use one lock and one mesh.
    part->meshAssetReference =
        Register(address, [cut = Cut{look, std::move(pieces), sheet}, kept = std::make_shared<Kept>()] {
            // Held during the cut as well, so a second caller waits and takes the finished mesh.
            // Should CutPart throw, mesh stays empty and the next call tries again.
            std::lock_guard held(kept->lock);
            if (!kept->mesh) kept->mesh = CutPart(cut);
            return kept->mesh;
        });
    // Pictures handed in win over those that the sheet implies. A lettered sheet without a word
    // falls through to the patterns. The address of a lettering holds just the word, so all parts
    // with that word share one picture.
    if (!pictures.empty())
        part->texturesAssetReference = std::move(pictures);
    else if (sheet == Sheet::Hair)
        part->texturesAssetReference = {Register("people/hair", PaintHair)};
    else if (!look.lettering.empty() && sheet == Sheet::Letters)
        part->texturesAssetReference = {
            Register("people/letters/" + look.lettering, [word = look.lettering] { return PaintLetters(word); })};
    else
        part->texturesAssetReference = sheet == Sheet::Skin ? shelf.tones : shelf.patterns;
    if (sheet == Sheet::Skin) skin.push_back(part);
    return part;
}

// Makes hair, skin, beard and eyes before the faces, which refer to them. Also fills heads,
// hairParts, flatHair and helmetHair, which MakeHeadwear and TakeHair copy, so it has to run
// before those.
void Rack::MakeHead(
    int faceNumber, int hairNumber, int skinNumber, int beardNumber, const Ref<RCCM_Customization> &eyesColor) {
    using Face = Look::Face;
    using Hair = Look::Hair;
    hair = shelf.Choice<RCCM_HairStyleSelect>(hairNumber);
    hair->uvColors = shelf.hairColors;
    const std::vector<std::pair<const char *, Hair>> styles =
        woman ? std::vector<std::pair<const char *, Hair>>{{"Long", Hair::Long}, {"Tail", Hair::Tail},
                    {"Bob", Hair::Bob}, {"Bun", Hair::Bun}, {"Curly", Hair::Curly}, {"Short", Hair::Short}}
              : std::vector<std::pair<const char *, Hair>>{{"Short", Hair::Short}, {"Cropped", Hair::Stubbly},
                    {"Parted", Hair::Parted}, {"Swept back", Hair::Swept}, {"Curly", Hair::Curly}, {"Long", Hair::Long},
                    {"Crest", Hair::Crest}, {"Shaved", Hair::None}};
    // The three hair lists grow together, so one index means one style in each and Replace can
    // pair them. A shaved head has no mesh and enters none of them, but still gets its colours.
    for (const auto &[name, form] : styles) {
        RCCM_HairStyle style;
        style.customizationId = static_cast<int>(hair->hairStyles.size());
        style.name = name;
        if (form != Hair::None) {
            const Look bare = With([&](Look &look) { look.hair = form; });
            Look covered = bare, helmeted = bare;
            covered.headwear = Look::Headwear::Cap;
            helmeted.headwear = Look::Headwear::Helmet;
            style.hairPart = Part(name + std::string(" hair"), bare, {Piece::Hair}, Sheet::Hair);
            style.hairHatPart = style.hairHelmetPart =
                Part(name + std::string(" hair under a hat"), covered, {Piece::Hair}, Sheet::Hair);
            if (form == Hair::Tail) // it hangs out of a cap
                style.hairHelmetPart =
                    Part(name + std::string(" hair under a helmet"), helmeted, {Piece::Hair}, Sheet::Hair);
            hairParts.push_back(style.hairPart);
            flatHair.push_back(style.hairHatPart);
            helmetHair.push_back(style.hairHelmetPart);
        }
        // headTextureId counts from 0 within the pictures of one skin tone, colorId counts in
        // shelf.hairColors. Hair colour 3 thus has headTextureId 3 and colorId 4.
        for (int i = 0; i < wear::Natural; i++) {
            RCCM_HairStyleColor color;
            color.customizationId = color.headTextureId = i;
            color.color = wear::Hair[i];
            color.colorId = i + 1;
            style.hairColors.push_back(color);
        }
        hair->hairStyles.push_back(std::move(style));
    }

    skinTone = shelf.Choice<RCCM_SkinToneSelect>(skinNumber);
    for (int i = 0; i < wear::Natural; i++) {
        RCCM_SkinTone tone;
        tone.customizationId = tone.bodyPartsStartId = i;
        // The pictures of a face lie tone by tone, Natural hair colours for each. Were Natural 5,
        // tone 2 would start at 10, and hair colour 3 on it would be picture 13.
        tone.faceStartId = i * wear::Natural;
        tone.color = wear::Skin[i];
        skinTone->skinTones.push_back(tone);
    }

    Ref<RCCM_BeardSelect> beard;
    // With a negative number beard stays empty, and no face gets one.
    if (beardNumber >= 0) {
        beard = shelf.Choice<RCCM_BeardSelect>(beardNumber);
        beard->textureBeardSet = shelf.Add<RCC_TextureSet>("Beards");
        const std::pair<const char *, Look::Beard> kinds[] = {{"None", Look::Beard::None},
            {"Stubble", Look::Beard::Stubble}, {"Moustache", Look::Beard::Moustache}, {"Goatee", Look::Beard::Goatee},
            {"Sideburns", Look::Beard::Sideburns}, {"Full", Look::Beard::Full}};
        for (const auto &[name, kind] : kinds) {
            RCCM_Beard one;
            one.customizationId = static_cast<int>(beard->beards.size());
            one.name = name;
            for (int i = 0; i < wear::Natural && kind != Look::Beard::None; i++) {
                auto &masks = beard->textureBeardSet->texturesAssetReference;
                RCCM_BeardColor color;
                color.customizationId = i;
                // Read before the push below, so it is the place that this mask is about to take.
                // Stubble fills 0 to Natural - 1, the moustache the next Natural places, and so
                // on.
                color.textureId = static_cast<int>(masks.size());
                color.color = wear::Hair[i];
                one.colors.push_back(color);
                masks.push_back(Register(
                    "people/beard/" + std::string(name) + std::to_string(i), [look = With([&, kind = kind](Look &look) {
                        look.beard = kind;
                        look.hairColor = wear::Hair[i];
                    })] { return PaintBeard(look); }));
            }
            beard->beards.push_back(std::move(one));
        }
    }

    eyes = Part("eyes", Plain(), {Piece::Eyes}, Sheet::Own, shelf.irises);
    face = shelf.Choice<RCCM_FaceSelect>(faceNumber);
    // The last face repeats the Even shape and is made old by its position alone, so a new face
    // belongs before it.
    const std::vector<Face> faces = woman ? std::vector{Face::Even, Face::Broad, Face::Long, Face::Even}
                                          : std::vector{Face::Even, Face::Broad, Face::Long, Face::Rugged, Face::Even};
    for (std::size_t i = 0; i < faces.size(); i++) {
        const std::string name = "face " + std::to_string(i + 1);
        Look look = With([&](Look &one) { one.face = faces[i]; });
        look.old = i + 1 == faces.size();
        std::vector<AssetReferencePtr> pictures;
        // This nesting gives the order tone * Natural + color, on which faceStartId and
        // headTextureId build; swapping the loops would mix up skin and hair.
        for (int tone = 0; tone < wear::Natural; tone++) {
            for (int color = 0; color < wear::Natural; color++) {
                Look painted = look;
                painted.skin = wear::Skin[tone];
                painted.hairColor = wear::Hair[color];
                pictures.push_back(Register(
                    (woman ? "people/her " : "people/his ") + name + "/" + std::to_string(tone * wear::Natural + color),
                    [painted] { return PaintFaceOnly(painted); }));
            }
        }
        RCCM_Face one;
        one.customizationId = static_cast<int>(i);
        one.head = Part(name, look, {Piece::Neck, Piece::Head}, Sheet::Face, std::move(pictures));
        one.eyes = eyes;
        one.eyesColor = eyesColor;
        one.hairStyles = hair;
        if (beard) one.beard = beard;
        one.skinTone = skinTone;
        heads.push_back(one.head);
        face->faces.push_back(std::move(one));
    }
}

/// Boots take the mesh that ends inside them.
RCC_MeshInfo *Rack::Trousers(const char *name, Look look, std::vector<Piece> pieces) {
    RCC_MeshInfo *part = Part(name, look, pieces);
    // Each pair lands at the same index in both lists, as Replace needs it. Shorts and skirts have
    // no booted twin and stay as they are when boots are worn.
    if (look.legs != Look::Legs::Shorts && look.legs != Look::Legs::Skirt) {
        look.boots = true;
        trousers.emplace_back(part);
        bootedTrousers.emplace_back(Part(std::string(name) + " in boots", look, pieces));
    }
    return part;
}

MeshGroup::MeshInfo Rack::Shoes(const char *name, Color color) {
    return {Part(name, With([&](Look &look) { look.shoes = color; }), {Piece::Shoes}), {}};
}

/// Comes after all trousers.
MeshGroup::MeshInfo Rack::Boots(const char *name, Look look) {
    look.boots = true;
    RCC_MeshInfo *boots = Part(name, look, {Piece::Shoes}, Sheet::Plain);
    // Replace takes copies of both lists, so trousers made after this call would keep their usual
    // mesh with these boots.
    return {boots, {Replace(boots, trousers, bootedTrousers, true)}};
}

Ref<RCCM_MeshSelect> Rack::Hands(int number) {
    // The colour of gloves travels in armourColor, the field that also holds a vest's colour, so
    // one look cannot give the two different colours.
    const auto gloves = [&](Color color) {
        return With([&](Look &look) {
            look.top = Look::Top::Shirt; // so that the wrist is covered, too
            look.gloves = true;
            look.armourColor = color;
        });
    };
    const std::vector<Piece> pieces{Piece::Arms, Piece::Hands};
    const Look bare = With([](Look &look) { look.top = Look::Top::Shirt; });
    return Choose(number, "Gloves",
        {{"Bare hands", {{Part("hands", bare, pieces, Sheet::Skin), {}}}},
            {"Thin gloves", {{Part("thin gloves", gloves({0.13f, 0.13f, 0.14f, 1}), pieces), {}}}},
            {"Leather gloves", {{Part("leather gloves", gloves({0.27f, 0.16f, 0.09f, 1}), pieces), {}}}}});
}

Ref<RCCM_MeshSelect> Rack::Vests(int number) {
    const auto vest = [&](Look::Armour armour, Color color) {
        return With([&](Look &look) {
            look.top = Look::Top::Jacket; // fits over one
            look.armour = armour;
            look.armourColor = color;
        });
    };
    return Choose(number, "Vest",
        {{"None", {}},
            {"Light vest",
                {{Part("light vest", vest(Look::Armour::Vest, {0.12f, 0.13f, 0.15f, 1}), {Piece::Rest}), {}}}},
            {"Heavy vest",
                {{Part("heavy vest", vest(Look::Armour::Heavy, {0.3f, 0.26f, 0.18f, 1}), {Piece::Rest}), {}}}}});
}

// Needs MakeHead first, whose heads, eyes, hair lists and skin tones it reads. Glasses, masks and
// hats follow in that order, because the plastic mask forbids the glasses and the motorcycle
// helmet forbids both.
void Rack::MakeHeadwear(int hat, int glasses, int mask) {
    using Headwear = Look::Headwear;
    const auto spectacle = [&](const char *name, Look::Glasses kind) {
        return Group{name, {{Part(name, With([&](Look &look) { look.glasses = kind; }), {Piece::Rest}), {}}}};
    };
    spectacles = Choose(glasses, "Glasses",
        {{"None", {}}, spectacle("Dark glasses", Look::Glasses::Dark),
            spectacle("Clear glasses", Look::Glasses::Clear)});
    const std::vector<Ref<RCC_MeshInfo>> allGlasses = MeshesOf(*spectacles);

    const auto masked = [&](Look::Mask kind, Color color) {
        return With([&](Look &look) { look.mask = kind, look.maskColor = color; });
    };
    const auto painted = [&](Look::Mask kind) {
        return Register(std::string("people/mask/") + (kind == Look::Mask::Grin ? "grin" : "plain"),
            [look = masked(kind, {0.97f, 0.96f, 0.93f, 1})] { return PaintFaceOnly(look); });
    };
    RCC_MeshInfo *balaclava = Part("balaclava", masked(Look::Mask::Balaclava, Dyed), {Piece::Mask});
    const auto scarf = [&](const char *name, Color color) {
        return Group{name, {{Part(name, masked(Look::Mask::Scarf, color), {Piece::Mask}), {}}}};
    };
    // The two pictures lie at 0 and 1, the numbers that Dye gets below in place of cloth patterns.
    RCC_MeshInfo *plastic = Part("plastic mask", masked(Look::Mask::Plain, Dyed), {Piece::Mask}, Sheet::Face,
        {painted(Look::Mask::Plain), painted(Look::Mask::Grin)});
    masks = Choose(mask, "Mask",
        {{"None", {}},
            {"Balaclava",
                {{balaclava, {Dye(woman ? 108 : 107, "Balaclava", catalogue::Plain, 11), TakeHair(balaclava)}}}},
            scarf("Scarf", wear::RedScarf),
            {"Plastic mask",
                {{plastic, {Dye(woman ? 113 : 109, "Mask", {0, 1}), Forbid(allGlasses, "Not over this mask")}}}},
            scarf("Black scarf", wear::BlackScarf), scarf("Blue scarf", wear::BlueScarf),
            scarf("Green scarf", wear::GreenScarf)});
    const std::vector<Ref<RCC_MeshInfo>> allMasks = MeshesOf(*masks);

    const auto worn = [&](const char *name, Headwear kind, Color color) {
        return Part(name, With([&](Look &look) { look.headwear = kind, look.headwearColor = color; }), {Piece::Rest});
    };
    // Borrowed from the first face, so the neck has a picture for each skin tone and hair colour
    // in the usual order. Their index depends on both, so neckSkin is given both choices.
    std::vector<AssetReferencePtr> faces = heads.front()->texturesAssetReference;
    RCC_MeshInfo *neck = Part("helmet neck", Plain(), {Piece::Neck}, Sheet::Face, faces);
    const Ref<RCCM_Customization> neckSkin = shelf.root.Add<RCCM_MotoHelmetNeck>([&](RCCM_MotoHelmetNeck &rule) {
        rule.skinTarget = neck;
        rule.skinTones = skinTone;
        rule.hairStyles = hair;
    });
    // The motorcycle helmet takes away heads and eyes, and with a head goes its neck, since the
    // two are cut as one part. The separate neck in the helmet's group fills that place.
    std::vector<Ref<RCC_MeshInfo>> head = heads, under = allGlasses;
    head.push_back(eyes);
    under.insert(under.end(), allMasks.begin(), allMasks.end());
    // Numbers must differ between the racks, as they share one shelf and Choice throws on a second
    // use. He takes 110 to 112 for cap, beanie and helmet, she 120 to 122, clear of her mask at
    // 113.
    const int first = woman ? 120 : 110;
    RCC_MeshInfo *cap = worn("cap", Headwear::Cap, Dyed), *beanie = worn("beanie", Headwear::Beanie, Dyed),
                 *straw = worn("straw hat", Headwear::Hat, {0.78f, 0.68f, 0.5f, 1}),
                 *helmet = worn("motorcycle helmet", Headwear::Motorcycle, Dyed);
    // Cap, beanie and straw hat swap each hair part for the one at the same index of flatHair. The
    // motorcycle helmet passes an empty list, which Replace fills up with empty references, so the
    // head goes without a substitute.
    hats = Choose(hat, "Hat",
        {{"None", {}}, {"Cap", {{cap, {Dye(first, "Cap", catalogue::Plain, 5), Replace(cap, hairParts, flatHair)}}}},
            {"Beanie", {{beanie, {Dye(first + 1, "Beanie", {PlainCloth, Striped}, 16),
                                     Replace(beanie, hairParts, flatHair)}}}},
            {"Straw hat", {{straw, {Replace(straw, hairParts, flatHair)}}}},
            {"Motorcycle helmet",
                {{helmet, {Dye(first + 2, "Helmet", {PlainCloth, Flames}, 9), Replace(helmet, head, {}),
                              TakeHair(helmet), Forbid(under, "Not under this helmet")}},
                    {neck, {neckSkin}}}}});
}

// Keeps the order of the groups, and a mesh used in two groups comes twice. A group without
// meshes, such as None, adds nothing.
std::vector<Ref<RCC_MeshInfo>> MeshesOf(const RCCM_MeshSelect &choice) {
    std::vector<Ref<RCC_MeshInfo>> all;
    for (const MeshGroup &group : choice.meshGroups)
        for (const MeshGroup::MeshInfo &info : group.meshes)
            all.push_back(info.mesh);
    return all;
}

// Works out one scale and shift from the two builds and stores it once for each of her heads,
// under that head's componentId.
void FitToHer(RCC_MeshInfo &part, const std::vector<Ref<RCC_MeshInfo>> &herHeads, bool onHead) {
    const Look his = Undyed(Build::Male), hers = Undyed(Build::Female);
    const tailor::Dressmaker him(his, true), her(hers, true);
    const float wide = her.HeadSize() / him.HeadSize();
    const Vec3 size = onHead ? Vec3(wide, her.HeadHeight() / him.HeadHeight(), wide) : One;
    const auto chin = [](const tailor::Dressmaker &who, Build build) {
        return Skeleton::Of(build).Grown({0, who.ChinHeight(), 0}, bone::Head);
    };
    const Vec3 from = onHead ? chin(him, Build::Male) : him.BadgePlace(),
               to = onHead ? chin(her, Build::Female) : her.BadgePlace();
    for (const Ref<RCC_MeshInfo> &head : herHeads) {
        MeshAdjustmentInfo fit;
        fit.adjustmentForIds = {head->componentId};
        // Scaling about the origin takes the anchor to from * size, and the shift makes up for
        // that. With heights of 1.6 and 1.5 and a scale of 0.95 it is 1.5 - 1.52 = -0.02, and 1.6
        // * 0.95 - 0.02 gives 1.5.
        fit.position = to - from * size;
        fit.scale = size;
        part.adjustments.push_back(fit);
    }
}

}
