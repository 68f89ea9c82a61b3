// Typing into the control: the field over the current cell, what becomes of the text, and the ways from cell
// to cell. The person's text is pending until it is accepted; whoever refuses it leaves field and cell as
// they are.
#pragma once

#include "control/edit/copied_cell.h"
#include "control/edit/drop_down_reports.h"
#include "control/edit/tab_order.h"
#include "win32/owned.h"

namespace control {

class Editing {
  public:
    explicit Editing(ControlWindow& control);
    ~Editing();

    // ---- The current cell
    bool accept();                            // what is pending; false: refused, and the person knows why
    bool leave(std::optional<Cell> to = {});  // the same before that cell, or one behind all, becomes current
    bool leaveForALook(Cell to);  // the same; what is wrong is told once the person leaves for good
    void acceptSilently();        // where it can be a value; else it stays pending
    void drop();                  // what is pending
    bool acceptText(int column, const std::string& text);  // typed elsewhere for that cell of the current row
    void refresh();  // the current cell is another one, or has become another
    void objectChanged();
    void renewField();  // for another design or other rows around, with what is typed
    void viewChanged();
    void cellChanged(long row, int column);
    void gone();  // the control's window

    HWND field() const { return editor_ ? editor_->window() : nullptr; }
    void needField();  // also without the focus
    void reveal();     // the whole of the cell that one enters
    void arrive();     // in it, whichever way
    std::string text() const;
    void setText(const std::string& text);
    // The value of the cell whose whole text is selected, for the clipboard; nothing when the text says it
    // all.
    std::optional<CopiedCell> copied() const;
    bool paste();  // false: the clipboard has a text only
    Lists lists;

    // ---- Focus
    bool hasFocus() const;
    void needCell() const;           // one that can be entered
    void rowMoved();                 // the current one, or another took its place
    void rowEntered();               // by the person, from another one
    void rowBelowChanged(long row);  // which came, or took the place of one that went
    long rowInSight();               // of a form: the next one whose cell shows; 0: there is none
    // Whoever clicks a value that takes no text types nothing until he comes to a cell again.
    void stayBeside(const std::string& control) { beside_ = control; }
    bool goAlong(long row);  // to the same place there
    bool isBeside() const { return !beside_.empty(); }
    void gainedFocus(HWND from);
    void lostFocus(HWND to);

    // Whoever has just marked rows means these, and not the text of the cell where he did so.
    void rowsMarked(bool some) { meansRows_ = some; }
    bool sparesText() const;  // from being cut or deleted, and says so

    // ---- Keys. True: nobody else gets it.
    bool keyDown(int key);
    bool wants(int key) const;  // before the dialog around does
    bool keeps(int key) const;  // the field
    bool writesReturn() const { return !returnMoved_ && keeps(VK_RETURN); }
    bool spaceDropsDown() const;  // and types nothing

    // ---- The mouse
    // In the current cell, which stood at the corner before it came into view as a whole.
    void pressed(POINT point, POINT corner, bool hadList, bool twice);
    bool fieldPressed();
    bool pressSelects() const { return arrival_ == Arrival::Pressing; }
    void caretPlaced() { isCaretPlaced_ = true; }
    void fieldReleased() {
        arrival_ = pressSelects() ? Arrival::Done : arrival_;
        isPassing_ = returnMoved_ = false;
    }
    bool endsDoubleClick(POINT point);  // a press on the field, which the first one brought
    LPARAM placeOfFirstPress(LPARAM second);
    void moved(POINT point);
    void released(POINT point);
    bool closeList();  // whether one was open
    void picked();     // a line of the list

    // ---- What the field tells and asks
    void typed();
    bool isTyping() const;  // right now
    bool hasTypedText() const;
    bool needsList() const;  // to tell what the typed text means
    RECT placeOnScreen() const;
    void tellLimit();    // a part of what was pasted is missing
    bool refusesRows();  // of a spreadsheet, as its value
    HBRUSH colorsOf(HDC dc) const;

    // ---- Painting
    void follow(looks::Canvas& canvas, std::vector<Placed>& placed);
    void drawFocus(looks::Canvas& canvas) const;

  private:
    Cell cell() const;
    Item* here() const;             // where the person is: the cell, or what he clicked beside it
    Item* placeIn(long row) const;  // the same in another row
    Item* item() const;             // the cell; null while he is beside it
    Item* enterable() const;        // the same; null where nobody can type
    std::unique_ptr<CellEditor> makeEditor();
    CellKind kindOf(Item& item) const;
    zve::Type typeWritten() const;                    // into the field
    Placed* find(std::vector<Placed>& placed) const;  // the current cell
    void notePlace(const looks::Canvas& canvas, const Placed* current);
    std::optional<Seat> seatIn(looks::Canvas& canvas, std::vector<Placed>& placed);
    void replace(std::unique_ptr<CellEditor> next);
    void focusInside();
    void comeIntoSight();
    void showCell();
    void selectAll() const;
    void showValue();
    void fitHeight();               // as a text that grows may have more lines now, or fewer
    zve::Value value() const;       // of the cell
    zve::Value fieldValue() const;  // also before it is accepted; null while it is none
    void tellReaders() const;

