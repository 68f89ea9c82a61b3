#include <gtest/gtest.h>

#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/object/model.h"
#include "engine/source/writer.h"
#include "tests/engine/compiled.h"

namespace {

const std::string kStaff =
    "release 9;zevoform(units=2 color=1073741824 processing=0 )header[1](height=80 )header[2](height=90 )"
    "detail(height=84 )"
    "table(column=(type=long key=yes name=id dbname=\"staff.id\" )column=(type=char(40) name=city "
    "values=\"Rom\tR/Bonn\tB\" validation=\"len(city) > 0\" validationmsg=\"~\"Too short.~\"\" )"
    "column=(type=decimal(2) name=pay )column=(compute=\"pay * 12\" name=rich )column=(type=blob name=tb_1 "
    ")retrieve=\"SELECT id, city, "
    "pay FROM staff\" sort=\"city A \" )"
    "group(level=1 header.height=50 trailer.height=60 by=(\"city\") )"
    "text(band=header[1] name=title text=\"Staff\" x=\"10\" font.height=\"-9\" font.charset=\"0\" )"
    "column(band=detail id=2 name=city x=\"10\" edit.limit=40 edit.case=upper edit.autoselect=yes )"
    "column(band=detail id=1 color=\"0~tif(id > 5, 255, 0)\" )"
    "compute(band=detail name=double expression=\"pay * 2\" )bitmap(band=detail name=logo filename=\"a.bmp\" "
    ")"
    "rectangle(name=r_1 )ellipse(name=e_1 )roundrectangle(name=rr_1 )line(name=l_1 )tableblob(id=5 name=tb_1 "
    ")"
    "graph(name=gr_1 )report(name=rep_1 )ole(name=ole_1 )button(name=b_1 )groupbox(name=gb_1 )";

Compiled staff() {
    return compile(kStaff);
}

TEST(Describe, AnswersEveryKindOfPath) {
    const Compiled object = staff();
    const struct {
        std::string path, answer;
    } cases[] = {
        {"zevoform.Units", "2"},
        {"ZEVOFORM.COLUMN.COUNT", "5"},
        {"zevoform.header[2].height", "90"},
        {"zevoform.header.1.height", "50"},
        {"zevoform.trailer.1.height", "60"},
        {"zevoform.detail.height", "84"},
        {"zevoform.table.sqlselect", "SELECT id, city, pay FROM staff"},
        {"zevoform.table.select.attribute", "SELECT id, city, pay FROM staff"},
        {"zevoform.table.procedure", "!"},
        {"zevoform.table.updatetable", "?"},
        {"zevoform.htmltable.border", "0"},
        {"zevoform.nested", "yes"},
        {"zevoform.syntax.modified", "no"},
        {"zevoform.data", ""},
        {"#2.name", "city"},
        {"#1.name", "id"},
        {"#3.name", "pay"},
        {"#3.coltype", "decimal(2)"},
        {"city.coltype", "char(40)"},
        {"pay.id", "3"},
        {"city.values", "Rom\tR/Bonn\tB"},
        {"city.validationmsg", "\"Too short.\""},
        {"CITY.Edit.Style", "edit"},
        {"city.edit.case", "upper"},
        {"city.edit.name", "?"},
        {"city.ddlb.required", "no"},
        {"#1.color", "\"0\tif(id > 5, 255, 0)\""},
        {"double.coltype", "number"},
        {"rich.coltype", "number"},
        {"title.layer", "0"},
        {"title.nonsense", "!"},
        {"nobody.x", "!"},
        {"#9.name", "!"},
        {"title", "!"},
        {"", "!"},
        {"evaluate('1 + 2', 0)", "3"},
        {"city.editmask.type", "string"},
        {"#1.Editmask.Type", "number"},
        {"zevoform.Export", "0"},
        {"zevoform.selected", ""},
        {"zevoform.Nest_Arguments", ""},
        {"evaluate('1 +', 0)", "!"},
    };
    for (const auto& [path, answer] : cases) EXPECT_EQ(zveDescribe(object.get(), path), answer) << path;
    EXPECT_EQ(zveDescribe(object.get(), "city.validation\tcity.validationmsg\tcity.tag\t"),
              "len(city) > 0\n\"Too short.\"\n?");
}

// A value that the property can take and that differs from its default.
std::string SampleValue(const zve::PropertyRow& row) {
    switch (row.kind) {
        case zve::ValueKind::NUMBER:
            return "17";
        case zve::ValueKind::SWITCH:
            return row.fallback == "1" ? "0" : "1";
        case zve::ValueKind::FLAG:
            return row.fallback == "yes" ? "no" : "yes";
        case zve::ValueKind::TOGGLE:
            return row.fallback == "1" ? "no" : "yes";
        case zve::ValueKind::LIST:
            return "((\"a\"),(\"b\"))";
        case zve::ValueKind::RANGE:
            return "1~~100";
        case zve::ValueKind::WORD:
            return row.choices == zve::Choices::CASE          ? "lower"
                   : row.choices == zve::Choices::SLIDE_UP    ? "allabove"
                   : row.choices == zve::Choices::LABEL_SHAPE ? "oval"
                                                              : "word";
        case zve::ValueKind::EXPRESSION:
            return "id > 1 /* it's ~ \"ä\"\r\n */";
        default:
            return "it's ~ \"ä\"\r\n/x";
    }
}

std::string EscapedForModify(const std::string& text) {
    std::string escaped;
    for (char c : zveEscapeText(text)) escaped += c == '\'' ? "~'" : std::string(1, c);
    return escaped;
}

TEST(Modify, EveryPropertyOfTheTableIsToldAsItWasSetAlsoAfterCompilingAgain) {
    const std::pair<std::string, zve::Section> homes[] = {
        {"zevoform", zve::Section::OBJECT},
        {"zevoform", zve::Section::VIEW},
        {"zevoform.detail", zve::Section::DETAIL},
        {"zevoform.table", zve::Section::TABLE},
        {"zevoform.crosstab", zve::Section::CROSSTAB},
        {"zevoform.htmltable", zve::Section::HTMLTABLE},
        {"zevoform.htmlgen", zve::Section::HTMLGEN},
        {"zevoform.export.xml", zve::Section::EXPORT_XML},
        {"zevoform.import.xml", zve::Section::IMPORT_XML},
        {"zevoform.export.pdf", zve::Section::EXPORT_PDF},
        {"pay", zve::Section::TABLE_COLUMN},
        {"title", zve::Section::TEXT},
        {"city", zve::Section::COLUMN},
        {"double", zve::Section::COMPUTE},
        {"logo", zve::Section::BITMAP},
        {"r_1", zve::Section::RECTANGLE},
        {"e_1", zve::Section::ELLIPSE},
        {"rr_1", zve::Section::ROUNDRECTANGLE},
        {"l_1", zve::Section::LINE},
        {"tb_1", zve::Section::TABLEBLOB},
        {"gr_1", zve::Section::GRAPH},
        {"rep_1", zve::Section::REPORT},
        {"ole_1", zve::Section::OLE},
        {"b_1", zve::Section::BUTTON},
        {"gb_1", zve::Section::GROUPBOX},
    };
    for (const zve::PropertyRow& row : zve::propertyRows()) {
        // These take part in finding the control; lists of columns and templates are no attributes.
        if (row.name == "name" || row.name == "column" || row.name == "template" || row.name == "id")
            continue;
        for (const auto& [owner, section] : homes) {
            if (!(row.homes & zve::in(section))) continue;
            const std::string path = owner + "." + std::string(row.name), value = SampleValue(row);
            const bool isRange = row.kind == zve::ValueKind::RANGE;
            Compiled object = staff();
            EXPECT_EQ(
                zveModify(object.get(), path + "='" + (isRange ? value : EscapedForModify(value)) + "'"), "");
            EXPECT_EQ(zveDescribe(object.get(), path), value) << path;
            if (section == zve::Section::VIEW) continue;
            const Compiled again(zveCompile(zveDescribe(object.get(), "zevoform.syntax")));
            ASSERT_TRUE(again) << path << ": " << zveLastError().text;
            EXPECT_EQ(zveDescribe(again.get(), path), value) << path;
            if (!row.takesExpression) continue;
            EXPECT_EQ(zveModify(object.get(), path + "='~tif(pay > 1, 2, 3)'"), "") << path;
            EXPECT_TRUE(zveDescribe(object.get(), path).ends_with("\tif(pay > 1, 2, 3)\"")) << path;
        }
    }
}

TEST(Modify, TakesTheSpellingsOfAllCallers) {
    const struct {
        std::string assignments, path, answer;
    } cases[] = {
        {"city.edit.case='1'", "city.edit.case", "upper"},
        {"title.Font.CharSet='greekcharset!'", "title.font.charset", "161"},
        {"title.color=RGB(1, 2, 3) title.x=5", "title.color", "197121"},
        {"title.x='12.7'", "title.x", "12"},
        {"title.height.autosize='true'", "title.height.autosize", "yes"},
        {"#3.update = no, #3.key = yes", "pay.key", "yes"},
        {"*.font.weight=700", "double.font.weight", "700"},
        {"#2.visible=\"1\tif(#2 = 'R',1,0)\"", "city.visible", "\"1\tif(#2 = 'R',1,0)\""},
        {"b_1.SupressEventProcessing='yes'", "b_1.suppresseventprocessing", "yes"},
        {"city.ddzv.name=\tcity.ddzv.lines=4\t", "city.ddzv.lines", "4"},
        {"city.ddzv.name=\tcity.ddzv.lines=4\t", "city.ddzv.name", "?"},
        {"title.layer='2'", "title.band", "foreground"},
        {"zevoform.Nest_Arguments='low|number|since|date|odd|'", "zevoform.nest_arguments",
         "low|number|since|date"},
        {"zevoform.Nest_Arguments='low|number'", "zevoform.table.arguments", "((\"low\", number))"},
        {"tb_1.OleClientClass='Zevoform'", "zevoform.ole.client.class", "Zevoform"},
        {"zevoform.table.procedure='1 execute p'", "zevoform.table.select", "!"},
        {"zevoform.table.unbound=no", "zevoform.table.select", "SELECT id, city, pay FROM staff"},
        {"city.accelerator=' '", "city.accelerator", ""},
        {"*.x=1 title.x=2 *.x=3", "title.x", "3"},
        {"zevoform.print.preview.zoom= 100", "zevoform.print.preview.zoom", "100"},
        {"zevoform.sparse=\"city\tpay\"", "zevoform.sparse", "city\tpay"},
        {"title.name=heading", "heading.text", "Staff"},
        {"zevoform.syntax.modified=yes zevoform.syntax.modified=no", "zevoform.syntax.modified", "no"},
        {"title.x=1", "zevoform.syntax.modified", "yes"},
        {"tb_1.name=photo", "#5.name", "photo"},
        {"background.color=255", "background.color", "255"},
        {"foreground.pointer='Cross!'", "foreground.pointer", "Cross!"},
        {"title.x=1", "foreground.height", "-1"},
        {"gr_1.series='city, id' gr_1.category=''", "gr_1.series", "city, id"},
        {"double.expression='rich / 6' rich.compute='pay * 12'", "double.coltype", "number"},
    };
    for (const auto& [assignments, path, answer] : cases) {
        const Compiled object = staff();
        EXPECT_EQ(zveModify(object.get(), assignments), "") << assignments;
        EXPECT_EQ(zveDescribe(object.get(), path), answer) << assignments;
    }
}

TEST(Modify, NamesAreFoundInAnyLetterCaseAlsoWithUmlauts) {
    const Compiled object = compile(
        "release 9;zevoform()table(column=(type=long name=Ärger )arguments=((\"Über\", number)) )"
        "column(id=1 name=Ärger )");
    EXPECT_EQ(zveModify(object.get(), "äRGER.x='1~tÄRGER + üBER'"), "");
}

TEST(Describe, KnowsAColumnByWhatItsControlsSideBySideHaveInCommon) {
    const Compiled object = compile(
        "release 9;zevoform(rows_per_detail=2 )table(column=(type=long name=amount_1 ))"
        "column(id=1 name=amount_1 )column(id=1 name=amount_2 row_in_detail=2 )");
    EXPECT_EQ(zveDescribe(object.get(), "amount.coltype\tamount.id\tamount_2.id\t"), "long\n1\n1");
}

TEST(Modify, AColumnHasOneEditStyle) {
    const Compiled object = staff();
    EXPECT_EQ(zveModify(object.get(), "city.ddlb.sorted=yes\tcity.ddlb.limit=9\tcity.edit.name='cities'\t"),
              "");
    EXPECT_EQ(zveDescribe(object.get(), "city.edit.style\tcity.ddlb.limit\tcity.edit.limit\tcity.edit.name"),
              "ddlb\n9\n0\ncities");
}

TEST(Modify, ACheckBoxAndItsCodeTableSayTheSame) {
    const Compiled object = staff();
    const std::string paths =
        "city.checkbox.text\tcity.checkbox.on\tcity.checkbox.off\tcity.checkbox.other\t";
    EXPECT_EQ(
        zveModify(object.get(), "city.checkbox.text='On/Off' city.checkbox.on='Y' city.checkbox.off='N'"),
        "");
    EXPECT_EQ(zveDescribe(object.get(), "city.values"), "On//Off\tY/On//Off\tN/");
    const std::pair<std::string, std::string> cases[] = {
        {"Active\tA/Active\tB/Active\tC/", "Active\nA\nB\nC"},
        {"T\ta//b/c", "T\na/b\nc\n?"},
        {"/1/0/", "\n1\n0\n?"},
        {"T\ta/b/c/d", "T\na\nb\nc"},
        {"T\tF/T\t/T\t/", "T\nF\n\n"},
    };
    for (const auto& [values, told] : cases) {
        EXPECT_EQ(zveModify(object.get(), "city.values='" + values + "'"), "");
        EXPECT_EQ(zveDescribe(object.get(), paths), told) << values;
    }
}

// Older objects say them once.
TEST(Modify, ACheckBoxKeepsTheStatesOfItsCodeTable) {
    const Compiled object(
        zveCompile("release 9;\r\nzevoform(units=1)\r\ndetail(height=30 )\r\ntable(column=(type=char(1) "
                   "name=paid values=\"Paid\tY/Paid\tN/\" ))\r\n"
                   "column(band=detail id=1 name=paid checkbox.threestates=no )\r\n"));
    const std::string paths =
        "paid.checkbox.text\tpaid.checkbox.on\tpaid.checkbox.off\tpaid.checkbox.other\t";
    EXPECT_EQ(zveDescribe(object.get(), paths), "Paid\nY\nN\n?");
    EXPECT_EQ(zveModify(object.get(), "paid.checkbox.text='Settled'"), "");
    EXPECT_EQ(zveDescribe(object.get(), paths), "Settled\nY\nN\n?");
    EXPECT_EQ(zveDescribe(object.get(), "paid.values"), "Settled\tY/Settled\tN/");
}

// Whatever the texts are, none becomes part of another one.
TEST(CodeTables, KeepEachCodeWithItsText) {
    const std::vector<zve::Code> codes{
        {"/first", "1", true}, {"a/b", "/2/", true}, {"//", "", true}, {"d", "/", true}, {"/e", "5", true}};
    const std::vector<zve::Code> read = zve::parseCodeTable(zve::codeTableText(codes));
    ASSERT_EQ(read.size(), codes.size());
    for (std::size_t i = 0; i < codes.size(); ++i) {
        EXPECT_EQ(read[i].data, codes[i].data);
        EXPECT_EQ(read[i].display, (codes[i].display.starts_with('/') ? " " : "") + codes[i].display);
    }
}

TEST(CodeTables, AThousandOfAnotherCountryIsNoOne) {
    const std::vector<zve::Code> codes = zve::parseCodeTable("$5\t500/$12\t1200/$1,000\t7");
    EXPECT_EQ(zve::asInList(codes, "1000"), "$1,000");
    zve::FormatSettings german;
    german.decimalPoint = ',';
    german.thousandsSeparator = '.';
    zve::setFormatSettings(german);
    EXPECT_EQ(zve::asInList(codes, "1"), "1");
    EXPECT_EQ(zve::asInList(codes, "12"), "$12");
    zve::setFormatSettings({});
}

TEST(Modify, ACheckBoxKeepsItsStatesThroughItsCodeTable) {
    const Compiled object = staff();
    const std::string paths = "city.checkbox.on\tcity.checkbox.off\tcity.checkbox.other\t";
    const std::string texts[] = {"", "/", "F", "F/", "/F", "a//b"};
    for (const std::string& text : texts)
        for (const std::string& on : texts)
            for (const std::string& off : texts)
                for (const std::string& other : texts) {
                    ASSERT_EQ(zveModify(object.get(), "city.checkbox.text='" + text + "' city.checkbox.on='" +
                                                          on + "' city.checkbox.off='" + off +
                                                          "' city.checkbox.other='" + other + "'"),
                              "");
                    const std::string values = zveDescribe(object.get(), "city.values");
                    ASSERT_EQ(zveModify(object.get(), "city.values='" + values + "'"), "");
                    EXPECT_EQ(zveDescribe(object.get(), paths), on + '\n' + off + '\n' + other) << values;
                }
}

TEST(Modify, RefusesTheWholeTextForOneBadAssignment) {
    const Compiled object = staff();
    const std::string before = zve::writeObject(object->object);
    for (const std::string bad : {"title.border=thick",
                                  "title.nonsense=1",
                                  "nobody.x=1",
                                  "title.x",
                                  "title.tag='it's'",
                                  "title.tag='open",
                                  "title.x=99999999999",
                                  "title.x='1~tif(pay >'",
                                  "title.name=city",
                                  "title.name=data",
                                  "*.name=all",
                                  "*.nonsense=1",
                                  "title.name=new city.name=NEW",
                                  "title.name='a b'",
                                  "city.edit.limit='1~t2'",
                                  "title.layer=7",
                                  "zevoform.header[7].height=1",
                                  "='1'",
                                  "rep_1.nest_arguments='(a\")'",
                                  "zevoform.table.filter='pay >'",
                                  "zevoform.table.filter='pay + 1'",
                                  "city.validation='nobody > 1'",
                                  "city.validationmsg='Too short.'",
                                  "double.expression='pay *'",
                                  "double.expression='double + 1'",
                                  "rich.compute='rich'",
                                  "rich.compute='double' double.expression='rich'",
                                  "gr_1.series='city,'",
                                  "tb_1.name=city",
                                  "zevoform.table.column='(\"a\")'"}) {
        EXPECT_NE(zveModify(object.get(), "title.x=77 " + bad), "") << bad;
        EXPECT_EQ(zve::writeObject(object->object), before) << bad;
    }
    EXPECT_EQ(zveDescribe(object.get(), "zevoform.syntax.modified"), "no");
}

}  // namespace
