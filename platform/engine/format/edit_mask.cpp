#include "engine/format/edit_mask.h"

#include <algorithm>

#include "engine/format/display_format.h"
#include "engine/format/mask_kinds.h"
#include "engine/format/same_value.h"
#include "engine/format/written_value.h"

namespace zve {

Type typeOf(MaskKind kind) {
    switch (kind) {
        case MaskKind::Number:
            return Type::Number;
        case MaskKind::Decimal:
            return Type::Decimal;
        case MaskKind::Date:
            return Type::Date;
        case MaskKind::Time:
            return Type::Time;
        case MaskKind::DateTime:
            return Type::DateTime;
        case MaskKind::String:
            break;
    }
    return Type::String;
}

MaskKind maskKindOf(Type type) {
    switch (type) {
        case Type::Date:
            return MaskKind::Date;
        case Type::Time:
            return MaskKind::Time;
        case Type::DateTime:
            return MaskKind::DateTime;
        case Type::Decimal:
            return MaskKind::Decimal;
        default:
            return isNumeric(type) ? MaskKind::Number : MaskKind::String;
    }
}

std::unique_ptr<const EditMask> readEditMask(std::string_view mask, MaskKind kind) {
    switch (kind) {
        case MaskKind::Number:
        case MaskKind::Decimal:
            return readNumberMask(mask);
        case MaskKind::Date:
        case MaskKind::Time:
        case MaskKind::DateTime:
            return readMomentMask(mask, kind);
        case MaskKind::String:
            break;
    }
    return readTextMask(mask);
}

std::string EditMask::wholeText(const Value& value) const {
    return displayText(value);
}

bool hasRoomFor(const EditMask& mask, const Value& value) {
    if (isNull(value)) return true;
    const Value shown = mask.value(mask.show(value).text, value);
    return SameValue()(shown, value) || displayText(shown) == displayText(value);
}

std::string maskedText(const EditMask& mask, const Value& value) {
    if (displayText(value).empty()) return {};
    // Numbers are rounded to be shown, but nobody could tell that the end of a text is missing.
    const bool isCut = std::holds_alternative<std::string>(value) && !hasRoomFor(mask, value);
    return isCut ? displayText(value) : encodeText(mask.show(value).text);
}

Value maskedValue(const EditMask& mask, std::string_view text) {
    return mask.read(decodeText(text), {});
}

Value storedLike(const EditMask& mask, const Value& text, const Value& other) {
    return isNull(other) || !mask.tellsSigns(text) ? text : mask.value(mask.show(text).text, other);
}

std::vector<std::string> storedForms(const EditMask& mask, std::string_view text) {
    std::vector<std::string> forms{std::string(text)};
    const Value typed = maskedValue(mask, text);
    if (isNull(typed)) return forms;
    const Value allSigns = encodeText(mask.show({}).text);
    for (const Value& form : {typed, mask.value(mask.show(typed).text, allSigns)})
        if (std::ranges::find(forms, plainText(form)) == forms.end()) forms.push_back(plainText(form));
    return forms;
}

Value wholeValue(const EditMask& mask, std::u32string text, const Value& before) {
    const Value typed = mask.value(text, before);
    if (!isNull(typed) || mask.isEmpty(text)) return typed;
    const std::u32string shown = mask.show(before).text;
    for (std::size_t i = 0; i < std::min(text.size(), shown.size()); ++i)
        if (text[i] == kUntyped) text[i] = shown[i];
    const Value whole = mask.value(text, before);
    return isNull(whole) ? before : whole;
}

bool typeText(const EditMask& mask, MaskedText& field, std::u32string_view text) {
    bool isWhole = true;
    for (const char32_t character : text) isWhole &= mask.type(field, character);
    return isWhole;
}

MaskedText inserted(const MaskedText& field, std::u32string_view text) {
    const auto [from, to] = std::minmax(field.anchor, field.caret);
    MaskedText changed = field;
    changed.text.replace(from, to - from, text);
    changed.anchor = changed.caret = from + text.size();
    return changed;
}

bool SpinRange::holds(const Value& value) const {
    const auto below = compare(value, least);
    const auto above = compare(value, most);
    return !(below && *below < 0) && !(above && *above > 0);
}

Value SpinRange::nearest(const Value& value) const {
    if (holds(value)) return value;
    const auto below = compare(value, least);
    return below && *below < 0 ? least : most;
}

std::optional<SpinRange> readSpinRange(std::string_view text, MaskKind kind) {
    const std::size_t end = text.find_first_of("~\t");
    const std::string_view least = text.substr(0, end);
    std::string_view most = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    if (most.starts_with('~')) most.remove_prefix(1);
    SpinRange range;
    if (!least.empty()) range.least = storedValue(least, typeOf(kind));
    if (!most.empty()) range.most = storedValue(most, typeOf(kind));
    if (isNull(range.least) != least.empty() || isNull(range.most) != most.empty()) return std::nullopt;
    const auto order = compare(range.least, range.most);
    if (order && *order > 0) return std::nullopt;
    return range;
}

}  // namespace zve
