// The headings of fields that are there, such as fields get that come with another data source.
#pragma once

#include <string>

#include "painter/parts/saved.h"

namespace refit {

// A field of the detail with its heading: that stands above it, mostly in a header, or beside it.
class HeadingModel {
  public:
    // Empty while no field has a heading that goes by its name, on labels, and in grids: see pzvAddHeading.
    explicit HeadingModel(const PZV_PAINTER& painter);
    explicit operator bool() const { return text_ != nullptr; }

    // Pixels that the text needs: beside its field, or of the field below it.
    int widthBeside(const std::string& text) const;
    int widthAbove(const std::string& text) const;
    // How far a field there must go down, to the line of the others, for its heading to stand in the band.
    int missingAbove(const RECT& field, const std::string& text) const;
    // Where the heading with the text stands for a field there.
    KXDRAW_PLACE placeFor(const RECT& field, const std::string& text) const;
    // Gives the new heading of a field the looks and the place.
    void applyTo(PZV_SAVEDCONTROL& heading, const PZV_CONTROL& field) const;

  private:
    bool isBeside() const;
    std::string inLines(std::string text) const;
    int widthOf(const std::string& text) const;

    const PZV_PAINTER& painter_;
    const PZV_CONTROL* text_ = nullptr;
    const PZV_CONTROL* field_ = nullptr;
    KXDRAW_PLACE place_{};
    RECT below_{};  // where its field stands
};

}  // namespace refit
