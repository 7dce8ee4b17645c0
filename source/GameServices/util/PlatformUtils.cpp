/*
 * Reports the platform, the app version and the device. While the process-wide GSCapabilities is
 * set, the platform and the device info come from its dictionary; otherwise they describe an
 * Android device. The app version doesn't depend on it.
 */
#include "GameServices/util/PlatformUtils.h"

#include "Foundation/ProcessState.h"
#include "GameServices/data/Data.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"

namespace gs::util {

static constinit ProcessWide<std::optional<GSCapabilities>> gsCapabilities;

std::string GSCapabilities::Platform() const { return data::Data::Get<std::string>(capabilitiesObject, "platform"); }

Dictionary GSCapabilities::DeviceInfo() const { return data::Data::Get<Dictionary>(capabilitiesObject, "deviceInfo"); }

// Returns a reference to the shared optional, so assigning to it changes what later calls report,
// including IsMobile.
std::optional<GSCapabilities> &PlatformUtils::GsCapabilities() { return gsCapabilities.Get(); }

std::string PlatformUtils::GetPlatform() {
    return GsCapabilities() ? GsCapabilities()->Platform() : std::string(PLATFORM_ANDROID);
}

std::string PlatformUtils::GetAppVersion() { return AppVersion::Current(); }

Dictionary PlatformUtils::GetDeviceInfo() {
    if (GsCapabilities())
        return GsCapabilities()->DeviceInfo();
    return {{"osVersion", DEVICE_INFO_OS_VERSION_ANDROID}, {"deviceModel", Device::Model()}};
}

}
