#include "control/output/rows_format.h"

namespace control {
namespace {

class Separated final : public RowsFormat {
  public:
    Separated(Columns columns, char separator, bool headings)
        : columns_(std::move(columns)), separator_(separator), headings_(headings) {}

    void begin(std::string& out) override {
        // Spreadsheets take a text without the mark for one in letters of their own.
        if (separator_ != '\t') out += "\xEF\xBB\xBF";
        if (!headings_) return;
        for (std::size_t i = 0; i < columns_.size(); ++i) {
            if (i) out += separator_;
            appendCell(out, columns_[i].name);
        }
        out += "\r\n";
    }
    void addRow(std::string& out, const std::vector<zve::Value>& cells) override {
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (i) out += separator_;
            if (!zve::isNull(cells[i])) appendCell(out, zve::plainText(cells[i]));
        }
        out += "\r\n";
    }

  private:
    // Between tabs, quotes and blanks within a text stand as they are; other separators are found in texts.
    bool isPlain(std::string_view content) const {
        if (content.empty() || content.front() == '"') return false;
        if (content.find_first_of("\r\n") != content.npos || content.find(separator_) != content.npos)
            return false;
        if (separator_ == '\t') return true;
        return content.front() != ' ' && content.back() != ' ' && content.find('"') == content.npos;
    }
    void appendCell(std::string& out, std::string_view content) const {
        if (isPlain(content)) {
            out += content;
            return;
        }
        out += '"';
        for (const char c : content) out.append(c == '"' ? 2 : 1, c);
        out += '"';
    }

    Columns columns_;
    char separator_;
    bool headings_;
};

}  // namespace

std::unique_ptr<RowsFormat> SeparatedTexts(const Columns& columns, char separator, bool headings) {
    return std::make_unique<Separated>(columns, separator, headings);
}

}  // namespace control
