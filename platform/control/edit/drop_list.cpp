#include "control/edit/drop_list.h"

#include <algorithm>

#include "ascii/ascii.h"
#include "control/data/drop_down.h"
#include "control/data/sort_and_filter.h"
#include "control/edit/tab_order.h"
#include "control/layout/measuring.h"
#include "control/window/control_window.h"
#include "engine/format/code_table.h"
#include "engine/format/display_format.h"
#include "engine/property/letter_case.h"
#include "engine/property/letters.h"
#include "win32/owned.h"

namespace control {
namespace {

int HeightOf(ControlWindow& list, int lines) {
    const Plan& plan = list.report.plan;
    Placement& placement = list.report.placement;
    const Measuring dc;
    int height = plan.footer.height;
    for (const Band& header : plan.headers) height += header.height;
    // Rows that grow with their texts need more than the band has.
    const long shown = std::min<long>(std::max(lines, 1), placement.heights().count());
    for (long slot = 0; slot < shown && height < GetSystemMetrics(SM_CYSCREEN); ++slot)
        height += placement.settle(dc, slot);
    return height * list.zoom() / kUnzoomed + 2 * GetSystemMetrics(SM_CYBORDER);
}

// How well an entry answers what is typed: the least one is meant. People know codes such as DE by heart, but
// a number that they don't see is rather what a name begins with.
enum class Match : std::uint8_t {
    WholeName,
    Beginning,
    Code,
    CodeInOtherCase,
    CodeWithoutZeros,
    NameWithoutAccents,
    PartOfName
};
using Rank = std::pair<Match, std::size_t>;  // and where the part stands

struct Sought {
    std::string typed, plain;
    std::string inList;  // as the entry is called that means it
    bool isUnknownNumber;
    bool isUnknownCode;  // a number among those that the list shows, and none of them
};

// Codes that begin with zeros are typed without them: 68 is a whole one there, and no half of 68001234.
bool MayBeHalf(const std::string& typed, std::span<const zve::Code> codes) {
    const auto hasZeros = [](const zve::Code& code) {
        return code.display.size() > 1 && code.display[0] == '0';
    };
    return typed.starts_with('0') || std::ranges::none_of(codes, hasZeros);
}

std::optional<Rank> RankOf(const Sought& sought, const std::string& name, const std::string& code) {
    const std::string folded = zve::asLookedFor(name);
    if (folded == sought.plain) return Rank{Match::WholeName, name != sought.typed};
    if (name == sought.inList || zve::isWithoutZeros(sought.typed, name)) return Rank{Match::WholeName, 2};
    const auto found = zve::findWithoutAccents(sought.plain, folded);
    if (sought.isUnknownNumber && found && !found->place) return Rank{Match::Beginning, 0};
    if (sought.isUnknownCode)
        return found ? std::optional(Rank{Match::PartOfName, found->place}) : std::nullopt;
    if (!code.empty() && zve::sameName(code, sought.typed))
        return Rank{code == sought.typed ? Match::Code : Match::CodeInOtherCase, 0};
    if (zve::isWithoutZeros(sought.typed, code)) return Rank{Match::CodeWithoutZeros, 0};
    if (!found) return std::nullopt;
    if (found->isAll) return Rank{Match::NameWithoutAccents, 0};
    const bool lacksAccents = folded.find(sought.plain) == std::string::npos;
    return Rank{Match::PartOfName, 2 * found->place + lacksAccents};
}

}  // namespace

std::shared_ptr<ControlWindow> DropList::list() const {
    return ControlWindow::of(source_.list);
}

std::string DropList::textOf(const ControlWindow& list, long row) const {
    return TextInList(list.report, source_.display, list.report.rows->value(row, source_.display));
}

void DropList::open(const Source& source, const RECT& cell, int width, int lines) {
    close();
    source_ = source;
    const auto shown = list();
    if (!shown) return void(source_ = {});
    cell_ = cell;
    width_ = width;
    lines_ = lines;
    const int below = GetSystemMetrics(SM_CYSCREEN) - cell.bottom;
    isAbove_ = HeightOf(*shown, lines) > below && cell.top > below;
    place(*shown);
    ShowWindow(source.list, SW_SHOWNOACTIVATE);
}

void DropList::place(ControlWindow& list) const {
    const int room = isAbove_ ? cell_.top : GetSystemMetrics(SM_CYSCREEN) - cell_.bottom;
    const int screen = GetSystemMetrics(SM_CXSCREEN);
    const bool isBeside = cell_.right > screen;  // on another screen
    const int left = isBeside ? cell_.left : std::max(std::min<int>(cell_.left, screen - width_), 0);
    const auto move = [&](int wanted) {
        const int height = std::min(wanted, room);
        const int top = isAbove_ ? cell_.top - height : cell_.bottom;
        MoveWindow(list.window, left, top, width_, height, true);
    };
    const int height = HeightOf(list, lines_);
    move(height);
    // A bar that appeared below takes none of the lines.
    const int bar = height - 2 * GetSystemMetrics(SM_CYBORDER) - list.room().bottom;
    if (bar > 0) move(height + bar);
}

void DropList::close() {
    if (isOpen()) closedAt_ = GetTickCount();
    const auto shown = list();
    const Source closed = std::exchange(source_, {});
    const auto all = std::exchange(all_, nullptr);
    best_.reset();
    if (!shown) return;
    ShowWindow(closed.list, SW_HIDE);
    if (all) shown->share(all);
    if (closed.isOwn) DestroyWindow(closed.list);
}

bool DropList::wasOpen() const {
    constexpr DWORD kSamePress = 100;  // milliseconds
    return isOpen() || (closedAt_ && GetTickCount() - closedAt_ < kSamePress);
}

void DropList::filter(const std::string& typed) {
    const auto shown = list();
    if (!shown) return;
    if (!all_) {
        all_ = shown->report.rows;
        shown->share(all_->copy());
    }
    const Meant meant = meantBy(typed, *all_);
    const std::unordered_set<zve::RowId> found(meant.rows.begin(), meant.rows.end());
    zve::Rows& rows = *shown->report.rows;
    rows.filter([&](zve::RowId row) { return found.contains(row); });
    rows.arrange(meant.rows);
    place(*shown);
    markBest(*shown, meant);
}

// An empty text means none of them.
DropList::Meant DropList::meantBy(const std::string& typed, const zve::Rows& rows) const {
    Meant meant;
    std::optional<Rank> least;
    std::string bestName;
    const auto shown = list();
    if (!shown) return meant;
    const Item* const code = ItemOf(std::as_const(shown->report), source_.code);
    const bool knowsNumbers = source_.takesOthers || (code && code->usual().visible);
    const std::span<const zve::Code> codes = source_.codes.entries();
    const std::string inList = zve::asInList(codes, typed);
    const bool isUnknownCode = zve::isUnknownNumber(codes, inList);
    const Sought sought{typed, zve::asLookedFor(typed), inList,
                        isUnknownCode ? MayBeHalf(typed, codes) : !knowsNumbers && ascii::isDigit(typed[0]),
                        isUnknownCode};
    for (long row = 1; row <= rows.count(); ++row) {
        const std::string name = TextInList(shown->report, source_.display, rows.value(row, source_.display));
        const auto rank = RankOf(sought, name, zve::displayText(rows.value(row, source_.code)));
        if (!rank) continue;
        meant.rows.push_back(rows.id(row));
        if (isUnknownCode && rank->first != Match::Beginning) continue;  // only offered
        // Of several with one name the cell keeps its own.
        const bool isOwn = least && *rank == *least && name == bestName &&
                           zve::isSame(rows.value(row, source_.data), source_.present);
        if (typed.empty() || (least && *rank >= *least && !isOwn)) continue;
        least = rank;
        bestName = name;
        meant.best = rows.id(row);
    }
    return meant;
}

void DropList::markMeant(const std::string& typed) {
    const auto shown = list();
    if (!shown) return;
    markBest(*shown, meantBy(typed, *shown->report.rows));
}

void DropList::markBest(ControlWindow& list, const Meant& meant) {
    best_ = meant.best;
    markRow(list, best_ ? list.report.rows->rowOf(*best_) : 0);
}

void DropList::markNone() const {
    const auto shown = list();
    if (!shown) return;
    shown->makeCurrent({0, shown->currentColumn()});
    shown->repaint();
}

// Without one that is meant no row is marked: not the first, nor that of the last time.
void DropList::markRow(ControlWindow& list, long row) {
    if (row) return void(list.goToRow(row));
    list.makeCurrent({0, list.currentColumn()});
    list.showRow(1);
}

// Several may have the same text.
void DropList::mark(const std::string& text, const zve::Value& value) {
    const auto shown = list();
    if (!shown) return;
    const zve::Rows& rows = *shown->report.rows;
    long found = 0;
    for (long row = 1; row <= rows.count(); ++row) {
        if (textOf(*shown, row) != text) continue;
        const bool isIt = zve::isSame(rows.value(row, source_.data), value);
        if (isIt || !found) found = row;
        if (isIt) break;
    }
    markRow(*shown, found);
}

bool DropList::isEmpty() const {
    const auto shown = list();
    return !shown || !shown->report.rows->count();
}

bool DropList::move(int key) {
    const auto shown = list();
    if (!shown) return false;
    const long row = shown->currentRow(), count = shown->report.rows->count();
    const long page = std::max(shown->lastVisibleRow() - shown->firstVisibleRow(), 1L);
    const long step = key == VK_UP ? -1 : key == VK_DOWN ? 1 : key == VK_PRIOR ? -page : page;
    if (key != VK_UP && key != VK_DOWN && key != VK_PRIOR && key != VK_NEXT) return false;
    const long best = !row && best_ ? shown->report.rows->rowOf(*best_) : 0;
    if (count) shown->goToRow(best ? best : std::clamp(row + step, 1L, count));
    return true;
}

std::optional<DropList::Picked> DropList::marked() const {
    const auto shown = list();
    const long row = shown ? shown->currentRow() : 0;
    if (!row) return std::nullopt;
    return Picked{textOf(*shown, row), shown->report.rows->value(row, source_.data)};
}

HWND MakeListWindow(HWND control, Report::Object object, DWORD bars) {
    const HWND window = CreateWindowEx(WS_EX_NOACTIVATE, "kxzv90", "", WS_POPUP | WS_BORDER | bars, 0, 0, 0,
                                       0, control, nullptr, nullptr, object.release());
    if (const auto made = ControlWindow::of(window)) made->listOf = control;
    return window;
}

// ---- Code tables

namespace {

constexpr int kBeside = 3, kAbove = 1;  // free around each text

std::string CodeListSource(const looks::FontLook& font, int width, int height) {
    const auto number = [](int value) { return '"' + std::to_string(value) + "\" "; };
    return "release 9;\r\nzevoform(units=1 color=1073741824 processing=0)\r\ndetail(height=" +
           std::to_string(height + 2 * kAbove) +
           " color=\"536870912\")\r\n"
           "table(column=(type=char(255) name=shown) column=(type=long name=entry) column=(type=char(255) "
           "name=code))\r\n"
           "column(band=detail id=1 name=shown alignment=\"0\" tabsequence=0 border=\"0\" color=\"33554432\" "
           "x=" +
           number(kBeside) + "y=" + number(kAbove) + "width=" + number(width) + "height=" + number(height) +
           "font.height=" + number(font.height) + "font.weight=" + number(font.weight) +
           "font.italic=" + number(font.italic) + "font.charset=" + number(font.charSet) +
           "font.pitch=" + number(font.pitchAndFamily & 3) +
           "font.family=" + number(font.pitchAndFamily >> 4) + "font.face=\"" + zveEscapeText(font.face) +
           "\" background.mode=\"1\" background.color=\"536870912\")\r\n";
}

}  // namespace

DropList::Source MakeCodeList(HWND control, const Codes& codes, const looks::FontLook& font, bool sorted) {
    const Measuring dc;
    const win32::Selected measured(
        dc, win32::Owned(looks::CreateAttributeFont(font, GetDeviceCaps(dc, LOGPIXELSY), 1)));
    const int height = GetTextExtent(dc, "X").cy;
    int widest = 1;
    for (const zve::Code& code : codes.entries())
        widest = std::max<int>(widest, GetTextExtent(dc, code.display).cx);

    Report::Object object(zveCompile(CodeListSource(font, widest, height)));
    if (!object) return {};
    const HWND window = MakeListWindow(control, std::move(object), WS_VSCROLL);
    const auto list = ControlWindow::of(window);
    if (!list) return {};
    zve::Rows& rows = *list->report.rows;
    for (std::size_t i = 0; i < codes.entries().size(); ++i) {
        const zve::Code& code = codes.entries()[i];
        rows.arriving(1).append(zve::Value(code.display));
        rows.arriving(2).append(zve::Value(static_cast<std::int64_t>(i)));
        rows.arriving(3).append(zve::Value(code.stored()));
        rows.arrived();
    }
    rows.tellArrived();
    if (sorted) SortRows(list->report, {{"shown", false}}, [] { return true; });
    return {window, 1, 2, 3, true, widest + 2 * kBeside};
}

// ---- The list of the cell that is typed into

// A blank is part of a word only for who has begun one, also when the rest of it was added meanwhile.
bool Editing::spaceDropsDown() const {
    if (!editor_ || !editor_->kind().terms.dropsDown() || !editor_->kind().terms.onlyCodes) return false;
    int typed = 0;
    SendMessage(field(), EM_GETSEL, reinterpret_cast<WPARAM>(&typed), 0);
    return editor_->text().empty() || (!typed && (!editor_->isChanged() || picked_));
}

// In a form the next row is another record, which nobody means there. Through a table people go row by row,
// but not from a name of several entries: they were told to choose one.
bool Editing::opensByArrow(int key) const {
    return (key == VK_UP || key == VK_DOWN) && GetKeyState(VK_CONTROL) >= 0 &&
           (IsInForm(control_.report, *item()) ||
            (editor_->isChanged() && !picked_ && editor_->kind().isUnclear(editor_->text())));
}

bool Editing::listKey(int key) {
    const bool opens =
        key == VK_F4 || (key == VK_DOWN && GetKeyState(VK_MENU) < 0) || (key == VK_SPACE && spaceDropsDown());
    if (!list_.isOpen()) {
        if (!editor_ || !editor_->kind().terms.dropsDown() || !(opens || opensByArrow(key))) return false;
        openList(false);  // and no more: people look first what there is
        return true;
    }
    if (opens) {
        finishWord();
        return true;
    }
    if (key == VK_ESCAPE) {
        drop();
        selectAll();
        return true;
    }
    // From a name that was typed Enter leads on as from any text, also where the cell has it already: the
    // next one would replace it. Whoever chose a line stays, and so does who may only close the list of a
    // dialog.
    const bool isTyped = isWord() || (list_.isFiltered() && !picked_);
    if (key == VK_RETURN && !(isTyped && (!control_.inDialog || isOther()))) {
        takeMarked();
        return true;
    }
    if (!list_.move(key)) return false;
    isName_ = false;
    acceptMarked();
    selectAll();
    return true;
}

// Whoever looked at other records would choose for one that he doesn't see.
void Editing::showWhereToChoose() {
    const auto self = control_.shared_from_this();
    const auto settle = [&] {
        control_.lookAtRows(
            [&](looks::Canvas& canvas, std::vector<Placed>& placed) { follow(canvas, placed); });
    };
    settle();
    if (RECT seen; IntersectRect(&seen, place_, room_)) return;
    showCell();
    if (control_.window) settle();
}

void Editing::openList(bool filtered) {
    if (!editor_ || lists.isFetching()) return;
    if (!list_.isOpen()) showWhereToChoose();
    if (!editor_) return;
    if (!filtered) lists.askAgain();
    const std::string before = editor_->text();
    if (!list_.isOpen() && !dropDown()) return;
    const std::string text = editor_->text();
    filtered |= text != before;  // typed while the rows came
    if (filtered) list_.filter(text);
    if (!isWord()) {
        list_.mark(text, markedValue());
    } else {
        if (!filtered) list_.markMeant(text);
        if (!storesMarked()) list_.markNone();
    }
    if (list_.isEmpty()) list_.close();
}

// As the list has it: a code is known there by its place.
zve::Value Editing::markedValue() const {
    const auto [row, column] = cell();
    const zve::Value value = picked_ ? picked_->typed.value : control_.report.rows->value(row, column);
    const CellKind& kind = editor_->kind();
    const bool isCode = kind.codes && !(kind.terms.style & kDropDownChildStyle);
    return isCode ? zve::Value(std::int64_t{kind.codes->find(value)}) : value;
}

RECT Editing::placeOnScreen() const {
    POINT corner{place_.left, place_.top};
    ClientToScreen(control_.window, &corner);
    RECT place = place_;
    OffsetRect(&place, corner.x - place_.left, corner.y - place_.top);
    return place;
}

bool Editing::dropDown() {
    const CellKind& kind = editor_->kind();
    const Terms& terms = kind.terms;
    const bool isReport = terms.style & kDropDownChildStyle;
    DropList::Source source;
    if (isReport) {
        source = lists.sourceOf(ListSourceOf(zveGetColumnAttrs(item()->control())));
        if (!editor_ || &editor_->kind() != &kind) {  // the person went on meanwhile
            if (needsList()) openList(true);
            return false;
        }
    } else if (kind.codes) {
        source =
            MakeCodeList(control_.window, *kind.codes, item()->in(cell().row).look.font->font, terms.sorted);
    }
    if (!source.list) return false;
    source.takesOthers = !terms.onlyCodes;
    if (kind.codes) source.codes = *kind.codes;
    source.present = markedValue();
    const int zoom = control_.zoom();
    zveModify(source.list, "zevoform.zoom=" + std::to_string(zoom));

    const RECT under = placeOnScreen();
    constexpr int kLines = 8;
    const int percent = isReport && terms.childWidthPercent > 0 ? terms.childWidthPercent : 100;
    const int asked = (under.right - under.left) * percent / 100;
    const int frame = GetSystemMetrics(SM_CXVSCROLL) + 2 * GetSystemMetrics(SM_CXBORDER);
    const int needed =
        source.isOwn ? std::min(source.width * zoom / 100 + frame, GetSystemMetrics(SM_CXSCREEN)) : 0;
    list_.open(source, under, std::max(asked, needed), terms.childLines > 0 ? terms.childLines : kLines);
    return true;
}

std::optional<Editing::Picked> Editing::marked() const {
    const auto marked = list_.marked();
    if (!editor_ || !marked) return std::nullopt;
    const bool isEntry = !(editor_->kind().terms.style & kDropDownChildStyle);
    const Codes* codes = editor_->kind().codes;
    const auto entry = static_cast<std::size_t>(zve::toDouble(marked->value).value_or(0));
    const zve::Code code =
        isEntry ? codes->entries()[entry] : zve::Code{marked->text, zve::plainText(marked->value), true};
    return Picked{marked->text, editor_->kind().read(code)};
}

bool Editing::acceptMarked() {
    std::optional<Picked> entry = marked();
    if (!entry) return false;
    const bool isCode = zve::sameName(editor_->text(), zve::displayText(entry->typed.value));
    isName_ &= !isCode;
    picked_ = std::move(entry);
    setText(picked_->text);
    return true;
}

void Editing::picked() {
    isName_ = false;
    takeMarked();
}

void Editing::takeMarked() {
    const auto self = control_.shared_from_this();
    acceptMarked();
    accept();
    if (control_.window) selectAll();
}

}  // namespace control
