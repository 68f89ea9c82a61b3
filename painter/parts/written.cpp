// The design in the engine's form. The surface keeps pixels, so a measure is written anew only where the
// control no longer stands where its source had put it.
#include <algorithm>
#include <array>
#include <cstdint>
#include <utility>

#include "engine/property/letter_case.h"
#include "painter/object/shown_objects.h"
#include "painter/parts/design.h"

namespace {

using zve::Element;
using zve::PropertyId;
using zve::Section;

constexpr PropertyId kBox[] = {"x", "y", "width", "height"};
constexpr PropertyId kLine[] = {"x1", "y1", "x2", "y2"};

// ---- Places ----

struct Measure {
    PropertyId property;
    int said, stands;  // pixels
    int (*toUnits)(HWND surface, int pixels);
};
using Measures = std::array<Measure, 4>;

Measures MeasuresOf(Section section, const RECT& said, const RECT& stands) {
    const bool isLine = section == Section::LINE;
    const auto& names = isLine ? kLine : kBox;
    const auto end = [isLine](int begin, int end) { return isLine ? end : end - begin; };
    return {{
        {names[0], said.left, stands.left, kxDrawGetPXtoLX},
        {names[1], said.top, stands.top, kxDrawGetPYtoLY},
        {names[2], end(said.left, said.right), end(stands.left, stands.right), kxDrawGetPXtoLX},
        {names[3], end(said.top, said.bottom), end(stands.top, stands.bottom), kxDrawGetPYtoLY},
    }};
}

RECT SaidRect(HWND surface, const Element& control) {
    const RECT said = pzvRectIn(control);
    return {kxDrawGetLXtoPX(surface, said.left), kxDrawGetLYtoPY(surface, said.top),
            kxDrawGetLXtoPX(surface, said.right), kxDrawGetLYtoPY(surface, said.bottom)};
}

void WritePlace(HWND surface, const RECT& said, const RECT& stands, Element& element) {
    for (const Measure& measure : MeasuresOf(element.section, said, stands))
        if (measure.stands != measure.said)
            element.set(measure.property, std::to_string(measure.toUnits(surface, measure.stands)),
                        std::string(element.expression(measure.property)));
}

// ---- Bands ----

struct NamedBand {
    std::string name;
    HSECTION section;
};
std::vector<NamedBand> NamedBands(const PZV_OBJECTDEF& object) {
    std::vector<NamedBand> bands = {{"detail", object.detail},
                                    {"background", SECTION_BACKGROUND},
                                    {"foreground", SECTION_FOREGROUND},
                                    {"summary", object.summary},
                                    {"footer", object.footer}};
    const auto add = [&bands](const std::string& name, std::size_t number, HSECTION section) {
        bands.push_back({name + std::to_string(number), section});
    };
    if (object.headers.size() == 1) bands.push_back({"header", object.headers[0]});
    for (std::size_t i = 0; object.headers.size() > 1 && i < object.headers.size(); ++i)
        bands.push_back({"header[" + std::to_string(i + 1) + "]", object.headers[i]});
    for (std::size_t i = 0; i < object.groups.size(); ++i) {
        add("header.", i + 1, object.groups[i].header);
        add("trailer.", i + 1, object.groups[i].trailer);
    }
    return bands;
}

PropertyId HeightOf(ZVE_BANDKIND kind) {
    return kind == ZVE_BANDKIND::GROUP_HEADER    ? PropertyId("header.height")
           : kind == ZVE_BANDKIND::GROUP_TRAILER ? PropertyId("trailer.height")
                                                 : PropertyId("height");
}

PropertyId ColorOf(ZVE_BANDKIND kind) {
    return kind == ZVE_BANDKIND::GROUP_HEADER    ? PropertyId("header.color")
           : kind == ZVE_BANDKIND::GROUP_TRAILER ? PropertyId("trailer.color")
                                                 : PropertyId("color");
}

Section SectionOf(ZVE_BANDKIND kind) {
    return kind == ZVE_BANDKIND::HEADER    ? Section::HEADER
           : kind == ZVE_BANDKIND::SUMMARY ? Section::SUMMARY
           : kind == ZVE_BANDKIND::FOOTER  ? Section::FOOTER
                                           : Section::DETAIL;
}

struct BandHeight {
    ZVE_BAND band;
    int height;
};

void WriteHeight(Element& element, const BandHeight& changed) {
    element.set(HeightOf(changed.band.kind), std::to_string(changed.height));
}

// A band that the source had left out comes behind those that it has.
Element& AddBand(zve::Object& object, ZVE_BANDKIND kind) {
    const auto place = std::ranges::find_if(
        object.elements, [](const Element& element) { return element.section > Section::FOOTER; });
    return *object.elements.emplace(place, SectionOf(kind));
}

// The element's place among those of the object that the band was read from.
std::size_t PlaceOf(const ZVE_BAND& band, const zve::Object& object) {
    return static_cast<std::size_t>(band.element - object.elements.data());
}

void WriteBandHeights(const PZV_PAINTER& painter, ZVE_OBJECT& written) {
    // A label's is its own, and a rich text has none.
    if (painter.style() == PZV_STYLE::LABEL || painter.style() == PZV_STYLE::RICHTEXT) return;
    const HWND surface = painter.surface;
    std::vector<BandHeight> added;
    HSECTION section = kxDrawGetSectionFirst(surface);
    for (const ZVE_BAND& band : pzvBandsOf(&written)) {
        const BandHeight stands{band, kxDrawGetSectionHeight(surface, section)};
        section = kxDrawGetSectionNext(surface, section);
        if (kxDrawGetLYtoPY(surface, stands.height) == kxDrawGetLYtoPY(surface, band.height)) continue;
        if (band.element)
            WriteHeight(written.object.elements[PlaceOf(band, written.object)], stands);
        else
            added.push_back(stands);
    }
    for (const BandHeight& band : added) WriteHeight(AddBand(written.object, band.band.kind), band);
}

std::vector<const PZV_CONTROL*> ControlsInOrder(const PZV_PAINTER& painter) {
    std::vector<std::pair<std::int64_t, const PZV_CONTROL*>> places;
    for (const auto& [id, control] : painter.controls)
        if (control->source)
            places.emplace_back(kxDrawGetGobPlace(painter.surface, control->gob).order, control.get());
    std::ranges::sort(places);
    std::vector<const PZV_CONTROL*> controls;
    for (const auto& [order, control] : places) controls.push_back(control);
    return controls;
}

}  // namespace

