#include "painter/editing/rich_text_design.h"

#include <algorithm>

#include "dialogs/columns/expression.h"
#include "dialogs/columns/select_column.h"
#include "dialogs/form/pickers.h"
#include "dialogs/presentation/rich_text.h"
#include "engine/property/letter_case.h"
#include "painter/editing/edit.h"
#include "painter/editing/place_tool.h"
#include "painter/object/messages.h"
#include "resources/texts.h"
#include "runtime/runtime.h"

namespace {

using zve::Element;
using zve::Section;

constexpr int kFirstId = 100;

std::string Written(richtext::Document text) {
    const bool isEmpty = text.size() == 1 && text.front().pieces.empty();
    return isEmpty ? std::string() : richtext::WriteRtf(richtext::WithoutValues(std::move(text)));
}

std::string_view SourceOf(const PZV_PAINTER& painter, Section band) {
    const Element* element = painter.object->source->object.first(band);
    return element ? element->value("text") : std::string_view();
}

// A text may name today's date and its page without a field of the object.
bool IsInText(const PZV_PAINTER& painter, std::string_view field) {
    const auto names = [&](const richtext::Piece& piece) { return zve::sameName(piece.field, field); };
    return std::ranges::any_of(
        std::array{Section::DETAIL, Section::HEADER, Section::FOOTER}, [&](Section band) {
            return std::ranges::any_of(
                richtext::ReadRtf(SourceOf(painter, band)),
                [&](const richtext::Paragraph& line) { return std::ranges::any_of(line.pieces, names); });
        });
}

// Null: the object has no field of that name.
Element* FindField(zve::Object& object, std::string_view name) {
    const auto found = std::ranges::find_if(object.elements, [&](const Element& element) {
        return (element.section == Section::COLUMN || element.section == Section::COMPUTE) &&
               zve::sameName(element.value("name"), name);
    });
    return found == object.elements.end() ? nullptr : &*found;
}

// Behind the table, before what is said of other forms of the object.
void AddField(zve::Object& object, const Element& field) {
    const auto place = std::ranges::find_if(
        object.elements, [](const Element& element) { return element.section > Section::GROUPBOX; });
    object.elements.insert(place, field);
    object.forgetNames();
}

Element NewField(Section section, std::string_view name) {
    Element field(section);
    field.set("name", std::string(name));
    field.set("visible", "1");
    field.set("lineremove", "no");
    field.set("multiline", "no");
    field.set("width.autosize", "yes");
    field.set("width", "0");
    field.set("alignment", "0");
    field.set("format", "[general]");
    return field;
}

WNDPROC plainText = nullptr;

// A press places the field of the tool where the caret went with it.
LRESULT TextProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    const HWND view = GetParent(GetParent(window));
    const PZV_PAINTER* painter = pzvPainterOf(view);
    const auto report = [&](unsigned code) {
        PostMessage(view, WM_COMMAND, MAKEWPARAM(static_cast<unsigned>(GetDlgCtrlID(window)), code),
                    reinterpret_cast<LPARAM>(window));
    };
    if (message == WM_CONTEXTMENU) return report(KXDN_RBUTTONDOWN), 0;
    const bool places = painter && painter->tool > PZV_KIND::POINTER && GetKeyState(VK_CONTROL) >= 0;
    if (message == WM_LBUTTONUP && places) report(KXDN_RTFFIELDCLICK);
    return CallWindowProc(plainText, window, message, wParam, lParam);
}

}  // namespace

PZV_RICHTEXTDESIGN::PZV_RICHTEXTDESIGN(PZV_PAINTER& painter)
    : painter_(painter),
      parts_{{{Section::DETAIL, texts::kDetailBand},
              {Section::HEADER, texts::kHeaderBand},
              {Section::FOOTER, texts::kFooterBand}}} {
    InitRichText();
    follow();
}

PZV_RICHTEXTDESIGN::~PZV_RICHTEXTDESIGN() {
    KillTimer(painter_.designWindow, kTimer);
    for (const Part& part : parts_)
        if (part.window && IsWindow(part.window)) DestroyWindow(part.window);
    kxDrawRTECleanUp(painter_.surface);
    for (const int bar : {SB_HORZ, SB_VERT}) ShowScrollBar(painter_.surface, bar, true);
}

