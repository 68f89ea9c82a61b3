#include "dialogs/datasource/sql_select.h"

#include <algorithm>
#include <utility>

#include "ascii/ascii.h"
#include "control/control.h"
#include "database/cursor.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "database/writing.h"
#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/select_editing.h"
#include "dialogs/datasource/select_inserts.h"
#include "dialogs/datasource/select_tabs.h"
#include "dialogs/datasource/table_line.h"
#include "dialogs/datasource/value_in_sql.h"
#include "dialogs/form/form.h"
#include "dialogs/form/insert_template.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "win32/tabs.h"

using namespace select_tabs;

namespace {

using enum sql_select::Id;
using sql_select::kGrids;

// ---- The layout ----

constexpr std::string_view kTitles[] = {"Columns",  "Where",     "Group By", "Having",
                                        "Order By", "Arguments", "Syntax"};
constexpr DialogControl GridOf(Tab tab, std::string_view object) {
    return dialog::control("kxzv90", kGrids + tab, object, WS_TABSTOP | WS_BORDER | WS_VSCROLL)
        .at(1, 0)
        .size(96, 9)
        .hidden();
}
constexpr DialogControl kMoves[] = {
    dialog::label("").at(0, 0),
    dialog::button(kUp, "&Up").at(1, 0),
    dialog::button(kDown, "Do&wn").at(2, 0),
    dialog::button(kDelete, "D&elete").at(3, 0),
    dialog::check(kDistinct, "Each row &once").at(4, 0),
};
// In their place beside the text: what can be inserted.
constexpr DialogControl kBesideText[] = {
    dialog::label("").at(0, 0).keepSize(),
    dialog::listBox(kInserts, 5).at(1, 0).size(16, 5).keepWidth().hidden(),
};
// They lie in the room of the tabs' page, below the tabs themselves.
constexpr DialogControl kPages[] = {
    dialog::label("").at(0, 0).keepSize(),
    GridOf(kColumns, "zvo(select_columns)"),
    GridOf(kWhere, "zvo(select_conditions)"),
    GridOf(kGroup, "zvo(select_group)"),
    GridOf(kHaving, "zvo(select_conditions)"),
    GridOf(kOrder, "zvo(select_order)"),
    GridOf(kArguments, "zvo(select_arguments)"),
    dialog::textBox(kGrids + kSyntax, 9, ES_WANTRETURN).at(1, 0).size(96, 9).hidden(),
};
constexpr DialogControl kBottom[] = {
    dialog::control(WC_TABCONTROL, kTabs, "", WS_TABSTOP).at(0, 0),
    dialog::panel(kPages).at(0, 0),
    dialog::panel(kMoves).at(0, 1),
    dialog::panel(kBesideText).at(0, 1),
};
constexpr DialogControl kControls[] = {
    dialog::label("&Tables:").at(0, 0),
    dialog::listBox(kTables, 16).at(1, 0).size(24, 16).keepWidth(),
    dialog::button(kAddTable, "&Add").at(2, 0),
    dialog::control(PZV_TABLECANVAS::kClass, kCanvas, "", WS_TABSTOP | WS_BORDER)
        .at(0, 1, 3, 1)
        .size(100, 20),
    dialog::panel(kBottom).at(3, 0, 1, 2),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kVerify, "&Verify")};
constexpr DialogTemplate kLayout{"Select", kControls, kButtons, DialogButtons::Bottom};

// In quotes where SQL would read several words, or one of its own.
std::string ResultNameInSql(const KX_TRANSACTION& transaction, const std::string& typed) {
    const std::string name(ascii::trimmed(typed));
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    const bool isQuoted = kxdbIsQuotedName(name, dialect) && kxdbWords(name + ' ', dialect).size() == 1 &&
                          name.back() == (name[0] == '[' ? ']' : name[0]);
    const std::string plain = zve::lowerCase(name);
    if (name.empty() || isQuoted || kxvmDbQuoteName(transaction, plain) == plain) return name;
    return kxvmDbQuoteName(transaction, name);
}

// ---- The dialog ----

