#include "database/first_rows.h"

#include "connection.h"
#include "sql_text.h"

namespace {

// The numbers of one row.
class ReadNumbers final : public IKX_DBSINK {
  public:
    std::optional<int> next() { return at_ < found_.size() ? found_[at_++] : std::nullopt; }

  private:
    void addNull() override { found_.emplace_back(); }
    void addInteger(std::int64_t number) override { found_.emplace_back(int(number)); }
    void addReal(double) override { addNull(); }
    void addText(std::string_view) override { addNull(); }
    bool endRow() override { return false; }

    std::vector<std::optional<int>> found_;
    std::size_t at_ = 0;
};

}  // namespace

std::vector<KX_DBDECIMALS> kxvmDbFirstDecimals(KX_TRANSACTION& transaction, const std::string& sql,
                                               const std::vector<bool>& isAsked) {
    constexpr int kRows = 100, kSeconds = 1;
    const KX_DBDIALECT dialect = kxvmDbDialect(transaction);
    std::string names, questions;
    for (std::size_t i = 0; i < isAsked.size(); ++i) {
        const std::string name = 'c' + std::to_string(i);
        names += (i ? ", " : "") + name;
        if (isAsked[i])
            questions += (questions.empty() ? "max(scale(" : ", max(scale(") + name + ")), max(CASE WHEN " +
                         name + " <> 0 AND abs(" + name + ") < 0.00001 THEN 1 END)";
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
    std::vector<KX_DBDECIMALS> seen(isAsked.size());
    for (std::size_t i = 0; i < isAsked.size(); ++i)
        if (isAsked[i]) seen[i] = {numbers.next().value_or(0), numbers.next().has_value()};
    return seen;
}
