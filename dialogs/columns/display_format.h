// How a column's values are shown: the kinds of values that have formats, and where a person chooses one.
#pragma once

#include "dialogs/columns/column_sheet.h"
#include "runtime/formats/value_formats.h"

// The numbers of its controls.
namespace display_format {
enum Id { kFormat = 111, kSample, kTest, kResult = 116, kFormats, kHelp, kType = 120, kName, kAdd };
}  // namespace display_format

// The column types are the engine's.
KX_FORMATKIND pzvFormatKindOf(int columnType);
std::string pzvTypeName(int columnType);

// The database's formats for a kind of value. Why there are none, the frame's status line tells.
std::vector<KX_DISPLAYFORMAT> pzvFormatsFor(KX_FORMATKIND kind);

struct PZV_FORMATPAGE {
    PZV_COLUMNDRAFT* draft = nullptr;
    std::string format{};
    std::string before{};  // the draft's, when the page was shown last
    std::string sample{};
    int kind = 0;           // KXFK_…
    std::string caption{};  // of messages
    int listedKind = 0;     // whose formats the list has; an expression's result can become another one
    std::vector<KX_DISPLAYFORMAT> listed{};
};
constexpr unsigned PZV_FORMATPAGEID = 3418;
std::intptr_t PZV_PSXfmtdDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);

// A format as hosts write it, with a word for its kind: "n,0%".
std::string pzvNamedFormat(KX_FORMATKIND kind, const std::string& format);

// ---- Only hosts call these; without a connection they make one for themselves ----

// Asks for a format of the kind given. Without one the person chooses that, too, and the answer names it:
// "n,0%". Nothing when cancelled.
std::optional<std::string> shFormatDlg(HWND owner, const std::string& caption, const std::string& format = {},
                                       std::optional<KX_FORMATKIND> kind = {});
// Begins with a format that names its kind, where there is one, and answers alike.
std::optional<std::string> pzvNamedFormatDlg(HWND owner, const std::string& present);
// Adds the database's formats to a combo box.
void shFormatLoad(HWND owner, const std::string& caption, HWND comboBox, KX_FORMATKIND kind);
// The same for a list of the property view, by the engine's type of the values: "Items=" names "\tValues="
// formats, each parted by "|".
std::string shGetFormats(HWND owner, const std::string& caption, int columnType);
