// Libraries of code that other makers give to a person, who names them in his preferences.
#pragma once

#include <memory>
#include <string>

// Only a file named by its whole path is loaded: nobody can put another one in its way. It stays until its
// last owner is gone. Null when there is none, or it can't be loaded.
std::shared_ptr<void> kxvmLoadLibrary(const std::string& path);
// Null when the library has no function of that name.
void* kxvmLibraryFunction(const std::shared_ptr<void>& library, const char* name);
