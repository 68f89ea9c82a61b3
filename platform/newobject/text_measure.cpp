#include "newobject/text_measure.h"

#include <algorithm>
#include <cmath>

#include "runtime/runtime.h"

namespace newobject {
namespace {

constexpr int kUsualResolution = 96;

win32::Owned<HFONT> FontOf(const zve::Element& look, int resolution) {
    constexpr double kPointsPerInch = 72;
    const auto height = static_cast<int>(look.number("font.height"));
    LOGFONT font;
    font.lfExactHeight = height < 0 ? height * resolution / kPointsPerInch : height;
    font.lfHeight = static_cast<int>(std::lround(font.lfExactHeight));
    font.lfWeight = static_cast<int>(look.number("font.weight"));
    font.lfItalic = look.flag("font.italic");
    font.lfFaceName = look.value("font.face");
    return win32::Owned(kxvmFontCreate(font));
}

}  // namespace

TextMeasure::TextMeasure(const zve::Element& look)
    : font_(dc_, FontOf(look, GetDeviceCaps(dc_, LOGPIXELSY))) {
    TEXTMETRIC metrics;
    GetTextMetrics(dc_, &metrics);
    line_ = atUsualResolution(metrics.tmHeight + metrics.tmExternalLeading);
}

int TextMeasure::atUsualResolution(int pixels) const {
    const int resolution = GetDeviceCaps(dc_, LOGPIXELSY);
    return (pixels * kUsualResolution + resolution - 1) / resolution;
}

int TextMeasure::width(std::string_view text) const {
    int width = 0;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        width = std::max(width, GetTextExtent(dc_, line.substr(0, line.find('\r'))).cx);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return atUsualResolution(width);
}

int TextMeasure::linesIn(std::string_view text, int width) const {
    int lines = 0;
    while (!text.empty()) {
        ++lines;
        std::size_t end = std::min(text.find(' '), text.size());
        for (std::size_t next = end; next < text.size() && this->width(text.substr(0, next)) <= width;
             next = std::min(text.find(' ', next + 1), text.size()))
            end = next;
        if (this->width(text) <= width) end = text.size();
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

int TextMeasure::digits(int count) const {
    return width(std::string(static_cast<std::size_t>(std::max(count, 0)), '0'));
}

}  // namespace newobject
