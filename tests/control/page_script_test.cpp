// Pages with links, and pages that people type into.
#include <fstream>
#include <regex>

#include "control/output/client_expression.h"
#include "control/window/control_window.h"
#include "engine/format/display_format.h"
#include "running.h"
#include "tests/temporary_folder.h"

namespace {

std::string PageOf(const std::string& object) {
    const TemporaryFolder folder;
    const std::string path = folder / "page.html";
    const Running running(object);
    EXPECT_EQ(zveSendMessage(running.control, ZVEM_SAVE_ROWS, ZVE_SAVED_HTML,
                             reinterpret_cast<LPARAM>(path.c_str())),
              0);
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

std::string ObjectWith(const std::string& header, const std::string& rest) {
    return "release 9;\r\nzevoform(units=1 " + header +
           ")\r\ndetail(height=20)\r\n"
           "table(column=(type=long name=id validation=\"id > 0 and getText() <> '</script>'\" "
           "validationmsg=\"'No ' + getText()\")column=(type=char(40) name=label)"
           "column=(type=number name=secret))\r\ndata(1,\"a&b <c>\",77)\r\n"
           "column(band=detail id=1 name=id tabsequence=1 format=\"#,##0.00\" x=\"0\" y=\"0\" width=\"50\" "
           "height=\"16\")\r\n" +
           rest;
}

TEST(WebPages, LeadWhereTheirLinksSay) {
    const auto linkOf = [](const std::string& link) {
        const std::string page = PageOf(
            ObjectWith("",
                       "column(band=detail id=2 name=label x=\"60\" y=\"0\" width=\"50\" height=\"16\" "
                       "html.link=\"" +
                           link +
                           "\" html.linktarget=\"n\" "
                           "html.linkargs=\"id='string(id)' | what='label'\")"));
        const std::size_t begin = std::min(page.find("<a "), page.size());
        return page.substr(begin, page.find("</a>") - begin);
    };
    EXPECT_EQ(linkOf("show"),
              "<a href=\"show?id=1&amp;what=a%26b%20%3Cc%3E\" target=\"n\">a&amp;b &lt;c&gt;");
    EXPECT_TRUE(
        linkOf("show?x=1#top").starts_with("<a href=\"show?x=1&amp;id=1&amp;what=a%26b%20%3Cc%3E#top\""));
    for (const char* link :
         {"https://a.org/b:c", "HTTP://a.org", "mailto:ann@a.org", "//a.org", "a/b:c", "?a:b"})
        EXPECT_TRUE(linkOf(link).starts_with("<a ")) << link;
    for (const char* link :
         {"javascript:alert(1)", " Java\tScript:alert(1)", "data:text/html,x", "file:///etc"})
        EXPECT_FALSE(linkOf(link).starts_with("<a ")) << link;
}

TEST(WebPages, TakeEntriesWhereTheObjectIsAForm) {
    const std::string fields =
        "compute(band=detail name=twice expression=\"id * 2\" format=\"0.0\" x=\"60\" y=\"0\" width=\"50\" "
        "height=\"16\")\r\n"
        "compute(band=detail name=hidden expression=\"secret + id\" x=\"120\" y=\"0\" width=\"50\" "
        "height=\"16\")\r\nhtmlgen(objectname=\"~t'or' + 'der'\" tabindexbase=\"~t15 * 2\" "
        "clientformatting=\"1\")";
    const std::string page = PageOf(ObjectWith("HTMLZV=yes", fields));
    for (const char* part :
         {"<table id=\"order\"", "<input data-row=\"1\" data-column=\"1\" tabindex=\"31\" value=\"1.00\"",
          "data-row=\"1\" data-field=\"0\"", "ZV.times(v[1], 2)", "\\x3C/script\\x3E", "1: {1: 1, }",
          "ZV.handleEvents(document.getElementById(\"order\"), \"order\")", "format: \"#,##0.00\""})
        EXPECT_NE(page.find(part), std::string::npos) << part;
    EXPECT_EQ(page.find("77,"), std::string::npos);
    EXPECT_EQ(page.find("data-field=\"1\""), std::string::npos);
    const zve::FormatSettings before = zve::formatSettings();
    zve::FormatSettings german = before;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    zve::setFormatSettings(german);
    const std::string foreign = PageOf(ObjectWith("HTMLZV=yes", fields));
    zve::setFormatSettings(before);
    for (const char* part : {"value=\"1,00\"", "\nZV.point = \",\";\nZV.thousands = \".\";\n"})
        EXPECT_NE(foreign.find(part), std::string::npos) << part;
    const std::string plain = PageOf(ObjectWith("HTMLZV=no", fields));
    EXPECT_EQ(plain.find("<script") + 1 + plain.find("<input") + 1, 0u);
}

std::string Cell(const std::string& name, int x, int y, int height, const std::string& kind = "text") {
    return kind + "(band=detail name=" + name + " text=\"" + name + "\" x=\"" + std::to_string(x) +
           "\" y=\"" + std::to_string(y) + "\" width=\"40\" height=\"" + std::to_string(height) + "\")\r\n";
}

std::string CellsOf(const std::string& object) {
    std::string page = PageOf(object);
    page = page.substr(page.find("<table"), page.find("</table>") - page.find("<table"));
    return std::regex_replace(page, std::regex(" style=\"[^\"]*\"|<table.*>\n"), "");
}

TEST(WebPages, HaveFormsInTheLinesThatTheyHaveOnPaper) {
    const std::string form = Cell("box", 0, 0, 90, "groupbox") + Cell("a&&&b", 10, 20, 16) +
                             Cell("b", 60, 22, 16) + Cell("c", 10, 40, 16) + Cell("tall", 110, 20, 50) +
                             Cell("press", 10, 60, 16, "button");
    const auto cellsOf = [&](const std::string& settings) {
        return CellsOf("release 9;\r\nzevoform(units=1 " + settings +
                       ")\r\ndetail(height=90)\r\ntable(column=(type=long name=id))\r\n"
                       "data(1)\r\n" +
                       form);
    };
    const std::string lines =
        "<tr><td colspan=\"4\">box</td></tr>\n"
        "<tr><td></td><td>a&amp;b</td><td>b</td><td rowspan=\"2\">tall</td></tr>\n"
        "<tr><td></td><td colspan=\"2\">c</td></tr>\n";
    EXPECT_EQ(cellsOf(""), lines);
    EXPECT_NE(cellsOf("print.buttons=yes").find("<button type=\"button\">press</button>"), std::string::npos);
    EXPECT_NE(cellsOf("HTMLZV=yes").find("<button"), std::string::npos);
}

TEST(WebPages, KeepValuesBesideEmptyOnesInTheirColumns) {
    const auto column = [](int id, const std::string& more) {
        return "column(band=detail id=" + std::to_string(id) + " alignment=\"1\" x=\"" +
               std::to_string(id * 50) + "\" y=\"0\" width=\"40\" height=\"16\"" + more + ")\r\n";
    };
    const std::string object =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=20 height.autosize=yes)\r\n"
        "table(column=(type=long name=a)column=(type=long name=b)column=(type=char(9) name=c))\r\n"
        "data(1,null,\"\",2,3,\"d\",)\r\n" +
        column(1, " name=a") + column(2, " name=b") + column(3, " name=c height.autosize=yes");
    EXPECT_EQ(CellsOf(object),
              "<tr><td>1</td><td></td><td></td></tr>\n<tr><td>2</td><td>3</td><td>d</td></tr>\n");
    const std::string growing =
        std::regex_replace(object, std::regex("alignment=\"1\"( x=\"[15]00?\")"), "height.autosize=yes$1");
    EXPECT_EQ(CellsOf(growing), CellsOf(object));
    const std::string below =
        std::regex_replace(object, std::regex("x=\"150\" y=\"0\""), "x=\"150\" y=\"18\"");
    EXPECT_TRUE(CellsOf(below).starts_with("<tr><td>1</td><td></td><td></td></tr>\n<tr><td>2</td>"));
    const std::string stacked = std::regex_replace(object, std::regex("x=\"100\""), "x=\"50\"");
    EXPECT_TRUE(CellsOf(stacked).starts_with("<tr><td>1</td><td></td></tr>\n")) << "one has the cell";
}

TEST(WebPages, FindTheirPicturesFromAnyFolder) {
    const TemporaryFolder folder;
    const std::string picture = folder / "no. #1.png";
    std::ofstream(picture) << "picture";
    const auto pageWith = [](const std::string& file) {
        return PageOf(ObjectWith("", "bitmap(band=detail name=logo filename=\"" + file +
                                         "\" x=\"60\" y=\"0\" width=\"16\" height=\"16\")"));
    };
    EXPECT_NE(pageWith(std::filesystem::relative(picture).string()).find("/no.%20%231.png\""),
              std::string::npos);
    EXPECT_NE(pageWith("https://a.org/b#c").find("src=\"https://a.org/b#c\""), std::string::npos);
}

TEST(WebPages, SayExpressionsAsScripts) {
    const Running running(ObjectWith("", "compute(band=detail name=twice expression=\"id * 2\")"));
    const ZVE_OBJECT& object = *control::ControlWindow::of(running.control)->report.object;
    const struct {
        const char* expression;
        const char* script;
    } cases[] = {
        {"if(id > 1 and not isNull(label), -twice, len('\"x'))",
         "(ZV.and(ZV.isMore(v[1], 1), ZV.not(ZV.isNull(v[2]))) === true ? ZV.negative(ZV.times(v[1], 2)) : "
         "ZV.len(\"\\x22x\"))"},
        {"'No. ' + id + label", "ZV.join(ZV.join(\"No. \", v[1], 5), v[2], 4)"},
        {"sum(id for all)", ""},
        {"today()", ""},
        {"secret", ""},
        {"id +", ""},
        {"", ""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(control::ScriptOf(each.expression, object, {1, 2}).value_or(""), each.script)
            << each.expression;
}

}  // namespace
