// Makes new objects on tables such as people have, and reads whether their pages show all of it in order.
#include <cmath>
#include <map>
#include <sstream>

#include "ascii/ascii.h"
#include "control/crosstab/dialog.h"
#include "control/window/control_window.h"
#include "dialogs/datasource/new_object.h"
#include "dialogs/datasource/quick_select.h"
#include "dialogs/presentation/label_options.h"
#include "dialogs/presentation/picking.h"
#include "host/commands.h"
#include "host/database_session.h"
#include "looks/number_text.h"
#include "painter/editing/apply_select.h"
#include "painter/editing/groups.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/print_settings.h"
#include "painter/selection/selection.h"
#include "round.h"
#include "runtime/formats/locale_formats.h"
#include "tests/painter/driven_dialogs.h"
#include "tests/painter/program.h"

namespace {
using control::Placed;

// ---- Tables

struct Kind {
    vector<string> names, types, values;
};
const vector<Kind> kKinds = {
    {{"name", "company", "contact", "name_of_the_contact_person"},
     {"VARCHAR(40)", "VARCHAR(100)", "TEXT", "CHAR(60)", ""},
     {"Zoë Li", "Miller & Sons", "Ana María Fernández de la Vega", "Gesellschaft für Wärmetechnik GmbH"}},
    {{"address", "street", "delivery_address"},
     {"VARCHAR(60)", "VARCHAR(200)", "TEXT", ""},
     {"5 Elm St", "Karl-Theodor-von-Dalberg-Straße 117b, 63739 Aschaffenburg",
      "Flat 12, 4th Floor, Wellington Mansions, 221 Upper Street"}},
    {{"iban", "account", "bank_account_of_the_supplier"},
     {"CHAR(22)", "VARCHAR(22)", "VARCHAR(34)", "TEXT", ""},
     {"DE89370400440532013000", "GB33BUKB20201555555555", "CH9300762011623852957"}},
    {{"code", "no", "article_number"},
     {"CHAR(8)", "VARCHAR(12)", "VARCHAR(30)", "TEXT"},
     {"A-17", "00417", "MW-2207M"}},
    {{"note", "remarks", "what_was_agreed_by_phone"},
     {"VARCHAR(500)", "TEXT", "VARCHAR(80)"},
     {"Call back", "Ring twice.\nThe dog is friendly.",
      "Pays late, but always.\n\nAsk for Mr. Öz.\nNo parcels"}},
    {{"amount", "price", "total_of_the_last_year"},
     {"DECIMAL(12,2)", "NUMERIC(8,2)", "REAL", ""},
     {"0", "12.5", "-1234.56", "98765.43"}},
    {{"measured", "exact_value"},
     {"DOUBLE PRECISION", "NUMERIC(24,12)"},
     {"0.000000009667", "-12345.6789012345", "-9.85536563672972e-09"}},
    {{"pieces", "n", "number_of_employees"}, {"INTEGER", "BIGINT", "SMALLINT"}, {"0", "7", "-3", "12000"}},
    {{"day", "due", "date_of_the_first_delivery"}, {"DATE"}, {"2026-12-28", "1999-01-05"}},
    {{"hour", "starts_at"}, {"TIME"}, {"08:15:00", "23:59:58.250"}},
    {{"changed", "moment_of_the_last_change"},
     {"TIMESTAMP", "DATETIME"},
     {"2026-12-28 22:58:58", "1999-01-05 08:15:30.125"}},
    {{"active", "wants_to_get_letters"}, {"BOOLEAN", "CHAR(1)"}, {"1", "0"}},
    {{"picture"}, {"BLOB"}, {"x"}}};

struct Column {
    string name, type;
    vector<string> values{};  // by row; empty: missing
    bool isText() const { return type.empty() || type == "TEXT" || type.find("CHAR") != string::npos; }
};

// ---- Styles, and the dialogs in which people say what they want

struct Style {
    const char* name;
    PZV_NEWSTYLE code;
    bool hasHeadings = false;  // over its columns
};
constexpr Style kStyles[] = {{"Tabular", PZV_NEWSTYLE::TABULAR, true}, {"Grid", PZV_NEWSTYLE::GRID, true},
                             {"Freeform", PZV_NEWSTYLE::FREEFORM},     {"Group", PZV_NEWSTYLE::GROUP, true},
                             {"N-Up", PZV_NEWSTYLE::N_UP, true},       {"Label", PZV_NEWSTYLE::LABEL},
                             {"Crosstab", PZV_NEWSTYLE::CROSSTAB},     {"RichText", PZV_NEWSTYLE::RICHTEXT}};

struct Wanted {
    Style style;
    vector<int> columns{};  // by their places in Quick Select
    int group = 1;          // by which of them, from 1
    int stock = 0;          // of the labels, from 0
    string expression{};
} wanted;

void answerDialog(HWND, UINT, std::uintptr_t, DWORD) {
    static HWND last;
    const HWND dialog = GetActiveWindow();
    if (!dialog || dialog == kxsysGetApp()->frameWindow || std::exchange(last, dialog) == dialog) return;
    const string title = GetWindowText(dialog);
    if (title == "New Zevoform") {
        using enum new_object::Id;
        Press(dialog, kFirstStyle + int(wanted.style.code));
        Press(dialog, kQuickSelect);
    } else if (title == "Quick Select") {
        using enum quick_select::Id;
        SetFocus(GetDlgItem(dialog, kTables));
        KeyPress(VK_RETURN);
        SetFocus(GetDlgItem(dialog, kColumns));
        for (int at = 0; at <= wanted.columns.back(); ++at, KeyPress(VK_DOWN))
            if (std::ranges::count(wanted.columns, at)) KeyPress(VK_SPACE);
    } else if (title == "Group Report") {
        using enum picking::Id;
        const HWND page = Holder(dialog, kAdd);
        zveSendMessage(GetDlgItem(page, kSource), ZVEM_GO_TO_ROW, 0, wanted.group);
        Press(page, kAdd);
        return PressSheet(dialog, PSBTN_OK);
    } else if (title == "Crosstab Definition") {
        using enum control::crosstab_dialog::Id;
        for (const int to : {kToRows, kToColumns, kToValues}) {
            Press(dialog, to);
            SetFocus(GetDlgItem(dialog, kSource));
            KeyPress(VK_DOWN);
        }
    } else if (title == "Specify Label Specifications") {
        SetFocus(GetDlgItem(dialog, label_options::kStock));
        for (int at = 0; at < wanted.stock; ++at) KeyPress(VK_DOWN);
    } else if (title == "Modify Expression") {
        TypeText(wanted.expression);
    }
    Press(dialog, IDOK);
}

// ---- What stands on pages

struct Text {
    const Placed& placed;
    RECT ink;
    int missing;  // to hold the text in one line, or else its longest word