class Selecting final : public forms::Talk {
  public:
    Selecting(KX_TRANSACTION& transaction, const PZV_SQLSELECT& select, const PZV_MAYSELECT& mayAsk,
              const PZV_COLUMNSFAULT& fault)
        : Talk({}, 2),
          transaction_(transaction),
          mayAsk_(mayAsk),
          fault_(fault),
          known_(kxvmDbTableList(transaction)),
          editing_(transaction, select.keepsRows),
          arguments_(transaction),
          before_(select),
          now_(select) {}

    const PZV_SQLSELECT& select() const { return now_; }
    PZV_SELECTED changes() {
        if (now_.sql == before_.sql && now_.arguments == before_.arguments) return PZV_SELECTED::SAME;
        // Databases call "sum(a)" and "sum(b)" alike.
        const KX_DBDIALECT dialect = kxvmDbDialect(transaction_);
        const auto items = kxdbSplitSelect(now_.sql, dialect).value_or(KX_DBSELECT{}).items;
        const auto itemsBefore = kxdbSplitSelect(before_.sql, dialect).value_or(KX_DBSELECT{}).items;
        const auto wordsOf = [&](std::string_view item) { return kxdbWords(item, dialect); };
        if (!std::ranges::equal(items, itemsBefore, {}, wordsOf, wordsOf)) return PZV_SELECTED::COLUMNS;
        std::string reason;
        const auto columns = describe(now_, reason), former = describe(before_, reason);
        const auto isSame = [](const KX_DBCOLUMN& a, const KX_DBCOLUMN& b) {
            return a.name == b.name && a.type == b.type && a.length == b.length && a.decimals == b.decimals;
        };
        return std::ranges::equal(columns, former, isSame) ? PZV_SELECTED::TEXT : PZV_SELECTED::COLUMNS;
    }

  private:
    // ---- Filling ----
    void open(const forms::Place& place) override {
        dialog_ = place.dialog;
        for (const KX_DBTABLE& table : known_) {
            const std::string name = table.owner.empty() ? table.name : table.owner + '.' + table.name;
            SendDlgItemMessage(dialog_, kTables, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name.c_str()));
        }
        SendDlgItemMessage(dialog_, kTables, LB_SETCURSEL, 0, 0);  // which Add then takes
        for (int tab = 0; tab < kTabCount; ++tab) {
            const TCITEM item{TCIF_TEXT, std::string(kTitles[tab]), 0};
            SendDlgItemMessage(dialog_, kTabs, TCM_INSERTITEM, static_cast<WPARAM>(tab),
                               reinterpret_cast<LPARAM>(&item));
        }
        SetWindowPos(GetDlgItem(dialog_, kTabs), HWND_BOTTOM, 0, 0, 0, 0,
                     SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        canvas_.bind(GetDlgItem(dialog_, kCanvas));
        const auto changes = [this](auto change) {
            return [this, change](auto... what) {
                (editing_.*change)(what...);
                write();
            };
        };
        canvas_.events = {.mayBegin = [this] { return acceptEdit(); },
                          .check = changes(&PZV_SELECTEDITING::check),
                          .join = changes(&PZV_SELECTEDITING::join),
                          .openLine = [this](int line) { openLine(line); },
                          .removeTable = changes(&PZV_SELECTEDITING::removeTable),
                          .removeLine = changes(&PZV_SELECTEDITING::removeLine)};
        read();
        turnTo(isReadable_ ? kColumns : kSyntax);
    }
    void show(const forms::Place&) override {}

    HWND gridOf(Tab tab) const { return GetDlgItem(dialog_, kGrids + tab); }

    void turnTo(Tab tab) {
        ShowWindow(gridOf(tab_), SW_HIDE);
        tab_ = tab;
        if (tab == kSyntax && isReadable_) begun_ = editing_.select;
        SendDlgItemMessage(dialog_, kTabs, TCM_SETCURSEL, tab, 0);
        ShowWindow(gridOf(tab), SW_SHOW);
        BringWindowToTop(gridOf(tab));
        showGrid();
        ShowWindow(GetDlgItem(dialog_, kDistinct), tab == kColumns ? SW_SHOW : SW_HIDE);
        ShowWindow(GetDlgItem(dialog_, kInserts), tab == kSyntax ? SW_SHOW : SW_HIDE);
        for (const int button : {int{kUp}, int{kDown}, int{kDelete}})
            ShowWindow(GetDlgItem(dialog_, button), tab == kSyntax ? SW_HIDE : SW_SHOW);
    }

