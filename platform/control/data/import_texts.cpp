#include <algorithm>

#include "control/data/records.h"

namespace control {
namespace {

// Null is an empty cell without quotes.
class Reader {
  public:
    explicit Reader(std::string_view text) : text_(text), separator_(mostUsed(text)) {}

    long position() const { return static_cast<long>(at_); }

    bool next(Record& record) {
        record.clear();
        if (at_ >= text_.size()) return false;
        do record.push_back(cell());
        while (take(separator_));
        take('\r');
        take('\n');
        return true;
    }

  private:
    // Of the first line, outside of quotes. Where nothing separates there, each line is one cell.
    static char mostUsed(std::string_view text) {
        constexpr std::string_view kSeparators = "\t;,";
        std::array<int, kSeparators.size()> counts{};
        bool quoted = false;
        for (const char c : text) {
            if (c == '"') quoted = !quoted;
            if (c == '\n' && !quoted) break;
            const std::size_t place = kSeparators.find(c);
            if (!quoted && place != std::string_view::npos) ++counts[place];
        }
        const auto most = std::ranges::max_element(counts);
        return *most ? kSeparators[static_cast<std::size_t>(most - counts.begin())] : '\0';
    }

    bool take(char wanted) {
        if (at_ >= text_.size() || text_[at_] != wanted) return false;
        ++at_;
        return true;
    }

    std::optional<std::string> cell() {
        std::string content;
        const bool quoted = take('"');
        while (quoted && at_ < text_.size()) {
            if (!take('"'))
                content += text_[at_++];
            else if (take('"'))
                content += '"';
            else
                break;
        }
        // Also what a careless program puts behind the closing quote.
        while (at_ < text_.size() && text_[at_] != separator_ && text_[at_] != '\r' && text_[at_] != '\n')
            content += text_[at_++];
        return quoted || !content.empty() ? std::optional(content) : std::nullopt;
    }

    std::string_view text_;
    char separator_;
    std::size_t at_ = 0;
};

}  // namespace

Imported ImportTexts(Report& report, std::string_view text, const GoesOn& goesOn) {
    Reader reader(text);
    ArrivingRecords rows(report);
    Record record;
    while (reader.next(record)) {
        if (!rows.add(record)) break;
        if (!goesOn(reader.position(), static_cast<long>(text.size()))) return {};
    }
    return rows.finish();
}

}  // namespace control
