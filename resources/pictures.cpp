#include "resources/pictures.h"

#include <map>

#include "resources/picture_parts.h"

namespace {

constexpr Drawing kButtonPictures[] = {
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
};

// The nodes of XML templates, shown two thirds as large
constexpr Drawing kNodePictures[] = {
    {2911, PAGE "<path d='M9 11.5c0-3.4 5.5-3.2 5.5 0c0 2.2-2.7 2-2.7 4.4M11.8 18.6v.6' stroke='" BLUE
                "' " STROKE "/>"},
    {2912, "<circle cx='12' cy='12' r='9' fill='" SAND "' stroke='" DARK
           "'/>" PEN(DARK, "M10 8l-4 4l4 4M14 8l4 4l-4 4")},
    {2913, PEN(DARK, "M9 5.5l-6 6.5l6 6.5M15 5.5l6 6.5l-6 6.5")},
    {2914, "<path d='M3.5 4.5h17v12h-9l-4.5 4.5v-4.5h-3.5z' fill='" PALE "' stroke='" DARK
           "' stroke-linejoin='round'/>" TEXT_LINES("M7 8.5h10M7 12.5h7")},
    {2915,
     PEN(BLUE,
         "M16 4.5c-4-1-4.5 2-5 5.5l-1.2 7c-.5 2.8-2.3 3.6-4.3 2.8M7.5 10.5h8M15 14l4.5 5M19.5 14l-4.5 5")},
    {2916, PEN(DARK, "M5 8v-3h14v3M12 5v14.5M9 19.5h6")},
    {2918, PEN(DARK, "M8 4.5h-4v15h4M16 4.5h4v15h-4") TEXT_LINES("M8.5 10h7M8.5 14h7")},
    {2919, "<circle cx='12' cy='12' r='4' fill='" PALE "' stroke='" DARK "' stroke-width='2'/>" PEN(
               DARK, "M12 3v3M12 18v3M3 12h3M18 12h3M5.6 5.6l2 2M16.4 16.4l2 2M18.4 5.6l-2 2M7.6 16.4l-2 2")},
    {2920, FILLED(SAND, "2.5", "3.5", "19", "6") PEN(DARK, "M9.5 12.5l-4 4l4 4M14.5 12.5l4 4l-4 4")},
    // A list of templates without and with their comments
    {2917, FILLED(PALE, "4.5", "5.5", "4", "4") FILLED(PALE, "4.5", "14.5", "4", "4")
               FILLED(PALE, "13.5", "5.5", "4", "4") FILLED(PALE, "13.5", "14.5", "4", "4")},
    {2923, BOX("3.5", "3.5", "17", "17") "<path d='M4 4h16v4h-16z' fill='" BLUE
                                         "'/>" TEXT_LINES("M6.5 12h3M12.5 12h5M6.5 16.5h3M12.5 16.5h5")},
    // An expression that isn't there yet, and one that is
    {2921,
     PEN("#a6aeb7",
         "M16 4.5c-4-1-4.5 2-5 5.5l-1.2 7c-.5 2.8-2.3 3.6-4.3 2.8M7.5 10.5h8M15 14l4.5 5M19.5 14l-4.5 5")},
    {2922,
     PEN(RED,
         "M16 4.5c-4-1-4.5 2-5 5.5l-1.2 7c-.5 2.8-2.3 3.6-4.3 2.8M7.5 10.5h8M15 14l4.5 5M19.5 14l-4.5 5")},
};

constexpr int kPictureSize = 24;

std::map<unsigned, PictureResource> BuildPictures() {
    static std::map<unsigned, std::string> documents;
    std::map<unsigned, PictureResource> pictures;
    for (const std::span<const Drawing> drawings :
         {std::span<const Drawing>(kButtonPictures), std::span<const Drawing>(kNodePictures),
          CommandDrawings()})
        for (const Drawing& drawing : drawings) {
            std::string& document = documents[drawing.id];
            document = std::string("<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'>") +
                       drawing.body + "</svg>";
            pictures[drawing.id] = {document, kPictureSize, kPictureSize, {}};
        }
    return pictures;
}

// Two arrows on either side of a line: what stands between two columns moves.
constexpr unsigned kColumnCursor = 2;
constexpr PictureResource kColumnCursorPicture = {
    "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 32 32'>"
    "<path d='M13 7h2v18h-2zM17 7h2v18h-2zM3 16l6-6v4h4v4h-4v4zM29 16l-6-6v4h-4v4h4v4z' "
    "fill='#000000' stroke='#ffffff' stroke-width='1' stroke-linejoin='round'/></svg>",
    32,
    32,
    {16, 16}};

}  // namespace

const PictureResource* BitmapPicture(unsigned id) {
    static const std::map<unsigned, PictureResource> pictures = BuildPictures();
    auto found = pictures.find(ButtonPictureOf(id));
    return found == pictures.end() ? nullptr : &found->second;
}

const PictureResource* CursorPicture(unsigned id) {
    return id == kColumnCursor ? &kColumnCursorPicture : nullptr;
}
