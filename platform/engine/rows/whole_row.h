// A new row that came with values waits to be saved, whatever is taken back. Its rows tell that as a change
// of this column.
#pragma once

namespace zve {

constexpr int kWholeRow = 0;

}  // namespace zve
