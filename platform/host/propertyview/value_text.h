// Between a property's value and what a person reads and types.
#pragma once

#include <QString>

#include "host/propertyview/descriptor.h"

namespace host {

// Numbers and moments stand in the user's own way; the values mean the same in every country.
QString ShownText(const Descriptor& field, const std::string& value);

// Stands for the different values of several objects. A field that shows it while nothing is typed leaves
// them as they are.
QString SeveralValues();

struct TypedValue {
    std::string value;
    QString problem;  // why the text is no value; empty for a good one
};
TypedValue ReadTyped(const Descriptor& field, const QString& text);

bool IsTrue(const Descriptor& field, const std::string& value);
// In the words that the property uses, which its present value may tell.
std::string FlagValue(const Descriptor& field, const std::string& present, bool on);

// The choice that a value stands for; null when it is none of them.
const FieldChoice* ChoiceOf(const Descriptor& field, const std::string& value);

}  // namespace host
