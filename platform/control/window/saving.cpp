// Rows into files.
#include <algorithm>
#include <optional>

#include "control/data/kept_rows.h"
#include "control/dialogs/progress.h"
#include "control/layout/filled_rows.h"
#include "control/output/html.h"
#include "control/output/xml.h"
#include "control/richtext/rich_text.h"
#include "control/window/control_window.h"
#include "engine/source/sealed.h"
#include "runtime/files/extension.h"
#include "scope/meanwhile.h"
#include "win32/whole_file.h"

namespace control {
namespace {

constexpr long kFailed = -1, kCancelled = -2;

struct FileForm {
    ZVE_SAVED form;
    std::string_view ending;
    std::string_view name;
    bool isTable = false;  // of the object's own rows only, without those of reports within it
};
constexpr FileForm kForms[] = {
    {ZVE_SAVED_TEXT, ".txt", "Text with Tabs", true},
    {ZVE_SAVED_CSV, ".csv", "Comma-Separated Values", true},
    {ZVE_SAVED_SPREADSHEET, ".xlsx", "Spreadsheet", true},
    {ZVE_SAVED_HTML, ".html", "Web Page"},
    {ZVE_SAVED_XML, ".xml", "XML Document"},
    {ZVE_SAVED_PDF, ".pdf", "PDF Document"},
    {ZVE_SAVED_SQL, ".sql", "SQL Statements", true},
    {ZVE_SAVED_REPORT, ".qrf", "Report"},
};

const FileForm* Find(ZVE_SAVED form) {
    const auto found = std::ranges::find(kForms, form, &FileForm::form);
    return found == std::end(kForms) ? nullptr : found;
}

ZVE_SAVED FormOf(const std::string& path) {
    for (const FileForm& form : kForms)
        if (kxvmHasExtension(path, form.ending)) return form.form;
    return kxvmHasExtension(path, ".htm") ? ZVE_SAVED_HTML : ZVE_SAVED_TEXT;
}

std::string TableName(const ZVE_OBJECT& object) {
    const std::string table = zveGetObjectHeader(&object).updateTable;
    return table.empty() ? "rows" : table.substr(table.rfind('.') + 1);
}

// A composite has no rows of its own.
bool CanHave(const Report& report, const FileForm& form) {
    return !form.isTable || !report.isComposite();
}

std::string AskForFile(HWND owner, const Report& report, const std::string& proposed) {
    const ZVE_OBJECT& object = *report.object;
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = "Save Rows As";
    for (const FileForm& form : kForms)
        if (CanHave(report, form))
            request.lpstrFilter += std::string(form.name) + " (*" + std::string(form.ending) + ")\t*" +
                                   std::string(form.ending) + '\t';
    request.lpstrFile = proposed.empty() ? TableName(object) : proposed;
    request.Flags = OFN_OVERWRITEPROMPT;
    request.helpTopic = static_cast<unsigned>(object.object.view.number("help.typeid.saveas"));
    return GetSaveFileName(&request) ? request.lpstrFile : std::string();
}

}  // namespace

// What stands in `beginning` when all is written takes the place of the first bytes.
long RowFiles::write(const std::string& path, const Writer& writer, const std::string* beginning) {
    constexpr std::size_t kPiece = 1 << 18;
    if (control_.isBusy()) return kFailed;
    KX_WHOLEFILE file(path);
    bool isWhole = false;
    {
        const auto lasting = control_.work.begin();
        Progress progress(control_.window, "Save Rows As", "Saving the rows...");
        const FilledRows rows(control_.report.placement);
        std::string out;
        isWhole = writer(out, [&](long row, long count) {
            if (out.size() >= kPiece) file.write(std::exchange(out, {}));
            return file.isGood() && progress.goesOn([&] {
                return count ? "Saving row " + std::to_string(row) + " of " + std::to_string(count)
                             : std::string();
            });
        });
        for (std::string_view rest = out; isWhole && !rest.empty();) {
            isWhole = file.write(rest.substr(0, kPiece)) && progress.goesOn();
            rest.remove_prefix(std::min(kPiece, rest.size()));
        }
    }
    if (isWhole && beginning) file.replaceBeginning(*beginning);
    if (isWhole && file.finish()) return 0;
    if (file.isGood()) return kCancelled;
    control_.tell(file.reason());
    return kFailed;
}

bool RowFiles::writeRows(ZVE_SAVED form, std::string& out, const GoesOn& goesOn) {
    if (form == ZVE_SAVED_HTML) return WriteHtml(control_.report, control_.title(), out, goesOn);
    Columns columns = control_.report.shownColumns();
    // A statement may be for the very table that the rows came from.
    if (form == ZVE_SAVED_SQL)
        std::erase_if(columns, [](const ZVE_COLUMN& column) { return !column.number; });
    const auto format = form == ZVE_SAVED_SPREADSHEET ? Spreadsheet(columns, control_.report)
                        : form == ZVE_SAVED_SQL
                            ? SqlStatements(columns, TableName(*control_.report.object), control_.transaction)
                            : SeparatedTexts(columns, form == ZVE_SAVED_CSV ? ',' : '\t');
    return WriteRows(control_.report, columns, *format, out, goesOn);
}

// The seal stands in front, but only the whole text tells what it is.
long RowFiles::saveReport(const std::string& path) {
    if (!control_.fetchAll()) return kFailed;
    const std::shared_ptr<RichText> richText = control_.report.richText;
    const unsigned writes = richText ? richText->writes() : 0;
    std::string seal = zve::sealFor(0);
    const long result = write(
        path,
        [&](std::string& out, const GoesOn& goesOn) {
            std::string text;
            std::uint64_t digest = zve::digestOf({});
            out = seal;
            const auto hand = [&] {
                digest = zve::digestOf(text, digest);
                out += text;
                text.clear();
                return goesOn(0, 0);
            };
            WriteWithRows(control_.report, control_.crosstab(), text, hand);
            const bool isWhole = hand();
            seal = zve::sealFor(digest);
            return isWhole;
        },
        &seal);
    if (richText && result == 0) richText->saved(writes);
    return result;
}

long RowFiles::saveRows(ZVE_SAVED form, std::string path) {
    if (control_.isBusy()) return kFailed;
    if (path.empty()) {
        path = AskForFile(control_.window, control_.report, control_.fileName());
        if (path.empty() || !control_.window) return kCancelled;
        const bool isTable = Find(FormOf(path))->isTable;
        if (!isTable && !control_.reportsWithin.ask()) return kCancelled;
        const long result = saveRows(form, path);
        if (result < 0 || !control_.window) return result;
        const std::string behind = isTable ? std::string() : control_.textsBehind();
        control_.tell("Rows saved in " + path + (behind.empty() ? "" : ". " + behind));
        return result;
    }
    if (!control_.fetchAll()) return kFailed;
    if (form == ZVE_SAVED_BY_NAME) form = FormOf(path);
    const FileForm* const chosen = Find(form);
    if (chosen && !CanHave(control_.report, *chosen)) {
        control_.tell("The object has no rows of its own, only reports with theirs. It can't be saved as \"" +
                      std::string(chosen->name) + "\".");
        return kFailed;
    }
    if (form == ZVE_SAVED_REPORT) return saveReport(path);
    if (form == ZVE_SAVED_PDF) {
        PrintOrder order = OrderOf(*control_.report.object);
        order.file = path;
        return control_.printing.printAsOrdered(order);
    }
    XmlMetadata metadata;
    const long result = write(path, [&](std::string& out, const GoesOn& goesOn) {
        // The file is one page, however many paper would take. What shows meanwhile keeps its own.
        std::optional<zve::PagePosition>& page = control_.report.placement.page;
        std::optional<zve::RowRange>& rowsOnPage = control_.report.placement.rowsOnPage;
        const scope::Meanwhile onlyPage(page, zve::PagePosition());
        const scope::Meanwhile withAll(rowsOnPage, zve::RowRange{1, control_.report.rows->count()});
        const GoesOn showing = [&](long row, long count) {
            const scope::Meanwhile anyPage(page, std::nullopt);
            const scope::Meanwhile withItsRows(rowsOnPage, std::nullopt);
            return goesOn(row, count);
        };
        return form == ZVE_SAVED_XML ? WriteXml(control_.report, path, out, metadata, showing)
                                     : writeRows(form, out, showing);
    });
    if (result == 0) metadata.save();
    return metadata.problem.empty() ? result : (control_.tell(metadata.problem), kFailed);
}

}  // namespace control
