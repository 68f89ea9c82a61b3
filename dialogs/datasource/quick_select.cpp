#include "dialogs/datasource/quick_select.h"

#include <algorithm>
#include <tuple>

#include "database/cursor.h"
#include "database/writing.h"
#include "dialogs/datasource/value_in_sql.h"
#include "dialogs/form/form.h"

namespace {

using enum quick_select::Id;
constexpr int kParts = 3;

constexpr DialogControl Criterion(int number, int part) {
    const int id = kCriteria + number * kParts + part;
    return (part == 0   ? dialog::comboBox(id).size(28)
            : part == 1 ? dialog::comboBox(id).size(6)
                        : dialog::edit(id).size(24))
        .at(number, part);
}
constexpr DialogControl kCriteriaGrid[] = {
    Criterion(0, 0), Criterion(0, 1), Criterion(0, 2), Criterion(1, 0), Criterion(1, 1),
    Criterion(1, 2), Criterion(2, 0), Criterion(2, 1), Criterion(2, 2),
};
constexpr DialogControl kOrderGrid[] = {
    dialog::comboBox(kOrder).at(0, 0).size(28),
    dialog::check(kDescending, "&Descending").at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Tables:").at(0, 0),
    dialog::listBox(kTables, 9, LBS_MULTIPLESEL).at(1, 0).size(28, 9),
    dialog::label("&Columns (all, unless you choose some):").at(0, 1),
    dialog::listBox(kColumns, 9, LBS_MULTIPLESEL).at(1, 1).size(36, 9),
    dialog::group("C&riteria", kCriteriaGrid).at(2, 0, 1, 2),
    dialog::group("&Sort by", kOrderGrid).at(3, 0, 1, 2),
    dialog::label("S&QL:").at(4, 0),
    dialog::textBox(kSql, 6, ES_READONLY).at(5, 0, 1, 2),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel()};
constexpr DialogTemplate kLayout{"Quick Select", kControls, kButtons};

struct Entered {
    std::vector<int> tables;
    std::vector<int> columns;
    int order = -1;
    bool descending = false;
    int column1 = -1, column2 = -1, column3 = -1;
    std::string comparison1 = "=", comparison2 = "=", comparison3 = "=";
    std::string value1, value2, value3;
    std::string sql;  // or why there is none
};

constexpr forms::Field<Entered> kFields[] = {
    {forms::Selection{kTables}, &Entered::tables},
    {forms::Selection{kColumns}, &Entered::columns},
    {forms::Choice{kOrder}, &Entered::order},
    {forms::Check{kDescending}, &Entered::descending},
    {forms::Choice{kCriteria}, &Entered::column1},
    {forms::Word{kCriteria + 1, kValueOperators}, &Entered::comparison1},
    {forms::Text{kCriteria + 2}, &Entered::value1},
    {forms::Choice{kCriteria + 3}, &Entered::column2},
    {forms::Word{kCriteria + 4, kValueOperators}, &Entered::comparison2},
    {forms::Text{kCriteria + 5}, &Entered::value2},
    {forms::Choice{kCriteria + 6}, &Entered::column3},
    {forms::Word{kCriteria + 7, kValueOperators}, &Entered::comparison3},
    {forms::Text{kCriteria + 8}, &Entered::value3},
    {forms::Lines{{kSql}}, &Entered::sql},
};

class QuickSelect {
  public:
    QuickSelect(KX_TRANSACTION& transaction, const PZV_MAYSELECT& mayAsk, PZV_QUICKSELECT& select)
        : transaction_(transaction), mayAsk_(mayAsk), known_(kxvmDbTableList(transaction)), select_(select) {}

    bool run(HWND owner) {
        const forms::Form<Entered> form{
            .fields = kFields,
            .open = [this](const forms::Place& place, Entered& entered) { open(place.dialog, entered); },
            .refuse = [this](HWND dialog, Entered& entered) { return refuse(dialog, entered); },
            .used = [this](HWND dialog, Entered& entered, int control,
                           unsigned notification) { return use(dialog, entered, control, notification); },
        };
        Entered entered = begun();
        return forms::EditInDialog(kLayout, form, owner, entered);
    }
    const std::string& sql() const { return sql_; }

