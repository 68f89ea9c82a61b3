// Tables as boxes with columns to check, and lines where they are joined. It shows what it is given, and
// tells its owner what a person did there; only where the boxes stand is its own matter.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "win32/win32.h"

struct PZV_TABLEBOX {
    struct Column {
        std::string name;
        bool isKey = false;
        bool isChecked = false;
    };
    std::string name;
    std::vector<Column> columns;
};
struct PZV_COLUMNPLACE {
    int table = -1;
    int column = -1;  // -1: its title
    bool operator==(const PZV_COLUMNPLACE&) const = default;
};
struct PZV_TABLELINE {
    PZV_COLUMNPLACE from, to;
    std::string comparison = "=";
    bool keepsFrom = false, keepsTo = false;  // also rows without a match
};

class PZV_TABLECANVAS {
  public:
    // The class of its window, which a template names; the object is bound to one when the dialog opens.
    static constexpr std::string_view kClass = "kxtablecanvas";
    static void registerClass();
    void bind(HWND window);

    struct Events {
        std::function<bool()> mayBegin{};              // asked before the person does anything here
        std::function<void(PZV_COLUMNPLACE)> check{};  // a title: all of its columns
        std::function<void(PZV_COLUMNPLACE, PZV_COLUMNPLACE)> join{};
        std::function<void(int line)> openLine{};
        std::function<void(int table)> removeTable{};
        std::function<void(int line)> removeLine{};
    } events;

    // A hint is written where nothing can be shown, or over what was there before.
    void show(std::vector<PZV_TABLEBOX> boxes, std::vector<PZV_TABLELINE> lines);
    void showHint(std::string hint);
    void showNote(std::string note);  // below the tables, until the next ones are shown

    // In the window, for tests and tours.
    POINT placeOf(PZV_COLUMNPLACE place) const;
    POINT middleOf(int line) const;
    const std::vector<PZV_TABLELINE>& lines() const { return lines_; }

  private:
    struct Metrics {
        int row = 18;
        int check = 13;
        int margin = 6;
    };
    struct Stand {  // of a box, by its name
        POINT at;
        int first = 0;           // column that shows
        std::size_t number = 0;  // how many came before it
    };
    enum class Drag { None, Box, Column };

    static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam);
    void measure();
    int placeNew();  // the last one that is new, or -1
    void stayWithinColumns();
    void reveal(const RECT& rect);
    void setScrollBars();
    void scroll(int bar, WPARAM wParam);
    void turnWheel(int delta, POINT screen);

    int shownColumns(const PZV_TABLEBOX& box) const;
    RECT rectOf(int table) const;
    RECT closeOf(int table) const;
    std::vector<POINTF> pathOf(const PZV_TABLELINE& line) const;
    PZV_COLUMNPLACE columnAt(POINT point) const;
    bool isClear(POINTF from, POINTF to) const;  // of tables
    std::optional<double> heightAround(POINTF from, POINTF to, double away) const;
    int lineAt(POINT point) const;
    std::set<std::string> endsOf(int line) const;  // in whichever direction it was drawn

    void press(POINT point);
    void move(POINT point);
    void release(POINT point);

    // By keys the person stands on a column or a title, and chooses from a menu what the mouse does directly.
    bool wantsKey(int key) const;
    bool handleKey(int key);
    void goTo(PZV_COLUMNPLACE place);
    void goToTable(int step);
    std::vector<int> tablesAsTheyCame() const;  // the SELECT may have others first
    void finishJoin();
    void openMenu(POINT screen);
    void run(unsigned command);
    void removeChosen();
    void tellReader() const;
    std::string describe(PZV_COLUMNPLACE place) const;

    void paint();
    void paintBox(HDC dc, int table) const;
    void paintTitle(HDC dc, int table, const RECT& title) const;
    void paintColumn(HDC dc, PZV_COLUMNPLACE place, const RECT& rect) const;
    void paintLine(HDC dc, int line) const;
    void paintNote(HDC dc, const RECT& room) const;
    void paintHint(HDC dc, RECT room) const;

    HWND window_ = nullptr;
    Metrics metrics_;
    std::vector<PZV_TABLEBOX> boxes_;
    std::vector<PZV_TABLELINE> lines_;
    std::map<std::string, Stand> stands_;
    std::vector<int> widths_;
    std::string hint_, note_;
    POINT scrolled_;
    bool isArranged_ = false;

    Drag drag_ = Drag::None;
    PZV_COLUMNPLACE pressed_;
    POINT grip_, pointer_;
    PZV_COLUMNPLACE current_;
    PZV_COLUMNPLACE joined_;  // to which the next column is joined
    int chosenLine_ = -1;
};
