// Popups whose items can show a picture instead of a text.
#pragma once

#include <memory>

class QMenu;

namespace win32 {

std::unique_ptr<QMenu> MakePopup();

}  // namespace win32
