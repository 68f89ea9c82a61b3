// What labels measure and how they lie on their paper: the dialog for a new object, and the known stocks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "dialogs/form/page.h"
#include "engine/iterator/iterator.h"

// The numbers of its controls.
namespace label_options {
enum Id {
    kAcross = 160,
    kDown,
    kHeight,
    kWidth,
    kLeftToRight,
    kTopToBottom,
    kLeft,
    kRight,
    kTop,
    kBottom,
    kHelp,
    kStock,
    kContinuous,
    kSheet,
    kAcrossSpacing,
    kDownSpacing,
    kUnit,
};
}  // namespace label_options

// Lengths are thousandths of the unit.
struct PZV_LABELSPEC {
    std::string stock;
    int units = 2;  // see kxDrawSetUnits: inches or centimetres
    int paper = 0;  // as DEVMODE numbers it; 0: the stock doesn't say
    bool sheetFeed = true;
    bool leftToRight = true;
    int across = 1, acrossSpacing = 1;
    int down = 1, downSpacing = 1;
    int top = 0, left = 0, right = 0, bottom = 0;
    int height = 1000, width = 1000;
    ZVE_LABELSHAPE shape = ZVE_LABELSHAPE::ROUND_RECTANGLE;
    int ellipseHeight = 0, ellipseWidth = 0;
    bool operator==(const PZV_LABELSPEC&) const = default;
};

std::string pzvLabelStockFile();
// The stocks that are known by name, in the order of their file, and what one of them measures.
std::vector<std::string> pzvLabelStocks();
PZV_LABELSPEC pzvReadLabelStock(const std::string& name);
std::string_view pzvLabelShapeName(ZVE_LABELSHAPE shape);  // for the engine

// Asks for the labels of a new object; begins with the first stock.
bool pzvLabelSpecDialog(HWND owner, PZV_LABELSPEC& spec);
// Begins with what an object has already.
bool pzvEditLabelSpec(HWND owner, PZV_LABELSPEC& spec);

// ---- Only hosts call this ----

constexpr unsigned PZV_LABELPAGEID = 3421;
std::intptr_t PZV_PSXlabelDlgProc(HWND page, UINT message, WPARAM wParam, LPARAM lParam);
