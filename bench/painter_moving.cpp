// A step of the arrow key with all controls selected, and taking it back, beside the same items in a
// QGraphicsScene with a QUndoStack. Both times hold what the person waits for: the repaint, too.
#include <QApplication>
#include <QGraphicsItem>
#include <QGraphicsScene>
#include <QGraphicsView>
#include <QPainter>
#include <QUndoCommand>
#include <QUndoStack>
#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "painter/editing/new_control.h"
#include "painter/frame/entry.h"
#include "painter/load/client_area.h"
#include "painter/load/open_object.h"
#include "painter/load/painter_record.h"
#include "painter/selection/selection.h"
#include "painter/views/gestures.h"
#include "timing.h"

namespace {

constexpr int kWidth = 1000;
constexpr int kHeight = 700;
constexpr int kColumns = 10;
constexpr int kCellWidth = 98;
constexpr int kCellHeight = 14;
constexpr int kTimes = 60;

POINT CellAt(int index, int count) {
    const int rows = (count + kColumns - 1) / kColumns;
    return {10 + index % kColumns * kCellWidth, 10 + index / kColumns * std::max(1, 650 / rows)};
}

struct Times {
    double move;
    double undo;
};

// In microseconds, with all that follows.
template <class Change>
double Time(const Change& change) {
    return 1e3 * Milliseconds([&] {
               change();
               PumpMessages();
           });
}

template <class Move, class Undo>
Times MeasureBoth(const Move& move, const Undo& undo) {
    std::vector<double> moved, undone;
    for (int i = 0; i < kTimes; ++i) {
        moved.push_back(Time(move));
        undone.push_back(Time(undo));
    }
    return {MedianOf(std::move(moved)), MedianOf(std::move(undone))};
}

// ---- The painter ----

LRESULT DesignProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    PZV_PAINTER* painter = pzvPainterOf(window);
    if (message == WM_COMMAND && painter && lParam && !painter->clearingSelection)
        return pzvAnswerSurface(*painter, HIWORD(wParam));
    return DefWindowProc(window, message, wParam, lParam);
}

Times InPainter(int count) {
    KX_APPRECORD app;
    app.serviceRegistry = std::make_shared<KXServiceRegistry>();
    app.newControlDefaults.emplace();
    app.newControlDefaults->text = {.height = -8, .face = "Arial"};
    const HWND window = CreateWindowEx(0, "BenchDesign", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                       nullptr, nullptr, nullptr, nullptr);
    auto painter = pzvCreatePainterRecord(&app, pzvCreateServices(&app), window, window);
    pzvResizeSurface(*painter, kWidth, kHeight, SIZE_RESTORED);
    const PZV_COMPILED object(zveCompile("release 9;\nzevoform(units=1)\ndetail(height=690)\n"));
    pzvOpenCompiled(*painter, object.get(), PZV_ORIGIN::EDITED);
    kxDrawSnapGrid(painter->surface, false);
    std::vector<HGOB> gobs;
    for (int i = 0; i < count; ++i) {
        PZV_SAVEDCONTROL text = pzvNewText(*painter, "Object " + std::to_string(i));
        const POINT at = CellAt(i, count);
        text.place.rect = {at.x, at.y, at.x + kCellWidth - 4, at.y + kCellHeight};
        gobs.push_back(pzvAddControl(*painter, text)->gob);
    }
    pzvSelectGobs(*painter, gobs);
    PumpMessages();
    const int left = kxDrawGetGobPlace(painter->surface, gobs.front()).rect.left;
    const Times times = MeasureBoth(
        [&] {
            SendMessage(painter->surface, WM_KEYDOWN, VK_RIGHT, 1);
            if (kxDrawGetGobPlace(painter->surface, gobs.front()).rect.left != left + 1)
                GiveUp("the controls didn't move");
        },
        [&] { painter->undoStack->Undo(); });
    if (kxDrawGetGobPlace(painter->surface, gobs.front()).rect.left != left)
        GiveUp("the controls didn't come back");
    painter.reset();
    DestroyWindow(window);
    return times;
}

// ---- The peer ----

class Cell final : public QGraphicsItem {
  public:
    explicit Cell(int index) : text_(QString("Object %1").arg(index)) { setFlag(ItemIsSelectable); }
    QRectF boundingRect() const override { return QRectF(-3, -3, kCellWidth + 2, kCellHeight + 6); }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override {
        painter->drawText(QRect(0, 0, kCellWidth - 4, kCellHeight), Qt::TextSingleLine, text_);
        if (isSelected())
            for (const int x : {-2, kCellWidth - 6})
                for (const int y : {-2, kCellHeight - 2}) painter->fillRect(x, y, 4, 4, Qt::black);
    }

  private:
    QString text_;
};

class Move final : public QUndoCommand {
  public:
    explicit Move(QList<QGraphicsItem*> items) : items_(std::move(items)) {
        for (const QGraphicsItem* item : items_) before_.push_back(item->pos());
    }
    void redo() override {
        for (QGraphicsItem* item : items_) item->moveBy(1, 0);
    }
    void undo() override {
        for (qsizetype i = 0; i < items_.size(); ++i) items_[i]->setPos(before_[i]);
    }

  private:
    QList<QGraphicsItem*> items_;
    QList<QPointF> before_;
};

Times InScene(int count) {
    QGraphicsScene scene;
    QFont font("Arial");
    font.setPixelSize(11);
    for (int i = 0; i < count; ++i) {
        auto* cell = new Cell(i);
        const POINT at = CellAt(i, count);
        cell->setPos(at.x, at.y);
        scene.addItem(cell);
        cell->setSelected(true);
    }
    QGraphicsView view(&scene);
    view.setFont(font);
    view.setFrameShape(QFrame::NoFrame);
    view.setSceneRect(0, 0, kWidth, kHeight);
    view.resize(kWidth, kHeight);
    view.show();
    PumpMessages();
    QUndoStack steps;
    return MeasureBoth([&] { steps.push(new Move(scene.selectedItems())); }, [&] { steps.undo(); });
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    PZV_Startup();
    WNDCLASS design;
    design.lpfnWndProc = DesignProcedure;
    design.lpszClassName = "BenchDesign";
    RegisterClass(design);
    std::printf("microseconds in the painter, in the scene, and their ratio\n%8s  %-24s %-24s\n", "controls",
                "move", "undo");
    for (const int count : Sizes({100, 1000, 4000})) {
        const Times mine = InPainter(count);
        const Times peer = InScene(count);
        std::printf("%8d  %8.0f %8.0f %5.2f  %8.0f %8.0f %5.2f\n", count, mine.move, peer.move,
                    mine.move / peer.move, mine.undo, peer.undo, mine.undo / peer.undo);
    }
    return 0;
}
