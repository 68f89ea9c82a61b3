#include "painter/editing/heading_model.h"

#include <algorithm>
#include <tuple>

#include "painter/editing/column_map.h"
#include "painter/editing/new_control.h"
#include "painter/editing/new_fields.h"
#include "painter/object/band_places.h"

namespace refit {

namespace {

constexpr int kRoom = 4;

auto LinesOf(std::string_view text) {
    return 1 + std::ranges::count(text, '\n');
}

}  // namespace

// A report's title can go by the name of a column "title": it stands above the headings.
HeadingModel::HeadingModel(const PZV_PAINTER& painter) : painter_(painter) {
    if (pzvHasGrid(painter) || painter.style() == PZV_STYLE::LABEL) return;
    const bool isInForm = isForm(painter);
    std::tuple<int, int> best;
    for (const auto& [id, field] : painter.controls) {
        const auto [section, own, order] = kxDrawGetGobPlace(painter.surface, field->gob);
        const bool isInDetail = field->kind == PZV_KIND::COLUMN && section == painter.object->detail;
        const PZV_CONTROL* const text = isInDetail ? pzvTextNamedAfter(painter, *field) : nullptr;
        if (!text) continue;
        const KXDRAW_PLACE place = kxDrawGetGobPlace(painter.surface, text->gob);
        const std::tuple<int, int> rank(isInForm ? -own.top : place.rect.bottom, own.right);
        if (text_ && rank <= best) continue;
        best = rank;
        text_ = text;
        field_ = field.get();
        place_ = place;
        below_ = own;
    }
}

int HeadingModel::widthBeside(const std::string& text) const {
    return isBeside() ? widthOf(text) + std::max<int>(0, below_.left - place_.rect.right) : 0;
}

int HeadingModel::widthAbove(const std::string& text) const {
    return isBeside() ? 0 : widthOf(text);
}

int HeadingModel::missingAbove(const RECT& field, const std::string& text) const {
    return placeFor(field, text).rect.top < 0 ? std::max<int>(0, below_.top - field.top) : 0;
}

KXDRAW_PLACE HeadingModel::placeFor(const RECT& field, const std::string& text) const {
    const RECT& like = place_.rect;
    if (isBeside()) {
        const int right = field.left - std::max<int>(0, below_.left - like.right);
        return {place_.section,
                {right - widthOf(text), field.top + like.top - below_.top, right,
                 field.bottom + like.bottom - below_.bottom}};
    }
    RECT rect{field.left, like.top, field.right, like.bottom};
    if (place_.section == painter_.object->detail) OffsetRect(&rect, 0, field.top - below_.top);
    // Shorter ones stand on the last line.
    const auto lines = static_cast<int>(LinesOf(text_->value("text")));
    const auto own = static_cast<int>(LinesOf(inLines(text)));
    rect.top = rect.bottom - (rect.bottom - rect.top) * own / lines;
    return {place_.section, rect};
}

void HeadingModel::applyTo(PZV_SAVEDCONTROL& heading, const PZV_CONTROL& field) const {
    const std::string text(heading.record.value("text"));
    const bool followsField = !isBeside() && text_->value("alignment") == field_->value("alignment");
    pzvCopyLooks(heading, *text_);
    heading.set("alignment", std::string((followsField ? field : *text_).value("alignment")));
    heading.set("text", inLines(text));
    heading.place = placeFor(kxDrawGetGobPlace(painter_.surface, field.gob).rect, text);
}

bool HeadingModel::isBeside() const {
    return place_.section == painter_.object->detail && place_.rect.top < below_.bottom &&
           below_.top < place_.rect.bottom;
}

// A heading of one line leaves no room for a second one.
std::string HeadingModel::inLines(std::string text) const {
    if (LinesOf(text) <= LinesOf(text_->value("text"))) return text;
    std::erase(text, '\r');
    std::ranges::replace(text, '\n', ' ');
    return text;
}

int HeadingModel::widthOf(const std::string& text) const {
    int height = 0, width = 0;
    kxDrawTextSize(painter_.surface, inLines(text), kxDrawGetTextFont(painter_.surface, text_->gob), &height,
                   &width);
    return kxDrawGetLXtoPX(painter_.surface, width) + kRoom;
}

}  // namespace refit
