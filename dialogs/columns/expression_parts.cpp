#include "dialogs/columns/expression_parts.h"

#include <utility>

#include "dialogs/form/insert_template.h"
#include "engine/engine.h"

namespace expression {
namespace {

void Fill(HWND dialog, int list, const std::vector<std::string>& rows) {
    SendDlgItemMessage(dialog, list, LB_RESETCONTENT, 0, 0);
    for (const std::string& row : rows)
        SendDlgItemMessage(dialog, list, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(row.c_str()));
}

// The same row can be picked again.
std::string Picked(HWND dialog, int list, const std::vector<std::string>& rows) {
    const LRESULT row = SendDlgItemMessage(dialog, list, LB_GETCURSEL, 0, 0);
    SendDlgItemMessage(dialog, list, LB_SETCURSEL, static_cast<WPARAM>(-1), 0);
    return row == LB_ERR ? std::string() : rows.at(static_cast<std::size_t>(row));
}

}  // namespace

Parts::Parts(std::vector<std::string> columns, int functionsFor) : columns_(std::move(columns)) {
    zveFillFunctionList([this](const std::string& text) { functions_.push_back(text); }, functionsFor);
}

void Parts::open(HWND dialog) const {
    Fill(dialog, kColumns, columns_);
    Fill(dialog, kFunctions, functions_);
}

void Parts::use(HWND dialog, int control, unsigned notification) const {
    if (control >= kFirstOperator && control <= kLastOperator) {
        pzvInsertTemplateText(dialog, kText, " " + GetDlgItemText(dialog, control) + " ");
    } else if (control == kFunctions && notification == LBN_SELCHANGE) {
        pzvInsertTemplateText(dialog, kText, Picked(dialog, kFunctions, functions_));
    } else if (control == kColumns && notification == LBN_SELCHANGE) {
        const std::string name = Picked(dialog, kColumns, columns_);
        // Behind the number of an unnamed column stands what it is.
        const std::size_t end = name.starts_with('#') ? name.find(' ') : name.npos;
        if (!name.empty()) pzvInsertTemplateText(dialog, kText, " " + name.substr(0, end) + " ");
    }
}

}  // namespace expression
