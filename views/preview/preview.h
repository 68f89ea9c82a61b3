// The view that shows the design as it is now, with rows from the database.
#pragma once

#include "host/services.h"

// Null while the document opens: a person asks for the preview, and for the database's work with it.
std::shared_ptr<IVS_ViewWindow> KXWS_CreatePreviewView(std::shared_ptr<KXServiceRegistry> registry,
                                                       std::shared_ptr<IVS_ViewSite> site, HWND parent);
