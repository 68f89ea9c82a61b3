// Clicks anywhere on running objects and types; only the cell that is drawn there may change in the database.
#include "control/edit/tab_order.h"
#include "control/window/control_window.h"
#include "place.h"
#include "richtext/fields.h"
#include "richtext/richtext.h"
#include "tests/control/drawn_text.h"
#include "win32/testing_dialogs.h"

namespace {
// However many digits somebody types, a text keeps them.
constexpr const char* kTable =
    "CREATE TABLE cells (id INTEGER PRIMARY KEY, team INT, code VARCHAR(12), pieces INT, price TEXT, "
    "status CHAR(1), flag CHAR(1), size INT)";
constexpr const char* kFill =
    "WITH RECURSIVE c(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM c WHERE n < 24) "
    "INSERT INTO cells SELECT n, n / 5 * 10, CASE WHEN n % 7 THEN 'code ' || n END, n * 10, "
    "printf('%g', n * 1.25), substr('OS', n % 2 + 1, 1), substr('YN', n % 2 + 1, 1), n % 2 + 1 FROM c";
struct Column {
    const char *name, *type, *more;
    vector<const char*> styles;
};
const vector<Column> kColumns = {
    {"id", "long", " key=yes", {"edit.limit=0"}},
    {"team", "long", "", {"edit.limit=0"}},
    {"code",
     "char(12)",
     "",
     {"edit.limit=0", "edit.limit=0 edit.autoselect=yes", "edit.limit=0 height.autosize=yes",
      "edit.limit=0 height.autosize=yes", "border=\"5\""}},
    {"pieces",
     "long",
     "",
     {"edit.limit=0 alignment=\"1\"", "editmask.mask=\"###,##0\"",
      "editmask.mask=\"###,##0\" editmask.spin=yes"}},
    {"price", "decimal(2)", "", {"edit.limit=0 edit.autoselect=yes", "editmask.mask=\"###,##0.00\""}},
    {"status",
     "char(1)",
     " values=\"Open\tO/Sold\tS/3 days\t3/4 days\t4/\"",
     {"ddlb.limit=0 ddlb.allowedit=no", "ddlb.limit=0 ddlb.allowedit=yes ddlb.useasborder=yes",
      "edit.limit=0 edit.codetable=yes"}},
    {"flag",
     "char(1)",
     " values=\"Act\tY/N/\"",
     {"checkbox.text=\"Act\" checkbox.on=\"Y\" checkbox.off=\"N\"", "checkbox.on=\"Y\" checkbox.off=\"N\""}},
    {"size", "long", " values=\"S\t1/L\t2/\"", {"radiobuttons.columns=2", "radiobuttons.columns=1"}}};

// What stands there besides the cells. Glass is seen through, and on a floor stand others.
constexpr const char* kOthers[] = {
    "rectangle(band=detail name=glass1 x=\"5\" y=\"1\" height=\"18\" width=\"200\" brush.hatch=\"7\"",
    "roundrectangle(band=detail name=glass2 x=\"40\" y=\"0\" height=\"20\" width=\"90\" brush.hatch=\"7\"",
    "groupbox(band=detail name=glass3 text=\"Box\" x=\"60\" y=\"0\" height=\"30\" width=\"150\"",
    "text(band=detail name=glass4 text=\"\" x=\"0\" y=\"0\" height=\"20\" width=\"300\"",
    "line(band=detail name=glass5 x1=\"10\" y1=\"0\" x2=\"200\" y2=\"20\"",
    "rectangle(band=foreground name=glass6 x=\"20\" y=\"30\" height=\"90\" width=\"200\" brush.hatch=\"7\"",
    "text(band=background name=floor2 text=\"Draft\" x=\"0\" y=\"0\" height=\"300\" width=\"300\"",
    "compute(band=background name=floor3 expression=\"'Draft'\" x=\"0\" y=\"0\" height=\"300\" width=\"300\"",
    "rectangle(band=detail name=wall1 x=\"70\" y=\"0\" height=\"20\" width=\"30\" brush.hatch=\"6\" "
    "brush.color=\"255\"",
    "text(band=detail name=wall2 text=\"EUR\" background.mode=\"0\" background.color=\"255\" x=\"100\" "
    "y=\"4\" "
    "height=\"12\" width=\"25\"",
    "button(band=detail name=delete text=\"Delete\" enabled=yes action=\"10\" x=\"150\" y=\"2\" "
    "height=\"16\" "
    "width=\"40\"",
};

constexpr const char* kRetrieve =
    "retrieve=\"SELECT id, team, code, pieces, price, status, flag, size FROM cells ORDER BY id\" "
    "update=\"cells\" updatewhere=0 updatekeyinplace=yes)\n";

struct Look {
    bool isGrid, areSeveral;
};
constexpr int kRowWidth = 420;  // of rows side by side, which don't cover each other

string described(const Column& column, bool isSaved) {
    return string("column=(type=") + column.type + " update=" + (isSaved ? "yes" : "no") +
           " updatewhereclause=yes name=" + column.name + " dbname=\"cells." + column.name + "\"" +
           column.more + ")\n";
}

string randomObject(Round& round, const Look& look) {
    vector<int> order;
    for (int column = 0; column < int(kColumns.size()); ++column) order.push_back(column);
    round.shuffle(order);
    const int height = 20 + round.below(3) * 8;
    string table, cells, others;
    for (const Column& column : kColumns) table += described(column, true);
    int x = 2;
    for (const int column : order) {
        if (round.onceIn(5) || (look.areSeveral && x > kRowWidth - 140)) continue;
        const Column& shown = kColumns[size_t(column)];
        const int width = look.isGrid && round.onceIn(5) ? 0 : 25 + round.below(60);
        const int top = look.isGrid ? 2 : round.below(5);
        const char* tab = column == 0 || round.onceIn(4) ? "0" : round.onceIn(5) ? "32766" : nullptr;
        const string name = shown.name;
        for (int row = 1; row <= (look.areSeveral ? 2 : 1); ++row)
            cells += "column(band=detail id=" + std::to_string(column + 1) +
                     " tabsequence=" + (tab ? tab : std::to_string(row * 100 + x)) + " x=\"" +
                     std::to_string(x + (row - 1) * kRowWidth) + "\" y=\"" + std::to_string(top) +
                     "\" height=\"" + std::to_string(height - top - round.below(5)) + "\" width=\"" +
                     std::to_string(width) + "\" name=" + name + (row > 1 ? "_2 row_in_detail=2 " : " ") +
                     (round.onceIn(8) ? "protect=\"0~tif(id > 8, 1, 0)\" " : "") +
                     (round.onceIn(8) ? "visible=\"1~tif(mod(id, 3) = 0, 0, 1)\" " : "") +
                     round.oneOf(shown.styles) + ")\n";
        x += width + (look.isGrid ? 4 : round.below(9));
        if (round.onceIn(6)) {
            cells += "compute(band=detail name=sum" + std::to_string(x) + " expression=\"pieces * 2\" x=\"" +
                     std::to_string(x) + "\" y=\"2\" height=\"14\" width=\"40\")\n";
            x += 44;
        }
    }
    string floor;
    if (round.onceIn(4))
        floor =
            "compute(band=detail name=floor1 expression=\"''\" background.mode=\"0\" "
            "background.color=\"0~tif(mod("
            "id, 2) = 0, 15790320, 16777215)\" x=\"0\" y=\"0\" height=\"" +
            std::to_string(height) + "\" width=\"900\")\n";
    for (int more = look.isGrid ? 0 : round.below(4); more > 0; --more) {
        const string other = round.oneOf(kOthers);
        if (others.find(other) == string::npos) others += other + ")\n";
    }
    return "release 9;\nzevoform(units=1 processing=" + std::to_string(look.isGrid) +
           " rows_per_detail=" + (look.areSeveral ? "2" : "1") +
           ")\nheader(height=" + std::to_string(round.below(2) * 22) +
           ") summary(height=20) footer(height=" + std::to_string(round.below(2) * 20) +
           ") detail(height=" + std::to_string(height) + (round.onceIn(2) ? " height.autosize=yes" : "") +
           ")\ntable(" + table + kRetrieve +
           (round.onceIn(3) ? "group(level=1 header.height=20 trailer.height=12 by=(\"team\"))\n" : "") +
           floor + cells + others;
}

// The same cells as fields within a text.
string randomLetter(Round& round) {
    string table, fields, text;
    int id = 0;
    for (const Column& column : kColumns) {
        ++id;
        table += described(column, id > 1 && !round.onceIn(4));
        fields += string("column(name=") + column.name + " id=" + std::to_string(id) +
                  (round.onceIn(3) ? " width.autosize=no width=\"60\"" : " width.autosize=yes") + ")\n";
    }
    for (int pieces = 3 + round.below(8); pieces > 0; --pieces)
        text += round.oneOf(vector<const char*>{"Dear ", "", " and ", ".\\par ", "\\tab "}) +
                string("{\\field{\\*\\fldinst ") + round.oneOf(kColumns).name + "}}";
    return "release 9;\nzevoform(units=1 processing=7 richtext.inputfieldsvisible=yes)\n"
           "detail(text=\"{\\rtf1\\f0\\fs20 " +
           text + "}\") header(text=\"\") footer(text=\"\")\ntable(" + table + kRetrieve + fields;
}

class Person {
  public:
    Person(Round& round, const string& object, SIZE size, bool areSeveral)
        : round_(round), areSeveral_(areSeveral), running_(object, size, documents()) {
        KX_TRANSACTION& db = *running_.db;
        Place::run(db, "DROP TABLE IF EXISTS cells");
        Place::run(db, kTable);
        Place::run(db, kFill);
        running_.retrieve();
        SetFocus(running_.control);
        Running::heard = [this](int code) {
            if (code == ZVEN_FOCUS_LOST) running_.send(ZVEM_ACCEPT_EDIT);
        };
        known_ = stored();
    }
    void look() const {
        constexpr const char* kZooms[] = {"100", "100", "75", "130", "150", "87", "200"};
        zveModify(running_.control, string("zevoform.zoom=") + round_.oneOf(kZooms));
        if (round_.onceIn(3)) zveModify(running_.control, "zevoform.horizontalscrollsplit=90");
        for (int wheel = round_.below(4); wheel > 0; --wheel)
            zveSendMessage(running_.control, WM_MOUSEWHEEL,
                           MAKEWPARAM(round_.onceIn(2) ? MK_SHIFT : 0, unsigned(-30 * round_.below(9))),
                           MAKELPARAM(round_.below(300), 60));
        PumpMessages();
    }
    void point() {
        RECT room;
        GetClientRect(running_.control, &room);
        const POINT at{round_.below(room.right), round_.below(room.bottom)};
        const string grown = round_.onceIn(3) ? writeMuch() : "";
        const Drawn drawn = drawnAt(at);
        const char* gesture = round_.oneOf(kGestures);
        const string what = string(gesture) + " at " + std::to_string(at.x) + ", " + std::to_string(at.y) +
                            " on " + drawn.name + " of row " + drawn.id +
                            (grown.empty() ? "" : " after much was written into the code of row " + grown);
        round_.tell(what);
        act(running_.control, gesture, at);
        const string open = zveGetEditText(running_.control);
        if (drawn.kind != Drawn::Button) TypeText(otherDigit(drawn.text));
        PumpMessages();
        const bool isFull = !open.empty() && zveGetEditText(running_.control) == open;
        const bool isTaken = running_.send(ZVEM_ACCEPT_EDIT) == 0 && !isFull;
        KeyPress(VK_ESCAPE);
        if (running_.send(ZVEM_UPDATE) < 0) round_.differs("not saved", zveLastMessage(running_.control));
        std::set<Cell> changed = changes();
        const Cell written{grown, "code"};
        const bool isOther = !grown.empty() && written != Cell{drawn.id, drawn.column};
        const bool isKept = (isOther && changed.erase(written)) || changed.contains({grown, "row"});
        // On the ground beside it he may have come back and typed what was there before.
        if (isOther && !isKept && drawn.id != grown) round_.differs("much was lost", what);
        hold(drawn, isTaken, what, changed);
    }

