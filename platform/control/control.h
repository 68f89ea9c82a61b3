// The control that runs an object: a window of the class "kxzv90" that retrieves, shows, edits, prints and
// saves rows. Rows and columns count from 1.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "database/database.h"
#include "engine/engine.h"
#include "engine/format/value.h"
#include "win32/win32.h"

namespace looks {
class Canvas;
}
namespace richtext {
struct Paragraph;
using Document = std::vector<Paragraph>;
}  // namespace richtext

// Answers ZVEM_UPDATE: the connection was lost too late to know whether the rows are saved. They still count
// as changed.
constexpr long ZVE_UNSURE = -2;
// The same: the table has kept the rows that were written before one failed, and these count as saved.
constexpr long ZVE_SOME_SAVED = -3;
constexpr WPARAM ZVE_KNOWN_ANSWERS = 2;  // see ZVEM_RETRIEVE

// ---- Messages to the control, by SendMessage or zveSendMessage. A result below 0: refused or failed.
enum ZVE_MESSAGE : UINT {
    ZVEM_PRINT = 1303,  // returns when done; 0: all was printed
    // Answers the rows written, ZVE_UNSURE or ZVE_SOME_SAVED. In an open transaction they count as saved once
    // that is committed, else they are.
    ZVEM_UPDATE = 1304,
    ZVEM_SAVE_ROWS = 1305,  // wParam: ZVE_SAVED, lParam: path; without one the person is asked
    // lParam: PZVT_ARGVALUES, or 0: the person is asked for what it takes, and with ZVE_KNOWN_ANSWERS as
    // wParam only for what he hasn't answered before. Returns when done, and lets messages through.
    ZVEM_RETRIEVE = 1306,
    ZVEM_DELETE_ROW = 1307,  // lParam: row, 0 the current one
    ZVEM_SORT = 1308,
    ZVEM_SET_SORT = 1309,  // lParam: text; without one the person is asked
    ZVEM_FILTER = 1310,
    ZVEM_SET_FILTER = 1311,  // lParam: text; without one the person is asked
    ZVEM_INSERT_ROW = 1312,  // lParam: before that row, 0 or past the end appends; answers the new row
    ZVEM_CURRENT_ROW = 1313,
    ZVEM_CURRENT_COLUMN = 1314,
    ZVEM_GO_TO_ROW = 1315,  // lParam: row, made current and shown; past the end the last one
    ZVEM_NEXT_PAGE = 1318,
    ZVEM_PRIOR_PAGE = 1319,
    ZVEM_ROW_COUNT = 1320,
    ZVEM_DELETED_COUNT = 1321,
    ZVEM_FILTERED_COUNT = 1322,
    ZVEM_MODIFIED_COUNT = 1323,
    ZVEM_FOCUS_GAINED = 1324,  // has no effect of its own
    ZVEM_SHOW_ROW = 1325,      // lParam: row, 0 the current one
    ZVEM_IMPORT = 1328,        // lParam: path; without one the person is asked. Answers the rows that came in
    ZVEM_DELETE_ALL = 1329,
    ZVEM_SELECT_ROW = 1333,      // wParam 1 or 0, lParam: row, 0 all
    ZVEM_CLICKED_COLUMN = 1335,  // under the last press of the mouse; 0: none
    ZVEM_CLICKED_ROW = 1336,
    ZVEM_ACCEPT_EDIT = 1338,       // below 0: refused
    ZVEM_GRID_MODE = 1345,         // wParam 2: the control stands in a dialog
    ZVEM_CLOSE_POPUPS = 1346,      // the mouse went down elsewhere
    ZVEM_TRANSACTION_GONE = 1350,  // lParam: KX_TRANSACTION that goes away, 0 any
    ZVEM_EDITOR = 1353,            // the window of the open cell editor; 0: none is open
    ZVEM_CHILD = 1355,             // wParam: column, or lParam: its name. The control of its drop-down report
    ZVEM_MAY_INSERT = 1357,        // above 0: rows may be inserted
    ZVEM_NESTED_COUNT = 1358,      // rows retrieved into nested reports
    ZVEM_SET_FONT = 1361,          // wParam: font of all texts
    // Rich text objects, outside the preview. All from 3000 to 3126 that aren't here go to the text:
    // RTC_MESSAGE.
    ZVEM_SHOW_HEADER_FOOTER = 3027,  // wParam 1 or 0
    ZVEM_FOCUS_TEXT = 3051,
    ZVEM_SHOWS_HEADER_FOOTER = 3052,
    ZVEM_HAS_HEADER_FOOTER = 3071,  // wParam 3076
};

