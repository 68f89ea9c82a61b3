#include "host/frame/toolbars.h"

#include <QApplication>
#include <QEvent>
#include <QHBoxLayout>
#include <QPainter>
#include <QTimer>
#include <algorithm>
#include <span>

#include "host/commands.h"
#include "host/frame/toolbar_controls.h"
#include "host/frame/toolbar_ids.h"
#include "host/look/widget_window.h"
#include "win32/core/application.h"
#include "win32/core/window_object.h"

namespace host {
namespace {

constexpr int kMargin = 3;
constexpr int kGroupDistance = 9;
constexpr int kBarDistance = 12;

struct BarPlace {
    WPARAM bar;
    bool startsRow;
};
constexpr BarPlace kBars[] = {{KXBAR_MAIN, true},
                              {KXBAR_ROWS, false},
                              {KXBAR_RETURN, false},
                              {KXBAR_STYLE, true},
                              {KXBAR_FORMAT, false}};

using Commands = std::vector<WORD>;

// Commands between two separators; they stay together when a narrow window breaks a bar into rows.
struct Group {
    QWidget* widget;
    bool startsBar;
    bool startsRow;
};

Commands CommandsOf(const Document& document, WPARAM bar) {
    Commands commands(KXBAR_MOST);
    const LRESULT count =
        SendMessage(document.window, KXFM_TOOLBAR, bar, reinterpret_cast<LPARAM>(commands.data()));
    commands.resize(static_cast<std::size_t>(std::clamp<LRESULT>(count, 0, KXBAR_MOST)));
    // The host's own way to a format stands beside the document's.
    const auto percent = std::ranges::find(commands, IDM_PERCENT);
    if (percent != commands.end()) commands.insert(percent + 1, IDM_DISPLAY_FORMAT);
    return commands;
}

class ToolbarArea final : public QWidget {
  public:
    explicit ToolbarArea(QWidget* parent) : QWidget(parent) {
        setAutoFillBackground(true);
        refresh_.setSingleShot(true);
        refresh_.setInterval(60);
        connect(&refresh_, &QTimer::timeout, this, [this] { refresh(); });
        qApp->installEventFilter(this);
    }

    void createTextBox(HWND area);
    HWND textBox() const { return textBox_; }
    // Without telling the document, which knows its own text.
    void fillTextBox(const std::string& text) {
        filling_ = true;
        SetWindowText(textBox_, text);
        filling_ = false;
    }
    bool isFilling() const { return filling_; }
    QTimer& refreshTimer() { return refresh_; }

    void show(const DocumentPointer& document);
    void showStates(const Document& document);
    // Answers the height; with `move` the bars go to their places.
    int layOut(int width, bool move);

  protected:
    void resizeEvent(QResizeEvent*) override { layOut(width(), true); }
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        for (const QRect& line : separators_) painter.fillRect(line, QColor(0xc4, 0xca, 0xd1));
    }
    // Tab leads back to the document, too: beside the bars stand others.
    bool focusNextPrevChild(bool) override {
        const DocumentPointer document = ActiveDocument();
        if (document) SetFocus(document->window);
        return document != nullptr;
    }
    // What the person did may have changed what can be done next.
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() == QEvent::MouseButtonRelease || event->type() == QEvent::KeyRelease)
            ScheduleToolbarRefresh();
        return QWidget::eventFilter(watched, event);
    }

  private:
    void rebuild(const Document& document);
    void makeBar(const Document& document, const BarPlace& place, const Commands& commands);
    QWidget* makeGroup(const Document& document, std::span<const WORD> commands);
    void placeTextBox();
    void refresh();

    std::vector<Commands> commands_;
    HINSTANCE module_ = nullptr;
    std::vector<Group> groups_;
    std::vector<QRect> separators_;
    QWidget* textPlace_ = nullptr;
    HWND textBox_ = nullptr;
    bool filling_ = false;
    QTimer refresh_;
};

ToolbarArea* TheArea() {
    const Program* program = TheProgram();
    return program ? dynamic_cast<ToolbarArea*>(win32::ClientWidget(program->toolbars)) : nullptr;
}

