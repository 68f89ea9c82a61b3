// The format and validation of a column in a control that runs an object. Only hosts call these, round a
// sheet with the column's pages. The column is named, or given as "#3". An expression that computes the
// format stays behind it.
#pragma once

#include "dialogs/columns/column_sheet.h"

std::string pzvDescribeFormat(HWND control, const std::string& column);
PZV_VALIDATION pzvDescribeValidation(HWND control, const std::string& column);

// False after the person was told why the object refuses it.
bool pzvModifyFormat(HWND control, const std::string& column, const std::string& format);
bool pzvModifyValidation(HWND control, const std::string& column, const PZV_VALIDATION& validation);
