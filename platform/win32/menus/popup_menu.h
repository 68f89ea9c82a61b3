// A popup that Escape closes together with the bar it hangs from.
#pragma once

#include <memory>

class QMenu;

namespace win32 {

std::unique_ptr<QMenu> MakePopup();

}  // namespace win32
