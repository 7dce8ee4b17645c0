#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

namespace gs::system {

enum class Platform : int32_t { Undefined, iOS, Android, Web, StandaloneWindows, StandaloneOSX, StandaloneLinux };

// What the client tells the backend about the device.
class DeviceInfo {
public:
    virtual ~DeviceInfo() = default;

    const OptionalText &TimeZone() const { return timeZone; }
    const OptionalText &OsVersion() const { return osVersion; }
    const OptionalText &DeviceIdentifier() const { return deviceIdentifier; }
    const OptionalText &VendorIdentifier() const { return vendorIdentifier; }
    const OptionalText &MacAddress() const { return macAddress; }
    const OptionalText &Locale() const { return locale; }
    const OptionalText &Country() const { return country; }
    const OptionalText &Store() const { return store; }
    // An identifier that outlasts installations.
    const OptionalText &Ostrel() const { return ostrel; }
    const OptionalText &DeviceModel() const { return deviceModel; }
    const OptionalText &DeviceFamily() const { return deviceFamily; }
    system::Platform Platform() const { return platform; }
    int32_t ScreenWidth() const { return screenWidth; }
    int32_t ScreenHeight() const { return screenHeight; }

    // The language that the game has chosen. The game sets it through the system services.
    const OptionalText &GameLocale() const { return gameLocale; }
    void SetGameLocale(OptionalText value) { gameLocale = std::move(value); }

    // May be known later than the rest.
    const OptionalText &AdvertisingIdentifier() const { return advertisingIdentifier; }
    virtual void UpdateAdvertisingIdentifier() {}
    Signal<DeviceInfo> OnAdvertisingIDReady;

protected:
    DeviceInfo() = default;
    void SetAdvertisingIdentifier(const OptionalText &identifier) {
        advertisingIdentifier = identifier;
        OnAdvertisingIDReady.Raise();
    }

    OptionalText timeZone, osVersion, deviceIdentifier, vendorIdentifier, macAddress, locale, country, store, ostrel;
    OptionalText deviceModel, deviceFamily, gameLocale, advertisingIdentifier;
    system::Platform platform = system::Platform::iOS;
    int32_t screenWidth = -1;
    int32_t screenHeight = -1;
};

}
