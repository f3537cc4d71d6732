/*
 * Poses a skeleton and turns such poses into clips. A figure keeps one turn per bone, relative to
 * its parent, and one shift for the root; places in the model are worked out from these on demand.
 * Methods that aim a limb at a place read the bones above it as they are at that moment, so hips,
 * spine and shoulders have to be set before arms and legs. `Between` and `PassThrough` mix whole
 * figures, and `Record` samples a posing function at even steps into tracks.
 */
#include "content/people/figure.h"

namespace content {

Figure::Figure(const Skeleton &skeleton) : skeleton(skeleton) {
    for (int i = 0; i < bone::Count; i++)
        turns[i] = skeleton.bones[i].turn;
}

// Walks up to the root on each call and caches nothing, so the answer reflects the latest turns.
// `shift` enters at the root and thereby carries the whole body.
Pose Figure::At(int number) const {
    const Skeleton::Bone &own = skeleton.bones[number];
    if (own.parent < 0) return {own.offset + shift, turns[number]};
    const Pose above = At(own.parent);
    return {above.position + above.rotation * own.offset, above.rotation * turns[number]};
}

Vec3 Figure::In(int bone, Vec3 point) const {
    const Pose pose = At(bone);
    // Points on the head are given in unscaled measures and enlarged here; the offsets between
    // bones are not scaled.
    return pose.position + pose.rotation * point * (bone == bone::Head ? HeadScale : 1.0f);
}

Vec3 Figure::Along(int bone, Vec3 direction) const { return At(bone).rotation * direction; }
// The turn away from the resting one: a bone left at rest gives no rotation. Clips store this
// form.
Quat Figure::Turned(int bone) const { return Inverse(skeleton.bones[bone].turn) * turns[bone]; }

// Takes a turn in the model's space and stores it relative to the parent. The parent must have its
// final turn already, or turning it later carries this bone along.
void Figure::Set(int bone, Quat inModel) {
    const int parent = skeleton.bones[bone].parent;
    turns[bone] = glm::normalize(parent < 0 ? inModel : Inverse(At(parent).rotation) * inModel);
}

void Figure::Hips(Vec3 by, Vec3 angles) {
    shift = by;
    turns[bone::Hips] = FromAngles(angles);
}

void Figure::Tilt(Quat hips) { turns[bone::Hips] = hips; }

// Shares the bend equally: 30 degrees forward become 10 in each of three bones. Their former turns
// are replaced, not added to.
void Figure::Bend(Vec3 angles) {
    const Quat third = FromAngles(angles / 3.0f);
    for (int number : {int(bone::Spine), int(bone::Chest), int(bone::UpperChest)})
        turns[number] = third;
}

void Figure::Look(Vec3 angles) {
    turns[bone::Neck] = FromAngles(angles * 0.4f);
    turns[bone::Head] = FromAngles(angles * 0.6f);
}

void Figure::Jaw(float open) { turns[bone::Jaw] = FromAngles({open * 18, 0, 0}); }

void Figure::Shrug(Side side, float up, float forward) {
    turns[bones::Shoulder(side)] = FromAngles({0, -forward * Sign(side), up * Sign(side)});
}

void Figure::Arm(Side side, float forward, float out, float elbow, float twist, Vec3 hand) {
    const float sign = Sign(side);
    static const Quat Hanging = LookRotation({0, -1, 0}, Forward);
    // Read from right to left: the arm twists about its own length, hangs down, is raised
    // sideways, then swings forwards. `sign` mirrors sideways and twist, so equal arguments give
    // symmetrical arms.
    const Quat upper =
        AngleAxis(-forward, Right) * AngleAxis(out * sign, Forward) * Hanging * AngleAxis(twist * sign, Forward);
    // Measured from the chest and not from the bone directly above, so a shrug made beforehand
    // moves the arm's root without changing where the arm points.
    Set(bones::UpperArm(side), At(bone::UpperChest).rotation * upper);
    turns[bones::LowerArm(side)] = FromAngles({-elbow, 0, 0});
    turns[bones::Hand(side)] = FromAngles(hand.x, hand.y * sign, hand.z * sign);
}

void Figure::Hand(Side side, Vec3 wrist, Vec3 fingers, Vec3 thumb, Vec3 elbow) {
    const int upper = bones::UpperArm(side), lower = bones::LowerArm(side), hand = bones::Hand(side);
    const Vec3 root = At(upper).position;
    // `elbow` is a direction as seen from the chest, with x mirrored by side. It tells which way
    // the elbow points, as a wrist's place alone leaves that open.
    elbow.x *= Sign(side);
    const Vec3 pole = root + Along(bone::UpperChest, elbow);
    const LimbTurns limb =
        ReachWithLimb(root, skeleton.bones[lower].offset, skeleton.bones[hand].offset, wrist, pole, false);
    Set(upper, limb.upper);
    Set(lower, limb.lower);
    // Half of the hand's turn about its own length happens in the forearm, as in a real one.
    const Quat wanted = LookRotation(fingers, thumb);
    Quat own = Inverse(limb.lower) * wanted;
    // Keeping w and z alone leaves the part of the turn that goes about the forearm's length. A
    // quaternion and its negative mean the same turn, so w is made positive; otherwise half of it
    // could go the long way round.
    Quat twist = glm::normalize(Quat(own.w, 0, 0, own.z));
    if (twist.w < 0) twist = -twist;
    turns[lower] = glm::normalize(turns[lower] * Slerp(NoRotation, twist, 0.5f));
    // This comes last because it is taken against the forearm as already twisted. If 80 degrees
    // were wanted, the forearm now has 40 and the hand adds the rest.
    Set(hand, wanted);
}

void Figure::Fingers(Side side, float curl, float thumb, float index) {
    const float inward = -Sign(side);
    for (int finger = 0; finger < 5; finger++) {
        // Finger 0 is the thumb and 1 the index. A negative `thumb` or `index` means that it
        // follows `curl`.
        const float amount = finger == 0 && thumb >= 0 ? thumb : finger == 1 && index >= 0 ? index : curl;
        for (int joint = 0; joint < 3; joint++) {
            static constexpr float Most[3] = {78, 95, 60}, MostOfThumb[3] = {18, 35, 45};
            // Open fingers fan out at the first joint by 3, 0, -3 and -6 degrees from the index
            // on, and close up as the curl nears 1. The thumb is left out.
            const float spread = finger && joint == 0 ? (2 - finger) * 3.0f * (1 - amount) : 0;
            turns[bones::Finger(side, finger, joint)] =
                skeleton.bones[bones::Finger(side, finger, joint)].turn *
                FromAngles(-spread, inward * amount * (finger ? Most : MostOfThumb)[joint], 0);
        }
    }
}

void Figure::Foot(Side side, Vec3 ankle, Vec3 angles, Vec3 knee) {
    // Seen from the middle of the leg; a little upwards, or a raised knee would turn over.
    if (knee == Zero) knee = FromAngles(0, angles.y, 0) * Forward + Vec3(0, 0.3f, 0);
    Ankle(side, ankle, FromAngles(angles), knee);
}

void Figure::Ankle(Side side, Vec3 ankle, Quat turn, Vec3 knee) {
    const int upper = bones::UpperLeg(side), lower = bones::LowerLeg(side), foot = bones::Foot(side);
    const Vec3 root = At(upper).position;
    const LimbTurns limb = ReachWithLimb(
        root, skeleton.bones[lower].offset, skeleton.bones[foot].offset, ankle, (root + ankle) * 0.5f + knee, true);
    Set(upper, limb.upper);
    Set(lower, limb.lower);
    Set(foot, turn);
}

void Figure::Stand(Side side, float x, float z, float yaw, float heel) {
    const Vec3 standing = skeleton.standing[bones::Foot(side)].position;
    const Vec3 toes = skeleton.standing[bones::Toes(side)].position, ball{0, toes.y - standing.y, toes.z - standing.z};
    const Vec3 angles{heel, yaw * Sign(side), 0};
    const Vec3 flat{x * Sign(side), skeleton.sole, z + standing.z};
    const Quat turned = FromAngles(0, angles.y, 0);
    // The heel lifts about the ball of the foot: the first two terms find the ball on the ground,
    // the last goes back from it to the raised ankle. With `heel` at 0 they cancel and the ankle
    // is at `flat`. `Toes` then turns by the same angle the other way, to stay level.
    Foot(side, flat + turned * ball - FromAngles(angles) * ball, angles);
    Toes(side, heel);
}

void Figure::Toes(Side side, float up) { turns[bones::Toes(side)] = FromAngles(-up, 0, 0); }

// Mixing turns alone would let feet and hands stray from the line between their two places, so the
// limbs are solved again afterwards. Neither `from` nor `to` may be this figure, as its own turns
// are overwritten first.
void Figure::Between(const Figure &from, const Figure &to, float share) {
    shift = Lerp(from.shift, to.shift, share);
    for (int i = 0; i < bone::Count; i++)
        turns[i] = Slerp(from.turns[i], to.turns[i], share);
    // Where knees and elbows point is told by the axis about which they bend.
    const auto bendsTo = [](const Figure &figure, int upper, int end, float sign) {
        const Pose root = figure.At(upper);
        const Vec3 along = Normalized(figure.At(end).position - root.position);
        return glm::cross(along, root.rotation * Right) * sign;
    };
    for (Side side : {Side::Left, Side::Right}) {
        const int leg = bones::UpperLeg(side), foot = bones::Foot(side), arm = bones::UpperArm(side),
                  hand = bones::Hand(side);
        const Pose footFrom = from.At(foot), footTo = to.At(foot), handFrom = from.At(hand), handTo = to.At(hand);
        const float step = Length(Flat(footTo.position - footFrom.position));
        // A step of 0.6 m rises 0.2 * 0.5 = 0.1 m halfway and nothing at either end; moves below
        // 0.1 m do not lift the foot.
        const Vec3 lift = Up * (0.2f * std::max(0.0f, step - 0.1f) * std::sin(share * Pi)); // steps clear the ground
        Ankle(side, Lerp(footFrom.position, footTo.position, share) + lift,
            Slerp(footFrom.rotation, footTo.rotation, share),
            Lerp(bendsTo(from, leg, foot, 1), bendsTo(to, leg, foot, 1), share));
        const Quat turn = Slerp(handFrom.rotation, handTo.rotation, share);
        // `Hand` expects the elbow relative to the chest and mirrors x itself, so both are undone
        // here beforehand.
        Vec3 elbow = Inverse(At(bone::UpperChest).rotation) *
                     Lerp(bendsTo(from, arm, hand, -1), bendsTo(to, arm, hand, -1), share);
        elbow.x *= Sign(side);
        Hand(side, Lerp(handFrom.position, handTo.position, share), turn * Forward, turn * Up, elbow);
    }
}

void PassThrough(Figure &figure, std::initializer_list<KeyPose> poses, float share) {
    const auto pose = [&](Figure &into, float at) {
        const KeyPose *next = poses.begin();
        // `poses` must not be empty and must be sorted by `at`. With keys at 0, 0.4 and 1, a place
        // of 0.55 lies between the last two, a quarter of the way. Before the first key both
        // pointers meet, and the share of 1 avoids dividing by zero.
        while (next + 1 != poses.end() && next->at <= at)
            next++;
        const KeyPose *last = next == poses.begin() ? next : next - 1;
        Figure from(figure.skeleton), to(figure.skeleton);
        last->pose(from);
        next->pose(to);
        into.Between(from, to, next == last ? 1 : Clamp01((at - last->at) / (next->at - last->at)));
    };
    share = Lerp(share, Smooth(share), 0.8f); // sets off and arrives gently
    // The middle of what was and what will be rounds the corners.
    const float around = std::min({0.09f, share, 1 - share});
    Figure before(figure.skeleton), after(figure.skeleton);
    pose(before, share - around);
    pose(after, share + around);
    figure.Between(before, after, 0.5f);
}

// Recording

std::shared_ptr<const Clip> Record(const Skeleton &skeleton, const std::string &name, float length, bool loops,
    const Posing &pose, const std::vector<int> &only) {
    constexpr float KeysPerSecond = 30;
    auto clip = std::make_shared<Clip>(name, length, loops);
    // Half a second gives 15 steps and 16 keys, since both ends are recorded. At least one step is
    // kept, so that `share` has a divisor even for a length of 0.
    const int steps = std::max(1, static_cast<int>(std::ceil(length * KeysPerSecond)));
    std::vector<Clip::Track> tracks(bone::Count);
    for (int step = 0; step <= steps; step++) {
        const float share = static_cast<float>(step) / steps, time = share * length;
        // A new figure for each key: `pose` has to set all it needs, as nothing is left from the
        // step before.
        Figure figure(skeleton);
        pose(figure, time, share);
        for (int i = 0; i < bone::Count; i++)
            tracks[i].rotations.push_back({time, figure.Turned(i)});
        tracks[bone::Hips].positions.push_back({time, figure.HipsShift()});
    }
    for (int i = 0; i < bone::Count; i++) {
        if (!only.empty() && std::find(only.begin(), only.end(), i) == only.end()) continue;
        Clip::Track &track = tracks[i];
        track.bone = i;
        auto &keys = track.rotations;
        const bool still = std::all_of(
            keys.begin(), keys.end(), [&](const auto &key) { return Nearly(key.value, keys.front().value); });
        if (still) keys.resize(1);
        // A bone at rest throughout needs no track, except the hips, whose track also carries the
        // positions. When `only` names bones, theirs are kept even at rest, so the clip still
        // holds them.
        if (still && only.empty() && i != bone::Hips && Nearly(keys.front().value, NoRotation))
            continue; // stands as it stood
        clip->tracks.push_back(std::move(track));
    }
    return clip;
}

float Wave(float share, float offset) { return std::sin((share + offset) * 2 * Pi); }

float Through(std::initializer_list<Vec2> points, float time, bool round) {
    const int count = static_cast<int>(points.size());
    const Vec2 *first = points.begin();
    // Gives neighbours beyond the ends. When round, the list repeats with x moved by whole laps:
    // of four points, index -1 is the last with 1 taken from its x. Otherwise the end points are
    // repeated.
    auto at = [&](int i) {
        if (!round) return first[std::clamp(i, 0, count - 1)];
        const int laps = static_cast<int>(std::floor(static_cast<float>(i) / count));
        return first[i - laps * count] + Vec2(laps, 0);
    };
    if (round) {
        time -= std::floor(time);
    } else {
        if (time <= first[0].x) return first[0].y;
        if (time >= first[count - 1].x) return first[count - 1].y;
    }
    // Points must be sorted by x, and within one lap if round. Starting at -1 covers times before
    // the first point: with points at 0.2 and 0.7, time 0.1 lies between -0.3 and 0.2, so `t` is
    // 0.8.
    int i = round ? -1 : 0;
    while (at(i + 1).x < time)
        i++;
    const Vec2 before = at(i - 1), from = at(i), to = at(i + 1), after = at(i + 2);
    const float span = std::max(to.x - from.x, 1e-4f), t = Clamp01((time - from.x) / span);
    auto slope = [](Vec2 a, Vec2 middle, Vec2 b) {
        if ((middle.y - a.y) * (b.y - middle.y) <= 0) return 0.0f; // a turning point: no overshooting
        return (b.y - a.y) / std::max(b.x - a.x, 1e-4f);
    };
    // Slopes are per unit of time while `t` runs from 0 to 1 over the span, hence the factor. The
    // cubic below then passes through both points with these slopes, and neighbouring pieces join
    // without a kink.
    const float out = slope(before, from, to) * span, in = slope(from, to, after) * span;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.y + (t3 - 2 * t2 + t) * out + (3 * t2 - 2 * t3) * to.y + (t3 - t2) * in;
}

}
