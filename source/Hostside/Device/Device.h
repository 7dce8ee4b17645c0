#pragma once

#include "Foundation/Time.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// The machine that the game runs on, and what it does for the game.
class Device {
public:
    // --- Device information ---

    static std::string Model();
    // The system's name and version, such as "Linux 6.1.0".
    static std::string OperatingSystem();
    // The locale that this user's programs are set to, such as "en-US", and the region in it, such as "US".
    static std::string Locale();
    static std::string Region();
    // Returns nullopt if the user has set no locale. Then Locale() returns the program's default.
    static std::optional<std::string> ChosenLocale();
    // The language that the user reads best, as the desktop names it: "pt_BR", "de". Empty if the desktop names none.
    static std::string SystemLanguage();
    // 32 digits, drawn at random at the first call and kept in the preferences.
    static std::string UniqueId();

    // The space on the disk with the persistent data, in bytes, as it is now. 0 if it is unknown.
    static int64_t FreeSpace();
    static int64_t TotalSpace();
    // The memory that this program uses now, in bytes.
    static int64_t MemoryUsage();
    // The largest graphics card's own memory, in megabytes. 0 if no card has any, or if its driver doesn't tell.
    static int32_t GraphicsMemory();

    // --- Services ---

    // The text on the clipboard, which other programs share while there is a window.
    static std::string Clipboard();
    static void SetClipboard(const std::string &text);

    // Hands an address to the app that it belongs to (IAppLinks.h), or else to the browser. Returns false, after a
    // warning, if the address is neither http nor https, or if nothing can open it.
    static bool OpenAddress(const std::string &address);
    // Shows the folder with the program's settings. Returns false, after a warning, if nothing can open it.
    static bool OpenAppSettings();
    // Shows the folder in the desktop's file browser.
    static bool OpenFolder(const std::string &folder);

    // A message of the system with the one button "OK". The window shows it before the next frame.
    struct Alert {
        std::string title;
        std::string body;
    };
    static void ShowAlert(Alert alert);
    // Returns the messages that wait to be shown, and removes them.
    static std::vector<Alert> TakeAlerts();

    // This host has nothing that could vibrate.
    static constexpr bool CanVibrate() { return false; }
    static void Vibrate(TimeSpan duration) {}
};

}

using namespace Hostside;
