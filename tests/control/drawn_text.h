// A long text as it is drawn while nobody types there.
#pragma once

#include <algorithm>

#include "running.h"
#include "win32/owned.h"

class DrawnText {
  public:
    // In the current cell.
    DrawnText(const Running& running, const std::string& text)
        : field_(reinterpret_cast<HWND>(running.send(ZVEM_EDITOR))),
          font_(dc_, reinterpret_cast<HFONT>(SendMessage(field_, WM_GETFONT, 0, 0))) {
        RECT control;
        GetWindowRect(running.control, &control);
        GetWindowRect(field_, &place_);
        OffsetRect(&place_, -control.left, -control.top);
        lines = BreakText(dc_, text, place_.right - place_.left, DT_WORDBREAK | DT_NOPREFIX);
    }
    // In the control; nothing where the word goes on in another line.
    std::optional<POINT> middleOf(const std::string& word) const {
        const auto line = std::ranges::find_if(
            lines, [&](const std::string& one) { return one.find(word) != std::string::npos; });
        if (line == lines.end()) return std::nullopt;
        const SIZE before = GetTextExtent(dc_, line->substr(0, line->find(word)));
        return POINT{beginOf(*line) + before.cx + GetTextExtent(dc_, word).cx / 2,
                     place_.top + before.cy * static_cast<int>(line - lines.begin()) + before.cy / 2};
    }

    std::vector<std::string> lines;

  private:
    int beginOf(const std::string& line) const {
        const auto style = GetWindowLong(field_, GWL_STYLE);
        const int rest = place_.right - place_.left - GetTextExtent(dc_, line).cx;
        return place_.left + (style & ES_RIGHT ? rest : style & ES_CENTER ? rest / 2 : 0);
    }

    HWND field_;
    win32::WindowDC dc_;
    win32::Selected<HFONT> font_;
    RECT place_;
};
