#include "host/frame/command_titles.h"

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
    {1092, "Align Left"},
    {1094, "Center"},
    {1096, "Align Right"},
    {1098, "Justify"},
    {1386, "Select"},
    {1430, "Return to Report Painter"},
    {1546, "Insert Row"},
    {1934, "Delete Row"},
    {1996, "Save Changes to Database"},
    {1998, "Stop Retrieving"},
    {2000, "First Page"},
    {2002, "Next Page"},
    {2004, "Prior Page"},
    {2006, "Last Page"},
    {1760, "No Border"},
};

constexpr unsigned kControls[] = {1386, 1420, 1742, 1738, 1436, 1398, 1404, 1410, 1412, 1394,
                                  1392, 1432, 1756, 1442, 1800, 1744, 1796, 1798, 1748, 1750};
constexpr unsigned kArrangements[] = {1774, 1782, 1778, 1780, 1776, 1784, 1786, 1788, 1790, 1792, 1816};
constexpr unsigned kBorders[] = {1760, 1762, 1764, 1766, 1772, 1768, 1770};
constexpr unsigned kSlides[] = {1812, 1804, 1806};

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
            return kBorders;
        case kSlideDropdown:
            return kSlides;
        default:
            return {};
    }
}

}  // namespace host
