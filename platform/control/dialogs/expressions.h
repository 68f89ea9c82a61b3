// What dialogs about expressions offer and check.
#pragma once

#include "control/report.h"

namespace control {

// Whether no row of a crosstab has a value in the column: it only says what stands above others.
bool IsHeading(const Report& report, int column);
// Columns and computed fields, as they stand in expressions.
std::vector<std::string> OfferedNames(const Report& report);
void FillCombo(HWND dialog, int id, const std::vector<std::string>& texts);
// False, after the person was told why and is back at the control, when the text isn't valid.
bool AcceptsExpression(HWND dialog, int id, const Report& report, std::string& text,
                       zve::Expression::Purpose purpose);

}  // namespace control
