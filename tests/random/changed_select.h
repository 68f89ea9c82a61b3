// A SELECT that somebody changes at random, and which of its columns are still the same ones.
#pragma once

#include <map>
#include <regex>

#include "ascii/ascii.h"
#include "database/select.h"
#include "engine/property/table.h"
#include "round.h"

inline const std::map<string, vector<string>> kTables = {
    {"employee",
     {"emp_id", "emp_name", "status", "salary", "dept_id", "hire_date", "sex", "photo_file", "notes"}},
    {"department", {"dept_id", "dept_name", "manager_id", "location"}},
    {"customer", {"customer_id", "customer_name", "city", "country", "phone"}},
    {"product", {"product_id", "product_name", "category", "unit_price"}},
    {"sales_order", {"order_id", "customer_id", "order_date", "emp_id", "status"}},
    {"sales_order_item", {"order_id", "line_no", "product_id", "quantity", "unit_price"}}};

inline string lower(string text) {
    std::ranges::transform(text, text.begin(), ascii::toLower);
    return text;
}
inline bool isPlain(const string& expression) {
    return std::regex_match(expression, std::regex("\\w+(\\.\\w+)?"));
}
inline string lastName(const string& expression) {
    return lower(expression.substr(expression.rfind('.') + 1));
}

// What a person turned over in the update settings of a column. It holds while the same table has it.
struct Chosen {
    int number = 0;
    zve::PropertyId flag = "update";
};

// The SELECT that an object shall have. A column keeps its number through all changes.
struct Model {
    KX_SELECT select;
    vector<int> numbers{};
    Chosen chosen{};
    string usual{};  // how a new object on it is saved, but for that
};

// How somebody else writes the same.
struct Wording {
    const char *usual, *other;
    bool isMariaDbs = false;
};
const Wording kWordings[] = {
    {"SELECT", "select"},
    {", ", "\r\n   , "},
    {"^SELECT", "/* note */ SELECT"},
    {"\nFROM ", "\nFROM /* all of */ "},
    {"(\nFROM \\w+ \\w+)", "$1 -- note\n"},
    {"\n  JOIN (\\w+ \\w+) ON \\w+\\.(\\w+) = \\w+\\.\\2(?=\n|$)", "\n  JOIN $1 USING ($2)"},
    {"\n  JOIN (\\w+ \\w+) ON \\w+\\.(\\w+) = \\w+\\.\\2(?=\n|$)", "\n  NATURAL JOIN $1"},
    {"\nFROM (\\w+ \\w+\n  JOIN [^\n]+)", "\nFROM ($1)"},
    {"\nFROM (\\w+) (\\w+)(?=\n|$)", "\nFROM (SELECT * FROM $1) $2"},
    {"^SELECT", "SELECT STRAIGHT_JOIN", true},
    {"\n  JOIN", "\n  STRAIGHT_JOIN", true}};

// Several changes that are applied at once.
class Draft {
  public:
    Draft(Round& round, const Model& from, std::set<string> names)
        : model(from), round_(round), before_(from.select), names_(std::move(names)) {}

    void change() {
        using Change = void (Draft::*)();
        constexpr Change changes[] = {&Draft::reorder,      &Draft::remove,    &Draft::add,
                                      &Draft::rename,       &Draft::wrap,      &Draft::renameTable,
                                      &Draft::addCondition, &Draft::joinTable, &Draft::makeDistinct,
                                      &Draft::replaceTable};
        (this->*round_.oneOf(changes))();
    }
    string text(bool isMariaDb) {
        string text = kxdbWriteSelect(model.select);
        if (round_.onceIn(8) && model.select.order.empty()) return text + " UNION ALL " + text;
        for (int others = round_.below(3); others > 0; --others) {
            const Wording& wording = round_.oneOf(kWordings);
            if (isMariaDb || !wording.isMariaDbs)
                text = std::regex_replace(text, std::regex(wording.usual), wording.other);
        }
        return text;
    }

    Model model;

  private:
    // A column that changes twice at once has no truth that could be known.
    KX_SELECT::Column* untouched() {
        const int at = round_.below(int(columns().size()));
        return touched_.insert(model.numbers[at]).second ? &columns()[at] : nullptr;
    }
    vector<KX_SELECT::Column>& columns() { return model.select.columns; }
    string newName() { return "n" + std::to_string(++lastNumber); }

