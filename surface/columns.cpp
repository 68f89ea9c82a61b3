// Grid columns and how the layout follows them.
#include <algorithm>
#include <cstdlib>
#include <limits>
#include <utility>

#include "surface/bands.h"
#include "surface/geometry.h"
#include "surface/gob_list.h"
#include "surface/input.h"

namespace surface {
namespace {

constexpr int kLeastWidth = 2;

// One change of a column's width, as the gobs see it.
struct Change {
    int left;       // of the column
    int origin;     // its separator before
    int narrowing;  // how far the separator moved left
    bool keepsHeaderTexts;
};

enum class Reaction { Stay, Shift, Stretch };

// Bands of numbered headers show their number in brackets on the bar.
bool IsHeaderText(const KXDRAW_GOB& gob) {
    return gob.kind == GobKind::Text && gob.section && gob.section->barText.find('[') != std::string::npos;
}

Reaction ReactionOf(const KXDRAW_GOB& gob, const Change& change) {
    const RECT rect = Normalized(gob.rect);
    if (rect.left >= change.left && rect.right <= change.origin) return Reaction::Stretch;
    if (rect.left < change.left && rect.right < change.origin) return Reaction::Stay;
    if (!IsHeaderText(gob)) return Reaction::Shift;
    if (rect.left <= change.left) return change.keepsHeaderTexts ? Reaction::Stay : Reaction::Stretch;
    const bool startsInColumn = rect.left == change.left + 1 || rect.left == 2;
    return !change.keepsHeaderTexts && startsInColumn ? Reaction::Stretch : Reaction::Shift;
}

void Follow(KXDRAW_CONTEXT& context, KXDRAW_GOB& gob, const Change& change) {
    switch (ReactionOf(gob, change)) {
        case Reaction::Stay:
            break;
        case Reaction::Shift:
            MoveGob(context, gob, {change.narrowing, 0, change.narrowing, 0});
            break;
        case Reaction::Stretch: {
            // A narrow column may leave a gob no room, but must not turn it inside out.
            const int width = std::abs(gob.rect.right - gob.rect.left);
            const int narrowing = std::min(change.narrowing, std::max(width - 1, 0));
            MoveGob(context, gob, StretchStep(gob, narrowing, 0));
            break;
        }
    }
}

// All but groups without members.
std::vector<KXDRAW_GOB*> PlacedGobs(const KXDRAW_CONTEXT& context) {
    std::vector<KXDRAW_GOB*> gobs;
    for (KXDRAW_GOB* gob = context.firstGob; gob; gob = gob->next)
        if (gob->rect != kEmptyBounds) gobs.push_back(gob);
    return gobs;
}

bool GobWouldVanish(const std::vector<KXDRAW_GOB*>& gobs, const Change& change) {
    for (const KXDRAW_GOB* gob : gobs) {
        const RECT rect = Normalized(gob->rect);
        if (rect.left >= 0 && rect.right <= change.origin && rect.right - change.narrowing <= rect.left)
            return true;
    }
    return false;
}

void RefitRightExtent(KXDRAW_CONTEXT& context, const std::vector<KXDRAW_GOB*>& gobs) {
    context.extents.maxX = std::numeric_limits<int>::min();
    for (const KXDRAW_GOB* gob : gobs) GrowExtentsX(context, std::max(gob->rect.left, gob->rect.right));
}

void InvalidateStrip(const KXDRAW_CONTEXT& context, const KXDRAW_COLUMN& column) {
    const int x = WindowX(context, column.separator);
    const RECT strip{x - 1, 0, x + 2, ColumnLineBottom(context)};
    InvalidateRect(context.window, &strip, true);
}

void DropColumn(KXDRAW_CONTEXT& context, KXDRAW_COLUMN& column) {
    if (context.hotColumn == &column) context.hotColumn = nullptr;
    std::erase(context.columns, &column);
    context.columnTable.remove(column);
}

void DeleteGobsOf(KXDRAW_CONTEXT& context, const KXDRAW_COLUMN& column, const GobRelease& release) {
    const int left = ColumnLeft(context, column) - (&column == context.columns.front() ? 0 : 1);
    std::vector<HGOB> inside;
    for (const KXDRAW_GOB* gob : PlacedGobs(context)) {
        const int start = Normalized(gob->rect).left;
        if (start >= left && start < column.separator) inside.push_back(gob->handle);
    }
    for (const HGOB handle : inside) {
        if (release) release(handle);
        kxDrawGobDelete(context.window, handle, false);
    }
}

}  // namespace

bool RelayColumns(KXDRAW_CONTEXT& context, KXDRAW_COLUMN& column, int origin, ColumnChange cause) {
    const int left = ColumnLeft(context, column);
    const bool first = &column == context.columns.front();
    if (first) column.separator = std::max(column.separator, kLeastWidth);
    if (cause != ColumnChange::Deleted) column.separator = std::max(column.separator, left + kLeastWidth);
    const Change change{left, origin, origin - column.separator, cause != ColumnChange::Sized};
    const std::vector<KXDRAW_GOB*> gobs = PlacedGobs(context);
    if (left > origin || (first && GobWouldVanish(gobs, change))) {
        column.separator = origin;
        InvalidateAll(context);
        return false;
    }
    for (KXDRAW_GOB* gob : gobs) Follow(context, *gob, change);
    RefitRightExtent(context, gobs);
    const auto place = std::find(context.columns.begin(), context.columns.end(), &column);
    std::for_each(place + 1, context.columns.end(),
                  [&](KXDRAW_COLUMN* later) { later->separator -= change.narrowing; });
    context.modified = true;
    InvalidateAll(context);
    NotifyOwner(context, KXDN_COORDCHANGED);
    return true;
}

void SizeColumn(KXDRAW_CONTEXT& context, KXDRAW_COLUMN& column, int separator) {
    const HGRIDCOLUMN handle = column.handle;
    NotifyOwner(context, KXDN_COLUMNSIZING);
    KXDRAW_COLUMN* sized = context.columnTable.find(handle);
    if (!sized || !context.window) return;
    const int origin = std::exchange(sized->separator, separator);
    RelayColumns(context, *sized, origin, ColumnChange::Sized);
}

}  // namespace surface

