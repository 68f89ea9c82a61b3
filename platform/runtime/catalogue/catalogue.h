// The database's catalogues: display formats and named edit styles that all its users share. Each is read at
// its first use and kept with the transaction. There is always one to start from: the database gets it when
// somebody adds to it or changes it. Whoever may not read the database's has that one, too, and the
// transaction tells why when it is read.
#pragma once

#include "runtime/formats/value_formats.h"

#include "database/database.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// ---- Display formats

struct KX_DISPLAYFORMAT {
    std::string name;
    std::string format;
    KX_FORMATKIND kind = KXFK_STRING;
};

// Empty on a failure, which the transaction tells.
const std::vector<KX_DISPLAYFORMAT>& kxvmLoadFormatCatalog(KX_TRANSACTION& transaction);
// Behind the others of its kind, of which none may have its name.
bool kxvmAddDisplayFormat(KX_TRANSACTION& transaction, const KX_DISPLAYFORMAT& format);

// ---- Edit styles

struct PZV_EDITSTYLE {
    std::string columnName{};
    std::uint32_t style = 0;  // its bit (see the engine's kEditStyle) and, in the high bits, its options
    std::string values{};     // the code table: text TAB value "/", for each pair
    std::string childObject{}, displayColumn{}, dataColumn{};  // drop-down child object, with width and lines
    std::string format{};                                      // or the mask
    std::string spinRange{};                                   // lowest "~" highest
    std::string name{};
    bool focusRectangle = false;
    int percentWidth = 0;
    int limit = 0;  // or the number of radio buttons side by side, or the spin increment
    std::string accelerator{};
    int type = 0;  // the column's type code; in the catalogue, of edit masks only
    int lines = 0;
    bool operator==(const PZV_EDITSTYLE&) const = default;
};

enum KX_STYLECODE : std::uint32_t {
    KXSC_CHECKBOX = 85,
    KXSC_RADIOBUTTONS = 86,
    KXSC_DROPDOWNLIST = 87,
    KXSC_DROPDOWNCHILD = 88,
    KXSC_EDIT = 89,
    KXSC_EDITMASK = 90,
};

// The form in which dialogs hand a style over: a few rows that depend on its kind, then two for each pair of
// the code table.
struct PZV_ESDEFROW {
    std::string name{};
    std::string first{};
    KX_STYLECODE code = KXSC_EDIT;
    bool isNew = false;
    std::uint32_t flags = 0;     // in the first row
    std::uint16_t sequence = 0;  // from 1
    std::string second{};
};

using KX_EDITSTYLECATALOG = std::map<std::string, PZV_EDITSTYLE>;

// Empty on a failure, which the transaction tells.
const KX_EDITSTYLECATALOG& kxvmLoadEditStyleCatalog(KX_TRANSACTION& transaction);
std::optional<PZV_EDITSTYLE> kxvmGetEditStyle(KX_TRANSACTION& transaction, const std::string& name);
// A new style never replaces one that is there.
bool kxvmSaveEditStyle(KX_TRANSACTION& transaction, const std::vector<PZV_ESDEFROW>& rows);

// Whether a style suits columns of a type: an edit mask only those of its own, any other style all.
bool kxvmEditStyleFits(const PZV_EDITSTYLE& style, int columnType);
