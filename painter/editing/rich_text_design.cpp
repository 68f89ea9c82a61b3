/*
 * Keeps up to three rich text windows in step with the rich text of the design. follow() brings
 * the design into the windows: it creates or drops them and loads a text whose source differs.
 * take() goes the other way: it compares the windows with what they last showed and writes the
 * differences as one step. Part::source and Part::shown link the two and must change together, or
 * a window is loaded again or a step made for nothing. Commands go through send(), which takes the
 * text before and after.
 */
#include "painter/editing/rich_text_design.h"

#include <algorithm>

#include "control/paper.h"
#include "dialogs/columns/expression.h"
#include "dialogs/columns/select_column.h"
#include "dialogs/form/choose_file.h"
#include "engine/property/letter_case.h"
#include "engine/source/scanner.h"
#include "looks/units.h"
#include "painter/editing/edit.h"
#include "painter/editing/new_control.h"
#include "painter/editing/place_tool.h"
#include "painter/editing/rich_text_fields.h"
#include "painter/editing/rich_text_settings.h"
#include "painter/editing/rich_text_undo_names.h"
#include "painter/object/messages.h"
#include "painter/object/names.h"
#include "resources/texts.h"
#include "richtext/fields.h"
#include "runtime/runtime.h"

namespace {

using zve::Element;
using zve::Section;

constexpr int kFirstId = 100;

// A document equal to one default paragraph becomes an empty string, the same that SourceOf()
// gives for a band without an element.
std::string Written(richtext::Document text) {
    const bool isEmpty = text == richtext::Document(1);
    return isEmpty ? std::string() : richtext::WriteRtf(richtext::WithoutValues(std::move(text)));
}

std::string_view SourceOf(const PZV_PAINTER& painter, Section band) {
    const Element* element = painter.object->source->object.first(band);
    return element ? element->value("text") : std::string_view();
}

WNDPROC plainText = nullptr;

// A press places the field of the tool where the caret went with it.
LRESULT TextProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND view = GetParent(GetParent(window));
    const PZV_PAINTER* painter = pzvPainterOf(view);
    const auto report = [&](unsigned code) {
        // Posted, not sent: on a button release the control finishes the click first, and only
        // then placeField() may open a dialog.
        PostMessage(view, WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(window)), code),
                    reinterpret_cast<LPARAM>(window));
    };
    if (message == WM_CONTEXTMENU) {
        report(KXDN_RBUTTONDOWN);
        return 0;
    }
    // GetKeyState() is negative while a key is down, so with Ctrl held the click goes to the text
    // alone, even with a tool chosen.
    const bool places = painter && painter->tool > PZV_KIND::POINTER && GetKeyState(VK_CONTROL) >= 0;
    if (message == WM_LBUTTONUP && places) report(KXDN_RTFFIELDCLICK);
    return CallWindowProc(plainText, window, message, wParam, lParam);
}

}  // namespace

// The order of the parts matters: window ids and activePart() count by it, and layOut() expects
// the header at 1 and the footer at 2. The ruler is made before follow(), which ties it to the
// active text.
PZV_RICHTEXTDESIGN::PZV_RICHTEXTDESIGN(PZV_PAINTER& painter)
    : painter_(painter),
      parts_{{{Section::DETAIL, texts::kDetailBand},
              {Section::HEADER, texts::kHeaderBand},
              {Section::FOOTER, texts::kFooterBand}}} {
    InitRichText();
    createRuler();
    follow();
}

// A parent destroyed first has taken its child windows with it, hence IsWindow(). A surface that
// lives on gets back the scroll bars that layOut() hid.
PZV_RICHTEXTDESIGN::~PZV_RICHTEXTDESIGN() {
    KillTimer(painter_.designWindow, kTimer);
    for (const Part& part : parts_)
        if (part.window && IsWindow(part.window)) DestroyWindow(part.window);
    if (IsWindow(ruler_)) DestroyWindow(ruler_);
    kxDrawRTECleanUp(painter_.surface);
    for (const int bar : {SB_HORZ, SB_VERT}) ShowScrollBar(painter_.surface, bar, true);
}

// ---- The windows, and the design that they show

// Tabs and indents of the active text are set there.
void PZV_RICHTEXTDESIGN::createRuler() {
    ruler_ = richtext::CreateBars(
        painter_.surface, {.ruler = true, .isMetric = looks::HasMetricRulers(painter_.object->units)});
    ShowWindow(ruler_, SW_SHOW);
}

