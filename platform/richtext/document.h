// A text with formats and fields, and its written form.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace richtext {

enum class Script : std::uint8_t { Normal, Super, Sub };

struct Format {
    std::string face = "Arial";
    int halfPoints = 20;
    bool bold = false;
    bool italic = false;
    bool underline = false;
    bool strikeOut = false;
    Script script = Script::Normal;
    std::uint32_t color = 0;  // as COLORREF
    std::optional<std::uint32_t> background;
    bool operator==(const Format&) const = default;
};

enum class Alignment : std::uint8_t { Left, Center, Right, Justified };

// Letters of one format, a field or a picture.
struct Piece {
    std::string text;  // of a field what it says
    // Blanks in a field's text at which its value begins another line, by the bytes before each.
    std::vector<std::size_t> hiddenLineEnds;
    Format format;
    std::string field;         // its name
    bool locked = false;       // a field that nobody may type into
    std::string picture;       // the bytes of a picture file
    std::string pictureWords;  // of the written text: how to read the bytes
    int width = 0;             // of a field or picture, in twentieths of a point; 0: its own
    int height = 0;            // of a picture
    // A field with a width of its own puts its text there, in as many lines as it takes when it may.
    Alignment alignment = Alignment::Left;
    bool hasLines = false;
    bool operator==(const Piece&) const = default;
};

// The text up to the next tab begins, has its middle or ends there, or has its decimal point there.
enum class TabKind : std::uint8_t { Left, Center, Right, Decimal };
struct Tab {
    int position = 0;
    TabKind kind = TabKind::Left;
    bool operator==(const Tab&) const = default;
};

// Measures are twentieths of a point; tabs count from where lines without an indent begin.
struct Layout {
    Alignment alignment = Alignment::Left;
    int left = 0;
    int right = 0;
    int first = 0;  // the first line's beginning, from the left one
    int before = 0;
    int after = 0;
    std::vector<Tab> tabs;  // from left to right
    bool beginsPage = false;
    // Between lines, as it is written down: lines are shown as high as their letters.
    int spacing = 0;
    bool spacingIsFactor = false;

    void addTab(Tab tab);  // in the place of one that stands there
    bool operator==(const Layout&) const = default;
};

struct Paragraph {
    Layout layout;
    Format format;  // of what is typed into it while it is empty
    std::vector<Piece> pieces;
    bool operator==(const Paragraph&) const = default;
};

// At least one paragraph.
using Document = std::vector<Paragraph>;

using KnowsField = std::function<bool(std::string_view name)>;
using FillField = std::function<void(Piece& field)>;

// How many bytes stand before each place at which a line may end, and in the whole text.
std::vector<std::size_t> FindWordEnds(std::string_view text);

Document ReadPlain(std::string_view text);
// Whatever the text holds, the answer is what could be understood of it. Texts of other programs have fields
// that mean nothing here, such as links: what these say stays as text.
Document ReadRtf(std::string_view text, const KnowsField& knows = {});
Document ReadHtml(std::string_view html);
std::string WriteRtf(const Document& document);

}  // namespace richtext
