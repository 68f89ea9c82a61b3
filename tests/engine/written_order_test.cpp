#include "engine/source/written_order.h"

#include <algorithm>
#include <set>

#include "engine/source/writer.h"
#include "tests/engine/compiled.h"
#include "tests/objects.h"

namespace {

std::vector<std::string> NamesOf(const zve::Element& element) {
    std::vector<std::string> names;
    for (const zve::Attribute& attribute : element.attributes) names.emplace_back(attribute.name());
    return names;
}

// Each attribute that is taken out and set again finds its old place.
TEST(WrittenOrder, IsThatOfTheLanguage) {
    const Compiled object = compile(ContentOf(kEverything));
    ASSERT_TRUE(object) << zveLastError().text;
    for (const zve::Element& element : object->object.elements)
        for (std::size_t i = 0; i < element.attributes.size(); ++i) {
            zve::Element changed = element;
            const zve::Attribute attribute = element.attributes[i];
            changed.attributes.erase(changed.attributes.begin() + std::ptrdiff_t(i));
            changed.set(attribute.property, attribute.value, attribute.expression);
            EXPECT_EQ(NamesOf(changed), NamesOf(element))
                << keywordOf(element.section) << ' ' << attribute.name();
        }
}

TEST(WrittenOrder, KeepsTheColumnsOfATableWhereTheyStand) {
    const Compiled object =
        compile("release 9;zevoform()detail(height=9 )table(column=(type=long name=a )retrieve=\"x\" )");
    zve::Element& table = *object->object.first(zve::Section::TABLE);
    table.set("update.method", "call");
    table.set("sort", "a A ");
    const std::string text = writeObject(object->object);
    EXPECT_NE(text.find("table(update.method=\"call\" column=("), std::string::npos) << text;
    EXPECT_NE(text.find("retrieve=\"x\"  sort=\"a A \" )"), std::string::npos) << text;
}

// What a new section says without being asked means the same as not saying it.
TEST(WrittenOrder, AddsWhatIsAlwaysSaid) {
    zve::Element text(zve::Section::TEXT);
    text.set("text", "a");
    addUsualAttributes(text);
    EXPECT_EQ(NamesOf(text),
              (std::vector<std::string>{"band", "alignment", "text", "border", "color", "x", "y", "height",
                                        "width", "html.valueishtml", "visible", "font.face", "font.height",
                                        "font.weight", "font.family", "font.pitch", "font.charset",
                                        "background.mode", "background.color"}));
    EXPECT_EQ(text.value("visible"), "1");

    zve::Element column(zve::Section::COLUMN);
    column.set("ddlb.sorted", "yes");
    addUsualAttributes(column);
    EXPECT_TRUE(column.has("ddlb.allowedit"));
    EXPECT_FALSE(column.has("edit.limit")) << "another edit style";
}

}  // namespace
