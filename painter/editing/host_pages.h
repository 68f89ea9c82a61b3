// The property pages of an open object that only hosts show, in sheets of their own: what each page begins
// with, and how what it holds gets into the object, as one undo step.
//
//     PZV_PAINTER& painter = *pzvPainterOf(document);
//     PZV_SHEET<PZV_SORTPAGE> sort{
//         .record = pzvSortPageOf(painter),
//         .apply = [&](const auto& page) { return pzvInvokeGroupSortUpdate(painter, page); }};
//     const PROPSHEETPAGE pages[] = {forms::PageOf(PZV_SORTPAGEID, "Sort", PZV_PSXsortgDlgProc, sort)};
//
// The page of how it is printed stands in painter/editing/print_settings.h, those of the painter's options in
// painter/commands/options.h.
#pragma once

#include "dialogs/datasource/arguments.h"
#include "dialogs/datasource/nested_arguments.h"
#include "dialogs/presentation/sort_and_group.h"
#include "painter/editing/labels.h"

PZV_ARGSPAGE pzvArgsPageOf(const PZV_PAINTER& painter);
bool pzvInvokeArgsUpdate(PZV_PAINTER& painter, const PZV_ARGSPAGE& page);

// Of the nested report that is selected; without one the page is empty, and false is the answer.
PZV_NARGPAGE pzvNargPageOf(const PZV_PAINTER& painter);
bool pzvInvokeNargsUpdate(PZV_PAINTER& painter, const PZV_NARGPAGE& page);

// Begins with pzvLabelSpecOf. The object gets the units that the labels are measured in.
bool pzvInvokeLabelUpdate(PZV_PAINTER& painter, const PZV_LABELSPEC& labels);

// Of the object's rows, or of the groups with that number, from 1.
PZV_SORTPAGE pzvSortPageOf(const PZV_PAINTER& painter, int group = 0);
bool pzvInvokeGroupSortUpdate(PZV_PAINTER& painter, const PZV_SORTPAGE& page);

// Of the group with that number, or of one that comes in with the first update, inside all others.
PZV_GROUPPAGE pzvGroupPageOf(const PZV_PAINTER& painter, int group = 0);
bool pzvInvokeGroupUpdate(PZV_PAINTER& painter, PZV_GROUPPAGE& page);