using namespace surface;

HGRIDCOLUMN kxDrawColumn(HWND window, int previousX, int separatorX, int width) {
    const ContextRef context(window);
    if (!context) return nullptr;
    CancelGesture(*context);
    const int previous = UnitsToPixelsX(*context, previousX);
    const auto after =
        std::find_if(context->columns.rbegin(), context->columns.rend(),
                     [&](const KXDRAW_COLUMN* column) { return column->separator <= previous; });
    KXDRAW_COLUMN& column = context->columnTable.add(std::make_unique<KXDRAW_COLUMN>());
    const HGRIDCOLUMN handle = column.handle;
    context->columns.insert(after.base(), &column);
    column.separator = UnitsToPixelsX(*context, separatorX);
    context->modified = true;
    if (width) {
        const int left = ColumnLeft(*context, column);
        column.separator = left + UnitsToPixelsX(*context, width);
        RelayColumns(*context, column, left, ColumnChange::Made);
    }
    // The owner has heard of the change and may have undone it.
    if (const KXDRAW_COLUMN* made = context->columnTable.find(handle)) {
        GrowExtentsX(*context, made->separator);
        InvalidateStrip(*context, *made);
        return handle;
    }
    return nullptr;
}

void kxDrawColumnDelete(HWND window, HGRIDCOLUMN handle, bool deleteGobs, const GobRelease& release) {
    const ContextRef context(window);
    if (!context || (handle && !context->columnTable.find(handle))) return;
    CancelGesture(*context);
    context->modified = true;
    if (!handle) {
        InvalidateAll(*context);
        while (!context->columns.empty()) DropColumn(*context, *context->columns.back());
        return;
    }
    KXDRAW_COLUMN* column = context->columnTable.find(handle);
    InvalidateStrip(*context, *column);
    if (deleteGobs) {
        DeleteGobsOf(*context, *column, release);
        column = context->columnTable.find(handle);
        if (column) {
            const int origin = std::exchange(column->separator, ColumnLeft(*context, *column));
            RelayColumns(*context, *column, origin, ColumnChange::Deleted);
        }
    }
    if (column = context->columnTable.find(handle); column) DropColumn(*context, *column);
    if (deleteGobs && context->window) {
        InvalidateAll(*context);
        UpdateWindow(context->window);
    }
}

HGRIDCOLUMN kxDrawColumnGet(HWND window, int x) {
    const ContextRef context(window);
    if (!context || context->columns.empty()) return nullptr;
    const int pixel = UnitsToPixelsX(*context, x);
    const auto found = std::find_if(context->columns.begin(), context->columns.end(),
                                    [&](const KXDRAW_COLUMN* column) { return column->separator >= pixel; });
    return (found == context->columns.end() ? context->columns.back() : *found)->handle;
}

bool kxDrawColumnPosition(HWND window, HGRIDCOLUMN handle, int* left, int* width) {
    const ContextRef context(window);
    const KXDRAW_COLUMN* column = context ? context->columnTable.find(handle) : nullptr;
    if (!column) return false;
    const int start = ColumnLeft(*context, *column);
    *left = PixelsToUnitsX(*context, start);
    *width = PixelsToUnitsX(*context, column->separator - start + 1);
    return true;
}

int kxDrawColumnSplit(HWND window, HGRIDCOLUMN handle) {
    const ContextRef context(window);
    const KXDRAW_COLUMN* column = context ? context->columnTable.find(handle) : nullptr;
    return column ? column->split : 0;
}

std::vector<KXDRAW_COLUMNPLACE> kxDrawGetColumns(HWND window) {
    std::vector<KXDRAW_COLUMNPLACE> places;
    if (const ContextRef context(window); context)
        for (const KXDRAW_COLUMN* column : context->columns)
            places.push_back({column->handle, column->separator});
    return places;
}

void kxDrawSetColumns(HWND window, const std::vector<KXDRAW_COLUMNPLACE>& places) {
    const ContextRef context(window);
    if (!context || kxDrawGetColumns(window) == places) return;
    CancelGesture(*context);
    std::vector<KXDRAW_COLUMN*> gone = std::exchange(context->columns, {});
    for (const KXDRAW_COLUMNPLACE& place : places) {
        KXDRAW_COLUMN* column = context->columnTable.find(place.column);
        if (!column) {
            column = &context->columnTable.add(std::make_unique<KXDRAW_COLUMN>());
            context->columnTable.rename(*column, place.column);
        }
        column->separator = place.separator;
        context->columns.push_back(column);
        GrowExtentsX(*context, place.separator);
        std::erase(gone, column);
    }
    for (KXDRAW_COLUMN* column : gone) DropColumn(*context, *column);
    context->modified = true;
    InvalidateAll(*context);
}
