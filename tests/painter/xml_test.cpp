// The object as a document that other programs read.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/engine.h"
#include "generate/xml.h"
#include "generate/xml_names.h"
#include "painter/object/compiled.h"
#include "runtime/xml/xml.h"
#include "tests/objects.h"

namespace {

// Goes through the tree depth first and gathers the values of text nodes and attributes, but no
// element names. From <a b="1">x</a> it takes 1 and x.
void Collect(const IKX_XmlNode& node, std::multiset<std::string>& texts) {
    if (node.GetNodeType() == KX_XMLNODETYPE::TEXT) texts.insert(node.GetNodeValue());
    const IKX_XmlNamedNodeMap attributes = node.GetAttributes();
    for (std::size_t i = 0; i < attributes.GetLength(); ++i) texts.insert(attributes.Item(i)->GetNodeValue());
    for (const IKX_XmlNode* child = node.GetFirstChild(); child; child = child->GetNextSibling())
        Collect(*child, texts);
}

class XmlDocument : public testing::TestWithParam<std::string> {
  protected:
    void SetUp() override {
        // Each step needs the one before: compile, write, parse, gather. A failed assertion in
        // SetUp keeps the test's body from running on a missing object or document.
        object.reset(zveCompile(ContentOf(GetParam())));
        ASSERT_TRUE(object) << zveLastError().text;
        text = pzvWriteXml(object->object);
        ASSERT_TRUE(document.LoadXML(text)) << document.GetParseErrors()[0];
        Collect(document, texts);
    }
    // Looks for the values anywhere in the document, not at a certain place. Expressions are
    // expected of each attribute that has one, even where the value itself is exempt below. The
    // element's children are checked in the same way.
    void expectValues(const zve::Element& element) {
        for (const zve::Attribute& attribute : element.attributes) {
            if (!attribute.expression.empty()) {
                EXPECT_TRUE(texts.contains(attribute.expression)) << attribute.expression;
            }
            const std::string_view name = attribute.name();
            // Some keys of graphs are written as words, such as ZVGR_LEGEND_BOTTOM, so their plain
            // value can't be found. Asking for the word of "0" tells whether the key is of this
            // kind. Only the part behind the last dot counts; without a dot, rfind gives npos, and
            // adding 1 makes that 0, which keeps the whole name.
            const bool hasWord = !xml_names::graphWord(name.substr(name.rfind('.') + 1), "0").empty();
            if (!hasWord && !isInParts(element.section, attribute) && !attribute.value.empty()) {
                EXPECT_TRUE(texts.contains(attribute.value)) << name << ": " << attribute.value;
            }
        }
        for (const zve::Element& child : element.children) expectValues(child);
    }
    // Tells which values the document splits up, so that they can't be found in one piece. For
    // instance, values turns into items with display and data. The full name is compared here, not
    // just the part behind the last dot.
    static bool isInParts(zve::Section section, const zve::Attribute& attribute) {
        constexpr std::string_view kInParts[] = {"band", "by", "type", "sort", "values", "arguments"};
        return attribute.form == zve::Form::LIST || section == zve::Section::CROSSTAB ||
               std::ranges::count(kInParts, attribute.name()) > 0;
    }