    void showGrid() {
        if (tab_ == kSyntax) return showText();
        if (tab_ == kArguments) arguments_.follow(now_.sql, now_.arguments);
        fill(RowsOf(tab_, editing_.select, now_.arguments));
        CheckDlgButton(dialog_, kDistinct, editing_.select.isDistinct);
    }

    void showText() {
        forms::Lines{{kGrids + kSyntax}}.show({dialog_}, now_.sql);
        inserts_ = pzvArgumentInserts(now_.arguments);
        std::ranges::move(pzvFunctionInserts(), std::back_inserter(inserts_));
        pzvOfferSelectInserts(dialog_, kInserts, inserts_);
    }

    void offer(int column, const std::vector<std::string>& texts) const {
        zveClearValues(gridOf(tab_), column);
        for (std::size_t i = 0; i < texts.size(); ++i)
            zveSetValue(gridOf(tab_), column, static_cast<int>(i) + 1, texts[i]);
    }

    void fill(const Rows& rows) {
        const HWND grid = gridOf(tab_);
        while (zveSendMessage(grid, ZVEM_ROW_COUNT, 0, 0) > 0) zveSendMessage(grid, ZVEM_DELETE_ROW, 0, 1);
        for (const Row& row : rows) append(row);
        append(Row(static_cast<std::size_t>(ColumnCount(tab_))));
        std::vector<std::string> names = editing_.columnNames();
        if (tab_ == kArguments)
            pzvOfferArgumentTypes(grid);
        else
            offer(hasConditions() ? 2 : 1, names);
        if (tab_ == kOrder) offer(2, {"Ascending", "Descending"});
        if (!hasConditions()) return;
        offer(1, {"and", "or"});
        offer(3, {std::begin(kConditionOperators), std::end(kConditionOperators)});
        for (const auto& argument : now_.arguments.entries) names.insert(names.begin(), ':' + argument.name);
        offer(4, names);
    }

    void append(const Row& row) const {
        const LRESULT number = zveSendMessage(gridOf(tab_), ZVEM_INSERT_ROW, 0, 0);
        for (std::size_t i = 0; i < row.size(); ++i)
            zveSetItemString(gridOf(tab_), number, static_cast<int>(i) + 1, row[i].c_str());
    }

    // ---- From the text to the tables, and back ----
    void read() {
        const auto select = kxdbReadSelect(now_.sql, kxvmDbDialect(transaction_));
        isReadable_ = select || ascii::trimmed(now_.sql).empty();
        for (int tab = 0; tab < kTabCount; ++tab)
            SendDlgItemMessage(dialog_, kTabs, TCM_ENABLETAB, static_cast<WPARAM>(tab),
                               isReadable_ || tab == kArguments || tab == kSyntax);
        for (const int control : {int{kTables}, int{kAddTable}})
            EnableWindow(GetDlgItem(dialog_, control), isReadable_);
        // Half a word can be read for a name: the tables stay as they were before it.
        editing_.select = isReadable_ ? select.value_or(KX_SELECT{}) : begun_;
        showTables();
    }
    void showTables() {
        canvas_.show(editing_.boxes(), editing_.lines());
        if (!isReadable_)
            canvas_.showHint(LoadString(zvResources(), texts::kSelectNeedsText));
        else if (editing_.select.tables.empty())
            canvas_.showHint(LoadString(zvResources(), texts::kBeginSelect));
        else if (const std::string lone = editing_.loneTable(); !lone.empty())
            canvas_.showNote(pzvFormatFromId(texts::kLoneTable, {lone}));
        else if (const std::string loose = editing_.looseColumn(); !loose.empty())
            canvas_.showNote(pzvFormatFromId(texts::kLooseColumn, {loose}));
    }
    void write() {
        Rows unfinished = hasConditions() ? rows() : Rows();
        std::erase_if(unfinished, [](const Row& row) { return !IsUnfinished(row); });
        writeText();
        showGrid();
        if (unfinished.empty()) return;
        zveSendMessage(gridOf(tab_), ZVEM_DELETE_ROW, 0, zveSendMessage(gridOf(tab_), ZVEM_ROW_COUNT, 0, 0));
        for (const Row& row : unfinished) append(row);
        append(Row(unfinished.front().size()));
    }
    void writeText() {
        now_.sql = editing_.select.tables.empty() ? "" : kxdbWriteSelect(editing_.select);
        showTables();
    }

