// Types one text wherever a value can stand; it means the same in each place, and so does what shows then.
#include <fstream>
#include <functional>

#include "control/control.h"
#include "control/dialogs/sort_and_filter.h"
#include "control/window/control_window.h"
#include "database/cursor.h"
#include "dialogs/columns/column_rows.h"
#include "dialogs/datasource/value_in_sql.h"
#include "dialogs/rows/find.h"
#include "engine/engine.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "engine/property/letter_case.h"
#include "painter/frame/entry.h"
#include "round.h"
#include "runtime/formats/locale_formats.h"
#include "scope/meanwhile.h"
#include "tests/control/running.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"
#include "tests/servers/servers.h"
#include "win32/system.h"
#include "win32/testing.h"
#include "win32/testing_dialogs.h"
#include "written_cell.h"

namespace {
constexpr const char* kCountries[] = {"en_US", "de_DE", "fr_FR", "de_CH", "en_GB", "sv_SE", "hu_HU",
                                      "en_IN", "ja_JP", "C",     "fi_FI", "da_DK", "it_IT", "ko_KR",
                                      "ar_EG", "fa_IR", "th_TH", "hi_IN", "tr_TR", "en_CA", "fr_CA",
                                      "es_MX", "lt_LT", "zh_CN", "bg_BG", "vi_VN", "nl_NL"};
struct Kind {
    string type, sqlType, former;
    std::uint8_t argument;
    vector<string> styles, texts;
};
const vector<string> kNumbers = {"1.234,5", "1,234.5", "1.234", "1,234", "12,5",  "12.5",  "-3",   "3-",
                                 "€ 5",     "5 €",     "$5",    "5,-",   "1e3",   " 7 ",   "50%",  "0012",
                                 "(5)",     "1 234,5", "+5",    ".5",    "1'234", "1.2.3", "five", "1234567"};
const vector<string> kDates = {
    "05.12.2026", "5/12/26",   "5.12.26",     "2026-12-05", "5 Dec 2026",  "5-12-2026",  "12/31/2026",
    "31/12/2026", "5.12.",     "heute",       "today",      "Dec 5, 2026", "2026/12/05", "5. Dezember 2026",
    "5.12.1926",  "30.2.2026", "05.12.2026 ", "5.12.49",    "12/5/49"};
const vector<string> kTimes = {"12:5", "8:30",     "08:30:15", "8:30 pm",  "25:00",    "8:30:15.5",
                               "8h",   "8:30 Uhr", "20:15",    "12:00 am", "8:30:15,5"};
vector<string> moments() {
    vector<string> texts;
    for (const string& date : kDates) texts.push_back(date);
    for (const string& time : kTimes)
        texts.push_back("5.12.2026 " + time), texts.push_back("5/12/26 " + time);
    return texts;
}
const Kind kKinds[] = {
    {"long",
     "INTEGER",
     "7",
     1,
     {"edit.limit=0", "edit.limit=0 format=\"#,##0\"", "edit.limit=0 format=\"000000\"",
      "editmask.mask=\"#,##0\""},
     kNumbers},
    {"decimal(2)",
     "DECIMAL(12, 2)",
     "7.03",
     1,
     {"edit.limit=0", "edit.limit=0 format=\"#,##0.00\"", "edit.limit=0 format=\"$#,##0.00\"",
      "edit.limit=0 format=\"0%\"", "edit.limit=0 format=\"#,##0.00;(#,##0.00)\"",
      "editmask.mask=\"#,###,##0.00\""},
     kNumbers},
    {"number", "DOUBLE PRECISION", "7.0309", 1, {"edit.limit=0", "edit.limit=0 format=\"0.0\""}, kNumbers},
    {"date",
     "DATE",
     "2011-03-07",
     7,
     {"edit.limit=0", "edit.limit=0 format=\"mm/dd/yyyy\"", "edit.limit=0 format=\"dd/mm/yyyy\"",
      "edit.limit=0 format=\"dd.mm.yyyy\"", "edit.limit=0 format=\"yyyy-mm-dd\"",
      "edit.limit=0 format=\"yyyy/dd/mm\"", "edit.limit=0 format=\"d. mmmm yyyy\"",
      "edit.limit=0 format=\"[shortdate]\"", "editmask.mask=\"mm/dd/yyyy\"", "editmask.mask=\"dd.mm.yyyy\"",
      "editmask.mask=\"yyyy-mm-dd\"", "editmask.mask=\"[shortdate]\""},
     kDates},
    {"time",
     "TIME(6)",
     "15:01:43.094309",
     9,
     {"edit.limit=0", "edit.limit=0 format=\"hh:mm\"", "edit.limit=0 format=\"h:mm am/pm\"",
      "edit.limit=0 format=\"h:mm:ss,f\"", "editmask.mask=\"[time]\"", "editmask.mask=\"hh:mm\""},
     kTimes},
    {"datetime",
     "TIMESTAMP(6) NULL",
     "2011-03-07 15:01:43.094309",
     5,
     {"edit.limit=0", "edit.limit=0 format=\"dd.mm.yyyy hh:mm\"",
      "edit.limit=0 format=\"mm/dd/yyyy hh:mm:ss\"", "edit.limit=0 format=\"dd.mm.yyyy hh:mm:ss,f\"",
      "editmask.mask=\"[shortdate] [time]\"", "editmask.mask=\"mm/dd/yyyy hh:mm\""},
     moments()},
    {"long values=\"Paid\t1/Part paid\t2/Open\t30/\"",
     "INTEGER",
     "1",
     1,
     {"edit.codetable=yes edit.limit=0", "ddlb.limit=0 ddlb.allowedit=yes", "ddlb.limit=0 ddlb.allowedit=no",
      "editmask.mask=\"XXXXXXXXXX\" editmask.codetable=yes"},
     {"Paid", "paid", "Part paid", "2", "30", "Open"}},
    {"char(40)",
     "VARCHAR(40)",
     "former",
     3,
     {"edit.limit=0"},
     {"0012", "1.50", "1e3", "50%", "null", "today", "it's", "a, b", "05.12.2026", "a;b", "~n", "a and b"}}};

// As a person in that country reads it, who may send it to others.
string writtenElsewhere(const string& text, const Kind& kind, const string& country) {
    kxvmUseLocaleFormats(country);
    const zve::Type type = zve::argumentReference(kind.argument, 0).type;
    const zve::Value value = zve::writtenValue(text, type);
    return zve::isNull(value) ? text : zve::show(value, kind.argument == 1 ? "#,##0.00" : "", type).text;
}

constexpr const char* kRefused = "refused";

class Typist {
  public:
    Typist(Round& round, KX_TRANSACTION& db, KX_APPRECORD* app, const Kind& kind, const string& style)
        : round_(round), db_(db), kind_(kind), style_(style), cells_(object()), looking_(object()) {
        const string path = string(std::getenv("TMPDIR")) + "/typed.srz";
        std::ofstream(path) << object();
        document_ = kxsysOpenObject(app, path);
        painter_ = ProgramTest::pzvPainterIn(document_);
    }
    ~Typist() {
        SendMessage(GetParent(document_), WM_CLOSE, 0, 0);
        PumpMessages();
    }

