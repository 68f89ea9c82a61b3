// What new controls get, and its look on the host's toolbars. See reflection/ for the selection's.
#pragma once

#include "painter/painter.h"

// ---- Defaults of new controls ----
void pzvResetNewControlDefaults(PZV_PAINTER& painter);
void pzvShowAlignment(const PZV_PAINTER& painter);
void pzvShowBorderChoice(const PZV_PAINTER& painter);
void pzvShowSlideAbove(const PZV_PAINTER& painter);
void pzvShowAutosizeHeight(const PZV_PAINTER& painter);
void pzvShowSlideLeft(const PZV_PAINTER& painter);
void pzvShowNewspaperColumn(const PZV_PAINTER& painter);
void pzvSetBorderChoice(PZV_PAINTER& painter, int borderStyle);
void pzvSetKindColors(PZV_PAINTER& painter, int colorGroup, DWORD background, DWORD text);
void pzvSetKindBorder(PZV_PAINTER& painter, int borderGroup, int borderStyle);

// Kinds that share their defaults. -1: the kind's border has no default of its own.
struct PZV_KINDGROUPS {
    int border;
    int color;
};
PZV_KINDGROUPS pzvControlKindGroups(PZV_KIND kind);

// Returns after a dialog; the zoom then in force.
int pzvZoomDialog(HWND owner, const PZV_PAINTER& painter);
