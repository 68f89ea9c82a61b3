#include "control/data/saved_tables.h"

#include <algorithm>
#include <map>

#include "database/quoting.h"
#include "database/select.h"
#include "database/sql_text.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

long saves = 0;
std::map<std::string, long> lastSaves;  // by table

}  // namespace

void NoteSaved(const std::string& updateTable) {
    lastSaves[zve::lowerCase(kxvmDbTableIn(updateTable).name)] = ++saves;
}

SavedSince::SavedSince(std::string_view select, KX_DBDIALECT dialect) : before_(saves) {
    std::vector<std::string> reads = kxdbUnitedWith(select, dialect);
    reads.emplace_back(select);
    for (const std::string& read : reads)
        for (KX_SELECT::Table& table :
             kxdbTablesIn(kxdbSplitSelect(read, dialect).value_or(KX_DBSELECT{}).from, dialect)) {
            table.alias.clear();
            tables_.insert(zve::lowerCase(kxdbNameIn(table.shownName(), dialect)));
        }
}

bool SavedSince::any() const {
    return std::ranges::any_of(tables_, [&](const std::string& table) {
        const auto last = lastSaves.find(table);
        return last != lastSaves.end() && last->second > before_;
    });
}

}  // namespace control
