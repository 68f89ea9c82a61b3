/*
 * Compiles object sources, from short strings or sample files, and checks what the iterator
 * functions read back from them: bands, control attributes, table columns, settings and types.
 * Most tests compile, pick a control with the Control helper and compare the attributes read from
 * it. The later tests go beyond reading: one changes the XML templates and sends them through the
 * writer and compiler again, two resolve the types of names through an ObjectScope, and the last
 * splits sort texts into keys.
 */
#include "engine/iterator/iterator.h"

#include <gtest/gtest.h>

#include "engine/access/scope.h"
#include "engine/iterator/lists.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "tests/engine/compiled.h"
#include "tests/objects.h"

namespace {

// A sample that fails to load is reported with the engine's last error, but the empty object is
// still returned, because EXPECT_TRUE does not stop the caller.
Compiled Sample(const std::string& name) {
    Compiled object(zveCreateFromEntryName("samples/" + name + ".srz"));
    EXPECT_TRUE(object) << zveLastError().text;
    return object;
}

// Counts matches from zero in band order, from top to bottom, which can differ from the order in
// the source. The counter goes down only for controls of the wanted kind, since && skips number--
// for the others. The pointer is used after the loop over the bands has ended, so the object must
// outlive it.
const ZVE_CONTROL* Control(const ZVE_OBJECT* object, ZVE_CONTROLKIND kind, int number = 0) {
    for (const ZVE_BAND& band : zveGetBands(object))
        for (const ZVE_CONTROL* control : band.controls)
            if (zveGetControlKind(*control) == kind && number-- == 0) return control;
    // Thrown instead of returning null because callers dereference the result at once; GoogleTest
    // reports the exception as a failure of the running test.
    throw std::out_of_range("no such control");
}

// The source lists headers and groups in reverse and gives no background, summary, footer or
// foreground band, so both the sorting and the filling in of absent bands are put to the test.
TEST(Iterator, BandsComeFromTopToBottomWithTheirControls) {
    const Compiled object = compile(
        "release 9;zevoform()header[2](height=20 )header[1](height=10 color=\"7~tif(1 = 1, 8, 9)\" )"
        "detail(height=30 height.autosize=yes )table(unbound=\"yes\")"
        "group(level=2 header.height=2 trailer.height=12 by=(\"b\", \"c ~\"d~\"\" ) newpage=yes )"
        "group(level=1 header.height=1 trailer.height=11 by=(\"a\" ) sort=\"a D \" )"
        "text(band=Header[2] name=two )text(band=header name=one )text(band=nowhere name=stray )"
        "line(band=trailer.2 name=rule )text(band=foreground name=stamp )");
    // Header levels count from 0, so header[2] has level 1, while group levels count from 1. Group
    // headers go outwards in and trailers inwards out, which makes level 2 the last header but the
    // first trailer. A control whose band does not exist, like stray, lands in the detail band. An
    // empty control name means that the band has no controls.
    const struct {
        ZVE_BANDKIND kind;
        int level, height;
        std::string_view control;
    } expected[] = {
        {ZVE_BANDKIND::BACKGROUND, 0, 0, ""},
        {ZVE_BANDKIND::HEADER, 0, 10, "one"},
        {ZVE_BANDKIND::HEADER, 1, 20, "two"},
        {ZVE_BANDKIND::GROUP_HEADER, 1, 1, ""},
        {ZVE_BANDKIND::GROUP_HEADER, 2, 2, ""},
        {ZVE_BANDKIND::DETAIL, 0, 30, "stray"},
        {ZVE_BANDKIND::GROUP_TRAILER, 2, 12, "rule"},
        {ZVE_BANDKIND::GROUP_TRAILER, 1, 11, ""},
        {ZVE_BANDKIND::SUMMARY, 0, 0, ""},
        {ZVE_BANDKIND::FOOTER, 0, 0, ""},
        {ZVE_BANDKIND::FOREGROUND, 0, 0, "stamp"},
    };
    const std::vector<ZVE_BAND> bands = zveGetBands(object.get());
    // The loop and the fixed indexes further down rely on this count, so a mismatch has to end the
    // test.
    ASSERT_EQ(bands.size(), std::size(expected));
    for (std::size_t i = 0; i < bands.size(); ++i) {
        SCOPED_TRACE(i);
        EXPECT_EQ(bands[i].kind, expected[i].kind);
        EXPECT_EQ(bands[i].level, expected[i].level);
        EXPECT_EQ(bands[i].height, expected[i].height);
        ASSERT_EQ(bands[i].controls.size(), expected[i].control.empty() ? 0u : 1u);
        if (!bands[i].controls.empty()) {
            // Texts are read through the line attributes as well, because only the name is needed
            // here.
            EXPECT_EQ(zveGetLineAttrs(*bands[i].controls[0]).name.value, expected[i].control);
        }
    }
    // In a quoted value ~t separates the plain value from the expression: the 7 before it is not
    // part of what is compared here.
    EXPECT_EQ(bands[1].color.expression, "if(1 = 1, 8, 9)");
    EXPECT_TRUE(bands[5].autosizesHeight);
    // Within the quoted source ~" stands for a quotation mark, so the second key comes out as c
    // "d".
    EXPECT_EQ(bands[4].group.by, (std::vector<std::string>{"b", "c \"d\""}));
    EXPECT_TRUE(bands[4].group.newPage);
    // The flag of a sort key is true for descending; "a D " has a blank at its end that must not
    // produce another key.
    EXPECT_EQ(bands[3].group.sort, (std::vector<ZVE_SORTKEY>{{"a", true}}));
}

TEST(Iterator, ALabelHasOnlyItsDetail) {
    const Compiled object = Sample("customer_labels");
    // Fewer than in the band test above, where background, summary, footer and foreground were
    // listed although the source did not give them.
    EXPECT_EQ(zveGetBands(object.get()).size(), 3u);
    const ZVE_OBJECTSETTINGS settings = zveGetObjectSettings(object.get());
    EXPECT_EQ(settings.units, 3);
    EXPECT_EQ(settings.processing, 2);
    EXPECT_EQ(settings.label.name, "A4, 21 labels");
    EXPECT_EQ(settings.label.columnSpacing, 250);
    EXPECT_EQ(settings.label.shape, ZVE_LABELSHAPE::ROUND_RECTANGLE);
    EXPECT_TRUE(settings.label.sheet);
    EXPECT_TRUE(settings.print.canUseDefaultPrinter);
}

// Three states have to stay distinct: tag is set but empty, width is not set at all, and pointer
// has an expression with nothing before its ~t, so its value is empty.
TEST(Iterator, AttributesTellUnsetValueAndExpressionApart) {
    const Compiled object = compile(
        "release 9;zevoform()text(x=\"-10~tif(a, 1, 2)\" y=\" +7 \" pointer=\"~tp\" tag=\"\" visible=yes "
        "slideup=AllAbove )text(slideup=directlyabove )");
    const ZVE_TEXTATTRS text = zveGetTextAttrs(*Control(object.get(), ZVE_CONTROLKIND::TEXT));
    EXPECT_EQ(text.place.x.number(), -10);
    EXPECT_EQ(text.place.x.expression, "if(a, 1, 2)");
    // The blanks and the plus sign in " +7 " must not keep the number from being read.
    EXPECT_EQ(text.place.y.number(), 7);
    EXPECT_EQ(text.pointer.value, "");
    EXPECT_EQ(text.pointer.expression, "p");
    EXPECT_TRUE(text.tag.isSet);
    EXPECT_FALSE(text.place.width.isSet);
    EXPECT_EQ(text.visible.number(), 1);
    EXPECT_TRUE(text.slideUpAllAbove);
    EXPECT_FALSE(text.slideUpDirectlyAbove);
    const ZVE_TEXTATTRS second = zveGetTextAttrs(*Control(object.get(), ZVE_CONTROLKIND::TEXT, 1));
    // The second text has no visible attribute, so number returns the fallback passed to it.
    EXPECT_EQ(second.visible.number(1), 1);
    EXPECT_TRUE(second.slideUpDirectlyAbove);
}

// Each source fragment is placed in a column control of its own, and the style word, limit and
// format are read back together. The limit field is shared: it holds edit.limit for an edit, the
// column count for radio buttons (3) and the spin increment for an edit mask (2). A style that
// gives only its name, as in the last row, leaves the word 0.
TEST(Iterator, EditStylesBecomeOneWord) {
    const struct {
        std::string source;
        std::uint32_t style;
        int limit;
        std::string_view format;
    } cases[] = {
        {"edit.limit=5 edit.case=upper edit.format=\"0.0\" edit.required=yes edit.autoselect=no ", 0x80080001,
         5, "0.0"},
        {"edit.name=\"n\" ddlb.limit=6 ddlb.case=lower ddlb.sorted=yes ", 0x81000002, 6, ""},
        {"checkbox.text=\"t\" checkbox.threed=yes checkbox.scale=no ", 0x20000004, 0, ""},
        {"radiobuttons.columns=3 radiobuttons.scale=yes ", 0x20000008, 3, ""},
        {"ddzv.name=none ddzv.allowedit=yes ", 0x80100010, 0, ""},
        {"ddzv.name=none ddzv.autoretrieve=no ", 0x00000010, 0, ""},
        {"editmask.mask=\"##\" editmask.spin=yes editmask.spinincr=2 ", 0x20000020, 2, "##"},
        {"edit.name=\"n\" ", 0, 0, ""},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.source);
        const Compiled object = compile("release 9;zevoform()column(id=1 " + expected.source + ")");
        const ZVE_COLUMNATTRS column = zveGetColumnAttrs(*Control(object.get(), ZVE_CONTROLKIND::COLUMN));
        EXPECT_EQ(column.editStyle, expected.style);
        EXPECT_EQ(column.limit, expected.limit);
        EXPECT_EQ(column.editFormat, expected.format);
        // Holds for the ddzv rows too: the name none counts as no child object.
        EXPECT_EQ(column.childObjectName, "");
        // No row mentions a focus rectangle, so this checks the default.
        EXPECT_TRUE(column.focusRectangle);
    }
}

