/*
 * Moves and draws particles, trails, lines and flares. Each component joins a list in
 * GraphicsWorld while it is enabled, and leaves it when disabled. `Simulate` ages and moves the
 * particles and trails in those lists; lines and flares have nothing to simulate. `DrawEffects`
 * then reads the same lists for one camera and writes quads of four vertices, mostly turned to the
 * eye, with an `Effect` for each run of them. Particles are kept in world or in local coordinates,
 * depending on `inWorld`, and both halves must agree on that.
 */
#include "engine/graphics_world.h"

#include "engine/random.h"
#include "engine/time.h"

namespace engine {

void Particles::OnEnabled() {
    Join(GraphicsWorld::Get().particles, this);
    // Only the first enabling reads `playing` as set up. Later ones reuse that answer, so a system
    // that ran out or was stopped plays again after being switched off and on.
    if (!enabledBefore) playsWhenEnabled = playing;
    enabledBefore = true;
    if (!playsWhenEnabled) return;
    const bool emits = emitting; // one that waits for `Emit` goes on waiting
    Play();
    emitting = emits;
}

void Particles::OnDisabled() {
    Leave(GraphicsWorld::Get().particles, this);
    living.clear();
}

// Without `anew` a stopped system goes on from its `time` and `due`, and a first burst already
// given isn't repeated. Living particles stay in both cases.
void Particles::Play(bool anew) {
    if (anew) {
        time = due = 0;
        burst = false;
    }
    playing = emitting = true;
}

// Living particles fly on until their life ends, since SimulateParticles moves them whether or not
// the system plays.
void Particles::StopEmitting() { playing = false; }

void Particles::Clear() {
    living.clear();
    due = 0;
}

// Looks at neither `playing` nor `emitting`, so it also works on a system that waits. Whatever
// would exceed `most` is dropped, not saved for later.
void Particles::Emit(int count) {
    Random &random = Random::Shared();
    const Mat4 &place = Object().Matrix();
    const Vec3 scale = glm::abs(Object().WorldScale());
    const float size = std::max({scale.x, scale.y, scale.z});
    for (int i = 0; i < count && static_cast<int>(living.size()) < most; ++i) {
        // Somewhere within a cone about the z axis
        const float lean = std::sqrt(random.Real(0, 1)) * spread * ToRadians, around = random.Real(0, 2 * Pi);
        // The root spreads directions evenly over the cone instead of crowding them at its axis.
        // With a spread of 30 degrees, a random 0.25 leans 15 degrees: a quarter of the particles
        // get the inner half, which is about a quarter of the area.
        const Vec3 direction(std::sin(lean) * std::cos(around), std::sin(lean) * std::sin(around), std::cos(lean));
        Living one;
        const Vec2 start = startRadius > 0 ? random.InCircle() * startRadius : Vec2(0);
        one.position = Vec3(start, 0);
        one.velocity = direction * random.Real(speedLow, speedHigh);
        // The whole matrix places the start, so scale widens the start circle. Velocity is only
        // rotated, so scale leaves the speed alone.
        if (inWorld) {
            one.position = Vec3(place * Vec4(one.position, 1));
            one.velocity = Rotation() * one.velocity;
        }
        // The lower limit keeps `startLife` above zero, as DrawEffects divides by it.
        one.life = one.startLife = std::max(random.Real(lifeLow, lifeHigh), 0.01f);
        one.size = random.Real(sizeLow, sizeHigh) * (inWorld ? size : 1);
        one.turn = random.Real(-tilt, tilt);
        one.color = Lerp(colorLow, colorHigh, random.Real(0, 1));
        living.push_back(one);
    }
}

// Births come before movement, so new particles already move in the step that made them.
void GraphicsWorld::SimulateParticles(Particles &system, float seconds) const {
    if (system.playing) {
        if (!system.burst) {
            // Set even if the system isn't emitting, so a burst that was due while it waited is
            // not made up for later in the same round.
            system.burst = true;
            if (system.emitting) system.Emit(system.firstBurst);
        }
        system.time += seconds;
        const float length = std::max(system.duration, 0.01f);
        // A loop keeps what ran over: with a duration of 2, a time of 2.05 becomes 0.05, and the
        // burst is due again in the next step. Without a loop `playing` ends here, though the rest
        // of this step still emits.
        if (system.time >= length) {
            system.time = system.loop ? std::fmod(system.time, length) : 0;
            system.playing = system.loop;
            system.burst = !system.loop;
        }
        if (system.emitting) {
            // `due` carries fractions from step to step. At a rate of 30 and steps of 1/60 second
            // it grows by 0.5, so every second step bears one particle.
            system.due += system.rate * seconds;
            const int born = static_cast<int>(system.due);
            system.due -= born;
            system.Emit(std::min(born, system.most));
        }
    }
    if (system.living.empty()) return;
    const Vec3 fall = Vec3(0, -Physics::Gravity * system.gravity * seconds, 0);
    // Drag 2 over 0.1 seconds leaves 0.8 of the speed. The limit at zero keeps strong drag in a
    // long step from turning particles round.
    const float slowing = std::max(0.0f, 1 - system.drag * seconds);
    // Hits are told only after the loop: whoever hears of one may disable this system, and
    // OnDisabled empties the list being walked.
    std::vector<Hit> hits;
    for (Particles::Living &one : system.living) {
        one.life -= seconds;
        one.velocity = (one.velocity + (system.inWorld ? fall : system.Object().DirectionToLocal(fall))) * slowing;
        const Vec3 way = one.velocity * seconds;
        const float length = glm::length(way);
        // Local particles don't collide, as their positions mean nothing to a ray through the
        // world. A length of zero would divide by zero below.
        if (system.collides && system.inWorld && length > 0) {
            if (const Hit hit = Physics::Ray(one.position, way / length, length, system.hits)) {
                constexpr float Bounce = 0.35f, Slide = 0.7f, Rest = 0.4f; // the last: seconds that it still lives
                // The part of the velocity that goes into the surface. With velocity (3, -4, 0) on
                // a floor it is (0, -4, 0), and the particle leaves with (2.1, 1.4, 0).
                const Vec3 into = hit.normal * glm::dot(one.velocity, hit.normal);
                // Held a little off the surface, so that the next ray doesn't start in it.
                one.position = hit.point + hit.normal * 0.01f;
                one.velocity = (one.velocity - into) * Slide - into * Bounce;
                one.life = std::min(one.life, Rest);
                hits.push_back(hit);
                // The way left after the hit is dropped; adding it would carry the particle
                // through the surface.
                continue;
            }
        }
        one.position += way;
    }
    std::erase_if(system.living, [](const Particles::Living &one) { return one.life <= 0; });
    for (const Hit &hit : hits)
        system.Collided(hit);
}

void Trail::OnEnabled() {
    // Old points would otherwise be joined to the new place by a ribbon across the gap.
    points.clear();
    Join(GraphicsWorld::Get().trails, this);
}
void Trail::OnDisabled() { Leave(GraphicsWorld::Get().trails, this); }
void Line::OnEnabled() { Join(GraphicsWorld::Get().lines, this); }
void Line::OnDisabled() { Leave(GraphicsWorld::Get().lines, this); }
void Flare::OnEnabled() { Join(GraphicsWorld::Get().flares, this); }
void Flare::OnDisabled() { Leave(GraphicsWorld::Get().flares, this); }

void GraphicsWorld::SimulateTrail(Trail &trail) const {
    const float now = Time::Now();
    auto &points = trail.points;
    // Points are added in order of birth, so all that are too old stand at the front.
    points.erase(points.begin(), std::find_if(points.begin(), points.end(),
                                     [&](const Trail::Point &point) { return now - point.born < trail.seconds; }));
    if (!trail.emitting) {
        if (!points.empty()) points.back().ends = true; // the next ribbon begins anew
        return;
    }
    const Vec3 here = trail.Position();
    // A trail at rest gains no points and shrinks as the old ones expire. After a break the first
    // point is set whatever the distance.
    if (points.empty() || points.back().ends || Distance(points.back().position, here) >= trail.leastStep)
        points.push_back({here, trail.Object().RightAxis(), now, false});
}

void GraphicsWorld::Simulate(float seconds) {
    // What is hit may switch effects on and off, so the lists are read anew each time
    for (std::size_t i = 0; i < particles.size(); ++i)
        SimulateParticles(*particles[i], seconds);
    for (Trail *trail : trails)
        SimulateTrail(*trail);
}

/// Share of its distance that a particle may measure: smoke and fire at one's feet must not blind. The more it is cut
/// down, the more shows through it.
constexpr float LargestInView = 0.6f;

static Vec4 ToVector(Color color) { return {color.r, color.g, color.b, color.a}; }

void GraphicsWorld::DrawEffects(const Camera &camera, const Mat4 &cameraMatrix, const Frustum &frustum,
    std::vector<EffectVertex> &vertices, std::vector<Effect> &effects) const {
    const Vec3 eye(cameraMatrix[3]), right(cameraMatrix[0]), up(cameraMatrix[1]);
    const auto hidden = [&](const Component &effect) { return !(camera.layers & Bit(effect.Object().Layer())); };
    // `from` colours the edge a-b and `to` the edge c-d; the texture's first coordinate runs from
    // one to the other, along a trail or line.
    const auto quad = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec4 from, Vec4 to) {
        vertices.push_back({a, {0, 0}, from});
        vertices.push_back({b, {0, 1}, from});
        vertices.push_back({c, {1, 1}, to});
        vertices.push_back({d, {1, 0}, to});
    };
    const auto finish = [&](const Material *material, Vec3 centre, std::size_t first, bool glows = false,
                            bool overAll = false) {
        if (vertices.size() > first)
            effects.push_back({material, centre, first, vertices.size() - first, glows, overAll});
    };

