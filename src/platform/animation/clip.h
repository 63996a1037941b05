#pragma once

#include "platform/animation/motion.h"

namespace engine {

// What a clip changes of a part. Place and turn are added to what the part has at rest, the scale is multiplied;
// the others take its place.
enum class Channel : uint8_t { X, Y, Turn, ScaleX, ScaleY, Red, Green, Blue, Alpha, Flash, Count };
constexpr size_t channelCount = static_cast<size_t>(Channel::Count);

// One movement of a machine's or a panel's parts, with the operations that it calls. Clips stand in the files of
// Resources/Animations; a component names one as "Bosses/Roach/Stunned":
//
//     const Clip* stunAnim = nullptr;
//     ...
//     co_await Seconds(stunAnim->length);
struct Clip {
    struct Track {
        size_t part;
        Channel channel;
        float side;   // -1 on the right of a pair that moves mirrored
        Motion motion;
    };
    // What changes at once: pictures, or whether the part is active.
    struct Switch {
        size_t part;
        bool isPicture;
        float length = 0;   // s
        std::vector<float> times;
        std::vector<std::string> pictures;
        std::vector<bool> active;

        size_t At(float time) const;
    };
    struct Event {
        float time;
        std::string operation;
        Json value;
    };

    std::string name;
    float length = 0;    // s
    float fade = 0.1f;   // s, in which the parts go over from the clip before
    bool loop = false;
    bool alone = false;   // what always moves stands still meanwhile
    std::string then;     // the state that follows

    std::vector<std::string> parts;   // by name, wherever below the animator, or by path; "." is its own node
    std::vector<Track> tracks;
    std::vector<Switch> switches;
    std::vector<Event> events;   // by time

    static const Clip* Find(std::string_view path);
    static Clip Read(const Json& from, std::string name, Reader& reader);
};

void ReadValue(const Json& from, const Clip*& value, Reader& reader);
inline Json WriteValue(const Clip* value) { return value ? Json(value->name) : Json(); }
template <>
struct Description<const Clip*> {
    static std::string Text() { return "clip, by its file and name"; }
};

}   // namespace engine
