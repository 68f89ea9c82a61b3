// Controls that leave a value out which the row above shows already. The design keeps a list of their names.
#pragma once

#include "painter/object/painter.h"

// Nothing may be selected while these look through the controls. The names of all controls that can be on the
// list. A column goes by its own name.
std::vector<std::string> pzvSuppressibleNames(const PZV_PAINTER& painter);
// The names in a stored list whose controls are still there.
std::vector<std::string> pzvSuppressedNames(const PZV_PAINTER& painter, std::string_view stored);
std::string pzvSuppressionText(const std::vector<std::string>& names);
// The stored list without the controls that are gone.
std::string pzvKnownNames(const PZV_PAINTER& painter, std::string_view stored);
