#include "host/frame/control_defaults.h"

#include "runtime/runtime.h"

namespace host {

KX_NEWCONTROLDEFAULTS UsualControlDefaults() {
    constexpr BYTE kVariableSwiss = 0x22;
    const KX_FONTDEFAULT font{.height = -10, .pitchAndFamily = kVariableSwiss, .face = "Arial"};
    return {.textColor = COLORNUMBER_WINDOWTEXT,
            .backgroundColor = COLORNUMBER_TRANSPARENT,
            .column = font,
            .text = font,
            .freeformText = font};
}

}  // namespace host
