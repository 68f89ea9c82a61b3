// How a control of the object looks in one row, whatever it says there.
#pragma once

#include <algorithm>

#include "engine/engine.h"
#include "looks/looks.h"

namespace control {

// What a control adds to an HTML page.
struct Html {
    std::string link;
    std::string target;
    std::string appended;
    bool isHtml = false;  // the text itself
};

struct Form {
    looks::Look look;
    RECT place;  // within its band, in layout pixels; of a line its two ends
    bool visible = true;
    bool isProtected = false;  // nobody types into it
    Html html;
    std::shared_ptr<const ZVE_GRAPH> graph;
    std::string pointer;  // the mouse's over it, such as "Hand!"
    std::string format;   // a display format, or the mask of a column that shows one
};

SIZE ScreenResolution();  // in dots per inch

// Reads forms from the controls of one object.
class FormReader {
  public:
    FormReader(const ZVE_OBJECT& object, looks::AttributeSet& attributes);

    Form read(const ZVE_CONTROL& control) const;
    int pixelsX(std::int64_t units) const { return within(looks::UnitsToPixelsX, dpi_.cx, units); }
    int pixelsY(std::int64_t units) const { return within(looks::UnitsToPixelsY, dpi_.cy, units); }

  private:
    // What lies farther away is damage. It would only make millions of pages.
    int within(int (*toPixels)(int units, int dpi, int value), int dpi, std::int64_t units) const {
        constexpr int kFarthest = 200'000, kMostUnits = 1'000'000'000;
        const auto value = static_cast<int>(std::clamp<std::int64_t>(units, -kMostUnits, kMostUnits));
        return std::clamp(toPixels(units_, dpi, value), -kFarthest, kFarthest);
    }
    RECT placeOf(const ZVE_PLACE& place) const;
    std::string pictureCalled(const ZVE_ATTR& name) const;
    looks::KXDRAW_ATTR* fontOf(const ZVE_FONT& font) const;
    static Html htmlOf(const ZVE_HTML& html);
    void readTextual(const ZVE_TEXTUALATTRS& attributes, Form& form) const;
    void readColumn(const ZVE_CONTROL& control, Form& form) const;
    void readButton(const ZVE_CONTROL& control, Form& form) const;
    void readShape(const ZVE_SHAPEATTRS& attributes, Form& form) const;
    void readLine(const ZVE_CONTROL& control, Form& form) const;
    void readPicture(const ZVE_CONTROL& control, Form& form) const;
    template <class Attributes>
    void readFramed(const Attributes& attributes, Form& form) const;
    template <class Attributes>
    void readEmbedded(const Attributes& attributes, Form& form) const;

    const ZVE_OBJECT& object_;
    looks::AttributeSet& attributes_;
    int units_;
    SIZE dpi_;
};

}  // namespace control
