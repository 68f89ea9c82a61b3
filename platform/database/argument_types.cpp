#include "database/argument_types.h"

#include <algorithm>
#include <ranges>

#include "database/sql_text.h"

namespace {

constexpr int kNone = -1;

bool IsSign(std::string_view word) {
    return kxdbIsOneOf(word, {"=", "<", ">", "!"});
}
bool IsComparison(std::string_view word) {
    return IsSign(word) || kxdbIsOneOf(word, {"in", "between"});
}
// No side of a comparison goes beyond these.
bool IsBoundary(std::string_view word) {
    return kxdbIsOneOf(
        word, {"and",  "or",     "not",    "where",     "on",   "having", "select", "when",  "then",  "else",
               "from", "by",     "limit",  "offset",    "like", "ilike",  "group",  "order", "union", "is",
               "join", "escape", "except", "intersect", "left", "right",  "full",   "inner", "cross", ";"});
}
bool Merges(std::string_view word) {
    return kxdbIsOneOf(word, {"union", "except", "intersect"});
}

// The places of a statement's words. A step of -1 leads to the left, one of 1 to the right.
class Comparisons {
  public:
    Comparisons(std::string_view sql, KX_DBDIALECT dialect)
        : sql_(sql), dialect_(dialect), words_(kxdbWords(sql, dialect)), partners_(words_.size(), kNone) {
        std::vector<int> open;
        for (int i = 0; has(i); ++i) {
            if (word(i) == "(") open.push_back(i);
            if (word(i) != ")" || open.empty()) continue;
            partners_[static_cast<std::size_t>(i)] = open.back();
            partners_[static_cast<std::size_t>(open.back())] = i;
            open.pop_back();
        }
    }

    KX_COMPARED with(std::string_view argument) const {
        const int begin = placeOf(argument.data()), end = placeOf(argument.data() + argument.size());
        for (const int step : {-1, 1}) {
            const int found = findComparison(step < 0 ? begin : end - 1, step);
            if (found == kNone) continue;
            if (IsRowCount(word(found))) return {{"SELECT 1"}};
            const std::string_view side = sideOf(found, step);
            const bool isList = step < 0 && kxdbIsSameWord(word(found), "in") && isAlone(begin, end);
            if (!side.empty() && kxdbArguments(side, dialect_).empty()) return {readsOf(side, begin), isList};
        }
        return {};
    }

    // Empty where times don't count.
    std::string_view byTimesWith(std::string_view argument) const {
        const int begin = placeOf(argument.data()), end = placeOf(argument.data() + argument.size());
        for (const int step : {-1, 1}) {
            const int found = findComparison(step < 0 ? begin : end - 1, step);
            if (found == kNone || IsRowCount(word(found))) continue;
            const bool isFirstOfTwo = kxdbIsSameWord(word(found), "between") &&
                                      std::none_of(words_.begin() + found, words_.begin() + begin,
                                                   [](auto each) { return kxdbIsSameWord(each, "and"); });
            const std::string sign = signAt(found, step);
            const bool isFromMidnight = step < 0 ? sign == "<" || sign == ">=" : sign == ">" || sign == "<=";
            const bool isMeant = !isFirstOfTwo && !isFromMidnight && isItself(begin, end, found);
            return isMeant ? sideOf(found, step) : std::string_view();
        }
        return {};
    }

  private:
    int placeOf(const char* position) const {
        const auto found =
            std::ranges::find_if(words_, [&](std::string_view each) { return each.data() >= position; });
        return static_cast<int>(found - words_.begin());
    }
    // Where both of its words stand, or the one.
    std::string signAt(int near, int step) const {
        if (!has(near + step) || !IsSign(word(near + step))) return std::string(word(near));
        return std::string(word(std::min(near, near + step))) +
               std::string(word(std::max(near, near + step)));
    }

    // Not a part of something else, as in "date(:x, '+1 day')" and ":x || ' 23:59:59'".
    bool isItself(int begin, int end, int comparison) const {
        const auto isEdge = [this](int place) {
            return !has(place) || IsBoundary(word(place)) || IsComparison(word(place)) ||
                   kxdbIsOneOf(word(place), {"(", ")", ","});
        };
        const auto isCallAround = [&](int open) {
            const int close = partners_[static_cast<std::size_t>(open)];
            const bool isAround =
                word(open) == "(" && close >= end && (open > comparison || close < comparison);
            return isAround && !isEdge(open - 1);
        };
        const auto before = std::views::iota(0, begin);
        return isEdge(begin - 1) && isEdge(end) && std::ranges::none_of(before, isCallAround);
    }

