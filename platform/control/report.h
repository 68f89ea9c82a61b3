// An object with its rows, without a window. A nested report or a drop-down's list is one more of these.
#pragma once

#include <memory>

#include "control/layout/sheet.h"
#include "engine/object/model.h"

namespace control {

struct Report {
    struct Destroy {
        void operator()(ZVE_OBJECT* object) const { zveDestroyObject(object); }
    };
    using Object = std::unique_ptr<ZVE_OBJECT, Destroy>;

    explicit Report(Object made);
    Report(const Report&) = delete;
    Report& operator=(const Report&) = delete;

    // After the object was changed. Whatever was placed before is gone.
    void planAnew();

    Object object;
    std::shared_ptr<zve::Rows> rows;
    Plan plan;
    Sheet sheet;
    std::vector<std::unique_ptr<Report>> nested;
};

}  // namespace control
