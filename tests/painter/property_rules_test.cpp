// What a changed property brings along, and what refuses it.
#include <algorithm>

#include "database/database.h"
#include "engine/iterator/edit_options.h"
#include "engine/iterator/edit_style.h"
#include "engine/source/writer.h"
#include "host/frame/status_bar.h"
#include "painter/parts/columns.h"
#include "painter/parts/edit_style.h"
#include "propmodel/propmodel.h"
#include "propmodel/session.h"
#include "tests/painter/offered_values.h"
#include "tests/painter/opened_object.h"
#include "tests/samples.h"
#include "win32/testing_dialogs.h"

namespace {

class PropertyRules : public testing::Test {
  protected:
    PropertyRules() { EXPECT_TRUE(pzvOpenFile(painter, "samples/employee_card.srz")); }

    std::shared_ptr<PZV_TYPE> typeOf(std::string_view name) const {
        return PZV_PROPERTYSESSION::of(painter).typeOf(opened.control(name)->id);
    }
    HRESULT set(std::string_view control, std::string_view property, std::string_view value) const {
        const auto variable = typeOf(control)->GetVariable(property);
        return variable ? dynamic_cast<IMT_VariableModify&>(*variable).SetValue(value) : E_NOTIMPL;
    }
    std::string get(std::string_view control, std::string_view property) const {
        std::string value = "none";
        if (const auto variable = typeOf(control)->GetVariable(property)) variable->GetValue(&value);
        return value;
    }

    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
};

TEST_F(PropertyRules, AnotherEditStyleHasItsOwnRows) {
    const std::string before = Written(painter);
    EXPECT_EQ(get("sex", "Radiobuttons.Columns"), "2");
    EXPECT_EQ(typeOf("sex")->QueryProperty("kx_help"), "Zevoform_esRadioButtons");
    ASSERT_EQ(set("sex", "EditStyle", "2"), S_OK);
    EXPECT_EQ(get("sex", "Radiobuttons.Columns"), "none");
    EXPECT_EQ(get("sex", "ddlb.Sorted"), "no");
    EXPECT_EQ(get("sex", "Values"), "") << "the former style's texts";
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(painter), before);
    EXPECT_EQ(set("sex", "EditStyle", "3"), E_FAIL);
    ASSERT_EQ(set("salary", "EditStyle", "4"), S_OK);
    EXPECT_EQ(get("salary", "Checkbox.on") + get("salary", "Checkbox.off"), "10");
}

TEST_F(PropertyRules, ExpressionsTakeDatesAsThePersonWritesThem) {
    ASSERT_EQ(set("monthly_c", "Expression", "if(hire_date > '12/31/2010', 1, 0)"), S_OK);
    EXPECT_EQ(get("monthly_c", "Expression"), "if(hire_date > 2010-12-31, 1, 0)");
    EXPECT_EQ(set("monthly_c", "Expression", "if(hire_date > 'yesterday', 1, 0)"), E_FAIL);
}

TEST_F(PropertyRules, RowsThatAControlNoLongerHasChangeNothing) {
    const auto former = typeOf("emp_name")->GetVariable("Edit.Limit");
    ASSERT_TRUE(former);
    ASSERT_EQ(set("emp_name", "EditStyle", "2"), S_OK);
    const std::string before = Written(painter);
    EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*former).SetValue("7"), E_FAIL);
    EXPECT_EQ(Written(painter), before);
    painter.undoStack->Undo();
    EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*former).SetValue("7"), S_OK);
}

TEST_F(PropertyRules, ANameIsForOneControl) {
    const std::string before = Written(painter);
    const auto session = PZV_PROPERTYSESSION::of(painter).shared_from_this();
    const std::vector<PZV_SUBJECT> both{opened.control("title_t")->id, opened.control("emp_name_t")->id};
    const std::vector<const PZV_PROPERTY*> rows = pzvPropertiesOf(*session->find(both[0]));
    const auto name = std::ranges::find(rows, "Name", &PZV_PROPERTY::name);
    const auto type = std::make_shared<PZV_TYPE>(session, both, std::vector<PZV_ROW>{{both[0], *name}});
    EXPECT_EQ(type->variables().front().SetValue("fresh"), E_FAIL);
    EXPECT_EQ(Written(painter), before);
}

