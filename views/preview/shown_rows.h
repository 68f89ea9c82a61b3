// Whose rows a running object shows. How many of them have come, and why others are missing, its control
// knows.
#pragma once

#include <string>
#include <utility>

#include "database/database.h"

namespace preview {

class ShownRows {
  public:
    ShownRows() = default;  // nobody's: none have come, and new ones may be saved to any database
    // The design keeps them, and each change of them.
    static ShownRows designs() { return {Whose::Designs, {}}; }
    // The same, and a person wants to see no others: those of the data view.
    static ShownRows shared() { return {Whose::DataViews, {}}; }
    static ShownRows retrieved(const KX_DBLOGIN& from) { return {Whose::Databases, kxvmDbNameOf(from)}; }

    bool areDesigns() const { return whose_ == Whose::Designs || areShared(); }
    bool areShared() const { return whose_ == Whose::DataViews; }
    bool areRetrieved() const { return whose_ == Whose::Databases; }
    bool haveCome() const { return whose_ != Whose::Nobodys; }
    bool areOf(const KX_DBLOGIN& login) const { return areRetrieved() && database_ == kxvmDbNameOf(login); }
    // They would pass for those of the database that is connected now.
    bool areOfOtherThan(const KX_TRANSACTION* connected) const {
        return areRetrieved() && connected && !areOf(connected->login);
    }
    const std::string& database() const { return database_; }  // from which they were retrieved

  private:
    enum class Whose { Nobodys, Designs, DataViews, Databases };
    ShownRows(Whose whose, std::string database) : whose_(whose), database_(std::move(database)) {}

    Whose whose_ = Whose::Nobodys;
    std::string database_;
};

}  // namespace preview
