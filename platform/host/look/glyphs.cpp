#include "host/look/glyphs.h"

#include <array>
#include <string>

namespace host {
namespace {

#define LINE " stroke='#43536b' stroke-linecap='round' stroke-linejoin='round' "

// By the order of Glyph; drawn on a field of 24 pixels like the commands' pictures.
constexpr std::array kGlyphs = {
    "<path d='M6.5 6.5l11 11M17.5 6.5l-11 11' fill='none' stroke-width='2.2'" LINE "/>",
    "<path d='M4.5 2.5h9l5 5v14h-14z' fill='#ffffff'" LINE "/><path d='M13.5 2.5v5h5' fill='#e3e9f1'" LINE
    "/><path d='M15 14v8M11 18h8' fill='none' stroke='#2f8f55' stroke-width='2.2' stroke-linecap='round'/>",
    "<path d='M2.5 19.5v-14h6l2 2h8v3' fill='#f6d98c'" LINE
    "/><path d='M2.5 19.5l4-9h15l-4 9z' fill='#fbe9b7'" LINE "/>",
    "<path d='M3.5 4.5h4v15h-4zM8.5 4.5h4v15h-4z' fill='#dcebfa'" LINE
    "/><path d='M13.6 5.6l3.9-1l4 14.4l-3.9 1z' fill='#f6d98c'" LINE
    "/><path d='M4 8h3M9 8h3' stroke='#2b6cb8' stroke-width='1.4'/>",
    "<path d='M4.5 2.5h15v19h-15z' fill='#ffffff'" LINE
    "/><path d='M5 3h14v4h-14z' fill='#dcebfa'/><path d='M7 10.5h10M7 13.5h10M7 16.5h7' stroke='#8fa0b8'/>",
    "<circle cx='12' cy='12' r='9' fill='#c9392f'/><path d='M12 6.8v6.4M12 16.6v.4' fill='none' "
    "stroke='#ffffff' stroke-width='2.4' stroke-linecap='round'/>",
    "<path d='M12 3.5l9.5 17h-19z' fill='#f2b632' stroke='#a97510' stroke-linejoin='round'/><path d='M12 "
    "9.4v5M12 17.4v.2' fill='none' stroke='#3a2a05' stroke-width='2' stroke-linecap='round'/>",
    "<circle cx='12' cy='12' r='9' fill='#2b6cb8'/><path d='M9.2 9.6c0-3.8 5.8-3.6 5.6-.1c-.1 2-2.8 2.1-2.8 "
    "4.3M12 17v.2' fill='none' stroke='#ffffff' stroke-width='2' stroke-linecap='round'/>",
};

}  // namespace

QIcon GlyphIcon(Glyph glyph) {
    static std::array<QIcon, kGlyphs.size()> icons;
    QIcon& icon = icons[static_cast<std::size_t>(glyph)];
    if (icon.isNull()) {
        const std::string document =
            std::string("<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'>") +
            kGlyphs[static_cast<std::size_t>(glyph)] + "</svg>";
        const PictureResource picture{document, 24, 24, {}};
        icon = win32::ToQIcon(&picture);
    }
    return icon;
}

}  // namespace host
