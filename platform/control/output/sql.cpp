#include <algorithm>

#include "control/output/rows_format.h"
#include "database/quoting.h"
#include "engine/object/column_type.h"

namespace control {
namespace {

std::string Between(char quote, std::string_view text) {
    std::string quoted(1, quote);
    for (const char c : text) quoted.append(c == quote ? 2 : 1, c);
    return quoted + quote;
}

// `room` is what the row has left for texts.
std::string TypeOf(const ZVE_COLUMN& column, const KX_TRANSACTION* transaction, std::uint32_t& room) {
    switch (static_cast<zve::Type>(column.type)) {
        case zve::Type::Number:
            return "DOUBLE PRECISION";
        case zve::Type::Real:
            return "REAL";
        case zve::Type::Decimal:
            return "DECIMAL(38," + std::to_string(column.decimals) + ')';
        case zve::Type::Long:
            return "INTEGER";
        case zve::Type::UnsignedLong:
            return "BIGINT";
        case zve::Type::Date:
            return "DATE";
        case zve::Type::Time:
            return "TIME(6)";
        case zve::Type::DateTime:
            return transaction ? kxvmDbMomentType(*transaction) : "TIMESTAMP";
        default: {
            const auto length = static_cast<std::uint32_t>(column.length);
            if (!length || length >= zve::kAnyLength || length > room) return "TEXT";
            room -= length;
            return "VARCHAR(" + std::to_string(length) + ')';
        }
    }
}

class Sql final : public RowsFormat {
  public:
    Sql(const Columns& columns, const std::string& table, KX_TRANSACTION* const& transaction)
        : transaction_(transaction) {
        std::string names, definitions;
        std::uint32_t room = transaction ? kxvmDbTextRoom(*transaction) : zve::kAnyLength;
        for (const ZVE_COLUMN& column : columns) {
            const std::string name = quotedName(column.name);
            names += (names.empty() ? "" : ", ") + name;
            definitions += (definitions.empty() ? "" : ",\r\n") +
                           ("    " + name + ' ' + TypeOf(column, transaction, room));
        }
        create_ = "CREATE TABLE " + quotedName(table) + " (\r\n" + definitions + "\r\n);\r\n";
        insert_ = "INSERT INTO " + quotedName(table) + " (" + names + ") VALUES (";
    }
    void begin(std::string& out) override { out += create_; }
    void addRow(std::string& out, const std::vector<zve::Value>& cells) override {
        out += insert_;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (i) out += ", ";
            appendValue(out, cells[i]);
        }
        out += ");\r\n";
    }

  private:
    bool isConnected() const { return transaction_ && transaction_->connection; }
    std::string quotedName(const std::string& name) const {
        return isConnected() ? kxvmDbQuoteName(*transaction_, name) : Between('"', name);
    }
    void appendValue(std::string& out, const zve::Value& value) const {
        if (zve::isNull(value)) {
            out += "NULL";
            return;
        }
        const std::string plain = zve::plainText(value);
        if (zve::toDouble(value))
            out += plain;
        else
            out += isConnected() ? kxvmDbQuoteValue(*transaction_, KXDB_VARCHAR, plain).value_or("NULL")
                                 : Between('\'', plain);
    }

    KX_TRANSACTION* const& transaction_;
    std::string create_, insert_;
};

}  // namespace

std::unique_ptr<RowsFormat> SqlStatements(const Columns& columns, const std::string& table,
                                          KX_TRANSACTION* const& transaction) {
    return std::make_unique<Sql>(columns, table, transaction);
}

}  // namespace control
