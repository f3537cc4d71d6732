/*
 * Builds one person part after part, beginning with the trunk, and adds details only when near.
 */
#include "content/people/dressmaker.h"

namespace content {

namespace tailor {

std::shared_ptr<Mesh> Dressmaker::Make() {
    Trunk();
    for (Side side : {Side::Left, Side::Right}) {
        Arm(side);
        Leg(side);
    }
    Head();
    Hairdo();
    Hat();
    if (near) Details();
    return make.Finish();
}

}

}