TEST_F(PropertyRules, WhoAdvisedHearsOfValuesThatAnotherSets) {
    struct Listener final : IMT_VariableCallback {
        void OnValueChanged(IMT_VariableQuery& property) override { property.GetValue(&heard); }
        std::string heard;
    } listener;
    const auto held = typeOf("title_t")->GetVariable("Tag");
    dynamic_cast<IMT_Notify&>(*held).Advise(&listener);
    ASSERT_EQ(dynamic_cast<IMT_VariableModify&>(*held).SetValue("own"), S_OK);
    EXPECT_EQ(listener.heard, "own");
    ASSERT_EQ(set("title_t", "Tag", "another's"), S_OK);
    EXPECT_EQ(listener.heard, "another's");
    dynamic_cast<IMT_Notify&>(*held).Unadvise(&listener);
}

TEST_F(PropertyRules, AColumnIsProtectedByAConstantToo) {
    pzvEditControls(painter, PZVSTEP_CHANGE, {opened.control("emp_name")},
                    [](PZV_SAVEDCONTROL& control) { control.set("protect", "1"); });
    EXPECT_EQ(get("emp_name", "Protect"), "1");
    const auto protect = typeOf("emp_name")->GetVariable("Protect");
    ASSERT_EQ(dynamic_cast<IMT_VariableModify&>(*protect).SetExpression(std::nullopt), S_OK);
    EXPECT_EQ(get("emp_name", "Protect"), "");
    EXPECT_EQ(opened.control("emp_name")->value("protect"), "0");
}

TEST_F(PropertyRules, ExpressionsFollowARenamedColumn) {
    const std::string before = Written(painter);
    ASSERT_EQ(set("salary", "Name", "Pay"), S_OK);
    const std::string after = Written(painter);
    EXPECT_NE(after.find("compute=\"pay / 12\""), after.npos);
    EXPECT_EQ(after.find("/*"), after.npos) << "an expression was given up";
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(painter), before);
}

TEST_F(PropertyRules, AFieldOfACrosstabRepeatsOnceItSpeaksOfAColumnThatDoes) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_crosstab.srz"));
    const auto repeats = [&] { return opened.control("all_sum_amount_total")->flag("crosstab.repeat"); };
    ASSERT_EQ(set("all_sum_amount_total", "Expression", "max(sum_amount_total for all)"), S_OK);
    EXPECT_FALSE(repeats());
    ASSERT_EQ(set("all_sum_amount_total", "Expression", "max(sum_amount for all)"), S_OK);
    EXPECT_TRUE(repeats());
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_FALSE(repeats());
}

TEST_F(PropertyRules, AMaskIsTheUsualOneUntilThereIsAnother) {
    const auto stored = [this](std::string_view control) {
        return opened.control(control)->value("editmask.mask");
    };
    pzvEditControls(painter, PZVSTEP_CHANGE, {opened.control("hire_date")},
                    [](PZV_SAVEDCONTROL& control) { control.set("editmask.mask", ""); });
    EXPECT_EQ(get("hire_date", "Editmask.Mask"), "mm/dd/yy");
    EXPECT_EQ(stored("hire_date"), "") << "who looks changes nothing";
    ASSERT_EQ(set("hire_date", "Editmask.Mask", "yyyy-mm-dd"), S_OK);
    ASSERT_EQ(set("hire_date", "Editmask.Mask", " "), S_OK);
    EXPECT_EQ(stored("hire_date"), "mm/dd/yy");
    EXPECT_EQ(set("hire_date", "Editmask.Mask", "None"), E_FAIL);

    ASSERT_EQ(set("emp_name", "EditStyle", "32"), S_OK);
    ASSERT_EQ(set("emp_name", "Editmask.Mask", "None"), S_OK);
    EXPECT_EQ(stored("emp_name"), "None");
}

