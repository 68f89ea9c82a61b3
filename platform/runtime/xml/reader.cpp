#include <algorithm>
#include <utility>

#include "runtime/xml/characters.h"
#include "runtime/xml/encoding.h"
#include "runtime/xml/subset.h"
#include "runtime/xml/xml.h"

using enum KX_XMLNODETYPE;
using kxxml::isBlank;

namespace {

struct Problem {
    std::string text;
};

constexpr std::pair<std::string_view, char> kCharacters[] = {
    {"lt", '<'}, {"gt", '>'}, {"amp", '&'}, {"quot", '"'}, {"apos", '\''},
};

// Entities may name each other. Beyond these limits a text is made to do harm.
constexpr std::size_t kLongestExpansion = 1 << 20;
constexpr int kDeepestEntity = 50;

std::string Quoted(std::string_view text) {
    constexpr std::size_t kLongest = 60;
    return "\"" + std::string(text.substr(0, kLongest)) + (text.size() > kLongest ? "...\"" : "\"");
}

// &#233; and &#xE9;, without what stands around the number
char32_t CharacterOf(std::string_view number) {
    const bool isHex = number.starts_with('x');
    char32_t character = 0;
    for (const char c : number.substr(isHex)) {
        const int digit = c >= '0' && c <= '9'                          ? c - '0'
                          : isHex && (c | 32) >= 'a' && (c | 32) <= 'f' ? (c | 32) - 'a' + 10
                                                                        : -1;
        if (digit < 0 || character > 0x10FFFF) return 0;
        character = character * (isHex ? 16 : 10) + char32_t(digit);
    }
    return character;
}

}  // namespace

// Nodes are linked as they are read, without the checks that changes need: the grammar sees to them.
class KX_XmlReader {
  public:
    KX_XmlReader(IKX_XmlDocument& document, std::string_view text, KX_XMLENTITIES wanted)
        : document_(document), text_(text), wanted_(wanted) {}

    // Throws a Problem.
    void read() {
        if (const std::size_t at = kxxml::findForbidden(text_); at != text_.npos) {
            at_ = at;
            throw Problem{"There is a character that XML doesn't allow."};
        }
        if (text_.starts_with("<?xml") && text_.size() > 5 && isBlank(text_[5])) declaration();
        while (at_ < text_.size()) {
            if (take("</"))
                endTag();
            else if (take("<!--"))
                add(document_.CreateComment(upTo("-->")));
            else if (take("<![CDATA["))
                cdataSection();
            else if (take("<!DOCTYPE"))
                documentType();
            else if (take("<?"))
                instruction();
            else if (take("<"))
                startTag();
            else
                text();
        }
        if (current_ != &document_)
            throw Problem{"The element " + Quoted(current_->GetNodeName()) + " isn't closed."};
        if (!hasRoot_) throw Problem{"There is no root element."};
    }

    std::size_t line() const {
        return 1 + std::size_t(std::count(text_.begin(), text_.begin() + std::ptrdiff_t(at_), '\n'));
    }

  private:
    template <typename Node>
    Node* make(KX_XMLNODETYPE type, std::string_view name, std::string_view value = {}) {
        return document_.make<Node>(type, name, value);
    }
    void add(IKX_XmlNode* node) {
        if (!node) throw Problem{document_.GetLastError()};
        current_->link(*node, nullptr);
    }

    bool take(std::string_view wanted) {
        if (!text_.substr(at_).starts_with(wanted)) return false;
        at_ += wanted.size();
        return true;
    }
    void expect(std::string_view wanted) {
        if (!take(wanted)) throw Problem{Quoted(wanted) + " is missing."};
    }
    bool skipBlanks() {
        const std::size_t begin = at_;
        while (at_ < text_.size() && isBlank(text_[at_])) ++at_;
        return at_ > begin;
    }
    std::string_view name() {
        const std::string_view name = text_.substr(at_, kxxml::nameLength(text_.substr(at_)));
        if (name.empty()) throw Problem{"A name is missing."};
        at_ += name.size();
        return name;
    }
    // What stands before the ending, which is taken too.
    std::string_view upTo(std::string_view ending) {
        const std::size_t end = text_.find(ending, at_);
        if (end == text_.npos) throw Problem{Quoted(ending) + " is missing."};
        const std::string_view part = text_.substr(at_, end - at_);
        at_ = end + ending.size();
        return part;
    }
    std::string_view quoted() {
        skipBlanks();
        const std::string_view quote = text_.substr(at_, 1);
        if (quote != "\"" && quote != "'") throw Problem{"A text between quotes is missing."};
        ++at_;
        return upTo(quote);
    }