// The forms in which rows are saved. Below 0: -1 it failed, any other it was cancelled.
enum ZVE_SAVED : WPARAM {
    ZVE_SAVED_BY_NAME = 0,  // as the file's ending says
    ZVE_SAVED_TEXT,         // between tabs
    ZVE_SAVED_CSV,
    ZVE_SAVED_SQL,
    ZVE_SAVED_XML,
    ZVE_SAVED_PDF,
    ZVE_SAVED_SPREADSHEET,
    ZVE_SAVED_REPORT = 12,
    ZVE_SAVED_HTML = 16,
};

// ---- Notifications: WM_COMMAND to the parent with the code as high word and the control's window as lParam
enum ZVE_NOTIFICATION : WORD {
    ZVEN_FOCUS_GAINED = 7,
    ZVEN_ITEM_CHANGING = 0x100,  // the cell holds the old value still, zveGetEditText the new one; 1 refuses
    // The control is about to tell what is wrong with the text. 1: the owner tells; 3: the old value returns.
    ZVEN_OWN_DIALOG = 0x200,
    ZVEN_RETRIEVE_START = 0x300,
    ZVEN_RETRIEVE_END = 0x301,
    ZVEN_RETRIEVE_ROW = 0x302,  // exactly one for each row; action code 1 stops
    ZVEN_DOUBLE_CLICK = 0x500,
    ZVEN_CLICK = 0x501,  // of both: action code 1 leaves the cell as it is, such as for a drag
    ZVEN_ITEM_CHANGED = 0x700,
    ZVEN_TAB_OUT = 0x900,  // behind the last cell
    ZVEN_TAB_BACK = 0x901,
    ZVEN_PAST_END = 0x903,  // the user wants another row
    ZVEN_ENTER = 0x904,     // action code 1: the owner does something else than to go down
    ZVEN_FOCUS_LOST = 0x905,
    ZVEN_ROW_CHANGING = 0x906,  // action code 1 refuses
    ZVEN_MOUSE_MOVE = 0x907,
    ZVEN_BUTTON_UP = 0x909,
    ZVEN_FOCUS_WANTED = 0x90A,  // the mouse went down in it, but on no row: on a column's edge, or in a field
    ZVEN_RIGHT_BUTTON = 0x90B,
    ZVEN_EDIT_TYPED = 0x90C,
    ZVEN_SCROLLED = 0x90E,
    ZVEN_PAGE_CHANGED = 0x916,  // another page of the preview is the first that shows, or all are counted
    ZVEN_ROW_CHANGED = 0x919,
    ZVEN_MESSAGE_READY = 0x922,      // zveLastMessage
    ZVEN_NEEDS_TRANSACTION = 0x925,  // zveSetTransObject on the sender
    ZVEN_BUTTON_CLICKED = 0x934,     // zveGetClickedObject
    ZVEN_OBJECT_CHANGED = 0x935,     // columns were moved or sized by mouse
    ZVEN_INSERT_KEY = 0x936,         // with Ctrl, as the next one; action code 1: the owner does something
    ZVEN_DELETE_KEY = 0x937,
    ZVEN_TYPED_NOWHERE = 0x938,  // no cell has a field for the letter
};

// The values of the retrieval arguments, in their order. A zve::List for an argument that takes several.
struct PZVT_ARGVALUES {
    std::vector<zve::Value> values;
};

// ---- Making controls
// Once, before dialogs with controls are shown. The module holds the pictures of the buttons' actions.
bool zveInitControls(HINSTANCE module);
// The title is the object's own name: files of its rows are called so, unless it names its documents itself.
// The control takes the object over. Null when it can't be made: the object is then still the caller's.
HWND zveCreateWindow(std::string_view className, std::string_view title, DWORD style, int x, int y, int width,
                     int height, HWND parent, int id, HINSTANCE module, ZVE_OBJECT* object);
// What of a control's rows its next design would bring, too; each with those before it.
enum class ZVE_KEPT { NOTHING, ROWS, REPORTS };  // reports within the rows, as far as it asks for them alike
// The control takes the object over, and shows it from now on. Whatever a person did there stays: how he
// looks at it, where he is and types, what he answered. Only when it is ready for that.
void zveChangeDesign(HWND control, ZVE_OBJECT* object, ZVE_KEPT kept);
// False: it is at work. What it fetches by itself for the design that shows ends soon.
bool zveIsReadyForDesign(HWND control);
// The rows that the object's source kept, for a caller who took them out before. It takes up as many as there
// are, and lets messages through.
void zveAddSavedRows(HWND control, std::string rows);
// All of them, also those that a filter hides, as the source writes them; "!" when the person cancelled it.
std::string zveAllSavedRows(HWND control);
const ZVE_OBJECT* zveGetControlObject(HWND control);
// The same without what it has only for its rows, such as a crosstab's columns.
const ZVE_OBJECT* zveGetControlDesign(HWND control);
LRESULT zveSendMessage(HWND control, UINT message, WPARAM wParam, LPARAM lParam);

