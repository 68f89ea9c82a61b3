#include "requoting.h"

#include "database/sql_text.h"

#include <algorithm>

namespace {

using Words = std::vector<std::string_view>;

// The sign that a name's quote is, stands in it twice.
std::string Requoted(std::string_view word, char quote) {
    std::string name(1, quote);
    for (std::size_t i = 1; i + 1 < word.size(); ++i) {
        name.append(word[i] == quote ? 2 : 1, word[i]);
        if (word[i] == word[0]) ++i;
    }
    return name + quote;
}

bool IsIn(std::string_view word, char quote) {
    return word.size() > 1 && word[0] == quote;
}

enum class Meaning { Names, Either, Texts };

// MariaDB takes "this" for a text. Where only a name can stand, all of them are another database's names;
// what could be a column may be one.
Meaning MeaningOfTwoQuotes(std::string_view sql, const Words& words, KX_DBDIALECT dialect) {
    if (std::ranges::any_of(words, [](std::string_view word) { return IsIn(word, '`'); }))
        return Meaning::Texts;
    Meaning meaning = Meaning::Texts;
    std::string_view before;
    for (std::size_t i = 0; i < words.size(); before = words[i++]) {
        if (!IsIn(words[i], '"')) continue;
        const bool isOwner = i + 1 < words.size() && words[i + 1] == ".";
        if (isOwner || kxdbIsOneOf(before, {".", "from", "join"})) return Meaning::Names;
        if (kxdbIsOneOf(before, {"by", "where", "and", "or", "on"})) meaning = Meaning::Either;
    }
    const auto parts = kxdbSplitSelect(sql, dialect);
    const auto isAlone = [&](std::string_view item) {
        const Words inside = kxdbWords(item, dialect);
        return inside.size() == 1 && IsIn(inside[0], '"');
    };
    return parts && std::ranges::any_of(parts->items, isAlone) ? Meaning::Either : meaning;
}

}  // namespace

KX_DBSPELLING kxdbInOwnQuotes(std::string_view sql, KX_DBDIALECT dialect) {
    const Words words = kxdbWords(sql, dialect);
    KX_DBSPELLING spelling;
    char other = '`', own = '"';
    if (dialect.hasTwoQuotes) {
        std::swap(other, own);
        const Meaning meaning = MeaningOfTwoQuotes(sql, words, dialect);
        if (meaning == Meaning::Texts) return {std::string(sql)};
        spelling.isSure = meaning == Meaning::Names;
    }
    std::size_t copied = 0;
    for (const std::string_view word : words) {
        if (!IsIn(word, other)) continue;
        const auto at = static_cast<std::size_t>(word.data() - sql.data());
        spelling.sql.append(sql.substr(copied, at - copied)) += Requoted(word, own);
        copied = at + word.size();
    }
    spelling.sql += sql.substr(copied);
    return spelling;
}
