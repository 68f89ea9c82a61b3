// The rows that an object's source holds: data(1,"Desk lamp",39.9, 2,"Floor lamp",129, …). Texts stand
// between double quotes with their escapes, dates and times too; null is a word.
#pragma once

#include "control/data/may_go_on.h"
#include "engine/object/model.h"
#include "engine/rows/rows.h"

namespace control {

// An object's text holds none but letters, and what goes into it may be any bytes.
std::string InHex(std::string_view bytes);
std::string OfHex(std::string_view text);

void ReadSavedRows(const zve::Object& object, zve::Rows& rows, const MayGoOn& goesOn);
// Nothing without rows. `goesOn` may take the text away.
void WriteSavedRows(const zve::Object& object, const zve::Rows& rows, std::string& out,
                    const MayGoOn& goesOn);
std::string SavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn);
enum class Cells { Now, Original };  // as they are, or as they were retrieved
std::string TheseRows(const zve::Object& object, const zve::Rows& rows, std::span<const zve::RowId> these,
                      Cells cells);
// Filtered or not, as an object keeps them: as they arrived, whatever was sorted or filtered since. Those
// that a person inserted stand before the row that follows them.
std::vector<zve::RowId> KeptOrder(const zve::Rows& rows);
std::string AllSavedRows(const zve::Object& object, const zve::Rows& rows, const MayGoOn& goesOn);

}  // namespace control
