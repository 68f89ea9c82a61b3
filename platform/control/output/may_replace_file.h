// Files whose names come with an object, from anywhere, or that nobody was asked about.
#pragma once

#include <string>
#include <string_view>

namespace control {

// Nothing gives way to such a file but an older one, known by how it begins. Otherwise tells the reason.
std::string WhyNotToReplace(const std::string& path, std::string_view beginning);

}  // namespace control