    void openLine(int line) {
        const auto boxes = editing_.boxes();
        PZV_TABLELINE edited = editing_.lines()[static_cast<std::size_t>(line)];
        if (!pzvEditTableLine(dialog_, kxvmDbDialect(transaction_),
                              boxes[static_cast<std::size_t>(edited.from.table)],
                              boxes[static_cast<std::size_t>(edited.to.table)], edited))
            return;
        editing_.changeLine(line, edited.comparison, edited.keepsFrom, edited.keepsTo);
        write();
    }

    // ---- What a person enters ----
    Rows rows() const {
        Rows rows;
        const LRESULT count = zveSendMessage(gridOf(tab_), ZVEM_ROW_COUNT, 0, 0);
        for (long row = 1; row <= count; ++row) {
            Row& texts = rows.emplace_back();
            for (int column = 1; column <= ColumnCount(tab_); ++column)
                zveGetItemString(gridOf(tab_), row, column, &texts.emplace_back());
        }
        return rows;
    }

    // ---- Conditions: only what was just typed is taken for a value
    bool hasConditions() const { return tab_ == kWhere || tab_ == kHaving; }
    struct Cell {
        long row = 0;
        int column = 0;
    };
    Cell current() const {
        Cell cell;
        zveGetCurrentCell(gridOf(tab_), &cell.row, &cell.column);
        return cell;
    }
    std::optional<std::string> inSql(const Row& row, const std::string& typed) {
        const std::vector<std::string> names = editing_.columnNames();
        // What it makes of an argument, nobody can tell: a number may stay one.
        const bool isOpen = !kxdbArguments(row[1], kxvmDbDialect(transaction_)).empty();
        if (isOpen)
            if (const auto number = pzvValueInSql(transaction_, KXDB_DECIMAL, typed)) return number;
        return pzvComparedInSql(transaction_, {editing_.typeOf(row[1]).type, row[2], names, wasExpression_},
                                typed);
    }
    // With a value, which may have a time. Any other SQL goes with what stands there.
    bool replacesArgument(const Row& row, const std::string& typed) {
        const KX_DBDIALECT dialect = kxvmDbDialect(transaction_);
        if (kxdbArguments(row[3], dialect).empty()) return false;
        const auto value = inSql({row[0], bare(row[1]), row[2], row[3]}, typed);
        return value && kxdbArguments(*value, dialect).empty() && !pzvIsExpression(*value, dialect) &&
               !kxdbReadColumnName(*value, dialect);
    }
    bool mayChange() {
        const auto [number, column] = current();
        const Row row = rows()[static_cast<std::size_t>(number - 1)];
        isNewOnLeft_ = column == 2 && row[1].empty();
        wasExpression_ = column == 4 && pzvIsExpression(row[3], kxvmDbDialect(transaction_));
        const std::string typed = zveGetEditText(gridOf(tab_));
        countsTimes_ = column == 4 && replacesArgument(row, typed);
        if (column != 4 || row[1].empty() || inSql(row, typed)) return true;
        MessageBox(dialog_, pzvNoValueInSql(typed, row[1], editing_.typeOf(row[1]).type, row[2]),
                   kLayout.title, MB_ICONEXCLAMATION);
        return false;
    }
    // ---- Arguments: the SELECT names them, too
    bool mayRename() {
        formerName_.clear();
        const auto [number, column] = current();
        if (column != 1) return true;
        const std::string typed = zveGetEditText(gridOf(tab_));
        const auto renamed = static_cast<std::size_t>(number - 1);
        PZV_ARGLIST named;  // in their places, but without those that it has nothing to do with
        for (const Row& row : rows())
            named.entries.push_back({zve::sameName(row[0], typed) ? row[0] : std::string(), 0});
        formerName_ = rows()[renamed][0];
        named.entries[renamed].name = typed;
        const std::string fault = pzvArgumentFault(named);
        if (!fault.empty()) MessageBox(dialog_, fault, kLayout.title, MB_ICONEXCLAMATION);
        return fault.empty();
    }
    void renameArgument(const std::string& name) {
        const std::string former = std::exchange(formerName_, {});
        if (former.empty() || name.empty()) return;
        arguments_.rename(former, name, now_.sql);
        read();
    }

