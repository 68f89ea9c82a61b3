// An object that is being laid out. Everything is placed in pixels of 96 to the inch, and written in the
// object's units.
#pragma once

#include <deque>
#include <map>
#include <set>

#include "newobject/column.h"
#include "newobject/text_measure.h"

namespace newobject {

struct Box {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
};

enum class Align { Left, Right, Center };
Align AlignmentOf(const Column& column);  // of its values, and of what stands over them

constexpr std::string_view kTransparent = "536870912";
constexpr std::string_view kTint = "16117480";  // of a header that stands over a grid
constexpr std::string_view kLineColor = "13418162";

constexpr const char* kBold = "700";
constexpr int kSlack = 4;        // beside a text in its box
constexpr int kWidestText = 40;  // characters: a longer one has several lines

class Draft {
  public:
    // `style`: the sections of a style text.
    Draft(std::vector<Column> columns, std::vector<zve::Element> style);

    // ---- What is asked for ----
    const std::vector<Column>& columns() const { return columns_; }
    std::vector<std::size_t> shownColumns() const;
    const zve::Element* asked(zve::Section section) const;
    std::vector<const zve::Element*> allAsked(zve::Section section) const;
    std::string title() const;  // empty: none
    bool isReport() const;      // it is only read

    // ---- Sizes ----
    const TextMeasure& texts() const { return texts_; }
    const TextMeasure& boldTexts() const { return boldTexts_; }
    const TextMeasure& values() const { return values_; }
    int line() const { return line_; }
    // Of a column's values: with as many characters of a text as are usual, or as all that it holds can have.
    int usualWidth(const Column& column, int mostCharacters = kWidestText) const;
    int wholeWidth(const Column& column, int mostCharacters = kWidestText) const;
    int widthOfAll(const Column& column) const;  // of the widest text that it can hold, however long
    int sumWidth(const Column& column) const;
    int plainNumberWidth() const;  // of a floating one without an exponent
    // Between pixels and the object's units.
    std::string across(int pixels) const;
    std::string down(int pixels) const;
    int pixelsAcross(std::string_view measure) const;
    int pixelsDown(std::string_view measure) const;
    const zve::Element& textLook() const { return textLook_; }

    // ---- What it holds ----
    zve::Element& header() { return header_; }
    zve::Element& table() { return table_; }
    zve::Element& band(zve::Section section, int height, std::string_view color = kTransparent);
    zve::Element& group(int headerHeight, int trailerHeight);
    // Names get a number when something else has them already.
    zve::Element& text(std::string_view band, const std::string& name, const std::string& text,
                       const Box& box, Align align);
    zve::Element& column(std::string_view band, std::size_t number, const Box& box, Align align);
    zve::Element& compute(std::string_view band, const std::string& name, std::string expression,
                          const Box& box, Align align);
    void rule(std::string_view band, const std::string& name, int x1, int x2, int y);
    // Anything else that has a box.
    zve::Element& control(zve::Section section, std::string_view band, const std::string& name,
                          const Box& box);
    void place(zve::Element& element, const Box& box) const;
    // Of a rich text: a band with its text, and a column that its fields name.
    void textBand(zve::Section section, std::string text);
    void inputField(std::size_t number);

    zve::Object object() const;
    std::string source() const;

  private:
    int widthOf(const Column& column, int characters) const;
    std::string freeName(const std::string& wanted);

    std::vector<Column> columns_;
    std::vector<zve::Element> style_;
    zve::Element header_{zve::Section::OBJECT}, table_{zve::Section::TABLE};
    zve::Element textLook_, valueLook_;
    int units_;
    TextMeasure texts_, boldTexts_, values_;
    int line_;
    std::map<zve::Section, zve::Element> bands_;
    std::vector<zve::Element> groups_;
    std::deque<zve::Element> controls_;  // they stay in place while more come
    std::set<std::string> names_;
    int tabSequence_ = 0;
};

}  // namespace newobject
