#include "control/dialogs/expressions.h"

#include <algorithm>

#include "engine/access/scope.h"
#include "engine/expression/entered_dates.h"

namespace control {

bool IsHeading(const Report& report, int column) {
    const std::vector<ShownColumn>& shown = report.crosstabColumns;
    return !shown.empty() && std::ranges::find(shown, column, &ZVE_COLUMN::number) == shown.end();
}

std::vector<std::string> OfferedNames(const Report& report) {
    std::vector<std::string> names;
    for (const ZVE_COLUMN& column : zveGetColumns(report.object.get()))
        if (!IsHeading(report, column.number))
            names.push_back(column.name.empty() ? '#' + std::to_string(column.number) : column.name);
    for (const zve::Element& element : report.object->object.elements)
        if (element.section == zve::Section::COMPUTE && element.has("name"))
            names.emplace_back(element.value("name"));
    return names;
}

void FillCombo(HWND dialog, int id, const std::vector<std::string>& texts) {
    for (const std::string& text : texts)
        SendDlgItemMessage(dialog, id, CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

bool AcceptsExpression(HWND dialog, int id, const Report& report, std::string& text,
                       zve::Expression::Purpose purpose) {
    std::string error;
    const zve::ObjectScope scope(*report.object);
    if (zve::Expression::compile(text, scope, error, purpose))
        if (std::optional<std::string> own = zve::withOwnMoments(text, scope, error)) {
            text = std::move(*own);
            return true;
        }
    MessageBox(dialog, error, GetWindowText(dialog), MB_OK | MB_ICONEXCLAMATION);
    SetFocus(GetDlgItem(dialog, id));
    return false;
}

}  // namespace control
