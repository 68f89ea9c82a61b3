// Where a report is printed to: the printer or the file that the object names, or another that people choose.
#pragma once

#include <string>

#include "control/print_order.h"
#include "engine/engine.h"

namespace control {

class ControlWindow;

class Printing {
  public:
    Printing(ControlWindow& control, HINSTANCE module, const ZVE_OBJECT& design);
    void followDesign(const ZVE_OBJECT& design);

    // All its pages. Below 0: refused, stopped or failed.
    long print();
    long print(PrintOrder order);  // people may still be asked where to
    long printAsOrdered(PrintOrder order);

    DEVMODE printer() const;      // that the object names
    DEVMODE usedPrinter() const;  // another one where that is missing and the object allows it
    void usePrinter(const DEVMODE& printer);

  private:
    std::string releaseFileName(PrintOrder& order) const;

    ControlWindow& control_;
    HINSTANCE module_;
    PrintOrder designed_;
    int sides_ = 0;  // DMDUP; objects don't say it
};

}  // namespace control