WNDPROC plainEdit = nullptr;

// Enter and Escape lead back to the document.
LRESULT TextBoxProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const DocumentPointer document = ActiveDocument();
    if (document && (message == WM_KEYDOWN || message == WM_CHAR) &&
        (wParam == VK_RETURN || wParam == VK_ESCAPE)) {
        if (message == WM_KEYDOWN) SetFocus(document->window);
        return 0;
    }
    return CallWindowProc(plainEdit, window, message, wParam, lParam);
}

void ToolbarArea::createTextBox(HWND area) {
    textBox_ = CreateWindowEx(WS_EX_CLIENTEDGE, "EDIT", "", WS_CHILD | ES_AUTOHSCROLL | ES_OWNERUNDO, 0, 0, 0,
                              0, area, ChildId(kTextBox), nullptr, nullptr);
    plainEdit = reinterpret_cast<WNDPROC>(
        SetWindowLong(textBox_, GWL_WNDPROC, reinterpret_cast<std::intptr_t>(TextBoxProcedure)));
}

void ToolbarArea::show(const DocumentPointer& document) {
    std::vector<Commands> commands;
    if (document)
        for (const BarPlace& place : kBars) commands.push_back(CommandsOf(*document, place.bar));
    const HINSTANCE module = document ? document->description.module : nullptr;
    if (commands != commands_ || module != module_) {
        commands_ = std::move(commands);
        module_ = module;
        for (const Group& group : groups_) {
            group.widget->hide();
            win32::DeleteAfterEvents(group.widget);
        }
        groups_.clear();
        textPlace_ = nullptr;
        if (document) rebuild(*document);
        layOut(width(), true);
    }
    if (document) showStates(*document);
}

void ToolbarArea::rebuild(const Document& document) {
    for (std::size_t i = 0; i < commands_.size(); ++i) makeBar(document, kBars[i], commands_[i]);
}

void ToolbarArea::makeBar(const Document& document, const BarPlace& place, const Commands& commands) {
    bool isFirst = true;
    for (auto start = commands.begin(); start != commands.end();) {
        const auto end = std::find(start, commands.end(), KXBAR_SEPARATOR);
        if (start != end) {
            groups_.push_back({makeGroup(document, {start, end}), isFirst, isFirst && place.startsRow});
            isFirst = false;
        }
        start = end == commands.end() ? end : end + 1;
    }
}

QWidget* ToolbarArea::makeGroup(const Document& document, std::span<const WORD> commands) {
    auto* group = new QWidget(this);
    auto* row = new QHBoxLayout(group);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(1);
    for (const WORD command : commands) {
        QWidget* control = MakeToolbarControl(document, command, group);
        if (command == kTextBox) {
            textPlace_ = control;
            // The box lies over it.
            win32::ClientWidget(textBox_)->setToolTip(control->toolTip());
            win32::ClientWidget(textBox_)->setAccessibleName(control->accessibleName());
        }
        row->addWidget(control);
    }
    group->show();
    return group;
}

void ToolbarArea::showStates(const Document& document) {
    for (const Group& group : groups_)
        for (QObject* child : group.widget->children())
            if (auto* control = dynamic_cast<ToolbarControl*>(child)) control->showState(document);
    EnableWindow(textBox_, document.toolbar.textEnabled);
}

void ToolbarArea::refresh() {
    const DocumentPointer document = ActiveDocument();
    if (!document) return;
    // The document brings its menu's states up to date, which the buttons follow.
    SendMessage(document->window, WM_INITMENU, reinterpret_cast<WPARAM>(document->menu), 0);
    NMHDR question{TheProgram()->toolbars, 0, KXN_NOTHINGSELECTED};
    document->toolbar.hasSelection =
        SendMessage(document->window, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&question)) == 0;
    document->toolbar.isKnown = true;
    if (ActiveDocument() == document) showStates(*document);
}

