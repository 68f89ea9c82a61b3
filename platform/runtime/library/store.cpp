#include "store.h"

#include <sqlite3.h>

namespace {

constexpr std::int64_t kLibraryMark = 0x4B584C42;  // "KXLB": tells a library from any other database

// Milliseconds for another program to finish. A save is worth more patience than a look.
constexpr const char* kWaitToRead = "PRAGMA busy_timeout = 1000";
constexpr const char* kWaitToSave = "PRAGMA busy_timeout = 5000";

constexpr const char* kIsNoLibrary = "The file is no library, or its beginning is damaged.";
constexpr const char* kIsDamaged = "The library is damaged, and not all of it can be read.";

// The content stands last: listing the entries then never reads it.
constexpr const char* kEntryTable =
    "CREATE TABLE entry ("
    " object TEXT NOT NULL,"  // the name as it is compared
    " extension TEXT NOT NULL,"
    " name TEXT NOT NULL,"  // the name as it is shown
    " comment TEXT NOT NULL,"
    " time INTEGER NOT NULL,"
    " checksum INTEGER NOT NULL,"
    " content BLOB NOT NULL,"
    " PRIMARY KEY (object, extension))";

// What the database's error means for a library, where every statement is known to be right.
std::string Explain(const KX_TRANSACTION& db) {
    constexpr int kPrimaryCode = 0xFF;
    switch (db.errorCode & kPrimaryCode) {
        case SQLITE_BUSY:
        case SQLITE_LOCKED:
            return "Another program is using the library.";
        case SQLITE_CANTOPEN:
            return "The file isn't there any more, or may not be opened, or its folder may only be read.";
        case SQLITE_READONLY:
            return "The library may only be read.";
        case SQLITE_FULL:
            return "The disk is full.";
        case SQLITE_ERROR:
        case SQLITE_CORRUPT:
            return kIsDamaged;
        case SQLITE_NOTADB:
            return kIsNoLibrary;
        default:
            return db.errorText;
    }
}

// Every step can be undone, so that any changed byte changes the result. The key counts too: a damaged index
// may lead to another entry's content.
std::int64_t ChecksumOf(const KX_LIBKEY& key, const std::string& content) {
    constexpr std::uint64_t kFactor = 0x100000001B3;
    std::uint64_t sum = 0;
    for (const std::string* text : {&key.object, &key.extension, &content})
        for (const unsigned char byte : *text) sum = ((sum + 1) ^ byte) * kFactor;
    return std::int64_t(sum);
}

// Takes a row's values in their order; a damaged row may hold anything.
class RowReader {
  public:
    explicit RowReader(KX_DBROW& row) : row_(row) {}

    template <typename T>
    T take() {
        T* const value = next_ < row_.size() ? std::get_if<T>(&row_[next_]) : nullptr;
        ++next_;
        sound_ &= value != nullptr;
        return value ? std::move(*value) : T();
    }
    bool isSound() const { return sound_; }

  private:
    KX_DBROW& row_;
    std::size_t next_ = 0;
    bool sound_ = true;
};

bool Matches(const KX_LIBSEARCH& search, const KX_LIBKEY& key) {
    return search.object.value_or(key.object) == key.object &&
           search.extension.value_or(key.extension) == key.extension;
}

bool AddEntry(KX_DBROW& row, const KX_LIBSEARCH& search, bool checksums, KX_LIBSTOREDENTRIES& found) {
    RowReader reader(row);
    KX_LIBKEY key{reader.take<std::string>(), reader.take<std::string>()};
    KX_LIBSTORED entry;
    entry.info.name = reader.take<std::string>() + key.extension;
    entry.info.comment = reader.take<std::string>();
    entry.info.time = reader.take<std::int64_t>();
    entry.info.length = std::uint64_t(reader.take<std::int64_t>());
    if (search.contents) entry.content = reader.take<KX_DBBYTES>().data;
    if (search.contents && checksums)
        entry.damaged = reader.take<std::int64_t>() != ChecksumOf(key, entry.content);
    // A damaged index leads to other rows.
    const bool sound = reader.isSound() && Matches(search, key);
    if (sound) found.emplace(std::move(key), std::move(entry));
    return sound;
}

// Reads the table in one way, which goes around the condition. False when something is wrong.
bool Scan(KX_LIBRARY& library, const KX_LIBSEARCH& search, std::string_view before, std::string_view after,
          KX_LIBSTOREDENTRIES& found) {
    const bool checksums = library.hasChecksums;
    std::string sql = "SELECT object, extension, name, comment, time, length(content)";
    if (search.contents) sql += checksums ? ", content, checksum" : ", content";
    sql.append(" FROM entry ").append(before);
    KX_DBROW values;
    const auto add = [&](const char* condition, const std::optional<std::string>& value) {
        if (!value) return;
        sql += condition;
        values.push_back(*value);
    };
    add(" AND object = ?", search.object);
    add(" AND extension = ?", search.extension);
    bool sound = library.run(sql.append(after), values);
    for (KX_DBROW row; library.error.empty() && kxvmDbFetch(library.db, row);)
        sound &= AddEntry(row, search, checksums, found);
    if (library.db.errorCode != 0)
        library.error = Explain(library.db);
    else if (!sound)
        library.error = kIsDamaged;
    kxvmDbRollback(library.db);  // so that no other program waits
    return library.error.empty();
}

// How many entries the index knows: more than can be read where damage leads from it to no row.
std::optional<std::size_t> CountInIndex(KX_LIBRARY& library, const KX_LIBSEARCH& search) {
    std::string sql =
        "SELECT count(*) FROM entry INDEXED BY sqlite_autoindex_entry_1 WHERE object = ifnull(?, object)";
    KX_DBROW row;
    const auto text = [](const std::optional<std::string>& value) {
        return value ? KX_DBVALUE(*value) : KX_DBVALUE();
    };
    sql += " AND extension = ifnull(?, extension)";
    const bool ran = library.run(sql, {text(search.object), text(search.extension)});
    const bool counted =
        ran && kxvmDbFetch(library.db, row) && std::holds_alternative<std::int64_t>(row.at(0));
    kxvmDbRollback(library.db);
    return counted ? std::optional(std::size_t(std::get<std::int64_t>(row[0]))) : std::nullopt;
}

KX_LIBSTOREDENTRIES FindInAllWays(KX_LIBRARY& library, const KX_LIBSEARCH& search) {
    KX_LIBSTOREDENTRIES found;
    // The inner read needs the index only.
    const bool sound = Scan(library, search, "WHERE rowid IN (SELECT rowid FROM entry WHERE 1", ")", found);
    if (!sound && library.error != kIsDamaged) return found;
    if (sound && !found.empty() && !search.all) return found;

    // Damage in the index hides entries, damage in the table those beyond it.
    const std::size_t byIndex = found.size();
    KX_LIBSTOREDENTRIES others;
    bool complete = Scan(library, search, "NOT INDEXED WHERE 1", " ORDER BY rowid", others);
    if (!complete) Scan(library, search, "NOT INDEXED WHERE 1", " ORDER BY rowid DESC", others);
    complete = complete && sound && others.size() == byIndex && CountInIndex(library, search) == byIndex;
    found.merge(others);
    library.error = complete && found.size() == byIndex ? "" : kIsDamaged;
    return found;
}

}  // namespace

