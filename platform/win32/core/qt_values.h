// The layer's plain values as Qt's.
#pragma once

#include <QRect>
#include <QString>

#include "win32/types.h"

namespace win32 {

inline QString ToQString(std::string_view text) {
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

inline QRect ToQRect(const RECT& rect) {
    return QRect(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
}

}  // namespace win32
