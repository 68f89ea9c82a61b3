#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QLocale>
#include <algorithm>
#include <charconv>
#include <map>

#include "win32/core/qt_values.h"
#include "win32/profile_section.h"
#include "win32/system.h"
#include "win32/system/profile_text.h"
#include "win32/whole_file.h"

using win32::ProfileText;
using win32::ToQString;

namespace {

constexpr std::string_view kUserProfile = "win.ini";

QString PathOf(std::string_view file) {
    const QString name = ToQString(file);
    return name.contains('/') ? name : ToQString(GetConfigurationFolder()) + '/' + name;
}

// Settings are read often and change rarely, perhaps by another program.
struct KeptProfile {
    QDateTime changed;
    qint64 size = -1;
    ProfileText content;
};

KeptProfile& Kept(const QString& path) {
    static std::map<QString, KeptProfile> profiles;
    return profiles[path];
}

// Null when the file is there but can't be read.
const ProfileText* Load(const QString& path) {
    KeptProfile& profile = Kept(path);
    const QFileInfo now(path);
    const qint64 size = now.exists() ? now.size() : 0;
    if (profile.changed == now.lastModified() && profile.size == size) return &profile.content;
    QFile file(path);
    const bool readable = file.open(QIODevice::ReadOnly);
    if (!readable && now.exists()) return nullptr;
    profile = {now.lastModified(), size, ProfileText(readable ? file.readAll().toStdString() : "")};
    return &profile.content;
}

// Another program that changes a file of this folder waits. Files can't be locked, as each change replaces
// them.
class FolderLock {
  public:
    explicit FolderLock(const std::string& folder)
        : folder_(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
        if (folder_ >= 0) flock(folder_, LOCK_EX);
    }
    ~FolderLock() {
        if (folder_ >= 0) close(folder_);
    }
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

  private:
    const int folder_;
};

// Two changes within one tick of the file system's clock look like one.
void ForgetKept(const QString& path) {
    Kept(path).size = -1;
}

// False for a change that is refused or can't be kept.
template <class Work>
bool Change(std::string_view file, const Work& work) {
    const QString path = PathOf(file);
    const FolderLock lock(QFileInfo(path).path().toStdString());
    ForgetKept(path);
    const ProfileText* current = Load(path);
    if (!current) return false;
    ProfileText changed = *current;
    if (!work(changed)) return false;
    const std::string text = changed.text();
    if (text == current->text()) return true;
    ForgetKept(path);
    return kxvmWriteWholeFile(path.toStdString(), text);
}

// A line that says so already stays as somebody wrote it.
bool Set(ProfileText& profile, std::string_view section, std::string_view key, std::string_view text) {
    return profile.value(section, key) == text || profile.set(section, key, text);
}

std::optional<std::string> Find(std::string_view section, std::string_view key, std::string_view file) {
    const ProfileText* profile = Load(PathOf(file));
    return profile ? profile->value(section, key) : std::nullopt;
}

std::optional<std::string> LocaleAnswer(std::string_view section, std::string_view key) {
    const QLocale locale = QLocale::system();
    // Great Britain's own system has miles and pints, but paper and rulers in centimetres.
    const bool isInInches = locale.measurementSystem() == QLocale::ImperialUSSystem;
    ProfileText answers;
    answers.set("intl", "sDecimal", locale.decimalPoint().toStdString());
    answers.set("intl", "sThousand", locale.groupSeparator().toStdString());
    answers.set("intl", "iMeasure", isInInches ? "1" : "0");
    return answers.value(section, key);
}

std::optional<std::string> FindForUser(std::string_view section, std::string_view key) {
    std::optional<std::string> own = Find(section, key, kUserProfile);
    return own ? own : LocaleAnswer(section, key);
}

// The number that the text begins with; 0 for none.
int NumberIn(std::string_view text) {
    int number = 0;
    if (text.starts_with('+')) text.remove_prefix(1);
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

}  // namespace

std::string GetProfileString(std::string_view section, std::string_view key, std::string_view defaultText) {
    return FindForUser(section, key).value_or(std::string(defaultText));
}

int GetProfileInt(std::string_view section, std::string_view key, int defaultValue) {
    const std::optional<std::string> text = FindForUser(section, key);
    return text ? NumberIn(*text) : defaultValue;
}

bool WriteProfileString(std::string_view section, std::string_view key, std::string_view text) {
    return WritePrivateProfileString(section, key, text, kUserProfile);
}

std::string GetPrivateProfileString(std::string_view section, std::string_view key,
                                    std::string_view defaultText, std::string_view file) {
    return Find(section, key, file).value_or(std::string(defaultText));
}

int GetPrivateProfileInt(std::string_view section, std::string_view key, int defaultValue,
                         std::string_view file) {
    const std::optional<std::string> text = Find(section, key, file);
    return text ? NumberIn(*text) : defaultValue;
}

std::vector<std::string> GetPrivateProfileKeys(std::string_view section, std::string_view file) {
    const ProfileText* profile = Load(PathOf(file));
    return profile ? profile->keys(section) : std::vector<std::string>();
}

bool WritePrivateProfileString(std::string_view section, std::string_view key,
                               std::optional<std::string_view> text, std::string_view file) {
    return Change(file, [&](ProfileText& profile) {
        if (text) return Set(profile, section, key, *text);
        profile.remove(section, key);
        return true;
    });
}

bool WritePrivateProfileStrings(std::string_view section,
                                const std::vector<std::pair<std::string, std::string>>& texts,
                                std::string_view file) {
    return Change(file, [&](ProfileText& profile) {
        return std::ranges::all_of(
            texts, [&](const auto& text) { return Set(profile, section, text.first, text.second); });
    });
}
