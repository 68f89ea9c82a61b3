// Random rows of one table, and random objects that show them.
#pragma once

#include <map>
#include <regex>

#include "control/control.h"
#include "database/dialect.h"
#include "engine/source/writer.h"
#include "newobject/newobject.h"
#include "round.h"

constexpr const char* kEnd = "FINIS";
constexpr const char* kLong =
    "'A WET WALL, TWO BROKEN WINDOWS, A DOOR WITHOUT ITS KEY, THE CAT OF A NEIGHBOUR WHO WENT AWAY FOR "
    "WEEKS, AND A GARDEN THAT NOBODY HAS CUT SINCE THE SPRING: ONE MORE REASON TO CALL THE OWNER, FINIS'";

struct Column {
    const char *name, *type, *sqlType;
    vector<const char*> values, styles;
};
inline const vector<Column> kColumns = {
    {"label",
     "char(20)",
     "VARCHAR(20)",
     {"'Miller'", "'007'", "'a, b'", "'Straße'", "NULL", "'12.50'", "''", "X'89504E470D0A1A0A00FF'"},
     {"edit.limit=0", "edit.limit=0 edit.case=upper", "edit.limit=0 edit.password=yes",
      "editmask.mask=\"!!!!!!!!!!\""}},
    {"status",
     "char(1)",
     "CHAR(1)",
     {"'O'", "'S'", "'L'", "'x'", "NULL"},
     {"ddlb.limit=0", "edit.limit=0 edit.codetable=yes", "edit.limit=0",
      "checkbox.text=\"Act\" checkbox.on=\"O\" checkbox.off=\"S\"", "ddlb.limit=0 ddlb.allowedit=yes",
      "radiobuttons.columns=3",
      "ddzv.name=kinds ddzv.displaycolumn=label ddzv.datacolumn=status ddzv.limit=0"}},
    {"pieces",
     "long",
     "INTEGER",
     {"0", "3", "1200", "-7", "2.5", "'many'", "NULL"},
     {"edit.limit=0", "format=\"#,##0\"", "format=\"0;(0);none;unknown\"", "editmask.mask=\"###,##0\"",
      "ddzv.name=kinds ddzv.displaycolumn=label ddzv.datacolumn=pieces ddzv.limit=0"}},
    {"price",
     "decimal(2)",
     "DECIMAL(10, 2)",
     {"0", "12.5", "12.345", "'12,50'", "1234.56", "-0.25", "99999.99", "NULL"},
     {"edit.limit=0", "edit.limit=0 edit.format=\"#,##0.00\"", "format=\"#,##0.00\"",
      "format=\"$#,##0.00;[RED]-$#,##0.00\"", "editmask.mask=\"###,##0.00\"", "format=\"0\""}},
    {"rate",
     "number",
     "DOUBLE PRECISION",
     {"0.125", "0.1 + 0.2", "7", "-1.0 / 3", "NULL"},
     {"edit.limit=0", "format=\"0.0%\"", "format=\"0.00\"", "editmask.mask=\"0.000\""}},
    {"day",
     "date",
     "DATE",
     {"'2024-05-12'", "'1999-12-31'", "'2026-12-05'", "'2024-05-12 00:00:00'", "'never'", "NULL"},
     {"edit.limit=0", "format=\"dd.mm.yyyy\"", "format=\"[shortdate]\"", "format=\"d. mmmm yyyy\"",
      "editmask.mask=\"dd.mm.yyyy\"", "editmask.mask=\"dd.mm.yyyy\" editmask.useformat=yes format=\"yyyy\""}},
    {"hour",
     "time",
     "TIME",
     {"'08:15:00'", "'23:59:59'", "NULL"},
     {"edit.limit=0", "format=\"hh:mm\"", "format=\"h:mm am/pm\"", "editmask.mask=\"hh:mm\""}},
    {"moment",
     "datetime",
     "TIMESTAMP NULL",
     {"'2024-05-12 08:15:00'", "'1999-12-31 23:59:59'", "NULL"},
     {"edit.limit=0", "format=\"[shortdate] [time]\"", "format=\"dd.mm.yy hh:mm\""}},
    {"note",
     "char(200)",
     "VARCHAR(200)",
     {"'one two three four five six seven eight nine'", "'A & B <C>'", "'tilde ~ \"quoted\"'", "NULL", kLong},
     {"edit.limit=0 height.autosize=yes", "edit.limit=0 edit.case=lower height.autosize=yes"}}};

