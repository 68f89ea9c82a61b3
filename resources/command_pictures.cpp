// The pictures of commands, for toolbars and menus.
#include "host/commands.h"
#include "resources/picture_parts.h"

namespace {

#define PAGE_BACK "<path d='M3.5 2.5h11v15h-11z' " OUTLINE "/>"
#define UP_ARROW PEN(BLUE, "M12 13.5v-7M8.8 9.4l3.2-3.2l3.2 3.2")

constexpr Drawing kCommandPictures[] = {
    // Those that buttons of a form have, too, are numbered as these name them.
    // Retrieve
    {200, CYLINDER "<path d='M18.5 9v10M14.8 15.6l3.7 3.7l3.7-3.7' stroke='" BLUE "' " STROKE "/>"},
    // Cancel
    {201, "<circle cx='12' cy='12' r='9' fill='" RED "'/>"
          "<path d='M8.5 8.5l7 7M15.5 8.5l-7 7' stroke='#ffffff' " STROKE "/>"},
    // Next, prior, first and last page
    {202, TRIANGLE("M8.5 4.5v15l9-7.5z")},
    {203, TRIANGLE("M15.5 4.5v15l-9-7.5z")},
    {204, TRIANGLE("M18.5 4.5v15l-9-7.5z") "<path d='M6 5v14' stroke='" BLUE "' " STROKE "/>"},
    {205, TRIANGLE("M5.5 4.5v15l9-7.5z") "<path d='M18 5v14' stroke='" BLUE "' " STROKE "/>"},
    // Sort
    {206, BARS("11") "<path d='M5 4v15M1.8 15.8l3.2 3.2l3.2-3.2' stroke='" BLUE "' " STROKE "/>"},
    // Filter
    {207, "<path d='M3.5 4.5h17l-6.5 8v5l-4 3v-8z' fill='#dcebfa' stroke='" BLUE
          "' stroke-width='1.6' stroke-linejoin='round'/>"},
    // Delete, append and insert a row
    {208, ROWS "<rect x='3' y='9' width='14' height='5' fill='#f5c9c4'/>" ROW_LINES(
              "M3 8.5h14M3 14.5h14") "<path d='M16 16l5 5M21 16l-5 5' stroke='" RED "' " STROKE "/>"},
    {209, ROWS "<rect x='3' y='15' width='14' height='4' fill='#bfe3cc'/>" ROW_LINES(
              "M3 8.5h14M3 14.5h14") "<path d='M19 14.5v7M15.5 18h7' stroke='" GREEN "' " STROKE "/>"},
    {210, ROWS "<rect x='3' y='9' width='14' height='5' fill='#bfe3cc'/>" ROW_LINES(
              "M3 8.5h14M3 14.5h14") "<path d='M19 8v7M15.5 11.5h7' stroke='" GREEN "' " STROKE "/>"},
    // Update
    {211, CYLINDER "<path d='M18.5 20v-10M14.8 13.4l3.7-3.7l3.7 3.7' stroke='" GREEN "' " STROKE "/>"},
    // Save rows as
    {212, DISK "<rect x='6.5' y='12.5' width='11' height='8' " OUTLINE
               "/>" ROW_LINES("M7 15.5h10M7 17.5h10M10.5 13v7")},
    // Print
    {213, "<path d='M6.5 9.5v-7h11v7' " OUTLINE "/>"
          "<rect x='2.5' y='8.5' width='19' height='9' rx='1.5' fill='#dbe2ec' stroke='#43536b'/>"
          "<rect x='6.5' y='13.5' width='11' height='8' " OUTLINE
          "/>" ROW_LINES("M8.5 16.5h7M8.5 18.5h5") "<circle cx='18.5' cy='11.5' r='1' fill='" GREEN "'/>"},
    // Preview, and preview with rulers
    {214, PAGE PAGE_LINES LENS},
    {215,
     "<path d='M2.5 2.5h19v4h-15v15h-4z' fill='#f6e3b0' stroke='#43536b' stroke-linejoin='round'/>"
     "<path d='M9.5 3v2M12.5 3v2M15.5 3v2M18.5 3v2M3 9.5h2M3 12.5h2M3 15.5h2M3 18.5h2' stroke='#43536b'/>"
     "<rect x='8.5' y='8.5' width='11' height='13' " OUTLINE "/>" LENS},
    // Query mode, query sort, query clear
    {216, ROWS ROW_LINES("M3 8.5h14M3 14.5h14M8.5 4v15") LENS},
    {217, BARS("3") LENS},
    {218, LENS "<path d='M3.5 3.5l7 7M10.5 3.5l-7 7' stroke='" RED "' " STROKE "/>"},

    // Save, undo, redo, cut, copy, paste, delete
    {IDM_SAVE, DISK BOX("6.5", "12.5", "11", "8")},
    {IDM_UNDO, PEN(BLUE, "M8.5 4.5l-4.5 4.5l4.5 4.5M4.5 9h9.5a5 5 0 0 1 0 10h-4.5")},
    {IDM_REDO, PEN(BLUE, "M15.5 4.5l4.5 4.5l-4.5 4.5M19.5 9h-9.5a5 5 0 0 0 0 10h4.5")},
    {IDM_CUT,
     PEN(DARK, "M8 15.5l7.5-12M16 15.5l-7.5-12") "<circle cx='6.7' cy='18' r='2.7' fill='none' stroke='" BLUE
                                                 "' stroke-width='1.8'/><circle cx='17.3' cy='18' r='2.7' "
                                                 "fill='none' stroke='" BLUE "' stroke-width='1.8'/>"},
    {IDM_COPY, PAGE_BACK BOX("8.5", "6.5", "12", "15") THIN("#8fa0b8", "M11 10.5h7M11 13.5h7M11 16.5h5")},
    {IDM_PASTE, FILLED(SAND, "3.5", "4.5", "15", "17") FILLED("#ffffff", "7.5", "2.5", "7", "4")
                    BOX("9.5", "9.5", "11", "12") THIN("#8fa0b8", "M12 13.5h6M12 16.5h6")},
    {IDM_DELETE, "<path d='M6.5 8.5h11l-1 13h-9z' " OUTLINE "/>" THIN(
                     "#8fa0b8", "M9.5 11v8M12 11v8M14.5 11v8") PEN(RED, "M4.5 6.5h15M9.5 6v-2.5h5v2.5")},
    // Data source, close, options
    {IDM_DATA_SOURCE, CYLINDER BOX("11.5", "12.5", "10", "9") "<path d='M12 13h9v3h-9z' fill='" BLUE
                                                              "'/>" THIN("#8fa0b8", "M12 18.5h9M16.5 16v5")},
    {IDM_CLOSE, PAGE PEN(RED, "M9 11.5l6 6M15 11.5l-6 6")},
    {IDM_RETURN_TO_PAINTER, PAGE PEN(BLUE, "M15.5 18v-4.5h-6.5M11.3 10.8l-2.8 2.7l2.8 2.7")},
    {IDM_OPTIONS, PEN(DARK, "M4 6.5h16M4 12h16M4 17.5h16") FILLED(PALE, "13.5", "4", "4", "5")
                      FILLED(PALE, "6.5", "9.5", "4", "5") FILLED(PALE, "11.5", "15", "4", "5")},

    // Pointer and the controls it places
    {IDM_SELECT_POINTER, "<path d='M6.5 3.5v15l3.8-3.6l2.8 6.1l2.7-1.2l-2.8-6h5.3z' " OUTLINE "/>"},
    {IDM_TEXT, PEN(DARK, "M5 19.5l6.2-15h1.6l6.2 15M7.6 14h8.8")},
    {IDM_COLUMN, BOX("2.5", "7.5", "19", "9") PEN(BLUE, "M6 10v4M9.5 12h7")},
    {IDM_COMPUTED_FIELD, BOX("2.5", "7.5", "19", "9") PEN(BLUE, "M5.8 12h4M7.8 10v4M14 10.8h4M14 13.4h4")},
    {IDM_PICTURE,
     BOX("2.5", "4.5", "19", "15") "<circle cx='16.5' cy='9' r='2' fill='#f2b632'/>"
                                   "<path d='M4 18l5.5-7.5l4 5l2-2l4.5 4.5z' fill='" GREEN "'/>"},
    {IDM_LINE, PEN(BLUE, "M4.5 19l15-14")},
    {IDM_OVAL, "<ellipse cx='12' cy='12' rx='9.5' ry='6.5' fill='" PALE "' stroke='" DARK "'/>"},
    {IDM_RECTANGLE, FILLED(PALE, "2.5", "5.5", "19", "13")},
    {IDM_ROUND_RECTANGLE,
     "<rect x='2.5' y='5.5' width='19' height='13' rx='4.5' fill='" PALE "' stroke='" DARK "'/>"},
    {IDM_GROUP_BOX,
     "<path d='M5 6.5h-2.5v14h19v-14h-7' fill='none' stroke='" DARK "'/>" PEN(BLUE, "M6.5 6.5h5.5")},
    {IDM_BUTTON, "<rect x='2.5' y='7.5' width='19' height='10' rx='2' fill='#dbe2ec' stroke='" DARK
                 "'/>" TEXT_LINES("M8 12.5h8")},
    {IDM_GRAPH, THIN(DARK, "M3.5 3v17.5h18") FILLED(BLUE, "6.5", "12.5", "3", "8")
                    FILLED(GREEN, "11.5", "7.5", "3", "13") FILLED("#f2b632", "16.5", "10.5", "3", "10")},
    {IDM_REPORT, PAGE FILLED(PALE, "7.5", "10.5", "9", "8") THIN("#8fa0b8", "M8 13.5h8M8 16h8M12 11v7")},
    {IDM_OLE_OBJECT, FILLED(PALE, "3.5", "3.5", "11", "11") FILLED(SAND, "9.5", "9.5", "11", "11")},
    {IDM_OLE_DATABASE_BLOB, CYLINDER FILLED(SAND, "12.5", "12.5", "9", "9")},
    {IDM_SUM, PEN(BLUE, "M17.5 7v-2.5h-11l6 7.5l-6 7.5h11v-2.5")},
    {IDM_COUNT, PEN(BLUE, "M9.5 4l-2 16M16.5 4l-2 16M4.5 9h16M3.5 15h16")},
    {IDM_AVERAGE, PEN(BLUE, "M7 9.5l9 10M16 9.5l-9 10M6 5h11")},
    {IDM_FUNCTION,
     PEN(BLUE, "M13 5c-2.4-1-3.8 0-4.2 2.6l-2 11.9M5.5 10.5h6.5M14 13l5.5 6.5M19.5 13l-5.5 6.5")},
    {IDM_PAGE_N_OF_N, PAGE PEN(BLUE, "M7.5 15l1.5-1v5M11.2 19.5l2-5.5M15.5 14.5v4.5")},
    {IDM_TODAY, BOX("3.5", "5.5", "17", "15") "<path d='M4 6h16v4h-16z' fill='" RED "'/>" PEN(
                    DARK, "M8 3.5v3M16 3.5v3") FILLED(PALE, "12.5", "13.5", "4", "4")},

    // Display formats and how controls make room
    {IDM_CURRENCY,
     "<circle cx='12' cy='12' r='9' fill='" SAND "' stroke='#a97510'/>"
     "<path d='M14.8 9.4c-.9-1.7-5.4-1.7-5.4.5c0 2.6 5.4 1.5 5.4 4.2c0 2.3-4.6 2.3-5.6.4M12 6.3v11.4' "
     "fill='none' stroke='#6b4a08' stroke-width='1.5' stroke-linecap='round'/>"},
    {IDM_PERCENT,
     PEN(DARK,
         "M6.5 19l11-14") "<circle cx='7' cy='7.5' r='2.6' fill='none' stroke='" BLUE
                          "' stroke-width='2'/><circle cx='17' cy='16.5' r='2.6' fill='none' stroke='" BLUE
                          "' stroke-width='2'/>"},
    {IDM_DISPLAY_FORMAT,
     PEN(DARK,
         "M3.5 12a2.7 5.5 0 1 0 5.4 0a2.7 5.5 0 1 0-5.4 0M15.1 12a2.7 5.5 0 1 0 5.4 0a2.7 5.5 0 1 0-5.4 0")
         PEN(BLUE, "M12 17.4v.1")},
    {IDM_AUTOSIZE_HEIGHT, BOX("2.5", "3.5", "11", "17") THIN("#8fa0b8", "M5 7.5h6M5 10.5h6M5 13.5h6M5 16.5h4")
                              PEN(BLUE, "M18.5 4v16M16 6.8l2.5-2.8l2.5 2.8M16 17.2l2.5 2.8l2.5-2.8")},
    {IDM_SLIDE_LEFT,
     PEN(DARK, "M3.5 4v16") FILLED(PALE, "14.5", "7.5", "7", "9") PEN(BLUE, "M12.5 12h-6M9.3 9l-3 3l3 3")},
    {IDM_SLIDE_ALL_ABOVE, PEN(DARK, "M3 3.5h18") UP_ARROW FILLED(PALE, "5.5", "15.5", "13", "6")},
    {IDM_SLIDE_DIRECT_ABOVE, PEN(DARK, "M7.5 3.5h9") UP_ARROW FILLED(PALE, "5.5", "15.5", "13", "6")},
    {IDM_NO_SLIDE_ABOVE,
     PEN(DARK, "M3 3.5h18") PEN(RED, "M9.5 7.5l5 5M14.5 7.5l-5 5") FILLED(PALE, "5.5", "15.5", "13", "6")},
    {IDM_NEWSPAPER_COLUMN, BOX("2.5", "3.5", "19", "17") "<path d='M5 6h14v2h-14z' fill='" BLUE "'/>" THIN(
                               "#8fa0b8",
                               "M5 10.5h6M5 13.5h6M5 16.5h6M13 10.5h6M13 13.5h6M13 "
                               "16.5h6")},
    {IDM_TAB_ORDER, BOX("2.5", "3.5", "11", "6") BOX("2.5", "14.5", "11", "6")
                        PEN(BLUE, "M16 6.5h4.5v11h-4.5M18.2 15l-2.5 2.5l2.5 2.5")},

    // Align, space, size
    {IDM_LEFT_EDGES,
     PEN(BLUE, "M3.5 3v18") FILLED(PALE, "6.5", "5.5", "14", "5") FILLED(PALE, "6.5", "13.5", "8", "5")},
    {IDM_CENTERS_VERTICAL,
     PEN(BLUE, "M12 3v18") FILLED(PALE, "4.5", "5.5", "15", "5") FILLED(PALE, "7.5", "13.5", "9", "5")},
    {IDM_RIGHT_EDGES,
     PEN(BLUE, "M20.5 3v18") FILLED(PALE, "3.5", "5.5", "14", "5") FILLED(PALE, "9.5", "13.5", "8", "5")},
    {IDM_TOP_EDGES,
     PEN(BLUE, "M3 3.5h18") FILLED(PALE, "5.5", "6.5", "5", "14") FILLED(PALE, "13.5", "6.5", "5", "8")},
    {IDM_CENTERS_HORIZONTAL,
     PEN(BLUE, "M3 12h18") FILLED(PALE, "5.5", "4.5", "5", "15") FILLED(PALE, "13.5", "7.5", "5", "9")},
    {IDM_BOTTOM_EDGES,
     PEN(BLUE, "M3 20.5h18") FILLED(PALE, "5.5", "3.5", "5", "14") FILLED(PALE, "13.5", "9.5", "5", "8")},
    {IDM_SPACE_HORIZONTALLY, FILLED(PALE, "2.5", "4.5", "4", "15") FILLED(PALE, "10.5", "4.5", "3", "15")
                                 FILLED(PALE, "17.5", "4.5", "4", "15") THIN(BLUE, "M7.5 12h2M14.5 12h2")},
    {IDM_SPACE_VERTICALLY, FILLED(PALE, "4.5", "2.5", "15", "4") FILLED(PALE, "4.5", "10.5", "15", "3")
                               FILLED(PALE, "4.5", "17.5", "15", "4") THIN(BLUE, "M12 7.5v2M12 14.5v2")},
    {IDM_SAME_WIDTHS, FILLED(PALE, "3.5", "3.5", "17", "6")
                          PEN(BLUE, "M4 14h16M6.8 11.8l-2.8 2.2l2.8 2.2M17.2 11.8l2.8 2.2l-2.8 2.2")
                              FILLED(PALE, "3.5", "18.5", "17", "3")},
    {IDM_SAME_HEIGHTS, FILLED(PALE, "3.5", "3.5", "6", "17")
                           PEN(BLUE, "M14 4v16M11.8 6.8l2.2-2.8l2.2 2.8M11.8 17.2l2.2 2.8l2.2-2.8")
                               FILLED(PALE, "18.5", "3.5", "3", "17")},
    {IDM_SAME_SIZES, FILLED(PALE, "2.5", "2.5", "10", "8") FILLED(PALE, "11.5", "13.5", "10", "8")
                         PEN(BLUE, "M16 5h4v4M8 19h-4v-4")},

    // Borders: none, underline, box, shadow box, resize, raised, lowered
    {IDM_BORDER_NONE,
     "<rect x='3.5' y='5.5' width='17' height='13' fill='none' stroke='#a6aeb7' stroke-dasharray='2 2'/>"},
    {IDM_BORDER_UNDERLINE,
     "<rect x='3.5' y='5.5' width='17' height='13' fill='none' stroke='#c4cad1' stroke-dasharray='2 2'/>" PEN(
         DARK, "M3.5 18.5h17")},
    {IDM_BORDER_BOX,
     "<rect x='4' y='6' width='16' height='12' fill='#ffffff' stroke='" DARK "' stroke-width='2'/>"},
    {IDM_BORDER_SHADOW_BOX, "<path d='M6 8h16v13h-16z' fill='#8fa0b8'/>" BOX("3.5", "4.5", "15", "13")},
    {IDM_BORDER_RESIZE,
     BOX("4.5", "6.5", "15",
         "11") "<path d='M3 5h4v4h-4zM17 5h4v4h-4zM3 15h4v4h-4zM17 15h4v4h-4z' fill='" BLUE "'/>"},
    {IDM_BORDER_RAISED,
     "<path d='M3 5h18v14h-18z' fill='#dbe2ec'/><path d='M4 19v-13h16' fill='none' stroke='#ffffff' "
     "stroke-width='2'/><path d='M3 18h17v-13' fill='none' stroke='" DARK "' stroke-width='2'/>"},
    {IDM_BORDER_LOWERED,
     "<path d='M3 5h18v14h-18z' fill='#dbe2ec'/><path d='M4 19v-13h17' fill='none' stroke='" DARK
     "' stroke-width='2'/><path d='M4 18h16v-12' fill='none' stroke='#ffffff' stroke-width='2'/>"},

    // Bold, italic, underline, strike out; left, centred, right, justified
    {IDM_BOLD,
     "<path d='M7.5 4.5h5a3.6 3.6 0 0 1 0 7.2h-5zM7.5 11.7h6a3.9 3.9 0 0 1 0 7.8h-6z' fill='none' "
     "stroke='" DARK "' stroke-width='2.8' stroke-linejoin='round'/>"},
    {IDM_ITALIC, PEN(DARK, "M10.5 4.5h7M6.5 19.5h7M14 4.5l-4 15")},
    {IDM_UNDERLINE, PEN(DARK, "M7 3.5v8a5 5 0 0 0 10 0v-8") PEN(BLUE, "M5.5 20.5h13")},
    {IDM_STRIKE_OUT,
     PEN(DARK, "M16.5 7c-1.4-3.4-9-3.2-8.6.8c.3 4 9 3.4 9 8c0 4.4-8.6 4.2-9.9.4") PEN(RED, "M4 12h16")},
    {IDM_ALIGN_LEFT, TEXT_LINES("M4 5h16M4 9.6h10M4 14.3h16M4 19h10")},
    {IDM_ALIGN_CENTER, TEXT_LINES("M4 5h16M7 9.6h10M4 14.3h16M7 19h10")},
    {IDM_ALIGN_RIGHT, TEXT_LINES("M4 5h16M10 9.6h10M4 14.3h16M10 19h10")},
    {IDM_ALIGN_JUSTIFY, TEXT_LINES("M4 5h16M4 9.6h16M4 14.3h16M4 19h16")},
};

// Commands that do what a button of the form itself can do, too.
struct SamePicture {
    unsigned command;
    unsigned button;
};
constexpr SamePicture kSharedPictures[] = {
    {IDM_PRINT_DEFINITION, 213},
    {IDM_SORT, 206},
    {IDM_FILTER, 207},
    {IDM_RETRIEVE, 200},
    {IDM_CANCEL_RETRIEVE, 201},
    {IDM_UPDATE, 211},
    {IDM_ROW, 210},
    {IDM_DELETE_ROW, 208},
    {IDM_FIRST_PAGE, 204},
    {IDM_NEXT_PAGE, 202},
    {IDM_PRIOR_PAGE, 203},
    {IDM_LAST_PAGE, 205},
    {IDM_CLOSE_RUN, IDM_CLOSE},
    {IDM_RETURN_TO_REPORTS, IDM_RETURN_TO_PAINTER},
};

}  // namespace

std::span<const Drawing> CommandDrawings() {
    return kCommandPictures;
}

unsigned ButtonPictureOf(unsigned command) {
    for (const SamePicture& same : kSharedPictures)
        if (same.command == command) return same.button;
    return command;
}
