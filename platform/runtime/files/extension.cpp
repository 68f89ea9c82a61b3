#include "runtime/files/extension.h"

#include <filesystem>

#include "engine/property/letter_case.h"

bool kxvmHasExtension(std::string_view path, std::string_view extension) {
    return zve::sameName(std::filesystem::path(path).extension().string(), extension);
}
