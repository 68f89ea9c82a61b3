/*
 * Breaks the paragraphs of a rich text document into lines of a given width and turns them into
 * placed items, measured in pixels. LineMaker::place sends the paragraphs one by one through
 * Paragraphs, which gathers Parts until endLine aligns them, sets them on a common baseline and
 * moves top_ below them. A paragraph's line begins with a mark that has no item, where a page may
 * end. The LineMaker keeps the fonts and the items that placed entries point to, so it has to live
 * as long as those are used.
 */
#include "control/richtext/lines.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"

namespace control {
namespace {

using richtext::Alignment;
using richtext::Format;
using richtext::Piece;

// Pictures are drawn from files. The folder is this program's own and goes with it.
std::string fileOf(const std::string& picture) {
    // The name follows from the content, so the same picture gets the same file however often it
    // is laid out. Its first two bytes decide the ending.
    const std::string name = "picture-" + std::to_string(std::hash<std::string>{}(picture)) +
                             (picture.starts_with("\xFF\xD8") ? ".jpg" : ".png");
    const std::filesystem::path path = std::filesystem::path(GetTempPath()) / name;
    // The temporary stream is closed at the end of this statement, before the caller gets the path
    // to read from.
    if (!std::filesystem::exists(path)) std::ofstream(path, std::ios::binary) << picture;
    return path;
}

}  // namespace

// One line after the other; what doesn't fit begins the next one.
class LineMaker::Paragraphs {
  public:
    Paragraphs(LineMaker& maker, HDC dc, int width, std::vector<Placed>& placed)
        : maker_(maker), dc_(dc), width_(width), placed_(placed) {}

    int height() const { return top_; }

    void add(const richtext::Paragraph& paragraph) {
        // layout_ and emptyFormat_ point into the paragraph, so it has to stay alive until its
        // last line has ended.
        layout_ = &paragraph.layout;
        top_ += pixels(layout_->before);
        // This mark stands below the space before the paragraph and ahead of the mark of its first
        // line.
        if (layout_->beginsPage) mark(&maker_.pageBegin_);
        beginLine(pixels(layout_->first));
        for (const Piece& piece : paragraph.pieces) {
            // Pictures are asked for first because they may have a width too and would otherwise
            // be taken for boxes.
            if (!piece.picture.empty())
                addPicture(piece);
            else if (piece.width)
                addBox(piece);
            else
                addText(piece);
        }
        // The last line may be empty, after a final "\n" or in a paragraph without pieces. It then
        // takes its height from this format.
        emptyFormat_ = paragraph.pieces.empty() ? &paragraph.format : &paragraph.pieces.back().format;
        endLine(true);
        top_ += pixels(layout_->after);
    }

  private:
    struct Part {
        Item* item;
        looks::Look look;
        int x = 0;
        int width = 0;
        int ascent = 0;
        int descent = 0;
        bool isBox = false;           // a field that has its place, whatever is in it
        std::vector<Placed> lines{};  // of such a field that may have several
    };

    // The text behind a tab moves when all of it is known.
    struct OpenTab {
        richtext::Tab tab;
        int from = 0;
        std::size_t firstPart = 0;
    };

    // MulDiv rounds to the nearest pixel: at 96 dpi, 720 becomes 720 * 96 / 1440 = 48.
    int pixels(int twentiethsOfPoint) const {
        constexpr int kPerInch = 1440;
        return MulDiv(twentiethsOfPoint, dpi_, kPerInch);
    }

    // A place without a control, where pages may end.
    void mark(Item* item) {
        Placed& begin = placed_.emplace_back();
        begin.item = item;
        begin.rect = {0, top_, 0, top_};
        begin.look.textColor = COLORNUMBER_TRANSPARENT;
    }

    // Only a paragraph's first line gets its own indent. With left 720 and first -360 at 96 dpi it
    // begins at 48 - 24 = 24, the following ones at 48. At least one pixel remains between left_
    // and end_, however narrow the paper is.
    void beginLine(int indent) {
        parts_.clear();
        tab_.reset();
        x_ = left_ = std::max(pixels(layout_->left) + indent, 0);
        end_ = std::max(width_ - pixels(layout_->right), left_ + 1);
    }

    void addText(const Piece& piece) {
        std::string_view text = piece.text;
        while (!text.empty()) {
            const char c = text.front();
            if (c == '\n') {
                emptyFormat_ = &piece.format;
                // A line break inside the paragraph counts as its end for the alignment, so the
                // short line before it isn't stretched.
                endLine(true);
                beginLine(0);
            } else if (c == '\t') {
                goToTab();
            }
            if (c == '\n' || c == '\t') {
                text.remove_prefix(1);
                continue;
            }
            // A word goes with the blanks behind it, which may stand out.
            std::size_t end = std::min(text.find_first_of(" \t\n"), text.size());
            const std::size_t letters = end;
            while (end < text.size() && text[end] == ' ') ++end;
            // Leading blanks give an empty word with blanks behind it. Each pass therefore takes
            // at least one byte, and the loop ends.
            addWord(text.substr(0, letters), text.substr(letters, end - letters), piece.format);
            text.remove_prefix(end);
        }
    }

