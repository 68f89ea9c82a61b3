#include "dialogs/datasource/library_choice.h"

#include "dialogs/form/form.h"
#include "engine/engine.h"
#include "engine/object/processing.h"
#include "runtime/library/library.h"

namespace {

enum Id { kQuery = 110, kSql, kObjects };
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};

struct Entry {
    std::string name;  // without its extension
    std::string library;
};

std::vector<Entry> EntriesOfLibraries(std::string_view extension) {
    std::vector<Entry> found;
    for (const std::string& path : kxvmLibListOfObjects()) {
        const KX_LIBRARYPTR library = kxvmLibOpen(path);
        if (!library) continue;
        for (const KX_LIBENTRYINFO& info : kxvmLibEnumEntries(*library, extension))
            // The sign marks what a program stores for itself.
            if (info.name.find('@') == std::string::npos)
                found.push_back({info.name.substr(0, info.name.size() - extension.size()), path});
    }
    return found;
}

// ---- Stored queries ----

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
    const KX_LIBRARYPTR library = kxvmLibOpen(entry.library);
    if (!library) return {};
    return kxvmLibEntryRead(*library, entry.name + std::string(kQueryExtension)).value_or("");
}

// ---- Objects of a composite ----

constexpr DialogControl kObjectControls[] = {
    dialog::label("&Reports to show, one below the other:").at(0, 0),
    dialog::listBox(kObjects, 12, LBS_MULTIPLESEL).at(1, 0).size(40, 12),
};
constexpr DialogTemplate kObjectLayout{"Select Reports", kObjectControls, kButtons};

struct Objects {
    std::vector<int> rows;
};
constexpr forms::Field<Objects> kObjectFields[] = {{forms::Selection{kObjects}, &Objects::rows}};

// A rich text needs the whole page.
bool CanBeNested(const Entry& entry) {
    ZVE_OBJECT* object = zveCreateFromLibrary({&entry.library, 1}, entry.name);
    const bool can = object && zve::processingOf(object->object) != zve::Processing::RichText;
    zveDestroyObject(object);
    return can;
}

}  // namespace

std::optional<std::string> pzvStoredQueryDialog(HWND owner) {
    const std::vector<Entry> entries = EntriesOfLibraries(kQueryExtension);
    if (entries.empty()) {
        MessageBox(owner, "There are no stored queries in the libraries.", "Select Query", MB_ICONASTERISK);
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
        .refuse = [](HWND, Query& query) { return query.sql.empty() ? int{kQuery} : 0; },
        .used =
            [&](HWND, Query& query, int control, unsigned) {
                if (control == kQuery) query.sql = ReadQuery(entries[static_cast<std::size_t>(query.number)]);
                return control == kQuery;
            },
    };
    Query query;
    if (!forms::EditInDialog(kQueryLayout, form, owner, query)) return std::nullopt;
    return query.sql;
}

std::vector<std::string> pzvNestedObjectsDialog(HWND owner) {
    const std::vector<Entry> entries = EntriesOfLibraries(".srz");
    const forms::Form<Objects> form{
        .fields = kObjectFields,
        .open =
            [&](const forms::Place& place, Objects&) {
                for (const Entry& entry : entries)
                    SendDlgItemMessage(place.dialog, kObjects, LB_ADDSTRING, 0,
                                       reinterpret_cast<LPARAM>(entry.name.c_str()));
            },
        .refuse =
            [&](HWND dialog, Objects& objects) {
                for (const int row : objects.rows) {
                    const Entry& entry = entries[static_cast<std::size_t>(row)];
                    if (CanBeNested(entry)) continue;
                    MessageBox(dialog, "'" + entry.name + "' can't be shown inside another object.",
                               "Select Reports", MB_ICONEXCLAMATION);
                    return int{kObjects};
                }
                if (!objects.rows.empty()) return 0;
                MessageBox(dialog, "Choose the reports that are to be shown.", "Select Reports",
                           MB_ICONEXCLAMATION);
                return int{kObjects};
            },
    };
    Objects objects;
    std::vector<std::string> names;
    if (forms::EditInDialog(kObjectLayout, form, owner, objects))
        for (const int row : objects.rows) names.push_back(entries[static_cast<std::size_t>(row)].name);
    return names;
}
