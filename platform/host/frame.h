// The host program as a painter sees it: the application record, document windows, menus, toolbars, status
// bar, preferences, messages and help.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "host/services.h"

struct KX_TRANSACTION;  // database.h

// What kind of window a document is.
constexpr unsigned KXWINDOW_PAINTER = 1006;
constexpr unsigned KXWINDOW_COMPANIONPAINTER = 1007;
constexpr unsigned KXWINDOW_REPORTPAINTER = 1034;
// Those in which objects run.
constexpr unsigned KXWINDOW_RUNOBJECT = 1008;
constexpr unsigned KXWINDOW_RUNENTRY = 1009;
constexpr unsigned KXWINDOW_VIEWER = 1040;
constexpr unsigned KXWINDOW_RUNREPORT = 1041;
constexpr unsigned KXWINDOW_RUNREPORTENTRY = 1042;

// Where the object comes from that a window is to show.
constexpr unsigned KXOBJECT_ENTRY = 0;
constexpr unsigned KXOBJECT_NEW = 1;
constexpr unsigned KXOBJECT_SHOWN = 2;  // an entry that is to show with its rows
constexpr unsigned KXOBJECT_FILE = 4;
constexpr unsigned KXOBJECT_HELD = 5;  // by an OLE control, or by another program's document

// Which object to open, and how.
struct PZV_OPENREQUEST {
    std::string entryName;
    std::string path;                      // the library's file, or the object's own
    unsigned objectKind = KXOBJECT_ENTRY;  // KXOBJECT_…
    std::string arguments;                 // what the caller wrote behind the name
    unsigned windowKind = 0;               // KXWINDOW_…
};

struct KX_FONTDEFAULT {
    int height = 0;
    int weight = 400;
    bool italic = false;
    bool underline = false;
    BYTE charset = 0;
    BYTE pitchAndFamily = 0;
    std::string face;
};
struct KX_NEWCONTROLDEFAULTS {
    COLORREF textColor = 0;
    COLORREF backgroundColor = 0;
    KX_FONTDEFAULT column;
    KX_FONTDEFAULT text;
    KX_FONTDEFAULT freeformText;
};

// One for the program; lives as long as the frame.
struct KX_APPRECORD {
    std::shared_ptr<KXServiceRegistry> serviceRegistry;
    HWND frameWindow = nullptr;
    HWND mdiClient = nullptr;
    HINSTANCE resources = nullptr;  // the host's own
    KX_TRANSACTION* transaction = nullptr;
    std::optional<KX_NEWCONTROLDEFAULTS> newControlDefaults;
    // The object just saved, while documents hear of it.
    std::optional<PZV_OPENREQUEST> savedObject;
    bool companionTool = false;
    // For the scripts of its wizards: what they ask for as "isquon", and where else stored queries lie,
    // unless that is so.
    bool isQuOn = false;
    std::vector<std::string> developmentLibraries;
};

// ---- Document windows ----
// What the host sends to document windows, beside WM_CLOSE, WM_INITMENU, WM_MENUSELECT, WM_COMMAND and
// WM_NOTIFY.
constexpr UINT KXFM_3 = WM_USER + 3;               // passed on to the preview
constexpr UINT KXFM_DISCONNECTING = WM_USER + 4;   // last use of app->transaction; lParam is the transaction
constexpr UINT KXFM_PRINTERCHANGED = WM_USER + 5;  // pages are to be laid out anew
// Changes what is selected; lParam: const char*. wParam says what it is: a display format, as "n,#,##0", or
// the function of new computed fields, as "sum".
constexpr UINT KXFM_8 = WM_USER + 8;
constexpr WPARAM KXAPPLY_FORMAT = 1;
constexpr WPARAM KXAPPLY_AGGREGATE = 2;
// Asks for the format that KXFM_8 would replace, in the same form; lParam: std::string*. Of several formats
// it says the kind alone. It stays empty where values of several kinds are selected, or none.
constexpr UINT KXFM_GETFORMAT = WM_USER + 73;
constexpr UINT KXFM_OBJECTSAVED = WM_USER + 9;  // wParam 2; app->savedObject tells which
constexpr UINT KXFM_STATUSWIDTH =
    WM_USER + 15;                       // wParam: the status bar's width; kxsysSetStatusLayout answers
