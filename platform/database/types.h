// Types and values between the drivers' form and ours.
#pragma once

#include "database/database.h"
#include "database/dialect.h"

#include <QSqlDriver>
#include <QSqlField>
#include <QVariant>

#include <string_view>

// Sets type, length and decimals from a declared type such as "DECIMAL(10,2)".
void kxdbApplyDeclaredType(std::string_view declared, KX_DBCOLUMN& column);
void kxdbApplyFieldType(const QSqlField& field, QSqlDriver::DbmsType database, KX_DBCOLUMN& column);
// PostgreSQL compares no numbers with these two.
bool kxdbIsTruth(const KX_DBCOLUMN& column);
bool kxdbIsMoney(const KX_DBCOLUMN& column);
// Nor does it compare some types at all, such as json: only their texts.
bool kxdbIsOnlyShown(const KX_DBCOLUMN& column);
// Makes a column of bytes one of text, for MariaDB, which counts bytes.
void kxdbUseAsText(KX_DBCOLUMN& column);
void kxdbApplyValueType(const QVariant& value, KX_DBCOLUMN& column);
// What the SELECT rounds has as many decimals as it says there, also among floating numbers.
void kxdbApplyRounding(std::string_view select, KX_DBDIALECT dialect, std::vector<KX_DBCOLUMN>& columns);

// How a server writes down the values of a column.
enum class KX_DBFORM {
    TEXT,
    WHOLE,
    REAL,
    SINGLE,
    TRUTH,
    MONEY,
    BITS,
    HEXBYTES,
    BYTES,
    PADDED,
    MOMENT,
    COMPUTED
};
KX_DBFORM kxdbFormOf(const QSqlField& field, QSqlDriver::DbmsType database, KX_DBTYPE type);
// A day that can't be shown is null: those before the first year, and infinity. Such numbers stay texts.
KX_DBVALUE kxdbFromServer(std::string_view text, KX_DBFORM form);

std::string kxdbDecimalText(double number);
// As many as a number of some digits has; kDbAnyDecimals when it has no end.
std::uint32_t kxdbDecimalsIn(double number);
KX_DBVALUE kxdbFromVariant(const QVariant& value);
// A column of the type; drivers give some texts in a form that only their database reads.
KX_DBVALUE kxdbFromVariant(const QVariant& value, KX_DBTYPE type);
QVariant kxdbToVariant(const KX_DBVALUE& value);
