// The same text as Qt's editor holds it.
#pragma once

#include <QTextCursor>
#include <QTextDocument>

#include "richtext/document.h"

namespace richtext {

constexpr double kTwipsPerPixel = 15;  // a text document counts 96 pixels to the inch

void InsertPicture(QTextCursor& cursor, const Piece& piece);
void FillDocument(QTextDocument& target, const Document& source);
Document ReadDocument(const QTextDocument& source);

Format ReadFormat(const QTextCharFormat& format);
Layout ReadLayout(const QTextBlockFormat& format);
QTextBlockFormat BlockFormat(const Layout& layout);

}  // namespace richtext
