#include "generate/result_columns.h"

#include <algorithm>
#include <map>

#include "database/named_columns.h"
#include "database/sql_text.h"
#include "engine/property/letter_case.h"

namespace {

std::string PlainWord(std::string_view word, KX_DBDIALECT dialect = {}) {
    const auto name = kxdbReadColumnName(word, dialect);
    return name                        ? zve::lowerCase(name->column)
           : kxdbTextIn(word, dialect) ? std::string(word)
                                       : zve::lowerCase(word);
}

// Of an expression. A column's name is one word with the table that it belongs to.
struct Word {
    std::string text;
    std::string alias{};  // as the statement calls the table; empty without one
    std::string table{};
    bool operator==(const Word&) const = default;
};

// Whatever the statement calls the table.
bool IsOfSameTable(const Word& one, const Word& other) {
    return one.text == other.text && one.table == other.table;
}

// Statements name the tables of columns or not.
bool IsLike(const Word& one, const Word& other) {
    return one.text == other.text && (one.table.empty() || other.table.empty() || one.table == other.table);
}

struct ResultColumn {
    std::vector<Word> words;
    std::string name{};                  // in the result; empty where the database made one up
    bool isNamed = false;                // by the statement
    bool isPlain = true;                 // a table's own
    std::string madeUpName{};            // by the database; empty where that is the expression itself
    std::optional<Word> reckonedFrom{};  // the only column, in each row, of an expression without a name

    bool isSame(const ResultColumn& other) const { return words == other.words; }
    bool isOfSameTables(const ResultColumn& other) const {
        return std::ranges::equal(words, other.words, IsOfSameTable);
    }
    bool isLike(const ResultColumn& other) const { return std::ranges::equal(words, other.words, IsLike); }
    bool isMadeOf(const ResultColumn& plain) const {
        return reckonedFrom && plain.isPlain && IsLike(*reckonedFrom, plain.words[0]);
    }
};

class Source {
  public:
    Source(const PZV_SOURCECOLUMNS& source, KX_DBDIALECT dialect)
        : dialect_(dialect), isRefused_(source.isRefused) {
        const KX_DBSELECT select = kxdbSplitSelect(source.source, dialect).value_or(KX_DBSELECT{});
        const auto items = kxdbItemsOfColumns(select.items, source.columns.size());
        for (const std::string_view tables : {select.with, select.from})
            for (const KX_SELECT::Table& read : kxdbNamedReadsIn(tables, dialect))
                reads_.emplace(PlainWord(read.alias), tableBehind(PlainWord(read.name)));
        findTables(select.from, items, source.columns);
        for (std::size_t i = 0; i < items.size(); ++i)
            columns_.push_back(items[i].empty() ? described(source.columns[i])
                                                : selected(items[i], source.columns[i]));
    }

    const std::vector<ResultColumn>& columns() const { return columns_; }
    bool isRefused() const { return isRefused_; }

  private:
    // The database says of which table a column is. The text is asked for those that no column shows.
    void findTables(std::string_view from, const std::vector<std::string_view>& items,
                    const std::vector<zve::Element>& columns) {
        for (std::size_t i = 0; i < items.size(); ++i) {
            const auto name = kxdbReadColumnName(kxdbReadColumn(items[i], dialect_).expression, dialect_);
            const std::string table = tableOf(columns[i]);
            if (name && !name->table.empty() && !table.empty())
                tables_.emplace(zve::lowerCase(name->table), table);
        }
        for (const KX_SELECT::Table& table : kxdbTablesIn(from, dialect_))
            tables_.emplace(PlainWord(table.shownName()), tableBehind(PlainWord(table.name)));
        tables_.insert(reads_.begin(), reads_.end());
    }

    // Not every server sees which table is read in brackets.
    std::string tableOf(const zve::Element& column) const {
        return tableBehind(pzvNameIn(pzvOwnerIn(column.value("dbname"))));
    }
    std::string tableBehind(const std::string& name) const {
        const auto read = reads_.find(name);
        return read == reads_.end() ? name : read->second;
    }

