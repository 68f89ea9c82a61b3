// How a wizard's object is to look, and what the wizard keeps from one time to the next.
#include <algorithm>
#include <array>

#include "dialogs/columns/child_objects.h"
#include "dialogs/datasource/report_choice.h"
#include "dialogs/presentation/label_options.h"
#include "generate/new_object_style.h"
#include "host/host.h"
#include "painter/object/preferences.h"
#include "runtime/runtime.h"
#include "win32/owned.h"
#include "wizard/functions.h"

namespace {

constexpr std::string_view kColorSection = "colors";

struct SystemColor {
    std::string_view name;
    DWORD number;
};
constexpr DWORD kSystem = COLORNUMBER_SYSTEM;
constexpr SystemColor kSystemColors[] = {
    {"Window Background", COLORNUMBER_WINDOW},
    {"Window Text", COLORNUMBER_WINDOWTEXT},
    {"Application Workspace", COLORNUMBER_APPWORKSPACE},
    {"Button Face", COLORNUMBER_BTNFACE},
    {"Scroll Bar", kSystem + 0x00},
    {"Desktop", kSystem + 0x01},
    {"Active Title Bar", kSystem + 0x02},
    {"Inactive Title Bar", kSystem + 0x03},
    {"Menu Bar", kSystem + 0x04},
    {"Window Frame", kSystem + 0x06},
    {"Menu Text", kSystem + 0x07},
    {"Active Title Bar Text", kSystem + 0x09},
    {"Active Border", kSystem + 0x0A},
    {"Inactive Border", kSystem + 0x0B},
    {"Highlight", kSystem + 0x0D},
    {"Highlight Text", kSystem + 0x0E},
    {"Button Shadow", kSystem + 0x10},
    {"Disabled Text", kSystem + 0x11},
    {"Button Text", kSystem + 0x12},
    {"Inactive Title Bar Text", kSystem + 0x13},
    {"Button Highlight", kSystem + 0x14},
    {"Button Dark Shadow", kSystem + 0x15},
    {"Button Light Shadow", kSystem + 0x16},
    {"Tooltip Text", kSystem + 0x17},
    {"Tooltip", kSystem + 0x18},
    {"Link", kSystem + 0x80},
    {"Link Hover", kSystem + 0x81},
    {"Link Active", kSystem + 0x82},
    {"Link Visited", kSystem + 0x83},
};

constexpr DWORD kPlainColors[] = {0x000000, 0xFFFFFF, 0x0000FF, 0xFF00FF, 0x00FF00, 0x00FFFF, 0xFF0000,
                                  0xFFFF00, 0x000080, 0x800080, 0x008000, 0x008080, 0x800000, 0x808000,
                                  0x808080, 0xC0C0C0, 0xC0DCC0, 0xF0CAA6, 0xF0FBFF, 0xA4A0A0};

// In the order in which the wizards number their colours.
std::vector<DWORD> Palette() {
    constexpr int kOwnColors = 16;
    constexpr DWORD kNoColor = COLORNUMBER_TRANSPARENT | 0xFFFFFF;
    std::vector<DWORD> palette(std::begin(kPlainColors), std::end(kPlainColors));
    for (int i = 0; i < kOwnColors; ++i) palette.push_back(kxvmGetCustomColor(i) | COLORNUMBER_USER);
    for (const SystemColor& color : kSystemColors) palette.push_back(color.number);
    palette.push_back(kNoColor);
    return palette;
}

constexpr int kSwatchSize = 16;

// Side by side.
win32::Owned<HBITMAP> DrawSwatches(const std::vector<DWORD>& colors) {
    constexpr int kSize = kSwatchSize;
    const int count = static_cast<int>(colors.size());
    const win32::WindowDC screen;
    win32::Owned strip(CreateCompatibleBitmap(screen, count * kSize, kSize));
    const win32::Owned dc(CreateCompatibleDC(screen));
    const win32::Selected drawn(dc, strip.get());
    const auto fill = [&](const RECT& rect, COLORREF color) {
        FillRect(dc, rect, win32::Owned(CreateSolidBrush(color)));
    };
    fill({0, 0, count * kSize, kSize}, GetSysColor(COLOR_WINDOW));
    for (int i = 0; i < count; ++i) {
        const int x = i * kSize;
        fill({x + 1, 2, x + kSize, kSize - 2}, kPlainColors[0]);
        fill({x + 2, 3, x + kSize - 1, kSize - 3}, kxvmColorTranslate(colors[static_cast<std::size_t>(i)]));
    }
    return strip;
}

std::string Joined(const std::vector<std::string>& names, char behind) {
    std::string text;
    for (const std::string& name : names) text += name + behind;
    return text;
}

}  // namespace

