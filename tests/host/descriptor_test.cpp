#include <gtest/gtest.h>

#include "host/propertyview/grid_value.h"

namespace {

using host::FieldKind;

TEST(Descriptor, GivesEachPropertyItsEditor) {
    struct Case {
        const char* text;
        FieldKind kind;
        const char* label;
        std::size_t choices;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"DataType=string\tGroup=General\tOrder=0\tStyle=EditText\tLabel=Name", FieldKind::Text, "Name",
              0},
             {"DataType=long\tGroup=General\tOrder=0\tStyle=Number\tLabel=Height:\tHelp=", FieldKind::Number,
              "Height", 0},
             {"DataType=boolean\tGroup=General\tOrder=0\tStyle=Boolean\tLabel=Reset Page Count\tHelp=",
              FieldKind::Flag, "Reset Page Count", 0},
             {"DataType=String\tGroup=Position\tStyle=SingleChoice\tLabel=Layer\tItems=Band|Background|"
              "Foreground\t"
              "Values=0|1|2",
              FieldKind::Choice, "Layer", 3},
             {"DataType=string\tOrder=0\tStyle=SingleChoice\tLabel=Paper Size\tItems=\tValues=",
              FieldKind::Choice, "Paper Size", 0},
             {"Datatype=integer\tGroup=Font\tOrder=3\tStyle=Font\tFontProperty=weight\tLabel="
              "Bold\tExpression=true",
              FieldKind::Flag, "Bold", 0},
             {"Datatype=FontPitch\tGroup=Font\tOrder=10\tStyle=Font\tFontProperty=fontpitch\tLabel=Pitch",
              FieldKind::Choice, "Pitch", 3},
             {"Datatype=long\tGroup=General\tStyle=Font\tFontProperty=backcolor\tLabel="
              "Color\tShowTransParent=true",
              FieldKind::Color, "Color", 0},
             {"DataType=String\tStyle=KXObject\tSystemType=zevoform\tLabel=Report\tHelp=911",
              FieldKind::Object, "Report", 0},
             {"DataType=Boolean\tStyle=Command\tLabel=Clear Arguments", FieldKind::Command, "Clear Arguments",
              0},
             {"Style=DateTime\tUI=Datetime\tDataType=Long\tGroup=Edit\tOrder=0\tLabel=Spin Max",
              FieldKind::DateTime, "Spin Max", 0},
             {"string\tStyle=File\tUI=Bitmap\tLabel=&Picture File", FieldKind::File, "Picture File", 0},
             {"DataType=Long\tGroup=Edit\tOrder=0\tLabel=Spin Min\tHelp=911", FieldKind::Text, "Spin Min", 0},
         }) {
        const host::Descriptor field = host::ReadDescriptor(each.text);
        EXPECT_EQ(field.kind, each.kind) << each.text;
        EXPECT_EQ(field.label, each.label) << each.text;
        EXPECT_EQ(field.choices.size(), each.choices) << each.text;
        EXPECT_FALSE(field.hidden);
    }
    EXPECT_TRUE(host::ReadDescriptor("none").hidden);
}

TEST(Descriptor, FindsBoundsAndKeysHoweverTheyAreWritten) {
    const host::Descriptor limit = host::ReadDescriptor("Style=Number\tExtra=Min=0\tMax=32767");
    EXPECT_EQ(limit.least, 0);
    EXPECT_EQ(limit.most, 32767);
    const host::Descriptor browser =
        host::ReadDescriptor("Style=SingleChoice\tItems=Mozilla/4.x (): Layers|Other\tedit=true\tDivider=");
    EXPECT_TRUE(browser.typed);
    EXPECT_EQ(browser.choices[0].value, "Mozilla/4.x (): Layers");
    EXPECT_EQ(browser.divider, "");
}

TEST(Descriptor, TablesComeBackAsTheyWere) {
    const host::Descriptor codes = host::ReadDescriptor(
        "Style=Grid\tStyles=EditText|EditText\tValues=EditMask\tHeaders=Display Value|Data "
        "Value\t0=Max0\tMax0=255");
    ASSERT_EQ(codes.columns.size(), 2u);
    EXPECT_EQ(codes.columns[0].maxLength, 255);
    const host::Descriptor arguments = host::ReadDescriptor(
        "Style=Grid\tStyles=EditText|SingleChoice\tvalues=pipe\tHeaders=Name|Type\t1=Items1\tItems1=string|"
        "number");
    EXPECT_EQ(arguments.columns[1].choices.size(), 2u);
    const host::Descriptor nested = host::ReadDescriptor(
        "Style=Grid\tUI=NoSelectRow\tStyles=StaticText|StaticText|EditDialog\tValues=pipe");
    EXPECT_TRUE(nested.fixedRows);

    struct Case {
        const host::Descriptor& field;
        const char* value;
        host::GridRows rows;
    };
    for (const Case& each : std::initializer_list<Case>{
             {codes, "Yes\tY/a//b\tN/", {{"Yes", "Y"}, {"a/b", "N"}}},
             {codes, "", {}},
             {arguments, "id|number|since|date", {{"id", "number"}, {"since", "date"}}},
             {nested, "a|Number||b|String|", {{"a", "Number", ""}, {"b", "String", ""}}},
             {nested, "a|String|'~|'", {{"a", "String", "'|'"}}}}) {
        EXPECT_EQ(host::ReadGrid(each.field, each.value), each.rows) << each.value;
        EXPECT_EQ(host::WriteGrid(each.field, each.rows), each.value);
    }
}

}  // namespace
