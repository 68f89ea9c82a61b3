#include <QDialogButtonBox>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QHeaderView>
#include <QPushButton>
#include <QRegularExpression>
#include <QTreeView>

#include "win32/choosers/answers.h"
#include "win32/choosers/ask.h"
#include "win32/core/window_object.h"

using namespace win32;

namespace {

// "Source File (*.srz)\t*.srz\t" as the dialog wants it. The name may show other patterns than it stands for.
QStringList NameFilters(const std::string& filter) {
    const QStringList parts = QString::fromStdString(filter).split('\t');
    QStringList filters;
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        const QString name = parts[i].section('(', 0, 0).trimmed();
        filters << name + " (" + QString(parts[i + 1]).replace(';', ' ') + ')';
    }
    return filters;
}

QString ExtensionOf(const QString& nameFilter, const std::string& otherwise) {
    static const QRegularExpression pattern("\\*\\.(\\w+)");
    const QString extension = pattern.match(nameFilter).captured(1);
    return extension.isEmpty() ? QString::fromStdString(otherwise) : extension;
}

void AddHelp(QFileDialog& dialog, HWND owner, unsigned topic) {
    dialog.setOption(QFileDialog::DontUseNativeDialog);
    auto* buttons = dialog.findChild<QDialogButtonBox*>();
    if (!buttons) return;
    QObject::connect(buttons->addButton(QDialogButtonBox::Help), &QPushButton::clicked, [owner, topic] {
        HWND asked = owner;
        while (asked && !SendMessage(asked, WM_HELP, 0, topic)) asked = GetParent(asked);
    });
}

// The dialog's own widths cut the time off.
void ShowWholeDates(const QFileDialog& dialog) {
    enum Column { kName, kSize, kKind, kDate };
    const auto* files = dialog.findChild<QTreeView*>("treeView");
    if (!files) return;
    files->header()->setSectionResizeMode(kName, QHeaderView::Stretch);
    for (const Column column : {kSize, kKind, kDate})
        files->header()->setSectionResizeMode(column, QHeaderView::ResizeToContents);
}

std::string AskForFile(const OPENFILENAME& request, bool save) {
    static QString lastFolder;  // in which somebody chose a file
    const QStringList filters = NameFilters(request.lpstrFilter);
    const QString proposed = QString::fromStdString(request.lpstrFile);
    auto* shown =
        new QFileDialog(ClientWidget(request.hwndOwner), QString::fromStdString(request.lpstrTitle));
    QFileDialog& dialog = *shown;
    dialog.setAcceptMode(save ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    const bool mustExist = !save && (request.Flags & OFN_FILEMUSTEXIST);
    dialog.setFileMode(mustExist ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog.setOption(QFileDialog::DontConfirmOverwrite, !(request.Flags & OFN_OVERWRITEPROMPT));
    const QString folder = QString::fromStdString(request.lpstrInitialDir);
    if (!folder.isEmpty() || !lastFolder.isEmpty())
        dialog.setDirectory(folder.isEmpty() ? lastFolder : folder);
    if (!filters.isEmpty()) dialog.setNameFilters(filters);
    if (save) {
        dialog.setLabelText(QFileDialog::LookIn, "Save in:");
        const auto follow = [&](const QString& filter) {
            dialog.setDefaultSuffix(ExtensionOf(filter, request.lpstrDefExt));
        };
        follow(filters.value(0));
        QObject::connect(&dialog, &QFileDialog::filterSelected, follow);
    }
    if (!proposed.isEmpty()) {
        if (proposed.contains('/')) dialog.setDirectory(QFileInfo(proposed).absolutePath());
        dialog.selectFile(QFileInfo(proposed).fileName());
    }
    if (request.helpTopic) AddHelp(dialog, request.hwndOwner, request.helpTopic);
    ShowWholeDates(dialog);
    const QString chosen = Ask(shown, [](const QFileDialog& asked) {
                               return asked.selectedFiles().value(0);
                           }).value_or(QString());
    if (!chosen.isEmpty()) lastFolder = QFileInfo(chosen).absolutePath();
    return chosen.toStdString();
}

bool ChooseFile(OPENFILENAME* request, bool save) {
    const std::optional<std::string> given =
        AnswerOfTest({request->lpstrTitle, request->lpstrFilter, request->lpstrFile});
    std::string chosen = given ? *given : AskForFile(*request, save);
    if (chosen.empty()) return false;
    request->lpstrFile = std::move(chosen);
    return true;
}

}  // namespace

bool GetOpenFileName(OPENFILENAME* request) {
    return ChooseFile(request, false);
}

bool GetSaveFileName(OPENFILENAME* request) {
    return ChooseFile(request, true);
}
