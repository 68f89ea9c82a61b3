// Where the letters, pictures and fields of a rich text stand, on the screen as on paper: it is broken into
// lines, and these into texts that a report shows like its others.
#pragma once

#include "control/layout/placement.h"
#include "richtext/document.h"

namespace control {

class LineMaker {
  public:
    LineMaker(const ZVE_OBJECT& object, looks::AttributeSet& attributes);
    ~LineMaker();
    LineMaker(const LineMaker&) = delete;
    LineMaker& operator=(const LineMaker&) = delete;

    // Adds what the text shows in that width, from the upper left corner on; answers its height.
    int place(HDC dc, const richtext::Document& document, int width, std::vector<Placed>& placed);

  private:
    class Paragraphs;
    static constexpr int kParts = 16;  // of a pixel
    struct Font {
        HFONT fine = nullptr;  // as many times larger, to measure by
        TEXTMETRIC metrics;    // on the screen
    };

    looks::KXDRAW_ATTR* attributeOf(const richtext::Format& format);
    const Font& useFont(HDC dc, const looks::KXDRAW_ATTR& attribute);

    looks::AttributeSet& attributes_;
    std::unordered_map<const looks::KXDRAW_ATTR*, Font> fonts_;
    // What places belong to: texts and pictures that no control of the object shows.
    ZVE_CONTROL textControl_, pictureControl_;
    Item text_, picture_, pageBegin_;
};

}  // namespace control
