#include "control/data/retrieval_statement.h"

#include <algorithm>
#include <charconv>
#include <span>

#include "ascii/ascii.h"
#include "ascii/utf8.h"
#include "control/control.h"
#include "database/lasting.h"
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
        sql += WriteCompared(value, statement.values);
        return;
    }
    const std::vector<zve::Value>& items = (*list)->items;
    if (items.empty()) sql += "NULL";
    for (std::size_t i = 0; i < items.size(); ++i)
        sql += (i ? ", " : "") + WriteCompared(items[i], statement.values);
}

// Behind the number of the result, if there is one.
std::string ReadProcedure(std::string_view text, zve::Scanner& scanner) {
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

std::optional<zve::Value> NumberIn(const std::string& text) {
    const char* const begin = text.data() + text.starts_with('+');
    const char* const end = text.data() + text.size();
    std::int64_t whole = 0;
    double real = 0;
    if (std::from_chars(begin, end, whole).ptr == end) return zve::Value(whole);
    const bool isReal = text.find_first_not_of("+-.0123456789eE") == text.npos && begin != end &&
                        std::from_chars(begin, end, real).ptr == end;
    return isReal ? std::optional(zve::Value(real)) : std::nullopt;
}

std::optional<zve::Value> ConstantIn(std::span<const std::string_view> words, KX_DBDIALECT dialect) {
    std::string text;
    for (const std::string_view word : words) text += word;
    // What begins with an at sign is a variable for an answer.
    if (kxdbIsOneOf(text, {"null", "default"}) || (words.size() == 2 && words[0] == "@")) return zve::Value();
    if (kxdbIsOneOf(text, {"true", "false"})) return zve::Value(std::int64_t{kxdbIsSameWord(text, "true")});
    const auto quoted = words.size() == 1 ? kxdbTextIn(text, dialect) : std::nullopt;
    return quoted ? std::optional(zve::Value(*quoted)) : NumberIn(text);
}

std::string WrittenIn(std::span<const std::string_view> words) {
    return words.empty() ? "" : std::string(words[0].data(), words.back().data() + words.back().size());
}

// What retrieves rows, and what it takes.
struct Source {
    std::string sql;
    PZV_ARGLIST arguments;
    std::vector<zve::Value> values;
    std::string error{};
    KX_DBMAY may = KX_DBMAY::READ;
};

// The call has nothing of the text but names and values: its constants become arguments, too. Only a SELECT
// that the procedure runs stays there, to be read and held to the same as any other.
void WriteCall(KX_TRANSACTION& transaction, Source& source) {
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    zve::Scanner scanner(source.sql);
    const std::string procedure = ReadProcedure(source.sql, scanner);
    const bool runsText = kxdbRunsText(kxvmDbTableIn(procedure).name, dialect);
    source.may = runsText ? KX_DBMAY::READ : KX_DBMAY::CHANGE;
    const std::vector<std::string_view> words =
        kxdbWords(std::string_view(source.sql).substr(scanner.position()), dialect);
    std::vector<KX_DBPASSED> passed;
    for (std::span<const std::string_view> rest = words; !rest.empty();) {
        auto argument = rest.first(std::size_t(std::ranges::find(rest, ",") - rest.begin()));
        rest = rest.subspan(std::min(argument.size() + 1, rest.size()));
        std::string name;
        const auto equals = std::ranges::find(argument, "=");
        if (equals != argument.end()) {
            if (equals != argument.begin()) name = kxvmDbNameIn(transaction, *std::prev(equals));
            argument = argument.subspan(std::size_t(equals - argument.begin()) + 1);
        }
        if (argument.size() > 1 && argument[0] == ":") {
            const std::string place = WrittenIn(argument);
            const auto named = kxdbArguments(place, dialect);
            if (named.size() == 1 && named[0] == place) {
                passed.push_back({name, place});
                continue;
            }
        }
        const auto constant = ConstantIn(argument, dialect);
        if (!constant) {
            source.error = "A procedure takes only values and retrieval arguments.";
            return;
        }
        if (runsText) {
            passed.push_back({name, WrittenIn(argument)});
            continue;
        }
        const std::string own = "kx$value" + std::to_string(passed.size());
        passed.push_back({name, ':' + own});
        source.arguments.entries.insert(source.arguments.entries.begin(), {own, 0});
        source.values.insert(source.values.begin(), *constant);
    }
    source.sql = kxvmDbProcedureCall(transaction, procedure, passed);
    if (source.sql.empty() && transaction.connection) source.error = transaction.errorText;
}

}  // namespace

KX_DBVALUE Bound(const zve::Value& value) {
    if (zve::isNull(value)) return {};
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    std::string text = zve::plainText(value);
    if (!ascii::isUtf8(text, [] { return true; })) return KX_DBBYTES{std::move(text)};
    return text;
}

zve::Value CellOf(const KX_DBVALUE& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    if (const auto* number = std::get_if<double>(&value)) return *number;
    if (const auto* bytes = std::get_if<KX_DBBYTES>(&value)) return bytes->data;
    return {};
}

std::string WriteCompared(const zve::Value& value, KX_DBROW& values) {
    if (std::holds_alternative<zve::Decimal>(value)) {
        const zve::Value whole = zve::roundTo(value, 0);
        const bool isWhole = zve::compare(whole, value) == std::strong_ordering::equal;
        if (!isWhole || !std::holds_alternative<std::int64_t>(whole))
            return '(' + zve::plainText(value) + ')';
        values.push_back(Bound(whole));
    } else {
        values.push_back(Bound(value));
    }
    return "?";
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
    return ReadProcedure(text, scanner);
}

bool HasSource(const ZVE_OBJECTHEADER& header) {
    return header.dataSource == ZVE_DATASOURCE::SELECT || header.dataSource == ZVE_DATASOURCE::PROCEDURE;
}

Statement Retrieving(KX_TRANSACTION& transaction, const ZVE_OBJECTHEADER& header,
                     const std::vector<zve::Value>& values) {
    const bool isSelect = header.dataSource == ZVE_DATASOURCE::SELECT;
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    if (isSelect) return BindArguments(header.retrieve, dialect, header.arguments, values);
    Source source{header.retrieve, header.arguments, values};
    WriteCall(transaction, source);
    Statement statement = BindArguments(source.sql, dialect, source.arguments, source.values);
    if (!source.error.empty()) statement.error = source.error;
    statement.may = source.may;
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
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    Source source{text, arguments, std::vector<zve::Value>(arguments.entries.size())};
    if (zveIsProcedureCall(text)) WriteCall(transaction, source);
    Statement statement = BindArguments(source.sql, dialect, source.arguments, source.values);
    std::vector<bool> isUsed(arguments.entries.size());
    index = ZVE_UNDEFINED_ARGUMENT;
    if (!statement.error.empty() || !source.error.empty()) return {};
    for (const std::string_view place : kxdbArguments(source.sql, dialect)) {
        const std::size_t used = IndexOf(arguments, place.substr(1));
        if (used < isUsed.size()) isUsed[used] = true;
    }
    const auto unused = std::ranges::find(isUsed, false);
    index = unused == isUsed.end() ? ZVE_ALL_ARGUMENTS_USED : static_cast<int>(unused - isUsed.begin());
    return std::move(statement.sql);
}
