#include "dialogs/columns/expression_parts.h"

#include <utility>

#include "dialogs/form/insert_template.h"
#include "engine/engine.h"

namespace expression {

Parts::Parts(std::vector<std::string> columns, int functionsFor) : columns_(std::move(columns)) {
    zveFillFunctionList([this](const std::string& text) { functions_.push_back(text); }, functionsFor);
}

void Parts::open(HWND dialog) const {
    pzvOfferInserts(dialog, kColumns, columns_);
    pzvOfferInserts(dialog, kFunctions, functions_);
}

void Parts::use(HWND dialog, int control, unsigned notification) const {
    if (control >= kFirstOperator && control <= kLastOperator) {
        pzvInsertOperator(dialog, kText, control);
    } else if (control == kFunctions && notification == LBN_SELCHANGE) {
        pzvInsertTemplateText(dialog, kText, pzvPickedInsert(dialog, kFunctions, functions_));
    } else if (control == kColumns && notification == LBN_SELCHANGE) {
        const std::string name = pzvPickedInsert(dialog, kColumns, columns_);
        // Behind the number of an unnamed column stands what it is.
        const std::size_t end = name.starts_with('#') ? name.find(' ') : name.npos;
        if (!name.empty()) pzvInsertTemplateText(dialog, kText, " " + name.substr(0, end) + " ");
    }
}

}  // namespace expression
