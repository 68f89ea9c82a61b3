// What an XML document may hold, told as a document type or as a schema.
#pragma once

#include <map>
#include <string>
#include <vector>

namespace control {

// A schema describes the elements of one. Without an address these are in none.
struct XmlNamespace {
    std::string address;
    std::string prefix;      // within the schema
    std::string ofElements;  // their prefix in the document
};

class XmlDescription {
  public:
    struct Child {
        std::string name;
        bool repeats = false;  // or isn't there at all
    };
    struct Element {
        std::vector<Child> children;
        std::vector<std::string> attributes;
        bool holdsText = false;
    };
    // Elements of one name may stand in several places: their description allows for all of them.
    void add(const std::string& name, Element element);

    std::string documentType() const;  // what stands between the brackets
    std::string schema(const XmlNamespace& space) const;

  private:
    struct Described : Element {
        bool isOrdered = true;
    };
    static std::string childrenOf(const Described& element, const XmlNamespace& space,
                                  const std::string& prefix);
    static std::string attributesOf(const Element& element);

    std::map<std::string, Described> elements_;
};

}  // namespace control
