// Composes SELECTs in their dialog; their rows are held against a plain statement that says the same.
#include <map>
#include <regex>
#include <set>

#include "control/control.h"
#include "database/cursor.h"
#include "database/quoting.h"
#include "database/select.h"
#include "dialogs/datasource/select_tabs.h"
#include "dialogs/datasource/sql_select.h"
#include "dialogs/datasource/table_canvas.h"
#include "dialogs/datasource/table_line.h"
#include "painter/frame/entry.h"
#include "round.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/servers/servers.h"
#include "tests/temporary_folder.h"
#include "win32/testing_dialogs.h"

// ---- The tables: many columns are called alike, some like words of SQL ----

struct Known {
    const char* name;
    vector<const char*> columns;
    vector<const char*> rows;
};
const Known kTables[] = {
    {"town", {"id", "name", "total"}, {"1, 'b', 3", "2, 'a', NULL", "3, 'c', 1"}},
    {"person",
     {"id", "name", "town_id", "total"},
     {"1, 'a', 1, 2", "2, 'b', 1, 1", "3, 'c', NULL, 2", "4, 'd', 2, NULL"}},
    {"Visit Of",
     {"id", "person_id", "kind", "group", "year"},
     {"1, 1, 'a', 2, 3", "2, 1, 'b', 1, NULL", "3, 2, 'a', 3, 1", "4, NULL, 'c', 1, 2"}},
    {"pair", {"id", "one_id", "two_id", "kind"}, {"1, 1, 2, 'a'", "2, 2, 3, 'b'", "3, 4, 4, NULL"}},
};
struct Key {
    int table;
    const char* column;
    int target;
};
const Key kKeys[] = {{1, "town_id", 0}, {2, "person_id", 1}, {3, "one_id", 1}, {3, "two_id", 1}};

bool isText(const string& column) {
    return column == "name" || column == "kind";
}

// One of the servers that KX_TEST_SERVERS names, or a file.
class Base {
  public:
    explicit Base(const Round& round) {
        const Server server =
            serverFor(round.seed()).value_or(Server{{.database = folder_ / "a.db", .create = true}, {}});
        if (!kxvmDbConnect(db, server.login, server.password)) throw std::runtime_error(db.errorText);
        if (!kxvmDbColumnList(db, {kTables[3].name, ""}).empty()) return;
        for (int table = 0; table < int(std::size(kTables)); ++table) create(table);
    }
    string quoted(const string& name) const { return kxvmDbQuoteName(db, name); }

    // Its rows; nothing when the database refuses the statement.
    std::optional<vector<vector<string>>> rows(const string& sql) {
        if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db)) return std::nullopt;
        vector<vector<string>> rows;
        for (KX_DBROW row; kxvmDbFetch(db, row);) {
            vector<string>& cells = rows.emplace_back();
            for (const KX_DBVALUE& value : row) cells.push_back(text(value));
        }
        return db.errorCode ? std::nullopt : std::optional(rows);
    }

    KX_TRANSACTION db;

  private:
    static string text(const KX_DBVALUE& value) {
        if (const auto* whole = std::get_if<std::int64_t>(&value)) return std::to_string(*whole);
        if (const auto* real = std::get_if<double>(&value)) return std::to_string(long(*real));
        const auto* said = std::get_if<string>(&value);
        return said ? *said : "-";
    }
    void run(const string& sql) {
        if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db))
            throw std::runtime_error(sql + ": " + db.errorText);
    }
    void create(int table) {
        string columns;
        for (const string column : kTables[table].columns) {
            const bool hasNoType = column == "total" && kxvmDbDialect(db).kind == KX_DBDIALECT::SQLITE;
            const string type = isText(column) ? " varchar(9)" : hasNoType ? "" : " int";
            columns += (columns.empty() ? "" : ", ") + quoted(column) + type;
            if (column == "id") columns += " PRIMARY KEY";
            for (const Key& key : kKeys)
                if (key.table == table && column == key.column)
                    columns += " REFERENCES " + quoted(kTables[key.target].name) + " (id)";
        }
        run("CREATE TABLE " + quoted(kTables[table].name) + " (" + columns + ")");
        for (const char* row : kTables[table].rows)
            run("INSERT INTO " + quoted(kTables[table].name) + " VALUES (" + row + ")");
    }

    const TemporaryFolder folder_;
};

// ---- The model: what the picture says ----

// In terms "{7.total}" is a column of the table with the number 7.
struct Model {
    struct Line {
        string from, comparison, to;
    };
    struct Table {
        int number;
        int known;
        int keeps = 0;  // 1: rows of those before it, 2: its own
        vector<Line> lines{};
    };
    struct Condition {
        string left, comparison, right;
        bool isOr = false;
        bool operator==(const Condition&) const = default;
    };
    struct Column {
        string term, alias{};
    };
    struct Order {
        string term;
        bool isDescending = false;
    };
    bool isDistinct = false;
    vector<Column> columns;
    vector<Table> tables;
    vector<Condition> where, having;
    vector<string> group;
    vector<Order> order;
};

