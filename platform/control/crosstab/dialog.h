// The numbers of the controls in "Crosstab Definition".
#pragma once

namespace control::crosstab_dialog {

enum Id {
    kHelp = 110,
    kColumns,
    kRows,
    kValues,
    kSource,
    kFirstHint,
    kLastHint = 117,
    kDynamic,
    kToColumns,
    kToRows,
    kToValues,
    kRemove,
    kEdit,
};

}  // namespace control::crosstab_dialog
