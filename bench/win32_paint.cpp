// Framed texts in a window of the layer beside the same texts in a QGraphicsScene: painting the whole view,
// and scrolling it line by line. Both windows are equally large and both draw every object that shows.
#include <QApplication>
#include <QGraphicsItem>
#include <QGraphicsScene>
#include <QGraphicsView>
#include <QPainter>
#include <QScrollBar>
#include <algorithm>
#include <cstdio>
#include <string>
#include <vector>

#include "timing.h"
#include "win32/win32.h"

namespace {

constexpr int kColumns = 10;
constexpr int kCellWidth = 100;
constexpr int kCellHeight = 16;
constexpr int kWidth = kColumns * kCellWidth;
constexpr int kHeight = 800;
constexpr int kLine = 12;

std::vector<std::string> texts;
int scrolled = 0;

void Paint(HWND window) {
    PAINTSTRUCT paint;
    const HDC dc = BeginPaint(window, &paint);
    SetBkMode(dc, TRANSPARENT);
    const int rows = static_cast<int>(texts.size()) / kColumns;
    const int first = std::clamp((paint.rcPaint.top + scrolled) / kCellHeight, 0, rows);
    const int last = std::clamp((paint.rcPaint.bottom + scrolled) / kCellHeight + 1, 0, rows);
    for (int row = first; row < last; ++row) {
        for (int column = 0; column < kColumns; ++column) {
            const int x = column * kCellWidth;
            const int y = row * kCellHeight - scrolled;
            Rectangle(dc, x, y, x + kCellWidth - 2, y + kCellHeight - 1);
            RECT cell{x + 2, y, x + kCellWidth - 4, y + kCellHeight - 1};
            DrawText(dc, texts[static_cast<std::size_t>(row * kColumns + column)], &cell,
                     DT_SINGLELINE | DT_VCENTER);
        }
    }
    EndPaint(window, &paint);
}

LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_PAINT) return DefWindowProc(window, message, wParam, lParam);
    Paint(window);
    return 0;
}

class Cell final : public QGraphicsItem {
  public:
    explicit Cell(const std::string& text) : text_(QString::fromStdString(text)) {}
    QRectF boundingRect() const override { return QRectF(0, 0, kCellWidth - 1, kCellHeight); }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override {
        painter->setBrush(Qt::white);
        painter->drawRect(0, 0, kCellWidth - 3, kCellHeight - 2);
        painter->drawText(QRect(2, 0, kCellWidth - 6, kCellHeight - 1), Qt::AlignVCenter | Qt::TextSingleLine,
                          text_);
    }

  private:
    QString text_;
};

// Milliseconds for one step in the best of several rounds, after one that only warms up.
template <class Step>
double Measure(const Step& step) {
    constexpr int kRounds = 8;
    constexpr int kSteps = 25;
    int steps = 0;
    const auto round = [&] {
        for (int i = 0; i < kSteps; ++i) {
            step(steps++);
            QApplication::processEvents();
        }
    };
    round();
    return BestOf(kRounds, round) / kSteps;
}

// There and back again within what there is to see.
int LineAt(int step, int rows) {
    const int farthest = std::max(rows * kCellHeight - kHeight, kCellHeight * 4) / kLine;
    const int place = step % (2 * farthest);
    return kLine * (place < farthest ? place : 2 * farthest - place);
}

}  // namespace

int main(int argc, char** argv) {
    const Win32Session session(argc, argv);
    WNDCLASS description;
    description.lpfnWndProc = Procedure;
    description.hbrBackground = GetSysColorBrush(COLOR_WINDOW);
    description.lpszClassName = "Bench";
    RegisterClass(description);

    std::printf("milliseconds for the window, the scene, and their ratio\n");
    std::printf("%8s %8s  %-24s  %-24s  %s\n", "objects", "in view", "painting", "scrolling a line", "both");
    for (const int count : Sizes({100, 1000, 10000})) {
        texts.clear();
        scrolled = 0;
        for (int i = 0; i < count; ++i) texts.push_back("Object " + std::to_string(i));
        const int rows = count / kColumns;

        const HWND window = CreateWindowEx(0, "Bench", "", WS_POPUP | WS_VISIBLE, 0, 0, kWidth, kHeight,
                                           nullptr, nullptr, nullptr, nullptr);
        PumpMessages();
        const double painting = Measure([&](int) { InvalidateRect(window, nullptr, true); });
        const double scrolling = Measure([&](int step) {
            const int next = LineAt(step, rows);
            ScrollWindow(window, 0, scrolled - next, nullptr, nullptr);
            scrolled = next;
        });
        DestroyWindow(window);

        QGraphicsScene scene(0, 0, kWidth, std::max(rows * kCellHeight, kHeight + kCellHeight * 4));
        for (int i = 0; i < count; ++i) {
            auto* cell = new Cell(texts[static_cast<std::size_t>(i)]);
            cell->setPos(i % kColumns * kCellWidth, i / kColumns * kCellHeight);
            scene.addItem(cell);
        }
        QGraphicsView view(&scene);
        view.setFrameShape(QFrame::NoFrame);
        view.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        view.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        view.resize(kWidth, kHeight);
        view.show();
        QApplication::processEvents();
        const double scenePainting = Measure([&](int) { view.viewport()->update(); });
        const double sceneScrolling =
            Measure([&](int step) { view.verticalScrollBar()->setValue(LineAt(step, rows)); });

        std::printf("%8d %8d  %7.3f %7.3f %7.2f   %7.3f %7.3f %7.2f  %5.2f\n", count,
                    std::min(count, kColumns * kHeight / kCellHeight), painting, scenePainting,
                    painting / scenePainting, scrolling, sceneScrolling, scrolling / sceneScrolling,
                    (painting + scrolling) / (scenePainting + sceneScrolling));
    }
    return 0;
}
