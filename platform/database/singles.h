// MariaDB writes only six digits of a FLOAT: 12345.67 comes as 12345.7. As doubles they come whole, so a
// SELECT asks for them a second time, behind all its other columns.
#pragma once

#include "database/dialect.h"

#include <string>
#include <string_view>
#include <vector>

class QSqlDriver;

struct KX_DBSINGLES {
    std::string sql;           // with the others behind; empty: there are none
    std::vector<int> columns;  // for each of these the column that it tells exactly, from 0
};
KX_DBSINGLES kxdbSinglesIn(const QSqlDriver& driver, const std::string& sql, KX_DBDIALECT dialect);

// The shortest number that means the same FLOAT as the double.
double kxdbShortSingle(double number);
