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
    // Returns the code of the device's locale or, without one, that of the system's language. Returns the fallback for
    // a language that games don't support.
    static std::string GetDeviceLanguage(const std::string &fallback = "en_us");
};

}
