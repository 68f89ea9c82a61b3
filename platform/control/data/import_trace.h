// The file in which an XML import tells what it took from where, for whoever makes its template.
#pragma once

#include <optional>
#include <set>

#include "control/data/imported_rows.h"
#include "win32/whole_file.h"

namespace control {

class ImportTrace {
  public:
    // Nothing is written unless the object's import settings say so.
    ImportTrace(const ZVE_OBJECT& object, const std::string& xmlTemplate, const std::string& imported);

    void tellRow(const ImportedRows::Texts& texts);
    void tellUnknown(const std::string& element, const std::string& attribute);  // stands for no column
    // Keeps a remark when the file couldn't be written.
    void finish(Imported& imported);

  private:
    void line(std::string_view text);

    const zve::Object& object_;
    std::string path_, text_, refusal_;
    std::optional<KX_WHOLEFILE> file_;
    std::set<std::string> unknown_;
    long rows_ = 0;
};

}  // namespace control
