#include "dialogs/datasource/stored_query.h"

#include "dialogs/form/form.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

enum Id { kQuery = 113, kSql };
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

using Entry = KX_LISTEDENTRY;

constexpr std::string_view kQueryExtension = ".srq";

constexpr DialogControl kQueryControls[] = {
    dialog::label("&Query:").at(0, 0),
    dialog::comboBox(kQuery).at(0, 1).size(40),
    dialog::label("S&QL:").at(1, 0),
    dialog::textBox(kSql, 8, ES_READONLY).at(1, 1).size(60, 8),
};
constexpr DialogTemplate kQueryLayout{"Select Query", kQueryControls, kButtons};

struct Query {
    int number = 0;
    std::string sql;
};
constexpr forms::Field<Query> kQueryFields[] = {
    {forms::Choice{kQuery}, &Query::number},
    {forms::Lines{{kSql}}, &Query::sql},
};

std::string ReadQuery(const Entry& entry) {
    return pzvReadQuery(entry.library, entry.name).value_or("");
}

}  // namespace

std::optional<std::string> pzvReadQuery(const std::string& path, const std::string& name) {
    const KX_LIBRARYPTR library = kxvmLibOpen(path);
    return library ? kxvmLibEntryRead(*library, name + std::string(kQueryExtension)) : std::nullopt;
}

std::optional<PZV_STOREDQUERY> pzvStoredQueryDialog(HWND owner, const PZV_MAYSELECT& mayAsk) {
    const std::vector<Entry> entries = kxvmLibListEntries(kQueryExtension);
    if (entries.empty()) {
        MessageBox(owner, LoadString(zvResources(), texts::kNoStoredQueries),
                   LoadString(zvResources(), texts::kSelectQuery), MB_ICONASTERISK);
        return std::nullopt;
    }
    const forms::Form<Query> form{
        .fields = kQueryFields,
        .open =
            [&](const forms::Place& place, Query& query) {
                for (std::size_t i = 0; i < entries.size(); ++i)
                    forms::AddChoice(place.dialog, kQuery, entries[i].name, static_cast<int>(i));
                query.sql = ReadQuery(entries.front());
            },
        .refuse =
            [&](HWND dialog, Query& query) {
                const bool isFine = !query.sql.empty() && (!mayAsk || mayAsk(dialog, query.sql));
                return isFine ? 0 : int{kQuery};
            },
        .used =
            [&](HWND, Query& query, int control, unsigned) {
                if (control == kQuery) query.sql = ReadQuery(entries[static_cast<std::size_t>(query.number)]);
                return control == kQuery;
            },
    };
    Query query;
    if (!forms::EditInDialog(kQueryLayout, form, owner, query)) return std::nullopt;
    const Entry& chosen = entries[static_cast<std::size_t>(query.number)];
    return PZV_STOREDQUERY{chosen.name, chosen.library, query.sql};
}
