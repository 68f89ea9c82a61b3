// Combo boxes whose rows are colours.
#include <algorithm>

#include "runtime/drawing/drawing.h"
#include "win32/owned.h"

namespace {

struct NamedColor {
    const char* name;
    DWORD number;
};
constexpr NamedColor kColors[] = {
    {"Window Text", COLORNUMBER_WINDOWTEXT},
    {"Window Background", COLORNUMBER_WINDOW},
    {"Button Face", COLORNUMBER_BTNFACE},
    {"Application Workspace", COLORNUMBER_APPWORKSPACE},
    {"Black", RGB(0, 0, 0)},
    {"Gray", RGB(128, 128, 128)},
    {"Silver", RGB(192, 192, 192)},
    {"White", RGB(255, 255, 255)},
    {"Maroon", RGB(128, 0, 0)},
    {"Red", RGB(255, 0, 0)},
    {"Olive", RGB(128, 128, 0)},
    {"Yellow", RGB(255, 255, 0)},
    {"Green", RGB(0, 128, 0)},
    {"Lime", RGB(0, 255, 0)},
    {"Teal", RGB(0, 128, 128)},
    {"Aqua", RGB(0, 255, 255)},
    {"Navy", RGB(0, 0, 128)},
    {"Blue", RGB(0, 0, 255)},
    {"Purple", RGB(128, 0, 128)},
    {"Fuchsia", RGB(255, 0, 255)},
};

int AddRow(HWND list, const std::string& name, DWORD number) {
    const LRESULT row = SendMessage(list, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(name.c_str()));
    SendMessage(list, CB_SETITEMDATA, static_cast<WPARAM>(row), static_cast<LPARAM>(number));
    return static_cast<int>(row);
}

int RowOf(HWND list, DWORD number) {
    const auto count = static_cast<int>(SendMessage(list, CB_GETCOUNT, 0, 0));
    for (int row = 0; row < count; ++row)
        if (static_cast<DWORD>(SendMessage(list, CB_GETITEMDATA, static_cast<WPARAM>(row), 0)) == number)
            return row;
    return -1;
}

}  // namespace

void kxvmColorListSet(HWND list, DWORD colorNumber) {
    if (SendMessage(list, CB_GETCOUNT, 0, 0) == 0)
        for (const NamedColor& color : kColors) AddRow(list, color.name, color.number);
    int row = RowOf(list, colorNumber);
    if (row < 0) {
        const COLORREF color = kxvmColorTranslate(colorNumber);
        const auto part = [](unsigned value) { return std::to_string(value); };
        row = AddRow(list,
                     part(GetRValue(color)) + ", " + part(GetGValue(color)) + ", " + part(GetBValue(color)),
                     colorNumber);
    }
    SendMessage(list, CB_SETCURSEL, static_cast<WPARAM>(row), 0);
}

DWORD kxvmColorListGet(HWND list) {
    const LRESULT row = SendMessage(list, CB_GETCURSEL, 0, 0);
    return static_cast<DWORD>(SendMessage(list, CB_GETITEMDATA, static_cast<WPARAM>(row), 0));
}

void kxvmColorListDraw(const DRAWITEMSTRUCT& item) {
    constexpr int kGap = 3;
    // The box itself has drawn the ground of the row that it shows.
    const bool inList = !(item.itemState & ODS_COMBOBOXEDIT);
    const bool marked = inList && (item.itemState & ODS_SELECTED);
    if (inList) FillRect(item.hDC, item.rcItem, GetSysColorBrush(marked ? COLOR_HIGHLIGHT : COLOR_WINDOW));

    RECT swatch = item.rcItem;
    swatch.left += kGap;
    swatch.top += kGap;
    swatch.bottom -= kGap;
    swatch.right = swatch.left + 2 * (swatch.bottom - swatch.top);
    const DWORD shown = kxvmColorTranslate(static_cast<DWORD>(item.itemData));
    FillRect(item.hDC, swatch, win32::Owned(CreateSolidBrush(shown)));
    FrameRect(item.hDC, swatch, GetSysColorBrush(COLOR_BTNSHADOW));

    std::string name;
    SendMessage(item.hwndItem, CB_GETLBTEXT, item.itemID, reinterpret_cast<LPARAM>(&name));
    RECT text = item.rcItem;
    text.left = swatch.right + 2 * kGap;
    SetBkMode(item.hDC, TRANSPARENT);
    const int color = item.itemState & ODS_DISABLED ? COLOR_GRAYTEXT
                      : marked                      ? COLOR_HIGHLIGHTTEXT
                                                    : COLOR_WINDOWTEXT;
    SetTextColor(item.hDC, GetSysColor(color));
    DrawText(item.hDC, name, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}
