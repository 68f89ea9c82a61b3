#include "newobject/draft.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/access/property_values.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"
#include "engine/property/table.h"
#include "engine/source/writer.h"
#include "engine/source/written_order.h"
#include "win32/text_marks.h"

namespace newobject {
namespace {

using zve::Element;
using zve::Section;

// Pixels of 96 to the inch in each of the units.
constexpr double kAcross[] = {32 / 7.0, 1, 1000 / 96.0, 2540 / 96.0};
constexpr double kDown[] = {4, 1, 1000 / 96.0, 2540 / 96.0};

std::string Rounded(double measure) {
    return std::to_string(std::lround(measure));
}

void SetMissing(Element& element, zve::PropertyId property, std::string value) {
    if (!element.has(property)) element.set(property, std::move(value));
}

// Every text needs a font, a colour and a background, also where the style text is silent.
Element LookOf(const std::vector<Element>& style, Section section) {
    const auto asked = std::ranges::find(style, section, &Element::section);
    Element look = asked == style.end() ? Element(section) : *asked;
    if (look.value("font.face").empty()) look.set("font.face", "Arial");
    if (look.number("font.height") == 0) look.set("font.height", "-9");
    SetMissing(look, "font.weight", "400");
    SetMissing(look, "font.family", "2");
    SetMissing(look, "font.pitch", "2");
    SetMissing(look, "font.charset", "0");
    SetMissing(look, "border", "0");
    SetMissing(look, "color", "33554432");
    SetMissing(look, "background.mode", "1");
    SetMissing(look, "background.color", std::string(kTransparent));
    return look;
}

Element Bold(Element look) {
    look.set("font.weight", kBold);
    return look;
}

std::string CodeOf(Align align) {
    return std::to_string(static_cast<int>(align));
}

// A style text says its keys as it likes.
void PutInOrder(Element& element) {
    for (const zve::Attribute& given : std::exchange(element.attributes, {})) {
        if (!given.property.known()) {
            element.attributes.push_back(given);
            continue;
        }
        const zve::PropertyRow* row = zve::propertyRow(given.property, element.section);
        const auto stored = row ? zve::storedValue(*row, given.value) : std::nullopt;
        element.set(given.property, stored.value_or(given.value), given.expression);
    }
}

// What the headers of some presentation styles always say.
struct OfStyle {
    zve::Processing processing;
    zve::PropertyId property;
    const char* usual;
};
constexpr OfStyle kOfStyles[] = {
    {zve::Processing::Grid, "grid.lines", "0"},
    {zve::Processing::Crosstab, "grid.lines", "0"},
    {zve::Processing::Label, "label.rows.spacing", "0"},
    {zve::Processing::Label, "label.columns.spacing", "0"},
    {zve::Processing::Label, "label.topdown", "no"},
    {zve::Processing::Label, "label.sheet", "no"},
    {zve::Processing::Label, "label.shape", "rectangle"},
};

// As each saved object says it: other programs read these files, too.
void SayWhatIsUsual(zve::Object& object) {
    for (const Section section : {Section::HTMLTABLE, Section::HTMLGEN, Section::IMPORT_XML})
        object.need(section);
    for (Element& element : object.elements) {
        if (element.children.empty()) PutInOrder(element);
        zve::addUsualAttributes(element);
        std::ranges::for_each(element.children, zve::addUsualAttributes);
    }
    for (const auto& [processing, property, usual] : kOfStyles)
        if (zve::processingOf(object) == processing)
            SetMissing(object.need(Section::OBJECT), property, usual);
}

void SayWhatIsUsualInRichText(zve::Object& object) {
    for (const Section section : {Section::HTMLTABLE, Section::IMPORT_XML}) object.need(section);
    for (Element& element : object.elements) {
        if (element.section == Section::OBJECT) PutInOrder(element);
        zve::completeInRichText(element);
        std::ranges::for_each(element.children, zve::addUsualAttributes);
    }
}

}  // namespace

Align AlignmentOf(const Column& column) {
    return IsNumber(column) ? Align::Right : Align::Left;
}

Draft::Draft(std::vector<Column> columns, std::vector<Element> style)
    : columns_(std::move(columns)),
      style_(std::move(style)),
      textLook_(LookOf(style_, Section::TEXT)),
      valueLook_(LookOf(style_, Section::COLUMN)),
      units_(0),
      texts_(textLook_),
      boldTexts_(Bold(textLook_)),
      values_(valueLook_),
      line_(std::max({texts_.line(), boldTexts_.line(), values_.line()})) {
    if (const Element* header = asked(Section::OBJECT)) header_ = *header;
    units_ = std::clamp(static_cast<int>(header_.number("units")), 0, 3);
    constexpr int kPageMargin = 48;
    SetMissing(header_, "print.margin.left", across(kPageMargin));
    SetMissing(header_, "print.margin.right", across(kPageMargin));
    SetMissing(header_, "print.margin.top", down(kPageMargin));
    SetMissing(header_, "print.margin.bottom", down(kPageMargin));
    for (const Column& column : columns_) names_.insert(zve::lowerCase(column.name));
}

// ---- What is asked for ----

const Element* Draft::asked(Section section) const {
    const auto found = std::ranges::find(style_, section, &Element::section);
    return found == style_.end() ? nullptr : &*found;
}

std::vector<const Element*> Draft::allAsked(Section section) const {
    std::vector<const Element*> found;
    for (const Element& element : style_)
        if (element.section == section) found.push_back(&element);
    return found;
}

std::vector<std::size_t> Draft::shownColumns() const {
    std::vector<std::size_t> shown;
    for (std::size_t i = 0; i < columns_.size(); ++i)
        if (columns_[i].isShown) shown.push_back(i);
    return shown;
}

std::string Draft::title() const {
    const Element* title = asked(Section::TITLE);
    return title && !title->attributes.empty() ? title->attributes[0].value : std::string();
}

bool Draft::isReport() const {
    const Element* style = asked(Section::STYLE);
    if (!style) return false;
    const std::string_view type = style->value("type");
    return style->flag("report") || zve::sameName(type, "group") || zve::sameName(type, "label");
}

// ---- Sizes ----

std::string Draft::across(int pixels) const {
    return Rounded(pixels * kAcross[units_]);
}
std::string Draft::down(int pixels) const {
    return Rounded(pixels * kDown[units_]);
}
int Draft::pixelsDown(std::string_view measure) const {
    return static_cast<int>(zve::numberIn(measure) / kDown[units_]);
}
int Draft::pixelsAcross(std::string_view measure) const {
    return static_cast<int>(zve::numberIn(measure) / kAcross[units_]);
}

// ---- What it holds ----

std::string Draft::freeName(const std::string& wanted) {
    std::string name = wanted;
    for (int number = 2; !names_.insert(zve::lowerCase(name)).second; ++number)
        name = wanted + '_' + std::to_string(number);
    return name;
}

void Draft::place(Element& element, const Box& box) const {
    element.set("x", across(box.x));
    element.set("y", down(box.y));
    element.set("height", down(box.height));
    element.set("width", across(box.width));
}

Element& Draft::band(Section section, int height, std::string_view color) {
    Element& made = bands_.insert_or_assign(section, Element(section)).first->second;
    made.set("height", down(height));
    made.set("color", std::string(color));
    return made;
}

Element& Draft::group(int headerHeight, int trailerHeight) {
    Element& made = groups_.emplace_back(Section::GROUP);
    made.set("level", std::to_string(groups_.size()));
    made.set("header.height", down(headerHeight));
    made.set("trailer.height", down(trailerHeight));
    return made;
}

namespace {

void AddLook(Element& element, const Element& look) {
    for (const zve::Attribute& attribute : look.attributes)
        if (!element.has(attribute.property)) element.attributes.push_back(attribute);
}

}  // namespace

Element& Draft::control(Section section, std::string_view band, const std::string& name, const Box& box) {
    Element& made = controls_.emplace_back(section);
    made.set("band", std::string(band));
    place(made, box);
    made.set("name", freeName(name));
    return made;
}

Element& Draft::text(std::string_view band, const std::string& name, const std::string& text, const Box& box,
                     Align align) {
    Element& made = control(Section::TEXT, band, name, box);
    made.set("alignment", CodeOf(align));
    made.set("text", GetUnmarkedText(text));
    AddLook(made, textLook_);
    return made;
}

Element& Draft::compute(std::string_view band, const std::string& name, std::string expression,
                        const Box& box, Align align) {
    Element& made = control(Section::COMPUTE, band, name, box);
    made.set("alignment", CodeOf(align));
    made.set("expression", std::move(expression));
    AddLook(made, textLook_);
    return made;
}

Element& Draft::column(std::string_view band, std::size_t number, const Box& box, Align align) {
    const Column& column = columns_[number];
    const bool isFirst = std::ranges::none_of(controls_, [&](const Element& control) {
        return control.section == Section::COLUMN && control.value("name") == column.name;
    });
    Element& made = controls_.emplace_back(Section::COLUMN);
    made.set("band", std::string(band));
    made.set("id", std::to_string(number + 1));
    made.set("alignment", CodeOf(align));
    const bool isEntered = column.isStored && !isReport();
    made.set("tabsequence", isEntered ? std::to_string(tabSequence_ += 10) : "0");
    place(made, box);
    made.set("format", FormatOf(column));
    made.set("name", isFirst ? column.name : freeName(column.name));
    constexpr int kLeastLinesToScroll = 2;
    if (isEntered)
        SetEntry(made, column, box.height > kLeastLinesToScroll * line_);
    else
        made.set("edit.displayonly", "yes");
    AddLook(made, valueLook_);
    return made;
}

void Draft::rule(std::string_view band, const std::string& name, int x1, int x2, int y) {
    Element& made = controls_.emplace_back(Section::LINE);
    made.set("band", std::string(band));
    made.set("x1", across(x1));
    made.set("y1", down(y));
    made.set("x2", across(x2));
    made.set("y2", down(y));
    made.set("name", freeName(name));
    made.set("pen.style", "0");
    made.set("pen.width", across(1));
    made.set("pen.color", std::string(kLineColor));
    made.set("background.mode", "1");
    made.set("background.color", std::string(kTransparent));
}

void Draft::textBand(Section section, std::string text) {
    bands_.insert_or_assign(section, Element(section)).first->second.set("text", std::move(text));
}

void Draft::inputField(std::size_t number) {
    const Column& column = columns_[number];
    Element& made = controls_.emplace_back(Section::COLUMN);
    made.set("name", column.name);
    made.set("id", std::to_string(number + 1));
    made.set("tabsequence", column.isStored ? "1" : "0");
    made.set("format", FormatOf(column));
    // A remark or an address has its lines, as in a form.
    if (IsLong(column)) made.set("multiline", "yes");
}

zve::Object Draft::object() const {
    zve::Object object;
    object.elements.push_back(header_);
    const bool isRichText = zve::processingOf(object) == zve::Processing::RichText;
    const auto addBands = [&](bool isDetail) {
        for (const auto& [section, band] : bands_)
            if ((section == Section::DETAIL) == isDetail) object.elements.push_back(band);
    };
    addBands(isRichText);
    addBands(!isRichText);
    object.elements.push_back(table_);
    object.elements.insert(object.elements.end(), groups_.begin(), groups_.end());
    object.elements.insert(object.elements.end(), controls_.begin(), controls_.end());
    // A rich text isn't written as a table.
    if (const Element* html = isRichText ? nullptr : asked(Section::HTMLTABLE))
        object.elements.push_back(*html);
    (isRichText ? SayWhatIsUsualInRichText : SayWhatIsUsual)(object);
    return object;
}

std::string Draft::source() const {
    return zve::writeObject(object());
}

}  // namespace newobject