    // Letters show the same as before.
    void breakLines() {
        Place::run(*running_.db, "UPDATE cells SET code = replace(code, ' ', char(10))");
        running_.retrieve();
        known_ = stored();
    }

    // What changes in the text that he sees changes in the database.
    void write() {
        running_.send(round_.onceIn(2) ? ZVEM_NEXT_PAGE : ZVEM_PRIOR_PAGE);
        running_.send(ZVEM_FOCUS_TEXT);
        PumpMessages();
        const HWND text = GetFocus();
        const string id = running_.text(running_.send(ZVEM_CURRENT_ROW), 1);
        RECT room;
        GetClientRect(text, &room);
        const POINT at{round_.below(room.right), round_.below(std::min(room.bottom, 90))};
        const char* gesture = round_.oneOf(kGestures);
        string what = string(gesture) + " at " + std::to_string(at.x) + ", " + std::to_string(at.y) +
                      " in the letter of row " + id + ':';
        const auto hasBlank = [&] { return known_[{id, "code"}].find(' ') != string::npos; };
        const bool hadBlank = hasBlank();
        hasPasted_ = false;
        auto before = fieldsIn(text);
        for (const Column& column : kColumns)  // he may bring others
            before.try_emplace(column.name, std::set<string>{known_[{id, column.name}]});
        act(text, gesture, at);
        letters_.push_back(letterIn(text));
        if (round_.onceIn(6)) what += DropText(text, at.x, at.y, "8") ? " dropped 8" : " refused 8";
        letters_.push_back(letterIn(text));
        for (int keys = 1 + round_.below(5); keys > 0; --keys) what += press(text);
        round_.tell(what);
        int steps = 0;
        while (running_.send(ZVEM_ACCEPT_EDIT) < 0) {
            if (++steps > 9) return round_.differs("refused for ever", what);
            KeyPress('Z', MK_CONTROL);
        }
        const auto after = fieldsIn(text);
        if (running_.send(ZVEM_UPDATE) < 0) round_.differs("not saved", zveLastMessage(running_.control));
        std::set<Cell> seen;
        for (const auto& [field, texts] : before)
            if (after.contains(field) && after.at(field) != texts) seen.insert({id, field});
        const std::set<Cell> changed = changes();
        if (changed != seen)
            round_.differs("another field",
                           what + " changed" + listed(changed) + " and showed" + listed(seen));
        // He types no blanks.
        if (!hadBlank && !hasPasted_ && hasBlank()) round_.differs("one line of two", what);
    }

