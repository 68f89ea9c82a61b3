// Files that are written whole or not at all.
#pragma once

#include <memory>
#include <string>
#include <string_view>

// The file has the new content, on the disk, or is as it was, and the reason tells why. A link still leads to
// the file afterwards, whose permissions stay.
bool kxvmWriteWholeFile(const std::string& path, std::string_view content, std::string* reason = nullptr);

// The same piece by piece: until it is finished, the file is as it was.
class KX_WHOLEFILE {
  public:
    explicit KX_WHOLEFILE(const std::string& path);
    ~KX_WHOLEFILE();
    KX_WHOLEFILE(const KX_WHOLEFILE&) = delete;
    KX_WHOLEFILE& operator=(const KX_WHOLEFILE&) = delete;

    bool write(std::string_view piece);  // after a failure all others fail, too
    bool replaceBeginning(std::string_view piece);
    bool isGood() const;
    bool finish();
    std::string reason() const;

  private:
    struct File;
    std::unique_ptr<File> file_;
};
