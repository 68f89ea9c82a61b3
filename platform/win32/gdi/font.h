// A font: its face, its measures, and pictures of the texts that were drawn with it.
#pragma once

#include <QFont>
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "win32/gdi.h"
#include "win32/gdi/raster.h"

namespace win32 {

// How much of each pixel a text covers, placed relative to the upper left corner of the text's cell.
struct TextPicture {
    // A row can be read in steps of so many pixels; those behind its end are empty.
    static constexpr int kStep = 8;

    int left = 0;
    int top = 0;
    int width = 0;
    int height = 0;
    int stride = 0;
    std::vector<std::uint8_t> coverage;

    // Empty everywhere.
    void cover(const RECT& box);
    std::uint8_t* row(int y) { return coverage.data() + std::ptrdiff_t(y) * stride; }
    const std::uint8_t* row(int y) const { return coverage.data() + std::ptrdiff_t(y) * stride; }
};

class Font {
  public:
    explicit Font(const LOGFONT& description);
    // The same letters with the pixels of a scaled display, each where the callers' measures put it.
    std::shared_ptr<Font> onDevice(const PixelScale& scale);
    // The same as on paper: letters that keep to no pixels.
    std::shared_ptr<Font> finelyOnDevice(const PixelScale& scale);

    const LOGFONT& description() const { return description_; }
    const QFont& qfont() const { return font_; }
    QFont closer(double spacing) const;  // the same letters with that part of their distance
    const TEXTMETRIC& metrics() const { return metrics_; }
    std::string face() const;

    // In whole pixels. Letters of an exact height are as wide as on paper, others have whole pixels each.
    int width(std::string_view text);
    double exactWidth(std::string_view text) { return static_cast<double>(parts(text)) / kParts; }
    // Valid until the next call. Of a large text it may hold only what lies in the visible area, which is
    // relative to the text's upper left corner.
    const TextPicture& picture(std::string_view text, bool rightToLeft, const RECT& visible);
    // The same for a line that is spread to the width.
    const TextPicture& picture(std::string_view line, int width, const RECT& visible);

  private:
    static constexpr int kParts = 64;  // of a pixel, in which widths count
    struct TextHash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
    };
    template <class Value>
    using ByText = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;

    Font(Font* measures, const PixelScale& scale);
    // Letters of another size would end elsewhere than measured.
    QFont fitted(std::string_view text, const QString& content);
    // With gaps that make the line as wide: few pixels go between letters, many between words.
    QFont spread(const QString& line, int width) const;
    bool isExact() const { return description_.lfExactHeight != 0; }
    void measureAscii();
    int measure(const QString& text) const;
    std::int64_t parts(std::string_view text);
    int letterWidth(char32_t letter);
    int shapedWidth(std::string_view text);
    bool isLarge(std::string_view text);
    const TextPicture& keep(ByText<TextPicture>& pictures, std::string_view key, TextPicture picture);
    TextPicture draw(std::string_view text, bool rightToLeft, const RECT& visible);
    TextPicture draw(const QString& content, const QFont& font, bool rightToLeft, const RECT& visible,
                     double left = 0);
    // Of pictures of the single characters: as quick as to look for one that was kept, and the same pixels.
    const TextPicture& compose(std::string_view text);
    const TextPicture& character(char c, int quarter);

    LOGFONT description_;
    PixelScale scale_;
    std::shared_ptr<Font> onDevice_;
    std::shared_ptr<Font> finelyOnDevice_;
    // Of a font on a device: the one that owns it, in callers' pixels.
    Font* measures_ = nullptr;
    QFont font_;
    TEXTMETRIC metrics_;
    // In parts of callers' pixels.
    std::array<int, 128> asciiWidths_{};
    ByText<int> widths_;
    std::unordered_map<char32_t, int> letterWidths_;
    std::array<ByText<TextPicture>, 2> pictures_;
    ByText<TextPicture> lines_;
    std::size_t pictureBytes_ = 0;
    TextPicture made_;  // the latest that isn't kept
    // By the quarter of a pixel where they begin.
    std::array<std::array<std::unique_ptr<TextPicture>, 128>, 4> characters_;
};

}  // namespace win32
