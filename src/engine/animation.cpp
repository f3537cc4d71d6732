/*
 * Plays state machines of clips on the bones and objects of an animator. A plan is made ready once
 * and shared by its animators, while each of them keeps its own parameters, times and buffers. A
 * step moves the layers' times on and takes the ways whose conditions hold; then the layers are
 * sampled from first to last and written relative to the pose in which the objects were found.
 * Goals for hands and feet come on top of that. Messages that the clips passed are sent at the
 * end, since a receiver may change the plan or remove the object.
 */
#include "engine/animation.h"

#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/lifecycle.h"
#include "engine/log.h"

namespace engine {

// Clips

static Clip::Track &TrackOf(Clip &clip, int bone, const std::string &object) {
    for (Clip::Track &track : clip.tracks) {
        if (track.bone == bone && track.object == object) return track;
    }
    // The returned reference holds until the next track is added, as the vector may then move its
    // contents.
    clip.tracks.push_back({bone, object, {}, {}, {}});
    return clip.tracks.back();
}

// Keys are appended and not sorted. They must come in rising order of time, because `ValueAt`
// walks them from the front.
Clip &Clip::Turn(int bone, float time, Vec3 degrees) {
    TrackOf(*this, bone, {}).rotations.push_back({time, FromAngles(degrees)});
    return *this;
}

Clip &Clip::Shift(int bone, float time, Vec3 metres) {
    TrackOf(*this, bone, {}).positions.push_back({time, metres});
    return *this;
}

// Bone -1 marks a track that belongs to an object found by name.
Clip &Clip::Turn(const std::string &object, float time, Vec3 degrees) {
    TrackOf(*this, -1, object).rotations.push_back({time, FromAngles(degrees)});
    return *this;
}

Clip &Clip::Shift(const std::string &object, float time, Vec3 metres) {
    TrackOf(*this, -1, object).positions.push_back({time, metres});
    return *this;
}

AnimatorPlan::State &AnimatorPlan::AddState(
    int layer, std::string name, std::shared_ptr<const Clip> clip, float speed) {
    // Layers below the asked one are made along with it. One that stays without states is passed
    // over when the plan plays.
    if (static_cast<int>(layers.size()) <= layer) layers.resize(layer + 1);
    State state;
    state.name = std::move(name);
    state.clip = std::move(clip);
    state.speed = speed;
    layers[layer].states.push_back(std::move(state));
    // Good until the next state is added to this layer, which may move the states.
    return layers[layer].states.back();
}

// Plans made ready to play: names become numbers, and clips become rows of poses at even distances.

namespace {

constexpr float RowsPerSecond = 30;

// The cheap blend: between neighbours it differs from the exact one by far less than can be seen.
Quat Mix(const Quat &from, const Quat &to, float t) {
    // A quaternion and its negative are the same turn. Changing the sign when the two point apart
    // makes the blend take the shorter way round.
    float sign = from.w * to.w + from.x * to.x + from.y * to.y + from.z * to.z < 0 ? -t : t;
    float rest = 1 - t;
    float w = from.w * rest + to.w * sign, x = from.x * rest + to.x * sign, y = from.y * rest + to.y * sign,
          z = from.z * rest + to.z * sign;
    float length = std::sqrt(w * w + x * x + y * y + z * z);
    // Guards the division. Two unit quaternions on the same side do not shrink below about 0.7, so
    // this catches inputs that are themselves close to zero.
    if (length < 1e-6f) return to;
    float scale = 1 / length;
    return {w * scale, x * scale, y * scale, z * scale};
}

// Two overloads of one name, so that the templates below can blend turns and vectors alike.
Vec3 MixValue(const Vec3 &from, const Vec3 &to, float t) { return from + (to - from) * t; }
Quat MixValue(const Quat &from, const Quat &to, float t) { return Mix(from, to, t); }

template <class Value> Value ValueAt(const std::vector<Clip::Key<Value>> &keys, float time) {
    // There must be at least one key. Before the first and after the last key their values simply
    // hold.
    if (time <= keys.front().time) return keys.front().value;
    for (std::size_t i = 1; i < keys.size(); i++) {
        // Two keys at one time make a jump: up to and at that time the earlier one counts, just
        // after it the later one.
        if (time > keys[i].time) continue;
        float span = keys[i].time - keys[i - 1].time;
        // With keys at 0 and 2 seconds, the time 0.5 gives a share of 0.25.
        return span > 0 ? MixValue(keys[i - 1].value, keys[i].value, (time - keys[i - 1].time) / span) : keys[i].value;
    }
    return keys.back().value;
}

/// One kind of value for some of the slots, row after row.
template <class Value> struct Rows {
    // Column i of every row belongs to `slots[i]`, so `values` has rows times columns entries.
    std::vector<std::uint16_t> slots;
    std::vector<Value> values;

    // A track without keys gets no column, and the clip then leaves that value of the slot alone.
    // Both ends of the clip are sampled: with 31 rows over 1 second, row 15 stands at 0.5 seconds.
    void Add(int slot, const std::vector<Clip::Key<Value>> &keys, int rows, float length) {
        if (keys.empty()) return;
        slots.push_back(static_cast<std::uint16_t>(slot));
        for (int row = 0; row < rows; row++)
            raw.push_back(ValueAt(keys, rows > 1 ? length * row / (rows - 1) : 0));
    }
    // Turns the order round, so that playing reads whole rows that lie together: two slots with
    // three rows go from a0 a1 a2 b0 b1 b2 to a0 b0 a1 b1 a2 b2. To be called once, after the last
    // `Add`, because it empties `raw`.
    void Finish(int rows) {
        values.resize(raw.size());
        for (std::size_t i = 0; i < slots.size(); i++) {
            for (int row = 0; row < rows; row++)
                values[row * slots.size() + i] = raw[i * rows + row];
        }
        raw.clear();
        raw.shrink_to_fit();
    }

private:
    std::vector<Value> raw; // slot after slot, while being filled
};

// A clip that stands still has a single row; `length` is in seconds and above 0.
struct ReadyClip {
    float length = 1;
    bool loops = true;
    int rows = 1;
    Rows<Quat> rotations;
    Rows<Vec3> positions, scales;
    std::vector<std::pair<float, std::string>> messages;
};

struct ReadyCondition {
    int parameter;
    AnimatorPlan::Condition::Test test;
    float value;
};

struct ReadyWay {
    int to;
    std::vector<ReadyCondition> conditions;
    float fade, exitTime;
    bool eachLoop;
    // One of the conditions is a trigger. `FindWay` lets such a way begin its own state anew.
    bool triggered = false;