TEST(Iterator, TheTableTellsItsColumns) {
    const Compiled object = Sample("order_entry");
    const std::vector<ZVE_COLUMN> columns = zveGetColumns(object.get());
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(object.get());
    // Stops the test on a wrong count, because the indexes up to 3 below would otherwise reach
    // past the end.
    ASSERT_EQ(columns.size(), 5u);
    EXPECT_TRUE(columns[0].identity && columns[0].key && columns[0].update);
    EXPECT_EQ(columns[0].type, 12);
    EXPECT_EQ(columns[3].length, 1u);
    // Each pair is the shown text, a tab, the stored code and a closing slash, so Shipped is
    // stored as S. The codes fit the column length of 1 checked above.
    EXPECT_EQ(columns[3].values, "Open\tO/Shipped\tS/Cancelled\tC/");

    EXPECT_EQ(header.dataSource, ZVE_DATASOURCE::SELECT);
    EXPECT_TRUE(header.storedOnDisk);
    EXPECT_EQ(header.updateTable, "sales_order");
    EXPECT_EQ(header.sort, (std::vector<ZVE_SORTKEY>{{"order_date", true}, {"order_id", false}}));
    const auto blob = zveGetTableBlobAttrs(object.get(), *Control(object.get(), ZVE_CONTROLKIND::TABLEBLOB));
    EXPECT_EQ(blob.dbColumn, "sales_order.delivery_note");
}

