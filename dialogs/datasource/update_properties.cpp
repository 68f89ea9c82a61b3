#include "dialogs/datasource/update_properties.h"

#include <algorithm>

#include "database/joined_with_itself.h"
#include "database/quoting.h"
#include "database/select.h"
#include "database/sql_text.h"
#include "database/writing.h"
#include "dialogs/form/form.h"
#include "engine/property/letter_case.h"
#include "newobject/newobject.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

using enum update_properties::Id;

constexpr DialogControl kTables[] = {
    dialog::label("&Table to Update:").at(0, 0),
    dialog::comboBox(kTable, CBS_DROPDOWN).at(0, 1).size(40),
};
constexpr DialogControl kWhere[] = {
    dialog::radio(kByKeys, "&Key Columns").at(0, 0),
    dialog::radio(kByUpdatable, "Key and U&pdateable Columns").at(1, 0),
    dialog::radio(kByModified, "Key and &Modified Columns").at(2, 0),
};
constexpr DialogControl kKeyChanges[] = {
    dialog::radio(kAnew, "Use &Delete then Insert").at(0, 0),
    dialog::radio(kInPlace, "Use &Update").at(1, 0),
};
constexpr DialogControl kIdentities[] = {
    dialog::label("&Identity Column:").at(0, 0),
    dialog::comboBox(kIdentity).at(0, 1).size(24),
};
constexpr DialogControl kControls[] = {
    dialog::check(kAllow, "&Allow Updates").at(0, 0, 1, 2),
    dialog::panel(kTables).at(1, 0, 1, 2),
    dialog::group("Where Clause for Update/Delete", kWhere).at(2, 0),
    dialog::group("Key Modification", kKeyChanges).at(2, 1),
    dialog::label("Updateable &Columns:").at(3, 0),
    dialog::listBox(kUpdated, 10, LBS_MULTIPLESEL).at(4, 0).size(32, 10),
    dialog::label("Uni&que Key Column(s):").at(3, 1),
    dialog::listBox(kKeys, 10, LBS_MULTIPLESEL).at(4, 1).size(32, 10),
    dialog::panel(kIdentities).at(5, 0),
    dialog::button(kPrimaryKey, "&Primary Key").at(5, 1).keepSize(),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Specify Update Properties", kControls, kButtons};

struct Entered {
    bool isAllowed = false;
    std::string table;
    int where = 0;
    bool keyInPlace = false;
    std::vector<int> updated{}, keys{};  // by their places
    int identity = -1;
};
constexpr forms::Radio kWheres[] = {{kByUpdatable, 1}, {kByModified, 2}, {kByKeys, 0}};
constexpr forms::Field<Entered> kFields[] = {
    {forms::Check{kAllow}, &Entered::isAllowed},     {forms::Word{kTable}, &Entered::table},
    {forms::Radios{kWheres}, &Entered::where},       {forms::Either{kInPlace, kAnew}, &Entered::keyInPlace},
    {forms::Selection{kUpdated}, &Entered::updated}, {forms::Selection{kKeys}, &Entered::keys},
    {forms::Choice{kIdentity}, &Entered::identity},
};

std::vector<std::string> TablesOf(KX_TRANSACTION& transaction, const std::string& select) {
    const std::optional<KX_SELECT> read = kxdbReadSelect(select, kxvmDbDialect(transaction));
    if (!read) return select.empty() ? std::vector<std::string>() : zveTablesOfSelect(transaction, select);
    std::vector<std::string> names;
    for (const KX_SELECT::Table& table : read->tables) {
        const std::vector<std::string_view> words = kxdbWords(table.name);
        std::string name = kxvmDbNameIn(transaction, words.back());
        const std::string owner = words.size() > 2 ? kxvmDbNameIn(transaction, words[words.size() - 3]) : "";
        if (!owner.empty() && owner != transaction.defaultOwner) name.insert(0, owner + '.');
        if (std::ranges::find(names, name) == names.end()) names.push_back(std::move(name));
    }
    return names;
}

class UpdateProperties {
  public:
    UpdateProperties(KX_TRANSACTION& transaction, const std::string& select, const std::string& caption,
                     const PZV_UPDATEPROPERTIES& properties)
        : transaction_(transaction),
          select_(select),
          caption_(caption),
          columns_(properties.columns),
          shown_(properties.shown),
          tables_(TablesOf(transaction, select)) {}

    bool run(HWND owner, Entered& entered) {
        const forms::Form<Entered> form{
            .fields = kFields,
            .help = {kHelp, 129},
            .open = [this](const forms::Place& place, Entered& shown) { open(place.dialog, shown); },
            .refuse = [this](HWND dialog, Entered& taken) { return refuse(dialog, taken); },
            .used =
                [this](HWND dialog, Entered& taken, int control, unsigned notification) {
                    const bool isAsked = control == kPrimaryKey && notification == BN_CLICKED;
                    if (isAsked) usePrimaryKey(dialog, taken);
                    allow(dialog, taken);
                    return isAsked;
                },
        };
        return forms::EditInDialog(kLayout, form, owner, entered);
    }

  private:
    void open(HWND dialog, const Entered& entered) const {
        forms::FillWords(dialog, kTable, tables_);
        forms::FillChoice(dialog, kIdentity, {});
        forms::AddChoice(dialog, kIdentity, '(' + pzvFormatFromId(texts::kPrintedNone) + ')', -1);
        for (int place = 0; const PZV_UPDATECOLUMN& column : columns_) {
            for (const int list : {kUpdated, kKeys})
                SendDlgItemMessage(dialog, list, LB_ADDSTRING, 0,
                                   reinterpret_cast<LPARAM>(column.name.c_str()));
            forms::AddChoice(dialog, kIdentity, column.name, place++);
        }
        allow(dialog, entered);
    }

    // What can be used now.
    static void allow(HWND dialog, const Entered& entered) {
        for (const int control : {kTable, kUpdated, kKeys, kIdentity, kPrimaryKey, kByKeys, kByUpdatable,
                                  kByModified, kInPlace, kAnew})
            EnableWindow(GetDlgItem(dialog, control), entered.isAllowed);
        const bool isWhole = !entered.table.empty() && !entered.updated.empty() && !entered.keys.empty();
        EnableWindow(GetDlgItem(dialog, IDOK), !entered.isAllowed || isWhole);
    }

    // Its name in that table; empty when it belongs to another one that is read.
    std::string nameIn(const std::string& table, const PZV_UPDATECOLUMN& column) const {
        const std::string& full = column.dbName.empty() ? column.name : column.dbName;
        std::string name = kxvmDbColumnIn(kxvmDbTableIn(table).name, full);
        const std::string own = zve::lowerCase(full.substr(0, full.size() - name.size()));
        const auto isOwn = [&](const std::string& other) {
            return own == zve::lowerCase(kxvmDbTableIn(other).name) + '.';
        };
        return !isOwn(table) && std::ranges::any_of(tables_, isOwn) ? std::string() : name;
    }

    // What the SELECT calls the columns that show other rows of the table than the chosen ones do; empty for
    // all others.
    std::vector<std::string> ofOtherRows(const std::string& table, const std::vector<int>& chosen) const {
        std::vector<KX_SHOWNCOLUMN> shown;
        for (const std::string& dbName : shown_) shown.push_back({dbName});
        for (const int place : chosen)
            if (const int own = columns_[static_cast<std::size_t>(place)].place; own >= 0)
                shown[static_cast<std::size_t>(own)].isMarked = true;
        const std::vector<std::string> others =
            kxdbColumnsOfOtherRows(select_, kxvmDbTableIn(table).name, shown, kxvmDbDialect(transaction_));
        std::vector<std::string> names;
        for (const PZV_UPDATECOLUMN& column : columns_)
            names.push_back(column.place < 0 ? "" : others[static_cast<std::size_t>(column.place)]);
        return names;
    }

    // All of it, or none: half a key finds other rows, too.
    std::vector<int> primaryKey(const std::string& table) const {
        const std::vector<std::string> others = ofOtherRows(table, {});
        std::vector<int> places;
        for (const std::string& key : kxvmDbPrimaryKeys(transaction_, kxvmDbTableIn(table))) {
            const auto found = std::ranges::find_if(columns_, [&](const PZV_UPDATECOLUMN& column) {
                return others[static_cast<std::size_t>(&column - columns_.data())].empty() &&
                       zve::lowerCase(nameIn(table, column)) == zve::lowerCase(key);
            });
            if (found == columns_.end()) return {};
            places.push_back(static_cast<int>(found - columns_.begin()));
        }
        return places;
    }

    // What was chosen stays when the database doesn't answer.
    void usePrimaryKey(HWND dialog, Entered& entered) const {
        std::vector<int> places = primaryKey(entered.table);
        if (!toldNoAnswer(dialog)) entered.keys = std::move(places);
    }

    bool toldNoAnswer(HWND dialog) const {
        if (!kxvmDbGaveNoAnswer(transaction_)) return false;
        MessageBox(dialog, transaction_.errorText, caption_, MB_ICONEXCLAMATION);
        return true;
    }

    int refuse(HWND dialog, const Entered& entered) const {
        if (!entered.isAllowed) return 0;
        const std::vector<KX_DBCOLUMN> known = kxvmDbColumnList(transaction_, kxvmDbTableIn(entered.table));
        if (known.empty() && toldNoAnswer(dialog)) return kTable;
        if (known.empty()) {
            const std::string question = pzvFormatFromId(texts::kTableNotFound, {entered.table});
            const UINT flags = MB_OKCANCEL | MB_ICONQUESTION | MB_DEFBUTTON2;
            return MessageBox(dialog, question, caption_, flags) == IDOK ? 0 : int{kTable};
        }
        std::vector<int> chosen = entered.updated;
        chosen.insert(chosen.end(), entered.keys.begin(), entered.keys.end());
        const std::vector<std::string> others = ofOtherRows(entered.table, chosen);
        for (const auto& [list, places] : {std::pair(kUpdated, &entered.updated), {kKeys, &entered.keys}})
            for (const int place : *places) {
                const PZV_UPDATECOLUMN& column = columns_[static_cast<std::size_t>(place)];
                const std::string& other = others[static_cast<std::size_t>(place)];
                const std::string name = other.empty() ? nameIn(entered.table, column) : other;
                const auto isSame = [&](const KX_DBCOLUMN& stored) {
                    return zve::lowerCase(stored.name) == zve::lowerCase(name);
                };
                if (other.empty() && std::ranges::any_of(known, isSame)) continue;
                MessageBox(dialog,
                           pzvFormatFromId(texts::kColumnNotInTable,
                                           {name.empty() ? column.dbName : name, entered.table}),
                           caption_, MB_ICONEXCLAMATION);
                return list;
            }
        return 0;
    }

    KX_TRANSACTION& transaction_;
    const std::string& select_;
    const std::string& caption_;  // of messages
    const std::vector<PZV_UPDATECOLUMN>& columns_;
    const std::vector<std::string>& shown_;
    const std::vector<std::string> tables_;
};

}  // namespace

