#include "column_attributes.h"

#include <cctype>
#include <cstdlib>

#include "store.h"

KX_COLUMNATTRIBUTES kxvmColumnAttributes(KX_TRANSACTION& transaction, const std::string& table,
                                         const std::string& column) {
    std::optional<KX_TEXTROWS> rows;
    for (const std::string sizes : {"c.width, c.height", "NULL, NULL"})
        if (!rows)
            rows = kxcatRun(transaction,
                            "SELECT c.format, c.edit_style, c.initial, r.expression, r.message, " + sizes +
                                " FROM kxcat_columns c LEFT JOIN kxcat_rules r ON r.name = c.rule_name"
                                " WHERE lower(c.table_name) = lower(?) AND lower(c.column_name) = lower(?)",
                            {table, column}, KX_DBMAY::READ);
    transaction.errorCode = 0;
    transaction.errorText.clear();
    if (!rows || rows->empty()) return {};
    const std::vector<std::string>& row = rows->front();
    return {row[0], row[1], row[2], row[3], row[4], std::atoi(row[5].c_str()), std::atoi(row[6].c_str())};
}

std::string kxvmRuleFor(std::string_view rule, std::string_view value) {
    const auto begins = [](unsigned char c) { return std::isalpha(c) || c >= 0x80; };
    const auto goesOn = [&](unsigned char c) { return begins(c) || std::isdigit(c) || c == '_' || c == '$'; };
    std::string made;
    char quote = 0;
    for (std::size_t at = 0; at < rule.size();) {
        const char c = rule[at];
        const char next = at + 1 < rule.size() ? rule[at + 1] : 0;
        if (c == '~' && (quote ? next == quote : next == '\'' || next == '"')) {
            made += rule.substr(at, 2);
            at += 2;
        } else if (!quote && c == '@' && begins(static_cast<unsigned char>(next))) {
            for (++at; at < rule.size() && goesOn(static_cast<unsigned char>(rule[at])); ++at) continue;
            made += value;
        } else {
            if (quote ? c == quote : c == '\'' || c == '"') quote = quote ? 0 : c;
            made += c;
            ++at;
        }
    }
    return made;
}
