#include "database/comparing.h"

#include "connection.h"
#include "database/quoting.h"
#include "database/words.h"
#include "sql_text.h"
#include "types.h"

#include <array>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {

// Where "=" alone wouldn't find a value again that was read before.
struct Comparison {
    const char* driver;
    KX_DBTYPE type;
    const char* text;  // %1: the column; the value may stand in it several times
};
constexpr Comparison kComparisons[] = {
    // Bytes are never equal to a text, and may stand in any column.
    // A column without a type has numbers that are equal to no text.
    {"QSQLITE", KXDB_LONGTEXT,
     "CASE typeof(%1) WHEN 'blob' THEN %1 = CAST(? AS BLOB) WHEN 'text' THEN %1 = ? COLLATE BINARY "
     "ELSE CAST(%1 AS NUMERIC) = ? END"},
    {"QSQLITE", KXDB_VARCHAR,
     "%1 IN (?, CAST(? AS BLOB), CASE CAST(CAST(? AS NUMERIC) AS TEXT) WHEN ? THEN CAST(? AS NUMERIC) END)"},
    {"QSQLITE", KXDB_DECIMAL, "%1 = CAST(? AS NUMERIC)"},
    {"QSQLITE", KXDB_DOUBLE, "%1 = CAST(? AS NUMERIC)"},
    // SQLite has no dates of its own, but texts in any of several forms.
    {"QSQLITE", KXDB_DATE, "? IN (%1, date(%1))"},
    // It knows no time of more than a day.
    {"QSQLITE", KXDB_TIME,
     "coalesce(strftime('%H:%M:%f', %1) = strftime('%H:%M:%f', ?), rtrim(%1, '0.') = rtrim(?, '0.'))"},
    {"QSQLITE", KXDB_DATETIME, "strftime('%Y-%m-%d %H:%M:%f', %1) = strftime('%Y-%m-%d %H:%M:%f', ?)"},
    // The time zone is the session's.
    {"QPSQL", KXDB_DATE, "CAST(%1 AS date) = ?"},
    {"QPSQL", KXDB_TIME, "CAST(%1 AS time) = ?"},
    {"QPSQL", KXDB_DATETIME, "CAST(%1 AS timestamp) = ?"},
    {"QPSQL", KXDB_DOUBLE, "CAST(%1 AS double precision) = CAST(? AS double precision)"},
    {"QPSQL", KXDB_REAL, "CAST(%1 AS real) = CAST(? AS real)"},
    // Some types can't be compared by themselves, and some have other texts than they are shown by.
    // The column may have become one of truth values, which come as 1 and 0.
    {"QPSQL", KXDB_LONGTEXT,
     "? COLLATE \"C\" IN (CAST(%1 AS text), concat(%1), "
     "CASE WHEN pg_typeof(%1) = CAST('bool' AS regtype) THEN translate(concat(%1), 'tf', '10') END)"},
    // The column may have become one of moments.
    {"QMYSQL", KXDB_DATE, "%1 BETWEEN ? AND ? + INTERVAL 86399999999 MICROSECOND"},
    {"QMYSQL", KXDB_DOUBLE, "abs(%1 - ?) <= abs(%1) / 1e15"},
    // Files may keep a FLOAT with the six digits that MariaDB itself tells.
    {"QMYSQL", KXDB_REAL, "abs(%1 - ?) <= abs(%1) / 190000"},
    {"QMYSQL", KXDB_LONGTEXT, "CAST(CONVERT(%1 USING utf8mb4) AS BINARY) = ?"},
};

// What is beyond the values of a type is shown as null.
constexpr Comparison kShownAsNull[] = {
    {"QSQLITE", KXDB_DATE, "trim(%1) = ''"},
    {"QSQLITE", KXDB_DATETIME, "trim(%1) = ''"},
    {"QSQLITE", KXDB_TIME, "trim(%1) = ''"},
    {"QSQLITE", KXDB_DECIMAL, "trim(%1) = ''"},
    {"QSQLITE", KXDB_DOUBLE, "trim(%1) = ''"},
    {"QSQLITE", KXDB_LONG, "trim(%1) = ''"},
    {"QSQLITE", KXDB_REAL, "trim(%1) = ''"},
    {"QPSQL", KXDB_DATE, "NOT isfinite(%1) OR %1 NOT BETWEEN '0001-01-01' AND '9999-12-31'"},
    {"QPSQL", KXDB_DATETIME, "NOT isfinite(%1) OR %1 < '0001-01-01' OR %1 >= '9999-12-31 24:00'"},
    {"QMYSQL", KXDB_DATE, "year(%1) * month(%1) * dayofmonth(%1) = 0"},
    {"QMYSQL", KXDB_DATETIME, "year(%1) * month(%1) * dayofmonth(%1) = 0"},
};