bool holds(const string& text, const string& part) {
    return text.find(part) != string::npos;
}
bool isTotal(const string& term) {
    return term.starts_with("sum(") || term.starts_with("count(") || term.starts_with("max(");
}

// Whether every database must give the same rows.
bool isClear(const Model& model) {
    const auto isOneOfColumns = [&](const Model::Order& order) {
        return std::ranges::any_of(model.columns,
                                   [&](const auto& column) { return column.term == order.term; });
    };
    if (model.columns.empty()) return false;
    if (model.isDistinct && !std::ranges::all_of(model.order, isOneOfColumns)) return false;
    const auto isGrouped = [&](const string& term) {
        return isTotal(term) || std::ranges::count(model.group, term) || !holds(term, "{");
    };
    const bool hasGroups = !model.group.empty() || !model.having.empty() ||
                           std::ranges::any_of(model.columns, isTotal, &Model::Column::term) ||
                           std::ranges::any_of(model.order, isTotal, &Model::Order::term);
    return !hasGroups || (std::ranges::all_of(model.columns, isGrouped, &Model::Column::term) &&
                          std::ranges::all_of(model.order, isGrouped, &Model::Order::term) &&
                          std::ranges::all_of(model.having, isGrouped, &Model::Condition::left));
}

// ---- The dialog, used as a person does ----

using select_tabs::Tab;
using sql_select::kCanvas, sql_select::kTabs, sql_select::kDistinct, sql_select::kUp, sql_select::kDown,
    sql_select::kDelete, sql_select::kAddTable;
using enum Tab;
using enum table_line::Id;
const char* const kComparisons[] = {"=", "<>", "<", "<=", ">", ">="};
// With other things than one value: as people type it, and as it is written.
struct Compared {
    const char *comparison, *typed, *written;
};
const Compared kCompared[] = {{"IS NULL", "", ""},
                              {"IS NOT NULL", "", ""},
                              {"IN", "1, 2", "(1, 2)"},
                              {"NOT IN", "(3)", "(3)"},
                              {"BETWEEN", "1 and 2", "1 AND 2"}};

