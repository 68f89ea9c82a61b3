// The elements of an XML text as the pieces of it that they are: for documents too large to be read as a
// whole.
#pragma once

#include <string_view>

#include "control/data/may_go_on.h"

namespace control {

// Nothing sensible is nested deeper.
inline constexpr int kDeepestXml = 200;

struct MarkupElement {
    std::string_view text;  // from its tag to its end
    std::string_view tag;
    std::string_view name;
    bool holdsElements = false;

    std::string_view inside() const;
};

class Markup {
  public:
    Markup(std::string_view document, const GoesOn& goesOn) : document_(document), goesOn_(goesOn) {}

    enum class Result { All, Ended, Unbalanced };
    // Each that begins or ends an element of the document, or is one.
    Result eachTag(const std::function<void(std::string_view tag)>& take) const;
    std::string_view firstTag() const;  // empty: there is none
    static std::string_view nameIn(std::string_view tag);
    // Each element that stands directly in the part of the document. `take` or `goesOn` may end it.
    Result eachElement(std::string_view part, const std::function<bool(const MarkupElement&)>& take) const;

  private:
    Result eachTag(std::string_view part, const std::function<Result(std::string_view tag)>& take) const;

    std::string_view document_;
    const GoesOn& goesOn_;
};

}  // namespace control
