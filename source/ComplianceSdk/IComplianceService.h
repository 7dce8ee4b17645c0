#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "ComplianceSdk/ComplianceState.h"
#include "Foundation/Value.h"

namespace Kelvane::ComplianceSdk {

using CommonSdk::FuturePtr;

// The player's age class and privacy choices, and what they permit. For the main thread only.
//
// Operations that name the player to the backend throw at once if he has no identifier.
class IComplianceService {
public:
    template <typename... Args>
    using Event = CommonSdk::SharedSignal<IComplianceService, Args...>;

    virtual ~IComplianceService() = default;

    // Raised after every stored change, and after a reset.
    Event<const StatePtr &> OnComplianceStateChanged;
    // Raised when the player has made a choice.
    Event<ComplianceOption, ComplianceStatus> OnComplianceStatusSet;
    // Raised when the age class has changed, and after every SetAge.
    Event<const StatePtr &> OnAgeGateSelected;

    virtual StatePtr ComplianceState() = 0;
    // Fetches the player's privacy choices from the backend.
    virtual FuturePtr<StatePtr> RefreshComplianceStatus() = 0;
    // The choice applies at once, but is only stored when the backend has accepted it. If that fails, the former choice
    // applies again.
    virtual FuturePtr<StatePtr> SetComplianceStatus(ComplianceOption option, ComplianceStatus status) = 0;

    // Whether the player must be asked for his age. First asks the platform for his age class, and stores it unless the
    // known one is younger. If no answer comes in time, goes on without it.
    virtual FuturePtr<bool> ShowAgeGate() = 0;
    // Sets the player's age in years; an age below 1 is ignored. Also marks the privacy policy as read.
    virtual StatePtr SetAge(int32_t age) = 0;

    // An empty identifier, or the UUID of zeros, removes the identifier of this type.
    virtual void SetIdentifier(IdentifierType type, const std::optional<std::string> &identifier) = 0;
    // Forgets the age class and the options.
    virtual void Reset() = 0;

    virtual FuturePtr<int64_t> GetServerUtcEpochTime() = 0;
    // The restrictions are fetched only once.
    virtual FuturePtr<std::vector<Dictionary>> GetGeolocationRestrictions() = 0;
    // Returns the stored status if the backend gives none.
    virtual FuturePtr<PrivacyPolicyStatus> GetPrivacyPolicyStatus() = 0;
    virtual FuturePtr<PrivacyPolicyStatus> MarkReadPrivacyPolicy() = 0;

protected:
    template <typename... Args>
    static void Raise(const Event<Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
