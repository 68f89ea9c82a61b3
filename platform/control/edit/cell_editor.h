// The entry field over the current cell. It stands exactly where the cell's text is drawn, in the same font.
#pragma once

#include "control/edit/typed_value.h"
#include "win32/win32.h"

namespace control {

// In pixels of the control's window.
struct Seat {
    RECT window;  // what can be seen of it; empty: nothing
    RECT text;    // within the window
    HFONT font = nullptr;
    UINT textFlags = 0;  // as DrawText takes them
    bool rightToLeft = false;
    bool severalLines = false;
    bool breaksLines = false;  // with Return, and not only because a long text has grown
    bool operator==(const Seat&) const = default;
};

class CellEditor {
  public:
    virtual ~CellEditor() { DestroyWindow(window_); }
    CellEditor(const CellEditor&) = delete;
    CellEditor& operator=(const CellEditor&) = delete;

    HWND window() const { return window_; }
    const CellKind& kind() const { return kind_; }
    void use(CellKind kind) { kind_ = std::move(kind); }  // of the same terms and format
    void place(const Seat& seat);
    bool readsRightToLeft() const { return seat_.rightToLeft; }

    void show(const zve::Value& value);
    virtual std::string text() const = 0;
    virtual void setText(const std::string& text) = 0;  // as if it was typed
    bool isChanged() const { return text() != before_; }
    virtual Typed read() const = 0;

    bool isWhollySelected() const;
    bool goesOnInLines() const;                                     // behind what was there
    virtual std::string textOf(const zve::Value& value) const = 0;  // that the field would show
    // In place of all that is there, as if it was typed. False: only its text can be.
    virtual bool paste(const zve::Value& value) = 0;

    virtual bool keeps(int key) const = 0;  // a key that others take for moving to another cell
    virtual void step(int /*steps*/) {}     // by its spin buttons

  protected:
    CellEditor(CellKind kind, HWND window) : kind_(std::move(kind)), window_(window) {}
    virtual void begin(const zve::Value& value) = 0;

  private:
    CellKind kind_;
    HWND window_;
    Seat seat_;
    std::string before_;
};

std::unique_ptr<CellEditor> MakeTextEditor(HWND control, CellKind kind, const Seat& seat);
std::unique_ptr<CellEditor> MakeMaskEditor(HWND control, CellKind kind, const Seat& seat);

}  // namespace control