TEST_F(PropertyRules, ALargeObjectsColumnGoesByItsTable) {
    KX_TRANSACTION db;
    ASSERT_TRUE(kxvmDbConnect(db, {.database = SampleDatabase()}));
    ASSERT_TRUE(pzvOpenFile(painter, "samples/order_entry.srz"));
    opened.app.transaction = &db;
    const auto stored = [this] {
        const int number = opened.control("blob_note")->number("id");
        return painter.object->source->object.tableColumn(number)->value("dbname");
    };
    EXPECT_EQ(get("blob_note", "blobcolumn"), "delivery_note") << "as the list offers it";
    ASSERT_EQ(set("blob_note", "blobtable", "employee"), S_OK);
    EXPECT_EQ(stored(), "employee.delivery_note");
    ASSERT_EQ(set("blob_note", "blobcolumn", "photo"), S_OK);
    EXPECT_EQ(stored(), "employee.photo");
    opened.app.transaction = nullptr;
}

TEST_F(PropertyRules, WhyThereAreNoTablesIsTold) {
    KX_TRANSACTION silent;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/order_entry.srz"));
    opened.app.transaction = &silent;
    const unsigned spoken = host::CountStatusMessages();
    const auto type = typeOf("blob_note");
    const auto table = std::ranges::find(type->variables(), "blobtable", &PZV_VARIABLE::GetName);
    EXPECT_TRUE(OfferedValues(painter, *table).empty());
    EXPECT_EQ(host::CountStatusMessages(), spoken + 1);
    opened.app.transaction = nullptr;
}

TEST_F(PropertyRules, NewspaperColumnsHaveAWidth) {
    const auto object = PZV_PROPERTYSESSION::of(painter).typeOf(PZV_DESIGN{});
    const auto give = [&](std::string_view property, std::string_view value) {
        return dynamic_cast<IMT_VariableModify&>(*object->GetVariable(property)).SetValue(value);
    };
    const auto width = [&] {
        std::string value;
        object->GetVariable("Print.Columns.Width")->GetValue(&value);
        return std::stod(value);
    };
    ASSERT_EQ(give("Print.Columns", "2"), S_OK);
    const double widest = width();
    EXPECT_GT(widest, 0);
    ASSERT_EQ(give("Print.Columns.Width", "12"), S_OK);
    EXPECT_EQ(give("Print.Columns.Width", "0"), E_FAIL);
    EXPECT_EQ(width(), widest);
    ASSERT_EQ(give("Print.Columns", "1"), S_OK);
    ASSERT_EQ(give("Print.Columns.Width", "0"), S_OK);
    EXPECT_EQ(width(), 0);
}

TEST_F(PropertyRules, RefusedValuesChangeNothing) {
    const MessageBoxAnswers told;
    const std::string before = Written(painter);
    constexpr std::tuple<const char*, const char*, const char*> kRefused[] = {
        {"salary", "Name", "emp_id"},
        {"salary", "Name", "data"},
        {"salary", "X", "wide"},
        {"salary", "X", "-1"},
        {"salary", "Width", "w5"},
        {"monthly_c", "Expression", "salary +"},
        {"monthly_c", "Expression", " "},
        {"notes_t", "Visible", "perhaps"},
        {"monthly_c", "Format", "[reed]0"},
        {"salary", "Format", "#,##0.00 [reed]\"x"},
        {"hire_date", "SpinMin", "1~2"},
        {"hire_date", "Editmask.Mask", "---"},
    };
    for (const auto& [control, property, value] : kRefused)
        EXPECT_EQ(set(control, property, value), E_FAIL) << property << " " << value;
    EXPECT_EQ(Written(painter), before);
    EXPECT_FALSE(painter.undoStack->CanUndo());
    EXPECT_TRUE(told.shown().empty()) << "of many controls there would be as many";
}

TEST_F(PropertyRules, SeveralPicturesOfAMissingFileAreOneMessage) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/order_entry.srz"));
    const auto session = PZV_PROPERTYSESSION::of(painter).shared_from_this();
    const PZV_SUBJECT picture = opened.control("p_truck")->id;
    const std::vector<const PZV_PROPERTY*> rows = pzvPropertiesOf(*session->find(picture));
    const auto file = std::ranges::find(rows, "Filename", &PZV_PROPERTY::name);
    const MessageBoxAnswers told;
    PZV_TYPE several(session, {picture, picture}, {{picture, *file}});
    EXPECT_EQ(several.variables().front().SetValue("missing.png"), S_OK);
    EXPECT_EQ(told.shown().size(), 1u);
}