    const control::Item& item() const { return *placed.item; }
    const string& says() const { return placed.look.text; }
    const vector<string>& lines() const { return placed.look.lines; }
    UINT alignment() const { return placed.look.textFlags & (DT_RIGHT | DT_CENTER); }
    bool isInRow() const {
        return item().kind == ZVE_CONTROLKIND::COLUMN && placed.band->kind == ZVE_BANDKIND::DETAIL;
    }
};

string withoutBlanks(string text) {
    std::erase_if(text, [](unsigned char sign) { return std::isspace(sign); });
    return text;
}

Text measured(HDC dc, const Placed& placed) {
    const looks::Look& look = placed.look;
    const win32::Selected font(
        dc, win32::Owned(looks::CreateAttributeFont(look.font->font, GetDeviceCaps(dc, LOGPIXELSY), 1)));
    const auto widest = [&](const vector<string>& texts) {
        int width = 0;
        for (const string& text : texts) width = std::max(width, GetTextExtent(dc, text).cx);
        return width;
    };
    vector<string> whole{look.text};
    if (look.lines.size() > 1) {
        whole.clear();
        std::istringstream words(look.text);
        for (string word; words >> word;) whole.push_back(word);
    }
    RECT ink = placed.rect;
    ink.bottom = ink.top + look.lineHeight * int(look.lines.size());
    if (look.textFlags & DT_RIGHT)
        ink.left = ink.right - widest(look.lines);
    else if (!(look.textFlags & DT_CENTER))
        ink.right = ink.left + widest(look.lines);
    // The digits of a number that has hardly room stand closer.
    if (look.textFlags & looks::kNumberText) IntersectRect(&ink, ink, placed.rect);
    return {placed, ink, std::max(widest(whole) - (placed.rect.right - placed.rect.left), 0)};
}

class Fresh {
  public:
    explicit Fresh(Round& round) : round_(round) {}

