#include "control/layout/pages.h"

#include <algorithm>

#include "control/layout/filled_rows.h"
#include "control/layout/measuring.h"
#include "control/layout/visible_part.h"
#include "control/paper.h"
#include "scope/meanwhile.h"

namespace control {

namespace {

constexpr int kRounding = 2;
constexpr int kFar = 1'000'000'000;  // only a damaged object has anything there

int Near(std::int64_t measure) {
    return static_cast<int>(std::clamp<std::int64_t>(measure, -kFar, kFar));
}

// Each is rounded on its own: one rounded step would drift from label to label.
template <class ToPixels>
std::vector<int> LabelPlaces(int margin, std::int64_t step, int count, const ToPixels& toPixels) {
    std::vector<int> places;
    for (int i = 0; i < count; ++i) places.push_back(toPixels(Near(margin + step * i)));
    return places;
}

// A label of which less than half would show goes to the next sheet.
int CountBefore(int end, const std::vector<int>& places, int length) {
    const auto shows = [&](int place) { return std::int64_t{place} + length / 2 <= end; };
    return std::max(static_cast<int>(std::ranges::count_if(places, shows)), 1);
}

}  // namespace

Paper PaperOf(const ZVE_OBJECT& object) {
    constexpr int kLandscape = 1;  // in the object; printers have another number for it
    constexpr int kMostBeside = 500;
    const ZVE_OBJECTSETTINGS settings = zveGetObjectSettings(&object);
    const ZVE_PRINTSETTINGS& print = settings.print;
    const ZVE_LABELSETTINGS& label = settings.label;
    const SIZE dpi = ScreenResolution();
    const auto x = [&](int units) { return Near(looks::UnitsToPixelsX(settings.units, dpi.cx, units)); };
    const auto y = [&](int units) { return Near(looks::UnitsToPixelsY(settings.units, dpi.cy, units)); };
    Paper paper;
    paper.kind = GetPaperSize(print.paperSize) == SIZE{} ? GetUsualPaper() : print.paperSize;
    paper.landscape = print.orientation == kLandscape;
    SIZE size = GetPaperSize(paper.kind);
    if (paper.landscape) std::swap(size.cx, size.cy);
    paper.size = {MulDiv(size.cx, dpi.cx, 1000), MulDiv(size.cy, dpi.cy, 1000)};
    paper.margins = {x(print.marginLeft), y(print.marginTop), x(print.marginRight), y(print.marginBottom)};
    paper.columns = std::clamp(print.columns, 1, kMostBeside);
    paper.columnWidth = x(print.columnWidth);
    paper.clipsTexts = print.clipText;
    if (label.width > 0 && label.height > 0) {
        paper.labelRows = std::clamp(label.rows, 1, kMostBeside);
        paper.columns = std::clamp(label.columns, 1, kMostBeside);
        paper.label = {x(label.width), y(label.height)};
        paper.labelStep = {x(Near(std::int64_t{label.width} + label.columnSpacing)),
                           y(Near(std::int64_t{label.height} + label.rowSpacing))};
        paper.labelLefts =
            LabelPlaces(print.marginLeft, std::int64_t{label.width} + label.columnSpacing, paper.columns, x);
        paper.labelTops =
            LabelPlaces(print.marginTop, std::int64_t{label.height} + label.rowSpacing, paper.labelRows, y);
        paper.columns = CountBefore(paper.size.cx - paper.margins.right, paper.labelLefts, paper.label.cx);
        paper.labelRows = CountBefore(paper.size.cy - paper.margins.bottom, paper.labelTops, paper.label.cy);
        paper.topDown = label.topDown;
    }
    return paper;
}

int Pages::room() const {
    int height = paper_.height() - plan_.footer.height;
    for (const Band& band : plan_.headers) height -= band.height;
    // Headers may leave no room at all; rows are printed nevertheless.
    return std::max(height, ScreenResolution().cy);
}

bool Pages::beginsPage(long block) const {
    if (block == 0 || block == placement_.heights().count() - 1) return false;
    if (plan_.isRichText) return true;
    const auto begun = plan_.groups.begin() + static_cast<std::ptrdiff_t>(placement_.levelOf(block));
    return std::any_of(begun, plan_.groups.end(), [](const Group& group) { return group.header.beginsPage; });
}

bool Pages::restartsNumbers(const Page& page) const {
    const long block = page.strips.front().first;
    if (page.strips.front().offset || block == placement_.heights().count() - 1) return false;
    if (plan_.isRichText) return true;
    const auto begun = plan_.groups.begin() + static_cast<std::ptrdiff_t>(placement_.levelOf(block));
    return std::any_of(begun, plan_.groups.end(), [](const Group& group) { return group.resetPageCount; });
}

namespace {

// Fills one strip after the other.
class Filler {
  public:
    using Repeated = std::function<int(long block)>;  // how high what stands above a strip's first block is
    Filler(std::vector<Page>& pages, const Paper& paper, int room, Repeated repeated)
        : pages_(pages),
          stripsOnPage_(static_cast<std::size_t>(paper.labelRows ? 1 : paper.columns)),
          room_(room),
          repeated_(std::move(repeated)) {}