    std::string labelOf(int column) const;  // as people read it beside the field
    Typed read() const;
    void noteNamesakes(Cell cell, const std::string& text);
    bool putsNothingBack(const zve::Value& typed) const;
    bool offer(Typed typed, const std::string& text);
    bool refuse(const std::string& problem);
    bool tellInside(const std::string& problem);
    bool tellLeftOut();  // a part of what was typed is missing
    void acceptForGood();
    std::string leftOut() const;
    void tell(const std::string& problem);

    void openList(bool filtered);
    void showWhereToChoose();
    bool dropDown();
    zve::Value markedValue() const;
    bool acceptMarked();
    void takeMarked();
    void finishWord();
    bool takeMeant();
    bool isWord() const;   // typed for the list to find, and not the entry that the cell has already
    bool isOther() const;  // what is typed doesn't mean the entry that the list has marked
    bool storesMarked() const;
    bool listKey(int key);
    bool opensByArrow(int key) const;
    void tab(bool forward);
    bool goToAccelerator(int key);
    bool leadsToEndRow(int key) const;
    void enter();
    int tabbedFrom() const;  // the column from which the person came by Tab, within the row; 0: he didn't
    void goDown(int begun);
    bool endsHere() const;          // Enter leads no further
    bool goesOnWithRemark() const;  // in a list
    bool beginSecondLine();         // where the cell still has room for one
    bool isInRecord() const;        // of a form
    void goThroughRecord(bool forward);
    bool pass(bool forward);
    bool goToNewRecord();
    bool isBehindNewRows() const;
    bool isAdding() const;
    bool isAdded(long row) const;
    bool beginRow();
    void leadTo(long row);  // a new one, where the owner lets it follow the last
    void goPage(int pages);
    bool choiceKey(int key);
    std::optional<int> choiceBy(Item& chosen, int key) const;
    bool mayChoose(Item& chosen) const;
    static constexpr int kNext = -1, kPrevious = -2;  // instead of an entry's place
    void choose(Item& chosen, int code);
    std::optional<int> choiceAt(POINT point);
    void forward(UINT message, POINT point) const;
    static constexpr std::uintptr_t kStepTimer = 1;
    static constexpr UINT kBeforeRepeat = 400, kRepeat = 60;  // milliseconds
    void step(int steps, UINT pause);

    struct Below {
        std::optional<zve::RowId> id;
        bool wasBlank = false;  // the person inserted several, and fills them from the first one on
    };
    static Below belowOf(const zve::Rows& rows, long row);

    ControlWindow& control_;
    std::unique_ptr<CellEditor> editor_;
    std::map<zve::RowId, Below> added_;  // each new row, and the one below it
    unsigned addedSince_ = 0;            // the rows were last forgotten, as they count that
    std::optional<zve::RowId> begun_;    // the new row that the person is in, until he leaves it
    bool returnMoved_ = false;           // its character comes later, when another text may be selected
    DropList list_;
    struct Picked {
        std::string text;
        Typed typed;
    };
    std::optional<Picked> marked() const;
    bool isOneOfSeveral(const Picked& entry) const;
    std::optional<Picked> picked_;
    bool isName_ = false;                 // a name was typed, and no line of the list chosen since
    std::string beside_;                  // what the person left the cell for
    std::optional<std::string> offered_;  // while somebody is asked whether he takes it

    bool telling_ = false;  // a message box is open
    bool silent_ = false;   // what is wrong here is told later, or never
    std::string told_;      // while the press lasts for which that box came
    DWORD typedAt_ = 0;
    struct Press {
        DWORD time;
        POINT place;  // in the control
    };
    // Whoever comes to the cell finds its whole text selected, also while the press that brought him lasts.
    enum class Arrival : std::uint8_t { WithFocus, Pressing, Done };
    Arrival arrival_ = Arrival::Done;
    bool isBegunHere_ = false;        // the person typed since he came to the cell
    bool isCaretPlaced_ = false;      // by the person, since he came or confirmed the text
    int tabbedFrom_ = 0;              // the column where the person began the row that he goes through by Tab
    int tabbedTo_ = 0;                // to which that led him last
    bool isInLines_ = false;          // the person has begun the second one, and the cell still shows one
    bool isPassing_ = false;          // through rows or the fields of a record, by the arrows
    bool meansRows_ = false;          // until the person goes on in a cell
    bool settling_ = false;           // the focus moves within the control
    bool showing_ = false;            // the field changes by itself
    bool dragging_ = false;           // a selection in the field
    POINT scrolled_{};                // by how much the pressed cell left the pointer behind
    std::optional<Press> pressedAt_;  // when a press brought the field, until another one comes
    int steps_ = 0;                   // of the spin button that is held

    // As it was painted last, in pixels of the window
    RECT place_{};  // of the cell
    int border_ = 0;
    RECT frame_{};   // around it and its border
    RECT room_{};    // where the cell can be seen
    RECT button_{};  // within
    COLORREF textColor_ = 0;
    COLORREF ground_ = 0;
    win32::Owned<HBRUSH> brush_;
};

}  // namespace control