    void typeEverywhere(const string& text) {
        const string meant = cell(text);
        found_ = {meant};
        hold("a pasted text", text, meant, cell(text, true));
        if (kind_.argument == 1 && !isOfColumn()) pasteTwoCells(text);
        hold("a cell that held " + kind_.former, text, meant, cell(text, false, kind_.former));
        if (kind_.type.find("values") == string::npos) mistype(text, meant);
        if (kind_.argument == 1 && !isOfColumn()) typeOnKeypad();
        const bool hasNames = style_.find("mmm") != string::npos;  // which tell nothing about numbers
        if (kind_.type.starts_with("date") && !hasNames) slipInMonth(), keepHabit(), writeShort();
        if (kind_.type == "time") writeTimeShort();
        if (!isOfColumn()) {
            hold("a criterion", text, meant, criterion(text));
            hold("the data view", text, meant, dataView(text));
            hold("an argument", text, meant, argument(text));
            if (!isOfProgram(text)) hold("a file", text, meant, file(text));
            hold("an initial value", text, meant, initialValue(text));
        }
        if (meant == kRefused) return;
        if (kind_.type == "date") hold("what it shows", text, meant, cell(shown(text)));
        addRows();
        hold("the criteria", text, meant, criteria(text));
        if (!isOfColumn()) hold("a condition of the SELECT", text, meant, selected(text));
        hold("the filter", text, meant, filter(text));
        hold("Find", text, meant, find(text));
        if (kind_.argument != 1 && !isOfColumn()) hold("a condition", text, meant, condition(text));
    }
    // A digit too much is taken back, with some of what stands before it. Then somebody may make sure that he
    // is at the end.
    void mistype(const string& text, const string& meant) {
        const auto place = [&](size_t at) {
            while (at < text.size() && zve::continuesCharacter(text[at])) ++at;
            return at;
        };
        const size_t last = place(size_t(round_.below(int(text.size())))),
                     first = place(last - std::min(last, size_t(round_.below(4))));
        const string typed = text.substr(0, last) + std::to_string(round_.below(10));
        const bool pressesEnd = round_.onceIn(3);
        const string is = cell([&](HWND grid) {
            writeOver(grid, 1, 1, typed, false);
            for (size_t at = last; at >= first && at != string::npos; --at)
                if (!zve::continuesCharacter(text[at])) KeyPress(VK_BACK);
            if (pressesEnd) KeyPress(VK_END);
            TypeText(text.substr(first));
        });
        // Behind that key a mask takes only what is written in its own way.
        if (pressesEnd && is == kRefused) return;
        hold("a cell with Backspace" + string(pressesEnd ? " and End" : ""),
             text + "\", by way of \"" + typed + "\" and \"" + text.substr(0, first), meant, is);
    }
    // There the key for fractions says what the keyboard's maker liked.
    void typeOnKeypad() {
        const string fraction = round_.oneOf(vector<string>{"5", "50", "659"}),
                     own = '1' + string(1, zve::formatSettings().decimalPoint) + fraction,
                     typed = '1' + round_.oneOf(vector<string>{".", ","}) + fraction;
        const string meant = cell(own), criterionMeant = criterion(own), argumentMeant = argument(own);
        hold("a cell by the keypad", typed, meant, cell([&](HWND grid) {
                 writeOver(grid, 1, 1, "", false);
                 TypeOnKeypad(typed);
             }));
        const scope::Meanwhile keys(type_, TypeOnKeypad);
        hold("a criterion by the keypad", typed, criterionMeant, criterion(typed));
        hold("an argument by the keypad", typed, argumentMeant, argument(typed));
    }
    // Where the 3rd of December is written so, there is no 13th month; and the other way round.
    void slipInMonth() const {
        const string sign = round_.oneOf(vector<string>{"/", "-", "."}),
                     year = sign + round_.oneOf(vector<string>{"2026", "1987", "87"});
        const string known = cell("03" + sign + "12" + year);
        const string slip = known.find("-12-03") != string::npos   ? "03" + sign + "13"
                            : known.find("-03-12") != string::npos ? "13" + sign + "03"
                                                                   : "";
        const string is = slip.empty() ? kRefused : cell(slip + year);
        if (is != kRefused)
            round_.differs("another month than was typed (" + kind_.type + ")",
                           '"' + slip + year + "\" is " + is + "; " + style_);
    }
    // Whoever writes one date with the day first writes all so.
    void keepHabit() const {
        const string sign = round_.oneOf(vector<string>{"/", "-", "."}),
                     day = round_.oneOf(vector<string>{"05", "11", "15", "26"}),
                     year = round_.oneOf(vector<string>{"05", "10", "15", "24"});
        const bool isOwn = zve::formatSettings().shortDate.starts_with('d');
        if (!isOwn || !cell("25" + sign + "12" + sign + "87").starts_with("1987-12-25")) return;
        const string typed = day + sign + "06" + sign + year, is = cell(typed);
        if (is != kRefused && !is.starts_with("20" + year + "-06-" + day))
            round_.differs("dates of one habit are read in two ways (" + kind_.type + ")",
                           '"' + typed + "\" is " + is + "; " + style_);
    }
    // Whoever writes "261224" may mean a day of 2026 or of 2024, but none of 2612.
    void writeShort() const {
        const string year = round_.oneOf(vector<string>{"87", "05", "15", "20", "26"}),
                     month = round_.oneOf(vector<string>{"02", "10", "12"}),
                     day = round_.oneOf(vector<string>{"07", "12", "24"});
        const string typed =
            round_.oneOf(vector<string>{year + month + day, month + day + year, day + month + year});
        const string is = cell(typed);
        if (is == kRefused) return;
        vector<string> parts{year, month, day}, read{is.substr(2, 2), is.substr(5, 2), is.substr(8, 2)};
        std::ranges::sort(parts), std::ranges::sort(read);
        if (read != parts)
            round_.differs("digits alone become another date (" + kind_.type + ")",
                           '"' + typed + "\" is " + is + "; " + style_);
    }
    // Whoever writes "130" means half past one, if that is a time at all.
    void writeTimeShort() const {
        const string hour = round_.oneOf(vector<string>{"1", "2", "9", "11", "20"}),
                     minute = round_.oneOf(vector<string>{"00", "09", "15", "30", "45"});
        const string typed = hour + minute, is = cell(typed, false, round_.onceIn(2) ? kind_.former : "");
        if (is != kRefused && !is.starts_with(string(2 - hour.size(), '0') + hour + ':' + minute))
            round_.differs("digits alone become another time", '"' + typed + "\" is " + is + "; " + style_);
    }
    void pasteTwoCells(const string& text) const {
        const string value = cell(text + "\n500", true);
        if (value != kRefused)
            round_.differs("one value of two pasted cells (" + kind_.type + ")",
                           '"' + text + "\" and \"500\" are " + value + "; " + style_);
    }
    // What a cell makes of it; the text itself where it isn't taken.
    string shown(const string& text) const {
        if (cell(text) == kRefused) return text;
        string shown;
        control::ControlWindow::of(cells_.control)
            ->lookAtRows([&](looks::Canvas&, vector<control::Placed>& all) {
                for (const control::Placed& placed : all)
                    if (placed.item && placed.item->name == "it") shown = placed.look.text;
            });
        return shown;
    }

