#include "engine/format/date_order.h"

#include <algorithm>
#include <array>

#include "ascii/ascii.h"
#include "engine/format/calendar.h"
#include "engine/format/date_picture.h"
#include "engine/format/display_format.h"

namespace zve {
namespace {

constexpr std::size_t kParts = 3;

// What can be seen of a date without reading it, as far as it goes.
struct Shape {
    std::array<std::size_t, kParts> digits{};
    std::size_t named = kParts;  // the part that is a name
    int first = 0;
    char sign = '\0';  // behind the first part

    bool isNamed() const { return named < kParts; }
};

Shape shapeOf(std::string_view date) {
    constexpr std::string_view kSigns = " -/.,";
    const auto isSign = [&](char c) { return kSigns.find(c) != kSigns.npos; };
    const auto isNeither = [&](char c) { return !isSign(c) && !ascii::isDigit(c); };
    Shape shape;
    date = ascii::trimmed(date);
    for (std::size_t part = 0; part < kParts && !date.empty(); ++part) {
        const bool isName = isNeither(date.front());
        const auto end = isName ? std::ranges::find_if_not(date, isNeither)
                                : std::ranges::find_if_not(date, ascii::isDigit);
        const auto length = static_cast<std::size_t>(end - date.begin());
        (isName ? shape.named : shape.digits[part]) = isName ? part : length;
        if (part == 0 && length <= 2 && !isName)
            shape.first = std::atoi(std::string(date, 0, length).c_str());
        date.remove_prefix(length);
        if (part == 0 && !date.empty() && isSign(date.front())) shape.sign = date.front();
        date.remove_prefix(std::min(date.find_first_not_of(kSigns), date.size()));
    }
    return shape;
}

// How a picture or a country writes dates.
struct Way {
    std::string order;
    char sign = '\0';
    bool isShort = false;   // the year has two digits
    bool hasNames = false;  // of the months

