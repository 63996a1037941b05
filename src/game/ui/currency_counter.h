#pragma once

#include "platform/graphics/text.h"

// A balance in the header. A gain counts up with a sparkle; a payment or a small gain shows at once.
class CurrencyCounter : public Component {
public:
    // The first amount is shown without counting.
    void Show(int amount);

private:
    Coroutine CountUp();
    void Write(int amount);

    std::optional<int> shown;
    int target = 0;
    CoroutineHandle counting;

    Text* label = nullptr;
    Node *icon = nullptr, *effect = nullptr;
    int limit = 999'999'999;   // larger amounts are abbreviated
    PROPERTIES(Component, label, icon, effect, limit)
};