    // Such a way can open just because time passes, so it must be tested in each step even when no
    // parameter has changed. An exit time below 0 means there is none.
    bool Waits() const { return exitTime >= 0 || eachLoop; }
};

// `source` points into the `AnimatorPlan` and `clip` into `ReadyPlan::clips`. The plan must
// therefore outlive this, and its states must not move once it is ready. `clip` is null for a
// state without one, and `speedParameter` is -1 when no parameter sets the speed.
struct ReadyState {
    const AnimatorPlan::State *source;
    const ReadyClip *clip;
    int speedParameter;
    std::vector<ReadyWay> ways;
};

struct ReadyLayer {
    std::vector<ReadyState> states;
    std::vector<ReadyWay> anyState;
    bool anyWaits;           // one of those opens with time, not by a parameter alone
    std::vector<bool> slots; // which ones it moves; empty: all
    bool additive;
};

// What all animators with the same plan share. A slot is one bone or object that some clip moves;
// slots are numbered across all layers, so that poses of different layers fit on each other.
struct ReadyPlan {
    std::vector<ReadyLayer> layers;
    std::vector<std::string> parameters;
    std::vector<float> firstValues;
    std::vector<bool> opens;          // whether any way asks for the parameter
    std::vector<int> bones;           // of each slot, or -1
    std::vector<std::string> objects; // of each slot without a bone
    std::vector<std::unique_ptr<ReadyClip>> clips;

    int Parameter(const std::string &name) const {
        for (std::size_t i = 0; i < parameters.size(); i++) {
            if (parameters[i] == name) return static_cast<int>(i);
        }
        return -1;
    }
    // Finds the slot or appends it. `bones` and `objects` grow together, and a slot's number is
    // its place in both.
    int Slot(int bone, const std::string &object) {
        for (std::size_t i = 0; i < bones.size(); i++) {
            if (bones[i] == bone && objects[i] == object) return static_cast<int>(i);
        }
        bones.push_back(bone);
        objects.push_back(object);
        return static_cast<int>(bones.size()) - 1;
    }
};

std::unique_ptr<ReadyClip> MakeReady(const Clip &clip, ReadyPlan &plan) {
    auto ready = std::make_unique<ReadyClip>();
    // `Advance` divides by the length, so it may not be 0.
    ready->length = std::max(clip.length, 0.001f);
    ready->loops = clip.loops;
    ready->messages = clip.messages;
    bool moves = false;
    // More than one key in a track, of whatever kind, counts as movement; otherwise one row holds
    // the whole clip.
    for (const Clip::Track &track : clip.tracks)
        moves |= track.rotations.size() + track.positions.size() + track.scales.size() > 1;
    // Half a second makes 15 steps and so 16 rows, the extra one for the far end. The least is 2,
    // so that even the shortest moving clip has a beginning and an end.
    ready->rows = moves ? std::max(2, static_cast<int>(std::ceil(ready->length * RowsPerSecond)) + 1) : 1;
    for (const Clip::Track &track : clip.tracks) {
        int slot = plan.Slot(track.bone, track.object);
        ready->rotations.Add(slot, track.rotations, ready->rows, ready->length);
        ready->positions.Add(slot, track.positions, ready->rows, ready->length);
        ready->scales.Add(slot, track.scales, ready->rows, ready->length);
    }
    ready->rotations.Finish(ready->rows);
    ready->positions.Finish(ready->rows);
    ready->scales.Finish(ready->rows);
    return ready;
}

int StateNumber(const AnimatorPlan::Layer &layer, const std::string &name) {
    for (std::size_t i = 0; i < layer.states.size(); i++) {
        if (layer.states[i].name == name) return static_cast<int>(i);
    }
    return -1;
}

// A way whose state or parameter is missing is logged and left out. The code that plays can
// therefore use the numbers in a `ReadyWay` as indices without testing them.
std::vector<ReadyWay> MakeReady(
    const std::vector<AnimatorPlan::Way> &ways, const AnimatorPlan::Layer &layer, ReadyPlan &plan) {
    std::vector<ReadyWay> ready;
    for (const AnimatorPlan::Way &way : ways) {
        ReadyWay made{StateNumber(layer, way.to), {}, way.fade, way.exitTime, way.eachLoop};
        bool whole = made.to >= 0;
        for (const AnimatorPlan::Condition &condition : way.conditions) {
            made.conditions.push_back({plan.Parameter(condition.parameter), condition.test, condition.value});
            made.triggered |= condition.test == AnimatorPlan::Condition::Test::Triggered;
            const int parameter = made.conditions.back().parameter;
            whole &= parameter >= 0;
            // From now on a change of this parameter must make closed states look at their ways
            // again; see `Playing::Set`.
            if (parameter >= 0) plan.opens[parameter] = true;
        }
        if (whole)
            ready.push_back(std::move(made));
        else
            Log::Error("An animator's way to '{}' names a state or parameter that is missing", way.to);
    }
    return ready;
}

std::shared_ptr<const ReadyPlan> MakeReady(const AnimatorPlan &source) {
    auto plan = std::make_shared<ReadyPlan>();
    for (auto &[name, value] : source.parameters) {
        plan->parameters.push_back(name);
        plan->firstValues.push_back(value);
    }
    // Must have its size before the first way is made ready, as that writes into it.
    plan->opens.resize(plan->parameters.size());
    plan->Slot(
        bone::Hips, {}); // parents come before their children: one bone's new pose makes all below it stale at once
    std::unordered_map<const Clip *, const ReadyClip *> clips;
    for (const AnimatorPlan::Layer &layer : source.layers) {
        ReadyLayer ready{{}, MakeReady(layer.anyState, layer, *plan), false, {}, layer.additive};
        ready.anyWaits = std::any_of(ready.anyState.begin(), ready.anyState.end(), std::mem_fn(&ReadyWay::Waits));
        for (const AnimatorPlan::State &state : layer.states) {
            // States that share a clip share its rows, too. The reference is to the entry in the
            // map, so filling it in below is what the next state finds; a state without a clip
            // gets null.
            const ReadyClip *&clip = clips[state.clip.get()];
            if (state.clip && !clip) {
                plan->clips.push_back(MakeReady(*state.clip, *plan));
                clip = plan->clips.back().get();
            }
            int speed = state.speedParameter.empty() ? -1 : plan->Parameter(state.speedParameter);
            ready.states.push_back({&state, clip, speed, MakeReady(state.ways, layer, *plan)});
        }
        plan->layers.push_back(std::move(ready));
    }
    // The masks wait until every clip has added its slots. Made any earlier, they could be too
    // short for slots that a later clip brings.
    for (std::size_t i = 0; i < plan->layers.size(); i++) {
        const std::vector<int> &wanted = source.layers[i].bones;
        if (wanted.empty()) continue;
        // Slots of named objects have bone -1, so a layer with a list of bones leaves them alone
        // unless the list holds -1.
        for (int bone : plan->bones)
            plan->layers[i].slots.push_back(std::find(wanted.begin(), wanted.end(), bone) != wanted.end());
    }
    return plan;
}

/// Poses of all slots, side by side.
struct Slots {
    std::vector<Quat> rotations;
    std::vector<Vec3> positions, scales;