    for (const Particles *system : particles) {
        if (system->living.empty() || hidden(*system)) continue;
        const Mat4 place = system->inWorld ? Mat4(1) : DrawnMatrix(system->Object());
        Vec3 low(std::numeric_limits<float>::max()), high(-low);
        float largest = 0;
        for (const Particles::Living &one : system->living) {
            const Vec3 position(place * Vec4(one.position, 1));
            low = glm::min(low, position);
            high = glm::max(high, position);
            const float flight = system->stretched ? Length(one.velocity) * system->exposure : 0;
            // The box holds only centres, so it is widened by the largest particle. One that
            // shrinks counts with its starting size, one that grows with its final size.
            largest = std::max(largest, one.size * std::max(system->endSize, 1.0f) + flight);
        }
        if (!frustum.Sees((low + high) * 0.5f, (high - low) * 0.5f + Vec3(largest))) continue;
        const std::size_t first = vertices.size();
        for (const Particles::Living &one : system->living) {
            const float age = 1 - one.life / one.startLife;
            Vec4 color = ToVector(one.color * Lerp(colors::White, system->endColor, age));
            const Vec3 position(place * Vec4(one.position, 1));
            const float size = one.size * LerpUnclamped(1, system->endSize, age),
                        most = Distance(position, eye) * LargestInView, half = std::min(size, most) / 2;
            // A particle of size 2 at distance 1 is drawn at 0.6, and its alpha falls to 0.36 / 4
            // = 0.09 of what it was.
            if (size > most) color.a *= most * most / (size * size);
            Vec3 x, y;
            // A stretched particle lies along its flight and turns about it to face the eye. Below
            // a speed of 0.01 there is no usable direction, so it is drawn as a plain one.
            if (system->stretched && SquaredLength(one.velocity) > 1e-4f) {
                const Vec3 velocity = glm::mat3(place) * one.velocity;
                y = velocity * system->exposure * 0.5f + Normalized(velocity) * half;
                x = Normalized(glm::cross(velocity, position - eye)) * half;
            } else {
                const float turn = one.turn * ToRadians, sine = std::sin(turn) * half, cosine = std::cos(turn) * half;
                x = right * cosine + up * sine;
                y = up * cosine - right * sine;
            }
            // `half` is at most 0.3 of the distance, so this shift can't carry it past the eye.
            const Vec3 at = system->before ? position + Normalized(eye - position) * half : position;
            quad(at - x - y, at - x + y, at + x + y, at + x - y, color, color);
        }
        finish(system->material.get(), (low + high) * 0.5f, first);
    }

