// The rows on pages of paper. Screen and printer show the same ones: places are layout pixels, and texts are
// broken into lines once.
#pragma once

#include <functional>
#include <memory>

#include "control/layout/cuts.h"
#include "control/layout/placement.h"

namespace control {

// All in layout pixels.
struct Paper {
    int kind = 0;  // as DEVMODE numbers it
    bool landscape = false;
    SIZE size;
    RECT margins;
    int columns = 1;  // like those of a newspaper, or of labels
    int columnWidth = 0;
    // Labels
    int labelRows = 0;                       // 0: no labels
    SIZE label;                              // how large each is
    SIZE labelStep;                          // from one label to the next
    std::vector<int> labelLefts, labelTops;  // of each column and row
    bool topDown = false;
    bool clipsTexts = false;  // where a line doesn't quite fit

    int width() const { return size.cx - margins.left - margins.right; }
    int height() const { return size.cy - margins.top - margins.bottom; }
};
Paper PaperOf(const ZVE_OBJECT& object);

// A row with the headers above it and the trailers below stays together: that is a block, and the summary is
// the last.
struct Strip {
    long first = 0;    // block
    int offset = 0;    // of the first block above the strip: what is higher than a page goes on on the next
    long end = 0;      // behind the last block
    int height = 0;    // of what shows
    int repeated = 0;  // of it, headers that stand there again: of groups that began before the strip
    std::vector<Heading> headings{};  // or, of what is higher than a page, those of the reports within
    int cut = 0;  // of the first block: the strip before shows what ends above that, and each whole line
    bool continuesRow = false;  // of the first block; otherwise only headings stand above
};

struct Page {
    std::vector<Strip> strips;  // side by side
};

// From the upper left corner of the paper.
struct PageContents {
    std::vector<Placed> behind;
    std::vector<Placed> rows;
    std::vector<Placed> around;  // headers, footer and what lies before everything
    RECT printed;                // within the margins
    RECT rowsArea;               // cuts what is higher than a page
    bool isBlank = false;        // beside another page, and nobody needs it
};

class Pages {
  public:
    Pages(Placement& placement, Plan& plan);

    Pages(const Pages&) = delete;
    Pages& operator=(const Pages&) = delete;
    ~Pages();

    // Makes all heights exact. `goesOn` is asked now and then; false: there are only the first pages, and the
    // next call goes on from there.
    bool make(HDC dc, const Paper& paper, const std::function<bool()>& goesOn);
    // Null unless one row may keep everybody waiting: does a piece of the work before its pages are made.
    // False: there was nothing more to do.
    std::function<bool(HDC dc, long row)> prepareMore;
    void forget();
    bool made() const { return !pages_.empty() && !making_; }
    // Only a damaged object has more. What comes behind them is on no page.
    static constexpr long kMost = 2'000'000;
    bool areTooMany() const { return count() >= kMost; }
    // Nothing changes any more in the pages up to that one, from 0.
    bool reaches(long page) const { return made() || page + 1 < count(); }
    bool reachesRow(long row) const { return count() && reaches(pageOf(row)); }
    // Somebody would have liked to know a page before all were made.
    void miss() { missed_ = true; }
    bool missed() const { return missed_ && !made(); }

    long count() const { return static_cast<long>(pages_.size()); }  // so far
    int countAcross() const { return static_cast<int>(sheets_.size()); }
    const Paper& paper() const { return paper_; }
    long pageOf(long row) const;  // from 0
    zve::RowRange rowsOn(long page) const;
    // Without one that goes on there from the page before: each is counted once.
    zve::RowRange rowsBegunOn(long page) const;
    zve::PagePosition position(long page, int across) const;
    // From the block's upper end: a higher one goes on on other pages.
    Span partOn(long page, long block) const;

    // The contents may be those of another page: their memory is used again.
    void place(HDC dc, long page, int across, PageContents& contents);

  private:
    struct Making;
    void placeFilled(HDC dc, long page, int across, PageContents& contents);
    void take(HDC dc, long block);
    bool beginsPage(long block) const;
    Cuts cutsOf(HDC dc, long block);
    bool restartsNumbers(const Page& page) const;
    int repeatedHeight(long block);
    void placeHeadings(HDC dc, const Strip& strip, std::vector<Placed>& placed);
    void placeBlocks(HDC dc, const Strip& strip, std::vector<Placed>& placed);
    void placeStrip(HDC dc, const Strip& strip, POINT at, bool first, std::vector<Placed>& placed);
    void placeLabels(HDC dc, const Strip& strip, std::vector<Placed>& placed);
    void repeatHeadings(std::size_t first, std::size_t columns, std::vector<Placed>& placed) const;
    int columnsWithRoom() const;
    int labelRowsWithRoom() const;
    SIZE labelsEnd() const;  // on the paper
    bool isInEachColumn(const Item& heading) const;
    int columnStep() const;
    int room() const;  // for blocks, from header to footer

    Placement& placement_;
    Plan& plan_;
    Paper paper_;
    std::vector<Sheet> sheets_{Sheet()};  // side by side
    std::vector<Page> pages_;
    std::vector<long> numberings_;  // the pages from which numbers begin with 1
    std::unique_ptr<Making> making_;
    bool missed_ = false;
};

}  // namespace control
