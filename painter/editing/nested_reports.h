// Other objects that stand in this one as reports.
#pragma once

#include "painter/object/painter.h"

// Why the entry can't be shown in this object; empty when it can.
std::string pzvNestedReportFault(const PZV_PAINTER& painter, const std::string& entry);
// The person chooses an entry of the libraries; nothing when cancelled. The first takes only what can be
// shown here.
std::optional<std::string> pzvSelectNestedReport(const PZV_PAINTER& painter);
std::optional<std::string> pzvSelectReportName(const PZV_PAINTER& painter, HWND owner,
                                               const std::string& present);

// Brings the reports that show the saved object in line with it, also in width. Values for arguments that it
// no longer takes in this way are dropped.
void pzvRefreshNestedReports(PZV_PAINTER& painter, const PZV_OPENREQUEST& saved);

// Expressions for all arguments of a report, as its source lists them.
std::string pzvNestedValues(const std::vector<std::string>& expressions);
