#include "control/data/saved_tables.h"

#include <algorithm>
#include <map>

#include "database/catalog.h"
#include "database/quoting.h"
#include "database/words.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

long saves = 0;
std::map<std::string, long> lastSaves;  // by table

}  // namespace

void NoteSaved(const std::string& updateTable) {
    lastSaves[zve::lowerCase(kxvmDbTableIn(updateTable).name)] = ++saves;
}

SavedSince::SavedSince(std::string_view statement, KX_DBDIALECT dialect) : before_(saves) {
    for (const std::string_view word : kxdbWords(statement, dialect))
        names_.insert(zve::lowerCase(kxdbNameIn(word, dialect)));
}

bool SavedSince::isSaved(const std::string& name) const {
    const auto last = lastSaves.find(name);
    return last != lastSaves.end() && last->second > before_;
}

bool SavedSince::any(KX_TRANSACTION& transaction) {
    if (saves <= before_) return false;
    if (std::ranges::any_of(names_, [&](const std::string& name) { return isSaved(name); })) return true;
    if (!indirect_) {
        std::set<std::string> found;
        for (const std::string& name : kxdbIndirectReads(transaction)) found.insert(zve::lowerCase(name));
        if (transaction.errorCode) return false;  // nor could rows be read
        indirect_ = std::move(found);
    }
    return std::ranges::any_of(
        *indirect_, [&](const std::string& name) { return names_.contains(name) || isSaved(name); });
}

}  // namespace control
