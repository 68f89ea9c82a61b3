#include <QString>
#include <algorithm>
#include <charconv>
#include <map>
#include <utility>

#include "richtext/qt_document.h"
#include "win32/core/byte_letters.h"

namespace richtext {
namespace {

struct Word {
    std::string_view name;
    int number = 0;
    bool hasNumber = false;
};

// Of a shape only its pictures and texts are read.
enum class Target { Text, Nothing, Fonts, Colors, FieldName, Picture, Shape };

// Pictures and shapes are written twice between the same braces, the second time for old programs. This is
// where the first form begins, and what there is of the text before it.
struct FirstForm {
    std::size_t paragraph = 0;
    std::size_t begin = 0;
    std::size_t end = 0;
    int pictures = 0;
    int texts = 0;
    bool operator==(const FirstForm&) const = default;
};

// What a brace opens and closes again.
struct State {
    Target target = Target::Text;
    Format format;
    Layout layout;
    int bytesPerUnicode = 1;
    int codePage = 0;  // of the font; 0: as the whole text
    bool inField = false;
    bool isHidden = false;
    bool isGroup = false;                // of shapes
    std::optional<FirstForm> firstForm;  // between just these braces
    std::optional<FirstForm> replaced;   // by the pictures between these braces, if there are any
};

bool CountsInShapes(std::string_view word) {
    constexpr std::string_view kAll[] = {"pict", "shppict", "nonshppict", "shptxt"};
    return std::ranges::find(kAll, word) != std::end(kAll);
}

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

class Reader {
  public:
    Reader(std::string_view text, const KnowsField& knows) : rest_(text), knows_(knows) {
        states_.emplace_back();
    }

    Document read() {
        while (!rest_.empty()) step();
        end();
        return std::move(document_);
    }

  private:
    using Action = void (*)(Reader& reader, const Word& word);
    static const std::map<std::string_view, Action>& actions();

    State& state() { return states_.back(); }

    void step() {
        const char c = rest_.front();
        if (c == '\\') return control();
        rest_.remove_prefix(1);
        if (c == '{' || c == '}') letters_.leaveLetter();
        if (c == '{') return open();
        if (c == '}') return close();
        if (c != '\r' && c != '\n') letter(c);
    }

    void end() {
        if (!paragraph_.pieces.empty() || document_.empty()) endParagraph();
    }

    void open() {
        constexpr std::size_t kDeepest = 1000;
        if (states_.size() == kDeepest) return void(rest_ = {});
        states_.push_back(state());
        state().firstForm.reset();
    }

    void close() {
        if (states_.size() <= 2) {
            end();
            rest_ = {};
            return;
        }
        const State closed = state();
        states_.pop_back();
        if (closed.target == Target::Picture && state().target != Target::Picture) endPicture();
        if (closed.replaced != state().replaced) endSecondForm(*closed.replaced);
        if (closed.inField && !state().inField) endField();
        if (closed.target == Target::Fonts) endFont();
        if (closed.target == Target::Fonts && state().target != Target::Fonts) useFont(defaultFont_);
    }

    void control() {
        rest_.remove_prefix(1);
        if (rest_.empty()) return;
        const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
        if (!isLetter(rest_.front())) return symbol();
        letters_.leaveLetter();
        const auto end = std::ranges::find_if_not(rest_, isLetter);
        Word word{rest_.substr(0, static_cast<std::size_t>(end - rest_.begin()))};
        rest_.remove_prefix(word.name.size());
        const auto [after, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), word.number);
        word.hasNumber = error == std::errc();
        rest_.remove_prefix(static_cast<std::size_t>(after - rest_.data()));
        if (!rest_.empty() && rest_.front() == ' ') rest_.remove_prefix(1);
        if (word.name == "bin") return skip(word.number);
        const bool isLeftOut = state().target == Target::Nothing ||
                               (state().target == Target::Shape && !CountsInShapes(word.name));
        if (isLeftOut) return void(ignorable_ = false);
        if (const auto found = actions().find(word.name); found != actions().end())
            found->second(*this, word);
        else if (ignorable_)
            state().target = Target::Nothing;
        else if (state().target == Target::Picture)
            pictureWords_ +=
                '\\' + std::string(word.name) + (word.hasNumber ? std::to_string(word.number) : "");
        ignorable_ = false;
    }

    void skip(int bytes) {
        rest_.remove_prefix(std::min(static_cast<std::size_t>(std::max(bytes, 0)), rest_.size()));
    }

