// The display formats that a database's users share, and those that a new catalogue begins with.
#include "store.h"

#include "engine/property/letter_case.h"

#include <algorithm>

namespace {

const KX_CATALOGUETABLE& FormatTable() {
    static const KX_CATALOGUETABLE table{
        .name = "kxcat_formats",
        .columns =
            "kind CHAR(1) NOT NULL, place INTEGER NOT NULL, name VARCHAR(60) NOT NULL,"
            " format VARCHAR(254) NOT NULL, PRIMARY KEY (kind, name)",
        .order = "kind, place",
        .first = {
            {"P", "1", "General", "[general]"},
            {"P", "2", "In brackets", "(@)"},
            {"Q", "1", "General", "[general]"},
            {"Q", "2", "Whole number", "0"},
            {"Q", "3", "Thousands", "#,##0"},
            {"Q", "4", "Two decimals", "#,##0.00"},
            {"Q", "5", "Red when negative", "#,##0.00;[red]-#,##0.00"},
            {"Q", "6", "Currency", "[currency]"},
            {"Q", "7", "Percent", "0%"},
            {"Q", "8", "Percent, two decimals", "0.00%"},
            {"Q", "9", "Scientific", "0.00E+00"},
            {"R", "1", "Short date", "[shortdate]"},
            {"R", "2", "Long date", "[longdate]"},
            {"R", "3", "Year first", "yyyy-mm-dd"},
            {"R", "4", "Day and month", "d mmm"},
            {"R", "5", "Month and year", "mmmm yyyy"},
            {"S", "1", "Time", "[time]"},
            {"S", "2", "Hours and minutes", "hh:mm"},
            {"S", "3", "Half days", "h:mm am/pm"},
            {"T", "1", "Date and time", "[shortdate] [time]"},
            {"T", "2", "Short date", "[shortdate]"},
            {"T", "3", "Year first", "yyyy-mm-dd hh:mm:ss"},
        }};
    return table;
}

}  // namespace

const std::vector<KX_DISPLAYFORMAT>& kxvmLoadFormatCatalog(KX_TRANSACTION& transaction) {
    static const std::vector<KX_DISPLAYFORMAT> none;
    auto& formats = kxcatOf(transaction).formats;
    if (formats) return *formats;
    const auto rows = kxcatRead(transaction, FormatTable());
    if (!rows) return none;
    formats.emplace();
    for (const auto& row : *rows)
        formats->push_back({row[2], row[3], KX_FORMATKIND(row[0].empty() ? 'P' : row[0][0])});
    return *formats;
}

bool kxvmAddDisplayFormat(KX_TRANSACTION& transaction, const KX_DISPLAYFORMAT& format) {
    kxcatOf(transaction).formats.reset();  // others may have added theirs
    const std::vector<KX_DISPLAYFORMAT>& formats = kxvmLoadFormatCatalog(transaction);
    const bool isTaken = std::ranges::any_of(formats, [&](const KX_DISPLAYFORMAT& known) {
        return known.kind == format.kind && zve::sameName(known.name, format.name);
    });
    if (isTaken) return kxcatFail(transaction, "There is a format of that name already.");
    const std::string place = std::to_string(formats.size() + 1);
    if (!kxcatMake(transaction, FormatTable()) ||
        !kxcatInsert(transaction, FormatTable().name,
                     {{std::string(1, format.kind), place, format.name, format.format}}))
        return false;
    kxcatOf(transaction).formats.reset();
    return true;
}
