#include "generate/save.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <optional>
#include <sstream>

#include "control/control.h"
#include "control/kept_reports.h"
#include "control/shown_reports.h"
#include "dialogs/form/choose_file.h"
#include "engine/source/compiled.h"
#include "engine/source/embedded.h"
#include "engine/source/writer.h"
#include "generate/export_file.h"
#include "generate/invalid_sorts.h"
#include "generate/report_rows.h"
#include "generate/xml.h"
#include "host/library_dialogs.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "painter/object/window_messages.h"
#include "painter/parts/design.h"
#include "painter/parts/saved.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/files/extension.h"
#include "runtime/library/library.h"
#include "runtime/runtime.h"

namespace {

unsigned SavingText(const PZV_PAINTER& painter) {
    return painter.companionMode ? texts::kSavingReport : texts::kSavingZevoform;
}

void Tell(const PZV_PAINTER& painter, const std::string& text, const std::string& reason) {
    // The work waits for the person now.
    const HCURSOR waiting = SetCursor(LoadCursor(nullptr, IDC_ARROW));
    MessageBox(painter.documentWindow, reason.empty() ? text : text + "\n\n" + reason, painter.title,
               MB_ICONHAND);
    SetCursor(waiting);
}

bool Refuse(const PZV_PAINTER& painter, const std::string& text, const std::string& reason) {
    Tell(painter, text, reason);
    return false;
}

bool MayReplace(const PZV_PAINTER& painter, const std::string& name) {
    return pzvMessageFromId(painter, painter.documentWindow, MB_YESNO | MB_ICONQUESTION, texts::kReplace,
                            {name}) == IDYES;
}

// The design as it is stored. Nothing, after a message, when the engine couldn't read it again.
struct Written {
    PZV_COMPILED object;
    std::optional<std::string> sortError;  // why it is stored without a sort order
    std::string source;
    std::string embedded{};     // what its OLE controls hold
    bool hasOtherRows = false;  // than the design
};
enum class Rows { AsTheyAre, TakenAlong };
std::optional<Written> Write(const PZV_PAINTER& painter, const std::string& name,
                             Rows rows = Rows::AsTheyAre) {
    Written written{pzvWrittenObject(painter), {}, {}};
    std::string reason;
    const PZV_ROWS taken =
        rows == Rows::TakenAlong ? pzvKeepShownRows(painter, *written.object, reason) : PZV_ROWS::ITS_OWN;
    if (taken == PZV_ROWS::MISSING) {
        if (!reason.empty()) Refuse(painter, pzvFormatFromId(texts::kCannotSave, {name}), reason);
        return std::nullopt;
    }
    written.hasOtherRows = taken == PZV_ROWS::OTHERS;
    zveDropUnaskedReports(written.object->object);
    written.sortError = pzvDropInvalidSorts(painter, written.object->object);
    written.embedded = zve::giveEmbedded(written.object->object);
    written.source = zve::writeObject(written.object->object);
    if (painter.style() != PZV_STYLE::RICHTEXT) written.source += ' ';  // as the language ends an object
    if (PZV_COMPILED(zveCompile(written.source))) return written;
    Refuse(painter, pzvFormatFromId(texts::kCannotSave, {name}), pzvEngineReason());
    return std::nullopt;
}

void TellSortError(const PZV_PAINTER& painter, const Written& written) {
    if (written.sortError) Tell(painter, pzvFormatFromId(texts::kSavedWithoutSort), *written.sortError);
}

KX_LIBOBJECT StoredForm(const Written& written, const std::string& comment) {
    return {written.source, zve::storeCompiled(written.object->object), written.embedded, comment};
}

// As if the design had been opened with the rows that were saved.
void GoOnWithRowsOf(const ZVE_OBJECT& saved, PZV_PAINTER& painter) {
    PZV_SAVEDDESIGN design = pzvSaveDesign(painter);
    zve::Object& changed = design.change();
    zveKeepRowsOf(saved.object, changed);
    zveNoteWhatReportsAnswer(changed, saved.object);
    pzvSetDesignSource(painter, design.source);
    ++painter.reportsSaved;
    pzvDesignChanged(painter);
}

void MarkSaved(PZV_PAINTER& painter) {
    painter.isNew = false;
    painter.modified = false;
    painter.undoStack->MarkSaved();
}

// Nobody replaces what somebody else saved meanwhile without knowing.
bool MayReplaceOwn(const PZV_PAINTER& painter, const std::string& target, bool isFile) {
    const bool isOwn = isFile == painter.boundToFile && target == painter.objectName;
    return !isOwn || !pzvIsReplaced(painter) ||
           pzvMessageFromId(painter, painter.documentWindow, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2,
                            texts::kSavedByAnother, {target}) == IDYES;
}

// Pictures are looked for beside the object. Which ones a column shows only its rows say.
void StandIn(PZV_PAINTER& painter, const std::string& folder) {
    const std::string former = std::exchange(painter.folder, folder);
    if (former == folder) return;
    bool mayShowOthers = false;
    for (const auto& [id, control] : painter.controls) {
        const std::string name(control->value("filename"));
        const bool showsAnother = kxvmPictureBeside(former, name) != kxvmPictureBeside(folder, name);
        if (showsAnother) pzvRedrawControl(painter, *control);
        mayShowOthers |= showsAnother || control->flag("bitmapname");
    }
    if (mayShowOthers) pzvDesignChanged(painter, PZVE_PROPERTYCHANGE);
}

// The object is now what is stored under the name, wherever the host wanted its saves before.
void BindTo(PZV_PAINTER& painter, const std::string& name, bool isFile) {
    painter.objectName = name;
    painter.fileName.clear();
    painter.saveTarget.clear();
    painter.boundToFile = isFile;
    painter.stored = pzvStoredAs(name, isFile);
    MarkSaved(painter);
    const auto entry = isFile ? std::nullopt : kxvmLibSplitName(name);
    StandIn(painter, std::filesystem::path(entry ? entry->library : name).parent_path().string());
}

// The window shows its new name, and reports elsewhere that show the object follow it.
void TellSaved(PZV_PAINTER& painter, const std::string& path, const std::string& entry, unsigned kind) {
    const PZV_OBJECTNAMED named{{}, painter.objectName, &painter};
    SendMessage(painter.documentWindow, PZVM_OBJECTNAMED, 0, reinterpret_cast<LPARAM>(&named));
    painter.app->savedObject = PZV_OPENREQUEST{entry, path, kind, {}, KXWINDOW_PAINTER};
    kxsysSendFrameMessage(painter.app, KXFM_OBJECTSAVED, kObjectSaved, 0);
    painter.app->savedObject.reset();
    kxlibNoteRecentObject(painter.objectName);
}

// ---- Libraries ----

std::string EntryOf(const std::string& name) {
    return name + ".srz";
}

std::optional<KX_LIBENTRYINFO> StoredEntry(const KX_QUALIFIEDNAME& name) {
    const KX_LIBRARYPTR library = kxvmLibOpen(name.library);
    return library ? kxvmLibEntryInfo(*library, EntryOf(name.entry)) : std::nullopt;
}

std::optional<KX_SAVECHOICE> AskForEntry(const PZV_PAINTER& painter) {
    KX_SAVECHOICE start;
    if (painter.boundToFile) {
        start = {std::filesystem::path(painter.objectName).stem().string(), {}, {}, true};
    } else if (const auto name = kxvmLibSplitName(painter.objectName)) {
        const auto stored = StoredEntry(*name);
        start = {name->entry, name->library, stored ? stored->comment : std::string()};
    }
    return kxlibSaveEntryDialog(painter.app, painter.documentWindow, start);
}

// A new object may bear a name under which another one is stored.
bool IsItsOwn(const PZV_PAINTER& painter, const std::string& target) {
    return painter.stored.time != 0 && target == painter.objectName;
}

// Without a question, unless another object has the name that the host gave.
std::optional<KX_SAVECHOICE> KnownEntry(const PZV_PAINTER& painter) {
    const bool isPreset = !painter.saveTarget.empty() && !IsItsOwn(painter, painter.saveTarget);
    const std::string& target = isPreset ? painter.saveTarget : painter.objectName;
    const auto name = kxvmLibSplitName(target);
    std::string reason;
    const KX_LIBRARYPTR library = name ? kxvmLibOpen(name->library, &reason) : nullptr;
    if (!library) {
        Refuse(painter, pzvFormatFromId(texts::kCannotOpenLibrary, {name ? name->library : target}), reason);
        return std::nullopt;
    }
    const auto stored = kxvmLibEntryInfo(*library, EntryOf(name->entry));
    if (isPreset && stored && !MayReplace(painter, target)) return std::nullopt;
    return KX_SAVECHOICE{name->entry, name->library, stored ? stored->comment : std::string()};
}

// What stands beside it there is found first, and may be itself.
bool WouldContainItself(const PZV_PAINTER& painter, const ZVE_OBJECT& written, const KX_SAVECHOICE& target) {
    if (IsItsOwn(painter, kxvmLibJoinName(target.library, target.entryName))) return false;
    const PZV_COMPILED there(zveCopyObject(&written));
    there->libraries.insert(there->libraries.begin(), target.library);
    return zveContainsReport(*there, target.library, target.entryName);
}

PZV_ARGLIST ArgumentsOf(const ZVE_OBJECT* object) {
    return object ? zveGetObjectHeader(object).arguments : PZV_ARGLIST();
}

bool Store(const PZV_PAINTER& painter, const KX_SAVECHOICE& target) {
    const PZV_WORKING working(painter, SavingText(painter));
    const std::optional<Written> written = Write(painter, target.entryName);
    if (!written) return false;
    if (WouldContainItself(painter, *written->object, target))
        return Refuse(painter, pzvFormatFromId(texts::kCannotSave, {target.entryName}),
                      pzvEndlessReportText(target.entryName));
    std::string reason;
    const KX_LIBRARYPTR library = kxvmLibOpen(target.library, &reason);
    if (!library)
        return Refuse(painter, pzvFormatFromId(texts::kCannotOpenLibrary, {target.library}), reason);
    const PZV_COMPILED former(zveCreateFromLibrary({&target.library, 1}, target.entryName));
    if (!kxvmLibObjectSave(*library, target.entryName, StoredForm(*written, target.comment)))
        return Refuse(painter, pzvFormatFromId(texts::kCannotWriteEntry, {target.entryName, target.library}),
                      kxvmLibErrorText(*library));
    TellSortError(painter, *written);
    const PZV_ARGLIST arguments = ArgumentsOf(former.get());
    if (!arguments.entries.empty() && arguments != ArgumentsOf(written->object.get()))
        pzvTellWhoGivesValues(painter.documentWindow, painter.title, target.library, target.entryName);
    return true;
}

// What stands beside an object in somebody's library isn't found from another one, which may have its own.
void LookFirstIn(const std::string& library, const std::string& formerFolder, PZV_PAINTER& painter) {
    const std::vector<std::string> former = pzvLibrariesFor(painter);
    painter.libraries = {library};
    if (pzvLibrariesFor(painter) == former && painter.folder == formerFolder) return;
    const PZV_COMPILED saved = pzvWrittenObject(painter);
    const HWND document = painter.documentWindow;
    const std::string caption = painter.title;
    pzvTellMissingObjects(document, caption, *saved, PZV_WITHIN::UNKEPT);
    const bool showsOthers = pzvTellOtherObjects(document, caption, *saved, former);
    if (showsOthers && pzvPainterOf(document) == &painter) pzvDesignChanged(painter, PZVE_PROPERTYCHANGE);
}

bool pzvSaveToLibrary(PZV_PAINTER& painter, const std::optional<KX_SAVECHOICE>& target) {
    if (!target || !MayReplaceOwn(painter, kxvmLibJoinName(target->library, target->entryName), false) ||
        !Store(painter, *target))
        return false;
    if (painter.heldByContainer) return true;  // a copy
    const std::string formerFolder = painter.folder;
    BindTo(painter, kxvmLibJoinName(target->library, target->entryName), false);
    TellSaved(painter, target->library, target->entryName, KXOBJECT_ENTRY);
    LookFirstIn(target->library, formerFolder, painter);
    return true;
}

// ---- Files ----

// Empty: the person chose none.
std::string AskForFile(const PZV_PAINTER& painter) {
    return pzvChooseReportFile(painter, PZV_FILEUSE::SAVE).value_or("");
}

// Empty: the person doesn't want to replace the file that the host named.
std::string KnownFile(const PZV_PAINTER& painter) {
    if (painter.fileName.empty() || IsItsOwn(painter, painter.fileName)) return painter.objectName;
    std::error_code error;
    const bool exists = std::filesystem::exists(painter.fileName, error);
    return !exists || MayReplace(painter, painter.fileName) ? painter.fileName : std::string();
}

// No painter opens it again.
bool IsXml(const std::string& path) {
    return kxvmHasExtension(path, ".xml");
}

// Nothing after a message, or when the person doesn't want to replace what is there.
std::optional<Written> WriteFile(const PZV_PAINTER& painter, const std::string& path) {
    const PZV_WORKING working(painter, SavingText(painter));
    if (!MayReplaceOwn(painter, path, true)) return std::nullopt;
    const bool isReport = pzvIsReportFile(path), isSource = !isReport && !IsXml(path);
    std::optional<Written> written = Write(painter, path, isReport ? Rows::TakenAlong : Rows::AsTheyAre);
    if (!written) return std::nullopt;
    const std::string refusal = pzvFormatFromId(texts::kCannotSave, {path});
    if (isSource && !written->embedded.empty()) {
        Refuse(painter, refusal, pzvFormatFromId(texts::kSourceHoldsNoObjects));
        return std::nullopt;
    }
    const std::string text = isReport   ? zve::wholeObject(written->source, written->embedded)
                             : isSource ? written->source
                                        : pzvWriteXml(written->object->object);
    std::string reason;
    if (!pzvWriteExportFile(painter, path, text, isSource, &reason)) {
        Refuse(painter, refusal, reason);
        return std::nullopt;
    }
    TellSortError(painter, *written);
    return written;
}

// A copy leaves the object where it was stored before.
bool pzvSaveToFile(PZV_PAINTER& painter, const std::string& path, bool isCopy) {
    const bool isOther = path != painter.objectName;
    const std::optional<Written> written = path.empty() ? std::nullopt : WriteFile(painter, path);
    if (!written) return false;
    if (isCopy || painter.heldByContainer || IsXml(path)) {
        const std::string arguments[] = {path};
        kxsysMessageById(painter.app, zvResources(), texts::kCopySaved, KXMSG_PLAIN, arguments);
        if (!IsXml(path)) kxlibNoteRecentObject(path);
    } else {
        if (written->hasOtherRows) GoOnWithRowsOf(*written->object, painter);
        BindTo(painter, path, true);
        TellSaved(painter, path, {}, pzvIsReportFile(path) ? PZV_SAVEDREPORT : KXOBJECT_FILE);
    }
    if (isOther && !IsXml(path))
        pzvTellNeededObjects(painter.documentWindow, painter.title, *pzvWrittenObject(painter),
                             pzvNotStoredIn(path, true));
    return true;
}

std::int64_t StoredTime(const std::string& name, bool isFile) {
    if (isFile) {
        std::error_code error;
        const auto time = std::filesystem::last_write_time(name, error);
        return error ? 0 : time.time_since_epoch().count();
    }
    const auto entry = kxvmLibSplitName(name);
    const auto stored = entry ? StoredEntry(*entry) : std::nullopt;
    return stored ? stored->time : 0;
}

std::size_t ChecksumOf(const std::string& path) {
    std::ostringstream content;
    content << std::ifstream(path, std::ios::binary).rdbuf();
    return std::hash<std::string_view>{}(content.view());
}

// The program that holds the object may close the painter before it answers.
bool HandOver(const PZV_PAINTER& painter) {
    constexpr unsigned kSave = 0;
    const HWND document = painter.documentWindow;
    if (const auto tell = painter.container) tell(kSave);
    const PZV_PAINTER* left = pzvPainterOf(document);
    return left && !pzvHasChanges(*left);
}

}  // namespace

