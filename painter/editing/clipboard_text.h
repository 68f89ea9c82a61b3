// Controls as source text, for another running program: an object of its own that says the controls, the
// names of the columns that they may show, and places in pixels, since objects differ in their units.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "painter/parts/saved.h"

struct PZV_COPIEDCONTROL {
    PZV_SAVEDCONTROL control;
    std::optional<zve::Element> column{};  // that brings its large object, where the table hasn't got it
    bool isWhole = false;                  // all that its object shows
};

// The column that a control of another object shows may have another number in this painter's table. One that
// isn't there becomes number 0.
void pzvFindColumnHere(const PZV_PAINTER& painter, const zve::Object& from, PZV_COPIEDCONTROL& copied);

std::string pzvControlsToText(const PZV_PAINTER& painter, const std::vector<PZV_COPIEDCONTROL>& controls);
// Makes controls for this painter from such a text. The text may say anything: a column that the painter's
// table doesn't have becomes number 0, an unknown band the detail. Nothing when it can't be compiled.
std::optional<std::vector<PZV_COPIEDCONTROL>> pzvControlsFromText(const PZV_PAINTER& painter,
                                                                  std::string_view text);
