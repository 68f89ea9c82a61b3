#include "database/first_rows.h"

#include "connection.h"
#include "sql_text.h"

namespace {

// The numbers of one row.
class ReadNumbers final : public IKX_DBSINK {
  public:
    std::vector<std::optional<int>> found;

  private:
    void addNull() override { found.emplace_back(); }
    void addInteger(std::int64_t number) override { found.emplace_back(int(number)); }
    void addReal(double) override { addNull(); }
    void addText(std::string_view) override { addNull(); }
    bool endRow() override { return false; }
};

}  // namespace

std::vector<std::optional<int>> kxvmDbFirstDecimals(KX_TRANSACTION& transaction, const std::string& sql,
                                                    const std::vector<bool>& isAsked) {
    constexpr int kRows = 100, kSeconds = 1;
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    std::string names, questions;
    for (std::size_t i = 0; i < isAsked.size(); ++i) {
        const std::string name = 'c' + std::to_string(i);
        names += (i ? ", " : "") + name;
        questions += (i ? ", " : "") + (isAsked[i] ? "max(scale(" + name + "))" : "NULL");
    }
    const std::string question = "WITH kx_found (" + names + ") AS (" + kxdbWithRows(kRows, sql, dialect) +
                                 "\n) SELECT " + questions + " FROM kx_found";
    ReadNumbers numbers;
    const auto cursor = kxvmDbOpen(transaction, question, KX_DBROW(kxdbPlaceholderCount(sql, dialect)));
    if (cursor) {
        kxvmDbLimitSeconds(*cursor, kSeconds);
        kxvmDbFetchRows(*cursor, numbers);
    }
    kxdbClearError(transaction);
    numbers.found.resize(isAsked.size());
    return std::move(numbers.found);
}
