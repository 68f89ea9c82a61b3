#include "host/frame/toolbar_controls.h"

#include <QFontDatabase>
#include <QMenu>

#include "host/frame/color_button.h"
#include "host/frame/command_titles.h"
#include "host/frame/toolbar_ids.h"
#include "host/look/glyphs.h"
#include "win32/controls/font_boxes.h"
#include "win32/menus/menu.h"

namespace host {

bool CanRun(const Document& document, unsigned command) {
    const auto set = document.toolbar.commands.find(command);
    if (set != document.toolbar.commands.end() && (set->second & KXCMD_DISABLED)) return false;
    const win32::MenuItem* item = win32::FindItem(document.menu, command, MF_BYCOMMAND);
    return !item || win32::IsUsable(*item);
}

bool IsButtonEnabled(const Document& document, unsigned command) {
    return document.toolbar.isKnown && CanRun(document, command);
}

namespace {

bool IsChecked(const Document& document, unsigned command) {
    const LOGFONT& font = document.toolbar.font;
    switch (command) {
        case kBold:
            return font.lfWeight > 400;
        case kItalic:
            return font.lfItalic;
        case kUnderline:
            return font.lfUnderline;
        case kStrikeOut:
            return font.lfStrikeOut;
        default:
            break;
    }
    const auto set = document.toolbar.commands.find(command);
    if (set != document.toolbar.commands.end()) return set->second & KXCMD_CHECKED;
    const int state = GetMenuState(document.menu, command, MF_BYCOMMAND);
    return state >= 0 && (state & MF_CHECKED);
}

// With nothing selected, what can't be chosen either shows nothing of the former selection.
bool ShowsLook(const Document& document, const QWidget& control) {
    return document.toolbar.hasSelection || control.isEnabled();
}

class CommandButton final : public QToolButton, public ToolbarControl {
  public:
    CommandButton(unsigned command, QWidget* parent) : QToolButton(parent), command_(command) {
        connect(this, &QToolButton::clicked, [this] { run(); });
    }

    void showState(const Document& document) override {
        const auto swapped = document.toolbar.swapped.find(command_);
        const unsigned command = swapped == document.toolbar.swapped.end() ? command_ : swapped->second;
        if (std::exchange(shown_, command) != command) {
            setIcon(CommandIcon(document.description.module, command));
            setToolTip(CommandTitle(document, command));
            setAccessibleName(toolTip());
            if (icon().isNull()) setText(toolTip());
        }
        setEnabled(IsButtonEnabled(document, command));
        const bool checked = ShowsLook(document, *this) && IsChecked(document, command);
        // A button that stops being checkable isn't painted anew by itself.
        if (checked != isChecked()) update();
        setCheckable(checked);
        setChecked(checked);
    }

  private:
    void run() {
        struct Toggle {
            unsigned command;
            unsigned change;
        };
        constexpr Toggle kToggles[] = {{kBold, KXSTYLE_BOLD},
                                       {kItalic, KXSTYLE_ITALIC},
                                       {kUnderline, KXSTYLE_UNDERLINE},
                                       {kStrikeOut, KXSTYLE_STRIKEOUT}};
        for (const Toggle& toggle : kToggles) {
            if (toggle.command != shown_) continue;
            KXTEXTSTYLE style;
            style.changed = toggle.change;
            SendTextStyle(style);
            return;
        }
        PostToolbarCommand(shown_);
    }

    unsigned command_;
    unsigned shown_ = 0;
};

// Shows the latest choice, which a click repeats.
class DropdownButton final : public QToolButton, public ToolbarControl {
  public:
    DropdownButton(const Document& document, unsigned command, QWidget* parent)
        : QToolButton(parent), command_(command), module_(document.description.module) {
        auto* menu = new QMenu(this);
        for (const unsigned choice : DropdownCommands(command)) {
            QAction* action = menu->addAction(CommandIcon(module_, choice),
                                              CommandTitle(document, choice).replace('&', "&&"));
            action->setData(choice);
            connect(action, &QAction::triggered, this, [this, choice] { choose(choice); });
        }
        setMenu(menu);
        setPopupMode(QToolButton::MenuButtonPopup);
        setToolTip(CommandTitle(document, command));
        setAccessibleName(toolTip());
        showChoice(DropdownCommands(command).front());
        connect(this, &QToolButton::clicked, this, [this] { choose(choice_); });
    }

