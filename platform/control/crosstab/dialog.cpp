// "Crosstab Definition": the columns of the source are dragged to where their values shall stand.
#include <algorithm>
#include <utility>

#include "control/control.h"
#include "control/layout/form.h"
#include "engine/access/rewrite.h"
#include "engine/access/scope.h"
#include "engine/property/letter_case.h"

namespace {

enum Id { kHelp = 110, kColumns, kRows, kValues, kSource, kFirstHint, kLastHint = 117, kDynamic };

constexpr DialogControl List(int id) {
    return dialog::control("kxzv90", id, "typ(crosstab)", WS_TABSTOP | WS_BORDER | WS_VSCROLL).size(28, 7);
}
constexpr DialogControl kHints[] = {
    dialog::label("1) Click and Drag items", 115).at(0, 0),
    dialog::label("2) Drop over COLUMNS, ROWS,\r\n        or VALUES", 116).at(1, 0),
    dialog::label("3) Double click to edit item", 117).at(2, 0),
};
constexpr DialogControl kControls[] = {
    dialog::label("Source Data").at(0, 0),
    List(kSource).at(1, 0, 3, 1),
    dialog::panel(kHints).at(1, 1),
    dialog::label("Columns").at(0, 2),
    List(kColumns).at(1, 2),
    dialog::label("Rows").at(2, 1),
    List(kRows).at(3, 1),
    dialog::label("Values").at(2, 2),
    List(kValues).at(3, 2),
    dialog::check(kDynamic, "&Rebuild columns at runtime").at(4, 0, 1, 3),
};
constexpr DialogControl kButtons[] = {dialog::ok(), dialog::cancel(), dialog::button(kHelp, "&Help")};
constexpr DialogTemplate kLayout{"Crosstab Definition", kControls, kButtons};

constexpr int kTargets[] = {kColumns, kRows, kValues};
struct ListOf {
    int id;
    zve::PropertyId property;  // of the crosstab section
};
constexpr ListOf kLists[] = {{kColumns, "columns"}, {kRows, "rows"}, {kValues, "values"}};
constexpr const char* kNoMarker = "r1.visible=0 r2.visible=0 r3.visible=0";

class CrosstabDialog {
  public:
    CrosstabDialog(const ZVE_CROSSTABDIALOG& asks, ZVE_OBJECT& base) : asks_(asks), base_(base) {}

    std::intptr_t run(HWND owner) {
        return DialogBoxIndirectParam(nullptr, kLayout, owner, procedure, reinterpret_cast<LPARAM>(this));
    }