    ResultColumn described(const zve::Element& column) const {
        const std::string_view dbName = column.has("dbname") ? column.value("dbname") : column.value("name");
        return {{{pzvNameIn(dbName), {}, tableOf(column)}}, pzvNameIn(dbName)};
    }

    ResultColumn selected(std::string_view item, const zve::Element& column) const {
        const auto [expression, alias] = kxdbReadColumn(item, dialect_);
        ResultColumn read{wordsOf(expression)};
        read.isNamed = !alias.empty();
        read.isPlain = kxdbReadColumnName(expression, dialect_).has_value();
        if (read.isNamed || read.isPlain) read.name = read.isNamed ? PlainWord(alias) : read.words[0].text;
        if (read.name.empty() && kxdbReadColumnName(column.value("dbname"), dialect_))
            read.madeUpName = pzvNameIn(column.value("dbname"));
        if (const std::string table = tableOf(column); read.isPlain && !table.empty())
            read.words[0].table = table;
        if (read.name.empty() && !kxdbIsTotal(expression, dialect_))
            read.reckonedFrom = onlyColumnIn(expression);
        return read;
    }

    std::optional<Word> onlyColumnIn(std::string_view expression) const {
        std::optional<Word> only;
        for (const KX_NAMEDCOLUMN& named : kxdbColumnsNamedIn(expression, dialect_)) {
            const Word column = wordsOf(named.text).front();
            if (only && !IsLike(*only, column)) return std::nullopt;
            only = column;
        }
        return only;
    }

    std::vector<Word> wordsOf(std::string_view expression) const {
        std::vector<Word> read;
        std::string alias;
        const auto words = kxdbWords(expression, dialect_);
        for (std::size_t i = 0; i < words.size(); ++i) {
            if (i + 1 < words.size() && words[i + 1] == "." && kxdbReadColumnName(words[i], dialect_)) {
                alias = PlainWord(words[i++]);
                continue;
            }
            const auto known = tables_.find(alias);
            read.push_back(
                {PlainWord(words[i], dialect_), alias, known == tables_.end() ? alias : known->second});
            alias.clear();
        }
        return read;
    }

    KX_DBDIALECT dialect_;
    bool isRefused_;
    std::map<std::string, std::string> reads_;   // the table read in brackets, by their name; empty: several
    std::map<std::string, std::string> tables_;  // by the names that the statement gives them
    std::vector<ResultColumn> columns_;
};

class Matching {
  public:
    Matching(const Source& now, const Source& before)
        : now_(now), before_(before), formers_(now.columns().size(), kNone) {}

    std::vector<int> run() {
        const auto hasSameName = [](const ResultColumn& one, const ResultColumn& other) {
            return one.name == other.name;
        };
        pair(
            [&](const auto& one, const auto& other) { return one.isSame(other) && hasSameName(one, other); });
        pair([](const auto& one, const auto& other) { return one.isSame(other); });
        pair([&](const auto& one, const auto& other) {
            return one.isOfSameTables(other) && hasSameName(one, other);
        });
        pair([](const auto& one, const auto& other) { return one.isOfSameTables(other); });
        pair(
            [&](const auto& one, const auto& other) { return one.isLike(other) && hasSameName(one, other); });
        pair([](const auto& one, const auto& other) { return one.isLike(other); });
        pair([this](const auto& one, const auto& other) { return isCalledTheSame(one, other); });
        pair([](const auto& one, const auto& other) { return one.isMadeOf(other) || other.isMadeOf(one); });
        forEachGap([this](const Places& now, const Places& before) { pairUnnamed(now, before); });
        forEachGap([this](const Places& now, const Places& before) { pairRenamed(now, before); });
        return std::move(formers_);
    }

  private:
    static constexpr int kNone = -1;
    using Places = std::vector<std::size_t>;

    const ResultColumn& now(std::size_t place) const { return now_.columns()[place]; }
    const ResultColumn& before(std::size_t place) const { return before_.columns()[place]; }
    bool isFree(std::size_t former) const {
        return std::ranges::find(formers_, static_cast<int>(former)) == formers_.end();
    }

