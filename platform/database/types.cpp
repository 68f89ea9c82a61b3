#include "types.h"

#include "ascii/ascii.h"
#include "database/first_rows.h"
#include "database/select.h"
#include "singles.h"
#include "sql_text.h"

#include <QDateTime>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace {

struct TypeName {
    std::string_view name;
    KX_DBTYPE type;
    bool hasDecimals = false;
};

// A name also stands for the longer ones that begin with it, so longer names come first.
constexpr TypeName kTypeNames[] = {
    {"character varying", KXDB_VARCHAR},
    {"char varying", KXDB_VARCHAR},
    {"character large", KXDB_LONGTEXT},
    {"char", KXDB_CHAR},
    {"nchar", KXDB_CHAR},
    {"bpchar", KXDB_CHAR},
    {"varchar", KXDB_VARCHAR},
    {"nvarchar", KXDB_VARCHAR},
    {"text", KXDB_LONGTEXT},
    {"ntext", KXDB_LONGTEXT},
    {"longtext", KXDB_LONGTEXT},
    {"mediumtext", KXDB_LONGTEXT},
    {"tinytext", KXDB_LONGTEXT},
    {"clob", KXDB_LONGTEXT},
    {"nclob", KXDB_LONGTEXT},
    {"datetime", KXDB_DATETIME},
    {"timestamp", KXDB_DATETIME},
    {"date", KXDB_DATE},
    {"time", KXDB_TIME},
    {"bigint", KXDB_DECIMAL},  // more digits than a long holds
    {"int8", KXDB_DECIMAL},
    {"bigserial", KXDB_DECIMAL},
    {"unsigned", KXDB_ULONG},
    {"interval", KXDB_VARCHAR},
    {"int", KXDB_LONG},
    {"smallint", KXDB_LONG},
    {"tinyint", KXDB_LONG},
    {"mediumint", KXDB_LONG},
    {"serial", KXDB_LONG},
    {"bool", KXDB_LONG},
    {"bit", KXDB_LONG},
    {"dec", KXDB_DECIMAL, true},
    {"numeric", KXDB_DECIMAL, true},
    {"number", KXDB_DECIMAL, true},
    {"money", KXDB_DECIMAL, true},
    {"double", KXDB_DOUBLE},
    {"float", KXDB_DOUBLE},
    {"real", KXDB_REAL},
    {"blob", KXDB_BLOB},
    {"longblob", KXDB_BLOB},
    {"mediumblob", KXDB_BLOB},
    {"tinyblob", KXDB_BLOB},
    {"binary", KXDB_BLOB},
    {"varbinary", KXDB_BLOB},
    {"bytea", KXDB_BLOB},
    {"image", KXDB_BLOB},
};

// The servers' own numbers for the types of a result.
struct NativeType {
    int number;
    std::string_view name;
};

constexpr NativeType kPostgresTypes[] = {
    {16, "bool"},    {17, "bytea"},       {18, "char"},        {20, "bigint"},    {21, "smallint"},
    {23, "int"},     {25, "text"},        {114, "text"},       {142, "text"},     {700, "real"},
    {701, "double"}, {790, "money"},      {1042, "char"},      {1043, "varchar"}, {1082, "date"},
    {1083, "time"},  {1114, "timestamp"}, {1184, "timestamp"}, {1700, "numeric"}, {3802, "text"},
};

// Those of texts and bytes are the same.
constexpr NativeType kMySqlTypes[] = {
    {0, "decimal"}, {1, "tinyint"},   {2, "smallint"}, {3, "int"},  {4, "real"},
    {5, "double"},  {7, "timestamp"}, {8, "bigint"},   {9, "int"},  {10, "date"},
    {11, "time"},   {12, "datetime"}, {13, "int"},     {16, "bit"}, {246, "decimal"},
};

std::uint32_t NumberAt(std::string_view text, std::size_t position) {
    if (position == std::string_view::npos) return 0;
    text.remove_prefix(std::min(text.size(), text.find_first_not_of(' ', position + 1)));
    std::uint32_t number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::string TextOf(const QString& text) {
    return text.toStdString();
}

std::string TextOf(QTime time) {
    return TextOf(time.toString(time.msec() ? u"HH:mm:ss.zzz" : u"HH:mm:ss"));
}

}  // namespace

void kxdbApplyDeclaredType(std::string_view declared, KX_DBCOLUMN& column) {
    std::string lower(declared);
    std::ranges::transform(lower, lower.begin(), ascii::toLower);
    const auto found = std::find_if(std::begin(kTypeNames), std::end(kTypeNames),
                                    [&](const TypeName& t) { return lower.starts_with(t.name); });
    column.type = found == std::end(kTypeNames) ? KXDB_VARCHAR : found->type;
    column.length = NumberAt(lower, lower.find('('));
    const bool isOpen = found != std::end(kTypeNames) && found->hasDecimals && lower.find('(') == lower.npos;
    column.decimals = isOpen ? kDbAnyDecimals : NumberAt(lower, lower.find(','));
}

