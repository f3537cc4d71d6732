/*
 * A line that shoots out between two points and fades, started through Deploy.
 */
#pragma once

#include "core/game.h"

namespace game {

class TaserWire : public Component {
public:
    Ref<Line> lineRenderer;
    float wireSpeed = 1;

    void Deploy(Vec3 start, Vec3 end);

private:
    Routine ExtendRoutine(Vec3 start, Vec3 end);
};

}
