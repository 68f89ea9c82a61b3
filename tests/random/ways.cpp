// Shows the rows of random objects in every way that people have; all say the same.
#include <sqlite3.h>

#include <chrono>
#include <cmath>
#include <fstream>
#include <map>
#include <regex>

#include "ascii/ascii.h"
#include "control/control.h"
#include "control/data/unzip.h"
#include "control/window/control_window.h"
#include "drawn.h"
#include "engine/format/display_format.h"
#include "engine/source/writer.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "newobject/newobject.h"
#include "painter/editing/edit.h"
#include "round.h"
#include "runtime/formats/locale_formats.h"
#include "tests/content.h"
#include "tests/painter/program.h"
#include "views/preview/run_window.h"
#include "win32/testing_choosers.h"

namespace {
struct Column {
    const char *name, *type, *sqlType;
    vector<const char*> values, styles;
};
const vector<Column> kColumns = {
    {"label",
     "char(20)",
     "VARCHAR(20)",
     {"'Miller'", "'007'", "'a, b'", "'Straße'", "NULL", "'12.50'", "''"},
     {"edit.limit=0", "edit.limit=0 edit.case=upper", "edit.limit=0 edit.password=yes",
      "editmask.mask=\"!!!!!!!!!!\""}},
    {"status",
     "char(1)",
     "CHAR(1)",
     {"'O'", "'S'", "'L'", "'x'", "NULL"},
     {"ddlb.limit=0", "edit.limit=0 edit.codetable=yes", "edit.limit=0",
      "checkbox.text=\"Act\" checkbox.on=\"O\" checkbox.off=\"S\"", "ddlb.limit=0 ddlb.allowedit=yes"}},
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
     "DOUBLE",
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
     "TIMESTAMP",
     {"'2024-05-12 08:15:00'", "'1999-12-31 23:59:59'", "NULL"},
     {"edit.limit=0", "format=\"[shortdate] [time]\"", "format=\"dd.mm.yy hh:mm\""}},
    {"note",
     "char(200)",
     "VARCHAR(200)",
     {"'one two three four five six seven eight nine'", "'A & B <C>'", "'tilde ~ \"quoted\"'", "NULL"},
     {"edit.limit=0 height.autosize=yes", "edit.limit=0 edit.case=lower height.autosize=yes"}}};

