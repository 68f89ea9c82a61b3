#include "library.h"

#include "store.h"

#include <QString>

#include <algorithm>
#include <chrono>

namespace {

constexpr std::string KX_LIBOBJECT::*kParts[] = {&KX_LIBOBJECT::source, &KX_LIBOBJECT::compiled,
                                                 &KX_LIBOBJECT::oleData, &KX_LIBOBJECT::query};
constexpr const char* kExtensions[] = {".srz", ".zvo", ".bin", ".srq"};

std::string FoldCase(std::string_view text) {
    return QString::fromUtf8(text.data(), qsizetype(text.size())).toCaseFolded().toStdString();
}

// What is wrong stays with the library, or goes to the caller who gets none.
KX_LIBRARYPTR Refuse(const KX_LIBRARY& library, std::string* reason) {
    if (reason) *reason = library.error;
    return nullptr;
}

KX_LIBKEY KeyOf(std::string_view entry) {
    const auto dot = std::min(entry.find('.'), entry.size());
    return {FoldCase(entry.substr(0, dot)), FoldCase(entry.substr(dot))};
}

// Names with these couldn't be told from an extension or a library.
bool IsObjectName(std::string_view name) {
    return !name.empty() && name.find_first_of(".()") == name.npos;
}

std::int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// Later than the last save even when the clock was set back.
std::int64_t SaveTime(KX_LIBRARY& library, const std::string& object) {
    KX_DBROW row;
    library.run("SELECT max(time) FROM entry WHERE object = ?", {object});
    const bool known = kxvmDbFetch(library.db, row) && std::holds_alternative<std::int64_t>(row[0]);
    return known ? std::max(Now(), std::get<std::int64_t>(row[0]) + 1) : Now();
}

bool DeleteEntries(KX_LIBRARY& library, const std::string& object) {
    return library.run("DELETE FROM entry WHERE object = ? AND extension IN ('.srz', '.zvo', '.bin')",
                       {object});
}

std::optional<KX_LIBSTORED> FindEntry(KX_LIBRARY& library, std::string_view entry, bool content) {
    const KX_LIBKEY key = KeyOf(entry);
    auto found = kxlibFind(library, {key.object, key.extension, content});
    return found.empty() ? std::nullopt : std::optional(std::move(found.begin()->second));
}

std::string DamagedText(const std::string& name) {
    return "'" + name + "' is damaged: it isn't as it was saved.";
}

}  // namespace

KX_LIBRARYPTR kxvmLibOpen(const std::string& path, std::string* reason) {
    KX_LIBRARYPTR library(new KX_LIBRARY);
    return library->connect(path, false) && library->isLibrary() ? std::move(library)
                                                                 : Refuse(*library, reason);
}

KX_LIBRARYPTR kxvmLibCreate(const std::string& path, std::string* reason) {
    KX_LIBRARYPTR library(new KX_LIBRARY);
    if (!library->connect(path, true)) return Refuse(*library, reason);
    if (library->isLibrary()) return library;
    // Another program's database is left alone, and so is a library that someone makes right now.
    if (kxvmDbTableList(library->db).empty()) library->save([&] { return library->makeTables(); });
    return library->isLibrary() ? std::move(library) : Refuse(*library, reason);
}

void kxvmLibClose(KX_LIBRARY* library) {
    delete library;
}

const std::string& kxvmLibErrorText(const KX_LIBRARY& library) {
    return library.error;
}

std::vector<KX_LIBENTRYINFO> kxvmLibEnumEntries(KX_LIBRARY& library, std::string_view extension) {
    KX_LIBSEARCH search{.all = true};
    if (!extension.empty()) search.extension = FoldCase(extension);
    std::vector<KX_LIBENTRYINFO> entries;
    for (auto& [key, entry] : kxlibFind(library, search)) entries.push_back(std::move(entry.info));
    return entries;
}

std::optional<KX_LIBENTRYINFO> kxvmLibEntryInfo(KX_LIBRARY& library, std::string_view entry) {
    const auto found = FindEntry(library, entry, false);
    return found ? std::optional(found->info) : std::nullopt;
}

std::optional<std::string> kxvmLibEntryRead(KX_LIBRARY& library, std::string_view entry) {
    auto found = FindEntry(library, entry, true);
    if (!found) return std::nullopt;
    if (found->damaged) library.error = DamagedText(found->info.name);
    return std::move(found->content);
}

std::optional<KX_LIBOBJECT> kxvmLibObjectRead(KX_LIBRARY& library, std::string_view name) {
    KX_LIBOBJECT object;
    bool found = false;

    const KX_LIBSEARCH search{.object = FoldCase(name), .contents = true, .all = true};
    for (auto& [key, entry] : kxlibFind(library, search)) {
        const auto at = std::find(std::begin(kExtensions), std::end(kExtensions), key.extension);
        if (entry.damaged) library.error = DamagedText(entry.info.name);
        if (at == std::end(kExtensions)) continue;
        object.*kParts[at - kExtensions] = std::move(entry.content);
        object.comment = entry.info.comment;
        object.time = entry.info.time;
        found = true;
    }
    return found ? std::optional(std::move(object)) : std::nullopt;
}

bool kxvmLibObjectSave(KX_LIBRARY& library, std::string_view name, const KX_LIBOBJECT& object) {
    if (!IsObjectName(name)) {
        library.error = "An object's name can't be empty or hold '.', '(' or ')'.";
        return false;
    }
    if (std::all_of(std::begin(kParts), std::end(kParts),
                    [&](auto part) { return (object.*part).empty(); })) {
        library.error = "An empty object can't be saved.";
        return false;
    }
    const std::string key = FoldCase(name);
    return library.save([&] {
        const std::int64_t time = SaveTime(library, key);
        bool stored = DeleteEntries(library, key);
        for (std::size_t i = 0; i < std::size(kParts) && stored; ++i)
            if (const std::string& content = object.*kParts[i]; !content.empty())
                stored = kxlibInsert(library, {key, kExtensions[i]}, content, "?, ?, ?",
                                     {std::string(name), object.comment, time});
        return stored;
    });
}

bool kxvmLibObjectDelete(KX_LIBRARY& library, std::string_view name) {
    return DeleteEntries(library, FoldCase(name)) && library.db.rowsAffected > 0;
}

bool kxvmLibStoreCompiled(KX_LIBRARY& library, std::string_view name, const std::string& compiled,
                          std::int64_t sourceTime) {
    const std::string object = FoldCase(name);
    return kxlibInsert(library, {object, ".zvo"}, compiled,
                       "name, comment, time FROM entry WHERE object = ? AND extension = '.srz' AND time = ?",
                       {object, sourceTime}) &&
           library.db.rowsAffected > 0;
}
