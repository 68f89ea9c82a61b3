#include "win32/system/profile_text.h"

#include "ascii/ascii.h"

#include <algorithm>

namespace win32 {
namespace {

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
// A value with line breaks. Plain quotes don't do: in files that people write, "C:\new" means a folder.
constexpr std::string_view kEscapedStart = "\\\"";

bool IsQuoted(std::string_view text) {
    return text.size() >= 2 && text.front() == text.back() && (text.front() == '"' || text.front() == '\'');
}

std::string Escaped(std::string_view value) {
    std::string text(kEscapedStart);
    for (const char c : value) {
        if (c == '\n')
            text += "\\n";
        else if (c == '\r')
            text += "\\r";
        else if (c == '\\')
            text += "\\\\";
        else
            text += c;
    }
    return text + '"';
}

std::string Unescaped(std::string_view text) {
    std::string value;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\' || i + 1 == text.size()) {
            value += text[i];
            continue;
        }
        const char c = text[++i];
        value += c == 'n' ? '\n' : c == 'r' ? '\r' : c;
    }
    return value;
}

std::string Written(std::string_view value) {
    if (value.find_first_of("\r\n") != std::string_view::npos || value.starts_with(kEscapedStart))
        return Escaped(value);
    // Quotes keep what reading would strip.
    if (ascii::trimmed(value) != value || IsQuoted(value)) return '"' + std::string(value) + '"';
    return std::string(value);
}

std::string Read(std::string_view text) {
    if (text.size() > kEscapedStart.size() && text.starts_with(kEscapedStart) && text.ends_with('"'))
        return Unescaped(text.substr(kEscapedStart.size(), text.size() - kEscapedStart.size() - 1));
    return std::string(IsQuoted(text) ? text.substr(1, text.size() - 2) : text);
}

std::optional<std::string_view> SectionHead(std::string_view line) {
    const std::string_view text = ascii::trimmed(line);
    if (!text.starts_with('[') || !text.ends_with(']')) return std::nullopt;
    return ascii::trimmed(text.substr(1, text.size() - 2));
}

bool IsWritableName(std::string_view name) {
    return !name.empty() && ascii::trimmed(name) == name &&
           name.find_first_of("\r\n") == std::string_view::npos;
}

bool IsWritableKey(std::string_view key) {
    return IsWritableName(key) && key.front() != ';' && key.front() != '[' &&
           key.find('=') == std::string_view::npos;
}

}  // namespace

ProfileText::Line ProfileText::parse(std::string_view text) {
    Line line{std::string(text), {}, {}};
    const std::size_t equals = text.find('=');
    if (equals == std::string_view::npos || ascii::trimmed(text).starts_with(';')) return line;
    line.key = ascii::trimmed(text.substr(0, equals));
    line.value = Read(ascii::trimmed(text.substr(equals + 1)));
    return line;
}

ProfileText::ProfileText(std::string_view text) {
    if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        const std::optional<std::string_view> head = SectionHead(line);
        if (head) sections_.push_back({std::string(*head), {}});
        sections_.back().lines.push_back(head ? Line{std::string(line), {}, {}} : parse(line));
    }
}

std::string ProfileText::text() const {
    std::string text;
    for (const Section& section : sections_)
        for (const Line& line : section.lines) text += line.text + '\n';
    return text;
}

const ProfileText::Section* ProfileText::find(std::string_view name) const {
    const auto found = std::find_if(sections_.begin() + 1, sections_.end(), [&](const Section& section) {
        return ascii::sameName(section.name, name);
    });
    return found == sections_.end() ? nullptr : &*found;
}

ProfileText::Section& ProfileText::findOrAdd(std::string_view name) {
    if (const Section* found = find(name)) return const_cast<Section&>(*found);
    std::vector<Line>& above = sections_.back().lines;
    if (!above.empty() && !ascii::trimmed(above.back().text).empty()) above.emplace_back();
    sections_.push_back({std::string(name), {{'[' + std::string(name) + ']', {}, {}}}});
    return sections_.back();
}

std::optional<std::string> ProfileText::value(std::string_view section, std::string_view key) const {
    const Section* found = find(section);
    if (!found || key.empty()) return std::nullopt;
    for (const Line& line : found->lines)
        if (ascii::sameName(line.key, key)) return line.value;
    return std::nullopt;
}

std::vector<std::string> ProfileText::keys(std::string_view section) const {
    std::vector<std::string> keys;
    if (const Section* found = find(section))
        for (const Line& line : found->lines)
            if (!line.key.empty()) keys.push_back(line.key);
    return keys;
}

bool ProfileText::set(std::string_view section, std::string_view key, std::string_view value) {
    if (!IsWritableName(section) || !IsWritableKey(key)) return false;
    std::vector<Line>& lines = findOrAdd(section).lines;
    const auto old =
        std::ranges::find_if(lines, [&](const Line& line) { return ascii::sameName(line.key, key); });
    const std::string name = old == lines.end() ? std::string(key) : old->key;
    Line line{name + '=' + Written(value), name, std::string(value)};
    if (old != lines.end()) {
        *old = std::move(line);
        return true;
    }
    // Blank lines before the next section stay there.
    const auto last = std::find_if(lines.rbegin(), lines.rend(),
                                   [](const Line& entry) { return !ascii::trimmed(entry.text).empty(); });
    lines.insert(last.base(), std::move(line));
    return true;
}

void ProfileText::remove(std::string_view section, std::string_view key) {
    if (!find(section) || key.empty()) return;
    std::erase_if(findOrAdd(section).lines, [&](const Line& line) { return ascii::sameName(line.key, key); });
}

}  // namespace win32
