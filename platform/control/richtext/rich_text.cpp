#include "control/richtext/rich_text.h"

#include <algorithm>
#include <span>

#include "engine/access/scope.h"

namespace control {
namespace {

constexpr zve::RowId kNoRow = ~zve::RowId{0};

bool SaysNothing(const richtext::Paragraph& paragraph) {
    return std::ranges::all_of(paragraph.pieces, [](const richtext::Piece& piece) {
        return piece.picture.empty() && piece.text.find_first_not_of(" \t\n") == std::string::npos;
    });
}

}  // namespace

RichText::RichText(const ZVE_OBJECT& object, Placement& placement, Plan& plan, int width)
    : placement_(placement),
      object_(object.object),
      lines_(std::make_shared<LineMaker>(object, plan.attributes)),
      width_(width) {
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(&object);
    hasBands_ = settings.headerFooter;
    designed_ = {settings.detail, settings.header, settings.footer};
    std::ranges::transform(designed_, parts_.begin(), [](const std::string& text) {
        return std::make_shared<const richtext::Document>(richtext::ReadRtf(text));
    });
    const int units = zveGetObjectSettings(&object).units;
    const zve::ObjectScope scope(object);
    for (const auto* described : {&settings.columns, &settings.computes})
        for (const ZVE_RICHTEXTFIELD& field : *described) addField(field, units, scope);
    for (const ZVE_COMMONFIELD& field : {ZVE_DATEFIELD, ZVE_PAGEFIELD})
        addCommonField(std::string(field.name), field.expression, scope);
    for (const Part part : kParts) reports_[part].richText = this, reports_[part].part = part;
}

std::shared_ptr<const richtext::Paragraph> RichText::filled(
    std::shared_ptr<const richtext::Paragraph> paragraph, long row) const {
    if (std::ranges::all_of(paragraph->pieces, &std::string::empty, &richtext::Piece::field))
        return paragraph;
    auto filled = std::make_shared<richtext::Paragraph>(*paragraph);
    bool stays = true;
    for (richtext::Piece& piece : filled->pieces)
        if (!piece.field.empty()) stays &= fill(piece, row);
    if (!stays && SaysNothing(*filled)) return nullptr;
    return filled;
}

SharedText RichText::shownText(Part part, long row) const {
    const auto written = part == Detail ? written_.find(keyOf(idOf(row))) : written_.end();
    SharedText text;
    for (auto& paragraph : Share(written == written_.end() ? parts_[part] : written->second.text))
        if (auto shown = filled(std::move(paragraph), row)) text.push_back(std::move(shown));
    if (text.empty()) text.push_back(std::make_shared<const richtext::Paragraph>());
    return text;
}

richtext::Document RichText::text(Part part, long row) const {
    richtext::Document text;
    for (const auto& paragraph : shownText(part, row)) text.push_back(*paragraph);
    return text;
}

void RichText::write(Part part, zve::RowId row, richtext::Document text) {
    ++writes_;
    auto written = std::make_shared<const richtext::Document>(std::move(text));
    if (part == Detail)
        written_[keyOf(row)] = {std::move(written), writes_};
    else
        parts_[part] = std::move(written), partWrites_[part] = writes_;
    wasWritten_ = true;
}

void RichText::reuseWritten(const RichText& former) {
    written_ = former.written_;
    writes_ = former.writes_;
    saved_ = former.saved_;
    for (const Part part : {Header, Footer}) {
        if (!former.partWrites_[part] || former.designed_[part] != designed_[part]) continue;
        parts_[part] = former.parts_[part];
        partWrites_[part] = former.partWrites_[part];
    }
}

void RichText::reuseLaid(const RichText& former) {
    if (former.width_ != width_) return;
    lines_ = former.lines_;
    if (!former.laid_.empty()) laid_ = {former.laid_.front()};
}

void RichText::eachWritten(
    const std::function<void(Part part, long row, const richtext::Document& text)>& each) const {
    for (const Part part : {Header, Footer})
        if (partWrites_[part]) each(part, 0, *parts_[part]);
    for (const auto& [key, written] : written_) {
        if (key != keyOf(key.second)) continue;
        const long row = key.second == kNoRow ? 0 : rowOf(key.second);
        if (row || key.second == kNoRow) each(Detail, row, *written.text);
    }
}

bool RichText::hasUnsaved() const {
    return std::ranges::any_of(partWrites_, [this](unsigned write) { return write > saved_; }) ||
           std::ranges::any_of(written_, [this](const auto& each) {
               return each.first == keyOf(each.first.second) && each.second.write > saved_;
           });
}

zve::RowId RichText::idOf(long row) const {
    return row >= 1 && row <= placement_.rowCount() ? placement_.rowId(row) : kNoRow;
}

InnerReport* RichText::report(Part part, long row) {
    reports_[part].row = row;
    return &reports_[part];
}

// Whatever was typed since: it is the same text, or another one. One shows while another one is paged.
std::shared_ptr<LineMaker::Text> RichText::laidText(Part part, long row) {
    constexpr std::size_t kMost = 4;
    SharedText wanted = shownText(part, row);
    // Short ones that say another page each time would only push the letters out.
    if (part != Detail) return std::make_shared<LineMaker::Text>(*lines_, std::move(wanted), width_);
    auto known = std::ranges::find_if(laid_, [&](const auto& each) { return each->says(wanted); });
    if (known == laid_.end()) {
        auto made = std::make_shared<LineMaker::Text>(*lines_, std::move(wanted), width_,
                                                      laid_.empty() ? nullptr : laid_.front().get());
        if (laid_.size() == kMost) laid_.pop_back();
        laid_.push_back(std::move(made));
        known = std::prev(laid_.end());
    }
    std::rotate(laid_.begin(), known, std::next(known));
    return laid_.front();
}

// While a row's pages are made, it is asked for many times.
std::shared_ptr<LineMaker::Text> RichText::laidLetter(long row) {
    if (placement_.page) return laidText(Detail, row);
    const unsigned changes = placement_.changes();
    if (!asked_.text || asked_.row != row || asked_.changes != changes)
        asked_ = {row, changes, laidText(Detail, row)};
    return asked_.text;
}

bool RichText::layOutMore(HDC dc, long row) {
    return laidLetter(row)->layOutMore(dc);
}

int RichText::PartReport::height(HDC dc, SIZE) {
    text_.reset();
    if (part != Detail && !richText->hasBands_) return 0;
    const std::shared_ptr<LineMaker::Text> text =
        part == Detail ? richText->laidLetter(row) : richText->laidText(part, row);
    text->layOut(dc);
    text_ = text;
    return text->height();
}

void RichText::PartReport::place(HDC, POINT at, const Reach& reach, std::vector<Placed>& placed) {
    if (!text_) return;
    const std::size_t before = placed.size();
    text_->place(at, reach, placed);
    for (Placed& one : std::span(placed).subspan(before)) one.row = row;
}

}  // namespace control
