/*
 * Lays out a tree of splits, tabs and views inside a widget and lets a person drag the gaps
 * between neighbours. arrange() walks the tree to rebuild the lists of gaps, frames and places,
 * and moves, shows or hides the views' windows only after the walk. Painting uses the frames, and
 * the mouse handlers search the gaps, which point into the tree last arranged. Dragging a gap
 * changes the shares in the nodes and arranges again; the owner is told on release.
 */
#include "host/services/pane_area.h"
#include "host/look/widget_window.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>
#include <cmath>
#include <numeric>

#include "win32/core/window_object.h"
#include "win32/gdi.h"
#include "win32/gdi/qt_bridge.h"

namespace host {
namespace {

constexpr int kGap = 5;
constexpr int kSmallestPane = 60;

double SumOfShares(const std::vector<LayoutNode*>& nodes) {
    return std::accumulate(nodes.begin(), nodes.end(), 0.0,
                           [](double sum, const LayoutNode* node) { return sum + node->share; });
}

// When the room changes, the largest takes the difference and the others keep their sizes, unless it would
// have less than half its share left.
std::vector<int> SizesOf(const std::vector<LayoutNode*>& nodes, int chosenRoom, int room) {
    // Shares 1, 1, 2 chosen in 400 pixels give 100, 100, 200. In a room of 300 the others want 200
    // and may have 225, so they keep 100 each and the largest gets 100. In a room of 200 they may
    // have only 150, so the scale is 0.75 and the sizes are 75, 75, 50. The list must not be
    // empty.
    const double sum = SumOfShares(nodes);
    const auto largest = std::ranges::max_element(nodes, {}, &LayoutNode::share);
    const double others = chosenRoom * (sum - (*largest)->share) / sum;
    const double most = room * (1 - (*largest)->share / sum / 2);
    const double scale = others > most ? most / others : 1;
    std::vector<int> sizes;
    for (const LayoutNode* node : nodes)
        sizes.push_back(static_cast<int>(std::lround(scale * chosenRoom * node->share / sum)));
    int& rest = sizes[static_cast<std::size_t>(largest - nodes.begin())];
    // Set to 0 first so that its own rounded size isn't counted; the rest then also absorbs the
    // rounding of the others.
    rest = 0;
    rest = std::max(0, room - std::accumulate(sizes.begin(), sizes.end(), 0));
    return sizes;
}

// Of views in front, the first one speaks for a tab that holds several.
LayoutNode* SpeakerOf(LayoutNode& tab) {
    return ViewsOf(tab).front();
}

}  // namespace

PaneArea::PaneArea(QWidget* parent) : QWidget(parent) {
    // Without tracking, moves arrive only while a button is down, and the cursor could not change
    // over a gap.
    setMouseTracking(true);
}

bool PaneArea::isSeen(const LayoutNode& node) const {
    if (node.kind == LayoutNode::Kind::View) return owner_->seenPane(node) != nullptr;
    // A split or tab group without a seen view takes no room at all. The place functions are
    // called for seen nodes only, so their lists of seen children are never empty.
    return std::ranges::any_of(node.children, [this](const auto& child) { return isSeen(*child); });
}

void PaneArea::arrange() {
    if (!owner_ || !owner_->layout()) return;
    usedHeaders_ = 0;
    gaps_.clear();
    frames_.clear();
    places_.clear();
    if (isSeen(*owner_->layout())) place(*owner_->layout(), rect());
    // Headers left over from a larger layout are hidden and kept for reuse.
    for (std::size_t i = usedHeaders_; i < headers_.size(); ++i) headers_[i]->hide();
    update();
    // Views answer their size with messages that may lead back here.
    const auto places = places_;
    for (const auto& [window, room] : places) {
        const bool seen = !room.isEmpty();
        if (seen) MoveWindow(window, room.x(), room.y(), room.width(), room.height(), true);
        // The window's own style bit, which doesn't depend on whether its parents are visible.
        // Comparing it avoids needless ShowWindow calls.
        const bool shown = GetWindowLong(window, GWL_STYLE) & WS_VISIBLE;
        if (shown != seen) ShowWindow(window, seen ? SW_SHOWNOACTIVATE : SW_HIDE);
    }
}

void PaneArea::place(LayoutNode& node, const QRect& room) {
    if (node.isSplit()) {
        placeSplit(node, room);
        return;
    }
    // A lone view is handled as a group with one tab, itself, so it gets a header too.
    std::vector<LayoutNode*> tabs;
    if (node.kind == LayoutNode::Kind::View) tabs.push_back(&node);
    for (const auto& child : node.children)
        if (isSeen(*child)) tabs.push_back(child.get());
    placeGroup(node, tabs, room);
}

void PaneArea::placeSplit(LayoutNode& split, const QRect& room) {
    std::vector<LayoutNode*> seen;
    for (const auto& child : split.children)
        if (isSeen(*child)) seen.push_back(child.get());
    // Rows take the present length as chosenRoom each time, so their heights follow the shares.
    // Columns keep theirs once painted, so SizesOf lets the widest one take the difference when
    // the window is resized.
    const bool rows = split.kind == LayoutNode::Kind::Rows;
    const int gaps = static_cast<int>(seen.size() - 1) * kGap;
    const int length = std::max(0, (rows ? room.height() : room.width()) - gaps);
    // Until it was on the screen, a window is on its way to its size.
    if (rows || !wasPainted_ || split.chosenRoom == 0) split.chosenRoom = length;
    const std::vector<int> sizes = SizesOf(seen, split.chosenRoom, length);
    const auto part = [&](int from, int size) {
        return rows ? QRect(room.x(), room.y() + from, room.width(), size)
                    : QRect(room.x() + from, room.y(), size, room.height());
    };
    // Three equal children in 610 pixels: two gaps leave a length of 600, the children start at 0,
    // 205 and 410, and the gaps lie at 200 and 405.
    int from = 0;
    for (std::size_t i = 0; i < seen.size(); ++i) {
        place(*seen[i], part(from, sizes[i]));
        from += sizes[i];
        if (i + 1 < seen.size())
            gaps_.push_back({part(from, kGap), rows ? Qt::Vertical : Qt::Horizontal, seen[i], seen[i + 1],
                             length, SumOfShares(seen) / std::max(1, length)});
        from += kGap;
    }
}

void PaneArea::placeGroup(LayoutNode& group, const std::vector<LayoutNode*>& tabs, const QRect& room) {
    // The front tab may have been closed or withdrawn since; the first seen one then takes its
    // place.
    if (std::ranges::find(tabs, group.front) == tabs.end()) group.front = tabs.front();
    const int index = static_cast<int>(std::ranges::find(tabs, group.front) - tabs.begin());
    std::vector<PaneHeader::Tab> titles;
    bool current = false;
    for (LayoutNode* tab : tabs) {
        const LayoutNode* speaker = SpeakerOf(*tab);
        const Pane* pane = owner_->seenPane(*speaker);
        titles.push_back({speaker->code, QString::fromStdString(pane ? pane->title : speaker->code),
                          QString::fromStdString(pane ? pane->subtitle : ""),
                          pane && pane->view->IsClosable()});
        current = current || (pane && (pane->view->GetState() & IVS_STATE_ACTIVE));
    }
    // Nested groups may lengthen headers_ further down; this reference is to the widget, not to
    // the vector's element, and stays good.
    PaneHeader& header = nextHeader();
    header.show(titles, index, current);
    const int height = std::min(header.sizeHint().height(), room.height());
    header.setGeometry(room.x() + 1, room.y(), std::min(header.sizeHint().width(), room.width() - 2), height);
    // The frame begins on the header's last pixel row, so the header covers the frame's top line
    // where the two meet.
    const QRect below = room.adjusted(0, height - 1, 0, 0);
    for (LayoutNode* tab : tabs) {
        // A view must go to placeView: place() would make it a group of its own again and never
        // end. Views of the tabs behind are listed with an empty room, which hides them.
        if (tab == tabs[static_cast<std::size_t>(index)])
            tab->kind == LayoutNode::Kind::View ? placeView(*tab, below) : place(*tab, below);
        else
            for (const LayoutNode* view : ViewsOf(*tab)) hideView(*view);
    }
    header.raise();
}

void PaneArea::placeView(const LayoutNode& view, const QRect& room) {
    frames_.push_back(room);
    // One pixel on each side is left for the frame. A room 2 pixels wide or less leaves nothing
    // inside, so the view is hidden.
    const QRect inside = room.adjusted(1, 1, -1, -1);
    places_.emplace_back(owner_->seenPane(view)->view->GetWindowHandle(),
                         inside.isValid() ? inside : QRect());
}

void PaneArea::hideView(const LayoutNode& view) {
    if (const Pane* pane = owner_->seenPane(view))
        places_.emplace_back(pane->view->GetWindowHandle(), QRect());
}

PaneHeader& PaneArea::nextHeader() {
    if (usedHeaders_ == headers_.size())
        headers_.push_back(new PaneHeader(
            this, [this](const std::string& code) { owner_->choose(code); },
            [this](const std::string& code) { owner_->close(code); }));
    return *headers_[usedHeaders_++];
}

void PaneArea::paintEvent(QPaintEvent*) {
    wasPainted_ = true;
    QPainter painter(this);
    painter.fillRect(rect(), win32::ToQColor(GetSysColor(COLOR_BTNFACE)));
    painter.setPen(win32::ToQColor(GetSysColor(COLOR_ACTIVEBORDER)));
    painter.setBrush(win32::ToQColor(GetSysColor(COLOR_WINDOW)));
    // With a pen one pixel wide, drawRect reaches one pixel beyond the rectangle's width and
    // height, hence the smaller one.
    for (const QRect& frame : frames_) painter.drawRect(frame.adjusted(0, 0, -1, -1));
}

void PaneArea::resizeEvent(QResizeEvent*) {
    arrange();
}

const PaneArea::Gap* PaneArea::gapAt(QPoint point) const {
    const auto found =
        std::ranges::find_if(gaps_, [point](const Gap& gap) { return gap.place.contains(point); });
    return found == gaps_.end() ? nullptr : &*found;
}

void PaneArea::mousePressEvent(QMouseEvent* event) {
    const Gap* gap = event->button() == Qt::LeftButton ? gapAt(event->pos()) : nullptr;
    if (!gap) return;
    // Must come before the shares are read below, since it rewrites them to match the sizes on the
    // screen.
    chooseShares(*gap);
    // An index, because arrange() refills gaps_ during the drag and a pointer would dangle.
    draggedGap_ = static_cast<std::size_t>(gap - gaps_.data());
    dragStart_ = event->pos();
    startShares_[0] = gap->before->share;
    startShares_[1] = gap->behind->share;
}

void PaneArea::mouseMoveEvent(QMouseEvent* event) {
    if (draggedGap_ && *draggedGap_ < gaps_.size()) {
        const QPoint way = event->pos() - dragStart_;
        // A copy, since moveGap arranges anew and clears gaps_ while it still runs. The way is
        // measured from the press, so rounding doesn't add up from move to move.
        const Gap gap = gaps_[*draggedGap_];
        moveGap(gap, gap.direction == Qt::Vertical ? way.y() : way.x());
        return;
    }
    const Gap* gap = gapAt(event->pos());
    if (!gap)
        unsetCursor();
    else
        setCursor(gap->direction == Qt::Vertical ? Qt::SplitVCursor : Qt::SplitHCursor);
}

void PaneArea::mouseReleaseEvent(QMouseEvent*) {
    // The drag is ended before the owner is called, which happens even if the gap never moved.
    if (std::exchange(draggedGap_, {})) owner_->gapMoved();
}

// What is seen becomes what the person wants.
void PaneArea::chooseShares(const Gap& gap) {
    LayoutNode& split = *gap.before->parent;
    std::vector<LayoutNode*> seen;
    for (const auto& child : split.children)
        if (isSeen(*child)) seen.push_back(child.get());
    // Shares 1, 1, 2 chosen in 400 pixels and seen in 300 as 100 each become 4/3 each. Their sum
    // stays 4, and pixels and shares agree again, so the gap doesn't jump when the drag begins.
    const std::vector<int> sizes = SizesOf(seen, split.chosenRoom, gap.room);
    for (std::size_t i = 0; i < seen.size(); ++i) seen[i]->share = sizes[i] * gap.sharePerPixel;
    split.chosenRoom = gap.room;
}

void PaneArea::moveGap(const Gap& gap, int pixels) {
    const double both = startShares_[0] + startShares_[1];
    // Half of both is the upper limit, or the bounds of clamp would cross: two panes with 100
    // pixels together stay at 50 each instead of asking for 60.
    const double smallest = std::min(kSmallestPane * gap.sharePerPixel, both / 2);
    gap.before->share = std::clamp(startShares_[0] + pixels * gap.sharePerPixel, smallest, both - smallest);
    // The sum of the two stays the same, so the other children of the split keep their sizes.
    gap.behind->share = both - gap.before->share;
    arrange();
}

HWND CreatePaneArea(HWND document) {
    const HWND area = CreateWidgetWindow<PaneArea>("KXPANEAREA", document);
    RECT room;
    GetClientRect(document, &room);
    // A client rectangle starts at 0, 0, so its right and bottom are the width and height.
    MoveWindow(area, 0, 0, room.right, room.bottom, true);
    return area;
}

PaneArea* PaneAreaOf(HWND window) {
    // Null when the window's widget is of another type.
    return dynamic_cast<PaneArea*>(win32::ClientWidget(window));
}

}  // namespace host
