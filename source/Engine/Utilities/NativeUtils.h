#pragma once

#include "Hostside/Device/Device.h"

#include <string>

namespace Norvex {

// Access to the operating system.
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
    // Doesn't wait for the alert to appear.
    static void ShowAlert(const std::string &title, const std::string &body) { Device::ShowAlert({title, body}); }
};

class NativeUtilsCommon {
public:
    // Returns the device's locale. If none is set, returns the code of the system's language, or the fallback if games
    // don't support that.
    static std::string GetDeviceLanguage(const std::string &fallback = "en_us");
};

}