// Arguments keep the order of the source, and each one tells where its value comes from: a column,
// an expression, a computed field, or nothing when it is unused.
TEST(Iterator, TellsWhichProceduresSaveRows) {
    // The line with today() needs the raw string delimiter x, because its text contains a closing
    // parenthesis followed by a quotation mark, which would end a plain raw string early.
    const Compiled object(zveCompile(
        "release 9;\r\nzevoform(units=0)\r\ntable("
        R"(update.method.type=SP update.method="1 execute order_update;0 order_id = :order_id, status = :status" )"
        R"(update.method.arguments=(("order_id",column=("order_id",orig,in)),("status",column=("status",new,inout))) )"
        R"(insert.method.type=SP insert.method="1 execute order_insert;0 customer_id = :customer_id, placed = :placed, source = :source" )"
        R"(insert.method.arguments=(("customer_id",column=("customer_id",new,in)),)"
        R"x(("placed",expression=("today()")),("source",unused)) )x"
        R"(delete.method.type=SP delete.method="1 execute order_delete;0 order_id = :order_id, age = :age" )"
        R"(delete.method.arguments=(("order_id",column=("order_id",orig,in)),("age",compute=("age_c"))) )"
        "column=(type=long name=order_id dbname=\"order_id\") )\r\n"));
    ASSERT_TRUE(object) << zveLastError().text;
    const ZVE_OBJECTHEADER header = zveGetObjectHeader(object.get());
    using enum ZVE_ARGUMENTSOURCE;
    using enum ZVE_ARGUMENTDIRECTION;
    // The boolean is true for orig and false for new: order_id is passed with its original value,
    // status with its new one.
    EXPECT_EQ(header.updateMethod.arguments,
              (std::vector<ZVE_UPDATEMETHOD::Argument>{{"order_id", COLUMN, "order_id", true, IN},
                                                       {"status", COLUMN, "status", false, INOUT}}));
    EXPECT_EQ(header.insertMethod.arguments[1].source, EXPRESSION);
    EXPECT_EQ(header.insertMethod.arguments[1].value, "today()");
    EXPECT_EQ(header.insertMethod.arguments[2].source, UNUSED);
    EXPECT_EQ(header.deleteMethod.arguments[1].source, COMPUTE);
}

