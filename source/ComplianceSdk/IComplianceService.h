#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "ComplianceSdk/ComplianceState.h"
#include "Foundation/Value.h"

namespace Kelvane::ComplianceSdk {

using CommonSdk::FuturePtr;

// Knows the player's age class and privacy choices, and what they permit. All of it belongs to the main thread.
//
// An operation that names the player to the backend throws at once where there is no identifier to name him by.
class IComplianceService {
public:
    template <typename... Args>
    using Event = CommonSdk::SharedSignal<IComplianceService, Args...>;

    virtual ~IComplianceService() = default;

    // After every stored change, and after a reset.
    Event<const StatePtr &> OnComplianceStateChanged;
    // The player has made a choice.
    Event<ComplianceOption, ComplianceStatus> OnComplianceStatusSet;
    // The age class has changed.
    Event<const StatePtr &> OnAgeGateSelected;

    virtual StatePtr ComplianceState() = 0;
    // Takes the options over from the backend.
    virtual FuturePtr<StatePtr> RefreshComplianceStatus() = 0;
    // The choice holds at once, but is only stored when the backend has taken it. If it can't be, the former one holds.
    virtual FuturePtr<StatePtr> SetComplianceStatus(ComplianceOption option, ComplianceStatus status) = 0;

    // Whether the player has to be asked. What the platform knows counts first, but never makes him older. If it is
    // silent, the player is asked without it.
    virtual FuturePtr<bool> ShowAgeGate() = 0;
    // His answer, in years; one below 1 is ignored. With it he has read the privacy policy.
    virtual StatePtr SetAge(int32_t age) = 0;

    // An empty one, or the UUID of zeros, removes that of the type.
    virtual void SetIdentifier(IdentifierType type, const std::optional<std::string> &identifier) = 0;
    // Forgets the age class and the options.
    virtual void Reset() = 0;

    virtual FuturePtr<int64_t> GetServerUtcEpochTime() = 0;
    // Fetched once.
    virtual FuturePtr<std::vector<Dictionary>> GetGeolocationRestrictions() = 0;
    // The stored one where the backend gives none.
    virtual FuturePtr<PrivacyPolicyStatus> GetPrivacyPolicyStatus() = 0;
    virtual FuturePtr<PrivacyPolicyStatus> MarkReadPrivacyPolicy() = 0;

protected:
    template <typename... Args>
    static void Raise(const Event<Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