void kxdbUseAsText(KX_DBCOLUMN& column) {
    constexpr std::uint32_t kBytes = 4;  // of the longest character
    constexpr std::uint32_t kLongest = 65535 / kBytes;
    column.length /= kBytes;
    const bool isLong = !column.length || column.length >= kLongest;
    if (isLong || column.type == KXDB_BLOB) column.type = isLong ? KXDB_LONGTEXT : KXDB_VARCHAR;
}

namespace {

constexpr std::uint32_t kMoneyDecimals = 2;

void ApplyPostgresType(const QSqlField& field, KX_DBCOLUMN& column) {
    const auto known = std::ranges::find(kPostgresTypes, field.typeID(), &NativeType::number);
    // Any other comes as a text, whatever its length in the database.
    const bool isKnown = known != std::end(kPostgresTypes);
    kxdbApplyDeclaredType(isKnown ? known->name : "text", column);
    column.length = isKnown ? std::max(field.length(), 0) : 0;
    const bool isOpen = column.type == KXDB_DECIMAL && known->name == "numeric" && field.precision() < 0;
    if (column.type == KXDB_DECIMAL)
        column.decimals = isOpen ? kDbAnyDecimals : std::max(field.precision(), 0);
    constexpr int kNeverEqual[] = {114, 142, 600, 604};  // json, xml, point, polygon
    if (std::ranges::find(kNeverEqual, field.typeID()) != std::end(kNeverEqual)) column.decimals = 1;
    if (isKnown && known->name == "money") {
        column.length = 0;
        column.decimals = kMoneyDecimals;
    }
}

void ApplyMySqlType(const QSqlField& field, KX_DBCOLUMN& column) {
    const auto known = std::ranges::find(kMySqlTypes, field.typeID(), &NativeType::number);
    const bool isUnsigned = column.type == KXDB_ULONG;
    if (known != std::end(kMySqlTypes)) kxdbApplyDeclaredType(known->name, column);
    if (isUnsigned && column.type == KXDB_LONG) column.type = KXDB_ULONG;
    column.length = std::max(field.length(), 0);
    if (column.type == KXDB_DECIMAL) {
        column.decimals = field.precision();
        column.length -= column.decimals ? 2 : 1;  // for the sign and the point
    }
    if (column.type == KXDB_CHAR || column.type == KXDB_VARCHAR) kxdbUseAsText(column);
}

}  // namespace

// Any other whole number has two bytes at least, and any other decimal says its digits or takes any decimals.
bool kxdbIsTruth(const KX_DBCOLUMN& column) {
    return column.type == KXDB_LONG && column.length == 1;
}
bool kxdbIsMoney(const KX_DBCOLUMN& column) {
    return column.type == KXDB_DECIMAL && !column.length && column.decimals == kMoneyDecimals;
}
// No other text has decimals.
bool kxdbIsOnlyShown(const KX_DBCOLUMN& column) {
    return column.type == KXDB_LONGTEXT && column.decimals;
}

void kxdbApplyFieldType(const QSqlField& field, QSqlDriver::DbmsType database, KX_DBCOLUMN& column) {
    kxdbApplyValueType(QVariant(field.metaType()), column);
    if (database == QSqlDriver::PostgreSQL) return ApplyPostgresType(field, column);
    if (database == QSqlDriver::MySqlServer) return ApplyMySqlType(field, column);
    column.length = std::max(field.length(), 0);
    if (column.type == KXDB_DOUBLE && field.length() > 0 && field.precision() >= 0) {
        column.type = KXDB_DECIMAL;
        column.decimals = field.precision();
    }
}

// SQLite reckons days and times as texts.
static KX_DBTYPE TypeOfText(const QString& text) {
    for (const auto& [form, type] : {std::pair("yyyy-MM-dd", KXDB_DATE),
                                     {"HH:mm:ss", KXDB_TIME},
                                     {"yyyy-MM-dd HH:mm:ss", KXDB_DATETIME}})
        if (QDateTime::fromString(text, QLatin1String(form)).isValid()) return type;
    return KXDB_VARCHAR;
}

