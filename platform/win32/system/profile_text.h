// The text of a profile file: sections of keys. Lines that nobody changes stay as they are.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace win32 {

class ProfileText {
  public:
    ProfileText() = default;
    explicit ProfileText(std::string_view text);

    std::string text() const;
    // Names are compared without case; the first line with a key counts.
    std::optional<std::string> value(std::string_view section, std::string_view key) const;
    std::vector<std::string> keys(std::string_view section) const;
    // False for names that no line of such a file can hold.
    bool set(std::string_view section, std::string_view key, std::string_view value);
    void remove(std::string_view section, std::string_view key);

  private:
    struct Line {
        std::string text;
        std::string key;  // empty for comments, section heads and blank lines
        std::string value;
    };
    struct Section {
        std::string name;  // empty for what stands above the first head
        std::vector<Line> lines;
    };

    static Line parse(std::string_view text);
    const Section* find(std::string_view name) const;
    Section& findOrAdd(std::string_view name);

    std::vector<Section> sections_{1};
};

}  // namespace win32
