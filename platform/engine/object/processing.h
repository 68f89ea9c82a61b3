// What kind of presentation an object is, by the "processing" of its header.
#pragma once

#include "engine/object/model.h"

namespace zve {

enum class Processing : int { Form, Grid, Label, Graph, Crosstab, Composite, Ole, RichText };

inline Processing processingOf(const Object& object) {
    const Element* header = object.first(Section::OBJECT);
    return static_cast<Processing>(header ? header->number("processing") : 0);
}

}  // namespace zve
