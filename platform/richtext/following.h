// Who has written into a copy of a text gets what is changed in that text afterwards.
#pragma once

#include "richtext/document.h"

namespace richtext {

struct Copy {
    Document text;      // as somebody wrote it
    Document original;  // as far as the text has followed it
};

// Takes over what the original says by now. False: both were changed in the same place, and there the copy
// stays as it is.
bool Follow(Copy& copy, const Document& original);

}  // namespace richtext
