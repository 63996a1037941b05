#include "platform/graphics/particles.h"

#include "platform/base/random.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

float RandomIn(Vec2 range) { return Random::looks.Fraction(range.x, range.y); }

}   // namespace

void Particles::Created() {
    Visual::Created();
    for (const std::string& name : pictures) {
        if (const Picture* region = FindPicture(name, this)) drawn.push_back(region);
    }
}

void Particles::Shown() {
    if (playsAtOnce) Play();
}

void Particles::Play() {
    time = owed = 0;
    isSending = true;
}

void Particles::Stop() { isSending = false; }

void Particles::Clear() {
    isSending = false;
    flying.clear();
}

void Particles::Animate() {
    float deltaTime = realTime || GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (deltaTime <= 0) return;
    Move(deltaTime);
    if (isSending) Send(deltaTime);
}

int Particles::BurstsBetween(float from, float to) const {
    int due = 0;
    for (const Burst& burst : bursts) {
        if (burst.at >= from && burst.at < to) due += burst.count;
    }
    return due;
}

void Particles::Send(float seconds) {
    int due = BurstsBetween(time, time + seconds);
    time += seconds;
    if (duration > 0 && time >= duration) {
        if (loops) {
            time -= duration;
            due += BurstsBetween(0, time);
        } else isSending = false;
    }
    if (duration <= 0 && rate <= 0) {
        isSending = std::any_of(bursts.begin(), bursts.end(), [&](const Burst& burst) { return burst.at >= time; });
    }
    owed += rate * seconds;
    due += static_cast<int>(owed);
    owed -= std::floor(owed);
    Emit(due);
}

void Particles::Emit(int count) {
    Random& random = Random::looks;
    Matrix space = local ? Matrix() : GetNode()->World();
    float scale = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (int index = 0; index < count; ++index) {
        Particle& particle = flying.emplace_back();
        float heading = direction + RandomIn({-spread / 2, spread / 2});
        Vec2 start;
        if (radius > 0) {
            float distance = std::sqrt(random.Fraction()) * radius;
            start = FromAngle(heading) * distance;
        } else if (area != Vec2{}) {
            start.x = RandomIn({-area.x / 2, area.x / 2});
            start.y = RandomIn({-area.y / 2, area.y / 2});
        }
        particle.place = space * start;
        particle.speed = space.Direction(FromAngle(heading)).Normalized() * (RandomIn(speed) * scale);
        particle.age = 0;
        particle.life = std::max(RandomIn(life), 0.001f);
        particle.size = RandomIn(size) * scale;
        particle.turn = RandomIn(turn);
        particle.spin = RandomIn(spin);
        particle.picture = drawn.empty() ? nullptr : random.Pick(drawn);
    }
}

void Particles::Move(float seconds) {
    float damping = std::exp(-drag * seconds);
    float scale = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (Particle& particle : flying) {
        particle.age += seconds;
        particle.speed = particle.speed * damping + pull * (scale * seconds);
        particle.place += particle.speed * seconds;
        particle.turn += particle.spin * seconds;
    }
    std::erase_if(flying, [](const Particle& particle) { return particle.age >= particle.life; });
}

Box Particles::Bounds() const {
    if (flying.empty()) return {};
    Box bounds{flying[0].place, flying[0].place};
    float largest = 0;
    for (const Particle& particle : flying) {
        bounds.min = {std::min(bounds.min.x, particle.place.x), std::min(bounds.min.y, particle.place.y)};
        bounds.max = {std::max(bounds.max.x, particle.place.x), std::max(bounds.max.y, particle.place.y)};
        largest = std::max(largest, particle.size);
    }
    bounds = bounds.Grown(largest * std::max(endSize, 1.0f));
    if (local) return bounds;
    Matrix space = GetNode()->World().Inverse();
    Vec2 center = space * bounds.Middle(), half = bounds.Size() * 0.5f;
    Vec2 extent{std::abs(space.right.x) * half.x + std::abs(space.up.x) * half.y,
                std::abs(space.right.y) * half.x + std::abs(space.up.y) * half.y};
    return {center - extent, center + extent};
}

Color Particles::ColorAt(float t) const {
    if (colors.empty()) return {};
    float position = t * static_cast<float>(colors.size() - 1);
    auto first = std::min(static_cast<size_t>(position), colors.size() - 1);
    return Mix(colors[first], colors[std::min(first + 1, colors.size() - 1)], position - std::floor(position));
}

void Particles::Paint(Painter& painter) {
    if (!local) painter.StandInWorld();
    Matrix space = painter.place;
    Ink baseTint = painter.ink;
    for (const Particle& particle : flying) {
        float t = particle.age / particle.life;
        painter.ink.color = baseTint.color * ColorAt(t);
        if (t < fadeIn) painter.ink.color.alpha *= t / fadeIn;
        if (t > 1 - fadeOut) painter.ink.color.alpha *= (1 - t) / fadeOut;
        PaintOne(painter, particle, space);
    }
}

void Particles::PaintOne(Painter& painter, const Particle& particle, const Matrix& space) const {
    float speed = alongFlight || stretch > 0 ? particle.speed.Length() : 0;
    float angle = particle.turn + (speed > 0 && alongFlight ? particle.speed.Angle() - 90 : 0);
    float size = particle.size * Mix(1.0f, endSize, particle.age / particle.life);
    Vec2 naturalSize = particle.picture ? particle.picture->bounds.Size() : Vec2{2, 2};
    float scale = size / std::max(naturalSize.x, naturalSize.y);
    float elongation = 1 + speed * stretch / std::max(size, 1e-6f);
    painter.place = space * Matrix::At(particle.place, angle, {scale, scale * elongation});
    if (particle.picture) painter.Draw(*particle.picture);
    else painter.DrawLight({}, 1);
}

COMPONENT(Particles)

}   // namespace engine
