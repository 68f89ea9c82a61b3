// What a dialog offers beside the text box of an expression: columns, functions and operators, which write
// into it.
#pragma once

#include <string>
#include <vector>

#include "win32/win32.h"

namespace expression {

enum Id { kText = 110, kVerify, kColumns, kFunctions, kFirstOperator, kLastOperator = 119 };

constexpr DialogControl Operator(int number, std::string_view text) {
    return dialog::button(kFirstOperator + number, text).at(0, number);
}
inline constexpr DialogControl kCalculations[] = {Operator(0, "+"), Operator(1, "-"), Operator(2, "*"),
                                                  Operator(3, "/"), Operator(4, "("), Operator(5, ")")};
inline constexpr DialogControl kLists[] = {
    dialog::label("&Functions:").at(0, 0),
    dialog::listBox(kFunctions, 10).at(1, 0).size(40, 10),
    dialog::label("&Columns:").at(0, 1),
    dialog::listBox(kColumns, 10).at(1, 1).size(30, 10),
};

class Parts {
  public:
    // The number tells which aggregates are offered, as zveFillFunctionList takes it.
    Parts(std::vector<std::string> columns, int functionsFor);
    void open(HWND dialog) const;
    void use(HWND dialog, int control, unsigned notification) const;

  private:
    std::vector<std::string> columns_;
    std::vector<std::string> functions_;
};

}  // namespace expression
