#include "control/richtext/rich_text.h"

#include <algorithm>

#include "engine/access/scope.h"

namespace control {
namespace {

bool SaysNothing(const richtext::Paragraph& paragraph) {
    return std::ranges::all_of(paragraph.pieces, [](const richtext::Piece& piece) {
        return piece.picture.empty() && piece.text.find_first_not_of(" \t\n") == std::string::npos;
    });
}

}  // namespace

RichText::RichText(const ZVE_OBJECT& object, Placement& placement, Plan& plan, int width)
    : placement_(placement), object_(object.object), lines_(object, plan.attributes), width_(width) {
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(&object);
    hasBands_ = settings.headerFooter;
    parts_ = {richtext::ReadRtf(settings.detail), richtext::ReadRtf(settings.header),
              richtext::ReadRtf(settings.footer)};
    const int units = zveGetObjectSettings(&object).units;
    const zve::ObjectScope scope(object);
    for (const auto* described : {&settings.columns, &settings.computes})
        for (const ZVE_RICHTEXTFIELD& field : *described) addField(field, units, scope);
    for (const ZVE_COMMONFIELD& field : {ZVE_DATEFIELD, ZVE_PAGEFIELD})
        addCommonField(std::string(field.name), field.expression, scope);
    for (const Part part : kParts) reports_[part].richText = this, reports_[part].part = part;
}

richtext::Document RichText::text(Part part, long row) const {
    const auto written = part == Detail ? written_.find(idOf(row)) : written_.end();
    richtext::Document text = written == written_.end() ? parts_[part] : written->second;
    std::erase_if(text, [&](richtext::Paragraph& paragraph) {
        bool stays = true;
        for (richtext::Piece& piece : paragraph.pieces)
            if (!piece.field.empty()) stays &= fill(piece, row);
        return !stays && SaysNothing(paragraph);
    });
    if (text.empty()) text.emplace_back();
    return text;
}

void RichText::write(Part part, zve::RowId row, richtext::Document text) {
    (part == Detail ? written_[row] : parts_[part]) = std::move(text);
    wasWritten_ = true;
}

zve::RowId RichText::idOf(long row) const {
    constexpr zve::RowId kNoRow = ~zve::RowId{0};
    return row >= 1 && row <= placement_.rowCount() ? placement_.rowId(row) : kNoRow;
}

InnerReport* RichText::report(Part part, long row) {
    reports_[part].row = row;
    return &reports_[part];
}

int RichText::PartReport::height(HDC dc, SIZE) {
    laid_.clear();
    if (part != Detail && !richText->hasBands_) return 0;
    return richText->lines_.place(dc, richText->text(part, row), richText->width_, laid_);
}

void RichText::PartReport::place(HDC, POINT at, const Reach&, std::vector<Placed>& placed) {
    for (Placed& one : laid_) {
        OffsetRect(&one.rect, at.x, at.y);
        one.row = row;
    }
    placed.insert(placed.end(), std::make_move_iterator(laid_.begin()), std::make_move_iterator(laid_.end()));
    laid_.clear();
}

}  // namespace control
