#include "painter/object/modify.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"

namespace {

// What a template asks the person to replace: from "#" on, or all that stands between its parentheses.
struct Placeholder {
    std::size_t begin = 0;
    std::size_t length = 0;
};
Placeholder PlaceholderOf(std::string_view text) {
    const std::size_t mark = text.find('#');
    // "#3" is a column.
    const bool isColumn = text.find_first_of("0123456789", mark) == mark + 1;
    if (mark != std::string_view::npos && !isColumn) {
        for (const char end : {' ', ',', ')'})
            if (const std::size_t found = text.find(end, mark); found != std::string_view::npos)
                return {mark, found - mark};
        return {};
    }
    const std::size_t open = text.find('(');
    const std::size_t close = text.find(')');
    if (open == std::string_view::npos || close == std::string_view::npos || close < open) return {};
    return {open + 1, close - open - 1};
}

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

bool IsAccepted(const std::string& error, const std::string& assignments) {
    if (error.empty()) return true;
    MessageBox(GetActiveWindow(), error, "zvModify Error", MB_OK);
    MessageBox(GetActiveWindow(), assignments, "zvModify Syntax", MB_OK);
    return false;
}

}  // namespace

bool pzvModify(ZVE_OBJECT* object, const std::string& assignments) {
    return IsAccepted(zveModify(object, assignments), assignments);
}

bool pzvModify(HWND control, const std::string& assignments) {
    return IsAccepted(zveModify(control, assignments), assignments);
}

void pzvInsertTemplateText(HWND dialog, int editId, std::string_view text) {
    const HWND edit = GetDlgItem(dialog, editId);
    const std::string inserted(text);
    int caret = 0;
    SendMessage(edit, EM_GETSEL, reinterpret_cast<WPARAM>(&caret), 0);
    SendMessage(edit, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(inserted.c_str()));
    if (const Placeholder placeholder = PlaceholderOf(text); placeholder.length > 0) {
        const std::size_t begin = static_cast<std::size_t>(caret) + placeholder.begin;
        SendMessage(edit, EM_SETSEL, begin, static_cast<LPARAM>(begin + placeholder.length));
        SendMessage(edit, EM_SCROLLCARET, 0, 0);
    }
    SetFocus(edit);
}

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

namespace {

// Of several that are selected together each one.
std::vector<const PZV_CONTROL*> ControlsIn(const PZV_PAINTER& painter, HGOB gob) {
    if (pzvKindOf(painter, gob) != PZV_KIND::SELECTION) return {pzvControlOf(painter, gob)};
    std::vector<const PZV_CONTROL*> controls;
    for (HGOB one = kxDrawGetGroupFirst(painter.surface, gob); one;
         one = kxDrawGetGroupNext(painter.surface, one))
        controls.push_back(pzvControlOf(painter, one));
    return controls;
}

// The column that shows a crosstab's result, where it is the only one.
bool IsNeeded(const PZV_PAINTER& painter, const PZV_CONTROL& control,
              const std::vector<const PZV_CONTROL*>& going) {
    const auto showsResult = [&](const PZV_CONTROL& other) {
        return other.kind == PZV_KIND::COLUMN && other.flag("crosstab.repeat") &&
               other.number("id") == control.number("id");
    };
    return showsResult(control) && std::ranges::none_of(painter.controls, [&](const auto& entry) {
               return showsResult(*entry.second) &&
                      std::ranges::find(going, entry.second.get()) == going.end();
           });
}

}  // namespace

bool pzvCanDeleteControl(const PZV_PAINTER& painter, HGOB gob) {
    if (!pzvControlOf(painter, gob)) return false;
    const std::vector<const PZV_CONTROL*> going = ControlsIn(painter, gob);
    const auto isNeeded = [&](const PZV_CONTROL* control) { return IsNeeded(painter, *control, going); };
    if (painter.style() != PZV_STYLE::CROSSTAB || std::ranges::none_of(going, isNeeded)) return true;
    pzvMessageFromId(painter, nullptr, MB_OK, texts::kCannotDeleteResultColumn);
    return false;
}
