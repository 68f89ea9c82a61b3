#include "control/data/import_trace.h"

#include <algorithm>
#include <filesystem>

#include "control/output/may_replace_file.h"

namespace control {
namespace {

constexpr std::string_view kHeading = "Trace of an XML import";

// A schema, or an attribute that tells of namespaces and the like. Others are there for the rows.
bool DescribesDocument(std::string_view name) {
    const std::size_t mark = name.find('@');
    if (mark == std::string_view::npos) return name.ends_with(":schema");
    constexpr std::string_view kBeginnings[] = {"xmlns", "xsi:", "xml:"};
    return std::ranges::any_of(
        kBeginnings, [&](std::string_view each) { return name.substr(mark + 1).starts_with(each); });
}

}  // namespace

ImportTrace::ImportTrace(const ZVE_OBJECT& object, const std::string& xmlTemplate,
                         const std::string& imported)
    : object_(object.object) {
    const ZVE_IMPORTSETTINGS settings = zveGetImportSettings(&object);
    if (!settings.trace) return;
    const std::filesystem::path source(imported);
    // The object may be anybody's: it can't choose a folder, nor a file in which a program looks for its
    // settings.
    std::string name = std::filesystem::path(settings.traceFile).filename().string();
    if (name.empty() || name.starts_with('.')) name = source.filename().string() + ".log";
    path_ = (source.parent_path() / name).string();
    refusal_ = WhyNotToReplace(path_, kHeading);
    if (refusal_.empty()) file_.emplace(path_);
    line(kHeading);
    line("File: " + imported);
    line("Template: " + (xmlTemplate.empty() ? "none" : xmlTemplate));
}

void ImportTrace::line(std::string_view text) {
    constexpr std::size_t kPiece = 1 << 18;
    if (!file_) return;
    text_.append(text).append("\r\n");
    if (text_.size() >= kPiece) file_->write(std::exchange(text_, {}));
}

void ImportTrace::tellRow(const ImportedRows::Texts& texts) {
    if (!file_) return;
    std::string told = "Row " + std::to_string(++rows_) + ':';
    for (const auto& [column, text] : texts)
        told.append(" ")
            .append(object_.tableColumn(column)->value("name"))
            .append(text ? "=\"" + *text + '"' : "=null");
    line(told);
}

void ImportTrace::tellUnused(const std::string& name, bool isKnown) {
    if (!unused_.insert(name).second) return;
    line("No column: " + name);
    if (isKnown || DescribesDocument(name)) return;
    if (++strangerCount_ <= kToldStrangers) strangers_ += (strangers_.empty() ? "\"" : ", \"") + name + '"';
}

void ImportTrace::finish(Imported& imported) {
    if (file_) {
        line(imported.error.empty() ? std::to_string(imported.rows) + " rows came in."
                                    : "Nothing came in. " + imported.error);
        if (!file_->write(text_) || !file_->finish())
            refusal_ = "The trace file \"" + path_ + "\" could not be written. " + file_->reason();
    }
    if (strangerCount_ > kToldStrangers)
        strangers_ += " and " + std::to_string(strangerCount_ - kToldStrangers) + " more";
    if (imported.rows > 0 && !strangers_.empty())
        imported.add("There is no column for " + strangers_ + ". What stands there was left out.");
    if (!refusal_.empty()) imported.add(refusal_);
}

}  // namespace control
