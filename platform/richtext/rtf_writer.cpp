#include <algorithm>

#include "ascii/rtf.h"
#include "richtext/document.h"

namespace richtext {
namespace {

constexpr char kHex[] = "0123456789abcdef";

class Writer {
  public:
    std::string write(const Document& document) {
        for (std::size_t i = 0; i < document.size(); ++i) {
            if (i) body_ += "\\par\r\n";
            writeParagraph(document[i]);
        }
        // An empty last paragraph would be lost without its end.
        if (document.size() > 1 && document.back().pieces.empty()) body_ += "\\par";
        return "{\\rtf1\\ansi\\deff0" + fontTable() + colorTable() + "\r\n" + body_ + "}";
    }

  private:
    template <class Value>
    static std::size_t indexOf(std::vector<Value>& all, const Value& value) {
        const auto found = std::ranges::find(all, value);
        if (found != all.end()) return static_cast<std::size_t>(found - all.begin());
        all.push_back(value);
        return all.size() - 1;
    }

    std::string fontTable() const {
        std::string table = "{\\fonttbl";
        for (std::size_t i = 0; i < fonts_.size(); ++i)
            table += "{\\f" + std::to_string(i) + "\\fnil " + plain(fonts_[i]) + ";}";
        return table + "}";
    }

    std::string colorTable() const {
        if (colors_.empty()) return {};
        std::string table = "{\\colortbl ;";
        for (const std::uint32_t color : colors_)
            table += "\\red" + std::to_string(color & 0xFF) + "\\green" + std::to_string(color >> 8 & 0xFF) +
                     "\\blue" + std::to_string(color >> 16 & 0xFF) + ";";
        return table + "}";
    }

    void word(std::string_view name, long number) {
        body_ += "\\" + std::string(name) + std::to_string(number);
    }
    void wordUnless0(std::string_view name, long number) {
        if (number) word(name, number);
    }

    void writeParagraph(const Paragraph& paragraph) {
        constexpr std::string_view kAlignments[] = {"", "\\qc", "\\qr", "\\qj"};
        const Layout& layout = paragraph.layout;
        if (layout.beginsPage) body_ += "\\page";
        body_ += "\\pard";
        body_ += kAlignments[static_cast<std::size_t>(layout.alignment)];
        wordUnless0("li", layout.left);
        wordUnless0("ri", layout.right);
        wordUnless0("fi", layout.first);
        wordUnless0("sb", layout.before);
        wordUnless0("sa", layout.after);
        wordUnless0("sl", layout.spacing);
        wordUnless0("slmult", layout.spacingIsFactor);
        constexpr std::string_view kTabKinds[] = {"", "\\tqc", "\\tqr", "\\tqdec"};
        for (const Tab& tab : layout.tabs) {
            body_ += kTabKinds[static_cast<std::size_t>(tab.kind)];
            word("tx", tab.position);
        }
        if (paragraph.pieces.empty()) writeFormat(paragraph.format);
        for (const Piece& piece : paragraph.pieces) writePiece(piece);
    }

    void writeFormat(const Format& format) {
        body_ += "\\plain";
        word("f", static_cast<long>(indexOf(fonts_, format.face)));
        word("fs", format.halfPoints);
        if (format.bold) body_ += "\\b";
        if (format.italic) body_ += "\\i";
        if (format.underline) body_ += "\\ul";
        if (format.strikeOut) body_ += "\\strike";
        if (format.script != Script::Normal) body_ += format.script == Script::Super ? "\\super" : "\\sub";
        if (format.color) word("cf", static_cast<long>(indexOf(colors_, format.color)) + 1);
        if (format.background) word("highlight", static_cast<long>(indexOf(colors_, *format.background)) + 1);
        body_ += ' ';
    }

    void writePiece(const Piece& piece) {
        writeFormat(piece.format);
        if (!piece.picture.empty()) return writePicture(piece);
        if (piece.field.empty()) return void(body_ += plain(piece.text));
        body_ += "{\\field{\\*\\fldinst " + plain(piece.field) + "}";
        if (!piece.text.empty()) body_ += "{\\fldrslt " + plain(piece.text) + "}";
        body_ += "}";
    }

    void writePicture(const Piece& piece) {
        const char* const usual = piece.picture.starts_with("\xFF\xD8") ? "\\jpegblip" : "\\pngblip";
        body_ += "{\\pict" + (piece.pictureWords.empty() ? usual : piece.pictureWords);
        wordUnless0("picwgoal", piece.width);
        wordUnless0("pichgoal", piece.height);
        body_ += ' ';
        for (const char c : piece.picture) {
            const auto byte = static_cast<unsigned char>(c);
            body_ += kHex[byte >> 4];
            body_ += kHex[byte & 15];
        }
        body_ += "}";
    }

    static std::string plain(std::string_view text) {
        std::string result;
        while (!text.empty()) {
            const char first = text.front();
            if (first != '\t' && first != '\n') {
                ascii::moveCharacterToRtf(text, result);
                continue;
            }
            text.remove_prefix(1);
            result += first == '\t' ? "\\tab " : "\\line ";
        }
        return result;
    }

    std::string body_;
    std::vector<std::string> fonts_;
    std::vector<std::uint32_t> colors_;
};

}  // namespace

std::string WriteRtf(const Document& document) {
    return Writer().write(document);
}

}  // namespace richtext
