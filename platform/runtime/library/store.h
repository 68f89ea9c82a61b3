// The file behind a library: a database with one table of entries.
#pragma once

#include "runtime/library/library.h"

#include "database/database.h"

#include <functional>
#include <map>

struct KX_LIBRARY {
    KX_TRANSACTION db;
    std::string error;
    bool hasChecksums = false;  // the first libraries were made without

    bool connect(const std::string& path, bool create);
    bool run(const std::string& sql, const KX_DBROW& values = {});
    bool isLibrary();
    bool isMadeUp();
    bool makeTables();
    // Does the work in one transaction, which lasts only when all of it succeeds.
    bool save(const std::function<bool()>& work);
};

struct KX_LIBKEY {
    std::string object;  // as names are compared
    std::string extension;
    auto operator<=>(const KX_LIBKEY&) const = default;
};

struct KX_LIBSTORED {
    KX_LIBENTRYINFO info;
    std::string content;
    bool damaged = false;  // the content isn't the one that was saved
};
using KX_LIBSTOREDENTRIES = std::map<KX_LIBKEY, KX_LIBSTORED>;

struct KX_LIBSEARCH {
    std::optional<std::string> object{};
    std::optional<std::string> extension{};
    bool contents = false;
    bool all = false;  // finds out whether an entry is missing
};

// What can be read; the library's error tells when that isn't all.
KX_LIBSTOREDENTRIES kxlibFind(KX_LIBRARY& library, const KX_LIBSEARCH& search);
// `others` gives name, comment and time, as the rest of a SELECT.
bool kxlibInsert(KX_LIBRARY& library, const KX_LIBKEY& key, const std::string& content,
                 const std::string& others, const KX_DBROW& otherValues);
