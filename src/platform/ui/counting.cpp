#include "platform/ui/counting.h"

namespace engine {

Tween CountTo(Text* text, int from, int to, std::function<std::string(int)> write, float seconds) {
    if (!text) return {};
    // A share of the way, since a float doesn't hold every whole number.
    auto show = [text, from, to, write = std::move(write)](float share) {
        text->text = write(from + static_cast<int>(std::lround((static_cast<double>(to) - from) * share)));
    };
    return Change(text->GetNode(), 0, 1, seconds, std::move(show), {.ease = Ease::OutCubic, .realTime = true});
}

}   // namespace engine