    // Conditions go by days or by times as it does.
    void retypeArgument(const PZV_ARGLIST::Entry& argument) {
        const zve::Type type = zve::argumentReference(argument.type, 0).type;
        if (type != zve::Type::Date && type != zve::Type::DateTime) return;
        const KX_SELECT before = editing_.select;
        const auto isMeant = [&](std::string_view each) {
            return kxdbIsSameWord(each.substr(1), argument.name);
        };
        for (KX_CONDITIONS* const conditions : {&editing_.select.where, &editing_.select.having})
            for (KX_CONDITION& condition : *conditions) {
                const KX_DBDIALECT dialect = kxvmDbDialect(transaction_);
                const auto used = kxdbArguments(condition.right, dialect);
                // What becomes of it in an expression, "date(:until)", the person knows.
                if (std::ranges::none_of(used, isMeant) || pzvIsExpression(condition.right, dialect))
                    continue;
                condition.left = bare(condition.left);
                condition.left = fitting(condition);
            }
        if (editing_.select != before) writeText();
    }

    void set(Row& row, int column, const std::string& text) const {
        std::string& cell = row[static_cast<std::size_t>(column) - 1];
        if (cell == text) return;
        cell = text;
        zveSetItemString(gridOf(tab_), current().row, column, text.c_str());
    }
    void completeCondition(Row& row) {
        const int column = current().column;
        if (row[1].empty() || row[3].empty()) return;
        if (row[2].empty()) set(row, 3, "=");
        if (column == 4 || (column == 2 && isNewOnLeft_)) set(row, 4, inSql(row, row[3]).value_or(row[3]));
        // A list stands in brackets, also when an argument brings it.
        const bool isList = column > 2 && row[2].ends_with("IN");
        if (isList && !row[3].starts_with('(')) set(row, 4, '(' + row[3] + ')');
        set(row, 2, kxvmDbComparable(transaction_, editing_.typeOf(row[1]), row[1]));
        set(row, 2, fitting({row[1], row[2], row[3]}));
    }
    // A new argument gets the type of what it is compared with.
    PZV_ARGLIST argumentsBeside(const KX_CONDITION& condition, KX_DBTYPE type) {
        PZV_ARGLIST all = now_.arguments;
        for (const std::string_view used : kxdbArguments(condition.right, kxvmDbDialect(transaction_))) {
            const auto isKnown = [name = used.substr(1)](const PZV_ARGLIST::Entry& entry) {
                return kxdbIsSameWord(entry.name, name);
            };
            if (std::ranges::none_of(all.entries, isKnown))
                all.entries.push_back({std::string(used.substr(1)), pzvArgumentType(type)});
        }
        return all;
    }
    // What stands on the left: of a column with times the day, where arguments that are days would leave out
    // all but its midnight.
    std::string fitting(const KX_CONDITION& condition) {
        const KX_DBDIALECT dialect = kxvmDbDialect(transaction_);
        const KX_DBTYPE type = editing_.typeOf(condition.left).type;
        // SQLite compares days as texts, and other programs write a midnight behind them.
        const bool isTextOfDay = type == KXDB_DATE && dialect.kind == KX_DBDIALECT::SQLITE &&
                                 kxdbReadColumnName(condition.left, dialect);
        const PZV_ARGLIST arguments = argumentsBeside(condition, type);
        if (isTextOfDay && pzvComparesWith(zve::Type::DateTime, condition, arguments, dialect))
            return kxvmDbMidnightOf(transaction_, condition.left);
        const bool isMeant =
            (type == KXDB_DATETIME || isTextOfDay) && pzvLeavesOutDay(condition, arguments, dialect);
        return isMeant ? kxvmDbDayOf(transaction_, type, condition.left) : condition.left;
    }
    // Without what another type of its arguments had asked for.
    std::string bare(const std::string& left) {
        for (std::string form :
             {kxvmDbDayOf(transaction_, KXDB_DATE, " "), kxvmDbDayOf(transaction_, KXDB_DATETIME, " "),
              kxvmDbMidnightOf(transaction_, " ")}) {
            const std::size_t before = form.find(' '), around = form.size() - 1;
            if (left.size() <= around) continue;
            const std::string column = left.substr(before, left.size() - around);
            if (form.replace(before, 1, column) == left &&
                kxdbReadColumnName(column, kxvmDbDialect(transaction_)))
                return column;
        }
        return left;
    }
    // True when the value that was just typed takes another condition than that row, or several.
    bool spellsOut(Rows& entered) {
        const auto [first, column] = current();
        const auto typed = entered.begin() + first - 1;
        if (column != 4 || (*typed)[1].empty()) return false;
        const std::string comparison = (*typed)[2].empty() ? "=" : (*typed)[2];
        const std::string conditions =
            pzvSpelledOut(transaction_, {editing_.typeOf((*typed)[1]), (*typed)[1], comparison}, (*typed)[3]);
        if (conditions.empty()) return false;
        Rows spelled = RowsOf(kxdbReadConditions(conditions, kxvmDbDialect(transaction_)));
        spelled[0][0] = (*typed)[0];
        // The current row becomes the last of them, so that the person goes on behind all.
        const long last = first + std::ssize(spelled) - 1;
        for (long row = first; const Row& texts : spelled) {
            if (row < last) zveSendMessage(gridOf(tab_), ZVEM_INSERT_ROW, 0, row);
            for (int cell = 1; const std::string& text : texts)
                zveSetItemString(gridOf(tab_), row, cell++, text.c_str());
            ++row;
        }
        entered.insert(entered.erase(typed), spelled.begin(), spelled.end());
        return true;
    }
    // The person is back at what is missing.
    bool areWhole(long except = 0) const {
        if (!hasConditions()) return true;
        const Rows entered = rows();
        for (std::size_t i = 0; i < entered.size(); ++i) {
            const Row& row = entered[i];
            if (!IsUnfinished(row) || static_cast<long>(i) + 1 == except) continue;
            MessageBox(dialog_, LoadString(zvResources(), texts::kUnfinishedCondition), kLayout.title,
                       MB_ICONEXCLAMATION);
            SetFocus(gridOf(tab_));
            zveSetCurrentCell(gridOf(tab_), static_cast<long>(i) + 1, row[1].empty() ? 2 : 4);
            return false;
        }
        return true;
    }

