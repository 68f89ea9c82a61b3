// The rows as an XML document, shaped by the object's export template; without one each row is an element
// with the columns' values in it.
#pragma once

#include "control/output/rows_format.h"

namespace control {

// The file beside the document that tells what this may hold, if the object wants one.
struct XmlMetadata {
    std::string path;  // empty: the document needs none
    std::string text;
    std::string problem;  // why it can't be written

    void save();
};

// `path` is where the document will be. False: the work was ended.
bool WriteXml(Report& report, const std::string& path, std::string& out, XmlMetadata& metadata,
              const GoesOn& goesOn);

}  // namespace control
