// Texts that tell when a single byte of them was damaged: report files, and rows that others keep for a
// while.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace zve {

constexpr std::uint64_t digestOf(std::string_view text, std::uint64_t digest = 14695981039346656037u) {
    for (const char c : text) digest = (digest ^ static_cast<unsigned char>(c)) * 1099511628211u;
    return digest;
}

// What stands in front of a text with that digest. All seals are of one length.
std::string sealFor(std::uint64_t digest);
std::string sealed(std::string_view text);
bool hasSeal(std::string_view text);
// Leaves what was sealed; a text without a seal stays as it is. False: it was damaged, or `goesOn` ended the
// work.
bool breakSeal(
    std::string_view& text, const std::function<bool()>& goesOn = [] { return true; });

}  // namespace zve
