#include "newobject/column.h"

#include <algorithm>

#include "engine/object/column_type.h"
#include "engine/object/model.h"
#include "engine/property/letter_case.h"
#include "engine/source/written_order.h"

namespace newobject {

bool IsNumber(const Column& column) {
    return zve::isNumeric(column.type);
}

bool IsFloating(const Column& column) {
    return column.type == zve::Type::Number || column.type == zve::Type::Real;
}

bool IsText(const Column& column) {
    return column.type == zve::Type::String;
}

bool IsLong(const Column& column) {
    constexpr std::uint32_t kMostInOneLine = 120;
    return IsText(column) && (column.size == 0 || column.size > kMostInOneLine);
}

std::string TypeOf(const Column& column) {
    switch (column.type) {
        case zve::Type::Number:
            return "number";
        case zve::Type::DateTime:
            return "datetime";
        case zve::Type::Date:
            return "date";
        case zve::Type::Time:
            return "time";
        case zve::Type::Timestamp:
            return "timestamp";
        case zve::Type::Decimal:
            return "decimal(" + std::to_string(column.decimals + column.moreDecimals) + ")";
        case zve::Type::Real:
            return "real";
        case zve::Type::Long:
            return "long";
        case zve::Type::UnsignedLong:
            return "ulong";
        default:
            return "char(" + std::to_string(column.size ? column.size : zve::kAnyLength) + ")";
    }
}

std::string FormatOf(const Column& column) {
    switch (column.type) {
        case zve::Type::Date:
            return "[shortdate]";
        case zve::Type::Time:
            return "[time]";
        case zve::Type::DateTime:
        case zve::Type::Timestamp:
            return "[shortdate] [time]";
        case zve::Type::Decimal: {
            const char digit = column.decimals > kDbMostDecimals ? '#' : '0';
            // Whole numbers are often keys, however wide they are.
            if (!column.decimals) return "[general]";
            return "#,##0." + std::string(static_cast<std::size_t>(column.decimals), digit) +
                   std::string(static_cast<std::size_t>(column.moreDecimals), '#');
        }
        default:
            return "[general]";
    }
}

void SetEntry(zve::Element& field, const Column& column, bool isTall) {
    const std::string format(field.value("format"));
    if (!IsText(column) && !IsNumber(column) && format == FormatOf(column)) {
        field.set("editmask.mask", format);
        return;
    }
    field.set("edit.limit", std::to_string(column.size));
    if (column.type == zve::Type::Decimal) field.set("edit.format", format);
    // People add to long texts: a click that selects one would let the next letter replace it.
    if (isTall && IsText(column)) {
        field.set("edit.autovscroll", "yes");
        field.set("edit.vscrollbar", "yes");
    } else {
        field.set("edit.autoselect", "yes");
        field.set("edit.autohscroll", "yes");
    }
}

// What a database only knows as numbers are amounts as a rule.
bool IsAmount(const Column& column) {
    const bool isFraction = column.type == zve::Type::Decimal || column.type == zve::Type::Number ||
                            column.type == zve::Type::Real;
    return isFraction && !column.isKey;
}

// A stored price or rate is that of one piece. What a SELECT reckons and calls so may be anything.
bool IsTotalled(const Column& column) {
    constexpr std::string_view kOfOnePiece[] = {"price", "preis", "rate", "percent", "percentage"};
    const std::string name = zve::lowerCase(column.dbName);
    const bool isStored =
        name.find('.') != std::string::npos && name.find_first_of("*/+-(") == std::string::npos;
    const bool isOfOnePiece =
        isStored && name.find("total") == std::string::npos &&
        std::ranges::any_of(kOfOnePiece, [&](std::string_view word) { return name.ends_with(word); });
    return IsAmount(column) && !isOfOnePiece;
}

// Two decimals are money's, and what is reckoned from prices and rates has more than anybody wants. A value
// that was measured and stored may have none but zeros there.
std::string SumFormatOf(const Column& column) {
    if (!IsFloating(column)) return FormatOf(column);
    return column.table.empty() ? "#,##0.00" : "#,##0.00##########";
}

}  // namespace newobject

bool zveTypeInto(zve::Element& field, const ZVE_NEWCOLUMN& column, bool isTall) {
    const auto isOfEntry = [](const zve::Attribute& attribute) {
        constexpr std::string_view kStyles[] = {"edit.",     "editmask.",     "ddlb.",
                                                "checkbox.", "radiobuttons.", "ddzv."};
        return std::ranges::any_of(
            kStyles, [&](std::string_view style) { return attribute.name().starts_with(style); });
    };
    zve::Element toRead(zve::Section::COLUMN);
    toRead.set("edit.displayonly", "yes");
    const auto isChosen = [&](const zve::Attribute& attribute) {
        return isOfEntry(attribute) && attribute.value != toRead.value(attribute.property);
    };
    if (field.number("tabsequence") != 0 || !field.flag("edit.displayonly") ||
        std::ranges::any_of(field.attributes, isChosen))
        return false;
    std::erase_if(field.attributes, isOfEntry);
    newobject::Column typed = newobject::ColumnsOf({&column, 1}).front();
    if (typed.size >= zve::kAnyLength) typed.size = 0;
    newobject::SetEntry(field, typed, isTall);
    zve::addUsualAttributes(field);
    return true;
}
