/*
 * Turns a role and a random generator into a finished PersonLook. Body traits such as weight,
 * skin, hair and beard are drawn first, and then the role picks a dressing function that fills in
 * clothes, headwear, masks and lettering. Each dressing function writes straight into the look it
 * is given and sets only what its outfit needs, so everything else keeps the defaults of a fresh
 * PersonLook. Two roles borrow another role's outfit and then overwrite parts of it, which makes
 * the order of those assignments matter. All chance comes from the caller's generator, so a draw
 * added or moved changes what the later draws yield.
 */
#include "content/people/look.h"

namespace content {

namespace {

using Look = PersonLook;

// Hair and eye colours are kept with the skin they go with, so drawing them from one entry never
// mixes tones across entries. The array sizes are repeated as the bounds 3 and 2 where LookOf
// draws an index, and must change together with them.
struct Complexion {
    Color skin, hair[3], eyes[2];
};

// Built on the first call and kept until the program ends, so references into the list stay valid.
// The entries run from light to dark skin, and LookOf draws among them with equal weight; a new
// entry is picked up through size().
const std::vector<Complexion> &Complexions() {
    static const std::vector<Complexion> all = {
        {{0.93f, 0.75f, 0.64f}, {{0.55f, 0.38f, 0.18f}, {0.3f, 0.18f, 0.09f}, {0.58f, 0.25f, 0.1f}},
            {{0.28f, 0.45f, 0.6f}, {0.35f, 0.45f, 0.3f}}},
        {{0.88f, 0.68f, 0.55f}, {{0.24f, 0.15f, 0.08f}, {0.12f, 0.08f, 0.06f}, {0.62f, 0.47f, 0.26f}},
            {{0.35f, 0.23f, 0.12f}, {0.3f, 0.42f, 0.5f}}},
        {{0.8f, 0.59f, 0.43f}, {{0.09f, 0.065f, 0.055f}, {0.14f, 0.09f, 0.06f}, {0.2f, 0.12f, 0.07f}},
            {{0.26f, 0.16f, 0.09f}, {0.3f, 0.2f, 0.1f}}},
        {{0.66f, 0.45f, 0.31f}, {{0.07f, 0.055f, 0.05f}, {0.1f, 0.07f, 0.05f}, {0.06f, 0.05f, 0.05f}},
            {{0.2f, 0.12f, 0.07f}, {0.24f, 0.15f, 0.08f}}},
        {{0.47f, 0.31f, 0.21f}, {{0.05f, 0.045f, 0.045f}, {0.07f, 0.055f, 0.05f}, {0.05f, 0.045f, 0.045f}},
            {{0.16f, 0.1f, 0.06f}, {0.2f, 0.12f, 0.07f}}},
        {{0.35f, 0.225f, 0.155f}, {{0.045f, 0.04f, 0.04f}, {0.045f, 0.04f, 0.04f}, {0.05f, 0.045f, 0.045f}},
            {{0.13f, 0.08f, 0.05f}, {0.16f, 0.1f, 0.06f}}}};
    return all;
}

// Picks one element by a random index. The list must not be empty, as there would be no element to
// index. Repeating a value makes it likelier: one that stands twice among six comes up in a third
// of the draws. The result is returned by value because the list's storage ends with the calling
// expression. Colours need Any<Color> spelled out, since T can't be deduced from nested braces.
template <class T> T Any(Random &random, std::initializer_list<T> of) {
    return of.begin()[random.Below(static_cast<int>(of.size()))];
}

// Takes off only what covers head and face; clothes and the colours of the removed things stay as
// they were.
void Undress(Look &look) {
    look.headwear = Look::Headwear::None;
    look.mask = Look::Mask::None;
    look.glasses = Look::Glasses::None;
}

// Draws a palette first and then an outfit that uses it. The colours are drawn even when the
// outfit replaces them, as the suit does with collar and shoes, so the same palette draws come
// before the switch whichever outfit follows.
void DressCivilian(Look &look, Random &random) {
    const bool woman = look.build == Build::Female;
    const Color bright =
        Any<Color>(random, {{0.78f, 0.22f, 0.2f}, {0.16f, 0.42f, 0.62f}, {0.92f, 0.9f, 0.86f}, {0.93f, 0.72f, 0.25f},
                               {0.24f, 0.52f, 0.36f}, {0.55f, 0.62f, 0.68f}, {0.86f, 0.5f, 0.42f}, {0.38f, 0.3f, 0.5f},
                               {0.2f, 0.22f, 0.26f}, {0.45f, 0.68f, 0.7f}, {0.87f, 0.62f, 0.7f}});
    const Color calm = Any<Color>(random, {{0.16f, 0.17f, 0.2f}, {0.32f, 0.28f, 0.24f}, {0.2f, 0.25f, 0.36f},
                                              {0.45f, 0.42f, 0.38f}, {0.62f, 0.55f, 0.43f}, {0.28f, 0.32f, 0.28f}});
    const Color jeans =
        Any<Color>(random, {{0.2f, 0.27f, 0.42f}, {0.3f, 0.4f, 0.56f}, {0.13f, 0.16f, 0.24f}, {0.12f, 0.12f, 0.13f}});
    look.underColor = Any<Color>(random, {{0.93f, 0.93f, 0.92f}, {0.2f, 0.2f, 0.22f}, {0.8f, 0.8f, 0.74f}});
    // Bright top, jeans and drawn shoes are the starting point; the cases below change only what
    // differs from it.
    look.topColor = bright;
    look.legs = Look::Legs::Jeans;
    look.legsColor = jeans;
    look.shoes = Any<Color>(random,
        {{0.9f, 0.9f, 0.88f}, {0.12f, 0.11f, 0.11f}, {0.35f, 0.2f, 0.11f}, {0.7f, 0.2f, 0.18f}, {0.25f, 0.32f, 0.42f}});
    // Women draw from 0 to 7 and men from 0 to 8, so the last case, a shirt without a belt, is for
    // men alone.
    switch (random.Below(woman ? 8 : 9)) {
    case 0:
        look.top = Look::Top::TShirt;
        break;
    case 1:
        look.top = Look::Top::Hoodie;
        break;
    case 2:
        look.top = Look::Top::Pullover;
        break;
    case 3:
        look.top = Look::Top::Jacket;
        // The bright colour moves to the collar, so it still shows under a calm jacket.
        look.topColor = calm;
        look.underColor = bright;
        break;
    case 4:
        look.top = woman ? Look::Top::Blouse : Look::Top::Shirt;
        look.legs = Look::Legs::Trousers;
        look.legsColor = calm;
        break;
    case 5: // to the office
        look.top = Look::Top::Suit;
        // Darkened before the legs copy it below, so both halves of the suit match: a calm red of
        // 0.45 becomes 0.36 on jacket and legs alike.
        look.topColor = calm * 0.8f;
        look.legs = woman && random.Chance(0.5f) ? Look::Legs::Skirt : Look::Legs::Trousers;
        look.legsColor = look.topColor;
        look.underColor = {0.93f, 0.94f, 0.95f};
        look.tie = !woman;
        look.shoes = {0.09f, 0.07f, 0.06f};
        break;
    case 6: // a warm day
        look.top = woman ? Look::Top::Vest : Look::Top::TShirt;
        look.legs = woman ? Look::Legs::Skirt : Look::Legs::Shorts;
        look.legsColor = woman ? Any<Color>(random, {{0.85f, 0.8f, 0.7f}, {0.25f, 0.3f, 0.5f}, {0.7f, 0.25f, 0.3f}})
                               : Any<Color>(random, {{0.7f, 0.63f, 0.5f}, {0.25f, 0.3f, 0.36f}});
        break;
    case 7: // sport
        look.top = Look::Top::Vest;
        look.legs = Look::Legs::Shorts;
        look.legsColor = {0.12f, 0.13f, 0.16f};
        look.shoes = {0.95f, 0.45f, 0.2f};
        break;
    case 8:
        look.top = Look::Top::Shirt;
        look.belt = false;
        break;
    }
    if (random.Chance(0.14f)) {
        look.headwear = woman ? Look::Headwear::Hat
                              : Any(random, {Look::Headwear::Cap, Look::Headwear::Beanie, Look::Headwear::Hat});
        // Hats have one fixed colour of their own, while caps and beanies take the calm tone of
        // the palette.
        look.headwearColor = look.headwear == Look::Headwear::Hat ? Color{0.75f, 0.65f, 0.48f} : calm;
    }
    // Two draws in a row: 22 in 100 wear glasses, split evenly, so about 11 in 100 have dark ones.
    if (random.Chance(0.22f)) look.glasses = random.Chance(0.5f) ? Look::Glasses::Clear : Look::Glasses::Dark;
}

// The colours are fixed so that officers look alike; only cap and dark glasses vary. The cap's
// colour is set even when no cap is worn, which has no bearing on the headwear chosen.
void DressPolice(Look &look, Random &random) {
    look.top = Look::Top::Uniform;
    look.topColor = {0.13f, 0.18f, 0.36f};
    look.legs = Look::Legs::Trousers;
    look.legsColor = {0.07f, 0.085f, 0.15f};
    look.shoes = {0.05f, 0.05f, 0.055f};
    look.headwear = random.Chance(0.75f) ? Look::Headwear::PeakedCap : Look::Headwear::None;
    look.headwearColor = {0.09f, 0.12f, 0.26f};
    look.glasses = random.Chance(0.3f) ? Look::Glasses::Dark : Look::Glasses::None;
    look.badge = true;
    look.tie = true;
    look.lettering = "POLICE";
}

// Needs no generator: the outfit is the same for everybody, and differences come only from the
// body drawn in LookOf.
void DressSwat(Look &look) {
    look.top = Look::Top::Jacket;
    look.topColor = look.underColor = {0.15f, 0.17f, 0.17f};
    look.legs = Look::Legs::Cargo;
    look.legsColor = {0.13f, 0.15f, 0.15f};
    look.boots = look.gloves = true;
    look.shoes = {0.05f, 0.05f, 0.05f};
    look.headwear = Look::Headwear::Helmet;
    look.headwearColor = {0.1f, 0.11f, 0.11f};
    look.mask = Look::Mask::Balaclava;
    look.maskColor = {0.07f, 0.075f, 0.08f};
    look.armour = Look::Armour::Heavy;
    look.armourColor = {0.075f, 0.085f, 0.08f};
    look.lettering = "SWAT";
}

// The vest goes over a shirt and tie, and a cap, if worn, has the same dark blue as the vest.
void DressFbi(Look &look, Random &random) {
    look.top = Look::Top::Shirt;
    look.topColor = {0.8f, 0.84f, 0.9f};
    look.tie = true;
    look.legs = Look::Legs::Trousers;
    look.legsColor = {0.1f, 0.11f, 0.14f};
    look.shoes = {0.06f, 0.05f, 0.05f};
    look.armour = Look::Armour::Vest;
    look.armourColor = {0.07f, 0.1f, 0.22f};
    look.lettering = "FBI";
    look.glasses = random.Chance(0.5f) ? Look::Glasses::Dark : Look::Glasses::None;
    look.headwear = random.Chance(0.35f) ? Look::Headwear::Cap : Look::Headwear::None;
    look.headwearColor = {0.07f, 0.1f, 0.22f};
}

void DressGuard(Look &look, Random &random) {
    look.top = Look::Top::Uniform;
    look.topColor = {0.84f, 0.83f, 0.76f};
    look.legs = Look::Legs::Trousers;
    look.legsColor = {0.12f, 0.12f, 0.13f};
    look.shoes = {0.05f, 0.05f, 0.05f};
    look.headwear = random.Chance(0.6f) ? Look::Headwear::Cap : Look::Headwear::None;
    look.headwearColor = {0.1f, 0.1f, 0.11f};
    look.badge = look.tie = true;
    look.lettering = "GUARD";
}

// The top is drawn first because the headwear depends on it: a hoodie always has its hood up, and
// other tops draw between nothing, a beanie and a cap.
void DressGangster(Look &look, Random &random) {
    look.top = Any(random, {Look::Top::Hoodie, Look::Top::Vest, Look::Top::Jacket, Look::Top::TShirt});
    look.topColor = Any<Color>(random, {{0.5f, 0.1f, 0.11f}, {0.13f, 0.12f, 0.14f}, {0.35f, 0.33f, 0.3f}});
    look.underColor = {0.9f, 0.9f, 0.88f};
    look.legs = Any(random, {Look::Legs::Jeans, Look::Legs::Cargo});
    look.legsColor = {0.15f, 0.17f, 0.23f};
    look.shoes = {0.88f, 0.87f, 0.85f};
    look.headwear = look.top == Look::Top::Hoodie
                        ? Look::Headwear::Hood
                        : Any(random, {Look::Headwear::None, Look::Headwear::Beanie, Look::Headwear::Cap});
    // A hood follows its hoodie, slightly darker: a red of 0.5 gives 0.475. Other headwear gets
    // the fixed red.
    look.headwearColor = look.top == Look::Top::Hoodie ? look.topColor * 0.95f : Color{0.5f, 0.1f, 0.11f};
    look.mask = Look::Mask::Scarf;
    look.maskColor = {0.6f, 0.1f, 0.12f};
}

// Also the base for the gunman, who overwrites part of it, so a change here can show on both
// roles.
void DressRobber(Look &look, Random &random) {
    look.top = Any(random, {Look::Top::Pullover, Look::Top::Jacket, Look::Top::Hoodie});
    look.topColor = Any<Color>(random, {{0.14f, 0.13f, 0.14f}, {0.24f, 0.2f, 0.17f}, {0.2f, 0.24f, 0.22f}});
    look.underColor = {0.55f, 0.16f, 0.14f};
    look.legs = Look::Legs::Jeans;
    look.legsColor = {0.16f, 0.17f, 0.2f};
    look.shoes = {0.1f, 0.09f, 0.09f};
    look.gloves = true;
    look.armourColor = {0.09f, 0.08f, 0.08f};
    look.mask = Any(random, {Look::Mask::Balaclava, Look::Mask::Plain, Look::Mask::Grin});
    // Cloth is dark, while the two plastic faces share one pale colour.
    look.maskColor = look.mask == Look::Mask::Balaclava ? Color{0.1f, 0.095f, 0.1f} : Color{0.93f, 0.91f, 0.86f};
    if (look.top == Look::Top::Hoodie) {
        look.headwear = Look::Headwear::Hood;
        look.headwearColor = look.topColor * 0.95f;
    }
}

}

// Chooses the build by role and leaves the rest to the other overload: half of civilians and
// clerks are women, none of the Swat and Gunman roles, and a fifth of the others. Callers who pass
// a build themselves bypass these shares.
PersonLook LookOf(PersonRole role, Random &random) {
    const float women = role == PersonRole::Civilian || role == PersonRole::Clerk ? 0.5f
                        : role == PersonRole::Swat || role == PersonRole::Gunman  ? 0
                                                                                  : 0.2f;
    return LookOf(role, random.Chance(women) ? Build::Female : Build::Male, random);
}

// Draws the body before the clothes, since the dressing functions read the build.
PersonLook LookOf(PersonRole role, Build build, Random &random) {
    Look look;
    look.build = build;
    const bool woman = build == Build::Female,
               fit = role != PersonRole::Civilian && role != PersonRole::Clerk && role != PersonRole::Guard;
    // The product of two draws pulls weights towards the middle while still allowing the extremes:
    // 1 times 0.3 gives 0.3, and -0.8 times 0.5 gives -0.4. Fit roles stay between -0.3 and 0.25.
    look.weight = fit ? random.Real(-0.3f, 0.25f) : random.Real(-0.8f, 1) * random.Real(0.3f, 1);
    const Complexion &complexion = Complexions()[random.Below(static_cast<int>(Complexions().size()))];
    look.skin = complexion.skin * random.Real(0.96f, 1.03f);
    // Brightness varies a little from person to person, but alpha must stay at 1 whatever the
    // scaling did to it.
    look.skin.a = 1;
    look.hairColor = complexion.hair[random.Below(3)];
    look.eyes = complexion.eyes[random.Below(2)];
    look.old = !fit && random.Chance(0.18f);
    // Goes four fifths of the way to grey, so a trace of the former colour remains: 0.05 becomes
    // 0.586.
    if (look.old) look.hairColor = Lerp(look.hairColor, {0.72f, 0.72f, 0.72f}, 0.8f);
    if (woman) {
        look.hair = fit ? Any(random, {Look::Hair::Tail, Look::Hair::Bun, Look::Hair::Bob})
                        : Any(random, {Look::Hair::Long, Look::Hair::Long, Look::Hair::Tail, Look::Hair::Bob,
                                          Look::Hair::Bun, Look::Hair::Curly});
    } else {
        look.hair = fit ? Any(random, {Look::Hair::Short, Look::Hair::Stubbly, Look::Hair::Parted})
                        : Any(random, {Look::Hair::Short, Look::Hair::Short, Look::Hair::Parted, Look::Hair::Parted,
                                          Look::Hair::Curly, Look::Hair::Stubbly, Look::Hair::None});
        // Three of the eight entries are None, so 3 in 8 men are shaven. Women never get here and
        // keep the default, None.
        look.beard =
            Any(random, {Look::Beard::None, Look::Beard::None, Look::Beard::None, Look::Beard::Stubble,
                            Look::Beard::Stubble, Look::Beard::Moustache, Look::Beard::Goatee, Look::Beard::Full});
    }
    // Must come after the general choice of hair, which it replaces.
    if (role == PersonRole::Gangster && !woman && random.Chance(0.3f)) look.hair = Look::Hair::Crest;

    switch (role) {
    case PersonRole::Civilian:
        DressCivilian(look, random);
        break;
    case PersonRole::Clerk:
        DressCivilian(look, random);
        // Removes any hat or glasses the civilian outfit drew. Shoes, belt and collar colour
        // survive from it, so clerks still differ, while the lines below fix top, legs and tie.
        Undress(look);
        look.top = woman ? Look::Top::Blouse : Look::Top::Shirt;
        look.topColor = {0.86f, 0.9f, 0.94f};
        look.legs = woman ? Look::Legs::Skirt : Look::Legs::Trousers;
        look.legsColor = {0.17f, 0.18f, 0.23f};
        look.tie = !woman;
        break;
    case PersonRole::Police:
        DressPolice(look, random);
        break;
    case PersonRole::Swat:
        DressSwat(look);
        break;
    case PersonRole::Fbi:
        DressFbi(look, random);
        break;
    case PersonRole::Guard:
        DressGuard(look, random);
        break;
    case PersonRole::Gangster:
        DressGangster(look, random);
        break;
    case PersonRole::Robber:
        DressRobber(look, random);
        break;
    case PersonRole::Gunman:
        DressRobber(look, random);
        // These lines must follow DressRobber, which may have drawn a plastic mask or put up a
        // hood. Gloves, shoes and the colours of top and collar stay the robber's.
        look.mask = Look::Mask::Balaclava;
        look.maskColor = {0.1f, 0.095f, 0.1f};
        look.headwear = Look::Headwear::None;
        look.top = Look::Top::Jacket;
        look.armour = Look::Armour::Heavy;
        look.armourColor = {0.3f, 0.26f, 0.18f};
        look.legs = Look::Legs::Cargo;
        look.legsColor = {0.26f, 0.25f, 0.2f};
        look.boots = true;
        break;
    }
    return look;
}

}
