// The pictures of commands, for toolbars and menus.
#include "resources/picture_parts.h"
#include "resources/pictures.h"

namespace {

#define PAGE_BACK "<path d='M3.5 2.5h11v15h-11z' " OUTLINE "/>"
#define UP_ARROW PEN(BLUE, "M12 13.5v-7M8.8 9.4l3.2-3.2l3.2 3.2")

constexpr Drawing commandPictures[] = {
    // Save, undo, redo, cut, copy, paste, delete
    {1452, DISK BOX("6.5", "12.5", "11", "8")},
    {1258, PEN(BLUE, "M8.5 4.5l-4.5 4.5l4.5 4.5M4.5 9h9.5a5 5 0 0 1 0 10h-4.5")},
    {1348, PEN(BLUE, "M15.5 4.5l4.5 4.5l-4.5 4.5M19.5 9h-9.5a5 5 0 0 0 0 10h4.5")},
    {1260,
     PEN(DARK, "M8 15.5l7.5-12M16 15.5l-7.5-12") "<circle cx='6.7' cy='18' r='2.7' fill='none' stroke='" BLUE
                                                 "' stroke-width='1.8'/><circle cx='17.3' cy='18' r='2.7' "
                                                 "fill='none' stroke='" BLUE "' stroke-width='1.8'/>"},
    {1262, PAGE_BACK BOX("8.5", "6.5", "12", "15") THIN("#8fa0b8", "M11 10.5h7M11 13.5h7M11 16.5h5")},
    {1264, FILLED(SAND, "3.5", "4.5", "15", "17") FILLED("#ffffff", "7.5", "2.5", "7", "4")
               BOX("9.5", "9.5", "11", "12") THIN("#8fa0b8", "M12 13.5h6M12 16.5h6")},
    {1266, "<path d='M6.5 8.5h11l-1 13h-9z' " OUTLINE "/>" THIN("#8fa0b8", "M9.5 11v8M12 11v8M14.5 11v8")
               PEN(RED, "M4.5 6.5h15M9.5 6v-2.5h5v2.5")},
    // Data source, close, options
    {1274, CYLINDER BOX("11.5", "12.5", "10", "9") "<path d='M12 13h9v3h-9z' fill='" BLUE
                                                   "'/>" THIN("#8fa0b8", "M12 18.5h9M16.5 16v5")},
    {2290, PAGE PEN(RED, "M9 11.5l6 6M15 11.5l-6 6")},
    {2138, PAGE PEN(BLUE, "M15.5 18v-4.5h-6.5M11.3 10.8l-2.8 2.7l2.8 2.7")},
    {1322, PEN(DARK, "M4 6.5h16M4 12h16M4 17.5h16") FILLED(PALE, "13.5", "4", "4", "5")
               FILLED(PALE, "6.5", "9.5", "4", "5") FILLED(PALE, "11.5", "15", "4", "5")},

    // Pointer and the controls it places
    {1386, "<path d='M6.5 3.5v15l3.8-3.6l2.8 6.1l2.7-1.2l-2.8-6h5.3z' " OUTLINE "/>"},
    {1420, PEN(DARK, "M5 19.5l6.2-15h1.6l6.2 15M7.6 14h8.8")},
    {1742, BOX("2.5", "7.5", "19", "9") PEN(BLUE, "M6 10v4M9.5 12h7")},
    {1738, BOX("2.5", "7.5", "19", "9") PEN(BLUE, "M5.8 12h4M7.8 10v4M14 10.8h4M14 13.4h4")},
    {1436, BOX("2.5", "4.5", "19", "15") "<circle cx='16.5' cy='9' r='2' fill='#f2b632'/>"
                                         "<path d='M4 18l5.5-7.5l4 5l2-2l4.5 4.5z' fill='" GREEN "'/>"},
    {1398, PEN(BLUE, "M4.5 19l15-14")},
    {1404, "<ellipse cx='12' cy='12' rx='9.5' ry='6.5' fill='" PALE "' stroke='" DARK "'/>"},
    {1410, FILLED(PALE, "2.5", "5.5", "19", "13")},
    {1412, "<rect x='2.5' y='5.5' width='19' height='13' rx='4.5' fill='" PALE "' stroke='" DARK "'/>"},
    {1394, "<path d='M5 6.5h-2.5v14h19v-14h-7' fill='none' stroke='" DARK "'/>" PEN(BLUE, "M6.5 6.5h5.5")},
    {1392, "<rect x='2.5' y='7.5' width='19' height='10' rx='2' fill='#dbe2ec' stroke='" DARK
           "'/>" TEXT_LINES("M8 12.5h8")},
    {1432, THIN(DARK, "M3.5 3v17.5h18") FILLED(BLUE, "6.5", "12.5", "3", "8")
               FILLED(GREEN, "11.5", "7.5", "3", "13") FILLED("#f2b632", "16.5", "10.5", "3", "10")},
    {1756, PAGE FILLED(PALE, "7.5", "10.5", "9", "8") THIN("#8fa0b8", "M8 13.5h8M8 16h8M12 11v7")},
    {1442, FILLED(PALE, "3.5", "3.5", "11", "11") FILLED(SAND, "9.5", "9.5", "11", "11")},
    {1800, CYLINDER FILLED(SAND, "12.5", "12.5", "9", "9")},
    {1744, PEN(BLUE, "M17.5 7v-2.5h-11l6 7.5l-6 7.5h11v-2.5")},
    {1796, PEN(BLUE, "M9.5 4l-2 16M16.5 4l-2 16M4.5 9h16M3.5 15h16")},
    {1798, PEN(BLUE, "M7 9.5l9 10M16 9.5l-9 10M6 5h11")},
    {1748, PAGE PEN(BLUE, "M7.5 15l1.5-1v5M11.2 19.5l2-5.5M15.5 14.5v4.5")},
    {1750, BOX("3.5", "5.5", "17", "15") "<path d='M4 6h16v4h-16z' fill='" RED "'/>" PEN(
               DARK, "M8 3.5v3M16 3.5v3") FILLED(PALE, "12.5", "13.5", "4", "4")},

    // Display formats and how controls make room
    {1752, "<circle cx='12' cy='12' r='9' fill='" SAND "' stroke='#a97510'/>"
           "<path d='M14.8 9.4c-.9-1.7-5.4-1.7-5.4.5c0 2.6 5.4 1.5 5.4 4.2c0 2.3-4.6 2.3-5.6.4M12 6.3v11.4' "
           "fill='none' stroke='#6b4a08' stroke-width='1.5' stroke-linecap='round'/>"},
    {1754,
     PEN(DARK,
         "M6.5 19l11-14") "<circle cx='7' cy='7.5' r='2.6' fill='none' stroke='" BLUE
                          "' stroke-width='2'/><circle cx='17' cy='16.5' r='2.6' fill='none' stroke='" BLUE
                          "' stroke-width='2'/>"},
    {1808, BOX("2.5", "3.5", "11", "17") THIN("#8fa0b8", "M5 7.5h6M5 10.5h6M5 13.5h6M5 16.5h4")
               PEN(BLUE, "M18.5 4v16M16 6.8l2.5-2.8l2.5 2.8M16 17.2l2.5 2.8l2.5-2.8")},
    {1802,
     PEN(DARK, "M3.5 4v16") FILLED(PALE, "14.5", "7.5", "7", "9") PEN(BLUE, "M12.5 12h-6M9.3 9l-3 3l3 3")},
    {1804, PEN(DARK, "M3 3.5h18") UP_ARROW FILLED(PALE, "5.5", "15.5", "13", "6")},
    {1806, PEN(DARK, "M7.5 3.5h9") UP_ARROW FILLED(PALE, "5.5", "15.5", "13", "6")},
    {1812,
     PEN(DARK, "M3 3.5h18") PEN(RED, "M9.5 7.5l5 5M14.5 7.5l-5 5") FILLED(PALE, "5.5", "15.5", "13", "6")},
    {1810, BOX("2.5", "3.5", "19", "17") "<path d='M5 6h14v2h-14z' fill='" BLUE
                                         "'/>" THIN("#8fa0b8",
                                                    "M5 10.5h6M5 13.5h6M5 16.5h6M13 10.5h6M13 13.5h6M13 "
                                                    "16.5h6")},
    {1468, BOX("2.5", "3.5", "11", "6") BOX("2.5", "14.5", "11", "6")
               PEN(BLUE, "M16 6.5h4.5v11h-4.5M18.2 15l-2.5 2.5l2.5 2.5")},

    // Align, space, size
    {1774,
     PEN(BLUE, "M3.5 3v18") FILLED(PALE, "6.5", "5.5", "14", "5") FILLED(PALE, "6.5", "13.5", "8", "5")},
    {1782, PEN(BLUE, "M12 3v18") FILLED(PALE, "4.5", "5.5", "15", "5") FILLED(PALE, "7.5", "13.5", "9", "5")},
    {1778,
     PEN(BLUE, "M20.5 3v18") FILLED(PALE, "3.5", "5.5", "14", "5") FILLED(PALE, "9.5", "13.5", "8", "5")},
    {1780,
     PEN(BLUE, "M3 3.5h18") FILLED(PALE, "5.5", "6.5", "5", "14") FILLED(PALE, "13.5", "6.5", "5", "8")},
    {1776, PEN(BLUE, "M3 12h18") FILLED(PALE, "5.5", "4.5", "5", "15") FILLED(PALE, "13.5", "7.5", "5", "9")},
    {1784,
     PEN(BLUE, "M3 20.5h18") FILLED(PALE, "5.5", "3.5", "5", "14") FILLED(PALE, "13.5", "9.5", "5", "8")},
    {1786, FILLED(PALE, "2.5", "4.5", "4", "15") FILLED(PALE, "10.5", "4.5", "3", "15")
               FILLED(PALE, "17.5", "4.5", "4", "15") THIN(BLUE, "M7.5 12h2M14.5 12h2")},
    {1788, FILLED(PALE, "4.5", "2.5", "15", "4") FILLED(PALE, "4.5", "10.5", "15", "3")
               FILLED(PALE, "4.5", "17.5", "15", "4") THIN(BLUE, "M12 7.5v2M12 14.5v2")},
    {1790, FILLED(PALE, "3.5", "3.5", "17", "6")
               PEN(BLUE, "M4 14h16M6.8 11.8l-2.8 2.2l2.8 2.2M17.2 11.8l2.8 2.2l-2.8 2.2")
                   FILLED(PALE, "3.5", "18.5", "17", "3")},
    {1792, FILLED(PALE, "3.5", "3.5", "6", "17")
               PEN(BLUE, "M14 4v16M11.8 6.8l2.2-2.8l2.2 2.8M11.8 17.2l2.2 2.8l2.2-2.8")
                   FILLED(PALE, "18.5", "3.5", "3", "17")},
    {1816, FILLED(PALE, "2.5", "2.5", "10", "8") FILLED(PALE, "11.5", "13.5", "10", "8")
               PEN(BLUE, "M16 5h4v4M8 19h-4v-4")},

    // Borders: none, underline, box, shadow box, resize, raised, lowered
    {1760,
     "<rect x='3.5' y='5.5' width='17' height='13' fill='none' stroke='#a6aeb7' stroke-dasharray='2 2'/>"},
    {1762,
     "<rect x='3.5' y='5.5' width='17' height='13' fill='none' stroke='#c4cad1' stroke-dasharray='2 2'/>" PEN(
         DARK, "M3.5 18.5h17")},
    {1764, "<rect x='4' y='6' width='16' height='12' fill='#ffffff' stroke='" DARK "' stroke-width='2'/>"},
    {1766, "<path d='M6 8h16v13h-16z' fill='#8fa0b8'/>" BOX("3.5", "4.5", "15", "13")},
    {1772, BOX("4.5", "6.5", "15",
               "11") "<path d='M3 5h4v4h-4zM17 5h4v4h-4zM3 15h4v4h-4zM17 15h4v4h-4z' fill='" BLUE "'/>"},
    {1768,
     "<path d='M3 5h18v14h-18z' fill='#dbe2ec'/><path d='M4 19v-13h16' fill='none' stroke='#ffffff' "
     "stroke-width='2'/><path d='M3 18h17v-13' fill='none' stroke='" DARK "' stroke-width='2'/>"},
    {1770, "<path d='M3 5h18v14h-18z' fill='#dbe2ec'/><path d='M4 19v-13h17' fill='none' stroke='" DARK
           "' stroke-width='2'/><path d='M4 18h16v-12' fill='none' stroke='#ffffff' stroke-width='2'/>"},

    // Bold, italic, underline, strike out; left, centred, right, justified
    {1084,
     "<path d='M7.5 4.5h5a3.6 3.6 0 0 1 0 7.2h-5zM7.5 11.7h6a3.9 3.9 0 0 1 0 7.8h-6z' fill='none' "
     "stroke='" DARK "' stroke-width='2.8' stroke-linejoin='round'/>"},
    {1086, PEN(DARK, "M10.5 4.5h7M6.5 19.5h7M14 4.5l-4 15")},
    {1088, PEN(DARK, "M7 3.5v8a5 5 0 0 0 10 0v-8") PEN(BLUE, "M5.5 20.5h13")},
    {1090, PEN(DARK, "M16.5 7c-1.4-3.4-9-3.2-8.6.8c.3 4 9 3.4 9 8c0 4.4-8.6 4.2-9.9.4") PEN(RED, "M4 12h16")},
    {1092, TEXT_LINES("M4 5h16M4 9.6h10M4 14.3h16M4 19h10")},
    {1094, TEXT_LINES("M4 5h16M7 9.6h10M4 14.3h16M7 19h10")},
    {1096, TEXT_LINES("M4 5h16M10 9.6h10M4 14.3h16M10 19h10")},
    {1098, TEXT_LINES("M4 5h16M4 9.6h16M4 14.3h16M4 19h16")},
};

// Commands that do what a button of the form itself can do, too.
struct SamePicture {
    unsigned command;
    unsigned button;
};
constexpr SamePicture sharedPictures[] = {
    {1438, 213}, {2136, 206}, {2130, 207}, {1994, 200}, {1998, 201}, {1996, 211},  {1546, 210},
    {1934, 208}, {2000, 204}, {2002, 202}, {2004, 203}, {2006, 205}, {2312, 2290}, {1430, 2138},
};

}  // namespace

std::span<const Drawing> commandDrawings() {
    return commandPictures;
}

unsigned buttonPictureOf(unsigned command) {
    for (const SamePicture& same : sharedPictures)
        if (same.command == command) return same.button;
    return command;
}
