// Asks the person which rows are wanted.
#pragma once

#include "control/criteria/query_object.h"

namespace control {

// The numbers of its controls.
namespace criteria_question {
enum Id { kPlace = 100, kGrid };
}  // namespace criteria_question

struct CriteriaQuestion {
    const ZVE_OBJECT& object;               // that has the columns
    const Report& report;                   // that shows it
    KX_TRANSACTION* transaction = nullptr;  // for the lists that drop down
    std::vector<AskedColumn> columns;
    Criteria criteria;  // to begin with
    RefuseName refuseName{};
};
// The criteria that the person gave; nothing when it was cancelled.
std::optional<Criteria> AskCriteria(HWND owner, const CriteriaQuestion& question);

}  // namespace control