  private:
    // Answers its name. A step back or forth leads to a text that was there.
    string press(HWND text) {
        constexpr struct {
            const char* name;
            int key;
            WPARAM keys = 0;
        } kKeys[] = {{"Backspace", VK_BACK},
                     {"Delete", VK_DELETE},
                     {"Enter", VK_RETURN},
                     {"Home", VK_HOME},
                     {"End", VK_END},
                     {"Shift+Left", VK_LEFT, MK_SHIFT},
                     {"Shift+Right", VK_RIGHT, MK_SHIFT},
                     {"Shift+Down", VK_DOWN, MK_SHIFT},
                     {"Shift+End", VK_END, MK_SHIFT},
                     {"Ctrl+Shift+Right", VK_RIGHT, MK_CONTROL | MK_SHIFT},
                     {"Ctrl+Backspace", VK_BACK, MK_CONTROL},
                     {"Ctrl+Delete", VK_DELETE, MK_CONTROL},
                     {"Shift+Delete", VK_DELETE, MK_SHIFT},
                     {"Shift+Insert", VK_INSERT, MK_SHIFT},
                     {"Ctrl+B", 'B', MK_CONTROL},
                     {"Ctrl+C", 'C', MK_CONTROL},
                     {"Ctrl+X", 'X', MK_CONTROL},
                     {"Ctrl+V", 'V', MK_CONTROL},
                     {"Ctrl+Z", 'Z', MK_CONTROL},
                     {"Ctrl+Y", 'Y', MK_CONTROL}};
        const auto& [name, key, keys] = round_.oneOf(kKeys);
        const string digit = std::to_string(3 + round_.below(7));
        const bool types = round_.onceIn(3);
        if (types && round_.onceIn(4))
            ComposeText(digit, "'");
        else if (types)
            TypeText(digit);
        else
            KeyPress(key, keys);
        hasPasted_ |= !types && (key == 'V' || key == VK_INSERT);
        const richtext::Document letter = letterIn(text);
        const bool isStep = !types && (key == 'Z' || key == 'Y');
        if (isStep && std::ranges::find(letters_, letter) == letters_.end())
            round_.differs("another text", string(name) + " led to " + WriteRtf(letter));
        letters_.push_back(letter);
        return ' ' + (types ? digit : name);
    }
    // How an empty line begins isn't seen.
    static richtext::Document letterIn(HWND text) {
        richtext::Document letter = richtext::GetDocument(text);
        for (richtext::Paragraph& paragraph : letter) paragraph.format = {};
        return letter;
    }
    static std::map<string, std::set<string>> fieldsIn(HWND text) {
        std::map<string, std::set<string>> fields;
        for (const richtext::Paragraph& paragraph : richtext::GetDocument(text))
            for (const richtext::Piece& piece : paragraph.pieces)
                if (!piece.field.empty()) fields[piece.field].insert(richtext::ValueOf(piece));
        return fields;
    }
    static constexpr const char *kClick = "click", *kDoubleClick = "double-click", *kDrag = "drag";
    static constexpr const char* kGestures[] = {kClick, kClick, kDoubleClick, kDrag};
    struct Drawn {
        enum Kind { Outside, Ground, Text, Choice, ReadOnly, Button } kind = Outside;
        string name = "nothing", id, column, text;
    };
    using Cell = std::pair<string, string>;  // the row's id and the column; of a deleted row "row"