    void showState(const Document& document) override {
        setEnabled(IsButtonEnabled(document, command_));
        for (QAction* action : menu()->actions())
            action->setEnabled(IsButtonEnabled(document, action->data().toUInt()));
        const auto choice = document.toolbar.choices.find(command_);
        if (choice != document.toolbar.choices.end()) showChoice(choice->second);
    }

  private:
    void showChoice(unsigned choice) {
        if (std::exchange(choice_, choice) != choice) setIcon(CommandIcon(module_, choice));
    }

    void choose(unsigned choice) {
        showChoice(choice);
        // These two tell their choice by the notification code; the others stand for the command itself.
        if (command_ == kBorderDropdown || command_ == kSlideDropdown)
            PostToolbarCommand(command_, choice);
        else
            PostToolbarCommand(choice);
    }

    unsigned command_;
    HINSTANCE module_;
    unsigned choice_ = 0;
};

// Pitch and family of a face, for where it isn't installed.
constexpr BYTE kFixedModern = 0x31;
constexpr BYTE kVariable = 0x02;

class FontBox final : public win32::FaceBox, public ToolbarControl {
  public:
    explicit FontBox(QWidget* parent)
        : FaceBox(parent, [](const QString& face) {
              KXTEXTSTYLE style;
              style.face = face.toStdString();
              style.pitchAndFamily = QFontDatabase::isFixedPitch(face) ? kFixedModern : kVariable;
              style.changed = KXSTYLE_FACE;
              SendTextStyle(style);
          }) {}
    void showState(const Document& document) override {
        setEnabled(IsButtonEnabled(document, kFontFace));
        if (!hasFocus())
            showFace(ShowsLook(document, *this) ? QString::fromStdString(document.toolbar.font.lfFaceName)
                                                : QString());
    }
};

int PointsOf(const LOGFONT& font) {
    return font.lfHeight <= 0 ? -font.lfHeight : MulDiv(font.lfHeight, 72, 96);
}

class SizeBox final : public win32::PointsBox, public ToolbarControl {
  public:
    explicit SizeBox(QWidget* parent)
        : PointsBox(parent, [](int points) {
              KXTEXTSTYLE style;
              style.height = -points;
              style.changed = KXSTYLE_SIZE;
              SendTextStyle(style);
          }) {}
    void showState(const Document& document) override {
        setEnabled(IsButtonEnabled(document, kFontSize));
        if (!hasFocus()) showPoints(ShowsLook(document, *this) ? PointsOf(document.toolbar.font) : 0);
    }
};

void Prepare(QWidget& control, const Document& document, unsigned command) {
    if (auto* button = qobject_cast<QToolButton*>(&control)) {
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        const int side = ToolbarIconSide(control);
        button->setIconSize(QSize(side, side));
    } else {
        control.setFocusPolicy(Qt::ClickFocus);
        control.setToolTip(CommandTitle(document, command));
        control.setAccessibleName(control.toolTip());
    }
}

QWidget* Make(const Document& document, unsigned command, QWidget* parent) {
    switch (command) {
        case kTextBox: {
            auto* place = new QWidget(parent);
            place->setFixedWidth(place->fontMetrics().averageCharWidth() * 30);
            return place;
        }
        case kFontFace:
            return new FontBox(parent);
        case kFontSize:
            return new SizeBox(parent);
        case kBackgroundColor:
        case kTextColor:
            return new ColorButton(document, command, parent);
        default:
            if (!DropdownCommands(command).empty()) return new DropdownButton(document, command, parent);
            return new CommandButton(command, parent);
    }
}

}  // namespace

QWidget* MakeToolbarControl(const Document& document, unsigned command, QWidget* parent) {
    QWidget* control = Make(document, command, parent);
    Prepare(*control, document, command);
    return control;
}

int ToolbarIconSide(const QWidget& widget) {
    return std::max(24, widget.fontMetrics().height() * 3 / 2);
}

}  // namespace host
