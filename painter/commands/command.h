// The painter's commands. Menus, keys and toolbars all read them here; where they stand is in menus.cpp and
// toolbars.cpp.
#pragma once

#include <initializer_list>
#include <span>

#include "host/commands.h"
#include "painter/object/events.h"
#include "painter/object/painter.h"

// What menus show of a command, and the key that runs it.
struct PZV_COMMANDLABEL {
    // A command without a text stands in no menu, unless a host has it in its own.
    constexpr PZV_COMMANDLABEL(const char* itsText = "", int itsKey = 0, unsigned itsModifiers = 0)
        : text(itsText), key(itsKey), modifiers(itsModifiers) {}
    constexpr PZV_COMMANDLABEL(const char* itsText, const char* itsExplanation)
        : text(itsText), explanation(itsExplanation) {}
    std::string_view text;
    int key = 0;  // VK_…
    unsigned modifiers = 0;
    std::string_view explanation{};  // stands in the status bar while the item is lit
};
constexpr unsigned kCtrl = 1;
constexpr unsigned kShift = 2;
constexpr unsigned kShown = 4;  // menus name the key, but the window that has the focus answers to it

struct PZV_COMMAND {
    unsigned id = 0;
    PZV_COMMANDLABEL label{};
    // Null while the part of the system that it leads to isn't there: the command stays grey.
    void (*run)(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command) = nullptr;
    // Null: whenever an object is loaded.
    bool (*enabled)(const PZV_PAINTER& painter) = nullptr;
    unsigned traits = 0;       // PZVCMD_…
    unsigned notInStyles = 0;  // see pzvStyles
    // Null: it has no check mark.
    bool (*checked)(const PZV_PAINTER& painter) = nullptr;
};
// Works on the design view's selection: while another view is active the command is that view's.
constexpr unsigned PZVCMD_DESIGN = 1;
// Changes a tool, or what toolbars show: the views are told.
constexpr unsigned PZVCMD_TOOL = 2;
// Opens a dialog: what a cell refuses has to be mended before one stands over it.
constexpr unsigned PZVCMD_DIALOG = 4;

// Two commands for each group of the object: to delete it and to edit it. All groups share the table's rows.
constexpr unsigned PZVCMD_FIRSTGROUP = IDM_DELETE_GROUP;
constexpr unsigned PZVCMD_MOSTGROUPS = 200;

constexpr unsigned pzvStyles(std::initializer_list<PZV_STYLE> styles) {
    unsigned bits = 0;
    for (const PZV_STYLE style : styles) bits |= 1u << static_cast<int>(style);
    return bits;
}

// The rows of all commands, joined from one source for each subject: see subjects.h.
std::span<const PZV_COMMAND> pzvCommands();
// The row of a command; null when the command belongs to a view or to the host.
const PZV_COMMAND* pzvFindCommand(unsigned id);
// What Undo and Redo go through.
struct PZV_STEPS {
    IKX_History& done;  // of the active view, where it has its own, or the design's
    std::string typed;  // the name of the step that is being typed; empty: none is
    bool CanUndo() const { return !typed.empty() || done.CanUndo(); }
    bool CanRedo() const { return typed.empty() && done.CanRedo(); }
    std::string UndoDescription() const { return typed.empty() ? done.UndoDescription() : typed; }
};
PZV_STEPS pzvSteps(const PZV_PAINTER& painter);
bool pzvIsCommandEnabled(const PZV_PAINTER& painter, const PZV_COMMAND& command);
// The control list selects what the design view selects.
bool pzvSelectsControls(std::string_view activeView);
// It works on the design's selection, and people are in a view that has another one, or none.
bool pzvIsAnotherViews(const PZV_PAINTER& painter, const PZV_COMMAND& command, std::string_view activeView);
