/*
 * Reads predefined label sheets from an INI file. The keys of its "labels" section are the names
 * to choose from, and each name is in turn the section in which pzvReadLabelStock looks for the
 * measures of that sheet. The shape stands there as text, which ReadShape takes apart;
 * pzvLabelShapeName goes the other way but gives only the word, without the corner sizes.
 */
#include <cstdint>
#include <cstdlib>

#include "dialogs/presentation/label_options.h"
#include "engine/property/letter_case.h"
#include "painter/object/measures.h"
#include "runtime/runtime.h"

namespace {

// "oval", "rectangle", or a round rectangle with the height and width of its corners:
// "roundrectangle(125,250)".
void ReadShape(const std::string& text, PZV_LABELSPEC& spec) {
    if (zve::sameName(text, "oval") || zve::sameName(text, "ellipse")) {
        spec.shape = ZVE_LABELSHAPE::OVAL;
    } else if (zve::sameName(text, "rectangle")) {
        spec.shape = ZVE_LABELSHAPE::RECTANGLE;
    } else {
        // A missing sign gives 0, and atoi stops at the first character that isn't a digit.
        // "roundrectangle(125,250)" so gives height 125 and width 250, a bare "roundrectangle" 0
        // and 0.
        const auto numberAfter = [&](char sign) {
            const std::size_t at = text.find(sign);
            return at == std::string::npos ? 0 : std::atoi(text.c_str() + at + 1);
        };
        spec.shape = ZVE_LABELSHAPE::ROUND_RECTANGLE;
        spec.ellipseHeight = numberAfter('(');
        spec.ellipseWidth = numberAfter(',');
    }
}

}  // namespace

std::string pzvLabelStockFile() {
    return kxvmProgramFolder() + "/REVAV90.INI";
}

std::vector<std::string> pzvLabelStocks() {
    return GetPrivateProfileKeys("labels", pzvLabelStockFile());
}

PZV_LABELSPEC pzvReadLabelStock(const std::string& name) {
    struct Key {
        const char* name;
        int PZV_LABELSPEC::*length;
    };
    constexpr Key kKeys[] = {
        {"columns", &PZV_LABELSPEC::across},     {"columns.spacing", &PZV_LABELSPEC::acrossSpacing},
        {"rows", &PZV_LABELSPEC::down},          {"rows.spacing", &PZV_LABELSPEC::downSpacing},
        {"top_margin", &PZV_LABELSPEC::top},     {"left_margin", &PZV_LABELSPEC::left},
        {"right_margin", &PZV_LABELSPEC::right}, {"bottom_margin", &PZV_LABELSPEC::bottom},
        {"height", &PZV_LABELSPEC::height},      {"width", &PZV_LABELSPEC::width},
        {"units", &PZV_LABELSPEC::units},        {"paper", &PZV_LABELSPEC::paper},
    };
    const std::string file = pzvLabelStockFile();
    PZV_LABELSPEC spec;
    spec.stock = name;
    for (const Key& key : kKeys) {
        // What the fresh spec holds is passed as the default, so a key that the section lacks
        // leaves the member as it was.
        int& length = spec.*key.length;
        // Only the low 16 bits count, with their sign: 65535 becomes -1.
        length = static_cast<std::int16_t>(GetPrivateProfileInt(name, key.name, length, file));
    }
    // Just two units can come out of here; every number other than thousandths of a centimetre is
    // read as thousandths of an inch.
    if (spec.units != PZV_THOUSANDTHCENTIMETRE) spec.units = PZV_THOUSANDTHINCH;
    spec.sheetFeed = GetPrivateProfileInt(name, "sheet", 1, file) != 0;
    ReadShape(GetPrivateProfileString(name, "shape", "", file), spec);
    return spec;
}

std::string_view pzvLabelShapeName(ZVE_LABELSHAPE shape) {
    switch (shape) {
        case ZVE_LABELSHAPE::RECTANGLE:
            return "rectangle";
        case ZVE_LABELSHAPE::OVAL:
            return "oval";
        default:
            return "roundrectangle";
    }
}
