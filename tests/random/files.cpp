// Saves the rows of random objects in each form of file; all hold the values that the window shows.
#include <chrono>
#include <cmath>

#include "ascii/ascii.h"
#include "ascii/utf8.h"
#include "control/data/unzip.h"
#include "engine/format/display_format.h"
#include "stock_program.h"
#include "tests/content.h"

namespace {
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
// Whether a spreadsheet with that format shows a number with the same decimals and percents.
bool looksAs(const string& format, const string& text) {
    const string code = format.substr(0, format.find(';'));
    const auto decimalsIn = [](const string& number, char point, const char* digits) {
        const size_t begin = std::min(number.find(point), number.size() - 1) + 1;
        return std::min(number.find_first_not_of(digits, begin), number.size()) - begin;
    };
    const size_t shown = decimalsIn(text, zve::formatSettings().decimalPoint, "0123456789");
    const bool isOfColumn = code == "General" || code == "0.00";  // whose cells have none of their own
    return (code.find('%') == string::npos) == (text.find('%') == string::npos) &&
           (isOfColumn || (shown >= decimalsIn(code, '.', "0") && shown <= decimalsIn(code, '.', "0#")));
}
// Row by row, each cell by its column's name.
using Table = vector<std::map<string, string>>;

class Files : StockProgram {
  public:
    explicit Files(Round& round) : StockProgram(round) {}

    void hold() {
        HWND control = open("object");
        if (!control) return round_.differs("no rows come", "");
        if (round_.next() && !design_.isFixed && round_.onceIn(2)) type(control);
        compare(control, "preview");
        close();
        std::filesystem::rename(file("qrf"), file("kept.qrf"));
        control = run({"object", library(), 0, {}, 0});
        if (!control) return round_.differs("no run window", "");
        if (round_.next()) sort(control, "run window");
        compare(control, "run window");
        close();
        control = open(file("kept.qrf"));
        if (!control) return round_.differs("no report file", "");
        compare(control, "report file");
        close();
    }

  private:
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
    string inWorkbook(const char* name) const {
        control::UnzipRoom room;
        return control::UnzippedFile(ContentOf(file("xlsx")), name, room, [] { return true; }).value_or("");
    }
    static vector<string> allOf(const string& text, const char* pattern) {
        const std::regex part(pattern);
        vector<string> found;
        for (std::sregex_iterator each(text.begin(), text.end(), part), end; each != end; ++each)
            found.push_back(plainText((*each)[1]));
        return found;
    }
    // By the names of the columns: that of the cells, and another one that some of them have by a rule.
    std::map<string, vector<string>> formats() const {
        const string sheet = inWorkbook("xl/sheet.xml"), styles = inWorkbook("xl/styles.xml");
        const vector<string> names = allOf(sheet.substr(0, sheet.find("</row>")), "<t [^>]*>([^<]*)"),
                             codes = allOf(styles, "formatCode=\"([^\"]*)"),
                             ruled = allOf(sheet, "sqref=\"([A-Z]+)");
        std::map<string, vector<string>> found;
        for (size_t at = 0; at < names.size(); ++at) found[names[at]] = {codes.at(at)};
        for (size_t at = 0; at < ruled.size(); ++at)
            found[names.at(size_t(ruled[at][0] - 'A'))].push_back(codes.at(names.size() + at));
        return found;
    }
    Table workbook() const {
        const string sheet = inWorkbook("xl/sheet.xml");
        vector<vector<string>> lines;
        static const std::regex part("<row>|<c [^>]*/>|<v>([^<]*)|<t [^>]*>([^<]*)");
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
    void compare(HWND control, const string& where) const {
        saveAs({"txt", "csv", "xlsx", "xml", "qrf"}, control, where);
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
        const std::map<string, vector<string>> formats = this->formats();
        hold("window", cells(control), [&](const string& name, const string& is, const string& was) {
            if (isText(name)) return ascii::isUtf8(is, [] { return true; });
            if (!isNumber(was) || (is.empty() && design_.hidesRepeats)) return true;
            const vector<string>& codes = formats.at(name);
            const auto isSame = [&](const string& code) { return looksAs(code, is); };
            if (is.find_first_of("0123456789") != string::npos && std::ranges::none_of(codes, isSame))
                round_.differs("another look in the spreadsheet of the " + where,
                               name + " shows \"" + is + "\" and there " + codes[0]);
            return showsNumber(is, std::atof(was.c_str()));
        });
    }
};
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    Files(round).hold();
    return round.hasDifference();
}
