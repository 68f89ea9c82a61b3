// Makes the sample library and database: make_samples SOURCE-FOLDER TARGET-FOLDER
#include "runtime/library/library.h"

#include "database/database.h"
#include "engine/engine.h"

#include <sqlite3.h>
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <set>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("can't read " + path.string());
    return {std::istreambuf_iterator<char>(file), {}};
}

constexpr std::pair<std::string_view, const char*> kComments[] = {
    {"customer_labels", "Address labels"},
    {"dd_departments", "Choice list of departments"},
    {"department_grid", "Grid with columns to drag"},
    {"department_staff", "Departments, each with its people"},
    {"employee_card", "Data entry for one employee"},
    {"employee_list", "Table with totals and choice lists"},
    {"find_employees", "Asks which rows to retrieve"},
    {"order_entry", "Data entry with buttons and a picture"},
    {"phone_list", "Two rows side by side"},
    {"price_list", "Plain table"},
    {"project_document", "Document of another program"},
    {"salaries_by_department", "Groups with subtotals"},
    {"sales_crosstab", "Sales by country and category"},
    {"sales_graph", "Column chart"},
    {"sales_overview", "Several reports on one page"},
    {"staff_and_places", "People with their departments"},
    {"staff_list", "People of one department, asked for by number"},
    {"welcome_letter", "Rich text with fields"},
};

std::string CommentOf(std::string_view object) {
    const auto found = std::ranges::find(kComments, object, [](const auto& row) { return row.first; });
    return found == std::end(kComments) ? "" : found->second;
}

void RunScript(const fs::path& database, const std::string& script) {
    sqlite3* handle = nullptr;
    char* error = nullptr;
    bool done = sqlite3_open(database.c_str(), &handle) == SQLITE_OK;
    done = done && sqlite3_exec(handle, script.c_str(), nullptr, nullptr, &error) == SQLITE_OK;
    const std::string text = error ? error : sqlite3_errmsg(handle);
    sqlite3_free(error);
    sqlite3_close(handle);
    if (!done) throw std::runtime_error(text);
}

// The pictures stay among the sources, so the rows and objects name them by their whole path.
void PlacePhotos(const fs::path& database, const fs::path& photos) {
    KX_TRANSACTION db;
    if (!kxvmDbConnect(db, {.database = database.string()}) ||
        !kxvmDbPrepare(db, "UPDATE employee SET photo_file = ? || photo_file") ||
        !kxvmDbExecute(db, {photos.string() + '/'}))
        throw std::runtime_error(db.errorText);
}

void MakeDatabase(const fs::path& sources, const fs::path& target) {
    RunScript(target, "PRAGMA foreign_keys = ON;" + ReadFile(sources / "schema.sql") +
                          ReadFile(sources / "data.sql"));
    PlacePhotos(target, sources / "photos");
}

std::string WithoutExportHeader(const std::string& source) {
    return source.starts_with("$KXExportHeader$") ? source.substr(source.find('\n') + 1) : source;
}

std::string WithPlacedPictures(std::string source, const fs::path& sources) {
    constexpr std::string_view kPlace = "filename=\"samples/";
    const std::string placed = "filename=\"" + zveEscapeText(sources.string()) + '/';
    for (std::size_t at = 0; (at = source.find(kPlace, at)) != source.npos; at += placed.size())
        source.replace(at, kPlace.size(), placed);
    return source;
}

void MakeLibrary(const fs::path& sources, const fs::path& target) {
    const KX_LIBRARYPTR library = kxvmLibCreate(target.string());
    if (!library) throw std::runtime_error("can't make " + target.string());
    std::set<fs::path> files;
    for (const auto& file : fs::directory_iterator(sources))
        if (file.path().extension() == ".srz" || file.path().extension() == ".srq") files.insert(file.path());
    for (const fs::path& file : files) {
        KX_LIBOBJECT object;
        const bool isQuery = file.extension() == ".srq";
        (isQuery ? object.query : object.source) =
            WithPlacedPictures(WithoutExportHeader(ReadFile(file)), sources);
        object.comment = CommentOf(file.stem().string());
        if (!kxvmLibObjectSave(*library, file.stem().string(), object))
            throw std::runtime_error(file.string() + ": " + kxvmLibErrorText(*library));
    }
}

// A program that has the old file open keeps it; the new one comes whole or not at all.
void Replace(void (*make)(const fs::path&, const fs::path&), const fs::path& sources,
             const fs::path& target) {
    fs::path fresh = target;
    fresh += ".new";
    fs::remove(fresh);
    make(sources, fresh);
    fs::rename(fresh, target);
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc != 3) {
        std::cerr << "usage: make_samples SOURCE-FOLDER TARGET-FOLDER\n";
        return 2;
    }
    const fs::path sources = fs::absolute(argv[1]);
    const fs::path target = argv[2];
    fs::create_directories(target);
    Replace(MakeDatabase, sources, target / "samples.db");
    Replace(MakeLibrary, sources, target / "samples.kxl");
    return 0;
} catch (const std::exception& error) {
    std::cerr << "make_samples: " << error.what() << '\n';
    return 1;
}
