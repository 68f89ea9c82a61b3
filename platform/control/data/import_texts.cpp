#include <algorithm>

#include "control/data/arriving_rows.h"
#include "engine/source/saved_rows.h"

namespace control {
namespace {

// Null is an empty cell without quotes.
using Record = std::vector<std::optional<std::string>>;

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

class Places {
  public:
    explicit Places(const zve::Object& object)
        : object_(object), filled_(zve::filledColumns(object)), columns_(filled_) {}

    // Takes the names for the order of the cells. False: they are values.
    bool takeHeadings(const Record& record) {
        std::vector<int> named;
        for (const auto& cell : record) {
            const int column = cell ? static_cast<int>(object_.columnNumber(*cell)) : 0;
            named.push_back(std::ranges::find(filled_, column) == filled_.end() ? kNone : column);
        }
        const auto known = std::ranges::count_if(named, [](int column) { return column != kNone; });
        if (2 * known <= static_cast<long>(record.size())) return false;
        columns_ = std::move(named);
        return true;
    }
    ArrivingRows::Texts textsOf(const Record& record) const {
        ArrivingRows::Texts texts;
        for (std::size_t i = 0; i < std::min(record.size(), columns_.size()); ++i)
            if (columns_[i] != kNone) texts[columns_[i]] = record[i];
        return texts;
    }
    std::size_t count() const { return columns_.size(); }

  private:
    static constexpr int kNone = 0;
    const zve::Object& object_;
    std::vector<int> filled_, columns_;
};

}  // namespace

Imported ImportTexts(Report& report, std::string_view text, const GoesOn& goesOn) {
    Reader reader(text);
    Places places(report.object->object);
    ArrivingRows rows(report);
    Record record;
    for (bool isFirst = true; reader.next(record); isFirst = false) {
        if (isFirst && places.takeHeadings(record)) continue;
        const bool isBlankLine = record.size() == 1 && !record[0] && places.count() > 1;
        if (!isBlankLine && !rows.add(places.textsOf(record))) break;
        if (!goesOn(reader.position(), static_cast<long>(text.size()))) return {};
    }
    return rows.finish();
}

}  // namespace control
