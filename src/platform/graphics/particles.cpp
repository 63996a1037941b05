/*
 * Emits, moves and paints short-lived particles. Each AnimationUpdate ages and moves the live ones
 * through Simulate, then UpdateEmission works out how many are due from bursts and rate and passes
 * that count to Emit. Positions and velocities are in the node's space when `local` is set and in
 * world space otherwise, and Emit, Simulate, Bounds and Paint all have to agree on this. Simulate
 * drops a particle once its age reaches its life, so age / life stays below 1 when painting.
 */
#include "platform/graphics/particles.h"

#include "platform/base/random.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/regions.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

float RandomIn(Vec2 range) { return Random::cosmetic.Float(range.x, range.y); }

}   // namespace

void Particles::OnCreate() {
    Visual::OnCreate();
    for (const std::string& name : pictures) {
        // Unknown names are left out, so `regions` holds no nulls; if it ends up empty, particles
        // are painted as lights.
        if (const AtlasRegion* region = FindRegion(name, this)) regions.push_back(region);
    }
}

void Particles::OnShow() {
    if (playOnEnable) Play();
}

// Live particles from an earlier run are kept; only the clock and the carried fraction start over.
void Particles::Play() {
    time = emitRemainder = 0;
    isEmitting = true;
}

void Particles::Stop() { isEmitting = false; }

void Particles::Clear() {
    isEmitting = false;
    particles.clear();
}

void Particles::AnimationUpdate() {
    float deltaTime = realTime || GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (deltaTime <= 0) return;
    // Runs before the emission, so new particles are first painted at age 0, where they were
    // spawned.
    Simulate(deltaTime);
    if (isEmitting) UpdateEmission(deltaTime);
}

// The range includes `from` but not `to`, so a burst on the border of two updates fires once.
int Particles::BurstsBetween(float from, float to) const {
    int due = 0;
    for (const Burst& burst : bursts) {
        if (burst.at >= from && burst.at < to) due += burst.count;
    }
    return due;
}

void Particles::UpdateEmission(float seconds) {
    int due = BurstsBetween(time, time + seconds);
    time += seconds;
    if (duration > 0 && time >= duration) {
        if (loops) {
            // Keeps the overshoot: with duration 1, a step from 0.9 to 1.1 continues at 0.1, and
            // the bursts in the first 0.1 s are added.
            time -= duration;
            due += BurstsBetween(0, time);
        } else isEmitting = false;
    }
    if (duration <= 0 && rate <= 0) {
        isEmitting = std::any_of(bursts.begin(), bursts.end(), [&](const Burst& burst) { return burst.at >= time; });
    }
    emitRemainder += rate * seconds;
    // Emits whole particles and carries the rest: at rate 25 a step of 0.05 s gives 1.25, so one
    // now and 0.25 kept.
    due += static_cast<int>(emitRemainder);
    emitRemainder -= std::floor(emitRemainder);
    Emit(due);
}

void Particles::Emit(int count) {
    Random& random = Random::cosmetic;
    Matrix space = local ? Matrix() : GetNode()->WorldMatrix();
    float scale = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (int index = 0; index < count; ++index) {
        Particle& particle = particles.emplace_back();
        float heading = direction + RandomIn({-spread / 2, spread / 2});
        Vec2 start;
        if (radius > 0) {
            // The square root spreads particles evenly over the area: a quarter of them land
            // within half the radius.
            float distance = std::sqrt(random.Float()) * radius;
            start = FromAngle(heading) * distance;
        } else if (area != Vec2{}) {
            start.x = RandomIn({-area.x / 2, area.x / 2});
            start.y = RandomIn({-area.y / 2, area.y / 2});
        }
        particle.position = space * start;
        // Normalizing leaves only the direction from the matrix; the node's size enters once,
        // through `scale`.
        particle.velocity = space.TransformVector(FromAngle(heading)).Normalized() * (RandomIn(speed) * scale);
        particle.age = 0;
        // The minimum keeps age / life from dividing by zero.
        particle.life = std::max(RandomIn(life), 0.001f);
        particle.size = RandomIn(size) * scale;
        particle.rotation = RandomIn(rotation);
        particle.spin = RandomIn(spin);
        particle.region = regions.empty() ? nullptr : random.Pick(regions);
    }
}