    void hold() {
        round_.next();
        const string country = round_.oneOf(vector<string>{"en_US", "de_DE", "fr_FR", "en_IN"});
        round_.tell(country);
        kxvmUseLocaleFormats(country);
        makeTable();
        makeObject();
        if (!painter_) return round_.differs("no new object", "");
        painter_->registry->QueryService<IVS_PaneManager>()->ShowView(PZVIEW_PREVIEW);
        readPages();
        static const std::pair<const char*, void (Fresh::*)()> kNext[] = {
            {"another column", &Fresh::addColumn},
            {"a group", &Fresh::addGroup},
            {"a computed field", &Fresh::compute},
            {"a line", &Fresh::drawLine},
            {"a sum", &Fresh::sum},
            {"other paper", &Fresh::changePaper}};
        for (int step = 0; step < 2 && !is(PZV_NEWSTYLE::CROSSTAB) && !is(PZV_NEWSTYLE::RICHTEXT); ++step) {
            if (!round_.next() || round_.hasDifference()) continue;
            const auto& [name, act] = round_.oneOf(kNext);
            if (after_.ends_with(name)) continue;
            after_ = string(" after ") + name;
            (this->*act)();
            readPages();
        }
    }

  private:
    static bool is(PZV_NEWSTYLE style) { return wanted.style.code == style; }

    void makeTable() {
        KX_TRANSACTION db;
        const string file = string(std::getenv("TMPDIR")) + "/rows.db";
        kxvmDbConnect(db, {.database = file, .create = true});
        const auto run = [&](const string& sql) {
            if (!kxvmDbPrepare(db, sql) || !kxvmDbExecute(db)) round_.differs("no table", db.errorText);
        };
        constexpr int kRows = 12;
        string definition = "id INTEGER PRIMARY KEY";
        columns_ = {{"id", "INTEGER"}};
        for (const Kind& kind : kKinds)
            for (const string& name : kind.names) {
                if (!round_.next() || !round_.onceIn(2 + int(kind.names.size()))) continue;
                Column& column = columns_.emplace_back(name, round_.oneOf(kind.types));
                round_.tell(name + ' ' + column.type);
                definition += ", " + name + ' ' + column.type;
                for (int row = 0; row < kRows; ++row)
                    column.values.push_back(round_.onceIn(8) ? "" : round_.oneOf(kind.values));
            }
        run("CREATE TABLE people (" + definition + ")");
        for (int row = 0; row < kRows; ++row) {
            string values = std::to_string(row + 1);
            columns_[0].values.push_back(values);
            for (size_t at = 1; at < columns_.size(); ++at) {
                const string& value = columns_[at].values[size_t(row)];
                values += value.empty() ? ", NULL" : ", '" + value + "'";
            }
            run("INSERT INTO people VALUES (" + values + ")");
        }
        kxdtsSetStandardLogin({.database = file});
        std::erase_if(columns_, [](const Column& column) { return column.type == "BLOB"; });
    }
    void makeObject() {
        round_.next();
        wanted = {round_.oneOf(kStyles)};
        for (int at = 0; at < int(columns_.size()); ++at)
            if (round_.next() && (is(PZV_NEWSTYLE::CROSSTAB) || !round_.onceIn(3))) shown_.push_back(at);
        if (shown_.empty()) shown_ = {0};
        wanted.columns = shown_;
        wanted.group = 1 + round_.below(int(shown_.size()));
        wanted.stock = round_.below(int(pzvLabelStocks().size()));
        string names;
        for (const int at : shown_) names += ' ' + columns_[size_t(at)].name;
        round_.tell("a new " + string(wanted.style.name) + " shows" + names);
        if (is(PZV_NEWSTYLE::LABEL)) round_.tell("on " + pzvLabelStocks()[size_t(wanted.stock)]);
        if (is(PZV_NEWSTYLE::GROUP)) round_.tell("in groups by " + shown(wanted.group).name);
        KX_APPRECORD* const app = kxsysGetApp();
        constexpr unsigned kNew = 40001;
        ChooseMenuCommand(app->frameWindow, kNew);
        PumpMessages();
        painter_ = ProgramTest::pzvPainterIn(app->mdiClient);
    }
    const Column& shown(int number) const { return columns_[size_t(shown_[size_t(number - 1)])]; }

