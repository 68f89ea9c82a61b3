// Procedures that random objects read and save their rows with.
#pragma once

#include <array>
#include <map>

#include "control/control.h"
#include "dialogs/datasource/described_columns.h"
#include "engine/object/column_type.h"
#include "engine/source/writer.h"
#include "newobject/newobject.h"
#include "place.h"

// People between two numbers, by a procedure that is declared anew each time.
class People {
  public:
    People(Round& round, const Place& place, KX_TRANSACTION& db) : round_(round), place_(place), db_(db) {
        change();
    }

    void change() {
        round_.shuffle(columns_);
        round_.shuffle(arguments_);
        count_ = 2 + round_.below(3);
        const bool isPostgres = place_.isPostgres();
        string items, results, arguments;
        for (int at = 0; at < count_; ++at) {
            items += (at ? ", e." : "e.") + columns_[at].first;
            results += (at ? ", " : "") + columns_[at].first + " " + columns_[at].second;
        }
        for (const string& argument : arguments_)
            arguments += (arguments.empty() ? "" : ", ") + argument + " int";
        const string read =
            "SELECT " + items + " FROM employee e WHERE e.emp_id BETWEEN first_id AND last_id";
        Place::run(db_,
                   isPostgres ? "DROP ROUTINE IF EXISTS kx_people" : "DROP PROCEDURE IF EXISTS kx_people");
        Place::run(db_, isPostgres ? "CREATE FUNCTION kx_people(" + arguments + ") RETURNS TABLE (" +
                                         results + ") LANGUAGE sql AS $$ " + read + " $$"
                                   : "CREATE PROCEDURE kx_people(" + arguments + ") " + read);
        round_.shuffle(arguments_);
        limits_ = {{"first_id", 1 + round_.below(20)}, {"last_id", 10 + round_.below(30)}};
        round_.tell("kx_people(" + arguments + ") gives " + results + ", called by " + call());
    }
    string call() const {
        string text;
        for (const string& argument : arguments_)
            text += (text.empty() ? "1 execute kx_people;1 " : ", ") + argument + " = " +
                    std::to_string(limits_.at(argument));
        return text;
    }
    string select() const {
        string items;
        for (int at = 0; at < count_; ++at) items += (at ? ", " : "") + columns_[at].first;
        return "SELECT " + items + " FROM employee WHERE emp_id BETWEEN " +
               std::to_string(limits_.at("first_id")) + " AND " + std::to_string(limits_.at("last_id"));
    }
    // What a person would describe where the server doesn't tell.
    vector<ZVE_NEWCOLUMN> columns() const {
        vector<ZVE_NEWCOLUMN> described;
        for (int at = 0; at < count_; ++at) {
            const string& name = columns_[at].first;
            const zve::Type type = name == "emp_name" ? zve::Type::String
                                   : name == "salary" ? zve::Type::Decimal
                                                      : zve::Type::Long;
            described.push_back({name, std::uint8_t(type), 50, 2});
        }
        return described;
    }
    PZV_RESULTSET resultSet(const zve::Object& object) const {
        PZV_RESULTSET result{{}, call(), {}};
        for (const ZVE_NEWCOLUMN& column : columns()) {
            int former = 0;
            for (int place = 1; const zve::Element* each = object.tableColumn(place); ++place)
                if (each->value("name") == column.name) former = place;
            result.columns.push_back({column, former});
        }
        return result;
    }

  private:
    Round& round_;
    const Place& place_;
    KX_TRANSACTION& db_;
    vector<std::pair<string, string>> columns_ = {
        {"emp_id", "int"}, {"emp_name", "varchar"}, {"salary", "decimal"}, {"dept_id", "int"}};
    vector<string> arguments_ = {"first_id", "last_id"};
    std::map<string, int> limits_;
    int count_ = 0;
};

// Rows that only procedures save. These are declared anew each time, with their arguments in another order.
class Staff {
  public:
    static constexpr const char* kSelect = "SELECT kx_staff.id, kx_staff.name, kx_staff.pay FROM kx_staff";

    Staff(Round& round, const Place& place, KX_TRANSACTION& db) : round_(round), place_(place), db_(db) {
        Place::run(db, "DROP TABLE IF EXISTS kx_staff");
        Place::run(db, "CREATE TABLE kx_staff (id int PRIMARY KEY, name varchar(40), pay int)");
        for (int id = 1; id <= 5; ++id) {
            rows_[id] = {"N" + std::to_string(id), 10 * id};
            Place::run(db, "INSERT INTO kx_staff VALUES (?, ?, ?)",
                       {std::int64_t{id}, rows_[id].name, std::int64_t{rows_[id].pay}});
        }
    }
    string withMethods(zve::Object object) const {
        zve::Element& table = object.need(zve::Section::TABLE);
        for (const Procedure& procedure : kProcedures) {
            const string method = string(procedure.action) + ".method";
            vector<int> arguments = procedure.arguments;
            round_.shuffle(arguments);
            string list;
            for (const int at : arguments)
                list += (list.empty() ? "(\"" : ",(\"") + string(kArguments[at].name) + "\"," +
                        kArguments[at].takes + ')';
            table.set(zve::findProperty(method + ".type"), "SP");
            table.set(zve::findProperty(method), string(procedure.name) + ";1");
            table.set(zve::findProperty(method + ".arguments"), '(' + list + ')');
        }
        return zve::writeObject(object);
    }

