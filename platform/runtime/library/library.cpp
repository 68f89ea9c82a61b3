#include "library.h"

#include "database/database.h"

#include <QString>

#include <algorithm>
#include <chrono>

struct KX_LIBRARY {
    KX_TRANSACTION db;
};

namespace {

constexpr std::int64_t libraryMark = 0x4B584C42;  // "KXLB": tells a library from any other database

// The content stands last: listing the entries then never reads it.
constexpr const char* entryTable =
    "CREATE TABLE entry ("
    " object TEXT NOT NULL,"  // the name as it is compared
    " extension TEXT NOT NULL,"
    " name TEXT NOT NULL,"  // the name as it is shown
    " comment TEXT NOT NULL,"
    " time INTEGER NOT NULL,"
    " content BLOB NOT NULL,"
    " PRIMARY KEY (object, extension))";

constexpr std::string KX_LIBOBJECT::*parts[] = {&KX_LIBOBJECT::source, &KX_LIBOBJECT::compiled,
                                                &KX_LIBOBJECT::oleData};
constexpr const char* extensions[] = {".srz", ".zvo", ".bin"};

std::string foldCase(std::string_view text) {
    return QString::fromUtf8(text.data(), qsizetype(text.size())).toCaseFolded().toStdString();
}

bool run(KX_LIBRARY& library, const std::string& sql, const KX_DBROW& values = {}) {
    return kxvmDbPrepare(library.db, sql) && kxvmDbExecute(library.db, values);
}

// The first row, or nothing. Ends the read, so that no other program waits for it.
std::optional<KX_DBROW> oneRow(KX_LIBRARY& library, const std::string& sql, const KX_DBROW& values = {}) {
    KX_DBROW row;
    const bool found = run(library, sql, values) && kxvmDbFetch(library.db, row);
    kxvmDbRollback(library.db);
    return found ? std::optional(row) : std::nullopt;
}

// Does the work in one transaction, which lasts only when all of it succeeds.
template <typename Work>
bool atomically(KX_LIBRARY& library, Work work) {
    if (!kxvmDbBeginTrans(library.db)) return false;
    if (work()) return kxvmDbCommit(library.db);
    kxvmDbRollback(library.db);
    return false;
}

bool isLibrary(KX_LIBRARY& library) {
    const auto mark = oneRow(library, "PRAGMA application_id");
    return mark && mark->at(0) == KX_DBVALUE(libraryMark);
}

bool makeTables(KX_LIBRARY& library) {
    return run(library, entryTable) && run(library, "PRAGMA application_id = " + std::to_string(libraryMark));
}

KX_LIBRARYPTR connect(const std::string& path, bool create) {
    KX_LIBRARYPTR library(new KX_LIBRARY);
    if (!kxvmDbConnect(library->db, {.database = path, .create = create})) return nullptr;
    return library;
}

struct EntryKey {
    std::string object;
    std::string extension;
};

EntryKey keyOf(std::string_view entry) {
    const auto dot = std::min(entry.find('.'), entry.size());
    return {foldCase(entry.substr(0, dot)), foldCase(entry.substr(dot))};
}

// Names with these couldn't be told from an extension or a library.
bool isObjectName(std::string_view name) {
    return !name.empty() && name.find_first_of(".()") == name.npos;
}

std::int64_t now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// Later than the last save even when the clock was set back.
std::int64_t saveTime(KX_LIBRARY& library, const std::string& object) {
    KX_DBROW row;
    run(library, "SELECT max(time) FROM entry WHERE object = ?", {object});
    const bool known = kxvmDbFetch(library.db, row) && std::holds_alternative<std::int64_t>(row[0]);
    return known ? std::max(now(), std::get<std::int64_t>(row[0]) + 1) : now();
}

bool deleteEntries(KX_LIBRARY& library, const std::string& object) {
    return run(library, "DELETE FROM entry WHERE object = ? AND extension IN ('.srz', '.zvo', '.bin')",
               {object});
}

KX_LIBENTRYINFO infoOf(const KX_DBROW& row) {
    return {std::get<std::string>(row[0]), std::get<std::string>(row[1]), std::get<std::int64_t>(row[2]),
            std::uint64_t(std::get<std::int64_t>(row[3]))};
}

constexpr const char* selectInfo = "SELECT name || extension, comment, time, length(content) FROM entry";

}  // namespace

KX_LIBRARYPTR kxvmLibOpen(const std::string& path) {
    KX_LIBRARYPTR library = connect(path, false);
    return library && isLibrary(*library) ? std::move(library) : nullptr;
}