PZV_STORED pzvStoredAs(const std::string& name, bool isFile) {
    return {StoredTime(name, isFile), isFile ? ChecksumOf(name) : 0};
}

bool pzvIsDeleted(const PZV_PAINTER& painter) {
    return painter.stored.time && !StoredTime(painter.objectName, painter.boundToFile);
}

bool pzvIsReplaced(const PZV_PAINTER& painter) {
    const std::int64_t time = painter.stored.time ? StoredTime(painter.objectName, painter.boundToFile) : 0;
    if (!time || time == painter.stored.time) return false;
    return !painter.boundToFile || ChecksumOf(painter.objectName) != painter.stored.checksum;
}

bool pzvHasOtherRows(const PZV_PAINTER& painter) {
    const bool isReport =
        painter.heldByContainer || (painter.boundToFile && pzvIsReportFile(painter.objectName));
    return isReport && pzvShowsOtherRows(painter);
}

void pzvKeepOtherRows(PZV_PAINTER& painter) {
    if (!pzvHasOtherRows(painter)) return;
    const PZV_COMPILED shown = pzvWrittenObject(painter);
    zveDropUnaskedReports(shown->object);
    const std::string former = zve::writeObject(shown->object);
    std::string reason;
    if (pzvKeepShownRows(painter, *shown, reason) != PZV_ROWS::OTHERS ||
        zve::writeObject(shown->object) == former)
        return;
    painter.modified = true;
    GoOnWithRowsOf(*shown, painter);
}

