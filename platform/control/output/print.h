// A report on paper or in a PDF file: which pages, sheets and copies come, and in which order.
#pragma once

#include "control/layout/draw.h"
#include "control/print_order.h"
#include "control/report.h"

namespace control {

// What the object and its view say.
PrintOrder OrderOf(const ZVE_OBJECT& object);
// That make the object ask for this printer and paper.
std::string AssignmentsFor(const DEVMODE& printer);

// NoPages: the report has none of those. TooLong: only a damaged one has so many.
enum class Printed { Done, Stopped, NoPrinter, NoPages, TooLong, Failed };
// `goesOn` is asked between pages, with the page that comes next and their number: it may let messages
// through, and the rows may change meanwhile. False ends the job, and no half of it remains.
Printed Print(Report& report, const PrintOrder& order, HINSTANCE pictures,
              const std::function<bool(long page, long count)>& goesOn);

// Whether a range such as "2,5,8-10" names the page; an empty one names all.
bool IsInRange(std::string_view range, long page);

// One page, wherever the canvas says that its upper left corner lies.
// `buttons`: whether the object's buttons show.
void DrawPage(looks::Canvas& canvas, const PageContents& contents, bool buttons, Pictures& pictures);

}  // namespace control
