#include "control/richtext/text_layout.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "richtext/direction.h"
#include "richtext/richtext.h"
#include "win32/text_width.h"

namespace control {
namespace {

using richtext::Alignment;
using richtext::Format;
using richtext::Piece;

// Pictures are drawn from files. The folder is this program's own and goes with it.
std::string FileOf(const std::string& picture) {
    const std::string name = "picture-" + std::to_string(std::hash<std::string>{}(picture)) +
                             (picture.starts_with("\xFF\xD8") ? ".jpg" : ".png");
    const std::filesystem::path path = std::filesystem::path(GetTempPath()) / name;
    if (!std::filesystem::exists(path)) std::ofstream(path, std::ios::binary) << picture;
    return path;
}

}  // namespace

// One line after the other; what doesn't fit begins the next one. Widths count in parts of a pixel: on paper
// letters have no pixels to keep to, and lines end in the same places on the screen.
class LineMaker::Paragraphs {
  public:
    Paragraphs(LineMaker& maker, HDC dc, int width, std::vector<Placed>& placed)
        : maker_(maker), dc_(dc), width_(width * kParts), placed_(placed) {}

    int height() const { return top_; }

    void add(const richtext::Paragraph& paragraph) {
        layout_ = &paragraph.layout;
        top_ += pixels(layout_->before);
        if (layout_->beginsPage) mark(&maker_.pageBegin_);
        beginLine(across(layout_->first));
        findWords(paragraph);
        for (const Piece& piece : paragraph.pieces) {
            if (!isThing(piece)) {
                addText(piece);
                continue;
            }
            position_ += kThing.size();
            piece.picture.empty() ? addBox(piece) : addPicture(piece);
        }
        endWord();
        emptyFormat_ = paragraph.pieces.empty() ? &paragraph.format : &paragraph.pieces.back().format;
        endLine(true);
        top_ += pixels(layout_->after);
    }

  private:
    static constexpr std::string_view kThing = "\uFFFC";  // stands for what is no text
    // Around a text, where the letters alone don't tell on which side its first word, its full stop and the
    // blank behind it stand.
    static constexpr const char *kFromRight = "\u202B", *kEndOfDirection = "\u200F\u202C";

    struct Part {
        Item* item;
        looks::Look look;
        int x = 0;
        int width = 0;
        int letters = 0;  // the width without the blanks at the end
        int ascent = 0;
        int descent = 0;
        int rise = 0;                 // above the line's other letters
        bool isBox = false;           // a field that has its place, whatever is in it
        bool isFollowed = false;      // by a part that begins where this one ends
        std::vector<Placed> lines{};  // of such a field that may have several
    };

    // The text behind a tab moves when all of it is known.
    struct OpenTab {
        richtext::Tab tab;
        int from = 0;
        std::size_t firstPart = 0;
        std::optional<int> point{};  // where the first decimal point stands
    };

    // Letters between two places where a line may end can be of several formats.
    struct Letters {
        std::string_view text;
        const Format* format;
    };

    static bool isThing(const Piece& piece) { return !piece.picture.empty() || piece.width; }

    int pixels(int twentiethsOfPoint) const { return MulDiv(twentiethsOfPoint, dpi_, kPerInch); }
    int across(int twentiethsOfPoint) const { return MulDiv(twentiethsOfPoint, dpi_ * kParts, kPerInch); }
    static int pixelAt(int x) { return (x + kParts / 2) / kParts; }

    // A place without a control, where pages may end.
    void mark(Item* item) {
        Placed& begin = placed_.emplace_back();
        begin.item = item;
        begin.rect = {0, top_, 0, top_};
        begin.look.textColor = COLORNUMBER_TRANSPARENT;
    }

    void beginLine(int indent) {
        parts_.clear();
        tab_.reset();
        x_ = left_ = std::max(across(layout_->left) + indent, 0);
        end_ = std::max(width_ - across(layout_->right), left_ + kParts);
    }

    // ---- Words
    void findWords(const richtext::Paragraph& paragraph) {
        std::string text;
        for (const Piece& piece : paragraph.pieces) text += isThing(piece) ? kThing : piece.text;
        wordEnds_ = richtext::FindWordEnds(text);
        isFromRight_ = richtext::ReadsFromRight(text);
        nextEnd_ = wordEnds_.begin();
        position_ = 0;
    }

