/*
 * Passes permission questions on to the service that the state is linked to, and names the fields
 * that make up the described form of the state and of the privacy policy status.
 */
#include "ComplianceSdk/ComplianceState.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Foundation/Describe.h"

namespace Kelvane::ComplianceSdk {

PermissionValue ComplianceState::Permission(PermissionName name) const {
    return service ? service->PlayerPermission(name) : PermissionValue::Restricted;
}

// Gives a plain yes or no where Permission can also give Conditional, which counts as no here.
bool ComplianceState::UnderAgePermission(PermissionName name) const {
    return service && service->PlayerPermitted(name);
}

void PrivacyPolicyStatus::Describe(TypeDescription<PrivacyPolicyStatus> type) {
    type.Field<&PrivacyPolicyStatus::PrivacyPolicyAccepted>("privacyPolicyAccepted")
        .Field<&PrivacyPolicyStatus::AcceptedPrivacyPolicyVersion>("acceptedPrivacyPolicyVersion");
}

// The service is left out on purpose: it is a link to a living object, and the constructor of
// ComplianceService sets it anew.
void ComplianceState::Describe(TypeDescription<ComplianceState> type) {
    type.Field<&ComplianceState::complianceStatus>("ComplianceStatus")
        .Field<&ComplianceState::pendingClassAge>("PendingClassAge")
        .Field<&ComplianceState::countryCode>("CountryCode")
        .Field<&ComplianceState::timestamp>("Timestamp")
        .Field<&ComplianceState::action>("Action")
        .Field<&ComplianceState::ageClass>("AgeClass")
        .Field<&ComplianceState::previousAgeClass>("PreviousAgeClass")
        .Field<&ComplianceState::deviceId>("DeviceId")
        .Field<&ComplianceState::coppaId>("CoppaId")
        .Field<&ComplianceState::privacyPolicyStatus>("PrivacyPolicyStatus");
}

}
