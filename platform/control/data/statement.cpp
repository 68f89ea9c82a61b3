#include "control/data/statement.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/control.h"
#include "database/quoting.h"
#include "database/sql_text.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"

namespace control {
namespace {

std::size_t IndexOf(const PZV_ARGLIST& arguments, std::string_view name) {
    const auto isMeant = [&](const auto& entry) { return zve::sameName(entry.name, name); };
    return static_cast<std::size_t>(std::ranges::find_if(arguments.entries, isMeant) -
                                    arguments.entries.begin());
}

void AppendValue(Statement& statement, std::string& sql, const zve::Value& value) {
    const auto* list = std::get_if<zve::List>(&value);
    if (!list || !*list) {
        sql += '?';
        statement.values.push_back(BoundNumber(value));
        return;
    }
    const std::vector<zve::Value>& items = (*list)->items;
    if (items.empty()) sql += "NULL";
    for (std::size_t i = 0; i < items.size(); ++i) {
        sql += i ? ", ?" : "?";
        statement.values.push_back(BoundNumber(items[i]));
    }
}

// Behind the number of the result, if there is one.
std::string TakeProcedure(std::string_view text, zve::Scanner& scanner) {
    const auto word = [&] {
        scanner.skipBlanks();
        return scanner.word();
    };
    std::string name(word());
    if (std::ranges::all_of(name, ascii::isDigit)) name = word();
    if (zve::sameName(name, "execute")) name = word();
    // A name may have blanks: it ends at the number of its group.
    const std::string_view rest = text.substr(scanner.position());
    const std::size_t end = rest.find_first_of(";=:'\"");
    if (end != rest.npos && rest[end] == ';') {
        name += rest.substr(0, end);
        scanner.moveTo(scanner.position() + end + 1);
        scanner.word();
    }
    return name;
}

std::string CallIn(KX_TRANSACTION& transaction, std::string_view text) {
    zve::Scanner scanner(text);
    const std::string name = TakeProcedure(text, scanner);
    std::vector<std::string> values;
    const std::string_view rest = zve::trimmed(text.substr(scanner.position()));
    const auto take = [&](std::string_view argument) {
        const std::size_t equals = argument.find('=');
        const bool isNamed = equals < argument.find_first_of("'\":");
        values.emplace_back(zve::trimmed(isNamed ? argument.substr(equals + 1) : argument));
    };
    std::size_t begin = 0;
    for (const std::string_view word : kxdbWords(rest, kxvmDbDialect(transaction))) {
        if (word != ",") continue;
        const auto end = static_cast<std::size_t>(word.data() - rest.data());
        take(rest.substr(begin, end - begin));
        begin = end + 1;
    }
    if (!rest.empty()) take(rest.substr(begin));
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
    if (const auto* bytes = std::get_if<KX_DBBYTES>(&value)) return bytes->data;
    return {};
}

KX_DBVALUE BoundNumber(const zve::Value& value) {
    const auto* decimal = std::get_if<zve::Decimal>(&value);
    return decimal ? KX_DBVALUE(zve::toDouble(*decimal)) : Bound(value);
}

Statement BindArguments(std::string_view sql, KX_DBDIALECT dialect, const PZV_ARGLIST& arguments,
                        const std::vector<zve::Value>& values) {
    Statement statement;
    statement.sql = kxdbReplaceArguments(sql, dialect, [&](std::string_view name) {
        const std::size_t index = IndexOf(arguments, name);
        std::string written;
        if (index < arguments.entries.size() && index < values.size())
            AppendValue(statement, written, values[index]);
        else if (statement.error.empty())
            statement.error = "The retrieval argument \"" + std::string(name) +
                              (index < arguments.entries.size() ? "\" has no value." : "\" isn't defined.");
        return written;
    });
    return statement;
}

std::string ProcedureIn(std::string_view text) {
    zve::Scanner scanner(text);
    return TakeProcedure(text, scanner);
}

bool HasSource(const ZVE_OBJECTHEADER& header) {
    return header.dataSource == ZVE_DATASOURCE::SELECT || header.dataSource == ZVE_DATASOURCE::PROCEDURE;
}

Statement Retrieving(KX_TRANSACTION& transaction, const ZVE_OBJECTHEADER& header,
                     const std::vector<zve::Value>& values) {
    const bool isSelect = header.dataSource == ZVE_DATASOURCE::SELECT;
    const std::string sql = isSelect ? header.retrieve : CallIn(transaction, header.retrieve);
    Statement statement = BindArguments(sql, kxvmDbDialect(transaction), header.arguments, values);
    if (isSelect) return statement;
    statement.may = KX_DBMAY::CHANGE;
    statement.result = std::max(std::atoi(header.retrieve.c_str()), 1);
    return statement;
}

}  // namespace control

bool zveIsProcedureCall(std::string_view source) {
    source = zve::trimmed(source);
    return !source.empty() && (ascii::isDigit(source[0]) || zve::beginsWithName(source, "execute"));
}

std::string zveSelectToSQL(KX_TRANSACTION& transaction, const std::string& text, const PZV_ARGLIST& arguments,
                           int& index) {
    using namespace control;
    const std::string sql = zveIsProcedureCall(text) ? CallIn(transaction, text) : text;
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    Statement statement =
        BindArguments(sql, dialect, arguments, std::vector<zve::Value>(arguments.entries.size()));
    std::vector<bool> isUsed(arguments.entries.size());
    index = ZVE_UNDEFINED_ARGUMENT;
    if (!statement.error.empty()) return {};
    for (const std::string_view place : kxdbArguments(sql, dialect))
        isUsed[IndexOf(arguments, place.substr(1))] = true;
    const auto unused = std::ranges::find(isUsed, false);
    index = unused == isUsed.end() ? ZVE_ALL_ARGUMENTS_USED : static_cast<int>(unused - isUsed.begin());
    return std::move(statement.sql);
}
