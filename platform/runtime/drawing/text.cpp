#include <algorithm>

#include "runtime/drawing/drawing.h"

namespace {

struct Word {
    std::string_view text;
    int width;
};

class JustifiedText {
  public:
    JustifiedText(HDC dc, const RECT& rect, UINT format)
        : dc_(dc), rect_(rect), wordFormat_(DT_SINGLELINE | DT_NOCLIP | (format & DT_NOPREFIX)) {
        TEXTMETRIC metrics;
        GetTextMetrics(dc, &metrics);
        lineHeight_ = std::max(metrics.tmHeight, 1);
        spaceWidth_ = std::max(GetTextExtent(dc, " ").cx, 1);
        y_ = rect.top;
    }

    void drawParagraph(std::string_view text) {
        std::vector<Word> line;
        int lineWidth = 0;
        while (!text.empty() && y_ < rect_.bottom) {
            Word word = takeWord(text);
            if (!line.empty() && lineWidth + spaceWidth_ + word.width > rect_.right - rect_.left) {
                drawLine(line, rect_.right - rect_.left - lineWidth);
                line.clear();
                lineWidth = 0;
            }
            lineWidth += word.width + (line.empty() ? 0 : spaceWidth_);
            line.push_back(word);
        }
        drawLine(line, 0);
    }

    void drawWhole(std::string_view text) {
        std::vector<Word> line;
        int spare = rect_.right - rect_.left + spaceWidth_;
        while (!text.empty()) {
            line.push_back(takeWord(text));
            spare -= line.back().width + spaceWidth_;
        }
        drawLine(line, spare);
    }

  private:
    Word takeWord(std::string_view& text) {
        std::size_t end = std::min(text.find(' '), text.size());
        std::string_view word = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        RECT measured;
        DrawText(dc_, word, &measured, wordFormat_ | DT_CALCRECT);
        return {word, measured.right - measured.left};
    }

    void drawLine(const std::vector<Word>& line, int spare) {
        int gaps = std::max<int>(static_cast<int>(line.size()) - 1, 1);
        int x = rect_.left;
        for (int i = 0; i < static_cast<int>(line.size()); ++i) {
            RECT place{x + spare * i / gaps, y_, rect_.right, y_ + lineHeight_};
            DrawText(dc_, line[i].text, &place, wordFormat_);
            x += line[i].width + spaceWidth_;
        }
        y_ += lineHeight_;
    }

    HDC dc_;
    RECT rect_;
    UINT wordFormat_;
    int lineHeight_;
    int spaceWidth_;
    int y_;
};

std::string_view TakeParagraph(std::string_view& text) {
    std::size_t end = std::min(text.find('\n'), text.size());
    std::string_view paragraph = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    if (paragraph.ends_with('\r')) paragraph.remove_suffix(1);
    return paragraph;
}

}  // namespace

HFONT kxvmFontCreate(const LOGFONT& font) {
    return CreateFontIndirect(font);
}

void kxvmDrawTextJustified(HDC dc, std::string_view text, const RECT& rect, UINT format) {
    int saved = SaveDC(dc);
    if (!(format & DT_NOCLIP)) IntersectClipRect(dc, rect.left, rect.top, rect.right, rect.bottom);
    JustifiedText justified(dc, rect, format);
    while (!text.empty()) justified.drawParagraph(TakeParagraph(text));
    RestoreDC(dc, saved);
}

void kxvmDrawLineJustified(HDC dc, std::string_view line, const RECT& rect, UINT format) {
    JustifiedText(dc, rect, format).drawWhole(line);
}
