#pragma once

#include "platform/animation/motion.h"

namespace engine {

// An animatable value of a part. Position and rotation are added to the rest pose, scale multiplies it, and the other
// channels replace it.
enum class Channel : uint8_t { X, Y, Rotation, ScaleX, ScaleY, Red, Green, Blue, Alpha, Flash, Count };
constexpr size_t channelCount = static_cast<size_t>(Channel::Count);

// One animation of a set of parts, with its events. Clips are defined in Resources/Animations; a component refers to
// one by a path such as "Bosses/Roach/Stunned":
//
//     const Clip* stunAnim = nullptr;
//     ...
//     co_await Seconds(stunAnim->length);
struct Clip {
    struct Track {
        size_t part;
        Channel channel;
        float sign;   // -1 for the right part of a mirrored pair
        Motion motion;
    };
    // A track without interpolation: the part's sprite or its active flag.
    struct DiscreteTrack {
        size_t part;
        bool isPicture;
        float length = 0;   // s
        std::vector<float> times;
        std::vector<std::string> pictures;
        std::vector<bool> active;

        size_t IndexAt(float time) const;
    };
    struct Event {
        float time;
        std::string method;
        Json value;
    };

    std::string name;
    float length = 0;    // s
    float fade = 0.1f;   // s, cross-fade from the previous clip
    bool loop = false;
    bool alone = false;   // suppresses the "always" clip while playing
    std::string then;     // next state

    std::vector<std::string> parts;   // descendant names or paths; "." is the animator's node
    std::vector<Track> tracks;
    std::vector<DiscreteTrack> discreteTracks;
    std::vector<Event> events;   // sorted by time

    static const Clip* Find(std::string_view path);
    static Clip Read(const Json& from, std::string name, Reader& reader);
};

void ReadValue(const Json& from, const Clip*& value, Reader& reader);
inline Json WriteValue(const Clip* value) { return value ? Json(value->name) : Json(); }
template <>
struct Description<const Clip*> {
    static std::string Text() { return "clip path (file/name)"; }
};

}   // namespace engine
