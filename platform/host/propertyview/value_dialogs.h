// Windows of their own for values that a row has no room for. Each gives the new value, or nothing when the
// person cancelled.
#pragma once

#include <functional>
#include <optional>

#include "host/propertyview/property_list.h"

class QWidget;

namespace host {

std::optional<std::string> EditText(QWidget* owner, PropertyEntry& entry);
std::optional<std::string> ChooseFile(QWidget* owner, PropertyEntry& entry);

// The new text of a cell whose button was pressed.
using PressCell = std::function<std::optional<std::string>(int row, int column)>;
// The dialog stays open until its value is taken.
using AcceptGrid = std::function<bool(const std::string& value)>;
void EditGrid(QWidget* owner, PropertyEntry& entry, const PressCell& press, const AcceptGrid& take);

// The rows of one font, edited together: those that changed, with their new values.
std::vector<EntryChange> EditFont(QWidget* owner, const std::vector<EntryPointer>& rows);

}  // namespace host
