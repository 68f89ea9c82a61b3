// The window's class, and what each message does.
#include <algorithm>
#include <unordered_map>

#include "control/data/sort_and_filter.h"
#include "control/dialogs/sort_and_filter.h"
#include "control/dialogs/waiting.h"
#include "control/window/control_window.h"
#include "win32/one_value.h"

namespace control {
namespace {

std::unordered_map<HWND, std::shared_ptr<ControlWindow>>& Controls() {
    static std::unordered_map<HWND, std::shared_ptr<ControlWindow>> all;
    return all;
}

HINSTANCE pictureModule = nullptr;

using Handler = LRESULT (*)(ControlWindow& control, WPARAM wParam, LPARAM lParam);
struct Message {
    UINT number;
    Handler handle;
};

long RowOr(ControlWindow& control, LPARAM row) {
    return row ? static_cast<long>(row) : control.currentRow();
}

std::string TextOf(LPARAM text) {
    return text ? reinterpret_cast<const char*>(text) : std::string();
}

// What nobody gave is asked for.
LRESULT SetText(ControlWindow& control, zve::PropertyId property, LPARAM text,
                std::optional<std::string> (*ask)(HWND owner, const Report& report),
                bool (*isValid)(const Report& report, std::string_view text),
                std::optional<std::string>& former) {
    if (!text && !control.query.finish()) return -1;  // it hides the rows in question
    const std::optional<std::string> given = text ? TextOf(text) : ask(control.window, control.report);
    if (!given || !control.window || !isValid(control.report, *given)) return -1;
    // Texts alone have no rows to put in order. One that came now would move what the layout refers to.
    zve::Element* const table = control.report.object->object.first(zve::Section::TABLE);
    if (!table) return -1;
    if (!former) former = std::string(table->value(property));
    table->set(property, *given);
    return 0;
}

// Nobody deletes what he doesn't see: the current row may have been scrolled away.
LRESULT DeleteCurrentRow(ControlWindow& control) {
    const long row = control.currentRow();
    const bool isOnPage =
        control.isPreview() && row >= control.firstVisibleRow() && row <= control.lastVisibleRow();
    if (!isOnPage) control.showRow(row);
    return control.window ? control.deleteRow(control.currentRow()) : -1;
}

LRESULT ColorsOfField(ControlWindow& control, WPARAM dc, LPARAM) {
    return reinterpret_cast<LRESULT>(control.editing.colorsOf(reinterpret_cast<HDC>(dc)));
}

constexpr Message kMessages[] = {
    {ZVEM_PRINT, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.printing.print(); }},
    {ZVEM_UPDATE, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.update(); }},
    {ZVEM_SAVE_ROWS,
     [](ControlWindow& control, WPARAM form, LPARAM path) -> LRESULT {
         return control.files.saveRows(static_cast<ZVE_SAVED>(form), TextOf(path));
     }},
    {ZVEM_IMPORT,
     [](ControlWindow& control, WPARAM, LPARAM path) -> LRESULT {
         return control.files.importRows(TextOf(path));
     }},
    {ZVEM_RETRIEVE,
     [](ControlWindow& control, WPARAM answers, LPARAM values) -> LRESULT {
         return control.retrieve(reinterpret_cast<const PZVT_ARGVALUES*>(values),
                                 !values && answers != ZVE_KNOWN_ANSWERS);
     }},
    {ZVEM_DELETE_ROW,
     [](ControlWindow& control, WPARAM, LPARAM row) -> LRESULT {
         return row ? control.deleteRow(static_cast<long>(row)) : DeleteCurrentRow(control);
     }},
    {ZVEM_SORT, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.sort(); }},
    {ZVEM_SET_SORT,
     [](ControlWindow& control, WPARAM, LPARAM text) -> LRESULT {
         const LRESULT answer = SetText(control, "sort", text, AskSort, IsSort, control.formerSort);
         if (!answer) control.query.forgetOrder();  // it was chosen before this one
         return answer;
     }},
    {ZVEM_FILTER, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.filter(); }},
    {ZVEM_SET_FILTER,
     [](ControlWindow& control, WPARAM, LPARAM text) -> LRESULT {
         return SetText(control, "filter", text, AskFilter, IsFilter, control.formerFilter);
     }},
    {ZVEM_INSERT_ROW,
     [](ControlWindow& control, WPARAM, LPARAM before) -> LRESULT {
         return control.insertRow(static_cast<long>(before));
     }},
    {ZVEM_CURRENT_ROW,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.currentRow(); }},
    {ZVEM_CURRENT_COLUMN,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.currentColumn(); }},
    {ZVEM_GO_TO_ROW,
     [](ControlWindow& control, WPARAM, LPARAM row) -> LRESULT {
         return control.goToRow(static_cast<long>(row)) ? control.currentRow() : -1;
     }},
    {ZVEM_NEXT_PAGE,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.turnPages(1), 0; }},
    {ZVEM_PRIOR_PAGE,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.turnPages(-1), 0; }},
    {ZVEM_ROW_COUNT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.report.rows->count(); }},
    {ZVEM_DELETED_COUNT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT {
         return control.report.rows->count(zve::Buffer::Deleted);
     }},
    {ZVEM_FILTERED_COUNT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT {
         return control.report.rows->count(zve::Buffer::Filtered);
     }},
    {ZVEM_MODIFIED_COUNT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.report.rows->modifiedCount(); }},
    {ZVEM_FOCUS_GAINED, [](ControlWindow&, WPARAM, LPARAM) -> LRESULT { return 0; }},
    {ZVEM_SHOW_ROW,
     [](ControlWindow& control, WPARAM, LPARAM row) -> LRESULT {
         return control.goToRow(RowOr(control, row)) ? 0 : -1;
     }},
    {ZVEM_DELETE_ALL, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.deleteAll(); }},
    {ZVEM_SELECT_ROW,
     [](ControlWindow& control, WPARAM select, LPARAM row) -> LRESULT {
         if (select && !row && !control.fetchRows()) return -1;
         const long last = row ? static_cast<long>(row) : control.report.rows->count();
         control.selectRows(static_cast<long>(row), last, select != 0);
         return 0;
     }},
    {ZVEM_CLICKED_COLUMN,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.clicked().column; }},
    {ZVEM_CLICKED_ROW,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT {
         return control.clicked().isInRow ? control.clicked().row : 0;
     }},
    {ZVEM_ACCEPT_EDIT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.editing.accept() ? 0 : -1; }},
    {ZVEM_GRID_MODE,
     [](ControlWindow& control, WPARAM mode, LPARAM) -> LRESULT {
         constexpr WPARAM kInDialog = 2;
         control.inDialog = mode == kInDialog;
         return 0;
     }},
    {ZVEM_CLOSE_POPUPS,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.editing.closeList(), 0; }},
    {ZVEM_TRANSACTION_GONE,
     [](ControlWindow& control, WPARAM, LPARAM transaction) -> LRESULT {
         if (!transaction || reinterpret_cast<KX_TRANSACTION*>(transaction) == control.transaction) {
             control.endRetrieve("The connection to the database ended before all rows came.");
             control.connect(nullptr);
         }
         return 0;
     }},
    {ZVEM_EDITOR,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT {
         if (control.inDialog) control.editing.needField();
         if (const auto asked = ControlWindow::of(control.query.overlay()))
             return reinterpret_cast<LRESULT>(asked->editing.field());
         return reinterpret_cast<LRESULT>(control.editing.field());
     }},
    {ZVEM_CHILD,
     [](ControlWindow& control, WPARAM column, LPARAM name) -> LRESULT {
         const int number = name ? static_cast<int>(control.report.object->object.columnNumber(
                                       reinterpret_cast<const char*>(name)))
                                 : static_cast<int>(column);
         return reinterpret_cast<LRESULT>(control.editing.lists.child(number));
     }},
    {ZVEM_MAY_INSERT, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return !control.readOnly(); }},
    {ZVEM_SET_FONT,
     [](ControlWindow& control, WPARAM font, LPARAM) -> LRESULT {
         control.setFont(reinterpret_cast<HFONT>(font));
         return 0;
     }},
    {ZVEM_NESTED_COUNT,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.reportsWithin.rowCount(); }},

    {WM_PAINT, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.paint(), 0; }},
    {WM_TIMER, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.makePages(), 0; }},
    {WM_ERASEBKGND, [](ControlWindow&, WPARAM, LPARAM) -> LRESULT { return 1; }},
    {WM_SIZE, [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT { return control.sized(), 0; }},
    {WM_VSCROLL,
     [](ControlWindow& control, WPARAM request, LPARAM) -> LRESULT {
         control.scrolledDown(request);
         // Whoever holds the bar is still on his way.
         if (LOWORD(request) != SB_THUMBTRACK) control.takeCellAlong();
         return 0;
     }},
    {WM_HSCROLL,
     [](ControlWindow& control, WPARAM request, LPARAM bar) -> LRESULT {
         control.aside.scrolled(request, reinterpret_cast<HWND>(bar));
         return 0;
     }},
    {WM_MOUSEWHEEL,
     [](ControlWindow& control, WPARAM turned, LPARAM at) -> LRESULT {
         const bool isAside = LOWORD(turned) & MK_SHIFT;
         control.scrolledByWheel(static_cast<std::int16_t>(HIWORD(turned)), isAside,
                                 {GET_X_LPARAM(at), GET_Y_LPARAM(at)});
         if (!isAside) control.takeCellAlong();
         return 0;
     }},
    {WM_LBUTTONDOWN,
     [](ControlWindow& control, WPARAM, LPARAM at) -> LRESULT {
         control.pressed({GET_X_LPARAM(at), GET_Y_LPARAM(at)}, false);
         return 0;
     }},
    {WM_LBUTTONDBLCLK,
     [](ControlWindow& control, WPARAM, LPARAM at) -> LRESULT {
         control.pressed({GET_X_LPARAM(at), GET_Y_LPARAM(at)}, true);
         return 0;
     }},
    {WM_LBUTTONUP,
     [](ControlWindow& control, WPARAM, LPARAM at) -> LRESULT {
         control.editing.released({GET_X_LPARAM(at), GET_Y_LPARAM(at)});
         control.aside.released();
         control.gridDragging.released();
         control.controlDragging.released();
         control.buttons.released({GET_X_LPARAM(at), GET_Y_LPARAM(at)});
         control.notify(ZVEN_BUTTON_UP);
         return 0;
     }},
    {WM_MOUSEMOVE,
     [](ControlWindow& control, WPARAM, LPARAM at) -> LRESULT {
         control.moved({GET_X_LPARAM(at), GET_Y_LPARAM(at)});
         control.notify(ZVEN_MOUSE_MOVE);
         return 0;
     }},
    {WM_CAPTURECHANGED,
     [](ControlWindow& control, WPARAM, LPARAM) -> LRESULT {
         control.aside.cancel();
         control.controlDragging.cancel();
         control.gridDragging.cancel();
         return 0;
     }},
    {WM_RBUTTONDOWN,
     [](ControlWindow& control, WPARAM, LPARAM at) -> LRESULT {
         control.pressedRight({GET_X_LPARAM(at), GET_Y_LPARAM(at)});
         return 0;
     }},
    {WM_KEYDOWN,
     [](ControlWindow& control, WPARAM key, LPARAM) -> LRESULT {
         control.editing.keyDown(static_cast<int>(key));
         return 0;
     }},
    {WM_CHAR,
     [](ControlWindow& control, WPARAM letter, LPARAM) -> LRESULT {
         const bool isMeant = letter > VK_SPACE && GetKeyState(VK_CONTROL) >= 0 && GetKeyState(VK_MENU) >= 0;
         if (isMeant && !control.listOf) control.notify(ZVEN_TYPED_NOWHERE);
         return 0;
     }},
    {WM_SYSKEYDOWN,
     [](ControlWindow& control, WPARAM key, LPARAM) -> LRESULT {
         control.editing.keyDown(static_cast<int>(key));
         return 0;
     }},
    {WM_SETFOCUS,
     [](ControlWindow& control, WPARAM from, LPARAM) -> LRESULT {
         if (control.query.isOpen()) {
             SetFocus(control.query.overlay());
             return 0;
         }
         control.editing.gainedFocus(reinterpret_cast<HWND>(from));
         return 0;
     }},
    {WM_KILLFOCUS,
     [](ControlWindow& control, WPARAM to, LPARAM) -> LRESULT {
         control.editing.lostFocus(reinterpret_cast<HWND>(to));
         return 0;
     }},
    {WM_GETDLGCODE,
     [](ControlWindow& control, WPARAM key, LPARAM) -> LRESULT {
         const bool wants = control.editing.wants(static_cast<int>(key));
         return wants ? DLGC_WANTALLKEYS : DLGC_WANTARROWS | DLGC_WANTCHARS;
     }},
    {WM_COMMAND,
     [](ControlWindow& control, WPARAM code, LPARAM field) -> LRESULT {
         // The field of the cell before it changes once more when it goes.
         if (reinterpret_cast<HWND>(field) != control.editing.field()) return 0;
         if (HIWORD(code) == EN_CHANGE) control.editing.typed();
         if (HIWORD(code) == EN_MAXTEXT) control.editing.tellLimit();
         if (HIWORD(code) == EN_ROWS) return control.editing.refusesRows();
         return 0;
     }},
    {WM_CTLCOLOREDIT, ColorsOfField},
    {WM_CTLCOLORSTATIC, ColorsOfField},
};

