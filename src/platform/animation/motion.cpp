#include "platform/animation/motion.h"

#include <charconv>

namespace engine {

namespace {

// Anything between 0 and 1, always the same for the same number.
float Chance(int number) {
    uint32_t mixed = static_cast<uint32_t>(number) * 0x9E3779B9u;
    mixed = (mixed ^ (mixed >> 15)) * 0x85EBCA6Bu;
    return static_cast<float>((mixed ^ (mixed >> 13)) >> 8) / (1 << 24);
}

// Softly from 0 to 1.
float Soft(float share) { return (1 - std::cos(share * pi)) / 2; }

}   // namespace

float Motion::WaveAt(float age) const {
    constexpr float stroke = 0.35f;   // of a beat: the share that the quick way takes
    float passes = age / period + from;
    float pass = std::floor(passes), share = passes - pass;
    auto random = [&] {
        int number = static_cast<int>(pass);
        return Mix(Chance(number), Chance(number + 1), Soft(share));
    };
    auto between = [&](float height) { return Mix(low, high, height); };
    switch (wave) {
        case Wave::Sway: return between((1 + std::sin(share * 2 * pi)) / 2);
        case Wave::Pulse: return between(Soft(share * 2));
        case Wave::Beat: return between(share < stroke ? Soft(share / stroke) : Soft((1 - share) / (1 - stroke)));
        case Wave::Shake:
        case Wave::Flicker: return between(random());
        case Wave::Blink: return share < 0.5f ? high : low;
        case Wave::Spin: return std::fmod(high * pass, 360.0f) + high * share;
        case Wave::Jump: return std::fmod(high * pass, 360.0f);
        case Wave::None: break;
    }
    return 0;
}

float Motion::At(float time, float age, float rest) const {
    if (wave != Wave::None) return WaveAt(age);
    auto value = [&](const Key& key) { return key.atRest ? rest : key.value; };
    if (time >= keys.back().time) return value(keys.back());
    size_t next = 0;
    while (keys[next].time <= time) ++next;
    if (next == 0) return value(keys[0]);
    const Key &before = keys[next - 1], &after = keys[next];
    return Mix(value(before), value(after), Eased(after.ease, (time - before.time) / (after.time - before.time)));
}

namespace {

std::vector<std::string_view> Split(std::string_view text) {
    std::vector<std::string_view> words;
    while (!text.empty()) {
        size_t end = std::min(text.find(' '), text.size());
        if (end > 0) words.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return words;
}

bool ReadNumber(std::string_view text, float& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

Motion::Wave WaveNamed(std::string_view name) {
    std::string capital(name);
    if (!capital.empty() && capital[0] >= 'a') capital[0] -= 'a' - 'A';
    return EnumValue<Motion::Wave>(capital).value_or(Motion::Wave::None);
}

// "sway 12 0.8 0.25": the wave, how far, the period in s, the share of it to begin with.
Motion ReadWave(const std::string& text, const MotionForm& form, Reader& reader) {
    using Wave = Motion::Wave;
    std::vector<std::string_view> words = Split(text);
    Motion motion;
    motion.wave = words.empty() ? Wave::None : WaveNamed(words[0]);
    if (motion.wave == Wave::None || words.size() < 2 || words.size() > 4) {
        reader.Fault("\"" + text + "\" should be a wave such as \"sway 12 0.8\"");
        return motion;
    }
    size_t dots = words[1].find("..");
    bool isRange = dots != std::string_view::npos;
    bool isRead =
        isRange ? ReadNumber(words[1].substr(0, dots), motion.low) && ReadNumber(words[1].substr(dots + 2), motion.high)
                : ReadNumber(words[1], motion.high);
    if (words.size() > 2) isRead = isRead && ReadNumber(words[2], motion.period) && motion.period > 0;
    if (words.size() > 3) isRead = isRead && ReadNumber(words[3], motion.from);
    if (!isRead) reader.Fault("\"" + text + "\" has a wrong number");
    if (!isRange && form.needsRange) reader.Fault("\"" + text + "\" needs a range such as 0.4..1");
    if (!isRange && motion.wave != Wave::Spin && motion.wave != Wave::Jump) {
        bool toBothSides = motion.wave == Wave::Sway || motion.wave == Wave::Shake;
        motion.low = form.neutral - (toBothSides ? motion.high : 0);
        motion.high += form.neutral;
    }
    return motion;
}

// The numbers of one value: one, two or a colour's three.
std::array<float, 3> ReadNumbers(const Json& from, const MotionForm& form, Reader& reader) {
    if (form.isColor) {
        Color color;
        ReadValue(from, color, reader);
        return {color.red, color.green, color.blue};
    }
    if (form.count == 2) {
        Vec2 pair;
        ReadValue(from, pair, reader);
        return {pair.x, pair.y};
    }
    float number = 0;
    ReadValue(from, number, reader);
    return {number};
}

}   // namespace

std::vector<Motion> ReadMotions(const Json& from, const MotionForm& form, Reader& reader) {
    if (from.IsText() && !form.isColor) return std::vector(form.count, ReadWave(from.AsText(), form, reader));
    std::vector<Motion> motions(form.count);
    auto add = [&](float time, const Json& value, Ease ease) {
        std::array<float, 3> numbers{};
        if (!value.IsNone()) numbers = ReadNumbers(value, form, reader);
        for (size_t index = 0; index < form.count; ++index) {
            motions[index].keys.push_back({time, numbers[index], ease, value.IsNone()});
        }
    };
    if (!from.IsList() || !from[0].IsList()) {
        add(0, from, Ease::Linear);
        return motions;
    }
    if (from[0][0].AsNumber() > 0) add(0, Json(), Ease::Linear);
    float last = -1;
    for (size_t index = 0; index < from.Size(); ++index) {
        const Json& key = from[index];
        Reader::Place place(reader, std::to_string(index + 1));
        float time = static_cast<float>(key[0].AsNumber(-1));
        if (key.Size() < 2 || key.Size() > 3 || time <= last) {
            reader.Fault("should be [time, value, ease], later than the one before");
            continue;
        }
        Ease ease = Ease::InOutSine;
        if (key.Size() == 3) ReadValue(key[2], ease, reader);
        add(time, key[1], ease);
        last = time;
    }
    if (motions[0].keys.empty()) add(0, Json(), Ease::Linear);
    return motions;
}

}   // namespace engine