    const float now = Time::Now();
    for (const Trail *trail : trails) {
        if (trail->points.empty() || hidden(*trail)) continue;
        // A copy, so that the ribbon can reach the present place without leaving a point in the
        // trail each time it is drawn.
        auto points = trail->points;
        if (trail->emitting && !points.back().ends)
            points.push_back({trail->Position(), trail->Object().RightAxis(), now, false});
        const std::size_t first = vertices.size();
        // Half the width, as a vector to one side. The direction comes from both neighbours, but
        // not across a break: if point 1 ends a ribbon, point 1 looks back to 0 and point 2 ahead
        // to 3.
        const auto side = [&](std::size_t i) {
            if (trail->flat) return points[i].side * (trail->width / 2);
            const std::size_t before = i > 0 && !points[i - 1].ends ? i - 1 : i,
                              after = i + 1 < points.size() && !points[i].ends ? i + 1 : i;
            return Normalized(glm::cross(points[after].position - points[before].position, points[i].position - eye)) *
                   (trail->width / 2);
        };
        const auto color = [&](std::size_t i) {
            return ToVector(trail->color * Lerp(colors::White, trail->endColor,
                                               (now - points[i].born) / std::max(trail->seconds, 0.01f)));
        };
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            if (points[i].ends) continue;
            const Vec3 a = points[i].position, b = points[i + 1].position;
            // Both quads at a point use the same side and colour there, so the ribbon shows no
            // seam.
            quad(a - side(i), a + side(i), b + side(i + 1), b - side(i + 1), color(i), color(i + 1));
        }
        finish(trail->material.get(), points.back().position, first);
    }

    for (const Line *line : lines) {
        if (hidden(*line)) continue;
        // The ends are used as world places; the object's matrix plays no part.
        const Vec3 middle = (line->from + line->to) * 0.5f;
        const Vec3 side = Normalized(glm::cross(line->to - line->from, middle - eye)) * (line->width / 2);
        const std::size_t first = vertices.size();
        quad(line->from - side, line->from + side, line->to + side, line->to - side, ToVector(line->fromColor),
            ToVector(line->toColor));
        finish(line->material.get(), middle, first);
    }

    for (const Flare *flare : flares) {
        if (hidden(*flare)) continue;
        const Vec3 position(DrawnMatrix(flare->Object())[3]);
        const float distance = Distance(position, eye),
                    half = std::min(flare->size / 2, distance * 0.16f); // a lamp beside the eye must not cover the view
        // The nearest distance also protects the division by `distance` below.
        if (distance >= flare->fadeDistance || distance < 0.05f || !frustum.Sees(position, Vec3(half))) continue;
        // Stands a little before its lamp, so that the lamp itself doesn't cut it
        const Vec3 before = position + (eye - position) * std::min(0.5f * half / distance + 0.1f / distance, 0.5f);
        // Full up to three quarters of the fade distance, then falling evenly: with 100 it is 1 at
        // 75 and 0.4 at 90.
        const float fade = std::min(1.0f, 4 * (1 - distance / flare->fadeDistance));
        const Vec4 color = ToVector(flare->color) * Vec4(fade, fade, fade, 1);
        const std::size_t first = vertices.size();
        const Vec3 x = right * half, y = up * half;
        quad(before - x - y, before - x + y, before + x + y, before + x - y, color, color);
        finish(nullptr, position, first, true, !flare->blocked);
    }
}

}
