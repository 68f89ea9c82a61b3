#include "painter/load/held_objects.h"

#include <algorithm>

#include "dialogs/datasource/held_object.h"
#include "engine/source/embedded.h"
#include "engine/source/sealed.h"
#include "engine/source/writer.h"
#include "generate/report_rows.h"
#include "host/commands.h"
#include "painter/editing/clipboard.h"
#include "painter/editing/edit.h"
#include "painter/editing/place_tool.h"
#include "painter/load/ask_new_object.h"
#include "painter/load/container.h"
#include "painter/load/library_entries.h"
#include "painter/object/messages.h"
#include "painter/object/shown_objects.h"
#include "painter/object/titles.h"
#include "resources/texts.h"
#include "runtime/library/library.h"

namespace {

using Data = std::shared_ptr<const std::string>;

void Hold(PZV_PAINTER& painter, PZV_CONTROL& control, const Data& data) {
    pzvEditControls(painter, PZVSTEP_CHANGE, {&control},
                    [&](PZV_SAVEDCONTROL& changed) { changed.hold(data); });
}

void Refuse(const PZV_PAINTER& painter, const std::string& reason) {
    MessageBox(painter.documentWindow, reason, painter.title, MB_ICONEXCLAMATION);
}

// ---- Where it comes from ----

PZV_COMPILED AskNew(PZV_PAINTER& painter) {
    const auto made = pzvAskNewObject(painter.app, painter.namesColumns);
    if (!made) return nullptr;
    painter.connected.takeOver(made->connected);
    return PZV_COMPILED(zveCompile(made->source));
}

PZV_COMPILED AskExisting(const PZV_PAINTER& painter) {
    const auto chosen = pzvSelectLibraryEntry(painter);
    if (!chosen) return nullptr;
    const std::string& name = chosen->entryName;
    PZV_COMPILED object(name.empty() ? zveCreateFromEntryName(chosen->path)
                                     : zveCreateFromLibrary({&chosen->path, 1}, name));
    if (!object) Refuse(painter, pzvOpenFailure(name.empty() ? chosen->path : name));
    return object;
}

// With the rows that it has now: whoever looks at it there retrieves none. Null after the person was told
// why.
Data Whole(const PZV_PAINTER& painter, ZVE_OBJECT& object) {
    zveSetLibraryList(&object, pzvLibrariesFor(object));
    std::string reason;
    if (pzvRetrieveRows(painter, object, reason) == PZV_ROWS::MISSING) {
        if (!reason.empty()) Refuse(painter, reason);
        return nullptr;
    }
    const std::string blocks = zve::giveEmbedded(object.object);
    return std::make_shared<const std::string>(zve::wholeObject(zve::writeObject(object.object), blocks));
}

// Without data when the person chose nothing, or was told why it can't be.
struct Chosen {
    Data data{};
    bool isNew = false;
};
Chosen Ask(PZV_PAINTER& painter) {
    const std::optional<PZV_HELDSOURCE> source = pzvHeldObjectDialog(painter.documentWindow);
    if (!source) return {};
    const bool isNew = *source == PZV_HELDSOURCE::CREATED;
    const PZV_COMPILED object = isNew ? AskNew(painter) : AskExisting(painter);
    return {object ? Whole(painter, *object) : nullptr, isNew};
}

// ---- Its own painter ----

HWND CaptionOf(HWND document) {
    return GetParent(document);
}

// Null unless the control's object is open, or was.
PZV_HELDEDITOR* EditorOf(PZV_PAINTER& painter, PZV_CONTROLID id) {
    const auto editor = painter.editors.find(id);
    return editor != painter.editors.end() && IsWindow(editor->second.document) ? &editor->second : nullptr;
}

void NameAfter(const PZV_PAINTER& around, HWND editor) {
    const std::string name = pzvObjectName(around);
    PZV_ole_sethostnames(editor, name.empty() ? pzvFormatFromId(texts::kUntitled) : name);
}

// False: the person keeps it open.
bool CloseEditor(PZV_PAINTER& painter, PZV_CONTROLID id) {
    const PZV_HELDEDITOR* editor = EditorOf(painter, id);
    const HWND document = editor ? editor->document : nullptr;
    if (document) SendMessage(CaptionOf(document), WM_CLOSE, 0, 0);
    if (IsWindow(document)) return false;
    painter.editors.erase(id);
    return true;
}

// Null when the control keeps what it has. What was chosen may have taken long, and the control may be gone.
PZV_CONTROL* Replace(PZV_PAINTER& painter, PZV_CONTROLID id, const Data& data) {
    if (!CloseEditor(painter, id)) return nullptr;
    PZV_CONTROL* control = pzvFindControl(painter, id);
    if (control) Hold(painter, *control, data);
    return control;
}

// Takes what is saved there, for as long as the control has this object.
class Holder {
  public:
    Holder(const PZV_PAINTER& painter, PZV_CONTROLID control, HWND editor)
        : designWindow_(painter.designWindow), control_(control), editor_(editor) {}