    void addText(const Piece& piece) {
        for (std::string_view text = piece.text; !text.empty();) {
            while (nextEnd_ != wordEnds_.end() && *nextEnd_ <= position_) ++nextEnd_;
            const std::size_t room = nextEnd_ == wordEnds_.end() ? text.size() : *nextEnd_ - position_;
            const std::size_t length = std::min({text.find_first_of("\t\n"), room, text.size()});
            if (length) word_.push_back({text.substr(0, length), &piece.format});
            if (length == room) endWord();
            const bool isControl = length < room && length < text.size();
            if (isControl) addControl(text[length], piece.format);
            position_ += length + isControl;
            text.remove_prefix(length + isControl);
        }
    }

    void addControl(char control, const Format& format) {
        endWord();
        if (control == '\t') return goToTab();
        emptyFormat_ = &format;
        endLine(true);
        beginLine(0);
    }

    // The blanks behind a word may stand out.
    void endWord() {
        if (word_.empty()) return;
        int width = 0, letters = 0;
        std::optional<int> point;
        for (const auto& [text, format] : word_) {
            if (!point) point = pointIn(text, *format, width);
            const std::size_t visible = text.find_last_not_of(' ') + 1;
            if (visible) letters = width + widthOf(text.substr(0, visible), *format);
            width += widthOf(text, *format);
        }
        if (!fits(letters, point) && holdsMoreThanBlanks()) breakLine(*word_.front().format);
        const bool mustPart = !fits(letters, point);
        for (const auto& [text, format] : std::exchange(word_, {}))
            append(mustPart ? partToFit(text, *format) : text, *format);
    }

    // Behind blanks alone, a word that is too long begins in their line.
    bool holdsMoreThanBlanks() const {
        int blanks = 0;
        for (const Part& part : parts_)
            if (!part.letters) blanks += part.width;
        return x_ > left_ + blanks;
    }

    // Answers what is left for the last line.
    std::string_view partToFit(std::string_view text, const Format& format) {
        while (!fits(widthOf(text.substr(0, text.find_last_not_of(' ') + 1), format)) && text.size() > 1) {
            const std::size_t whole = fitting(text, format);
            if (whole == text.size()) break;
            append(text.substr(0, whole), format);
            breakLine(format);
            text.remove_prefix(whole);
        }
        return text;
    }

    // How many bytes of a word that is wider than a line fit into it: at least one letter.
    std::size_t fitting(std::string_view word, const Format& format) const {
        const auto isInside = [&](std::size_t at) {
            return at < word.size() && zve::continuesCharacter(word[at]);
        };
        std::size_t whole = 1, tooMuch = word.size() + 1;
        while (whole + 1 < tooMuch) {
            const std::size_t middle = (whole + tooMuch) / 2;
            (fits(widthOf(word.substr(0, middle), format)) ? whole : tooMuch) = middle;
        }
        while (whole > 1 && isInside(whole)) --whole;
        while (isInside(whole)) ++whole;
        return whole;
    }

    int widthOf(std::string_view text, const Format& format) const {
        SelectObject(dc_, maker_.useFont(dc_, *maker_.attributeOf(format)).handle);
        return static_cast<int>(std::lround(GetTextWidth(dc_, text) * kParts));
    }

    // ---- Tabs
    richtext::Tab nextTab() const {
        for (const richtext::Tab& tab : layout_->tabs)
            if (across(tab.position) > x_) return tab;
        return {(x_ / across(richtext::kUsualTab) + 1) * richtext::kUsualTab};
    }

    void goToTab() {
        closeTab();
        const richtext::Tab tab = nextTab();
        if (tab.kind == richtext::TabKind::Left)
            x_ = across(tab.position);
        else
            tab_ = {tab, x_, parts_.size()};
    }

    // Of the decimal point that an open tab still waits for.
    std::optional<int> pointIn(std::string_view text, const Format& format, int before) const {
        const bool waits = tab_ && tab_->tab.kind == richtext::TabKind::Decimal && !tab_->point;
        const std::size_t point = waits ? text.find(zve::formatSettings().decimalPoint) : text.npos;
        if (point == text.npos) return std::nullopt;
        return before + widthOf(text.substr(0, point), format);
    }

    // How far the text behind the tab moves when it ends there, or has its decimal point there.
    int distanceToTab(int end) const {
        if (!tab_) return 0;
        const int width = tab_->point.value_or(end) - tab_->from;
        const int before = tab_->tab.kind == richtext::TabKind::Center ? width / 2 : width;
        return std::max(across(tab_->tab.position) - tab_->from - before, 0);
    }

