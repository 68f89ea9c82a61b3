#include <algorithm>
#include <map>

#include "engine/iterator/fields.h"
#include "engine/iterator/iterator.h"
#include "engine/iterator/lists.h"
#include "engine/object/processing.h"
#include "engine/property/letter_case.h"

namespace zve {
namespace {

constexpr Field<ZVE_BAND> kBandFields[] = {
    {"height", &ZVE_BAND::height},
    {"color", &ZVE_BAND::color},
    {"pointer", &ZVE_BAND::pointer},
    {"height.autosize", &ZVE_BAND::autosizesHeight},
};

constexpr Field<ZVE_BAND> kGroupHeaderFields[] = {
    {"header.height", &ZVE_BAND::height},
    {"header.color", &ZVE_BAND::color},
    {"header.pointer", &ZVE_BAND::pointer},
};

constexpr Field<ZVE_BAND> kGroupTrailerFields[] = {
    {"trailer.height", &ZVE_BAND::height},
    {"trailer.color", &ZVE_BAND::color},
    {"trailer.pointer", &ZVE_BAND::pointer},
};

constexpr Field<ZVE_GROUP> kGroupFields[] = {
    {"newpage", &ZVE_GROUP::newPage},
    {"resetpagecount", &ZVE_GROUP::resetPageCount},
};

class BandList {
  public:
    explicit BandList(const Object& object) : object_(object) {
        isLabel_ = processingOf(object) == Processing::Label;
    }

    std::vector<ZVE_BAND> read() {
        add(ZVE_BANDKIND::BACKGROUND);
        addHeaders();
        const std::vector<const Element*> groups = sortedGroups();
        for (std::size_t i = 0; i < groups.size(); ++i) addGroupHeader(*groups[i], int(i) + 1);
        addBand(ZVE_BANDKIND::DETAIL, Section::DETAIL);
        for (std::size_t i = groups.size(); i-- > 0;) {
            ZVE_BAND& band = add(ZVE_BANDKIND::GROUP_TRAILER, int(i) + 1);
            band.element = groups[i];
            readFields(*groups[i], kGroupTrailerFields, band);
        }
        addBand(ZVE_BANDKIND::SUMMARY, Section::SUMMARY);
        addBand(ZVE_BANDKIND::FOOTER, Section::FOOTER);
        add(ZVE_BANDKIND::FOREGROUND);
        placeControls();
        return std::move(bands_);
    }

  private:
    ZVE_BAND& add(ZVE_BANDKIND kind, int level = 0) {
        ZVE_BAND& band = bands_.emplace_back();
        band.kind = kind;
        band.level = level;
        return band;
    }

    void addBand(ZVE_BANDKIND kind, Section section) {
        const Element* element = object_.first(section);
        if (!element && isLabel_ && kind != ZVE_BANDKIND::DETAIL) return;
        ZVE_BAND& band = add(kind);
        band.element = element;
        if (element) readFields(*element, kBandFields, band);
    }

    void addHeaders() {
        std::vector<const Element*> headers;
        for (const Element& element : object_.elements)
            if (element.section == Section::HEADER) headers.push_back(&element);
        std::stable_sort(headers.begin(), headers.end(),
                         [](const Element* a, const Element* b) { return a->level < b->level; });
        if (headers.size() < 2) return addBand(ZVE_BANDKIND::HEADER, Section::HEADER);
        for (std::size_t i = 0; i < headers.size(); ++i) {
            ZVE_BAND& band = add(ZVE_BANDKIND::HEADER, int(i));
            band.isOneOfSeveral = true;
            band.element = headers[i];
            readFields(*headers[i], kBandFields, band);
        }
    }

    std::vector<const Element*> sortedGroups() const {
        std::vector<const Element*> groups;
        for (const Element& element : object_.elements)
            if (element.section == Section::GROUP) groups.push_back(&element);
        std::stable_sort(groups.begin(), groups.end(), [](const Element* a, const Element* b) {
            return a->number("level") < b->number("level");
        });
        return groups;
    }

    void addGroupHeader(const Element& group, int level) {
        ZVE_BAND& band = add(ZVE_BANDKIND::GROUP_HEADER, level);
        band.element = &group;
        readFields(group, kGroupHeaderFields, band);
        readFields(group, kGroupFields, band.group);
        band.group.by = listTexts(group.value("by"));
        band.group.sort = parseSort(group.value("sort"));
    }

    static std::string nameOf(const ZVE_BAND& band) {
        const std::string level = std::to_string(band.level);
        switch (band.kind) {
            case ZVE_BANDKIND::HEADER:
                return "header[" + std::to_string(band.level + 1) + "]";
            case ZVE_BANDKIND::DETAIL:
                return "detail";
            case ZVE_BANDKIND::SUMMARY:
                return "summary";
            case ZVE_BANDKIND::FOOTER:
                return "footer";
            case ZVE_BANDKIND::GROUP_HEADER:
                return "header." + level;
            case ZVE_BANDKIND::GROUP_TRAILER:
                return "trailer." + level;
            case ZVE_BANDKIND::BACKGROUND:
                return "background";
            case ZVE_BANDKIND::FOREGROUND:
                return "foreground";
        }
        return {};
    }

    // A control whose band doesn't exist stands in the detail.
    void placeControls() {
        std::map<std::string, ZVE_BAND*, std::less<>> byName;
        for (ZVE_BAND& band : bands_) byName.emplace(nameOf(band), &band);
        if (const auto first = byName.find("header[1]"); first != byName.end())
            byName.emplace("header", first->second);
        for (const Element& element : object_.elements) {
            if (!isControl(element.section) && element.section != Section::CROSSTAB) continue;
            const auto found = byName.find(lowerCase(element.value("band")));
            (found == byName.end() ? byName.at("detail") : found->second)->controls.push_back(&element);
        }
    }

    const Object& object_;
    bool isLabel_ = false;
    std::vector<ZVE_BAND> bands_;
};

}  // namespace
}  // namespace zve

std::vector<ZVE_BAND> zveGetBands(const ZVE_OBJECT* object) {
    return zve::BandList(object->object).read();
}