    static long columnsIn(std::span<const Row> rows) {
        return std::ranges::count_if(rows, [](const Row& row) { return !row[0].empty(); });
    }
    // What the SELECT sorts by and groups stays the same when a column gets another name or place, or goes.
    void renameResult(const Rows& entered, std::size_t row) {
        const long column = columnsIn(std::span(entered).first(row));
        editing_.renameResult(static_cast<std::size_t>(column), entered[row][1]);
    }
    void completeColumn(Rows& entered, std::size_t row) {
        const bool isNamed = current().column == 2;
        if (isNamed) set(entered[row], 2, ResultNameInSql(transaction_, entered[row][1]));
        const long more = columnsIn(entered) - std::ssize(editing_.select.columns);
        if (more != 0 && row + 1 < entered.size()) editing_.nameNumbers();
        if (more < 0 || (more == 0 && isNamed)) renameResult(entered, row);
    }

    void readGrid() {
        Rows entered = rows();
        const auto row = static_cast<std::size_t>(current().row - 1);
        if (hasConditions() && countsTimes_) set(entered[row], 2, bare(entered[row][1]));
        if (hasConditions() && !spellsOut(entered)) completeCondition(entered[row]);
        if (tab_ == kColumns) completeColumn(entered, row);
        Take(tab_, entered, editing_.select, now_.arguments);
        if (tab_ == kArguments && current().column == 1) renameArgument(entered[row][0]);
        if (tab_ == kArguments && current().column == 2 && isReadable_)
            for (const auto& argument : now_.arguments.entries)
                if (argument.name == entered[row][0]) retypeArgument(argument);
        if (tab_ != kArguments) writeText();
        const Row& last = entered.back();
        if (std::ranges::any_of(last, [](const std::string& text) { return !text.empty(); }))
            append(Row(last.size()));
    }

