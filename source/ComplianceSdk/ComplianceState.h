#pragma once

#include "ComplianceSdk/AgeClass.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <map>
#include <memory>
#include <optional>
#include <string>

namespace Kelvane::ComplianceSdk {

class ComplianceService;

using OptionMap = std::map<ComplianceOption, PermissionValue>;

struct PrivacyPolicyStatus {
    bool operator==(const PrivacyPolicyStatus &) const = default;
    static void Describe(TypeDescription<PrivacyPolicyStatus> type);

    bool PrivacyPolicyAccepted = false;
    std::optional<std::string> AcceptedPrivacyPolicyVersion;
};

// What is known of the player's age and choices, and what follows from it.
class IComplianceState {
public:
    virtual ~IComplianceState() = default;
    virtual ComplianceSdk::AgeClass AgeClass() const = 0;
    virtual ComplianceSdk::AgeClass PreviousAgeClass() const = 0;
    virtual const OptionMap &ComplianceStatus() const = 0;
    virtual const std::optional<std::string> &DeviceId() const = 0;
    virtual PermissionValue Permission(PermissionName name) const = 0;
    // True for a teen or a child.
    virtual bool UnderAge() const = 0;
    // Whether the permission is granted. A player of unknown age has an adult's permissions.
    virtual bool UnderAgePermission(PermissionName name) const = 0;
};
// The object is updated whenever the service changes the state.
using StatePtr = std::shared_ptr<const IComplianceState>;

class IAgeGateAction {
public:
    virtual ~IAgeGateAction() = default;
    virtual AgeAction Action() const = 0;
    virtual AgeClass PendingClassAge() const = 0;
};

// The state as it is kept on the device. Only the service and its persister change it.
struct ComplianceState final : IComplianceState, IAgeGateAction {
    ComplianceSdk::AgeClass AgeClass() const override { return ageClass; }
    ComplianceSdk::AgeClass PreviousAgeClass() const override { return previousAgeClass; }
    const OptionMap &ComplianceStatus() const override { return complianceStatus; }
    const std::optional<std::string> &DeviceId() const override { return deviceId; }
    bool UnderAge() const override { return ageClass == AgeClass::Teen || ageClass == AgeClass::Child; }
    // Without a service nothing is permitted.
    PermissionValue Permission(PermissionName name) const override;
    bool UnderAgePermission(PermissionName name) const override;

    AgeAction Action() const override { return action; }
    ComplianceSdk::AgeClass PendingClassAge() const override { return pendingClassAge; }

    static void Describe(TypeDescription<ComplianceState> type);

    Ref<ComplianceService> service;
    OptionMap complianceStatus;
    ComplianceSdk::AgeClass pendingClassAge = AgeClass::UnknownAge;
    // Where and when the age class was last changed; the time is in milliseconds since the Unix epoch.
    std::optional<std::string> countryCode;
    std::optional<int64_t> timestamp;
    AgeAction action = AgeAction::DoNothing;
    ComplianceSdk::AgeClass ageClass = AgeClass::UnknownAge;
    ComplianceSdk::AgeClass previousAgeClass = AgeClass::UnknownAge;
    std::optional<std::string> deviceId;
    // The device id in the older record that CoppaTransition takes over. It is stored, but not used.
    std::optional<std::string> coppaId;
    PrivacyPolicyStatus privacyPolicyStatus;
};

}
