// How values are shown: by display formats such as "#,##0.00;[RED]-#,##0.00", "dd.mm.yyyy", "@@@-@@@" or
// "[general]", with the signs and names of the user's country.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/format/date_names.h"
#include "engine/format/value.h"

namespace zve {

// How the user's country writes values. Pictures always use "." and "," and are shown with these.
struct FormatSettings {
    std::string shortDate = "mm/dd/yyyy";
    std::string longDate = "dddd, mmmm d, yyyy";
    std::string time = "hh:mm:ss";
    std::string currency = "$#,##0.00;($#,##0.00)";
    char decimalPoint = '.';
    char thousandsSeparator = ',';
    DateNames names = {};
    std::string locale = {};  // as "sv_SE": whose alphabet sorts texts
};
const FormatSettings& formatSettings();
void setFormatSettings(FormatSettings settings);  // once, before anything is shown

// The picture for values that are neither negative nor null, with the user's own in place of "[date]",
// "[time]" or "[currency]"; nothing for a name that isn't one for values of the type.
std::optional<std::string> editablePicture(std::string_view format, Type type);

struct ShownValue {
    std::string text;
    std::optional<std::uint32_t> color;  // 0x00BBGGRR, when the format names one for this value
};

// A format made ready once, to show many values.
class DisplayFormat {
  public:
    // The type says how the picture is read. An empty or unusable picture shows as "[general]" does.
    DisplayFormat(std::string_view picture, Type type);
    ~DisplayFormat();
    DisplayFormat(DisplayFormat&&) noexcept;
    DisplayFormat& operator=(DisplayFormat&&) noexcept;

    bool isValid() const;          // false: the picture could not be read
    bool hasDecimalComma() const;  // of numbers, as some countries write them
    ShownValue show(const Value& value) const;

  private:
    struct Picture;
    std::unique_ptr<const Picture> picture_;
};

// For a single value; the last pictures used are kept ready. The type is that of the values there: it tells
// what null is shown as.
ShownValue show(const Value& value, std::string_view picture, Type type);
std::string displayText(const Value& value);  // as "[general]" shows it

}  // namespace zve