    void symbol() {
        const char c = rest_.front();
        rest_.remove_prefix(1);
        if (c == '*') {
            ignorable_ = true;
        } else if (c == '\'') {
            if (rest_.size() < 2) return;
            const int high = HexDigit(rest_[0]), low = HexDigit(rest_[1]);
            rest_.remove_prefix(2);
            if (high < 0 || low < 0) return;
            byte(static_cast<char>(high * 16 + low));
        } else if (c == '~') {
            unicode(0xA0);
        } else if (c == '_') {
            unicode(0x2011);
        } else if (c == '\r' || c == '\n') {
            endParagraph();
        } else if (c == '\\' || c == '{' || c == '}') {
            letter(c);
        }
    }

    // The second byte of a letter may look like one of its own.
    void letter(char c) {
        if (letters_.isWithinLetter()) return byte(c);
        if (skipped_ > 0) {
            --skipped_;
            return;
        }
        say(std::string_view(&c, 1));
    }

    void byte(char c) {
        if (skipped_ > 0) {
            --skipped_;
            return;
        }
        const int fontPage = state().target == Target::Fonts ? describedFont_.codePage : state().codePage;
        say(letters_.read(c, fontPage ? fontPage : codePage_));
    }

    void unicode(std::uint32_t letter) {
        if (skipped_ > 0) {
            --skipped_;
            return;
        }
        const char32_t whole = letter;
        say(QString::fromUcs4(&whole, 1).toStdString());
    }

    void say(std::string_view text) {
        switch (state().target) {
            case Target::Text:
                return add(text);
            case Target::FieldName:
                field_ += text;
                return;
            case Target::Picture:
                hex_ += text;
                return;
            case Target::Fonts:
                if (text == ";") return endFont();
                describedFont_.face += text;
                return;
            case Target::Colors:
                if (text == ";") {
                    colors_.push_back(color_);
                    color_ = 0;
                }
                return;
            case Target::Nothing:
            case Target::Shape:
                return;
        }
    }

    void add(std::string_view text) {
        if (state().isHidden) return;
        ++texts_;
        if (state().inField) {
            result_.format = state().format;
            result_.text += text;
            return;
        }
        std::vector<Piece>& pieces = paragraph_.pieces;
        const bool goesOn = !pieces.empty() && pieces.back().field.empty() && pieces.back().picture.empty() &&
                            pieces.back().format == state().format;
        if (!goesOn) pieces.emplace_back().format = state().format;
        pieces.back().text += text;
    }

    // "\super0" and "\up0" end it.
    void setScript(const Word& word, Script script) {
        state().format.script = word.hasNumber && !word.number ? Script::Normal : script;
    }

    void endParagraph() {
        paragraph_.layout = state().layout;
        paragraph_.layout.beginsPage = beginsPage_;
        paragraph_.format = state().format;
        document_.push_back(std::move(paragraph_));
        paragraph_ = {};
        beginsPage_ = false;
    }

    void endCell() {
        cells_.push_back(state().layout.alignment);
        say("\t");
    }

    void endRow() {
        std::vector<Piece>& pieces = paragraph_.pieces;
        if (!cells_.empty() && !pieces.empty() && pieces.back().text.ends_with('\t')) {
            pieces.back().text.pop_back();
            if (pieces.back().text.empty()) pieces.pop_back();
        }
        const Layout ofCell = state().layout;
        Layout& layout = state().layout;
        if (!cells_.empty()) layout.alignment = Alignment::Left;
        for (std::size_t i = 1; i < std::min(cells_.size(), cellEnds_.size()); ++i)
            layout.addTab(TabOfCell(cells_[i], cellEnds_[i - 1], cellEnds_[i]));
        endParagraph();
        state().layout = ofCell;
        cells_.clear();
    }

    // "emp_name", and as other programs write it: "MERGEFIELD emp_name \* MERGEFORMAT". Empty for what means
    // nothing here: 'HYPERLINK "https://…"'.
    std::string_view fieldName() const {
        std::string_view rest = field_;
        const auto next = [&] {
            rest.remove_prefix(std::min(rest.find_first_not_of(" \t"), rest.size()));
            const std::string_view word = rest.substr(0, rest.find_first_of(" \t"));
            rest.remove_prefix(word.size());
            return word;
        };
        const std::string_view name = next(), more = next();
        if (name == "MERGEFIELD") return more;
        const bool isName = more.empty() || more.starts_with('\\');
        return isName && (!knows_ || knows_(name)) ? name : std::string_view();
    }

    void endField() {
        result_.field = fieldName();
        if (result_.text.empty()) result_.format = state().format;
        if (!result_.field.empty()) paragraph_.pieces.push_back(std::move(result_));
        result_ = {};
        field_.clear();
    }