// The letter tells what comes of it: a number, a day, a time or a text.
using Expression = std::pair<char, string>;
const vector<Expression> kOfRow = {{'n', "price * pieces"},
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
const vector<Expression> kOfRows = {
    {'n', "sum(price for all)"},      {'n', "sum(price for group 1)"},      {'n', "count(id for all)"},
    {'n', "avg(pieces for group 1)"}, {'n', "max(rate for all)"},           {'d', "max(day for all)"},
    {'s', "'Rows: ' + rowCount()"},   {'n', "sum(price * pieces for all)"}, {'d', "first(day for group 1)"}};
const std::map<char, vector<const char*>> kFormats = {
    {'n', {"[general]", "#,##0.00", "0", "0.0%", "#,##0.00 €"}},
    {'d', {"[general]", "[shortdate]", "dd.mm.yyyy", "mmmm d, yyyy"}},
    {'t', {"[general]", "[time]", "hh:mm"}},
    {'m', {"[general]", "[shortdate] [time]", "yyyy-mm-dd hh:mm"}},
    {'s', {"[general]", "@@@ @@@"}}};
const vector<const char*> kProperties = {"",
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
    "dbname=\"pieces\") "
    "column=(type=char(20) name=label dbname=\"label\") retrieve=\"SELECT 3 AS pieces, 'three' AS label "
    "UNION "
    "SELECT 1200, 'very many'\")\ncolumn(band=detail id=2 x=\"0\" y=\"0\" width=\"90\" height=\"18\" "
    "name=label)\n";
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
};

Design randomObject(Round& round) {
    string table = "column=(type=long update=yes key=yes name=id dbname=\"stock.id\") ", select = "id", cells;
    Design made;
    int id = 1, places = 0, names = 0;
    string number;  // a field that others reckon with
    const auto add = [&](const string& kind, const string& band, int place, const string& what) {
        cells += kind + "(band=" + band + " x=\"" + std::to_string(2 + place * (kWidth + kGap)) +
                 "\" y=\"2\" height=\"16\" width=\"" + std::to_string(place == kPlaces ? 30 : kWidth) +
                 "\" border=\"0\" " + what + " font.face=\"Arial\" font.height=\"-8\")\n";
    };
    // Its field is the one that is open.
    add("column", "detail", kPlaces, "name=id id=1 tabsequence=1 edit.limit=0");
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
                 name + "\"" + (name == "status" ? " values=\"Open\tO/Sleeping\tS/Lost\tL/\"" : "") + ") ";
        select += ", " + name;
        if (!round.next() || !round.onceIn(3) || places == kPlaces) continue;
        const string style = round.oneOf(column.styles), more = round.oneOf(kProperties);
        round.tell("column " + name + " " + style + " " + more);
        add("text", "header", places, "text=\"" + name + "\"");
        add("column", "detail", places++,
            "name=" + name + " id=" + idText + " tabsequence=" + idText + "0 " + style + " " + more);
    }
    while (places < kPlaces) {
        if (round.next() && round.onceIn(2)) {
            const Expression& expression = round.oneOf(kOfRow);
            const string name = compute("detail", places, expression);
            if (expression.first == 'n') number = name;
        }
        ++places;
    }
    for (const char* const band : kBands)
        for (int place = 0; place < 3; ++place)
            if (!round.next() || !round.onceIn(4)) {
                continue;
            } else if (round.onceIn(3)) {
                const size_t at = size_t(round.below(int(kColumns.size()) - 1));  // without the note
                const string style = round.oneOf(kColumns[at].styles);
                round.tell(string(band) + " has column " + kColumns[at].name + " " + style);
                add("column", band, place * 2,
                    "name=c" + std::to_string(++names) + " id=" + std::to_string(at + 2) + " " + style);
            } else if (!number.empty() && round.onceIn(3)) {
                compute(band, place * 2,
                        {'n', round.oneOf(vector<string>{"sum(" + number + " for all)",
                                                         "avg(" + number + " for group 1)", number})});
            } else {
                compute(band, place * 2, round.oneOf(kOfRows));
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
    if (round.next() && round.onceIn(2)) by = "year(day)", round.tell("groups by year");
    string processing = "0";
    if (round.next() && round.onceIn(3)) processing = "1", round.tell("a grid");
    made.source = "release 9;\nzevoform(units=1 processing=" + processing +
                  " print.paper.size=9 print.margin.left=20 print.margin.right=20 print.documentname=\"\")\n"
                  "header(height=20) summary(height=20) footer(height=20) "
                  "detail(height=20 height.autosize=yes)\ntable(" +
                  table + "retrieve=\"SELECT " + select +
                  " FROM stock ORDER BY status, day\" update=\"stock\" updatewhere=0 " + more +
                  ")\ngroup(level=1 header.height=20 trailer.height=20 by=(\"" + by + "\"))\n" +
                  "group(level=2 header.height=20 trailer.height=20 by=(\"pieces\"))\n" + cells;
    return made;
}

// As the program itself lays out what somebody chose.
Design newObject(Round& round) {
    KX_TRANSACTION database;
    kxvmDbConnect(database, {.database = string(std::getenv("TMPDIR")) + "/rows.db"});
    const string style =
        round.oneOf(vector<const char*>{"type=tabular", "type=tabular report=yes", "type=grid", "type=form",
                                        "type=group report=yes", "type=crosstab", "type=label"});
    string error;
    vector<string> names;
    for (const Column& column : kColumns)
        if (round.onceIn(3)) names.push_back(column.name);
    for (const char* const reckoned :
         {"price * pieces AS worth", "price / 3 AS third", "max(price, 5) AS dear",
          "date(day, '+1 month') AS due", "upper(label) AS shout", "pieces || ' pieces' AS words",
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
    return {source.substr(std::min(source.find("release"), source.size())), true};
}

void fillRows(Round& round, const string& path) {
    string columns = "id INTEGER PRIMARY KEY", rows;
    for (const Column& column : kColumns) columns += string(", ") + column.name + " " + column.sqlType;
    for (int row = 1; row <= 8; ++row) {
        if (!round.next()) continue;
        string values = std::to_string(row);
        for (const Column& column : kColumns) values += string(", ") + round.oneOf(column.values);
        round.tell("row " + values);
        rows += "INSERT INTO stock VALUES(" + values + ");";
    }
    if (round.next() && round.onceIn(6)) {
        string names;
        for (const Column& column : kColumns) names += string(", ") + column.name;
        round.tell("and each of them again");
        rows += "INSERT INTO stock SELECT id + 10" + names + " FROM stock;";
    }
    sqlite3* file = nullptr;
    sqlite3_open(path.c_str(), &file);
    sqlite3_exec(file, ("CREATE TABLE stock(" + columns + ");" + rows).c_str(), nullptr, nullptr, nullptr);
    sqlite3_close(file);
}

using Words = std::multiset<string>;
constexpr const char* kInColor = " in ";
void addWords(Words& words, string text, COLORREF color = 0) {
    // Signs stand for a number that has no room: how many are up to the letters.
    text = std::regex_replace(text, std::regex("#+"), "#");
    text = std::regex_replace(text, std::regex("\u2007"), " ");  // the empty places of masks
    std::istringstream in(text);
    for (string word; in >> word; words.insert(word))
        if (color) words.insert(word + kInColor + std::to_string(color));
}
string plainText(string markup) {
    for (const auto& [code, sign] : {std::pair("&lt;", "<"),
                                     {"&gt;", ">"},
                                     {"&quot;", "\""},
                                     {"&#39;", "'"},
                                     {"&apos;", "'"},
                                     {"&amp;", "&"}})
        markup = std::regex_replace(markup, std::regex(code), sign);
    return markup;
}
// As spreadsheets count them: from the end of 1899 on.
std::optional<double> daysOf(const string& text) {
    static const std::regex moment(
        "(?:([0-9]{4})-([0-9]{2})-([0-9]{2}))? ?(?:([0-9]{2}):([0-9]{2}):([0-9]{2}))?");
    std::smatch found;
    if (text.empty() || !std::regex_match(text, found, moment)) return {};
    const auto number = [&](size_t part) { return std::atoi(found[part].str().c_str()); };
    const int year = number(1), month = number(2), day = number(3);
    using namespace std::chrono;
    const auto days = year ? sys_days(std::chrono::year(year) / month / day) - sys_days(1899y / 12 / 30)
                           : std::chrono::days(0);
    return double(days.count()) + (number(4) * 3600 + number(5) * 60 + number(6)) / 86400.;
}
bool isNumber(const string& text) {
    return std::regex_match(text, std::regex("-?[0-9]+(\\.[0-9]+)?(e-?[0-9]+)?"));
}
// Whether the number is shown there, with fewer digits perhaps.
bool showsNumber(const string& text, double number) {
    string digits;
    for (const char c : text) {
        if (ascii::isDigit(c)) digits += c;
        if (c == zve::formatSettings().decimalPoint) digits += '.';
    }
    if (digits.find_first_not_of('.') == string::npos) return !text.empty();  // a word for it
    const size_t whole = std::min(digits.find('.'), digits.size() - 1);
    const double room = .500001 * std::pow(10, -double(digits.size() - 1 - whole));
    const double wanted = std::abs(number) * (text.find('%') == string::npos ? 1 : 100);
    return std::abs(std::atof(digits.c_str()) - wanted) <= room;
}
string listed(const Words& words) {
    string text;
    for (const string& word : words) text += word + " ";
    return text;
}

class Ways {
  public:
    Ways(Round& round, KX_APPRECORD* app, string folder)
        : round_(round), app_(app), folder_(std::move(folder)) {}

    void hold(const Design& design) {
        const string library = folder_ + "/ways.kxl", name = kxvmLibJoinName(library, "object");
        const KX_LIBRARYPTR objects = kxvmLibCreate(library);
        kxvmLibObjectSave(*objects, "object", {design.source, "", "", "", 0});
        kxvmLibObjectSave(*objects, "kinds", {kKinds, "", "", "", 0});
        kxvmLibObjectSave(*objects, "inner", {kInner, "", "", "", 0});
        kxvmLibObjectSave(*objects, "composite", {kComposite, "", "", "", 0});
        kxvmLibListSet({library});
        HWND control = open(name);
        if (!control) return round_.differs("no rows come", "");
        hidesRepeats_ = design.hidesRepeats;
        if (round_.next() && !design.isFixed && round_.onceIn(2)) type(control);
        if (round_.next() && !design.isFixed && round_.onceIn(3)) saveWhileTyping(control);
        shown_ = drawn(control);
        const Words first = shown_;
        holdWindow(control, "preview");
        int changes = 0;
        for (int change = 0; change < 3; ++change)
            if (round_.next() && round_.onceIn(2)) changeDesign(), ++changes;
        const Words changed = drawn(PreviewOf(*painter_));
        if (!changes) compare("preview without a change", changed);
        travel(IDM_UNDO, changes);
        compare("preview whose design was changed and taken back", drawn(PreviewOf(*painter_)));
        travel(IDM_REDO, changes);
        shown_ = changed;
        compare("preview whose design was changed again", drawn(PreviewOf(*painter_)));
        ChooseMenuCommand(app_->frameWindow, IDM_SAVE);
        PumpMessages();
        close();
        control = open(name);
        compare("saved object", control ? drawn(control) : Words());
        close();
        if (design.source.find("label.") == string::npos) {  // these stand below each other there
            control = open(kxvmLibJoinName(library, "composite"));
            compare("composite", control ? drawn(control) : Words());
            close();
        }
        std::filesystem::rename(file("qrf"), file("kept.qrf"));
        run({"object", library, 0, {}, 0}, "run window", true);
        shown_ = first;
        control = open(file("kept.qrf"));
        compare("report file", control ? drawn(control) : Words());
        close();
        run({"", file("kept.qrf"), 0, {}, 0}, "report file's run window", false);
    }

  private:
    string file(const string& form) const { return folder_ + "/out." + form; }
    void command(unsigned id) const {
        SendMessage(document_, WM_COMMAND, id, 0);
        PumpMessages();
    }
    bool save(const string& form) const {
        std::filesystem::remove(file(form));
        const ChooserAnswers chosen({file(form)});
        command(IDM_SAVE_ROWS_AS);
        return std::filesystem::exists(file(form));
    }
    HWND open(const string& name) {
        document_ = kxsysOpenObject(app_, name);
        PumpMessages();
        painter_ = ProgramTest::pzvPainterIn(document_);
        if (!painter_) return nullptr;
        painter_->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        return PreviewOf(*painter_);
    }
    void close() const {
        SendMessage(GetParent(document_), WM_CLOSE, 0, 0);
        PumpMessages();
    }
    // All that comes out of one window says what it shows.
    void holdWindow(HWND control, const string& where) {
        for (const char* const form : {"html", "txt", "csv", "xlsx", "xml", "pdf", "qrf"})
            if (!save(form))
                round_.differs("no " + string(form) + " of the " + where, zveLastMessage(control));
        zveModify(control, "zevoform.zoom=90");
        compare("zoomed " + where, drawn(control));
        zveModify(control, "zevoform.zoom=100");
        compare("web page of the " + where, textsOf(ContentOf(file("html"))), false, false);
        const Words paper = printed();
        compare("paper of the " + where, paper, pages_ > 1, false);
        command(IDM_PRINT_PREVIEW);
        const Words pages = drawn(control);
        if (pages_ < 3) compare("pages of the " + where, pages, pages_ > 1);  // or a picture hasn't all
        zveModify(control, "zevoform.print.paper.size=11");
        const Words small = drawn(control);
        if (zvePagesToShow(control) < 5) compare("small pages of the " + where, small, true);
        zveModify(control, "zevoform.print.paper.size=9");
        command(IDM_PRINT_PREVIEW);
        compare(where + " after its pages", drawn(control));
        compareFiles(control, where);
    }
    void run(PZV_OPENREQUEST entry, const string& way, bool sorts) {
        document_ = PZVT_Create(nullptr, PZVT_RUNSENTRY, {.entry = std::move(entry)}, app_);
        PumpMessages();
        if (!document_) return round_.differs("no " + way, "");
        const HWND control = pzvFindEngineControl(document_);
        compare(way, drawn(control));
        if (round_.next() && sorts && round_.onceIn(2)) {
            const string order = round_.oneOf(vector<const char*>{"price D", "label A", "day A id D"});
            const string filter = round_.oneOf(vector<const char*>{"", "", "pieces > 0", "isNull(day)"});
            round_.tell("sort the " + way + " by " + order + " and filter it by " + filter);
            zveSendMessage(control, ZVEM_SET_FILTER, 0, LPARAM(filter.c_str()));
            zveSendMessage(control, ZVEM_FILTER, 0, 0);
            zveSendMessage(control, ZVEM_SET_SORT, 0, LPARAM(order.c_str()));
            zveSendMessage(control, ZVEM_SORT, 0, 0);
            zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
            shown_ = drawn(control);
            holdWindow(control, "sorted " + way);
        }
        close();
    }
    // Into a field that is there, and saves it.
    void type(HWND control) {
        static const std::map<string, vector<string>> kTyped = {
            {"price", {"77", "0"}},      {"pieces", {"3", "44"}}, {"label", {"typed", "12"}},
            {"day", {"2025-03-04", ""}}, {"rate", {"2"}},         {"hour", {"10:20:30"}}};
        SetFocus(control);
        const long rows = zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0);
        for (const auto& [name, texts] : kTyped) {
            const string& text = round_.oneOf(texts);
            const long row = 1 + round_.below(int(std::max(rows, 1L)));
            if (round_.onceIn(2) || zveSetCurrentCell(control, row, zveFindColumnRef(control, name)))
                continue;
            round_.tell("type " + text + " into " + name + " of row " + std::to_string(row));
            KeyPress('A', MK_CONTROL);
            text.empty() ? KeyPress(VK_DELETE) : TypeText(text);
        }
        zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
        PumpMessages();
        command(IDM_UPDATE);
    }
    // What stands in the field that is open counts, too.
    void saveWhileTyping(HWND control) {
        if (!zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0)) return;
        const string form = round_.oneOf(vector<const char*>{"txt", "html", "xml", "pdf", "qrf", "preview"});
        round_.tell("type 777 into id and go on to " + form);
        SetFocus(control);
        zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
        const string before = zveGetEditText(control);
        KeyPress('A', MK_CONTROL);
        TypeText("777");
        Words words;
        if (form == "preview") {
            command(IDM_PRINT_PREVIEW);
            words = drawn(control);
            command(IDM_PRINT_PREVIEW);
        } else if (!save(form)) {
            round_.differs("nothing is saved while somebody types", form);
        } else if (form == "pdf") {
            words = printed();
        } else {
            addWords(words, std::regex_replace(ContentOf(file(form)), std::regex("[^0-9]"), " "));
        }
        if (!words.contains("777"))
            round_.differs("what is being typed is missing in " + form, listed(words));
        zveSetItemString(control, 1, zveFindColumnRef(control, "id"), before.c_str());
    }
    void travel(unsigned id, int steps) const {
        SetFocus(painter_->surface);
        PumpMessages();
        while (steps-- > 0) command(id);
    }
    void changeDesign() {
        SetFocus(painter_->surface);
        PumpMessages();
        vector<PZV_CONTROL*> fields;
        for (const auto& [id, control] : painter_->controls)
            if (control->name != "id" && !control->value("format").empty()) fields.push_back(control.get());
        std::ranges::sort(fields, {}, &PZV_CONTROL::name);
        if (fields.empty() || round_.onceIn(3)) {
            const bool sorts = round_.onceIn(2);
            constexpr zve::PropertyId kSort("sort"), kFilter("filter");
            const string value = sorts
                                     ? round_.oneOf(vector<const char*>{"#1 D ", "#1 A ", ""})
                                     : round_.oneOf(vector<const char*>{"isNull(#1)", "not isNull(#1)", ""});
            round_.tell((sorts ? "sort the design by " : "filter the design by ") + value);
            pzvEditDesign(*painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
                object.need(zve::Section::TABLE).set(sorts ? kSort : kFilter, value);
            });
        } else {
            PZV_CONTROL* const field = round_.oneOf(fields);
            struct Change {
                zve::PropertyId property;
                string value, expression;
            };
            const Change change =
                round_.oneOf(vector<Change>{{"visible", "1", "if(getRow() = 3, 0, 1)"},
                                            {"color", "255", ""},
                                            {"format", round_.oneOf(kFormats.at('n')), ""},
                                            {"format", round_.oneOf(kFormats.at('d')), ""},
                                            {"font.height", "-7", ""},
                                            {"expression", round_.oneOf(kOfRow).second, ""}});
            round_.tell("give " + field->name + " in the design " + change.value + " " + change.expression);
            pzvEditControls(*painter_, PZVSTEP_CHANGE, {field}, [&](PZV_SAVEDCONTROL& control) {
                if (control.record.takes(change.property))
                    control.set(change.property, change.value, change.expression);
            });
        }
        PumpMessages();
    }
    static Words drawn(HWND control) {
        Words words;
        control::ControlWindow::of(control)->fetchAll();  // also those within the rows
        PumpMessages();
        heardText = [&](HDC dc, const RECT&, std::string_view text) {
            addWords(words, string(text), GetTextColor(dc));
        };
        DeleteObject(zveMetafilePicture(control, {1900, 5000}));
        heardText = nullptr;
        if (zveSendMessage(control, ZVEM_EDITOR, 0, 0)) addWords(words, zveGetEditText(control));
        return words;
    }
    static Words textsOf(const string& page) {
        Words words;
        const string body = page.substr(page.find("<body"));
        addWords(words, plainText(std::regex_replace(body, std::regex("<[^>]*>|&#974[45];"), " ")));
        return words;
    }
    Words printed() {
        Words words;
        std::system(("pdftotext -bbox " + file("pdf") + " " + file("words")).c_str());
        const string page = ContentOf(file("words"));
        static const std::regex part("<page |<word [^>]*>([^<]*)");
        pages_ = 0;
        for (std::sregex_iterator found(page.begin(), page.end(), part), end; found != end; ++found)
            (*found)[1].matched ? addWords(words, plainText((*found)[1])) : void(++pages_);
        return words;
    }
    // Each page repeats the headings.
    void compare(const string& way, const Words& is, bool hasPages = false, bool hasColors = true) const {
        Words more, less;
        const auto compare = [&](const auto& a, const auto& b) {
            std::ranges::set_difference(a, b, std::inserter(more, more.end()));
            std::ranges::set_difference(b, a, std::inserter(less, less.end()));
        };
        using Set = std::set<string>;
        hasPages ? compare(Set(is.begin(), is.end()), Set(shown_.begin(), shown_.end()))
                 : compare(is, shown_);
        for (Words* const words : {&more, &less})
            std::erase_if(*words, [&](const string& word) {
                return !hasColors && word.find(kInColor) != string::npos;
            });
        if (hasPages) more.clear();  // each footer speaks of its own page
        // Elsewhere there may be room for the number.
        const auto isSign = [](const string& word) { return word.find('#') != string::npos; };
        for (auto sign = std::ranges::find_if(less, isSign); sign != less.end() && !more.empty();
             sign = std::ranges::find_if(less, isSign))
            less.erase(sign), more.erase(more.begin());
        if (more.empty() && less.empty()) return;
        round_.differs("the " + way + " shows something else",
                       "\"" + listed(more) + "\" instead of \"" + listed(less) + "\"");
    }
    // Row by row, each cell by its column's name.
    using Table = vector<std::map<string, string>>;
    static Table tableOf(const string& text, char separator) {
        vector<vector<string>> lines(1, {""});
        bool isQuoted = false;
        for (size_t at = text.starts_with("\xEF\xBB\xBF") ? 3 : 0; at < text.size(); ++at) {
            const char c = text[at];
            string& cell = lines.back().back();
            if (c == '"' && (isQuoted || cell.empty())) {
                if (isQuoted && text[at + 1] == '"')
                    cell += text[++at];
                else
                    isQuoted = !isQuoted;
            } else if (isQuoted || (c != separator && c != '\r' && c != '\n')) {
                cell += c;
            } else if (c == separator) {
                lines.back().emplace_back();
            } else if (c == '\n') {
                lines.emplace_back(1);
            }
        }
        lines.pop_back();
        return named(lines);
    }
    static Table named(const vector<vector<string>>& lines) {
        Table table;
        for (size_t row = 1; row < lines.size(); ++row) {
            table.emplace_back();
            for (size_t at = 0; at < lines[row].size(); ++at) table.back()[lines[0].at(at)] = lines[row][at];
        }
        return table;
    }
    static Table xmlTable(string document) {
        Table table;
        document = std::regex_replace(document, std::regex("<r>.*?</r>"), "");  // the report within
        static const std::regex part("<row>|<([a-z][^>]*)>(?:<!\\[CDATA\\[\\]\\]>|([^<]*))</");
        for (std::sregex_iterator found(document.begin(), document.end(), part), end; found != end; ++found)
            if (found->str() == "<row>")
                table.emplace_back();
            else if (!table.empty())
                table.back()[(*found)[1]] = plainText((*found)[2]);
        return table;
    }
    Table workbook() const {
        control::UnzipRoom room;
        const string sheet = control::UnzippedFile(ContentOf(file("xlsx")), "xl/sheet.xml", room, [] {
                                 return true;
                             }).value_or("");
        vector<vector<string>> lines;
        static const std::regex part("<row>|<c/>|<v>([^<]*)|<t [^>]*>([^<]*)");
        for (std::sregex_iterator found(sheet.begin(), sheet.end(), part), end; found != end; ++found) {
            if (found->str() == "<row>")
                lines.emplace_back();
            else if ((*found)[1].matched)
                lines.back().push_back("=" + (*found)[1].str());
            else
                lines.back().push_back(plainText((*found)[2]));
        }
        return named(lines);
    }
    // What stands in the cells of the window.
    Table cells(HWND control) const {
        Table table(size_t(zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0)));
        const auto window = control::ControlWindow::of(control);
        window->lookAtRows([&](looks::Canvas&, vector<control::Placed>& all) {
            for (const control::Placed& one : all)
                if (one.item && !one.isWithin && one.band == &window->report.plan.detail && one.row > 0 &&
                    one.row <= long(table.size()))
                    table[size_t(one.row) - 1][one.item->name] = one.look.text;
        });
        return table;
    }
    void compareFiles(HWND control, const string& where) const {
        const Table texts = tableOf(ContentOf(file("txt")), '\t');
        const auto hold = [&](const string& way, const Table& is, const auto& isSame) {
            if (is.size() != texts.size())
                round_.differs("other rows in the " + way + " of the " + where,
                               std::to_string(is.size()) + " instead of " + std::to_string(texts.size()));
            for (size_t row = 0; row < std::min(is.size(), texts.size()); ++row)
                for (const auto& [name, was] : texts[row])
                    if (const auto cell = is[row].find(name);
                        cell != is[row].end() && !isSame(name, cell->second, was))
                        round_.differs("another value in the " + way + " of the " + where,
                                       name + " is \"" + cell->second + "\" instead of \"" + was + '"');
        };
        const auto isText = [](const string& name) {
            return name == "label" || name == "status" || name == "note" || name == "shout";
        };
        hold("csv", tableOf(ContentOf(file("csv")), ','),
             [](const string&, const string& is, const string& was) { return is == was; });
        hold("xml", xmlTable(ContentOf(file("xml"))),
             [](const string&, const string& is, const string& was) { return is == was; });
        hold("spreadsheet", workbook(), [&](const string& name, const string& is, const string& was) {
            const bool isCounted = !isText(name) && (isNumber(was) || daysOf(was));
            if (!isCounted || !is.starts_with("=")) return !isCounted && is == was;
            const double number = daysOf(was).value_or(std::atof(was.c_str()));
            return std::abs(std::atof(is.c_str() + 1) - number) <= 1e-9 * std::max(1., std::abs(number));
        });
        hold("window", cells(control), [&](const string& name, const string& is, const string& was) {
            return isText(name) || !isNumber(was) || (is.empty() && hidesRepeats_) ||
                   showsNumber(is, std::atof(was.c_str()));
        });
    }

    Round& round_;
    KX_APPRECORD* app_;
    const string folder_;
    HWND document_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;
    Words shown_;
    bool hidesRepeats_ = false;
    int pages_ = 0;
};
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    if (round.next()) {
        const string country =
            round.oneOf(vector<const char*>{"en_US", "en_US", "de_DE", "fr_FR", "de_CH", "en_IN"});
        kxvmUseLocaleFormats(country);
        round.tell(country);
    }
    const string folder = std::getenv("TMPDIR");
    fillRows(round, folder + "/rows.db");
    kxdtsSetStandardLogin({.database = folder + "/rows.db"});
    const Design design = round.next() && round.onceIn(4) ? newObject(round) : randomObject(round);
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    const MessageBoxAnswers boxes;
    Ways(round, app, folder).hold(design);
    for (const ShownMessageBox& box : boxes.shown()) round.differs("a message", box.text);
    kxsysEndFrame();
    return round.hasDifference();
}
