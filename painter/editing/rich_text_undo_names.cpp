#include "painter/editing/rich_text_undo_names.h"

#include <algorithm>
#include <ranges>

#include "painter/editing/edit.h"

namespace {

constexpr char kLineEnd = '\n', kPicture = '\1';

std::string Letters(const richtext::Document& text) {
    std::string letters;
    for (const richtext::Paragraph& paragraph : text) {
        for (const richtext::Piece& piece : paragraph.pieces)
            letters += piece.picture.empty() ? piece.text : std::string(1, kPicture);
        letters += kLineEnd;
    }
    return letters;
}

}  // namespace

unsigned pzvWrittenStep(const richtext::Document& before, const richtext::Document& now, bool erases) {
    const std::string was = Letters(before), is = Letters(now);
    const auto [wasFrom, isFrom] = std::ranges::mismatch(was, is);
    const auto [wasEnd, isEnd] =
        std::ranges::mismatch(std::ranges::subrange(wasFrom, was.end()) | std::views::reverse,
                              std::ranges::subrange(isFrom, is.end()) | std::views::reverse);
    const std::string_view removed(wasFrom, wasEnd.base()), inserted(isFrom, isEnd.base());
    const auto has = [](std::string_view letters, char letter) {
        return letters.find(letter) != letters.npos;
    };
    const bool isOtherwise = removed.empty() && inserted.empty();  // it only looks so
    if (isOtherwise || has(inserted, kPicture)) return PZVSTEP_CHANGE;
    if (!inserted.empty())
        return has(inserted, kLineEnd) ? texts::kLineInsertStep : texts::kCharacterInsertStep;
    if (has(removed, kPicture)) return texts::kBitmapDeleteStep;
    if (erases) return texts::kBackspaceStep;
    return has(removed, kLineEnd) ? texts::kLineDeleteStep : texts::kCharacterDeleteStep;
}