    // New entries are neutral: no turn, no shift and a scale of one, which changes nothing when
    // laid on the rest pose.
    void Resize(std::size_t count) {
        rotations.resize(count, NoRotation);
        positions.resize(count, Zero);
        scales.resize(count, One);
    }
};

// Bits that say which parts of a slot's pose a clip has set.
enum : std::uint8_t { Turns = 1, Moves = 2, Scales = 4 };

// A time of 2.25 is a quarter into the third run of the clip. `last` lets `Holds` tell whether a
// step has crossed a point of the loop.
struct Head {
    int state = 0;
    float time = 0; // shares of the clip, loops counted
    float last = 0; // the same before the last step
};

// `now` is the state that counts for ways and messages. `before` runs along under it while the
// change lasts, unless the change starts from `held`.
struct PlayingLayer {
    Head now, before;
    float fade = 0, faded = 0; // seconds; no change goes on when fade is 0
    bool fromHeld = false;     // the change began inside another: it starts from the pose shown then
    Slots held;
    int closed = -1; // the state whose ways only time can open, until a parameter changes
};

struct GoalSetting {
    Vec3 position = Zero;
    Quat rotation = NoRotation;
    float positionWeight = 0, rotationWeight = 0;
};

struct HintSetting {
    Vec3 position = Zero;
    float weight = 0;
};

// `StateName` returns a reference, so the empty name needs a place that outlasts the call.
const std::string NoName;

}

// What changes while one animator plays. The plan itself is constant, and `pose`, `from` and `to`
// are kept as buffers so that a frame need not ask for memory.
struct Animator::Playing {
    std::shared_ptr<const ReadyPlan> plan;
    std::vector<float> values;
    std::vector<PlayingLayer> layers;
    Slots pose, from, to;
    std::vector<std::uint8_t> touched; // what the clips have moved in this pose

    std::vector<Ref<SceneObject>> targets;  // one for each slot
    Slots rest;                             // the pose in which they were found
    std::array<Vec3, bone::Count> joints{}; // where the bones hang on each other
    std::vector<std::uint8_t> written;      // what has ever been written and must go back when no clip moves it

    std::array<GoalSetting, 4> goals;
    std::array<HintSetting, 4> hints;

    std::vector<std::string> messages;

    std::vector<Ref<MeshRenderer>> renderers;
    int skipped = 0; // frames since the last pose, while nobody looks