    void declaration() {
        take("<?xml");
        std::string_view values[3];
        constexpr std::string_view kNames[] = {"version", "encoding", "standalone"};
        for (int i = 0; i < 3; ++i) {
            skipBlanks();
            if (!take(kNames[i])) continue;
            skipBlanks();
            expect("=");
            values[i] = quoted();
        }
        skipBlanks();
        expect("?>");
        add(document_.CreateXMLDecl(values[0], values[1], values[2]));
    }

    void documentType() {
        if (current_ != &document_ || hasRoot_ || hasType_)
            throw Problem{"A document type can't stand here."};
        skipBlanks();
        const std::string_view typeName = name();
        skipBlanks();
        std::string_view publicId, systemId, subset;
        const bool isPublic = take("PUBLIC");
        if (isPublic) publicId = quoted();
        if (isPublic || take("SYSTEM")) systemId = quoted();
        skipBlanks();
        if (take("[")) {
            kxxml::Subset scanned = kxxml::scanSubset(text_.substr(at_));
            if (scanned.end == text_.npos) throw Problem{"The document type isn't closed."};
            subset = text_.substr(at_, scanned.end);
            at_ += scanned.end + 1;
            entities_ = std::move(scanned.entities);
            skipBlanks();
        }
        expect(">");
        add(document_.CreateDocumentType(typeName, publicId, systemId, subset));
        hasType_ = true;
    }

    void instruction() {
        const std::string_view target = name();
        const bool isApart = skipBlanks();
        const std::string_view data = upTo("?>");
        if (!isApart && !data.empty()) throw Problem{"A blank is missing behind " + Quoted(target) + "."};
        add(document_.CreateProcessingInstruction(target, data));
    }

    void cdataSection() {
        if (current_ == &document_) throw Problem{"Text can only stand inside the root element."};
        add(document_.CreateCDATASection(upTo("]]>")));
    }

    void startTag() {
        if (current_ == &document_ && hasRoot_) throw Problem{"There is a second root element."};
        hasRoot_ = true;
        auto* element = make<IKX_XmlElement>(ELEMENT, name());
        add(element);
        while (skipBlanks() && text_.substr(at_, 1) != ">" && text_.substr(at_, 2) != "/>")
            attribute(*element);
        refuseDoubles(*element);
        if (take("/>")) return;
        expect(">");
        current_ = element;
    }

    void attribute(IKX_XmlElement& element) {
        auto* attribute = make<IKX_XmlAttribute>(ATTRIBUTE, name());
        skipBlanks();
        expect("=");
        const std::string_view written = quoted();
        if (written.find('<') != written.npos) throw Problem{"An attribute can't hold \"<\"."};
        std::string& value = attribute->value_;
        expand(written, value, Place::Attribute, 0);
        attribute->element_ = &element;
        element.attributes_.push_back(attribute);
    }

    static void refuseDoubles(const IKX_XmlElement& element) {
        if (element.attributes_.size() < 2) return;
        std::vector<std::string_view> names;
        for (const IKX_XmlAttribute* attribute : element.attributes_)
            names.push_back(attribute->GetNodeName());
        std::ranges::sort(names);
        const auto twice = std::ranges::adjacent_find(names);
        if (twice != names.end()) throw Problem{"The attribute " + Quoted(*twice) + " is there twice."};
    }

    void endTag() {
        const std::string_view ended = name();
        skipBlanks();
        expect(">");
        if (current_ == &document_ || current_->GetNodeName() != ended)
            throw Problem{"The element " + Quoted(ended) + " isn't open here."};
        current_ = current_->GetParentNode();
    }