  private:
    Entered begun() {
        Entered entered;
        for (const PZV_QUICKTABLE& table : select_.tables) {
            const auto known = std::ranges::find_if(known_, [&](const KX_DBTABLE& other) {
                return other.owner == table.table.owner && other.name == table.table.name;
            });
            if (known != known_.end()) entered.tables.push_back(static_cast<int>(known - known_.begin()));
        }
        if (entered.tables.size() != select_.tables.size()) {  // it was another database
            select_ = {.keepsRows = select_.keepsRows};
            return {};
        }
        if (select_.columns != allColumns()) entered.columns = select_.columns;
        entered.order = select_.order;
        entered.descending = select_.descending;
        const auto& [first, second, third] = select_.criteria;
        std::tie(entered.column1, entered.comparison1, entered.value1) =
            std::tie(first.column, first.comparison, first.value);
        std::tie(entered.column2, entered.comparison2, entered.value2) =
            std::tie(second.column, second.comparison, second.value);
        std::tie(entered.column3, entered.comparison3, entered.value3) =
            std::tie(third.column, third.comparison, third.value);
        return entered;
    }

    void open(HWND dialog, Entered& entered) {
        for (const KX_DBTABLE& table : known_) {
            const std::string name = table.owner.empty() ? table.name : table.owner + '.' + table.name;
            SendDlgItemMessage(dialog, kTables, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name.c_str()));
        }
        listColumns(dialog);
        write(entered);
    }

    bool use(HWND dialog, Entered& entered, int control, unsigned notification) {
        if (control == kSql) return false;
        if (control == kTables && notification == LBN_SELCHANGE) readTables(dialog, entered);
        write(entered);
        // Only this: lists that were shown anew would scroll back to their beginning.
        SetDlgItemText(dialog, kSql, entered.sql);
        return false;
    }

    // Columns stand under other numbers when a table before theirs comes or goes: all begin anew.
    void readTables(HWND dialog, Entered& entered) {
        select_.tables.clear();
        for (const int row : entered.tables) {
            const KX_DBTABLE& table = known_[static_cast<std::size_t>(row)];
            PZV_QUICKTABLE& read = select_.tables.emplace_back(pzvReadTable(transaction_, table));
            // No style shows the bytes of a large object.
            std::erase_if(read.columns, [](const KX_DBCOLUMN& column) { return column.type == KXDB_BLOB; });
        }
        entered.columns.clear();
        entered.order = entered.column1 = entered.column2 = entered.column3 = -1;
        listColumns(dialog);
    }

    std::vector<int> allColumns() const {
        std::vector<int> all;
        int number = 0;
        for (const PZV_QUICKTABLE& table : select_.tables)
            for (std::size_t column = 0; column < table.columns.size(); ++column, ++number)
                if (!isShownBefore(table, column)) all.push_back(number);
        return all;
    }

    // Under the same name in a table to which this one is joined by it: once is enough.
    bool isShownBefore(const PZV_QUICKTABLE& table, std::size_t column) const {
        const PZV_RELATED related = pzvRelatedBy(select_.tables);
        return std::any_of(std::as_const(select_.tables).data(), &table, [&](const PZV_QUICKTABLE& other) {
            return std::ranges::any_of(pzvRelation(other, table, related), [&](const PZV_COLUMNPAIR& pair) {
                return static_cast<std::size_t>(pair.other) == column &&
                       other.columns[static_cast<std::size_t>(pair.one)].name == table.columns[column].name;
            });
        });
    }

