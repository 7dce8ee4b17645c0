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
    // --- Facts ---

    static std::string Model();
    // "Linux 6.1.0"
    static std::string OperatingSystem();
    // What this user's programs are set to, such as "en-US", and the region in it, such as "US".
    static std::string Locale();
    static std::string Region();
    // None where the user has set none, and the program's own holds.
    static std::optional<std::string> ChosenLocale();
    // The one that the user reads best, as the desktop names it: "pt_BR", "de". Empty where it names none.
    static std::string SystemLanguage();
    // 32 digits, drawn at random at the first call and kept in the preferences.
    static std::string UniqueId();

    // Of the disk with the persistent data, in bytes, as it is now. 0 when it cannot be told.
    static int64_t FreeSpace();
    static int64_t TotalSpace();
    // What this program holds in memory now, in bytes.
    static int64_t MemoryUsage();
    // Of the largest graphics card's own memory, in megabytes. 0 where none has any, or its driver doesn't tell.
    static int32_t GraphicsMemory();

    // --- Services ---

    // Shared with other programs as long as there is a window.
    static std::string Clipboard();
    static void SetClipboard(const std::string &text);

    // Hands an address to the app that it belongs to (IAppLinks.h), or else to the browser. False, after a warning, for
    // any but http and https, and when there is no way to open it.
    static bool OpenAddress(const std::string &address);
    // Shows the folder with the program's settings. False, after a warning, when there is no way to.
    static bool OpenAppSettings();
    // In the desktop's file browser.
    static bool OpenFolder(const std::string &folder);

    // A message of the system with the one button "OK". The window shows it before the next frame.
    struct Alert {
        std::string title;
        std::string body;
    };
    static void ShowAlert(Alert alert);
    // Those that wait to be shown.
    static std::vector<Alert> TakeAlerts();

    // This host has nothing that could vibrate.
    static constexpr bool CanVibrate() { return false; }
    static void Vibrate(TimeSpan duration) {}
};

}

using namespace Hostside;
