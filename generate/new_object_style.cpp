#include "generate/new_object_style.h"

#include <array>
#include <cstdlib>
#include <span>
#include <utility>
#include <vector>

#include "dialogs/presentation/label_options.h"
#include "dialogs/presentation/rich_text.h"
#include "dialogs/presentation/rows_in_detail.h"
#include "dialogs/presentation/wrap_height.h"
#include "engine/engine.h"
#include "engine/property/letter_case.h"
#include "painter/object/measures.h"
#include "painter/object/preferences.h"
#include "runtime/runtime.h"
#include "win32/owned.h"

namespace {

constexpr int kOwnUnits = 0;

struct Style {
    std::string_view key;   // in the names of its preferences
    std::string_view type;  // for the engine
    bool canBeReport = false;
};
constexpr Style kStyles[] = {
    {"form", "tabular", true}, {"nested", "nested"},   {"crosstab", "crosstab"}, {"form", "form", true},
    {"form", "graph"},         {"grid", "grid", true}, {"group", "group"},       {"label", "label"},
    {"nup", "tabular", true},  {"form", "ole"},        {"richtext", "richtext"}, {"tabular", "tabular", true},
};

struct Asked {
    KX_APPRECORD* app;
    HWND owner;
    PZV_NEWSTYLE code;
    const Style& style;
    bool isReport;
    int units;
    bool hasPreviewButtons;
};

std::string Preference(const Asked& asked, std::string_view name, std::string_view unset = {}) {
    const std::string key = "new_" + std::string(asked.style.key) + '_' + std::string(name);
    const std::string set = kxsysProfileGetString(asked.app, PZV_PREFERENCES, key, unset);
    return set.empty() ? std::string(unset) : set;
}

std::string Quoted(std::string_view text) {
    return '"' + zveEscapeText(text) + '"';
}

std::string YesNo(bool flag) {
    return flag ? "yes" : "no";
}

using Setting = std::pair<std::string_view, std::string>;

std::string Section(std::string_view name, std::span<const Setting> settings) {
    std::string text;
    for (const auto& [key, value] : settings)
        if (!value.empty()) text += (text.empty() ? "" : " ") + std::string(key) + '=' + value;
    return std::string(name) + '(' + text + ')';
}

// ---- Texts and columns ----

struct Border {
    std::string_view name;
    int style;
    bool isRaised = false;  // it needs a face of its own
};
constexpr Border kBorders[] = {{"None", 0},       {"Underline", 4},       {"Box", 2},
                               {"Shadow Box", 1}, {"3D Raised", 6, true}, {"3D Lowered", 5, true}};

struct Font {
    std::string pitch;
    std::string family;
};

Font FontOf(const KX_FONTDEFAULT& font) {
    constexpr int kFixed = 1;
    constexpr int kVariable = 2;
    constexpr int kMostFamilies = 5;
    const bool isSystem = zve::sameName(font.face, "system");
    const int pitch = isSystem                          ? kVariable
                      : font.pitchAndFamily & kFixed    ? kFixed
                      : font.pitchAndFamily & kVariable ? kVariable
                                                        : 0;
    const int family = font.pitchAndFamily >> 4;
    return {std::to_string(pitch), std::to_string(family <= kMostFamilies ? family : 0)};
}

std::string Look(const Asked& asked, std::string_view part, int usualBorder, const KX_FONTDEFAULT* font) {
    const auto& defaults = asked.app->newControlDefaults;
    const std::string color =
        Preference(asked, std::string(part) + "_color",
                   std::to_string(defaults ? defaults->textColor : COLORNUMBER_WINDOWTEXT));
    Border border{{}, usualBorder};
    const std::string wanted = Preference(asked, std::string(part) + "_border");
    for (const Border& known : kBorders)
        if (zve::sameName(known.name, wanted)) border = known;
    return pzvLookText(part, {color, border.style, border.isRaised, font});
}

std::string Looks(const Asked& asked) {
    constexpr int kBox = 2;
    const bool isForm = asked.code == PZV_NEWSTYLE::FREEFORM;
    const auto& defaults = asked.app->newControlDefaults;
    const KX_FONTDEFAULT* text = !defaults ? nullptr : isForm ? &defaults->freeformText : &defaults->text;
    return Look(asked, "text", 0, text) + ' ' +
           Look(asked, "column", isForm ? kBox : 0, defaults ? &defaults->column : nullptr);
}

// ---- The style itself ----

// The preference is in thousandths of a centimetre; answers the object's units, in round numbers.
int WrapHeight(const Asked& asked) {
    constexpr double kOfInch = 2.54;
    constexpr int kOwnUnitsOfPixel = 4;
    constexpr int kRound = 100;
    const int height = std::atoi(Preference(asked, "wrap_height", "0").c_str());
    if (height <= 0) return 0;
    const int measure = asked.units == PZV_THOUSANDTHCENTIMETRE ? height : static_cast<int>(height / kOfInch);
    const int rounded = (measure + 49) / kRound * kRound;
    if (asked.units != kOwnUnits) return rounded;
    return rounded * GetDeviceCaps(win32::WindowDC(asked.owner), LOGPIXELSY) / 1000 * kOwnUnitsOfPixel;
}

std::string StyleClause(const Asked& asked) {
    std::string clause = "style(type=" + std::string(asked.style.type);
    if (asked.isReport && asked.style.canBeReport) clause += " report=yes";
    const int wraps = asked.code == PZV_NEWSTYLE::FREEFORM ? WrapHeight(asked) : 0;
    if (wraps > 0) clause += " vertical_size=" + std::to_string(wraps);
    return clause + ')';
}

// ---- The object's header ----

std::string PlainHeader(const Asked& asked, int rowsInDetail = 0) {
    return Section("zevoform", std::array<Setting, 4>{{
                                   {"units", std::to_string(asked.units)},
                                   {"color", Preference(asked, "color", std::to_string(COLORNUMBER_WINDOW))},
                                   {"rows_per_detail", rowsInDetail ? std::to_string(rowsInDetail) : ""},
                                   {"print.preview.buttons", YesNo(asked.hasPreviewButtons)},
                               }});
}

// The headers of the styles that ask for more; empty when the person cancelled.
std::string NUpHeader(const Asked& asked) {
    const int rows = pzvRowsInDetailDialog(asked.owner, 0);
    return rows ? PlainHeader(asked, rows) : std::string();
}

std::string LabelHeader(const Asked& asked) {
    PZV_LABELSPEC label;
    if (!pzvLabelSpecDialog(asked.owner, label)) return {};
    const auto number = [](int value) { return std::to_string(value); };
    return Section("zevoform", std::array<Setting, 19>{{
                                   {"units", number(label.units)},
                                   {"color", Preference(asked, "color", std::to_string(COLORNUMBER_WINDOW))},
                                   {"print.margin.bottom", number(label.bottom)},
                                   {"label.name", Quoted(label.stock)},
                                   {"label.columns", number(label.across)},
                                   {"label.columns.spacing", number(label.acrossSpacing)},
                                   {"label.height", number(label.height)},
                                   {"print.margin.left", number(label.left)},
                                   {"label.topdown", YesNo(!label.leftToRight)},
                                   {"print.margin.right", number(label.right)},
                                   {"label.rows", number(label.down)},
                                   {"label.rows.spacing", number(label.downSpacing)},
                                   {"label.sheet", YesNo(label.sheetFeed)},
                                   {"print.margin.top", number(label.top)},
                                   {"print.paper.size", number(label.paper)},
                                   {"label.width", number(label.width)},
                                   {"label.shape", std::string(pzvLabelShapeName(label.shape))},
                                   {"label.ellipse_width", number(label.ellipseWidth)},
                                   {"label.ellipse_height", number(label.ellipseHeight)},
                               }});
}

std::string RichTextHeader(const Asked& asked) {
    const std::string color = Preference(asked, "color", std::to_string(COLORNUMBER_WINDOW));
    PZV_RTDEFINITION definition;
    definition.backColor = static_cast<DWORD>(std::strtoul(color.c_str(), nullptr, 10));
    definition.fieldColor = COLORNUMBER_WINDOW;
    if (!pzvRichTextDefinitionDialog(asked.owner, definition)) return {};
    std::vector<Setting> settings{{"units", std::to_string(asked.units)}};
    for (const PZV_RTOPTION& option : pzvRichTextOptions())
        settings.emplace_back(zve::nameOf(option.property), YesNo(definition.*option.member));
    settings.emplace_back("richtext.inputfieldbackcolor", std::to_string(definition.fieldColor));
    settings.emplace_back("richtext.backcolor", std::to_string(definition.backColor));
    return Section("zevoform", settings);
}

std::string Header(const Asked& asked) {
    switch (asked.code) {
        case PZV_NEWSTYLE::N_UP:
            return NUpHeader(asked);
        case PZV_NEWSTYLE::LABEL:
            return LabelHeader(asked);
        case PZV_NEWSTYLE::RICHTEXT:
            return RichTextHeader(asked);
        default:
            return PlainHeader(asked);
    }
}

}  // namespace