    // ---- What people do next

    void addColumn() {
        if (is(PZV_NEWSTYLE::N_UP) || isFull()) return;  // only they know where its rows have room
        vector<int> others;
        for (int at = 0; at < int(columns_.size()); ++at)
            if (!std::ranges::count(shown_, at)) others.push_back(at);
        if (others.empty()) return;
        shown_.push_back(round_.oneOf(others));
        string select = painter_->object->table.retrieve;
        select.insert(select.find("\nFROM"), ", people." + shown(int(shown_.size())).name);
        round_.tell(select);
        if (!pzvApplySelect(*painter_, painter_->designWindow, select, ""))
            round_.differs("a column can't be added", select);
    }
    void addGroup() {
        if (!wanted.style.hasHeadings || is(PZV_NEWSTYLE::N_UP)) return;
        const string& by = round_.oneOf(painter_->object->table.columns).name;
        round_.tell("groups by " + by);
        pzvCreateGroup(*painter_, {by});
    }
    // In the detail; in a table the rightmost, else the lowest.
    RECT lastControl() const {
        RECT last{};
        for (const auto& [id, control] : painter_->controls) {
            const auto [band, rect, order] = kxDrawGetGobPlace(painter_->surface, control->gob);
            const bool isNext =
                wanted.style.hasHeadings ? rect.right > last.right : rect.bottom > last.bottom;
            if (band == painter_->object->detail && isNext) last = rect;
        }
        for (const KXDRAW_BANDPLACE& band : kxDrawGetSectionPlaces(painter_->surface))
            if (band.section == painter_->object->detail) OffsetRect(&last, 0, band.top);
        return last;
    }
    bool isFull() const {
        constexpr int kLine = 17;
        const int end = lastControl().bottom + kLine;
        return is(PZV_NEWSTYLE::LABEL) &&
               std::ranges::any_of(kxDrawGetSectionPlaces(painter_->surface), [&](const auto& band) {
                   return band.section == painter_->object->detail && band.end < end;
               });
    }
    void compute() {
        if (isFull()) return;
        wanted.expression = "string(#1) + ' (' + string(getRow()) + ')'";
        round_.tell("computes " + wanted.expression);
        const RECT last = lastControl();
        const POINT at =
            wanted.style.hasHeadings ? POINT{last.right + 10, last.top} : POINT{last.left, last.bottom + 2};
        pzvChooseTool(*painter_, PZV_KIND::COMPUTE);
        pzvPlaceWithTool(*painter_, {at.x, at.y, at.x, at.y});
    }
    void drawLine() {
        if (is(PZV_NEWSTYLE::LABEL)) return;  // it stays where people find room for it
        const RECT last = lastControl();
        pzvChooseTool(*painter_, PZV_KIND::LINE);
        pzvPlaceWithTool(*painter_, {last.left, last.bottom + 1, last.right, last.bottom + 1});
    }
    void sum() {
        const int number = 1 + round_.below(int(shown_.size()));
        for (const auto& [id, field] : painter_->controls) {
            if (field->kind != PZV_KIND::COLUMN || field->number("id") != number) continue;
            const bool isNumber = field->number("alignment") == 1;
            round_.tell((isNumber ? "sum of " : "count of ") + field->name);
            pzvSelectGobs(*painter_, {field->gob});
            SetFocus(painter_->surface);
            ChooseMenuCommand(kxsysGetApp()->frameWindow, isNumber ? IDM_SUM : IDM_COUNT);
            return;
        }
    }
    void changePaper() {
        PZV_PRINTSPEC settings = pzvPrintSpecOf(*painter_);
        constexpr int kLetter = 1, kA3 = 8, kA5 = 11;
        if (round_.onceIn(2))
            settings.paperSize = round_.oneOf(vector{kLetter, kA3, kA5});
        else
            settings.orientation = 1 + round_.below(2);
        round_.tell("paper " + std::to_string(settings.paperSize) + ", orientation " +
                    std::to_string(settings.orientation));
        pzvInvokePrintSpecUpdate(*painter_, settings);
    }