// ---- Colours

KX_CALLVALUE kxpzv_zv_getsyscolornumber(const std::string& name) {
    const auto color = std::ranges::find(kSystemColors, name, &SystemColor::name);
    return color == std::end(kSystemColors) ? KX_CALLVALUE(KX_NULLTEXT())
                                            : KX_CALLVALUE(std::to_string(color->number));
}

void kxpzv_zv_getcolors(HWND list) {
    if (GetClassName(list) != WC_LISTVIEW) return;
    const std::vector<DWORD> colors = Palette();
    const HIMAGELIST images =
        ImageList_Create(kSwatchSize, kSwatchSize, 0, static_cast<int>(colors.size()), 1);
    ImageList_Add(images, DrawSwatches(colors));
    ImageList_Destroy(reinterpret_cast<HIMAGELIST>(
        SendMessage(list, LVM_SETIMAGELIST, LVSIL_SMALL, reinterpret_cast<LPARAM>(images))));
    InvalidateRect(list, nullptr, true);
}

KX_CALLVALUE kxpzv_zv_getcoloroption(const std::string& key) {
    return kxsysProfileGetString(kxsysGetApp(), kColorSection, key, "0");
}

KX_CALLVALUE kxpzv_zv_getstyle(int textColor, int textBorder, int columnColor, int columnBorder,
                               bool isFreeform) {
    const auto& defaults = kxsysGetApp()->newControlDefaults;
    const KX_FONTDEFAULT* text = !defaults ? nullptr : isFreeform ? &defaults->freeformText : &defaults->text;
    return pzvLookText("text", {.color = std::to_string(textColor), .border = textBorder, .font = text}) +
           ' ' +
           pzvLookText("column", {.color = std::to_string(columnColor),
                                  .border = columnBorder,
                                  .font = defaults ? &defaults->column : nullptr});
}

// ---- Preferences

void kxpzv_zv_saveoptions(const std::string& key, const std::string& value) {
    kxsysProfileSetString(kxsysGetApp(), PZV_PREFERENCES, key, value);
}

KX_CALLVALUE kxpzv_zv_getoptions(const std::string& key) {
    return kxsysProfileGetString(kxsysGetApp(), PZV_PREFERENCES, key, "-1");
}

KX_CALLVALUE kxpzv_zv_isquon() {
    return kxsysGetApp()->isQuOn;
}

// ---- Reports within

KX_CALLVALUE kxpzv_getzvlist() {
    return Joined(pzvObjectsOfLibraries(kxvmLibListGet()), ',');
}

KX_CALLVALUE kxpzv_validatenestzv(const std::string& entry, int) {
    return pzvCheckNestedReport(entry, {.inComposite = true}).empty() ? 1 : 0;
}

// ---- Labels

KX_CALLVALUE kxpzv_zv_getlabelinifile(HWND) {
    return pzvLabelStockFile();
}

KX_CALLVALUE kxpzv_zv_getlabelinfo(const std::string& kind, const std::string& section,
                                   const std::string& key, int defaultNumber, const std::string& defaultText,
                                   const std::string& file) {
    if (kind == "int") return std::to_string(GetPrivateProfileInt(section, key, defaultNumber, file));
    if (kind == "string") return GetPrivateProfileString(section, key, defaultText, file);
    return {};
}

KX_CALLVALUE kxpzv_zv_getpredefinedlabels(const std::string& file) {
    return Joined(GetPrivateProfileKeys("labels", file), ';');
}
