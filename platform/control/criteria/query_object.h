// Objects whose cells take criteria instead of values.
#pragma once

#include "control/criteria/criteria.h"
#include "control/report.h"

namespace control {

class ControlWindow;

enum class Asked { Criteria, Order };

// The object as it is, with a few empty rows.
Report::Object MakeQueryObject(const ZVE_OBJECT& shown, const std::vector<AskedColumn>& columns, Asked asked);
// The columns side by side.
Report::Object MakeCriteriaGrid(const ZVE_OBJECT& shown, const std::vector<AskedColumn>& columns);

// ---- In a control that shows such an object
void ShowCriteria(ControlWindow& control, const std::vector<AskedColumn>& columns, const Criteria& criteria);
// Nothing, after the person was told why and is back at the cell, when one of them can't be read. A name is
// refused with a reason; without `refuseName` there are none.
using RefuseName = std::function<std::string(const std::string& name)>;
std::optional<Criteria> ReadCriteria(ControlWindow& control, const std::vector<AskedColumn>& columns,
                                     const RefuseName& refuseName = {});
void ShowOrder(ControlWindow& control, const std::vector<AskedColumn>& columns,
               const std::vector<ZVE_SORTKEY>& order);
std::vector<ZVE_SORTKEY> ReadOrder(const ControlWindow& control, const std::vector<AskedColumn>& columns);

}  // namespace control
