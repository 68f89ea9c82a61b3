/*
 * Turns field values into what a field shows and back, and finds fields that somebody has typed
 * out as text. SetValue and ValueOf are a pair that share hiddenLineEnds; ShowFieldName and
 * WithoutValues go through SetValue, which renews that list together with the text.
 * MakeWrittenFields lays both forms of a document out as one string, finds the stretch that
 * differs, and cuts a piece up only where a known name in braces touches that stretch.
 */
#include "richtext/fields.h"

#include <algorithm>

namespace richtext {

void SetValue(Piece& field, std::string value) {
    field.text = std::move(value);
    field.hiddenLineEnds.clear();
    if (field.hasLines) return;
    // "a\nb" becomes "a b" with place 1 noted. One byte takes the place of one, so the noted
    // places stay right and ValueOf can put the line ends back. hasLines has to be set before this
    // is called.
    for (std::size_t end = field.text.find('\n'); end != field.text.npos; end = field.text.find('\n', end)) {
        field.text[end] = ' ';
        field.hiddenLineEnds.push_back(end);
    }
}

std::string ValueOf(const Piece& field) {
    std::string value = field.text;
    for (const std::size_t end : field.hiddenLineEnds) value[end] = '\n';
    return value;
}

void ShowFieldName(Piece& field) {
    SetValue(field, '{' + field.field + '}');
    field.locked = true;
}

void ShowFieldNames(Document& document) {
    for (Paragraph& paragraph : document)
        for (Piece& piece : paragraph.pieces)
            if (!piece.field.empty()) ShowFieldName(piece);
}

namespace {

// As one text, in which places are counted. What a field shows isn't written: who types the same over it
// writes.
std::string TextOf(const Document& document) {
    // A place is a byte of a piece's text, and a paragraph's end takes one more. MakeWrittenFields
    // counts in the same way; if one changes, the other has to follow.
    std::string text;
    for (const Paragraph& paragraph : document) {
        for (const Piece& piece : paragraph.pieces)
            text += piece.field.empty() ? piece.text : std::string(piece.text.size(), '\0');
        text += '\n';
    }
    return text;
}

struct Range {
    std::size_t begin, end;
    // The end is exclusive. An empty range meets another only strictly inside it: "{naXme}" that
    // became "{name}" gives 3 to 3, which meets 0 to 6, so taking a letter away can complete a
    // field too.
    bool meets(const Range& other) const { return begin < other.end && end > other.begin; }
};

// What was written between two forms of a text; empty where something only went.
Range WrittenSince(const std::string& before, const std::string& now) {
    const auto begin = static_cast<std::size_t>(std::ranges::mismatch(before, now).in2 - now.begin());
    // Keeps the common end from reaching into the common beginning: "aa" that became "aaa" has 2
    // letters in common at the front and 0 left to compare, which gives 2 to 3.
    const std::size_t most = std::min(before.size(), now.size()) - begin;
    std::size_t same = 0;
    while (same < most && before[before.size() - 1 - same] == now[now.size() - 1 - same]) ++same;
    return {begin, now.size() - same};
}

// The piece, which begins at that place, in as many as it takes.
std::vector<Piece> WithWrittenFields(const Piece& piece, std::size_t place, const Range& written,
                                     const KnowsField& knows) {
    std::vector<Piece> parts;
    const std::string_view text = piece.text;
    const auto add = [&](std::string_view letters, std::string_view field) {
        if (letters.empty()) return;
        parts.push_back(piece);
        parts.back().text = letters;
        parts.back().field = field;
    };
    std::size_t taken = 0;
    for (std::size_t end = text.find('}'); end != text.npos; end = text.find('}', end + 1)) {
        const std::size_t begin = text.rfind('{', end);
        // The nearest brace counts, so "{a{b}" leaves "{a" as text. In "{b}}" the second end finds
        // the brace at 0, which lies before the 3 bytes already taken.
        if (begin == text.npos || begin < taken) continue;
        const std::string_view name = text.substr(begin + 1, end - begin - 1);
        if (name.empty() || !written.meets({place + begin, place + end + 1}) || !knows(name)) continue;
        add(text.substr(taken, begin - taken), {});
        add(text.substr(begin, end + 1 - begin), name);
        taken = end + 1;
    }
    add(text.substr(taken), {});
    return parts;
}

}  // namespace

void MakeWrittenFields(Document& document, const Document& before, const KnowsField& knows) {
    const Range written = WrittenSince(TextOf(before), TextOf(document));
    std::size_t place = 0;
    for (Paragraph& paragraph : document) {
        std::vector<Piece> pieces;
        for (Piece& piece : paragraph.pieces) {
            // Read before the piece is moved from, as the place needs it afterwards.
            const std::size_t length = piece.text.size();
            const bool isText = piece.field.empty() && piece.picture.empty();
            if (isText && piece.text.find('{') != piece.text.npos)
                std::ranges::move(WithWrittenFields(piece, place, written, knows),
                                  std::back_inserter(pieces));
            else
                pieces.push_back(std::move(piece));
            place += length;
        }
        paragraph.pieces = std::move(pieces);
        ++place;
    }
}

Document WithoutValues(Document document) {
    for (Paragraph& paragraph : document)
        for (Piece& piece : paragraph.pieces)
            if (!piece.field.empty()) SetValue(piece, {});
    return document;
}

}  // namespace richtext