// ---- The windows, and the design that they show

void PZV_RICHTEXTDESIGN::follow() {
    const ZVE_RICHTEXTSETTINGS settings = zveGetRichTextSettings(painter_.object->source.get());
    bool changes = false;
    for (Part& part : parts_) {
        const bool isWanted = part.band == Section::DETAIL || settings.headerFooter;
        if (!isWanted && part.window) {
            DestroyWindow(std::exchange(part.window, nullptr));
            part.source.clear();
            changes = true;
        }
        if (!isWanted) continue;
        changes |= !part.window;
        show(part);
        setOptions(part, settings);
    }
    if (!active()) active_ = 0;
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
    }
    if (!isNew && source == part.source) return;
    part.source = source;
    richtext::Document text = richtext::ReadRtf(source);
    richtext::ShowFieldNames(text);
    richtext::SetDocument(part.window, text);
    part.shown = richtext::GetDocument(part.window);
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
}

// Each part has its bar below; header and footer take a fifth of the room each.
void PZV_RICHTEXTDESIGN::layOut() {
    constexpr int kBar = 15;
    for (const int bar : {SB_HORZ, SB_VERT}) ShowScrollBar(painter_.surface, bar, false);
    RECT client;
    GetClientRect(painter_.surface, &client);
    const bool hasBands = parts_[1].window != nullptr;
    const int room = std::max(client.bottom - (hasBands ? 3 : 1) * kBar, 0);
    const int band = hasBands ? room / 5 : 0;
    int top = 0;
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
    InvalidateRect(painter_.surface, nullptr, true);
}

void PZV_RICHTEXTDESIGN::take() {
    KillTimer(painter_.designWindow, kTimer);
    std::vector<const Part*> written;
    for (Part& part : parts_) {
        if (!part.window) continue;
        richtext::Document now = richtext::GetDocument(part.window);
        if (now == part.shown) continue;
        part.shown = now;
        part.source = Written(std::move(now));
        written.push_back(&part);
    }
    if (written.empty()) return;
    pzvEditDesign(painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
        for (const Part* part : written) object.need(part->band).set("text", part->source);
    });
}

void PZV_RICHTEXTDESIGN::answer(HWND text, unsigned notification) {
    const auto found = std::ranges::find(parts_, text, &Part::window);
    if (found == parts_.end() || !text) return;
    switch (notification) {
        case EN_CHANGE:
            SetTimer(painter_.designWindow, kTimer, kPause, nullptr);
            return;
        case EN_SETFOCUS:
            active_ = static_cast<std::size_t>(found - parts_.begin());
            return;
        case EN_KILLFOCUS:
            return take();
        case KXDN_RTFFIELDCLICK:
            return placeField(painter_.tool);
        default:
            return;
    }
}

void PZV_RICHTEXTDESIGN::send(RTC_MESSAGE message, WPARAM wParam, LPARAM lParam) {
    SendMessage(active(), message, wParam, lParam);
    take();
}

void PZV_RICHTEXTDESIGN::insertFile() {
    constexpr WPARAM kPlainText = 1, kRichText = 3;
    const auto path = pzvChooseInsertFile(painter_.designWindow);
    if (!path) return;
    const bool isRich = kxvmHasExtension(*path, ".rtf");
    send(RTCM_INSERTFILE, isRich ? kRichText : kPlainText, reinterpret_cast<LPARAM>(path->c_str()));
}

// ---- Fields

void PZV_RICHTEXTDESIGN::placeField(PZV_KIND tool) {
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
            insertCompute("today()", "zvdate");
            break;
        case PZV_KIND::PAGE:
            insertCompute(pzvPageExpression(), "zvpage");
            break;
        case PZV_KIND::BITMAP:
            if (const auto path = pzvChoosePicture(painter_.designWindow))
                send(RTCM_INSERTPICTURE, 0, reinterpret_cast<LPARAM>(path->c_str()));
            break;
        default:
            return;
    }
    pzvTakeTool(painter_, PZV_KIND::POINTER);
    SetFocus(active());
}

