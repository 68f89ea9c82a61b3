// Rows out of files.
#include <filesystem>
#include <fstream>

#include "control/data/import.h"
#include "control/data/memory_room.h"
#include "control/dialogs/progress.h"
#include "control/edit/validation_rule.h"
#include "control/window/control_window.h"
#include "runtime/files/extension.h"
#include "runtime/xml/encoding.h"

namespace control {
namespace {

constexpr long kFailed = -1;
constexpr const char* kTitle = "Import Rows";

std::string AskForImport(HWND owner, const ZVE_OBJECT& object) {
    OPENFILENAME request;
    request.hwndOwner = owner;
    request.lpstrTitle = kTitle;
    request.lpstrFilter =
        "Text, Spreadsheet and XML (*.txt *.csv *.xlsx *.xml)\t*.txt;*.csv;*.xlsx;*.xml\tAll Files\t*\t";
    request.Flags = OFN_FILEMUSTEXIST;
    request.helpTopic = static_cast<unsigned>(object.object.view.number("help.typeid.importfile"));
    return GetOpenFileName(&request) ? request.lpstrFile : std::string();
}

// Nothing: the person wants no rows.
std::optional<Answer> Ask(HWND owner, const std::string& question) {
    switch (MessageBox(owner, question, kTitle, MB_YESNOCANCEL | MB_ICONQUESTION)) {
        case IDYES:
            return Answer::Yes;
        case IDNO:
            return Answer::No;
        default:
            return std::nullopt;
    }
}

// Nothing: it can't be read, or `goesOn` ended the work.
std::optional<std::string> ContentOf(const std::string& path, const MayGoOn& goesOn) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return std::nullopt;
    std::ifstream file(path, std::ios::binary);
    std::string text, piece(1 << 20, '\0');
    if (const auto size = std::filesystem::file_size(path, error); !error) text.reserve(size);
    while (file) {
        file.read(piece.data(), static_cast<std::streamsize>(piece.size()));
        text.append(piece, 0, static_cast<std::size_t>(file.gcount()));
        if (!goesOn()) return std::nullopt;
    }
    if (file.bad() || !file.is_open()) return std::nullopt;
    return text;
}

}  // namespace

Imported RowFiles::read(const std::string& path, Answer answer, const MayGoOn& reads, const GoesOn& goesOn) {
    auto content = ContentOf(path, reads);
    if (!reads()) return {};
    if (!content) return {0, "The file \"" + path + "\" cannot be read.", {}};
    if (kxvmHasExtension(path, ".xlsx")) return ImportWorkbook(control_.report, *content, answer, goesOn);
    const bool isXml = kxvmHasExtension(path, ".xml");
    if (isXml)
        content = kxxml::fromDeclared(std::move(*content), reads);
    else
        kxxml::makeUtf8(*content, reads);
    if (!reads()) return {};
    return isXml ? ImportXml(control_.report, *content, path, goesOn)
                 : ImportTexts(control_.report, *content, answer, goesOn);
}

// Where an allocation fails, the import is given up. What else runs meanwhile isn't: that would stay half
// done, so no failure of it may come through here.
Imported RowFiles::read(const std::string& path, Answer answer) {
    const auto lasting = control_.work.begin();
    MemoryRoom memory;
    Progress progress(control_.window, kTitle, "Reading the file...");
    const MayGoOn reads = [&]() noexcept { return progress.goesOn() && !memory.isShort(); };
    const GoesOn goesOn = [&](long part, long whole) noexcept {
        const auto text = [&] { return std::to_string(part * 100 / whole) + " % of the file are read"; };
        return progress.goesOn(text) && !memory.isShort();
    };
    const Placement::InSlices slices(control_.report.placement, reads);
    try {
        const Imported imported = read(path, answer, reads, goesOn);
        if (imported.rows || !memory.isShort()) return imported;
    } catch (const std::bad_alloc&) {
        control_.report.rows->dropUnfinished();
    }
    return {0, kDbNoMemory, {}};
}

// Rows that were only read may be saved without anybody seeing them.
void RowFiles::check(Imported& imported) {
    const auto lasting = control_.work.begin();
    const long last = control_.report.rows->count();
    Progress progress(control_.window, kTitle, "Checking the new rows...");
    FindBrokenRules(control_.report, {last - imported.rows + 1, last}, imported.refusals,
                    [&] { return progress.goesOn(); });
    if (const std::string told = imported.refusals.told(); !told.empty()) imported.add(told);
}

long RowFiles::importRows(std::string path) {
    if (control_.isBusy() || control_.readOnly()) return kFailed;
    const bool isChosen = path.empty();  // by a person, who can answer
    if (isChosen) path = AskForImport(control_.window, *control_.report.object);
    if (path.empty() || !control_.window) return 0;
    control_.lastMessage.clear();
    // They tell what the file's texts mean.
    const std::string unread = control_.transaction ? control_.fetchLists(control_.report) : std::string();
    if (control_.window) control_.learnBoxes();
    control_.report.takesLengths = control_.takesLengths();
    // Programs write all columns, or know how theirs are read.
    if (control_.window && isChosen) control_.learnDrawnKeys();
    if (!control_.window) return 0;
    Imported imported = read(path, isChosen ? Answer::Wanted : Answer::None);
    if (!imported.question.empty()) {
        const std::optional<Answer> said = Ask(control_.window, imported.question);
        if (!said || !control_.window) return 0;
        imported = read(path, *said);
    }
    if (!imported.error.empty()) {
        control_.tell(imported.error + (unread.empty() ? "" : ' ' + unread));
        return kFailed;
    }
    if (imported.rows && !unread.empty()) imported.add(unread);
    check(imported);
    if (!imported.remark.empty()) control_.tell(imported.remark);
    return imported.rows;
}

}  // namespace control