    void listColumns(HWND dialog) const {
        constexpr int kChoices[] = {kOrder, kCriteria, kCriteria + kParts, kCriteria + 2 * kParts};
        SendDlgItemMessage(dialog, kColumns, LB_RESETCONTENT, 0, 0);
        for (const int choice : kChoices) {
            forms::FillChoice(dialog, choice, {});
            forms::AddChoice(dialog, choice, "", -1);
        }
        int number = 0;
        for (const PZV_QUICKTABLE& table : select_.tables)
            for (const KX_DBCOLUMN& column : table.columns) {
                const bool isAlone = select_.tables.size() == 1;
                const std::string name = isAlone ? column.name : table.table.name + '.' + column.name;
                SendDlgItemMessage(dialog, kColumns, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name.c_str()));
                for (const int choice : kChoices) forms::AddChoice(dialog, choice, name, number);
                ++number;
            }
        for (const int choice : kChoices) SendDlgItemMessage(dialog, choice, CB_SETCURSEL, 0, 0);
    }

    void write(Entered& entered) {
        select_.columns = entered.columns.empty() ? allColumns() : entered.columns;
        select_.order = entered.order;
        select_.descending = entered.descending;
        select_.criteria = {{{entered.column1, entered.comparison1, entered.value1},
                             {entered.column2, entered.comparison2, entered.value2},
                             {entered.column3, entered.comparison3, entered.value3}}};
        std::string reason;
        sql_ = pzvQuickSelectSql(transaction_, select_, reason);
        entered.sql = sql_.empty() ? reason : sql_;
    }

    // Arrows only move the list's cursor: Enter first chooses the table on which it stands.
    bool chooseTableAtCursor(HWND dialog, Entered& entered) {
        const LRESULT row = SendDlgItemMessage(dialog, kTables, LB_GETCURSEL, 0, 0);
        if (row < 0 || !entered.tables.empty()) return false;
        SendDlgItemMessage(dialog, kTables, LB_SETSEL, TRUE, row);
        entered.tables = {static_cast<int>(row)};
        readTables(dialog, entered);
        write(entered);
        SetDlgItemText(dialog, kSql, entered.sql);
        return true;
    }

    // The value that the column of its criterion can't have; else the tables.
    int controlAtFault() const {
        PZV_QUICKSELECT tried = select_;
        tried.criteria = {};
        std::string reason;
        if (pzvQuickSelectSql(transaction_, tried, reason).empty()) return kTables;
        for (int number = 0; const PZV_QUICKCRITERION& criterion : select_.criteria) {
            tried.criteria = {criterion};
            if (pzvQuickSelectSql(transaction_, tried, reason).empty())
                return kCriteria + number * kParts + 2;
            ++number;
        }
        return kTables;
    }

    // The database has the last word, before any row is read.
    int refuse(HWND dialog, Entered& entered) {
        if (chooseTableAtCursor(dialog, entered)) return kTables;
        write(entered);
        std::string reason = sql_.empty() ? entered.sql : "";
        if (!sql_.empty() && !kxvmDbDescribeSelect(transaction_, sql_)) reason = transaction_.errorText;
        if (reason.empty()) return !mayAsk_ || mayAsk_(dialog, sql_) ? 0 : int{kTables};
        MessageBox(dialog, reason, "Quick Select", MB_ICONEXCLAMATION);
        return controlAtFault();
    }

    KX_TRANSACTION& transaction_;
    const PZV_MAYSELECT& mayAsk_;
    std::vector<KX_DBTABLE> known_;
    PZV_QUICKSELECT& select_;
    std::string sql_;
};

}  // namespace

std::optional<std::string> pzvQuickSelectDialog(HWND owner, KX_TRANSACTION& transaction,
                                                const PZV_MAYSELECT& mayAsk, PZV_QUICKSELECT* begun) {
    PZV_QUICKSELECT nothing;
    QuickSelect select(transaction, mayAsk, begun ? *begun : nothing);
    if (kxvmDbGaveNoAnswer(transaction)) {
        MessageBox(owner, transaction.errorText, "Quick Select", MB_ICONEXCLAMATION);
        return std::nullopt;
    }
    return select.run(owner) ? std::optional(select.sql()) : std::nullopt;
}
