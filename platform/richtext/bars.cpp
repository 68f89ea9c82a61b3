// The bars above a text.
#include <QHBoxLayout>
#include <QToolButton>
#include <algorithm>
#include <array>

#include "richtext/qt_document.h"
#include "richtext/ruler.h"
#include "win32/controls/font_boxes.h"
#include "win32/gdi/qt_bridge.h"

namespace richtext {
namespace {

// A look that the selection has or not. Pictures are those of the host's commands for the same.
struct Look {
    unsigned picture;
    const char* name;
    bool (*isOn)(const Editor& editor);
    void (*set)(Editor& editor, bool on);
};

template <bool Format::*flag>
bool Has(const Editor& editor) {
    return editor.format().*flag;
}
template <class Setter>
void Change(Editor& editor, Setter setter) {
    QTextCharFormat format;
    setter(format);
    editor.changeFormat(format);
}
template <Alignment alignment>
bool IsAligned(const Editor& editor) {
    return editor.layout().alignment == alignment;
}
template <Alignment alignment>
void Align(Editor& editor, bool) {
    editor.changeLayout([](Layout& layout) { layout.alignment = alignment; });
}

constexpr std::array kLetterLooks = {
    Look{1084, "Bold", Has<&Format::bold>,
         [](Editor& editor, bool on) {
             Change(editor, [on](auto& format) { format.setFontWeight(on ? QFont::Bold : QFont::Normal); });
         }},
    Look{1086, "Italic", Has<&Format::italic>,
         [](Editor& editor, bool on) { Change(editor, [on](auto& format) { format.setFontItalic(on); }); }},
    Look{
        1088, "Underline", Has<&Format::underline>,
        [](Editor& editor, bool on) { Change(editor, [on](auto& format) { format.setFontUnderline(on); }); }},
    Look{
        1090, "Strikeout", Has<&Format::strikeOut>,
        [](Editor& editor, bool on) { Change(editor, [on](auto& format) { format.setFontStrikeOut(on); }); }},
};
constexpr std::array kParagraphLooks = {
    Look{1092, "Left", IsAligned<Alignment::Left>, Align<Alignment::Left>},
    Look{1094, "Center", IsAligned<Alignment::Center>, Align<Alignment::Center>},
    Look{1096, "Right", IsAligned<Alignment::Right>, Align<Alignment::Right>},
    Look{1098, "Justify", IsAligned<Alignment::Justified>, Align<Alignment::Justified>},
};

// Groups stay together; those that find no room begin another row.
class ToolBar final : public QWidget {
  public:
    ToolBar(HINSTANCE pictures, QWidget* parent) : QWidget(parent), pictures_(pictures) {
        face_ = new win32::FaceBox(this, [this](const QString& face) {
            changeText([&](auto& format) { format.setFontFamilies({face}); });
        });
        points_ = new win32::PointsBox(
            this, [this](int points) { changeText([&](auto& format) { SetPointSize(format, points); }); });
        describe(*face_, tr("Font"));
        describe(*points_, tr("Font Size"));
        addGroup({face_, points_});
        addGroup(buttons(kLetterLooks));
        addGroup(buttons(kParagraphLooks));
    }

    void follow(Editor* editor) {
        if (editor_) editor_->disconnect(this);
        editor_ = editor;
        const auto show = [this] { showLook(); };
        if (editor) {
            connect(editor, &QTextEdit::currentCharFormatChanged, this, show);
            connect(editor, &QTextEdit::cursorPositionChanged, this, show);
            connect(editor, &QTextEdit::textChanged, this, show);
        }
        showLook();
    }

    int layOut(int width, bool moves) {
        constexpr int kMargin = 3, kDistance = 9;
        int x = kMargin, y = kMargin, height = 0;
        for (const QWidget* group : groups_) height = std::max(height, group->sizeHint().height());
        for (QWidget* group : groups_) {
            const int size = group->sizeHint().width();
            if (x > kMargin && x + size > width) {
                x = kMargin;
                y += height + 2;
            }
            if (moves) group->setGeometry(x, y, size, height);
            x += size + kDistance;
        }
        return y + height + kMargin;
    }

  protected:
    void resizeEvent(QResizeEvent*) override { layOut(width(), true); }

  private:
    struct Button {
        QToolButton* button;
        const Look* look;
    };

    static void describe(QWidget& control, const QString& name) {
        control.setToolTip(name);
        control.setAccessibleName(name);
    }