bool KX_LIBRARY::run(const std::string& sql, const KX_DBROW& values) {
    const bool ran = kxvmDbPrepare(db, sql) && kxvmDbExecute(db, values);
    error = ran ? std::string() : Explain(db);
    return ran;
}

bool KX_LIBRARY::connect(const std::string& path, bool create) {
    if (kxvmDbConnect(db, {.database = path, .options = "QSQLITE_BUSY_TIMEOUT=1000", .create = create}))
        return true;
    error = Explain(db);
    return false;
}

bool KX_LIBRARY::isLibrary() {
    KX_DBROW mark;
    const bool found = run("PRAGMA application_id") && kxvmDbFetch(db, mark);
    kxvmDbRollback(db);
    if (!found || mark.at(0) != KX_DBVALUE(kLibraryMark) || isMadeUp()) {
        if (error.empty()) error = kIsNoLibrary;
        return false;
    }
    // Not by its name: where damage gave it another one, the contents would go unchecked.
    constexpr std::int64_t kColumnsWithout = 6;
    KX_DBROW columns;
    const bool areCounted =
        run("SELECT count(*) FROM pragma_table_info('entry')") && kxvmDbFetch(db, columns);
    kxvmDbRollback(db);
    hasChecksums = !areCounted || columns.at(0) != KX_DBVALUE(kColumnsWithout);
    error.clear();
    return true;
}

// A view, or columns that are computed: a small file can make entries without an end, or of any length.
bool KX_LIBRARY::isMadeUp() {
    KX_DBROW column;
    const bool isFound = run("SELECT 1 FROM pragma_table_xinfo('entry') WHERE hidden OR NOT EXISTS"
                             " (SELECT 1 FROM pragma_index_list('entry'))") &&
                         kxvmDbFetch(db, column);
    kxvmDbRollback(db);
    return isFound;
}

bool KX_LIBRARY::makeTables() {
    return run(kEntryTable) && run("PRAGMA application_id = " + std::to_string(kLibraryMark));
}

bool KX_LIBRARY::save(const std::function<bool()>& work) {
    run(kWaitToSave);
    bool saved = kxvmDbBeginTrans(db);
    if (saved) {
        saved = work() && kxvmDbCommit(db);
        if (!saved) kxvmDbRollback(db);
    }
    const std::string failure = saved ? std::string() : Explain(db);
    run(kWaitToRead);
    error = failure;
    return saved;
}

KX_LIBSTOREDENTRIES kxlibFind(KX_LIBRARY& library, const KX_LIBSEARCH& search) {
    // No save can come between two looks at the table.
    library.run("BEGIN");
    KX_LIBSTOREDENTRIES found = FindInAllWays(library, search);
    const std::string error = library.error;
    library.run("ROLLBACK");
    library.error = error;
    return found;
}

bool kxlibInsert(KX_LIBRARY& library, const KX_LIBKEY& key, const std::string& content,
                 const std::string& others, const KX_DBROW& otherValues) {
    KX_DBROW values{key.object, key.extension, KX_DBBYTES{content}};
    if (library.hasChecksums) values.emplace_back(ChecksumOf(key, content));
    values.insert(values.end(), otherValues.begin(), otherValues.end());
    const std::string sql = library.hasChecksums
                                ? "INSERT OR REPLACE INTO entry (object, extension, content, checksum,"
                                  " name, comment, time) SELECT ?, ?, ?, ?, "
                                : "INSERT OR REPLACE INTO entry (object, extension, content,"
                                  " name, comment, time) SELECT ?, ?, ?, ";
    return library.run(sql + others, values);
}
