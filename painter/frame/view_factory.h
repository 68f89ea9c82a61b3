// The views that the panes of a painter can show.
#pragma once

#include <string_view>

#include "host/services.h"

std::shared_ptr<IVS_ViewFactory> pzvCreateViewFactory(std::shared_ptr<KXServiceRegistry> registry);
bool pzvHasView(std::string_view viewCode);
