// The same text as Qt's editor holds it.
#pragma once

#include <QImage>
#include <QTextCursor>
#include <QTextDocument>

#include "richtext/document.h"

namespace richtext {

constexpr double kTwipsPerPixel = 15;  // a text document counts 96 pixels to the inch

// Of any picture file, as large as it is. What can't be read gives no picture.
Piece MakePicture(QByteArray bytes);
// What a text doesn't say of a picture's width and height goes by the picture's own.
void CompleteSize(Piece& picture);
void InsertPicture(QTextCursor& cursor, const Piece& piece);
// What to show for a picture of the text; null for what isn't one.
QImage FindPicture(const QTextDocument& document, const QString& name);
// For web pages: their pictures are part of them.
void NamePicturesByBytes(QTextDocument& document);
void FillDocument(QTextDocument& target, const Document& source);
// The same, where much of it is there already.
void ChangeDocument(QTextDocument& target, const Document& source);
Document ReadDocument(const QTextDocument& source);
QString ShownText(std::string_view text);  // all its lines in one paragraph
// A row of a table becomes a line: the tab that leads a cell's text to where it stood.
Tab TabOfCell(Alignment alignment, int left, int right);

// Letters on the screen have whole pixels, but go on as far as on paper.
void SetPointSize(QTextCharFormat& format, double points);
Format ReadFormat(const QTextCharFormat& format);
Layout ReadLayout(const QTextBlockFormat& format);
QTextBlockFormat BlockFormat(const Layout& layout);

}  // namespace richtext