// The computed column takes a place in the numbering, so the check box with id=3 belongs to the
// column named on, found at index 2.
TEST(Iterator, ComputedColumnsArgumentsAndCheckBoxesCount) {
    const Compiled object = compile(
        "release 9;zevoform()table(column=(type=decimal(2) name=pay )column=(compute=\"pay > least\" "
        "name=rich )"
        "column=(type=char(1) name=on )arguments=((\"least\", number),(\"names\", stringlist)) )"
        "column(id=3 checkbox.text=\"On/off\" checkbox.on=\"Y\" checkbox.off=\"N\" )"
        "compute(expression=\"string(total)\" )compute(name=total expression=\"sum(pay for all)\" )"
        "compute(name=loop expression=\"loop + 1\" )");
    const std::vector<ZVE_COLUMN> columns = zveGetColumns(object.get());
    EXPECT_EQ(columns[0].decimals, 2);
    EXPECT_EQ(columns[1].computeExpression, "pay > least");
    // The source gives this column no type; it has to be worked out from pay > least, where least
    // is an argument and not a column.
    EXPECT_NE(columns[1].type, 0);
    // A slash ends a pair, so the one inside the text On/off is doubled to keep it apart from the
    // separators. Both codes, Y and N, carry the same text.
    EXPECT_EQ(columns[2].values, "On//off\tY/On//off\tN/");
    const PZV_ARGLIST arguments = zveGetObjectHeader(object.get()).arguments;
    ASSERT_EQ(arguments.entries.size(), 2u);
    EXPECT_EQ(arguments.entries[1].name, "names");
    EXPECT_EQ(arguments.entries[1].type, 4);
    const auto resultType = [&](int number) {
        return zveGetResultType(object.get(), *Control(object.get(), ZVE_CONTROLKIND::COMPUTE, number));
    };
    // The first compute uses total, which is defined only after it, so names must resolve
    // regardless of order. The third refers to itself and gets 0, no type, rather than endless
    // recursion.
    EXPECT_EQ(resultType(0), 1);
    EXPECT_EQ(resultType(2), 0);
}

