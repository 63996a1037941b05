/*
 * Reads animation curves from JSON and samples them at a given moment. ReadMotions sorts its input
 * into wave text, a constant or a list of keys, and fills one Motion per component. Evaluate later
 * samples a wave by its age, or finds the two keys around a time and eases between them. Sampling
 * keeps no state, so one curve can serve several parts at different times.
 */
#include "platform/animation/motion.h"

#include <charconv>

namespace engine {

namespace {

// Hashes an integer to [0, 1).
float Hash(int number) {
    // Unsigned arithmetic wraps, so negative and large numbers hash without overflow.
    uint32_t mixed = static_cast<uint32_t>(number) * 0x9E3779B9u;
    mixed = (mixed ^ (mixed >> 15)) * 0x85EBCA6Bu;
    // The 24 bits left after the shift fit a float exactly, so the largest result is (2^24 - 1) /
    // 2^24 and never rounds up to 1.
    return static_cast<float>((mixed ^ (mixed >> 13)) >> 8) / (1 << 24);
}

// Cosine ease from 0 to 1.
float Smooth(float t) { return (1 - std::cos(t * pi)) / 2; }

}   // namespace

float Motion::EvaluateWave(double age) const {
    constexpr float stroke = 0.35f;        // fraction of a beat taken by the fast stroke
    // Dropping a whole number of cycles leaves t where it was, so the periodic shapes pass the
    // restart without a jump.
    constexpr double maxCycles = 36'000;   // then the wave starts over, or it would get coarse after days
    // The remainder is taken in double, before the precision of a long age is lost. At age 1,
    // period 0.8 and phase 0.25 this gives 1.25 + 0.25 = 1.5, so cycle is 1 and t is 0.5.
    float cycles = static_cast<float>(std::fmod(age, maxCycles * period)) / period + phase;
    float cycle = std::floor(cycles), t = cycles - cycle;
    // Each cycle starts at the hash of its number and ends at the hash of the next one, so the
    // noise is continuous and the same age gives the same value.
    auto noise = [&] {
        int number = static_cast<int>(cycle);
        return Lerp(Hash(number), Hash(number + 1), Smooth(t));
    };
    auto between = [&](float height) { return Lerp(low, high, height); };
    switch (wave) {
        case Wave::Sway: return between((1 + std::sin(t * 2 * pi)) / 2);
        case Wave::Pulse: return between(Smooth(t * 2));
        // Both branches give 1 at t = 0.35, so the height has no jump where the stroke turns.
        case Wave::Beat: return between(t < stroke ? Smooth(t / stroke) : Smooth((1 - t) / (1 - stroke)));
        case Wave::Shake:
        case Wave::Flicker: return between(noise());
        case Wave::Blink: return t < 0.5f ? high : low;
        // Only completed cycles are wrapped to a full turn. With high = 90, cycle 5 and t 0.5 this
        // is 450 mod 360 + 45 = 135.
        case Wave::Spin: return std::fmod(high * cycle, 360.0f) + high * t;
        case Wave::Jump: return std::fmod(high * cycle, 360.0f);
        case Wave::None: break;
    }
    return 0;
}

float Motion::Evaluate(float time, double age, float rest) const {
    if (wave != Wave::None) return EvaluateWave(age);
    // The rest value is put in at sampling time, so the keys don't depend on a particular part.
    auto value = [&](const Key& key) { return key.atRest ? rest : key.value; };
    // Needs at least one key. Holding the last value here also guarantees that the search below
    // stops at a later key.
    if (time >= keys.back().time) return value(keys.back());
    size_t next = 0;
    while (keys[next].time <= time) ++next;
    // Before the first key its value is held.
    if (next == 0) return value(keys[0]);
    const Key &before = keys[next - 1], &after = keys[next];
    // The search leaves before.time <= time < after.time, so the divisor is positive. Between keys
    // at 0.2 and 0.5, time 0.35 is eased from 0.5.
    return Lerp(value(before), value(after), ApplyEase(after.ease, (time - before.time) / (after.time - before.time)));
}

namespace {

// Repeated spaces yield no empty words. The views point into the text, which must outlive them.
std::vector<std::string_view> Split(std::string_view text) {
    std::vector<std::string_view> words;
    while (!text.empty()) {
        size_t end = std::min(text.find(' '), text.size());
        if (end > 0) words.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return words;
}

// The whole word must be a number, so "12px" fails although it starts with one.
bool ReadNumber(std::string_view text, float& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

// Capitalises the first letter to match the enum, so "sway" finds Sway. An unknown name becomes
// None, which ReadWave reports.
Motion::Wave ParseWave(std::string_view name) {
    std::string capital(name);
    if (!capital.empty() && capital[0] >= 'a') capital[0] -= 'a' - 'A';
    return EnumValue<Motion::Wave>(capital).value_or(Motion::Wave::None);
}

// Parses e.g. "sway 12 0.8 0.25": wave, amplitude or range, period in s, phase.
Motion ReadWave(const std::string& text, const MotionFormat& format, Reader& reader) {
    using Wave = Motion::Wave;
    std::vector<std::string_view> words = Split(text);
    Motion motion;
    motion.wave = words.empty() ? Wave::None : ParseWave(words[0]);
    if (motion.wave == Wave::None || words.size() < 2 || words.size() > 4) {
        reader.Error("\"" + text + "\" should be a wave such as \"sway 12 0.8\"");
        return motion;
    }
    size_t dots = words[1].find("..");
    bool isRange = dots != std::string_view::npos;
    bool isValid =
        isRange ? ReadNumber(words[1].substr(0, dots), motion.low) && ReadNumber(words[1].substr(dots + 2), motion.high)
                : ReadNumber(words[1], motion.high);
    // EvaluateWave divides by the period, so zero and negative values are rejected.
    if (words.size() > 2) isValid = isValid && ReadNumber(words[2], motion.period) && motion.period > 0;
    if (words.size() > 3) isValid = isValid && ReadNumber(words[3], motion.phase);
    if (!isValid) reader.Error("\"" + text + "\" has an invalid number");
    if (!isRange && format.needsRange) reader.Error("\"" + text + "\" needs a range such as 0.4..1");
    // Turns an amplitude into bounds, low first because it needs the unshifted amplitude. With
    // neutral 1, "sway 0.1" becomes 0.9..1.1 and "pulse 0.1" becomes 1..1.1. Spin and Jump keep
    // their degrees per period.
    if (!isRange && motion.wave != Wave::Spin && motion.wave != Wave::Jump) {
        bool isSymmetric = motion.wave == Wave::Sway || motion.wave == Wave::Shake;
        motion.low = format.neutral - (isSymmetric ? motion.high : 0);
        motion.high += format.neutral;
    }
    return motion;
}

// Reads a scalar, a vector or an RGB colour.
std::array<float, 3> ReadNumbers(const Json& from, const MotionFormat& format, Reader& reader) {
    if (format.isColor) {
        Color color;
        ReadValue(from, color, reader);
        return {color.red, color.green, color.blue};
    }
    if (format.count == 2) {
        Vec2 pair;
        ReadValue(from, pair, reader);
        return {pair.x, pair.y};
    }
    float number = 0;
    ReadValue(from, number, reader);
    return {number};
}

}   // namespace

std::vector<Motion> ReadMotions(const Json& from, const MotionFormat& format, Reader& reader) {
    // Every component gets the same wave. Text for a colour goes on to ReadNumbers as a constant.
    if (from.IsString() && !format.isColor) return std::vector(format.count, ReadWave(from.AsString(), format, reader));
    std::vector<Motion> motions(format.count);
    // Adds a key to every component at once, which keeps their key lists equally long.
    auto add = [&](float time, const Json& value, Ease ease) {
        std::array<float, 3> numbers{};
        if (!value.IsNull()) numbers = ReadNumbers(value, format, reader);
        for (size_t index = 0; index < format.count; ++index) {
            motions[index].keys.push_back({time, numbers[index], ease, value.IsNull()});
        }
    };
    // A pair such as [3, 4] doesn't start with an array, so it is a constant, stored as a single
    // key at time 0.
    if (!from.IsArray() || !from[0].IsArray()) {
        add(0, from, Ease::Linear);
        return motions;
    }
    // Starts from rest, so with a first key of 30 at 0.2 s the part eases towards 30 instead of
    // holding it from the beginning.
    if (from[0][0].AsNumber() > 0) add(0, Json(), Ease::Linear);
    float last = -1;
    for (size_t index = 0; index < from.Size(); ++index) {
        const Json& key = from[index];
        Reader::Scope scope(reader, std::to_string(index + 1));
        float time = static_cast<float>(key[0].AsNumber(-1));
        // A rejected key leaves last unchanged, so the next one is compared with the last accepted
        // key.
        if (key.Size() < 2 || key.Size() > 3 || time <= last) {
            reader.Error("should be [time, value, ease], later than the one before");
            continue;
        }
        Ease ease = Ease::InOutSine;
        if (key.Size() == 3) ReadValue(key[2], ease, reader);
        add(time, key[1], ease);
        last = time;
    }
    // If no key was accepted, a rest key gives Evaluate something to return.
    if (motions[0].keys.empty()) add(0, Json(), Ease::Linear);
    return motions;
}

}   // namespace engine
