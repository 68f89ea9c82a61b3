// The properties of an object that runs in an engine's control, for hosts that show them without a painter:
// only these call the functions here.
#pragma once

#include "host/propertyview.h"

// The name is that of a control of the object. Changes are undone by the registry's undo stack, and the
// parent of the engine's control hears of them.
#define PZV_RUNNINGTYPE(CREATE)                                                                             \
    std::shared_ptr<IMT_TypeQuery> CREATE(const std::shared_ptr<KXServiceRegistry>& registry, HWND control, \
                                          std::string_view name)
PZV_RUNNINGTYPE(PZV_MTCreateText);
PZV_RUNNINGTYPE(PZV_MTCreateBitmap);
PZV_RUNNINGTYPE(PZV_MTCreateCompute);
PZV_RUNNINGTYPE(PZV_MTCreateOval);
PZV_RUNNINGTYPE(PZV_MTCreateRect);
PZV_RUNNINGTYPE(PZV_MTCreateRoundRect);
PZV_RUNNINGTYPE(PZV_MTCreateLine);
PZV_RUNNINGTYPE(PZV_MTCreateDDZV);
PZV_RUNNINGTYPE(PZV_MTCreateDDLB);
PZV_RUNNINGTYPE(PZV_MTCreateEdit);
PZV_RUNNINGTYPE(PZV_MTCreateCheckbox);
PZV_RUNNINGTYPE(PZV_MTCreateEditMask);
PZV_RUNNINGTYPE(PZV_MTCreateRadioButton);
// The object as a whole.
std::shared_ptr<IMT_TypeQuery> PZV_MTCreateZV(const std::shared_ptr<KXServiceRegistry>& registry,
                                              HWND control);

// The object runs in another control now.
void PZV_ResetHwnd(const IMT_TypeQuery& type, std::string_view property, HWND control);
