#pragma once

#include <limits>
#include <optional>
#include <string>

#include "platform/base/random.h"
#include "platform/io/record.h"
#include "platform/io/text_container.h"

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

    // Serializes a record for a remote player, and back. Invalid bytes give nullopt.
    template <Record Type>
    static std::string ObjectToByteArray(const Type& record) {
        return PackText(WriteRecord(record).Write());
    }
    template <Record Type>
    static std::optional<Type> ByteArrayToObject(std::string_view bytes) {
        Type record;
        if (Read(bytes, FieldsOf(record))) return record;
        return {};
    }

    inline static Random rng = Random::FromEntropy();

private:
    static bool Read(std::string_view bytes, Fields fields);
};
