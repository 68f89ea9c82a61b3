// The pages of a report, one below the other as they will be printed.
#pragma once

#include "control/layout/draw.h"
#include "control/report.h"

namespace control {

class Preview {
  public:
    explicit Preview(Report& report) : report_(report) {}

    // All in pixels of the window.
    std::int64_t height();
    int width();
    std::int64_t top() const { return top_; }
    void scrollTo(std::int64_t top, int room);
    void showPage(long page, int room);
    long page();  // the first that shows, from 0
    int pageStep();

    void paint(HDC dc, const RECT& client, const RECT& area, int scrollX, Pictures& pictures);

  private:
    const zve::Element& view() const { return report_.object->object.view; }
    int zoom() const;
    int zoomed(int pixels) const { return pixels * zoom() / 100; }
    int margin() const;
    void makePages();
    void paintPage(HDC dc, long page, int across, POINT at, const RECT& area, Pictures& pictures);
    void paintRulers(HDC dc, const RECT& client, int scrollX);

    Report& report_;
    std::int64_t top_ = 0;
    PageContents contents_;
};

}  // namespace control
