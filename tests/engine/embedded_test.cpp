#include "engine/source/embedded.h"

#include <gtest/gtest.h>

#include "engine/engine.h"

namespace {

const std::string kBlocks("\3\0\0\0one\0\0\0\0\2\0\0\0go", 17);

zve::Object Read(const std::string& numbers) {
    std::string source = "release 9;zevoform(units=1 )table(unbound=\"yes\")";
    for (const char number : numbers) source += std::string("ole(band=detail binaryindex=") + number + " )";
    ZVE_OBJECT* compiled = zveCompile(source);
    zve::Object object = compiled->object;
    zveDestroyObject(compiled);
    return object;
}

std::vector<std::string> Held(const zve::Object& object) {
    std::vector<std::string> held;
    for (const zve::Element& element : object.elements)
        if (element.section == zve::Section::OLE)
            held.push_back(std::to_string(element.number("binaryindex")) +
                           (element.embedded ? ":" + *element.embedded : ""));
    return held;
}

TEST(Embedded, StandsBesideTheTextInTheOrderOfTheControls) {
    using Strings = std::vector<std::string>;
    zve::Object object = Read("3901");
    zve::readEmbedded(object, kBlocks);
    EXPECT_EQ(Held(object), (Strings{"3:go", "0", "0", "1:one"}));
    const std::string written("\2\0\0\0go\3\0\0\0one", 13);
    EXPECT_EQ(zve::giveEmbedded(object), written);
    EXPECT_EQ(Held(object), (Strings{"1:go", "0", "0", "2:one"}));
    EXPECT_EQ(zve::giveEmbedded(object), written);

    zve::Object cut = Read("123");
    zve::readEmbedded(cut, std::string_view(kBlocks).substr(0, 16));
    EXPECT_EQ(Held(cut), (Strings{"1:one", "2:", "0"}));
}

TEST(Embedded, MakesAWholeOfTextAndBlocks) {
    for (const std::string& blocks : {std::string(), kBlocks}) {
        const std::string whole = zve::wholeObject("release 9;", blocks);
        std::string_view text = whole, parted;
        ASSERT_TRUE(zve::partWhole(text, parted));
        EXPECT_EQ(text, "release 9;");
        EXPECT_EQ(parted, blocks);
        std::string damaged = whole;
        damaged.back() ^= 1;
        text = damaged;
        EXPECT_FALSE(zve::partWhole(text, parted));
    }
}

}  // namespace
