#include "control/output/html_grid.h"

#include <algorithm>

namespace control {
namespace {

using Controls = std::vector<const Placed*>;

// What begins above it may be in line with the control. Of a group box only its title is a line.
int MiddleOf(const Placed& control) {
    constexpr int kTitle = 16;
    const RECT place = control.entry();
    const int height = place.bottom - place.top;
    const bool isBox = control.item->kind == ZVE_CONTROLKIND::GROUPBOX;
    return place.top + (isBox ? std::min(height, kTitle) : height) / 2;
}

// Whether people see where it ends. Of a group box they see only the title.
bool HasEdges(const Placed& control) {
    const looks::Look& look = control.look;
    const bool hasBorder = look.border == looks::kUnderline || looks::IsFrame(look.border);
    return control.item->kind != ZVE_CONTROLKIND::GROUPBOX &&
           (hasBorder || (look.background && looks::IsOpaque(*look.background)));
}

// The shortest control of a line says how far down it reaches.
std::vector<Controls> LinesOf(Controls controls) {
    std::ranges::stable_sort(controls, {}, [](const Placed* one) { return one->rect.top; });
    std::vector<Controls> lines;
    int middle = 0;
    for (const Placed* control : controls) {
        const bool isBelow = lines.empty() || control->rect.top >= middle;
        middle = isBelow ? MiddleOf(*control) : std::min(middle, MiddleOf(*control));
        if (isBelow) lines.emplace_back();
        lines.back().push_back(control);
    }
    for (Controls& line : lines)
        std::ranges::stable_sort(line, {}, [](const Placed* one) { return one->rect.left; });
    return lines;
}

class Arrangement {
  public:
    Arrangement(Controls controls, const std::vector<int>& edges)
        : edges_(edges), lines_(LinesOf(std::move(controls))), takenUntil_(edges.size(), 0) {}

    std::vector<HtmlLine> make() {
        std::vector<HtmlLine> table;
        for (line_ = 0; line_ < lines_.size(); ++line_) table.push_back(nextLine());
        return table;
    }

  private:
    bool isTaken(std::size_t column) const {
        return column < takenUntil_.size() && takenUntil_[column] > line_;
    }
    std::size_t columnOf(int x) const {
        return static_cast<std::size_t>(std::ranges::lower_bound(edges_, x) - edges_.begin());
    }

    HtmlLine nextLine() {
        HtmlLine cells;
        const Controls& line = lines_[line_];
        std::size_t column = 0;
        for (std::size_t i = 0; i < line.size(); ++i) {
            const Placed& control = *line[i];
            std::size_t begin = std::max(columnOf(control.rect.left), column);
            while (isTaken(begin)) ++begin;
            leaveEmpty(cells, column, begin);
            const std::size_t next = i + 1 < line.size() ? columnOf(line[i + 1]->rect.left) : edges_.size();
            const std::size_t lines = linesBeside(control);
            // A long text has the room up to the next control, as on paper, but never that of several lines.
            // Others would stand under the title of the next column, or have their edges there.
            const bool isHeld = lines > 1 || control.look.textFlags & (DT_RIGHT | DT_CENTER) ||
                                control.item->headsColumns || HasEdges(control);
            const std::size_t most = isHeld ? std::min(next, columnOf(control.rect.right)) : next;
            const std::size_t end = take(begin, most, lines);
            cells.push_back({&control, static_cast<long>(end - begin), static_cast<long>(lines)});
            column = end;
        }
        leaveEmpty(cells, column, edges_.size());
        return cells;
    }

    // At least one column, and none that a control from above reaches into. Answers where it ends.
    std::size_t take(std::size_t begin, std::size_t most, std::size_t lines) {
        std::size_t end = begin + 1;
        while (end < most && !isTaken(end)) ++end;
        for (std::size_t column = begin; column < std::min(end, takenUntil_.size()); ++column)
            takenUntil_[column] = line_ + lines;
        return end;
    }

    // One cell for each stretch that no control from above reaches into.
    void leaveEmpty(HtmlLine& cells, std::size_t begin, std::size_t end) const {
        for (bool isNew = true; begin < end; ++begin) {
            if (isTaken(begin)) {
                isNew = true;
                continue;
            }
            if (isNew) cells.push_back({nullptr, 0});
            ++cells.back().columns;
            isNew = false;
        }
    }

    // Its own line, and those below that it stands beside.
    std::size_t linesBeside(const Placed& control) const {
        std::size_t next = line_ + 1;
        const auto isBeside = [&](const Placed* other) {
            return other->rect.left >= control.rect.right || other->rect.right <= control.rect.left;
        };
        while (next < lines_.size() && MiddleOf(*lines_[next].front()) < control.rect.bottom &&
               std::ranges::all_of(lines_[next], isBeside))
            ++next;
        return next - line_;
    }

    const std::vector<int>& edges_;
    std::vector<Controls> lines_;
    std::vector<std::size_t> takenUntil_;  // by column: the first line that is free again
    std::size_t line_ = 0;
};

}  // namespace

std::vector<HtmlLine> ArrangeInTable(std::vector<const Placed*> controls, const std::vector<int>& edges) {
    return Arrangement(std::move(controls), edges).make();
}

}  // namespace control
