// Display formats: those that the database offers for a type of value, and what a value looks like in one.
#include <algorithm>

#include "database/database.h"
#include "engine/property/letter_case.h"
#include "painter/object/messages.h"
#include "propmodel/rows/rows.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

constexpr const char* kGeneral = "[General]";

}  // namespace

void pzvListFormats(int columnType, const std::string& present, IKX_ChoiceList& list) {
    const KX_FORMATKIND kind = pzvFormatKindOf(columnType);
    std::vector<KX_DISPLAYFORMAT> formats = pzvFormatsFor(kind);
    const auto offer = [&](const std::string& format) {
        const auto isIt = [&](const KX_DISPLAYFORMAT& known) { return zve::sameName(known.format, format); };
        if (!format.empty() && std::ranges::none_of(formats, isIt)) formats.push_back({format, format, kind});
    };
    const bool hasCatalogue = !formats.empty();
    offer(present);
    if (!hasCatalogue) offer(kGeneral);
    list.AddItem("Style=EditMenu", false);
    for (const auto& [name, text, of] : formats) list.AddItem(name + "\t" + text, false);
}

bool pzvSetFormat(const PZV_ITEM& item, const PZV_PROPERTY& row, const std::string& format, int columnType) {
    const std::string fault = format.empty() ? "" : kxvmFaultOfFormat(format, pzvFormatKindOf(columnType));
    return fault.empty() ? pzvStore(item, row, format) : pzvRefuseFor(item, fault);
}

std::string pzvSampleOf(const std::string& format, int columnType) {
    const auto moment = [&](const char* usual, const char* sample, int kind) {
        KX_DATETIME value;
        kxvmDateTimeFromText(value, sample, kind);
        return kxvmFormatDateTime(format.empty() ? usual : format, value).text;
    };
    switch (pzvFormatKindOf(columnType)) {
        case KXFK_NUMBER:
            return kxvmFormatNumber(format.empty() ? kGeneral : format, 1234.5678).text;
        case KXFK_DATE:
            return moment("[shortdate]", "10/11/12", 2);
        case KXFK_TIME:
            return moment("[time]", "1:2:34", 3);
        case KXFK_DATETIME:
            return moment("[shortdate] [time]", "10/11/12 5:6:7", 1);
        default:
            return kxvmFormatString(format.empty() ? kGeneral : format, "ABCDEFGHIJKLMNOPQRSTUVWXYZ").text;
    }
}
