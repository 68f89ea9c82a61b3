#include "engine/source/embedded.h"

#include <optional>
#include <vector>

#include "engine/source/sealed.h"

namespace zve {
namespace {

constexpr PropertyId kNumber = "binaryindex";
constexpr std::size_t kLengthBytes = 4;

void append(std::string& blocks, std::string_view data) {
    for (std::size_t i = 0; i < kLengthBytes; ++i) blocks += static_cast<char>(data.size() >> (8 * i) & 0xFF);
    blocks += data;
}

// Nothing behind the last block, and where the data is cut off.
std::optional<std::string_view> nextBlock(std::string_view& blocks) {
    if (blocks.size() < kLengthBytes) return std::nullopt;
    std::size_t length = 0;
    for (std::size_t i = 0; i < kLengthBytes; ++i)
        length |= std::size_t{static_cast<unsigned char>(blocks[i])} << (8 * i);
    blocks.remove_prefix(kLengthBytes);
    if (length > blocks.size()) return std::nullopt;
    const std::string_view first = blocks.substr(0, length);
    blocks.remove_prefix(length);
    return first;
}

void forgetNumber(Element& element) {
    std::erase_if(element.attributes, [](const Attribute& one) { return one.property == kNumber; });
}

}  // namespace

void readEmbedded(Object& object, std::string_view blocks) {
    std::vector<std::shared_ptr<const std::string>> all;
    while (const auto block = nextBlock(blocks)) all.push_back(std::make_shared<const std::string>(*block));
    for (Element& element : object.elements) {
        const long number = element.section == Section::OLE ? element.number(kNumber) : 0;
        if (number >= 1 && static_cast<std::size_t>(number) <= all.size())
            element.embedded = all[static_cast<std::size_t>(number) - 1];
        else if (number)
            forgetNumber(element);
    }
}

std::string giveEmbedded(Object& object) {
    std::string blocks;
    int number = 0;
    for (Element& element : object.elements) {
        if (element.section != Section::OLE) continue;
        if (element.embedded) {
            append(blocks, *element.embedded);
            element.set(kNumber, std::to_string(++number));
        } else {
            forgetNumber(element);
        }
    }
    return blocks;
}

// A text that holds nothing stands alone, and never begins with its length.
std::string wholeObject(std::string_view text, std::string_view blocks) {
    if (blocks.empty()) return sealed(text);
    std::string whole;
    append(whole, text);
    return sealed(whole += blocks);
}

bool partWhole(std::string_view& whole, std::string_view& blocks, const std::function<bool()>& goesOn) {
    if (!breakSeal(whole, goesOn)) return false;
    std::string_view rest = whole;
    if (const auto text = nextBlock(rest)) {
        whole = *text;
        blocks = rest;
    }
    return true;
}

}  // namespace zve
