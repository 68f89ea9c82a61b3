// Where the letters, pictures and fields of a rich text stand, on the screen as on paper: it is broken into
// lines, and these into texts that a report shows like its others.
#pragma once

#include "control/layout/placement.h"
#include "richtext/document.h"
#include "win32/owned.h"

namespace control {

// Rows have most paragraphs of a letter in common, and share them.
using SharedText = std::vector<std::shared_ptr<const richtext::Paragraph>>;
SharedText Share(std::shared_ptr<const richtext::Document> text);

class LineMaker {
  public:
    LineMaker(const ZVE_OBJECT& object, looks::AttributeSet& attributes);
    LineMaker(const LineMaker&) = delete;
    LineMaker& operator=(const LineMaker&) = delete;

    // A paragraph, from its own upper left corner on.
    struct Laid {
        std::vector<Placed> placed;
        Span shown;  // how far these reach up and down
        int height = 0;
    };
    std::shared_ptr<const Laid> layOut(HDC dc, const richtext::Paragraph& paragraph, int width);

    // What a text shows in that width, from the upper left corner on. It is laid out a few paragraphs at a
    // time: a long one would keep everybody waiting. Those that another text has, too, are taken from there.
    class Text {
      public:
        Text(LineMaker& maker, SharedText paragraphs, int width, const Text* other = nullptr);
        bool layOutMore(HDC dc);  // false: this was the last of it
        void layOut(HDC dc);      // all of it
        bool says(const SharedText& paragraphs) const;
        int height() const { return height_; }
        // Adds what lies within reach.
        void place(POINT at, const Reach& reach, std::vector<Placed>& placed) const;

      private:
        LineMaker& maker_;
        SharedText paragraphs_;
        int width_;
        std::vector<std::shared_ptr<const Laid>> laid_;  // null: not yet
        std::vector<Span> shown_;                        // of those that have their place
        int height_ = 0;
    };

  private:
    class Paragraphs;
    static constexpr int kParts = 16;  // of a pixel
    struct Font {
        win32::Owned<HFONT> handle;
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
