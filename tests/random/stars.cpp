// Changes the tables that objects read by a star; what shows under each heading is held against a model.
#include "newobject/newobject.h"
#include "place.h"
#include "win32/testing_dialogs.h"

const char* const kNames[] = {"id", "name", "total", "tax", "city", "note"};
const char* const kReads[] = {
    "SELECT * FROM kx_one",
    "SELECT * FROM kx_one, kx_two",
    "SELECT kx_two.*, kx_one.* FROM kx_one, kx_two",
    "SELECT o.*, 7 AS seven FROM kx_one o",
    "SELECT o.id AS first, t.*, o.* FROM kx_one o JOIN kx_two t ON 1 = 1 ORDER BY o.id",
    "SELECT * FROM (SELECT * FROM kx_two) t WHERE 1 = 1",
};

// Each column has one value of its own.
struct Column {
    string table, name, value;
    bool operator==(const Column&) const = default;
};

class Tables {
  public:
    Tables(Round& round, const Place& place) : round_(round) {
        place.connect(db);
        for (const char* table : {"kx_one", "kx_two"}) {
            Place::run(db, string("DROP TABLE IF EXISTS ") + table);
            Place::run(db, string("CREATE TABLE ") + table + " (id int)");
            columns.push_back({table, "id", newValue()});
            Place::run(db, string("INSERT INTO ") + table + " VALUES (" + columns.back().value + ")");
        }
        for (int more = 5; more > 0; --more) add();
    }

    void change() {
        using Change = void (Tables::*)();
        constexpr Change changes[] = {&Tables::add, &Tables::add, &Tables::drop, &Tables::rename};
        (this->*round_.oneOf(changes))();
    }
    const Column* called(const string& table, const string& name) const {
        const auto found = std::ranges::find_if(
            columns, [&](const Column& each) { return each.table == table && each.name == name; });
        return found == columns.end() ? nullptr : &*found;
    }

    KX_TRANSACTION db;
    vector<Column> columns;

  private:
    string newValue() { return std::to_string(++last_); }
    void add() {
        const Column column{round_.onceIn(2) ? "kx_one" : "kx_two", round_.oneOf(kNames), newValue()};
        if (called(column.table, column.name)) return;
        run(column, "ADD " + column.name + " int DEFAULT " + column.value);
        columns.push_back(column);
    }
    // What SELECTs name stays.
    Column* randomColumn() {
        Column& column = columns[size_t(round_.below(int(columns.size())))];
        return column.name == "id" ? nullptr : &column;
    }
    void drop() {
        const Column* const column = randomColumn();
        if (!column) return;
        run(*column, "DROP COLUMN " + column->name);
        columns.erase(columns.begin() + (column - columns.data()));
    }
    void rename() {
        Column* const column = randomColumn();
        const string name = round_.oneOf(kNames);
        if (!column || called(column->table, name)) return;
        run(*column, "RENAME COLUMN " + column->name + " TO " + name);
        column->name = name;
    }
    void run(const Column& column, const string& change) {
        const string sql = "ALTER TABLE " + column.table + ' ' + change;
        round_.tell(sql);
        Place::run(db, sql);
    }

    Round& round_;
    int last_ = 10;
};

class Object {
  public:
    Object(Round& round, Tables& tables) : round_(round), tables_(tables) {
        const string sql = round.oneOf(kReads);
        string error;
        source_ = zveSyntaxFromSQL(tables.db, sql, {}, "style(type=tabular)", error);
        if (source_.empty()) throw std::runtime_error(error);
        for (const string& value : shown().values) {
            const auto made = std::ranges::find(tables.columns, value, &Column::value);
            made_.push_back(made == tables.columns.end() ? Column{{}, {}, value} : *made);
        }
        round.tell(sql);
    }

    void compare() {
        const auto isThere = [&](const Column& column) {
            return column.table.empty() || tables_.called(column.table, column.name);
        };
        const auto [values, refusal] = shown();
        const bool areAllThere = std::ranges::all_of(made_, isThere);
        if (!refusal.empty() && areAllThere) return round_.differs("refused", refusal);
        if (refusal.empty() && !areAllThere) return round_.differs("not refused", source_);
        for (size_t i = 0; i < values.size(); ++i) {
            const Column* const now = tables_.called(made_[i].table, made_[i].name);
            const string& wanted = now ? now->value : made_[i].value;
            if (values[i] != wanted)
                round_.differs("another column's value",
                               made_[i].table + '.' + made_[i].name + ": " + values[i] + " for " + wanted);
        }
    }

  private:
    struct Row {
        vector<string> values;
        string refusal;
    };
    Row shown() {
        const Shown running(source_, tables_.db);
        if (running.retrieve() != 1) return {{}, zveLastMessage(running.control)};
        Row row;
        for (int column = 1; zveGetColumnType(running.control, column); ++column)
            row.values.push_back(running.text(1, column));
        return row;
    }

    Round& round_;
    Tables& tables_;
    string source_;
    vector<Column> made_;
};

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    const MessageBoxAnswers boxes;
    try {
        const Place place(round);
        round.next();
        Tables tables(round, place);
        Object object(round, tables);
        for (int step = 0; step < 10 && !round.hasDifference(); ++step)
            if (round.next()) {
                tables.change();
                object.compare();
            }
    } catch (const std::exception& thrown) {
        round.differs("doesn't go on", thrown.what());
    }
    return round.hasDifference();
}
