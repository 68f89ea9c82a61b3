#include "runtime/files/code_library.h"

#include <dlfcn.h>

#include <filesystem>

std::shared_ptr<void> kxvmLoadLibrary(const std::string& path) {
    std::error_code error;
    if (!std::filesystem::path(path).is_absolute() || !std::filesystem::is_regular_file(path, error))
        return nullptr;
    void* const library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    return library ? std::shared_ptr<void>(library, dlclose) : nullptr;
}

void* kxvmLibraryFunction(const std::shared_ptr<void>& library, const char* name) {
    return dlsym(library.get(), name);
}
