#pragma once

#include "content/people/parts.h"

#include "appearance/character_generator.h"
#include "appearance/character_parts.h"
#include "appearance/mesh_rules.h"
#include "appearance/part_selectors.h"
#include "engine/assets.h"

/// How the catalogue of people's looks is put together.
namespace content::catalogue {

using namespace game;
using Look = PersonLook;
using MeshGroup = RCCM_MeshGroup;

extern const std::vector<int> Plain, Printed; // patterns in which clothes come

/// Made when somebody first wears it.
template <class Make> AssetReferencePtr Register(const std::string &address, Make make) {
    if (!Assets::Exists(address)) Assets::Register(address, std::function(std::move(make)));
    return std::make_shared<AssetReference>(AssetReference{address});
}

/// What both builds share, and one place for each rule about numbers: a choice lies where its number says.
class Shelf {
public:
    explicit Shelf(CharacterGenerator &generator);

    template <class T> T *Add(const std::string &name) { // a part, numbered
        T &part = root.AddChild(name).Add<T>();
        part.componentId = static_cast<int>(generator.components.size());
        generator.components.emplace_back(part);
        return &part;
    }

    template <class T> T &Choice(int number) {
        T &made = root.Add<T>();
        made.customizationId = number;
        auto &all = catalogue.deserializables;
        if (static_cast<int>(all.size()) <= number) all.resize(static_cast<std::size_t>(number) + 1);
        if (all[static_cast<std::size_t>(number)]) throw std::runtime_error("two choices have one number");
        all[static_cast<std::size_t>(number)] = made;
        return made;
    }

    /// One that stands already.
    template <class T> Ref<T> Shared(int number) const {
        return static_cast<T *>(catalogue.deserializables.at(static_cast<std::size_t>(number)).Get());
    }

    CharacterGenerator &generator;
    SceneObject &root;
    RCCM_Customizations &catalogue;
    RCC_TextureSet *palette;
    RCCM_Colors *colors, *hairColors;
    std::vector<AssetReferencePtr> patterns, tones, irises;
};

/// The choices of one gender.
class Rack {
public:
    Rack(Shelf &shelf, Build build) : shelf(shelf), build(build), woman(build == Build::Female) {}

    /// Cut from somebody who looks like that.
    RCC_MeshInfo *Part(const std::string &name, const Look &look, std::vector<Piece> pieces, Sheet sheet = Sheet::Cloth,
        std::vector<AssetReferencePtr> pictures = {});

    Look Plain() const { return Undyed(build); }
    template <class Change> Look With(const Change &change) const {
        Look look = Plain();
        change(look);
        return look;
    }

    /// Lets a part be dyed, and patterned when it is of cloth.
    /// Each remembers its own colour of the common list; the first is the one given here.
    Ref<RCCM_Customization> Dye(int number, const char *name, const std::vector<int> &patterns, int color = 0) {
        auto &choice = shelf.Choice<RCCM_TextureSelect>(number);
        auto &colors = shelf.root.Add<RCCM_Colors>();
        colors.textureSet = shelf.palette;
        colors.useOtherColorList = shelf.colors;
        colors.currentColor = color;
        choice.name = name;
        for (int pattern : patterns) {
            RCCM_Texture texture;
            texture.customizationId = static_cast<int>(choice.textureList.size());
            texture.shades = {pattern};
            texture.colors = colors;
            choice.textureList.push_back(texture);
        }
        return choice;
    }

    struct Group {
        std::string name;
        std::vector<MeshGroup::MeshInfo> meshes;
    };
    Ref<RCCM_MeshSelect> Choose(int number, const char *name, std::vector<Group> groups, bool ownCategory = false) {
        auto &choice = shelf.Choice<RCCM_MeshSelect>(number);
        choice.name = name;
        choice.ownCategory = ownCategory;
        for (Group &group : groups) {
            MeshGroup made;
            made.customizationId = static_cast<int>(choice.meshGroups.size());
            made.name = group.name;
            made.meshes = std::move(group.meshes);
            choice.meshGroups.push_back(std::move(made));
        }
        return choice;
    }

    /// These go, or give way to others, unless what was put on has been dropped itself.
    Ref<RCCM_Customization> Replace(const RCC_MeshInfo *worn, std::vector<Ref<RCC_MeshInfo>> what,
        std::vector<Ref<RCC_MeshInfo>> with, bool meshOnly = false) {
        with.resize(what.size());
        return shelf.root.Add<RCCM_MeshReplace>([&](RCCM_MeshReplace &rule) {
            rule.toReplace = std::move(what);
            rule.replaceWith = std::move(with);
            rule.haveMeshCondition = {const_cast<RCC_MeshInfo *>(worn)};
            rule.addressableOnly = meshOnly;
        });
    }
    Ref<RCCM_Customization> TakeHair(const RCC_MeshInfo *worn) {
        std::vector<Ref<RCC_MeshInfo>> all = hairParts;
        all.insert(all.end(), flatHair.begin(), flatHair.end());
        all.insert(all.end(), helmetHair.begin(), helmetHair.end());
        return Replace(worn, all, {});
    }
    Ref<RCCM_Customization> Forbid(std::vector<Ref<RCC_MeshInfo>> what, const char *message) {
        return shelf.root.Add<RCCM_Incompatibilities>([&](RCCM_Incompatibilities &rule) {
            rule.incompatibleMeshes = std::move(what);
            rule.message = message;
        });
    }

    void MakeHead(int faceNumber, int hairNumber, int skinNumber, int beardNumber, const Ref<RCCM_Customization> &eyes);
    void MakeHeadwear(int hat, int glasses, int mask);
    RCC_MeshInfo *Trousers(const char *name, Look look, std::vector<Piece> pieces = {Piece::Legs});
    Ref<RCCM_MeshSelect> Hands(int number);
    Ref<RCCM_MeshSelect> Vests(int number);
    MeshGroup::MeshInfo Boots(const char *name, Look look);
    MeshGroup::MeshInfo Shoes(const char *name, Color color);

    Shelf &shelf;
    const Build build;
    const bool woman;
    Ref<RCCM_FaceSelect> face;
    Ref<RCCM_HairStyleSelect> hair;
    Ref<RCCM_SkinToneSelect> skinTone;
    std::vector<Ref<RCC_MeshInfo>> heads, hairParts, flatHair, helmetHair, trousers, bootedTrousers, skin;
    RCC_MeshInfo *eyes = nullptr;
    Ref<RCCM_MeshSelect> hats, spectacles, masks;
};

std::vector<Ref<RCC_MeshInfo>> MeshesOf(const RCCM_MeshSelect &choice);

/// Moves a cap or badge, which is cut for him, to where hers sits.
void FitToHer(RCC_MeshInfo &part, const std::vector<Ref<RCC_MeshInfo>> &herHeads, bool onHead);

RCCM_Outfit Outfit(
    int id, Team team, const char *name, std::vector<Ref<RCCM_MeshSelect>> collections, bool hidden = false);

struct Service { // caps and badges of both genders
    Ref<RCCM_MeshSelect> caps, badges;
};

/// The numbers of what cops choose from.
struct ServiceNumbers {
    int uniform, shoes, fbi, guard, swat, helmet, helmetPicture, boots;
};

std::vector<RCCM_Outfit> ServiceOutfits(Rack &rack, const Service &service, const ServiceNumbers &numbers,
    const Ref<RCCM_MeshSelect> &vests, const Ref<RCCM_MeshSelect> &hands);

}
