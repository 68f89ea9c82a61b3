// Rows that wait to be saved, beside those that a report file shows: what was changed, hidden by a filter or
// deleted since they were retrieved.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "control/data/may_go_on.h"
#include "engine/object/model.h"
#include "engine/rows/rows.h"

namespace control {

constexpr std::string_view kNoRows = "data()";

// Nothing when all is saved.
std::vector<std::string> UnsavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn);
// Into rows that were just read from the object. Where it has got others since, they stay as they are.
void RestoreUnsavedRows(std::span<const std::string> texts, const zve::Object& object, zve::Rows& rows);

}  // namespace control
