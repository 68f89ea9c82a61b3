// What a preview that was closed leaves to the next one: its control, with all rows as they were retrieved.
#pragma once

#include "control/control.h"
#include "views/preview/designed_rows.h"
#include "views/preview/shown_rows.h"

struct PZV_PREVIEWREQUEST {
    // Nobody sees or hears the control meanwhile, and the database may go.
    PZV_PREVIEWREQUEST(HWND shown, HWND parent)
        : control(shown),
          holder(CreateWindowEx(0, "STATIC", "", WS_CHILD, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr)) {
        SetParent(control, holder);
        zveSendMessage(control, ZVEM_TRANSACTION_GONE, 0, 0);
    }
    ~PZV_PREVIEWREQUEST() { DestroyWindow(holder); }  // and the control, unless somebody took it
    PZV_PREVIEWREQUEST(const PZV_PREVIEWREQUEST&) = delete;
    PZV_PREVIEWREQUEST& operator=(const PZV_PREVIEWREQUEST&) = delete;

    HWND control;
    HWND holder;
    PZV_STYLE style = PZV_STYLE::FORM;
    preview::DesignedRows designed;
    preview::ShownRows rows;
};
