// A column of an object that runs in a control, as its property pages show and change it. Only hosts call
// these, round a sheet of their own:
//
//     const auto column = pzvRunningColumn(control, "salary", "Staff");
//     PZV_SHEET<PZV_FORMATPAGE> format{
//         .record = {.draft = &column->draft},
//         .apply = [&](const auto&) { return pzvModifyFormat(control, "salary", column->draft.format); }};
//
// The column is named, or given as "#3".
#pragma once

#include "dialogs/columns/column_sheet.h"

struct PZV_RUNNINGCOLUMN {
    std::unique_ptr<const PZV_PAINTER> names;  // that the pages know; there is no painter
    PZV_COLUMNDRAFT draft;                     // a computed field has its format only
};
// The caption is that of messages. Null when the control shows no such column.
std::unique_ptr<PZV_RUNNINGCOLUMN> pzvRunningColumn(HWND control, const std::string& column,
                                                    const std::string& caption);

std::string pzvDescribeFormat(HWND control, const std::string& column);
PZV_VALIDATION pzvDescribeValidation(HWND control, const std::string& column);
PZV_EDITSTYLE pzvDescribeEditStyle(HWND control, const std::string& column);

// False after the person was told why the object refuses it. An expression that computes the format stays
// behind it.
bool pzvModifyFormat(HWND control, const std::string& column, const std::string& format);
bool pzvModifyValidation(HWND control, const std::string& column, const PZV_VALIDATION& validation);
// With the format, which hides what a password shows. The column's input method stays.
bool pzvModifyEditStyle(HWND control, const std::string& column, const PZV_EDITSTYLE& style,
                        const std::string& format);
