#include "generate/layout_info.h"

#include "win32/system.h"
#include "win32/whole_file.h"

namespace {

constexpr const char* kSettings = "vexqati.ini";
constexpr int kEveryKind = -1;

// Fields are parted by "&".
std::string Line(char item, const std::string& name, int number) {
    return std::string(1, item) + '&' + name + '&' + std::to_string(number);
}

std::string Field(const RECT& rect) {
    return '&' + std::to_string(rect.left) + ',' + std::to_string(rect.top) + ',' +
           std::to_string(rect.right - rect.left) + ',' + std::to_string(rect.bottom - rect.top);
}

std::string ObjectLine(const PZV_PAINTER& painter) {
    constexpr int kObject = 99;
    return Line('O', painter.objectName, kObject) + '&' + std::to_string(static_cast<int>(painter.style())) +
           "\r\n";
}

std::string ControlLine(const PZV_PAINTER& painter, const PZV_CONTROL& control) {
    RECT place;
    kxDrawGetGobWindowRect(painter.surface, control.gob, &place);
    std::string line = Line('O', control.name, static_cast<int>(control.kind)) + Field(place);
    if (control.kind == PZV_KIND::COLUMN) {
        kxDrawGetTabWindowRect(painter.surface, control.gob, &place);
        line += Field(place);
    }
    return line + "\r\n";
}

template <typename Condition>
std::string ControlLines(const PZV_PAINTER& painter, Condition isWanted) {
    std::string lines;
    const HWND surface = painter.surface;
    for (HGOB gob = kxDrawGetGobFirst(surface); gob; gob = kxDrawGetGobNext(surface, gob))
        if (const PZV_CONTROL* control = pzvControlOf(painter, gob); control && isWanted(*control))
            lines += ControlLine(painter, *control);
    return lines;
}

std::string LinesOfKind(const PZV_PAINTER& painter, int kind) {
    const auto isWanted = [kind](const PZV_CONTROL& control) {
        return kind == kEveryKind || static_cast<int>(control.kind) == kind;
    };
    return (kind == kEveryKind ? ObjectLine(painter) : "") + ControlLines(painter, isWanted);
}

std::string BandLines(const PZV_PAINTER& painter) {
    std::string lines;
    const HWND surface = painter.surface;
    for (HSECTION band = kxDrawGetSectionFirst(surface); band; band = kxDrawGetSectionNext(surface, band)) {
        RECT place;
        kxDrawGetSectionRect(surface, band, &place);
        lines += Line('B', kxDrawGetSectionText(surface, band), 0) + Field(place) + "\r\n";
    }
    return lines;
}

struct Answer {
    std::string lines;
    int result = 0;
};

Answer NamedControl(const PZV_PAINTER& painter) {
    const std::string name = GetPrivateProfileString("Object", "ObjectName", "", kSettings);
    if (name.empty()) return {};
    const std::string line =
        ControlLines(painter, [&name](const PZV_CONTROL& control) { return control.name == name; });
    return {line, line.empty() ? PZVLI_NOTFOUND : 0};
}

Answer Describe(const PZV_PAINTER& painter, PZV_LAYOUTINFO mode) {
    switch (mode) {
        case PZV_LAYOUTINFO::ALLCONTROLS:
            return {LinesOfKind(painter, kEveryKind)};
        case PZV_LAYOUTINFO::NAMEDCONTROL:
            return NamedControl(painter);
        case PZV_LAYOUTINFO::CONTROLSOFKIND:
            return {LinesOfKind(painter, GetPrivateProfileInt("Object", "ObjectType", 0, kSettings))};
        case PZV_LAYOUTINFO::BANDS:
            return {BandLines(painter)};
        case PZV_LAYOUTINFO::ALL:
            return {LinesOfKind(painter, kEveryKind) + BandLines(painter)};
    }
    return {{}, PZVLI_UNKNOWNMODE};
}

}  // namespace

int pzvWriteLayoutInfo(const PZV_PAINTER& painter, PZV_LAYOUTINFO mode) {
    const std::string file = GetPrivateProfileString("Output", "Filename", "", kSettings);
    if (file.empty()) return PZVLI_NOTWRITTEN;
    const Answer answer = Describe(painter, mode);
    return kxvmWriteWholeFile(file, answer.lines) ? answer.result : PZVLI_NOTWRITTEN;
}