    // Nothing moves off the paper.
    void closeTab() {
        if (!tab_) return;
        const int distance = std::min(distanceToTab(x_), std::max(end_ - visibleEnd(), 0));
        for (std::size_t i = tab_->firstPart; i < parts_.size(); ++i) parts_[i].x += distance;
        x_ += distance;
        tab_.reset();
    }

    // ---- Lines
    bool fits(int width, std::optional<int> point = {}) const {
        return x_ + width + distanceToTab(x_ + point.value_or(width)) <= end_;
    }

    int visibleEnd() const {
        int end = left_;
        for (const Part& part : parts_)
            if (part.letters) end = part.x + part.letters;
        return end;
    }

    void breakLine(const Format& format) {
        emptyFormat_ = &format;
        endLine(false);
        beginLine(0);
    }

    // Lines below letters, and grounds behind them, mustn't have gaps between words.
    static bool standsAlone(const Format& format) {
        return format.underline || format.strikeOut || format.background;
    }

    void append(std::string_view text, const Format& format) {
        const looks::KXDRAW_ATTR* attribute = maker_.attributeOf(format);
        const bool beginsAtTab = tab_ && tab_->firstPart == parts_.size();
        const Part* last = parts_.empty() || beginsAtTab ? nullptr : &parts_.back();
        const bool goesOn = last && !last->isBox && !standsAlone(format) && last->look.font == attribute &&
                            last->look.textColor == format.color && last->x + last->width == x_;
        if (!goesOn) beginText(format);
        Part& part = parts_.back();
        if (const auto point = pointIn(text, format, x_)) tab_->point = point;
        const std::size_t visible = text.find_last_not_of(' ') + 1;
        if (visible) part.letters = part.width + widthOf(text.substr(0, visible), format);
        part.look.text += text;
        part.width += widthOf(text, format);
        x_ = part.x + part.width;
    }

    Part& beginText(const Format& format) {
        looks::KXDRAW_ATTR* attribute = maker_.attributeOf(format);
        const TEXTMETRIC& metrics = maker_.useFont(dc_, *attribute).metrics;
        Part& part = parts_.emplace_back();
        part.item = &maker_.text_;
        part.x = x_;
        part.ascent = metrics.tmAscent;
        part.descent = metrics.tmHeight - metrics.tmAscent;
        part.rise = format.script == richtext::Script::Super ? part.ascent / 2
                    : format.script == richtext::Script::Sub ? -part.ascent / 4
                                                             : 0;
        part.look.font = attribute;
        part.look.textColor = format.color;
        part.look.textFlags = DT_NOPREFIX | DT_SINGLELINE;
        part.look.background = maker_.attributes_.background(
            {.mode = format.background ? 2 : 1, .color = format.background.value_or(0)});
        return part;
    }

    // A field with a width of its own
    void addBox(const Piece& piece) {
        endWord();
        const int width = std::min(across(piece.width), end_ - left_);
        if (!fits(width) && x_ > left_) breakLine(piece.format);
        Part& part = beginText(piece.format);
        part.isBox = true;
        part.width = part.letters = width;
        x_ += width;
        if (!piece.hasLines) {
            constexpr UINT kFlags[] = {DT_LEFT, DT_CENTER, DT_RIGHT, DT_LEFT};
            part.look.textFlags |= kFlags[static_cast<int>(piece.alignment)];
            part.look.text = piece.text;
            return;
        }
        richtext::Paragraph inner{{}, piece.format, {piece}};
        inner.layout.alignment = piece.alignment;
        inner.pieces.front().width = 0;
        Paragraphs lines(maker_, dc_, pixelAt(width), part.lines);
        lines.add(inner);
        part.descent = lines.height() - part.ascent;
        std::erase_if(part.lines, [](const Placed& line) { return !line.item; });
    }

    void addPicture(const Piece& piece) {
        endWord();
        Part part{&maker_.picture_, {}};
        part.look.pictureFile = FileOf(piece.picture);
        part.isBox = true;
        const int width = across(piece.width ? piece.width : kPerInch);
        part.width = part.letters = std::min(width, end_ - left_);
        part.ascent = MulDiv(pixels(piece.height ? piece.height : kPerInch), part.width, width);
        if (!fits(part.width) && x_ > left_) breakLine(piece.format);
        part.x = x_;
        x_ += part.width;
        parts_.push_back(std::move(part));
    }

