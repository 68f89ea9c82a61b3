// What the painter would write of an object that it has read.
#include <algorithm>
#include <set>

#include "engine/source/writer.h"
#include "painter/editing/edit.h"
#include "tests/objects.h"
#include "tests/painter/opened_object.h"

namespace {

// The yardstick for the painter's own writing. If the source doesn't compile, the engine's error
// text is returned instead, so that the comparison fails and shows the reason.
std::string WrittenByEngine(const std::string& source) {
    const PZV_COMPILED object(zveCompile(source));
    return object ? zve::writeObject(object->object) : zveLastError().text;
}

// One that no version knows, in each section.
std::string WithForeignAttributes(const std::string& source) {
    std::string changed;
    bool quoted = false;
    int depth = 0;
    for (std::size_t i = 0; i < source.size(); ++i) {
        changed += source[i];
        if (source[i] == '~') changed += source[++i];
        if (source[i] == '"') quoted = !quoted;
        if (quoted) continue;
        if (source[i] == ')') --depth;
        // Only a parenthesis at depth 0 opens a section, so the inner one of table(column=( gets
        // nothing. The depth is raised before the test for data, so that the parenthesis of a data
        // section is counted as well, though nothing is put into it. For example, text(band=
        // becomes text(later.key="new~~ ~"one~"" band= and so also brings escaped characters
        // along.
        if (source[i] == '(' && depth++ == 0 && !source.substr(0, i).ends_with("data"))
            changed += "later.key=\"new~~ ~\"one~\"\" ";
    }
    return changed;
}

class WrittenObject : public testing::TestWithParam<std::string> {
  protected:
    void open(const std::string& source) {
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << zveLastError().text;
    }
    // Has to stand before painter, which is initialised from it.
    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
};

TEST_P(WrittenObject, IsWhatWasRead) {
    std::string source = ContentOf(GetParam());
    // The position of the digit behind "units=", so each object file needs that key with a value
    // of one digit. The loop runs through 0 to 3 by changing this digit in place. The foreign
    // attributes go into a copy, which keeps the position valid for the next round.
    const std::size_t units = source.find("units=") + 6;
    for (source[units] = '0'; source[units] <= '3'; ++source[units]) {
        SCOPED_TRACE(source[units]);
        const std::string text = WithForeignAttributes(source);
        open(text);
        EXPECT_EQ(Written(painter), WrittenByEngine(text));
    }
}

// Of two objects that have the same sections.
std::set<std::string> ChangedAttributes(const zve::Object& a, const zve::Object& b) {
    std::set<std::string> changed;
    // Elements are paired by their position, which is why both objects need the same sections;
    // at() throws if b has fewer. An attribute counts as changed if a has none with the same
    // property, index and value: x=10 in a and x=13 in b give "x".
    for (std::size_t i = 0; i < a.elements.size(); ++i)
        for (const zve::Attribute& attribute : b.elements.at(i).attributes) {
            const std::vector<zve::Attribute>& attributes = a.elements[i].attributes;
            const bool isSame = std::ranges::any_of(attributes, [&](const zve::Attribute& before) {
                return before.property == attribute.property && before.index == attribute.index &&
                       before.value == attribute.value;
            });
            if (attribute.property.known() && !isSame) changed.insert(std::string(attribute.name()));
        }
    return changed;
}

TEST_P(WrittenObject, DiffersWhereItWasChangedUntilThatIsUndone) {
    open(ContentOf(GetParam()));
    // Both are taken before the first edit. Each control is changed alone and undone again before
    // the next, so they serve for the whole loop.
    const PZV_COMPILED read = pzvWrittenObject(painter);
    const std::string before = Written(painter);
    for (const auto& [id, control] : painter.controls) {
        SCOPED_TRACE(control->name);
        const HGOB gob = control->gob;
        pzvEditControls(painter, PZVSTEP_CHANGE, {control.get()}, [](PZV_SAVEDCONTROL& changed) {
            // The rectangle moves without growing, so only x differs, or both x1 and x2 of a line.
            // The tag has quotes and a tilde, which the writer must escape.
            OffsetRect(&changed.place.rect, 3, 0);
            changed.set("tag", "a \"b\" ~ c");
        });
        std::set<std::string> expected = {"x", "tag"};
        if (control->kind == PZV_KIND::LINE) expected = {"x1", "x2", "tag"};
        // Stands last because it overrules both sets above.
        if (painter.object->isWhole(gob)) expected = {"tag"};  // it has the window's place
        EXPECT_EQ(ChangedAttributes(read->object, pzvWrittenObject(painter)->object), expected);
        ASSERT_EQ(painter.undoStack->Undo(), S_OK);
        EXPECT_EQ(Written(painter), before);
        // Undoing must bring back the same control in place. One that was made anew could write
        // the same text and would be noticed only here.
        EXPECT_EQ(control->gob, gob);
    }
}

INSTANTIATE_TEST_SUITE_P(Objects, WrittenObject, testing::ValuesIn(ObjectFiles()), NameOfObjectFile);

// Also with what other styles would leave out.
TEST(WrittenStyles, WriteTheSameTwice) {
    OpenedObject opened;
    const std::string source = ContentOf(kEverything);
    // The search includes the 0, but only the length of "processing=" is added, so this is the
    // position of the digit that the loop replaces.
    const std::size_t style = source.find("processing=0") + std::string_view("processing=").size();
    for (int processing = 0; processing <= 7; ++processing) {
        SCOPED_TRACE(processing);
        std::string styled = source;
        styled[style] = static_cast<char>('0' + processing);
        ASSERT_TRUE(pzvOpenSource(*opened.painter, styled)) << zveLastError().text;
        const std::string written = Written(*opened.painter);
        EXPECT_EQ(written, WrittenByEngine(styled));
        // The painter's own text is read again and must come out unchanged, so that nothing shifts
        // when an object is saved repeatedly.
        ASSERT_TRUE(pzvOpenSource(*opened.painter, written)) << zveLastError().text;
        EXPECT_EQ(Written(*opened.painter), written);
    }
}

}  // namespace