// The letter tells what comes of it: a number, a day, a time or a text.
using Expression = std::pair<char, string>;
inline const vector<Expression> kOfRow = {{'n', "price * pieces"},
                                          {'n', "price / 3"},
                                          {'n', "rate * 100"},
                                          {'n', "price / sum(price for all)"},
                                          {'n', "cumulativeSum(price for all)"},
                                          {'n', "cumulativeSum(price for group 1)"},
                                          {'n', "if(isNull(price), 0, price)"},
                                          {'n', "getRow()"},
                                          {'n', "daysAfter(day, date('2027-01-01'))"},
                                          {'d', "relativeDate(day, 30)"},
                                          {'d', "day"},
                                          {'t', "hour"},
                                          {'s', "if(pieces > 3, 'many', 'few')"},
                                          {'s', "'No. ' + id"},
                                          {'s', "'a ' + price"},
                                          {'s', "string(day, 'mmm yyyy')"},
                                          {'s', "string(price, '#,##0.00') + ' €'"},
                                          {'s', "lookupDisplay(status)"},
                                          {'s', "string(moment)"},
                                          {'s', "string(hour) + '|' + day"},
                                          {'s', "if(label = upper(label), 'big', label)"},
                                          {'n', "number(label)"},
                                          {'n', "if(status = 'O', price, -price)"},
                                          {'n', "round(rate, 2)"},
                                          {'n', "mod(id, 2)"},
                                          {'m', "moment"},
                                          {'s', "upper(label) + ' & ' + status"}};
inline const vector<Expression> kOfRows = {
    {'n', "sum(price for all)"},      {'n', "sum(price for group 1)"},      {'n', "count(id for all)"},
    {'n', "avg(pieces for group 1)"}, {'n', "max(rate for all)"},           {'d', "max(day for all)"},
    {'s', "'Rows: ' + rowCount()"},   {'n', "sum(price * pieces for all)"}, {'d', "first(day for group 1)"}};
inline const std::map<char, vector<const char*>> kFormats = {
    {'n', {"[general]", "#,##0.00", "0", "0.0%", "#,##0.00 €", "#,##0.##", "0 Tage"}},
    {'d', {"[general]", "[shortdate]", "dd.mm.yyyy", "mmmm d, yyyy"}},
    {'t', {"[general]", "[time]", "hh:mm"}},
    {'m', {"[general]", "[shortdate] [time]", "yyyy-mm-dd hh:mm"}},
    {'s', {"[general]", "@@@ @@@"}}};
inline const vector<const char*> kProperties = {"",
                                                "",
                                                "visible=\"1~tif(pieces > 3, 1, 0)\"",
                                                "color=\"0~tif(price > 10, 255, 0)\"",
                                                "visible=\"0\"",
                                                "alignment=\"1\"",
                                                "alignment=\"2\"",
                                                "visible=\"1~tif(getRow() = 2, 0, 1)\"",
                                                "font.weight=\"400~tif(isNull(day), 700, 400)\""};
constexpr const char* kBands[] = {"header.1", "trailer.1", "header.2", "trailer.2", "summary", "footer"};
// What stands in lists and within rows.
constexpr const char* kKinds =
    "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=long name=pieces "
    "dbname=\"pieces\") column=(type=char(20) name=label dbname=\"label\") column=(type=char(1) "
    "name=status dbname=\"status\") retrieve=\"SELECT 3 AS pieces, 'three' AS label, 'O' AS status "
    "UNION SELECT 1200, 'very many', 'S'\")\ncolumn(band=detail id=2 x=\"0\" y=\"0\" width=\"90\" "
    "height=\"18\" name=label)\n";
constexpr const char* kInner =
    "release 9;\nzevoform(units=1)\nheader(height=0) summary(height=20) "
    "detail(height=20)\ntable(column=(type=long name=id "
    "dbname=\"id\") column=(type=decimal(2) name=price dbname=\"price\") retrieve=\"SELECT id, price FROM "
    "stock WHERE "
    "status = :wanted ORDER BY id\" arguments=((\"wanted\", string)))\n"
    "compute(band=detail expression=\"'i' + id\" x=\"0\" y=\"2\" width=\"60\" height=\"16\" name=i "
    "font.face=\"Arial\" font.height=\"-8\")\n"
    "column(band=detail id=2 x=\"60\" y=\"2\" width=\"90\" height=\"16\" name=price format=\"#,##0.00\" "
    "font.face=\"Arial\" font.height=\"-8\")\n"
    "compute(band=summary expression=\"sum(price for all)\" format=\"#,##0.00\" x=\"60\" y=\"2\" "
    "width=\"90\" height=\"16\" name=s font.face=\"Arial\" font.height=\"-8\")\n";
constexpr const char* kComposite =
    "release 9;\nzevoform(units=1 processing=5 print.paper.size=9 print.margin.left=20 "
    "print.margin.right=20)\n"
    "detail(height=40 height.autosize=yes)\ntable(column=(type=char(10) name=a))\n"
    "report(band=detail dataobject=\"object\" x=\"0\" y=\"0\" width=\"760\" height=\"40\" border=\"0\" "
    "height.autosize=yes criteria=\"\" trail_footer=yes name=zv_1)\n";