    // The name or number of a reference whose "&" is taken.
    static std::string_view referenceIn(std::string_view text) {
        const std::size_t end = text.find(';');
        const std::string_view reference = text.substr(0, end);
        if (end == text.npos || !(reference.starts_with('#') || kxxml::isName(reference)))
            throw Problem{"\"&\" stands alone; a text has \"&amp;\" for it."};
        return reference;
    }

    // False for a reference to an entity of the document's own.
    static bool appendCharacter(std::string_view reference, std::string& value) {
        if (reference.starts_with('#')) {
            const char32_t character = CharacterOf(reference.substr(1));
            if (character == 0 || !kxxml::isAllowed(character))
                throw Problem{Quoted("&" + std::string(reference) + ";") + " is no character."};
            kxxml::appendCharacter(value, character);
            return true;
        }
        for (const auto& [known, character] : kCharacters)
            if (known == reference) {
                value += character;
                return true;
            }
        return false;
    }

    enum class Place { Attribute, Text };  // in an attribute, blanks of any kind are spaces

    void expand(std::string_view written, std::string& value, Place place, int depth) {
        for (std::size_t i = 0; i < written.size(); ++i) {
            if (written[i] != '&') {
                value += place == Place::Attribute && isBlank(written[i]) ? ' ' : written[i];
                continue;
            }
            const std::string_view reference = referenceIn(written.substr(i + 1));
            i += reference.size() + 1;
            if (appendCharacter(reference, value)) continue;
            expandEntity(reference, value, place, depth);
        }
    }

    void expandEntity(std::string_view reference, std::string& value, Place place, int depth) {
        const auto entity = entities_.find(reference);
        if (entity == entities_.end()) throw Problem{"The entity " + Quoted(reference) + " isn't known."};
        expansion_ += entity->second.size() + 1;
        if (depth == kDeepestEntity || expansion_ > kLongestExpansion)
            throw Problem{"The entity " + Quoted(reference) + " grows without end."};
        if (place == Place::Text && entity->second.find('<') != std::string::npos)
            throw Problem{"The entity " + Quoted(reference) + " holds more than a text."};
        expand(entity->second, value, place, depth + 1);
    }

    void text() {
        if (current_ == &document_) {
            if (!skipBlanks()) throw Problem{"Text can only stand inside the root element."};
            return;
        }
        std::string value;
        while (at_ < text_.size() && text_[at_] != '<') {
            const std::size_t end = std::min(text_.find_first_of("<&", at_), text_.size());
            value += text_.substr(at_, end - at_);
            at_ = end;
            if (!take("&")) continue;
            const std::string_view reference = referenceIn(text_.substr(at_));
            at_ += reference.size() + 1;
            if (appendCharacter(reference, value)) continue;
            if (!hasType_ || wanted_ == KX_XMLENTITIES::READ) {
                expandEntity(reference, value, Place::Text, 0);
                continue;
            }
            addText(std::exchange(value, {}));
            add(make<IKX_XmlNode>(ENTITY_REFERENCE, reference));
        }
        addText(value);
    }

    void addText(const std::string& value) {
        if (!value.empty()) add(make<IKX_XmlNode>(TEXT, "#text", value));
    }

    IKX_XmlDocument& document_;
    std::string_view text_;
    KX_XMLENTITIES wanted_;
    std::size_t at_ = 0;
    IKX_XmlNode* current_ = &document_;
    bool hasType_ = false, hasRoot_ = false;
    std::map<std::string, std::string, std::less<>> entities_;
    std::size_t expansion_ = 0;  // of all entities together
};

bool IKX_XmlDocument::LoadXML(std::string_view text, KX_XMLENTITIES entities) {
    clear();
    parseErrors_.clear();
    const std::string plain = kxxml::decoded(text);
    KX_XmlReader reader(*this, plain, entities);
    try {
        reader.read();
        return true;
    } catch (const Problem& problem) {
        clear();
        parseErrors_.push_back("Line " + std::to_string(reader.line()) + ": " + problem.text);
        return refuse(parseErrors_.back());
    }
}