bool pzvUpdatePropertiesDialog(HWND owner, KX_TRANSACTION& transaction, const std::string& select,
                               const std::string& caption, PZV_UPDATEPROPERTIES& properties) {
    Entered entered{properties.isAllowed, properties.table, properties.where, properties.keyInPlace};
    for (int place = 0; const PZV_UPDATECOLUMN& column : properties.columns) {
        if (column.isUpdated) entered.updated.push_back(place);
        if (column.isKey) entered.keys.push_back(place);
        if (column.isIdentity) entered.identity = place;
        ++place;
    }
    UpdateProperties dialog(transaction, select, caption, properties);
    if (!dialog.run(owner, entered)) return false;
    properties.isAllowed = entered.isAllowed;
    properties.table = entered.isAllowed ? entered.table : std::string();
    properties.where = entered.where;
    properties.keyInPlace = entered.keyInPlace;
    const auto isAmong = [&](const std::vector<int>& places, int place) {
        return entered.isAllowed && std::ranges::find(places, place) != places.end();
    };
    for (int place = 0; PZV_UPDATECOLUMN & column : properties.columns) {
        column.isUpdated = isAmong(entered.updated, place);
        column.isKey = isAmong(entered.keys, place);
        column.isIdentity = entered.isAllowed && entered.identity == place;
        ++place;
    }
    return true;
}