    void Begin();
    void Find(Animator &animator);
    void Set(int parameter, float value);
    void Step(float seconds, float speed);
    bool Holds(const ReadyWay &way, const Head &head) const;
    const ReadyWay *FindWay(const ReadyLayer &layer, const Head &head, bool closed) const;
    void Take(int layer, const ReadyWay &way, bool justEntered);
    void Advance(Head &head, const ReadyLayer &layer, float seconds, bool tells);
    void Sample(const ReadyLayer &layer, const Head &head, Slots &into);
    void SampleLayer(int number);
    void Write();
    bool IsUnseen() const;
};

// Puts parameters and states back to the start but leaves the objects and their rest pose alone.
// It also has to come before `Find`, which gives each layer's `held` its size.
void Animator::Playing::Begin() {
    values = plan->firstValues;
    layers.resize(plan->layers.size());
    for (std::size_t i = 0; i < layers.size(); i++) {
        layers[i].now = layers[i].before = {};
        layers[i].fade = layers[i].faded = 0;
        layers[i].fromHeld = false;
        layers[i].closed = -1;
    }
    // With 0 the next `Animate` makes a pose even if nobody looks.
    skipped = 0;
}

// Takes whatever pose the objects have at this moment as the one that clips are relative to.
// Called on a body in motion, it would make that movement part of the rest pose, which is why
// `SetPlan` puts the old one back first.
void Animator::Playing::Find(Animator &animator) {
    std::size_t count = plan->bones.size();
    targets.assign(count, nullptr);
    touched.assign(count, 0);
    written.assign(count, 0);
    for (Slots *slots : {&pose, &from, &to, &rest})
        slots->Resize(count);
    for (PlayingLayer &layer : layers)
        layer.held.Resize(count);
    for (std::size_t i = 0; i < count; i++) {
        const int bone = plan->bones[i];
        if (bone >= 0)
            targets[i] = animator.bones[bone];
        else
            targets[i] = plan->objects[i].empty() ? &animator.Object() : animator.Object().Find(plan->objects[i]);
        // An object that is not there keeps its slot with an empty target, and `Write` passes over
        // it.
        if (SceneObject *target = targets[i].Get()) {
            rest.rotations[i] = target->LocalRotation();
            rest.positions[i] = target->LocalPosition();
            rest.scales[i] = target->LocalScale();
        }
    }
    // All bones, not just those with a slot, since `OnEnabled` puts every joint back.
    for (int i = 0; i < bone::Count; i++) {
        if (const SceneObject *bone = animator.bones[i].Get()) joints[i] = bone->LocalPosition();
    }
    renderers.clear();
    for (SkinnedRenderer *renderer : animator.Object().AllBelow<SkinnedRenderer>())
        renderers.push_back(renderer);
}

// Nobody looks at this body, nor at its shadow. Things without skin, such as doors, always move: they may block the
// way.
bool Animator::Playing::IsUnseen() const {
    constexpr float ShadowSeen = 30; // metres
    if (renderers.empty()) return false;
    const Camera *eye = Camera::Main();
    for (const Ref<MeshRenderer> &renderer : renderers) {
        const MeshRenderer *found = renderer.Get();
        // Renderers that have gone are passed over; when all of them have gone, the body counts as
        // unseen.
        if (!found) continue;
        if (found->IsSeen()) return false;
        if (eye && found->castsShadow && SquaredDistance(eye->Position(), found->Position()) < ShadowSeen * ShadowSeen)
            return false;
    }
    return true;
}

// States and ways

void Animator::Playing::Set(int parameter, float value) {
    // The value is stored in any case. Closed states open again just for a real change of a
    // parameter that a way asks for, so one that merely sets a speed costs no new search.
    if (std::exchange(values[parameter], value) == value || !plan->opens[parameter]) return;
    for (PlayingLayer &layer : layers)
        layer.closed = -1;
}

bool Animator::Playing::Holds(const ReadyWay &way, const Head &head) const {
    using Test = AnimatorPlan::Condition::Test;
    // Exit times are shares of the clip, loops counted: 0.9 waits for nine tenths of the first
    // run, 1.5 for the middle of the second.
    if (way.exitTime >= 0 && head.time < way.exitTime) return false;
    // Opens in the step that crosses the exit time in a loop. With 0.75 and a step from 1.70 to
    // 1.80, the shifted times 0.95 and 1.05 have different whole parts, so the way is open now and
    // shut in the next step.
    if (way.eachLoop && std::floor(head.time - way.exitTime) == std::floor(head.last - way.exitTime)) return false;
    for (const ReadyCondition &condition : way.conditions) {
        float value = values[condition.parameter];
        bool holds = false;
        switch (condition.test) {
        case Test::On:
        // A trigger is tested like a switch; the difference is that `Take` sets it back to 0.
        case Test::Triggered:
            holds = value != 0;
            break;
        case Test::Off:
            holds = value == 0;
            break;
        case Test::Equals:
            holds = value == condition.value;
            break;
        case Test::NotEquals:
            holds = value != condition.value;
            break;
        case Test::Greater:
            holds = value > condition.value;
            break;
        case Test::Less:
            holds = value < condition.value;
            break;
        }
        if (!holds) return false;
    }
    return true;
}

const ReadyWay *Animator::Playing::FindWay(const ReadyLayer &layer, const Head &head, bool closed) const {
    // Nothing has changed for ways that depend on parameters alone, so those with a time are
    // enough. The ways from any state need no look either: `Step` closes no state while one of
    // them waits for time.
    if (closed) {
        for (const ReadyWay &way : layer.states[head.state].ways)
            if (way.Waits() && Holds(way, head)) return &way;
        return nullptr;
    }
    for (const ReadyWay &way : layer.anyState) {
        if (!Holds(way, head)) continue;
        // A switch that stays on does not begin its own state again and again, and keeps the ways after it closed.
        if (way.to == head.state && !way.triggered) break;
        return &way;
    }
    // Ways of the state itself come after those from any state, and within each list the first
    // that holds wins.
    for (const ReadyWay &way : layer.states[head.state].ways) {
        if (Holds(way, head)) return &way;
    }
    return nullptr;
}

void Animator::Playing::Take(int number, const ReadyWay &way, bool justEntered) {
    PlayingLayer &layer = layers[number];
    for (const ReadyCondition &condition : way.conditions) {
        // The trigger is used up, so it opens one way and not the next one as well.
        if (condition.test == AnimatorPlan::Condition::Test::Triggered) Set(condition.parameter, 0);
    }
    // On a further hop within one step, the state in between was not shown. The change goes on
    // from what was on view before, with the fade of the first way.
    if (!justEntered) {
        if (layer.fade > 0) { // `held` takes the place of a mix of two running states
            // Has to run before `before`, `now` and `faded` are overwritten below, as it mixes the
            // pose from them.
            SampleLayer(number);
            layer.held = to;
            layer.fromHeld = true;
        } else {
            layer.fromHeld = false;
        }
        layer.before = layer.now;
        layer.fade = way.fade;
        layer.faded = 0;
    }
    // The new state begins at time 0, with `last` at 0 as well.
    layer.now = {way.to};
}

void Animator::Playing::Advance(Head &head, const ReadyLayer &layer, float seconds, bool tells) {
    const ReadyState &state = layer.states[head.state];
    // The parameter multiplies the state's own speed, so 0 stops the clip.
    float speed = state.source->speed * (state.speedParameter >= 0 ? values[state.speedParameter] : 1);
    float length = state.clip ? state.clip->length : 1;
    float before = head.last = head.time;
    // Seconds become shares here: 0.1 seconds of a clip of 2 seconds add 0.05. A state without a
    // clip counts as one second long.
    head.time += seconds * speed / length;
    // The state that fades out moves on without telling, so its messages do not mix with those of
    // the new one.
    if (!tells || !state.clip || state.clip->messages.empty()) return;
    for (auto &[time, message] : state.clip->messages) {
        const float share = time / length;
        // A message at the very beginning is not crossed by any step, because the time starts on
        // it; this sends it with the first step forward.
        const bool first = before == 0 && share == 0 && head.time > 0;
        // With a message at 0.5 and a step from 0.45 to 0.55, the whole part goes from -1 to 0 and
        // the message is sent. A step over several loops sends it once.
        const bool passed = state.clip->loops ? std::floor(head.time - share) > std::floor(before - share)
                                              : before < share && share <= head.time;
        if (first || passed) messages.push_back(message);
    }
}

void Animator::Playing::Step(float seconds, float speed) {
    for (std::size_t i = 0; i < layers.size(); i++) {
        PlayingLayer &layer = layers[i];
        const ReadyLayer &ready = plan->layers[i];
        if (ready.states.empty()) continue;
        Advance(layer.now, ready, seconds * speed, true);
        if (layer.fade > 0) {
            if (!layer.fromHeld) Advance(layer.before, ready, seconds * speed, false);
            // Fades run in plain seconds; the animator's speed changes the clips but not how long
            // a change takes.
            layer.faded += seconds;
            if (layer.faded >= layer.fade) layer.fade = 0;
        }
        // A state may be left in the moment in which it is entered; the limit ends circles.
        for (int hops = 0; hops < 8; hops++) {
            // Uses the state of the last hop, so a chain of open ways is followed at once. Without
            // that, the states in between would each show for a frame.
            const ReadyWay *way = FindWay(ready, layer.now, layer.closed == layer.now.state);
            if (!way) {
                // No way holds now, and those without a time cannot begin to hold until `Set`
                // changes a parameter. Where a way from any state waits for time, the state stays
                // open so that `FindWay` goes on testing it.
                layer.closed = ready.anyWaits ? -1 : layer.now.state;
                break;
            }
            Take(static_cast<int>(i), *way, hops > 0);
        }
    }
}

// Poses

template <class Value>
static void SampleRows(const Rows<Value> &rows, int low, int high, float t, const std::vector<bool> &wanted,
    std::vector<Value> &into, std::vector<std::uint8_t> &touched, std::uint8_t mark) {
    const std::size_t count = rows.slots.size();
    const Value *from = rows.values.data() + low * count;
    const Value *to = rows.values.data() + high * count;
    for (std::size_t i = 0; i < count; i++) {
        const int slot = rows.slots[i];
        // An empty mask lets all slots through.
        if (!wanted.empty() && !wanted[slot]) continue;
        into[slot] = low == high ? from[i] : MixValue(from[i], to[i], t);
        // `Write` and the fade in `SampleLayer` go by these marks; a value without one is taken as
        // not moved.
        touched[slot] |= mark;
    }
}

/// Writes what the state's clip moves; the rest of `into` stays as it is.
void Animator::Playing::Sample(const ReadyLayer &layer, const Head &head, Slots &into) {
    const ReadyClip *clip = layer.states[head.state].clip;
    if (!clip) return;
    // A loop keeps the part after the whole runs, so 2.25 becomes 0.25; any other clip stays on
    // its last pose after its end.
    float share = clip->loops ? head.time - std::floor(head.time) : Clamp01(head.time);
    float row = share * static_cast<float>(clip->rows - 1);
    // With 31 rows a share of 0.25 is row 7.5: halfway between rows 7 and 8. The limits matter at
    // a share of 1, where there is no next row, and for clips of a single row.
    int low = std::min(static_cast<int>(row), clip->rows - 1), high = std::min(low + 1, clip->rows - 1);
    float t = row - static_cast<float>(low);
    SampleRows(clip->rotations, low, high, t, layer.slots, into.rotations, touched, Turns);
    SampleRows(clip->positions, low, high, t, layer.slots, into.positions, touched, Moves);
    SampleRows(clip->scales, low, high, t, layer.slots, into.scales, touched, Scales);
}

/// Leaves in `to` what the layer makes of the pose beneath.
void Animator::Playing::SampleLayer(int number) {
    const ReadyLayer &ready = plan->layers[number];
    PlayingLayer &layer = layers[number];
    const std::size_t count = plan->bones.size();
    // A layer that replaces starts from the pose beneath it, so what its clip does not move shows
    // through. An additive one starts neutral, because `Write` lays its result on that pose and
    // would otherwise count it twice.
    auto clear = [&](Slots &slots) {
        if (!ready.additive) {
            slots = pose; // same sizes: copies without asking for memory
            return;
        }
        std::fill(slots.rotations.begin(), slots.rotations.end(), NoRotation);
        std::fill(slots.positions.begin(), slots.positions.end(), Zero);
        std::fill(slots.scales.begin(), slots.scales.end(), One);
    };
    clear(to);
    Sample(ready, layer.now, to);
    if (layer.fade <= 0) return;

    // A held pose is already finished; in other changes the old state is sampled at its own time,
    // so it keeps moving while it fades.
    if (!layer.fromHeld) {
        clear(from);
        Sample(ready, layer.before, from);
    }
    const Slots &old = layer.fromHeld ? layer.held : from;
    // 0.05 seconds into a fade of 0.2 are a share of 0.25, which is then eased. The fade is above
    // 0 here.
    const float t = Smooth(layer.faded / layer.fade);
    for (std::size_t i = 0; i < count; i++) {
        if (!touched[i]) continue;
        to.rotations[i] = Mix(old.rotations[i], to.rotations[i], t);
        to.positions[i] = MixValue(old.positions[i], to.positions[i], t);
        to.scales[i] = MixValue(old.scales[i], to.scales[i], t);
    }
}

void Animator::Playing::Write() {
    const std::size_t count = plan->bones.size();
    // Poses are differences from the rest pose, so neutral means that an object stands as it was
    // found.
    std::fill(pose.rotations.begin(), pose.rotations.end(), NoRotation);
    std::fill(pose.positions.begin(), pose.positions.end(), Zero);
    std::fill(pose.scales.begin(), pose.scales.end(), One);
    std::fill(touched.begin(), touched.end(), std::uint8_t(0));
    for (std::size_t number = 0; number < layers.size(); number++) {
        const ReadyLayer &ready = plan->layers[number];
        const PlayingLayer &layer = layers[number];
        if (ready.states.empty()) continue;
        // Without a clip the layer adds nothing. During a fade it still has to run, as the old
        // state may have one.
        if (layer.fade <= 0 && !ready.states[layer.now.state].clip) continue;
        SampleLayer(static_cast<int>(number));
        if (ready.additive) {
            for (std::size_t i = 0; i < count; i++) {
                if (!touched[i]) continue;
                // The added turn stands on the right, so it works in the frame that the layers
                // beneath have already turned.
                pose.rotations[i] = pose.rotations[i] * to.rotations[i];
                pose.positions[i] += to.positions[i];
                pose.scales[i] *= to.scales[i];
            }
        } else {
            // Takes over the result without copying. The old pose lands in `to`, which the next
            // layer overwrites.
            std::swap(pose, to);
        }
    }

    for (std::size_t i = 0; i < count; i++) {
        // A slot that was moved at the last write but by no clip now is written once more. Its
        // pose is neutral for that part, so the object goes back to rest and is then left to
        // others.
        const std::uint8_t what = touched[i] | written[i];
        if (!what) continue;
        SceneObject *target = targets[i].Get();
        if (!target) continue;
        written[i] = touched[i];
        // What no clip turns or shifts keeps its present value, so that code elsewhere can set it.
        Quat rotation = what & Turns ? rest.rotations[i] * pose.rotations[i] : target->LocalRotation();
        Vec3 position = what & Moves ? rest.positions[i] + pose.positions[i] : target->LocalPosition();
        // A new pose makes everything below the object stale, so an equal one is not set again.
        if (rotation != target->LocalRotation() || position != target->LocalPosition())
            target->SetLocalPose(position, rotation);
        if (what & Scales) target->SetLocalScale(rest.scales[i] * pose.scales[i]);
    }
}

// Reaching

LimbTurns ReachWithLimb(Vec3 root, Vec3 toJoint, Vec3 toEnd, Vec3 goal, Vec3 pole, bool isLeg) {
    // `toJoint` and `toEnd` are given in the frames of their own bones; root, goal and pole share
    // one common frame.
    const float upper = Length(toJoint), lower = Length(toEnd);
    Vec3 way = goal - root;
    float distance = Length(way);
    // A goal right on the root gives no direction, so the limb then points down.
    Vec3 along = distance > 1e-5f ? way / distance : Vec3(0, -1, 0);
    // Keeps the three lengths a triangle. With bones of 0.3 and 0.25 the reach goes from 0.051 to
    // about 0.5497, and a goal farther off is approached but not met. Staying just short of the
    // full length leaves a slight bend.
    distance = Clamp(distance, std::abs(upper - lower) + 0.001f, (upper + lower) * 0.9995f);

    // The part of the pole across the limb says to which side the joint goes. If the pole lies on
    // the line, forward or backward stands in for it, and up if that lies on the line as well.
    Vec3 side = ProjectOnPlane(pole - root, along);
    if (SquaredLength(side) < 1e-8f) side = ProjectOnPlane(isLeg ? Forward : -Forward, along);
    if (SquaredLength(side) < 1e-8f) side = ProjectOnPlane(Up, along);
    side = Normalized(side);

    // The law of cosines gives how far along the line the joint lies. With both bones and the
    // distance at 0.3, it is 0.15 along and about 0.26 out to the side.
    const float forth = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    // Rounding can make the difference slightly negative when the limb is almost straight, and the
    // root would then be no number.
    const float out = std::sqrt(std::max(0.0f, upper * upper - forth * forth));
    const Vec3 joint = along * forth + side * out, end = along * distance;
    // Legs bend backwards at the knee and arms forwards at the elbow: the same axis, the other way round.
    const Vec3 axis = isLeg ? glm::cross(side, along) : glm::cross(along, side);

    // The turn that takes a bone's own direction and x axis to the wanted ones
    auto turn = [&axis](Vec3 own, Vec3 wanted) {
        auto frame = [](Vec3 direction, Vec3 across) {
            direction = Normalized(direction);
            across = Normalized(ProjectOnPlane(across, direction));
            return glm::mat3(across, glm::cross(direction, across), direction);
        };
        // Goes back from the bone's own frame and on into the wanted one; as the axes are at right
        // angles, transposing inverts the matrix. A bone that runs along its own x axis has no
        // such frame.
        return glm::normalize(glm::quat_cast(frame(wanted, axis) * glm::transpose(frame(own, Right))));
    };
    return {turn(toJoint, joint), turn(toEnd, end - joint)};
}

static void Reach(
    Animator &animator, int upper, int lower, int end, const GoalSetting &goal, const HintSetting &hint, bool isLeg) {
    if (goal.positionWeight <= 0 && goal.rotationWeight <= 0 && hint.weight <= 0) return;
    SceneObject *first = animator.bones[upper].Get();
    SceneObject *second = animator.bones[lower].Get();
    SceneObject *last = animator.bones[end].Get();
    if (!first || !second || !last) return;

    // Remembered in the world before the limb turns, as turning the bones above would carry the
    // hand or foot along.
    const Quat shown = last->Rotation();
    if (goal.positionWeight > 0 || hint.weight > 0) {
        const Vec3 root = first->Position(), joint = second->Position(), now = last->Position();
        // The limb's own lengths in the world, whatever scale stands above it
        const Vec3 toJoint = Inverse(first->Rotation()) * (joint - root),
                   toEnd = Inverse(second->Rotation()) * (now - joint);
        // With a hint alone the end stays where it is, and just the bend moves towards the hint.
        const Vec3 target = goal.positionWeight > 0 ? goal.position : now;
        Vec3 pole = joint;
        // A stretched limb does not show where it bends.
        const Vec3 along = Normalized(now - root);
        // For an upper bone of 0.3 this is a joint less than 0.006 off the line. Its direction
        // would be mostly noise, so a usual bend in front of a leg or behind an arm is taken.
        if (Length(ProjectOnPlane(joint - root, along)) < 0.02f * Length(toJoint)) {
            pole = joint + animator.Rotation() * (isLeg ? Forward : Vec3(0, -0.5f, -1));
        }
        if (hint.weight > 0) pole = Lerp(pole, hint.position, hint.weight);
        const LimbTurns turns = ReachWithLimb(root, toJoint, toEnd, target, pole, isLeg);
        const float weight = goal.positionWeight > 0 ? goal.positionWeight : hint.weight;
        // Both are worked out before either is set, since turning the upper bone changes the lower
        // one's rotation in the world.
        const Quat upperTurn = Slerp(first->Rotation(), turns.upper, weight),
                   lowerTurn = Slerp(second->Rotation(), turns.lower, weight);
        first->SetRotation(upperTurn);
        second->SetRotation(lowerTurn);
    }
    last->SetRotation(goal.rotationWeight > 0 ? Slerp(shown, goal.rotation, goal.rotationWeight) : shown);
}

void Animator::SetBoneRotation(int bone, Quat local) {
    // At once: goals that hang on this bone are read next.
    if (SceneObject *target = bones[bone].Get()) target->SetLocalRotation(local);
}

// Has an effect when called from `OnInverseKinematics`: `Animate` clears goals and hints just
// before it calls that hook. Weights are limited to the range from 0 to 1.
void Animator::SetGoal(Goal goal, Vec3 position, float positionWeight, Quat rotation, float rotationWeight) {
    if (playing)
        playing->goals[static_cast<int>(goal)] = {position, rotation, Clamp01(positionWeight), Clamp01(rotationWeight)};
}

void Animator::SetHint(Hint hint, Vec3 position, float weight) {
    if (playing) playing->hints[static_cast<int>(hint)] = {position, Clamp01(weight)};
}

// The animator

/// All animators that play, in the order in which they were switched on.
class AnimationWorld {
public:
    static std::vector<Ref<Animator>> &Animators() {
        static std::vector<Ref<Animator>> all;
        return all;
    }