template <std::size_t Count>
std::string ComparisonIn(const Comparison (&table)[Count], const KX_DBCONNECTION& connection, KX_DBTYPE type,
                         const std::string& column) {
    for (const Comparison& comparison : table)
        if (comparison.type == type && connection.isKind(comparison.driver))
            return QString(comparison.text).replace("%1", QString::fromStdString(column)).toStdString();
    return {};
}

}  // namespace

std::string kxvmDbIsStill(const KX_TRANSACTION& transaction, const KX_DBSTORED& stored,
                          const KX_DBVALUE& value, KX_DBROW& values) {
    const auto& [column, type, decimals] = stored;
    const KX_DBCONNECTION& connection = *transaction.connection;
    if (value == KX_DBVALUE()) {
        const std::string other = ComparisonIn(kShownAsNull, connection, type, column);
        return other.empty() ? column + " IS NULL" : '(' + column + " IS NULL OR " + other + ')';
    }
    const auto compared = [&](const std::string& comparison) {
        values.insert(values.end(), kxdbPlaceholderCount(comparison, connection.dialect), value);
        return comparison;
    };
    // SQLite computes with doubles, and a rounded value stands for all that show the same.
    if (type == KXDB_DECIMAL && decimals.value_or(0) > 0 && connection.embedded())
        return compared("abs(" + column + " - CAST(? AS NUMERIC)) < max(0.6e-" + std::to_string(*decimals) +
                        ", abs(" + column + ") * 1e-12)");
    // One of more digits than a decimal has.
    const bool isRounded = type == KXDB_DECIMAL && std::holds_alternative<double>(value);
    const std::string comparison =
        ComparisonIn(kComparisons, connection, isRounded ? KXDB_DOUBLE : type, column);
    return compared(comparison.empty() ? column + " = ?" : comparison);
}

// As texts, for some types can't be compared by themselves.
std::string kxvmDbIsWritten(const std::string& column, const std::string& type, const KX_DBVALUE& value,
                            KX_DBROW& values) {
    values.push_back(value);
    return "CAST(" + column + " AS text) = CAST(CAST(? AS " + type + ") AS text)";
}

