// What people mean who type letters where entries are chosen and no text is written.
#pragma once

#include <QString>
#include <cstddef>
#include <optional>

namespace win32 {

// The first entry that begins so, looked for from `first` on and round to the others. Whoever types a whole
// word doesn't mean a longer one; `spelled` is no word yet while it is a letter that leads from entry to
// entry.
template <class NameOf>
std::optional<std::size_t> SpelledEntry(const QString& spelled, bool isWord, std::size_t first,
                                        std::size_t count, const NameOf& nameOf) {
    std::optional<std::size_t> found;
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t entry = (first + i) % count;
        const QString name = nameOf(entry);
        if (isWord && name.compare(spelled, Qt::CaseInsensitive) == 0) return entry;
        if (!found && name.startsWith(spelled, Qt::CaseInsensitive)) found = entry;
    }
    return found;
}

}  // namespace win32
