#pragma once

#include <limits>
#include <optional>
#include <string>

#include "game/core/object_stream.h"
#include "platform/base/random.h"

// Miscellaneous helpers.
class Ulvo {
public:
    template <class List>
    static void Shuffle(List& list) {
        rng.Shuffle(list);
    }

    // Call once per frame to count `value` down, in seconds. Returns 0 while it runs, 1 when it expires and -1
    // afterwards. A positive `manualTime` subtracts 0.1 s instead of the frame time.
    static constexpr float StopValue = -std::numeric_limits<float>::infinity();
    static int ManualCoutdown(float& value, float manualTime = 0);

    // Serializes a record for a remote player, and back. Bytes that aren't exactly such a record give nullopt.
    template <class Type>
    static std::string ObjectToByteArray(Type record) {
        ObjectStream writer;
        writer.Transfer(record);
        return writer.Bytes();
    }
    template <class Type>
    static std::optional<Type> ByteArrayToObject(std::string_view bytes) {
        Type record;
        if (ObjectStream(bytes).Transfer(record)) return record;
        return {};
    }

    inline static Random rng = Random::FromEntropy();
};
