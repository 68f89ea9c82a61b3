// Takes the same texts into a column by keys, from the clipboard and out of files: the same values come in,
// and the same texts are refused.
#include <fstream>
#include <map>
#include <set>

#include "control/control.h"
#include "control/output/zip.h"
#include "engine/format/display_format.h"
#include "engine/format/written_value.h"
#include "painter/frame/entry.h"
#include "round.h"
#include "runtime/formats/locale_formats.h"
#include "tests/control/running.h"
#include "win32/system.h"
#include "win32/testing.h"
#include "win32/testing_dialogs.h"
#include "written_cell.h"

namespace {

struct Kind {
    string type;
    vector<string> styles, texts;
    std::set<string> shared = {};  // several entries are called so
};
const string kPayments = "values=\"Cash\tC/Debit card\tD/Cheque\tQ/\"";
const string kStates = "values=\"Paid\t1/Part paid\t2/Open\t30/\"";
const string kLots = "values=\"001369\t37/000037\t12/000012\t5/\"";  // codes that others have as numbers
const string kPeople = "values=\"Núria\t1/Nuria Gómez\t2/García Pérez\t30/Peña\t4/Pena\t5/\"";
const string kDepartments =
    "ddzv.name=dd_departments ddzv.displaycolumn=dept_name ddzv.datacolumn=dept_id ddzv.autoretrieve=yes";
const string kTowns = "ddzv.name=department_grid ddzv.displaycolumn=location ddzv.datacolumn=dept_id";
const vector<string> kOfLists = {"ddlb.limit=0",
                                 "ddlb.limit=0 ddlb.allowedit=yes",
                                 "ddlb.limit=0 ddlb.nilisnull=yes",
                                 "edit.limit=0 edit.codetable=yes",
                                 "edit.limit=0 edit.codetable=yes edit.validatecode=yes",
                                 "editmask.mask=\"XXXXXXXXXX\" editmask.codetable=yes"};
const Kind kKinds[] = {
    {"char(1) " + kPayments, kOfLists, {"Cash", "cash", "C", "Debit card", "DEBIT CARD", "X", "Cheques"}},
    {"char(1) " + kPayments, {"radiobuttons.columns=1"}, {"Cash", "C", "DEBIT CARD", "X", "Cheques"}},
    {"char(1)",
     {"checkbox.text=\"Active\" checkbox.on=\"A\" checkbox.off=\"T\"",
      "checkbox.text=\"Active\" checkbox.on=\"A\" checkbox.off=\"T\" checkbox.other=\"C\""},
     {"A", "T", "Active", "C", "no"}},
    {"long " + kStates, kOfLists, {"Paid", "part paid", "1", "30", "31", "9999", "Unpaid"}},
    {"long " + kPeople,
     kOfLists,
     {"Nuria", "Núria", "garcia perez", "García Perez", "Peña", "PENA", "Ñuria"}},
    {"char(20) " + kPeople, kOfLists, {"Nuria", "Núria", "García Perez", "Peña", "pena"}},
    {"long " + kLots, kOfLists, {"000037", "000012", "001369", "000099", "000005"}},
    {"long",
     {kDepartments, kDepartments + " ddzv.allowedit=yes"},
     {"Sales", "sales", "500", "100", "9999", "Nobody"}},
    {"long",
     {kTowns, kTowns + " ddzv.allowedit=yes"},
     {"Lyon", "lyon", "Porto", "500", "Nowhere"},
     {"Lyon", "lyon"}},
    {"char(20)",
     {kTowns, kTowns + " ddzv.allowedit=yes"},
     {"LYON", "Lyon", "Porto", "500"},
     {"LYON", "Lyon"}},
    {"char(20)",
     {"edit.limit=0", "edit.limit=0 edit.case=upper", "edit.limit=0 edit.case=lower", "edit.limit=5",
      "edit.limit=8 edit.case=upper", "ddlb.limit=0 ddlb.allowedit=yes ddlb.case=upper"},
     {"Straße", "abc", "ABC", "İstanbul", "Ǆ", "ΟΔΟΣ", "12345", "123456", "a b", "日本", "ﬁn"}},
    {"char(20)",
     {"editmask.mask=\"###-####\"", "editmask.mask=\"!!!-##\"", "editmask.mask=\"aa/##\"",
      "editmask.mask=\"xxxxx\"", "editmask.mask=\"^^^\""},
     {"555-1234", "5551234", "555", "abc-12", "ABC12", "äb/12", "none", "12345678", "Straße", "a-b"}},
    {"long",
     {"edit.limit=0", "edit.limit=3", "editmask.mask=\"##0\"", "editmask.mask=\"#,##0\"",
      "editmask.mask=\"###0\" editmask.spin=yes editmask.spinrange=\"1~~~~50\""},
     {"51", "50", "0", "-3", "12.5", "1234", "007", "12345", "five"}},
    {"decimal(2)",
     {"edit.limit=0", "edit.limit=5", "editmask.mask=\"##0.0\"", "editmask.mask=\"#,##0.00\""},
     {"51", "0.5", "-3", "12.55", "12.555", "1234.5", "99999.99", "$1.50", "five"}},
    {"date",
     {"edit.limit=0", "editmask.mask=\"dd.mm.yyyy\"", "editmask.mask=\"dd.mm.yy\"",
      "editmask.mask=\"yyyy-mm-dd\" editmask.spin=yes editmask.spinrange=\"2000-01-01~~~~2026-12-31\""},
     {"2026-12-05", "20261228", "1999-12-31", "2027-01-01", "1850-06-15", "2026-02-30"}},
    {"long validation=\"it > 5 and it < 100\"", {"edit.limit=0", "edit.limit=2"}, {"5", "6", "99", "100"}},
};
constexpr const char *kTabs = "txt", *kCommas = "csv", *kSemicolons = "semicolons.csv", *kSheet = "xlsx",
                     *kXml = "xml";
constexpr const char* kForms[] = {kTabs, kCommas, kSemicolons, kSheet, kXml};
// What people see above the column, and its own name.
constexpr const char* kHeadings[] = {"Its value:", "its value", "ITS  VALUE ", "it", "It"};
constexpr const char* kCountries[] = {"en_US", "en_US", "de_DE", "sv_SE", "hu_HU", "ja_JP"};
constexpr const char* kRefused = "refused";

string object(const string& type, const string& style) {
    return "release 9;\nzevoform(units=1)\ndetail(height=20)\ntable(column=(type=" + type +
           " name=it dbname=\"it\") column=(type=char(9) name=rest))\ntext(band=header name=it_t text=\"" +
           kHeadings[0] +
           "\")\ncolumn(band=detail id=1 name=it tabsequence=1 x=\"1\" y=\"1\" "
           "height=\"16\" width=\"250\" " +
           style + ")\n";
}

class Ways {
  public:
    Ways(Round& round, const Kind& kind, string style)
        : round_(round), kind_(kind), style_(std::move(style)), cells_(object(kind.type, style_)) {}