    void reorder() {
        vector<size_t> order(columns().size());
        for (size_t at = 0; at < order.size(); ++at) order[at] = at;
        round_.shuffle(order);
        const Model was = model;
        for (size_t at = 0; at < order.size(); ++at) {
            columns()[at] = was.select.columns[order[at]];
            model.numbers[at] = was.numbers[order[at]];
        }
    }
    void remove() {
        if (columns().size() < 2) return;
        const int at = round_.below(int(columns().size()));
        const bool isMade = !isPlain(columns()[at].expression);
        if (touched_.contains(model.numbers[at]) || (isMade && addsExpression_)) return;
        removesExpression_ |= isMade;
        columns().erase(columns().begin() + at);
        model.numbers.erase(model.numbers.begin() + at);
    }
    void add() {
        const KX_SELECT::Table& table = round_.oneOf(model.select.tables);
        const auto known = kTables.find(lower(table.name));
        if (known == kTables.end()) return;
        const string name = round_.oneOf(known->second);
        const auto isMade = [&](const auto& column) {
            return lower(column.expression).find(name) != string::npos;
        };
        if (std::ranges::any_of(before_.columns, isMade) || std::ranges::any_of(columns(), isMade)) return;
        KX_SELECT::Column column{string(table.shownName()) + "." + name};
        const bool isComputed = round_.onceIn(3) && !removesExpression_;
        addsExpression_ |= isComputed;
        if (isComputed) column.expression = "coalesce(" + column.expression + ", NULL)";
        if (isComputed || !names_.insert(name).second) column.alias = newName();
        const int at = round_.below(int(columns().size()) + 1);
        columns().insert(columns().begin() + at, column);
        model.numbers.insert(model.numbers.begin() + at, ++lastNumber);
        touched_.insert(lastNumber);
    }
    void rename() {
        if (KX_SELECT::Column* column = untouched()) column->alias = newName();
    }
    void wrap() {
        KX_SELECT::Column* column = untouched();
        if (column && !column->alias.empty() && column->expression.size() < 100)
            column->expression = "coalesce(" + column->expression + ", " + column->expression + ")";
    }
    KX_SELECT::Table& randomTable() {
        return model.select.tables[round_.below(int(model.select.tables.size()))];
    }
    void renameTable() {
        KX_SELECT::Table& table = randomTable();
        const string was(table.shownName());
        table.alias = newName();
        follow(table, was);
    }
    void follow(const KX_SELECT::Table& table, const string& shownBefore) {
        KX_SELECT& select = model.select;
        const std::regex was("\\b" + shownBefore + "\\.");
        const string now = string(table.shownName()) + '.';
        const auto follow = [&](string& text) { text = std::regex_replace(text, was, now); };
        const auto followAll = [&](auto& conditions) {
            for (auto& condition : conditions) follow(condition.left), follow(condition.right);
        };
        for (auto& column : columns()) follow(column.expression);
        for (auto& joined : select.tables) followAll(joined.on);
        for (auto& column : select.order) follow(column.expression);
        for (auto& expression : select.group) follow(expression);
        followAll(select.where);
        followAll(select.having);
    }
    static bool namesOnly(const string& text, const std::regex& column, const vector<string>& known) {
        for (std::sregex_iterator found(text.begin(), text.end(), column), end; found != end; ++found)
            if (std::ranges::find(known, lower((*found)[1])) == known.end()) return false;
        return true;
    }
    // Another table takes the place of one. Its columns are others, also those that are called alike, unless
    // the statement calls them so.
    void replaceTable() {
        KX_SELECT::Table& table = randomTable();
        const auto& [name, known] = round_.oneOf(kTables);
        const auto former = kTables.find(lower(table.name));
        const string shown(table.shownName());
        // Beside the same table nobody could say which column became which.
        const auto isThere = [&](const auto& other) {
            return lower(other.name) == name || other.shownName() == name;
        };
        if (former == kTables.end() || !touched_.empty() || std::ranges::any_of(model.select.tables, isThere))
            return;
        Model next = model;
        next.select.columns.clear(), next.numbers.clear();
        const std::regex ofTable("\\b" + shown + "\\.(\\w+)");
        const auto has = [&](const string& text) { return namesOnly(text, ofTable, known); };
        for (size_t at = 0; at < columns().size(); ++at) {
            const KX_SELECT::Column& column = columns()[at];
            const bool isOther = std::regex_search(column.expression, ofTable) && column.alias.empty();
            if (!has(column.expression) || (isOther && !isPlain(column.expression))) continue;
            next.select.columns.push_back(column);
            next.numbers.push_back(isOther ? ++lastNumber : model.numbers[at]);
        }
        if (next.numbers.empty()) {
            next.select.columns.push_back({shown + '.' + known[0]});
            next.numbers.push_back(++lastNumber);
        }
        // What else the statement says must hold for both.
        const string text = kxdbWriteSelect(next.select);
        string names;
        for (const string& column : former->second) names += (names.empty() ? "" : "|") + column;
        if (!has(text) || std::regex_search(text, std::regex("(^|[^.\\w])(" + names + ")\\b(?!\\.)"))) return;
        const auto at = size_t(&table - model.select.tables.data());
        removesExpression_ = true;
        model = std::move(next);
        model.select.tables[at].name = name;
        follow(model.select.tables[at], shown);
        touched_.insert(model.numbers.begin(), model.numbers.end());
    }
    void addCondition() { model.select.where.push_back({"1", "<", "2"}); }
    void makeDistinct() { model.select.isDistinct = !model.select.isDistinct; }
    void joinTable() {
        vector<KX_SELECT::Table>& tables = model.select.tables;
        const auto isQualified = [](auto& column) { return column.expression.find('.') != string::npos; };
        if (tables.size() > 2 || !std::ranges::all_of(columns(), isQualified)) return;
        const auto [name, row] = round_.oneOf(
            std::map<string, string>{{"department", "100"}, {"customer", "1001"}, {"product", "1"}});
        KX_SELECT::Table table{name, newName()};
        table.isJoined = true;
        table.on = {{table.alias + "." + kTables.at(name)[0], "=", row}};
        tables.push_back(table);
    }

    Round& round_;
    const KX_SELECT before_;
    std::set<string> names_;
    std::set<int> touched_;
    // One that comes while another one goes takes its place.
    bool addsExpression_ = false, removesExpression_ = false;

  public:
    inline static int lastNumber = 100;
};
