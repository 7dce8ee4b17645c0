#pragma once

#include "Foundation/Value.h"

#include <optional>

namespace gs::util {

// What the host program says about its platform, in place of the engine layer. "platform" and "deviceInfo" are
// required.
class GSCapabilities {
public:
    explicit GSCapabilities(Dictionary capabilitiesObject) : capabilitiesObject(std::move(capabilitiesObject)) {}

    std::string Platform() const;
    Dictionary DeviceInfo() const;

private:
    Dictionary capabilitiesObject;
};

// The platform as descriptors name it.
class PlatformUtils {
public:
    static constexpr std::string_view PLATFORM_ANDROID = "android";
    static constexpr std::string_view PLATFORM_IOS = "ios";
    static constexpr std::string_view PLATFORM_WEB = "web";
    static constexpr std::string_view PLATFORM_MAC = "mac";
    static constexpr std::string_view PLATFORM_DESKTOP = "desktop";
    static constexpr std::string_view DEVICE_INFO_OS_VERSION_ANDROID = "Android";
    static constexpr std::string_view DEVICE_INFO_OS_VERSION_IOS = "iPhone";

    static std::optional<GSCapabilities> &GsCapabilities();

    static std::string GetPlatform();
    static bool IsMobile() { return GetPlatform() != PLATFORM_WEB; }
    static std::string GetAppVersion();
    // Returns a dictionary with "osVersion" and "deviceModel".
    static Dictionary GetDeviceInfo();
};

}
