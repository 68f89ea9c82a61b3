#include <QKeyEvent>
#include <QStyle>
#include <QStyleOptionFrame>
#include <QValidator>
#include <algorithm>
#include <cmath>

#include "win32/controls/edit_control.h"

namespace win32 {
namespace {

constexpr int kLongestLine = 32767;

// Turns what is typed into the letters or digits that the style asks for.
class StyleValidator final : public QValidator {
  public:
    StyleValidator(DWORD style, QObject* parent) : QValidator(parent), style_(style) {}

    State validate(QString& input, int&) const override {
        if (style_ & ES_UPPERCASE) input = input.toUpper();
        if (style_ & ES_LOWERCASE) input = input.toLower();
        const bool digits = std::ranges::all_of(input, [](QChar c) { return c >= u'0' && c <= u'9'; });
        return (style_ & ES_NUMBER) && !digits ? Invalid : Acceptable;
    }

  private:
    DWORD style_;
};

}  // namespace

int HigherThanDrawn(const QWidget& field) {
    return static_cast<int>(std::ceil(QFontMetricsF(field.font()).ascent())) - field.fontMetrics().ascent();
}

void PlaceText(QLineEdit& line, const RECT& place) {
    QStyleOptionFrame panel;
    panel.initFrom(&line);
    panel.rect = line.contentsRect();
    panel.lineWidth =
        line.hasFrame() ? line.style()->pixelMetric(QStyle::PM_DefaultFrameWidth, &panel, &line) : 0;
    const QRect room = line.style()->subElementRect(QStyle::SE_LineEditContents, &panel, &line);
    constexpr int kBeside = 2, kAbove = 1;  // what Qt keeps free
    const int caret = line.alignment() & Qt::AlignRight ? 2 : 0;
    line.setAlignment((line.alignment() & Qt::AlignHorizontal_Mask) | Qt::AlignTop);
    line.setTextMargins(place.left - room.x() - kBeside,
                        place.top - room.y() - kAbove + HigherThanDrawn(line),
                        room.x() + room.width() - place.right - kBeside - caret, 0);
}

EditLine::EditLine(const CREATESTRUCT& create, QWidget* parent)
    : QLineEdit(QString::fromStdString(create.lpszName), parent),
      EditControl(create.style),
      limit_(kLongestLine) {
    if (hasStyle(ES_PASSWORD)) setEchoMode(Password);
    if (hasStyle(ES_RIGHT)) setAlignment(Qt::AlignRight);
    if (hasStyle(ES_CENTER)) setAlignment(Qt::AlignCenter);
    if (create.style & (ES_UPPERCASE | ES_LOWERCASE | ES_NUMBER))
        setValidator(new StyleValidator(create.style, this));
    setReadOnly(hasStyle(ES_READONLY));
    setFrame(hasStyle(WS_BORDER) || (create.dwExStyle & WS_EX_CLIENTEDGE));
    QObject::connect(this, &QLineEdit::textChanged, this, [this] { reportChange(); });
}

void EditLine::setText(const QString& text) {
    // The limit binds the person, not the program.
    setMaxLength(std::max(limit_, static_cast<int>(text.size())));
    QLineEdit::setText(text);
    setCursorPosition(0);
}

void EditLine::limit(int characters) {
    limit_ = characters > 0 ? std::min(characters, kLongestLine) : kLongestLine;
    setMaxLength(std::max(limit_, static_cast<int>(QLineEdit::text().size())));
}

std::pair<int, int> EditLine::selection() const {
    if (!hasSelectedText()) return {cursorPosition(), cursorPosition()};
    return {selectionStart(), selectionEnd()};
}

void EditLine::select(int from, int to) {
    if (from == to)
        setCursorPosition(to);
    else
        setSelection(from, to - from);
}

void EditLine::replaceSelection(const QString& text, bool) {
    const bool readOnly = isReadOnly();
    setReadOnly(false);
    insert(text);
    setReadOnly(readOnly);
}

bool EditLine::event(QEvent* event) {
    return !leavesToOwner(*event) && QLineEdit::event(event);
}

void EditLine::paintEvent(QPaintEvent* event) {
    takeColors(*this, isReadOnly());
    QLineEdit::paintEvent(event);
}

}  // namespace win32
