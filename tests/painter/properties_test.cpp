// Each property of each kind of control can be changed, undone, written and read again, and a running preview
// follows.
#include <algorithm>
#include <set>

#include "engine/access/property_values.h"
#include "engine/iterator/edit_style.h"
#include "engine/property/letter_case.h"
#include "engine/source/writer.h"
#include "painter/editing/table_columns.h"
#include "propmodel/follow.h"
#include "propmodel/session.h"
#include "tests/objects.h"
#include "tests/painter/offered_values.h"
#include "tests/painter/opened_object.h"
#include "tests/painter/program.h"
#include "win32/testing_dialogs.h"

namespace {

struct Preview final : IKX_Subscriber {
    explicit Preview(PZV_PAINTER& shown) : painter(shown) { pzvPublisherOf(painter).Subscribe(this); }
    ~Preview() override { pzvPublisherOf(painter).Unsubscribe(this); }
    HRESULT Notify(unsigned event, WPARAM wParam, LPARAM) override {
        if (event != PZVE_HOSTCHANGE) return S_OK;
        refused += zveModify(object.get(), reinterpret_cast<const char*>(wParam));
        isTold = true;
        return S_OK;
    }
    void start() {
        object = pzvWrittenObject(painter);
        refused.clear();
        isTold = false;
    }

    PZV_PAINTER& painter;
    PZV_COMPILED object;
    std::string refused;
    bool isTold = false;
};

std::string FieldOf(const std::string& descriptor, std::string_view key) {
    const std::string fields = "\t" + descriptor + "\t";
    const std::size_t begin = fields.find("\t" + std::string(key) + "=");
    if (begin == fields.npos) return {};
    const std::size_t value = begin + key.size() + 2;
    return fields.substr(value, fields.find('\t', value) - value);
}

std::string LastOther(const std::string& values, const std::string& present) {
    const std::string last = values.substr(values.rfind('|') + 1);
    return last == present ? values.substr(0, values.find('|')) : last;
}

// Another value than the row has, as a person would give it; nothing for what can't be changed by hand.
std::optional<std::string> OtherValue(const PZV_VARIABLE& variable, const PZV_CONTROL* control,
                                      const std::string& present) {
    const std::string_view name = variable.row()->name;
    const std::string descriptor = *variable.QueryProperty("kx_format");
    const std::string style = FieldOf(descriptor, "Style");
    if (name == "Edit.IMEMode") return "3";
    if (name == "Editmask.SpinRange")
        return control->value("editmask.mask").find("yy") == std::string_view::npos
                   ? "3~~7"
                   : "2007-07-07~~2008-08-08";
    if (descriptor == "none" || FieldOf(descriptor, "ReadOnly") == "true" || style == "StaticText" ||
        style == "Command" || name == "Edit.Name" || name == "EditStyle" || name == "Export" ||
        name == "Axis" || name == "TextObject")
        return std::nullopt;
    if (name == "Name") return "r\xC3\xB6tlich";
    if (name == "Print.Paper.Size") return "9";
    // A report that the libraries have takes only values of the argument's type.
    if (name == "Nest_Arguments" && !present.empty())
        return present.substr(0, present.rfind('|') + 1) + (present.find("|Number|") == present.npos
                                                                ? "'\xC3\xBC~|' + \"~~\""
                                                                : "len('\xC3\xBC~|' + \"~~\")");
    if (name == "Nest_Arguments") return "a|string|b|date";
    if (name == "HTML.LinkArgs" || name == "HTMLGEN.SelfLinkArgs") return "a='\"~~\"'";
    if (name == "Expression") return "'\xC3\xBC' + \"~~\"";
    for (const std::string_view expression :
         {"Clientname", "DataCategory", "DataValues", "DataSeries", "Dispattr.DisplayExpression"})
        if (name == expression) return "'\xC3\xBC' + \"~~\"";
    if (name == "SpinMin" || name == "SpinMax")
        return control->value("editmask.mask").find("yy") == std::string_view::npos ? "7" : "2007-07-07";
    if (name == "Accelerator") return "x";
    if (name == "Editmask.Mask")
        return present.find("yy") != present.npos  ? "dd/mm/yy"
               : present.find('#') != present.npos ? "##"
                                                   : "!!";
    if (name == "Values") return "\xC3\xA4 \"~\"\t1/b\t2/";
    if (style == "Font" && FieldOf(descriptor, "FontProperty") == "fontcharset") return "russiancharset!";
    if (style == "Font" && FieldOf(descriptor, "FontProperty") == "fontpitch") return "fixed!";
    if (style == "Font" && FieldOf(descriptor, "FontProperty") == "fontfamily") return "script!";
    if (FieldOf(descriptor, "Datatype") == "boolean") return present == "1" ? "0" : "1";
    if (const std::string yes = FieldOf(descriptor, "true"); !yes.empty())
        return present == yes ? FieldOf(descriptor, "false") : yes;
    if (const std::string values = FieldOf(descriptor, "Values"); !values.empty() && style != "File")
        return LastOther(values, present);
    if (present == "true" || present == "yes") return present == "true" ? "false" : "no";
    if (present == "false" || present == "no") return present == "false" ? "true" : "yes";
    const std::string type = FieldOf(descriptor, "DataType") + FieldOf(descriptor, "Datatype");
    if (type == "Long" || type == "Decimal") return present.find('.') == present.npos ? "20" : "2.000";
    if (type == "long" || type == "integer" || style == "Number") return present == "3" ? "4" : "3";
    return "it's \"b\" ~ \xC3\xBC";
}

std::string Told(PZV_VARIABLE& variable) {
    std::string value;
    EXPECT_EQ(variable.GetValue(&value), S_OK);
    return value;
}

// Every attribute that the one has, in the other.
void ExpectSame(const zve::Element& a, const zve::Element& b, const char* what) {
    for (const zve::Attribute& attribute : a.attributes) {
        const zve::PropertyRow* row = zve::propertyRow(attribute.property, a.section);
        if (!row) continue;
        const auto same = std::ranges::find_if(b.attributes, [&](const zve::Attribute& other) {
            return other.property == attribute.property && other.index == attribute.index;
        });
        const bool isSaid = same != b.attributes.end();
        EXPECT_EQ(zve::toldValue(*row, isSaid ? same->value : b.value(attribute.property)),
                  zve::toldValue(*row, attribute.value))
            << what << " " << attribute.name();
        EXPECT_EQ(isSaid ? same->expression : "", attribute.expression) << what << " " << attribute.name();
    }
}

class Properties : public testing::TestWithParam<std::string> {
  protected:
    const MessageBoxAnswers boxes;  // some values are asked about
    Properties() { EXPECT_TRUE(pzvOpenFile(painter, GetParam())) << zveLastError().text; }

