#include <gtest/gtest.h>

#include <cctype>

#include "engine/format/display_format.h"
#include "engine/object/model.h"
#include "engine/source/parser.h"
#include "engine/source/writer.h"
#include "tests/engine/compiled.h"
#include "tests/objects.h"

namespace {

std::string Written(std::string_view source) {
    return zve::writeObject(compile(source)->object);
}

std::string WithoutBlanks(std::string text) {
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    return text;
}

TEST(Source, SampleObjectsKeepTheirTextFromTheFirstWritingOn) {
    for (const std::string& file : SampleFiles()) {
        SCOPED_TRACE(file);
        const std::string source = ContentOf(file);
        const std::string first = Written(source);
        EXPECT_EQ(Written(first), first);
        EXPECT_EQ(WithoutBlanks(first), WithoutBlanks(source.substr(source.find("release"))));
    }
}

TEST(Source, ReadsEveryWayOfSpacingAndQuoting) {
    const Compiled object = compile(
        "$KXExportHeader$list.srz\r\nrelease 9;zevoform(units=0 print.orientation = 1 color= "
        "12)detail(height=0)\n"
        "table(column=(type=char(40) name=city )unbound = \"yes\"filter=\"a > 1\"arguments=((\"x\", number)))"
        "tableblob (id=\"2\"name=photo )text(band=header[2] text=\"\"border=\"0\" x=\"~tpage()\" "
        "Font.Height=\"-9\" )");
    const zve::Object& read = object->object;
    EXPECT_EQ(read.first(zve::Section::OBJECT)->number("print.orientation"), 1);
    EXPECT_EQ(read.tableColumn(1)->value("type"), "char(40)");
    EXPECT_EQ(read.first(zve::Section::TABLE)->value("filter"), "a > 1");
    EXPECT_EQ(read.control("PHOTO")->number("id"), 2);
    const zve::Element* text = read.first(zve::Section::TEXT);
    EXPECT_EQ(text->value("band"), "header[2]");
    EXPECT_EQ(text->expression("x"), "page()");
    EXPECT_EQ(text->number("font.height"), -9);
}

TEST(Source, KeepsUnknownWordsInTheirPlace) {
    const std::string source =
        "release 9;\r\nzevoform(Zeta=1 units=0 alpha.Beta=\"a~tb\" plain list=(1, (2)) )\r\n"
        "Gadget[3](odd=yes )\r\ntable(crosstabdata=\"a\" crosstabdata(1)=\"b\" )\r\ndata(1,\"~\")\", )\r\n";
    EXPECT_EQ(Written(source), source);
}

TEST(Source, TextsSurviveWithEveryCharacter) {
    const std::string hard = "~\"b~~t 'x'\r\n\tä€ ~t";
    EXPECT_EQ(zveUnescapeText(zveEscapeText(hard)), hard);
    EXPECT_EQ(zveEscapeText("~\"b"), "~~~\"b");

    Compiled object = compile("release 9;zevoform()text(name=a )");
    object->object.elements[1].set("text", hard, "if(a = \"~\", 1, 2)");
    object->object.elements[1].set("tag", hard);
    const Compiled again = compile(zve::writeObject(object->object));
    EXPECT_EQ(again->object.control("a")->value("text"), hard);
    EXPECT_EQ(again->object.control("a")->expression("text"), "if(a = \"~\", 1, 2)");
    EXPECT_EQ(again->object.control("a")->value("tag"), hard);
}

TEST(Source, ReadsWhatOldProgramsWrote) {
    const Compiled object = compile(
        "release 9;zevoform()table(retrieve=\"SELECT a WHERE b = '\xC9mile'\")text(text=\"Gr\xF6\xDF"
        "e \x80\" )\r\n\x1A");
    EXPECT_EQ(object->object.elements[1].value("retrieve"), "SELECT a WHERE b = 'Émile'");
    EXPECT_EQ(object->object.elements[2].value("text"), "Größe €");

    zve::setFormatSettings({.locale = "ru_RU"});
    const Compiled russian = compile("release 9;zevoform()text(text=\"\xCC\xEE\xF1\xEA\xE2\xE0\" )");
    EXPECT_EQ(russian->object.elements[1].value("text"), "Москва");
    zve::setFormatSettings({});
}

TEST(Source, ReadsColoursWithAndWithoutSign) {
    const Compiled object = compile("release 9;zevoform(color=4294967295)text(color=\"-1\" )");
    EXPECT_EQ(object->object.elements[0].number("color"), -1);
    EXPECT_EQ(object->object.elements[1].number("color"), -1);
}

TEST(Source, SaysAGraphsSizeAgainWithWhatComputesIt) {
    const std::string graph =
        "graph(height=\"9\" width=\"8\" x=\"1\" y=\"2\" height=\"9~t3 * 3\" width=\"8\" ";
    const std::string source = "release 9;\r\nzevoform()\r\ndetail()\r\n" + graph + ")\r\n";
    EXPECT_EQ(Written(source), source);
    EXPECT_EQ(compile(source)->object.first(zve::Section::GRAPH)->expression("height"), "3 * 3");
}

TEST(Source, TheLaterOfTwoEqualKeysCounts) {
    const Compiled object = compile("release 9;zevoform()graph(height=\"1\" width=\"2\" height=\"3~tx\" )");
    const zve::Element& graph = object->object.elements[1];
    EXPECT_EQ(graph.attributes.size(), 2u);
    EXPECT_EQ(graph.value("height"), "3");
    EXPECT_EQ(graph.expression("height"), "x");
}

TEST(Source, RefusesBadTextAndTellsTheLine) {
    const struct {
        std::string source;
        int line;
    } cases[] = {
        {"", 1},
        {"zevoform()", 1},
        {"release nine;zevoform()", 1},
        {"release 9;\r\ntable()", 2},
        {"release 9;\nzevoform()\ntext(text=\"a\n\n", 3},
        {"release 9;\nzevoform()\ntext(text=\"a\"", 3},
        {"release 9;\nzevoform(color=99999999999)", 2},
        {"release 9;\nzevoform()\ntable(column=(type=char(5", 3},
        {"release 9;\nzevoform()\nheader[99999999999](height=1)", 3},
        {"release 9;zevoform()\n) oops", 2},
        {"release 9;\nzevoform()\ntext(text=\"a\"border=\"2\" )\ntext(color=99999999999 )", 4},
        {"release 9;\nzevoform()\ntext(text=\"a x=\"2\" )\ntext(text=\"b\" )\ntext(text=\"c\" )", 3},
    };
    for (const auto& [source, line] : cases) {
        const Compiled object(zveCompile(source));
        EXPECT_FALSE(object) << source;
        EXPECT_FALSE(zveLastError().text.empty()) << source;
        EXPECT_EQ(zveLastError().line, line) << source;
    }
}

TEST(Source, HostileTextEndsSoon) {
    const std::size_t size = 4 << 20;
    std::string keys = "release 9;zevoform(";
    while (keys.size() < size) keys += "x=1 y(" + std::to_string(keys.size() % 60000) + ")=1 ";
    const std::string nested = "release 9;zevoform()table(by=" + std::string(size, '(');
    const std::string closed = nested + std::string(size, ')') + ")";
    const std::string tildes = "release 9;zevoform(label.name=\"" + std::string(size, '~') + "\")";
    EXPECT_FALSE(Compiled(zveCompile(keys)));
    EXPECT_FALSE(Compiled(zveCompile(nested)));
    EXPECT_TRUE(Compiled(zveCompile(closed)));
    EXPECT_TRUE(Compiled(zveCompile(tildes)));
}

TEST(Source, WritesTheBlanksAndQuotesOfTheLanguage) {
    const std::string source =
        "release 9;\r\nzevoform(units=0 color=12 print.orientation = 1  crosstab.dynamic = yes )\r\n"
        "detail(height=80 color=\"5\"  height.autosize=yes)\r\n"
        "table(column=(type=long name=a criteria.dialog=yes)\r\n unbound = \"yes\"filter=\"a > 1\" sort=\"a "
        "A \" "
        ")\r\n"
        "groupbox(band=detail text=\"b\"border=\"2\"  name=g  font.italic=\"1\" background.mode=\"0\"  "
        "height.autosize=yes righttoleft=1 )\r\n"
        "compute(band=detail alignment=\"0\" expression=\"a\"border=\"0\" font.italic=\"0~ta\"  "
        "height.autosize=yes crosstab.repeat=yes )\r\n"
        "roundrectangle(band=detail ellipseheight=\"9\" ellipsewidth=\"9\"x=\"1\" )\r\n"
        "tableblob (band=detail id=2 border=\"0\"  oleclass=\"\" clientname=\"\")\r\n"
        "graph(band=detail range= 0 depth=\"9\"x=\"1\"  title=\"t\"  title.dispattr.format=\"f\" "
        "\r\n\tvalues.autoscale=\"1\" \r\n\tvalues.displayeverynlabels=\"0\"  values.frame=\"1\" )\r\n"
        "report(band=detail dataobject=\"r\"  height.autosize=yes newpage = yes trail_footer = no )\r\n"
        " crosstab(band = foreground  crosstabonly = yes \r\n columns = \"a\" rows = \"b\" values = \"c\" "
        "sourcenames = \"\")\r\nsparse(names=\"a\")htmltable(border=\"1\" )\r\n"
        "export.xml(headgroups=\"1\" metadatatype=0  template=(name=\"a\" xml=\"<a/>\")\r\n "
        "template=(xml=\"<b/>\" options=\"o\"))\r\n";
    EXPECT_EQ(Written(source), source);
    // The same from values that were set one by one, without quotes of their own.
    zve::Object object = compile(source)->object;
    for (zve::Element& element : object.elements)
        for (zve::Attribute& attribute : element.attributes)
            element.set(attribute.property, attribute.value, attribute.expression);
    EXPECT_EQ(zve::writeObject(object), source);
}

TEST(Source, ReadsTheTextThatAsksForANewObject) {
    std::vector<zve::Element> sections;
    zve::SourceError error;
    ASSERT_TRUE(
        zve::parseSections("zevoform(color= 12 units=1) text(font.height= -9) "
                           " group( 2 4 newpage resetpagecount) title(\"A ~\"b~\"\") style(type=grid)",
                           sections, error))
        << error.text;
    ASSERT_EQ(sections.size(), 5u);
    EXPECT_EQ(sections[1].number("font.height"), -9);
    EXPECT_EQ(sections[2].attributes[1].name(), "4");
    EXPECT_TRUE(sections[2].flag("newpage"));
    EXPECT_EQ(sections[3].attributes[0].value, "A \"b\"");
    EXPECT_EQ(sections[4].value("type"), "grid");
}

TEST(Source, ListsGiveTheirEntries) {
    const auto arguments = zve::listEntries("((\"min ~\"x~\"\", number),(\"b\",column=(\"c\",orig,in)))");
    ASSERT_EQ(arguments.size(), 2u);
    const auto first = zve::listEntries(arguments[0].value);
    EXPECT_EQ(first[0].value, "min \"x\"");
    EXPECT_EQ(first[1].value, "number");
    const auto second = zve::listEntries(arguments[1].value);
    EXPECT_EQ(second[1].key, "column");
    EXPECT_EQ(zve::listEntries(second[1].value)[1].value, "orig");
}

}  // namespace
