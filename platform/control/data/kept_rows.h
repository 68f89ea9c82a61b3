// The rows of a report, with those of the reports within it and the arguments by which they were retrieved,
// beside the program: within an object's source, or in a block that somebody keeps for a while.
#pragma once

#include "control/crosstab/crosstab.h"
#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// Puts the report's rows into the object, in the place of those it had. Of a crosstab (or null) whose columns
// come with the rows those are kept that it sums up: it stays what it is.
void KeepRows(const Report& report, const Crosstab* crosstab, zve::Object& object, const MayGoOn& goesOn);
// The same for an object that another one is to be like in this.
void KeepRowsOf(const zve::Object& other, zve::Object& object);
// Gives a report what its object keeps beside the rows.
void RestoreKept(Report& report, const MayGoOn& goesOn);
// Whether it keeps the texts behind the values of a column.
bool KeepsList(const zve::Object& object, long column);

// Writes the report's object with its rows as a source text. `goesOn` may take away what is there.
void WriteWithRows(const Report& report, const Crosstab* crosstab, std::string& out, const MayGoOn& goesOn);

// Lets rows of such a text wait to be saved as they did before.
void RestoreUnsaved(Report& report);

// Of a crosstab (or null) those are kept that it sums up.
std::string KeptBlock(const Report& report, const Crosstab* crosstab, const MayGoOn& goesOn);
// False, with everything as it was, when the block is damaged or has other columns.
bool RestoreBlock(std::string_view block, Report& report, Crosstab* crosstab, const MayGoOn& goesOn);

}  // namespace control