int pzvSumWithin(int a, int b) {
    constexpr std::int64_t kFarthest = 100'000'000;
    return static_cast<int>(std::clamp(std::int64_t{a} + b, -kFarthest, kFarthest));
}

RECT pzvRectIn(const Element& control) {
    const bool isLine = control.section == Section::LINE;
    const auto& names = isLine ? kLine : kBox;
    const auto number = [&](int i) { return static_cast<int>(control.number(names[i])); };
    const int x = pzvSumWithin(number(0), 0);
    const int y = pzvSumWithin(number(1), 0);
    return {x, y, pzvSumWithin(number(2), isLine ? 0 : x), pzvSumWithin(number(3), isLine ? 0 : y)};
}

void pzvSetRectIn(Element& control, const RECT& rect) {
    for (const Measure& measure : MeasuresOf(control.section, {}, rect))
        control.set(measure.property, std::to_string(measure.stands),
                    std::string(control.expression(measure.property)));
}

std::string pzvBandName(const PZV_PAINTER& painter, HSECTION section) {
    const std::vector<NamedBand> bands = NamedBands(*painter.object);
    const auto found = std::ranges::find(bands, section, &NamedBand::section);
    return found == bands.end() ? "detail" : found->name;
}

// What the source says counts until the band is drawn to another height.
int pzvBandHeight(const PZV_PAINTER& painter, HSECTION section) {
    const HWND surface = painter.surface;
    const int stands = kxDrawGetSectionHeight(surface, section);
    HSECTION shown = kxDrawGetSectionFirst(surface);
    for (const ZVE_BAND& band : pzvBandsOf(painter.object->source.get()))
        if (std::exchange(shown, kxDrawGetSectionNext(surface, shown)) == section)
            return kxDrawGetLYtoPY(surface, band.height) == kxDrawGetLYtoPY(surface, stands) ? band.height
                                                                                             : stands;
    return stands;
}