namespace {

// Values that are compared with a number or a moment in another form than they have.
constexpr Comparison kShown[] = {
    // Servers have a 0.1 of few digits that is equal to no other one.
    {"QPSQL", KXDB_REAL, "CAST(CAST(%1 AS text) AS double precision)"},
    {"QMYSQL", KXDB_REAL, "CAST(CAST(%1 AS char) AS double)"},
    // Other programs write a midnight behind it. Of a text that is no day, date() would leave nothing.
    {"QSQLITE", KXDB_DATE, "substr(%1, 1, 10)"},
    {"QSQLITE", KXDB_DATETIME, "datetime(%1)"},
    {"QSQLITE", KXDB_TIME, "time(%1)"},
};

std::string AsShown(const KX_DBCONNECTION& connection, const KX_DBASKED& asked) {
    if (connection.isKind("QPSQL") && kxdbIsTruth(asked.column)) return "CAST(" + asked.name + " AS int)";
    if (connection.isKind("QPSQL") && kxdbIsMoney(asked.column)) return "CAST(" + asked.name + " AS numeric)";
    // From the day's midnight on these mean the same with times and without.
    const bool isSame = asked.comparison == "<" || asked.comparison == ">=";
    const bool isDay = asked.name.starts_with("date(");
    if (asked.column.type == KXDB_DATE && (isSame || isDay)) return asked.name;
    const std::string shown = ComparisonIn(kShown, connection, asked.column.type, asked.name);
    // It may have been written so before.
    const bool isAlready = asked.name.starts_with(shown.substr(0, shown.find('(') + 1));
    return shown.empty() || isAlready ? asked.name : shown;
}

// The values that show alike, as they stand in SQL: the first, and the next one that shows otherwise.
struct Alike {
    std::string first, next;  // without a next one they are the largest that there are
};

// Those of a day or, where a time is told, of a second.
std::optional<Alike> AlikeMoments(const KX_TRANSACTION& transaction, const std::string& value) {
    int year = 0, hours = 0, minutes = 0, seconds = 0;
    unsigned month = 0, day = 0;
    constexpr std::size_t kDay = 10, kMoment = 19;
    const int parts = std::sscanf(value.c_str(), "%4d-%2u-%2u %2d:%2d:%2d", &year, &month, &day, &hours,
                                  &minutes, &seconds);
    const bool isDay = value.size() == kDay && parts == 3;
    if (!isDay && !(value.size() == kMoment && parts == 6)) return {};
    const auto inSql = [&](std::chrono::sys_seconds point) {
        const auto midnight = std::chrono::floor<std::chrono::days>(point);
        const std::chrono::year_month_day date(midnight);
        const std::chrono::hh_mm_ss time(point - midnight);
        std::array<char, 64> text{};
        std::snprintf(text.data(), text.size(), isDay ? "%04d-%02u-%02u" : "%04d-%02u-%02u %02d:%02d:%02d",
                      static_cast<int>(date.year()), static_cast<unsigned>(date.month()),
                      static_cast<unsigned>(date.day()), int(time.hours().count()),
                      int(time.minutes().count()), int(time.seconds().count()));
        return kxvmDbQuoteValue(transaction, isDay ? KXDB_DATE : KXDB_DATETIME, text.data()).value_or("NULL");
    };
    const std::chrono::sys_seconds first =
        std::chrono::sys_days(std::chrono::year(year) / int(month) / int(day)) + std::chrono::hours(hours) +
        std::chrono::minutes(minutes) + std::chrono::seconds(seconds);
    const std::chrono::sys_seconds next = first + (isDay ? std::chrono::days(1) : std::chrono::seconds(1));
    // Many write the last day for "without an end": no database knows what comes after it.
    const bool isLast = next >= std::chrono::sys_days(std::chrono::year(10000) / 1 / 1);
    return Alike{inSql(first), isLast ? "" : inSql(next)};
}

// Those of a second.
std::optional<Alike> AlikeTimes(const KX_TRANSACTION& transaction, const std::string& value) {
    constexpr std::size_t kTime = 8;
    int hours = 0, minutes = 0, seconds = 0;
    if (value.size() != kTime || std::sscanf(value.c_str(), "%2d:%2d:%2d", &hours, &minutes, &seconds) != 3)
        return {};
    const std::chrono::hh_mm_ss next(std::chrono::hours(hours) + std::chrono::minutes(minutes) +
                                     std::chrono::seconds(seconds + 1));
    std::array<char, 32> text{};
    std::snprintf(text.data(), text.size(), "%02d:%02d:%02d", int(next.hours().count()),
                  int(next.minutes().count()), int(next.seconds().count()));
    const auto inSql = [&](const std::string& time) {
        return kxvmDbQuoteValue(transaction, KXDB_TIME, time).value_or("NULL");
    };
    return Alike{inSql(value), inSql(text.data())};
}

constexpr int kSureDigits = 15;

// Those of the same sure digits.
std::optional<Alike> AlikeNumbers(const std::string& value) {
    const auto shown = [](double number) {
        std::array<char, 32> text{};
        std::snprintf(text.data(), text.size(), "%.*g", kSureDigits, number);
        return std::string(text.data());
    };
    char* end = nullptr;
    const double number = std::strtod(value.c_str(), &end);
    if (value.empty() || *end || !std::isfinite(number) || number == 0) return {};
    double first = number, next = number;
    for (double before = first; shown(before) == shown(number); before = std::nextafter(before, -HUGE_VAL))
        first = before;
    while (shown(next) == shown(number)) next = std::nextafter(next, HUGE_VAL);
    return Alike{kxdbDecimalText(first), kxdbDecimalText(next)};
}

// Those that a FLOAT can't keep apart.
std::optional<Alike> AlikeSingles(const std::string& value) {
    char* end = nullptr;
    const float number = std::strtof(value.c_str(), &end);
    if (value.empty() || *end || !std::isfinite(number) || number == 0) return {};
    const auto inSql = [](float single) { return kxdbDecimalText(single) + "e0"; };
    const float next = std::nextafter(number, HUGE_VALF);
    return Alike{inSql(number), std::isfinite(next) ? inSql(next) : ""};
}

std::optional<Alike> AlikeValues(const KX_TRANSACTION& transaction, const KX_DBASKED& asked) {
    switch (asked.column.type) {
        case KXDB_DATETIME:
            return AlikeMoments(transaction, asked.value);
        case KXDB_TIME:
            // SQLite's time() leaves out the parts of a second.
            if (transaction.connection->embedded()) return {};
            return AlikeTimes(transaction, asked.value);
        case KXDB_DECIMAL:
            // SQLite reckons with doubles, but keeps whole numbers that are longer.
            if (!transaction.connection->embedded() || asked.value.size() > kSureDigits) return {};
            return AlikeNumbers(asked.value);
        case KXDB_DOUBLE:
            return AlikeNumbers(asked.value);
        case KXDB_REAL:
            // Older conditions compare the text of six digits that MariaDB makes of it.
            if (!transaction.connection->isKind("QMYSQL") || asked.name.starts_with("CAST(")) return {};
            return AlikeSingles(asked.value);
        default:
            return {};
    }
}

std::string ComparedWithAlike(const std::string& shown, std::string_view comparison, const Alike& alike) {
    const auto& [first, next] = alike;
    const std::string untilTheyEnd = next.empty() ? shown + " IS NOT NULL" : shown + " < " + next;
    const std::string afterwards = next.empty() ? "1 = 0" : shown + " >= " + next;
    if (comparison == "=") return shown + " >= " + first + " AND " + untilTheyEnd;
    if (comparison == "<>" || comparison == "!=")
        return '(' + shown + " < " + first + " OR " + afterwards + ')';
    if (comparison == "<=") return untilTheyEnd;
    if (comparison == ">") return afterwards;
    return shown + ' ' + std::string(comparison) + ' ' + first;
}

}  // namespace

