#include <algorithm>

#include "ascii/ascii.h"
#include "control/data/records.h"

namespace control {
namespace {

// Null is an empty cell without quotes.
class Reader {
  public:
    explicit Reader(std::string_view text) : text_(text), separator_(mostUsed(text)) {
        // A first line for spreadsheets, as in "sep=;".
        constexpr std::string_view kSeparator = "sep=";
        const std::string_view end = text.substr(std::min(kSeparator.size() + 1, text.size()));
        if (!text.starts_with(kSeparator) || end.find_first_of("\r\n") != 0) return;
        separator_ = text[kSeparator.size()];
        at_ = kSeparator.size() + 1;
        endLine();
    }

    long position() const { return static_cast<long>(at_); }
    char separator() const { return separator_; }
    long line() const { return line_; }            // in which the record began
    long openQuote() const { return openQuote_; }  // the line of one that nothing closes, or 0

    bool next(Record& record) {
        record.clear();
        if (at_ >= text_.size()) return false;
        line_ = nextLine_;
        do {
            std::optional<std::string> next = cell();
            if (record.size() < kMostCells)
                record.push_back(std::move(next));
            else if (next)
                record.back() = std::move(next);  // so that there is still too much
        } while (take(separator_));
        ClearIfEmpty(record);
        endLine();
        return true;
    }

  private:
    void endLine() {
        take('\r');
        take('\n');
        ++nextLine_;
    }
    // No object has as many columns, and a file may hold nothing but separators.
    static constexpr std::size_t kMostCells = 1 << 16;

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
        const std::size_t first = at_;
        const bool quoted = take('"');
        bool isOpen = quoted;
        const long begin = nextLine_;
        while (quoted && at_ < text_.size()) {
            nextLine_ += text_[at_] == '\n';
            if (!take('"'))
                content += text_[at_++];
            else if (take('"'))
                content += '"';
            else {
                isOpen = false;
                break;
            }
        }
        if (isOpen) openQuote_ = begin;
        const std::size_t closed = at_;
        while (at_ < text_.size() && text_[at_] != separator_ && text_[at_] != '\r' && text_[at_] != '\n')
            ++at_;
        const std::string_view rest = text_.substr(closed, at_ - closed);
        // Where the text goes on behind its closing quote, the quotes are its own, as in a title.
        if (!quoted || !ascii::trimmed(rest).empty()) content = text_.substr(first, at_ - first);
        return quoted || !content.empty() ? std::optional(content) : std::nullopt;
    }

    std::string_view text_;
    char separator_;
    std::size_t at_ = 0;
    long line_ = 0, nextLine_ = 1, openQuote_ = 0;
};

}  // namespace

// The file is gone through twice: only as a whole it tells which country wrote it.
Imported ImportTexts(Report& report, std::string_view text, Answer answer, const GoesOn& goesOn) {
    const long size = static_cast<long>(text.size());
    ArrivingRecords rows(report, answer);
    Record record;
    for (Reader reader(text); reader.next(record) && rows.look(record);) continue;
    if (rows.asksForCountry()) {
        Reader reader(text);
        FileCountry country(reader.separator());
        while (reader.next(record)) {
            rows.hear(record, country);
            if (!goesOn(reader.position(), 2 * size)) return {};
        }
        rows.readAs(country);
    }
    Reader reader(text);
    for (long place = 1; reader.next(record); ++place) {
        if (reader.openQuote())
            return {0,
                    "Line " + std::to_string(reader.openQuote()) + ": a quote is opened and never closed.",
                    {}};
        if (!rows.add(record, place, reader.line())) break;
        if (!goesOn(size + reader.position(), 2 * size)) return {};
    }
    return rows.finish();
}

}  // namespace control
