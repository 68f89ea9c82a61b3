// Framed texts on the drawing surface beside the same texts as items of a QGraphicsView: a full repaint, the
// same with everything selected, the object under a point, the objects in a lasso, and a short drag that
// moves an object and repaints what it uncovers.
#include <QApplication>
#include <QGraphicsItem>
#include <QGraphicsScene>
#include <QGraphicsView>
#include <QPainter>
#include <QScrollBar>
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <string>
#include <vector>

#include "surface/hit_test.h"
#include "surface/surface.h"
#include "timing.h"

namespace {

constexpr int kColumns = 10;
constexpr int kCellWidth = 100;
constexpr int kCellHeight = 20;
constexpr int kWidth = kColumns * kCellWidth;
constexpr int kHeight = 700;
constexpr int kPixels = 1;
constexpr int kTimes = 200;

volatile std::size_t found = 0;
int cellsPainted = 0;

RECT CellOf(int index) {
    const int x = index % kColumns * kCellWidth;
    const int y = index / kColumns * kCellHeight;
    return {x + 2, y + 2, x + kCellWidth - 2, y + kCellHeight - 2};
}

class Cell final : public QGraphicsItem {
  public:
    explicit Cell(int index) : text_(QString("Object %1").arg(index)) {
        const RECT place = CellOf(index);
        setPos(place.left, place.top);
        setFlag(ItemIsSelectable);
    }
    QRectF boundingRect() const override { return QRectF(0, 0, kCellWidth - 3, kCellHeight - 3); }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override {
        painter->fillRect(0, 0, kCellWidth - 4, kCellHeight - 4, Qt::white);
        painter->drawRect(0, 0, kCellWidth - 4, kCellHeight - 4);
        painter->drawText(QRect(0, 0, kCellWidth - 4, kCellHeight - 4), Qt::TextSingleLine, text_);
        if (isSelected())
            for (const int x : {0, kCellWidth - 7})
                for (const int y : {0, kCellHeight - 7}) painter->fillRect(x, y, 4, 4, Qt::black);
        ++cellsPainted;
    }

