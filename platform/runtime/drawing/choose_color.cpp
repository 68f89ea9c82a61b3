#include <QApplication>
#include <QColorDialog>

#include "runtime/drawing/drawing.h"

namespace {

QColor toQColor(COLORREF color) {
    return QColor(GetRValue(color), GetGValue(color), GetBValue(color));
}

COLORREF toColorRef(const QColor& color) {
    return RGB(color.red(), color.green(), color.blue());
}

}  // namespace

bool kxvmChooseColor(CHOOSECOLOR* request) {
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i)
        QColorDialog::setCustomColor(i, toQColor(request->lpCustColors[i]));
    QColor chosen = QColorDialog::getColor(toQColor(request->rgbResult), QApplication::activeWindow());
    if (!chosen.isValid()) return false;

    request->rgbResult = toColorRef(chosen);
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i)
        request->lpCustColors[i] = toColorRef(QColorDialog::customColor(i));
    return true;
}
