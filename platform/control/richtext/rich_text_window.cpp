#include "control/richtext/rich_text_window.h"

#include <algorithm>

#include "control/control.h"
#include "control/layout/pages.h"
#include "control/window/control_window.h"
#include "engine/property/letter_case.h"
#include "richtext/fields.h"
#include "richtext/richtext.h"

namespace control {
namespace {

// What each place of the field says.
std::vector<std::string> ValuesOfField(const richtext::Document& document, std::string_view name) {
    std::vector<std::string> values;
    for (const richtext::Paragraph& paragraph : document)
        for (const richtext::Piece& piece : paragraph.pieces)
            if (piece.field == name) values.push_back(richtext::ValueOf(piece));
    return values;
}

void SetValuesOfField(richtext::Document& document, std::string_view name,
                      const std::vector<std::string>& values) {
    auto value = values.begin();
    for (richtext::Paragraph& paragraph : document)
        for (richtext::Piece& piece : paragraph.pieces)
            if (piece.field == name && value != values.end()) richtext::SetValue(piece, *value++);
}

bool KnowsField(const ZVE_OBJECT& object, std::string_view name) {
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(&object);
    const auto isCalled = [name](const auto& field) { return zve::sameName(field.name, name); };
    return isCalled(ZVE_DATEFIELD) || isCalled(ZVE_PAGEFIELD) ||
           std::ranges::any_of(settings.columns, isCalled) ||
           std::ranges::any_of(settings.computes, isCalled);
}

// What the windows are made for: texts and their fields come and go in them.
ZVE_RICHTEXTSETTINGS SettingsOfWindows(const ZVE_OBJECT& object) {
    ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(&object);
    for (std::string* text : {&settings.detail, &settings.header, &settings.footer}) text->clear();
    settings.columns.clear();
    settings.computes.clear();
    return settings;
}

}  // namespace

RichTextWindow::RichTextWindow(HWND control, const ZVE_OBJECT& object, HINSTANCE module, Typed typed)
    : control_(control),
      settings_(SettingsOfWindows(object)),
      isReadOnly_(object.object.view.flag("readonly")),
      typed_(std::move(typed)),
      showsBands_(settings_.headerFooter) {
    InitRichText();
    createBars(object, module);
    for (const RichText::Part part : RichText::kParts)
        if (part == RichText::Detail || settings_.headerFooter) windows_[part] = createText(part, object);
    fitToPaper(object);
    richtext::FollowText(bars_, active());
}

void RichTextWindow::fitToPaper(const ZVE_OBJECT& object) const {
    for (const HWND window : windows_)
        if (window) richtext::SetPaperWidth(window, PaperOf(object).width());
}

bool RichTextWindow::isFor(const ZVE_OBJECT& object) const {
    return SettingsOfWindows(object) == settings_ && object.object.view.flag("readonly") == isReadOnly_;
}

void RichTextWindow::createBars(const ZVE_OBJECT& object, HINSTANCE module) {
    if (!settings_.toolBar && !settings_.tabBar && !settings_.rulerBar) return;
    const bool isMetric = looks::HasMetricRulers(zveGetObjectSettings(&object).units);
    bars_ = richtext::CreateBars(control_, {.tool = settings_.toolBar,
                                            .tabs = settings_.tabBar,
                                            .ruler = settings_.rulerBar,
                                            .isMetric = isMetric,
                                            .pictures = module});
}

HWND RichTextWindow::createText(RichText::Part part, const ZVE_OBJECT& object) const {
    const bool isReadOnly = settings_.displayOnly || isReadOnly_;
    const DWORD style = WS_CHILD | WS_CLIPCHILDREN | WS_BORDER | (isReadOnly ? ES_READONLY : 0);
    const HWND window =
        CreateWindowEx(0, "KXRTC80", "", style, 0, 0, 0, 0, control_, ChildId(part + 1), nullptr, nullptr);
    const auto knows = [control = control_](std::string_view name) {
        const ZVE_OBJECT* now = zveGetControlObject(control);
        return now && KnowsField(*now, name);
    };
    richtext::SetFields(window, knows, [this](richtext::Piece& field) {
        const std::shared_ptr<ControlWindow> control = ControlWindow::of(control_);
        const std::shared_ptr<RichText> richText = control ? control->report.richText : nullptr;
        if (richText) richText->fill(field, richText->rowOf(row_));
        if (settings_.inputFieldNamesVisible) richtext::ShowFieldName(field);
    });
    const std::string pointer(zveGetObjectSettings(&object).pointer.value);
    SendMessage(window, RTCM_SETPOINTER, 0, reinterpret_cast<LPARAM>(pointer.c_str()));
    const struct {
        RTC_OPTION option;
        DWORD value;
    } options[] = {
        {RTCO_WORDWRAP, settings_.wordWrap},
        {RTCO_RETURNSVISIBLE, settings_.returnsVisible},
        {RTCO_SPACESVISIBLE, settings_.spacesVisible},
        {RTCO_TABSVISIBLE, settings_.tabsVisible},
        {RTCO_PICTUREFRAME, settings_.pictureFrame},
        {RTCO_POPMENU, settings_.popMenu},
        {RTCO_BACKCOLOR, kxvmColorTranslate(settings_.backColor)},
    };
    for (const auto& [option, value] : options)
        SendMessage(window, RTCM_SETOPTION, option, static_cast<LPARAM>(value));
    if (settings_.inputFieldsVisible)
        SendMessage(window, RTCM_SETOPTION, RTCO_INPUTFIELDBACKCOLOR,
                    static_cast<LPARAM>(kxvmColorTranslate(settings_.inputFieldBackColor)));
    return window;
}

RichTextWindow::~RichTextWindow() {
    for (const HWND window : {bars_, windows_[0], windows_[1], windows_[2]})
        if (window && IsWindow(window)) DestroyWindow(window);
}

void RichTextWindow::show(const RichText& richText, long row, bool isTaken) {
    const zve::RowId id = richText.idOf(row);
    if (takes_ || (isShown_ && !isTaken && id == row_)) return;
    if (id != row_) shown_ = {};
    row_ = id;
    isShown_ = true;
    fill(richText);
    showBands(showsBands_);
}

void RichTextWindow::fill(const RichText& richText) {
    for (const RichText::Part part : RichText::kParts) {
        if (!windows_[part]) continue;
        richtext::Document text = richText.text(part, richText.rowOf(row_));
        if (settings_.inputFieldNamesVisible) richtext::ShowFieldNames(text);
        richtext::SetPaperWidth(windows_[part], richText.width());
        const bool isOther = shown_[part].empty();
        richtext::SetDocument(windows_[part], text, isOther ? richtext::Shows::Other : richtext::Shows::Same);
        if (text != shown_[part]) shown_[part] = richtext::GetDocument(windows_[part]);
        revisions_[part] = richtext::GetRevision(windows_[part]);
    }
}

void RichTextWindow::hide() {
    isShown_ = false;
    for (const HWND window : {bars_, windows_[0], windows_[1], windows_[2]})
        if (window) ShowWindow(window, SW_HIDE);
}

bool RichTextWindow::take(RichText& richText) {
    if (takes_ || !isShown_) return !takes_;
    takes_ = true;  // whoever is asked about a value may look at the text
    bool taken = true, saysMore = false;
    for (const RichText::Part part : RichText::kParts) {
        if (!windows_[part] || richtext::GetRevision(windows_[part]) == revisions_[part]) continue;
        richtext::Document now = richtext::GetDocument(windows_[part]);
        if (now == shown_[part]) continue;
        const Taken values = acceptValues(richText, shown_[part], now);
        taken &= values != Taken::Refused;
        if (values == Taken::Refused) continue;
        saysMore |= values == Taken::Values;
        const richtext::Document before = richtext::WithoutValues(std::exchange(shown_[part], now));
        now = richtext::WithoutValues(std::move(now));
        if (now != before) saysMore |= richText.write(part, row_, std::move(now));
    }
    takes_ = false;
    if (taken && (saysMore || wasRefused_)) fill(richText);  // other values may follow, too
    wasRefused_ = !taken;
    return taken;
}

RichTextWindow::Taken RichTextWindow::acceptValues(const RichText& richText, richtext::Document& before,
                                                   const richtext::Document& now) {
    Taken taken = Taken::Nothing;
    std::vector<std::string> seen;
    for (const richtext::Paragraph& paragraph : now)
        for (const richtext::Piece& piece : paragraph.pieces) {
            const int column = piece.field.empty() || piece.locked ? 0 : richText.typedColumn(piece.field);
            if (!column || std::ranges::find(seen, piece.field) != seen.end()) continue;
            seen.push_back(piece.field);
            // One that was pasted said the row's value.
            richtext::Piece filled = piece;
            richText.fill(filled, richText.rowOf(row_));
            const std::vector<std::string> values = ValuesOfField(now, piece.field);
            std::vector<std::string> olds = ValuesOfField(before, piece.field);
            const std::string old = olds.empty() ? richtext::ValueOf(filled) : olds.front();
            olds.resize(std::max(olds.size(), values.size()), old);
            const auto changed = std::ranges::mismatch(values, olds).in1;
            if (changed == values.end()) continue;
            if (!typed_(row_, column, *changed)) return Taken::Refused;
            // Until no other value is refused, the field's other places say what they said.
            SetValuesOfField(before, piece.field, values);
            taken = Taken::Values;
        }
    return taken;
}

void RichTextWindow::showBands(bool shown) {
    showsBands_ = shown && settings_.headerFooter;
    if (!showsBands_ && active_ != RichText::Detail) focused(windows_[RichText::Detail]);
    for (const RichText::Part part : RichText::kParts)
        if (windows_[part])
            ShowWindow(windows_[part],
                       isShown_ && (part == RichText::Detail || showsBands_) ? SW_SHOW : SW_HIDE);
    if (bars_) ShowWindow(bars_, isShown_ ? SW_SHOW : SW_HIDE);
    sized();
}

// Header and footer are as high as their texts, and leave the text half of the room.
void RichTextWindow::sized() {
    RECT client;
    GetClientRect(control_, &client);
    const int bars = bars_ ? richtext::GetBarsHeight(bars_, client.right) : 0;
    const int room = std::max(client.bottom - bars, 0);
    const auto place = [&](HWND window, int top, int bottom) {
        if (window) SetWindowPos(window, nullptr, 0, top, client.right, bottom - top, SWP_NOZORDER);
    };
    const auto bandHeight = [&](RichText::Part part) {
        if (!showsBands_) return 0;
        const int most = room / 4;
        place(windows_[part], bars, bars + most);  // its width says where lines end
        return std::min(richtext::GetTextHeight(windows_[part]), most);
    };
    const int top = bars + bandHeight(RichText::Header), bottom = bars + room - bandHeight(RichText::Footer);
    place(bars_, 0, bars);
    place(windows_[RichText::Header], bars, top);
    place(windows_[RichText::Detail], top, bottom);
    place(windows_[RichText::Footer], bottom, bars + room);
}

void RichTextWindow::focused(HWND text) {
    const auto found = std::ranges::find(windows_, text);
    if (found == windows_.end() || !text) return;
    active_ = static_cast<RichText::Part>(found - windows_.begin());
    richtext::FollowText(bars_, text);
}

LRESULT RichTextWindow::handle(UINT message, WPARAM wParam, LPARAM lParam) {
    switch (message) {
        case ZVEM_SHOW_HEADER_FOOTER:
            showBands(wParam != 0);
            return 0;
        case ZVEM_SHOWS_HEADER_FOOTER:
            return showsBands_;
        case ZVEM_HAS_HEADER_FOOTER:
            return settings_.headerFooter;
        case ZVEM_FOCUS_TEXT:
            SetFocus(active());
            return 0;
        default:
            return SendMessage(active(), message, wParam, lParam);
    }
}

// ---- In the control: outside the preview, people write the current row's text.

void ControlWindow::showRichText() {
    const std::shared_ptr<RichText> richText = report.richText;
    if (!richText || !window) return;
    if (!richTextWindow_)
        richTextWindow_ = std::make_shared<RichTextWindow>(
            window, *report.object, module_, [this](zve::RowId row, int column, const std::string& text) {
                return current_ == row && !readOnly() && editing.acceptText(column, text);
            });
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    const bool isTaken = acceptRichText();
    if (isPreview())
        writing->hide();
    else
        writing->show(*richText, currentRow(), isTaken);
}

bool ControlWindow::acceptRichText() {
    const std::shared_ptr<RichText> richText = report.richText;
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    if (!writing || !richText) return true;
    const bool isTaken = writing->take(*richText);
    if (richText->wasWritten() && richText == report.richText) report.richTextWritten();
    return isTaken;
}

void ControlWindow::reuseWritten(ControlWindow& other) {
    if (!report.richText || !other.report.richText || !other.acceptRichText()) return;
    report.richText->reuseWritten(*other.report.richText);
    report.richTextWritten();
    showRichText();
}

// The windows were made for what the object said of them.
void ControlWindow::renewRichText() {
    if (!richTextWindow_) return;
    if (richTextWindow_->isFor(*report.object)) return richTextWindow_->fitToPaper(*report.object);
    acceptRichText();
    richTextWindow_.reset();
}

std::optional<LRESULT> ControlWindow::handleRichText(UINT message, WPARAM wParam, LPARAM lParam) {
    constexpr UINT kFirst = 3000, kLast = 3126;
    const std::shared_ptr<RichTextWindow> writing = richTextWindow_;
    if (!writing) return std::nullopt;
    if (message >= kFirst && message <= kLast) return writing->handle(message, wParam, lParam);
    if (message == WM_SETFOCUS && !isPreview()) return writing->handle(ZVEM_FOCUS_TEXT, 0, 0);
    if (message == WM_COMMAND && HIWORD(wParam) == EN_SETFOCUS) {
        writing->focused(reinterpret_cast<HWND>(lParam));
        notify(ZVEN_FOCUS_WANTED);
        return 0;
    }
    const bool leaves = message == WM_COMMAND && HIWORD(wParam) == EN_KILLFOCUS;
    if (!leaves && message != ZVEM_ACCEPT_EDIT) return std::nullopt;
    return acceptRichText() ? 0 : -1;
}

}  // namespace control
