#pragma once

#include "CommonSdk/Settings/Prefs.h"
#include "CommonSdk/Settings/ServiceSettings.h"

namespace Kelvane::AttributionConsentSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.AppleAdNetworkSdk";
    static constexpr std::string_view Version = "3.8.1";
    static constexpr int64_t BuildTime = 1729185195170;
};

class AdNetworkPrefs : public CommonSdk::AbstractPrefs<AdNetworkPrefs> {
public:
    static constexpr std::string_view PrefsKey = "AppleAdNetwork";
    static constexpr std::string_view AppleAdNetworkGroup = "appleAdNetwork";
    static void Describe(TypeDescription<AdNetworkPrefs> type);

    bool UseCustomLocalizations = false;
    bool UseExternalAttributionReportEndpoint = false;
    // In days.
    int32_t EarlyLockWindow1 = 2;
    int32_t EarlyLockWindow2 = 7;
    int32_t EarlyLockWindow3 = 35;
};

class AppleAdNetworkSettings : public CommonSdk::ServiceSettings {
public:
    AppleAdNetworkSettings() : ServiceSettings("conversion-value", "v1") {}

    Uri Endpoint() const { return ServiceEndpoint(); }

    TimeSpan ConversionValuePollFrequency = TimeSpan::FromMinutes(1);
    TimeSpan ConversionValuePollDuration = TimeSpan::FromDays(1);
    std::optional<std::string> RtsGameName;
    bool DisableAutoAttribution = false;
    bool DisableConversionValuePolling = false;
    bool UseSkanV4 = false;
    TimeSpan EarlyLockWindow1 = TimeSpan::FromDays(AdNetworkPrefs::Instance().EarlyLockWindow1);
    TimeSpan EarlyLockWindow2 = TimeSpan::FromDays(AdNetworkPrefs::Instance().EarlyLockWindow2);
    TimeSpan EarlyLockWindow3 = TimeSpan::FromDays(AdNetworkPrefs::Instance().EarlyLockWindow3);
    bool DisableAgeGate = false;
};

class AppleAdNetworkSettingsBuilder
    : public CommonSdk::ServiceSettingsBuilder<AppleAdNetworkSettingsBuilder, AppleAdNetworkSettings> {
public:
    using Self = AppleAdNetworkSettingsBuilder;

    static Self Create(std::string rtsGameName);

    Self &ConversionValuePollFrequency(TimeSpan span) { return Set(Settings().ConversionValuePollFrequency, span); }
    Self &ConversionValuePollDuration(TimeSpan span) { return Set(Settings().ConversionValuePollDuration, span); }
    Self &DisableAutoAttribution() { return Set(Settings().DisableAutoAttribution, true); }
    Self &DisableConversionValuePolling() { return Set(Settings().DisableConversionValuePolling, true); }
    Self &DisableAgeGate() { return Set(Settings().DisableAgeGate, true); }

private:
    AppleAdNetworkSettingsBuilder() : ServiceSettingsBuilder(std::make_shared<AppleAdNetworkSettings>()) {}

    Self &Set(auto &member, const auto &value) {
        member = value;
        return *this;
    }
};

}
