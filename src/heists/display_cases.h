#pragma once

#include "heists/business.h"

namespace game {

class SpecialObject;
class TheGlassBreak;

/// Glass cases that are smashed and emptied piece by piece. All panes are one mesh and all jewels another; what is
/// broken or taken is cut out of it, and both are made whole again from the untouched ones.
class DisplayCases {
public:
    std::vector<GlassData> jewelleryData;
    int selectedGlass = -1; // whose button is shown, or none
    int selectedJewel = -1; // none: the glass is whole
    int jewelsStolen = 0;

    // With the scene
    int Count() const; // of all jewels
    int Worth() const; // dollars
    void Take(SpecialObject &piece, pieces::Cases numbers);

    void Restore();
    void SetOpen(bool open); // the zones before the cases
    int FindGlass(const CustomTrigger &zone) const;
    const GlassData *NearestFull(Vec3 place) const; // with something left in it

    // The player before a case
    void Select(const CustomTrigger &zone, SceneObject &owner); // whose "OnButtonPress" is told
    void Leave();
    /// Breaks the glass or takes the jewel that the button offers, and offers the next. The jewel taken, or none.
    const JewelleryData *Press(SceneObject &owner);

    // Online, where the server says what is broken and what is taken: a bit for each, 0 for all whole
    void ShowBroken(int panes, bool burst = false);
    void ShowTaken(int jewels);
    int OfAll(int glass, int jewel) const; // the jewel's number, counted over all cases

    enum Kind : int { Pane = 1, Jewel = 2 };
    void RemoveMesh(Mesh &mesh, int kind, int glass, int jewel);

private:
    struct Holder {
        Ref<MeshRenderer> renderer;
        std::shared_ptr<Mesh> original, working; // the second is cut
        void Take(SpecialObject &piece);
        void Renew();
    };
    void TakeGlass(SpecialObject &panes);
    void Break(int glass);
    void TakeOut(int glass, int jewel);
    void ShowButton(SceneObject &owner) const;
    int NextJewel(const GlassData &glass) const;

    Holder theGlass, theJewellery;
    Ref<TheGlassBreak> glassBreak;
};

}
