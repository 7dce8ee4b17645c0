#pragma once

#include "Game/Configuration/SmallFeatureConfig.h"

namespace Tarrowby {

// Compares the running app with the versions that the live configuration names for its store, and knows the rewards
// for installing a new one.
class IIncentivizedUpdateService {
public:
    using StoreVersion = SmallFeatureConfig::IncentivizedUpdate::Version;

    virtual ~IIncentivizedUpdateService() = default;
    // The required and the optional version for this store; empty if the configuration names none.
    virtual std::optional<StoreVersion> Version() const = 0;
    // Whether the player can't go on without an update.
    virtual bool IsRequired() const = 0;
    virtual bool IsOptional() const = 0;
    // Whether the app was updated and this earns a reward. Stays true for this run once the reward is granted.
    virtual bool IsUpdated() const = 0;
    // The address of the app's page in its store; may be empty.
    virtual std::string UpdateUrl() const = 0;
    virtual Norvex::RewardModels Rewards() const = 0;
    // Grants all rewards, with this service as their source, if IsUpdated. Later calls grant nothing, even if rewards
    // have been configured meanwhile.
    virtual void GrantRewards() = 0;

    virtual void ShowPopup() = 0;
    virtual bool IsShowing() const = 0;
};

}