TEST_F(PropertyRules, ACompositesArgumentsHaveNamesThatExpressionsKnow) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_overview.srz"));
    const auto object = PZV_PROPERTYSESSION::of(painter).typeOf(PZV_DESIGN{});
    const auto arguments = object->GetVariable("Nest_Arguments");
    const auto set = [&](const char* value) {
        return dynamic_cast<IMT_VariableModify&>(*arguments).SetValue(value);
    };
    EXPECT_EQ(set("since|date|1x|number"), E_FAIL);
    EXPECT_EQ(set("since|date|Since|number"), E_FAIL);
    EXPECT_FALSE(painter.undoStack->CanUndo());
    EXPECT_EQ(set("since|date|id|number"), S_OK);
    std::string told;
    arguments->GetValue(&told);
    EXPECT_EQ(told, "since|date|id|number");
}

TEST_F(PropertyRules, AFormatIsForOneTypeOfValue) {
    ASSERT_EQ(set("monthly_c", "Format", "#,##0"), S_OK);
    ASSERT_EQ(set("monthly_c", "Expression", "salary * 2"), S_OK);
    EXPECT_EQ(get("monthly_c", "Format"), "[General]");
}

TEST_F(PropertyRules, AFieldGrowsWithWhatItsExpressionShows) {
    const std::string before = Written(painter);
    const auto widthNow = [&] {
        const RECT rect = kxDrawGetGobPlace(painter.surface, opened.control("monthly_c")->gob).rect;
        return rect.right - rect.left;
    };
    const int usual = widthNow();
    ASSERT_EQ(set("monthly_c", "Expression", "'Salary of each month before tax: ' + string(monthly)"), S_OK);
    EXPECT_GT(widthNow(), usual);
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(painter), before);
    ASSERT_EQ(set("monthly_c", "Expression", "string(monthly, '#,##0') + ' a month'"), S_OK);
    EXPECT_EQ(widthNow(), usual);
}

TEST_F(PropertyRules, WhatAPersonArrangedStays) {
    const auto placeNow = [&] {
        return kxDrawGetGobPlace(painter.surface, opened.control("notes_t")->gob).rect;
    };
    ASSERT_EQ(set("notes_t", "Height", "0.5"), S_OK);
    const RECT tall = placeNow();
    ASSERT_EQ(set("notes_t", "Font.Weight", "700"), S_OK);
    EXPECT_EQ(placeNow(), tall);
}

TEST_F(PropertyRules, WhatNamesAGraphsDataFollowsIt) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_graph.srz"));
    const std::string before = Written(painter);
    ASSERT_EQ(set("gr_sales", "DataCategory", "country"), S_OK);
    EXPECT_EQ(get("gr_sales", "category.Label"), "Country");
    EXPECT_EQ(get("gr_sales", "Title"), "Sales by category") << "somebody's own words";
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(painter), before);

    ASSERT_EQ(set("gr_sales", "Title", "Amount by Category"), S_OK);
    ASSERT_EQ(set("gr_sales", "DataCategory", "country"), S_OK);
    EXPECT_EQ(get("gr_sales", "Title"), "Amount by Country");
    ASSERT_EQ(set("gr_sales", "DataCategory", "left(country, 2)"), S_OK);
    EXPECT_EQ(get("gr_sales", "Title"), "Amount by Country") << "an expression has no name";
}

TEST_F(PropertyRules, AGraphsFirstSeriesGetsALegend) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_graph.srz"));
    ASSERT_EQ(set("gr_sales", "DataSeriesOnOff", "0"), S_OK);
    ASSERT_EQ(set("gr_sales", "Legend", "0"), S_OK);
    ASSERT_EQ(set("gr_sales", "DataSeries", "country"), S_OK);
    EXPECT_EQ(get("gr_sales", "Legend"), "4");
    ASSERT_EQ(set("gr_sales", "Legend", "0"), S_OK);
    ASSERT_EQ(set("gr_sales", "DataSeries", "category"), S_OK);
    EXPECT_EQ(get("gr_sales", "Legend"), "0") << "nobody wants one";
}

TEST_F(PropertyRules, NothingMovesWithAnotherUnit) {
    const PZV_CONTROL& control = *opened.control("notes");
    const RECT place = kxDrawGetGobPlace(painter.surface, control.gob).rect;
    const std::string before = Written(painter);
    const auto object = PZV_PROPERTYSESSION::of(painter).typeOf(PZV_DESIGN{});
    dynamic_cast<IMT_VariableModify&>(*object->GetVariable("redoUnits")).SetValue("3");
    EXPECT_EQ(get("notes", "Width"), "16.086") << "6.333 inches";
    EXPECT_EQ(kxDrawGetGobPlace(painter.surface, control.gob).rect, place);
    ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(Written(painter), before);
}