constexpr int kWidth = 130, kGap = 14, kPlaces = 5;

struct Design {
    string source;
    bool isFixed = false;  // nobody types there: a retrieval would bring something else
    bool hidesRepeats = false;
    bool showsAll = false;  // however long a text is
};

inline Design randomObject(Round& round) {
    string table = "column=(type=long update=yes key=yes name=id dbname=\"stock.id\") ", select = "id", cells;
    Design made;
    int id = 1, places = 0, names = 0, room = kPlaces;
    string number;  // a field that others reckon with
    string settings;
    if (round.next() && round.onceIn(5)) {
        round.tell("newspaper columns");
        room = 2;
        settings = " print.columns=2 print.columns.width=340";
    }
    const bool isWebForm = round.next() && round.onceIn(5);
    if (isWebForm) round.tell("a page to type into"), settings += " HTMLZV=yes";
    const auto add = [&](const string& kind, const string& band, int place, const string& what) {
        cells += kind + "(band=" + band + " x=\"" + std::to_string(2 + place * (kWidth + kGap)) +
                 "\" y=\"2\" height=\"16\" width=\"" + std::to_string(place == room ? 30 : kWidth) +
                 "\" border=\"0\" " + what + " font.face=\"Arial\" font.height=\"-8\")\n";
    };
    // Its field is the one that is open.
    add("column", "detail", room, "name=id id=1 tabsequence=1 edit.limit=0");
    const auto compute = [&](const string& band, int place, const Expression& expression) {
        const string name = "c" + std::to_string(++names);
        const string format = round.oneOf(kFormats.at(expression.first)), more = round.oneOf(kProperties);
        round.tell(band + " computes " + expression.second + " as " + format + " " + more);
        add("compute", band, place,
            "name=" + name + " expression=\"" + expression.second + "\" format=\"" + format + "\" " + more);
        return name;
    };
    for (const Column& column : kColumns) {
        const string idText = std::to_string(++id), name = column.name;
        table += "column=(type=" + string(column.type) + " update=yes name=" + name + " dbname=\"stock." +
                 name + "\"" + (name == "status" ? " values=\"On\tO/Idle\tS/Lost\tL/\"" : "") + ") ";
        select += ", " + name;
        if (!round.next() || !round.onceIn(3) || places == room) continue;
        const string style = round.oneOf(column.styles), more = round.oneOf(kProperties);
        round.tell("column " + name + " " + style + " " + more);
        add("text", "header", places, "text=\"" + name + "\"");
        add("column", "detail", places++,
            "name=" + name + " id=" + idText + " tabsequence=" +
                // Browsers show a day in their own way where somebody types it.
                (isWebForm && name == "day" ? "0 " : idText + "0 ") + style + " " + more);
    }
    while (places < room) {
        if (round.next() && round.onceIn(2)) {
            const Expression& expression = round.oneOf(kOfRow);
            const string name = compute("detail", places, expression);
            if (expression.first == 'n') number = name;
        }
        ++places;
    }
    for (const char* const band : kBands)
        for (int place = 0; place < room; place += 2)
            if (!round.next() || !round.onceIn(4)) {
                continue;
            } else if (round.onceIn(3)) {
                const size_t at = size_t(round.below(int(kColumns.size()) - 1));  // without the note
                const string style = round.oneOf(kColumns[at].styles);
                round.tell(string(band) + " has column " + kColumns[at].name + " " + style);
                add("column", band, place,
                    "name=c" + std::to_string(++names) + " id=" + std::to_string(at + 2) + " " + style);
            } else if (!number.empty() && round.onceIn(3)) {
                compute(band, place,
                        {'n', round.oneOf(vector<string>{"sum(" + number + " for all)",
                                                         "avg(" + number + " for group 1)", number})});
            } else {
                compute(band, place, round.oneOf(kOfRows));
            }
    string more;
    if (round.next() && round.onceIn(2)) {
        more = round.oneOf(vector<const char*>{"sort=\"price D \"", "sort=\"status A day A \"",
                                               "filter=\"pieces > 0\"", "retrieve.asneeded=yes"});
        round.tell(more);
        made.isFixed = !more.starts_with("retrieve");
    }
    if (round.next() && round.onceIn(4)) {
        round.tell("a report in each row");
        made.isFixed = true;  // what is typed comes there with the next retrieval
        cells +=
            "report(band=detail dataobject=\"inner\" x=\"20\" y=\"20\" width=\"300\" height=\"20\" "
            "border=\"0\" "
            "height.autosize=yes criteria=\"\" nest_arguments=((\"status\")) trail_footer=yes name=r)\n";
    }
    if (round.next() && round.onceIn(5))
        made.hidesRepeats = true, cells += "sparse(names=\"status\tlabel\tpieces\")\n",
        round.tell("no repeats");
    string by = "status";
    if (round.next() && round.onceIn(2)) by = "year(moment)", round.tell("groups by year");
    string processing = "0";
    if (round.next() && round.onceIn(3)) processing = "1", round.tell("a grid");
    made.source = "release 9;\nzevoform(units=1 processing=" + processing +
                  " print.paper.size=9 print.margin.left=20 print.margin.right=20 print.documentname=\"\"" +
                  settings +
                  ")\n"
                  "header(height=20) summary(height=20) footer(height=20) "
                  "detail(height=20 height.autosize=yes)\ntable(" +
                  table + "retrieve=\"SELECT " + select +
                  " FROM stock ORDER BY status, moment, id\" update=\"stock\" updatewhere=0 " + more +
                  ")\ngroup(level=1 header.height=20 trailer.height=20 by=(\"" + by + "\"))\n" +
                  "group(level=2 header.height=20 trailer.height=20 by=(\"pieces\"))\n" + cells;
    return made;
}

