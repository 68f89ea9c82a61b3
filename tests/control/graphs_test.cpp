#include <algorithm>
#include <fstream>

#include "control/report.h"
#include "running.h"

namespace {

using Texts = std::vector<std::string>;

// Two departments with a pie for each and one for all; a slice says its category and value.
std::string Pies(const std::string& values = "sum(amount for graph)") {
    const std::string pie = "graphtype=\"13\" category=\"kind\" values=\"" + values +
                            "\" pie.dispattr.displayexpression=\"category + ' ' + string(values)\" "
                            "pie.dispattr.textcolor=\"0\" width=\"500\" height=\"300\" x=\"0\" y=\"0\"";
    return "release 9;zevoform(units=1)header(height=0)summary(height=300)footer(height=0)detail(height=20)"
           "table(column=(type=char(9) name=dept)column=(type=char(9) name=kind values=\"first\ta/\")"
           "column=(type=number name=amount))"
           "data(\"one\",\"a\",1,\"one\",\"b\",2,\"one\",\"a\",4,\"two\",\"b\",8,)"
           "group(level=1 header.height=0 trailer.height=300 by=(\"dept\"))"
           "graph(band=trailer.1 range=1 name=gr_each " +
           pie + ")graph(band=summary range=0 name=gr_all " + pie + ")";
}

Texts SlicesIn(control::Report& report, const std::string& name) {
    Texts texts;
    std::vector<control::Placed> placed;
    const HDC dc = GetDC(nullptr);
    report.place(dc, {}, {}, placed);
    ReleaseDC(nullptr, dc);
    for (const control::Placed& one : placed)
        if (one.graph && one.item->name == name)
            for (const looks::graph::Text& text : one.graph->texts) texts.push_back(text.text);
    std::ranges::sort(texts);
    return texts;
}

TEST(Graphs, ShowTheRowsOfTheirRangeAndFollowEdits) {
    control::Report report(control::Report::Object(zveCompile(Pies())));
    EXPECT_EQ(SlicesIn(report, "gr_all"), (Texts{"b 10", "first 5"}));
    EXPECT_EQ(SlicesIn(report, "gr_each"), (Texts{"b 2", "b 8", "first 5"}));
    report.rows->set(4, 3, 1.0);
    EXPECT_EQ(SlicesIn(report, "gr_all"), (Texts{"b 3", "first 5"}));
    report.rows->remove(1, 1);
    EXPECT_EQ(SlicesIn(report, "gr_each"), (Texts{"b 1", "b 2", "first 4"}));
    report.rows->removeAll();
    EXPECT_EQ(SlicesIn(report, "gr_all"), Texts());
}

TEST(Graphs, AddUpPlainValuesAndTakeSeveral) {
    control::Report plain(control::Report::Object(zveCompile(Pies("amount"))));
    EXPECT_EQ(SlicesIn(plain, "gr_all"), (Texts{"b 10", "first 5"}));
    control::Report both(control::Report::Object(zveCompile(Pies("amount, count(amount for graph)"))));
    EXPECT_EQ(SlicesIn(both, "gr_all"), (Texts{"b 12", "first 7"}));
    control::Report counted(control::Report::Object(zveCompile(Pies("count(1 for graph)"))));
    counted.rows->set(1, 3, zve::Value());
    EXPECT_EQ(SlicesIn(counted, "gr_all"), (Texts{"b 2", "first 2"}));
}

// Whatever the series: parts of a mean make no mean, and a loss takes from the gain.
TEST(Graphs, APieReckonsOverAllRowsOfACategory) {
    for (const auto& [value, slices] : {std::pair("sum(amount for graph)", Texts{"b 5", "first 5"}),
                                        std::pair("avg(amount for graph)", Texts{"b 2.5", "first 2.5"})}) {
        std::string source = Pies(value);
        for (auto at = source.find("category=\"kind\""); at != source.npos;
             at = source.find("category=\"kind\"", at + 20))
            source.insert(at, "series=\"dept\" ");
        control::Report report(control::Report::Object(zveCompile(source)));
        report.rows->set(2, 3, 8.0);
        report.rows->set(4, 3, -3.0);
        EXPECT_EQ(SlicesIn(report, "gr_all"), slices);
    }
}

// For each kind a column of each department; over all of them one line.
TEST(Graphs, DrawOverlaysAcrossTheSeries) {
    std::string source = Pies("sum(amount for graph), overlay(max(amount for graph)) /* Largest */");
    for (auto at = source.find("graphtype=\"13\""); at != source.npos; at = source.find("graphtype=\"13\""))
        source.replace(at, 14, "series=\"dept\" legend=\"2\" graphtype=\"7\"");
    control::Report report(control::Report::Object(zveCompile(source)));
    const Texts texts = SlicesIn(report, "gr_all");
    for (const char* name : {"one", "two", "Largest", "first", "b"})
        EXPECT_EQ(std::ranges::count(texts, name), 1) << name;
}

TEST(Graphs, AloneFillTheWindowAndAnswerToAClick) {
    const Running running("sales_graph");
    EXPECT_GT(running.retrieve(), 0) << zveLastMessage(running.control);
    PumpMessages();
    MouseClick(running.control, 450, 350);
    PumpMessages();
    EXPECT_EQ(zveGetClickedObject(running.control).substr(0, 8), "gr_sales");
}

TEST(Graphs, StandInHtmlAsTheyAreDrawn) {
    const std::string file = testing::TempDir() + "graph.html";
    const Running running("sales_graph");
    running.retrieve();
    EXPECT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, 16, reinterpret_cast<LPARAM>(file.c_str())), 0);
    std::ifstream stream(file);
    const std::string html((std::istreambuf_iterator<char>(stream)), {});
    for (const char* part : {"<svg", ">Sales by category</text>", ">Chairs</text>", "<polygon"})
        EXPECT_NE(html.find(part), std::string::npos) << part;
}

}  // namespace