// A title or label has its wording in one field and its look in another: title beside titleText,
// label beside labelText.
TEST(Iterator, GraphsTellTheirAxesAndTexts) {
    const Compiled object = Sample("sales_graph");
    const auto graph = zveGetGraphAttrs(object.get(), *Control(object.get(), ZVE_CONTROLKIND::GRAPH));
    EXPECT_EQ(graph.graphType.number(), 7);
    EXPECT_EQ(graph.title.value, "Sales by category");
    EXPECT_EQ(graph.titleText.height.number(), -12);
    EXPECT_EQ(graph.categoryAxis.text.displayExpression.value, "category");
    EXPECT_EQ(graph.valuesAxis.labelText.escapement.number(), 900);
    EXPECT_EQ(graph.valuesAxis.label.value, "Amount");
    EXPECT_EQ(graph.categoryAxis.dataType, 1);
    EXPECT_EQ(graph.valuesAxis.dataType, 2);
    EXPECT_TRUE(graph.sizeToDisplay);
}

TEST(Iterator, OtherKindsTellTheirOwnAttributes) {
    const Compiled staff = Sample("department_staff");
    const ZVE_REPORTATTRS report = zveGetReportAttrs(*Control(staff.get(), ZVE_CONTROLKIND::REPORT));
    EXPECT_EQ(report.dataObject, "staff_list");
    EXPECT_EQ(report.nestedArguments, std::vector<std::string>{"dept_id"});
    // Joined flags fail as one, so a failure here does not tell which of the three is wrong.
    EXPECT_TRUE(report.autosizesHeight && report.trailFooter && report.slideUpDirectlyAbove);

    const Compiled crosstab = Sample("sales_crosstab");
    const auto definition =
        zveGetCrosstabAttrs(crosstab.get(), *Control(crosstab.get(), ZVE_CONTROLKIND::CROSSTAB));
    EXPECT_EQ(definition.values, "sum(amount for crosstab)");
    EXPECT_EQ(definition.sourceNames, (std::vector<std::string>{"category", "country", "amount"}));
    EXPECT_TRUE(definition.crosstabOnly && definition.dynamic);

    const Compiled letter = Sample("welcome_letter");
    const ZVE_RICHTEXTSETTINGS richText = zveGetRichTextSettings(letter.get());
    EXPECT_TRUE(richText.detail.starts_with("{\\rtf1"));
    EXPECT_TRUE(richText.wordWrap && !richText.tabBar);
    ASSERT_EQ(richText.columns.size(), 4u);
    // With no computed field present, at throws, which fails the test instead of reading past the
    // end.
    EXPECT_EQ(richText.computes.at(0).expression, "today()");

    const Compiled prices = Sample("price_list");
    const ZVE_EXPORTSETTINGS exported = zveGetExportSettings(prices.get());
    EXPECT_TRUE(exported.hasXml && exported.hasPdf);
    ASSERT_EQ(exported.templates.all().size(), 2u);
    EXPECT_TRUE(exported.templates.all()[0].xml.starts_with("<?xml version=\"1.0\""));
    EXPECT_EQ(exported.pdfMethod, 1);
    EXPECT_EQ(zveGetImportSettings(prices.get()).traceFile, "import.log");
    // The temporary object lives until the end of the full statement, so the pointer from get is
    // valid during the call.
    EXPECT_EQ(zveGetSparseNames(Sample("department_grid").get()), "location");
    EXPECT_EQ(zveGetHtmlSettings(Sample("order_entry").get()).selfLink.value, "orders");
}