constexpr UINT KXFM_25 = WM_USER + 25;  // as KXFM_DISCONNECTING
// wParam: which toolbar, KXBAR_…; lParam: WORD[KXBAR_MOST], filled with commands. Answers their number.
constexpr UINT KXFM_TOOLBAR = WM_USER + 30;
// wParam: the window that the document was opened from; see kxsysSetFrameValue
constexpr UINT KXFM_OPENEDFROM = WM_USER + 37;
constexpr UINT KXFM_SHOWSELECTION = WM_USER + 40;  // show the selection's attributes on the toolbars again
constexpr WPARAM KXBAR_MAIN = 0;
constexpr WPARAM KXBAR_FORMAT = 1;
constexpr WPARAM KXBAR_ROWS = 2;
constexpr WPARAM KXBAR_STYLE = 8;
constexpr WPARAM KXBAR_ALL = 16;
constexpr WPARAM KXBAR_RETURN = 17;  // to whoever opened the document
constexpr std::size_t KXBAR_MOST = 100;
constexpr WORD KXBAR_SEPARATOR = 0xFFFF;

// Receives all messages of a document window from its first on. The host does the default processing
// afterwards, so the owner never does; its own answer wins unless it is 0.
class KXDocumentOwner {
  public:
    virtual ~KXDocumentOwner() = default;
    virtual LRESULT DocumentProc(HWND document, UINT message, WPARAM wParam, LPARAM lParam) = 0;
};
struct PZV_SHEETDESC {
    HINSTANCE module = nullptr;
    unsigned menu = 0;
    unsigned shortcutMenu = 0;
    unsigned accelerators = 0;
    unsigned windowKind = 0;
    unsigned icon = 0;
    // Bound to the new window by its creation, and kept by it until its last message.
    std::shared_ptr<KXDocumentOwner> owner;
};
// The document window; its parent is the frame's child window that carries caption and close box. Null on
// failure.
HWND kxsysCreateSheet(KX_APPRECORD* app, const PZV_SHEETDESC& description);
// Two messages ask a document window whether it may go: 0 lets it, 1 refuses. That is the opposite of what
// WM_QUERYENDSESSION answers elsewhere. WM_CLOSE, WM_QUERYENDSESSION The document's menu bar with the host's
// own items in it, also while another document is in front.
HMENU kxsysGetFrameMenu(KX_APPRECORD* app, HWND document);
// How the Window menu names the document; until then by its caption.
void kxsysSetMenuTitle(KX_APPRECORD* app, HWND document, std::string_view title);
// Asks every open document window in turn; the first answer that isn't 0 ends it.
LRESULT kxsysSendToSheets(KX_APPRECORD* app, UINT message, WPARAM wParam, LPARAM lParam);
// The value of KXFM_OPENEDFROM: the window that the document in front was opened from, which comes to front
// again when the document has closed.
void kxsysSetFrameValue(KX_APPRECORD* app, WPARAM value);
void kxsysShowOwnerWindow(KX_APPRECORD* app, WPARAM window);
LRESULT kxsysSendFrameMessage(KX_APPRECORD* app, UINT message, WPARAM wParam, LPARAM lParam);

// ---- Messages to the user ----
constexpr unsigned KXMSG_PLAIN = 0;
constexpr unsigned KXMSG_WARNING = 0x20000000;
constexpr unsigned KXMSG_ERROR = 0x40000000;
// Of work that nobody asked for: a warning or an error shows again after it.
constexpr unsigned KXMSG_PASSING = 0x10000000;
// A text with its %s, %d and %ld replaced in order; any length.
std::string kxsysFormat(std::string_view format, std::span<const std::string> arguments);
void kxsysMessageById(KX_APPRECORD* app, HINSTANCE module, unsigned textId, unsigned flags,
                      std::span<const std::string> arguments = {});
// Ends passing messages: false where no warning or error stood before them.
bool kxsysShowWarningAgain(KX_APPRECORD* app);
int kxsysMessageBoxById(KX_APPRECORD* app, HWND owner, std::string_view caption, UINT flags, HINSTANCE module,
                        unsigned textId, std::span<const std::string> arguments = {});
void kxsysShowHelpTopic(KX_APPRECORD* app, unsigned topic);

// ---- Preferences; sections and keys are compared without case ----
int kxsysProfileGetInt(KX_APPRECORD* app, std::string_view section, std::string_view key, int defaultValue);
std::string kxsysProfileGetString(KX_APPRECORD* app, std::string_view section, std::string_view key,
                                  std::string_view defaultText);
bool kxsysProfileSetString(KX_APPRECORD* app, std::string_view section, std::string_view key,
                           std::string_view text);