    void endPicture() {
        Piece picture;
        for (std::size_t i = 0; i < hex_.size();) {
            const int high = HexDigit(hex_[i++]);
            if (high < 0 || i == hex_.size()) continue;
            const int low = HexDigit(hex_[i++]);
            if (low >= 0) picture.picture += static_cast<char>(high * 16 + low);
        }
        picture.format = state().format;
        picture.pictureWords = std::exchange(pictureWords_, {});
        sizePicture(picture);
        hex_.clear();
        if (picture.picture.empty()) return;
        paragraph_.pieces.push_back(std::move(picture));
        ++pictures_;
    }

    void sizePicture(Piece& picture) {
        constexpr double kLongest = 32767;
        const Measure across = std::exchange(pictureWidth_, {}), down = std::exchange(pictureHeight_, {});
        picture.width = across.twips;
        picture.height = down.twips;
        CompleteSize(picture);
        const double width = picture.width * (across.percent / 100.0);
        const double height = picture.height * (down.percent / 100.0);
        const double fitting = std::min(kLongest / std::max({width, height, 1.0}), 1.0);
        picture.width = static_cast<int>(std::max(width * fitting, 0.0));
        picture.height = static_cast<int>(std::max(height * fitting, 0.0));
    }

    State& around() { return states_.size() > 1 ? states_.rbegin()[1] : state(); }

    void beginFirstForm() {
        around().firstForm = FirstForm{document_.size(), paragraph_.pieces.size(), 0, pictures_, texts_};
    }

    // It is left out where the first one can be read. Of a group without texts that has only the pictures in
    // it, and the second one may be a picture of the whole.
    void beginSecondForm(bool isOfGroup) {
        const std::vector<Piece>& pieces = paragraph_.pieces;
        std::optional<FirstForm> first = std::exchange(around().firstForm, {});
        if (!first) return;
        const bool hasText = texts_ > first->texts;
        const bool hasPictures = first->paragraph == document_.size() && first->begin < pieces.size();
        const bool isReadable =
            hasPictures && pieces.back().pictureWords.find("\\emfblip") == std::string::npos;
        if (hasText || (isReadable && !isOfGroup)) {
            state().target = Target::Nothing;
        } else if (hasPictures) {
            first->end = pieces.size();
            first->pictures = pictures_;
            state().replaced = first;
        }
    }

    void endSecondForm(const FirstForm& first) {
        if (pictures_ == first.pictures) return;
        const bool isInLast = first.paragraph == document_.size();
        std::vector<Piece>& pieces = (isInLast ? paragraph_ : document_[first.paragraph]).pieces;
        const auto at = [&](std::size_t i) { return pieces.begin() + static_cast<std::ptrdiff_t>(i); };
        pieces.erase(at(first.begin), at(first.end));
    }

    void endFont() {
        if (!describedFont_.face.empty()) fonts_[font_] = std::move(describedFont_);
        describedFont_ = {};
    }

    void useFont(int number) {
        const auto font = fonts_.find(number);
        if (font == fonts_.end()) return;
        state().format.face = font->second.face;
        state().codePage = font->second.codePage;
    }

    std::optional<std::uint32_t> colorAt(int index) const {
        if (index < 1 || static_cast<std::size_t>(index) >= colors_.size()) return std::nullopt;
        return colors_[static_cast<std::size_t>(index)];
    }

    std::string_view rest_;
    const KnowsField& knows_;
    std::vector<State> states_;
    Document document_;
    Paragraph paragraph_;
    bool ignorable_ = false;  // what comes next may be left out when it is unknown
    bool beginsPage_ = false;
    int skipped_ = 0;         // letters for readers without Unicode
    std::uint32_t half_ = 0;  // the first of the two numbers that a rare letter has

    int codePage_ = win32::kWesternPage;
    win32::ByteLetters letters_;

