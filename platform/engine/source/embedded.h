// The objects that OLE controls hold. Texts only number them; the data stands beside them in one block each:
// its length in four bytes, and as many bytes.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/object/model.h"

namespace zve {

// Gives each control what its number stands for, and takes the numbers away that stand for nothing.
void readEmbedded(Object& object, std::string_view blocks);
// The blocks, with the controls numbered anew: those that hold nothing have no number.
std::string giveEmbedded(Object& object);

// An object of the program's own in one piece, as report files keep it and controls hold it: its text with
// its rows, and what its own controls hold.
std::string wholeObject(std::string_view text, std::string_view blocks);
// Leaves the text, and answers the blocks. False: it was damaged, or `goesOn` ended the work.
bool partWhole(
    std::string_view& whole, std::string_view& blocks,
    const std::function<bool()>& goesOn = [] { return true; });

}  // namespace zve
