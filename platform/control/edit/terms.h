// What the edit style of a column asks of whoever types into it, under the same names for all styles.
#pragma once

#include <string>

#include "engine/iterator/iterator.h"

namespace control {

struct Terms {
    std::uint32_t style = 0;
    int limit = 0;  // of the characters; 0: none
    std::string format;
    std::string mask;
    std::string spinRange;
    int spinIncrement = 1;
    std::string codeTable;  // of the column
    int childLines = 0;
    int childWidthPercent = 0;

    bool upperCase = false;
    bool lowerCase = false;
    bool selectsAll = false;  // whoever comes to the cell, by key or mouse
    bool hidesText = false;
    bool acrossBar = false;
    bool downBar = false;
    bool usesCodes = false;
    bool onlyCodes = false;  // nothing else is taken
    // Several entries with one name are different ones, as people are. What a code table calls alike is one
    // thing, and its first code is for new values.
    bool partsNamesakes = false;
    bool onlyShows = false;
    bool emptyIsNull = false;
    bool required = false;
    bool opensList = false;
    bool sorted = false;
    bool skips = false;  // to the next cell when full
    bool spins = false;
    bool onlySpins = false;
    bool focusRectangle = false;
    bool plainKeys = false;  // no input method makes letters of them

    bool operator==(const Terms&) const = default;
    bool dropsDown() const { return style & (kDropDownListStyle | kDropDownChildStyle); }
    bool isChoice() const { return style & (kCheckBoxStyle | kRadioButtonsStyle); }
};

Terms TermsOf(const ZVE_OBJECT& object, const ZVE_CONTROL& column);

// In which people see the values of a column or a computed field, and write its dates wherever they do.
std::string PictureOf(const ZVE_CONTROL& control);

}  // namespace control
