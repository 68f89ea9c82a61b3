// The dialog in which a person chooses a printer or a PDF file, with paper, tray, orientation and copies.
#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QSpinBox>

#include "win32/choosers/answers.h"
#include "win32/choosers/ask.h"
#include "win32/core/qt_values.h"
#include "win32/core/window_object.h"
#include "win32/gdi/printers.h"

using namespace win32;

namespace {

constexpr const char* kTitle = "Printer Setup";
constexpr const char* kPdfFile = "PDF file...";

class PrinterDialog final : public QDialog {
  public:
    PrinterDialog(QWidget* parent, const DEVMODE& settings);
    DEVMODE settings() const;
    bool choosesFile() const { return printer_->currentText() == kPdfFile; }

  private:
    void offer(const std::string& printer);

    QComboBox* printer_ = new QComboBox(this);
    QComboBox* paper_ = new QComboBox(this);
    QComboBox* source_ = new QComboBox(this);
    QComboBox* orientation_ = new QComboBox(this);
    QComboBox* sides_ = new QComboBox(this);
    QSpinBox* copies_ = new QSpinBox(this);
    QCheckBox* collate_ = new QCheckBox("Co&llate copies", this);
    DEVMODE kept_;
};

void Select(QComboBox& list, int code) {
    list.setCurrentIndex(std::max(0, list.findData(code)));
}

// Keeps what was chosen where the new printer has it too.
void Refill(QComboBox& list, const std::vector<PRINTERCHOICE>& choices) {
    const int before = list.currentData().toInt();
    list.clear();
    list.addItem("Default", 0);
    for (const PRINTERCHOICE& choice : choices)
        list.addItem(QString::fromStdString(choice.name), choice.code);
    list.setEnabled(!choices.empty());
    Select(list, before);
}

PrinterDialog::PrinterDialog(QWidget* parent, const DEVMODE& settings) : QDialog(parent), kept_(settings) {
    setWindowTitle(kTitle);
    for (const std::string& name : GetPrinters()) printer_->addItem(QString::fromStdString(name));
    printer_->addItem(kPdfFile);
    orientation_->addItem("Default", 0);
    orientation_->addItem("Portrait", DMORIENT_PORTRAIT);
    orientation_->addItem("Landscape", DMORIENT_LANDSCAPE);
    copies_->setRange(1, 9999);

    auto* form = new QFormLayout(this);
    form->addRow("&Printer:", printer_);
    form->addRow("P&aper:", paper_);
    form->addRow("&Source:", source_);
    form->addRow("&Orientation:", orientation_);
    form->addRow("&Both sides:", sides_);
    form->addRow("&Copies:", copies_);
    form->addRow(QString(), collate_);
    auto* buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
    form->addRow(buttons);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(printer_, &QComboBox::currentTextChanged, this,
            [this](const QString& name) { offer(name == kPdfFile ? ".pdf" : name.toStdString()); });

    const std::string wanted = settings.dmDeviceName.empty() ? GetDefaultPrinter() : settings.dmDeviceName;
    const int known = printer_->findText(QString::fromStdString(wanted));
    printer_->setCurrentIndex(known < 0 ? printer_->count() - 1 : known);
    offer(choosesFile() ? ".pdf" : wanted);
    Select(*paper_, settings.dmPaperSize);
    Select(*source_, settings.dmDefaultSource);
    Select(*orientation_, settings.dmOrientation);
    Select(*sides_, settings.dmDuplex);
    copies_->setValue(settings.dmCopies);
    collate_->setChecked(settings.dmCollate);
}

void PrinterDialog::offer(const std::string& printer) {
    Refill(*paper_, GetPrinterPapers(printer));
    Refill(*source_, GetPrinterSources(printer));
    std::vector<PRINTERCHOICE> sides;
    if (CanPrintBothSides(printer))
        sides = {
            {DMDUP_SIMPLEX, "One side"}, {DMDUP_VERTICAL, "Like a book"}, {DMDUP_HORIZONTAL, "Like a pad"}};
    Refill(*sides_, sides);
    // A file holds each page once.
    copies_->setEnabled(!IsPdfFile(printer));
    collate_->setEnabled(!IsPdfFile(printer));
}

DEVMODE PrinterDialog::settings() const {
    DEVMODE chosen = kept_;
    if (!choosesFile()) chosen.dmDeviceName = printer_->currentText().toStdString();
    chosen.dmPaperSize = paper_->currentData().toInt();
    chosen.dmDefaultSource = source_->currentData().toInt();
    chosen.dmOrientation = orientation_->currentData().toInt();
    chosen.dmDuplex = sides_->currentData().toInt();
    chosen.dmCopies = copies_->value();
    chosen.dmCollate = collate_->isChecked();
    return chosen;
}

bool AskForPrinter(HWND owner, DEVMODE* settings) {
    struct Choice {
        DEVMODE settings;
        bool choosesFile;
    };
    auto choice = Ask(new PrinterDialog(ClientWidget(owner), *settings), [](const PrinterDialog& dialog) {
        return Choice{dialog.settings(), dialog.choosesFile()};
    });
    if (!choice) return false;
    if (choice->choosesFile) {
        std::string& file = choice->settings.dmDeviceName;
        file = AskForPdfFile(owner, IsPdfFile(file) ? file : std::string());
        if (file.empty()) return false;
    }
    *settings = std::move(choice->settings);
    return true;
}

}  // namespace

std::string win32::AskForPdfFile(HWND owner, const std::string& proposed, const std::string& title) {
    OPENFILENAME file;
    file.hwndOwner = owner;
    file.lpstrTitle = title;
    file.lpstrFilter = "PDF (*.pdf)\t*.pdf\t";
    file.lpstrFile = proposed;
    file.lpstrDefExt = "pdf";
    file.Flags = OFN_OVERWRITEPROMPT;
    return GetSaveFileName(&file) ? file.lpstrFile : std::string();
}

bool ChoosePrinter(HWND owner, DEVMODE* settings) {
    const std::optional<std::string> given = AnswerOfTest({kTitle, {}, settings->dmDeviceName});
    if (!given) return AskForPrinter(owner, settings);
    if (!given->empty()) settings->dmDeviceName = *given;
    return !given->empty();
}
