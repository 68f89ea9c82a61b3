#include "runtime/files/own_copies.h"

#include <algorithm>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

namespace {

// What a copy was made from lies here, so that one can tell whether it has been changed since.
constexpr const char* kUntouched = ".as_copied";

std::string ContentOf(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

bool AreAlike(const fs::path& one, const fs::path& other) {
    std::error_code error;
    const auto size = fs::file_size(one, error);
    return !error && size == fs::file_size(other, error) && !error && ContentOf(one) == ContentOf(other);
}

void Replace(const fs::path& original, const fs::path& copy) {
    fs::path fresh = copy;
    fresh += ".new";
    fs::copy_file(original, fresh, fs::copy_options::overwrite_existing);
    fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, fs::perm_options::add);
    fs::rename(fresh, copy);
}

}  // namespace

bool kxvmKeepOwnCopies(const std::vector<fs::path>& originals, const fs::path& folder,
                       std::string* reason) try {
    const fs::path untouched = folder / kUntouched;
    const auto isChanged = [&](const fs::path& original) {
        const fs::path copy = folder / original.filename();
        return fs::exists(copy) && !AreAlike(copy, original) &&
               !AreAlike(copy, untouched / original.filename());
    };
    const bool anyChanged = std::ranges::any_of(originals, isChanged);
    fs::create_directories(untouched);
    for (const fs::path& original : originals) {
        const fs::path copy = folder / original.filename();
        if (fs::exists(copy) && (anyChanged || AreAlike(copy, original))) continue;
        Replace(original, copy);
        Replace(original, untouched / original.filename());
    }
    return true;
} catch (const fs::filesystem_error& error) {
    if (reason) *reason = error.what();
    return false;
}