    void act(HWND control, const char* gesture, POINT at) const {
        if (gesture == kDoubleClick) return MouseDoubleClick(control, at.x, at.y);
        MousePress(control, at.x, at.y);
        if (gesture == kDrag) MouseMove(control, at.x + round_.below(60) - 30, at.y + round_.below(20) - 10);
        MouseRelease(control, at.x, at.y);
    }

    // A window for documents, where a press may take the focus before anybody hears of it.
    static HWND documents() {
        RegisterClass({.lpfnWndProc = DefWindowProc, .lpszClassName = "Frame"});
        const HWND frame = CreateWindowEx(0, "Frame", "", WS_POPUP | WS_VISIBLE, 0, 0, 900, 700, nullptr,
                                          nullptr, nullptr, nullptr);
        return CreateWindowEx(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE, 0, 0, 900, 700, frame, ChildId(1),
                              nullptr, nullptr);
    }

    // Into the code of a row, which may grow once that is left. Answers the row's id; nothing where he can't.
    string writeMuch() const {
        constexpr int kCode = 3;
        control::Report& report = control::ControlWindow::of(running_.control)->report;
        const long row = running_.send(ZVEM_CURRENT_ROW);
        control::Item* code = control::ItemOf(report, {row, kCode});
        if (!code || !control::CanEnter(report, *code, row)) return "";
        zveSetCurrentCell(running_.control, row, kCode);
        KeyPress('A', MK_CONTROL);
        TypeText(otherDigit(running_.text(row, kCode)) + " is much to write");  // and may be cut
        PumpMessages();
        return running_.text(row, 1);
    }

