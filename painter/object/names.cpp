#include "painter/object/names.h"

#include <algorithm>
#include <cctype>

#include "ascii/ascii.h"
#include "ascii/capitals.h"
#include "engine/access/path.h"
#include "engine/property/letter_case.h"
#include "painter/object/preferences.h"
#include "resources/resources.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

constexpr std::size_t kLongestName = 261;

constexpr PZV_NAMEPREFIX kPrefixes[] = {
    {"Compute", texts::kComputePrefix},
    {"Graph", texts::kGraphPrefix},
    {"Zevoform", texts::kZevoformPrefix},
    {"Ole", texts::kOlePrefix},
    {"Blob", texts::kBlobPrefix},
    {"GroupBox", texts::kGroupBoxPrefix},
    {"Button", texts::kButtonPrefix},
    {"Text", texts::kTextPrefix},
    {"Picture", texts::kPicturePrefix},
    {"Line", texts::kLinePrefix},
    {"Oval", texts::kOvalPrefix},
    {"Rectangle", texts::kRectanglePrefix},
    {"RoundRectangle", texts::kRoundRectanglePrefix},
    {"Count", texts::kCountPrefix},
    {"Sum", texts::kSumPrefix},
    {"Average", texts::kAveragePrefix},
    {"Page", texts::kPagePrefix},
    {"Date", texts::kDatePrefix},
    {"Column", texts::kColumnPrefix},
};

// The classes by which the engine's expressions know the controls that they name.
std::uint16_t NameClassOf(PZV_KIND kind) {
    switch (kind) {
        case PZV_KIND::COLUMN:
        case PZV_KIND::REPORT:
            return 1;
        case PZV_KIND::COMPUTE:
            return kComputedNameClass;
        case PZV_KIND::ELLIPSE:
            return 3;
        case PZV_KIND::LINE:
            return 4;
        case PZV_KIND::RECTANGLE:
            return 5;
        case PZV_KIND::ROUNDRECTANGLE:
            return 6;
        case PZV_KIND::TEXT:
            return 7;
        case PZV_KIND::TABLEBLOB:
            return 8;
        case PZV_KIND::GRAPH:
            return 9;
        case PZV_KIND::OLE:
            return 12;
        case PZV_KIND::BUTTON:
            return 13;
        case PZV_KIND::GROUPBOX:
            return 14;
        default:
            return 0;
    }
}

bool IsLetter(char c) {
    return std::isalpha(static_cast<unsigned char>(c)) || static_cast<unsigned char>(c) >= 0x80;
}

bool IsNameCharacter(char c) {
    return IsLetter(c) || ascii::isDigit(c) || c == '_' || c == '$';
}

// At most so many bytes, without half a character at the end.
std::string_view Beginning(std::string_view text, std::size_t most) {
    if (text.size() <= most) return text;
    while (most > 0 && zve::continuesCharacter(text[most])) --most;
    return text.substr(0, most);
}

// A beginning that leaves no room for a number, or can't begin a name, would never give one.
std::string UsablePrefix(const std::string& wanted, PZV_NAMEKIND kind) {
    return pzvIsName(wanted + "4294967295")
               ? wanted
               : LoadString(zvResources(), kPrefixes[static_cast<int>(kind) - 1].textId);
}

bool IsFree(const PZV_PAINTER& painter, std::string_view name, int column) {
    if (painter.names.contains(zve::lowerCase(name))) return false;
    if (!painter.object) return true;
    const auto isCalledSo = [&](const auto& other) { return zve::sameName(other.name, name); };
    const PZV_TABLEDEF& table = painter.object->table;
    return std::ranges::none_of(table.arguments.entries, isCalledSo) &&
           std::ranges::none_of(table.columns, [&](const PZV_TABLECOLUMN& other) {
               return other.number != column && isCalledSo(other);
           });
}

std::string CountedName(PZV_PAINTER& painter, const std::string& wanted, PZV_NAMEKIND kind) {
    const std::string base = UsablePrefix(wanted, kind);
    unsigned& number = painter.usedNumbers[base];
    std::string name;
    do name = base + std::to_string(++number);
    while (!pzvValidateName(painter, name, true));
    return name;
}

}  // namespace

