#include "control/edit/typed_value.h"

#include <algorithm>

#include "control/edit/tab_order.h"
#include "engine/expression/text_functions.h"
#include "engine/format/display_format.h"
#include "engine/format/edit_mask.h"
#include "engine/format/same_value.h"
#include "engine/format/written_value.h"
#include "engine/rows/column.h"

namespace control {
std::string CannotBe(std::string_view text, std::string_view column) {
    return '"' + std::string(text) + "\" can't be a value of " + std::string(column) + '.';
}

std::string CannotBe(std::string_view text, std::string_view column, zve::Type type,
                     std::string_view picture) {
    return CannotBe(text, column) + std::string(zve::faultOfDate(text, type, picture));
}

std::string MustHaveValue(const std::string& column) {
    return column + " must have a value.";
}

std::string IsNotAmong(const std::string& text, const std::string& column) {
    return '"' + text + "\" isn't among the values of " + column + '.';
}

std::string MeansSeveral(const std::string& name, const std::string& column) {
    return '"' + name + "\" stands for several values of " + column + ". Choose one from the list.";
}

std::string TakesOnly(int characters, const std::string& column) {
    return column + " takes only " + std::to_string(characters) +
           (characters == 1 ? " character." : " characters.");
}

zve::Value TextThatTellsSigns(const zve::Rows& rows, int column, const zve::EditMask& mask) {
    for (const zve::Buffer buffer : {zve::Buffer::Primary, zve::Buffer::Filtered}) {
        for (long row = 1; row <= rows.count(buffer); ++row) {
            zve::Value text = rows.column(column).value(rows.id(row, buffer));
            if (mask.tellsSigns(text)) return text;
        }
    }
    return {};
}

CellKind CellKindOf(const Report& report, const Item& item, const std::string& format) {
    zve::Type type = report.rows->column(item.column).type();
    if (type == zve::Type::Timestamp || type == zve::Type::Blob || type == zve::Type::None)
        type = zve::Type::String;
    Terms terms = TermsOf(*report.object, item.control());
    // A limit that fits a format without the century leaves room to write it all the same.
    constexpr int kCentury = 2;
    const bool isDay = type == zve::Type::Date || type == zve::Type::DateTime;
    if (isDay && terms.limit > 0) terms.limit += kCentury;
    return {std::move(terms), type, LabelOf(report.object->object, item.name), format, item.codes};
}

std::string CellKind::hasNoRoomFor(const std::string& text) const {
    const bool isNumber =
        zve::isNumeric(type) && !terms.usesCodes && !zve::isNull(zve::writtenValue(text, zve::Type::Decimal));
    if (isNumber) return CannotBe(text, name + ", which has room for " + terms.mask);
    // Without the signs before a time that nobody typed.
    const std::string date = text.substr(0, text.find_last_not_of(" :") + 1);
    const bool isDay = type == zve::Type::Date || type == zve::Type::DateTime;
    if (isDay && zve::isShortDate(date.substr(0, date.find(' '))))
        return CannotBe(date, name) + std::string(zve::kNeedsWholeYear);
    const bool isAtFault = !zve::faultOfDate(date, type, terms.mask).empty();
    return CannotBe(isAtFault ? date : text, name, type, terms.mask);
}

std::string CellKind::outOfRange(const zve::Value& value) const {
    if (!terms.spins || terms.usesCodes) return {};
    const auto range = zve::readSpinRange(terms.spinRange, zve::maskKindOf(type));
    if (!range || range->holds(value)) return {};
    const bool isLess = zve::compare(value, range->least) == std::strong_ordering::less;
    return name + (isLess ? " must be at least " : " must be at most ") +
           zve::displayText(isLess ? range->least : range->most) + ".";
}

Typed CellKind::read(const zve::Code& code) const {
    constexpr std::string_view kNull = "null!";
    const std::string& data = code.stored();
    if (data == kNull) return {};
    zve::Value value = valueOf(data);
    if (zve::isNull(value) && !data.empty()) return {{}, CannotBe(data, name)};
    return {std::move(value), {}};
}

zve::Value CellKind::valueOf(const std::string& plain) const {
    zve::Column column(type);  // reads it as the object's own column does
    column.append(zve::Value(plain));
    return column.value(0);
}

bool CellKind::isUnclear(const std::string& name) const {
    return terms.partsNamesakes && codes && zve::isNameOfSeveral(codes->entries(), name);
}

int CellKind::room() const {
    int room = terms.limit;
    if (room > 0 && terms.usesCodes && codes)
        for (const zve::Code& code : codes->entries())
            room = std::max(room, static_cast<int>(zve::length(code.display)));
    return room;
}

const std::string& CellKind::picture() const {
    return terms.format.empty() ? format : terms.format;
}

std::string CellKind::textOf(const zve::Value& value) const {
    if (codes && (terms.usesCodes || terms.isChoice())) {
        constexpr const char* kStates[] = {"checked", "not checked", "neither"};
        const int code = codes->find(value);
        if (code >= 0 && terms.style & kCheckBoxStyle) return kStates[std::min(code, 2)];
        if (code >= 0) return codes->entries()[static_cast<std::size_t>(code)].display;
    }
    if (zve::isNull(value)) return {};
    if (type == zve::Type::String) return zve::displayText(value);
    for (std::string text : {zve::show(value, picture(), type).text, zve::show(value, format, type).text})
        if (!text.empty() && zve::SameValue()(zve::writtenValue(text, type, picture()), value)) return text;
    // With the year in front a date is read in one way only.
    return zve::isNumeric(type) ? zve::displayText(value) : zve::plainText(value);
}

// Where any text is a value, "Hall" beside "Häll" is one, unless that stands for a code.
std::string CellKind::withAccents(std::span<const zve::Code> entries, const std::string& typed,
                                  const zve::Value& own) const {
    std::string called = zve::withAccentsOf(entries, typed);
    const bool isOwn = !terms.onlyCodes && !zve::isNull(own);
    const zve::Code* const code = isOwn ? zve::codeShownAs(entries, called) : nullptr;
    return code && code->stored() == code->display ? typed : called;
}

std::optional<Typed> CellKind::entryCalled(const std::string& text) const {
    const zve::Code* const code = zve::codeShownAs(codes->entries(), text);
    if (code && !isUnclear(text)) return read(*code);
    if (code && !text.empty()) return Typed{{}, MeansSeveral(text, name)};
    return std::nullopt;
}

Typed CellKind::read(const std::string& text) const {
    if (text.empty() && terms.required) return {{}, MustHaveValue(name)};
    if (text.empty() && (type != zve::Type::String || terms.emptyIsNull || terms.onlyCodes)) return {};
    if (terms.usesCodes && codes) {
        const std::string called = zve::asInList(codes->entries(), text);
        if (auto entry = entryCalled(called)) return *std::move(entry);
        if (zve::isUnknownNumber(codes->entries(), called)) return {{}, IsNotAmong(text, name)};
        // Who knows the codes by heart types them.
        const int known = codes->find(zve::writtenValue(text, type, picture()));
        if (known >= 0) return read(codes->entries()[static_cast<std::size_t>(known)]);
        const zve::Value own = zve::writtenValue(text, type, picture());
        if (auto entry = entryCalled(withAccents(codes->entries(), text, own))) return *std::move(entry);
    }
    if (terms.onlyCodes) return {{}, IsNotAmong(text, name)};
    if (terms.limit > 0 && zve::length(text) > terms.limit && room() > terms.limit)
        return {{}, TakesOnly(terms.limit, name)};
    zve::Value value = zve::writtenValue(text, type, picture());
    if (zve::isNull(value) && takesLengths && type == zve::Type::Time) value = zve::writtenLength(text);
    if (zve::isNull(value)) return {{}, CannotBe(text, name, type, picture())};
    return {std::move(value), {}};
}

}  // namespace control