  private:
    void hold(const string& place, const string& text, const string& meant, const string& is) {
        if (is != kRefused) found_.insert(is);
        // Other places may take what a column has no room for.
        if (isSame(is, meant) || meant == kRefused) return;
        round_.differs(
            (is == kRefused ? "refused by " : "another value in ") + place + " (" + kind_.type + ")",
            '"' + text + "\" is " + is + ", and in a cell " + meant + "; " + style_);
    }
    // Only where people see the column they write as it does.
    bool isOfColumn() const {
        return kind_.type.find("values") != string::npos ||
               (kind_.type.starts_with("date") && style_.find("yy") != string::npos);
    }
    // In files such numbers have their fractions behind the point in every country.
    bool isOfProgram(const string& text) const {
        return kind_.argument == 1 && text.find('.') != string::npos &&
               !zve::isNull(zve::numberFromPlainText(text));
    }
    string object(const string& more = "") const {
        return "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=" + kind_.type +
               " name=it dbname=\"it\" criteria.dialog=yes)" + more +
               ")\ncolumn(band=detail id=1 name=it tabsequence=1 x=\"1\" y=\"1\" height=\"16\" "
               "width=\"250\" " +
               style_ + ")\n";
    }
    // A date among moments is its whole day.
    bool isSame(const string& is, const string& was) const {
        if (is == was || is + " 00:00:00" == was) return true;
        const zve::Value a = zve::numberFromPlainText(is), b = zve::numberFromPlainText(was);
        return kind_.argument == 1 && !zve::isNull(a) && !zve::isNull(b) &&
               zve::compare(a, b) == std::partial_ordering::equivalent;
    }

