#include "game/core/ulvo.h"

#include "platform/base/log.h"
#include "platform/scene/time.h"

int Ulvo::ManualCoutdown(float& value, float manualTime) {
    if (value == StopValue) return -1;
    value -= manualTime > 0 ? 0.1f : Time::Delta();
    if (value > 0) return 0;
    value = StopValue;
    return 1;
}

bool Ulvo::Read(std::string_view bytes, Fields fields) {
    std::optional<std::string> text = UnpackText(bytes);
    if (!text) return false;
    try {
        Reader reader("record from a remote player");
        ReadFields(Json::Parse(*text), fields, reader);
        return reader.Errors().empty();
    } catch (const DataError& error) {
        LogError(std::string("record from a remote player: ") + error.what());
        return false;
    }
}
