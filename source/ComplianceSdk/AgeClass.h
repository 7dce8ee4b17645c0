#pragma once

#include <cstdint>

// The enumerations of compliance. All are described, since requests and files contain the names of their values.
namespace Kelvane::ComplianceSdk {

// A higher value is a younger class.
enum class AgeClass : int32_t { UnknownAge, Adult, Teen, Child };

// Deprecated, and to be removed in a future release. UpdateAge is only found in what older versions have stored.
enum class AgeAction : int32_t { DoNothing, ShowAgeGate, UpdateAge };

enum class PermissionName : int32_t {
    SocialNetworks,
    EmailCampaigns,
    FirstPartyEmailLogin,
    BehavioralMarketingAdvertising,
    PushNotifications,
    PromotionalLanguage,
    Chat,
    ClubsTeams,
    ShowIdfaConsent,
    ShowCmp
};
enum class PermissionValue : int32_t { Restricted, Conditional, Permitted };

// What a player may opt out of.
enum class ComplianceOption : int32_t { DataSharing, PrivacyPolicy };
enum class ComplianceStatus : int32_t { OptIn, OptOut };

enum class IdentifierType : int32_t {
    Ostrel,
    BackendId,
    FacebookId,
    FacebookTokenForBusiness,
    AppleIdfv,
    AppleIdfa,
    AndroidId,
    GoogleAdvertisingId,
    AmazonAdvertisingId,
    ICloudKeyChain,
    GooglePlayServices,
    KelvaneId,
    CoppaRestrictedDeviceId,
    ThirdPartyDeviceIdentifier,
    ThirdPartyUserIdentifier,
    SignInWithAppleUserId,
    PlayerId,
    FacebookInstantId
};

}
