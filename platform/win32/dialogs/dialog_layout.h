// A template's controls in their rows and columns. Keeps the dialog large enough for them, whatever their
// texts and font become, until the caller places something himself.
#pragma once

#include <QObject>
#include <QPointer>
#include <vector>

#include "win32/dialog_template.h"
#include "win32/resources.h"

class QBoxLayout;
class QGridLayout;
class QLayout;
class QWidget;

namespace win32 {

class DialogGrid;

class DialogLayout final : public QObject {
  public:
    explicit DialogLayout(HWND dialog);

    // False when a control's class is unknown.
    bool build(const DialogTemplate& dialogTemplate, HINSTANCE module);
    // Gives the window the placeholder's cell.
    bool share(QWidget& placeholder, QWidget& window);
    // Makes the dialog as large as its controls ask for, at least.
    void fit();

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

  private:
    // What the template asks for in characters and lines, to be measured again with each font.
    struct Room {
        QPointer<QWidget> widget;
        int characters;
        int lines;
        bool tight;
        bool narrow;
    };
    struct Group {
        QPointer<QWidget> box;
        QLayout* content;
    };

    bool fill(QGridLayout& grid, std::span<const DialogControl> controls, HINSTANCE module);
    QWidget* make(const DialogControl& control, HINSTANCE module);
    void add(QGridLayout& grid, const DialogControl& control, QWidget& widget);
    bool addContent(QGridLayout& grid, const DialogControl& control, QWidget* box, HINSTANCE module);
    bool addButtons(const DialogTemplate& dialogTemplate, HINSTANCE module, QBoxLayout& buttons);
    void measure();
    void spaceRows(int spacing);
    void keepOnScreen();

    HWND dialog_;
    QWidget* client_;
    DialogGrid* grid_ = nullptr;
    bool beginsGroup_ = false;
    bool folding_ = false;  // within what begins hidden
    int tallControls_ = 0;  // lists and the like, which take up room that is left over
    std::vector<Room> rooms_;
    std::vector<Group> groups_;
    std::vector<QPointer<QWidget>> buttons_;
};

}  // namespace win32
