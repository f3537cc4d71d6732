#include "content/people/gait.h"

namespace content {

namespace {

/// Where the ankle is, and how the foot is turned.
struct FootPlace {
    Vec3 ankle;
    float pitch; // heel up positive
    float toes;  // bent up against the foot
};

/// A foot turned about the point that touches the ground.
FootPlace OnGround(const Skeleton &skeleton, Side side, float z, float pitch) {
    const Vec3 standing = skeleton.standing[bones::Foot(side)].position;
    const Vec3 ball = skeleton.standing[bones::Toes(side)].position - standing;
    // The heel turns about its edge, the raised foot about the joint of its toes, which stay flat.
    const Vec3 pivot = pitch < 0 ? Vec3(0, -skeleton.sole, -0.045f) : Vec3(0, ball.y, ball.z);
    return {
        Vec3(0, skeleton.sole, z + standing.z) + pivot - FromAngles(pitch, 0, 0) * pivot, pitch, std::max(pitch, 0.0f)};
}

}

void Gait::Pose(Figure &figure, float share) const {
    const Skeleton &skeleton = figure.skeleton;
    const float size = skeleton.sole / 0.085f; // smaller people take the same steps with shorter legs: a little lower
    const float way = speed * cycle * onGround;

    const float step = share * 2; // two bounces in each cycle
    const float lowest =
        onGround > 0.5f ? 0.06f : onGround * 0.5f; // while both feet stand, or in the middle of a runner's step
    const float height = -drop - (1 - size) * 0.02f - bounce * std::cos((step - 2 * lowest) * 2 * Pi);
    const float left = share - onGround * 0.5f; // 0 when the left foot stands below the body
    figure.Hips({-sway * std::cos(left * 2 * Pi), height, -back},
        {lean * 0.4f, turn * std::cos(share * 2 * Pi), -tilt * std::cos(left * 2 * Pi)});
    figure.Bend({lean * 0.8f, -1.7f * turn * std::cos(share * 2 * Pi), 1.2f * tilt * std::cos(left * 2 * Pi)});
    figure.Look({-lean * 0.9f, 0.7f * turn * std::cos(share * 2 * Pi), 0});

    for (Side side : {Side::Left, Side::Right}) {
        float at = share - (side == Side::Right ? 0.5f : 0);
        at -= std::floor(at);
        FootPlace foot;
        const float front = way * ahead;
        auto stand = [&](float t) { // 0 to 1 while the foot stands
            const float z = front - way * t;
            const float down = 0.16f, off = onGround > 0.5f ? 0.58f : 0.4f;
            const float pitch = t < down  ? -strike * (1 - Smooth(t / down))
                                : t > off ? push * std::pow((t - off) / (1 - off), 1.5f)
                                          : 0;
            return OnGround(skeleton, side, z, pitch);
        };
        if (at < onGround) {
            foot = stand(at / onGround);
        } else {
            const float t = (at - onGround) / (1 - onGround), time = cycle * (1 - onGround);
            const FootPlace from = stand(1), to = stand(0);
            // Leaves and meets the ground with its speed, and comes down steeply: near the ground it does not slide.
            const float t2 = t * t, t3 = t2 * t, a = 2 * t3 - 3 * t2 + 1, b = t3 - 2 * t2 + t, c = 1 - a, d = t3 - t2;
            const float pull = -speed * time;
            foot.ankle = from.ankle * a + to.ankle * c;
            foot.ankle.z += pull * (b + d);
            const float arch = std::sin(Pi * std::pow(t, 0.8f));
            foot.ankle.y +=
                lift * arch + tuck * std::pow(std::sin(Pi * std::min(1.0f, t * 1.25f)), 2.0f) * (t < 0.8f ? 1 : 0);
            foot.pitch = Through({{0, push}, {0.22f, push * 1.15f + tuck * 90}, {0.6f, tuck * 60},
                                     {0.85f, -strike * 1.1f}, {1, -strike}},
                t);
            foot.toes = std::max(0.0f, push * (1 - t * 5));
        }
        foot.ankle.x = width * Sign(side);
        figure.Foot(side, foot.ankle, {foot.pitch, 4 * Sign(side), 0}, {0.06f * Sign(side), 0.25f, 1});
        figure.Toes(side, foot.toes);

        // Arms go against the legs: the left one is in front when the right heel comes down.
        const float ahead01 = -std::cos((side == Side::Left ? share : share + 0.5f) * 2 * Pi);
        figure.Shrug(side, 0, ahead01 * turn * 0.6f);
        figure.Arm(side, swingMiddle + swing * ahead01, out, elbow + elbowMore * (ahead01 + 1) * 0.5f,
            8 + std::max(0.0f, ahead01) * elbow * 0.25f);
        figure.Fingers(side, fist, std::max(fist, 0.7f));
    }
}

}