// Names are matched without regard to letter case, and the list keeps its order while entries are
// replaced, added and removed.
TEST(Iterator, TemplatesAreFoundStoredAndRemovedByName) {
    const Compiled object = Sample("price_list");
    ZVE_XMLTEMPLATES templates = zveGetExportSettings(object.get()).templates;
    // Taken before any change, because the names and contents of the original entries are needed
    // after the list has been altered.
    const std::vector<ZVE_XMLTEMPLATE> before = templates.all();

    ZVE_XMLTEMPLATE changed = before[0];
    changed.name = zve::upperCase(changed.name);
    // The quotation marks and the literal ~t would mean something else in source text, so they
    // come back unchanged only if the writer escapes them and the compiler undoes it.
    changed.xml = "<a b=\"1\">~t</a>";
    templates.store(changed);
    ZVE_XMLTEMPLATE added;
    added.name = "new";
    templates.store(added);
    // Two entries were there, the first was replaced under its upper case name and one was added,
    // which makes three.
    ASSERT_EQ(templates.all().size(), 3u);
    EXPECT_EQ(templates.all()[0], changed);
    EXPECT_TRUE(templates.remove(before[1].name));
    EXPECT_FALSE(templates.remove(before[1].name));
    // Removing the former second entry moves the new one from index 2 to index 1.
    EXPECT_EQ(templates.find("NEW"), &templates.all()[1]);
    // The templates are a separate value, so the changes reach the object only when they are
    // written into its section; after that the whole object is written out and compiled anew.
    zveWriteTemplates(templates, object->object.need(zve::Section::EXPORT_XML));
    const Compiled again = compile(zve::writeObject(object->object));
    EXPECT_EQ(zveGetExportSettings(again.get()).templates, templates);
}

TEST(Iterator, TellsWidthAndColumnTypes) {
    // The width is the rightmost edge of the controls, converted from the units of the object. In
    // the first case the text ends at 32 + 64 = 96 but the line reaches 128, and 128 units become
    // 28. With units=3 the edge 2000 + 540 = 2540 gives 96, and the header height of 9000 has no
    // influence.
    const std::pair<std::string, int> cases[] = {
        {"zevoform(units=0 )text(x=\"32\" width=\"64\" )line(x1=\"128\" x2=\"0\" )", 28},
        {"zevoform(units=1 )text(x=\"32\" width=\"64\" )", 96},
        {"zevoform(units=2 )text(x=\"500\" width=\"500\" )", 96},
        {"zevoform(units=3 )text(x=\"2000\" width=\"540\" )header(height=9000 )", 96},
        {"zevoform()", 0},
    };
    for (const auto& [source, width] : cases)
        EXPECT_EQ(zveGetObjectWidth(compile("release 9;" + source).get()), width) << source;

    const Compiled object = compile(
        "release 9;zevoform()table(column=(type=date name=a )column=(compute=\"len('x')\" name=b ))"
        "column(id=1 name=shown )");
    // Looks the name up first and then asks for the type of what was found; an unknown name such
    // as c has to pass through both calls and end as None.
    const auto typeOf = [&](std::string_view name) {
        return zve::Type(zveGetColumnRefType(object.get(), zveFindColumnRef(object.get(), name)));
    };
    // Here the name belongs to the control, not the table: shown has id=1 and so takes the type of
    // column a, in any letter case.
    EXPECT_EQ(typeOf("SHOWN"), zve::Type::Date);
    EXPECT_EQ(typeOf("a"), zve::Type::Date);
    EXPECT_EQ(typeOf("b"), zve::Type::Long);
    EXPECT_EQ(typeOf("c"), zve::Type::None);
}

// Every expression found in the samples must get a type, so a name that the scope does not know
// shows up with its file and its text.
TEST(Scope, KnowsEveryNameThatTheSamplesUse) {
    for (const std::string& file : SampleFiles()) {
        SCOPED_TRACE(file);
        const Compiled object = compile(ContentOf(file));
        const zve::ObjectScope scope(*object);
        const auto expectValid = [&](std::string_view expression) {
            EXPECT_NE(scope.typeOf(expression), zve::Type::None) << expression;
        };
        const auto check = [&](const zve::Element& element) {
            for (const zve::Attribute& attribute : element.attributes) {
                // An attribute can carry an expression beside its value, whatever its kind; the
                // value itself is checked only when the property is listed as an expression.
                if (!attribute.expression.empty()) expectValid(attribute.expression);
                const zve::PropertyRow* row = propertyRow(attribute.property, element.section);
                if (row && row->kind == zve::ValueKind::EXPRESSION) expectValid(attribute.value);
            }
            // A sort text is a list and no single expression, so it is split into keys before each
            // one is checked.
            for (const ZVE_SORTKEY& key : zve::parseSort(element.value("sort"))) expectValid(key.expression);
        };
        for (const zve::Element& element : object->object.elements) {
            // Elements are checked together with their direct children; the lambda itself does not
            // go deeper.
            check(element);
            for (const zve::Element& child : element.children) check(child);
        }
    }
}

