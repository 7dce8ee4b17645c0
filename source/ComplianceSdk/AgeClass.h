#pragma once

#include <cstdint>

// The words of compliance. All are described: requests and files carry their names.
namespace Kelvane::ComplianceSdk {

// The higher, the younger.
enum class AgeClass : int32_t { UnknownAge, Adult, Teen, Child };

// UpdateAge is only found in what older versions have stored. This API has been deprecated and will be removed in a
// future release.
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
