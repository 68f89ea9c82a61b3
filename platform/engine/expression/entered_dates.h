#pragma once
// An expression as a person enters it, made into one that means the same in every country.

#include <optional>
#include <string>

#include "engine/expression/request.h"

namespace zve {

// With dates and times of its own in place of the texts that are compared with such: '12/31/2010' becomes
// 2010-12-31. Nothing when one can't be read; the error then says so. Takes lists as well.
std::optional<std::string> withOwnMoments(const std::string& text, const Scope& scope, std::string& error);

}  // namespace zve

std::optional<std::string> zveWithOwnMoments(PZV_EXPRREQUEST& request);
