// The reports within a report's rows, as an object keeps them beside these.
#pragma once

#include "control/data/may_go_on.h"
#include "control/report.h"

namespace control {

// nested("3", "staff", "release 9; …"): the row, the control and the report in it with its rows.
constexpr std::string_view kNested = "nested";

// All that the report shows. Its rows are kept in their order.
void KeepNested(const Report& report, zve::Object& object, const MayGoOn& goesOn);
// Only those that the object doesn't keep already; its rows have the order of all saved ones.
void KeepMissingNested(const Report& report, zve::Object& object, const MayGoOn& goesOn);
// Those that lack in the report, as far as it asks for them still.
void RestoreNested(const zve::Object& kept, Report& report);
// What an object's controls ask for now.
std::vector<zve::Element> QuestionsOf(const zve::Object& object);
bool AnswersAll(const zve::Object& object);
// It was kept for something else, which may be asked again.
bool AnswersAnother(const zve::Element& kept, const std::vector<zve::Element>& questions);
// Of the reports that an object keeps for a control the first; null: it keeps none.
Report::Object KeptReport(const zve::Object& object, const zve::Element& control);

}  // namespace control
