// Prints labels with random fields and texts; none is missing, covers another or reaches over the edge.
#include <map>

#include "control/layout/visible_part.h"
#include "control/report.h"
#include "round.h"
#include "win32/testing.h"

using control::Placed;

constexpr int kWidth = 250, kHeight = 96, kLabels = 30, kGap = 5;
struct Stock {
    int width, height, across;
};
constexpr Stock kStocks[] = {
    {kWidth, kHeight, 3}, {kWidth, kHeight, 3}, {168, 60, 4}};  // that lies in the printer

const vector<string> kTexts = {"",
                               "",
                               "A",
                               "02101",
                               "Boston",
                               "Cambridge Springs",
                               "Featherstonehaugh-Lichfield",
                               "12 Main Street~r~n02101 Boston",
                               "268 Martin Luther King Jr. Memorial Boulevard"};

struct Design {
    Stock stock;
    string table{}, fields{};
    vector<string> data = vector<string>(kLabels);
    std::map<std::pair<long, string>, string> texts{};  // by label and field

    string source() const {
        string rows;
        for (const string& row : data) rows += row;
        return "release 9;\r\nzevoform(units=1 processing=2 print.paper.size=1 label.width=" +
               std::to_string(stock.width) + " label.height=" + std::to_string(stock.height) +
               " label.rows=10 label.columns=" + std::to_string(stock.across) +
               ")\r\ndetail(height=" + std::to_string(kHeight) + ")\r\ntable(" + table + ")\r\ndata(" + rows +
               ")\r\n" + fields;
    }
};

void addColumn(Round& round, Design& design, const string& place, bool isBehind) {
    const string id = std::to_string(design.texts.size() / kLabels + 1), name = "c" + id;
    design.table += "column=(type=char(90) name=" + name + ")";
    for (int label = 0; label < kLabels; ++label) {
        const string& text = round.oneOf(kTexts);
        design.data[size_t(label)] += '"' + text + "\",";
        design.texts[{label + 1, name}] = text;
    }
    string look = place;
    if (round.onceIn(4)) look += " alignment=\"" + std::to_string(1 + round.below(2)) + '"';
    if (round.onceIn(8)) look += " border=\"2\"";
    if (round.onceIn(2)) look += " height.autosize=yes";
    if (isBehind && !round.onceIn(4)) look += " slideleft=yes";
    round.tell(name + look);
    design.fields += "column(band=detail id=" + id + " name=" + name + look +
                     " font.face=\"Arial\" font.height=\"-9\")\r\n";
}

void addLine(Round& round, Design& design, int top, int height) {
    round.next();  // its own dice, whatever is left out above
    const int count = 1 + round.below(3), width = (kWidth - 2 * kGap) / count;
    for (int i = 0; i < count; ++i) {
        if (!round.next()) continue;
        const string place = " x=\"" + std::to_string(kGap + i * width) + "\" y=\"" + std::to_string(top) +
                             "\" width=\"" + std::to_string(width - kGap - round.below(20)) + "\" height=\"" +
                             std::to_string(height) + '"' + (top > kGap ? " slideup=allabove" : "");
        if (!round.onceIn(8)) {
            addColumn(round, design, place, i > 0);
            continue;
        }
        round.tell("rectangle" + place);
        design.fields += "rectangle(band=detail name=r" + place + " brush.hatch=\"7\")\r\n";
    }
}

RECT seenOf(const Placed& one, HDC dc) {
    control::TextBreaker breaker(control::ScreenResolution().cy);
    RECT seen = control::VisiblePart(breaker, dc, one);
    if (one.label) IntersectRect(&seen, RECT(seen), *one.label);
    return seen;
}

void check(Round& round, const Design& design) {
    control::Report report{control::Report::Object(zveCompile(design.source()))};
    const HDC dc = GetDC(nullptr);
    report.pages.make(dc, control::PaperOf(*report.object), [] { return true; });
    control::PageContents page;
    report.pages.place(dc, 0, 1, page);
    std::erase_if(page.rows, [](const Placed& one) { return !one.item; });
    constexpr int kRounding = 3;
    auto missing = design.texts;
    const bool hasRoom = design.stock.width == kWidth;
    std::erase_if(missing, [&](const auto& text) { return !hasRoom || text.second.empty(); });
    for (const Placed& one : page.rows) {
        missing.erase({one.row, one.item->name});
        const RECT seen = seenOf(one, dc);
        const string what = one.item->name + " \"" + one.look.text + "\" on label " + std::to_string(one.row);
        if (seen.right > ((one.row - 1) % design.stock.across + 1) * design.stock.width + kRounding)
            round.differs("over the edge", what);
        for (const Placed& other : page.rows) {
            RECT both{};
            if (&other > &one && IntersectRect(&both, seen, seenOf(other, dc)) &&
                both.right - both.left > kRounding && both.bottom - both.top > kRounding)
                round.differs("covers", what + " and " + other.item->name + " \"" + other.look.text + '"');
        }
    }
    for (const auto& [place, text] : missing)
        round.differs("missing", place.second + " \"" + text + "\" on label " + std::to_string(place.first));
    ReleaseDC(nullptr, dc);
}

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    round.next();
    Design design{.stock = round.oneOf(kStocks)};
    const int height = round.onceIn(8) ? 32 : 16, step = height + 2;
    const int lines = 1 + round.below((kHeight - kGap) / step);
    for (int line = 0; line < lines; ++line) addLine(round, design, kGap + line * step, height);
    if (!design.texts.empty()) check(round, design);
    return round.hasDifference();
}
