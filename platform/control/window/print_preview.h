// The pages of a report, one below the other as they will be printed. They are made up to those that show;
// the window lets the others follow while nothing else happens.
#pragma once

#include <optional>

#include "control/edit/buttons.h"
#include "control/layout/draw.h"
#include "control/report.h"

namespace control {

class Preview {
  public:
    explicit Preview(Report& report) : report_(report) {}

    // All in pixels of the window.
    std::int64_t height();  // of the pages so far
    int width();
    std::int64_t top() const { return top_; }
    void scrollTo(std::int64_t top, int room);
    // At once or, while its page isn't made, as soon as it is; a row behind the last one means the end.
    void showRow(long row, int room);
    bool showAwaited(int room);  // when more pages were made; true: it is there now
    long page();                 // the first that shows, from 0
    int pageStep();
    bool isFull() const { return isFull_; }  // pages that come behind it wouldn't show

    void paint(HDC dc, const RECT& client, const RECT& area, int scrollX, Pictures& pictures,
               const Buttons& buttons);
    // Where the object shows its buttons on pages.
    std::optional<Placed> buttonAt(POINT point, int scrollX);

  private:
    const zve::Element& view() const { return report_.object->object.view; }
    int zoom() const;
    int zoomed(int pixels) const { return pixels * zoom() / 100; }
    int margin() const;
    void need(long page);
    void moveTo(std::int64_t top, int room);
    bool hasButtons() const;
    int stepAcross() const;
    looks::Canvas canvasOf(HDC dc, POINT page, const RECT& area) const;
    void paintPage(HDC dc, long page, int across, POINT at, const RECT& area, Pictures& pictures,
                   const Buttons& buttons);
    void paintRulers(HDC dc, const RECT& client, int scrollX);

    Report& report_;
    std::int64_t top_ = 0;
    std::optional<long> awaited_;  // the row to show
    bool isFull_ = false;
    PageContents contents_;
};

}  // namespace control