    void endLine(bool endsParagraph) {
        closeTab();
        mark(nullptr);
        int ascent = 0, descent = 0;
        for (const Part& part : parts_) {
            ascent = std::max(ascent, part.ascent + part.rise);
            descent = std::max(descent, part.descent - part.rise);
        }
        if (parts_.empty()) ascent = maker_.useFont(dc_, *maker_.attributeOf(*emptyFormat_)).metrics.tmHeight;
        for (std::size_t i = 1; i < parts_.size(); ++i)
            parts_[i - 1].isFollowed = parts_[i - 1].x + parts_[i - 1].width == parts_[i].x;
        align(endsParagraph);
        for (std::size_t i = 0; i < parts_.size(); ++i)
            if (parts_[i].isFollowed && !parts_[i].isBox) parts_[i].width = parts_[i + 1].x - parts_[i].x;
        if (isFromRight_) turnRound();
        for (Part& part : parts_) place(part, top_ + ascent - part.rise - part.ascent);
        top_ += ascent + descent;
    }

    // What comes first stands on the right, and so does the indent.
    void turnRound() {
        const int both = across(layout_->left) + end_;
        for (Part& part : parts_) part.x = both - part.x - shownWidth(part);
    }

    static bool isRun(const Part& part) {
        return !part.isBox && part.look.background->background.mode == TRANSPARENT &&
               !part.look.font->font.underline && !part.look.font->font.strikeOut;
    }
    static bool endsWithLetters(const Part& part) { return isRun(part) && !part.isFollowed; }
    static int shownWidth(const Part& part) { return endsWithLetters(part) ? part.letters : part.width; }

    void place(Part& part, int top) {
        for (Placed& line : part.lines) {
            OffsetRect(&line.rect, pixelAt(part.x), top);
            placed_.push_back(std::move(line));
        }
        if (!part.lines.empty() || !part.letters) return;
        const bool spreads = isRun(part);
        const std::size_t letters = part.look.text.find_last_not_of(' ') + 1;
        const std::size_t shown = endsWithLetters(part) ? letters : part.look.text.size();
        Placed& one = placed_.emplace_back();
        one.item = part.item;
        one.rect = {pixelAt(part.x), top, pixelAt(part.x + shownWidth(part)),
                    top + part.ascent + part.descent};
        one.look = std::move(part.look);
        if (part.isBox) return;
        one.look.lines = {isFromRight_ ? kFromRight + one.look.text.substr(0, shown) + kEndOfDirection
                                       : one.look.text.substr(0, shown)};
        one.look.lineHeight = part.ascent + part.descent;
        one.look.textFlags |= DT_NOCLIP;
        if (spreads) one.look.textFlags |= looks::kJustifiedText;
    }

    void align(bool endsParagraph) {
        const int room = std::max(end_ - visibleEnd(), 0);
        if (layout_->alignment == Alignment::Justified && !endsParagraph) return spread(room);
        const int moved = layout_->alignment == Alignment::Right    ? room
                          : layout_->alignment == Alignment::Center ? room / 2
                                                                    : 0;
        for (Part& part : parts_) part.x += moved;
    }

    // Each blank becomes wider, but not those at the line's end.
    void spread(int room) {
        int blanks = 0, passed = 0;
        for (const Part& part : parts_) {
            if (part.letters) blanks = passed + blanksWithin(part);
            passed += blanksIn(part);
        }
        if (!blanks) return;
        const auto wider = [&](int count) { return room * std::min(count, blanks) / blanks; };
        passed = 0;
        for (Part& part : parts_) {
            const int within = blanksWithin(part);
            part.x += wider(passed);
            part.letters += wider(passed + within) - wider(passed);
            passed += blanksIn(part);
        }
    }

    static int blanksIn(const Part& part) {
        return part.isBox ? 0 : static_cast<int>(std::ranges::count(part.look.text, ' '));
    }
    // Without those behind its last letter
    static int blanksWithin(const Part& part) {
        const std::size_t letters = part.look.text.find_last_not_of(' ') + 1;
        return blanksIn(part) - (part.isBox ? 0 : static_cast<int>(part.look.text.size() - letters));
    }

    static constexpr int kPerInch = 1440;