// Text that wasn't taken yet is replaced if the source of its part has changed, so take() has to
// come first.
void PZV_RICHTEXTDESIGN::follow() {
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(painter_.object->source.get());
    bool changes = false;
    for (Part& part : parts_) {
        const bool isWanted = part.band == Section::DETAIL || settings.headerFooter;
        if (!isWanted && part.window) {
            // std::exchange() clears the handle before DestroyWindow() runs, so a notification
            // sent meanwhile finds no part and take() doesn't read a dying window.
            DestroyWindow(std::exchange(part.window, nullptr));
            part.source.clear();
            changes = true;
        }
        if (!isWanted) continue;
        changes |= !part.window;
        show(part);
        setOptions(part, settings);
    }
    // The active header or footer may just have gone; the detail has a window whatever the
    // settings say.
    if (!active()) active_ = 0;
    richtext::FollowText(ruler_, active());
    if (changes) layOut();
}

void PZV_RICHTEXTDESIGN::show(Part& part) {
    const std::string source(SourceOf(painter_, part.band));
    const bool isNew = !part.window;
    if (isNew) {
        const auto id = kFirstId + static_cast<int>(&part - parts_.data());
        part.window = CreateWindowEx(0, "KXRTC80", "", WS_CHILD | WS_VISIBLE | WS_BORDER | ES_OWNERUNDO, 0, 0,
                                     0, 0, painter_.surface, ChildId(id), nullptr, nullptr);
        plainText = reinterpret_cast<WNDPROC>(
            SetWindowLong(part.window, GWL_WNDPROC, reinterpret_cast<std::intptr_t>(TextProcedure)));
        richtext::SetFields(part.window, [this](std::string_view name) { return knowsField(name); });
    }
    // An unchanged source leaves the window alone. So it is after take(), which has already put
    // the written text into part.source.
    if (!isNew && source == part.source) return;
    part.source = source;
    richtext::Document text = richtext::ReadRtf(source);
    richtext::ShowFieldNames(text);
    richtext::SetDocument(part.window, text);
    // Read back, not copied from the document above: later comparisons use GetDocument(), and
    // whatever the control alters while loading would count as written by the person.
    part.shown = richtext::GetDocument(part.window);
}

bool PZV_RICHTEXTDESIGN::knowsField(std::string_view name) const {
    const zve::Object& object = painter_.object->source->object;
    return pzvFindRichTextField(object, name) || object.columnNumber(name) || pzvIsCommonField(name);
}

void PZV_RICHTEXTDESIGN::setOptions(const Part& part, const ZVE_RICHTEXTSETTINGS& settings) const {
    const struct {
        RTC_OPTION option;
        DWORD value;
    } options[] = {
        {RTCO_WORDWRAP, 1},
        {RTCO_RETURNSVISIBLE, settings.returnsVisible},
        {RTCO_SPACESVISIBLE, settings.spacesVisible},
        {RTCO_TABSVISIBLE, settings.tabsVisible},
        {RTCO_PICTUREFRAME, settings.pictureFrame},
        {RTCO_POPMENU, 1},
        {RTCO_BACKCOLOR, kxvmColorTranslate(settings.backColor)},
        {RTCO_INPUTFIELDBACKCOLOR, kxvmColorTranslate(settings.inputFieldBackColor)},
    };
    for (const auto& [option, value] : options)
        SendMessage(part.window, RTCM_SETOPTION, option, static_cast<LPARAM>(value));
    richtext::SetPaperWidth(part.window, zvePaperWidth(*painter_.object->source));
    // The next click places something.
    const Element* object = painter_.object->source->object.first(Section::OBJECT);
    const std::string pointer(painter_.tool > PZV_KIND::POINTER ? "Cross!"
                              : object                          ? object->value("pointer")
                                                                : std::string_view());
    SendMessage(part.window, RTCM_SETPOINTER, 0, reinterpret_cast<LPARAM>(pointer.c_str()));
}

// Below the ruler each part has its bar below; header and footer take a fifth of the room each.
void PZV_RICHTEXTDESIGN::layOut() {
    constexpr int kBar = 15;
    for (const int bar : {SB_HORZ, SB_VERT}) ShowScrollBar(painter_.surface, bar, false);
    RECT client;
    GetClientRect(painter_.surface, &client);
    // follow() makes and drops header and footer together, so one stands for both.
    const bool hasBands = parts_[1].window != nullptr;
    const int ruler = richtext::GetBarsHeight(ruler_, client.right);
    // For a height of 600, a ruler of 40 and all three parts, room is 600 - 40 - 45 = 515: header
    // and footer get 103 each, the detail 309. The header reaches from 40 to 143, and the three
    // bars end at 158, 482 and 600.
    const int room = std::max(client.bottom - ruler - (hasBands ? 3 : 1) * kBar, 0);
    const int band = hasBands ? room / 5 : 0;
    int top = ruler;
    const auto place = [&](const Part& part, int height, auto showBar) {
        if (!part.window) return;
        MoveWindow(part.window, -1, top - 1, client.right + 2, height + 2, true);
        const RECT bar{-1, top + height, client.right + 1, top + height + kBar};
        showBar(painter_.surface, &bar, pzvFormatFromId(part.barText));
        top = bar.bottom;
    };
    // The detail makes the record of all three.
    const RECT nowhere{};
    kxDrawRTEDetail(painter_.surface, &nowhere, pzvFormatFromId(parts_[0].barText));
    place(parts_[1], band, kxDrawRTEHeader);
    place(parts_[0], room - 2 * band, kxDrawRTEDetail);
    place(parts_[2], band, kxDrawRTEFooter);
    MoveWindow(ruler_, 0, 0, client.right, ruler, true);
    InvalidateRect(painter_.surface, nullptr, true);
}

