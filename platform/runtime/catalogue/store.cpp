#include "store.h"

#include "database/cursor.h"

#include <utility>

namespace {

class TextSink final : public IKX_DBSINK {
  public:
    KX_TEXTROWS rows;

    void takeNull() override { row_.emplace_back(); }
    void takeInteger(std::int64_t number) override { row_.push_back(std::to_string(number)); }
    void takeReal(double number) override { takeInteger(std::int64_t(number)); }
    void takeText(std::string_view text) override { row_.emplace_back(text); }
    bool endRow() override {
        rows.push_back(std::exchange(row_, {}));
        return true;
    }

  private:
    std::vector<std::string> row_;
};

}  // namespace

KX_CATALOGUES& kxcatOf(KX_TRANSACTION& transaction) {
    if (!transaction.catalogues) transaction.catalogues = std::make_shared<KX_CATALOGUES>();
    return *transaction.catalogues;
}

std::optional<KX_TEXTROWS> kxcatRun(KX_TRANSACTION& transaction, const std::string& sql,
                                    const std::vector<std::string>& values, KX_DBMAY may) {
    const auto cursor = kxvmDbOpen(transaction, sql, KX_DBROW(values.begin(), values.end()), may);
    if (!cursor) return std::nullopt;
    TextSink sink;
    if (kxvmDbFetchRows(*cursor, sink) != KXDB_FAILED) return std::move(sink.rows);
    transaction.errorCode = kxvmDbCursorError(*cursor).code;
    transaction.errorText = kxvmDbCursorError(*cursor).text;
    return std::nullopt;
}

bool kxcatInsert(KX_TRANSACTION& transaction, const std::string& table, const KX_TEXTROWS& rows) {
    std::string sql = "INSERT INTO " + table + " VALUES ";
    std::vector<std::string> values;
    for (const auto& row : rows) {
        sql += values.empty() ? "(?" : ", (?";
        for (std::size_t i = 1; i < row.size(); ++i) sql += ", ?";
        sql += ')';
        values.insert(values.end(), row.begin(), row.end());
    }
    return kxcatRun(transaction, sql, values).has_value();
}

bool kxcatFail(KX_TRANSACTION& transaction, const char* reason) {
    transaction.errorCode = -1;
    transaction.errorText = reason;
    return false;
}

std::optional<KX_TEXTROWS> kxcatRead(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table) {
    auto rows = kxcatRun(transaction, "SELECT * FROM " + table.name + " ORDER BY " + table.order);
    if (rows && !rows->empty()) return rows;
    const int missing = transaction.errorCode;
    const bool stored =
        kxcatRun(transaction, "CREATE TABLE IF NOT EXISTS " + table.name + " (" + table.columns + ")") &&
        kxcatInsert(transaction, table.name, table.first);
    // The same error again: it isn't the table that is missing.
    if (!stored && transaction.errorCode == missing) return std::nullopt;
    transaction.errorCode = 0;
    transaction.errorText.clear();
    return table.first;
}