    // Positions count from the left edge of the paper, not from the indent. The first tab beyond
    // x_ wins, so the tabs have to be in ascending order. Behind the last one there is a stop
    // every half inch: at 96 dpi, x_ = 100 gives (100 / 48 + 1) * 720 = 2160, which is 144 pixels.
    richtext::Tab nextTab() const {
        for (const richtext::Tab& tab : layout_->tabs)
            if (pixels(tab.position) > x_) return tab;
        constexpr int kHalfInch = 720;
        return {(x_ / pixels(kHalfInch) + 1) * kHalfInch};
    }

    // A left tab moves x_ at once. The other kinds only note where their text begins, and closeTab
    // moves it later.
    void goToTab() {
        closeTab();
        const richtext::Tab tab = nextTab();
        if (tab.kind == richtext::TabKind::Left)
            x_ = pixels(tab.position);
        else
            tab_ = {tab, x_, parts_.size()};
    }

    // How far the text behind the tab moves when it ends there.
    int distanceToTab(int end) const {
        if (!tab_) return 0;
        const int width = end - tab_->from;
        const int before = tab_->tab.kind == richtext::TabKind::Center ? width / 2 : width;
        // A centered text that is 60 wide, from 100 to a tab at 300, moves by 300 - 100 - 30 = 170
        // and so covers 270 to 330. Text that has outgrown the space before its tab stays where it
        // is.
        return std::max(pixels(tab_->tab.position) - tab_->from - before, 0);
    }

    // Finds where the first decimal point behind the tab stands. Boxes are passed over. Without a
    // point the end of the text is returned, so the text is set as at a right tab.
    int decimalPoint() const {
        for (std::size_t i = tab_->firstPart; i < parts_.size(); ++i) {
            const std::string_view text = parts_[i].look.text;
            const std::size_t point = text.find(zve::formatSettings().decimalPoint);
            if (point == std::string_view::npos || parts_[i].isBox) continue;
            maker_.useFont(dc_, *parts_[i].look.font);
            return parts_[i].x + GetTextExtent(dc_, text.substr(0, point)).cx;
        }
        return x_;
    }

    // Has to run before the next tab opens and before the line is aligned, because both build on
    // the final x. For a decimal tab only the part before the point counts: if that is 14 wide,
    // from 100 to a tab at 200, everything moves by 86 and the point lands on 200.
    void closeTab() {
        if (!tab_) return;
        const bool isDecimal = tab_->tab.kind == richtext::TabKind::Decimal;
        const int distance = distanceToTab(isDecimal ? decimalPoint() : x_);
        for (std::size_t i = tab_->firstPart; i < parts_.size(); ++i) parts_[i].x += distance;
        x_ += distance;
        tab_.reset();
    }

    // Includes the way to an open tab: at x_ = 100, with a right tab at 300 opened there, a word
    // of 50 needs 100 + 50 + 150 = 300.
    bool fits(int width) const { return x_ + width + distanceToTab(x_ + width) <= end_; }

    void breakLine(const Format& format) {
        emptyFormat_ = &format;
        endLine(false);
        beginLine(0);
    }

    // A word that doesn't fit goes to a new line first, unless the line is still at its left edge.
    // Only if it is too wide even there is it cut into pieces. The blanks don't count for the fit.
    void addWord(std::string_view word, std::string_view blanks, const Format& format) {
        looks::KXDRAW_ATTR* attribute = maker_.attributeOf(format);
        const Font& font = maker_.useFont(dc_, *attribute);
        int width = GetTextExtent(dc_, word).cx;
        if (!fits(width) && x_ > left_) breakLine(format);
        while (!fits(width) && word.size() > 1) {
            const std::size_t whole = fitting(word);
            // Not even one letter fits, and nothing is left to cut: the word is appended below,
            // although it stands out.
            if (whole == word.size()) break;
            append(word.substr(0, whole), format, attribute, font.metrics);
            breakLine(format);
            word.remove_prefix(whole);
            width = GetTextExtent(dc_, word).cx;
        }
        append(std::string(word) + std::string(blanks), format, attribute, font.metrics);
    }

