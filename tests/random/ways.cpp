// Shows the rows of random objects in every way that people have; all say the same.
#include "ascii/ascii.h"
#include "control/layout/measuring.h"
#include "drawn.h"
#include "painter/editing/edit.h"
#include "stock_program.h"
#include "tests/content.h"

namespace {
using Words = std::multiset<string>;
constexpr const char* kInColor = " in ";
void addWords(Words& words, string text, COLORREF color = 0) {
    // Signs stand for a number that has no room: how many are up to the letters.
    text = std::regex_replace(text, std::regex("#+"), "#");
    text = std::regex_replace(text, std::regex("\u2007"), " ");  // the empty places of masks
    std::istringstream in(text);
    for (string word; in >> word; words.insert(word))
        if (color) words.insert(word + kInColor + std::to_string(color));
}
string listed(const Words& words) {
    string text;
    for (const string& word : words) text += word + " ";
    return text;
}

class Ways : StockProgram {
  public:
    explicit Ways(Round& round) : StockProgram(round) {}

    void hold() {
        HWND control = open("object");
        if (!control) return round_.differs("no rows come", "");
        if (round_.next() && !design_.isFixed && round_.onceIn(2)) type(control);
        if (round_.next() && !design_.isFixed && round_.onceIn(3)) saveWhileTyping(control);
        shown_ = drawn(control);
        const Words first = shown_;
        holdWindow(control, "preview");
        if (design_.showsAll && save("txt") && ContentOf(file("txt")).find(kEnd) != string::npos &&
            !printed().contains(kEnd))
            round_.differs("a long text has no end on paper", "");
        int changes = 0;
        for (int change = 0; change < 3; ++change)
            if (round_.next() && round_.onceIn(2)) changeDesign(), ++changes;
        const Words changed = drawn(PreviewOf(*painter_));
        if (!changes) compare("preview without a change", changed);
        travel(IDM_UNDO, changes);
        compare("preview whose design was changed and taken back", drawn(PreviewOf(*painter_)));
        travel(IDM_REDO, changes);
        shown_ = changed;
        compare("preview whose design was changed again", drawn(PreviewOf(*painter_)));
        ChooseMenuCommand(app_->frameWindow, IDM_SAVE);
        PumpMessages();
        close();
        control = open("object");
        compare("saved object", control ? drawn(control) : Words());
        close();
        if (design_.source.find("label.") == string::npos) {  // these stand below each other there
            control = open("composite");
            compare("composite", control ? drawn(control) : Words());
            close();
        }
        std::filesystem::rename(file("qrf"), file("kept.qrf"));
        control = run({"object", library(), 0, {}, 0});
        compare("run window", control ? drawn(control) : Words());
        if (round_.next() && control && round_.onceIn(2)) {
            sort(control, "run window");
            shown_ = drawn(control);
            holdWindow(control, "sorted run window");
        }
        close();
        shown_ = first;
        control = open(file("kept.qrf"));
        compare("report file", control ? drawn(control) : Words());
        close();
        control = run({"", file("kept.qrf"), 0, {}, 0});
        compare("report file's run window", control ? drawn(control) : Words());
        close();
    }

