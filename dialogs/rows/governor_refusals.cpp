#include "dialogs/rows/governor_refusals.h"

#include <algorithm>

#include "database/select.h"
#include "database/sql_text.h"
#include "dialogs/datasource/select_editing.h"
#include "dialogs/rows/governor_settings.h"

namespace {

// One pair of brackets, or the statement itself.
struct Level {
    bool reads = false;     // a SELECT began here
    bool isInFrom = false;  // among its tables
    bool awaitsTable = false;
    int tables = 0;
};

// A table that no condition joins gives each row with each, however that is written.
bool HasLoneTable(KX_TRANSACTION& transaction, const std::string& sql) {
    const auto select = kxdbReadSelect(sql, kxvmDbDialect(transaction));
    if (!select) return false;
    PZV_SELECTEDITING editing(transaction);
    editing.select = *select;
    return !editing.loneTable().empty();
}

}  // namespace

PZV_SELECTTRAITS pzvTraitsOfSelect(std::string_view sql, KX_DBDIALECT dialect) {
    PZV_SELECTTRAITS traits;
    std::vector<Level> levels(1);
    std::string_view before;
    for (const std::string_view word : kxdbWords(sql, dialect)) {
        Level& level = levels.back();
        if (word == "(") {
            // Brackets around joined tables count with those outside.
            const bool holdsTables = level.isInFrom && level.awaitsTable;
            levels.push_back({.isInFrom = holdsTables, .awaitsTable = holdsTables});
        } else if (word == ")") {
            const Level closed = level;
            if (levels.size() > 1) levels.pop_back();
            Level& outer = levels.back();
            if (outer.awaitsTable) {
                outer.tables += closed.reads ? 1 : closed.tables;
                outer.awaitsTable = false;
            }
            traits.tables = std::max(traits.tables, outer.tables);
        } else if (kxdbIsOneOf(word, {"select"})) {
            level = {.reads = true};
        } else if (kxdbIsOneOf(word, {"from"}) && level.reads && !kxdbIsOneOf(before, {"distinct"})) {
            level.isInFrom = level.awaitsTable = true;
        } else if (kxdbIsOneOf(word, {"where", "group", "having", "order", "limit", "union", "except",
                                      "intersect", "window", "fetch", "offset"})) {
            level.isInFrom = level.awaitsTable = false;
        } else if (level.isInFrom && (word == "," || kxdbIsOneOf(word, {"join"}))) {
            level.awaitsTable = true;
        } else if (level.awaitsTable && !kxdbIsOneOf(word, {"lateral", "only"})) {
            level.awaitsTable = false;
            traits.tables = std::max(traits.tables, ++level.tables);
        }
        traits.isDistinct |= kxdbIsOneOf(word, {"distinct"}) && kxdbIsOneOf(before, {"select"});
        traits.hasCrossJoin |= kxdbIsOneOf(word, {"join"}) && kxdbIsOneOf(before, {"cross"});
        traits.hasOuterJoin |=
            kxdbIsOneOf(word, {"join"}) && kxdbIsOneOf(before, {"left", "right", "full", "outer"});
        before = word;
    }
    return traits;
}

bool pzvGovernorKeepsRows(KX_APPRECORD* app) {
    return pzvReportGovernorValues(app).outerJoin == 0;
}

bool pzvGovernorAllows(KX_APPRECORD* app, HWND owner, KX_TRANSACTION& transaction, const std::string& sql) {
    constexpr const char* kTitle = "Query Governor";
    const PZV_GOVERNOR limits = pzvReportGovernorValues(app);
    const PZV_SELECTTRAITS traits = pzvTraitsOfSelect(sql, kxvmDbDialect(transaction));
    if (limits.tables > 0 && traits.tables > limits.tablesCount) {
        MessageBox(owner,
                   "This SELECT joins " + std::to_string(traits.tables) + " tables, and no more than " +
                       std::to_string(limits.tablesCount) + " are allowed.",
                   kTitle, MB_ICONHAND);
        return false;
    }
    const bool joinsAll = limits.cross > 0 && (traits.hasCrossJoin || HasLoneTable(transaction, sql));
    const struct {
        bool applies;
        int setting;
        std::string text;
    } rules[] = {
        {joinsAll, limits.cross, "This SELECT brings each row of one table with each row of another"},
        {traits.hasOuterJoin, limits.outerJoin,
         "This SELECT also brings rows without a match (an outer join)"},
        {traits.isDistinct, limits.distinct, "This SELECT brings each row only once (DISTINCT)"},
    };
    for (const auto& [applies, setting, text] : rules) {
        if (!applies || setting <= 0) continue;
        if (setting > 1) {
            MessageBox(owner, text + ", which isn't allowed.", kTitle, MB_ICONHAND);
            return false;
        }
        const std::string question = text + ", which may take long. Use it all the same?";
        if (MessageBox(owner, question, kTitle, MB_YESNO | MB_ICONEXCLAMATION) != IDYES) return false;
    }
    return true;
}
