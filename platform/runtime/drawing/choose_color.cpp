#include "runtime/drawing/drawing.h"

bool kxvmChooseColor(CHOOSECOLOR* request) {
    return ChooseColor(GetActiveWindow(), request);
}
