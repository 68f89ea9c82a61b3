#include "painter/commands/toolbars.h"

#include <algorithm>
#include <array>

#include "host/commands.h"

namespace {

constexpr WORD kSep = KXBAR_SEPARATOR;

template <std::size_t... Counts>
constexpr auto Joined(const std::array<WORD, Counts>&... parts) {
    std::array<WORD, (Counts + ...)> joined{};
    auto end = joined.begin();
    ((end = std::ranges::copy(parts, end).out), ...);
    return joined;
}

constexpr auto kMain = std::to_array<WORD>(
    {IDM_SAVE, IDM_PRINT_DEFINITION, kSep, IDM_UNDO, IDM_REDO, kSep, IDM_CONTROL_LIST_BUTTON, kSep, IDM_CUT,
     IDM_COPY, IDM_PASTE, IDM_DELETE, kSep, IDM_SORT, IDM_FILTER, kSep, IDM_DATA_SOURCE, IDM_CLOSE});
constexpr auto kFormatCompanion = std::to_array<WORD>(
    {IDM_ARRANGE_LIST, kSep, IDM_TEXT_COLOR, IDM_BACKGROUND_COLOR, IDM_CURRENCY, IDM_PERCENT, IDM_BORDER,
     IDM_AUTOSIZE_HEIGHT, IDM_SLIDE_ABOVE_LIST, IDM_SLIDE_LEFT, IDM_NEWSPAPER_COLUMN});
constexpr auto kFormat = Joined(kFormatCompanion, std::to_array<WORD>({kSep, IDM_TAB_ORDER}));
constexpr auto kRows = std::to_array<WORD>({IDM_RETRIEVE, IDM_UPDATE, kSep, IDM_ROW, IDM_DELETE_ROW, kSep,
                                            IDM_FIRST_PAGE, IDM_PRIOR_PAGE, IDM_NEXT_PAGE, IDM_LAST_PAGE});
constexpr auto kRowsCompanion =
    std::to_array<WORD>({IDM_RETRIEVE, kSep, IDM_ROW, IDM_DELETE_ROW, kSep, IDM_FIRST_PAGE, IDM_PRIOR_PAGE,
                         IDM_NEXT_PAGE, IDM_LAST_PAGE});
constexpr auto kStyle = std::to_array<WORD>({IDM_TOOLBAR_TEXTBOX, IDM_FONT, IDM_FONT_SIZE, kSep, IDM_BOLD,
                                             IDM_ITALIC, IDM_UNDERLINE, kSep, IDM_ALIGN_LEFT,
                                             IDM_ALIGN_CENTER, IDM_ALIGN_RIGHT, IDM_ALIGN_JUSTIFY});

// One bar with all of them.
constexpr auto kArrangements =
    std::to_array<WORD>({IDM_ARRANGE_LIST, IDM_LEFT_EDGES, IDM_CENTERS_HORIZONTAL, IDM_RIGHT_EDGES,
                         IDM_TOP_EDGES, IDM_CENTERS_VERTICAL, IDM_BOTTOM_EDGES, IDM_SPACE_HORIZONTALLY,
                         IDM_SPACE_VERTICALLY, IDM_SAME_HEIGHTS, IDM_SAME_WIDTHS, IDM_SAME_SIZES, kSep});
constexpr auto kFormats = std::to_array<WORD>(
    {IDM_TEXT_COLOR, IDM_BACKGROUND_COLOR, IDM_CURRENCY, IDM_PERCENT, IDM_SUM, IDM_PAGE_N_OF_N, IDM_TODAY});
constexpr auto kBorders = [] {
    std::array<WORD, std::size(IDM_BORDERS)> commands{};
    std::ranges::copy(IDM_BORDERS, commands.begin());
    return commands;
}();
constexpr auto kBordersAndSlides = Joined(
    std::to_array<WORD>({IDM_BORDER}), kBorders,
    std::to_array<WORD>({IDM_AUTOSIZE_HEIGHT, IDM_SLIDE_ABOVE_LIST, IDM_NO_SLIDE_ABOVE, IDM_SLIDE_ALL_ABOVE,
                         IDM_SLIDE_DIRECT_ABOVE, IDM_SLIDE_LEFT, IDM_NEWSPAPER_COLUMN, IDM_HOST_1456, kSep}));
constexpr auto kTexts = std::to_array<WORD>({IDM_TOOLBAR_TEXTBOX, IDM_FONT, IDM_FONT_SIZE, kSep, IDM_BOLD,
                                             IDM_ITALIC, IDM_UNDERLINE, IDM_STRIKE_OUT, kSep, IDM_ALIGN_LEFT,
                                             IDM_ALIGN_CENTER, IDM_ALIGN_RIGHT, IDM_ALIGN_JUSTIFY});
constexpr auto kControls = std::to_array<WORD>(
    {IDM_CONTROL_LIST_BUTTON, IDM_SELECT_POINTER, IDM_BUTTON, IDM_TEXT, IDM_PICTURE, IDM_GROUP_BOX, IDM_LINE,
     IDM_OVAL, IDM_RECTANGLE, IDM_ROUND_RECTANGLE, IDM_COLUMN, IDM_COMPUTED_FIELD, IDM_GRAPH, IDM_REPORT,
     IDM_OLE_OBJECT, IDM_OLE_DATABASE_BLOB, IDM_AVERAGE, IDM_COUNT, kSep});
constexpr auto kAll = Joined(
    std::to_array<WORD>(
        {IDM_SAVE, IDM_PRINT_DEFINITION, kSep, IDM_CUT, IDM_COPY, IDM_PASTE, IDM_OPTIONS, kSep}),
    kControls, std::to_array<WORD>({IDM_UNDO, IDM_DELETE, kSep}), kArrangements, kFormats, kBordersAndSlides,
    std::to_array<WORD>({IDM_TAB_ORDER, IDM_DATA_SOURCE, kSep, IDM_CLOSE, kSep}), kTexts);
constexpr auto kAllCompanion = Joined(
    std::to_array<WORD>({IDM_SAVE_REPORT, kSep, IDM_CONTROL_LIST_BUTTON, IDM_TEXT, IDM_PICTURE, IDM_LINE,
                         IDM_OVAL, IDM_RECTANGLE, IDM_ROUND_RECTANGLE, IDM_COLUMN, IDM_COMPUTED_FIELD,
                         IDM_GRAPH, IDM_REPORT, IDM_OLE_OBJECT, IDM_OLE_DATABASE_BLOB, kSep, IDM_UNDO,
                         IDM_DELETE, kSep}),
    kArrangements, kFormats, kBordersAndSlides, std::to_array<WORD>({IDM_DATA_SOURCE, kSep, IDM_CLOSE, kSep}),
    kTexts, std::to_array<WORD>({kSep, IDM_PRINT_DEFINITION, IDM_CUT, IDM_COPY, IDM_PASTE, IDM_OPTIONS}));

struct Bar {
    WPARAM bar;
    std::span<const WORD> commands;
    std::span<const WORD> companion;
};
constexpr Bar kBars[] = {
    {KXBAR_MAIN, kMain, kMain},          {KXBAR_FORMAT, kFormat, kFormatCompanion},
    {KXBAR_ROWS, kRows, kRowsCompanion}, {KXBAR_STYLE, kStyle, kStyle},
    {KXBAR_ALL, kAll, kAllCompanion},
};

}  // namespace

std::span<const WORD> pzvToolbarCommands(WPARAM which, bool companionTool) {
    for (const Bar& bar : kBars)
        if (bar.bar == which) return companionTool ? bar.companion : bar.commands;
    return {};
}
