#include "surface/text_measure.h"

#include <algorithm>

#include "win32/owned.h"
#include "win32/text_marks.h"

namespace surface {
namespace {

class Ruler {
  public:
    Ruler(KXDRAW_CONTEXT& context, const KXDRAW_ATTR& font)
        : dc_(context.window), font_(dc_, win32::Owned(CreateAttributeFont(font.font, context.dpiY, 1))) {}

    int width(std::string_view text) const { return GetTextExtent(dc_, text).cx; }
    int brokenHeight(std::string_view text, int width) const {
        RECT rect{0, 0, width, 0};
        return DrawText(dc_, text, &rect, DT_WORDBREAK | DT_CALCRECT);
    }

  private:
    win32::WindowDC dc_;
    win32::Selected<win32::Owned<HFONT>> font_;
};

// Answers whether another line follows, if only an empty one.
bool NextLine(std::string_view& text, std::string_view& line) {
    const std::size_t end = text.find_first_of("\r\n");
    line = text.substr(0, end);
    if (end == std::string_view::npos) return false;
    text.remove_prefix(end + (text.substr(end).starts_with("\r\n") ? 2 : 1));
    return true;
}

}  // namespace

SIZE MeasureText(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text) {
    const Ruler ruler(context, font);
    SIZE size;
    std::string_view line;
    bool another = true;
    while (another) {
        another = NextLine(text, line);
        size.cx = std::max(size.cx, ruler.width(GetTextWithoutMarks(line)));
        size.cy += font.lineHeight;
    }
    return size;
}

int BrokenTextHeight(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text, int width) {
    return Ruler(context, font).brokenHeight(text, width);
}

int TextWidth(KXDRAW_CONTEXT& context, KXDRAW_ATTR& font, std::string_view text) {
    return Ruler(context, font).width(text);
}

}  // namespace surface
