// Objects that the person opens, and the ones opened lately.
#pragma once

#include <string>
#include <vector>

namespace host {

std::vector<std::string> RecentObjects();
void ForgetRecentObject(const std::string& name);
void NewObject();
// Asks the person for an object, and opens it.
void OpenObject();

}  // namespace host
