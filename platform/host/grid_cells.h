// The cells of a small table in one text, with "|" between them and "~|" for one that stands in a cell.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace host {

std::vector<std::string> SplitCells(std::string_view text);
std::string JoinCells(const std::vector<std::string>& cells);

}  // namespace host