    void addGroup(const std::vector<QWidget*>& controls) {
        auto* group = new QWidget(this);
        auto* row = new QHBoxLayout(group);
        row->setContentsMargins(0, 0, 0, 0);
        row->setSpacing(1);
        for (QWidget* control : controls) row->addWidget(control);
        groups_.push_back(group);
    }

    std::vector<QWidget*> buttons(const std::array<Look, 4>& looks) {
        std::vector<QWidget*> made;
        for (const Look& look : looks) {
            auto* button = new QToolButton(this);
            button->setAutoRaise(true);
            button->setCheckable(true);
            button->setFocusPolicy(Qt::NoFocus);
            button->setIconSize(QSize(20, 20));
            button->setIcon(win32::CommandIcon(pictures_, look.picture));
            if (button->icon().isNull()) button->setText(tr(look.name).left(1));
            describe(*button, tr(look.name));
            connect(button, &QToolButton::clicked, this, [this, &look](bool on) {
                if (editor_) look.set(*editor_, on);
                showLook();
            });
            buttons_.push_back({button, &look});
            made.push_back(button);
        }
        return made;
    }

    // Then the person goes on writing.
    template <class Setter>
    void changeText(Setter setter) {
        if (!editor_) return;
        Change(*editor_, setter);
        editor_->setFocus();
    }

    void showLook() {
        setEnabled(editor_ && !editor_->isReadOnly());
        if (!editor_) return;
        const Format format = editor_->format();
        if (!face_->hasFocus()) face_->showFace(QString::fromStdString(format.face));
        if (!points_->hasFocus()) points_->showPoints(format.halfPoints / 2);
        for (const Button& each : buttons_) each.button->setChecked(each.look->isOn(*editor_));
    }

    QPointer<Editor> editor_;
    HINSTANCE pictures_;
    win32::FaceBox* face_;
    win32::PointsBox* points_;
    std::vector<Button> buttons_;
    std::vector<QWidget*> groups_;
};

class BarsWindow final : public QWidget, public win32::Control {
  public:
    BarsWindow(const CREATESTRUCT& create, QWidget* parent) : QWidget(parent) {
        const Bars& bars = *static_cast<const Bars*>(create.lpCreateParams);
        setAutoFillBackground(true);
        if (bars.tool) tools_ = new ToolBar(bars.pictures, this);
        if (bars.tabs || bars.ruler) ruler_ = new Ruler(bars, this);
    }

    void follow(Editor* editor) {
        if (tools_) tools_->follow(editor);
        if (ruler_) ruler_->follow(editor);
    }

    int heightFor(int width) const {
        return (tools_ ? tools_->layOut(width, false) : 0) + (ruler_ ? ruler_->height() : 0);
    }

  protected:
    std::optional<LRESULT> answer(UINT, WPARAM, LPARAM) override { return std::nullopt; }

    void resizeEvent(QResizeEvent*) override {
        const int top = tools_ ? tools_->layOut(width(), false) : 0;
        if (tools_) tools_->setGeometry(0, 0, width(), top);
        if (ruler_) ruler_->setGeometry(0, top, width(), ruler_->height());
    }

  private:
    ToolBar* tools_ = nullptr;
    Ruler* ruler_ = nullptr;
};

BarsWindow* BarsOf(HWND window) {
    return dynamic_cast<BarsWindow*>(win32::ClientWidget(window));
}

constexpr const char* kClass = "KXRTCBARS80";

}  // namespace

HWND CreateBars(HWND parent, const Bars& bars) {
    return CreateWindowEx(0, kClass, "", WS_CHILD, 0, 0, 0, 0, parent, nullptr, nullptr,
                          const_cast<Bars*>(&bars));
}

void FollowText(HWND bars, HWND text) {
    if (BarsWindow* window = BarsOf(bars)) window->follow(dynamic_cast<Editor*>(win32::ClientWidget(text)));
}

int GetBarsHeight(HWND bars, int width) {
    const BarsWindow* window = BarsOf(bars);
    return window ? window->heightFor(width) : 0;
}

}  // namespace richtext

bool InitRichText() {
    using namespace richtext;
    const auto registerClass = [](const char* name, win32::WidgetFactory makeWidget) {
        WNDCLASS description;
        description.lpszClassName = name;
        description.lpfnWndProc = win32::Control::procedure;
        description.style = CS_GLOBALCLASS | CS_DBLCLKS;
        return win32::RegisterWidgetClass(description, makeWidget);
    };
    static const bool registered = registerClass("KXRTC80", win32::MakeControl<Editor>) &&
                                   registerClass(kClass, win32::MakeControl<BarsWindow>);
    return registered;
}
