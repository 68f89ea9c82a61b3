// A display format as its sections, for positive, negative and zero numbers and for null, with the user's own
// pictures in place of their names.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

namespace zve {

enum class PictureGroup { Text, Number, Moment };
PictureGroup groupOf(Type type);

struct PictureSection {
    std::string text;
    std::optional<std::uint32_t> color;  // 0x00BBGGRR
    bool general = false;
    std::string behind;  // "[general]", which has the text before it

    std::string& end() { return general ? behind : text; }
    bool isColorOnly() const { return color && !general && text.empty(); }
};

// False: the format is too long, or has a word that says nothing about such values.
bool splitSections(std::string_view format, PictureGroup group, std::vector<PictureSection>& sections);

std::string_view nameOfColor(std::uint32_t color);  // as formats have it; empty: it has none

}  // namespace zve
