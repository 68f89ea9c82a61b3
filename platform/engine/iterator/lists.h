// Properties that hold several things in one text, taken apart and put together again: sort orders,
// retrieval arguments, lists of names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/iterator/iterator.h"

namespace zve {

// "salary D upper(emp_name) A " has two keys. A key without a direction sorts ascending.
std::vector<ZVE_SORTKEY> parseSort(std::string_view sort);
std::string sortText(const std::vector<ZVE_SORTKEY>& keys);

// The texts of ("a", "b") and of (("a"),("b")).
std::vector<std::string> listTexts(std::string_view list);
std::string textList(const std::vector<std::string>& texts);

// "a, b": what stands between the commas, without blanks around it.
std::vector<std::string> splitNames(std::string_view names);

// What a crosstab's table keeps beside its columns; replaces what was there.
void setCrosstabData(Element& table, const std::vector<std::string>& texts);

PZV_ARGLIST parseArguments(std::string_view list);
std::string argumentList(const PZV_ARGLIST& arguments);  // the other way round; empty for none
// Retrieval arguments as a grid shows them: name|type|name|type. What has no name or type is left out.
std::string argumentGrid(std::string_view list);
std::string argumentsOfGrid(std::string_view grid);

std::vector<ZVE_UPDATEMETHOD::Argument> parseMethodArguments(std::string_view list);
std::string methodArgumentList(const std::vector<ZVE_UPDATEMETHOD::Argument>& arguments);  // likewise

}  // namespace zve