    PZV_COMPILED object;
    std::string text;
    IKX_XmlDocument document;
    std::multiset<std::string> texts;
};

TEST_P(XmlDocument, HoldsEveryValue) {
    for (const zve::Element& element : object->object.elements) expectValues(element);
}
INSTANTIATE_TEST_SUITE_P(Objects, XmlDocument, testing::ValuesIn(ObjectFiles()), NameOfObjectFile);

// Names and characters that XML doesn't have.
TEST(XmlParts, StayReadableWhateverTheObjectSays) {
    // The keys and the section have names that can't be names of XML elements, and character 1
    // isn't allowed in XML 1.0 at all. The byte E4 by itself isn't valid UTF-8 either.
    const PZV_COMPILED object(zveCompile(
        "release 9;zevoform(a$b=1 *x 7=\"q\" )odd$name(later=1)detail(height=1 )table(unbound=\"yes\")"
        "text(band=detail text=\"\x01 K\xE4se\" tag=\"\xEF\xBF\xBF\r\n\" )"));
    ASSERT_TRUE(object) << zveLastError().text;
    const std::string text = pzvWriteXml(object->object);
    IKX_XmlDocument document;
    EXPECT_TRUE(document.LoadXML(text)) << document.GetParseErrors()[0] << text;
    // A name with a dollar sign has to move into an attribute of a key or section element. Of the
    // text only the end is compared, which leaves open what becomes of character 1.
    for (const char* part : {"<key name=\"a$b\">1</key>", "<section name=\"odd$name\">", "K\u00E4se</text>"})
        EXPECT_NE(text.find(part), std::string::npos) << part << text;
}

// Values that the language packs into one text, and keys that share an element.
TEST(XmlParts, StandByThemselves) {
    const PZV_COMPILED object(zveCompile(ContentOf(kEverything)));
    ASSERT_TRUE(object) << zveLastError().text;
    std::string text = pzvWriteXml(object->object);
    // Without tabs and line breaks the parts below can be given in one piece, regardless of
    // indentation. Those within values disappear as well, so no part may contain any.
    std::erase(text, '\t');
    std::erase(text, '\n');
    // Splitting must respect quotes and parentheses: if(id > 1, 2, 3) stays one item of rows in
    // spite of its two commas, and "x, y" stays one argument. An expression becomes an attribute
    // of the element that holds the plain value, as with the color 536870912. The level of a
    // header is an attribute where the band is an element, but part of the escaped text where a
    // control names its band.
    for (const char* part : {
             "<margin><left>110</left><right>110</right><top>96</top><bottom>96</bottom></margin>",
             "<Header level=\"2\"><height>20</height><color expression=\"if(page() = 1, 255, "
             "0)\">536870912</color>",
             "<table_column><type size=\"20\">char</type>",
             "<type precision=\"2\">decimal</type>",
             "<values><item display=\"Active\" data=\"A\"/><item display=\"Off/on\" data=\"O\"/></values>",
             "<TableDefinition><update><method><type>SP</type><name>exec upd "
             "&quot;x&quot;</name><argument><name>id</name>"
             "<column><name>id</name><originalvalue>orig</originalvalue><inout>in</inout></column></argument>"
             "<argument><name>sum</name><compute>total</compute></argument>"
             "<argument><name>e</name><expression>1 &lt; 2</expression></argument>"
             "<argument><name>none</name><unused>yes</unused></argument></method></update><table_column>",
             "<argument><name>names</name><type>stringlist</type></argument>",
             "<sort><expression>if(id &gt; 1, &quot;a&quot;, &quot;b&quot;) D</expression>"
             "<expression>state A</expression></sort>",
             "<by><item>state</item><item>id</item></by>",
             "<TextObject><band>Header level=&quot;2&quot;</band>",
             "<text expression=\"&apos;a&apos; + &quot;b&quot;\">Say &quot;hi&quot; ~now &amp; "
             "&lt;then&gt;</text>",
             "<EditStyle name=\"state&apos;s style\" style=\"edit\"><limit>20</limit>",
             "<EditStyle style=\"ddzv\"><ddzv_name>dd_departments</ddzv_name>",
             "<nest_arguments><arg>id + 1</arg><arg>&quot;x, y&quot;</arg></nest_arguments>",
             "<graphtype>ZVGR_COL3D</graphtype>",
             "<title.dispattr><alignment>BGRHZALGNCENTER</alignment><font><face>Arial</"
             "face><family>FF_SWISS</family></font>",
             "<legend>ZVGR_LEGEND_BOTTOM</legend>",
             "<labeldispattr><font><pitch>VARIABLE_PITCH</pitch></font></labeldispattr>",
             "<sort>ZVGR_SORT_ASCENDING</sort></category>",
             "<rows><item>if(id &gt; 1, 2, 3)</item><item>amount</item></rows>",
             "<Template><comment>One &amp; all</comment>",
         })
        EXPECT_NE(text.find(part), std::string::npos) << part;
}

TEST(XmlParts, APictureHasAnElementForItsLinkAlsoWithoutOne) {
    const PZV_COMPILED object(
        zveCompile("release 9;zevoform(units=0 )detail(height=1 )table(unbound=\"yes\")"
                   "bitmap(band=detail filename=\"a.png\" x=\"1\" border=\"0\" invert=1 name=plain )"
                   "bitmap(band=detail filename=\"b.png\" border=\"0\" html.link=\"there\" name=linked )"));
    ASSERT_TRUE(object) << zveLastError().text;
    std::string text = pzvWriteXml(object->object);
    std::erase(text, '\t');
    std::erase(text, '\n');
    // Without a link the html element is still there, empty, and keeps its place between border
    // and invert.
    EXPECT_NE(text.find("<border>0</border><html></html><invert>1</invert>"), text.npos) << text;
    // This picture has no invert, so its name follows html directly.
    EXPECT_NE(text.find("<border>0</border><html><link>there</link></html><name>linked"), text.npos) << text;
}

}  // namespace