    // ---- Places that take the value
    static string typeInto(HWND grid, long row, int column, const string& text, bool pastes = false) {
        writeOver(grid, row, column, text, pastes);
        return accepted(grid, row, column);
    }
    static string accepted(HWND grid, long row, int column) {
        string value;
        if (SendMessage(grid, ZVEM_ACCEPT_EDIT, 0, 0) >= 0) zveGetItemString(grid, row, column, &value);
        KeyPress(VK_ESCAPE);
        PumpMessages();
        return value.empty() ? kRefused : value;
    }
    string cell(const string& text, bool pastes = false, const string& former = "") const {
        cells_.send(ZVEM_DELETE_ALL);
        cells_.send(ZVEM_INSERT_ROW);
        if (!former.empty()) zveSetItemString(cells_.control, 1, 1, former.c_str());
        return typeInto(cells_.control, 1, 1, text, pastes);
    }
    string cell(const std::function<void(HWND grid)>& type) const {
        cells_.send(ZVEM_DELETE_ALL);
        cells_.send(ZVEM_INSERT_ROW);
        type(cells_.control);
        return accepted(cells_.control, 1, 1);
    }
    string argument(const string& text) const {
        PZVT_ARGVALUES values;
        const bool isTaken = During(
            [&] {
                return zveArgumentsDialog(cells_.control, {{{"it", kind_.argument}}}, values);
            },
            [&](HWND dialog) {
                type_(text);
                Press(dialog, IDOK);
            });
        return isTaken ? zve::plainText(values.values.at(0)) : kRefused;
    }
    string criterion(const string& text) const {
        const Running running(object(" retrieve=\"SELECT 1 AS it\""));
        PZV_EXPRREQUEST request;
        const auto criteria = During([&] { return zveCriteriaDialog(running.control, request, ""); },
                                     [&](HWND dialog) {
                                         type_(text);
                                         Press(dialog, IDOK);
                                     });
        if (!criteria) return kRefused;
        const size_t begin = criteria->find('"') + 1;
        return zveUnescapeText(criteria->substr(begin, criteria->rfind('"') - begin));
    }
    string file(const string& text) const {
        const string path = string(std::getenv("TMPDIR")) + "/typed.txt";
        std::ofstream(path) << "it\n" << text << "\n";
        cells_.send(ZVEM_DELETE_ALL);
        const bool isTaken = cells_.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str())) > 0;
        return isTaken ? cells_.text(1, 1) : kRefused;
    }

    // ---- Views of the painter
    // The view's grid, which has the keys then.
    HWND show(const char* view) const {
        painter_->registry->QueryService<IVS_PaneManager>()->ShowView(view);
        PumpMessages();
        const HWND focus = GetFocus();
        return GetClassName(focus) == "kxzv90" ? focus : GetParent(focus);
    }
    string dataView(const string& text) const {
        const HWND grid = show(PZVIEW_DATA);
        return typeInto(grid, SendMessage(grid, ZVEM_INSERT_ROW, 0, 0), 1, text);
    }
    // That of a new row, as the preview has it.
    string initialValue(const string& text) const {
        if (typeInto(show(PZVIEW_COLUMNS), 1, PZVCELL_INITIAL, text) == kRefused) return kRefused;
        SendMessage(GetParent(show(PZVIEW_PREVIEW)), WM_TIMER, 1, 0);  // follows the design
        const HWND preview = PreviewOf(*painter_);
        string value;
        zveGetItemString(preview, SendMessage(preview, ZVEM_INSERT_ROW, 0, 0), 1, &value);
        return value;
    }

    // ---- Places that look for it among the values that it had elsewhere
    void run(const string& sql, const KX_DBROW& values = {}) const {
        if (!kxvmDbPrepare(db_, sql) || !kxvmDbExecute(db_, values))
            round_.differs("the database refuses it", sql + ": " + db_.errorText);
    }
    string foundBy(const string& condition, const std::function<long(const Running&)>& retrieve) const {
        const Running running(
            object(" retrieve=\"" + zveEscapeText("SELECT it FROM typed" + condition) + '"'));
        zveSetTransObject(running.control, &db_);
        return retrieve(running) < 0 ? kRefused : foundIn(running);
    }
    void addRows() const {
        looking_.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(""));
        looking_.send(ZVEM_FILTER);
        looking_.send(ZVEM_DELETE_ALL);
        run("DROP TABLE IF EXISTS typed");
        const bool isMaria =
            kxvmDbDialect(db_).kind == KX_DBDIALECT::MYSQL;  // there a TIMESTAMP ends in 2038
        run("CREATE TABLE typed (it " +
            (isMaria && kind_.type == "datetime" ? "DATETIME(6)" : kind_.sqlType) + ")");
        for (const string& value : found_) {
            zveSetItemString(looking_.control, looking_.send(ZVEM_INSERT_ROW), 1, value.c_str());
            run("INSERT INTO typed VALUES (?)", {value});
        }
    }
    string foundIn(const Running& running) const {
        std::set<string> values;
        for (long row = 1; row <= running.send(ZVEM_ROW_COUNT); ++row) {
            const string value = running.text(row, 1);
            if (std::ranges::none_of(values, [&](const string& each) { return isSame(each, value); }))
                values.insert(value);
        }
        string all;
        for (const string& value : values) all += (all.empty() ? "" : " and ") + value;
        return all.empty() ? "nothing" : all;
    }
    string criteria(const string& text) const {
        return foundBy("", [&](const Running& running) {
            return During([&] { return running.retrieve(); },
                          [&](HWND dialog) {
                              TypeText(text);
                              Press(dialog, IDOK);
                          });
        });
    }
    string selected(const string& text) const {
        kxvmDbDescribeSelect(db_, "SELECT it FROM typed");
        const KX_DBASKED asked{db_.columns.at(0), "it", "="};
        const auto condition = pzvConditionInSql(db_, asked, text);
        if (!condition) return kRefused;
        return foundBy(" WHERE " + *condition, [](const Running& running) {
            return During([&] { return running.retrieve(); }, [](HWND dialog) { Press(dialog, IDOK); });
        });
    }
    string filter(const string& text) const {
        return filtered([&](HWND dialog) {
            SetFocus(GetDlgItem(dialog, control::filter_question::kValue));
            TypeText(text);
        });
    }
    string condition(const string& text) const {
        using control::filter_question::kCondition;
        return filtered(
            [&](HWND dialog) { SetDlgItemText(dialog, kCondition, "it = \"" + zveEscapeText(text) + '"'); });
    }
    string filtered(const std::function<void(HWND dialog)>& type) const {
        const long answer = During([&] { return looking_.send(ZVEM_SET_FILTER); },
                                   [&](HWND dialog) {
                                       type(dialog);
                                       Press(dialog, IDOK);
                                   });
        if (answer < 0) return kRefused;
        looking_.send(ZVEM_FILTER);
        const string found = foundIn(looking_);
        looking_.send(ZVEM_SET_FILTER, reinterpret_cast<LPARAM>(""));
        looking_.send(ZVEM_FILTER);
        return found;
    }
    string find(const string& text) const {
        using finding::kText, finding::kDirection;
        PZVT_FINDREQUEST request;
        const bool isFound =
            During([&] { return zvFindIt(looking_.control, looking_.control, request, PZVT_FIND::ASK); },
                   [&](HWND dialog) {
                       SetDlgItemText(dialog, kText, text);
                       SendDlgItemMessage(dialog, kDirection, CB_SETCURSEL, 2, 0);
                       Press(dialog, IDOK);
                   });
        return isFound ? looking_.text(looking_.send(ZVEM_CURRENT_ROW), 1) : kRefused;
    }

    void (*type_)(std::string_view text) = TypeText;  // into dialogs
    Round& round_;
    KX_TRANSACTION& db_;
    const Kind& kind_;
    const string style_;
    const MessageBoxAnswers boxes_{[](const ShownMessageBox& box) {
        return (box.flags & 0xF) >= MB_YESNOCANCEL ? IDNO : IDOK;  // nothing is saved
    }};
    HWND document_ = nullptr;
    PZV_PAINTER* painter_ = nullptr;
    const Running cells_, looking_;
    std::set<string> found_;
};

