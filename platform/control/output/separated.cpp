#include "control/output/rows_format.h"

namespace control {
namespace {

class Separated final : public RowsFormat {
  public:
    Separated(const Columns& columns, char separator, bool headings) : separator_(separator) {
        // Spreadsheets take a text without the mark for one in letters of their own.
        if (separator == ',') text_ = "\xEF\xBB\xBF";
        if (!headings) return;
        for (const ZVE_COLUMN& column : columns) cell(column.name);
        endRow();
    }
    void addRow(const std::vector<zve::Value>& cells) override {
        for (const zve::Value& value : cells) {
            if (zve::isNull(value))
                begin();
            else
                cell(zve::plainText(value));
        }
        endRow();
    }
    std::string finish() override { return std::move(text_); }

  private:
    void begin() {
        if (!first_) text_ += separator_;
        first_ = false;
    }
    void endRow() {
        text_ += "\r\n";
        first_ = true;
    }
    void cell(std::string_view content) {
        begin();
        const bool plain = !content.empty() && content.front() != ' ' && content.back() != ' ' &&
                           content.find_first_of("\"\r\n") == std::string_view::npos &&
                           content.find(separator_) == std::string_view::npos;
        if (plain) {
            text_ += content;
            return;
        }
        text_ += '"';
        for (const char c : content) text_.append(c == '"' ? 2 : 1, c);
        text_ += '"';
    }

    char separator_;
    std::string text_;
    bool first_ = true;
};

}  // namespace

std::unique_ptr<RowsFormat> SeparatedTexts(const Columns& columns, char separator, bool headings) {
    return std::make_unique<Separated>(columns, separator, headings);
}

}  // namespace control
