// The engine of Zevoform objects: it compiles an object from its source text, answers and changes its
// properties and checks its expressions. Texts are UTF-8. Objects belong to the caller until
// zveDestroyObject.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/graph/graph.h"
#include "engine/iterator/iterator.h"
#include "engine/object/model.h"

// ---- Making objects. Each answers null on failure; zveLastError then tells why.

ZVE_OBJECT* zveCompile(std::string_view source);

// A source file, or a report file with data. `goesOn` is asked every few milliseconds; false ends the work.
ZVE_OBJECT* zveCreateFromEntryName(
    const std::string& path, const std::function<bool()>& goesOn = [] { return true; });

// Searches the libraries in order for an entry, named without its extension.
ZVE_OBJECT* zveCreateFromLibrary(std::span<const std::string> libraries, std::string_view entry);

ZVE_OBJECT* zveCopyObject(const ZVE_OBJECT* object);
void zveDestroyObject(ZVE_OBJECT* object);

struct ZVE_ERROR {
    std::string text;
    int line = 0;  // from 1; 0 when no line is to blame
};

// What was wrong with the last object that could not be made.
const ZVE_ERROR& zveLastError();

// Libraries are the runtime's: it tells how an entry is read. Nothing: there is no such entry.
struct ZVE_ENTRY {
    ZVE_ENTRY(std::string itsText, std::string blocks = {})
        : text(std::move(itsText)), embedded(std::move(blocks)) {}
    std::string text;
    std::string embedded;  // what its OLE controls hold
};
using ZVE_ENTRY_READER =
    std::function<std::optional<ZVE_ENTRY>(const std::string& library, std::string_view entry)>;
void zveSetEntryReader(ZVE_ENTRY_READER reader);

// Where nested reports of the object are looked for.
void zveSetLibraryList(ZVE_OBJECT* object, std::span<const std::string> libraries);

// ---- Properties

// One path, or several, each ended by a TAB; several answers come on a line each.
// "?" stands for an unset value, "!" for a path that doesn't exist.
std::string zveDescribe(const ZVE_OBJECT* object, std::string_view paths);

// Assignments path=value, separated by blanks, TABs or commas. A value between double quotes is written with
// zveEscapeText; "~t" parts it from its expression. All are applied, or none and the reason comes back.
std::string zveModify(ZVE_OBJECT* object, std::string_view assignments);

// ---- Expressions outside of an object

// How a graph shows one expression of its values. A comment behind it is its name.
ZVE_GRAPHVALUE zveGraphValueOf(const zve::Expression::ListItem& item);
// The names that the display expressions of a graph's texts may use. The graph may change or go meanwhile.
std::unique_ptr<zve::Scope> zveGraphGetExprContext(const ZVE_GRAPH& graph);
// What is wrong with an expression; empty: nothing.
std::string zveValidateExpression(const zve::Scope& context, std::string_view text);

// ---- Texts between quotes

// Puts a tilde before every double quote and tilde.
std::string zveEscapeText(std::string_view text);
// The reverse; also reads the tilde forms of tab, line ends and single quotes.
std::string zveUnescapeText(std::string_view text);

// ---- Only hosts call this ----
// Tells that the object is no longer what it was compiled from, after its elements were changed by hand.
void zveObjectChanged(ZVE_OBJECT* object);
