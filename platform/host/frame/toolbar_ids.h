// The toolbar controls that are the host's own, by their command numbers.
#pragma once

namespace host {

constexpr unsigned kTextBox = 600;
constexpr unsigned kFontFace = 602;
constexpr unsigned kFontSize = 604;
constexpr unsigned kBackgroundColor = 700;
constexpr unsigned kTextColor = 702;
constexpr unsigned kControlDropdown = 724;
constexpr unsigned kBorderDropdown = 728;
constexpr unsigned kArrangeDropdown = 732;
constexpr unsigned kSlideDropdown = 734;
constexpr unsigned kBold = 1084;
constexpr unsigned kItalic = 1086;
constexpr unsigned kUnderline = 1088;
constexpr unsigned kStrikeOut = 1090;

}  // namespace host
