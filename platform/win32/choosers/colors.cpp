#include <QColorDialog>

#include "win32/choosers/answers.h"
#include "win32/core/window_object.h"
#include "win32/gdi/qt_bridge.h"

using namespace win32;

namespace {

// An invalid colour when it was cancelled.
QColor AskForColor(HWND owner, CHOOSECOLOR& request) {
    for (int i = 0; i < CUSTOM_COLOR_COUNT; ++i)
        QColorDialog::setCustomColor(i, ToQColor(request.lpCustColors[i]));
    // Those of desktops have colours of their own instead of the person's.
    const QColor chosen = QColorDialog::getColor(ToQColor(request.rgbResult), ClientWidget(owner), "Color",
                                                 QColorDialog::DontUseNativeDialog);
    for (int i = 0; chosen.isValid() && i < CUSTOM_COLOR_COUNT; ++i)
        request.lpCustColors[i] = FromQColor(QColorDialog::customColor(i));
    return chosen;
}

}  // namespace

bool ChooseColor(HWND owner, CHOOSECOLOR* request) {
    const std::optional<std::string> given =
        AnswerOfTest({"Color", {}, ToQColor(request->rgbResult).name().toStdString()});
    const QColor chosen = given ? QColor(QString::fromStdString(*given)) : AskForColor(owner, *request);
    if (!chosen.isValid()) return false;
    request->rgbResult = FromQColor(chosen);
    return true;
}
