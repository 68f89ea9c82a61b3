#include "engine/format/mask_entry.h"

#include <algorithm>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/plain_signs.h"
#include "engine/format/same_value.h"

namespace zve {
namespace {

const EditMask& freeText() {
    static const std::unique_ptr<const EditMask> none = freeEntry(MaskKind::String);
    return *none;
}

std::size_t digitsAtEnd(std::u32string_view keys) {
    return keys.size() - (keys.find_last_not_of(U"0123456789") + 1);
}

// Types the last of the keys. Of a part that is typed over another one nothing stays of that.
bool typeLast(const EditMask& mask, MaskedText& field, std::u32string_view keys) {
    const char32_t character = keys.back();
    MaskedText typed = field;
    if (!isDigit(character)) mask.endPart(typed, digitsAtEnd(keys.substr(0, keys.size() - 1)));
    if (!mask.type(typed, character)) return false;
    mask.shortenYear(typed, keys);
    field = std::move(typed);
    return true;
}

bool typeOver(const EditMask& mask, MaskedText& field, std::u32string_view text) {
    bool fits = true;
    for (std::size_t end = 1; end <= text.size(); ++end) fits &= typeLast(mask, field, text.substr(0, end));
    return fits;
}

}  // namespace

void MaskEntry::show(const Value& value) {
    const std::size_t caret = field_.caret;
    field_ = mask_->show(value);
    // A mask that has no room for all of it would cut it off with the first key.
    isWider_ = isFree_ = !hasRoomFor(*mask_, value);
    if (isFree_) field_ = {decodeText(mask_->wholeText(value))};
    select(std::min(caret, field_.text.size()), std::min(caret, field_.text.size()));
    before_ = complete_ = value;
    forgetKeys();
    changedAt_.reset();
    openPlace_.reset();
}

void MaskEntry::select(std::size_t anchor, std::size_t caret) {
    if (anchor == field_.anchor && caret == field_.caret) return;
    field_.anchor = anchor;
    field_.caret = caret;
    forgetKeys();
}

void MaskEntry::forgetKeys() {
    keys_.clear();
    start_ = {};
}

Value MaskEntry::value() const {
    if (!isFree_) return isOpen() ? Value() : mask_->value(field_.text, before_);
    if (isWider_ && field_.text == decodeText(mask_->wholeText(before_))) return before_;
    // Several cells that were pasted are no value, whatever the mask would take for its signs.
    if (mask_->takesWholeValues() && field_.text.find_first_of(U"\t\r\n") != field_.text.npos) return {};
    const Value read = mask_->read(field_.text, before_);
    // Such a text was there before: it may be mended.
    const bool isText = std::holds_alternative<std::string>(before_);
    return isNull(read) && isWider_ && isText ? Value(encodeText(field_.text)) : read;
}

Value MaskEntry::lastValue() const {
    const Value now = value();
    if (!isNull(now) || isEmpty()) return now;
    return isFree_ ? complete_ : wholeValue(*mask_, field_.text, complete_);
}

bool MaskEntry::isEmpty() const {
    return isFree_ ? field_.text.empty() : mask_->isEmpty(field_.text);
}

std::optional<std::size_t> MaskEntry::firstPlace() const {
    return isFree_ ? std::nullopt : mask_->firstPlace(field_.text);
}

std::size_t MaskEntry::placeFor(std::size_t caret) const {
    // What was typed may look like nothing, as "0." does.
    const std::size_t typed = isEmpty() ? 0 : std::min(caret, changedAt_.value_or(0));
    if (const auto first = firstPlace()) return std::max(*first, typed);
    const std::u32string untyped = mask_->show({}).text;
    if (isFree_ || untyped.size() != field_.text.size()) return caret;
    std::size_t end = untyped.size();
    while (end > 0 && field_.text[end - 1] == untyped[end - 1]) --end;
    while (end < untyped.size() && untyped[end] != kUntyped) ++end;
    return std::min(caret, end);
}

// Only texts keep the digits that somebody's keyboard has.
char32_t MaskEntry::plain(char32_t character) const {
    return mask_->takesWholeValues() ? plainInNumber(character) : character;
}

bool MaskEntry::isWhollySelected() const {
    return std::min(field_.anchor, field_.caret) == 0 &&
           std::max(field_.anchor, field_.caret) == field_.text.size();
}

void MaskEntry::stand(MaskedText written) {
    field_ = std::move(written);
    isFree_ = true;
    forgetKeys();
}

// Also when somebody corrects another part meanwhile.
bool MaskEntry::isOpen() const {
    return !isFree_ && openPlace_ && field_.text[*openPlace_] == kUntyped &&
           field_.text[*openPlace_ - 1] != kUntyped;
}

void MaskEntry::remember() {
    changedAt_ = field_.caret;
    const auto open = isFree_ ? std::nullopt : mask_->openPlace(start_, keys_);
    if (open || !isOpen()) openPlace_ = open;
    const Value now = value();
    if (!isNull(now)) complete_ = now;
}

// Whoever made sure with the End key that he is behind what he typed may find himself behind zeros that the
// mask has put there: he goes on with his fraction. Who stands among them has passed some on purpose.
void MaskEntry::goOnBeforeZeros() {
    if (std::ranges::any_of(field_.text.substr(field_.caret), isDigit)) return;
    const std::size_t at = changedAt_.value_or(field_.text.size());
    if (at >= field_.caret || field_.anchor != field_.caret || field_.text[at] != U'0') return;
    MaskedText typed{field_.text, at, field_.text.size()};
    mask_->erase(typed, true);
    if (typed.text == field_.text) select(at, at);
}

bool MaskEntry::type(char32_t character) {
    character = plain(character);
    if (isFree_) {
        isWider_ = isWider_ && !isWhollySelected();
        if (!freeText().type(field_, character)) return false;
        returnToMask();
        remember();
        return true;
    }
    if (keys_.empty()) {
        if (isDigit(character)) goOnBeforeZeros();
        start_ = field_;
        if (field_.anchor == field_.caret && firstPlace() == field_.caret)
            start_.anchor = 0, start_.caret = field_.text.size();
        field_ = start_;
    }
    keys_ += character;
    const bool isTaken = typeLast(*mask_, field_, keys_);
    if (auto written = mask_->strayed(start_, keys_)) {
        MaskedText start = std::move(start_);
        stand(std::move(*written));
        start_ = std::move(start);
        returnToMask();
    } else if (!isTaken) {
        keys_.pop_back();
        return false;
    }
    remember();
    return true;
}

// As soon as the mask can show what is meant. Digits that fill all of it leave nothing of the date and time
// that they were typed over; behind a date alone its time is still to come.
void MaskEntry::returnToMask() {
    if (field_.caret != field_.anchor) return;
    const std::u32string typed = field_.text.substr(0, field_.caret), rest = field_.text.substr(field_.caret);
    const bool isOld = !rest.empty() && start_.text.ends_with(rest);
    const bool isOver = (isOld || rest.starts_with(U' ')) && mask_->takesWholeValues();
    if (!isOver && !rest.empty()) return;
    const auto takeFrom = [&](MaskedText start, MaskedText masked) {
        if (!typeText(*mask_, masked, typed) || mask_->strayed(start, typed)) return false;
        if (isOver && start.text.empty() && !mask_->isAtEnd(masked)) return false;
        start_ = std::move(start);
        keys_ = typed;
        field_ = std::move(masked);
        isFree_ = isWider_ = false;
        return true;
    };
    const bool mayFill = !isOver || std::ranges::all_of(typed, isDigit);
    if ((mayFill && takeFrom({}, mask_->show({}))) || !isOver || start_.text.size() < rest.size()) return;
    const MaskedText start{start_.text, 0, start_.text.size() - rest.size()};
    if (takeFrom(start, start)) return;
    // Whoever goes on behind a whole date types a time in place of the old one.
    const std::size_t blank = typed.rfind(U' ');
    const bool goesOn = blank != typed.npos && blank + 1 < typed.size();
    if (goesOn && !isNull(mask_->read(typed.substr(0, blank), {}))) field_.text.resize(field_.caret);
}

// Signs may follow.
bool MaskEntry::isInOnePart(std::size_t from, std::size_t to) const {
    const std::u32string untyped = mask_->show({}).text;
    const std::size_t sign = untyped.find_first_not_of(kUntyped, from);
    return sign >= to || untyped.find(kUntyped, sign) >= to;
}

void MaskEntry::paste(std::u32string_view text) {
    while (!text.empty() && (text.back() == U'\n' || text.back() == U'\r' || text.back() == U'\t'))
        text.remove_suffix(1);
    if (text.empty()) return;
    if (isWhollySelected() || isEmpty()) return write(std::u32string(text));
    MaskedText pasted = field_;
    const bool fits = !isFree_ && typeOver(*mask_, pasted, text);
    // A date goes in place of another, but a year into it, though not over day and month.
    const std::size_t from = std::min(field_.anchor, field_.caret);
    const bool isPart = fits && (!std::ranges::all_of(text, isDigit) || isInOnePart(from, pasted.caret)) &&
                        isNull(mask_->read(std::u32string(text), before_)) && !mask_->strayed(field_, text);
    if (mask_->takesWholeValues() && !isPart) return write(std::u32string(text));
    if (fits)
        field_ = std::move(pasted);
    else
        stand(inserted(field_, text));
    forgetKeys();
    remember();
}

void MaskEntry::write(std::u32string text) {
    if (text.empty()) return show({});
    for (char32_t& character : text) character = plain(character);
    const std::size_t end = text.size();
    isWider_ = false;
    stand({std::move(text), end, end});
    const Value read = value();
    if (isNull(read)) return;
    show(read);
    field_.anchor = field_.caret = field_.text.size();
}

// As if nobody had typed it: of a 9 that became "09:" nothing stays.
void MaskEntry::takeBackKey() {
    const MaskedText shown = field_;
    const std::u32string keys = std::move(keys_);
    field_ = start_;
    keys_.clear();
    for (std::size_t i = 0; i + 1 < keys.size(); ++i) type(keys[i]);
    if (keys.size() == 1) {
        if (field_.anchor != field_.caret) mask_->erase(field_, true);
        if (const auto place = firstPlace()) select(*place, *place);
    }
    // A sign that the mask had put there already.
    const std::size_t caret = field_.caret;
    if (field_ == shown && caret > 0 && field_.text[caret - 1] == keys.back())
        field_.anchor = field_.caret = caret - 1;
}

void MaskEntry::erase(bool forward) {
    if (!forward && !keys_.empty() && field_.anchor == field_.caret) {
        takeBackKey();
        return remember();
    }
    (isFree_ ? freeText() : *mask_).erase(field_, forward);
    if (forward || !isFree_) forgetKeys();
    if (isFree_) returnToMask();
    remember();
}

std::size_t MaskEntry::beside(bool forward) const {
    return (isFree_ ? freeText() : *mask_).beside(field_, forward);
}

std::u32string MaskEntry::copied() const {
    const auto [from, to] = std::minmax(field_.anchor, field_.caret);
    std::u32string text = field_.text.substr(from, to - from);
    // Places that are still free are as wide as digits, which no other program wants.
    text.erase(text.find_last_not_of(kUntyped) + 1);
    std::ranges::replace(text, kUntyped, U' ');
    const Value now = value();
    if (!isWhollySelected() || isNull(now)) return text;
    // What the mask leaves out follows in the first form that comes back as the same value.
    for (const std::u32string& whole : {text, decodeText(displayText(now)), decodeText(plainText(now))})
        if (SameValue()(mask_->read(whole, {}), now)) return whole;
    return text;
}

void MaskEntry::settle() {
    forgetKeys();
    if (!isFree_) return;
    const Value now = value();
    if (!isNull(now)) show(now);
}

}  // namespace zve