    // Changes a row of the object, whose columns for id, name and pay are called so; no name: it hasn't that
    // column any more.
    void save(const zve::Object& object, const std::array<string, 3>& names, KX_TRANSACTION& rows) {
        if (std::ranges::all_of(names, &string::empty)) return;
        declare();
        const Shown shown(zve::writeObject(object), rows);
        const long count = shown.retrieve();
        if (count < 1) return round_.differs("no staff is read", zveLastMessage(shown.control));
        std::array<int, 3> columns{};
        for (size_t at = 0; at < names.size(); ++at)
            columns[at] = names[at].empty() ? 0 : zveFindColumnRef(shown.control, names[at]);
        const Procedure& procedure = round_.oneOf(kProcedures);
        const bool adds = procedure.action == string("insert");
        const long row = adds ? shown.send(ZVEM_INSERT_ROW, 0) : 1 + round_.below(int(count));
        const int former = columns[0] && !adds ? std::atoi(shown.text(row, columns[0]).c_str()) : 0;
        const bool hasOthers = columns[1] || columns[2];
        const int id = adds || !hasOthers || round_.onceIn(2) ? ++lastId_ : former;
        const Person typed{"N" + std::to_string(++lastId_), 10 * lastId_};
        const string texts[] = {std::to_string(id), typed.name, std::to_string(typed.pay)};
        for (size_t at = 0; at < columns.size(); ++at)
            if (columns[at]) zveSetItemString(shown.control, row, columns[at], texts[at].c_str());
        const bool removes = procedure.action == string("delete");
        if (removes) shown.send(ZVEM_DELETE_ROW, row);
        round_.tell(string(procedure.action) + " row " + std::to_string(former) + ", typed " + texts[0] +
                    ' ' + texts[1] + ' ' + texts[2]);

        string missing;
        for (const int at : procedure.arguments)
            if (!columns[size_t(kArguments[at].column)]) missing += string(kArguments[at].name) + ' ';
        if (missing.empty()) {
            rows_.erase(former);
            if (!removes) rows_[id] = {typed.name, typed.pay + 1};
        }
        const bool isSaved = shown.send(ZVEM_UPDATE) == 1;
        const string told = zveLastMessage(shown.control);
        if (isSaved != missing.empty())
            round_.differs(isSaved ? "a procedure is called without a column" : "a procedure isn't called",
                           missing + told);
        if (!isSaved && !missing.empty() && !namesOneOf(told, procedure))
            round_.differs("a missing column isn't named", told + " instead of " + missing);
        checkTable();
    }

  private:
    struct Argument {
        const char *name, *type, *takes;
        int column;
    };
    inline static const Argument kArguments[] = {{"was", "int", "column=(\"id\",orig,in)", 0},
                                                 {"id_", "int", "column=(\"id\",new,in)", 0},
                                                 {"name_", "varchar(40)", "column=(\"name\",new,in)", 1},
                                                 {"pay_", "int", "expression=(\"pay + 1\")", 2}};
    struct Procedure {
        const char *action, *name, *body;
        vector<int> arguments;
    };
    inline static const Procedure kProcedures[] = {
        {"update",
         "kx_change",
         "UPDATE kx_staff SET id = id_, name = name_, pay = pay_ WHERE id = was",
         {0, 1, 2, 3}},
        {"insert", "kx_add", "INSERT INTO kx_staff VALUES (id_, name_, pay_)", {1, 2, 3}},
        {"delete", "kx_remove", "DELETE FROM kx_staff WHERE id = was AND name = name_", {0, 2}}};
    struct Person {
        string name;
        int pay;
        bool operator==(const Person&) const = default;
    };

    void declare() {
        const bool isPostgres = place_.isPostgres();
        for (const Procedure& procedure : kProcedures) {
            vector<int> order = procedure.arguments;
            round_.shuffle(order);
            string arguments;
            for (const int at : order)
                arguments +=
                    (arguments.empty() ? "" : ", ") + string(kArguments[at].name) + ' ' + kArguments[at].type;
            const string head = string(procedure.name) + '(' + arguments + ')';
            Place::run(db_, string("DROP PROCEDURE IF EXISTS ") + procedure.name);
            Place::run(db_, "CREATE PROCEDURE " + head +
                                (isPostgres ? string(" LANGUAGE sql AS $$ ") + procedure.body + " $$"
                                            : ' ' + string(procedure.body)));
            round_.tell(head);
        }
    }
    static bool namesOneOf(const string& told, const Procedure& procedure) {
        return std::ranges::any_of(procedure.arguments, [&](int at) {
            return told.find('"' + string(kArguments[at].name) + '"') != string::npos;
        });
    }
    void checkTable() {
        string is, wanted;
        Place::run(db_, "SELECT id, name, pay FROM kx_staff ORDER BY id");
        for (KX_DBROW row; kxvmDbFetch(db_, row);)
            for (const KX_DBVALUE& value : row) {
                const auto* number = std::get_if<std::int64_t>(&value);
                const auto* text = std::get_if<string>(&value);
                is += (number ? std::to_string(*number) : text ? *text : "null") + ' ';
            }
        for (const auto& [id, person] : rows_)
            wanted += std::to_string(id) + ' ' + person.name + ' ' + std::to_string(person.pay) + ' ';
        if (is != wanted) round_.differs("procedures save something else", is + "instead of " + wanted);
    }

    Round& round_;
    const Place& place_;
    KX_TRANSACTION& db_;
    std::map<int, Person> rows_;
    int lastId_ = 100;
};
