#include <gtest/gtest.h>

#include "runtime/runtime.h"
#include "runtime/xml/characters.h"
#include "tests/damage.h"

namespace {

using Document = std::unique_ptr<IKX_XmlDocument>;

Document Load(std::string_view text) {
    Document document = kxvmGetXmlService().CreateDocument();
    EXPECT_TRUE(document->LoadXML(text)) << document->GetLastError() << "\n" << text.substr(0, 200);
    return document;
}

std::string Shape(const IKX_XmlNode& node) {
    std::string text =
        std::to_string(int(node.GetNodeType())) + node.GetNodeName() + "=" + node.GetNodeValue();
    for (IKX_XmlNode* child = node.GetFirstChild(); child; child = child->GetNextSibling())
        text += "(" + Shape(*child) + ")";
    return text;
}

constexpr std::string_view kWhole =
    "<?xml version=\"1.0\" encoding=\"ISO-8859-1\" standalone=\"no\"?><!--a--><?p q?>"
    "<!DOCTYPE r PUBLIC \"-//X\" \"it's.dtd\" [<!ENTITY e \"]>&#228;\"><!-- ' ]> -->]><!--b-->"
    "<r a=\"&amp;&lt;&quot;&#10;\" b:c=\"ä\"> x &amp; "
    "&e;<c/>t<![CDATA[<&]]><!--d--><?i?>\"'&gt;&#10;</r><!--z-->";

TEST(Xml, KeepsEveryKindOfNodeInItsPlace) {
    const Document document = Load(kWhole);
    EXPECT_EQ(document->WriteToString(), kWhole);
    EXPECT_EQ(
        Shape(*document),
        "9#document=(13xml=)(8#comment=a)(7p=q)(10r=)(8#comment=b)(1r=(3#text= x & )(5e=)(1c=)(3#text=t)"
        "(4#cdata-section=<&)(8#comment=d)(7i=)(3#text=\"'>\n))(8#comment=z)");
    EXPECT_EQ(document->GetDoctype()->GetSystemId(), "it's.dtd");
    EXPECT_EQ(document->GetDoctype()->GetPublicId(), "-//X");
    EXPECT_EQ(document->GetDocumentElement()->GetAttributes().Item(0)->GetNodeValue(), "&<\"\n");
    EXPECT_EQ(static_cast<IKX_XmlDeclaration*>(document->GetFirstChild())->GetEncoding(), "ISO-8859-1");
}

TEST(Xml, DecodesATextAsWhatItIs) {
    using namespace std::string_literals;
    const std::string cases[] = {
        "<?xml version='1.0' encoding='UTF-16LE'?><r>é€</r>",
        "\xEF\xBB\xBF<r>é€</r>",
        "<?xml version='1.0' encoding='UTF-8'?><r>\xE9\x80</r>",
        "\xFF\xFE<\0r\0>\0\xE9\0\xAC\x20<\0/\0r\0>\0"s,
        "\0<\0r\0>\0\xE9\x20\xAC\0<\0/\0r\0>"s,
    };
    for (const std::string& text : cases)
        EXPECT_EQ(Load(text)->GetDocumentElement()->GetFirstChild()->GetNodeValue(), "é€") << text;
    EXPECT_EQ(Load("<r>a\r\nb\rc</r>")->WriteToString(), "<r>a&#10;b&#10;c</r>");
}

TEST(Xml, ABrokenByteTakesNoOtherWithIt) {
    constexpr std::pair<std::string_view, std::string_view> kCases[] = {
        {"a\xE9tude", "atude"}, {"\x80x", "x"}, {"ab\xF0", "ab"}, {"\xC3\xC3\xA9", "é"}};
    for (const auto& [broken, whole] : kCases) {
        std::string written;
        kxxml::appendEscaped(written, broken, false);
        EXPECT_EQ(written, whole);
    }
}

TEST(Xml, RefusesWhatIsNotWellFormedAndSaysWhere) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", "Line 1: There is no root element."},
        {"<a>\n<b>\n</a>", "Line 3: The element \"a\" isn't open here."},
        {"<a>\n<b/>", "Line 2: The element \"a\" isn't closed."},
        {"<a/><b/>", "Line 1: There is a second root element."},
        {"<a/>x", "Line 1: Text can only stand inside the root element."},
        {"<a b='1' b='2'/>", "Line 1: The attribute \"b\" is there twice."},
        {"<a b='1'c='2'/>", "Line 1: \">\" is missing."},
        {"<a b='<'/>", "Line 1: An attribute can't hold \"<\"."},
        {"<a>&nbsp;</a>", "Line 1: The entity \"nbsp\" isn't known."},
        {"<a>&#0;</a>", "Line 1: \"&#0;\" is no character."},
        {"<a>a & b</a>", "Line 1: \"&\" stands alone; a text has \"&amp;\" for it."},
        {"<a>\n\x01</a>", "Line 2: There is a character that XML doesn't allow."},
        {"<!--x--><?xml version='1.0'?><a/>", "Line 1: \"xml\" is no target for a processing instruction."},
        {"<a/><!--x--y-->", "Line 1: A comment can't hold \"--\" or end with \"-\"."},
        {"<a/><!DOCTYPE a>", "Line 1: A document type can't stand here."},
        {"<!DOCTYPE a [<!ENTITY x SYSTEM '/etc/passwd'>]><a b='&x;'/>",
         "Line 1: The entity \"x\" isn't known."},
    };
    for (const auto& [text, error] : cases) {
        const Document document = kxvmGetXmlService().CreateDocument();
        EXPECT_FALSE(document->LoadXML(text)) << text;
        EXPECT_EQ(document->GetLastError(), error);
        EXPECT_EQ(document->GetParseErrors(), IKX_XmlErrorList{std::string(error)});
        EXPECT_FALSE(document->HasChildNodes());
        EXPECT_TRUE(document->LoadXML("<a/>"));
        EXPECT_TRUE(document->GetParseErrors().empty());
    }
}