KX_LIBRARYPTR kxvmLibCreate(const std::string& path) {
    KX_LIBRARYPTR library = connect(path, true);
    if (!library || isLibrary(*library)) return library;
    // Another program's database is left alone, and so is a library that someone makes right now.
    const bool made =
        kxvmDbTableList(library->db).empty() && atomically(*library, [&] { return makeTables(*library); });
    return made || isLibrary(*library) ? std::move(library) : nullptr;
}

void kxvmLibClose(KX_LIBRARY* library) {
    delete library;
}

const std::string& kxvmLibErrorText(const KX_LIBRARY& library) {
    return library.db.errorText;
}

std::vector<KX_LIBENTRYINFO> kxvmLibEnumEntries(KX_LIBRARY& library, std::string_view extension) {
    std::vector<KX_LIBENTRYINFO> entries;
    const std::string order = " ORDER BY object, extension";
    const bool ran = extension.empty()
                         ? run(library, selectInfo + order)
                         : run(library, selectInfo + (" WHERE extension = ?" + order), {foldCase(extension)});
    for (KX_DBROW row; ran && kxvmDbFetch(library.db, row);) entries.push_back(infoOf(row));
    kxvmDbRollback(library.db);
    return entries;
}

std::optional<KX_LIBENTRYINFO> kxvmLibEntryInfo(KX_LIBRARY& library, std::string_view entry) {
    const EntryKey key = keyOf(entry);
    const auto row = oneRow(library, std::string(selectInfo) + " WHERE object = ? AND extension = ?",
                            {key.object, key.extension});
    return row ? std::optional(infoOf(*row)) : std::nullopt;
}

std::optional<std::string> kxvmLibEntryRead(KX_LIBRARY& library, std::string_view entry) {
    const EntryKey key = keyOf(entry);
    const auto row = oneRow(library, "SELECT content FROM entry WHERE object = ? AND extension = ?",
                            {key.object, key.extension});
    return row ? std::optional(std::get<KX_DBBYTES>(row->at(0)).data) : std::nullopt;
}

std::optional<KX_LIBOBJECT> kxvmLibObjectRead(KX_LIBRARY& library, std::string_view name) {
    KX_LIBOBJECT object;
    bool found = false;
    // One statement, so that no save can come between the entries.
    const bool ran = run(library, "SELECT extension, content, comment, time FROM entry WHERE object = ?",
                         {foldCase(name)});
    for (KX_DBROW row; ran && kxvmDbFetch(library.db, row);) {
        const auto at =
            std::find(std::begin(extensions), std::end(extensions), std::get<std::string>(row[0]));
        if (at == std::end(extensions)) continue;
        object.*parts[at - extensions] = std::move(std::get<KX_DBBYTES>(row[1]).data);
        object.comment = std::get<std::string>(row[2]);
        object.time = std::get<std::int64_t>(row[3]);
        found = true;
    }
    kxvmDbRollback(library.db);
    return found && library.db.errorCode == 0 ? std::optional(std::move(object)) : std::nullopt;
}

bool kxvmLibObjectSave(KX_LIBRARY& library, std::string_view name, const KX_LIBOBJECT& object) {
    if (!isObjectName(name)) {
        library.db.errorText = "An object's name can't be empty or hold '.', '(' or ')'.";
        return false;
    }
    if (std::all_of(std::begin(parts), std::end(parts), [&](auto part) { return (object.*part).empty(); })) {
        library.db.errorText = "An empty object can't be saved.";
        return false;
    }
    const std::string key = foldCase(name);
    return atomically(library, [&] {
        const std::int64_t time = saveTime(library, key);
        bool stored = deleteEntries(library, key);
        for (std::size_t i = 0; i < std::size(parts) && stored; ++i)
            if (const std::string& content = object.*parts[i]; !content.empty())
                stored =
                    run(library, "INSERT INTO entry VALUES (?, ?, ?, ?, ?, ?)",
                        {key, extensions[i], std::string(name), object.comment, time, KX_DBBYTES{content}});
        return stored;
    });
}

bool kxvmLibObjectDelete(KX_LIBRARY& library, std::string_view name) {
    return deleteEntries(library, foldCase(name)) && library.db.rowsAffected > 0;
}

bool kxvmLibStoreCompiled(KX_LIBRARY& library, std::string_view name, const std::string& compiled,
                          std::int64_t sourceTime) {
    return run(library,
               "INSERT OR REPLACE INTO entry"
               " SELECT object, '.zvo', name, comment, time, ? FROM entry"
               " WHERE object = ? AND extension = '.srz' AND time = ?",
               {KX_DBBYTES{compiled}, foldCase(name), sourceTime}) &&
           library.db.rowsAffected > 0;
}
