#pragma once

#include "Hostside/Device/Device.h"

#include <string>

namespace Norvex {

// What the game asks of the operating system.
class NativeUtils {
public:
    // In MiB.
    static float GetMemoryUsage() { return float(Device::MemoryUsage()) / (1 << 20); }
    static void OpenDeviceAppSettings() { Device::OpenAppSettings(); }
    static void CopyToClipboard(const std::string &text) { Device::SetClipboard(text); }
    static std::string GetClipboardContents() { return Device::Clipboard(); }
    // The tag of the device's locale, such as "pt-BR".
    static std::string GetDeviceLanguage(const std::string &fallback = "en_us") {
        return Device::ChosenLocale().value_or(fallback);
    }
    // Returns before it shows.
    static void ShowAlert(const std::string &title, const std::string &body) { Device::ShowAlert({title, body}); }
};

class NativeUtilsCommon {
public:
    // On a device without a locale, the code of the system's language, if it is one that games are made in.
    static std::string GetDeviceLanguage(const std::string &fallback = "en_us");
};

}