// ---- Properties, of the object as it is shown with its rows
std::string zveDescribe(HWND control, std::string_view paths);
std::string zveModify(HWND control, std::string_view assignments);
int zveGetObjectWidth(HWND control);
int zveGetRoomWidth(HWND control);            // what the window has for it, at its zoom
void zveFollowTextSize(HWND control);         // of the desktop, for what the program shows of its own
bool zveIsPageRange(std::string_view range);  // "2,5,8-10", as print.page.range has it

// ---- Retrieval
void zveSetTransObject(HWND control, KX_TRANSACTION* transaction);
// What a control asks before it retrieves without values. Those that come in are offered; false, and they
// stay, when the person cancelled.
bool zveArgumentsDialog(HWND owner, const PZV_ARGLIST& arguments, PZVT_ARGVALUES& values);
void zveEndRetrieve(HWND control);  // also inside a retrieval; what came stays
// Within a notification: 1 refuses what is about to happen, or ends the retrieval.
void zveSetActionCode(HWND control, int code);
// The target shows the rows of the source, until one of them is told to stop.
bool zveShareData(HWND source, HWND target);
std::string zveLastMessage(HWND control);  // after rows have arrived: what doesn't show of them
// How it is printed, with the paper; what is chosen holds for this control and its preview, and changes no
// object.
DEVMODE zvePrinterOf(HWND control);
void zveUsePrinter(HWND control, const DEVMODE& printer);
// Of the print preview, from 1; 0: none shows. A row may go on over many, which "page()" doesn't tell apart.
long zvePageShown(HWND control);
// How many that preview has so far. "pagecount()" tells those of a group where this begins numbers anew.
long zvePagesToShow(HWND control);
std::string zveStatusText(HWND control);  // for the status line; empty: nothing to say

bool zveIsProcedureCall(std::string_view source);
// What runs for a SELECT, or for a procedure's call such as "1 execute name;1 a = :a": the values of the
// arguments stand there as ?. Empty when it names an argument that isn't defined. The index is that of an
// argument that it doesn't name, or one of these.
constexpr int ZVE_ALL_ARGUMENTS_USED = -1;
constexpr int ZVE_UNDEFINED_ARGUMENT = -2;
std::string zveSelectToSQL(KX_TRANSACTION& transaction, const std::string& text, const PZV_ARGLIST& arguments,
                           int& index);

// ---- Crosstabs
// Lets the person say what the crosstab is made of, out of the rows that were retrieved. False: nothing
// changed.
bool zveCrosstabDialog(HWND control);

// What the dialog asks of whoever opened it. The base is the one that the dialog has now.
struct ZVE_CROSSTABDIALOG {
    using Change = std::function<std::optional<std::string>(HWND dialog, const ZVE_OBJECT& base,
                                                            const std::string& text)>;
    Change rename;  // a column of the source; nothing: it was cancelled
    Change edit;    // an expression
    std::function<void(HWND dialog, const std::string& list, const std::string& reason)> refuse;
    std::function<bool(HWND dialog, const ZVE_OBJECT& base)> accept;  // false: the person was told why not
    std::function<void()> help;
};
// The base's table has the columns of the source, and its crosstab section says what is made of them.
bool zveEditCrosstab(HWND owner, ZVE_OBJECT& base, const ZVE_CROSSTABDIALOG& asks);

// The crosstab, as zveBuildCrosstab laid it out, with the columns that it has for the rows of the control.
// They stay the same whatever a retrieval brings. Null when there are no rows.
ZVE_OBJECT* zveBuildStaticCrosstab(HWND control, const ZVE_OBJECT& crosstab);

// ---- Cells
// Codes of zve::Type; 0: there is no such column.
int zveGetColumnType(HWND control, int column);
int zveFindColumnRef(HWND control, std::string_view name);  // 0: none has the name
// The rows deleted last come back as they were before that row; answers its number, 0: there are fewer.
long zveRestoreRows(HWND control, long before, long count);
// 0: done; ZVE_NO_VALUE: the cell is null, has another type or doesn't exist. Texts are plain, not formatted.
constexpr int ZVE_NO_VALUE = -6;
int zveGetItem(HWND control, long row, int column, zve::Value* value);
int zveGetItemString(HWND control, long row, int column, std::string* text);
// Without questions or notifications. What the column can't hold becomes null; a null text pointer clears the
// cell.
int zveSetItem(HWND control, long row, int column, const zve::Value& value);
int zveSetItemString(HWND control, long row, int column, const char* text);

