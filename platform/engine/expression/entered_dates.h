// Dates and times that a person writes in an expression in his own way, such as '12/31/2010', become ones
// that mean the same in every country.
#pragma once

#include <optional>
#include <string>

#include "engine/expression/request.h"

namespace zve {

// Takes the texts that are compared with dates and times: '12/31/2010' becomes 2010-12-31. Nothing when one
// can't be read; the error then says so. Takes lists as well.
std::optional<std::string> withOwnMoments(const std::string& text, const Scope& scope, std::string& error);

// Of a filter: until a day means until it ends. "at <= 2010-12-31" becomes "date(at) <= 2010-12-31" where
// `at` has times, too, but what stood in the former filter stays.
std::string withWholeDays(const std::string& filter, std::string_view former, const Scope& scope);

}  // namespace zve

std::optional<std::string> zveWithOwnMoments(PZV_EXPRREQUEST& request);
std::string zveWithWholeDays(const PZV_EXPRREQUEST& request, std::string_view former);
