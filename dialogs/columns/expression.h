// The dialogs that edit an expression and the object's filter.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "painter/object/painter.h"

struct PZV_ASKEDEXPRESSION {
    std::string text{};
    std::string title{};  // empty: the dialog's own
    bool mayBeEmpty = false;
    int functionsFor = 0;              // which aggregates are offered, as zveFillFunctionList takes it
    const ZVE_GRAPH* graph = nullptr;  // whose texts it is for: these speak of what the graph shows
    std::string field{};               // the computed field that it is for isn't offered itself
    std::function<bool(const std::string& text)> repeats{};  // within a row: such names aren't taken
};
// Answers the expression as the person left it, valid or empty; nothing when it was cancelled.
std::optional<std::string> pzvExpressionDialog(const PZV_PAINTER& painter, HWND owner,
                                               const PZV_ASKEDEXPRESSION& asked);
// The same of the condition that rows have to meet to be shown. It can't name what `repeats` within a row, as
// the values of a crosstab do.
std::optional<std::string> pzvRunFilterDialog(const PZV_PAINTER& painter,
                                              const std::function<bool(const std::string& text)>& repeats);
