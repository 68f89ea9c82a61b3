#include "dialogs/datasource/select_inserts.h"

#include "dialogs/form/insert_template.h"

std::vector<std::string> pzvFunctionInserts() {
    return {"count(*)",         "sum(#x)",      "avg(#x)",         "min(#x)",          "max(#x)",
            "abs(#x)",          "round(#x, 2)", "coalesce(#x, 0)", "nullif(#x, 0)",    "cast(#x AS INTEGER)",
            "lower(#x)",        "upper(#x)",    "trim(#x)",        "length(#x)",       "replace(#x, '', '')",
            "substr(#x, 1, 1)", "current_date", "current_time",    "current_timestamp"};
}

std::vector<std::string> pzvArgumentInserts(const PZV_ARGLIST& arguments) {
    std::vector<std::string> inserts;
    for (const PZV_ARGLIST::Entry& argument : arguments.entries) inserts.push_back(':' + argument.name);
    return inserts;
}

void pzvOfferSelectInserts(HWND dialog, int list, const std::vector<std::string>& inserts) {
    std::vector<std::string> names;
    for (const std::string& each : inserts) names.push_back(each.substr(0, each.find('(')));
    pzvOfferInserts(dialog, list, names);
}