TEST(Xml, EntitiesStandForTheirTextsButCannotGrowWithoutEnd) {
    EXPECT_EQ(Load("<!DOCTYPE a [<!ENTITY x 'it'><!ENTITY y \"&x;'s&#33;\">]><a b='&y;'/>")
                  ->GetDocumentElement()
                  ->GetAttributes()
                  .Item(0)
                  ->GetNodeValue(),
              "it's!");
    std::string entities = "<!ENTITY e0 'ha'>";
    for (int i = 1; i < 40; ++i) {
        const std::string inner = "&e" + std::to_string(i - 1) + ";";
        entities += "<!ENTITY e" + std::to_string(i) + " '" + inner + inner + "'>";
    }
    const Document document = kxvmGetXmlService().CreateDocument();
    for (const std::string& subset : {entities, std::string("<!ENTITY e39 '&e39;'>")}) {
        EXPECT_FALSE(document->LoadXML("<!DOCTYPE a [" + subset + "]><a b='&e39;'/>"));
        EXPECT_TRUE(document->GetLastError().ends_with("grows without end.")) << document->GetLastError();
        EXPECT_EQ(Load("<!DOCTYPE a [" + subset + "]><a>&e39;</a>")
                      ->GetDocumentElement()
                      ->GetFirstChild()
                      ->GetNodeType(),
                  KX_XMLNODETYPE::ENTITY_REFERENCE);
    }
}

TEST(Xml, DeepAndWideTextsAreReadCopiedAndWrittenInOneGo) {
    const int depth = 300'000;
    std::string deep, wide = "<a>";
    for (int i = 0; i < depth; ++i) deep += "<a>";
    for (int i = 0; i < depth; ++i) deep += "</a>", wide += "<b/>";
    wide += "</a>";
    for (const std::string& text : {deep, wide}) {
        const Document document = Load(text);
        IKX_XmlNode* copy = document->GetDocumentElement()->CloneNode(true);
        EXPECT_TRUE(document->ReplaceChild(copy, document->GetDocumentElement()));
        EXPECT_EQ(document->WriteToString().size(), text == deep ? text.size() - 3 : text.size());
    }
}

TEST(Xml, CreatesOnlyWhatItCanReadAgain) {
    const Document document = kxvmGetXmlService().CreateDocument();
    for (const std::string_view name : {"a", "_b-1.c", "x:y", "Ärger", "名"})
        EXPECT_TRUE(document->CreateElement(name)) << name;
    for (const std::string_view name : {"", "1a", "-a", "a b", "a<", "a\n", "\xC3", "a&", "×"})
        EXPECT_FALSE(document->CreateElement(name)) << name;
    EXPECT_EQ(document->GetLastError(), "\"×\" is no name for an element.");
    EXPECT_FALSE(document->CreateCDATASection("a]]>b"));
    EXPECT_TRUE(document->CreateCDATASection("a]]b>"));
    EXPECT_FALSE(document->CreateComment("a--b"));
    EXPECT_FALSE(document->CreateComment("a-"));
    EXPECT_FALSE(document->CreateProcessingInstruction("XmL", "a"));
    EXPECT_FALSE(document->CreateProcessingInstruction("a", "?>"));
    EXPECT_FALSE(document->CreateTextNode("\x02"));
    EXPECT_FALSE(document->CreateXMLDecl("1.0", "UTF 8", "no"));
    EXPECT_FALSE(document->CreateXMLDecl("1.0", "UTF-8", "maybe"));
    EXPECT_FALSE(document->CreateDocumentType("a", "", "", "]><a/>"));
    EXPECT_FALSE(document->CreateDocumentType("a", "", "", "<!ENTITY x '"));
    EXPECT_TRUE(document->CreateDocumentType("a", "-//P", "", "<!ENTITY x ']'>"));
}

