// Texts that are read and written in a form of their own.
#include <gtest/gtest.h>

#include "painter/object/column_list.h"
#include "painter/toolbars/text_box.h"
#include "painter/views/rulers.h"

TEST(ColumnList, ReadsNamesTypesAndLengths) {
    using Columns = std::vector<ZVE_NEWCOLUMN>;
    const std::pair<std::string, Columns> lists[] = {
        {"", {}},
        {"a", {{"a", 0, 0, 0}}},
        {"a,string,20,\\tb,decimal,10,2", {{"a", 1, 20, 0}, {"b", 10, 8, 2}}},
        {"a,\\t,\\tb,long,\\t", {{"a", 0, 0, 0}, {}, {"b", 12, 8, 0}}},
        {"a,\tString", {{"a", 1, 8, 0}}},  // a real tab separates nothing
        {"a,string,many", {{"a", 1, 0, 0}}},
    };
    for (const auto& [text, columns] : lists) EXPECT_EQ(pzvParseColumnList(text), columns) << text;
}

TEST(TextBox, ShowsAndReadsControlCharacters) {
    const std::string text = "a\nb~c\t\r\xC3\xA4";
    EXPECT_EQ(pzvTextToBox(text), "a~nb~~c~t~r\xC3\xA4");
    EXPECT_EQ(pzvTextFromBox(pzvTextToBox(text)), text);
    EXPECT_EQ(pzvTextFromBox("a~Nb~x~"), "a\nb~x~");
}

TEST(Rulers, HaveTicksOfSeveralLengths) {
    constexpr int kThickness = 18;
    const int inches[][2] = {{16, 15}, {8, 12}, {4, 9}, {2, 7}, {1, 4}};
    for (const auto& [tick, length] : inches) EXPECT_EQ(pzvRulerTickLength(kThickness, tick, false), length);
    const int millimetres[][2] = {{10, 15}, {5, 9}, {3, 4}};
    for (const auto& [tick, length] : millimetres)
        EXPECT_EQ(pzvRulerTickLength(kThickness, tick, true), length);
}
