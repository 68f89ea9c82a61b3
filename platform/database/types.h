// Types and values between the drivers' form and ours.
#pragma once

#include "database/database.h"

#include <QSqlDriver>
#include <QSqlField>
#include <QVariant>

#include <string_view>

// Sets type, length and decimals from a declared type such as "DECIMAL(10,2)".
void kxdbApplyDeclaredType(std::string_view declared, KX_DBCOLUMN& column);
void kxdbApplyFieldType(const QSqlField& field, QSqlDriver::DbmsType database, KX_DBCOLUMN& column);
void kxdbApplyValueType(const QVariant& value, KX_DBCOLUMN& column);

std::string kxdbDecimalText(double number);
KX_DBVALUE kxdbFromVariant(const QVariant& value);
// A column of the type; drivers give some texts in a form that only their database reads.
KX_DBVALUE kxdbFromVariant(const QVariant& value, KX_DBTYPE type);
QVariant kxdbToVariant(const KX_DBVALUE& value);
