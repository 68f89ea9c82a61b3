// Every attribute that an object's source can state must reach the painter: what doesn't can't be saved
// again. Two objects that differ in one attribute only must differ in the painter too.
#include <algorithm>
#include <set>
#include <sstream>

#include "engine/property/table.h"
#include "surface/objects.h"
#include "tests/painter/opened_object.h"

namespace {

using zve::Section;
using zve::ValueKind;

// "@" stands for the attribute.
struct Home {
    Section section;
    std::string source;
};

std::string Form(const std::string& content) {
    return "zevoform(units=1 )header(height=9 )detail(height=90 )table(column=(type=long name=a "
           "dbname=\"t.a\" "
           ")column=(type=long name=b dbname=\"t.b\" ) unbound=\"yes\")" +
           content;
}

std::vector<Home> Homes() {
    std::vector<Home> homes = {
        {Section::OBJECT,
         "zevoform(print.printername=\"p\" @ )detail(height=9 )"
         "table(unbound=\"yes\")crosstab(band=detail crosstabonly=yes )"},
        {Section::HEADER, "zevoform()header(height=9 @ )detail(height=9 )table(unbound=\"yes\")"},
        {Section::DETAIL, "zevoform()detail(height=9 @ )table(unbound=\"yes\")"},
        {Section::SUMMARY, "zevoform()detail(height=9 )summary(height=9 @ )table(unbound=\"yes\")"},
        {Section::FOOTER, "zevoform()detail(height=9 )footer(height=9 @ )table(unbound=\"yes\")"},
        {Section::GROUP, "zevoform()detail(height=9 )table(unbound=\"yes\")group(level=1 @ )"},
        {Section::TABLE, "zevoform()detail(height=9 )table(column=(type=long name=a dbname=\"a\" ) @ )"},
        {Section::TABLE_COLUMN, "zevoform()detail(height=9 )table(column=(type=long @ ) unbound=\"yes\")"},
        {Section::CROSSTAB, Form("crosstab(band=detail crosstabonly=yes @ )")},
        {Section::SPARSE, Form("sparse(@ )")},
        {Section::HTMLTABLE, Form("htmltable(@ )")},
        {Section::HTMLGEN, Form("htmlgen(@ )")},
        {Section::EXPORT_XML, Form("export.xml(@ )")},
        {Section::IMPORT_XML, Form("import.xml(@ )")},
        {Section::EXPORT_PDF, Form("export.pdf(@ )")},
    };
    for (int section = 0; section < static_cast<int>(zve::SECTION_COUNT); ++section)
        if (const auto control = static_cast<Section>(section); zve::isControl(control))
            homes.push_back(
                {control, Form(std::string(zve::keywordOf(control)) +
                               "(band=detail id=1 name=c x=\"5\" y=\"5\" width=\"50\" "
                               "height=\"20\" x1=\"5\" x2=\"40\" y1=\"5\" y2=\"20\" graphtype=\"17\" "
                               "pie.dispattr.textcolor=\"9\" background.color=\"9\" @ )")});
    return homes;
}

bool IsBand(Section section) {
    return section >= Section::HEADER && section <= Section::FOOTER;
}

bool IsOfRichText(Section section, std::string_view name) {
    const std::set<std::string_view> ofFields = {"width.autosize", "lineremove", "multiline"};
    return name.starts_with("richtext.") || ofFields.contains(name) || (IsBand(section) && name == "text");
}

// What the engine takes there although nothing comes of it, and what only says where something else belongs.
bool MeansNothing(Section section, std::string_view name) {
    const bool hasSize = section == Section::GRAPH || section == Section::OLE;
    return (name == "sizetodisplay" && !hasSize) || (section == Section::SUMMARY && name == "text") ||
           (section == Section::CROSSTAB && name == "band") ||
           (section == Section::GROUP && name == "level") || name.ends_with(".method.type") ||
           name.starts_with("dispattr.") || name == "values.sort";
}

// Texts that every kind of value can tell apart, at least two of them.
std::vector<std::string> ValuesOf(const zve::PropertyRow& row) {
    std::vector<std::string> values;
    switch (row.kind) {
        case ValueKind::SWITCH:
        case ValueKind::TOGGLE:
            values = {"\"0\"", "\"1\""};
            break;
        case ValueKind::FLAG:
            values = {"no", "yes"};
            break;
        case ValueKind::LIST:
            values = {"(\"1\")", "(\"2\")"};
            break;
        default:
            values = {"\"1\"", "\"2\"", "\"4\"", "\"2024-01-31\""};
    }
    if (row.name == "type" && row.kind == ValueKind::WORD) return {"long", "date"};
    if (row.name == "band") return {"header", "detail"};
    if (row.name == "data.storage") return {"disk", "memory"};
    switch (row.choices) {
        case zve::Choices::CASE:
            return {"upper", "lower"};
        case zve::Choices::SLIDE_UP:
            return {"allabove", "directlyabove"};
        case zve::Choices::LABEL_SHAPE:
            return {"oval", "rectangle"};
        case zve::Choices::ARGUMENTS:
            return {"((\"x\", number))", "((\"x\", string))"};
        default:
            return values;
    }
}

// All that the painter and its surface know of the object.
class State {
  public:
    explicit State(const PZV_PAINTER& painter) : surface_(painter.surface) {
        std::vector<const PZV_CONTROL*> controls;
        for (const auto& [id, control] : painter.controls) controls.push_back(control.get());
        std::ranges::sort(controls, {}, &PZV_CONTROL::id);
        for (const PZV_CONTROL* control : controls) addControl(*control);
        const PZV_OBJECTDEF& object = *painter.object;
        table_ = object.table;
        print_ = object.print;
        label_ = object.label;
        html_ = object.html;
        exports_ = object.exports;
        imports_ = object.imports;
        crosstab_ = object.crosstab;
        richText_ = object.richText;
        add(static_cast<int>(object.style), object.units, object.timerInterval, object.rowsPerDetail,
            object.rowResize, object.gridLines, object.hideGrayLine, object.selectedMouse,
            object.gridColumnMove, object.pointer.value.value_or(""), object.pointer.expression,
            object.colorExpression, object.oleClientClass, object.oleClientName, object.detailAutosizes,
            object.suppressedNames, kxDrawGetBkColor(surface_));
        for (const PZV_GROUP& group : object.groups) {
            for (const std::string& by : group.by) add(by);
            for (const ZVE_SORTKEY& key : group.sort) add(key.expression, key.descending);
            add(group.newPage, group.resetPageCount);
        }
        for (HSECTION band = kxDrawGetSectionFirst(surface_); band;
             band = kxDrawGetSectionNext(surface_, band)) {
            const auto& attributes = *static_cast<PZV_BANDATTRS*>(kxDrawSectionGetUserdata(surface_, band));
            add(kxDrawGetSectionHeight(surface_, band), kxDrawGetSectionColor(surface_, band),
                kxDrawGetSectionPointer(surface_, band), attributes.colorExpression,
                attributes.pointerExpression);
        }
    }
    bool operator==(const State&) const = default;

