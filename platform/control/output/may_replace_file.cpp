#include "control/output/may_replace_file.h"

#include <filesystem>
#include <fstream>

namespace control {

std::string WhyNotToReplace(const std::string& path, std::string_view beginning) {
    std::error_code error;
    if (!std::filesystem::exists(path, error)) return {};
    std::string found(beginning.size(), '\0');
    std::ifstream file;
    if (std::filesystem::is_regular_file(path, error)) file.open(path, std::ios::binary);
    file.read(found.data(), static_cast<std::streamsize>(found.size()));
    return found == beginning ? std::string()
                              : "The file \"" + path + "\" is left as it is: another program has written it.";
}

}  // namespace control
