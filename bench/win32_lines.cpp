// Lines of a letter as print preview shows them, each another one, beside a painter that draws the same lines
// into a picture; and a long text without blanks, broken into lines by both.
#include <QApplication>
#include <QImage>
#include <QPainter>
#include <string>

#include "timing.h"
#include "win32/win32.h"

namespace {

constexpr int kWidth = 700;
constexpr int kHeight = 1000;
constexpr int kLineHeight = 20;

std::string Line(int number) {
    return "Line " + std::to_string(number) + " says that members of the club wait for payments and letters.";
}

int Top(int line) {
    return line * kLineHeight % kHeight;
}

int round = 0;  // each with lines that nobody has kept

void DrawLines(HDC dc, int lines) {
    for (int i = 0; i < lines; ++i)
        DrawSpreadLine(dc, Line(round * lines + i), {0, Top(i), kWidth, Top(i) + kLineHeight});
    ++round;
}

void DrawLines(QPainter& painter, int lines) {
    for (int i = 0; i < lines; ++i)
        painter.drawText(0, Top(i) + kLineHeight / 2, QString::fromStdString(Line(round * lines + i)));
    ++round;
}

void Compare(int lines) {
    const HDC dc = CreateCompatibleDC(nullptr);
    const HBITMAP bitmap = CreateCompatibleBitmap(dc, kWidth, kHeight);
    SelectObject(dc, bitmap);
    SetBkMode(dc, TRANSPARENT);
    QImage image(kWidth, kHeight, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    const double own = BestOf(5, [&] { DrawLines(dc, lines); });
    const double peer = BestOf(5, [&] { DrawLines(painter, lines); });
    std::printf("%5d lines: %6.2f ms, the peer %6.2f ms; ratio %.2f\n", lines, own, peer, own / peer);
    DeleteDC(dc);
    DeleteObject(bitmap);
}

void CompareBreaking(int letters) {
    const std::string text(static_cast<std::size_t>(letters), 'w');
    const HDC dc = CreateCompatibleDC(nullptr);
    QImage image(1, 1, QImage::Format_ARGB32_Premultiplied);
    QPainter painter(&image);
    const double own = BestOf(3, [&] { BreakText(dc, text, kWidth, DT_WORDBREAK); });
    const double peer = BestOf(3, [&] {
        painter.boundingRect(0, 0, kWidth, kHeight, Qt::TextWrapAnywhere, QString::fromStdString(text));
    });
    std::printf("%6d letters: %6.2f ms, the peer %6.2f ms; ratio %.2f\n", letters, own, peer, own / peer);
    DeleteDC(dc);
}

}  // namespace

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    for (const int lines : Sizes({500, 1000, 2000})) Compare(lines);
    for (const int letters : Sizes({10'000, 100'000, 1'000'000})) CompareBreaking(letters);
}
