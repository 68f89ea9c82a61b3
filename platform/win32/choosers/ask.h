// Runs a dialog that Qt builds. It goes with its parent, which any handler may destroy meanwhile.
#pragma once

#include <QDialog>
#include <QPointer>
#include <optional>

#include "win32/core/focus.h"

namespace win32 {

// Deletes the dialog. `read` tells what was chosen; nothing when the person cancelled.
template <class Dialog, class Read>
auto Ask(Dialog* dialog, const Read& read) -> std::optional<decltype(read(*dialog))> {
    const QPointer<Dialog> guard = dialog;
    std::optional<decltype(read(*dialog))> chosen;
    NoteFocus(nullptr);  // a menu that led here has kept it from being told
    if (dialog->exec() == QDialog::Accepted && guard) chosen = read(*dialog);
    delete guard;
    return chosen;
}

}  // namespace win32