    void moveRow(int control) {
        Rows entered = rows();
        const auto count = static_cast<long>(entered.size()) - 1;  // without the empty one
        const long row = current().row - 1;
        const long other = row + (control == kUp ? -1 : control == kDown ? 1 : 0);
        if (row < 0 || row >= count || other < 0 || other >= count) return;
        if (tab_ == kColumns) editing_.nameNumbers();
        // "or" stands between two rows, whichever they are.
        const auto contentOf = [&](long number) {
            return std::span(entered[static_cast<std::size_t>(number)]).subspan(hasConditions() ? 1 : 0);
        };
        if (control == kDelete) {
            std::ranges::fill(contentOf(row), "");
            if (tab_ == kColumns) renameResult(entered, static_cast<std::size_t>(row));
        } else {
            std::ranges::swap_ranges(contentOf(row), contentOf(other));
        }
        Take(tab_, entered, editing_.select, now_.arguments);
        if (tab_ != kArguments) writeText();
        showGrid();
        zveSendMessage(gridOf(tab_), ZVEM_GO_TO_ROW, 0, other + 1);
    }

    // What is being typed counts before anything else happens; what is refused has the person back.
    bool acceptEdit() const {
        if (tab_ == kSyntax || zveSendMessage(gridOf(tab_), ZVEM_ACCEPT_EDIT, 0, 0) >= 0) return true;
        SetFocus(gridOf(tab_));
        return false;
    }

    bool isChange(int, unsigned) const override { return false; }
    void readTab() {
        const auto tab = static_cast<Tab>(SendDlgItemMessage(dialog_, kTabs, TCM_GETCURSEL, 0, 0));
        if (tab == tab_) return;
        if (!acceptEdit() || !areWhole()) {
            SendDlgItemMessage(dialog_, kTabs, TCM_SETCURSEL, tab_, 0);
            return;
        }
        turnTo(tab);
        if (GetFocus() != GetDlgItem(dialog_, kTabs)) SetFocus(gridOf(tab_));
    }
    void addTable() {
        const LRESULT row = SendDlgItemMessage(dialog_, kTables, LB_GETCURSEL, 0, 0);
        if (row < 0 || !acceptEdit()) return;
        editing_.addTable(known_[static_cast<std::size_t>(row)]);
        write();
    }
    void insertText() const {
        const LRESULT row = SendDlgItemMessage(dialog_, kInserts, LB_GETCURSEL, 0, 0);
        if (row >= 0)
            pzvInsertTemplateText(dialog_, kGrids + kSyntax, inserts_[static_cast<std::size_t>(row)]);
    }
    void useGrid(unsigned notification) {
        if (notification == ZVEN_ITEM_CHANGING) {
            const bool isTaken = hasConditions() ? mayChange() : tab_ != kArguments || mayRename();
            if (!isTaken) zveSetActionCode(gridOf(tab_), 1);
        } else if (notification == ZVEN_ITEM_CHANGED) {
            readGrid();
        } else if (notification == ZVEN_TAB_OUT || notification == ZVEN_TAB_BACK) {
            SetFocus(GetDlgItem(dialog_, notification == ZVEN_TAB_OUT ? kUp : kTabs));
        }
    }
    bool use(const forms::Place&, int control, unsigned notification) override {
        if (control == kTabs && notification == TCN_SELCHANGE) {
            readTab();
        } else if (control == kAddTable || (control == kTables && notification == LBN_DBLCLK)) {
            addTable();
        } else if (control == kInserts && notification == LBN_DBLCLK) {
            insertText();
        } else if (control == kGrids + kSyntax && notification == EN_CHANGE) {
            forms::Lines{{control}}.read({dialog_}, now_.sql);
            read();
        } else if (control == kGrids + tab_) {
            useGrid(notification);
        } else if (control == kDistinct) {
            editing_.select.isDistinct = IsDlgButtonChecked(dialog_, kDistinct);
            writeText();
        } else if (control >= kUp && control <= kDelete && acceptEdit() &&
                   areWhole(control == kDelete ? current().row : 0)) {
            moveRow(control);
        } else if (control == kVerify && acceptEdit() && areWhole() && verify()) {
            MessageBox(dialog_, LoadString(zvResources(), texts::kSelectIsOk), kLayout.title,
                       MB_ICONEXCLAMATION);
        }
        return false;
    }

