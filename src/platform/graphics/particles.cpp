#include "platform/graphics/particles.h"

#include "platform/base/random.h"
#include "platform/graphics/painter.h"
#include "platform/graphics/pictures.h"
#include "platform/scene/time.h"

namespace engine {

namespace {

float Between(Vec2 range) { return Random::looks.Fraction(range.x, range.y); }

}   // namespace

void Particles::Created() {
    Visual::Created();
    for (const std::string& name : pictures) {
        if (const Picture* picture = FindPicture(name, this)) drawn.push_back(picture);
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
    float passed = realTime || GetNode()->IsRealTime() ? Time::RealDelta() : Time::Delta();
    if (passed <= 0) return;
    Move(passed);
    if (isSending) Send(passed);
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
    Random& chance = Random::looks;
    Matrix space = local ? Matrix() : GetNode()->World();
    float unit = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (int number = 0; number < count; ++number) {
        Particle& particle = flying.emplace_back();
        float heading = direction + Between({-spread / 2, spread / 2});
        Vec2 start;
        if (radius > 0) {
            float away = std::sqrt(chance.Fraction()) * radius;
            start = FromAngle(heading) * away;
        } else if (area != Vec2{}) {
            start.x = Between({-area.x / 2, area.x / 2});
            start.y = Between({-area.y / 2, area.y / 2});
        }
        particle.place = space * start;
        particle.speed = space.Direction(FromAngle(heading)).Normalized() * (Between(speed) * unit);
        particle.age = 0;
        particle.life = std::max(Between(life), 0.001f);
        particle.size = Between(size) * unit;
        particle.turn = Between(turn);
        particle.spin = Between(spin);
        particle.picture = drawn.empty() ? nullptr : chance.Pick(drawn);
    }
}

void Particles::Move(float seconds) {
    float kept = std::exp(-drag * seconds);
    float unit = local ? 1 : std::abs(GetNode()->WorldScale().x);
    for (Particle& particle : flying) {
        particle.age += seconds;
        particle.speed = particle.speed * kept + pull * (unit * seconds);
        particle.place += particle.speed * seconds;
        particle.turn += particle.spin * seconds;
    }
    std::erase_if(flying, [](const Particle& particle) { return particle.age >= particle.life; });
}

Box Particles::Bounds() const {
    if (flying.empty()) return {};
    Box cover{flying[0].place, flying[0].place};
    float largest = 0;
    for (const Particle& particle : flying) {
        cover.min = {std::min(cover.min.x, particle.place.x), std::min(cover.min.y, particle.place.y)};
        cover.max = {std::max(cover.max.x, particle.place.x), std::max(cover.max.y, particle.place.y)};
        largest = std::max(largest, particle.size);
    }
    cover = cover.Grown(largest * std::max(endSize, 1.0f));
    if (local) return cover;
    Matrix space = GetNode()->World().Inverse();
    Vec2 middle = space * cover.Middle(), half = cover.Size() * 0.5f;
    Vec2 reach{std::abs(space.right.x) * half.x + std::abs(space.up.x) * half.y,
               std::abs(space.right.y) * half.x + std::abs(space.up.y) * half.y};
    return {middle - reach, middle + reach};
}

Color Particles::ColorAt(float share) const {
    if (colors.empty()) return {};
    float place = share * static_cast<float>(colors.size() - 1);
    auto first = std::min(static_cast<size_t>(place), colors.size() - 1);
    return Mix(colors[first], colors[std::min(first + 1, colors.size() - 1)], place - std::floor(place));
}

void Particles::Paint(Painter& painter) {
    if (!local) painter.StandInWorld();
    Matrix space = painter.place;
    Ink whole = painter.ink;
    for (const Particle& particle : flying) {
        float share = particle.age / particle.life;
        painter.ink.color = whole.color * ColorAt(share);
        if (share < fadeIn) painter.ink.color.alpha *= share / fadeIn;
        if (share > 1 - fadeOut) painter.ink.color.alpha *= (1 - share) / fadeOut;
        PaintOne(painter, particle, space);
    }
}

void Particles::PaintOne(Painter& painter, const Particle& particle, const Matrix& space) const {
    float speed = alongFlight || stretch > 0 ? particle.speed.Length() : 0;
    float turn = particle.turn + (speed > 0 && alongFlight ? particle.speed.Angle() - 90 : 0);
    float size = particle.size * Mix(1.0f, endSize, particle.age / particle.life);
    Vec2 own = particle.picture ? particle.picture->bounds.Size() : Vec2{2, 2};
    float scale = size / std::max(own.x, own.y);
    float longer = 1 + speed * stretch / std::max(size, 1e-6f);
    painter.place = space * Matrix::At(particle.place, turn, {scale, scale * longer});
    if (particle.picture) painter.Draw(*particle.picture);
    else painter.DrawLight({}, 1);
}

COMPONENT(Particles)

}   // namespace engine