    void hold(const vector<string>& texts) {
        vector<string> wanted;
        for (const string& text : texts) {
            if (isChoice()) {
                wanted.push_back(chosen(text));
                continue;
            }
            wanted.push_back(entered(text, true));
            if (kind_.type.ends_with(kLots) && kLots.find(text + '\t') == string::npos &&
                wanted.back() != kRefused)
                differs("a code that the list doesn't show", text, wanted.back());
            if (kind_.shared.contains(text) && wanted.back() != kRefused)
                differs("one of several with a name", text, wanted.back());
            const string typed = entered(text, false);
            // Keys that have no place in a field are passed over.
            const bool passesOver =
                style_.find("mask=") != string::npos || style_.find("limit=0") == string::npos;
            if (typed != wanted.back() && !passesOver)
                differs("typed and pasted", text, typed + ", and pasted " + wanted.back());
        }
        for (const char* form : kForms) compare(form, texts, wanted);
    }

  private:
    void differs(const string& what, const string& text, const string& how) {
        round_.differs(what + " (" + kind_.type.substr(0, kind_.type.find(' ')) + ")",
                       '"' + text + "\" is " + how + "; " + kind_.type + ' ' + style_);
    }
    // Decimals at the end count for nobody.
    bool isSame(const string& is, const string& was) const {
        const bool isNumber = kind_.type.starts_with("long") || kind_.type.starts_with("decimal");
        return is == was || (isNumber && std::atof(is.c_str()) == std::atof(was.c_str()));
    }
    string entered(const string& text, bool pastes) {
        cells_.send(ZVEM_DELETE_ALL);
        cells_.send(ZVEM_INSERT_ROW);
        const size_t told = boxes_.shown().size();
        writeOver(cells_.control, 1, 1, text, pastes);
        const string shown = zveGetEditText(cells_.control);
        const bool isCut = shown.size() < text.size() && text.starts_with(shown);
        const bool isTaken = cells_.send(ZVEM_ACCEPT_EDIT) >= 0 && boxes_.shown().size() == told && !isCut;
        const string value = cells_.text(1, 1);
        KeyPress(VK_ESCAPE);
        return isTaken ? value : kRefused;
    }
    bool isChoice() const { return style_.starts_with("radiobuttons") || style_.starts_with("checkbox"); }
    // Nobody types into these: a key leads to each value that they have.
    string chosen(const string& text) {
        static const std::map<string, string> names = {{"Cash", "C"}, {"DEBIT CARD", "D"}, {"Active", "A"}};
        const string value = names.contains(text) ? names.at(text) : text;
        cells_.send(ZVEM_DELETE_ALL);
        SetFocus(cells_.control);
        zveSetCurrentCell(cells_.control, cells_.send(ZVEM_INSERT_ROW), 1);
        for (int state = 0; state < 3; ++state) {
            KeyPress(style_.starts_with("checkbox") ? VK_SPACE : VK_RIGHT);
            if (cells_.text(1, 1) == value) return value;
        }
        return kRefused;
    }
    // As other programs write it, each text in its row. Some rows between them hold nothing.
    static string content(const string& form, const std::map<long, string>& rows) {
        string text;
        const char separator = form == kTabs ? '\t' : form == kCommas ? ',' : ';';
        long last = 0;
        for (const auto& [row, cell] : rows) {
            const string rest = last ? "x" : "rest";
            if (form == kXml) {
                if (last) text += "<row><it>" + cell + "</it></row>";
            } else if (form == kSheet) {
                text += "<row r='" + std::to_string(row) + "'><c t='inlineStr'><is><t>" + cell +
                        "</t></is></c><c t='inlineStr'><is><t>" + rest + "</t></is></c></row>";
            } else {
                for (; last + 1 < row; ++last) text += (last % 2 ? string() : string(1, separator)) + "\r\n";
                text += '"' + cell + '"' + separator + rest + "\r\n";
            }
            last = row;
        }
        if (form == kXml) return "<rows>" + text + "</rows>";
        return form == kSheet ? workbook(text) : text;
    }
    static string workbook(const string& rows) {
        control::Zip zip;
        string file;
        for (const auto& [name, content] :
             {std::pair("xl/workbook.xml", string("<workbook><sheets><sheet r:id='a'/></sheets></workbook>")),
              {"xl/_rels/workbook.xml.rels",
               "<Relationships><Relationship Id='a' Target='s.xml'/></Relationships>"},
              {"xl/s.xml", "<worksheet><sheetData>" + rows + "</sheetData></worksheet>"}}) {
            zip.begin(file, name);
            zip.write(file, content);
        }
        zip.finish(file);
        return file;
    }
    void compare(const string& form, const vector<string>& texts, const vector<string>& wanted) {
        cells_.send(ZVEM_DELETE_ALL);
        std::map<long, string> file{{1, round_.oneOf(kHeadings)}};
        vector<long> places;
        for (const string& text : texts) {
            places.push_back(file.rbegin()->first + 1 + (form != kXml && round_.onceIn(3) ? 2 : 0));
            file[places.back()] = text;
        }
        const string path = string(std::getenv("TMPDIR")) + "/texts." + form;
        std::ofstream(path, std::ios::binary) << content(form, file);
        const long count = cells_.send(ZVEM_IMPORT, reinterpret_cast<LPARAM>(path.c_str()));
        const string told = zveLastMessage(cells_.control);
        const auto refused = std::ranges::count(wanted, kRefused);
        if (count < 0 && refused) return;          // a text that the column can't hold ends the import
        const bool isDate = kind_.type == "date";  // in the order of this desktop, which no file denies
        if (told.find("was read as") != string::npos && !isDate) return;  // it could mean two things
        if (count != std::ssize(texts)) return differs("no import of " + form, texts[0], told);
        for (size_t at = 0; at < texts.size(); ++at)
            if (const string is = cells_.text(long(at) + 1, 1);
                !isSame(is, wanted[at]) && wanted[at] != kRefused)
                differs("another value from " + form, texts[at], is + ", and pasted " + wanted[at]);
        const auto first = std::ranges::find(wanted, kRefused) - wanted.begin();
        const string rows = refused == 1 ? "A new row breaks" : std::to_string(refused) + " new rows break";
        bool isTold = told.starts_with(rows);
        for (size_t at = 0; at < texts.size(); ++at) {
            const string place = std::to_string(places[at] - (form == kXml)) + " of the file: ";
            const bool isNamed = told.find((refused == 1 ? " row " : "\nRow ") + place) != string::npos;
            isTold = isTold && isNamed == (wanted[at] == kRefused);
        }
        if (refused ? !isTold : told.find("of the file") != string::npos)
            differs("other refusals from " + form, texts[refused ? size_t(first) : 0],
                    (refused ? "refused when pasted, and the import says: " : "taken when pasted: ") + told);
    }