int ToolbarArea::layOut(int width, bool move) {
    int height = 0;
    for (const Group& group : groups_) height = std::max(height, group.widget->sizeHint().height());
    const int side = ToolbarIconSide(*this);
    int x = kMargin;
    int y = kMargin;
    std::vector<QRect> separators;
    for (const Group& group : groups_) {
        const int size = group.widget->sizeHint().width();
        const int distance = group.startsBar ? kBarDistance : kGroupDistance;
        if (x > kMargin && (group.startsRow || x + distance + size > width)) {
            x = kMargin;
            y += height + 2;
        } else if (x > kMargin) {
            if (!group.startsBar) separators.emplace_back(x + distance / 2, y + (height - side) / 2, 1, side);
            x += distance;
        }
        if (move) group.widget->setGeometry(x, y, size, height);
        x += size;
    }
    if (move) {
        separators_ = std::move(separators);
        placeTextBox();
        update();
    }
    return groups_.empty() ? 0 : y + height + kMargin;
}

void ToolbarArea::placeTextBox() {
    ShowWindow(textBox_, textPlace_ ? SW_SHOWNOACTIVATE : SW_HIDE);
    if (!textPlace_) return;
    textPlace_->parentWidget()->layout()->activate();
    const QRect room(textPlace_->mapTo(this, QPoint(0, 0)), textPlace_->size());
    const int height = std::min(room.height(), fontMetrics().height() + 8);
    MoveWindow(textBox_, room.x(), room.y() + (room.height() - height) / 2, room.width() - 4, height, true);
    BringWindowToTop(textBox_);
}

LRESULT AreaProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const DocumentPointer document = ActiveDocument();
    const auto* area = dynamic_cast<ToolbarArea*>(win32::ClientWidget(window));
    if (message == WM_COMMAND && document && !area->isFilling()) {
        if (HIWORD(wParam) == EN_CHANGE)
            document->toolbar.text = GetWindowText(reinterpret_cast<HWND>(lParam));
        return SendMessage(document->window, message, wParam, lParam);
    }
    return DefWindowProc(window, message, wParam, lParam);
}

// Changes the document's own state and shows it when that document is in front.
template <class Change>
void ChangeToolbar(HWND window, Change change) {
    const DocumentPointer document = DocumentOf(window);
    if (!document) return;
    change(document->toolbar);
    if (ToolbarArea* area = TheArea(); area && document == ActiveDocument()) area->showStates(*document);
}

// Documents set again and again what is so already.
template <class Value>
void ChangeValue(HWND window, std::map<unsigned, Value> ToolbarState::*values, unsigned control,
                 Value value) {
    const DocumentPointer document = DocumentOf(window);
    if (!document) return;
    const auto shown = (document->toolbar.*values).find(control);
    if (shown != (document->toolbar.*values).end() && shown->second == value) return;
    ChangeToolbar(window, [&](ToolbarState& toolbar) { (toolbar.*values)[control] = value; });
}

}  // namespace

HWND CreateToolbars(HWND frame) {
    const HWND window = CreateWidgetWindow<ToolbarArea>("KXTOOLBARS", frame, AreaProcedure);
    if (window) static_cast<ToolbarArea*>(win32::ClientWidget(window))->createTextBox(window);
    return window;
}

int ToolbarsHeight(int width) {
    ToolbarArea* area = TheArea();
    return area ? area->layOut(width, false) : 0;
}

void ShowToolbarsOf(const DocumentPointer& document) {
    ToolbarArea* area = TheArea();
    if (!area) return;
    area->show(document);
    if (!document) return;
    area->fillTextBox(document->toolbar.text);
    ScheduleToolbarRefresh();
}

void ScheduleToolbarRefresh() {
    ToolbarArea* area = TheArea();
    if (area && ActiveDocument() && !area->refreshTimer().isActive()) area->refreshTimer().start();
}

void PostToolbarCommand(unsigned command, unsigned notification) {
    PostMessage(TheProgram()->app.frameWindow, WM_COMMAND, MAKEWPARAM(command, notification), 0);
}

