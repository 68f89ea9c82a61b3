// The edit context of one open object. The design view makes it with its surface and frees it; nearly every
// function of the painter takes it first.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "host/host.h"
#include "painter/object/control.h"
#include "painter/object/events.h"
#include "painter/object/object_definition.h"

struct PZV_PREVIEWREQUEST;
struct PZV_OPENEDIT;

// What new controls look like. Controls share defaults by groups of kinds: see pzvControlKindGroups.
struct PZV_CONTROLDEFAULTS {
    std::array<DWORD, 6> backgroundColors{};
    std::array<DWORD, 6> textColors{};
    std::array<int, 4> borders{};
};

// Font and alignment as the toolbar shows them.
struct PZV_TEXTSTYLE {
    std::string face;
    BYTE charset = 0;
    BYTE pitchAndFamily = 0;
    int height = 0;  // as in the object's source
    bool bold = false;
    bool underline = false;
    bool italic = false;
    bool strikeOut = false;
    int alignment = 0;  // likewise; below 0: there is none
};

// The document in which an object of an OLE control is open.
struct PZV_HELDEDITOR {
    HWND document = nullptr;
    // What the control has had of it: as it was opened, then as it was saved there. Undo brings these back.
    std::vector<std::shared_ptr<const std::string>> held{};
};

// Tells whether another object has taken the place of the one that was read.
struct PZV_STORED {
    std::int64_t time = 0;     // when it was saved; 0: there is none
    std::size_t checksum = 0;  // of a file, which has another time also when it was only copied back
};

// Where an object comes from and goes to. A document keeps it also while no design view shows the object.
struct PZV_WHEREABOUTS {
    std::string objectName;                // library(entry), or the file's path; empty for one never stored
    std::string fileName;                  // the file that it is bound to
    std::string saveTarget;                // where a save to the library goes
    std::vector<std::string> libraries{};  // where what it shows is looked for first; see pzvLibrariesFor
    std::string folder{};                  // where its pictures are looked for first
    bool isNew = false;
    bool modified = false;  // by what no undo step takes back; see pzvHasChanges
    bool boundToFile = false;
    PZV_STORED stored{};                       // what it was read from, or last saved to
    bool heldByContainer = false;              // another program's document keeps the object
    std::function<int(unsigned)> container{};  // that program, told by codes; 0 has it save the object
    bool saveAsRefused = false;                // the object is to keep its name
};

struct PZV_PAINTER : PZV_WHEREABOUTS {
    PZV_PAINTER(KX_APPRECORD* application, std::shared_ptr<KXServiceRegistry> services)
        : app(application),
          registry(std::move(services)),
          undoStack(registry->QueryService<IKX_UndoStack>()) {}
    ~PZV_PAINTER();
    PZV_PAINTER(const PZV_PAINTER&) = delete;
    PZV_PAINTER& operator=(const PZV_PAINTER&) = delete;

    // ---- Where it lives ----
    KX_APPRECORD* app;
    // The services that this painter has to itself.
    std::shared_ptr<KXServiceRegistry> registry;
    std::shared_ptr<IKX_UndoStack> undoStack;
    PZV_OPENEDIT* openEdit = nullptr;  // the change that is being recorded
    HWND documentWindow = nullptr;
    HWND designWindow = nullptr;
    HWND surface = nullptr;
    bool companionMode = false;
    host::Connected connected;  // to the database

    // ---- The object ----
    std::unique_ptr<PZV_OBJECTDEF> object;  // null: nothing is loaded
    std::unordered_map<PZV_CONTROLID, std::unique_ptr<PZV_CONTROL>> controls;
    PZV_CONTROLID lastControlId = 0;
    unsigned reportsSaved = 0;  // how often the design got the rows that a report was saved with
    PZV_NAMETABLE names;
    // By the beginnings of default names the last number given; forgotten when a name becomes free.
    std::unordered_map<std::string, unsigned> usedNumbers;
    PZV_STYLE style() const { return object ? object->style : PZV_STYLE::FORM; }

    std::map<PZV_CONTROLID, PZV_HELDEDITOR> editors{};  // of its OLE controls
    // What the preview showed that was closed last: the next one goes on with it.
    std::shared_ptr<PZV_PREVIEWREQUEST> previewRequest;

    // ---- Selection ----
    HGOB current = nullptr;           // a control, or a group that holds the selected ones
    HSECTION selectedBand = nullptr;  // whose bar was clicked last
    HSECTION contextBand = nullptr;
    int contextGroup = -1;
    bool clearingSelection = false;         // what the surface reports meanwhile doesn't count
    std::shared_ptr<PZV_OPENEDIT> gesture;  // what a gesture on the surface began with

    // ---- Tools and toolbars ----
    PZV_KIND tool = PZV_KIND::POINTER;      // what the next click places
    PZV_KIND lastTool = PZV_KIND::POINTER;  // what was placed last
    PZV_TEXTSTYLE text;                     // of new controls
    PZV_CONTROLDEFAULTS defaults;
    bool writingTextBox = false;  // its changes aren't typed
    bool namesColumns = false;    // that the person describes: they begin as "col_2" and so on

    // ---- The design view ----
    std::string title;
    int characterHeight = 0;  // of the painter's own texts, in pixels
    int dpiX = 96;
    int dpiY = 96;
    int clientWidth = 0;
    int clientHeight = 0;
    bool maximized = false;
    bool rulers = false;
    bool tabOrderMode = false;
    bool initializing = false;
};

// The record of a design view's or document window; null when it has none.
PZV_PAINTER* pzvPainterOf(HWND window);
void pzvBindPainter(HWND window, PZV_PAINTER* painter);  // null unbinds

// ---- Controls ----
// Makes the record of a control, with an id of its own.
PZV_CONTROL& pzvNewControl(PZV_PAINTER& painter, PZV_KIND kind);
// Deletes the record of a control, whose name becomes free. The caller deletes the gob.
void pzvFreeControl(PZV_PAINTER& painter, PZV_CONTROL& control);
PZV_CONTROL* pzvFindControl(PZV_PAINTER& painter, PZV_CONTROLID id);
// The record behind a gob; null for a part of a control and for no gob.
PZV_CONTROL* pzvControlOf(const PZV_PAINTER& painter, HGOB gob);
PZV_KIND pzvKindOf(const PZV_PAINTER& painter, HGOB gob);

// ---- Whom it tells ----
IKX_Publisher& pzvPublisherOf(const PZV_PAINTER& painter);
// The design was changed: all views hear of it.
void pzvDesignChanged(PZV_PAINTER& painter, unsigned event = PZVE_MODIFIED);