// A part of an entry's name is typed into a list: what that marks is what the cell gets.
void typeIntoList(Round& round) {
    const vector<string> names = {"Scone", "Disco", "Roll", "Scone with jam"}, codes = {"1", "2", "3", "4"};
    string values;
    for (size_t i = 0; i < names.size(); ++i) values += names[i] + '\t' + codes[i] + '/';
    const string allowed = round.onceIn(2) ? "yes" : "no",
                 former = round.oneOf(vector<string>{"", "Sco", "2"});
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=char(20) name=it "
        "values=\"" +
        values +
        "\"))\ncolumn(band=detail id=1 name=it tabsequence=1 x=\"1\" y=\"1\" "
        "height=\"16\" width=\"250\" ddlb.allowedit=" +
        allowed + ")\ndata(\"" + former + "\")\n");
    const string& name = round.oneOf(names);
    const size_t first = size_t(round.onceIn(2) ? 0 : round.below(int(name.size())));
    const string typed = name.substr(first, size_t(1 + round.below(int(name.size()))));
    SetFocus(running.control);
    TypeText(typed);
    const string marked = MarkedInList(running.control);
    running.send(ZVEM_ACCEPT_EDIT);
    const string value = running.text(1, 1);
    const auto taken = std::ranges::find(codes, value);
    const string is = taken == codes.end() ? "" : names[size_t(taken - codes.begin())];
    if (is != marked)
        round.differs("a list marks another entry than the cell gets",
                      '"' + typed + "\" over \"" + former + "\" marks \"" + marked + "\" and gives \"" +
                          value + "\", others allowed: " + allowed);
    if (!first && typed != former && !is.starts_with(typed))
        round.differs("half a name is stored as a code",
                      '"' + typed + "\" over \"" + former + "\" gives \"" + value + '"');
}