    // Nobody would see it where it stands already.
    static string otherDigit(const string& text) {
        const string digits = "3456789";
        return digits.substr(std::min(digits.find_first_not_of(text), digits.size() - 1), 1);
    }

    // What was painted there last, but for what is seen through.
    Drawn drawnAt(POINT at) const {
        control::ControlWindow& window = *control::ControlWindow::of(running_.control);
        const control::Aside::Part part = window.aside.partAt(at.x);
        const int zoom = window.zoom();
        Drawn drawn;
        window.lookAtRows([&](looks::Canvas&, vector<control::Placed>& placed) {
            const RECT rows = window.rowsPlace((at.x + part.scroll) * 100 / zoom);
            if (at.y < rows.top || at.y >= rows.bottom) return;
            for (const control::Placed& one : placed) {
                const bool isCell = one.item && control::CanEnter(window.report, *one.item, one.row);
                const RECT place = isCell ? one.entry() : one.rect;
                const RECT shown{place.left * zoom / 100 - part.scroll, place.top * zoom / 100,
                                 place.right * zoom / 100 - part.scroll, place.bottom * zoom / 100};
                const bool isThere =
                    one.item ? PtInRect(shown, at) : at.y >= shown.top && at.y < shown.bottom;
                // A cell without any height gives way to what shows there.
                const bool isUnseen = one.item && IsRectEmpty(one.rect) && drawn.kind != Drawn::Ground;
                if (isThere && !isUnseen) describe(one, drawn);
            }
        });
        return drawn;
    }
    void describe(const control::Placed& one, Drawn& drawn) const {
        if (one.item && one.item->name.starts_with("glass")) return;
        drawn = {};
        if (one.band != &control::ControlWindow::of(running_.control)->report.plan.detail) return;
        drawn.id = running_.text(one.row, 1);
        drawn.name = one.item ? one.item->name : "the ground";
        drawn.kind = Drawn::Ground;
        if (!one.item || drawn.name.starts_with("floor") || drawn.name.starts_with("wall")) return;
        drawn.kind = drawn.name == "delete" ? Drawn::Button : Drawn::ReadOnly;
        if (!one.item->column) return;
        drawn.column = kColumns[size_t(one.item->column) - 1].name;
        drawn.text = one.look.text;
        const bool isChoice = one.item->editStyle & (kCheckBoxStyle | kRadioButtonsStyle);
        if (control::CanEnter(control::ControlWindow::of(running_.control)->report, *one.item, one.row))
            drawn.kind = isChoice ? Drawn::Choice : Drawn::Text;
    }

