#include "richtext/direction.h"

#include <QString>

namespace richtext {

bool ReadsFromRight(std::string_view paragraph) {
    return QString::fromUtf8(paragraph.data(), static_cast<qsizetype>(paragraph.size())).isRightToLeft();
}

}  // namespace richtext
