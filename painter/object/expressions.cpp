#include "painter/object/expressions.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "engine/expression/entered_dates.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

bool IsQuoted(std::string_view text) {
    return text.size() >= 2 && (text[0] == '\'' || text[0] == '"') && text.back() == text[0];
}

bool IsValid(PZV_EXPRREQUEST& request, PZV_CHECK check) {
    switch (check) {
        case PZV_CHECK::LIST:
            return zveParseExpressionList(request).has_value();
        case PZV_CHECK::CONDITION:
            return zveParseCondition(request) > 0;
        default:
            return zveParseExpression(request) > 0;
    }
}

// The reason why the entry is wrong.
std::optional<std::string> ReadEntry(const PZV_PAINTER& painter, std::string& entry) {
    const std::size_t equals = entry.find('=');
    const std::string name(ascii::trimmed(std::string_view(entry).substr(0, equals)));
    const std::string_view value = equals == entry.npos
                                       ? std::string_view()
                                       : ascii::trimmed(std::string_view(entry).substr(equals + 1));
    if (!pzvValidateName(painter, name, false) || !IsQuoted(value))
        return pzvFormatFromId(texts::kInvalidExpression, {name});
    std::string expression(value.substr(1, value.size() - 2));
    if (ascii::trimmed(expression).empty()) return std::nullopt;
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    if (!pzvReadExpression(request, expression)) return pzvFormatFromId(texts::kInvalidExpression, {name});
    if (request.resultType != int(zve::Type::String))
        return pzvFormatFromId(texts::kExpressionIsNoText, {name});
    entry.replace(static_cast<std::size_t>(value.data() + 1 - entry.data()), value.size() - 2, expression);
    return std::nullopt;
}

}  // namespace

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

bool pzvReadExpression(PZV_EXPRREQUEST& request, std::string& text, PZV_CHECK check) {
    request.text = text;
    if (!IsValid(request, check)) return false;
    std::optional<std::string> own = zveWithOwnMoments(request);
    if (own) text = std::move(*own);
    return own.has_value();
}

bool pzvReadTextExpression(const PZV_PAINTER& painter, std::string& text) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    return pzvReadExpression(request, text) && request.resultType == int(zve::Type::String);
}

std::optional<std::string> pzvReadNamedExpressionList(const PZV_PAINTER& painter, std::string& list) {
    std::size_t begin = 0;
    while (!ascii::trimmed(std::string_view(list).substr(begin)).empty()) {
        const std::size_t length = std::min(list.find('|', begin), list.size()) - begin;
        std::string entry = list.substr(begin, length);
        if (auto reason = ReadEntry(painter, entry)) return reason;
        list.replace(begin, length, entry);
        begin = std::min(begin + entry.size() + 1, list.size());
    }
    return std::nullopt;
}
