// What the text functions of expressions do, such as mid, pos and trim, and what "like" finds. Positions and
// lengths count characters, not bytes.
#pragma once

#include <string>
#include <string_view>

namespace zve {

constexpr std::size_t kLongestText = 16 << 20;  // that an expression makes; beyond it there is null

long length(std::string_view text);
std::string middle(std::string_view text, long start, long count);          // start from 1
long position(std::string_view text, std::string_view wanted, long start);  // 0: not found
std::string_view trimmed(std::string_view text, bool left, bool right);
// "%" stands for any characters, "_" for one.
bool isLike(std::string_view text, std::string_view pattern);

}  // namespace zve