bool pzvSaveInPlace(PZV_PAINTER& painter) {
    if (painter.heldByContainer) return HandOver(painter);
    if (painter.isNew) return pzvSaveUnderNewName(painter);
    const bool isInFile = painter.boundToFile || !painter.fileName.empty();
    return isInFile ? pzvSaveToFile(painter, KnownFile(painter), false)
                    : pzvSaveToLibrary(painter, KnownEntry(painter));
}

bool pzvSaveUnderNewName(PZV_PAINTER& painter) {
    const std::optional<KX_SAVECHOICE> target = AskForEntry(painter);
    return target && target->isInFile ? pzvSaveToFile(painter, AskForFile(painter), false)
                                      : pzvSaveToLibrary(painter, target);
}

bool pzvSaveCopy(PZV_PAINTER& painter) {
    const std::string path = AskForFile(painter);
    return pzvSaveToFile(painter, path, !painter.isNew && path != painter.objectName);
}

bool pzvSaveReport(PZV_PAINTER& painter, KX_LIBOBJECT& storage) {
    const PZV_WORKING working(painter, texts::kSavingReport);
    const std::optional<Written> written = Write(painter, painter.objectName, Rows::TakenAlong);
    if (!written) return false;
    storage = StoredForm(*written, storage.comment);
    TellSortError(painter, *written);
    if (written->hasOtherRows) GoOnWithRowsOf(*written->object, painter);
    MarkSaved(painter);
    return true;
}