// "zvo(sort)" and "typ(sort)": a control in a dialog names the built-in object that it shows.
Report::Object BuiltInObject(std::string_view title) {
    const bool names = (title.starts_with("zvo(") || title.starts_with("typ(")) && title.ends_with(')');
    if (!names) return nullptr;
    const std::string library = "kxzvo90.dll";
    return Report::Object(zveCreateFromLibrary({&library, 1}, title.substr(4, title.size() - 5)));
}

LRESULT CreateControl(HWND window, const CREATESTRUCT& creation) {
    Report::Object object(static_cast<ZVE_OBJECT*>(creation.lpCreateParams));
    const bool isOwn = !object && (object = BuiltInObject(creation.lpszName));
    if (!object) object.reset(zveCompile("release 9;\r\nzevoform()\r\n"));
    if (!object) return -1;
    const HINSTANCE module = creation.hInstance ? creation.hInstance : pictureModule;
    auto made = std::make_shared<ControlWindow>(window, module, std::move(object));
    Controls().emplace(window, made);
    if (isOwn) made->followTextSize();
    return 0;
}

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) return CreateControl(window, *reinterpret_cast<const CREATESTRUCT*>(lParam));
    const std::shared_ptr<ControlWindow> control = ControlWindow::of(window);
    if (!control) return DefWindowProc(window, message, wParam, lParam);
    if (message == WM_DESTROY) {
        control->gone();
        Controls().erase(window);
        return 0;
    }
    return control->handle(message, wParam, lParam);
}

}  // namespace