// The answer is kept until the next EN_CHANGE or take(); 0 isn't kept but worked out again. As in
// take(), the first part that differs names the step.
unsigned PZV_RICHTEXTDESIGN::writtenStep() const {
    for (const Part& part : parts_) {
        if (!isWriting_ || writtenStep_ || !part.window) continue;
        const richtext::Document now = richtext::GetDocument(part.window);
        if (now != part.shown) writtenStep_ = pzvWrittenStep(part.shown, now, erases_);
    }
    return writtenStep_;
}

// Compares whole documents instead of relying on isWriting_, so a change that was undone by hand
// makes no step. Several changed parts make one step, named after the first unless a command names
// it.
void PZV_RICHTEXTDESIGN::take() {
    KillTimer(painter_.designWindow, kTimer);
    isWriting_ = false;
    writtenStep_ = 0;
    unsigned stepTextId = commandStep_;
    std::vector<const Part*> written;
    for (Part& part : parts_) {
        if (!part.window) continue;
        richtext::Document now = richtext::GetDocument(part.window);
        if (now == part.shown) continue;
        if (!stepTextId) stepTextId = pzvWrittenStep(part.shown, now, erases_);
        showNewFields(part, now);
        // Set before the edit, so that a follow() it causes finds the source unchanged and doesn't
        // load the text again under the caret.
        part.shown = now;
        part.source = Written(std::move(now));
        written.push_back(&part);
    }
    if (written.empty()) return;
    pzvEdit(painter_, stepTextId, {PZV_DESIGN{}}, [&] {
        pzvEditDesign(painter_, stepTextId, [&](zve::Object& object) {
            for (const Part* part : written) object.need(part->band).set("text", part->source);
        });
        // Comes after the texts but in the same step, so undo takes back the text and the new
        // descriptions together.
        for (const Part* part : written) pzvDescribeColumnsIn(painter_, part->shown);
    });
}

// Those from elsewhere come with what they said there; others are written as the text shows them.
void PZV_RICHTEXTDESIGN::showNewFields(const Part& part, richtext::Document& text) {
    // SetDocument() replaces the whole text of the window, so it is called only when a field
    // really came out different. The result is read back as in show().
    richtext::Document named = text;
    richtext::MakeWrittenFields(named, part.shown,
                                [this](std::string_view name) { return knowsField(name); });
    richtext::ShowFieldNames(named);
    if (named == text) return;
    richtext::SetDocument(part.window, named);
    text = richtext::GetDocument(part.window);
}

void PZV_RICHTEXTDESIGN::answer(HWND text, unsigned notification) {
    const auto found = std::ranges::find(parts_, text, &Part::window);
    // Parts without a window hold null, so a null text would match one of them.
    if (found == parts_.end() || !text) return;
    switch (notification) {
        case EN_CHANGE:
            isWriting_ = true;
            writtenStep_ = 0;
            erases_ = GetKeyState(VK_BACK) < 0;
            // Setting the timer again restarts it, so the pause counts from the last change:
            // changes at 0, 300 and 500 ms are taken at about 1100 ms.
            SetTimer(painter_.designWindow, kTimer, kPause, nullptr);
            return;
        case RTCN_PASTE:
            return take();
        case EN_SETFOCUS:
            active_ = static_cast<std::size_t>(found - parts_.begin());
            richtext::FollowText(ruler_, text);
            return;
        case EN_KILLFOCUS:
            return take();
        case KXDN_RTFFIELDCLICK:
            return placeField(painter_.tool);
        default:
            return;
    }
}

namespace {

unsigned StepOf(RTC_MESSAGE command) {
    switch (command) {
        case RTCM_CUT:
            return texts::kBlockCutStep;
        case RTCM_PASTE:
            return texts::kBlockPasteStep;
        case RTCM_DELETE:
            return texts::kBlockClearStep;
        default:
            return 0;
    }
}

}  // namespace

// The first take() runs while commandStep_ is still 0, so earlier typing gets a name of its own.
// If the window reports RTCN_PASTE during the message, the text is taken there under commandStep_,
// and the last take() finds nothing left.
LRESULT PZV_RICHTEXTDESIGN::send(RTC_MESSAGE message, WPARAM wParam, LPARAM lParam) {
    take();
    commandStep_ = StepOf(message);
    const LRESULT answer = SendMessage(active(), message, wParam, lParam);
    take();
    commandStep_ = 0;
    return answer;
}

