#include "host/propertyview/value_dialogs.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QFontDialog>
#include <QMimeData>
#include <QPlainTextEdit>
#include <QVBoxLayout>
#include <algorithm>

#include "host/propertyview/value_text.h"
#include "runtime/drawing/picture_files.h"
#include "win32/choosers.h"
#include "win32/choosers/ask.h"
#include "win32/core/window_object.h"

namespace host {
namespace {

std::optional<std::string> Changed(const std::string& before, std::string after) {
    return after == before ? std::nullopt : std::optional(std::move(after));
}

QFont FontOf(const std::vector<EntryPointer>& rows) {
    QFont font;
    for (const EntryPointer& row : rows) {
        const std::string value = row->GetValue();
        const bool on = IsTrue(row->field(), value);
        switch (row->field().fontPart) {
            case FontPart::Face:
                if (!value.empty()) font.setFamily(QString::fromStdString(value));
                break;
            case FontPart::Size:
                if (const int height = std::abs(std::atoi(value.c_str()))) font.setPointSize(height);
                break;
            case FontPart::Weight:
                font.setBold(on);
                break;
            case FontPart::Italic:
                font.setItalic(on);
                break;
            case FontPart::Underline:
                font.setUnderline(on);
                break;
            case FontPart::Strikeout:
                font.setStrikeOut(on);
                break;
            default:
                break;
        }
    }
    return font;
}

std::string ValueIn(const QFont& font, const Descriptor& field, const std::string& present) {
    const auto flag = [&](bool on) {
        return IsTrue(field, present) == on ? present : FlagValue(field, present, on);
    };
    switch (field.fontPart) {
        case FontPart::Face:
            return font.family().toStdString();
        case FontPart::Size:
            return std::to_string(-font.pointSize());
        case FontPart::Weight:
            return flag(font.bold());
        case FontPart::Italic:
            return flag(font.italic());
        case FontPart::Underline:
            return flag(font.underline());
        case FontPart::Strikeout:
            return flag(font.strikeOut());
        default:
            return present;
    }
}

// Qt's own way to paste needs a form of data, and an empty clipboard has none.
class ValueText final : public QPlainTextEdit {
  public:
    using QPlainTextEdit::QPlainTextEdit;

  protected:
    void insertFromMimeData(const QMimeData* source) override {
        if (source->hasText()) textCursor().insertText(source->text());
        ensureCursorVisible();
    }
};

}  // namespace

std::optional<std::string> EditText(QWidget* owner, PropertyEntry& entry) {
    auto* dialog = new QDialog(owner);
    dialog->setWindowTitle(QString::fromStdString(entry.label()));
    auto* text = new ValueText(QString::fromStdString(entry.GetValue()), dialog);
    text->setReadOnly(!entry.canBeEdited());
    text->setTabChangesFocus(true);
    if (entry.isMixed()) text->setPlaceholderText(SeveralValues());
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, dialog);
    QObject::connect(buttons, &QDialogButtonBox::accepted, dialog, &QDialog::accept);
    QObject::connect(buttons, &QDialogButtonBox::rejected, dialog, &QDialog::reject);
    auto* layout = new QVBoxLayout(dialog);
    layout->addWidget(text);
    layout->addWidget(buttons);
    dialog->resize(dialog->fontMetrics().height() * 32, dialog->fontMetrics().height() * 18);
    const auto written = win32::Ask(dialog, [text](const QDialog&) -> std::optional<std::string> {
        const bool isLeft = !text->placeholderText().isEmpty() && text->document()->isEmpty();
        if (isLeft || !text->document()->isModified()) return std::nullopt;
        return text->toPlainText().toStdString();
    });
    return written.value_or(std::nullopt);
}

std::optional<std::string> ChooseFile(QWidget* owner, PropertyEntry& entry) {
    OPENFILENAME request;
    request.hwndOwner = win32::WindowOfWidget(owner);
    request.lpstrTitle = entry.label();
    request.lpstrFile = entry.GetValue();
    for (const FieldChoice& filter : entry.field().choices)
        request.lpstrFilter += filter.label + "\t" + filter.value + "\t";
    if (request.lpstrFilter.empty()) request.lpstrFilter = KXVM_PICTUREFILES;
    request.lpstrFilter += "All Files\t*.*\t";
    request.Flags = OFN_FILEMUSTEXIST;
    return GetOpenFileName(&request) ? Changed(entry.GetValue(), request.lpstrFile) : std::nullopt;
}

// What the person leaves as it is stays, also where the dialog can't show it: a font that isn't installed
// here, or the different ones of several objects.
std::vector<EntryChange> EditFont(QWidget* owner, const std::vector<EntryPointer>& rows) {
    auto* dialog = new QFontDialog(FontOf(rows), owner);
    // Those of desktops forget the lines below and through a text.
    dialog->setOption(QFontDialog::DontUseNativeDialog);
    const QFont shown = dialog->currentFont();
    const auto chosen = win32::Ask(dialog, [](const QFontDialog& asked) { return asked.selectedFont(); });
    std::vector<EntryChange> changes;
    if (!chosen) return changes;
    for (const EntryPointer& row : rows) {
        const std::string present = row->GetValue();
        std::string value = ValueIn(*chosen, row->field(), present);
        const bool isChanged = value != ValueIn(shown, row->field(), present) && value != present;
        if (isChanged && row->canBeEdited()) changes.emplace_back(row, std::move(value));
    }
    return changes;
}

}  // namespace host