    // How many bytes of a word that is wider than a line fit into it: at least one letter.
    std::size_t fitting(std::string_view word) const {
        const auto isInside = [&](std::size_t at) {
            return at < word.size() && zve::continuesCharacter(word[at]);
        };
        // Bisection: whole is taken to fit, tooMuch not. As it counts bytes, it may stop within a
        // UTF-8 character. It then steps back to where that one begins, or, if this is the first
        // character, forward to its end, so the caller's loop always gets on.
        std::size_t whole = 1, tooMuch = word.size() + 1;
        while (whole + 1 < tooMuch) {
            const std::size_t middle = (whole + tooMuch) / 2;
            (fits(GetTextExtent(dc_, word.substr(0, middle)).cx) ? whole : tooMuch) = middle;
        }
        while (whole > 1 && isInside(whole)) --whole;
        while (isInside(whole)) ++whole;
        return whole;
    }

    void append(std::string_view text, const Format& format, looks::KXDRAW_ATTR* attribute,
                const TEXTMETRIC& metrics) {
        // Justified words stay separate parts so that align can spread them. Text behind an open
        // tab begins a part as well, since closeTab moves whole parts from firstPart on.
        const bool alone = layout_->alignment == Alignment::Justified;
        const DWORD color = format.color;
        const bool beginsAtTab = tab_ && tab_->firstPart == parts_.size();
        const bool goesOn = !alone && !beginsAtTab && !parts_.empty() && !parts_.back().isBox &&
                            parts_.back().look.font == attribute && parts_.back().look.textColor == color &&
                            parts_.back().x + parts_.back().width == x_;
        if (!goesOn) beginText(format, attribute, metrics);
        Part& part = parts_.back();
        part.look.text += text;
        // The joined text is measured as a whole, since the widths of its pieces needn't add up to
        // it.
        part.width = GetTextExtent(dc_, part.look.text).cx;
        x_ = part.x + part.width;
    }

    Part& beginText(const Format& format, looks::KXDRAW_ATTR* attribute, const TEXTMETRIC& metrics) {
        Part& part = parts_.emplace_back();
        part.item = &maker_.text_;
        part.x = x_;
        part.ascent = metrics.tmAscent;
        part.descent = metrics.tmHeight - metrics.tmAscent;
        part.look.font = attribute;
        part.look.textColor = format.color;
        part.look.textFlags = DT_NOPREFIX | DT_SINGLELINE;
        part.look.background = maker_.attributes_.background(
            {.mode = format.background ? 2 : 1, .color = format.background.value_or(0)});
        return part;
    }

    // A field with a width of its own
    void addBox(const Piece& piece) {
        // No wider than the line, so that the box fits on an empty one.
        const int width = std::min(pixels(piece.width), end_ - left_);
        if (!fits(width) && x_ > left_) breakLine(piece.format);
        looks::KXDRAW_ATTR* attribute = maker_.attributeOf(piece.format);
        Part& part = beginText(piece.format, attribute, maker_.useFont(dc_, *attribute).metrics);
        part.isBox = true;
        part.width = width;
        x_ += width;
        if (!piece.hasLines) {
            constexpr UINT kFlags[] = {DT_LEFT, DT_CENTER, DT_RIGHT, DT_LEFT};
            // Indexed by the value of Alignment, so the table has to keep the order of that enum.
            // A justified field of one line is set left.
            part.look.textFlags |= kFlags[static_cast<int>(piece.alignment)];
            part.look.text = piece.text;
            return;
        }
        richtext::Paragraph inner{{}, piece.format, {piece}};
        inner.layout.alignment = piece.alignment;
        // Without a width the piece goes through addText. With it, the inner paragraph would make
        // a box of it again, without end.
        inner.pieces.front().width = 0;
        Paragraphs lines(maker_, dc_, width, part.lines);
        lines.add(inner);
        // Ascent and descent together give the height of all inner lines, while the ascent stays
        // that of the field's font.
        part.descent = lines.height() - part.ascent;
        // Drops the marks of the inner lines, so no page ends within the box. If the field is
        // empty, nothing remains and endLine places the box itself.
        std::erase_if(part.lines, [](const Placed& line) { return !line.item; });
    }

    void addPicture(const Piece& piece) {
        Part part{&maker_.picture_, {}};
        part.look.pictureFile = fileOf(piece.picture);
        constexpr int kInch = 1440;
        part.width = std::min(pixels(piece.width ? piece.width : kInch), end_ - left_);
        part.ascent = pixels(piece.height ? piece.height : kInch);
        // The part joins parts_ only after this, because breakLine empties that list. It has no
        // descent, so the picture stands on the baseline.
        if (!fits(part.width) && x_ > left_) breakLine(piece.format);
        part.x = x_;
        x_ += part.width;
        parts_.push_back(std::move(part));
    }

