#include "control/data/statement.h"

#include <algorithm>

#include "database/quoting.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

bool isNameCharacter(char c) {
    const auto byte = static_cast<unsigned char>(c);
    return std::isalnum(byte) || c == '_' || c == '$' || c == '#' || byte >= 0x80;
}

// The end of a quoted text or a comment that begins here; the beginning itself when none does.
std::size_t endOfUntouched(std::string_view sql, std::size_t at) {
    const auto after = [&](std::string_view end, std::size_t from) {
        const std::size_t found = sql.find(end, from);
        return found == std::string_view::npos ? sql.size() : found + end.size();
    };
    const std::string_view rest = sql.substr(at);
    if (rest.starts_with('\'') || rest.starts_with('"') || rest.starts_with('`'))
        return after(rest.substr(0, 1), at + 1);
    if (rest.starts_with("--")) return after("\n", at);
    if (rest.starts_with("/*")) return after("*/", at + 2);
    return at;
}

void appendValue(Statement& statement, const zve::Value& value) {
    const auto* list = std::get_if<zve::List>(&value);
    if (!list || !*list) {
        statement.sql += '?';
        statement.values.push_back(BoundNumber(value));
        return;
    }
    const std::vector<zve::Value>& items = (*list)->items;
    if (items.empty()) statement.sql += "NULL";
    for (std::size_t i = 0; i < items.size(); ++i) {
        statement.sql += i ? ", ?" : "?";
        statement.values.push_back(BoundNumber(items[i]));
    }
}

// With the number of the result, which is always the first.
std::string takeProcedure(zve::Scanner& scanner) {
    const auto word = [&] {
        scanner.skipBlanks();
        return scanner.word();
    };
    std::string name(word());
    if (std::ranges::all_of(name, [](unsigned char c) { return std::isdigit(c); })) name = word();
    if (zve::sameName(name, "execute")) name = word();
    if (scanner.take(';')) scanner.word();
    return name;
}

std::string callIn(KX_TRANSACTION& transaction, std::string_view text) {
    zve::Scanner scanner(text);
    const std::string name = takeProcedure(scanner);
    std::vector<std::string> values;
    for (std::string_view rest = zve::trimmed(text.substr(scanner.position())); !rest.empty();) {
        std::size_t end = 0;
        while (end < rest.size() && rest[end] != ',') end = std::max(endOfUntouched(rest, end), end + 1);
        end = std::min(end, rest.size());
        const std::string_view argument = rest.substr(0, end);
        const std::size_t equals = argument.find('=');
        const bool isNamed = equals < argument.find_first_of("'\":");
        values.emplace_back(zve::trimmed(isNamed ? argument.substr(equals + 1) : argument));
        rest.remove_prefix(std::min(end + 1, rest.size()));
    }
    return kxvmDbProcedureCall(transaction, name, values);
}

}  // namespace

KX_DBVALUE Bound(const zve::Value& value) {
    if (zve::isNull(value)) return {};
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    return zve::plainText(value);
}

zve::Value CellOf(const KX_DBVALUE& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    return {};
}

KX_DBVALUE BoundNumber(const zve::Value& value) {
    const auto* decimal = std::get_if<zve::Decimal>(&value);
    return decimal ? KX_DBVALUE(zve::toDouble(*decimal)) : Bound(value);
}

Statement BindArguments(std::string_view sql, const PZV_ARGLIST& arguments,
                        const std::vector<zve::Value>& values) {
    Statement statement;
    for (std::size_t at = 0; at < sql.size();) {
        if (const std::size_t end = endOfUntouched(sql, at); end > at) {
            statement.sql += sql.substr(at, end - at);
            at = end;
            continue;
        }
        std::size_t end = at + 1;
        // "::" is a cast.
        if (sql[at] == ':' && (at == 0 || sql[at - 1] != ':'))
            while (end < sql.size() && isNameCharacter(sql[end])) ++end;
        if (end == at + 1) {
            statement.sql += sql[at++];
            continue;
        }
        const std::string_view name = sql.substr(at + 1, end - at - 1);
        const auto argument = std::ranges::find_if(
            arguments.entries, [&](const auto& entry) { return zve::sameName(entry.name, name); });
        const auto index = static_cast<std::size_t>(argument - arguments.entries.begin());
        if (argument == arguments.entries.end())
            statement.error = "The retrieval argument \"" + std::string(name) + "\" isn't defined.";
        else if (index >= values.size())
            statement.error = "The retrieval argument \"" + std::string(name) + "\" has no value.";
        if (!statement.error.empty()) return statement;
        appendValue(statement, values[index]);
        at = end;
    }
    return statement;
}

std::string ProcedureIn(std::string_view text) {
    zve::Scanner scanner(text);
    return takeProcedure(scanner);
}

bool HasSource(const ZVE_OBJECTHEADER& header) {
    return header.dataSource == ZVE_DATASOURCE::SELECT || header.dataSource == ZVE_DATASOURCE::PROCEDURE;
}

Statement Retrieving(KX_TRANSACTION& transaction, const ZVE_OBJECTHEADER& header,
                     const std::vector<zve::Value>& values) {
    const bool isSelect = header.dataSource == ZVE_DATASOURCE::SELECT;
    return BindArguments(isSelect ? header.retrieve : callIn(transaction, header.retrieve), header.arguments,
                         values);
}

}  // namespace control
