#include "win32/controls/drawn_lines.h"

#include <QSignalBlocker>
#include <QTextBlock>
#include <QTextLayout>
#include <algorithm>
#include <cmath>
#include <ranges>

#include "scope/raised.h"
#include "win32/controls.h"
#include "win32/core/qt_values.h"
#include "win32/owned.h"
#include "win32/text_width.h"

namespace win32 {
namespace {

bool IsBlank(QChar letter) {
    return letter == u' ' || letter == u'\t';
}

// Each with the blanks behind it, which aren't drawn. For tabs there are blanks.
std::vector<int> EndsOfLines(HDC dc, const QString& text, int width) {
    if (width <= 0) return {};  // out of sight
    std::vector<int> ends;
    int at = 0;
    for (const std::string& line : BreakText(dc, text.toStdString(), width, DT_WORDBREAK | DT_NOPREFIX)) {
        const QString drawn = ToQString(line);
        auto letters = drawn.size() - std::ranges::count_if(drawn, IsBlank);
        for (; at < text.size() && (letters > 0 || IsBlank(text[at])); ++at) letters -= !IsBlank(text[at]);
        ends.push_back(at);
    }
    return ends;
}

// A letter of several characters is one column, and a tab is several.
int ColumnsUntil(int end, QTextLine& line) {
    constexpr int kMostOfTab = 2 * kTabStop;
    const auto endsBefore = [&](int columns) {
        line.setNumColumns(columns);
        return line.textStart() + line.textLength() < end;
    };
    const int length = end - line.textStart();
    if (!endsBefore(length) && line.textLength() == length) return length;
    return *std::ranges::partition_point(std::views::iota(1, kMostOfTab * length), endsBefore);
}

void FillLine(QTextLine& line, const QString& text, int end, double width) {
    // Blanks alone fill no column.
    if (std::ranges::all_of(QStringView(text).first(end).mid(line.textStart()), IsBlank))
        return line.setLineWidth(width);
    const int columns = ColumnsUntil(end, line);
    // Only within a width texts that are read from the right stand at the right edge.
    line.setNumColumns(columns, width);
    if (line.textStart() + line.textLength() < end) line.setNumColumns(columns);
}

}  // namespace

void DrawnLines::beginFor(HWND field) {
    if (std::exchange(field_, field) != field) document()->markContentsDirty(0, document()->characterCount());
}

QRectF DrawnLines::blockBoundingRect(const QTextBlock& paragraph) const {
    if (field_ && paragraph.isValid() && paragraph.layout()->lineCount() == 0) layOut(paragraph);
    QRectF place = QPlainTextDocumentLayout::blockBoundingRect(paragraph);
    const int lines = field_ && paragraph.isValid() ? paragraph.layout()->lineCount() : 0;
    if (lines == 0) return place;
    const QTextLine last = paragraph.layout()->lineAt(lines - 1);
    place.setHeight(std::min(place.height(), last.y() + higherLetters(last) + lineHeight_));
    return place;
}

void DrawnLines::documentChanged(int from, int removed, int added) {
    if (!field_) return QPlainTextDocumentLayout::documentChanged(from, removed, added);
    {
        // One paragraph gets lines at once, which aren't these.
        const QSignalBlocker silent(this);
        QPlainTextDocumentLayout::documentChanged(from, removed, added);
    }
    const QTextBlock paragraph = document()->findBlock(from);
    if (paragraph.isValid() && paragraph.layout()->lineCount() > 0) layOut(paragraph);
    emit documentSizeChanged(documentSize());
    requestUpdate();
}

void DrawnLines::layOut(QTextBlock paragraph) const {
    breakLines(*paragraph.layout(), paragraph.text());
    const int before = document()->lineCount();
    paragraph.setLineCount(paragraph.isVisible() ? paragraph.layout()->lineCount() : 0);
    if (document()->lineCount() == before || isTelling_) return;
    const scope::Raised telling(isTelling_);  // whoever hears of it looks at other paragraphs
    emit const_cast<DrawnLines*>(this)->documentSizeChanged(documentSize());
}

void DrawnLines::breakLines(QTextLayout& layout, QString text) const {
    text.insert(layout.preeditAreaPosition(), layout.preeditAreaText());
    const WindowDC dc;
    const Selected font(dc, reinterpret_cast<HFONT>(SendMessage(field_, WM_GETFONT, 0, 0)));
    TEXTMETRIC metrics;
    GetTextMetrics(dc, &metrics);
    lineHeight_ = metrics.tmHeight;
    layout.setTextOption(optionFor(metrics));
    const double margin = document()->documentMargin(), width = viewport_.width() - 2 * margin;
    const std::vector<int> ends = EndsOfLines(dc, text, static_cast<int>(width));
    // The caret behind a text at the right edge needs a place.
    const double left = layout.textOption().alignment() & Qt::AlignRight ? margin - 1 : margin;
    double top = 0;
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        const auto end = std::ranges::upper_bound(ends, line.textStart());
        line.setLeadingIncluded(true);
        FillLine(line, text, end == ends.end() ? static_cast<int>(text.size()) : *end, width);
        // Letters of other fonts, as for Chinese, make no line higher, nor do the others stand lower there.
        line.setPosition({left, top - higherLetters(line)});
        top += std::min(line.height() + std::ceil(std::min(line.leading(), 0.0)), lineHeight_);
    }
    layout.endLayout();
}

double DrawnLines::higherLetters(const QTextLine& line) const {
    return std::max(line.ascent() - QFontMetricsF(document()->defaultFont()).ascent(), 0.0);
}

QTextOption DrawnLines::optionFor(const TEXTMETRIC& metrics) const {
    QTextOption option = document()->defaultTextOption();
    const auto style = GetWindowLong(field_, GWL_STYLE);
    if (style & ES_RIGHT) option.setAlignment(Qt::AlignRight);
    if (style & ES_CENTER) option.setAlignment(Qt::AlignHCenter);
    option.setWrapMode(QTextOption::WrapAnywhere);
    option.setTabStopDistance(kTabStop * metrics.tmAveCharWidth);
    return option;
}

}  // namespace win32
