/*
 * Answers questions about the player's age through static helpers, which look up the gate at each
 * call and return false when none is bound.
 */
#pragma once

#include "ComplianceSdk/AgeClass.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using AgePermission = Kelvane::ComplianceSdk::PermissionName;

// What the player's age allows.
class IAgeGateService {
public:
    virtual ~IAgeGateService() = default;
    virtual bool UnderAge() const = 0;
    virtual bool UnderAgePermission(AgePermission permission) const = 0;

    // Not the opposite of IsKnownToBeOfAge: without a gate both return false, so negating one
    // doesn't give the other.
    static bool IsKnownToBeUnderAge() {
        const Norvex::ServiceRef<IAgeGateService> gate;
        return gate && gate->UnderAge();
    }
    // False if the game has no age gate.
    static bool IsKnownToBeOfAge() {
        const Norvex::ServiceRef<IAgeGateService> gate;
        return gate && !gate->UnderAge();
    }
    static bool IsGranted(AgePermission permission) {
        const Norvex::ServiceRef<IAgeGateService> gate;
        return gate && gate->UnderAgePermission(permission);
    }
};

}
