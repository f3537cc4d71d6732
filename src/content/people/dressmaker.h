#pragma once

#include "content/people/tailor.h"

namespace content::tailor {

/// The trunk's outline at a height: half its width, how far it reaches ahead and behind, and where its middle lies.
struct Level {
    float y, half, front, back, z;
};

/// Hair or a hat that covers the head from a line round it.
struct ShellShape {
    float front, temple, ear, nape; // where its edge runs, as h
    float thick, top;               // metres off the head at the edge's end and on the crown
    float quiff = 0, parted = 0;    // metres more above the forehead, and on one side than on the other
};

/// Makes one person's body, in its near or its far form. Measures are those of a man of 1.82 m; `Measures` fits them.
class Dressmaker {
public:
    Dressmaker(const PersonLook &look, bool near)
        : look(look), make(look, near), measures(make.skeleton), near(near), woman(look.build == Build::Female) {}

    std::shared_ptr<Mesh> Make();

    // Once made, parts can be cut from it. Some only exist as parts: eyes, masks that are pulled over a face, helmets.
    void MakeShells();
    std::shared_ptr<Mesh> Cut(const std::vector<Piece> &pieces) { return make.Finish(pieces); }

    // Where others fit theirs. Heads: `h` runs from the chin (0) to the crown (1)
    float ChinHeight() const { return measures.Height(1.546f); }
    float HeadHeight() const { return make.skeleton.height - ChinHeight(); }
    float HeadSize() const { return woman ? 1.14f : 1.16f; } // across; the shapes of heads and hats are for 1
    Vec3 BadgePlace() const;

private:
    // Trunk
    Bones OnTrunk(Vec3 p) const;
    std::vector<Level> TrunkLevels() const;
    Level At(const std::vector<Level> &levels, float y) const;
    /// A point on the clothed trunk; angle 0 is the front, 90 the right side.
    Vec3 OnSurface(const std::vector<Level> &levels, float y, float angle, float off) const;
    Ring RingAt(const Level &level, float off, Color color, bool coarse = true) const;
    float ClothOff() const;
    float Slack(float y) const; // how much further off hems are, clear of trousers and thighs
    bool Tucked() const;
    bool Long() const { return look.top == Top::Jacket || look.top == Top::Suit || look.top == Top::Hoodie; }
    int TrunkSides() const { return near ? 12 : 6; }
    void Trunk();
    void Coat(float hem, float off);
    void Collar();
    void Skirt();

    // Arms
    /// Notes where a sleeve begins: the vertex at a column (ahead, in the middle, behind) and a row (from below).
    void Armhole(Side side, const std::function<int(int column, int row)> &vertex);
    void Arm(Side side);
    void Hand(Side side, const Pose &hand, Color skin);

    // Legs
    void Seat();
    void Leg(Side side);
    void Shoe(Side side, Vec3 ankle);

    // Head
    Vec3 OnHead(float h, float angle, float off = 0, bool features = true) const;
    /// How far the face stands out at a place.
    float Feature(float x, float h) const;
    /// On the picture.
    Vec2 FacePlace(Vec3 p, float angle) const;
    Bones OnFace(Vec3 p) const;
    void Head();
    Color FarFace(Vec3 p) const;

    // Hair and hats: a second skin from a line round the head up to the crown
    void Shell(const ShellShape &shape, Color color, float uneven = 0, float strands = 0);
    Bones Hanging(Vec3 p) const;
    /// Hair that falls behind the head and the neck.
    void Curtain(float low, float wide, Color color);
    /// From the forehead over the crown to the nape.
    void Crest(Color color);
    void Hairdo();
    void Hat();

    // Shells, which follow the face at some distance. The upper edge may lie lower at the nape
    void Over(const std::vector<float> &rows, const std::vector<float> &columns,
        const std::function<float(float, float)> &off, const std::function<bool(float, float)> &hole,
        const std::function<Color(float, float)> &color, float nape = 0);
    void Around(const std::vector<Vec2> &neck, Color color); // height and radius
    void Eyes();
    void FarSigns();
    void MaskShell();
    void ScarfEnds();
    void Helmet();
    void Ball(Vec3 centre, Vec3 half, Color color, const Bones &bones);
    void Peak(float length, float h, Color color);

    // What lies on the clothes
    /// A patch that follows the trunk between two heights; its edges may run slanted.
    void Patch(float lowY, float highY, Vec2 lowAngles, Vec2 highAngles, float off, Color color, int across,
        Vec2 placeLow = WhitePlace, Vec2 placeHigh = WhitePlace);
    void Details();
    void Letters(float off);
    void Vest();
    void Spectacles();

    const PersonLook &look;
    Maker make;
    Measures measures;
    const bool near, woman;
    std::vector<Level> trunk;
    std::array<std::vector<int>, 2> armholes; // vertices round them, as an arm's rings have theirs
    std::vector<int> seat; // vertices round the hips, and the one between the legs, that trousers' legs hang from
};

}
