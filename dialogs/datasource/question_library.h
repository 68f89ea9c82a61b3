// The library that understands questions, as it is called.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "win32/types.h"

struct EWIZ_LIBRARY {
    using Status = std::uint16_t;
    using Handle = void*;
    static constexpr Status kSuccess = 0;
    static constexpr Status kGivenUp = 0xFFFD;
    // What it is told that its answers may fill.
    static constexpr int kText = 16000;
    static constexpr int kName = 256;

    std::shared_ptr<void> code;
    Status (*allocEnvironment)(Handle* environment, void* database) = nullptr;
    Status (*allocConnection)(Handle environment, Handle* connection, void* database, HWND owner) = nullptr;
    Status (*translate)(Handle connection, const char* question, char* sql, int sqlSize, char* understood,
                        int understoodSize, HWND owner) = nullptr;
    Status (*askQuestion)(Handle connection, const char* start, char* question, int size,
                          HWND owner) = nullptr;
    Status (*freeConnection)(Handle connection) = nullptr;
    Status (*freeEnvironment)(Handle environment) = nullptr;
    Status (*editDictionary)(Handle connection, const char* names, const char* kind, int flags,
                             HWND owner) = nullptr;
    Status (*describeDatabase)(Handle connection, char* answer, HWND owner) = nullptr;
    Status (*askDictionary)(Handle connection, char* name, char* folder, int size, HWND owner) = nullptr;
    Status (*loadDictionary)(Handle connection, const char* settings) = nullptr;
    Status (*dictionaryPath)(Handle connection, char* path, int size) = nullptr;
};

// Null when the file isn't one, or lacks something.
std::shared_ptr<const EWIZ_LIBRARY> EwizLoad(const std::string& path);

// Room for one of its answers.
class EWIZ_ANSWER {
  public:
    explicit EWIZ_ANSWER(int size) : bytes_(static_cast<std::size_t>(size), '\0') {}
    char* data() { return bytes_.data(); }
    // One that fills its room has lost its end.
    bool isWhole() const { return bytes_.find('\0') != std::string::npos; }
    std::string text() const;

  private:
    std::string bytes_;
};
