#include "runtime/drawing/drawing.h"

// The person's own colours stand in the same places whoever asks.
bool kxvmChooseColor(CHOOSECOLOR* request) {
    const auto slotOf = [](int color) { return color % 2 == 0 ? color / 2 : 8 + color / 2; };
    CHOOSECOLOR asked = *request;
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i) asked.lpCustColors[slotOf(i)] = kxvmGetCustomColor(i);
    if (!ChooseColor(GetActiveWindow(), &asked)) return false;
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i) kxvmSetCustomColor(i, asked.lpCustColors[slotOf(i)]);
    *request = asked;
    return true;
}