// The new field and its place in the text are one step.
void PZV_RICHTEXTDESIGN::insertField(const Element& field, std::string name) {
    pzvEdit(painter_, PZVSTEP_ADD, {PZV_DESIGN{}}, [&] {
        pzvEditDesign(painter_, PZVSTEP_ADD, [&](zve::Object& object) {
            if (!FindField(object, name)) AddField(object, field);
        });
        constexpr WPARAM kField = 32;
        send(RTCM_INSERTFIELD, kField, reinterpret_cast<LPARAM>(name.c_str()));
    });
}

void PZV_RICHTEXTDESIGN::insertColumn(int number) {
    const PZV_TABLECOLUMN& column = painter_.object->table.columns.at(static_cast<std::size_t>(number) - 1);
    Element field = NewField(Section::COLUMN, column.name);
    field.set("id", std::to_string(number));
    insertField(field, column.name);
}

void PZV_RICHTEXTDESIGN::insertCompute(const std::string& expression, std::string name) {
    zve::Object known = painter_.object->source->object;
    const std::string stem = name.substr(0, name.find_last_not_of("0123456789") + 1);
    for (int number = 1; FindField(known, name) || known.columnNumber(name) || IsInText(painter_, name);
         ++number)
        name = stem + std::to_string(number);
    Element field = NewField(Section::COMPUTE, name);
    field.set("expression", expression);
    insertField(field, std::move(name));
}

// ---- Properties

void PZV_RICHTEXTDESIGN::editProperties() {
    const std::string field = richtext::GetField(active());
    field.empty() ? editSettings() : editField(field);
}

void PZV_RICHTEXTDESIGN::editField(const std::string& name) {
    zve::Object known = painter_.object->source->object;
    const Element* field = FindField(known, name);
    if (!field) return;
    PZV_INPUTFIELD changed{.name = name,
                           .isComputed = field->section == Section::COMPUTE,
                           .expression = std::string(field->value("expression")),
                           .format = std::string(field->value("format")),
                           .hasWidth = !field->flag("width.autosize"),
                           .width = static_cast<int>(field->number("width")),
                           .alignment = static_cast<int>(field->number("alignment")),
                           .isVisible = field->flag("visible"),
                           .removesLine = field->flag("lineremove"),
                           .hasLines = field->flag("multiline")};
    if (!pzvInputFieldDialog(painter_, painter_.designWindow, changed)) return;
    const auto yesNo = [](bool yes) { return std::string(yes ? "yes" : "no"); };
    pzvEditDesign(painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
        Element& written = *FindField(object, name);
        if (changed.isComputed) written.set("expression", changed.expression);
        written.set("format", changed.format);
        written.set("width.autosize", yesNo(!changed.hasWidth));
        written.set("width", std::to_string(changed.width));
        written.set("alignment", std::to_string(changed.alignment));
        written.set("visible", changed.isVisible ? "1" : "0");
        written.set("lineremove", yesNo(changed.removesLine));
        written.set("multiline", yesNo(changed.hasLines));
    });
}

void PZV_RICHTEXTDESIGN::editSettings() {
    PZV_RTDEFINITION definition;
    const Element& header = *painter_.object->source->object.first(Section::OBJECT);
    for (const PZV_RTOPTION& option : pzvRichTextOptions())
        definition.*option.member = header.flag(option.property);
    definition.backColor = static_cast<DWORD>(header.number("richtext.backcolor"));
    definition.fieldColor = static_cast<DWORD>(header.number("richtext.inputfieldbackcolor"));
    if (!pzvRichTextDefinitionDialog(painter_.designWindow, definition)) return;
    pzvEditDesign(painter_, PZVSTEP_CHANGE, [&](zve::Object& object) {
        Element& written = object.need(Section::OBJECT);
        for (const PZV_RTOPTION& option : pzvRichTextOptions())
            written.set(option.property, definition.*option.member ? "yes" : "no");
        written.set("richtext.backcolor", std::to_string(definition.backColor));
        written.set("richtext.inputfieldbackcolor", std::to_string(definition.fieldColor));
    });
}
