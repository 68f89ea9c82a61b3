// Every change of the design that the person can take back goes through here: it becomes an undo step, and
// all who show the design hear of it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "painter/parts/saved.h"
#include "resources/texts.h"

// Nothing before: it was made. Nothing after: it is gone.
struct PZV_EDITED {
    std::optional<PZV_SAVED> before, after;
    bool isOfDesign() const { return std::holds_alternative<PZV_SAVEDDESIGN>(before ? *before : *after); }
    bool operator==(const PZV_EDITED&) const = default;
};
// All that one step changed, as PZVE_EDITED tells it.
using PZV_EDIT = std::vector<PZV_EDITED>;

// The numbers of the texts that undo steps are called by.
constexpr unsigned PZVSTEP_MOVE = texts::kSizeOrMoveStep;
constexpr unsigned PZVSTEP_CHANGE = texts::kPropertyChangeStep;
constexpr unsigned PZVSTEP_ADD = texts::kControlAddStep;
constexpr unsigned PZVSTEP_DELETE = texts::kControlDeleteStep;
constexpr unsigned PZVSTEP_TABORDER = texts::kTabOrderStep;

// Steps that repeat each other, such as those of a held key, are one: those that follow each other with the
// same number, and change the same.
enum class PZV_REPEATS { NO, TYPING, KEYS };
struct PZV_STEP {
    PZV_STEP(unsigned stepTextId, PZV_REPEATS repeated = PZV_REPEATS::NO)
        : textId(stepTextId), repeats(repeated) {}
    unsigned textId;
    PZV_REPEATS repeats;
};

// Runs the change and keeps, as one step, what became of the targets and of controls that it
// made. A change within another one belongs to the outer one's step.
void pzvEdit(PZV_PAINTER& painter, PZV_STEP step, std::vector<PZV_TARGET> targets,
             const std::function<void()>& change);

// Tells the person what the step has done besides: once all of it is done, everything in one message. To be
// called within an edit.
void pzvTellWithEdit(PZV_PAINTER& painter, const std::string& text);
// Says something on the status line, where a step that is done leaves "Ready": within an edit once all of it
// is done, and then only the last of several.
void pzvNoteWithEdit(PZV_PAINTER& painter, unsigned flags, unsigned textId, const std::string& argument = {});

// A step that is begun and ended by hand, for what the surface changes by itself between two notifications.
struct PZV_OPENEDIT {
    std::vector<PZV_TARGET> targets;
    std::vector<std::optional<PZV_SAVED>> before;
    PZV_CONTROLID lastControl = 0;
    std::vector<std::string> told{};
    std::function<void()> note{};
};
PZV_OPENEDIT pzvBeginEdit(const PZV_PAINTER& painter, std::vector<PZV_TARGET> targets);
void pzvEndEdit(PZV_PAINTER& painter, PZV_STEP step, PZV_OPENEDIT edit);

// Part of an edit: finds the types of computed fields that may use each other's results.
void pzvSettleTypes(PZV_PAINTER& painter, const std::vector<PZV_CONTROL*>& fields);

std::vector<PZV_TARGET> pzvTargetsOf(const std::vector<PZV_CONTROL*>& controls);
// For a change that may concern the design and all its controls.
std::vector<PZV_TARGET> pzvAllTargets(const PZV_PAINTER& painter);
// Changes the controls one after the other, as one step.
void pzvEditControls(PZV_PAINTER& painter, PZV_STEP step, const std::vector<PZV_CONTROL*>& controls,
                     const std::function<void(PZV_SAVEDCONTROL& control)>& change);
void pzvEditDesign(PZV_PAINTER& painter, PZV_STEP step,
                   const std::function<void(zve::Object& object)>& change);
// The rows that the design keeps, with the places where the former ones stand now, from 1; 0: it is gone.
void pzvEditRows(PZV_PAINTER& painter, PZV_STEP step, const std::string& rows,
                 const std::vector<long>& places);