  private:
    template <class... Values>
    void add(const Values&... values) {
        std::ostringstream text;
        ((text << values << '|'), ...);
        seen_ += text.str();
    }
    void addControl(const PZV_CONTROL& control) {
        records_.push_back(control);
        records_.back().gob = nullptr;
        records_.back().id = 0;
        if (const ZVE_GRAPH* graph = kxDrawGraphGetHandle(surface_, control.gob)) graphs_.push_back(*graph);
        addGob(control.gob);
        for (HGOB part = kxDrawGetGroupFirst(surface_, control.gob); part;
             part = kxDrawGetGroupNext(surface_, part))
            addGob(part);
    }
    void addGob(HGOB gob) {
        RECT rect;
        kxDrawGetGobRect(surface_, gob, &rect);
        KXDRAW_FONTINFO font;
        kxDrawGetFont(surface_, kxDrawGetTextFont(surface_, gob), &font);
        KXDRAW_BKINFO background;
        kxDrawGetBk(surface_, kxDrawGetGobBk(surface_, gob), &background);
        KXDRAW_PENINFO pen;
        kxDrawGetPen(surface_, kxDrawGetGobPen(surface_, gob), &pen);
        KXDRAW_BRUSHINFO brush;
        kxDrawGetBrush(surface_, kxDrawGetGobBrush(surface_, gob), &brush);
        int corners[4] = {};
        kxDrawGetGobRoundRect(surface_, gob, corners);
        add(rect.left, rect.top, rect.right, rect.bottom, font.height, font.width, font.weight,
            int{font.italic}, int{font.underline}, int{font.strikeOut}, int{font.charSet}, font.pitch,
            font.family, font.face, background.mode, background.color, pen.style, pen.width, pen.color,
            brush.color, brush.style, corners[0], corners[1], corners[2], corners[3],
            kxDrawGetText(surface_, gob), kxDrawGetTextColor(surface_, gob),
            kxDrawGetTextAlign(surface_, gob), kxDrawGetTextAccent(surface_, gob),
            kxDrawGetBitmapInvert(surface_, gob), kxDrawGetButtonAction(surface_, gob),
            kxDrawGetButtonHTextAlign(surface_, gob), kxDrawGetButtonVTextAlign(surface_, gob),
            kxDrawGetButtonPictureFile(surface_, gob),
            kxDrawGetSectionText(surface_, kxDrawGetSection(surface_, gob)));
    }

