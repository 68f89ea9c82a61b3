// The field in which the value of the row in hand is edited, with the buttons that belong to its kind.
#pragma once

#include <QBasicTimer>
#include <QPointer>
#include <QWidget>

#include "host/propertyview/choice_popup.h"
#include "host/propertyview/property_list.h"

class QLineEdit;
class QSlider;

namespace host {

class CellOwner {
  public:
    virtual ~CellOwner() = default;
    // The person gives the entry this value. The editor may be gone afterwards.
    virtual void acceptValue(const EntryPointer& entry, const std::string& value) = 0;
    // What was typed is no value, or nothing was typed.
    virtual void refuse(const EntryPointer& entry, const QString& problem) = 0;
    // The button with the three dots.
    virtual void openDialog(const EntryPointer& entry) = 0;
    // True when the key moved to another row.
    virtual bool handleKey(const QKeyEvent& event) = 0;
};

class CellEditor final : public QWidget {
  public:
    CellEditor(QWidget* parent, CellOwner& owner, EntryPointer entry);

    const EntryPointer& entry() const { return entry_; }
    // Hands over what was typed, if anything was.
    void finish();
    // Finishing would give the entry another value.
    bool isChanged() const;
    // True when there was something to take back.
    bool revert();
    // The value changed elsewhere; what the person is typing stays.
    void refresh();
    void dropDown();
    // Takes the keys; what is typed replaces the value.
    void selectAnew();

  protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

  private:
    void addButtons();
    QWidget* addButton(Qt::ArrowType arrow, void (CellEditor::*act)());
    void addSlider();
    void show(const QString& text);
    void selectWhole();
    void stepUp() { step(1); }
    void stepDown() { step(-1); }
    void step(int direction);
    bool choosesByLetters() const;
    void searchChoice(const QString& letter);
    void fillList();
    void refreshList();
    void dropColors();
    void dropCalendar();
    void acceptMenuChoice(const std::string& value);
    void endSearch();
    bool leavesToDocument(const QKeyEvent& key) const;
    bool goesToEnd(const QKeyEvent& key);
    bool handleLineKey(QKeyEvent& event);
    bool isListOpen() const { return popup_ && popup_->isVisible(); }
    QRect screenRow() const;

    CellOwner& owner_;
    EntryPointer entry_;
    QLineEdit* line_;
    QSlider* slider_ = nullptr;
    std::vector<QWidget*> buttons_;
    QPointer<ChoicePopup> popup_;
    std::vector<FieldChoice> listed_;  // in the popup
    QString searched_;                 // letters that follow each other quickly
    QBasicTimer searching_;
};

}  // namespace host
