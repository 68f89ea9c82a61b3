#include "host/propertyview/property_pane.h"
#include "host/look/widget_window.h"

#include <QEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>

#include "win32/controls/line_as_text.h"
#include "win32/core/window_object.h"
#include "win32/gdi/qt_bridge.h"

namespace host {

constexpr int kMargin = 6;
constexpr int kHelpLines = 2;

namespace {

// Some names begin with a mark that is only for whoever sets the property.
std::string SpokenName(const std::string& name) {
    constexpr std::string_view kMark = "redo";
    return name.starts_with(kMark) ? name.substr(kMark.size()) : name;
}

}  // namespace

PropertyPane::PropertyPane(QWidget* parent)
    : QWidget(parent),
      title_(new QLabel(this)),
      help_(new QLabel(this)),
      grid_(new PropertyGrid(this, [this](const PropertyEntry* entry) { describe(entry); })) {
    setFocusProxy(grid_);
    help_->setWordWrap(true);
    help_->setAlignment(Qt::AlignTop | Qt::AlignLeft);
    title_->setTextFormat(Qt::PlainText);
    help_->setTextFormat(Qt::PlainText);
    showFont();
}

// Numbers are help topics and nothing to read: then the name says how expressions and scripts call the
// property.
void PropertyPane::describe(const PropertyEntry* entry) {
    title_->setText(entry ? QString::fromStdString(entry->label()) : QString());
    QString help = entry ? QString::fromStdString(entry->field().help) : QString();
    if (entry && (help.isEmpty() || help.front().isDigit()))
        help = QString::fromStdString(SpokenName(entry->GetName()));
    help_->setText(help.compare(title_->text(), Qt::CaseInsensitive) == 0 ? QString() : help);
}

void PropertyPane::showFont() {
    QFont bold = font();
    bold.setBold(true);
    title_->setFont(bold);
    arrange();
}

void PropertyPane::resizeEvent(QResizeEvent*) {
    arrange();
}

void PropertyPane::changeEvent(QEvent* event) {
    QWidget::changeEvent(event);
    if (event->type() == QEvent::FontChange) showFont();
}

// In a low pane the rows get all the room.
void PropertyPane::arrange() {
    const int line = fontMetrics().height();
    const int wanted = line * (1 + kHelpLines) + 2 * kMargin;
    const int below = height() > 4 * wanted ? wanted : 0;
    const int top = height() - below;
    grid_->setGeometry(0, 0, width(), top);
    title_->setGeometry(kMargin, top + kMargin, width() - 2 * kMargin, line);
    help_->setGeometry(kMargin, top + kMargin + line, width() - 2 * kMargin, line * kHelpLines);
}

void PropertyPane::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), win32::ToQColor(GetSysColor(COLOR_BTNFACE)));
    painter.setPen(win32::ToQColor(GetSysColor(COLOR_ACTIVEBORDER)));
    painter.drawLine(0, grid_->height(), width(), grid_->height());
}

PropertyPane* PropertyPaneOf(HWND window) {
    return dynamic_cast<PropertyPane*>(win32::ClientWidget(window));
}

HWND CreatePropertyPane(HWND parent) {
    return CreateWidgetWindow<PropertyPane>(
        "KXPROPERTYVIEW", parent, [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
            PropertyPane* pane = PropertyPaneOf(window);
            if (pane && message == WM_SETFONT) pane->setFont(win32::ToQFont(reinterpret_cast<HFONT>(wParam)));
            // The widget goes later, when the objects may be gone.
            if (pane && message == WM_DESTROY) pane->grid().forget();
            if (auto* line = pane ? qobject_cast<QLineEdit*>(pane->focusWidget()) : nullptr)
                if (const auto answer = win32::AnswerAsText(*line, message)) return *answer;
            return DefWindowProc(window, message, wParam, lParam);
        });
}

}  // namespace host
