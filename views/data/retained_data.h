// The dialog in which people say which rows are saved with the definition.
#pragma once

#include "painter/object/painter.h"

// The numbers of its controls.
namespace retained_data {
enum Id { kAdd = 110, kDelete, kInsert, kRetrieve, kPlace, kRows, kHelp, kClearAll };
}  // namespace retained_data

// False: nothing changed.
bool pzvRetainedDataDialog(PZV_PAINTER& painter);