    std::map<Cell, string> stored() const {
        KX_TRANSACTION& db = *running_.db;
        std::map<Cell, string> cells;
        for (const Column& column : kColumns) {
            Place::run(db, string("SELECT CAST(id AS TEXT), COALESCE(CAST(") + column.name +
                               " AS TEXT), '') FROM cells");
            for (KX_DBROW row; kxvmDbFetch(db, row);)
                cells[{std::get<string>(row[0]), column.name}] = std::get<string>(row[1]);
        }
        return cells;
    }
    std::set<Cell> changes() {
        const std::map<Cell, string> now = stored();
        std::set<Cell> changed;
        for (const auto& [cell, value] : known_)
            if (const auto found = now.find(cell); found == now.end())
                changed.insert({cell.first, "row"});
            else if (found->second != value)
                changed.insert(cell);
        known_ = now;
        return changed;
    }
    static string listed(const std::set<Cell>& cells) {
        string all;
        for (const auto& [id, column] : cells) all += ' ' + column + " of row " + id;
        return all.empty() ? " nothing" : all;
    }
    void hold(const Drawn& drawn, bool isTaken, const string& what, const std::set<Cell>& changed) {
        const string details = what + " changed" + listed(changed);
        const bool isDrawn = changed == std::set<Cell>{{drawn.id, drawn.column}};
        if (changed.size() > 1) return round_.differs("several cells", details);
        switch (drawn.kind) {
            case Drawn::Outside:
                return;
            case Drawn::Ground:
                if (!changed.empty() && changed.begin()->first != drawn.id && !areSeveral_)
                    round_.differs("another row", details);
                return;
            case Drawn::ReadOnly:
                if (!changed.empty()) round_.differs("changed beside what is only read", details);
                return;
            case Drawn::Choice:
                if (!changed.empty() && !isDrawn) round_.differs("changed beside a choice", details);
                return;
            case Drawn::Text:
                if (changed.empty() && isTaken) round_.differs("lost", details);
                if (!changed.empty() && !isDrawn) round_.differs("another cell", details);
                return;
            case Drawn::Button:
                if (changed != std::set<Cell>{{drawn.id, "row"}}) round_.differs("another button", details);
        }
    }

