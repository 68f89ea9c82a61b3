// Named fields within a text: what they show, and how people write them.
#pragma once

#include "richtext/document.h"

namespace richtext {

// Fields say their names instead of values, and nobody types into them.
void ShowFieldName(Piece& field);
void ShowFieldNames(Document& document);
// A text "{name}" becomes the field that it looks like, if something was written there since `before`.
void MakeWrittenFields(Document& document, const Document& before, const KnowsField& knows);
// What remains without the values is somebody's own.
Document WithoutValues(Document document);

}  // namespace richtext
