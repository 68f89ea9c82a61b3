// The windows in which people write the current row's text: they cover the control's own.
#pragma once

#include "control/richtext/rich_text.h"

namespace control {

class RichTextWindow {
  public:
    // Hears of each value that was typed into a field; false refuses it.
    using Typed = std::function<bool(zve::RowId row, int column, const std::string& text)>;

    // The module has the bars' pictures.
    RichTextWindow(HWND control, const ZVE_OBJECT& object, HINSTANCE module, Typed typed);
    ~RichTextWindow();
    RichTextWindow(const RichTextWindow&) = delete;
    RichTextWindow& operator=(const RichTextWindow&) = delete;

    bool isFor(const ZVE_OBJECT& object) const;  // or that one says something else
    void fitToPaper(const ZVE_OBJECT& object) const;
    void show(const RichText& richText, long row,
              bool isTaken);  // what waits for the person stays with its row
    void hide();
    bool take(RichText& richText);  // false: a value was refused, and waits for the person
    void sized();
    void focused(HWND text);  // one of its windows

    // Those of rich text; -1: not understood.
    LRESULT handle(UINT message, WPARAM wParam, LPARAM lParam);

  private:
    HWND active() const { return windows_[active_]; }
    HWND createText(RichText::Part part, const ZVE_OBJECT& object) const;
    void createBars(const ZVE_OBJECT& object, HINSTANCE module);
    void fill(const RichText& richText);
    void showBands(bool shown);
    enum class Taken { Nothing, Values, Refused };
    Taken acceptValues(const RichText& richText, richtext::Document& before, const richtext::Document& now);

    HWND control_;
    ZVE_RICHTEXTSETTINGS settings_;
    bool isReadOnly_;
    Typed typed_;
    HWND bars_ = nullptr;  // above all texts, for the active one
    std::array<HWND, 3> windows_{};
    RichText::Part active_ = RichText::Detail;
    std::array<richtext::Document, 3> shown_;
    std::array<int, 3> revisions_{};  // of the windows, when they showed that
    bool showsBands_;
    bool isShown_ = false;
    bool takes_ = false;
    bool wasRefused_ = false;  // a value, and those beside it may not show yet
    zve::RowId row_ = 0;
};

}  // namespace control