    bool hasYearFirst() const { return order.starts_with('y'); }
};

Way wayIn(const std::string& picture) {
    using Field = DatePicture::Field;
    Way way;
    const auto& tokens = readPicture(picture).tokens();
    for (auto token = tokens.begin(); token != tokens.end(); ++token) {
        const bool isDay = token->field == Field::Day && token->length <= 2;  // longer ones name the weekday
        const char letter = isDay                          ? 'd'
                            : token->field == Field::Month ? 'm'
                            : token->field == Field::Year  ? 'y'
                                                           : '\0';
        if (!letter || way.order.find(letter) != way.order.npos) continue;
        const auto next = std::next(token);
        if (way.order.empty() && next != tokens.end() && !next->text.empty()) way.sign = next->text.front();
        if (letter == 'y') way.isShort = token->length <= 2;
        if (letter == 'm') way.hasNames = token->length > 2;
        way.order += letter;
    }
    if (way.order == "dm" || way.order == "md") way.order += 'y';
    return way.order.size() == kParts ? way : Way();
}

Way shownWay(std::string_view picture) {
    return picture.empty() ? Way() : wayIn(editablePicture(picture, Type::DateTime).value_or(""));
}

Way ownWay() {
    Way own = wayIn(formatSettings().shortDate);
    return own.order.empty() ? Way{"mdy", '/'} : own;
}

// "5/12/26" begins with a year nowhere.
bool mayBeginWithYear(const Shape& date) {
    return !date.isNamed() && date.digits[0] == 2 && date.digits[2] <= 2;
}

// The sign of machines parts such dates in all countries that write the year first.
bool isPartedAsIn(const Way& yearFirst, const Shape& date) {
    return date.sign == yearFirst.sign || date.sign == '-';
}

// "31/12/26" is rather the end of 2026 than a day in 2031, also where the year usually comes first.
bool isYetToCome(int shortYear) {
    return shortYear > currentDateTime().date.year % 100;
}

// With points the day is first, wherever nobody is used to something else.
DateOrders ordersIn(const Way& own, const Shape& date) {
    const bool hasPoints = date.sign == '.' && own.sign != '.';
    if (!own.hasYearFirst()) return {{hasPoints ? "dmy" : own.order}};
    const bool isOwn = mayBeginWithYear(date) && isPartedAsIn(own, date);
    if (isOwn && (own.isShort || !isYetToCome(date.first))) return {{own.order}};
    if (date.sign == '.' && !isOwn) return {{"dmy"}};
    return mayBeginWithYear(date) ? DateOrders{{own.order, "mdy", "dmy"}} : DateOrders();
}

// "12-05-26" is the 5th of December to many who see "2026-12-05" in the column.
DateOrders ordersBehindYear(const Way& shown, const Way& own, const Shape& date) {
    const bool isAsShown = date.sign == shown.sign;
    if (shown.isShort && isAsShown && mayBeginWithYear(date)) return {{shown.order}};
    const DateOrders usual = ordersIn(own, date);
    if (own.hasYearFirst() || !mayBeginWithYear(date) || (date.sign == '.' && !isAsShown)) return usual;
    const std::string &first = usual.all.front(), other = first == "mdy" ? "dmy" : "mdy";
    if (shown.isShort || isAsShown) return {{shown.order, first, other}, true};
    return date.sign == '-' ? DateOrders{{first, shown.order, other}, true} : usual;
}

// The month is next, but for a column that shows "2026/05/12" for the 5th of December. Programs all mean the
// same by "2026-12-05".
std::string orderBehindWholeYear(const Shape& date, const Way& shown) {
    if (date.isNamed()) return date.named == 2 ? "ydm" : "ymd";
    return date.sign == shown.sign && date.sign != '-' && shown.hasYearFirst() ? shown.order : "ymd";
}

DateOrders ordersOf(const Shape& date, const Way& shown) {
    if (date.digits[0] > 2) return {{orderBehindWholeYear(date, shown)}};
    if (date.isNamed()) {
        const bool isAsShown = shown.isShort && shown.hasYearFirst() && date.named == 1;
        return {{isAsShown ? shown.order : date.named == 0 ? "mdy" : "dmy"}};
    }
    const Way own = ownWay();
    if (shown.order.empty()) return ordersIn(own, date);
    if (shown.hasYearFirst()) return ordersBehindYear(shown, own, date);
    if (date.sign == '.' && shown.sign != '.') return ordersIn(own, date);
    // Who sees "31 Dec 2026" may still write "12/31/2026".
    if (shown.hasNames && !own.hasYearFirst()) return {{shown.order, own.order}};
    const bool mayBeOwn =
        own.hasYearFirst() && date.sign != shown.sign && mayBeginWithYear(date) && isPartedAsIn(own, date);
    if (!mayBeOwn) return {{shown.order}};
    return {{shown.order, own.order, shown.order == "mdy" ? "dmy" : "mdy"}, true};
}

bool mayBegin(const std::string& order, int first) {
    return order[0] == 'y' || (first > 0 && first <= (order[0] == 'm' ? 12 : 31));
}

}  // namespace

DateOrders ordersOf(std::string_view date, std::string_view picture) {
    return ordersOf(shapeOf(date), shownWay(picture));
}

bool mayLeaveOrderOf(std::string_view picture, std::string_view begun) {
    const Shape date = shapeOf(begun);
    const Way shown = shownWay(picture);
    if (shown.order.empty() || shown.hasNames || !date.sign || date.digits[0] > 2) return false;
    std::vector<std::string> orders = ordersOf(date, shown).all;
    std::erase_if(orders, [&](const std::string& order) { return !mayBegin(order, date.first); });
    return orders != std::vector{shown.order};
}

std::string pictureInOrder(std::string_view order, std::string_view date) {
    const char sign = shapeOf(date).sign;
    std::string picture;
    for (const char letter : order) {
        if (!picture.empty()) picture += sign ? sign : '/';
        picture.append(2, letter);
    }
    return picture;
}

}  // namespace zve
