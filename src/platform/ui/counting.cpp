#include "platform/ui/counting.h"

namespace engine {

Tween CountTo(Text* text, int from, int to, std::function<std::string(int)> format, float seconds) {
    if (!text) return {};
    // Tween a fraction rather than the value: a float can't represent every int.
    auto show = [text, from, to, format = std::move(format)](float t) {
        text->text = format(from + static_cast<int>(std::lround((static_cast<double>(to) - from) * t)));
    };
    return TweenValue(text, 0, 1, seconds, std::move(show), {.ease = Ease::OutCubic, .realTime = true});
}

}   // namespace engine