    void endLine(bool endsParagraph) {
        // The order counts: the tab moves its parts before they are aligned, and the mark takes
        // top_ before the line's height is added to it.
        closeTab();
        mark(nullptr);
        int ascent = 0, descent = 0;
        for (const Part& part : parts_) {
            ascent = std::max(ascent, part.ascent);
            descent = std::max(descent, part.descent);
        }
        if (parts_.empty()) ascent = maker_.useFont(dc_, *maker_.attributeOf(*emptyFormat_)).metrics.tmHeight;
        align(endsParagraph);
        for (Part& part : parts_) {
            // Puts all parts on one baseline: next to an ascent of 20, a part with 12 begins 8
            // pixels lower.
            const int top = top_ + ascent - part.ascent;
            for (Placed& line : part.lines) {
                // Inner lines were laid out from 0, 0 and move to where the box ended up.
                OffsetRect(&line.rect, part.x, top);
                placed_.push_back(std::move(line));
            }
            if (!part.lines.empty()) continue;
            Placed& one = placed_.emplace_back();
            one.item = part.item;
            one.look = std::move(part.look);
            one.rect = {part.x, top, part.x + part.width, top + part.ascent + part.descent};
        }
        top_ += ascent + descent;
    }

    void align(bool endsParagraph) {
        if (parts_.empty()) return;
        const Part& last = parts_.back();
        std::string_view text = last.look.text;
        // Blanks at the end of the line don't count as visible, or text set right would stop short
        // of the edge. If there are only blanks, npos + 1 gives 0 and the full width counts.
        const std::size_t letters = text.find_last_not_of(' ') + 1;
        int visible = last.x + last.width;
        if (!last.isBox && letters && letters < text.size()) {
            maker_.useFont(dc_, *last.look.font);
            visible = last.x + GetTextExtent(dc_, text.substr(0, letters)).cx;
        }
        const int room = std::max(end_ - visible, 0);
        const auto count = static_cast<int>(parts_.size());
        for (int i = 0; i < count; ++i) {
            int& x = parts_[static_cast<std::size_t>(i)].x;
            if (layout_->alignment == Alignment::Right) x += room;
            if (layout_->alignment == Alignment::Center) x += room / 2;
            // With room 10 and three parts they move by 0, 5 and 10, so the last one reaches the
            // edge. The paragraph's last line and a single part stay at the left.
            if (layout_->alignment == Alignment::Justified && !endsParagraph && count > 1)
                x += room * i / (count - 1);
        }
    }

    LineMaker& maker_;
    HDC dc_;
    int width_;
    int dpi_ = ScreenResolution().cx;
    std::vector<Placed>& placed_;
    const richtext::Layout* layout_ = nullptr;
    const Format* emptyFormat_ = nullptr;  // of a line that holds nothing
    std::vector<Part> parts_;
    std::optional<OpenTab> tab_;
    int top_ = 0;
    int left_ = 0, end_ = 0, x_ = 0;
};

LineMaker::LineMaker(const ZVE_OBJECT& object, looks::AttributeSet& attributes)
    : attributes_(attributes),
      textControl_(zve::Section::TEXT),
      pictureControl_(zve::Section::BITMAP),
      text_(textControl_, FormReader(object, attributes)),
      picture_(pictureControl_, FormReader(object, attributes)),
      pageBegin_(textControl_, FormReader(object, attributes)) {
    // The flag belongs to the item, and all texts share text_, so the beginning of a page needs an
    // item of its own.
    pageBegin_.beginsPage = true;
}

LineMaker::~LineMaker() {
    for (const auto& [attribute, font] : fonts_) DeleteObject(font.handle);
}

looks::KXDRAW_ATTR* LineMaker::attributeOf(const Format& format) {
    constexpr int kBold = 700, kNormal = 400;
    // Half points are rounded up to whole points: 23 and 24 both give -12.
    return attributes_.font({.height = -(format.halfPoints + 1) / 2,
                             .weight = format.bold ? kBold : kNormal,
                             .italic = format.italic,
                             .underline = format.underline,
                             .strikeOut = format.strikeOut,
                             .face = format.face,
                             .zoomed = true});
}

const LineMaker::Font& LineMaker::useFont(HDC dc, const looks::KXDRAW_ATTR& attribute) {
    // Fonts are kept by the address of their attribute, so attributes have to stay where they are
    // while this object lives. The metrics can be read only once the new font is selected.
    Font& font = fonts_[&attribute];
    const bool isNew = !font.handle;
    if (isNew) font.handle = looks::CreateAttributeFont(attribute.font, ScreenResolution().cy, 1);
    SelectObject(dc, font.handle);
    if (isNew) GetTextMetrics(dc, &font.metrics);
    return font;
}

int LineMaker::place(HDC dc, const richtext::Document& document, int width, std::vector<Placed>& placed) {
    // useFont leaves its font selected. Restoring the context releases it, as GDI doesn't delete a
    // font that is still selected.
    const int saved = SaveDC(dc);
    Paragraphs paragraphs(*this, dc, width, placed);
    for (const richtext::Paragraph& paragraph : document) paragraphs.add(paragraph);
    RestoreDC(dc, saved);
    return paragraphs.height();
}

}  // namespace control
