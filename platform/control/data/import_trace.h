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
    // An element, or "element@attribute", that stands for no column, as the template or the object knows.
    void tellUnused(const std::string& name, bool isKnown);
    // Keeps a remark of what nobody knew, and when the file couldn't be written.
    void finish(Imported& imported);

  private:
    void line(std::string_view text);

    const zve::Object& object_;
    std::string path_, text_, refusal_;
    std::optional<KX_WHOLEFILE> file_;
    std::set<std::string> unused_;
    static constexpr int kToldStrangers = 5;
    std::string strangers_;  // the first ones
    int strangerCount_ = 0;
    long rows_ = 0;
};

}  // namespace control