// As the program itself lays out what somebody chose.
inline Design newObject(Round& round, KX_TRANSACTION& database) {
    const string style = round.oneOf(vector<const char*>{
        "type=tabular", "type=tabular report=yes", "type=grid", "type=form", "type=group report=yes",
        "type=crosstab", "type=label", "type=graph", "type=richtext"});
    string error;
    vector<string> names;
    for (const Column& column : kColumns)
        if (round.onceIn(3)) names.push_back(column.name);
    const bool isFile = kxvmDbDialect(database).kind == KX_DBDIALECT::SQLITE;
    for (const char* const reckoned :
         {"price * pieces AS worth", "price / 3 AS third", "round(price / 3, 2) AS fee",
          isFile ? "max(price, 5) AS dear" : "greatest(price, 5) AS dear",
          isFile ? "date(day, '+1 month') AS due" : "day + interval '1' month AS due",
          "upper(label) AS shout",
          isFile ? "pieces || ' pieces' AS words" : "concat(pieces, ' pieces') AS words",
          "round(price) AS whole", "price > 10 AS isDear"})
        if (round.onceIn(6)) names.push_back(reckoned);
    if (names.empty() || style == "type=crosstab") names = {"status", "pieces", "price"};
    string select;
    for (const string& name : names) select += (select.empty() ? "SELECT " : ", ") + name;
    round.tell("a new object " + style + " of " + select);
    string source = zveSyntaxFromSQL(
        database, select + " FROM stock ORDER BY id", {},
        "style(" + style + ")" + (style.starts_with("type=group") ? " group(1)" : ""), error);
    if (style == "type=crosstab") {
        ZVE_OBJECT* const base = zveCompile(source +
                                            " crosstab(band=foreground columns=\"pieces\" rows=\"status\" "
                                            "values=\"sum(price for crosstab)\")");
        ZVE_OBJECT* const built = base ? zveBuildCrosstab(*base, nullptr, error) : nullptr;
        source = built ? zve::writeObject(built->object) : "";
        zveDestroyObject(base);
        zveDestroyObject(built);
    }
    if (source.empty()) round.differs("no new object", error);
    // A web page has only one.
    source = std::regex_replace(source, std::regex("page(Count)?\\(\\)", std::regex::icase), "1");
    const bool showsAll = std::regex_search(style, std::regex("tabular|form|group|richtext"));
    return {source.substr(std::min(source.find("release"), source.size())), true, false, showsAll};
}

// Values that a server refuses are missing there.
inline void fillRows(Round& round, KX_TRANSACTION& database) {
    const auto run = [&](const string& sql) {
        return kxvmDbPrepare(database, sql) && kxvmDbExecute(database);
    };
    string columns = "id INTEGER PRIMARY KEY", names;
    for (const Column& column : kColumns) {
        columns += string(", ") + column.name + " " + column.sqlType;
        names += string(", ") + column.name;
    }
    run("DROP TABLE IF EXISTS stock");
    if (!run("CREATE TABLE stock (" + columns + ")")) round.differs("no table", database.errorText);
    for (int row = 1; row <= 8; ++row) {
        if (!round.next()) continue;
        const string id = std::to_string(row);
        string values = id;
        run("INSERT INTO stock (id) VALUES (" + id + ")");
        for (const Column& column : kColumns) {
            const string value = round.oneOf(column.values);
            run("UPDATE stock SET " + string(column.name) + " = " + value + " WHERE id = " + id);
            values += ", " + value;
        }
        round.tell("row " + values);
    }
    if (round.next() && round.onceIn(6)) {
        round.tell("and each of them again");
        run("INSERT INTO stock (id" + names + ") SELECT id + 10" + names + " FROM stock");
    }
}