    // ---- The database has the last word ----
    std::vector<KX_DBCOLUMN> describe(const PZV_SQLSELECT& select, std::string& reason) const {
        int index = 0;
        const std::string sql = zveSelectToSQL(transaction_, select.sql, select.arguments, index);
        if (!sql.empty() && kxvmDbDescribeSelect(transaction_, sql)) return transaction_.columns;
        reason = sql.empty() ? LoadString(zvResources(), texts::kNoSelect) : transaction_.errorText;
        return {};
    }
    bool verify() {
        std::string reason;
        arguments_.follow(now_.sql, now_.arguments);
        if (isReadable_ && editing_.select.columns.empty())
            reason = LoadString(zvResources(), texts::kCheckColumns);
        else
            reason = pzvArgumentFault(now_.arguments);
        if (reason.empty()) {
            const std::vector<KX_DBCOLUMN> columns = describe(now_, reason);
            if (reason.empty() && fault_) reason = fault_(columns);
        }
        if (!reason.empty()) MessageBox(dialog_, reason, kLayout.title, MB_ICONEXCLAMATION);
        return reason.empty();
    }
    bool mayCancel(const forms::Place&) override {
        acceptEdit();
        return (now_.sql == before_.sql && now_.arguments == before_.arguments) ||
               MessageBox(dialog_, LoadString(zvResources(), texts::kDropSelectChanges), kLayout.title,
                          MB_YESNO | MB_ICONQUESTION) == IDYES;
    }
    int read(const forms::Place&) override {
        const bool isFine =
            acceptEdit() && areWhole() && verify() && (!mayAsk_ || mayAsk_(dialog_, now_.sql));
        return isFine ? 0 : kGrids + tab_;
    }

    KX_TRANSACTION& transaction_;
    const PZV_MAYSELECT mayAsk_;
    const PZV_COLUMNSFAULT fault_;
    std::vector<KX_DBTABLE> known_;
    PZV_SELECTEDITING editing_;
    PZV_ARGUMENTSBESIDETEXT arguments_;
    PZV_TABLECANVAS canvas_;
    PZV_SQLSELECT before_, now_;
    std::vector<std::string> inserts_;  // beside the text
    HWND dialog_ = nullptr;
    Tab tab_ = kColumns;
    bool isReadable_ = true;
    KX_SELECT begun_;             // what was there when the person turned to the text
    bool isNewOnLeft_ = false;    // what a condition compares
    bool wasExpression_ = false;  // what it is compared with, before the person changed it
    bool countsTimes_ = false;    // a value that was typed in place of an argument
    std::string formerName_;      // of the argument that is being renamed
};

bool GaveTables(HWND owner, const KX_TRANSACTION& transaction) {
    if (!kxvmDbGaveNoAnswer(transaction)) return true;
    MessageBox(owner, transaction.errorText, kLayout.title, MB_ICONEXCLAMATION);
    return false;
}

}  // namespace

PZV_SELECTED pzvSqlSelectDialog(HWND owner, KX_TRANSACTION& transaction, PZV_SQLSELECT& select,
                                const PZV_MAYSELECT& mayAsk, const PZV_COLUMNSFAULT& fault) {
    PZV_TABLECANVAS::registerClass();
    Selecting selecting(transaction, select, mayAsk, fault);
    if (!GaveTables(owner, transaction)) return PZV_SELECTED::CANCELLED;
    if (!forms::RunDialog(kLayout, owner, selecting)) return PZV_SELECTED::CANCELLED;
    const PZV_SELECTED changes = selecting.changes();
    select = selecting.select();
    return changes;
}

PZV_SELECTPANE pzvSqlSelectPane(HWND owner, KX_TRANSACTION& transaction, const PZV_SQLSELECT& select,
                                const PZV_MAYSELECT& mayAsk,
                                const std::function<void(bool isChosen)>& ended) {
    PZV_TABLECANVAS::registerClass();
    const auto selecting = std::make_shared<Selecting>(transaction, select, mayAsk, PZV_COLUMNSFAULT());
    if (!GaveTables(owner, transaction)) return {};
    selecting->ended = ended;
    return {forms::OpenPane(kLayout, owner, selecting), {selecting, &selecting->select()}};
}
