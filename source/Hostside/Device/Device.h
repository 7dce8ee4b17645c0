#pragma once

#include "Foundation/Time.h"

#include <cstdint>
#include <string>
#include <string_view>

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
    // 32 digits, drawn at random at the first call and kept in the preferences.
    static std::string UniqueId();

    // Of the disk with the persistent data, in bytes, as it is now. 0 when it cannot be told.
    static int64_t FreeSpace();
    static int64_t TotalSpace();
    // What this program holds in memory now, in bytes.
    static int64_t MemoryUsage();

    // --- Services ---

    // Shared with other programs as long as there is a window.
    static std::string Clipboard();
    static void SetClipboard(const std::string &text);

    // Hands an address to the browser. False, after a warning, for any but http and https, and when there is no way to
    // open it.
    static bool OpenAddress(const std::string &address);

    // This host has nothing that could vibrate.
    static constexpr bool CanVibrate() { return false; }
    static void Vibrate(TimeSpan duration) {}
};

}

using namespace Hostside;