    int operator()(unsigned) const {
        KX_LIBOBJECT storage;
        if (!find()) return refuse();
        if (!PZV_ole_savetostorage(editor_, storage)) return 0;
        PZV_CONTROL* control = find();  // to retrieve the rows may have taken long
        if (!control) return refuse();
        PZV_PAINTER& painter = *pzvPainterOf(designWindow_);
        const auto data =
            std::make_shared<const std::string>(zve::wholeObject(storage.source, storage.oleData));
        painter.editors.at(control_).held.push_back(data);
        Hold(painter, *control, data);
        return 1;
    }

  private:
    // Null when the control is gone, or undo brought something else into it.
    PZV_CONTROL* find() const {
        PZV_PAINTER* painter = pzvPainterOf(designWindow_);
        PZV_CONTROL* control = painter ? pzvFindControl(*painter, control_) : nullptr;
        const PZV_HELDEDITOR* editor = control ? EditorOf(*painter, control_) : nullptr;
        const bool isItsOwn =
            editor && std::ranges::find(editor->held, control->source->embedded) != editor->held.end();
        return isItsOwn ? control : nullptr;
    }
    int refuse() const {
        PZV_PAINTER& painter = *pzvPainterOf(editor_);
        painter.modified = true;
        Refuse(painter, pzvFormatFromId(texts::kNotHeldAnyMore));
        return 0;
    }

    HWND designWindow_;
    PZV_CONTROLID control_;
    HWND editor_;
};

}  // namespace

bool pzvHoldsObject(const PZV_CONTROL& control) {
    return control.source && control.source->embedded && zve::hasSeal(*control.source->embedded);
}

void pzvClearHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control) {
    Replace(painter, control.id, nullptr);
}

void pzvInsertHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control) {
    const PZV_CONTROLID id = control.id;
    const Chosen chosen = Ask(painter);
    const PZV_CONTROL* filled = chosen.data ? Replace(painter, id, chosen.data) : nullptr;
    if (filled && chosen.isNew) pzvOpenHeldObject(painter, *filled);
}

void pzvPlaceHeldObject(PZV_PAINTER& painter, const RECT& drawn) {
    pzvChooseTool(painter, PZV_KIND::POINTER);
    const Chosen chosen = Ask(painter);
    if (!chosen.data) return;
    pzvEdit(painter, PZVSTEP_ADD, pzvAllTargets(painter), [&] {
        painter.tool = PZV_KIND::OLE;
        pzvPlaceWithTool(painter, drawn);
        PZV_CONTROL* control = pzvControlOf(painter, painter.current);
        if (control && control->kind == PZV_KIND::OLE) Hold(painter, *control, chosen.data);
    });
    // Whoever placed it gives the focus back to the design first.
    if (chosen.isNew) PostMessage(painter.documentWindow, WM_COMMAND, IDM_OLE_OPEN, 0);
}

void pzvPasteHeldObject(PZV_PAINTER& painter, PZV_CONTROL& control) {
    const PZV_CONTROLID id = control.id;
    const PZV_COPIEDOBJECT copied = pzvCopiedObject(painter);
    if (!copied.held && !copied.object) return Refuse(painter, pzvFormatFromId(texts::kOnlyOwnObjects));
    if (const Data data = copied.held ? copied.held : Whole(painter, *copied.object))
        Replace(painter, id, data);
}

void pzvOpenHeldObject(PZV_PAINTER& painter, const PZV_CONTROL& control) {
    if (!pzvHoldsObject(control)) return;
    const PZV_CONTROLID id = control.id;
    const PZV_HELDEDITOR* open = EditorOf(painter, id);
    if (open && open->held.back() == control.source->embedded) {
        SendMessage(painter.app->mdiClient, WM_MDIACTIVATE,
                    reinterpret_cast<WPARAM>(CaptionOf(open->document)), 0);
        return;
    }
    // Undo brought this one back since. What is closed may save its changes there first.
    const PZV_CONTROL* holder = CloseEditor(painter, id) ? pzvFindControl(painter, id) : nullptr;
    if (!holder) return;
    const Data data = holder->source->embedded;
    std::string_view text = *data, blocks;
    if (!zve::partWhole(text, blocks)) return Refuse(painter, pzvFormatFromId(texts::kDamagedHeldObject));
    const HWND editor =
        kxsysOpenObject(painter.app, PZV_OPENREQUEST{{}, {}, KXOBJECT_HELD, {}, KXWINDOW_PAINTER});
    if (!editor) return;
    painter.editors[id] = {editor, {data}};
    PZV_ole_create(editor, Holder(painter, id, editor));
    NameAfter(painter, editor);
    if (PZV_ole_loadfromstorage(editor, {std::string(text), {}, std::string(blocks), {}})) return;
    DestroyWindow(CaptionOf(editor));
    Refuse(painter, pzvOpenFailure(pzvObjectName(painter)));
}

void pzvNameHeldObjects(const PZV_PAINTER& painter) {
    for (const auto& [control, editor] : painter.editors) NameAfter(painter, editor.document);
}

bool pzvCloseHeldObjects(PZV_PAINTER& painter) {
    while (!painter.editors.empty())
        if (!CloseEditor(painter, painter.editors.begin()->first)) return false;
    return true;
}
