// What the commands of the table do.
#pragma once

#include "painter/commands/command.h"

// ---- File ----
void pzvOpenFileCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);

// ---- Edit ----
void pzvUndoCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvRedoCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvSelectCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvPointerToolCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvEditFocusCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvObjectFocusCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvTextBoxCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);

// ---- View ----
void pzvShowViewCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvZoomCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
// Whether the view of a View command can be opened now.
bool pzvCanShowView(const PZV_PAINTER& painter, unsigned command);

// ---- Format and Design ----
void pzvOrderCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvTabOrderCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvCustomColorsCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);

// ---- Rows ----
void pzvRowsOptionCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
void pzvEditGroupCommand(PZV_PAINTER& painter, const PZV_COMMANDRECORD& command);