  private:
    // All that comes out of one window says what it shows.
    void holdWindow(HWND control, const string& where) {
        saveAs({"html", "pdf", "qrf"}, control, where);
        zveModify(control, "zevoform.zoom=90");
        compare("zoomed " + where, drawn(control));
        zveModify(control, "zevoform.zoom=100");
        compare("web page of the " + where, textsOf(ContentOf(file("html"))), false, false);
        const Words paper = printed();
        const bool repeats = pages_ > 1 || design_.source.find("print.columns=") != string::npos;
        compare("paper of the " + where, paper, repeats, false);
        command(IDM_PRINT_PREVIEW);
        if (pages_ < 3) {  // or a picture hasn't all
            compare("pages of the " + where, drawn(control), repeats);
            zveModify(control, "zevoform.print.paper.size=11");
            const Words small = drawn(control);
            if (zvePagesToShow(control) < pages_ + 2) compare("small pages of the " + where, small, true);
            zveModify(control, "zevoform.print.paper.size=9");
        }
        command(IDM_PRINT_PREVIEW);
        compare(where + " after its pages", drawn(control));
    }
    // What stands in the field that is open counts, too.
    void saveWhileTyping(HWND control) {
        if (!zveSendMessage(control, ZVEM_ROW_COUNT, 0, 0)) return;
        const string form = round_.oneOf(vector<const char*>{"txt", "html", "xml", "pdf", "qrf", "preview"});
        round_.tell("type 777 into id and go on to " + form);
        SetFocus(control);
        zveSetCurrentCell(control, 1, zveFindColumnRef(control, "id"));
        const string before = zveGetEditText(control);
        KeyPress('A', MK_CONTROL);
        TypeText("777");
        Words words;
        if (form == "preview") {
            command(IDM_PRINT_PREVIEW);
            words = drawn(control);
            command(IDM_PRINT_PREVIEW);
        } else if (!save(form)) {
            round_.differs("nothing is saved while somebody types", form);
        } else if (form == "pdf") {
            words = printed();
        } else {
            addWords(words, std::regex_replace(ContentOf(file(form)), std::regex("[^0-9]"), " "));
        }
        if (!words.contains("777"))
            round_.differs("what is being typed is missing in " + form, listed(words));
        zveSetItemString(control, 1, zveFindColumnRef(control, "id"), before.c_str());
    }
    void travel(unsigned id, int steps) const {
        SetFocus(painter_->surface);
        PumpMessages();
        while (steps-- > 0) command(id);
    }
    void changeDesign() {
        SetFocus(painter_->surface);
        PumpMessages();
        vector<PZV_CONTROL*> fields;
        // A status is one letter wide: of a date it would show as much as there is room for.
        for (const auto& [id, control] : painter_->controls)
            if (control->name != "id" && control->name != "status" && !control->value("format").empty())
                fields.push_back(control.get());
        std::ranges::sort(fields, {}, &PZV_CONTROL::name);
        if (fields.empty() || round_.onceIn(3)) {
            const bool sorts = round_.onceIn(2);
            constexpr zve::PropertyId kSort("sort"), kFilter("filter");
            const string value = sorts
                                     ? round_.oneOf(vector<const char*>{"#1 D ", "#1 A ", ""})
                                     : round_.oneOf(vector<const char*>{"isNull(#1)", "not isNull(#1)", ""});
            round_.tell((sorts ? "sort the design by " : "filter the design by ") + value);
            pzvEditDesign(*painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
                object.need(zve::Section::TABLE).set(sorts ? kSort : kFilter, value);
            });
        } else {
            PZV_CONTROL* const field = round_.oneOf(fields);
            struct Change {
                zve::PropertyId property;
                string value, expression;
            };
            const Change change =
                round_.oneOf(vector<Change>{{"visible", "1", "if(getRow() = 3, 0, 1)"},
                                            {"color", "255", ""},
                                            {"format", round_.oneOf(kFormats.at('n')), ""},
                                            {"format", round_.oneOf(kFormats.at('d')), ""},
                                            {"font.height", "-7", ""},
                                            {"expression", round_.oneOf(kOfRow).second, ""}});
            round_.tell("give " + field->name + " in the design " + change.value + " " + change.expression);
            pzvEditControls(*painter_, PZVSTEP_CHANGE, {field}, [&](PZV_SAVEDCONTROL& control) {
                if (control.record.takes(change.property))
                    control.set(change.property, change.value, change.expression);
            });
        }
        PumpMessages();
    }
    // White takes most of the time.
    SIZE sizeOf(HWND control) const {
        constexpr std::int64_t kHighest = 5000, kPage = 1200, kAround = 300;
        const auto window = control::ControlWindow::of(control);
        auto& report = window->report;
        if (report.richText || window->isPreview())
            return {1900, int(std::min(kPage * (pages_ + 1), kHighest))};
        const control::Measuring screen;
        for (long slot = 0; slot < report.placement.heights().count(); ++slot)
            report.placement.settle(screen, slot);
        return {std::max(1000, report.plan.width + 100),
                int(std::min(report.placement.heights().total() + kAround, kHighest))};
    }
    Words drawn(HWND control) const {
        Words words;
        control::ControlWindow::of(control)->fetchAll();  // also those within the rows
        PumpMessages();
        heardText = [&](HDC dc, const RECT&, std::string_view text) {
            addWords(words, string(text), GetTextColor(dc));
        };
        DeleteObject(zveMetafilePicture(control, sizeOf(control)));
        heardText = nullptr;
        if (zveSendMessage(control, ZVEM_EDITOR, 0, 0)) addWords(words, zveGetEditText(control));
        return words;
    }
    static Words textsOf(const string& page) {
        Words words;
        string body = page.substr(page.find("<body"));
        for (size_t at; (at = body.find("<script")) != string::npos;)
            body.erase(at, body.find("</script", at) - at);
        body = std::regex_replace(body, std::regex("<input [^>]* value=\"([^\"]*)\"[^>]*>"), "$1");
        addWords(words, plainText(std::regex_replace(body, std::regex("<[^>]*>|&#974[45];"), " ")));
        return words;
    }
    Words printed() {
        Words words;
        std::system(("pdftotext -bbox " + file("pdf") + " " + file("words")).c_str());
        const string page = ContentOf(file("words"));
        static const std::regex part("<page |<word [^>]*>([^<]*)");
        pages_ = 0;
        for (std::sregex_iterator found(page.begin(), page.end(), part), end; found != end; ++found)
            (*found)[1].matched ? addWords(words, plainText((*found)[1])) : void(++pages_);
        return words;
    }
    static bool isOfNote(const string& word) {
        return std::ranges::any_of(kColumns.back().values,
                                   [&](const string& note) { return note.find(word) != string::npos; });
    }
    static string withoutSign(const string& word) { return word.substr(0, word.find("...")); }
    static bool isOfCutNote(const string& word) { return isOfNote(withoutSign(word)); }
    static bool beginAlike(const string& word, const string& other) {
        const string one = withoutSign(word), two = withoutSign(other);
        return !one.empty() && !two.empty() && (one.starts_with(two) || two.starts_with(one));
    }
    void leaveOutWhatIsMeant(const string& way, Words& more, Words& less, bool hasPages) const {
        const auto isSign = [](const string& word) { return word.find('#') != string::npos; };
        const auto hasDigit = [](const string& word) { return std::ranges::any_of(word, ascii::isDigit); };
        // Elsewhere there may be room for the number, and for what follows it.
        if (!more.empty() && std::erase_if(less, isSign)) std::erase_if(more, hasDigit);
        // So it is with a day in words, which ends before the number that has no room.
        const bool hasCutDays = std::erase_if(less, [&](const string& word) {
            const auto whole =
                word.ends_with("...") ? more.find(word.substr(0, word.size() - 3)) : more.end();
            return whole != more.end() && (more.erase(whole), true);
        });
        if (hasCutDays) std::erase_if(more, hasDigit);
        const auto has = [&](const char* what) { return design_.source.find(what) != string::npos; };
        static const std::regex measured("[-0-9.,'%/:]+|AM|PM");
        // A graph tells as many numbers along its axis as there is room for, and shortens notes.
        if (has("graph("))
            for (Words* const words : {&more, &less})
                std::erase_if(*words, [](const string& word) {
                    return std::regex_match(word, measured) || isOfCutNote(word);
                });
        // What has no room in a label or beside a crosstab ends at another letter on paper and in browsers.
        // So it does in a label that reaches beyond the edge of one sheet and not of another.
        if (has("label.") || has("crosstab("))
            std::erase_if(less, [&](const string& word) {
                const auto other =
                    std::ranges::find_if(more, [&](const string& one) { return beginAlike(one, word); });
                const bool isCut = other != more.end() && !std::regex_match(word, measured);
                return isCut && (more.erase(other), true);
            });
        // Of a long note a new grid shows the beginning, each way to another word.
        if (has("processing=1") && !has("height.autosize=yes"))
            for (Words* const words : {&more, &less}) std::erase_if(*words, isOfCutNote);
        // Browsers hide what a label has no room for, where windows say that more follows.
        if (way.starts_with("web") && has("label."))
            for (Words* const words : {&more, &less}) std::erase_if(*words, isOfCutNote);
        if (hasPages) more.clear();  // each footer speaks of its own page
        // Of radio buttons a web page says the one that is on. They may have their texts from a check box.
        if (way.starts_with("web") && has("radiobuttons"))
            for (const char* const button : {"On", "Idle", "Lost", "Act"}) less.erase(button);
    }
    // Each page repeats the headings, and so does each newspaper column.
    void compare(const string& way, const Words& is, bool hasPages = false, bool hasColors = true) const {
        Words more, less;
        const auto compare = [&](const auto& a, const auto& b) {
            std::ranges::set_difference(a, b, std::inserter(more, more.end()));
            std::ranges::set_difference(b, a, std::inserter(less, less.end()));
        };
        using Set = std::set<string>;
        hasPages ? compare(Set(is.begin(), is.end()), Set(shown_.begin(), shown_.end()))
                 : compare(is, shown_);
        for (Words* const words : {&more, &less})
            std::erase_if(*words, [&](const string& word) {
                return !hasColors && word.find(kInColor) != string::npos;
            });
        leaveOutWhatIsMeant(way, more, less, hasPages);
        if (more.empty() && less.empty()) return;
        round_.differs("the " + way + " shows something else",
                       "\"" + listed(more) + "\" instead of \"" + listed(less) + "\"");
    }

    Words shown_;
    int pages_ = 3;
};
}  // namespace

int main(int count, char** words) {
    Round round(count, words);
    const Win32Session session(count, words);
    Ways(round).hold();
    return round.hasDifference();
}