// Covers names that depend on other names: f3000 leads through 3000 fields down to column f0,
// whose type long it must inherit, while a, b and c form a circle that has to end in an error.
TEST(Scope, LongChainsHaveTypesAndCirclesNone) {
    std::string source =
        "release 9;zevoform()table(column=(type=long name=f0 ) arguments=((\"f1\", string)) )";
    for (int i = 1; i <= 3000; ++i)
        source +=
            "compute(name=f" + std::to_string(i) + " expression=\"f" + std::to_string(i - 1) + " + 1\" )";
    // The circle runs from a to b, from b to c within one branch of an if, and back to a. Field d
    // stands outside and only uses c; e is cut off after its plus sign.
    source +=
        "compute(name=a expression=\"b + f9\" )compute(name=b expression=\"if(f1 > 0, c, 1)\" )"
        "compute(name=c expression=\"a\" )compute(name=d expression=\"c + 1\" )compute(name=e expression=\"1 "
        "+\" )";
    const Compiled object = compile(source);
    // The error names the field that the expression asks for, so the same circle is reported as
    // 'a' or as 'c'. For d, which is not in the circle itself, the message is that its expression
    // is not valid.
    const struct {
        std::string expression;
        zve::Type type;
        std::string error;
    } cases[] = {
        {"f3000", zve::Type::Long, ""},
        {"f1", zve::Type::Long, ""},  // the field, not the argument
        {"a", zve::Type::None, "'a' is computed from itself."},
        {"c + 1", zve::Type::None, "'c' is computed from itself."},
        {"d", zve::Type::None, "'d' has an expression that is not valid."},
        {"e", zve::Type::None, "'e' has an expression that is not valid."},
        {"g", zve::Type::None, "'g' is no column, computed field or argument."},
    };
    for (const auto& [expression, type, expected] : cases) {
        // A new scope for each case keeps the result from depending on names resolved for an
        // earlier one.
        const zve::ObjectScope scope(*object);
        std::string error;
        const auto compiled = zve::Expression::compile(expression, scope, error);
        EXPECT_EQ(compiled ? compiled->type() : zve::Type::None, type) << expression;
        EXPECT_EQ(error, expected);
    }
}

// A or D ends a key only where a complete expression stands before it. In "a + d A " the d follows
// an operator and is an operand, so the key is a + d, ascending. Letters in quotes, comments or
// parentheses do not count, a comma also ends a key, a missing direction means ascending, and the
// unfinished "(((" is kept as one key.
TEST(Lists, SortTextsEndAtADirectionOnly) {
    const struct {
        std::string_view sort;
        std::vector<ZVE_SORTKEY> keys;
    } cases[] = {
        {"", {}},
        {"a A d D ", {{"a", false}, {"d", true}}},
        {"city A,salary d", {{"city", false}, {"salary", true}}},
        {"city, name", {{"city", false}, {"name", false}}},
        {"if(x = ' D ', 1, 2) D /* A */ b A", {{"if(x = ' D ', 1, 2)", true}, {"/* A */ b", false}}},
        {"sum(pay for group 1) D ", {{"sum(pay for group 1)", true}}},
        {"a + d A ", {{"a + d", false}}},
        {"a +/* D */ a d -d A a d", {{"a +/* D */ a", true}, {"-d", false}, {"a", true}}},
        {"a like d and d in a D d = a", {{"a like d and d in a", true}, {"d = a", false}}},
        {"(((", {{"(((", false}}},
    };
    for (const auto& [sort, keys] : cases) EXPECT_EQ(zve::parseSort(sort), keys) << sort;
}

}  // namespace
