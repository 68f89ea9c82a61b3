// Which columns show other rows of a table than the one that is updated.
#include "database/joined_with_itself.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {

// Database names with a blank between them; "!" marks those that say which row is meant.
std::string OthersOf(const char* select, const char* names) {
    std::vector<KX_SHOWNCOLUMN> columns;
    std::istringstream words(names);
    for (std::string name; words >> name;) {
        const bool isMarked = name[0] == '!';
        columns.push_back({name.substr(isMarked), isMarked});
    }
    std::string others;
    for (const std::string& other : kxdbColumnsOfOtherRows(select, "dog", columns, {KX_DBDIALECT::SQLITE}))
        others += (others.empty() ? "" : " ") + (other.empty() ? "-" : other);
    return others;
}

TEST(JoinedWithItself, TellsTheColumnsOfOtherRows) {
    const struct {
        const char *select, *names, *others;
    } kCases[] = {
        {"SELECT dog.id, dog.name, s.name FROM dog JOIN dog s ON s.id = dog.sire", "dog.id dog.name dog.name",
         "- - s.name"},
        {"SELECT s.id, dog.id, owner.name FROM dog, \"Dog\" AS s, owner", "dog.id dog.id owner.name",
         "s.id - -"},
        {"SELECT dog.name, s.id, s.name FROM dog JOIN dog s", "dog.name !dog.id dog.name", "dog.name - -"},
        {"SELECT s.id, s.name, d.id FROM dog d JOIN dog s", "!dog.id dog.name !dog.id", "s.id s.name -"},
        {"SELECT s.id, s.name, 1 + 1 FROM dog JOIN dog s", "dog.id dog.name two", "- - -"},
        {"SELECT id, name FROM dog d", "dog.id dog.name", "- -"},
        {"SELECT * FROM dog d JOIN owner JOIN dog s", "dog.id dog.name owner.id dog.id dog.name",
         "- - - s.id s.name"},
        {"SELECT d.id, s.* FROM dog d JOIN dog s", "dog.id dog.id dog.name", "- s.id s.name"},
        {"SELECT d.*, s.name AS sire, owner.* FROM dog d JOIN dog s JOIN owner",
         "dog.id dog.name dog.name owner.id", "- - s.name -"},
        {"SELECT d.id, s.name FROM dog d JOIN (SELECT id, name FROM dog) s", "dog.id dog.name", "- s.name"},
        {"SELECT d.id, s.name FROM dog d JOIN sires s", "dog.id dog.name", "- s.name"},
        {"SELECT o.id, p.id FROM owner o JOIN owner p", "owner.id owner.id", "- -"},
        {"", "dog.id dog.name", "- -"},
    };
    for (const auto& [select, names, others] : kCases) EXPECT_EQ(OthersOf(select, names), others) << select;
}

}  // namespace