    void expectEverywhere() const {
        const PZV_COMPILED design = pzvWrittenObject(painter);
        const PZV_COMPILED read(zveCompile(zve::writeObject(design->object)));
        ASSERT_TRUE(read) << zveLastError().text;
        EXPECT_EQ(preview.refused, "");
        for (std::size_t i = 0; i < design->object.elements.size(); ++i) {
            const zve::Element& element = design->object.elements[i];
            ExpectSame(element, read->object.elements.at(i), "written");
            // Another column's name makes a new preview.
            if (preview.isTold) ExpectSame(element, preview.object->object.elements.at(i), "preview");
        }
    }

    void changeValue(PZV_VARIABLE& variable) {
        const std::string before = Told(variable), source = Written(painter);
        const auto item = PZV_PROPERTYSESSION::of(painter).find(variable.row().subject);
        const std::optional<std::string> value = OtherValue(variable, item->control, before);
        const auto enabled = variable.row()->more.enabled;
        if (!value || (enabled && !enabled(*item))) return;
        preview.start();
        ASSERT_EQ(variable.SetValue(*value), S_OK) << *value;
        const std::string after = Told(variable);
        EXPECT_TRUE(zve::sameName(after, *value)) << after << " and not " << *value;
        expectEverywhere();
        ASSERT_EQ(painter.undoStack->Undo(), S_OK);
        EXPECT_EQ(Told(variable), before);
        EXPECT_EQ(Written(painter), source);
        EXPECT_FALSE(painter.undoStack->CanUndo()) << "more than one step";
        ASSERT_EQ(painter.undoStack->Redo(), S_OK);
        EXPECT_EQ(Told(variable), after);
        painter.undoStack->Undo();
        painter.undoStack->Clear();
    }

