#include "GameServices/system/DefaultSystemServices.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/InternalOstrelHelper.h"
#include "Hostside/Device/Device.h"

#include <iostream>

namespace gs::system {

DefaultDeviceInfo::DefaultDeviceInfo(const environment::Environment &env, OptionalText timezone,
                                     OptionalText vendorIdentifier, OptionalText gameLocale, OptionalText ostrel) {
    const auto given = [&](std::string_view key, const OptionalText &otherwise = std::nullopt) {
        const OptionalText text = Lenient<std::string>(env.StartupInfo(), key);
        return text ? text : otherwise;
    };
    timeZone = std::move(timezone);
    this->vendorIdentifier = std::move(vendorIdentifier);
    this->gameLocale = std::move(gameLocale);
    this->ostrel = std::move(ostrel);
    osVersion = Device::OperatingSystem();
    locale = Device::Locale();
    deviceIdentifier = given("deviceIdentifier", given("socialId"));
    macAddress = given("macAddress");
    country = given("country");
    store = given("store");
    deviceModel = given("deviceModel");
    deviceFamily = given("deviceFamily", deviceModel);
    screenWidth = screenHeight = 100;
}

DefaultSystemServices::DefaultSystemServices(const environment::Environment &env, SystemAdapter &adapter)
    : AbstractSystemServices(env, adapter),
      deviceInfo(env, CurrentTimeZone(), {}, {}, InternalOstrelHelper(adapter).OSTREL()) {}

Action DefaultSystemServices::DelayedExecution(int64_t delay, Action action) {
    const auto canceled = std::make_shared<std::atomic<bool>>(false);
    timers.Post(
        [canceled, action = std::move(action)] {
            if (!*canceled)
                action();
        },
        std::chrono::milliseconds(delay == 0 ? 100 : delay));
    return [canceled] { *canceled = true; };
}

void DefaultSystemServices::SetGameLocale(const std::string &locale) {
    deviceInfo.SetGameLocale(locale);
    Raise(OnChangeGameLocale);
}

void DefaultSystemServices::LogInfo(std::string_view message) const { std::cout << message << std::endl; }

void DefaultSystemServices::LogError(std::string_view message) const { std::cerr << message << std::endl; }

void DefaultSystemServices::LogException(const std::exception_ptr &exception) const {
    LogError(Foundation::Describe(exception));
}

void DefaultSystemServices::Describe(TypeDescription<DefaultSystemServices> type) {
    type.Constructor<const environment::Environment &, SystemAdapter &>();
}
DESCRIBED_TYPE(DefaultSystemServices, "gs.system.DefaultSystemServices")

}
