#pragma once

#include "CommonSdk/Executor/Future.h"

#include <string>

namespace Tarrowby {

struct PrivacyPolicyStatus {
    bool PrivacyPolicyAccepted = false;
    std::string AcceptedPrivacyPolicyVersion;
};

// What the backend knows of the player's consent. Its answers come on the main thread.
class IComplianceService {
public:
    using StatusFuture = std::shared_ptr<Kelvane::CommonSdk::IFuture<PrivacyPolicyStatus>>;

    virtual ~IComplianceService() = default;

    // As far as it knows by now.
    virtual bool IsUnderAge() const = 0;
    virtual StatusFuture GetPrivacyPolicyStatus() = 0;
    // The player has accepted the present policy.
    virtual StatusFuture MarkReadPrivacyPolicy() = 0;
};

}
