// Colour numbers as a person sees, names and chooses them.
#pragma once

#include <QPixmap>
#include <QString>
#include <functional>
#include <optional>

#include "runtime/runtime.h"

class QMenu;
class QWidget;

namespace host {

QPixmap ColorSwatch(DWORD colorNumber, const QSize& size);
QString ColorName(DWORD colorNumber);
// Understands what ColorName writes, and "#rrggbb" and plain numbers.
std::optional<DWORD> ColorOfName(const QString& text);

struct ColorMenuOptions {
    bool transparent = true;
    bool systemColors = false;
};
// A palette, named colours, and a dialog for any other one, which starts from `current`.
void FillColorMenu(QMenu& menu, const ColorMenuOptions& options, std::function<DWORD()> current,
                   std::function<void(DWORD)> choose);

}  // namespace host
