// Rows into files of other programs, and out of them.
#include <filesystem>
#include <fstream>
#include <sstream>

#include "control/data/import.h"
#include "control/dialogs/progress.h"
#include "control/layout/measuring.h"
#include "control/output/html.h"
#include "control/output/xml.h"
#include "control/window/control_window.h"
#include "engine/property/letter_case.h"
#include "runtime/files/whole_file.h"

namespace control {
namespace {

constexpr long kFailed = -1, kCancelled = -2;

struct Form {
    ZVE_SAVED form;
    std::string_view ending;
    std::string_view name;
};
constexpr Form kForms[] = {
    {ZVE_SAVED_TEXT, ".txt", "Text with Tabs"},      {ZVE_SAVED_CSV, ".csv", "Comma-Separated Values"},
    {ZVE_SAVED_SPREADSHEET, ".xlsx", "Spreadsheet"}, {ZVE_SAVED_HTML, ".html", "Web Page"},
    {ZVE_SAVED_XML, ".xml", "XML Document"},         {ZVE_SAVED_PDF, ".pdf", "PDF Document"},
    {ZVE_SAVED_SQL, ".sql", "SQL Statements"},       {ZVE_SAVED_REPORT, ".qrf", "Report"},
};

bool endsIn(const std::string& path, std::string_view ending) {
    return zve::sameName(std::filesystem::path(path).extension().string(), ending);
}

ZVE_SAVED formOf(const std::string& path) {
    for (const Form& form : kForms)
        if (endsIn(path, form.ending)) return form.form;
    return endsIn(path, ".htm") ? ZVE_SAVED_HTML : ZVE_SAVED_TEXT;
}

std::string tableName(const ZVE_OBJECT& object) {
    const std::string table = zveGetObjectHeader(&object).updateTable;
    return table.empty() ? "rows" : table.substr(table.rfind('.') + 1);
}

unsigned topicOf(const ZVE_OBJECT& object, zve::PropertyId dialog) {
    return static_cast<unsigned>(object.object.view.number(dialog));
}

std::string askForFile(HWND owner, const ZVE_OBJECT& object) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = "Save Rows As";
    for (const Form& form : kForms)
        request.lpstrFilter += std::string(form.name) + " (*" + std::string(form.ending) + ")\t*" +
                               std::string(form.ending) + '\t';
    request.lpstrFile = zveGetObjectSettings(&object).print.documentName;
    if (request.lpstrFile.empty()) request.lpstrFile = tableName(object);
    request.Flags = OFN_OVERWRITEPROMPT;
    request.helpTopic = topicOf(object, "help.typeid.saveas");
    return GetSaveFileName(&request) ? request.lpstrFile : std::string();
}

std::string askForImport(HWND owner, const ZVE_OBJECT& object) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = "Import Rows";
    request.lpstrFilter = "Text and XML (*.txt *.csv *.xml)\t*.txt;*.csv;*.xml\tAll Files\t*\t";
    request.Flags = OFN_FILEMUSTEXIST;
    request.helpTopic = topicOf(object, "help.typeid.importfile");
    return GetOpenFileName(&request) ? request.lpstrFile : std::string();
}

std::string html(Report& report) {
    std::ostringstream page;
    WriteHtml(page, report, Measuring());
    return std::move(page).str();
}

}  // namespace

// Nothing: it was cancelled.
std::optional<std::string> ControlWindow::written(ZVE_SAVED form) {
    if (form == ZVE_SAVED_HTML) return html(report);
    Progress progress(window, "Save Rows As", "Saving the rows...");
    const GoesOn goesOn = [&](long row, long count) {
        return progress.goesOn([&] {
            return "Saving row " + std::to_string(row) + " of " + std::to_string(count);
        }) && window;
    };
    if (form == ZVE_SAVED_XML) return WriteXml(report, goesOn);
    const Columns columns = zveGetColumns(report.object.get());
    const auto format = form == ZVE_SAVED_SPREADSHEET ? Spreadsheet(columns)
                        : form == ZVE_SAVED_SQL
                            ? SqlStatements(columns, tableName(*report.object), transaction)
                            : SeparatedTexts(columns, form == ZVE_SAVED_CSV ? ',' : '\t');
    return WriteRows(report, *format, goesOn);
}

long ControlWindow::saveRows(ZVE_SAVED form, std::string path) {
    if (writing_ || retrieving_) return kFailed;
    if (path.empty()) path = askForFile(window, *report.object);
    if (path.empty() || !window) return kCancelled;
    fetchWaiting(true);
    if (form == ZVE_SAVED_BY_NAME) form = formOf(path);
    if (form == ZVE_SAVED_REPORT) return saveReport(path) ? 0 : kFailed;
    if (form == ZVE_SAVED_PDF) {
        PrintOrder order = OrderOf(*report.object);
        order.file = path;
        return print(order);
    }
    writing_ = true;
    const std::optional<std::string> content = written(form);
    writing_ = false;
    if (!content) return kCancelled;
    std::string reason;
    if (kxvmWriteWholeFile(path, *content, &reason)) return 0;
    tell(reason);
    return kFailed;
}

long ControlWindow::importRows(std::string path) {
    if (writing_ || retrieving_ || readOnly()) return kFailed;
    if (path.empty()) path = askForImport(window, *report.object);
    if (path.empty() || !window) return 0;
    std::ifstream file(path, std::ios::binary);
    const std::string content{std::istreambuf_iterator<char>(file), {}};
    Imported imported{0, "The file \"" + path + "\" cannot be read."};
    if (file) imported = endsIn(path, ".xml") ? ImportXml(report, content) : ImportTexts(report, content);
    if (imported.error.empty()) return imported.rows;
    tell(imported.error);
    return kFailed;
}

std::string ControlWindow::selectedText() const {
    if (selected_.empty()) return {};
    const Columns columns = zveGetColumns(report.object.get());
    const auto format = SeparatedTexts(columns, '\t', false);
    for (long row = 1; row <= report.rows->count(); ++row)
        if (selected_.contains(report.rows->id(row))) format->addRow(CellsOf(report, columns, row));
    return format->finish();
}

}  // namespace control
