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

    // What a text shows in that width, from the upper left corner on. It is laid out a few paragraphs at a
    // time: a long one would keep everybody waiting. Those that it has in common with another text stand as
    // there.
    class Text {
      public:
        Text(LineMaker& maker, richtext::Document document, int width,
             std::shared_ptr<const Text> other = {});
        bool layOutMore(HDC dc);  // false: this was the last of it
        void layOut(HDC dc);      // all of it
        const richtext::Document& document() const { return document_; }
        const std::vector<Placed>& placed() const { return placed_; }
        int height() const { return ends_.empty() ? 0 : ends_.back().height; }

      private:
        struct End {  // of a paragraph
            std::size_t placed;
            int height;
        };
        End endBefore(std::size_t paragraph) const { return paragraph ? ends_[paragraph - 1] : End{}; }
        bool takeFromOther();

        LineMaker& maker_;
        richtext::Document document_;
        int width_;
        std::shared_ptr<const Text> other_;
        std::vector<End> ends_;
        std::vector<Placed> placed_;
    };

  private:
    class Paragraphs;
    static constexpr int kParts = 16;  // of a pixel
    struct Font {
        HFONT handle = nullptr;
        TEXTMETRIC metrics;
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