    template <class Condition>
    void pair(const Condition& condition) {
        for (std::size_t i = 0; i < formers_.size(); ++i)
            for (std::size_t j = 0; j < before_.columns().size() && formers_[i] == kNone; ++j)
                if (condition(now(i), before(j)) && isFree(j)) formers_[i] = static_cast<int>(j);
    }

    // Columns of two tables are two columns, whatever they are called, unless the statement itself calls both
    // the same, or one table took the place of another that the database has no more.
    bool isCalledTheSame(const ResultColumn& one, const ResultColumn& other) const {
        if (one.name.empty() || one.name != other.name) return false;
        const bool areTablesOwn = one.isPlain && other.isPlain && !(one.isNamed && other.isNamed);
        return !areTablesOwn || before_.isRefused() ||
               (one.isNamed && one.words[0].table == other.words[0].table);
    }

    // Columns that are new in a row, and those that are gone between the same neighbours.
    template <class Pair>
    void forEachGap(const Pair& pairThem) {
        const std::size_t count = formers_.size(), countBefore = before_.columns().size();
        for (std::size_t begin = 0, end = 0; begin < count; begin = end + 1) {
            Places now, before;
            for (end = begin; end < count && formers_[end] == kNone; ++end) now.push_back(end);
            if (now.empty()) continue;
            const auto first = begin ? static_cast<std::size_t>(formers_[begin - 1]) + 1 : 0;
            for (std::size_t j = first; j < countBefore && isFree(j); ++j) before.push_back(j);
            const auto last = end < count ? static_cast<std::size_t>(formers_[end]) : countBefore;
            if (before.empty())
                for (std::size_t j = last; j > 0 && isFree(j - 1); --j) before.insert(before.begin(), j - 1);
            pairThem(now, before);
        }
    }

    // Without names they are known by their place. With one more or less nobody can tell which one is gone.
    void pairUnnamed(Places places, Places formers) {
        std::erase_if(places, [this](std::size_t i) { return !now(i).name.empty(); });
        std::erase_if(formers, [this](std::size_t j) { return !before(j).name.empty(); });
        const auto isCalledAlike = [this](std::size_t i, std::size_t j) {
            return before(j).madeUpName.empty() || now(i).madeUpName == before(j).madeUpName;
        };
        if (std::ranges::equal(places, formers, isCalledAlike)) pairInOrder(places, formers);
    }
    // Other columns of a table that the database has as well were chosen, not renamed.
    void pairRenamed(Places places, Places formers) {
        if (!before_.isRefused()) return;
        std::erase_if(places, [this](std::size_t i) { return !now(i).isPlain; });
        std::erase_if(formers, [this](std::size_t j) { return !before(j).isPlain; });
        const auto isOfOneTable = [this](std::size_t i, std::size_t j) {
            return now(i).words[0].table == before(j).words[0].table;
        };
        if (std::ranges::equal(places, formers, isOfOneTable)) pairInOrder(places, formers);
    }
    void pairInOrder(const Places& places, const Places& formers) {
        for (std::size_t i = 0; i < places.size() && places.size() == formers.size(); ++i)
            formers_[places[i]] = static_cast<int>(formers[i]);
    }

    const Source &now_, &before_;
    std::vector<int> formers_;
};

}  // namespace

std::string pzvNameIn(std::string_view dbName) {
    return zve::lowerCase(dbName.substr(dbName.rfind('.') + 1));
}
std::string pzvOwnerIn(std::string_view dbName) {
    const std::size_t dot = dbName.rfind('.');
    return dot == dbName.npos ? std::string() : zve::lowerCase(dbName.substr(0, dot));
}

std::vector<int> pzvFormerColumns(const PZV_SOURCECOLUMNS& now, const PZV_SOURCECOLUMNS& before,
                                  KX_DBDIALECT dialect) {
    return Matching(Source(now, dialect), Source(before, dialect)).run();
}
