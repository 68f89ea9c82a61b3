#include "control/edit/untyped_cell.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "engine/expression/text_functions.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/property/letters.h"
#include "win32/text_case.h"
#include "win32/win32.h"

namespace control {
namespace {

Terms TermsFor(const Item& item, const Terms& typed) {
    Terms terms;
    // Nobody types where the keyboard doesn't lead, but what the cell shows for its values holds there, too.
    if (item.tabSequence > 0) terms = typed;
    const bool isChosen = typed.isChoice() || (typed.usesCodes && typed.style & kEditMaskStyle);
    terms.usesCodes = typed.usesCodes || isChosen;
    terms.onlyCodes = typed.onlyCodes || isChosen;
    terms.partsNamesakes = typed.partsNamesakes;
    return terms;
}

}  // namespace

UntypedCell::UntypedCell(const Report& report, const Item& item)
    : kind_(CellKindOf(report, item, item.usual().format)) {
    kind_.terms = TermsFor(item, kind_.terms);
    if (kind_.terms.usesCodes && item.codes)
        codes_ = *item.codes;
    else if (kind_.terms.style & kEditMaskStyle)
        mask_ = zve::readEditMask(kind_.terms.mask, zve::maskKindOf(kind_.type));
    if (mask_ && kind_.type == zve::Type::String)
        alike_ = TextThatTellsSigns(*report.rows, item.column, *mask_);
}

// But for capitals and accents.
std::span<const zve::Code> UntypedCell::entriesLike(const std::string& text) {
    if (!hasCodes()) return {};
    const auto plain = [](const std::string& name) { return zve::withoutAccents(zve::asLookedFor(name)); };
    if (entries_.empty())
        for (const zve::Code& code : codes_.entries()) entries_[plain(code.display)].push_back(code);
    const auto found = entries_.find(plain(text));
    return found == entries_.end() ? std::span<const zve::Code>() : found->second;
}

std::optional<Typed> UntypedCell::entryCalled(const std::string& text) {
    const std::span<const zve::Code> entries = entriesLike(text);
    const zve::Code* const code = zve::codeShownAs(entries, text);
    if (!code) return std::nullopt;
    // Left empty, which people see: the name itself would look like an entry.
    if (kind_.terms.partsNamesakes && zve::isNameOfSeveral(entries, text))
        return Typed{{}, MeansSeveral(text, kind_.name)};
    return kind_.read(*code);
}

// Only with its zeros: else it's what is stored.
bool UntypedCell::isUnknownCode(const std::string& text) {
    const bool isCode = text.size() > 1 && text[0] == '0' && std::ranges::all_of(text, ascii::isDigit);
    if (!isCode || !hasCodes()) return false;
    if (!hidesKeys_) hidesKeys_ = zve::hidesKeys(codes_.entries());
    return *hidesKeys_;
}

Typed UntypedCell::masked(const std::string& text, zve::Value value) const {
    if (const auto* whole = std::get_if<std::string>(&value)) {
        zve::Value typed = zve::maskedValue(*mask_, *whole);
        if (!zve::isNull(typed)) return {zve::storedLike(*mask_, typed, alike_), {}};
    } else if (zve::isNumeric(kind_.type) ? !zve::isNull(zve::maskedValue(*mask_, zve::displayText(value)))
                                          : zve::hasRoomFor(*mask_, value)) {
        std::string problem = kind_.outOfRange(value);
        return {std::move(value), std::move(problem)};
    }
    return {std::move(value), kind_.hasNoRoomFor(text)};
}

Typed UntypedCell::written(const std::string& text, zve::Value value) const {
    const int limit = kind_.terms.limit;
    const auto isTooLong = [limit](const std::string& each) {
        return std::ssize(each) > limit && zve::length(each) > limit;
    };
    const bool isRefused = limit > 0 && isTooLong(text) && isTooLong(zve::displayText(value));
    return {std::move(value), isRefused ? TakesOnly(limit, kind_.name) : std::string()};
}

// Files say what is stored, also where that is what another entry is called. But 000037 is no number that is
// stored as 37.
std::optional<Typed> UntypedCell::read(const std::string& text, zve::Value value) {
    const Terms& terms = kind_.terms;
    if (text.empty())
        return Typed{terms.emptyIsNull || terms.onlyCodes ? zve::Value() : std::move(value), {}};
    const bool isStored = codes_.find(value) >= 0;
    if (!isStored || text != zve::plainText(value))
        if (std::optional<Typed> entry = entryCalled(text)) return entry;
    if ((!isStored || text != zve::plainText(value)) && isUnknownCode(text))
        return Typed{{}, IsNotAmong(text, kind_.name)};
    if (isStored) return Typed{std::move(value), {}};
    if (std::optional<Typed> entry = entryCalled(kind_.withAccents(entriesLike(text), text, value)))
        return entry;
    if (zve::isNull(value)) return std::nullopt;
    // A list whose rows never came says nothing of the value.
    if (terms.onlyCodes)
        return Typed{std::move(value), hasCodes() ? IsNotAmong(text, kind_.name) : std::string()};
    if (kind_.type == zve::Type::String && (terms.upperCase || terms.lowerCase))
        value = GetTextInCase(text, terms.upperCase ? ES_UPPERCASE : ES_LOWERCASE);
    return mask_ ? masked(text, std::move(value)) : written(text, std::move(value));
}

}  // namespace control
