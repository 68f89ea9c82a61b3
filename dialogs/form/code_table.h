// The pairs of an edit style that shows one text and stores another. They are kept as one text: after each
// display value a TAB, after each data value a "/"; a "/" of their own is doubled.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/format/value.h"

struct PZV_CODEROW {
    std::string display;
    std::string data;
    bool operator==(const PZV_CODEROW&) const = default;
};

std::vector<PZV_CODEROW> pzvReadCodeTable(std::string_view text);
// A row without data stores what it shows. The rows end with the first one that shows nothing.
std::string pzvCodeTableText(std::span<const PZV_CODEROW> rows);
// The row that shows nothing although rows stand before it; such a table is refused. -1: there is none.
int pzvCodeTableGap(std::span<const PZV_CODEROW> rows);

// Data values are kept the same for every country. As people read them for a column of the type, and back:
std::vector<PZV_CODEROW> pzvShownCodes(std::vector<PZV_CODEROW> rows, zve::Type type);
std::vector<PZV_CODEROW> pzvTypedCodes(std::vector<PZV_CODEROW> rows, zve::Type type);
// The typed row whose data is no value of the type. -1: there is none.
int pzvWrongCode(std::span<const PZV_CODEROW> rows, zve::Type type);