  private:
    static std::intptr_t procedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_INITDIALOG) {
            SetWindowLong(dialog, GWL_USERDATA, lParam);
            reinterpret_cast<CrosstabDialog*>(lParam)->open(dialog);
            return 1;
        }
        auto* self = reinterpret_cast<CrosstabDialog*>(GetWindowLong(dialog, GWL_USERDATA));
        return self && self->handle(message, wParam, lParam);
    }

    bool handle(UINT message, WPARAM wParam, LPARAM lParam) {
        switch (message) {
            case WM_COMMAND:
                command(LOWORD(wParam), HIWORD(wParam));
                return true;
            case WM_HELP:
                asks_.help();
                return true;
            case WM_SETCURSOR:
                if (!dragged_) return false;
                SetCursor(LoadCursor(nullptr, IDC_HAND));
                SetWindowLong(dialog_, DWL_MSGRESULT, 1);
                return true;
            case WM_MOUSEMOVE:
                if (dragged_) showMarker(targetAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}));
                return dragged_ != 0;
            case WM_LBUTTONUP:
                if (dragged_) drop(targetAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}));
                return true;
            default:
                return false;
        }
    }

    // ---- The lists

    HWND list(int id) const { return GetDlgItem(dialog_, id); }
    long count(int id) const { return static_cast<long>(zveSendMessage(list(id), ZVEM_ROW_COUNT, 0, 0)); }
    std::string text(int id, long row) const {
        std::string text;
        zveGetItemString(list(id), row, 1, &text);
        return text;
    }
    std::vector<std::string> texts(int id) const {
        std::vector<std::string> all;
        for (long row = 1; row <= count(id); ++row) all.push_back(text(id, row));
        return all;
    }
    void insert(int id, long before, const std::string& text) {
        const LRESULT row = zveSendMessage(list(id), ZVEM_INSERT_ROW, 0, before);
        zveSetItemString(list(id), static_cast<long>(row), 1, text.c_str());
    }

    bool isComplete() const {
        return std::ranges::all_of(kTargets, [this](int id) { return count(id) > 0; });
    }
    void enable() { EnableWindow(GetDlgItem(dialog_, IDOK), isComplete()); }

    void open(HWND dialog) {
        dialog_ = dialog;
        for (const ZVE_COLUMN& source : zveGetColumns(&base_)) insert(kSource, 0, source.name);
        const zve::Element& definition = base_.object.need(zve::Section::CROSSTAB);
        for (const auto& [list, property] : kLists) {
            std::string error;
            const auto items =
                zve::Expression::compileList(definition.value(property), zve::ObjectScope(base_), error);
            if (!items) continue;
            for (const auto& item : *items) insert(list, 0, item.text);
        }
        CheckDlgButton(dialog, kDynamic, base_.object.need(zve::Section::OBJECT).flag("crosstab.dynamic"));
        enable();
    }

    // ---- Dragging

    struct Target {
        int list = 0;
        long before = 0;
        int boundary = 0;  // among the rows that show
    };

    static constexpr int kRowHeight = 166;  // of typ(crosstab), whose unit is a thousandth of an inch
    static constexpr int kMarkAbove = 52;

    static int perInch() { return control::ScreenResolution().cy; }

    void drag(int from) {
        const long row = static_cast<long>(zveSendMessage(list(from), ZVEM_CLICKED_ROW, 0, 0));
        if (row < 1) return;
        from_ = from;
        dragged_ = row;
        zveSendMessage(list(from), ZVEM_SELECT_ROW, 1, row);
        zveSetActionCode(list(from), 1);
        SetCapture(dialog_);
    }

    Target targetAt(POINT cursor) const {
        ClientToScreen(dialog_, &cursor);
        for (const int id : kTargets) {
            POINT point = cursor;
            ScreenToClient(list(id), &point);
            RECT client;
            GetClientRect(list(id), &client);
            if (point.x < 0 || point.y < 0 || point.x > client.right || point.y > client.bottom) continue;
            const long first = std::atol(zveDescribe(list(id), "zevoform.firstrowonpage").c_str());
            const long last = std::atol(zveDescribe(list(id), "zevoform.lastrowonpage").c_str());
            if (first == 0) return {id, 1, 0};
            const long below = (point.y * 1000L / perInch() + kRowHeight / 2) / kRowHeight;
            const long boundary = std::min(below, last - first + 1);
            return {id, first + boundary, static_cast<int>(boundary)};
        }
        return {};
    }

    void showMarker(const Target& over) {
        if (over.list == shown_.list && over.boundary == shown_.boundary) return;
        shown_ = over;
        for (const int id : kTargets) {
            if (id != over.list) {
                zveModify(list(id), kNoMarker);
                continue;
            }
            RECT client;
            GetClientRect(list(id), &client);
            const int y = kRowHeight * over.boundary;
            const int width = client.right * 1000 / perInch();
            const std::string ends = std::to_string(std::max(y - kMarkAbove, 0));
            zveModify(list(id), "r1.visible=1 r2.visible=1 r3.visible=1 r1.y=" + std::to_string(y) +
                                    " r2.y=" + ends + " r3.y=" + ends + " r1.width=" + std::to_string(width) +
                                    " r3.x=" + std::to_string(width - kMarkerEnd));
        }
    }
    static constexpr int kMarkerEnd = 31;

    void drop(const Target& over) {
        ReleaseCapture();
        const long row = std::exchange(dragged_, 0);
        showMarker({});
        zveSendMessage(list(from_), ZVEM_SELECT_ROW, 0, row);
        if (over.list == from_) {
            const bool moves = over.before != row && over.before != row + 1;
            if (moves) zveRowsMove(list(from_), row, row, list(from_), over.before, ZVE_MOVE_ROWS);
            return;
        }
        const std::string dragged = text(from_, row);
        const std::string dropped = over.list ? droppedOn(over.list, dragged) : std::string();
        if (!dropped.empty()) insert(over.list, over.before, dropped);
        if (from_ != kSource) zveSendMessage(list(from_), ZVEM_DELETE_ROW, 0, row);
        enable();
        if (isComplete()) SetFocus(GetDlgItem(dialog_, IDOK));
    }

    // Values are summed up; a summed up value becomes what it was made of again.
    std::string droppedOn(int target, const std::string& text) const {
        constexpr std::string_view kEnd = " for crosstab)";
        if (target == kValues && from_ != kValues) {
            const std::string sum = "sum(" + text + std::string(kEnd);
            const bool hasSum = zve::ObjectScope(base_).typeOf(sum) != zve::Type::None;
            return hasSum ? sum : "count(" + text + std::string(kEnd);
        }
        if (from_ != kValues) return text;
        const std::size_t begin = text.find_first_not_of(' ', std::min(text.find('('), text.size() - 1) + 1);
        const std::string lower = zve::lowerCase(text);
        const std::size_t end = lower.size() - std::min(lower.size(), kEnd.size());
        if (begin == std::string::npos || begin >= end || !lower.ends_with(kEnd)) return {};
        return text.substr(begin, end - begin);
    }

    // ---- Double clicks

    void edit(int id) {
        const long row = static_cast<long>(zveSendMessage(list(id), ZVEM_CLICKED_ROW, 0, 0));
        if (row < 1) return;
        const std::string before = text(id, row);
        const auto after =
            id == kSource ? asks_.rename(dialog_, base_, before) : asks_.edit(dialog_, base_, before);
        if (!after || *after == before) return;
        zveSetItemString(list(id), row, 1, after->c_str());
        if (id == kSource) rename(row, zve::lowerCase(before), *after);
    }

    void rename(long column, const std::string& before, const std::string& after) {
        zve::Element& table = base_.object.need(zve::Section::TABLE);
        table.children.at(static_cast<std::size_t>(column) - 1).set("name", after);
        base_.object.forgetNames();
        for (const int id : kTargets)
            for (long row = 1; row <= count(id); ++row) {
                const std::string renamed = zve::replaceWords(
                    text(id, row), [&](const zve::Lexer& lexer) -> std::optional<std::string> {
                        return zve::nameAt(lexer) == before ? std::optional(after) : std::nullopt;
                    });
                zveSetItemString(list(id), row, 1, renamed.c_str());
            }
    }

    void command(int id, unsigned notification) {
        const bool isList = id >= kColumns && id <= kSource;
        if (isList && notification == ZVEN_CLICK) return drag(id);
        if (isList && notification == ZVEN_DOUBLE_CLICK) return edit(id);
        if (isList && notification == ZVEN_ENTER) {
            zveSetActionCode(list(id), 1);
            PostMessage(dialog_, WM_COMMAND, IDOK, 0);
        }
        if (id == kHelp) return asks_.help();
        if (id == IDCANCEL) EndDialog(dialog_, IDCANCEL);
        if (id == IDOK && isComplete()) accept();
    }

    void accept() {
        ZVE_OBJECT entered = base_;
        zve::Element& definition = entered.object.need(zve::Section::CROSSTAB);
        definition.set("band", "foreground");
        definition.set("crosstabonly", "yes");
        bool isValid = true;
        for (const auto& [list, property] : kLists) {
            std::string text;
            for (const std::string& item : texts(list)) text += (text.empty() ? "" : ", ") + item;
            isValid = isValid && accepts(text);
            definition.set(property, text);
        }
        const bool isDynamic = IsDlgButtonChecked(dialog_, kDynamic) != 0;
        entered.object.need(zve::Section::OBJECT).set("crosstab.dynamic", isDynamic ? "yes" : "no");
        if (isValid && asks_.accept(dialog_, entered))
            EndDialog(dialog_, IDOK);
        else
            MessageBeep(0);
    }

    bool accepts(const std::string& list) const {
        std::string reason;
        const bool isValid = zve::Expression::compileList(list, zve::ObjectScope(base_), reason).has_value();
        if (!isValid) asks_.refuse(dialog_, list, reason);
        return isValid;
    }

    const ZVE_CROSSTABDIALOG& asks_;
    ZVE_OBJECT& base_;
    HWND dialog_ = nullptr;
    int from_ = 0;      // the list from which something is dragged
    long dragged_ = 0;  // its row; 0: nothing is
    Target shown_{-1, 0, 0};
};

}  // namespace

bool zveEditCrosstab(HWND owner, ZVE_OBJECT& base, const ZVE_CROSSTABDIALOG& asks) {
    return zveInitControls(nullptr) && CrosstabDialog(asks, base).run(owner) == IDOK;
}
