// The same text as Qt's editor holds it.
#pragma once

#include <QTextDocument>
#include <QTextFormat>

#include "richtext/document.h"

namespace richtext {

// Properties of a field's letters
constexpr int kFieldName = QTextFormat::UserProperty + 1;
constexpr int kLocked = QTextFormat::UserProperty + 2;

void FillDocument(QTextDocument& target, const Document& source);
Document ReadDocument(const QTextDocument& source);

}  // namespace richtext
