// Fields within a text. One that people may type into ends with a letter that takes no room: it keeps the
// field while there is nothing in it, and what is typed behind it is no longer the field's. A locked one is
// one letter to whoever edits around it.
#pragma once

#include <QTextCursor>

#include "richtext/document.h"

namespace richtext {

// Properties of a field's letters
constexpr int kFieldName = QTextFormat::UserProperty + 1;
constexpr int kLocked = QTextFormat::UserProperty + 2;
constexpr int kHasLines = QTextFormat::UserProperty + 6;
constexpr int kFieldNumber = QTextFormat::UserProperty + 7;  // tells equal ones apart that stand side by side
// The number of a line end that shows as a blank. What is typed behind it takes over its format: only the
// first of these letters is the line end.
constexpr int kHiddenLineEnd = QTextFormat::UserProperty + 14;

void InsertField(QTextCursor& cursor, const Piece& piece, QTextCharFormat format);
QString WithoutEnds(QString text);
QString FieldEndPattern();  // matches those that may stand between two letters, or nothing
// Once for a document that is shown: makes fields as wide as they have to be.
void KeepFieldWidths(QTextDocument& document);

// The format of the character that begins there
QTextCharFormat FormatAt(const QTextDocument& document, int position);
QString FieldAt(const QTextDocument& document, int position);  // empty: none

bool HoldsLocked(const QTextCursor& selection);
bool IsWithinValue(const QTextDocument& document, int position);

bool LeadsBack(QTextCursor::MoveOperation way);

// ---- For an editor: each moves the cursor to what is really meant.
void SelectFields(QTextCursor& cursor);  // all of those that it touches
void SelectWord(QTextCursor& cursor);    // it ends with its field, and none begins in it
// What is selected within one field leaves its ends, which go with all letters of a field that isn't alone.
// Of locked fields all goes.
void SelectWhole(QTextCursor& cursor);
// What is selected, or else stands on the way to the next letter or word, or to the line's end.
void Remove(QTextCursor& cursor, QTextCursor::MoveOperation way);
bool PrepareTyping(QTextCursor& cursor);     // false: nobody may type there
void PrepareInsertion(QTextCursor& cursor);  // what is no typing comes to stand behind the field

}  // namespace richtext