std::string pzvLookText(std::string_view section, const PZV_NEWLOOK& look) {
    std::vector<Setting> settings;
    if (const KX_FONTDEFAULT* font = look.font) {
        const Font kind = FontOf(*font);
        settings = {{"font.height", std::to_string(font->height)},
                    {"font.weight", std::to_string(font->weight)},
                    {"font.italic", std::to_string(font->italic)},
                    {"font.underline", std::to_string(font->underline)},
                    {"font.strikethrough", "0"},
                    {"font.charset", std::to_string(font->charset)},
                    {"font.pitch", kind.pitch},
                    {"font.family", kind.family},
                    {"font.face", Quoted(font->face)}};
    }
    settings.emplace_back("color", look.color);
    settings.emplace_back("background.mode", look.isRaised ? "0" : "1");
    settings.emplace_back("background.color",
                          std::to_string(look.isRaised ? COLORNUMBER_BTNFACE : COLORNUMBER_TRANSPARENT));
    settings.emplace_back("border", std::to_string(look.border));
    return Section(section, settings);
}

bool pzvPreviewStyle(KX_APPRECORD* app, int styleCode, std::string& text, HWND owner) {
    constexpr const char* kHtml = "htmltable(border=1 cellpadding=0 cellspacing=0 generatecss=no nowrap=yes)";
    text.clear();
    const auto code = static_cast<PZV_NEWSTYLE>(std::abs(styleCode));
    const bool isKnown = code >= PZV_NEWSTYLE::NESTED && code <= PZV_NEWSTYLE::TABULAR;
    const bool isReport = styleCode < 0;
    const bool isPrinted = isReport || code == PZV_NEWSTYLE::GROUP || code == PZV_NEWSTYLE::RICHTEXT;
    const int measure = pzvIsImperial() ? PZV_THOUSANDTHINCH : PZV_THOUSANDTHCENTIMETRE;
    const Asked asked{app,      owner,
                      code,     kStyles[isKnown ? static_cast<std::size_t>(code) : 0],
                      isReport, isPrinted ? measure : kOwnUnits,
                      isPrinted};
    const std::string header = Header(asked);
    if (header.empty()) return false;
    text = StyleClause(asked) + ' ' + Looks(asked) + ' ' + header + ' ' + kHtml;
    return true;
}
