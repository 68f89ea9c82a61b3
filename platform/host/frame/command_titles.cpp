#include "host/frame/command_titles.h"

#include "host/commands.h"
#include "host/frame/toolbar_ids.h"

namespace host {
namespace {

struct Title {
    unsigned command;
    const char* text;
};
// Commands that no menu names, or only by a text that says nothing on its own.
constexpr Title kTitles[] = {
    {kControlDropdown, "Insert Control"},
    {kArrangeDropdown, "Align, Space and Size"},
    {kBorderDropdown, "Border"},
    {kSlideDropdown, "Slide Above"},
    {kBackgroundColor, "Background Color"},
    {kTextColor, "Text Color"},
    {kTextBox, "Text of the selected control"},
    {kFontFace, "Font"},
    {kFontSize, "Font Size"},
    {kBold, "Bold"},
    {kItalic, "Italic"},
    {kUnderline, "Underline"},
    {IDM_ALIGN_LEFT, "Align Left"},
    {IDM_ALIGN_CENTER, "Center"},
    {IDM_ALIGN_RIGHT, "Align Right"},
    {IDM_ALIGN_JUSTIFY, "Justify"},
    {IDM_SELECT_POINTER, "Select"},
    {IDM_RETURN_TO_REPORTS, "Return to Report Painter"},
    {IDM_ROW, "Insert Row"},
    {IDM_DELETE_ROW, "Delete Row"},
    {IDM_UPDATE, "Save Changes to Database"},
    {IDM_CANCEL_RETRIEVE, "Stop Retrieving"},
    {IDM_FIRST_PAGE, "First Page"},
    {IDM_NEXT_PAGE, "Next Page"},
    {IDM_PRIOR_PAGE, "Prior Page"},
    {IDM_LAST_PAGE, "Last Page"},
    {IDM_BORDER_NONE, "No Border"},
};

constexpr unsigned kControls[] = {IDM_SELECT_POINTER,
                                  IDM_TEXT,
                                  IDM_COLUMN,
                                  IDM_COMPUTED_FIELD,
                                  IDM_PICTURE,
                                  IDM_LINE,
                                  IDM_OVAL,
                                  IDM_RECTANGLE,
                                  IDM_ROUND_RECTANGLE,
                                  IDM_GROUP_BOX,
                                  IDM_BUTTON,
                                  IDM_GRAPH,
                                  IDM_REPORT,
                                  IDM_OLE_OBJECT,
                                  IDM_OLE_DATABASE_BLOB,
                                  IDM_SUM,
                                  IDM_COUNT,
                                  IDM_AVERAGE,
                                  IDM_FUNCTION,
                                  IDM_PAGE_N_OF_N,
                                  IDM_TODAY};
constexpr unsigned kArrangements[] = {IDM_LEFT_EDGES,         IDM_CENTERS_VERTICAL,   IDM_RIGHT_EDGES,
                                      IDM_TOP_EDGES,          IDM_CENTERS_HORIZONTAL, IDM_BOTTOM_EDGES,
                                      IDM_SPACE_HORIZONTALLY, IDM_SPACE_VERTICALLY,   IDM_SAME_WIDTHS,
                                      IDM_SAME_HEIGHTS,       IDM_SAME_SIZES};
constexpr unsigned kSlides[] = {IDM_NO_SLIDE_ABOVE, IDM_SLIDE_ALL_ABOVE, IDM_SLIDE_DIRECT_ABOVE};

}  // namespace

QString CommandTitle(const Document& document, unsigned command) {
    for (const Title& title : kTitles)
        if (title.command == command) return QString::fromUtf8(title.text);
    const QString text = QString::fromStdString(GetMenuString(document.menu, command, MF_BYCOMMAND));
    const QString name = text.section('\t', 0, 0).remove('&').remove(QStringLiteral("..."));
    const QString shortcut = text.section('\t', 1);
    return shortcut.isEmpty() ? name : QStringLiteral("%1 (%2)").arg(name, shortcut);
}

std::span<const unsigned> DropdownCommands(unsigned command) {
    switch (command) {
        case kControlDropdown:
            return kControls;
        case kArrangeDropdown:
            return kArrangements;
        case kBorderDropdown:
            return IDM_BORDERS;
        case kSlideDropdown:
            return kSlides;
        default:
            return {};
    }
}

}  // namespace host