    // ---- What is true of all pages

    void readPages() {
        const HWND preview = PreviewOf(*painter_);
        if (!preview) return round_.differs("no rows come", "");
        const auto window = control::ControlWindow::of(preview);
        window->fetchAll();
        control::Report& report = window->report;
        const control::Paper paper = control::PaperOf(*report.object);
        const control::Measuring screen;
        report.pages.make(screen, paper, [] { return true; });
        // As far as both A4 and Letter have room.
        constexpr int kPortrait = 698, kLandscape = 960;
        if (after_.empty()) madeFor_ = paper.landscape ? kLandscape : kPortrait;
        // Nobody widens columns for other paper but people.
        room_ = after_.empty() ? madeFor_ : std::min(madeFor_, paper.width());
        room_ = (room_ - report.plan.width) / report.plan.rowsPerDetail;
        const bool isOneTable = wanted.style.hasHeadings && report.plan.rowsPerDetail == 1 &&
                                report.plan.groups.empty() && report.pages.countAcross() == 1;
        std::map<int, std::set<string>> said;  // by column
        constexpr int kOfLine = 2;             // below its letters
        for (long page = 0; page < report.pages.count(); ++page)
            for (int across = 1; across <= report.pages.countAcross(); ++across) {
                control::PageContents contents;
                report.pages.place(screen, page, across, contents);
                vector<Text> texts;
                vector<RECT> lines;
                for (const vector<Placed>* const part : {&contents.rows, &contents.around})
                    for (const Placed& placed : *part) {
                        if (placed.item && !placed.look.lines.empty())
                            texts.push_back(measured(screen, placed));
                        if (placed.item && placed.item->kind == ZVE_CONTROLKIND::LINE)
                            lines.push_back(placed.rect);
                    }
                for (const Text& text : texts) {
                    said[text.item().column].insert(text.says());
                    if (text.ink.right > contents.printed.right + control::kHair)
                        differs("goes beyond the paper", text);
                    if (is(PZV_NEWSTYLE::LABEL) && text.ink.bottom > contents.printed.bottom + kOfLine)
                        differs("ends below the paper", text);
                    checkSign(text);
                    checkWhole(text);
                    checkMeasured(text);
                    checkCrossed(text, lines);
                }
                checkPlaces(texts);
                if (wanted.style.hasHeadings) checkHeadings(texts);
                if (isOneTable) checkRows(texts);
            }
        if (!is(PZV_NEWSTYLE::CROSSTAB) && !is(PZV_NEWSTYLE::RICHTEXT)) checkValues(said);
    }
    static bool isRounded(string shown, string number) {
        for (string* const text : {&shown, &number}) std::ranges::replace(*text, ',', '.');
        const double value = std::atof(number.c_str());
        const double seen = std::atof(shown.c_str());
        constexpr double kHardly = 0.005;  // of three digits
        if (number.find("e-") != string::npos) return value != 0 && std::fabs(seen / value - 1) < kHardly;
        // Of the digits that only a calculation gives; one that is cut off is missing by more.
        constexpr std::size_t kCalculated = 14;
        const std::size_t point = shown.find('.');
        if (number.size() < kCalculated || point == string::npos) return false;
        const double lastDigit = std::pow(10, -static_cast<double>(shown.size() - point - 1));
        return std::fabs(seen - value) <= lastDigit / 2;
    }
    // What the rows say ends in a sign where more follows, as those of a number do.
    void checkSign(const Text& text) const {
        constexpr std::string_view kSign = "...";
        if (!(text.placed.look.textFlags & DT_END_ELLIPSIS)) return;
        string shown;
        for (const string& line : text.lines()) shown += line;
        if (withoutBlanks(shown) == withoutBlanks(text.says()) || shown.find('#') != string::npos ||
            isRounded(shown, text.says()))
            return;
        const bool hasSign = shown.ends_with(kSign);
        if (hasSign) shown.resize(shown.size() - kSign.size());
        // Where there is hardly room for a letter, it says more.
        constexpr int kNarrow = 25;
        const bool isNarrow = text.placed.rect.right - text.placed.rect.left < kNarrow;
        if ((!hasSign && !isNarrow) || !withoutBlanks(text.says()).starts_with(withoutBlanks(shown)))
            differs("cuts a text without a sign", text);
    }
    void checkWhole(const Text& text) const {
        // People size what they compute, and labels are as high as their paper says.
        const bool isSized = text.item().kind == ZVE_CONTROLKIND::COMPUTE || is(PZV_NEWSTYLE::LABEL);
        // Grids and the headings of crosstabs show the beginning of a long one.
        constexpr size_t kLong = 40;
        const bool isLong = text.says().size() > kLong || text.says().find('\n') != string::npos;
        const bool isBeginning = isLong && (is(PZV_NEWSTYLE::GRID) || is(PZV_NEWSTYLE::CROSSTAB));
        const bool isOfRow = text.item().kind == ZVE_CONTROLKIND::COLUMN && !is(PZV_NEWSTYLE::CROSSTAB);
        const bool isText = !isOfRow || shown(text.item().column).isText();
        // As much as all others get; no number goes on in a second line.
        const bool hasRoom = !isText || text.missing * int(shown_.size()) <= room_;
        if (isSized || isBeginning || !hasRoom) return;
        string shown;
        for (const string& line : text.lines()) shown += line;
        if (isRounded(shown, text.says())) return;
        if (withoutBlanks(shown) != withoutBlanks(text.says())) return differs("cuts a text", text);
        size_t end = 0;
        for (const string& line : text.lines()) {
            const string& says = text.says();
            if (end && !std::isspace(says[end - 1]) && !std::isspace(says[end]) && says[end - 1] != '-')
                differs("breaks a word", text);
            end = says.find(line, end) + line.size();
        }
    }
    // None of them is zero, and no sum of them.
    void checkMeasured(const Text& text) const {
        const string& name = text.item().name;
        const bool isMeasured =
            name.find("measured") != string::npos || name.find("exact_value") != string::npos;
        if (isMeasured && text.says().find('0') != string::npos &&
            text.says().find_first_of("123456789") == string::npos)
            differs("shows a value as zero", text);
    }
    void checkCrossed(const Text& text, const vector<RECT>& lines) const {
        constexpr int kHair = 2;
        for (const RECT& line : lines)
            if (line.top > text.ink.top + kHair && line.top < text.ink.bottom - kHair &&
                line.left < text.ink.right && text.ink.left < line.right)
                differs("crosses a text with a line", text);
    }
    void checkPlaces(const vector<Text>& texts) const {
        // A full label is narrow.
        const int least = is(PZV_NEWSTYLE::LABEL) ? 5 : 2;
        for (const Text& one : texts)
            for (const Text& other : texts) {
                RECT common, ink = one.ink;
                InflateRect(&ink, -1, -least);
                if (&one < &other && IntersectRect(&common, ink, other.ink))
                    differs("prints a text over another one", one, &other);
            }
    }
    void checkHeadings(const vector<Text>& texts) const {
        for (const Text& value : texts) {
            if (!value.isInRow()) continue;
            const RECT& rect = value.placed.rect;
            string name = shown(value.item().column).name;
            const auto heading = std::ranges::find_if(texts, [&](const Text& text) {
                const RECT& above = text.placed.rect;
                return text.item().name.starts_with(name + "_t") && above.left <= rect.right &&
                       above.right >= rect.left;
            });
            if (heading == texts.end()) {
                // Fields that come later have one only in a grid.
                if (after_.empty() || is(PZV_NEWSTYLE::GRID)) differs("has no heading", value);
                continue;
            }
            const RECT& above = heading->placed.rect;
            if (heading->alignment() != value.alignment() || above.left != rect.left ||
                above.right != rect.right)
                differs("aligns a heading otherwise", value);
            std::erase(name, '_');
            if (!ascii::sameName(withoutBlanks(heading->says()), name))
                differs("names a column otherwise", *heading);
        }
    }
    // Rows with as many lines are as high.
    void checkRows(const vector<Text>& texts) const {
        struct Row {
            const Text* text;
            size_t lines = 1;
        };
        std::map<long, Row> rows;
        for (const Text& text : texts) {
            if (!text.isInRow()) continue;
            Row& row = rows.try_emplace(text.placed.row, &text).first->second;
            row.lines = std::max(row.lines, text.lines().size());
            if (row.text->placed.rect.top != text.placed.rect.top) differs("has a text askew", text);
        }
        std::map<size_t, int> heights;
        for (const auto& [number, row] : rows) {
            const auto next = rows.find(number + 1);
            if (next == rows.end()) continue;
            const int height = next->second.text->placed.rect.top - row.text->placed.rect.top;
            if (heights.try_emplace(row.lines, height).first->second != height)
                differs("has uneven rows", *row.text);
        }
    }
    void checkValues(std::map<int, std::set<string>>& said) const {
        for (int number = 1; number <= int(shown_.size()); ++number) {
            const Column& column = shown(number);
            if (is(PZV_NEWSTYLE::LABEL) && column.name == "id") continue;  // no part of an address
            for (const string& value : column.values)
                if (!value.empty() &&
                    (column.isText() ? !said[number].contains(value) : said[number].empty()))
                    round_.differs(wanted.style.name + string(" lacks a value") + after_,
                                   column.name + ": " + value);
        }
    }
    void differs(const string& kind, const Text& text, const Text* other = nullptr) const {
        const auto told = [](const Text& one) {
            string lines;
            for (const string& line : one.lines()) lines += line + '|';
            const auto& [left, top, right, bottom] = one.placed.rect;
            const auto span = [](int from, int to) {
                return std::to_string(from) + " to " + std::to_string(to);
            };
            return one.item().name + " in row " + std::to_string(one.placed.row) + " (" + span(left, right) +
                   ", " + span(top, bottom) + "): " + lines;
        };
        round_.differs(wanted.style.name + (' ' + kind) + after_,
                       told(text) + (other ? " and " + told(*other) : " of " + text.says()));
    }

    Round& round_;
    vector<Column> columns_;
    vector<int> shown_;  // places of columns, in the object's order
    string after_;       // what was done since the object was made
    int madeFor_ = 0;    // the width of the first paper
    int room_ = 0;       // that the paper has left for a column
    PZV_PAINTER* painter_ = nullptr;
};
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    PZV_Startup();
    kxsysStartFrame(zvResources(), PZV_Create, {pzvNamedFormatDlg, pzvToolFunctionDlg});
    PumpMessages();
    const MessageBoxAnswers boxes;
    const auto timer = SetTimer(nullptr, 0, 20, answerDialog);
    Fresh(round).hold();
    KillTimer(nullptr, timer);
    kxsysEndFrame();
    return round.hasDifference();
}