TEST_F(PropertyRules, ABandIsAsHighAsInTheUnitsOfItsControls) {
    const HSECTION detail = painter.object->detail;
    const auto height = PZV_PROPERTYSESSION::of(painter).typeOf(detail)->GetVariable("Height");
    ASSERT_EQ(dynamic_cast<IMT_VariableModify&>(*height).SetValue("4.5"), S_OK);
    EXPECT_NEAR(kxDrawGetSectionHeight(painter.surface, detail), 4500, 10) << "thousandths of an inch";
    std::string told;
    height->GetValue(&told);
    EXPECT_EQ(told, "4.500");
}

TEST_F(PropertyRules, OnlyASolidPenIsWide) {
    ASSERT_EQ(set("photo_frame", "Pen.Width", "4"), S_OK);
    ASSERT_EQ(set("photo_frame", "Pen.Style", "2"), S_OK);
    EXPECT_EQ(get("photo_frame", "Pen.Width"), "1");
    ASSERT_EQ(set("photo_frame", "Pen.Width", "4"), S_OK);
    EXPECT_EQ(get("photo_frame", "Pen.Style"), "0");
    ASSERT_EQ(set("photo_frame", "Brush.color", "536870912"), S_OK);
    EXPECT_EQ(get("photo_frame", "Brush.hatch"), "7");
}

TEST_F(PropertyRules, ATransparentOutlineStaysSo) {
    constexpr std::pair<const char*, const char*> kChanges[] = {
        {"Pen.Color", "536870912"}, {"Pen.Style", "0"}, {"Pen.Style", "2"}, {"Pen.Width", "4"}};
    for (const auto& [property, value] : kChanges) {
        ASSERT_EQ(set("photo_frame", property, value), S_OK);
        EXPECT_EQ(get("photo_frame", "Pen.Style"), "5") << property << ' ' << value;
    }
    ASSERT_EQ(set("photo_frame", "Pen.Color", "255"), S_OK);
    ASSERT_EQ(set("photo_frame", "Pen.Style", "0"), S_OK);
    EXPECT_EQ(get("photo_frame", "Pen.Style"), "0");
}

// People choose among three; hosts set what a menu can, too.
TEST_F(PropertyRules, AGroupBoxTakesEachBorderByName) {
    for (const char* border : {"0", "1", "3", "4", "5"}) {
        EXPECT_EQ(set("person_box", "border", border), S_OK) << border;
        EXPECT_EQ(get("person_box", "border"), border);
    }
    EXPECT_EQ(set("person_box", "border", "7"), E_FAIL);
}

TEST_F(PropertyRules, EachPartOfAGraphHasAFullName) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/sales_graph.srz"));
    const std::string name = pzvControlOf(painter, painter.object->graphOnly)->name;
    constexpr std::pair<const char*, const char*> kSet[] = {{"Category.Label", "Where \"it\" is"},
                                                            {"Values.MajorDivisions", "7"},
                                                            {"values.LabelDispattr.Font.Italic", "1"},
                                                            {"Legend.Dispattr.TextColor", "255"}};
    for (const auto& [property, value] : kSet) {
        ASSERT_EQ(set(name, property, value), S_OK) << property;
        EXPECT_EQ(get(name, property), value);
    }
    // The shared row shows the axis that is chosen.
    ASSERT_EQ(set(name, "Axis", "Category"), S_OK);
    EXPECT_EQ(get(name, "Label"), "Where \"it\" is");
    EXPECT_NE(get(name, "MajorDivisions"), "7");
    for (const char* none : {"many", "0x10", "nan"})
        EXPECT_EQ(set(name, "Values.MaximumValue", none), E_FAIL) << none;
    EXPECT_EQ(set(name, "GraphType", "18"), E_FAIL);
    EXPECT_EQ(set(name, "Perspective", "101"), E_FAIL);
    ASSERT_TRUE(PZV_COMPILED(zveCompile(Written(painter))));
}

