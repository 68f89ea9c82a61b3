#include "resources/pictures.h"

#include <map>

#include "resources/picture_parts.h"

namespace {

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
         {std::span<const Drawing>(kNodePictures), CommandDrawings()})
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