bool PZV_RICHTEXTDESIGN::choosePart(unsigned part) {
    if (!parts_.at(part).window) return false;
    active_ = part;
    SetFocus(active());
    return true;
}

zve::PropertyId PZV_RICHTEXTDESIGN::ground() const {
    constexpr zve::PropertyId kOfText = "richtext.backcolor", kOfField = "richtext.inputfieldbackcolor";
    return richtext::GetField(active()).empty() ? kOfText : kOfField;
}

void PZV_RICHTEXTDESIGN::insertFile() {
    if (const auto path = pzvChooseInsertFile(painter_.designWindow)) insertText(*path);
}

void PZV_RICHTEXTDESIGN::insertText(const std::string& path) {
    if (!send(RTCM_INSERTFILE, pzvFormOfText(path), reinterpret_cast<LPARAM>(path.c_str())))
        pzvMessageFromId(painter_, nullptr, MB_ICONEXCLAMATION, texts::kCannotReadText, {path});
}

void PZV_RICHTEXTDESIGN::insertPicture(const std::string& path) {
    if (!send(RTCM_INSERTPICTURE, 0, reinterpret_cast<LPARAM>(path.c_str())))
        pzvMessageFromId(painter_, nullptr, MB_ICONEXCLAMATION, texts::kCannotReadPicture, {path});
}

// ---- Fields

void PZV_RICHTEXTDESIGN::placeField(PZV_KIND tool) {
    // A cancelled dialog inserts nothing but still returns to the pointer tool; a tool without a
    // case here stays chosen.
    switch (tool) {
        case PZV_KIND::COLUMN:
            if (const auto chosen = pzvSelectColumnDialog(painter_, painter_.designWindow))
                insertColumn(chosen->number);
            break;
        case PZV_KIND::COMPUTE:
            if (const auto expression = pzvExpressionDialog(painter_, painter_.designWindow, {}))
                insertCompute(*expression, "compute_1");
            break;
        case PZV_KIND::TODAY:
            insertCompute(std::string(ZVE_DATEFIELD.expression), std::string(ZVE_DATEFIELD.name));
            break;
        case PZV_KIND::PAGE:
            insertCompute(pzvPageExpression(), std::string(ZVE_PAGEFIELD.name));
            break;
        case PZV_KIND::BITMAP:
            if (const auto path = pzvChoosePicture(painter_.designWindow)) insertPicture(*path);
            break;
        default:
            return;
    }
    pzvChooseTool(painter_, PZV_KIND::POINTER);
    SetFocus(active());
}

// The field, if it is new, and its place in the text are one step.
void PZV_RICHTEXTDESIGN::insertField(const Element& field) {
    const std::string name(field.value("name"));
    pzvEdit(painter_, PZVSTEP_ADD, {PZV_DESIGN{}}, [&] {
        // The description has to come first: send() takes the text at once, and
        // pzvDescribeColumnsIn() would describe an unknown column afresh instead of using the
        // given field. A field that exists keeps its description.
        if (!pzvFindRichTextField(painter_.object->source->object, name))
            pzvSetRichTextField(painter_, PZVSTEP_ADD, field);
        constexpr WPARAM kField = 32;
        send(RTCM_INSERTFIELD, kField, reinterpret_cast<LPARAM>(name.c_str()));
    });
}

void PZV_RICHTEXTDESIGN::insertColumn(int number) {
    const std::vector<PZV_TABLECOLUMN>& columns = painter_.object->table.columns;
    const auto column = std::ranges::find(columns, number, &PZV_TABLECOLUMN::number);
    if (column == columns.end()) return;
    const Element field = pzvNewRichTextField(painter_, *column);
    insertField(field);
}

// Who asks for nothing but a computed field that there is gets that one.
void PZV_RICHTEXTDESIGN::insertCompute(const std::string& expression, const std::string& name) {
    const zve::Object& object = painter_.object->source->object;
    // The expression is looked up as a name: if a computed field is called total, the expression
    // total inserts that one again, while total * 2 or the bare name of a column makes a new
    // field.
    const Element* known = pzvFindRichTextField(object, zve::trimmed(expression));
    // A copy, because insertField() edits the design that the pointer leads into.
    if (known && known->section == Section::COMPUTE) return insertField(Element(*known));
    Element field = pzvNewRichTextField(painter_, pzvFreeFieldName(painter_, name));
    field.set("expression", expression);
    insertField(field);
}

// ---- Properties

void PZV_RICHTEXTDESIGN::editProperties() {
    const std::string field = richtext::GetField(active());
    field.empty() ? pzvEditRichTextSettings(painter_) : pzvEditRichTextField(painter_, field);
}