    void changeExpression(PZV_VARIABLE& variable) {
        if (FieldOf(*variable.QueryProperty("kx_format"), "Expression") != "true") return;
        const std::string source = Written(painter);
        const std::string expression = "if(1 = 1, '\xC3\xBC~~', \"b\")";
        preview.start();
        EXPECT_EQ(variable.SetExpression("if("), E_FAIL);
        EXPECT_EQ(Written(painter), source) << "refused, and changed all the same";
        ASSERT_EQ(variable.SetExpression(expression), S_OK);
        std::string told;
        EXPECT_EQ(variable.GetExpression(&told), S_OK);
        EXPECT_EQ(told, expression);
        expectEverywhere();
        ASSERT_EQ(painter.undoStack->Undo(), S_OK);
        EXPECT_EQ(Written(painter), source);
        painter.undoStack->Clear();
    }

    OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    Preview preview{painter};
};

// One control of each kind and edit style, each band, and the whole.
std::vector<PZV_SUBJECT> Subjects(const PZV_PAINTER& painter) {
    std::vector<PZV_SUBJECT> subjects;
    if (painter.style() == PZV_STYLE::RICHTEXT) return subjects;
    subjects.emplace_back(PZV_DESIGN{});
    std::set<std::pair<PZV_KIND, std::uint32_t>> seen;
    for (const auto& [id, control] : painter.controls)
        if (seen.emplace(control->kind, zve::editStyleOf(*control->source)).second) subjects.emplace_back(id);
    if (painter.object->graphOnly || painter.object->oleOnly) return subjects;
    for (HSECTION band = kxDrawGetSectionFirst(painter.surface); band;
         band = kxDrawGetSectionNext(painter.surface, band))
        subjects.emplace_back(band);
    return subjects;
}

TEST_P(Properties, KeepWhatTheyAreGiven) {
    for (const PZV_SUBJECT& subject : Subjects(painter)) {
        const auto type = PZV_PROPERTYSESSION::of(painter).typeOf(subject);
        for (PZV_VARIABLE& variable : type->variables()) {
            SCOPED_TRACE(type->GetName() + "." + variable.GetName());
            EXPECT_EQ(variable.GetType(), type);
            changeValue(variable);
            changeExpression(variable);
        }
    }
}

TEST(Columns, TellARunningPreviewWhatTheyTake) {
    const OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/employee_list.srz"));
    pzvSelectObjectProperties(painter);
    Preview preview{painter};
    struct Change {
        zve::PropertyId property;
        std::string value;
        bool isTold;
    };
    const Change changes[] = {{"initial", "it's \"b\" ~", true},
                              {"validation", "len(gettext()) > 1", true},
                              {"validationmsg", "'Type \"more\"~~'", true},
                              {"criteria.dialog", "yes", true},
                              {"criteria.dialog", "", true},
                              {"initial", "", true},
                              {"dbname", "employee.other", false}};
    for (const auto& [property, value, isTold] : changes) {
        SCOPED_TRACE(std::string(zve::nameOf(property)) + " " + value);
        preview.start();
        pzvSetTableColumn(painter, 2, property, value);
        EXPECT_EQ(preview.isTold, isTold);
        EXPECT_EQ(preview.refused, "");
        const auto valueIn = [&](const ZVE_OBJECT& object) {
            return object.object.tableColumn(2)->value(property);
        };
        EXPECT_EQ(valueIn(*preview.object) == valueIn(*painter.object->source), isTold);
    }
}

// With the program's libraries, from which some of them come.
class Lists : public ProgramTest, public testing::WithParamInterface<std::string> {
  protected:
    Lists() { EXPECT_TRUE(pzvOpenFile(painter, GetParam())); }
    struct Step {
        std::string row, value;
        auto operator<=>(const Step&) const = default;
    };
    using Steps = std::vector<Step>;