// ---- Toolbars and status bar of a document window ----
constexpr unsigned KXCMD_ENABLED = 1;
constexpr unsigned KXCMD_DISABLED = 2;
constexpr unsigned KXCMD_CHECKED = 4;
void kxsysSetCommandState(KX_APPRECORD* app, HWND document, unsigned command, unsigned state);
void kxsysSwapCommand(KX_APPRECORD* app, HWND document, unsigned oldCommand, unsigned newCommand);
// A command has run: states are refreshed and a pressed tool springs back.
void kxsysFrameCommandDone(KX_APPRECORD* app, HWND document);
void kxsysSetDropdownChoice(KX_APPRECORD* app, HWND document, unsigned control, unsigned command);
void kxsysSetCommandValue(KX_APPRECORD* app, HWND document, unsigned control, COLORREF color);
// The font's height as in KXTEXTSTYLE; a positive one is in pixels.
void kxsysSetTextStyle(KX_APPRECORD* app, HWND document, const LOGFONT& font);
// The text box sends its changes at once, as WM_COMMAND with EN_CHANGE, also for this call.
void kxsysSetTextBox(KX_APPRECORD* app, HWND document, std::string_view text, bool enabled);
bool kxsysTextBoxHasFocus(KX_APPRECORD* app, HWND document);
HWND kxsysGetToolbarControl(KX_APPRECORD* app, HWND document, unsigned control);
void kxsysFocusTextBox(KX_APPRECORD* app, HWND document);

struct PZV_STATUSLAYOUT {
    int reservedWidth = 0;
    struct Pane {
        int start = 0;
        int width = 0;
        std::string text;
    };
    std::vector<Pane> panes;
};
void kxsysSetStatusLayout(KX_APPRECORD* app, HWND document, const PZV_STATUSLAYOUT& layout);
// In answer to WM_MENUSELECT. The text stands in place of the last message for as long as the item is
// lit.
void kxsysExplainMenuItem(KX_APPRECORD* app, std::string_view text);
void kxsysSetStatusPane(KX_APPRECORD* app, HWND document, unsigned pane, std::string_view text);

// What the style toolbar (WM_NOTIFY code 100) and the colour boxes (code -1001) report.
struct KXTEXTSTYLE {
    NMHDR header;
    int height = 0;  // negative: points, as the drawing surface takes them; 0: the default
    std::string face;
    BYTE pitchAndFamily = 0;  // of the face, as in LOGFONT
    unsigned changed = 0;     // KXSTYLE_…
};
constexpr unsigned KXSTYLE_FACE = 0x01;
constexpr unsigned KXSTYLE_SIZE = 0x02;
constexpr unsigned KXSTYLE_BOLD = 0x04;
constexpr unsigned KXSTYLE_ITALIC = 0x08;
constexpr unsigned KXSTYLE_STRIKEOUT = 0x10;
constexpr unsigned KXSTYLE_UNDERLINE = 0x20;
struct KXCOLORCHOICE {
    NMHDR header;
    COLORREF color = 0;
};
constexpr UINT KXN_TEXTSTYLE = 100;
constexpr UINT KXN_COLORCHOSEN = NotifyCode(-1001);
// Asked with a plain NMHDR: 1 when nothing is selected that the toolbars could change.
constexpr UINT KXN_NOTHINGSELECTED = NotifyCode(-1000);

// ---- The program ----
// Makes the frame and its application record; opens documents through the function given.
using KXOpenPainter =
    std::function<HWND(unsigned openMode, const PZV_OPENREQUEST& request, KX_APPRECORD* app)>;
// The painter's dialogs for commands of the host; they answer with a text for KXFM_8. Nothing when cancelled.
struct KX_PAINTERDIALOGS {
    std::function<std::optional<std::string>(HWND owner, const std::string& present)> format{};
    std::function<std::optional<std::string>(HWND owner)> function{};
};
KX_APPRECORD* kxsysStartFrame(HINSTANCE hostResources, KXOpenPainter openPainter,
                              KX_PAINTERDIALOGS dialogs = {});
void kxsysEndFrame();
// The File menus of the frame and of documents opened later get another command, below that for the database.
void kxsysAddFrameCommand(KX_APPRECORD* app, std::string text, std::function<void()> run);
KX_APPRECORD* kxsysGetApp();  // null while no frame runs
// Opens a ".srz" file or an entry, written as library(entry) or by its name alone; tells the user why when it
// can't.
HWND kxsysOpenObject(KX_APPRECORD* app, std::string_view name);
// Opens an object that no name stands for. Null when the painter told why it can't.
HWND kxsysOpenObject(KX_APPRECORD* app, const PZV_OPENREQUEST& request);