  private:
    QString text_;
};

// The median, in microseconds, of a step with all that follows from it.
template <class Step>
double Measure(const Step& step) {
    std::vector<double> spent;
    for (int i = 0; i < kTimes; ++i) {
        spent.push_back(1e3 * Milliseconds([&] {
                            step(i);
                            PumpMessages();
                        }));
    }
    return MedianOf(std::move(spent));
}

// The mean, in microseconds, of questions too short to be timed one by one; of the processor's time.
template <class Question>
double MeasureMany(const Question& question) {
    constexpr int kMany = 20000;
    const std::clock_t start = std::clock();
    for (int i = 0; i < kMany; ++i) found = found + question(i);
    return static_cast<double>(std::clock() - start) * 1e6 / CLOCKS_PER_SEC / kMany;
}

struct Times {
    double repaint;
    double selected;
    double hit;
    double lasso;
    double drag;
};

POINT PointAt(int i) {
    return {i * 37 % kWidth, i * 53 % kHeight};
}

RECT LassoAt(int i) {
    const POINT corner = PointAt(i);
    return {corner.x, corner.y, corner.x + 250, corner.y + 120};
}

Times OnSurface(int count) {
    const HWND owner = CreateWindowEx(0, "BenchOwner", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                      nullptr, nullptr, nullptr, nullptr);
    const HWND window = CreateWindowEx(0, SURFACE_CLASS, "", WS_CHILD | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                       owner, nullptr, nullptr, nullptr);
    kxDrawSetUnits(window, kPixels);
    kxDrawSnapGrid(window, false);
    const HATTR font = kxDrawFont(window, -8, 0, 400, false, false, false, 0, 2, 2, "Arial", true);
    const HATTR white = kxDrawBkgrnd(window, OPAQUE, 0xFFFFFF);
    const HSECTION band = kxDrawSection(window, nullptr, 1, count / kColumns * kCellHeight + kHeight,
                                        "Detail", 0x20000000, nullptr);
    HGOB first = nullptr;
    constexpr DWORD kBox = 2 << 16;
    for (int i = 0; i < count; ++i) {
        const RECT r = CellOf(i);
        const HGOB gob = kxDrawText(window, band, nullptr, font, white, "Object " + std::to_string(i), 0,
                                    kBox, r.left, r.top, r.right, r.bottom, false, 1);
        first = first ? first : gob;
    }
    PumpMessages();

    Times times{};
    times.repaint = Measure([&](int) { InvalidateRect(window, nullptr, true); });
    {
        const surface::ContextRef context(window);
        times.hit = MeasureMany([&](int i) { return surface::HitTest(*context, PointAt(i)) != nullptr; });
    }
    times.lasso = MeasureMany([&](int i) { return kxDrawGetGobsNear(window, LassoAt(i)).size(); });
    kxDrawHilite(window, first);
    times.drag = Measure([&](int i) {
        const auto at = static_cast<unsigned>(10 + i);
        SendMessage(window, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(at, at));
        SendMessage(window, WM_MOUSEMOVE, MK_LBUTTON, MAKELPARAM(at + 1, at + 1));
        SendMessage(window, WM_LBUTTONUP, 0, MAKELPARAM(at + 1, at + 1));
    });
    RECT moved;
    kxDrawGetGobRect(window, first, &moved);
    if (moved.left != CellOf(0).left + kTimes) GiveUp("the object didn't follow the drag");
    const HGOB all = kxDrawGroup(window, nullptr, nullptr);
    while (kxDrawGetGobFirst(window) != all) kxDrawGroupAdd(window, all, kxDrawGetGobFirst(window));
    kxDrawHilite(window, all);
    PumpMessages();
    times.selected = Measure([&](int) { InvalidateRect(window, nullptr, true); });
    DestroyWindow(owner);
    return times;
}

Times OnScene(int count) {
    QGraphicsScene scene;
    QFont font("Arial");
    font.setPixelSize(11);
    std::vector<QGraphicsItem*> cells;
    for (int i = 0; i < count; ++i) {
        cells.push_back(new Cell(i));
        scene.addItem(cells.back());
    }
    QGraphicsView view(&scene);
    view.setFont(font);
    view.setFrameShape(QFrame::NoFrame);
    view.setAlignment(Qt::AlignLeft | Qt::AlignTop);
    view.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    view.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    view.setSceneRect(0, 0, kWidth, std::max(kHeight, count / kColumns * kCellHeight));
    view.resize(kWidth, kHeight);
    view.show();
    PumpMessages();
    view.verticalScrollBar()->setValue(0);
    PumpMessages();

    Times times{};
    times.repaint = Measure([&](int) { view.viewport()->update(); });
    times.hit = MeasureMany([&](int i) {
        const POINT point = PointAt(i);
        return view.itemAt(point.x, point.y) != nullptr;
    });
    times.lasso = MeasureMany([&](int i) {
        const RECT r = LassoAt(i);
        return static_cast<std::size_t>(scene
                                            .items(QRectF(r.left, r.top, r.right - r.left, r.bottom - r.top),
                                                   Qt::IntersectsItemBoundingRect)
                                            .size());
    });
    times.drag = Measure([&](int i) {
        const int before = cellsPainted;
        cells.front()->setPos(3 + i, 3 + i);
        while (cellsPainted == before) PumpMessages();
    });
    for (QGraphicsItem* cell : cells) cell->setSelected(true);
    PumpMessages();
    times.selected = Measure([&](int) { view.viewport()->update(); });
    return times;
}

void Print(double mine, double peer) {
    std::printf("  %8.1f %8.1f %5.2f", mine, peer, mine / peer);
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    KXZVD_Init(nullptr);
    WNDCLASS owner;
    owner.lpfnWndProc = DefWindowProc;
    owner.lpszClassName = "BenchOwner";
    RegisterClass(owner);

    std::printf("microseconds on the surface, in the scene, and their ratio\n");
    std::printf("%7s  %-23s  %-23s  %-23s  %-23s  %-23s\n", "objects", "repaint", "all selected", "hit test",
                "lasso", "drag and drop");
    for (const int count : Sizes({100, 1000, 10000})) {
        const Times mine = OnSurface(count);
        const Times peer = OnScene(count);
        std::printf("%7d", count);
        Print(mine.repaint, peer.repaint);
        Print(mine.selected, peer.selected);
        Print(mine.hit, peer.hit);
        Print(mine.lasso, peer.lasso);
        Print(mine.drag, peer.drag);
        std::printf("\n");
    }
    return 0;
}
