#include "engine/access/answer.h"

#include <algorithm>

#include "engine/engine.h"

namespace {

template <class Is>
bool HasRow(zve::PropertyId property, const Is& is) {
    return std::ranges::any_of(zve::propertyRows(), [&](const zve::PropertyRow& row) {
        return is(row) && row.name == zve::nameOf(property);
    });
}
bool MayBeComputed(zve::PropertyId property) {
    return HasRow(property, [](const zve::PropertyRow& row) { return row.takesExpression; });
}
bool IsRange(zve::PropertyId property) {
    return HasRow(property, [](const zve::PropertyRow& row) { return row.kind == zve::ValueKind::RANGE; });
}

}  // namespace

std::optional<zve::Answer> zve::readAnswer(PropertyId property, const std::string& answer) {
    if (answer == "!") return std::nullopt;
    if (answer.empty() || answer == "?") return Answer{};
    if (IsRange(property)) return Answer{zveUnescapeText(answer)};
    // A text of any other property may begin with a quote of its own.
    if (answer[0] != '"' || !MayBeComputed(property)) return Answer{answer};
    const std::size_t end = std::max<std::size_t>(answer.rfind('"'), 1);
    const std::size_t tab = answer.find('\t');
    if (tab > end) return Answer{answer.substr(1, end - 1)};
    return Answer{zveUnescapeText(answer.substr(1, tab - 1)), answer.substr(tab + 1, end - tab - 1)};
}

std::string zve::assignment(std::string_view path, const Answer& answer) {
    std::string text(path);
    text += "=\"" + zveEscapeText(answer.value);
    if (!answer.expression.empty()) text += "~t" + zveEscapeText(answer.expression);
    return text + '"';
}