void SendTextStyle(const KXTEXTSTYLE& style) {
    const DocumentPointer document = ActiveDocument();
    if (!document) return;
    LOGFONT& font = document->toolbar.font;
    if (style.changed & KXSTYLE_FACE) font.lfFaceName = style.face;
    if (style.changed & KXSTYLE_SIZE) font.lfHeight = style.height;
    if (style.changed & KXSTYLE_BOLD) font.lfWeight = font.lfWeight > 400 ? 400 : 700;
    if (style.changed & KXSTYLE_ITALIC) font.lfItalic = !font.lfItalic;
    if (style.changed & KXSTYLE_UNDERLINE) font.lfUnderline = !font.lfUnderline;
    if (style.changed & KXSTYLE_STRIKEOUT) font.lfStrikeOut = !font.lfStrikeOut;
    KXTEXTSTYLE report = style;
    report.header = {TheProgram()->toolbars, 0, KXN_TEXTSTYLE};
    SendMessage(document->window, WM_NOTIFY, 0, reinterpret_cast<LPARAM>(&report));
    SetFocus(document->window);
    ScheduleToolbarRefresh();
}

void SendColorChoice(unsigned control, COLORREF color) {
    const DocumentPointer document = ActiveDocument();
    if (!document) return;
    document->toolbar.colors[control] = color;
    KXCOLORCHOICE report{{TheProgram()->toolbars, control, KXN_COLORCHOSEN}, color};
    SendMessage(document->window, WM_NOTIFY, control, reinterpret_cast<LPARAM>(&report));
    ScheduleToolbarRefresh();
}

}  // namespace host

using namespace host;

void kxsysSetCommandState(KX_APPRECORD*, HWND window, unsigned command, unsigned state) {
    ChangeValue(window, &ToolbarState::commands, command, state);
}

void kxsysSwapCommand(KX_APPRECORD*, HWND document, unsigned oldCommand, unsigned newCommand) {
    ChangeToolbar(document, [&](ToolbarState& toolbar) {
        // Swapping back names the two the other way round.
        if (toolbar.swapped.erase(newCommand) == 0) toolbar.swapped[oldCommand] = newCommand;
    });
}

void kxsysFrameCommandDone(KX_APPRECORD*, HWND) {
    ScheduleToolbarRefresh();
}

void kxsysSetDropdownChoice(KX_APPRECORD*, HWND document, unsigned control, unsigned command) {
    ChangeValue(document, &ToolbarState::choices, control, command);
}

void kxsysSetCommandValue(KX_APPRECORD*, HWND document, unsigned control, COLORREF color) {
    ChangeValue(document, &ToolbarState::colors, control, color);
}

void kxsysSetTextStyle(KX_APPRECORD*, HWND document, const LOGFONT& font) {
    const DocumentPointer shown = DocumentOf(document);
    if (shown && shown->toolbar.font != font)
        ChangeToolbar(document, [&](ToolbarState& toolbar) { toolbar.font = font; });
}

void kxsysSetTextBox(KX_APPRECORD*, HWND window, std::string_view text, bool enabled) {
    ChangeToolbar(window, [&](ToolbarState& toolbar) {
        toolbar.text = text;
        toolbar.textEnabled = enabled;
    });
    const ToolbarArea* area = TheArea();
    if (area && DocumentOf(window) == ActiveDocument()) SetWindowText(area->textBox(), text);
}

bool kxsysTextBoxHasFocus(KX_APPRECORD*, HWND document) {
    const ToolbarArea* area = TheArea();
    return area && area->textBox() == GetFocus() && DocumentOf(document) == ActiveDocument();
}

HWND kxsysGetToolbarControl(KX_APPRECORD*, HWND document, unsigned control) {
    const ToolbarArea* area = TheArea();
    const bool shown = area && control == kTextBox && DocumentOf(document) == ActiveDocument();
    return shown ? area->textBox() : nullptr;
}

void kxsysFocusTextBox(KX_APPRECORD* app, HWND document) {
    if (const HWND box = kxsysGetToolbarControl(app, document, kTextBox)) SetFocus(box);
}
