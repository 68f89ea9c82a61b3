// Sizes that lists and text boxes ask for when a template names none; they grow with their cells.
#pragma once

#include <QWidget>

namespace win32 {

inline QSize ListSizeHint(const QWidget& widget) {
    constexpr int kCharacters = 24;
    constexpr int kLines = 4;
    const QFontMetrics metrics = widget.fontMetrics();
    return {kCharacters * metrics.averageCharWidth(), kLines * metrics.lineSpacing()};
}

}  // namespace win32