void pzvSetBandColor(const PZV_PAINTER& painter, HSECTION section, zve::Object& object, DWORD color) {
    const zve::Object& before = painter.object->source->object;
    HSECTION shown = kxDrawGetSectionFirst(painter.surface);
    for (const ZVE_BAND& band : pzvBandsOf(painter.object->source.get())) {
        if (std::exchange(shown, kxDrawGetSectionNext(painter.surface, shown)) != section) continue;
        Element& element = band.element ? object.elements[PlaceOf(band, before)] : AddBand(object, band.kind);
        element.set(ColorOf(band.kind), std::to_string(color),
                    std::string(element.expression(ColorOf(band.kind))));
        return;
    }
}

HSECTION pzvFindBand(const PZV_PAINTER& painter, std::string_view name) {
    const std::vector<NamedBand> bands = NamedBands(*painter.object);
    const auto found =
        std::ranges::find_if(bands, [name](const NamedBand& band) { return zve::sameName(band.name, name); });
    if (found != bands.end()) return found->section;
    const bool isFirstHeader = zve::sameName(name, "header") || zve::sameName(name, "header[1]");
    return isFirstHeader && !painter.object->headers.empty() ? painter.object->headers[0]
                                                             : painter.object->detail;
}

KXDRAW_PLACE pzvSaidPlace(const PZV_PAINTER& painter, const ZVE_CONTROL& control) {
    return {.section = pzvFindBand(painter, control.value("band")),
            .rect = SaidRect(painter.surface, control)};
}

std::optional<int> pzvMeasureOf(const PZV_PAINTER& painter, const PZV_CONTROL& control, PropertyId property) {
    if (std::ranges::find(kBox, property) == std::end(kBox) &&
        std::ranges::find(kLine, property) == std::end(kLine))
        return std::nullopt;
    const HWND surface = painter.surface;
    for (const Measure& measure : MeasuresOf(control.source->section, SaidRect(surface, *control.source),
                                             kxDrawGetGobPlace(surface, control.gob).rect))
        if (measure.property == property)
            return measure.stands == measure.said ? control.number(property)
                                                  : measure.toUnits(surface, measure.stands);
    return std::nullopt;
}

Element pzvWrittenControl(const PZV_PAINTER& painter, const ZVE_CONTROL& source, const KXDRAW_PLACE& stands) {
    Element written = source;
    const KXDRAW_PLACE said = pzvSaidPlace(painter, written);
    if (stands.section != said.section) written.set("band", pzvBandName(painter, stands.section));
    WritePlace(painter.surface, said.rect, stands.rect, written);
    // Nobody moves or sizes a report while the object runs.
    if (written.section == Section::REPORT)
        for (const PropertyId property : {PropertyId("resizeable"), PropertyId("moveable")})
            written.unset(property);
    return written;
}

Element pzvWrittenControl(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    // What is the whole object is shown as large as the window, and keeps its own size.
    if (painter.object->isWhole(control.gob)) return *control.source;
    return pzvWrittenControl(painter, *control.source, kxDrawGetGobPlace(painter.surface, control.gob));
}

PZV_COMPILED pzvWrittenObject(const PZV_PAINTER& painter) {
    return pzvWrittenObject(painter, ControlsInOrder(painter));
}

PZV_COMPILED pzvWrittenObject(const PZV_PAINTER& painter, const std::vector<const PZV_CONTROL*>& shown) {
    PZV_COMPILED written(zveCopyObject(painter.object->source.get()));
    zveSetLibraryList(written.get(), pzvLibrariesFor(painter));  // more may have joined
    written->folder = painter.folder;
    WriteBandHeights(painter, *written);
    zve::Object& object = written->object;
    std::vector<Element> controls;
    for (const PZV_CONTROL* control : shown) controls.push_back(pzvWrittenControl(painter, *control));
    const auto place = std::ranges::find_if(
        object.elements, [](const Element& element) { return element.section > Section::GROUP; });
    object.elements.insert(place, std::make_move_iterator(controls.begin()),
                           std::make_move_iterator(controls.end()));
    object.forgetNames();
    return written;
}
