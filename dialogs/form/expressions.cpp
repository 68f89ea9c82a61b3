#include "dialogs/form/expressions.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "resources/texts.h"

namespace {

bool IsBlank(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return std::isspace(static_cast<unsigned char>(c)) != 0; });
}

// In the order of the surface; what is selected stands in a group there.
void AddComputes(const PZV_PAINTER& painter, std::vector<std::string>& names) {
    const HWND surface = painter.surface;
    const auto add = [&](HGOB gob) {
        const PZV_CONTROL* control = pzvControlOf(painter, gob);
        if (control && control->kind == PZV_KIND::COMPUTE && !control->name.empty())
            names.push_back(control->name);
    };
    for (HGOB gob = kxDrawGetGobFirst(surface); gob; gob = kxDrawGetGobNext(surface, gob)) {
        add(gob);
        if (pzvKindOf(painter, gob) != PZV_KIND::SELECTION) continue;
        for (HGOB one = kxDrawGetGroupFirst(surface, gob); one; one = kxDrawGetGroupNext(surface, one))
            add(one);
    }
}

// Those of a rich text, or of an object that isn't drawn, stand in its source.
void AddFieldsOfSource(const PZV_PAINTER& painter, std::vector<std::string>& names) {
    for (const zve::Element& field : painter.object->source->object.elements)
        if (const std::string name = zve::lowerCase(field.value("name"));
            field.section == zve::Section::COMPUTE && painter.names.contains(name))
            names.push_back(name);
}

}  // namespace

PZV_CHECKED pzvCheckExpression(const PZV_PAINTER& painter, PZV_EXPRREQUEST& request, std::string& text,
                               HWND owner, PZV_CHECK check) {
    if (IsBlank(text)) return PZV_CHECKED::BLANK;
    if (pzvReadExpression(request, text, check)) return PZV_CHECKED::VALID;
    MessageBox(owner, request.error, painter.title, MB_ICONHAND);
    return PZV_CHECKED::INVALID;
}

bool pzvAcceptsValidation(const PZV_PAINTER& painter, std::string& text, HWND owner, PZV_CHECK check) {
    PZV_EXPRREQUEST request = pzvNewExpressionRequest(painter);
    const PZV_CHECKED checked = pzvCheckExpression(painter, request, text, owner, check);
    const bool isText = request.resultType == static_cast<int>(zve::Type::String);
    if (checked != PZV_CHECKED::VALID || check == PZV_CHECK::CONDITION || isText)
        return checked != PZV_CHECKED::INVALID;
    pzvMessageFromId(painter, owner, MB_ICONEXCLAMATION, texts::kValidationMessageNoText);
    return false;
}

std::string pzvNameInExpression(const std::string& column) {
    if (column.empty() || !ascii::isDigit(column[0])) return column;
    const std::size_t end = column.find('=');
    if (end == std::string::npos) return "#" + column;
    return "#" + column.substr(0, end) + " /* " + column.substr(end + 1) + " */";
}

std::vector<std::string> pzvListNames(const PZV_PAINTER& painter, PZV_LISTEDNAMES listed,
                                      const PZV_TABLEDEF* table, std::string_view leftOut) {
    std::vector<std::string> names;
    if (!painter.object) return names;
    if (!table) table = &painter.object->table;
    if (listed.columns && painter.style() != PZV_STYLE::COMPOSITE)
        for (const PZV_TABLECOLUMN& column : table->columns)
            names.push_back(pzvNameInExpression(column.name));
    if (listed.computes) {
        std::vector<std::string> computes;
        painter.style() == PZV_STYLE::RICHTEXT || !painter.surface ? AddFieldsOfSource(painter, computes)
                                                                   : AddComputes(painter, computes);
        std::erase(computes, leftOut);
        names.insert(names.end(), computes.begin(), computes.end());
    }
    if (!listed.arguments) return names;
    for (const PZV_ARGLIST::Entry& argument : table->arguments.entries) {
        const auto isSame = [&](const std::string& name) { return zve::sameName(name, argument.name); };
        if (std::ranges::none_of(names, isSame)) names.push_back(argument.name);
    }
    return names;
}