std::span<const PZV_NAMEPREFIX> pzvNamePrefixes() {
    return kPrefixes;
}

std::string pzvAsTitle(std::string name) {
    bool beginsWord = true;
    for (char& c : name) {
        if (c == '_') c = ' ';
        if (beginsWord) c = ascii::toUpper(c);
        beginsWord = c == ' ';
    }
    return name;
}

bool pzvBeginsName(std::string_view text) {
    return !text.empty() && IsLetter(text[0]);
}

bool pzvIsName(std::string_view text) {
    return !text.empty() && text.size() <= kLongestName && IsLetter(text[0]) &&
           std::ranges::all_of(text, IsNameCharacter) && !zve::isReservedName(text);
}

bool pzvIsCommonField(std::string_view name) {
    return zve::sameName(name, ZVE_DATEFIELD.name) || zve::sameName(name, ZVE_PAGEFIELD.name);
}

bool pzvIsColumnName(const PZV_PAINTER& painter, std::string_view name) {
    return painter.object && std::ranges::any_of(painter.object->table.columns, [&](const auto& column) {
               return zve::sameName(column.name, name);
           });
}

bool pzvValidateName(const PZV_PAINTER& painter, std::string_view name, bool checkFree, int column) {
    return pzvIsName(name) && (!checkFree || IsFree(painter, name, column));
}

bool pzvSetControlName(PZV_PAINTER& painter, PZV_CONTROL& control, std::string_view newName) {
    std::string name = zve::lowerCase(newName);
    if (name == control.name) return false;
    if (!name.empty()) {
        const auto type = static_cast<std::uint16_t>(control.resultType);
        if (!painter.names.try_emplace(name, PZV_NAMEENTRY{name, NameClassOf(control.kind), type}).second)
            return false;
    }
    pzvRemoveName(painter, control.name);
    control.name = std::move(name);
    return true;
}

std::string pzvNamePrefix(PZV_NAMEKIND kind) {
    const char* const key = kPrefixes[static_cast<int>(kind) - 1].key;
    return UsablePrefix(kxvmProfileReadString(PZV_PREFERENCES, key, ""), kind);
}

std::string pzvNewName(PZV_PAINTER& painter, PZV_NAMEKIND kind) {
    return CountedName(painter, pzvNamePrefix(kind), kind);
}

void pzvMakeUniqueName(PZV_PAINTER& painter, PZV_CONTROL& control, PZV_NAMEKIND kind,
                       std::string_view model) {
    if (model.empty()) {
        pzvSetControlName(painter, control, pzvNewName(painter, kind));
        return;
    }
    std::string base;
    if (kind == PZV_NAMEKIND::COLUMN) {
        base = std::string(Beginning(model, 38)) + "_";
    } else {
        base = std::string(Beginning(model, 36)) + "_t";
        if (pzvValidateName(painter, base, true)) {
            pzvSetControlName(painter, control, base);
            return;
        }
        base += "_";
    }
    pzvSetControlName(painter, control, CountedName(painter, std::move(base), kind));
}

void pzvNameFields(PZV_PAINTER& painter) {
    painter.names.clear();
    const ZVE_OBJECT* source = painter.object->source.get();
    for (const zve::Element& field : source->object.elements) {
        const std::string name = zve::lowerCase(field.value("name"));
        const bool isCommon = painter.style() == PZV_STYLE::RICHTEXT && pzvIsCommonField(name);
        if (field.section != zve::Section::COMPUTE || name.empty() || isCommon) continue;
        const auto type = static_cast<std::uint16_t>(zveGetResultType(source, field));
        painter.names.try_emplace(name, PZV_NAMEENTRY{name, kComputedNameClass, type});
    }
}

bool pzvRemoveName(PZV_PAINTER& painter, std::string_view name) {
    if (name.empty()) return true;
    painter.usedNumbers.clear();
    return painter.names.erase(zve::lowerCase(name)) > 0;
}