    HWND surface_;
    std::vector<PZV_CONTROL> records_;
    std::vector<ZVE_GRAPH> graphs_;
    PZV_TABLEDEF table_;
    ZVE_PRINTSETTINGS print_;
    ZVE_LABELSETTINGS label_;
    PZV_HTMLSETTINGS html_;
    PZV_EXPORTSETTINGS exports_;
    PZV_IMPORTSETTINGS imports_;
    std::optional<PZV_CROSSTAB> crosstab_;
    std::optional<PZV_RICHTEXT> richText_;
    std::string seen_;
};

class Completeness : public testing::Test {
  protected:
    State stateWith(std::string source, const std::string& attribute) {
        source.replace(source.find('@'), 1, attribute);
        EXPECT_TRUE(pzvOpenSource(*opened.painter, "release 9;" + source)) << source << zveLastError().text;
        return State(*opened.painter);
    }
    bool tellsApart(const std::string& source, std::string_view name,
                    const std::vector<std::string>& values) {
        const std::string attribute = std::string(name) + "=";
        const State first = stateWith(source, attribute + values[0]);
        return std::any_of(values.begin() + 1, values.end(), [&](const std::string& value) {
            return !(stateWith(source, attribute + value) == first);
        });
    }
    OpenedObject opened;
};

TEST_F(Completeness, NoAttributeIsLost) {
    for (const Home& home : Homes())
        for (const zve::PropertyRow& row : zve::detail::ROWS) {
            if (!(row.homes & zve::in(home.section)) || MeansNothing(home.section, row.name)) continue;
            std::string source = home.source;
            if (IsOfRichText(home.section, row.name)) source.insert(source.find('(') + 1, "processing=7 ");
            SCOPED_TRACE(std::string(zve::keywordOf(home.section)) + "." + std::string(row.name));
            EXPECT_FALSE(tellsApart(source, row.name, {ValuesOf(row)[0], ValuesOf(row)[0]}));
            EXPECT_TRUE(tellsApart(source, row.name, ValuesOf(row))) << "the value is lost";
            const bool isFixed = IsBand(home.section) && (row.name == "height" || row.name == "text");
            if (row.takesExpression && !isFixed) {
                EXPECT_TRUE(tellsApart(source, row.name, {"\"1~t1\"", "\"1~t2\""}))
                    << "the expression is lost";
            }
        }
}

TEST_F(Completeness, UnsetAttributesAreWhatTheEngineTakesThemFor) {
    const std::pair<const char*, const char*> cases[] = {
        {"text(band=detail text=\"a\" @ )", "background.color=\"536870912\""},
        {"text(band=detail text=\"a\" @ )", "font.weight=\"400\""},
        {"ellipse(band=detail @ )", "background.color=\"536870912\""},
        {"graph(band=detail @ )", "graphtype=\"7\""},
        {"graph(band=detail @ )", "title.dispattr.font.weight=\"400\""},
    };
    for (const auto& [control, usual] : cases)
        EXPECT_TRUE(stateWith(Form(control), "") == stateWith(Form(control), usual)) << control << usual;
}

using Expressions = std::vector<std::pair<std::string, std::string>>;

Expressions ExpressionsOf(const PZV_TEXTLOOK& look) {
    return {{"border", look.border},
            {"color", look.color},
            {"background.color", look.backgroundColor},
            {"font.height", look.font.height},
            {"font.width", look.font.width},
            {"font.weight", look.font.weight},
            {"font.italic", look.font.italic},
            {"font.underline", look.font.underline},
            {"font.strikethrough", look.font.strikethrough},
            {"font.escapement", look.font.escapement.expression}};
}
Expressions ExpressionsOf(const PZV_HTMLPART& html) {
    return {{"html.link", html.link.expression},
            {"html.linktarget", html.linkTarget.expression},
            {"html.appendedhtml", html.appendedHtml.expression},
            {"html.valueishtml", html.valueIsHtml.expression}};
}

// By the attributes' names.
Expressions ExpressionsOf(PZV_CONTROL& control) {
    const bool isLine = control.kind == PZV_KIND::LINE;
    Expressions all = {{isLine ? "x1" : "x", control.x},         {isLine ? "y1" : "y", control.y},
                       {isLine ? "x2" : "width", control.width}, {isLine ? "y2" : "height", control.height},
                       {"visible", control.visible.expression},  {"pointer", control.pointer.expression}};
    const auto add = [&all](const Expressions& more) { all.insert(all.end(), more.begin(), more.end()); };
    if (const auto* text = control.is<PZV_TEXTPART>()) {
        add(ExpressionsOf(text->look));
        add(ExpressionsOf(text->html));
        add({{"text", text->look.text}, {"alignment", text->look.alignment}});
    } else if (const auto* column = control.is<PZV_COLUMNPART>()) {
        add(ExpressionsOf(column->look));
        add(ExpressionsOf(column->html));
        add({{"format", column->format.expression}, {"protect", column->protect->expression}});
    } else if (const auto* button = control.is<PZV_BUTTONPART>()) {
        add(ExpressionsOf(button->look));
        add({{"action", button->action},
             {"vtextalign", button->verticalAlignment},
             {"htextalign", button->horizontalAlignment},
             {"filename", button->picture}});
    } else if (const auto* shape = control.is<PZV_SHAPEPART>()) {
        add({{"pen.color", shape->penColor},
             {"pen.width", shape->penWidth},
             {"pen.style", shape->penStyle},
             {"background.color", shape->backgroundColor}});
        if (!isLine) add({{"brush.color", shape->brushColor}, {"brush.hatch", shape->brushHatch}});
    }
    return all;
}

TEST_F(Completeness, EachExpressionIsKeptInItsOwnPlace) {
    for (const Section section :
         {Section::TEXT, Section::COLUMN, Section::BUTTON, Section::RECTANGLE, Section::LINE}) {
        const std::string keyword(zve::keywordOf(section));
        SCOPED_TRACE(keyword);
        std::string control = keyword + "(band=detail id=1 name=c ";
        int number = 0;
        for (const zve::PropertyRow& row : zve::detail::ROWS)
            if (row.homes & zve::in(section) && row.takesExpression)
                control += std::string(row.name) + "=\"1~t" + std::to_string(++number) + "\" ";
        const std::string source = "release 9;" + Form(control + ")");
        ASSERT_TRUE(pzvOpenSource(*opened.painter, source)) << zveLastError().text;
        const PZV_COMPILED object(zveCompile(source));
        for (const auto& [attribute, expression] : ExpressionsOf(*opened.control("c")))
            EXPECT_TRUE(zveDescribe(object.get(), "c." + attribute).ends_with("\t" + expression + "\""))
                << attribute;
    }
}

}  // namespace
