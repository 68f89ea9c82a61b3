/*
 * Reads and writes where a table's rows come from, and makes an object's syntax for such a source.
 * A SELECT is described directly; a procedure call is first turned into a SELECT that tells its
 * columns, and the call is put back into the finished syntax. Where a person described the
 * columns, the database isn't asked.
 */
#include "generate/data_source.h"

#include "control/control.h"
#include "engine/engine.h"
#include "engine/iterator/lists.h"
#include "engine/source/writer.h"
#include "painter/object/compiled.h"

namespace {

std::string WithSource(const std::string& syntax, const std::string& source, std::string_view arguments) {
    // Compiles the syntax, sets the source and writes it out again. Empty syntax from a failed
    // step stays empty, so the caller's `error` still explains it.
    const PZV_COMPILED object(syntax.empty() ? nullptr : zveCompile(syntax));
    if (!object) return {};
    pzvSetSource(object->object.need(zve::Section::TABLE), source, std::string(arguments));
    return zve::writeObject(object->object);
}

}  // namespace

std::string_view pzvSourceIn(const zve::Element& table) {
    // "retrieve" wins when a table has both.
    return table.value(table.has("retrieve") ? zve::PropertyId("retrieve") : zve::PropertyId("procedure"));
}

void pzvSetSource(zve::Element& table, const std::string& source, const std::string& arguments,
                  const std::string& question) {
    const bool isCall = zveIsProcedureCall(source);
    // A "retrieve" left behind would hide the new procedure from `pzvSourceIn`, so the other kind
    // is removed first.
    table.unset(isCall ? zve::PropertyId("retrieve") : zve::PropertyId("procedure"));
    table.unset("unbound");
    table.set(isCall ? zve::PropertyId("procedure") : zve::PropertyId("retrieve"), source);
    // Empty text removes the property. A call without `question` thus also clears the one that
    // belonged to the former source.
    const auto setText = [&](zve::PropertyId property, const std::string& text) {
        if (text.empty())
            table.unset(property);
        else
            table.set(property, text);
    };
    setText("arguments", arguments);
    setText("language", question);
}

std::string pzvSelectOfSource(KX_TRANSACTION& transaction, const std::string& source,
                              std::string_view arguments) {
    // A SELECT already tells its columns and is returned unchanged.
    if (!zveIsProcedureCall(source)) return source;
    int index = 0;
    return zveSelectToSQL(transaction, source, zve::parseArguments(arguments), index);
}

bool pzvTellsColumns(KX_TRANSACTION& transaction, const std::string& source, std::string_view arguments) {
    return !zveColumnsOfSelect(transaction, pzvSelectOfSource(transaction, source, arguments)).empty();
}

std::string pzvSyntaxOfSource(KX_TRANSACTION& transaction, const std::string& source,
                              std::string_view arguments, std::string_view style, std::string& error) {
    const std::string select = pzvSelectOfSource(transaction, source, arguments);
    if (!zveIsProcedureCall(source)) return zveSyntaxFromSQL(transaction, select, arguments, style, error);
    // The syntax was made from the substitute SELECT; without this step the object would not
    // retrieve through the procedure.
    return WithSource(zveSyntaxFromProcedure(transaction, select, arguments, style, error), source,
                      arguments);
}

std::string pzvSyntaxOfDescribed(std::span<const ZVE_NEWCOLUMN> columns, const std::string& source,
                                 std::string_view arguments, std::string_view style, std::string& error) {
    // The arguments are left out here and added along with the source; without a source they are
    // dropped.
    const std::string syntax = zveSyntaxFromDescription(columns, {}, {}, style, error);
    return source.empty() ? syntax : WithSource(syntax, source, arguments);
}
