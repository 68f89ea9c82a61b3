// What a preview that was closed leaves to the next one: its control, with all rows as they were retrieved.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "control/control.h"
#include "painter/object/object_definition.h"
#include "views/preview/answers.h"

namespace preview {

// What leaves out some of a table's rows, and puts the others in order.
struct Arrangement {
    std::string filter;
    std::vector<ZVE_SORTKEY> sort;
    // By what groups are sorted, and the ones around them.
    std::vector<std::pair<std::vector<std::string>, std::vector<ZVE_SORTKEY>>> groups;
    bool operator==(const Arrangement&) const = default;
};

}  // namespace preview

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
    PZV_TABLEDEF table;
    preview::Arrangement arrangement;
    preview::Answers answers;
    std::string rowsFrom;  // the database
};