void Particles::Simulate(float seconds) {
    // Exponential damping slows velocity equally at any frame rate, as two half steps multiply to
    // the same factor as a full one.
    float damping = std::exp(-drag * seconds);
    float scale = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (Particle& particle : particles) {
        particle.age += seconds;
        particle.velocity = particle.velocity * damping + acceleration * (scale * seconds);
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
}

Rect Particles::Bounds() const {
    if (particles.empty()) return {};
    Rect bounds{particles[0].position, particles[0].position};
    float largest = 0;
    for (const Particle& particle : particles) {
        bounds.min = {std::min(bounds.min.x, particle.position.x), std::min(bounds.min.y, particle.position.y)};
        bounds.max = {std::max(bounds.max.x, particle.position.x), std::max(bounds.max.y, particle.position.y)};
        largest = std::max(largest, particle.size);
    }
    // The size multiplier runs from 1 to endSize, so the larger of the two covers the whole
    // lifetime.
    bounds = bounds.Expanded(largest * std::max(endSize, 1.0f));
    if (local) return bounds;
    Matrix space = GetNode()->WorldMatrix().Inverse();
    Vec2 center = space * bounds.Center(), half = bounds.Size() * 0.5f;
    // Box around the turned box: half sizes (2, 1) turned by 90 degrees become (1, 2).
    Vec2 extent{std::abs(space.right.x) * half.x + std::abs(space.up.x) * half.y,
                std::abs(space.right.y) * half.x + std::abs(space.up.y) * half.y};
    return {center - extent, center + extent};
}

Color Particles::ColorAt(float t) const {
    if (colors.empty()) return {};
    // With three colours, t = 0.75 gives position 1.5, halfway between the second and the third.
    float position = t * static_cast<float>(colors.size() - 1);
    auto first = std::min(static_cast<size_t>(position), colors.size() - 1);
    return Lerp(colors[first], colors[std::min(first + 1, colors.size() - 1)], position - std::floor(position));
}

void Particles::Paint(Painter& painter) {
    if (!local) painter.UseWorldSpace();
    Matrix space = painter.transform;
    Tint baseTint = painter.tint;
    for (const Particle& particle : particles) {
        float t = particle.age / particle.life;
        painter.tint.color = baseTint.color * ColorAt(t);
        // A fade of 0 never passes its test, so neither division can be by zero.
        if (t < fadeIn) painter.tint.color.alpha *= t / fadeIn;
        if (t > 1 - fadeOut) painter.tint.color.alpha *= (1 - t) / fadeOut;
        PaintOne(painter, particle, space);
    }
}

void Particles::PaintOne(Painter& painter, const Particle& particle, const Matrix& space) const {
    float speed = alignToVelocity || stretch > 0 ? particle.velocity.Length() : 0;
    // An image points up, which is 90 degrees, so upward motion adds no rotation.
    float angle = particle.rotation + (speed > 0 && alignToVelocity ? particle.velocity.Angle() - 90 : 0);
    float size = particle.size * Lerp(1.0f, endSize, particle.age / particle.life);
    // The light is drawn with radius 1, hence a natural size of 2 by 2.
    Vec2 naturalSize = particle.region ? particle.region->bounds.Size() : Vec2{2, 2};
    float scale = size / std::max(naturalSize.x, naturalSize.y);
    float elongation = 1 + speed * stretch / std::max(size, 1e-6f);
    painter.transform = space * Matrix::FromTransform(particle.position, angle, {scale, scale * elongation});
    if (particle.region) painter.Draw(*particle.region);
    else painter.DrawLight({}, 1);
}

COMPONENT(Particles)

}   // namespace engine
