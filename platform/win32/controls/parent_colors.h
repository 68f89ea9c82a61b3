// The colours that a control's parent chooses by WM_CTLCOLOR…
#pragma once

#include <QColor>
#include <optional>

#include "win32/types.h"

class QWidget;

namespace win32 {

struct ParentColors {
    std::optional<QColor> text;
    std::optional<QColor> background;
};
ParentColors AskParentColors(HWND control, UINT message);
// Gives an entry field these colours; without any it looks like all others.
void ApplyParentColors(QWidget& field, const ParentColors& colors);

}  // namespace win32