    struct Font {
        std::string face;
        int codePage = 0;
    };
    std::map<int, Font> fonts_;
    int defaultFont_ = 0;
    int font_ = 0;  // that is described
    Font describedFont_;
    std::vector<std::uint32_t> colors_;
    std::uint32_t color_ = 0;
    TabKind tabKind_ = TabKind::Left;  // of the next tab
    std::vector<int> cellEnds_;        // of a table's row
    std::vector<Alignment> cells_;     // of that row so far
    std::string field_;
    Piece result_;
    std::string hex_;
    std::string pictureWords_;
    int pictures_ = 0, texts_ = 0;  // so far
    struct Measure {
        int twips = 0;
        int percent = 100;
    };
    Measure pictureWidth_;
    Measure pictureHeight_;
};

template <bool Format::*member>
void SetFlag(Format& format, const Word& word) {
    format.*member = !word.hasNumber || word.number != 0;
}

// In twips. No paper is larger, and sums of a few still fit.
int LengthIn(const Word& word) {
    constexpr int kLongest = 1'000'000;
    return std::clamp(word.number, -kLongest, kLongest);
}

const std::map<std::string_view, Reader::Action>& Reader::actions() {
    using R = Reader&;
    using W = const Word&;
    const Action leaveOut = [](R r, W) { r.state().target = Target::Nothing; };
    static const std::map<std::string_view, Action> all{
        {"b", [](R r, W w) { SetFlag<&Format::bold>(r.state().format, w); }},
        {"i", [](R r, W w) { SetFlag<&Format::italic>(r.state().format, w); }},
        {"ul", [](R r, W w) { SetFlag<&Format::underline>(r.state().format, w); }},
        {"ulnone", [](R r, W) { r.state().format.underline = false; }},
        {"strike", [](R r, W w) { SetFlag<&Format::strikeOut>(r.state().format, w); }},
        {"super", [](R r, W w) { r.setScript(w, Script::Super); }},
        {"sub", [](R r, W w) { r.setScript(w, Script::Sub); }},
        {"up", [](R r, W w) { r.setScript(w, Script::Super); }},
        {"dn", [](R r, W w) { r.setScript(w, Script::Sub); }},
        {"nosupersub", [](R r, W) { r.state().format.script = Script::Normal; }},
        {"v", [](R r, W w) { r.state().isHidden = !w.hasNumber || w.number != 0; }},
        {"fs", [](R r, W w) { r.state().format.halfPoints = std::clamp(w.number, 2, 800); }},
        {"f",
         [](R r, W w) {
             if (r.state().target == Target::Fonts)
                 r.font_ = w.number;
             else
                 r.useFont(w.number);
         }},
        {"fcharset", [](R r, W w) { r.describedFont_.codePage = win32::CodePageOf(w.number); }},
        {"cpg", [](R r, W w) { r.describedFont_.codePage = w.number; }},
        {"ansicpg", [](R r, W w) { r.codePage_ = w.number; }},
        {"mac", [](R r, W) { r.codePage_ = win32::CodePageOf(77); }},
        {"pc", [](R r, W) { r.codePage_ = win32::CodePageOf(254); }},
        {"pca", [](R r, W) { r.codePage_ = win32::CodePageOf(255); }},
        {"deff", [](R r, W w) { r.defaultFont_ = w.number; }},
        {"cf", [](R r, W w) { r.state().format.color = r.colorAt(w.number).value_or(0); }},
        {"highlight", [](R r, W w) { r.state().format.background = r.colorAt(w.number); }},
        {"cb", [](R r, W w) { r.state().format.background = r.colorAt(w.number); }},
        {"plain",
         [](R r, W) {
             r.state().format = {};
             r.state().isHidden = false;
             r.useFont(r.defaultFont_);
         }},
        {"pard", [](R r, W) { r.state().layout = {}; }},
        {"par", [](R r, W) { r.endParagraph(); }},
        {"sect", [](R r, W) { r.endParagraph(); }},
        {"trowd", [](R r, W) { r.cellEnds_.clear(); }},
        {"cellx", [](R r, W w) { r.cellEnds_.push_back(LengthIn(w)); }},
        {"row", [](R r, W) { r.endRow(); }},
        {"page",
         [](R r, W) {
             if (!r.paragraph_.pieces.empty()) r.endParagraph();
             r.beginsPage_ = true;
         }},
        {"ql", [](R r, W) { r.state().layout.alignment = Alignment::Left; }},
        {"qc", [](R r, W) { r.state().layout.alignment = Alignment::Center; }},
        {"qr", [](R r, W) { r.state().layout.alignment = Alignment::Right; }},
        {"qj", [](R r, W) { r.state().layout.alignment = Alignment::Justified; }},
        {"li", [](R r, W w) { r.state().layout.left = LengthIn(w); }},
        {"ri", [](R r, W w) { r.state().layout.right = LengthIn(w); }},
        {"fi", [](R r, W w) { r.state().layout.first = LengthIn(w); }},
        {"sb", [](R r, W w) { r.state().layout.before = LengthIn(w); }},
        {"sa", [](R r, W w) { r.state().layout.after = LengthIn(w); }},
        {"sl", [](R r, W w) { r.state().layout.spacing = LengthIn(w); }},
        {"slmult", [](R r, W w) { r.state().layout.spacingIsFactor = w.number != 0; }},
        {"tqc", [](R r, W) { r.tabKind_ = TabKind::Center; }},
        {"tqr", [](R r, W) { r.tabKind_ = TabKind::Right; }},
        {"tqdec", [](R r, W) { r.tabKind_ = TabKind::Decimal; }},
        {"tx",
         [](R r, W w) {
             r.state().layout.addTab({LengthIn(w), std::exchange(r.tabKind_, TabKind::Left)});
         }},
        {"tab", [](R r, W) { r.say("\t"); }},
        {"cell", [](R r, W) { r.endCell(); }},
        {"line", [](R r, W) { r.say("\n"); }},
        {"emdash", [](R r, W) { r.unicode(0x2014); }},
        {"endash", [](R r, W) { r.unicode(0x2013); }},
        {"lquote", [](R r, W) { r.unicode(0x2018); }},
        {"rquote", [](R r, W) { r.unicode(0x2019); }},
        {"ldblquote", [](R r, W) { r.unicode(0x201C); }},
        {"rdblquote", [](R r, W) { r.unicode(0x201D); }},
        {"bullet", [](R r, W) { r.unicode(0x2022); }},
        {"uc", [](R r, W w) { r.state().bytesPerUnicode = std::clamp(w.number, 0, 8); }},
        {"u",
         [](R r, W w) {
             r.skipped_ = 0;
             const auto unit = static_cast<std::uint16_t>(w.number);
             const bool isHalf = unit >= 0xD800 && unit < 0xE000;
             if (unit >= 0xD800 && unit < 0xDC00)
                 r.half_ = unit;
             else if (isHalf && r.half_)
                 r.unicode(0x10000 + ((std::exchange(r.half_, 0) - 0xD800U) << 10) + (unit - 0xDC00U));
             else if (unit && !isHalf)
                 r.unicode(unit);
             r.skipped_ = r.state().bytesPerUnicode;
         }},
        {"fonttbl", [](R r, W) { r.state().target = Target::Fonts; }},
        {"colortbl", [](R r, W) { r.state().target = Target::Colors; }},
        {"red", [](R r, W w) { r.color_ |= static_cast<std::uint32_t>(w.number & 0xFF); }},
        {"green", [](R r, W w) { r.color_ |= static_cast<std::uint32_t>(w.number & 0xFF) << 8; }},
        {"blue", [](R r, W w) { r.color_ |= static_cast<std::uint32_t>(w.number & 0xFF) << 16; }},
        {"field", [](R r, W) { r.state().inField = true; }},
        {"fldinst",
         [](R r, W) {
             r.state().target = Target::FieldName;
             r.field_.clear();
         }},
        {"fldrslt",
         [](R r, W) {
             r.state().target = Target::Text;
             r.state().inField = !r.fieldName().empty();
         }},
        {"pict", [](R r, W) { r.state().target = Target::Picture; }},
        {"picwgoal", [](R r, W w) { r.pictureWidth_.twips = LengthIn(w); }},
        {"pichgoal", [](R r, W w) { r.pictureHeight_.twips = LengthIn(w); }},
        {"picscalex", [](R r, W w) { r.pictureWidth_.percent = w.number; }},
        {"picscaley", [](R r, W w) { r.pictureHeight_.percent = w.number; }},
        // What isn't part of the text
        {"stylesheet", leaveOut},
        {"info", leaveOut},
        {"header", leaveOut},
        {"headerl", leaveOut},
        {"headerr", leaveOut},
        {"headerf", leaveOut},
        {"footer", leaveOut},
        {"footerl", leaveOut},
        {"footerr", leaveOut},
        {"footerf", leaveOut},
        {"footnote", leaveOut},
        {"shppict", [](R r, W) { r.beginFirstForm(); }},
        {"nonshppict", [](R r, W) { r.beginSecondForm(false); }},
        {"shp", [](R r, W) { r.state().isGroup = false; }},
        {"shpgrp", [](R r, W) { r.state().isGroup = true; }},
        {"shpinst",
         [](R r, W) {
             r.beginFirstForm();
             r.state().target = Target::Shape;
         }},
        {"shptxt", [](R r, W) { r.state().target = Target::Text; }},
        {"shprslt", [](R r, W) { r.beginSecondForm(r.state().isGroup); }},
    };
    return all;
}

}  // namespace

Document ReadRtf(std::string_view text, const KnowsField& knows) {
    return Reader(text, knows).read();
}

}  // namespace richtext
