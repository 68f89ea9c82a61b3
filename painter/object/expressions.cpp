#include "painter/object/expressions.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

bool IsQuoted(std::string_view text) {
    return text.size() >= 2 && (text[0] == '\'' || text[0] == '"') && text.back() == text[0];
}

// The reason why the entry is wrong.
std::optional<std::string> CheckEntry(const PZV_PAINTER& painter, std::string_view entry) {
    const std::size_t equals = entry.find('=');
    const std::string name(ascii::trimmed(entry.substr(0, equals)));
    const std::string_view value =
        equals == std::string_view::npos ? std::string_view() : ascii::trimmed(entry.substr(equals + 1));
    if (!pzvValidateName(painter, name, false) || !IsQuoted(value))
        return pzvFormatFromId(texts::kInvalidExpression, {name});
    const std::string_view expression = value.substr(1, value.size() - 2);
    if (ascii::trimmed(expression).empty()) return std::nullopt;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = expression;
    if (!zveParseExpression(request)) return pzvFormatFromId(texts::kInvalidExpression, {name});
    if (request.resultType != int(zve::Type::String))
        return pzvFormatFromId(texts::kExpressionIsNoText, {name});
    return std::nullopt;
}

}  // namespace

std::optional<std::string> pzvCheckNamedExpressionList(const PZV_PAINTER& painter, std::string_view list) {
    while (!ascii::trimmed(list).empty()) {
        const std::size_t end = std::min(list.find('|'), list.size());
        if (auto reason = CheckEntry(painter, list.substr(0, end))) return reason;
        list.remove_prefix(std::min(end + 1, list.size()));
    }
    return std::nullopt;
}

bool pzvIsCommentedOut(std::string_view text) {
    return text.empty() || (text.size() >= 5 && text.starts_with("/*") && text.ends_with("*/"));
}

PZV_EXPRREQUEST pzvNewExpressionRequest(const PZV_PAINTER& painter) {
    PZV_EXPRREQUEST request;
    request.names = &painter.names;
    if (!painter.object) return request;
    request.arguments = &painter.object->table.arguments;
    request.groupCount = static_cast<std::uint16_t>(painter.object->groups.size());
    for (const PZV_TABLECOLUMN& column : painter.object->table.columns) {
        // An expression may call a column by its number, and large objects have one too.
        request.columns.resize(static_cast<std::size_t>(column.number - 1));
        request.columns.push_back(
            {column.type, pzvBeginsName(column.name) ? column.name : "", column.length});
    }
    return request;
}

int pzvExpressionType(const PZV_PAINTER& painter, std::string_view expression) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    request.text = expression;
    return zveParseExpression(request) ? request.resultType : 0;
}

bool pzvIsTextExpression(const PZV_PAINTER& painter, std::string_view expression) {
    return pzvExpressionType(painter, expression) == int(zve::Type::String);
}