    void beginPage(long block) {
        pages_.emplace_back();
        addStrip(block, 0);
    }

    void beginStrip(long block, int offset, std::vector<Heading> headings = {}) {
        if (pages_.back().strips.size() >= stripsOnPage_) pages_.emplace_back();
        addStrip(block, offset, std::move(headings));
    }

    // A block that fits on a page stays whole, unless something in it asks for a new one.
    // A higher one that was drawn that high begins on its own; what grew goes on where there is room.
    void add(long block, int height, bool hasGrown, const Cuts& cuts) {
        const int contents = height > room_ ? std::min(height, cuts.end) : height;
        const bool isFirst = used_ <= pages_.back().strips.back().repeated;
        const bool goesOnHere = hasGrown && contents > room_ && 4 * used_ <= 3 * room_ &&
                                !cuts.whole.partsHeading(cutAfter(0, contents, cuts));
        if (!isFirst && used_ + contents > room_ && !goesOnHere) beginStrip(block, 0);
        if (used_ + contents > room_ && contents <= room_) used_ = pages_.back().strips.back().repeated = 0;
        int from = 0;
        while (std::ssize(pages_) < Pages::kMost) {
            const int to = cutAfter(from, contents, cuts);
            const bool isLast = to >= contents;
            Strip& strip = pages_.back().strips.back();
            strip.end = block + 1;
            strip.height = used_ = std::min(used_ + (isLast ? height : to) - from, room_);
            if (isLast) return;
            // A line that isn't whole there stands on the next strip.
            const int line = cuts.whole.lineCutAt(to);
            from = line > from ? line : to;
            beginStrip(block, from, cuts.headingsAt(to, room_));
            pages_.back().strips.back().cut = to;
            pages_.back().strips.back().continuesRow = to > cuts.row;
        }
    }

    int left() const { return room_ - used_; }

  private:
    int cutAfter(int from, int height, const Cuts& cuts) const {
        const int end = from + room_ - used_;
        const auto must = std::ranges::upper_bound(cuts.must, from);
        if (must != cuts.must.end() && *must <= end) return *must;
        if (height <= end) return height;
        return cuts.whole.cutBetween(from, end, room_);
    }

    void addStrip(long block, int offset, std::vector<Heading> headings = {}) {
        used_ = offset ? 0 : repeated_(block);
        for (const Heading& heading : headings) used_ += heading.place.end - heading.place.begin;
        pages_.back().strips.push_back({.first = block,
                                        .offset = offset,
                                        .end = block,
                                        .height = used_,
                                        .repeated = used_,
                                        .headings = std::move(headings)});
    }