std::string kxvmDbComparable(const KX_TRANSACTION& transaction, const KX_DBCOLUMN& column,
                             const std::string& name) {
    const bool isOnlyShown = transaction.connection->isKind("QPSQL") && kxdbIsOnlyShown(column);
    return isOnlyShown ? "CAST(" + name + " AS text)" : name;
}

std::string kxvmDbDayOf(const KX_TRANSACTION& transaction, KX_DBTYPE type, const std::string& name) {
    if (!transaction.connection->embedded()) return "CAST(" + name + " AS date)";
    return type == KXDB_DATE ? ComparisonIn(kShown, *transaction.connection, type, name)
                             : "date(" + name + ')';
}

std::string kxvmDbMidnightOf(const KX_TRANSACTION& transaction, const std::string& name) {
    return transaction.connection->embedded() ? "datetime(" + name + ')' : name;
}

std::string kxvmDbAsked(const KX_TRANSACTION& transaction, const KX_DBASKED& asked,
                        const std::function<std::string()>& write) {
    const std::string comparison = ' ' + asked.comparison + ' ';
    const std::string_view last = std::string_view(asked.comparison).substr(asked.comparison.rfind(' ') + 1);
    if (kxdbIsSameWord(last, "null")) return asked.name + ' ' + asked.comparison;
    const KX_DBCONNECTION& connection = *transaction.connection;
    // SQLite keeps times in any column.
    const bool hasTime = asked.value.find(':') != std::string::npos;
    if (asked.column.type == KXDB_DATE && hasTime && connection.embedded()) {
        KX_DBASKED moment = asked;
        moment.column.type = KXDB_DATETIME;
        return kxvmDbAsked(transaction, moment, write);
    }
    const std::string comparable = kxvmDbComparable(transaction, asked.column, asked.name);
    if (comparable != asked.name || kxdbIsSameWord(last, "like")) return comparable + comparison + write();
    if (const auto alike = AlikeValues(transaction, asked)) {
        const bool isSingle = asked.column.type == KXDB_REAL;
        return ComparedWithAlike(isSingle ? asked.name : AsShown(connection, asked), asked.comparison,
                                 *alike);
    }
    // SQLite counts parts of a second only when it is told to.
    const bool isTime = asked.column.type == KXDB_TIME;
    if ((isTime || asked.column.type == KXDB_DATETIME) && connection.embedded() &&
        asked.value.find('.') != std::string::npos) {
        const auto exactly = [&](const std::string& moment) {
            return (isTime ? "strftime('%H:%M:%f', " : "strftime('%Y-%m-%d %H:%M:%f', ") + moment + ')';
        };
        return exactly(asked.name) + comparison + exactly(write());
    }
    return AsShown(connection, asked) + comparison + write();
}