TEST_F(PropertyRules, ALabelTakesTheMeasuresOfItsStock) {
    ASSERT_TRUE(pzvOpenFile(painter, "samples/customer_labels.srz"));
    const auto object = PZV_PROPERTYSESSION::of(painter).typeOf(PZV_DESIGN{});
    const auto value = [&](std::string_view property) {
        std::string text;
        object->GetVariable(property)->GetValue(&text);
        return text;
    };
    const auto set = [&](std::string_view property, std::string_view text) {
        EXPECT_EQ(dynamic_cast<IMT_VariableModify&>(*object->GetVariable(property)).SetValue(text), S_OK);
    };
    set("redoLabel.Name", "A4, 2 x 7, 99.1 x 38.1 mm");
    EXPECT_EQ(value("Label.Width"), "9.910");
    EXPECT_EQ(value("Label.Rows"), "7");
    EXPECT_EQ(value("Print.Margin.Top"), "1.515");
    EXPECT_EQ(value("Print.Paper.Size"), "9");
    set("redoLabel.Name", "Letter, 2 x 5, 4 x 2 in");
    EXPECT_EQ(value("Label.Width"), "10.160") << "the object measures in centimetres";
    EXPECT_EQ(value("Label.Columns"), "2");
    EXPECT_EQ(value("Print.Paper.Size"), "1");
    set("Label.Height", "4.5");
    EXPECT_EQ(PZV_COMPILED(zveCompile(Written(painter)))->object.first(zve::Section::DETAIL)->value("height"),
              "4500");

    const std::string before = Written(painter);
    const MessageBoxAnswers boxes;
    set("Label.Width", "3");
    EXPECT_EQ(boxes.shown().size(), 1u) << "fields were cut";
    const int edge =
        kxDrawGetLXtoPX(painter.surface, zveGetObjectSettings(painter.object->source.get()).label.width);
    for (const auto& [id, control] : painter.controls)
        EXPECT_LE(kxDrawGetGobPlace(painter.surface, control->gob).rect.right, edge) << control->name;
    painter.undoStack->Undo();
    EXPECT_EQ(Written(painter), before);
}

TEST_F(PropertyRules, AnotherFileShowsItsOwnProperties) {
    struct Shown final : IKX_Subscriber {
        HRESULT Notify(unsigned event, WPARAM wParam, LPARAM) override {
            if (event == KXPL_OBJECT) type = *reinterpret_cast<const std::shared_ptr<IMT_TypeQuery>*>(wParam);
            return S_OK;
        }
        std::shared_ptr<IMT_TypeQuery> type;
    } shown;
    pzvPublishObjectSelection(painter);
    pzvPublisherOf(painter).Subscribe(&shown);
    ASSERT_TRUE(pzvOpenFile(painter, "samples/price_list.srz"));
    pzvPublisherOf(painter).Publish(nullptr, PZVE_STYLECHANGE, 0, 0);
    pzvPublisherOf(painter).Unsubscribe(&shown);
    ASSERT_TRUE(shown.type);
    std::string name;
    shown.type->GetVariable("Print.DocumentName")->GetValue(&name);
    EXPECT_EQ(name, "Price list");
}

TEST_F(PropertyRules, ACheckBoxHasAValueForEachState) {
    ASSERT_EQ(set("status", "Checkbox.3states", "yes"), S_OK);
    EXPECT_EQ(get("status", "Checkbox.other"), "0");
    ASSERT_EQ(set("status", "Checkbox.on", ""), S_OK);
    EXPECT_EQ(get("status", "Checkbox.on"), "0");
    EXPECT_NE(Written(painter).find("values=\"Active\t0/Active\tT/Active\t0/\""), std::string::npos);
}

