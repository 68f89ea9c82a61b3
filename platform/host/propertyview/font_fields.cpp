#include "host/propertyview/font_fields.h"

#include <algorithm>

namespace host {
namespace {

struct FontField {
    std::string_view name;
    FieldKind kind;
    FontPart part;
    std::string_view labels;
    std::string_view values;
};
constexpr std::string_view kSizes = "6|7|8|9|10|11|12|14|16|18|20|22|24|26|28|36|48|72";
constexpr std::string_view kSizeValues =
    "-6|-7|-8|-9|-10|-11|-12|-14|-16|-18|-20|-22|-24|-26|-28|-36|-48|-72";
constexpr FontField kFontFields[] = {
    {"facename", FieldKind::Choice, FontPart::Face, "", ""},
    {"textsize", FieldKind::Choice, FontPart::Size, kSizes, kSizeValues},
    {"weight", FieldKind::Flag, FontPart::Weight, "", ""},
    {"italic", FieldKind::Flag, FontPart::Italic, "", ""},
    {"underline", FieldKind::Flag, FontPart::Underline, "", ""},
    {"strikeout", FieldKind::Flag, FontPart::Strikeout, "", ""},
    {"textcolor", FieldKind::Color, FontPart::Color, "", ""},
    {"backcolor", FieldKind::Color, FontPart::None, "", ""},
    {"fontcharset", FieldKind::Choice, FontPart::None,
     "ANSI|Default|Symbol|Shift JIS|Hangeul|Chinese Big 5|OEM|GB 2312|Johab|Hebrew|Arabic|Greek|Turkish|"
     "Vietnamese|Thai|East Europe|Russian|Mac|Baltic",
     "ansi!|defaultcharset!|symbol!|shiftjis!|hangeul!|chinesebig5!|oem!|gb2312charset!|johabcharset!|"
     "hebrewcharset!|arabiccharset!|greekcharset!|turkishcharset!|vietnamesecharset!|thaicharset!|"
     "easteuropecharset!|russiancharset!|maccharset!|balticcharset!"},
    {"fontpitch", FieldKind::Choice, FontPart::None, "Default|Fixed|Variable", "Default!|Fixed!|Variable!"},
    {"fontfamily", FieldKind::Choice, FontPart::None, "Any Font|Roman|Swiss|Modern|Script|Decorative",
     "AnyFont!|Roman!|Swiss!|Modern!|Script!|Decorative!"},
    {"escapement", FieldKind::Number, FontPart::None, "", ""},
};

}  // namespace

void ReadFontField(std::string_view name, Descriptor& result) {
    const auto found = std::ranges::find(kFontFields, name, &FontField::name);
    if (found == std::end(kFontFields)) return;
    result.kind = found->kind;
    result.fontPart = found->part;
    result.typed = found->part == FontPart::Face || found->part == FontPart::Size;
    result.choices = ReadChoices(found->labels, found->values);
    if (found->kind == FieldKind::Flag) {
        const bool weight = found->part == FontPart::Weight;
        result.trueText = weight ? "700" : "1";
        result.falseText = weight ? "400" : "0";
    }
}

}  // namespace host
