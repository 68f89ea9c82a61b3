#include <QInputDialog>
#include <QPrinterInfo>
#include <algorithm>

#include "win32/choosers/answers.h"
#include "win32/core/window_object.h"

using namespace win32;

namespace {

constexpr const char* kTitle = "Printer Setup";
constexpr const char* kPdfFile = "PDF file...";

// Empty when it was cancelled.
std::string AskForPrinter(HWND owner, const std::string& current) {
    const QString before = QString::fromStdString(current);
    const bool isFile = before.endsWith(".pdf", Qt::CaseInsensitive);
    const QStringList choices = QPrinterInfo::availablePrinterNames() << kPdfFile;
    const QString shown = isFile             ? QString(kPdfFile)
                          : before.isEmpty() ? QPrinterInfo::defaultPrinterName()
                                             : before;
    const int first = std::max(0, static_cast<int>(choices.indexOf(shown)));
    bool confirmed = false;
    const QString chosen =
        QInputDialog::getItem(ClientWidget(owner), kTitle, "&Printer:", choices, first, false, &confirmed);
    if (!confirmed) return {};
    if (chosen != kPdfFile) return chosen.toStdString();
    OPENFILENAME file;
    file.hwndOwner = owner;
    file.lpstrTitle = "Print to File";
    file.lpstrFilter = "PDF (*.pdf)\t*.pdf\t";
    file.lpstrFile = isFile ? current : std::string();
    file.Flags = OFN_OVERWRITEPROMPT;
    return GetSaveFileName(&file) ? file.lpstrFile : std::string();
}

}  // namespace

bool ChoosePrinter(HWND owner, std::string* printer) {
    const std::optional<std::string> given = AnswerOfTest({kTitle, {}, *printer});
    std::string chosen = given ? *given : AskForPrinter(owner, *printer);
    if (chosen.empty()) return false;
    *printer = std::move(chosen);
    return true;
}
