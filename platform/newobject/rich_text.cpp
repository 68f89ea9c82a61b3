// A paragraph of text for each column.
#include <algorithm>

#include "ascii/rtf.h"
#include "newobject/styles.h"

namespace newobject {
namespace {

using zve::Section;

constexpr std::string_view kWindowColor = "1073741824";

std::string RichText(std::string_view text) {
    std::string rich;
    while (!text.empty()) ascii::moveCharacterToRtf(text, rich);
    return rich;
}

}  // namespace

void LayRichText(Draft& draft) {
    constexpr int kTwipsPerPixel = 15;
    constexpr int kLeastTab = 120;
    constexpr int kTabGap = 16;
    const zve::Element& look = draft.textLook();
    const long halfPoints = std::max(-look.number("font.height"), 6L) * 2;
    int tab = kLeastTab;
    for (const std::size_t number : draft.shownColumns())
        tab = std::max(tab, draft.texts().width(draft.columns()[number].label) + kTabGap);
    const std::string place = std::to_string(tab * kTwipsPerPixel);
    std::string text = "{\\rtf1\\ansi\\deff0{\\fonttbl{\\f0\\fswiss " + RichText(look.value("font.face")) +
                       ";}}\\f0\\fs" + std::to_string(halfPoints) + "\\tx" + place + ' ';
    for (const std::size_t number : draft.shownColumns()) {
        const Column& column = draft.columns()[number];
        // Its further lines stand below the first one, and not among the labels.
        if (IsLong(column)) text += "\\li" + place + "\\fi-" + place + ' ';
        text +=
            RichText(column.label) + "\\tab {\\field{\\*\\fldinst " + RichText(column.name) + "}}\\par\r\n";
        if (IsLong(column)) text += "\\li0\\fi0 ";
        draft.inputField(number);
    }
    draft.textBand(Section::DETAIL, text + '}');
    draft.textBand(Section::HEADER, {});
    draft.textBand(Section::FOOTER, {});
    constexpr zve::PropertyId kGrounds[] = {"richtext.backcolor", "richtext.inputfieldbackcolor"};
    for (const zve::PropertyId ground : kGrounds)
        if (!draft.header().has(ground)) draft.header().set(ground, std::string(kWindowColor));
    SetProcessing(draft, Processing::RichText);
}

}  // namespace newobject
