#pragma once

#include <limits>
#include <optional>
#include <string>

#include "platform/base/random.h"
#include "platform/io/record.h"
#include "platform/io/text_container.h"

// Small helpers of many rooms.
class Ulvo {
public:
    template <class List>
    static void Shuffle(List& list) {
        rng.Shuffle(list);
    }

    // A countdown is a number of seconds that is given here once a frame: 1 when it is over, 0 before, -1 afterwards.
    // Above 0, `manualTime` takes a tenth of a second from it instead of the frame's time.
    static constexpr float StopValue = -std::numeric_limits<float>::infinity();
    static int ManualCoutdown(float& value, float manualTime = 0);

    // A record as bytes for another player's game, and back: none if they are anything else.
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

    inline static Random rng = Random::Fresh();

private:
    static bool Read(std::string_view bytes, Fields fields);
};