void kxdbApplyValueType(const QVariant& value, KX_DBCOLUMN& column) {
    switch (value.typeId()) {
        case QMetaType::Bool:
        case QMetaType::Int:
        case QMetaType::Short:
        case QMetaType::Char:
        case QMetaType::SChar:
        case QMetaType::UChar:
        case QMetaType::LongLong:
            column.type = KXDB_LONG;
            break;
        case QMetaType::UShort:
        case QMetaType::UInt:
        case QMetaType::ULongLong:
            column.type = KXDB_ULONG;
            break;
        case QMetaType::Float:
            column.type = KXDB_REAL;
            break;
        case QMetaType::Double:
            column.type = KXDB_DOUBLE;
            break;
        case QMetaType::QDate:
            column.type = KXDB_DATE;
            break;
        case QMetaType::QTime:
            column.type = KXDB_TIME;
            break;
        case QMetaType::QDateTime:
            column.type = KXDB_DATETIME;
            break;
        case QMetaType::QByteArray:
            column.type = KXDB_BLOB;
            break;
        default:
            column.type = TypeOfText(value.toString());
    }
}

void kxdbApplyRounding(std::string_view select, KX_DBDIALECT dialect, std::vector<KX_DBCOLUMN>& columns) {
    const auto items =
        kxdbItemsOfColumns(kxdbSplitSelect(select, dialect).value_or(KX_DBSELECT{}).items, columns.size());
    for (std::size_t i = 0; i < columns.size(); ++i) {
        // Servers tell the decimals of their own, which SQLite only takes from a column that was reckoned
        // with.
        const bool isOpen = columns[i].type == KXDB_DOUBLE ||
                            (columns[i].type == KXDB_DECIMAL && dialect.kind == KX_DBDIALECT::SQLITE);
        if (!isOpen) continue;
        const std::uint32_t decimals = kxdbRoundedTo(kxdbReadColumn(items[i], dialect).expression, dialect);
        if (!decimals) continue;
        columns[i].type = KXDB_DECIMAL;
        columns[i].decimals = decimals;
    }
}

std::string kxdbDecimalText(double number) {
    std::array<char, 400> digits;  // the largest number has 309
    const auto end =
        std::to_chars(digits.data(), digits.data() + digits.size(), number, std::chars_format::fixed);
    return {digits.data(), end.ptr};
}

std::uint32_t kxdbDecimalsIn(double number) {
    constexpr double kMostDigits = 1e12;
    constexpr double kNoise = 1e-14;  // of reckoning, for each one
    std::uint32_t decimals = 0;
    for (double whole = std::abs(number); whole < kMostDigits; whole *= 10, ++decimals)
        if (std::abs(whole - std::round(whole)) <= whole * kNoise) return decimals;
    return kDbAnyDecimals;
}

KX_DBVALUE kxdbFromVariant(const QVariant& value) {
    if (value.isNull()) return {};
    switch (value.typeId()) {
        case QMetaType::Bool:
        case QMetaType::Int:
        case QMetaType::UInt:
        case QMetaType::Short:
        case QMetaType::LongLong:
            return std::int64_t(value.toLongLong());
        case QMetaType::ULongLong:
            if (value.toULongLong() > std::uint64_t(INT64_MAX)) return TextOf(value.toString());
            return std::int64_t(value.toLongLong());
        case QMetaType::Float:
        case QMetaType::Double:
            return value.toDouble();
        case QMetaType::QByteArray:
            return KX_DBBYTES{value.toByteArray().toStdString()};
        case QMetaType::QDate:
            return TextOf(value.toDate().toString(Qt::ISODate));
        case QMetaType::QTime:
            return TextOf(value.toTime());
        case QMetaType::QDateTime: {
            const QDateTime moment = value.toDateTime();
            return TextOf(moment.date().toString(Qt::ISODate)) + ' ' + TextOf(moment.time());
        }
        default:
            return TextOf(value.toString());
    }
}

namespace {

// "-$1,234.50" is "-1234.50".
std::string PlainDecimal(std::string_view text) {
    const std::size_t point = text.find_last_of(".,");
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (ascii::isDigit(text[i]))
            plain += text[i];
        else if (i == point)
            plain += '.';
        else if (text[i] == '-' || text[i] == '(')
            plain.insert(0, 1, '-');
    }
    return plain;
}

std::int64_t NumberOfBits(std::string_view bytes) {
    std::int64_t number = 0;
    for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

template <class Number>
KX_DBVALUE NumberIn(std::string_view text) {
    Number number{};
    const char* const end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    if (read.ec != std::errc() || read.ptr != end) return {};
    if constexpr (std::is_floating_point_v<Number>)
        if (!std::isfinite(number)) return std::string(text);  // "NaN", as among decimals
    return number;
}

// It has no end, or ends with zeros: the server only stops somewhere.
bool IsQuotient(std::string_view text) {
    return text.size() > std::min(text.find('.'), text.size()) + 1 + kDbMostDecimals;
}

// Without the time zone, which is the session's. MariaDB's times may be longer than a day, or negative.
KX_DBVALUE MomentIn(std::string_view text) {
    constexpr std::size_t kBehindYear = 4, kBehindDay = 10;
    const std::size_t colon = text.find(':');
    const bool hasDate = text.size() >= kBehindDay && text[kBehindYear] == '-';
    const bool isNoDay = text.starts_with("0000") || text.find("-00") < kBehindDay || text.ends_with("BC");
    const bool isTime = colon <= 4 && text.find('-', 1) > colon;
    if (hasDate ? isNoDay : !isTime) return {};
    const std::size_t zone = colon == text.npos ? text.npos : text.find_first_of("+-", colon);
    return std::string(text.substr(0, zone));
}

}  // namespace

