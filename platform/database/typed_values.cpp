#include "typed_values.h"

#include "ascii/ascii.h"
#include "database/words.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

using Words = std::vector<std::string_view>;

// What is done with a value, by the words around it.
struct Use {
    bool isAddedTo = false;  // or subtracted, or from
    bool isCounted = false;  // in any way
    bool isMoment = false;
    bool isAskedFor = false;  // "is null"
};

Use UseOf(const Words& words, std::size_t place) {
    const auto word = [&](std::size_t at) { return at < words.size() ? words[at] : std::string_view(); };
    const std::string_view before = word(place - 1), next = word(place + 1);
    const auto isSum = [](std::string_view sign) { return sign == "+" || sign == "-"; };
    const auto isProduct = [](std::string_view sign) { return sign == "*" || sign == "/" || sign == "%"; };
    Use use;
    use.isAskedFor = kxdbIsSameWord(next, "is");
    use.isAddedTo = isSum(before) || isSum(next);
    use.isCounted = use.isAddedTo || isProduct(before) || isProduct(next);
    const bool isPart = kxdbIsSameWord(before, "from") && kxdbIsSameWord(word(place - 4), "extract");
    const bool isBehindName = (before == "," && kxdbIsOneOf(word(place - 4), {"date_part", "date_trunc"})) ||
                              (before == "(" && kxdbIsOneOf(word(place - 2), {"age", "to_char"}));
    const bool isMoved = isSum(next) && kxdbIsSameWord(word(place + 2), "interval");
    const bool isMoving = before == "+" && kxdbIsSameWord(word(place - 3), "interval");
    use.isMoment = isPart || isBehindName || isMoved || isMoving;
    return use;
}

std::string Written(std::string_view sql, KX_DBDIALECT dialect,
                    const std::function<std::string(const Use&)>& typeOf) {
    const Words words = kxdbWords(sql, dialect);
    std::string text;
    std::size_t copied = 0;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (words[i] != "?") continue;
        const std::size_t end = std::size_t(words[i].data() - sql.data()) + 1;
        text.append(sql.substr(copied, end - copied)) += typeOf(UseOf(words, i));
        copied = end;
    }
    return text.append(sql.substr(copied));
}

// "2024-05-31", "13:05:00", "2024-05-31 13:05:00"; null for any other text.
const char* TypeOfMoment(std::string_view text) {
    constexpr std::size_t kDate = 10;
    const auto looksLike = [](std::string_view part, std::string_view form) {
        return part.size() >= form.size() &&
               std::ranges::equal(form, part.substr(0, form.size()),
                                  [](char a, char b) { return a == '0' ? ascii::isDigit(b) : a == b; });
    };
    if (looksLike(text, "0000-00-00")) return text.size() == kDate ? "::date" : "::timestamp";
    return looksLike(text, "00:00:00") ? "::time" : nullptr;
}

std::string TypeOf(const KX_DBVALUE& value, const Use& use) {
    const auto* const real = std::get_if<double>(&value);
    const auto* const whole = std::get_if<std::int64_t>(&value);
    const auto* const text = std::get_if<std::string>(&value);
    if (real && *real != std::floor(*real)) return "::numeric";
    if (whole && (use.isMoment || use.isAddedTo) && *whole == std::int32_t(*whole)) return "::int";
    if (use.isMoment && value == KX_DBVALUE()) return "::timestamp";
    const char* const moment = text && (use.isMoment || use.isAddedTo) ? TypeOfMoment(*text) : nullptr;
    return moment ? moment : std::string();
}

}  // namespace

std::string kxdbWithTypes(std::string_view sql, KX_DBDIALECT dialect, const KX_DBROW& values) {
    std::size_t next = 0;
    return Written(sql, dialect, [&](const Use& use) {
        const KX_DBVALUE value = next < values.size() ? values[next] : KX_DBVALUE();
        ++next;
        return TypeOf(value, use) + (use.isAskedFor ? "::text" : "");
    });
}

std::string kxdbWithTrialTypes(std::string_view sql, KX_DBDIALECT dialect, KX_DBTRIAL counted) {
    return Written(sql, dialect, [&](const Use& use) -> std::string {
        if (use.isAskedFor) return "::text";
        if (use.isMoment) return "::timestamp";
        if (!use.isCounted || counted == KX_DBTRIAL::NONE) return {};
        if (counted == KX_DBTRIAL::DAYS && use.isAddedTo) return "::date";
        return counted == KX_DBTRIAL::WHOLE ? "::int" : "::numeric";
    });
}
