// Which letters the shapes in a PDF file stand for, so that its texts can be found and copied.
#pragma once

class QString;

namespace win32 {

// Qt names the first of all letters with the same shape: tabs instead of blanks, radicals instead of Chinese
// characters, and forms of Arabic letters that nobody types.
void NameUsualLetters(const QString& pdf);

}  // namespace win32