KX_DBFORM kxdbFormOf(const QSqlField& field, QSqlDriver::DbmsType database, KX_DBTYPE type) {
    struct Special {
        QSqlDriver::DbmsType database;
        int type;
        KX_DBFORM form;
    };
    constexpr Special kSpecials[] = {
        {QSqlDriver::PostgreSQL, 16, KX_DBFORM::TRUTH},  {QSqlDriver::PostgreSQL, 17, KX_DBFORM::HEXBYTES},
        {QSqlDriver::PostgreSQL, 790, KX_DBFORM::MONEY}, {QSqlDriver::PostgreSQL, 1042, KX_DBFORM::PADDED},
        {QSqlDriver::MySqlServer, 16, KX_DBFORM::BITS},
    };
    for (const Special& special : kSpecials)
        if (special.database == database && special.type == field.typeID()) return special.form;
    switch (type) {
        case KXDB_LONG:
        case KXDB_ULONG:
            return KX_DBFORM::WHOLE;
        case KXDB_DOUBLE:
        case KXDB_REAL:
            return KX_DBFORM::REAL;
        case KXDB_DATE:
        case KXDB_TIME:
        case KXDB_DATETIME:
            return KX_DBFORM::MOMENT;
        case KXDB_BLOB:
            return KX_DBFORM::BYTES;
        case KXDB_DECIMAL:
            return database == QSqlDriver::PostgreSQL && field.tableName().isEmpty() ? KX_DBFORM::COMPUTED
                                                                                     : KX_DBFORM::TEXT;
        default:
            return KX_DBFORM::TEXT;
    }
}

KX_DBVALUE kxdbFromServer(std::string_view text, KX_DBFORM form) {
    switch (form) {
        case KX_DBFORM::WHOLE:
            return NumberIn<std::int64_t>(text);
        case KX_DBFORM::REAL:
            return NumberIn<double>(text);
        case KX_DBFORM::SINGLE: {
            KX_DBVALUE value = NumberIn<double>(text);
            if (auto* const number = std::get_if<double>(&value)) *number = kxdbShortSingle(*number);
            return value;
        }
        case KX_DBFORM::TRUTH:
            return std::int64_t{text == "t"};
        case KX_DBFORM::MONEY:
            return PlainDecimal(text);
        case KX_DBFORM::BITS:
            return NumberOfBits(text);
        case KX_DBFORM::HEXBYTES:
            return KX_DBBYTES{
                QByteArray::fromHex({text.data() + 2, qsizetype(text.size()) - 2}).toStdString()};
        case KX_DBFORM::BYTES:
            return KX_DBBYTES{std::string(text)};
        case KX_DBFORM::PADDED:
            return std::string(text.substr(0, text.find_last_not_of(' ') + 1));
        case KX_DBFORM::MOMENT:
            return MomentIn(text);
        case KX_DBFORM::COMPUTED:
            return IsQuotient(text) ? NumberIn<double>(text) : std::string(text);
        default:
            return std::string(text);
    }
}

KX_DBVALUE kxdbFromVariant(const QVariant& value, KX_DBTYPE type) {
    KX_DBVALUE converted = kxdbFromVariant(value);
    auto* const text = std::get_if<std::string>(&converted);
    if (!text) return converted;
    if (type == KXDB_CHAR) text->erase(text->find_last_not_of(' ') + 1);
    if (type == KXDB_DECIMAL && text->find_first_not_of("-0123456789.") != text->npos)
        return PlainDecimal(*text);
    if (type == KXDB_LONG) return NumberOfBits(*text);
    return converted;
}

QVariant kxdbToVariant(const KX_DBVALUE& value) {
    struct {
        QVariant operator()(std::monostate) const { return QVariant(QMetaType::fromType<QString>()); }
        QVariant operator()(std::int64_t number) const { return qlonglong(number); }
        QVariant operator()(double number) const { return number; }
        QVariant operator()(const std::string& text) const { return QString::fromStdString(text); }
        QVariant operator()(const KX_DBBYTES& bytes) const {
            return QByteArray(bytes.data.data(), qsizetype(bytes.data.size()));
        }
    } convert;
    return std::visit(convert, value);
}