// On the screen nobody sees whether the signs of a mask are stored: as in the other rows of the column.
void typeBesideOthers(Round& round) {
    const struct {
        string mask;
        vector<std::pair<string, string>> texts;  // with its signs, and without
    } kinds[] = {{"!!-####", {{"XY-0099", "XY0099"}, {"AB-0100", "AB0100"}, {"AB-01", "AB01"}}},
                 {"(###) ###-####", {{"(555) 123-4567", "5551234567"}, {"(508) 555", "508555"}}},
                 {"aa/xx", {{"äb/12", "äb12"}, {"xy/z", "xyz"}, {"x1/-4", "x1-4"}}}};
    const auto& kind = round.oneOf(kinds);
    const auto &other = round.oneOf(kind.texts), &text = round.oneOf(kind.texts);
    const bool hasSigns = round.onceIn(2), typesSigns = round.onceIn(2), pastes = round.onceIn(2);
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=char(20) name=it))\n"
        "column(band=detail id=1 name=it tabsequence=1 x=\"1\" y=\"1\" height=\"16\" width=\"250\" "
        "editmask.mask=\"" +
        kind.mask + "\")\ndata(\"" + (hasSigns ? other.first : other.second) + "\")\n");
    const long row = running.send(ZVEM_INSERT_ROW);
    const string& typed = typesSigns ? text.first : text.second;
    writeOver(running.control, row, 1, typed, pastes);
    running.send(ZVEM_ACCEPT_EDIT);
    const string &value = running.text(row, 1), &wanted = hasSigns ? text.first : text.second;
    if (value != wanted)
        round.differs("a column gets texts with and without the signs of its mask",
                      '"' + typed + (pastes ? "\" pasted" : "\" typed") + " beside \"" + running.text(1, 1) +
                          "\" is \"" + value + "\"; " + kind.mask);
}

}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    KX_APPRECORD* app = kxsysStartFrame(zvResources(), PZV_Create);
    const Server file{{.database = string(std::getenv("TMPDIR")) + "/typed.db", .create = true}, {}};
    const Server server = serverFor(round.seed()).value_or(file);
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, server.login, server.password)) round.differs("no connection", db.errorText);
    for (int step = 0; step < 10; ++step) {
        if (!round.next()) continue;
        typeIntoList(round);
        typeBesideOthers(round);
        const string country = round.oneOf(kCountries);
        const Kind& kind = round.oneOf(kKinds);
        const string style = round.oneOf(kind.styles);
        string text = round.oneOf(kind.texts);
        if (round.onceIn(3)) text = writtenElsewhere(text, kind, round.oneOf(kCountries));
        kxvmUseLocaleFormats(country);
        round.tell(country + ": " + text + " in " + kind.type + ", " + style);
        Typist typist(round, db, app, kind, style);
        // Masks for numbers pass over what isn't one while it is typed.
        if (!style.starts_with("editmask.mask=\"#")) typist.typeEverywhere(text);
        if (const string shown = typist.shown(text); shown != text) typist.typeEverywhere(shown);
    }
    kxsysEndFrame();
    return round.hasDifference();
}
