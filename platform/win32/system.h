// The clipboard, the user's profile files, sounds and the machine.
#pragma once

#include <optional>
#include <vector>

#include "win32/types.h"

// ---- Clipboard ----
constexpr unsigned CF_TEXT = 1;
unsigned RegisterClipboardFormat(std::string_view name);
// False while another window has it open. Only an open clipboard gives, takes or loses data.
bool OpenClipboard(HWND owner);
// Other programs see what changed from here on.
bool CloseClipboard();
bool EmptyClipboard();
// Data are bytes; CF_TEXT is UTF-8. Formats that were there stay until EmptyClipboard.
bool SetClipboardData(unsigned format, std::string_view data);
std::optional<std::string> GetClipboardData(unsigned format);
bool IsClipboardFormatAvailable(unsigned format);

// ---- Profile files ----
// The user's own settings: section "intl" answers from the locale (sDecimal, sThousand, iMeasure) unless the
// profile says otherwise. Keys and sections are compared without case.
std::string GetProfileString(std::string_view section, std::string_view key, std::string_view defaultText);
int GetProfileInt(std::string_view section, std::string_view key, int defaultValue);
bool WriteProfileString(std::string_view section, std::string_view key, std::string_view text);
// A file named without a folder lies in the user's configuration folder.
std::string GetPrivateProfileString(std::string_view section, std::string_view key,
                                    std::string_view defaultText, std::string_view file);
int GetPrivateProfileInt(std::string_view section, std::string_view key, int defaultValue,
                         std::string_view file);
std::vector<std::string> GetPrivateProfileKeys(std::string_view section, std::string_view file);
// An absent text removes the key; comments and order stay. False when the file could not be written whole;
// the old one then stays.
bool WritePrivateProfileString(std::string_view section, std::string_view key,
                               std::optional<std::string_view> text, std::string_view file);
// The folder of the user's settings, made when missing. ZEVOFORM_CONFIG names another one.
std::string GetConfigurationFolder();
// The folder of what the program keeps for the user beside his settings, made when missing.
std::string GetDataFolder();
std::string GetDocumentsFolder();  // where he keeps his own files

// ---- The machine ----
// The user's default beep.
bool MessageBeep(UINT type);
DWORD GetCurrentProcessId();
// This run's own folder, with a slash at its end; what lies there goes with the program.
std::string GetTempPath();
// Shows a file in the program that the user has for it; never through a shell. False when there is no such
// file or no such program.
bool OpenInViewer(std::string_view path);
// Begins a message with the file in the person's mail program; likewise.
bool CanMailFiles();
bool MailFile(std::string_view path);
