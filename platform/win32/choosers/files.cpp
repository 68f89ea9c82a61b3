#include <algorithm>

#include <QComboBox>
#include <QDialogButtonBox>
#include <QDir>
#include <QFileDialog>
#include <QFileInfo>
#include <QHeaderView>
#include <QLineEdit>
#include <QPointer>
#include <QPushButton>
#include <QRegularExpression>
#include <QScreen>
#include <QTreeView>

#include "win32/choosers/answers.h"
#include "win32/choosers/ask.h"
#include "win32/core/window_object.h"
#include "win32/system.h"
#include "win32/text_size.h"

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

QStringList ExtensionsIn(const QString& nameFilters) {
    static const QRegularExpression pattern("\\*\\.(\\w+)");
    QStringList extensions;
    for (const QRegularExpressionMatch& found : pattern.globalMatch(nameFilters))
        extensions << found.captured(1);
    return extensions;
}

// Where people save. "Prices 31.12.2025" has no extension yet: only those of the forms to choose from are
// any. Qt takes all that stands behind a dot for one, and leaves or replaces it.
class SaveDialog final : public QFileDialog {
  public:
    SaveDialog(QWidget* parent, const OPENFILENAME& request)
        : QFileDialog(parent, QString::fromStdString(request.lpstrTitle)),
          otherwise_(QString::fromStdString(request.lpstrDefExt)) {
        setAcceptMode(AcceptSave);
        setOption(DontUseNativeDialog);  // those add extensions, too
        setLabelText(LookIn, "Save in:");
        name_ = findChild<QLineEdit*>("fileNameEdit");
        // Queued, since what the choice of a form makes of the name comes within the choice.
        connect(
            name_, &QLineEdit::textChanged, this, [this] { named_ = name_->text(); }, Qt::QueuedConnection);
        connect(findChild<QComboBox*>("fileTypeCombo"), &QComboBox::activated, this, [this] { keepName(); });
    }

  protected:
    void accept() override {
        const QString text = name_->text(), extension = extensionOfForm();
        const bool isFolder = QFileInfo(directory(), text).isDir();
        const bool hasAny = extension.isEmpty() || isExtension(QFileInfo(text).suffix());
        if (!text.isEmpty() && !isFolder && !hasAny) name_->setText(text + '.' + extension);
        setDefaultSuffix(extension.isEmpty() ? otherwise_ : extension);
        QFileDialog::accept();
    }

  private:
    QString extensionOfForm() const { return ExtensionsIn(selectedNameFilter()).value(0); }
    bool isExtension(const QString& ending) const {
        return ExtensionsIn(nameFilters().join(' ')).contains(ending, Qt::CaseInsensitive);
    }
    // After another form was chosen.
    void keepName() {
        if (!isExtension(QFileInfo(named_).suffix())) name_->setText(QString(named_));
    }

    const QString otherwise_;
    QLineEdit* name_;
    QString named_;  // by the person, before he chose a form
};

// Files of the form that is chosen show, and a name gets its extension.
void ChooseFormOf(const QString& file, QFileDialog& dialog) {
    const QStringList forms = dialog.nameFilters();
    const auto own = std::ranges::find_if(forms, [&](const QString& form) {
        return ExtensionsIn(form).contains(QFileInfo(file).suffix(), Qt::CaseInsensitive);
    });
    if (own != forms.end()) dialog.selectNameFilter(*own);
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

// The dialog's own size leaves no room for names in large texts.
void GrowWithTexts(QFileDialog& dialog) {
    constexpr QSize kAround(8, 40);  // borders and a title
    const QSize wanted(BesideTexts(dialog.width()), BesideTexts(dialog.height()));
    dialog.resize(wanted.boundedTo(dialog.screen()->availableSize() - kAround));
}

constexpr std::string_view kFolderSection = "windows";

// Objects don't lie among pictures. What a dialog offers first says which files it is about.
std::string FolderKey(const QStringList& filters) {
    return "FileFolder." + ExtensionsIn(filters.value(0)).value(0).toStdString();
}

// Where the person chose such a file last, also before this start.
QString UsualFolder(const std::string& key) {
    const QString last = QString::fromStdString(GetProfileString(kFolderSection, key, ""));
    return QFileInfo(last).isDir() ? last : QString::fromStdString(GetDocumentsFolder());
}

std::string AskForFile(const OPENFILENAME& request, bool save) {
    const QStringList filters = NameFilters(request.lpstrFilter);
    const QString proposed = QString::fromStdString(request.lpstrFile);
    const QPointer<QWidget> owner = ClientWidget(request.hwndOwner);
    auto* shown = save ? new SaveDialog(owner, request)
                       : new QFileDialog(owner, QString::fromStdString(request.lpstrTitle));
    QFileDialog& dialog = *shown;
    const bool mustExist = !save && (request.Flags & OFN_FILEMUSTEXIST);
    dialog.setFileMode(mustExist ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog.setOption(QFileDialog::DontConfirmOverwrite, !(request.Flags & OFN_OVERWRITEPROMPT));
    const QString folder = QString::fromStdString(request.lpstrInitialDir);
    const std::string folderKey = FolderKey(filters);
    dialog.setDirectory(folder.isEmpty() ? UsualFolder(folderKey) : folder);
    if (!filters.isEmpty()) dialog.setNameFilters(filters);
    if (!proposed.isEmpty()) {
        ChooseFormOf(proposed, dialog);
        if (proposed.contains('/')) dialog.setDirectory(QFileInfo(proposed).absolutePath());
        dialog.selectFile(QFileInfo(proposed).fileName());
    }
    if (request.helpTopic) AddHelp(dialog, request.hwndOwner, request.helpTopic);
    ShowWholeDates(dialog);
    GrowWithTexts(dialog);
    const QString chosen = Ask(shown, [](const QFileDialog& asked) {
                               return asked.selectedFiles().value(0);
                           }).value_or(QString());
    // The question whether to replace a file closes with the dialog, and was the last to have the keys.
    if (owner) owner->activateWindow();
    if (!chosen.isEmpty())
        WriteProfileString(kFolderSection, folderKey, QFileInfo(chosen).absolutePath().toStdString());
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
