/*
 * Keeps the texts of a rich text object, fills their fields for a row and hands them out laid out.
 * The design's RTF is read into parts_; what people write for a row lies beside it in written_,
 * while a written header or footer replaces its part. When the design changes, follow and
 * followBand bring its changes into the written texts. shownText chooses and fills the text,
 * laidText keeps the latest layouts, and PartReport passes them on, its height before its place.
 * writes_ numbers each writing, and the comparison with saved_ tells what is unsaved.
 */
#include "control/richtext/rich_text.h"

#include <algorithm>
#include <span>

#include "engine/access/scope.h"

namespace control {
namespace {

// The highest id stands for no row. Under it the text of an object without rows is kept.
constexpr zve::RowId kNoRow = ~zve::RowId{0};

// Also true for a paragraph without pieces.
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
    // designed_ keeps the RTF as it was given, because reuseWritten compares it and eachWritten
    // hands it out.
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
    // Without fields the paragraph is the same for all rows and is shared, not copied.
    if (std::ranges::all_of(paragraph->pieces, &std::string::empty, &richtext::Piece::field))
        return paragraph;
    auto filled = std::make_shared<richtext::Paragraph>(*paragraph);
    bool stays = true;
    // &= doesn't stop at the first false, so the remaining fields are filled too.
    for (richtext::Piece& piece : filled->pieces)
        if (!piece.field.empty()) stays &= fill(piece, row);
    if (!stays && SaysNothing(*filled)) return nullptr;
    return filled;
}

SharedText RichText::shownText(Part part, long row) const {
    const auto written = part == Detail ? written_.find(keyOf(idOf(row))) : written_.end();
    SharedText text;
    for (auto& paragraph : Share(written == written_.end() ? parts_[part] : written->second.shown))
        if (auto shown = filled(std::move(paragraph), row)) text.push_back(std::move(shown));
    // The result holds at least one paragraph, even if all of them were dropped.
    if (text.empty()) text.push_back(std::make_shared<const richtext::Paragraph>());
    return text;
}

richtext::Document RichText::text(Part part, long row) const {
    richtext::Document text;
    for (const auto& paragraph : shownText(part, row)) text.push_back(*paragraph);
    return text;
}

// Numbers begin at 1, so a partWrites_ of 0 means that the part was never written.
bool RichText::write(Part part, zve::RowId row, richtext::Document text) {
    ++writes_;
    wasWritten_ = true;
    auto now = std::make_shared<const richtext::Document>(std::move(text));
    if (part != Detail) {
        parts_[part] = std::move(now);
        partWrites_[part] = writes_;
        return false;
    }
    Written& written = written_[keyOf(row)];
    // The person wrote over the shown text, which had the design's changes as far as followed
    // goes. So that is the new basis, not the original of the earlier writing.
    written.original = written.followed ? written.followed : parts_[Detail];
    written.text = std::move(now);
    written.write = writes_;
    follow(written);
    return *written.shown != *written.text;
}

void RichText::restore(Part part, zve::RowId row, richtext::Copy written) {
    ++writes_;
    wasWritten_ = true;
    if (part != Detail) return followBand(part, std::move(written), writes_);
    Written& restored = written_[keyOf(row)];
    // Both documents are new here, so follow finds another pointer than the design's and compares
    // the contents.
    restored.text = std::make_shared<const richtext::Document>(std::move(written.text));
    restored.original = std::make_shared<const richtext::Document>(std::move(written.original));
    restored.write = writes_;
    follow(restored);
}

// Always from what the person left: so whatever is taken back in the design leaves no trace.
void RichText::follow(Written& written) const {
    written.shown = written.text;
    written.followed = parts_[Detail];
    // Compares pointers, not contents: the text was written over this very design, and there is
    // nothing to bring in.
    if (written.original == parts_[Detail]) return;
    richtext::Copy copy{*written.text, *written.original};
    // Works on copies of both documents. If not everything could be brought in, copy.original
    // holds the design as far as it was, and rowsBehind finds the row by that.
    if (!richtext::Follow(copy, *parts_[Detail]))
        written.followed = std::make_shared<const richtext::Document>(std::move(copy.original));
    written.shown = std::make_shared<const richtext::Document>(std::move(copy.text));
}

void RichText::followBand(Part part, richtext::Copy written, unsigned write) {
    // On failure the design's part stays, and partWrites_ isn't touched.
    if (!richtext::Follow(written, *parts_[part])) return;
    parts_[part] = std::make_shared<const richtext::Document>(std::move(written.text));
    partWrites_[part] = write;
}

// The numbers come along with the texts, so what was unsaved before stays unsaved.
void RichText::reuseWritten(const RichText& former) {
    written_ = former.written_;
    writes_ = former.writes_;
    saved_ = former.saved_;
    for (const Part part : {Header, Footer})
        if (former.partWrites_[part])
            followBand(part, {*former.parts_[part], richtext::ReadRtf(former.designed_[part])},
                       former.partWrites_[part]);
    // The pointer itself is taken over, since follow and rowsBehind compare pointers. A document
    // that was read anew would make every row look as if its design had changed.
    if (former.designed_[Detail] == designed_[Detail])
        parts_[Detail] = former.parts_[Detail];
    else
        for (auto& [key, written] : written_) follow(written);
}

std::vector<long> RichText::rowsBehind() const {
    std::vector<long> rows;
    for (const auto& [key, written] : written_)
        if (const std::optional<long> row = rowOf(key); row && written.followed != parts_[Detail])
            rows.push_back(*row);
    // The map is ordered by ids, which needn't be the order of the rows.
    std::ranges::sort(rows);
    return rows;
}

void RichText::reuseLaid(const RichText& former) {
    // At another width the lines break elsewhere, so nothing can be kept.
    if (former.width_ != width_) return;
    // The former layouts were made with this LineMaker, so it is taken over with them and stays
    // alive.
    lines_ = former.lines_;
    if (!former.laid_.empty()) laid_ = {former.laid_.front()};
}

void RichText::eachWritten(const EachWritten& each) const {
    for (const Part part : {Header, Footer})
        if (partWrites_[part]) each(part, 0, *parts_[part], designed_[part]);
    for (const auto& [key, written] : written_)
        if (const std::optional<long> row = rowOf(key))
            each(Detail, *row, *written.text,
                 written.original == parts_[Detail] ? designed_[Detail]
                                                    : richtext::WriteRtf(*written.original));
}

// A key from before a reset is void, even if its id is in use again. An id that is gone gives row
// 0, which counts only for kNoRow.
std::optional<long> RichText::rowOf(const WrittenKey& key) const {
    if (key != keyOf(key.second)) return std::nullopt;
    const long row = key.second == kNoRow ? 0 : rowOf(key.second);
    return row || key.second == kNoRow ? std::optional(row) : std::nullopt;
}

bool RichText::hasUnsaved() const {
    // With saved_ at 5, a writing with number 6 is unsaved and number 5 isn't.
    return std::ranges::any_of(partWrites_, [this](unsigned write) { return write > saved_; }) ||
           std::ranges::any_of(written_, [this](const auto& each) {
               return each.first == keyOf(each.first.second) && each.second.write > saved_;
           });
}

zve::RowId RichText::idOf(long row) const {
    return row >= 1 && row <= placement_.rowCount() ? placement_.rowId(row) : kNoRow;
}

// There is one report for each part, so asking for another row changes the one that was handed out
// before.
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
    // Found by what it says, not by its row, so rows with the same text share one layout.
    auto known = std::ranges::find_if(laid_, [&](const auto& each) { return each->says(wanted); });
    if (known == laid_.end()) {
        auto made = std::make_shared<LineMaker::Text>(*lines_, std::move(wanted), width_,
                                                      laid_.empty() ? nullptr : laid_.front().get());
        // The last one is the one that nobody has asked for the longest, because of the rotation
        // below.
        if (laid_.size() == kMost) laid_.pop_back();
        laid_.push_back(std::move(made));
        known = std::prev(laid_.end());
    }
    // Moves the found one to the front and keeps the order of the others: A B C D becomes C A B D
    // when C is asked for.
    std::rotate(laid_.begin(), known, std::next(known));
    return laid_.front();
}

// While a row's pages are made, it is asked for many times.
std::shared_ptr<LineMaker::Text> RichText::laidLetter(long row) {
    // While a page is set, the text is filled anew at each call, and asked_ stays as it was.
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
    // Cleared first, so that place puts nothing down when the header or footer is hidden.
    text_.reset();
    if (part != Detail && !richText->hasBands_) return 0;
    const std::shared_ptr<LineMaker::Text> text =
        part == Detail ? richText->laidLetter(row) : richText->laidText(part, row);
    text->layOut(dc);
    // Holds on to the layout until place, even if laid_ drops it in between.
    text_ = text;
    return text->height();
}

void RichText::PartReport::place(HDC, POINT at, const Reach& reach, std::vector<Placed>& placed) {
    if (!text_) return;
    const std::size_t before = placed.size();
    text_->place(at, reach, placed);
    // Marks only the entries that were just added; those before them may belong to others. The
    // span is made after the call, as the vector may have moved.
    for (Placed& one : std::span(placed).subspan(before)) one.row = row;
}

}  // namespace control
