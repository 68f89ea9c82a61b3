#include "newobject/column_widths.h"

#include <algorithm>
#include <functional>

#include "engine/format/display_format.h"

namespace newobject {
namespace {

constexpr int kLeastCharacters = 12;

// Broken at the blank that leaves the longer line shortest.
std::string InTwoLines(const std::string& label) {
    std::size_t best = std::string::npos;
    const auto longer = [&](std::size_t at) { return std::max(at, label.size() - at - 1); };
    for (std::size_t at = label.find(' '); at != std::string::npos; at = label.find(' ', at + 1))
        if (best == std::string::npos || longer(at) < longer(best)) best = at;
    return best == std::string::npos ? label : label.substr(0, best) + "\r\n" + label.substr(best + 1);
}

std::vector<Stand> PlaceWith(const Draft& draft, const std::vector<std::size_t>& columns,
                             const Spread& spread, const std::function<int(const Column&)>& widthOf) {
    constexpr int kWorthBreaking = 14;
    std::vector<Stand> stands;
    int x = spread.margin;
    for (const std::size_t number : columns) {
        const Column& column = draft.columns()[number];
        const int values = widthOf(column);
        std::string label = column.label;
        if (draft.boldTexts().width(label) + kSlack > values + kWorthBreaking) label = InTwoLines(label);
        const int width = std::max(values, draft.boldTexts().width(label) + kSlack);
        stands.push_back({number, x, width, std::move(label)});
        x += width + spread.gap;
    }
    return stands;
}

// Each by a pixel, but for those that need no more. Labels keep their lines: one that became a single line
// again would take the room of several texts. Answers whether there was one to widen.
bool WidenTexts(const Draft& draft, std::vector<Stand>& stands) {
    int added = 0;
    for (Stand& stand : stands) {
        const Column& column = draft.columns()[stand.column];
        const bool needsMore = IsText(column) && stand.width < draft.wholeWidth(column);
        stand.x += added;
        stand.width += needsMore;
        added += needsMore;
    }
    return added > 0;
}

// As long as the column's type has them, where that is known.
zve::Value LongValueOf(const Column& column) {
    constexpr zve::Date kDay{2000, 12, 28};
    constexpr zve::Time kTime{22, 58, 58, 0};
    switch (column.type) {
        case zve::Type::Date:
            return kDay;
        case zve::Type::Time:
            return kTime;
        case zve::Type::DateTime:
        case zve::Type::Timestamp:
            return zve::DateTime{kDay, kTime};
        case zve::Type::Long:
        case zve::Type::UnsignedLong:
            return std::int64_t{-2'000'000'000};
        case zve::Type::Number:
        case zve::Type::Real:
            return -1.23456789012345e+308;
        case zve::Type::Decimal:
            break;
        default:
            return std::int64_t{-10'000'000'000};
    }
    constexpr std::uint32_t kUsualDigits = 10, kMostDigits = 18, kMillion = 7, kArticleNumber = 13;
    zve::Decimal number{-1, static_cast<std::uint8_t>(std::clamp(column.decimals, 0, 6))};
    const std::uint32_t usual =
        number.scale ? std::max(kUsualDigits, kMillion + number.scale) : kArticleNumber;
    const std::uint32_t digits = std::min(column.digits ? column.digits : usual, kMostDigits);
    for (std::uint32_t i = 1; i < std::max<std::uint32_t>(digits, number.scale + 1U); ++i) number.units *= 10;
    --number.units;  // some formats leave out zeros at the end
    return number;
}

constexpr std::uint32_t kWidestColumn = 60;  // characters

int SizeOf(const Column& column) {
    return static_cast<int>(std::min(column.size, kWidestColumn));
}

// Few values fill a long column.
int UsualCharacters(const Column& column) {
    constexpr int kFull = 12;
    const int size = SizeOf(column);
    if (IsLong(column)) return kWidestText;
    return size <= kFull ? std::max(size, 2) : kFull + (size - kFull) * 2 / 5;
}

// Capital letters are wider than digits.
int AllCharacters(const Column& column) {
    return IsLong(column) ? kWidestText : std::max((SizeOf(column) * 11 + 9) / 10, 2);
}

constexpr int kRoom = 6;

}  // namespace

int Draft::widthOf(const Column& column, int characters) const {
    const int width = IsText(column)
                          ? values_.digits(characters)
                          : values_.width(zve::show(LongValueOf(column), FormatOf(column), column.type).text);
    return width + kRoom;
}

int Draft::sumWidth(const Column& column) const {
    constexpr double kLongSum = -10'000'000'000.1234;  // all its digits
    if (!IsFloating(column)) return usualWidth(column);
    return values_.width(zve::show(kLongSum, SumFormatOf(column), column.type).text) + kRoom;
}

int Draft::plainNumberWidth() const {
    return values_.width("-10000000000.1234") + kRoom;
}

int Draft::usualWidth(const Column& column, int mostCharacters) const {
    return widthOf(column, std::min(UsualCharacters(column), mostCharacters));
}

int Draft::wholeWidth(const Column& column, int mostCharacters) const {
    return widthOf(column, std::min(AllCharacters(column), mostCharacters));
}

int Draft::widthOfAll(const Column& column) const {
    constexpr std::uint32_t kAny = 10000;
    return values_.width(std::string(column.size ? std::min(column.size, kAny) : kAny, 'W'));
}

int RightOf(const std::vector<Stand>& stands) {
    return stands.empty() ? 0 : stands.back().x + stands.back().width;
}

std::vector<Stand> PlaceColumns(Draft& draft, const std::vector<std::size_t>& columns, const Spread& spread,
                                int blocks) {
    const auto whole = [&](const std::vector<Stand>& stands) {
        return blocks * (RightOf(stands) - spread.margin + kBlockGap) - kBlockGap + spread.margin;
    };
    const bool fits = spread.fitsPage || draft.isReport() || blocks > 1;
    const auto placed = [&](bool arePlain, const std::function<int(const Column&)>& widthOf) {
        return PlaceWith(draft, columns, spread, [&](const Column& column) {
            const int width = widthOf(column);
            return arePlain && IsFloating(column) ? std::min(width, draft.plainNumberWidth()) : width;
        });
    };
    // Few numbers have an exponent: nobody needs a second sheet for its room.
    const auto fitsOne = [&](bool arePlain) {
        const int texts = fits ? kLeastCharacters : kWidestText;
        return whole(placed(arePlain, [&](const Column& column) {
                   return draft.usualWidth(column, texts);
               })) <= (fits ? kLandscape : kPortrait);
    };
    const bool arePlain = !fitsOne(false) && fitsOne(true);
    const std::vector<Stand> usual =
        placed(arePlain, [&](const Column& column) { return draft.usualWidth(column); });
    if (!fits && whole(usual) > kPortrait) return usual;
    const int page = whole(usual) <= kPortrait ? kPortrait : kLandscape;
    if (page == kLandscape) draft.header().set("print.orientation", "1");
    // Texts share the page alike, but for those that need less, such as account numbers.
    std::vector<Stand> shared;
    for (int share = kWidestText; share >= kLeastCharacters; --share) {
        shared = placed(arePlain, [&](const Column& column) { return draft.wholeWidth(column, share); });
        if (whole(shared) > page) continue;
        for (std::vector<Stand> wider = shared; WidenTexts(draft, wider) && whole(wider) <= page;)
            shared = wider;
        return shared;
    }
    return whole(usual) <= page ? usual : shared;
}

}  // namespace newobject
