#pragma once

#include "Foundation/Value.h"

#include <optional>

namespace gs::util {

// A platform and a device that PlatformUtils reports in place of the usual ones. The keys "platform" and "deviceInfo"
// are required.
class GSCapabilities {
public:
    explicit GSCapabilities(Dictionary capabilitiesObject) : capabilitiesObject(std::move(capabilitiesObject)) {}

    std::string Platform() const;
    Dictionary DeviceInfo() const;

private:
    Dictionary capabilitiesObject;
};

// The platform and the device, in the words of the client's descriptor (DescriptorBuilder.h).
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