// As the editor of templates changes its document.
TEST(Xml, TheTreeChangesAndKeepsTheOrderOfADocument) {
    const Document document = kxvmGetXmlService().CreateDocument();
    ASSERT_TRUE(document->InitDocument("", "r", "r"));
    EXPECT_EQ(document->WriteToString(), "<!DOCTYPE r><r/>");
    IKX_XmlNode* root = document->GetDocumentElement();
    IKX_XmlNode* declaration = document->CreateXMLDecl("1.0", "UTF-8", "no");
    EXPECT_FALSE(document->AppendChild(declaration));
    EXPECT_FALSE(document->AppendChild(document->CreateElement("second")));
    EXPECT_FALSE(document->AppendChild(document->CreateTextNode("x")));
    EXPECT_TRUE(document->InsertBefore(declaration, document->GetFirstChild()));
    EXPECT_FALSE(document->InsertBefore(document->CreateComment("c"), declaration));
    EXPECT_TRUE(document->ReplaceChild(document->CreateXMLDecl("1.0", "latin1", ""), declaration));
    EXPECT_FALSE(document->InsertBefore(root, document->GetDoctype()));
    EXPECT_TRUE(document->InsertBefore(document->CreateComment("c"), root));
    EXPECT_TRUE(document->InsertBefore(document->GetDoctype(), root));
    EXPECT_TRUE(document->ReplaceChild(document->CreateDocumentType("q"), document->GetDoctype()));

    IKX_XmlElement* inner = document->CreateElement("i");
    EXPECT_TRUE(root->AppendChild(inner));
    EXPECT_TRUE(inner->AppendChild(document->CreateTextNode("t")));
    EXPECT_TRUE(inner->SetAttribute("a", "1"));
    EXPECT_TRUE(inner->SetAttribute("b", "2"));
    EXPECT_FALSE(inner->SetAttribute("1", "2"));
    EXPECT_FALSE(inner->AppendChild(inner));
    EXPECT_FALSE(inner->AppendChild(root));
    EXPECT_FALSE(inner->AppendChild(Load("<a/>")->GetDocumentElement()));

    // A new name: the attributes are copied, the children move.
    IKX_XmlElement* renamed = document->CreateElement("n");
    const IKX_XmlNamedNodeMap attributes = inner->GetAttributes();
    for (std::size_t i = 0; i < attributes.GetLength(); ++i)
        EXPECT_TRUE(
            renamed->SetAttributeNode(kxvmGetXmlService().AsAttribute(attributes.Item(i)->CloneNode(false))));
    EXPECT_FALSE(renamed->SetAttributeNode(attributes.Item(0)));
    while (IKX_XmlNode* child = inner->GetFirstChild()) EXPECT_TRUE(renamed->AppendChild(child));
    EXPECT_TRUE(root->ReplaceChild(renamed, inner));
    EXPECT_TRUE(renamed->RemoveAttributeNode(renamed->GetAttributes().Item(0)));
    EXPECT_TRUE(renamed->RemoveAttribute("none"));
    EXPECT_TRUE(kxvmGetXmlService().AsText(renamed->GetFirstChild())->SetNodeValue("é"));
    EXPECT_EQ(document->WriteToString(),
              "<?xml version=\"1.0\" encoding=\"latin1\"?><!--c--><!DOCTYPE q><r><n b=\"2\">é</n></r>");
}

TEST(XmlFuzz, DamagedTextsDoNoHarmAndWhatIsReadStaysTheSame) {
    constexpr std::string_view kPieces[] = {"<",          "</r>", "&",    ";",         "&e;",
                                            "&#x10FFFF;", "<!--", "]]>",  "<![CDATA[", "<a>",
                                            "/>",         "\xC3", "\r\n", "--",        "?>",
                                            "<?xml ",     "[",    "]",    "'",         "<!ENTITY e '&e;&e;'>",
                                            "x='&e;' "};
    Damage random(setting("XML_FUZZ_SEED", 1), kPieces);
    int read = 0;
    for (unsigned round = setting("XML_FUZZ_ROUNDS", 3000); round > 0; --round) {
        std::string text(kWhole);
        for (std::size_t changes = 1 + random.below(4); changes > 0; --changes) random.damage(text);
        const Document document = kxvmGetXmlService().CreateDocument();
        if (!document->LoadXML(text)) continue;
        ++read;
        const std::string written = document->WriteToString();
        const Document again = Load(written);
        ASSERT_EQ(Shape(*again), Shape(*document)) << text;
        ASSERT_EQ(again->WriteToString(), written);
    }
    EXPECT_GT(read, 0);
}

}  // namespace
