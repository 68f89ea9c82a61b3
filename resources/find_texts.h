// Numbers of what is said about a search.
#pragma once

namespace texts {

constexpr unsigned kNotFound = 8429;

}  // namespace texts
