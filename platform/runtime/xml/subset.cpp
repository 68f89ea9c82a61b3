#include "runtime/xml/subset.h"

#include "runtime/xml/characters.h"

namespace kxxml {
namespace {

constexpr std::string_view kEntity = "<!ENTITY";

std::string_view WithoutBlanks(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
    return text;
}

// Behind the ">" of a declaration; one between quotes doesn't end it.
std::size_t EndOfDeclaration(std::string_view text, std::size_t at) {
    while (at < text.size() && text[at] != '>') {
        if (text[at] == '"' || text[at] == '\'') at = text.find(text[at], at + 1);
        if (at == text.npos) return at;
        ++at;
    }
    return at < text.size() ? at + 1 : text.npos;
}

std::size_t EndOfPart(std::string_view text, std::size_t at, std::string_view ending) {
    const std::size_t end = text.find(ending, at);
    return end == text.npos ? end : end + ending.size();
}

// <!ENTITY name "text">; of those that stand elsewhere nothing is read.
void ReadEntity(std::string_view declaration, Subset& subset) {
    declaration = WithoutBlanks(declaration.substr(kEntity.size()));
    const std::string_view name = declaration.substr(0, nameLength(declaration));
    declaration = WithoutBlanks(declaration.substr(name.size()));
    const char quote = declaration.front();
    if (name.empty() || (quote != '"' && quote != '\'')) return;
    subset.entities.try_emplace(std::string(name), declaration.substr(1, declaration.find(quote, 1) - 1));
}

}  // namespace

Subset scanSubset(std::string_view text) {
    Subset subset;
    for (std::size_t at = 0; at < text.size();) {
        const std::string_view rest = text.substr(at);
        if (rest.front() == ']') {
            subset.end = at;
            return subset;
        }
        std::size_t end = at + 1;
        if (rest.starts_with("<!--")) {
            end = EndOfPart(text, at + 4, "-->");
        } else if (rest.starts_with("<?")) {
            end = EndOfPart(text, at + 2, "?>");
        } else if (rest.starts_with("<!")) {
            end = EndOfDeclaration(text, at);
            if (end != text.npos && rest.starts_with(kEntity)) ReadEntity(text.substr(at, end - at), subset);
        }
        if (end == text.npos) return subset;
        at = end;
    }
    return subset;
}

}  // namespace kxxml
