// What an edit style begins with, and what its options mean for each other and for the column's format.
#pragma once

#include <string>

#include "runtime/catalogue/catalogue.h"

// The column types are the engine's.
PZV_EDITSTYLE pzvNewEditStyle(std::uint32_t kind, int columnType);
bool pzvHasOption(const PZV_EDITSTYLE& style, std::uint32_t kind, std::uint32_t option);
bool pzvTakesCodeTable(const PZV_EDITSTYLE& style);
// The person has made `style` of `before`: what makes no sense with it any more goes, and what it needs
// comes.
void pzvSettleEditStyle(const PZV_EDITSTYLE& before, PZV_EDITSTYLE& style);

// What a column has in place of its display format once it holds passwords, or holds none any more.
std::string pzvFormatWithPassword(bool isPassword, const std::string& present);
