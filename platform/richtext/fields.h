// Named fields within a text: what they show, and how people write them.
#pragma once

#include "richtext/document.h"

namespace richtext {

// A value of several lines keeps them in a field that shows only one.
void SetValue(Piece& field, std::string value);
std::string ValueOf(const Piece& field);
// Fields say their names instead of values, and nobody types into them.
void ShowFieldName(Piece& field);
void ShowFieldNames(Document& document);
// A text "{name}" becomes the field that it looks like, if something was written there since `before`.
void MakeWrittenFields(Document& document, const Document& before, const KnowsField& knows);
// What remains without the values is somebody's own.
Document WithoutValues(Document document);

}  // namespace richtext
