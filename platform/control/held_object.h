// An object that an OLE control holds, with the rows that it brought along.
#pragma once

#include "control/layout/draw.h"
#include "control/report.h"

namespace control {

class HeldObject {
  public:
    using Data = std::shared_ptr<const std::string>;
    // Made once for the data, however often that is shown. Null for what only another program can show.
    static std::shared_ptr<HeldObject> of(const Data& data);

    explicit HeldObject(Report::Object object) : report_(std::move(object)) {}
    Report& report() { return report_; }
    std::vector<Placed> place(SIZE room);
    void draw(looks::Canvas& canvas, const RECT& rect);

  private:
    Report report_;
    Pictures pictures_{};
};

}  // namespace control