    std::vector<Page>& pages_;
    std::size_t stripsOnPage_;
    int room_;
    Repeated repeated_;
    int used_ = 0;
};

}  // namespace

struct Pages::Making {
    Making(std::vector<Page>& pages, const Paper& paper, int height, Filler::Repeated repeated)
        : room(height), filler(pages, paper, height, std::move(repeated)) {
        filler.beginPage(0);
    }
    int room;
    Filler filler;
    long next = 0;  // block
};

Pages::Pages(Placement& placement, Plan& plan) : placement_(placement), plan_(plan) {}
Pages::~Pages() = default;

void Pages::forget() {
    pages_.clear();
    making_.reset();
}

// Whoever is asked may change the rows: then it begins anew.
bool Pages::make(HDC dc, const Paper& paper, const std::function<bool()>& goesOn) {
    // To lay out one rich text takes as long as hundreds of rows.
    const long betweenQuestions = plan_.isRichText ? 1 : 256;
    if (made()) return true;
    const FilledRows rows(placement_);
    while (!made()) {
        if (!making_) {
            paper_ = paper;
            if (paper.labelRows)
                paper_.labelRows = labelRowsWithRoom();
            else
                paper_.columns = columnsWithRoom();
            const bool isWide =
                !paper.labelRows && paper_.columns <= 1;  // no margins leave a page without room
            sheets_ = isWide ? SheetsOf(plan_, std::max(paper.width(), ScreenResolution().cx))
                             : std::vector<Sheet>{{.width = paper.width()}};
            making_ = std::make_unique<Making>(pages_, paper_, room(),
                                               [this](long block) { return repeatedHeight(block); });
            numberings_ = {0};
        }
        const bool isRow = making_->next + 1 < placement_.heights().count();
        if (prepareMore && isRow && prepareMore(dc, placement_.firstRow(making_->next))) {
            if (!goesOn()) return false;
            continue;
        }
        const long before = count();
        take(dc, making_->next++);
        for (long page = before; page < count(); ++page)
            if (restartsNumbers(pages_[static_cast<std::size_t>(page)])) numberings_.push_back(page);
        if (making_->next == placement_.heights().count() || areTooMany()) {
            making_.reset();
            plan_.rowsAdded();  // only what depends on the pages is evaluated anew
        } else if (making_->next % betweenQuestions == 0 && !goesOn()) {
            return false;
        }
    }
    return true;
}

void Pages::take(HDC dc, long block) {
    Filler& filler = making_->filler;
    const long end = placement_.heights().count();
    if (const long labels = long{paper_.labelRows} * paper_.columns) {
        if (block && block % labels == 0 && block + 1 < end) filler.beginPage(block);
        pages_.back().strips.back().end = std::min(block + 1, end - 1);
        return;
    }
    if (beginsPage(block)) filler.beginPage(block);
    int height = placement_.blockHeight(dc, block);
    // Nobody wants a page for an empty summary.
    if (block + 1 == end && plan_.summary.items.empty()) height = std::min(height, filler.left());
    const int designed = (block + 1 == end ? plan_.summary : plan_.detail).height;
    filler.add(block, height, designed <= making_->room,
               height > making_->room || plan_.breaksInside ? cutsOf(dc, block) : Cuts());
}

// Headers of groups that go on in a new column or on a new page stand there again, unless they would leave
// little room.
int Pages::repeatedHeight(long block) {
    if (paper_.labelRows) return 0;
    const Measuring dc;
    int height = 0;
    for (std::size_t level = 0; level < placement_.levelOf(block); ++level)
        height += placement_.heightOf(dc, plan_.groups[level].header, placement_.firstRow(block));
    return height <= room() / 2 ? height : 0;
}

// Of a report within the block that has a million rows only some are placed at a time.
Cuts Pages::cutsOf(HDC dc, long block) {
    constexpr int kPages = 16;
    const int height = placement_.blockHeight(dc, block), step = making_->room * kPages;
    CutFinder finder(making_->room);
    int row = 0;
    std::vector<Placed> placed;
    for (int top = 0;; top += step) {
        const bool isLast = height - top <= step;
        placed.clear();
        const int bottom = isLast ? Reach().bottom : top + step;
        const scope::Meanwhile part(placement_.reach, {top, bottom, making_->room});
        placement_.placeBlock(dc, block, 0, placed, false);
        for (Placed& one : placed) {
            if (!one.item && one.band == &plan_.detail) row = one.rect.top;
            const int own = std::min(one.rect.top, one.rect.bottom);
            if ((top > 0 && own < top) || own >= bottom) continue;  // it has its turn
            placement_.breakText(dc, one);
            finder.add(one);
        }
        if (isLast) break;
    }
    Cuts cuts = finder.found();
    cuts.row = row;
    return cuts;
}

long Pages::pageOf(long row) const {
    const long block = placement_.onPaper().slotOf(placement_.numberOnPaper(std::max(row, 1L)));
    const auto first = std::ranges::lower_bound(pages_, block, {},
                                                [](const Page& page) { return page.strips.back().end - 1; });
    return std::min<long>(first - pages_.begin(), count() - 1);
}

zve::RowRange Pages::rowsOn(long page) const {
    const std::vector<Strip>& strips = pages_[static_cast<std::size_t>(page)].strips;
    const Slots& slots = placement_.onPaper();
    return {placement_.fromPaper(slots.firstRow(strips.front().first)),
            placement_.fromPaper(std::min(slots.firstRow(strips.back().end) - 1, slots.rowCount()))};
}

zve::RowRange Pages::rowsBegunOn(long page) const {
    const Strip& first = pages_[static_cast<std::size_t>(page)].strips.front();
    const Strip* next =
        page + 1 < count() ? &pages_[static_cast<std::size_t>(page) + 1].strips.front() : nullptr;
    const bool endsAboveRow = next && next->offset && !next->continuesRow;
    const Slots& slots = placement_.onPaper();
    return {placement_.fromPaper(slots.firstRow(first.first + first.continuesRow)),
            endsAboveRow ? placement_.fromPaper(slots.firstRow(next->first) - 1) : rowsOn(page).last};
}

Span Pages::partOn(long page, long block) const {
    Span part{Reach().top, Reach().bottom};
    const Strip& first = pages_[static_cast<std::size_t>(page)].strips.front();
    if (first.first == block && first.offset) part.begin = first.cut;
    if (page + 1 == count()) return part;
    const Strip& next = pages_[static_cast<std::size_t>(page) + 1].strips.front();
    if (next.first == block && next.offset) part.end = next.cut;
    return part;
}

zve::PagePosition Pages::position(long page, int across) const {
    const auto next = std::ranges::upper_bound(numberings_, page);
    const long end = next == numberings_.end() ? count() : *next;
    return {static_cast<int>(page - next[-1]) + 1, static_cast<int>(end - next[-1]), across, countAcross()};
}

namespace {

// With the reports within it: all that was placed until the ground of the next band.
void MoveBand(const Band& band, int top, int bottom, std::vector<Placed>& from, std::vector<Placed>& placed) {
    const auto ground = std::ranges::find_if(
        from, [&](const Placed& one) { return !one.item && one.band == &band && one.rect.top == top; });
    for (auto one = ground; one != from.end() && (one->item || one->rect.top < bottom); ++one)
        if (one->rect.top >= top && one->rect.bottom <= bottom) placed.push_back(std::move(*one));
}

}  // namespace

void Pages::placeHeadings(HDC dc, const Strip& strip, std::vector<Placed>& placed) {
    int top = 0;
    if (!strip.offset && strip.repeated)
        for (std::size_t level = 0; level < placement_.levelOf(strip.first); ++level)
            top += placement_.placeBand(dc, plan_.groups[level].header, placement_.firstRow(strip.first), top,
                                        placed);
    // Those of reports within are taken from where they stand in the block.
    for (const Heading& heading : strip.headings) {
        const int bottom = top + heading.place.end - heading.place.begin;
        std::vector<Placed> block;
        const scope::Meanwhile only(placement_.reach, {top, bottom});
        placement_.placeBlock(dc, strip.first, top - heading.place.begin, block, false);
        MoveBand(*heading.band, top, bottom, block, placed);
        top = bottom;
    }
}

void Pages::placeBlocks(HDC dc, const Strip& strip, std::vector<Placed>& placed) {
    const auto before = static_cast<std::ptrdiff_t>(placed.size());
    const Span shown{strip.offset ? strip.repeated : 0, strip.height};
    int bottom = strip.repeated - strip.offset;
    const int cut = strip.offset ? bottom + strip.cut : bottom;
    for (long block = strip.first; block < strip.end; ++block) {
        const scope::Meanwhile only(placement_.reach, {shown.begin, shown.end});
        // The rest of a row says no more what the rows below it have in common.
        const bool isFirst = block == strip.first || (strip.offset && block == strip.first + 1);
        placement_.placeBlock(dc, block, bottom, placed, isFirst);
        bottom += placement_.blockHeight(dc, block);
    }
    const bool goesOn = bottom > strip.height;
    if (!goesOn && !strip.offset) return;
    const auto isElsewhere = [&](const Placed& one) {
        const auto [upper, lower] = std::minmax(one.rect.top, one.rect.bottom);
        return (goesOn && upper >= shown.end) || (strip.offset && lower <= cut);
    };
    placed.erase(std::remove_if(placed.begin() + before, placed.end(), isElsewhere), placed.end());
    for (auto one = placed.begin() + before; one != placed.end(); ++one) {
        placement_.breakText(dc, *one);
        Crop(*one, shown, cut);
    }
}

void Pages::placeStrip(HDC dc, const Strip& strip, POINT at, bool first, std::vector<Placed>& placed) {
    if (plan_.isOneGraph) return;
    const auto before = static_cast<std::ptrdiff_t>(placed.size());
    placeHeadings(dc, strip, placed);
    placeBlocks(dc, strip, placed);
    const auto isOnlyInFirst = [](const Placed& one) { return one.item && one.item->onlyInFirstColumn; };
    if (!first)
        placed.erase(std::remove_if(placed.begin() + before, placed.end(), isOnlyInFirst), placed.end());
    const int end = std::min<int>(columnStep(), paper_.size.cx - paper_.margins.right - at.x);
    for (auto one = placed.begin() + before; one != placed.end(); ++one) {
        // Beside other columns the ground of a band ends with its own, and so does a group's long name.
        const bool goesOver =
            one->item && one->item->endsWithColumn && one->rect.left < end && one->rect.right > end;
        if (paper_.columns > 1 && (!one->item || goesOver)) one->rect.right = end;
        OffsetRect(&one->rect, at.x, at.y);
    }
}

// A title across the page would cover itself.
bool Pages::isInEachColumn(const Item& item) const {
    return !item.onlyInFirstColumn && item.printedRight <= std::max(columnStep(), plan_.columnWidth) + kHair;
}

// What an object asks for beyond that would be cut off, unread by anybody.
int Pages::columnsWithRoom() const {
    int width = plan_.columnWidth;
    for (const Band& header : plan_.headers)
        for (const Item& item : header.items)
            if (isInEachColumn(item)) width = std::max(width, item.printedRight);
    const int beside = paper_.width() + kHair - width;
    return std::min(paper_.columns, 1 + std::max(beside, 0) / std::max(columnStep(), 1));
}

SIZE Pages::labelsEnd() const {
    return {paper_.size.cx - paper_.margins.right + kRounding,
            paper_.size.cy - paper_.margins.bottom + kRounding};
}

// A row whose contents don't end on the paper begins the next sheet. Empty edges of labels may lie beyond it.
int Pages::labelRowsWithRoom() const {
    int contents = 0;
    for (const Item& item : plan_.detail.items)
        if (const Form& form = item.usual(); form.visible)
            contents = std::max({contents, int{form.place.top}, int{form.place.bottom}});
    contents = std::min<int>(contents, paper_.label.cy);
    const auto fits = [&](int top) { return top + contents <= labelsEnd().cy; };
    const auto rows = std::ranges::count_if(std::span(paper_.labelTops).first(paper_.labelRows), fits);
    return std::max(static_cast<int>(rows), 1);
}

int Pages::columnStep() const {
    return paper_.labelRows ? paper_.labelStep.cx : paper_.columnWidth ? paper_.columnWidth : plan_.width;
}

void Pages::placeLabels(HDC dc, const Strip& strip, std::vector<Placed>& placed) {
    for (long block = strip.first; block < strip.end; ++block) {
        const int index = static_cast<int>(block - strip.first);
        const int column = paper_.topDown ? index / paper_.labelRows : index % paper_.columns;
        const int row = paper_.topDown ? index % paper_.labelRows : index / paper_.columns;
        const int left = paper_.labelLefts[static_cast<std::size_t>(column)];
        const int top = paper_.labelTops[static_cast<std::size_t>(row)];
        const SIZE room{std::min(paper_.label.cx, labelsEnd().cx - left),
                        std::min(paper_.label.cy, labelsEnd().cy - top)};
        const scope::Meanwhile onLabel(placement_.label, room);
        const std::size_t before = placed.size();
        placeStrip(dc, {.first = block, .end = block + 1, .height = paper_.labelStep.cy}, {left, top}, true,
                   placed);
        // Texts have ended by themselves, up to half a line.
        RECT edge{left, top, left + room.cx, top + room.cy};
        InflateRect(&edge, kRounding, kRounding);
        for (Placed& one : std::span(placed).subspan(before))
            if (one.isWithin || !one.item || !one.item->holdsText()) one.label = edge;
    }
}

namespace {

// Nobody opens a list on paper. Pictures have no border there.
int OnPaper(int border, const Placed& placed) {
    const Item* item = placed.item;
    if (item && (item->kind == ZVE_CONTROLKIND::BITMAP || item->showsPicture)) return looks::kNoBorder;
    switch (border) {
        case looks::kDropDown:
        case looks::kWideDropDown:
        case looks::kSpinButtons:
            return looks::kNoBorder;
        default:
            return border;
    }
}

// By less than a line. The caption of a button never does.
void LetTextsStandOut(std::vector<Placed>& placed) {
    for (Placed& one : placed)
        if (one.item && one.item->kind != ZVE_CONTROLKIND::BUTTON) one.look.textFlags |= DT_NOCLIP;
}

bool StandsBelow(const Placed& one, const Placed& report, int bottom) {
    return one.item && one.rect.top >= bottom && one.rect.left < report.rect.right &&
           report.rect.left < one.rect.right;
}

// The foot of the page belongs to the report that ends there; where another one follows, it keeps its footer.
void LowerFooters(std::vector<Placed>& placed, int foot) {
    for (const Placed& report : placed) {
        if (!report.item || !report.item->footerAtFoot || !report.inner) continue;
        const Band* footer = report.inner->footer();
        const auto ground = std::ranges::find(placed, footer, &Placed::band);
        if (ground == placed.end()) continue;
        const int bottom = ground->rect.bottom;
        if (std::ranges::any_of(placed, [&](const Placed& one) { return StandsBelow(one, report, bottom); }))
            continue;
        for (Placed& one : placed)
            if (one.band == footer) OffsetRect(&one.rect, 0, foot - bottom);
    }
}

// What stands on the first sheet too needs no other one.
bool NeedsSheet(TextBreaker& breaker, HDC dc, const Placed& one, const RECT& sheet) {
    RECT common{};
    return one.item && !one.isAgain && IntersectRect(&common, VisiblePart(breaker, dc, one), sheet);
}

}  // namespace

void Pages::repeatHeadings(std::size_t first, std::size_t columns, std::vector<Placed>& placed) const {
    const std::size_t end = placed.size();
    for (std::size_t column = 1; column < columns; ++column)
        for (std::size_t i = first; i < end; ++i) {
            if (!placed[i].item || !isInEachColumn(*placed[i].item)) continue;
            Placed again = placed[i];
            OffsetRect(&again.rect, static_cast<int>(column) * columnStep(), 0);
            placed.push_back(std::move(again));
        }
}

void Pages::place(HDC dc, long page, int across, PageContents& contents) {
    {
        const FilledRows rows(placement_);
        placeFilled(dc, page, across, contents);
    }
    for (std::vector<Placed>* placed : {&contents.behind, &contents.rows, &contents.around})
        for (Placed& one : *placed)
            if (!one.isWithin) one.row = placement_.fromPaper(one.row);
}

void Pages::placeFilled(HDC dc, long page, int across, PageContents& contents) {
    const Page& wanted = pages_[static_cast<std::size_t>(page)];
    const long row = std::min(rowsOn(page).first, placement_.rowCount());
    const RECT& margins = paper_.margins;
    const Sheet& sheet = sheets_[static_cast<std::size_t>(across) - 1];
    for (std::vector<Placed>* placed : {&contents.behind, &contents.rows, &contents.around}) placed->clear();
    const auto placeBand = [&](Band& band, int top, std::vector<Placed>& placed) {
        const std::size_t before = placed.size();
        const int height = placement_.placeBand(dc, band, row, top, placed);
        for (std::size_t i = before; i < placed.size(); ++i) OffsetRect(&placed[i].rect, margins.left, 0);
        return height;
    };
    const scope::Meanwhile onPage(placement_.page, position(page, across));
    const scope::Meanwhile withItsRows(placement_.rowsOnPage, rowsBegunOn(page));
    const scope::Meanwhile withItsPart(placement_.partOnPage,
                                       [this, page](long block) { return partOn(page, block); });
    const scope::Meanwhile onSheet(placement_.sheet, sheet);
    placement_.display = {paper_.width(), paper_.height()};
    placeBand(plan_.background, margins.top, contents.behind);
    int top = margins.top;
    for (Band& header : plan_.headers) {
        const std::size_t before = contents.around.size();
        const int height = placeBand(header, top, contents.around);
        repeatHeadings(before, wanted.strips.size(), contents.around);
        top += height;
    }
    const int bottom = paper_.size.cy - margins.bottom - plan_.footer.height;
    placeBand(plan_.footer, bottom, contents.around);
    placeBand(plan_.foreground, margins.top, contents.around);
    top = std::min(top, bottom - room());
    if (paper_.labelRows) {
        placeLabels(dc, wanted.strips.front(), contents.rows);
    } else {
        int x = margins.left;
        for (const Strip& strip : wanted.strips) {
            placeStrip(dc, strip, {x, top}, x == margins.left, contents.rows);
            x += columnStep();
        }
    }
    LowerFooters(contents.rows, bottom);
    const int right = margins.left + ShownWidth(sheet, plan_);
    contents.printed = {margins.left, margins.top, right, paper_.size.cy - margins.bottom};
    contents.rowsArea = {margins.left, top, right, bottom};
    contents.isBlank = across > 1;
    TextBreaker breaker(ScreenResolution().cy);
    for (std::vector<Placed>* placed : {&contents.behind, &contents.rows, &contents.around}) {
        if (sheet.isPart()) sheet.take(*placed, margins.left);
        if (!paper_.clipsTexts) LetTextsStandOut(*placed);
        for (Placed& one : *placed) {
            for (int* border : {&one.look.border, &one.look.secondBorder}) *border = OnPaper(*border, one);
            placement_.breakText(dc, one);
            contents.isBlank = contents.isBlank && !NeedsSheet(breaker, dc, one, contents.printed);
        }
    }
}

}  // namespace control

int zvePaperWidth(const ZVE_OBJECT& object) {
    return control::PaperOf(object).width();
}