std::shared_ptr<ControlWindow> ControlWindow::of(HWND window) {
    const auto found = Controls().find(window);
    return found == Controls().end() ? nullptr : found->second;
}

LRESULT ControlWindow::handle(UINT message, WPARAM wParam, LPARAM lParam) {
    if (const auto answer = handleRichText(message, wParam, lParam)) return *answer;
    const auto row = std::ranges::find(kMessages, message, &Message::number);
    if (row != std::end(kMessages)) return row->handle(*this, wParam, lParam);
    // What isn't built yet answers as failed.
    constexpr UINT kFirst = ZVEM_PRINT, kLast = 3126;
    return message >= kFirst && message <= kLast ? -1 : DefWindowProc(window, message, wParam, lParam);
}

}  // namespace control

using namespace control;

bool zveInitControls(HINSTANCE module) {
    if (module) pictureModule = module;
    static bool registered = false;
    if (registered) return true;
    LiveWhileServersWork();
    WNDCLASS description;
    description.style = CS_GLOBALCLASS | CS_DBLCLKS;
    description.lpfnWndProc = Procedure;
    description.hCursor = LoadCursor(nullptr, IDC_ARROW);
    description.lpszClassName = "kxzv90";
    return registered = RegisterClass(description);
}

HWND zveCreateWindow(std::string_view className, std::string_view title, DWORD style, int x, int y, int width,
                     int height, HWND parent, int id, HINSTANCE module, ZVE_OBJECT* object) {
    if (!zveInitControls(nullptr)) return nullptr;
    return CreateWindowEx(0, className, title, style, x, y, width, height, parent,
                          style & WS_CHILD ? ChildId(id) : nullptr, module, object);
}

const ZVE_OBJECT* zveGetControlObject(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? control->report.object.get() : nullptr;
}

const ZVE_OBJECT* zveGetControlDesign(HWND window) {
    const auto control = ControlWindow::of(window);
    return control ? &control->design() : nullptr;
}

LRESULT zveSendMessage(HWND control, UINT message, WPARAM wParam, LPARAM lParam) {
    return SendMessage(control, message, wParam, lParam);
}
