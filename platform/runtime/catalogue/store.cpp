#include "store.h"

#include "database/cursor.h"
#include "database/dialect.h"

#include <utility>

namespace {

class TextSink final : public IKX_DBSINK {
  public:
    KX_TEXTROWS rows;

    void addNull() override { row_.emplace_back(); }
    void addInteger(std::int64_t number) override { row_.push_back(std::to_string(number)); }
    void addReal(double number) override { addInteger(std::int64_t(number)); }
    void addText(std::string_view text) override { row_.emplace_back(text); }
    bool endRow() override {
        rows.push_back(std::exchange(row_, {}));
        return true;
    }

  private:
    std::vector<std::string> row_;
};

}  // namespace

KX_CATALOGUES& kxcatOf(KX_TRANSACTION& transaction) {
    transaction.errorCode = 0;
    transaction.errorText.clear();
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

namespace {

std::optional<KX_TEXTROWS> RowsOf(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table) {
    return kxcatRun(transaction, "SELECT * FROM " + table.name + " ORDER BY " + table.order);
}

}  // namespace

std::optional<KX_TEXTROWS> kxcatRead(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table) {
    // It has a key, which also those see who may not read it.
    const bool isThere = !kxvmDbPrimaryKeys(transaction, {table.name, {}}).empty();
    if (transaction.errorCode) return std::nullopt;
    auto rows = isThere ? RowsOf(transaction, table) : std::nullopt;
    return rows && !rows->empty() ? rows : table.first;
}

namespace {

// Whether it is this user's table and nobody has said who else may use it. Only PostgreSQL keeps it from the
// others then: MariaDB's users have their rights for whole databases.
bool IsClosed(KX_TRANSACTION& transaction, const std::string& table) {
    if (kxvmDbDialect(transaction).kind != KX_DBDIALECT::POSTGRES) return false;
    const auto found =
        kxcatRun(transaction, "SELECT 1 FROM pg_class WHERE oid = CAST('" + table +
                                  "' AS regclass) AND relacl IS NULL AND pg_has_role(relowner, 'USAGE')");
    return found && !found->empty();
}

}  // namespace

bool kxcatMake(KX_TRANSACTION& transaction, const KX_CATALOGUETABLE& table) {
    const auto rows = RowsOf(transaction, table);
    const bool isThere = rows && !rows->empty();
    if (!isThere &&
        !kxcatRun(transaction, "CREATE TABLE IF NOT EXISTS " + table.name + " (" + table.columns + ")"))
        return false;
    if (IsClosed(transaction, table.name) &&
        !kxcatRun(transaction, "GRANT SELECT, INSERT, UPDATE ON " + table.name + " TO PUBLIC"))
        return false;
    return isThere || kxcatInsert(transaction, table.name, table.first);
}