TEST(EditStyles, SayOfWhatIsUnsetOnlyWhatEachObjectSays) {
    const struct {
        PZV_EDITSTYLE style;
        const char* written;
    } cases[] = {
        {{.style = kEditStyle, .focusRectangle = true},
         "edit.limit=0 edit.case=any edit.autoselect=no edit.imemode=0 "},
        {{.style = kEditStyle | zve::EDIT_REQUIRED, .name = "short", .accelerator = "s"},
         "accelerator=s edit.name=short edit.limit=0 edit.case=any edit.focusrectangle=no edit.autoselect=no "
         "edit.required=yes edit.imemode=0 "},
        {{.style = kDropDownChildStyle},
         "ddzv.name=none ddzv.displaycolumn=none ddzv.datacolumn=none ddzv.percentwidth=0 ddzv.lines=0 "
         "ddzv.limit=0 ddzv.allowedit=no ddzv.useasborder=no ddzv.case=any ddzv.imemode=0 "
         "ddzv.autoretrieve=no "},
        {{.style = kEditMaskStyle, .focusRectangle = true}, "editmask.mask= editmask.imemode=0 "},
        {{.style = kCheckBoxStyle, .values = "Paid\tY/Paid\tN/Paid\t?/"},
         "checkbox.text=Paid checkbox.on=Y checkbox.off=N checkbox.other=? checkbox.scale=no "
         "checkbox.threed=no checkbox.threestates=no "},
    };
    for (const auto& [style, expected] : cases) {
        zve::Element control(zve::Section::COLUMN);
        pzvWriteEditStyle(style, control);
        std::string written;
        for (const zve::Attribute& attribute : control.attributes)
            written += std::string(attribute.name()) + '=' + attribute.value + ' ';
        EXPECT_EQ(written, expected);
        EXPECT_EQ(pzvReadEditStyle(control, nullptr).style, style.style);
    }
}

// Older objects say its states with the column alone.
TEST_F(PropertyRules, ACheckBoxKeepsTheStatesOfItsCodeTable) {
    const std::string source =
        "release 9;\r\nzevoform(units=1)\r\ndetail(height=30 )\r\n"
        "table(column=(type=char(1) name=paid values=\"Paid\tY/Paid\tN/\" ))\r\n"
        "column(band=detail id=1 name=paid x=\"10\" y=\"2\" width=\"100\" height=\"20\" tabsequence=10 "
        "checkbox.threestates=no )\r\ndata(\"N\",)\r\n";
    for (const auto& [property, value] :
         {std::pair("Checkbox.text", "Settled"), {"Checkbox.on", "1"}, {"Checkbox.3states", "yes"}}) {
        ASSERT_TRUE(pzvOpenSource(painter, source));
        EXPECT_EQ(get("paid", "Checkbox.text") + get("paid", "Checkbox.on") + get("paid", "Checkbox.off"),
                  "PaidYN");
        const PZV_CONTROL& control = *opened.control("paid");
        EXPECT_EQ(pzvReadEditStyle(*control.source, pzvTableColumnOf(painter, control)).values,
                  "Paid\tY/Paid\tN/");
        ASSERT_EQ(set("paid", property, value), S_OK);
        EXPECT_EQ(get("paid", property), value);
        EXPECT_EQ(get("paid", "Checkbox.off"), "N");
        EXPECT_NE(Written(painter).find("\tN/"), std::string::npos) << property;
        ASSERT_EQ(painter.undoStack->Undo(), S_OK);
        EXPECT_NE(Written(painter).find("checkbox.threestates=no )"), std::string::npos) << "as it was";
    }
}

// As the lists of the view have them; the engine writes small letters and numbers.
TEST_F(PropertyRules, WordsAreToldAsTheyAreOffered) {
    constexpr std::tuple<const char*, const char*, const char*> kWords[] = {
        {"Slideup", "AllAbove", "allabove"},
        {"Slideup", "DirectlyAbove", "directlyabove"},
        {"Slideup", "No", "no"},
        {"Font.Pitch", "Fixed!", "1"},
        {"Font.Pitch", "Variable!", "2"},
        {"Font.Pitch", "Default!", "0"},
        {"Font.Family", "Roman!", "1"},
        {"Font.Family", "Swiss!", "2"},
        {"Font.Family", "Modern!", "3"},
        {"Font.Family", "Script!", "4"},
        {"Font.Family", "Decorative!", "5"},
        {"Font.Family", "AnyFont!", "0"},
        {"Font.CharSet", "greekcharset!", "161"},
        {"Font.CharSet", "ansi!", "0"},
    };
    for (const auto& [property, word, kept] : kWords) {
        ASSERT_EQ(set("title_t", property, word), S_OK) << word;
        EXPECT_EQ(get("title_t", property), word);
        EXPECT_EQ(opened.control("title_t")->value(zve::findProperty(property)), kept) << word;
    }
}

}  // namespace
