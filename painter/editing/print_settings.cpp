#include "painter/editing/print_settings.h"

#include "painter/editing/edit.h"

namespace {

struct PrintNumber {
    zve::PropertyId property;
    int ZVE_PRINTSETTINGS::*value;
};
constexpr PrintNumber kPrintNumbers[] = {
    {"print.margin.left", &ZVE_PRINTSETTINGS::marginLeft},
    {"print.margin.right", &ZVE_PRINTSETTINGS::marginRight},
    {"print.margin.top", &ZVE_PRINTSETTINGS::marginTop},
    {"print.margin.bottom", &ZVE_PRINTSETTINGS::marginBottom},
    {"print.orientation", &ZVE_PRINTSETTINGS::orientation},
    {"print.paper.size", &ZVE_PRINTSETTINGS::paperSize},
    {"print.paper.source", &ZVE_PRINTSETTINGS::paperSource},
    {"print.columns", &ZVE_PRINTSETTINGS::columns},
    {"print.columns.width", &ZVE_PRINTSETTINGS::columnWidth},
};
struct PrintFlag {
    zve::PropertyId property;
    bool ZVE_PRINTSETTINGS::*value;
};
constexpr PrintFlag kPrintFlags[] = {
    {"print.prompt", &ZVE_PRINTSETTINGS::prompt},
    {"print.buttons", &ZVE_PRINTSETTINGS::buttons},
    {"print.preview.buttons", &ZVE_PRINTSETTINGS::previewButtons},
};

}  // namespace

PZV_PRINTSPEC pzvPrintSpecOf(const PZV_PAINTER& painter) {
    PZV_PRINTSPEC settings{zveGetObjectSettings(painter.object->source.get()).print};
    settings.layoutWidth = kxDrawGetGobMaxX(painter.surface);
    settings.hasNewspaperColumns = painter.style() != PZV_STYLE::LABEL;
    return settings;
}

bool pzvInvokePrintSpecUpdate(PZV_PAINTER& painter, const PZV_PRINTSPEC& settings) {
    zve::Element header = *painter.object->source->object.first(zve::Section::OBJECT);
    if (pzvStorePrintSettings(settings, header))
        pzvEditDesign(painter, PZVSTEP_CHANGE,
                      [&](zve::Object& object) { object.need(zve::Section::OBJECT) = header; });
    return true;
}

bool pzvStorePrintSettings(const PZV_PRINTSPEC& settings, zve::Element& header) {
    bool isChanged = false;
    const auto setIf = [&](bool isOther, zve::PropertyId property, const std::string& value) {
        if (isOther) header.set(property, value);
        isChanged = isChanged || isOther;
    };
    setIf(header.value("print.documentname") != settings.documentName, "print.documentname",
          settings.documentName);
    for (const auto& [property, value] : kPrintNumbers) {
        const bool isOfColumns =
            value == &ZVE_PRINTSETTINGS::columns || value == &ZVE_PRINTSETTINGS::columnWidth;
        if (isOfColumns && !settings.hasNewspaperColumns) continue;
        setIf(header.number(property) != settings.*value, property, std::to_string(settings.*value));
    }
    for (const auto& [property, value] : kPrintFlags)
        setIf(header.flag(property) != settings.*value, property, settings.*value ? "yes" : "no");
    return isChanged;
}