    /// With `whole` the pose is made even when nobody looks.
    static void Animate(Animator &animator, float seconds, bool whole) {
        Animator::Playing *playing = animator.playing.get();
        if (!playing || !playing->plan) return;
        playing->messages.clear();
        playing->Step(seconds, animator.speed);

        // What nobody sees keeps its time, and now and then its pose.
        constexpr int LongestSkip = 8;
        // `skipped` is 1 after a pose and grows to 8 while nobody looks, so an unseen body gets a
        // pose in one call of eight. The step above has run in any case, so states and messages
        // stay on time.
        whole |= playing->skipped == 0 || playing->skipped >= LongestSkip || !playing->IsUnseen();
        playing->skipped = whole ? 1 : playing->skipped + 1;
        if (whole) playing->Write();

        if (Lifecycle::Listens(animator.Object(), hook::InverseKinematics)) {
            playing->goals = {};
            playing->hints = {};
            Lifecycle::Tell(animator.Object(), hook::InverseKinematics,
                [&](Component &component) { component.OnInverseKinematics(animator); });
            // A hook may have set another plan, and `playing` then points to something that is
            // gone.
            if (animator.playing.get() != playing) return;
            // The hooks are told even without a new pose, but limbs are turned just after one.
            // Otherwise the bones would still carry the last turn, and a weight of 0.5 would be
            // laid on it again.
            if (whole) {
                const auto &goals = playing->goals;
                const auto &hints = playing->hints;
                // The order of the goals is left foot, right foot, left hand, right hand.
                Reach(animator, bone::RightUpperArm, bone::RightLowerArm, bone::RightHand, goals[3], hints[3], false);
                Reach(animator, bone::LeftUpperArm, bone::LeftLowerArm, bone::LeftHand, goals[2], hints[2], false);
                Reach(animator, bone::RightUpperLeg, bone::RightLowerLeg, bone::RightFoot, goals[1], hints[1], true);
                Reach(animator, bone::LeftUpperLeg, bone::LeftLowerLeg, bone::LeftFoot, goals[0], hints[0], true);
            }
        }
        if (playing->messages.empty()) return;
        Ref<SceneObject> object = animator.Object();
        // The list is moved out first: a receiver may set another plan, which destroys `playing`,
        // or remove the object, which the reference then shows.
        for (const std::string &message : std::vector<std::string>(std::move(playing->messages))) {
            if (object) object->Send(message);
        }
    }
};

// Both stand here because `Playing` is complete in this file, and destroying the pointer to it
// needs that.
Animator::Animator() = default;
Animator::~Animator() = default;

void AnimatorPlan::Prepare() const {
    // Runs once for each plan, even if several threads ask. A state or clip added to the plan
    // afterwards is not played.
    std::call_once(asked, [this] { ready = MakeReady(*this); });
}

void Animator::SetPlan(std::shared_ptr<const AnimatorPlan> to) {
    // Setting the same plan again does not restart it.
    if (plan == to && playing) return;
    plan = std::move(to);
    std::unique_ptr<Playing> old = std::move(playing);
    if (!plan) return;
    playing = std::make_unique<Playing>();
    plan->Prepare();
    playing->plan = std::static_pointer_cast<const ReadyPlan>(plan->ready);
    playing->Begin();
    // Objects keep their first pose as the one that clips are relative to.
    if (!old) return;
    // What the old plan moved goes back to rest before `Find` below records the rest pose for the
    // new one.
    for (std::size_t i = 0; i < old->targets.size(); i++) {
        SceneObject *target = old->targets[i].Get();
        if (!target || !old->written[i]) continue;
        target->SetLocalPose(old->rest.positions[i], old->rest.rotations[i]);
        target->SetLocalScale(old->rest.scales[i]);
    }
    // If the old plan had not looked for its objects yet, `OnSetUp` does so later.
    if (!old->targets.empty()) playing->Find(*this);
}

void Animator::OnSetUp() {
    // Every ready plan has at least the slot of the hips, so empty targets mean that `Find` has
    // not run yet.
    if (playing && playing->targets.empty()) playing->Find(*this);
}

void Animator::OnEnabled() {
    OnSetUp();
    if (playing) { // whoever posed the bones meanwhile may have pulled them apart
        for (int i = 0; i < bone::Count; i++) {
            if (SceneObject *bone = bones[i].Get(); bone && bone->LocalPosition() != playing->joints[i])
                bone->SetLocalPosition(playing->joints[i]);
        }
    }
    AnimationWorld::Animators().push_back(this);
}

void Animator::OnDisabled() {
    std::erase(AnimationWorld::Animators(), this);
    // Here and not in "enabled", so that what others write before it is their turn to be switched on still counts.
    if (playing && IsEnabled()) playing->Begin();
}

void Animator::SetNumber(const std::string &parameter, float value) {
    if (!playing) return;
    int number = playing->plan->Parameter(parameter);
    // A name that the plan does not know is passed over silently.
    if (number >= 0) playing->Set(number, value);
}

// The 1 stays until a way that tests the trigger is taken or `ResetTrigger` clears it, so it may
// open a way much later.
void Animator::Trigger(const std::string &parameter) { SetNumber(parameter, 1); }
void Animator::ResetTrigger(const std::string &parameter) { SetNumber(parameter, 0); }

float Animator::Get(const std::string &parameter) const {
    int number = playing ? playing->plan->Parameter(parameter) : -1;
    return number >= 0 ? playing->values[number] : 0;
}

static bool HasLayer(const Animator &animator, int layer) {
    // A layer without states counts as missing, because its state number 0 would point at nothing.
    return animator.playing && layer >= 0 && layer < static_cast<int>(animator.playing->layers.size()) &&
           !animator.playing->plan->layers[layer].states.empty();
}

bool Animator::IsIn(const std::string &state, int layer) const {
    return HasLayer(*this, layer) && StateName(layer) == state;
}

const std::string &Animator::StateName(int layer) const {
    if (!HasLayer(*this, layer)) return NoName;
    return playing->plan->layers[layer].states[playing->layers[layer].now.state].source->name;
}

// In shares of the clip, loops counted. During a change it is the time of the state being entered.
float Animator::StateTime(int layer) const { return HasLayer(*this, layer) ? playing->layers[layer].now.time : 0; }

void Animator::Play(const std::string &state, int layer, float time) {
    if (!HasLayer(*this, layer)) return;
    // Searched in the source plan, whose states have the same order and so the same numbers as the
    // ready ones.
    int number = StateNumber(plan->layers[layer], state);
    if (number < 0) return;
    // `time` is a share of the clip. As `last` gets it too, the jump itself does not count as
    // crossing a loop; with the fade at 0 the new state shows at once.
    playing->layers[layer].now = {number, time, time};
    playing->layers[layer].fade = 0;
}

void Animator::Advance(float seconds) {
    // May be called before the animator was set up, so its objects are looked for first.
    OnSetUp();
    AnimationWorld::Animate(*this, seconds, true);
}

void phase::Animate(float seconds) {
    static std::vector<Ref<Animator>> all; // hooks may switch animators on and off
    all = AnimationWorld::Animators();
    const bool whole = !Camera::Main(); // without any view nobody can tell who is seen
    for (const Ref<Animator> &one : all) {
        Animator *animator = one.Get();
        // A hook earlier in this round may have removed this animator or switched it off.
        if (animator && animator->IsActiveAndEnabled()) AnimationWorld::Animate(*animator, seconds, whole);
    }
}

}