    static bool IsRowCount(std::string_view word) { return kxdbIsOneOf(word, {"limit", "offset"}); }

    bool has(int place) const { return place >= 0 && place < static_cast<int>(words_.size()); }
    std::string_view word(int place) const { return words_[static_cast<std::size_t>(place)]; }
    // The next place; the far end of brackets that begin there.
    int next(int place, int step) const {
        place += step;
        const bool begins = has(place) && word(place) == (step < 0 ? ")" : "(");
        return begins ? partners_[static_cast<std::size_t>(place)] : place;
    }
    std::string_view covered(int first, int last) const {
        const char* const end = word(last).data() + word(last).size();
        return {word(first).data(), static_cast<std::size_t>(end - word(first).data())};
    }

    // Also out of the brackets that the argument stands in.
    int findComparison(int place, int step) const {
        for (place = next(place, step); has(place); place = next(place, step)) {
            if (IsComparison(word(place)) || (step < 0 && IsRowCount(word(place)))) return place;
            if (step < 0 && kxdbIsSameWord(word(place), "and")) return betweenBefore(place);
            if (IsBoundary(word(place))) break;
        }
        return kNone;
    }
    // The one that an AND belongs to.
    int betweenBefore(int place) const {
        for (place = next(place, -1); has(place) && !IsBoundary(word(place)); place = next(place, -1))
            if (kxdbIsSameWord(word(place), "between")) return place;
        return kNone;
    }

    // The other side of a comparison.
    std::string_view sideOf(int comparison, int step) const {
        int near = comparison + step;
        while (has(near) && (IsSign(word(near)) || kxdbIsSameWord(word(near), "not"))) near += step;
        int far = kNone;
        const auto isEnd = [&](std::string_view each) {
            return each == (step < 0 ? "(" : ")") || each == "," || IsBoundary(each) || IsComparison(each);
        };
        for (int place = near; has(place) && !isEnd(word(place)); place += step) {
            place = next(place - step, step);
            if (place == kNone) return {};  // a bracket is still open
            far = place;
        }
        return far == kNone ? std::string_view() : covered(std::min(near, far), std::max(near, far));
    }

    bool isAlone(int begin, int end) const {
        return kxdbIsSameWord(word(begin - 1), "in") ||
               (word(begin - 1) == "(" && has(end) && word(end) == ")");
    }

    // The SELECTs around the place, the innermost one first.
    std::vector<std::string> readsOf(std::string_view side, int place) const {
        const std::string_view tables = kxdbSplitSelect(sql_, dialect_).value_or(KX_DBSELECT{}).with;
        std::vector<std::string> reads;
        for (int begin = place; begin >= 0; --begin) {
            if (!kxdbIsSameWord(word(begin), "select") || endOfRead(begin) < place) continue;
            const std::string_view from =
                kxdbSplitSelect(covered(begin, endOfRead(begin)), dialect_).value_or(KX_DBSELECT{}).from;
            const std::string read = std::string(tables) + "SELECT " + std::string(side) +
                                     (from.empty() ? "" : " FROM " + std::string(from));
            reads.push_back(kxdbReplaceArguments(read, dialect_, [](std::string_view) { return "NULL"; }));
        }
        return reads;
    }
    // Its last word: what follows is a closing bracket or a UNION.
    int endOfRead(int select) const {
        int last = select;
        for (int place = next(select, 1); has(place) && !Merges(word(place)); place = next(place, 1)) {
            if (word(place) == ")" && partners_[static_cast<std::size_t>(place)] < select) break;
            last = place;
        }
        return last;
    }

    std::string_view sql_;
    KX_DBDIALECT dialect_;
    std::vector<std::string_view> words_;
    std::vector<int> partners_;
};

}  // namespace

KX_COMPARED kxdbComparedWith(std::string_view sql, std::string_view argument, KX_DBDIALECT dialect) {
    const Comparisons comparisons(sql, dialect);
    for (const std::string_view place : kxdbArguments(sql, dialect)) {
        if (!kxdbIsSameWord(place, argument)) continue;
        KX_COMPARED compared = comparisons.with(place);
        if (!compared.reads.empty()) return compared;
    }
    return {};
}

std::vector<std::string> kxdbComparedByTimes(std::string_view sql, std::string_view argument,
                                             KX_DBDIALECT dialect) {
    const Comparisons comparisons(sql, dialect);
    std::vector<std::string> sides;
    for (const std::string_view place : kxdbArguments(sql, dialect))
        if (kxdbIsSameWord(place, argument))
            if (const std::string_view side = comparisons.byTimesWith(place); !side.empty())
                sides.emplace_back(side);
    return sides;
}
