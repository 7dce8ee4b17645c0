#include "ComplianceSdk/AgeClass.h"

#include "Foundation/Describe.h"

namespace Kelvane::ComplianceSdk {

DESCRIBED_ENUM(AgeClass, "Kelvane.ComplianceSdk.AgeClass", {"UnknownAge", AgeClass::UnknownAge},
               {"Adult", AgeClass::Adult}, {"Teen", AgeClass::Teen}, {"Child", AgeClass::Child})
DESCRIBED_ENUM(AgeAction, "Kelvane.ComplianceSdk.AgeAction", {"DoNothing", AgeAction::DoNothing},
               {"ShowAgeGate", AgeAction::ShowAgeGate}, {"UpdateAge", AgeAction::UpdateAge})
DESCRIBED_ENUM(PermissionName, "Kelvane.ComplianceSdk.PermissionName",
               {"SocialNetworks", PermissionName::SocialNetworks}, {"EmailCampaigns", PermissionName::EmailCampaigns},
               {"FirstPartyEmailLogin", PermissionName::FirstPartyEmailLogin},
               {"BehavioralMarketingAdvertising", PermissionName::BehavioralMarketingAdvertising},
               {"PushNotifications", PermissionName::PushNotifications},
               {"PromotionalLanguage", PermissionName::PromotionalLanguage}, {"Chat", PermissionName::Chat},
               {"ClubsTeams", PermissionName::ClubsTeams}, {"ShowIdfaConsent", PermissionName::ShowIdfaConsent},
               {"ShowCmp", PermissionName::ShowCmp})
DESCRIBED_ENUM(PermissionValue, "Kelvane.ComplianceSdk.PermissionValue", {"Restricted", PermissionValue::Restricted},
               {"Conditional", PermissionValue::Conditional}, {"Permitted", PermissionValue::Permitted})
DESCRIBED_ENUM(ComplianceOption, "Kelvane.ComplianceSdk.ComplianceOption",
               {"DataSharing", ComplianceOption::DataSharing}, {"PrivacyPolicy", ComplianceOption::PrivacyPolicy})
DESCRIBED_ENUM(ComplianceStatus, "Kelvane.ComplianceSdk.ComplianceStatus", {"OptIn", ComplianceStatus::OptIn},
               {"OptOut", ComplianceStatus::OptOut})
DESCRIBED_ENUM(IdentifierType, "Kelvane.ComplianceSdk.IdentifierType", {"Ostrel", IdentifierType::Ostrel},
               {"BackendId", IdentifierType::BackendId}, {"FacebookId", IdentifierType::FacebookId},
               {"FacebookTokenForBusiness", IdentifierType::FacebookTokenForBusiness},
               {"AppleIdfv", IdentifierType::AppleIdfv}, {"AppleIdfa", IdentifierType::AppleIdfa},
               {"AndroidId", IdentifierType::AndroidId}, {"GoogleAdvertisingId", IdentifierType::GoogleAdvertisingId},
               {"AmazonAdvertisingId", IdentifierType::AmazonAdvertisingId},
               {"ICloudKeyChain", IdentifierType::ICloudKeyChain},
               {"GooglePlayServices", IdentifierType::GooglePlayServices}, {"KelvaneId", IdentifierType::KelvaneId},
               {"CoppaRestrictedDeviceId", IdentifierType::CoppaRestrictedDeviceId},
               {"ThirdPartyDeviceIdentifier", IdentifierType::ThirdPartyDeviceIdentifier},
               {"ThirdPartyUserIdentifier", IdentifierType::ThirdPartyUserIdentifier},
               {"SignInWithAppleUserId", IdentifierType::SignInWithAppleUserId}, {"PlayerId", IdentifierType::PlayerId},
               {"FacebookInstantId", IdentifierType::FacebookInstantId})

}