    // Many rows show, or aren't greyed, only when others have certain values; those lead there.
    std::shared_ptr<PZV_TYPE> reach(const PZV_SUBJECT& subject, const Steps& steps) {
        PZV_PROPERTYSESSION& session = PZV_PROPERTYSESSION::of(painter);
        while (painter.undoStack->CanUndo()) painter.undoStack->Undo();
        session.find(subject)->chosen = {};
        for (const auto& [row, value] : steps) {
            const auto type = session.typeOf(subject);
            PZV_VARIABLE& variable = *std::ranges::find(type->variables(), row, &PZV_VARIABLE::GetName);
            EXPECT_EQ(variable.SetValue(value), S_OK) << type->GetName() << "." << row << " " << value;
            const std::string told = Told(variable);
            EXPECT_TRUE(zve::sameName(told, value)) << row << " " << value << " is " << told;
        }
        return session.typeOf(subject);
    }
    // A graph's axes share their rows, and so do its texts; and another graph has others of each.
    std::string fullName(const PZV_VARIABLE& variable) {
        const PZV_ITEM item = *PZV_PROPERTYSESSION::of(painter).find(variable.row().subject);
        const std::string name = variable.GetName();
        if (variable.row()->more.part == PZV_GRAPHPART::AXIS) return item.chosen.axis + name;
        if (variable.row()->more.part == PZV_GRAPHPART::TEXT)
            return std::to_string(item.chosen.graphText) + name;
        if (name != "Axis" && name != "TextObject") return name;
        return std::string(item.control->value("graphtype")).append(item.control->value("values")) + name;
    }
    // Each value once, as soon as it is offered.
    void takeAll(const PZV_SUBJECT& subject, const Steps& steps, std::set<Step>& taken) {
        const auto type = reach(subject, steps);
        Steps offered;
        for (const PZV_VARIABLE& variable : type->variables())
            for (const std::string& value : OfferedValues(painter, variable))
                if (taken.insert({fullName(variable), value}).second)
                    offered.push_back({variable.GetName(), value});
        for (const Step& step : offered) {
            Steps further = steps;
            further.push_back(step);
            takeAll(subject, further, taken);
        }
    }

    const MessageBoxAnswers boxes;
    const OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
};

TEST_P(Lists, AreTakenWhole) {
    for (const PZV_SUBJECT& subject : Subjects(painter)) {
        std::set<Step> taken;
        takeAll(subject, {}, taken);
    }
}

// What is written must draw the same lines again.
TEST(Layers, TakeAFieldOutOfItsColumnOfTheGrid) {
    const OpenedObject opened;
    PZV_PAINTER& painter = *opened.painter;
    ASSERT_TRUE(pzvOpenFile(painter, "samples/department_grid.srz"));
    const auto lines = [](const PZV_PAINTER& shown) {
        std::vector<int> places;
        for (const KXDRAW_COLUMNPLACE& column : kxDrawGetColumns(shown.surface))
            places.push_back(column.separator);
        return places;
    };
    const std::vector<int> before = lines(painter);
    const auto type = PZV_PROPERTYSESSION::of(painter).typeOf(opened.control("dept_name")->id);
    const auto layer = std::ranges::find(type->variables(), "Layer", &PZV_VARIABLE::GetName);
    ASSERT_EQ(layer->SetValue("2"), S_OK);
    const OpenedObject again;
    ASSERT_TRUE(pzvOpenSource(*again.painter, Written(painter)));
    EXPECT_EQ(lines(painter), lines(*again.painter));
    EXPECT_EQ(lines(painter).size(), before.size() - 1);

    ASSERT_EQ(layer->SetValue("0"), S_OK);
    EXPECT_EQ(lines(painter), before);
    for (int step = 0; step < 2; ++step) ASSERT_EQ(painter.undoStack->Undo(), S_OK);
    EXPECT_EQ(lines(painter), before);
    EXPECT_FALSE(painter.undoStack->CanUndo());
}

INSTANTIATE_TEST_SUITE_P(Samples, Properties, testing::ValuesIn(SampleFiles()), NameOfObjectFile);
INSTANTIATE_TEST_SUITE_P(Objects, Lists, testing::ValuesIn(ObjectFiles()), NameOfObjectFile);

}  // namespace