void zveGetCurrentCell(HWND control, long* row, int* column);
// Column 0: the first one that a person may type into. 0: done.
int zveSetCurrentCell(HWND control, long row, int column);
// "name TAB row" of what was clicked last; empty when nothing was.
std::string zveGetClickedObject(HWND control);
// The first row in the range for which the condition holds; 0 none, below 0 no valid condition. The range may
// run down.
long zveFind(HWND control, std::string_view condition, long first, long last);

// ---- Rows between controls, and beside the program
// The target may be the source. 0: done. Past the end: behind the last row.
enum ZVE_MOVE { ZVE_MOVE_ROWS = 1, ZVE_COPY_ROWS = 2 };
int zveRowsMove(HWND source, long first, long last, HWND target, long before, ZVE_MOVE mode);
// The rows that show, with the arguments by which they were retrieved: in a block that the caller keeps. It
// loads into any control whose object has the same columns; false: it doesn't, or was damaged.
bool zveReportDataLoad(HWND control, std::string_view block);
bool zveReportDataStore(HWND control, std::string* block);
// In a report file, together with the object. zveLastMessage tells why it couldn't be written.
bool zveReportDataStore(HWND control, const std::string& path);
// What a person wrote into the text of a rich text object: no database holds it. False: a report file does.
bool zveHasUnsavedTexts(HWND control);
// In an object that the caller will write. False: not all could be retrieved, and zveLastMessage tells why.
bool zveKeepReportData(HWND control, ZVE_OBJECT* object);
// The rows that another object keeps, and what it keeps beside them.
void zveKeepRowsOf(const zve::Object& other, zve::Object& object);
// What such an object keeps of the others that its controls show: of their reports the first, or null, and
// whether it has the texts of their lists.
ZVE_OBJECT* zveKeptReport(const ZVE_OBJECT& object, const ZVE_CONTROL& control);
bool zveKeepsList(const ZVE_OBJECT& object, const ZVE_CONTROL& control);

// ---- The field over the current cell
std::string zveGetEditText(HWND control);
void zveSetEditText(HWND control, std::string_view text);  // pending, as if it was typed

// ---- Code tables and columns
void zveClearValues(HWND control, int column);
// The entry: what is shown, or with a TAB what is shown and the value. An index past the end appends.
void zveSetValue(HWND control, int column, int index, std::string_view text);

// ---- Criteria of a nested report, whose object the control shows
bool zveCriteriaCheck(HWND control);  // whether they may be edited
// The new text; nothing when the person changed none of it. The request knows the names of the report around,
// which criteria may take values from.
std::optional<std::string> zveCriteriaDialog(HWND control, PZV_EXPRREQUEST& request,
                                             const std::string& criteria);

// What the control shows, as a picture of that size in pixels. The caller deletes it; null when it can't be
// made.
HBITMAP zveMetafilePicture(HWND control, SIZE size);

// The object that an OLE control holds, with its rows, from the upper left corner of the rectangle on. False:
// only another program can show it.
bool zveDrawEmbedded(looks::Canvas& canvas, const RECT& rect, const std::shared_ptr<const std::string>& data);

// Prints a text as the object's own texts are printed. `newPage` ends the page before, if there was one, and
// answers in the printer's pixels how much of the new one is taken already; below 0 it stops.
bool zvePrintRichText(const ZVE_OBJECT& object, const richtext::Document& text, HDC printer,
                      const std::function<int()>& newPage);

// ---- Only hosts call these ----
void zveShareDataOff(HWND control);
int zveGetItemNumber(HWND control, long row, int column, double* number);
int zveSetItemLong(HWND control, long row, int column, std::int64_t number);
void zveFitColumns(HWND control, int first, int last);  // as wide as what they show
int zveGetItemDateTime(HWND control, long row, int column, zve::DateTime* moment);
int zveGetItemDecimal(HWND control, long row, int column, zve::Decimal* number);
int zveGetItemStringLength(HWND control, long row, int column);
void zveResetRows(HWND control);  // after rows were inserted, sorted, filtered or imported
int zveSetItemDateTime(HWND control, long row, int column, const zve::DateTime& moment);
int zveSetItemDecimal(HWND control, long row, int column, const zve::Decimal& number);
int zveSetItemNumber(HWND control, long row, int column, double number);

// Objects of other programs don't exist here: none is ever active.
struct ZVE_OLESTATE;
bool zveOleDeactivate(HWND control);
bool zveOleFrameActivate(HWND control, bool active);
bool zveOleFrameMessage(HWND control, UINT message, WPARAM wParam, LPARAM lParam);
ZVE_OLESTATE* zveOleState(HWND control);