    Round& round_;
    const bool areSeveral_;  // rows side by side
    const Running running_;
    std::map<Cell, string> known_;
    vector<richtext::Document> letters_;  // all that were there
    bool hasPasted_ = false;
};

// A long text stays as it is drawn when somebody clicks into it, and so he types into the word that he saw.
void pointIntoLongText(Round& round) {
    const vector<string> words = {"e-mail", "and/or", "Karl-Theodor-Straße",     "bigger",
                                  "(new)",  "50%",    "Donaudampfschiffkapitän", "東京都です。",
                                  "«là»",   "x"},
                         between = {" ", " ", " ", "-", "  ", "\n", "; ", "/"};
    const string zoom = round.oneOf(vector<string>{"100", "100", "75", "130"}),
                 alignment = round.oneOf(vector<string>{"0", "0", "1", "2"});
    string text;
    int last = 0;
    for (int count = 10 + round.below(20); last < count; ++last)
        text += round.oneOf(words) + '<' + std::to_string(last) + '>' + round.oneOf(between);
    const string width = std::to_string(70 + round.below(250));
    const int designed = round.onceIn(2) ? 290 : 40 + round.below(100);
    const bool hasBar = round.onceIn(2);
    const Running running(
        "release 9;\nzevoform(units=1)\ndetail(height=300)\n"
        "table(column=(type=char(9999) "
        "name=remark))\ndata(\"\",\"\",)\ncolumn(band=detail id=1 name=remark "
        "tabsequence=1 x=\"0\" y=\"0\" edit.autoselect=no width=\"" +
            width + "\" height=\"" + std::to_string(designed) + "\" alignment=\"" + alignment +
            (hasBar ? "\" edit.vscrollbar=yes)\n" : "\")\n"),
        {900, 800});
    zveModify(running.control, "zevoform.zoom=" + zoom);
    zveSetItemString(running.control, 1, 1, text.c_str());
    SetFocus(running.control);
    const int height = (designed - 10) * std::stoi(zoom) / 100;
    const string seen = '<' + std::to_string(round.below(last)) + '>';
    const auto place = DrawnText(running, text).middleOf(seen);
    if (!place || place->y > height) return;
    zveSetCurrentCell(running.control, 2, 1);
    MouseClick(running.control, place->x, place->y);
    TypeText("+");
    running.send(ZVEM_ACCEPT_EDIT);
    const string now = running.text(1, 1);
    round.tell("click on " + seen + " in a text that is " + width + " wide and " + std::to_string(designed) +
               " high" + (hasBar ? " with a scroll bar" : "") + ", zoomed to " + zoom + ", alignment " +
               alignment);
    const size_t typed = now.find('+'), word = text.find(seen);
    if (typed < word || typed > word + seen.size()) round.differs("another word", firstDifference(now, text));
}

}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    const MessageBoxAnswers boxes;
    if (round.onceIn(8)) {
        for (int step = 0; step < 40; ++step)
            if (round.next()) pointIntoLongText(round);
        return round.hasDifference();
    }
    const Look look{round.onceIn(2), round.onceIn(6)};
    const bool isLetter = round.onceIn(6);
    const string object = isLetter ? randomLetter(round) : randomObject(round, look);
    for (size_t from = object.find(")\n") + 1, end; (end = object.find('\n', from + 1)) != string::npos;
         from = end)
        if (object.compare(from, 8, "\ncolumn=") != 0) round.tell(object.substr(from + 1, end - from - 1));
    Person person(round, object, {250 + round.below(500), 150 + round.below(300)}, look.areSeveral);
    if (isLetter) person.breakLines();
    for (int step = 0; step < 40; ++step) {
        if (!round.next()) continue;
        if (isLetter) {
            person.write();
            continue;
        }
        if (round.onceIn(6)) person.look();
        person.point();
    }
    return round.hasDifference();
}