class Composer {
  public:
    Composer(Round& round, Base& base) : round_(round), base_(base), dialect_(kxvmDbDialect(base.db)) {
        static const bool isKnown = RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "owner"});
        owner_ = isKnown ? CreateWindowEx(0, "owner", "", WS_POPUP | WS_VISIBLE, 0, 0, 1200, 900, nullptr,
                                          nullptr, nullptr, nullptr)
                         : nullptr;
        for (const KX_DBTABLE& table : kxvmDbTableList(base.db)) listed_.push_back(table.name);
    }
    ~Composer() { DestroyWindow(owner_); }

    void begin() {
        if (round_.onceIn(4)) return beginNew();
        const string sql = firstSelect();
        round_.tell(sql);
        pane_ = pzvSqlSelectPane(owner_, base_.db, {sql, {}}, {}, {});
        compare();
    }
    void change() {
        struct Act {
            const char* name;
            void (Composer::*run)();
        };
        static const Act acts[] = {{"add a table", &Composer::addTable},
                                   {"add a table", &Composer::addTable},
                                   {"remove a table", &Composer::removeTable},
                                   {"join", &Composer::join},
                                   {"change a line", &Composer::changeLine},
                                   {"change a line", &Composer::changeLine},
                                   {"remove a line", &Composer::removeLine},
                                   {"check a column", &Composer::check},
                                   {"add a column", &Composer::addColumn},
                                   {"edit a column", &Composer::editColumn},
                                   {"name a column", &Composer::nameColumn},
                                   {"move a column", &Composer::moveColumn},
                                   {"add a condition", &Composer::addCondition},
                                   {"add a condition", &Composer::addCondition},
                                   {"edit a condition", &Composer::editCondition},
                                   {"compare otherwise", &Composer::compareOtherwise},
                                   {"move a condition", &Composer::moveCondition},
                                   {"sort", &Composer::sort},
                                   {"sort", &Composer::sort},
                                   {"move a sort", &Composer::moveSort},
                                   {"group", &Composer::group},
                                   {"once", &Composer::distinct}};
        const Act& act = round_.oneOf(acts);
        done_.clear();
        (this->*act.run)();
        if (done_.empty()) return;
        round_.tell(string(act.name) + ": " + done_ + " -> " + pane_.select->sql);
        compare();
    }

  private:
    // ---- Texts ----
    static const std::regex& reference() {
        static const std::regex found("\\{(\\d+)\\.([^}]+)\\}");
        return found;
    }
    template <class Write>
    static string replaced(const string& term, const Write& write) {
        string text;
        size_t end = 0;
        for (std::sregex_iterator found(term.begin(), term.end(), reference()), none; found != none;
             ++found) {
            text += term.substr(end, size_t(found->position()) - end) +
                    write(std::stoi((*found)[1]), (*found)[2]);
            end = size_t(found->position() + found->length());
        }
        return text + term.substr(end);
    }
    string plain(const string& term) const {
        return replaced(term, [&](int number, const string& column) {
            return "t" + std::to_string(number) + '.' + base_.quoted(column);
        });
    }
    // Without its table where that is clear.
    string written(const string& term) {
        const bool hasRead = holds(term, "SELECT");
        return replaced(term, [&](int number, const string& column) {
            const auto has = [&](const auto& table) {
                return std::ranges::count(kTables[table.known].columns, column) > 0;
            };
            const auto isCalledSo = [&](const auto& result) { return result.alias == column; };
            const bool isClear = !hasRead && std::ranges::count_if(model_.tables, has) == 1 &&
                                 std::ranges::none_of(model_.columns, isCalledSo);
            return (isClear && round_.onceIn(2) ? "" : names_[number] + '.') + base_.quoted(column);
        });
    }
    std::optional<KX_SELECT> read() const { return kxdbReadSelect(pane_.select->sql, dialect_); }
    void learnNames() {
        const auto select = read();
        for (size_t i = 0; select && i < select->tables.size() && i < model_.tables.size(); ++i)
            names_[model_.tables[i].number] = string(select->tables[i].shownName());
    }

    string randomColumn() {
        const auto& table = round_.oneOf(model_.tables);
        string column;
        do column = round_.oneOf(kTables[table.known].columns);
        while (isText(column));
        return '{' + std::to_string(table.number) + '.' + column + '}';
    }
    string randomTerm() {
        const string one = randomColumn(), other = randomColumn();
        switch (round_.below(dialect_.kind == KX_DBDIALECT::SQLITE ? 8 : 9)) {
            case 0:
                return one + " + " + other;
            case 1:
                return "coalesce(" + one + ", 0)";
            case 2:
                return "CASE WHEN " + one + " > 1 THEN " + other + " ELSE 0 END";
            case 3:
                return "(SELECT max(total) FROM town i WHERE id < " + one + ")";
            case 8:
                return "extract(year FROM date '2024-05-31') + " + one;
            default:
                return one;
        }
    }
    string randomTotal() {
        const int kind = round_.below(3);
        return kind == 0 ? "count(*)" : (kind == 1 ? "sum(" : "max(1 + ") + randomColumn() + ")";
    }

    // ---- The first SELECT ----
    string firstSelect() {
        model_.tables.push_back({1, 1});
        names_[1] = "person";
        string from = "person", where;
        if (dialect_.kind == KX_DBDIALECT::POSTGRES && round_.onceIn(3)) from = names_[1] = "Person";
        if (dialect_.kind == KX_DBDIALECT::SQLITE && round_.onceIn(3)) from = names_[1] = "[person]";
        if (round_.onceIn(3)) from += " " + (names_[1] = "p");
        if (round_.onceIn(2)) {
            model_.tables.push_back({2, 2, 0, {{"{1.id}", "=", "{2.person_id}"}}});
            names_[2] = base_.quoted(kTables[2].name);
            const string line = written("{1.id}") + " = " + written("{2.person_id}");
            const int way = round_.below(4);
            from += (way == 0   ? ", "
                     : way == 1 ? " CROSS JOIN "
                     : way == 2 ? " JOIN "
                                : " LEFT JOIN ") +
                    names_[2];
            (way < 2 ? where : from) += way < 2 ? line : " ON " + line;
            if (way == 3) model_.tables[1].keeps = 1;
        }
        const bool hasGroups = round_.onceIn(4);
        for (int i = round_.below(3); i >= 0; --i) model_.columns.push_back({randomTerm()});
        if (hasGroups) {
            for (const auto& column : model_.columns) model_.group.push_back(column.term);
            model_.columns.push_back({randomTotal()});
        }
        if (round_.onceIn(2)) model_.columns.back().alias = round_.onceIn(2) ? "total" : "kind";
        for (int i = round_.below(2); i > 0; --i) {
            model_.where.push_back({randomTerm(), "<", "1 + 2"});
            where += (where.empty() ? "" : " AND ") + written(model_.where.back().left) + " < 1 + 2";
        }
        string items, group, order;
        for (const auto& [term, alias] : model_.columns)
            items += (items.empty() ? "" : ", ") + written(term) + (alias.empty() ? "" : " AS " + alias);
        for (size_t i = 0; i < model_.group.size(); ++i)
            group += (i ? ", " : " GROUP BY ") +
                     (round_.onceIn(3) ? std::to_string(i + 1) : written(model_.group[i]));
        if (round_.onceIn(2)) {
            const int at = round_.below(int(model_.columns.size()));
            const auto& [term, alias] = model_.columns[size_t(at)];
            order = " ORDER BY " + (alias.empty() ? std::to_string(at + 1) : alias);
            model_.order.push_back({term});
        }
        return "SELECT " + items + " FROM " + from + (where.empty() ? "" : " WHERE " + where) + group + order;
    }

    // As people begin: with tables alone, in any order, of which one may go again.
    void beginNew() {
        pane_ = pzvSqlSelectPane(owner_, base_.db, {}, {}, {});
        const int count = 2 + round_.below(3);
        for (int i = 0; i < count; ++i) chooseTable(round_.below(int(std::size(kTables))));
        if (round_.onceIn(3)) canvas().events.removeTable(round_.below(count));
        canvas().events.check({0, 0});
        round_.tell(pane_.select->sql);
        const auto select = read();
        for (const KX_SELECT::Table& table : select->tables) {
            const auto known = std::ranges::find_if(
                kTables, [&](const Known& each) { return base_.quoted(each.name) == table.name; });
            model_.tables.push_back({++lastNumber_, int(known - kTables)});
            learnNames();
            takeNewLines();
        }
        model_.columns = {{termOf({0, 0})}};
        checkBegun();
        compare();
    }
    // Unless several tables refer to the same one, one of them leads to all others and loses no row.
    void checkBegun() {
        std::set<int> all;
        for (const auto& table : model_.tables) all.insert(table.known);
        if (all.size() < model_.tables.size() || (all.contains(2) && all.contains(3))) return;
        for (const auto& table : model_.tables)
            if (!table.lines.empty() && table.keeps != 1)
                round_.differs("rows of a new list are lost", pane_.select->sql);
    }

    // ---- Rows ----
    string plainSelect() const {
        string items, from, where, group, having, order;
        const auto add = [](string& list, const string& begin, const string& next, const string& text) {
            list += (list.empty() ? begin : next) + text;
        };
        for (const auto& column : model_.columns) add(items, "", ", ", plain(column.term));
        for (const auto& [term, isDescending] : model_.order) {
            const string key = "k" + std::to_string(std::ranges::count(items, '\n'));
            items += ",\n" + plain(term) + " AS " + key;
            add(order, " ORDER BY ", ", ", key + (isDescending ? " DESC" : ""));
        }
        const char* const kinds[] = {" JOIN ", " LEFT JOIN ", " RIGHT JOIN ", " FULL JOIN "};
        for (const auto& [number, known, keeps, lines] : model_.tables) {
            const string name = base_.quoted(kTables[known].name) + " t" + std::to_string(number);
            add(from, " FROM ", lines.empty() ? " CROSS JOIN " : kinds[keeps], name);
            string on;
            for (const auto& line : lines)
                add(on, " ON ", " AND ", plain(line.from) + ' ' + line.comparison + ' ' + plain(line.to));
            from += on;
        }
        const auto addAll = [&](string& list, const string& begin, const auto& conditions) {
            for (const auto& each : conditions)
                add(list, begin, each.isOr ? " OR " : " AND ",
                    plain(each.left) + ' ' + each.comparison + ' ' + plain(each.right));
        };
        addAll(where, " WHERE ", model_.where);
        addAll(having, " HAVING ", model_.having);
        for (const string& term : model_.group) add(group, " GROUP BY ", ", ", plain(term));
        return (model_.isDistinct ? "SELECT DISTINCT " : "SELECT ") + items + from + where + group + having +
               order;
    }
    // Servers refuse to sort by a name that two columns of the result have.
    bool isNamedTwice() const {
        return std::ranges::any_of(model_.columns, [&](const Model::Column& named) {
            return std::ranges::any_of(model_.columns, [&](const Model::Column& other) {
                return other.alias.empty() && other.term.starts_with("{") &&
                       other.term.ends_with('.' + named.alias + '}');
            });
        });
    }
    void compare() {
        if (!isClear(model_) || (dialect_.kind != KX_DBDIALECT::SQLITE && isNamedTwice())) return;
        const string sql = plainSelect();
        auto expected = base_.rows(sql);
        if (!expected) {
            const bool isFull = std::ranges::count(model_.tables, 3, &Model::Table::keeps) > 0;
            if (!isFull) round_.differs("the model doesn't run", base_.db.errorText + " in " + sql);
            return;
        }
        auto found = base_.rows(pane_.select->sql);
        if (!found) return round_.differs("doesn't run", base_.db.errorText + " in " + pane_.select->sql);
        if (found->size() != expected->size())
            return round_.differs("another number of rows", std::to_string(found->size()) + " instead of " +
                                                                std::to_string(expected->size()) + " of " +
                                                                sql);
        // Rows that are sorted alike may come in any order.
        const auto columns = std::ptrdiff_t(model_.columns.size());
        const auto keysOf = [&](const auto& row) { return vector<string>(row.begin() + columns, row.end()); };
        for (size_t begin = 0, end; begin < expected->size(); begin = end) {
            const vector<string> keys = keysOf((*expected)[begin]);
            vector<vector<string>> is, wanted;
            for (end = begin; end < expected->size() && keysOf((*expected)[end]) == keys; ++end) {
                is.push_back((*found)[end]);
                wanted.push_back({(*expected)[end].begin(), (*expected)[end].begin() + columns});
            }
            std::ranges::sort(is);
            std::ranges::sort(wanted);
            if (is != wanted) return round_.differs("other rows", pane_.select->sql + " instead of " + sql);
        }
        checkTypes(*found);
    }
    void checkTypes(const vector<vector<string>>& rows) {
        kxvmDbDescribeSelect(base_.db, pane_.select->sql);
        for (size_t at = 0; at < base_.db.columns.size(); ++at) {
            const KX_DBTYPE type = base_.db.columns[at].type;
            const bool isText = type == KXDB_CHAR || type == KXDB_VARCHAR || type == KXDB_LONGTEXT;
            for (const auto& row : rows)
                if (row[at] != "-" && (std::isalpha(row[at][0]) != 0) != isText)
                    return round_.differs(
                        isText ? "numbers are texts" : "texts are numbers",
                        row[at] + " of " + base_.db.columns[at].name + " in " + pane_.select->sql);
        }
    }

    // ---- Steps on the tables ----
    PZV_TABLECANVAS& canvas() const {
        return *reinterpret_cast<PZV_TABLECANVAS*>(GetWindowLong(GetDlgItem(pane_.window, kCanvas), 0));
    }
    string termOf(PZV_COLUMNPLACE place) const {
        const auto& table = model_.tables[size_t(place.table)];
        return '{' + std::to_string(table.number) + '.' + kTables[table.known].columns[size_t(place.column)] +
               '}';
    }
    static string columnIn(const string& reference) {
        return reference.substr(reference.find('.') + 1, reference.size() - reference.find('.') - 2);
    }

    void addTable() {
        if (model_.tables.size() > 3) return;
        const int known = round_.below(int(std::size(kTables)));
        chooseTable(known);
        model_.tables.push_back({++lastNumber_, known});
        done_ = kTables[known].name;
        learnNames();
        takeNewLines();
    }
    void chooseTable(int known) const {
        const auto row = std::ranges::find(listed_, kTables[known].name) - listed_.begin();
        SendDlgItemMessage(pane_.window, sql_select::kTables, LB_SETCURSEL, WPARAM(row), 0);
        Press(pane_.window, kAddTable);
    }
    void takeNewLines() {
        const int own = int(model_.tables.size()) - 1;
        for (const PZV_TABLELINE& line : canvas().lines())
            if (std::max(line.from.table, line.to.table) == own) takeNewLine(line);
        checkKeys(own);
        checkKept();
    }
    // A person without a town stays when the towns come.
    void checkKept() {
        const auto& [number, known, keeps, lines] = model_.tables.back();
        if (lines.size() != 1 || keeps) return;
        const string id = '{' + std::to_string(number) + ".id}";
        if (lines[0].to == id) round_.differs("rows that belong to none are lost", done_);
    }
    void takeNewLine(const PZV_TABLELINE& line) {
        const auto isKey = [&](const Key& key, PZV_COLUMNPLACE from, PZV_COLUMNPLACE to) {
            return model_.tables[size_t(from.table)].known == key.table &&
                   columnIn(termOf(from)) == key.column &&
                   model_.tables[size_t(to.table)].known == key.target && columnIn(termOf(to)) == "id";
        };
        if (std::ranges::none_of(kKeys, [&](const Key& key) {
                return isKey(key, line.from, line.to) || isKey(key, line.to, line.from);
            }))
            round_.differs("joined by no key", termOf(line.from) + termOf(line.to));
        model_.tables.back().lines.push_back({termOf(line.from), line.comparison, termOf(line.to)});
        model_.tables.back().keeps = line.keepsFrom ? 1 : line.keepsTo ? 2 : 0;
    }
    // A new table belongs to another one by a key, and to a second one by another key.
    void checkKeys(int own) {
        const auto& tables = model_.tables;
        const bool isRelated = std::ranges::any_of(kKeys, [&](const Key& key) {
            return std::any_of(tables.begin(), tables.begin() + own, [&](const auto& other) {
                return (key.table == other.known && key.target == tables.back().known) ||
                       (key.target == other.known && key.table == tables.back().known);
            });
        });
        if (isRelated && tables.back().lines.empty()) round_.differs("isn't joined", done_);
        std::map<string, int> uses;
        for (const auto& table : tables)
            for (const auto& line : table.lines) ++uses[line.from], ++uses[line.to];
        for (const auto& table : tables) {
            const string begin = '{' + std::to_string(table.number);
            if (table.known == 3 && uses[begin + ".one_id}"] > 1 && !uses[begin + ".two_id}"] &&
                !hasOwnLines_)
                round_.differs("a second key isn't used", done_);
        }
    }

    void join() {
        if (model_.tables.size() < 2) return;
        PZV_COLUMNPLACE from, to;
        do from = randomPlace(), to = randomPlace();
        while (from.table == to.table);
        canvas().events.join(from, to);
        hasOwnLines_ = true;
        if (from.table > to.table) std::swap(from, to);
        model_.tables[size_t(to.table)].lines.push_back({termOf(from), "=", termOf(to)});
        done_ = termOf(from) + " with " + termOf(to);
    }
    PZV_COLUMNPLACE randomPlace() {
        PZV_COLUMNPLACE place;
        do {
            place.table = round_.below(int(model_.tables.size()));
            place.column =
                round_.below(int(kTables[model_.tables[size_t(place.table)].known].columns.size()));
        } while (isText(columnIn(termOf(place))));
        return place;
    }

    // A line of the model as it stands in the model.
    struct Chosen {
        int number = -1;
        Model::Table* table = nullptr;
        size_t at = 0;
        bool isForward = true;
    };
    Chosen randomLine() {
        const auto& lines = canvas().lines();
        if (lines.empty()) return {};
        const int number = round_.below(int(lines.size()));
        const PZV_TABLELINE& line = lines[size_t(number)];
        const bool isForward = line.to.table > line.from.table;
        auto& table = model_.tables[size_t(std::max(line.from.table, line.to.table))];
        const string from = termOf(line.from), to = termOf(line.to);
        vector<size_t> found;
        for (size_t i = 0; i < table.lines.size(); ++i)
            if (table.lines[i].from == from && table.lines[i].to == to) found.push_back(i);
        if (found.empty()) round_.differs("a line that nobody drew", from + " " + to);
        if (found.size() != 1) return {};
        return {number, &table, found[0], isForward};
    }
    void changeLine() {
        const Chosen line = randomLine();
        if (!line.table) return;
        const int comparison = round_.onceIn(4) ? round_.below(int(std::size(kComparisons))) : 0;
        const int kept = round_.below(dialect_.kind == KX_DBDIALECT::MYSQL ? 3 : 4);
        During(
            [&] {
                canvas().events.openLine(line.number);
                return 0;
            },
            [&](HWND dialog) {
                SetFocus(GetDlgItem(dialog, kComparison));
                KeyPress(VK_HOME);
                for (int i = 0; i < comparison; ++i) KeyPress(VK_DOWN);
                Press(dialog, kMatching + kept);
                Press(dialog, IDOK);
            });
        line.table->lines[line.at].comparison = kComparisons[comparison];
        line.table->keeps = line.isForward || kept == 0 || kept == 3 ? kept : 3 - kept;
        done_ = line.table->lines[line.at].from + ' ' + kComparisons[comparison] + ' ' +
                line.table->lines[line.at].to + " keeps " + std::to_string(kept);
    }
    void removeLine() {
        const Chosen line = randomLine();
        if (!line.table) return;
        canvas().events.removeLine(line.number);
        done_ = line.table->lines[line.at].from + line.table->lines[line.at].to;
        line.table->lines.erase(line.table->lines.begin() + std::ptrdiff_t(line.at));
        if (line.table->lines.empty()) line.table->keeps = 0;
    }
    void removeTable() {
        if (model_.tables.size() < 2) return;
        const int at = round_.below(int(model_.tables.size()));
        const string begin = '{' + std::to_string(model_.tables[size_t(at)].number) + '.';
        const auto names = [&](const string& term) { return holds(term, begin); };
        if (std::ranges::all_of(model_.columns, names, &Model::Column::term)) return;
        canvas().events.removeTable(at);
        hasOwnLines_ = true;  // those that are left were drawn beside the ones that went
        done_ = begin;
        for (auto& table : model_.tables) {
            std::erase_if(table.lines, [&](const auto& line) { return names(line.from) || names(line.to); });
            if (table.lines.empty()) table.keeps = 0;
        }
        for (auto* conditions : {&model_.where, &model_.having})
            for (size_t i = conditions->size(); i > 0; --i)
                if (names((*conditions)[i - 1].left)) remove(*conditions, i - 1);
        std::erase_if(model_.columns, [&](const auto& column) { return names(column.term); });
        std::erase_if(model_.group, names);
        std::erase_if(model_.order, [&](const auto& order) { return names(order.term); });
        model_.tables.erase(model_.tables.begin() + at);
        learnNames();
    }
    // Those that stood in different parts of an OR go on doing so.
    static void remove(vector<Model::Condition>& conditions, size_t at) {
        if (at + 1 < conditions.size()) conditions[at + 1].isOr |= conditions[at].isOr;
        conditions.erase(conditions.begin() + std::ptrdiff_t(at));
        if (!conditions.empty()) conditions[0].isOr = false;
    }

    // ---- Steps in the grids ----
    HWND turnTo(Tab tab) const {
        SendDlgItemMessage(pane_.window, kTabs, TCM_SETCURSEL, WPARAM(tab), 0);
        const NMHDR notice{GetDlgItem(pane_.window, kTabs), kTabs, TCN_SELCHANGE};
        SendMessage(pane_.window, WM_NOTIFY, kTabs, reinterpret_cast<LPARAM>(&notice));
        return GetDlgItem(pane_.window, sql_select::kGrids + int(tab));
    }
    static void type(HWND grid, size_t row, int column, const string& text) {
        SetFocus(grid);
        zveSetCurrentCell(grid, long(row), column);
        KeyPress('A', MK_CONTROL);
        TypeText(text);
        KeyPress(VK_TAB);
    }
    // Moves or removes a row, in the model too. Answers the button; 0: there is no such row.
    int press(Tab tab, size_t count, size_t& row) {
        if (count == 0) return 0;
        row = size_t(round_.below(int(count)));
        const int button = kUp + round_.below(3);
        const bool isAtEnd = (button == kUp && row == 0) || (button == kDown && row + 1 == count);
        if (isAtEnd) return 0;
        const HWND grid = turnTo(tab);
        SetFocus(grid);
        zveSetCurrentCell(grid, long(row) + 1, 1);
        Press(pane_.window, button);
        done_ = std::to_string(row + 1) + (button == kUp ? " up" : button == kDown ? " down" : " away");
        return button;
    }
    template <class Rows>
    void move(Tab tab, Rows& rows) {
        size_t row = 0;
        const int button = press(tab, rows.size(), row);
        if (button == kDelete) rows.erase(rows.begin() + std::ptrdiff_t(row));
        if (button == kUp) std::swap(rows[row], rows[row - 1]);
        if (button == kDown) std::swap(rows[row], rows[row + 1]);
    }

    void check() {
        const PZV_COLUMNPLACE place = randomPlace();
        const string term = termOf(place);
        if (std::ranges::all_of(model_.columns, [&](const auto& column) { return column.term == term; }))
            return;
        canvas().events.check(place);
        done_ = term;
        if (!std::erase_if(model_.columns, [&](const auto& column) { return column.term == term; }))
            model_.columns.push_back({term});
    }
    void addColumn() {
        const string term = model_.group.empty() ? randomTerm() : randomTotal();
        type(turnTo(kColumns), model_.columns.size() + 1, 1, done_ = written(term));
        model_.columns.push_back({term});
    }
    // What is sorted or grouped by it may mean the column, or what stood there.
    void editColumn() {
        if (model_.columns.empty()) return;
        auto& column = model_.columns[size_t(round_.below(int(model_.columns.size())))];
        const bool isUsed = std::ranges::count(model_.order, column.term, &Model::Order::term) ||
                            std::ranges::count(model_.group, column.term);
        if (isUsed || !column.alias.empty()) return;
        column.term = model_.group.empty() ? randomTerm() : randomTotal();
        done_ = written(column.term);
        type(turnTo(kColumns), size_t(&column - model_.columns.data()) + 1, 1, done_);
    }
    void nameColumn() {
        if (model_.columns.empty()) return;
        auto& column = model_.columns[size_t(round_.below(int(model_.columns.size())))];
        const char* const names[] = {"total", "kind", "Full name", "group", "x", "town_id"};
        const string name = round_.oneOf(names);
        if (std::ranges::count(model_.columns, name, &Model::Column::alias)) return;
        type(turnTo(kColumns), size_t(&column - model_.columns.data()) + 1, 2, name);
        column.alias = name;
        done_ = column.term + " is " + name;
    }
    void moveColumn() {
        if (model_.columns.size() > 1) move(kColumns, model_.columns);
    }

    // Whether each condition has a row: those that join tables may stand there, too.
    bool hasRowsOfOwn() const {
        const auto select = read();
        return select && select->where.size() == model_.where.size();
    }
    void addCondition() {
        const bool isHaving = !model_.group.empty() && round_.onceIn(2);
        auto& conditions = isHaving ? model_.having : model_.where;
        if (!isHaving && !hasRowsOfOwn()) return;
        const Model::Condition condition{isHaving ? randomTotal() : randomTerm(), round_.oneOf(kComparisons),
                                         std::to_string(round_.below(4)),
                                         !conditions.empty() && round_.onceIn(2)};
        const HWND grid = turnTo(isHaving ? kHaving : kWhere);
        const size_t row = conditions.size() + 1;
        type(grid, row, 2, written(condition.left));
        type(grid, row, 3, condition.comparison);
        type(grid, row, 4, condition.right);
        if (condition.isOr) type(grid, row, 1, "or");
        conditions.push_back(condition);
        done_ = condition.left + ' ' + condition.comparison + ' ' + condition.right;
    }
    void compareOtherwise() {
        if (model_.where.empty() || !hasRowsOfOwn()) return;
        auto& condition = model_.where[size_t(round_.below(int(model_.where.size())))];
        const Compared& with = round_.oneOf(kCompared);
        const HWND grid = turnTo(kWhere);
        const size_t row = size_t(&condition - model_.where.data()) + 1;
        type(grid, row, 3, with.comparison);
        if (*with.typed) type(grid, row, 4, with.typed);
        condition.comparison = with.comparison;
        condition.right = with.written;
        done_ = condition.left + ' ' + with.comparison + ' ' + with.typed;
    }
    void editCondition() {
        if (model_.where.empty() || !hasRowsOfOwn()) return;
        auto& condition = model_.where[size_t(round_.below(int(model_.where.size())))];
        if (!std::ranges::count(kComparisons, condition.comparison)) return;
        const bool isExpression = holds(condition.right, "+");
        condition.right = (isExpression ? "1 + " : "") + std::to_string(round_.below(4));
        type(turnTo(kWhere), size_t(&condition - model_.where.data()) + 1, 4, condition.right);
        done_ = condition.left + " to " + condition.right;
    }
    void moveCondition() {
        if (!hasRowsOfOwn()) return;
        auto& conditions = model_.where;
        size_t row = 0;
        const int button = press(kWhere, conditions.size(), row);
        if (button == kDelete) return remove(conditions, row);
        if (!button) return;
        auto &one = conditions[row], &other = conditions[button == kUp ? row - 1 : row + 1];
        std::swap(one, other);
        std::swap(one.isOr, other.isOr);
    }

    void sort() {
        if (model_.order.size() > 2) return;
        const auto& column =
            model_.columns.empty() ? Model::Column{randomTerm()} : round_.oneOf(model_.columns);
        const bool isNamed = !column.alias.empty();
        const string term = isNamed || round_.onceIn(2) ? column.term : randomTerm();
        if (!holds(term, "{") && !isNamed) return;
        const string text = isNamed ? base_.quoted(column.alias) : written(term);
        const HWND grid = turnTo(kOrder);
        const size_t row = model_.order.size() + 1;
        const bool isDescending = round_.onceIn(2);
        type(grid, row, 1, text);
        if (isDescending) type(grid, row, 2, "Descending");
        model_.order.push_back({term, isDescending});
        done_ = text;
    }
    void moveSort() { move(kOrder, model_.order); }
    void group() {
        if (model_.columns.empty() || model_.group.size() > 2) return;
        const string term = round_.oneOf(model_.columns).term;
        if (isTotal(term) || std::ranges::count(model_.group, term)) return;
        type(turnTo(kGroup), model_.group.size() + 1, 1, done_ = written(term));
        model_.group.push_back(term);
    }
    void distinct() {
        turnTo(kColumns);
        Press(pane_.window, kDistinct);
        model_.isDistinct = !model_.isDistinct;
        done_ = model_.isDistinct ? "yes" : "no";
    }

    Round& round_;
    Base& base_;
    const KX_DBDIALECT dialect_;
    HWND owner_ = nullptr;
    PZV_SELECTPANE pane_;
    vector<string> listed_;
    Model model_;
    std::map<int, string> names_;
    int lastNumber_ = 2;
    bool hasOwnLines_ = false;
    string done_;
};

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    const MessageBoxAnswers boxes([&](const ShownMessageBox& box) {
        round.differs("a message", box.text);
        return IDOK;
    });
    try {
        Base base(round);
        Composer composer(round, base);
        round.next();
        composer.begin();
        for (int step = 0; step < 12 && !round.hasDifference(); ++step)
            if (round.next()) composer.change();
    } catch (const std::exception& thrown) {
        round.differs("doesn't go on", thrown.what());
    }
    return round.hasDifference();
}