    LineMaker& maker_;
    HDC dc_;
    int width_;
    int dpi_ = ScreenResolution().cx;
    std::vector<Placed>& placed_;
    const richtext::Layout* layout_ = nullptr;
    const Format* emptyFormat_ = nullptr;  // of a line that holds nothing
    std::vector<std::size_t> wordEnds_;    // in the paragraph's text
    std::vector<std::size_t>::const_iterator nextEnd_;
    std::size_t position_ = 0;
    bool isFromRight_ = false;
    std::vector<Letters> word_;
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
    pageBegin_.beginsPage = true;
}

looks::KXDRAW_ATTR* LineMaker::attributeOf(const Format& format) {
    constexpr int kBold = 700, kNormal = 400;
    const bool isSmall = format.script != richtext::Script::Normal;
    return attributes_.font({.height = -(isSmall ? format.halfPoints * 2 / 3 : format.halfPoints),
                             .perPoint = 2,
                             .weight = format.bold ? kBold : kNormal,
                             .italic = format.italic,
                             .underline = format.underline,
                             .strikeOut = format.strikeOut,
                             .face = format.face,
                             .zoomed = true});
}

const LineMaker::Font& LineMaker::useFont(HDC dc, const looks::KXDRAW_ATTR& attribute) {
    const auto [known, isNew] = fonts_.try_emplace(&attribute);
    Font& font = known->second;
    if (!isNew) return font;
    font.handle = win32::Owned(looks::CreateAttributeFont(attribute.font, ScreenResolution().cy, 1));
    SelectObject(dc, font.handle);
    GetTextMetrics(dc, &font.metrics);
    return font;
}

SharedText Share(std::shared_ptr<const richtext::Document> text) {
    SharedText shared;
    shared.reserve(text->size());
    for (const richtext::Paragraph& paragraph : *text) shared.emplace_back(text, &paragraph);
    return shared;
}

std::shared_ptr<const LineMaker::Laid> LineMaker::layOut(HDC dc, const richtext::Paragraph& paragraph,
                                                         int width) {
    auto laid = std::make_shared<Laid>();
    Paragraphs lines(*this, dc, width, laid->placed);
    lines.add(paragraph);
    laid->height = lines.height();
    for (const Placed& one : laid->placed) {
        laid->shown.begin = std::min<int>(laid->shown.begin, one.rect.top);
        laid->shown.end = std::max<int>(laid->shown.end, one.rect.bottom);
    }
    return laid;
}

namespace {

bool AreSame(const std::shared_ptr<const richtext::Paragraph>& one,
             const std::shared_ptr<const richtext::Paragraph>& other) {
    return one == other || *one == *other;
}

}  // namespace

// Who writes in one place moves what stands below it.
LineMaker::Text::Text(LineMaker& maker, SharedText paragraphs, int width, const Text* other)
    : maker_(maker), paragraphs_(std::move(paragraphs)), width_(width), laid_(paragraphs_.size()) {
    if (!other) return;
    const std::size_t moved = other->laid_.size() - laid_.size();
    for (std::size_t i = 0; i < laid_.size(); ++i)
        for (const std::size_t there : {i, i + moved})
            if (!laid_[i] && there < other->laid_.size() &&
                AreSame(paragraphs_[i], other->paragraphs_[there]))
                laid_[i] = other->laid_[there];
}

bool LineMaker::Text::says(const SharedText& paragraphs) const {
    return std::ranges::equal(paragraphs_, paragraphs, AreSame);
}

bool LineMaker::Text::layOutMore(HDC dc) {
    constexpr int kAtOnce = 64;
    const int saved = SaveDC(dc);
    for (int made = 0; made < kAtOnce && shown_.size() < laid_.size();) {
        const std::size_t next = shown_.size();
        if (!laid_[next]) {
            laid_[next] = maker_.layOut(dc, *paragraphs_[next], width_);
            ++made;
        }
        const Span& shown = laid_[next]->shown;
        shown_.push_back({height_ + shown.begin, height_ + shown.end});
        height_ += laid_[next]->height;
    }
    RestoreDC(dc, saved);
    return shown_.size() < laid_.size();
}

void LineMaker::Text::layOut(HDC dc) {
    while (layOutMore(dc)) continue;
}

void LineMaker::Text::place(POINT at, const Reach& reach, std::vector<Placed>& placed) const {
    const auto isWithin = [&](int top, int bottom) { return bottom >= reach.top && top < reach.bottom; };
    for (std::size_t i = 0; i < shown_.size(); ++i) {
        if (!isWithin(at.y + shown_[i].begin, at.y + shown_[i].end)) continue;
        const Laid& paragraph = *laid_[i];
        const int top = at.y + shown_[i].begin - paragraph.shown.begin;
        for (const Placed& one : paragraph.placed)
            if (isWithin(top + one.rect.top, top + one.rect.bottom))
                OffsetRect(&placed.emplace_back(one).rect, at.x, top);
    }
}

}  // namespace control
