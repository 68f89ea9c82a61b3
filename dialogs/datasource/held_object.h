// What an OLE control is to hold.
#pragma once

#include <optional>

#include "win32/types.h"

// The numbers of its controls.
namespace held_object {
enum Id { kCreated = 110, kStored };
}  // namespace held_object

enum class PZV_HELDSOURCE { CREATED, STORED };
// Asks for a new object or a stored one. Nothing when the person cancelled.
std::optional<PZV_HELDSOURCE> pzvHeldObjectDialog(HWND owner);