    Round& round_;
    const Kind& kind_;
    const string style_;
    const MessageBoxAnswers boxes_{[](const ShownMessageBox&) { return IDOK; }};
    const Running cells_;
};

}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();  // opens what drops down
    for (int step = 0; step < 10; ++step) {
        if (!round.next()) continue;
        const Kind& kind = round.oneOf(kKinds);
        const string style = round.oneOf(kind.styles);
        vector<string> texts;
        for (int text = round.below(4); text >= 0; --text) texts.push_back(round.oneOf(kind.texts));
        const string country = round.oneOf(kCountries);
        kxvmUseLocaleFormats(country);
        // People write fractions and dates as their country does.
        const bool hasFractions = kind.type.starts_with("long") || kind.type.starts_with("decimal");
        string all;
        for (string& text : texts) {
            if (hasFractions) std::ranges::replace(text, '.', zve::formatSettings().decimalPoint);
            const zve::Value day = kind.type == "date" && style.starts_with("edit.")
                                       ? zve::parseValue(text, zve::Type::Date)
                                       : zve::Value();
            if (!zve::isNull(day)) text = zve::displayText(day);
            all += text + ", ";
        }
        round.tell(country + ": " + all + "into " + kind.type + ' ' + style);
        Ways(round, kind, style).hold(texts);
    }
    return round.hasDifference();
}
