#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Tarrowby {

// Why the store is opened, and what follows when it has closed. The popups of one visit to the store share it.
class IStoreContext : public Norvex::IContext {
public:
    using Reward = std::shared_ptr<Norvex::RewardModel>;

    // Which store, such as "main_store".
    virtual std::string Store() const = 0;
    // What brought the player to the store, such as "LIVES" or the name of a booster.
    virtual std::string EntryPoint() const = 0;
    virtual void SetEntryPoint(const std::string &value) = 0;
    virtual std::string InsufficientFundsTargetName() const = 0;
    virtual void SetInsufficientFundsTargetName(const std::string &value) = 0;
    // Whether no further popup of this visit is to be shown.
    virtual bool CancelStoreFlow() const = 0;
    virtual void SetCancelStoreFlow(bool value) = 0;
    // The section to show, or empty. If there is one, nothing is hidden behind the "more" button.
    virtual std::string TargetSectionToShow() const = 0;
    virtual void SetTargetSectionToShow(const std::string &value) = 0;
    // What the player is short of, or null. Setting it resets TargetRewardBought.
    virtual Reward TargetReward() const = 0;
    virtual void SetTargetReward(Reward value) = 0;
    virtual bool TargetRewardBought() const = 0;
    virtual void SetTargetRewardBought(bool value) = 0;
    // Callbacks that run in order when the visit is over.
    virtual std::vector<Action> &ContextCompleteActions() = 0;
    virtual bool ShowMoreButton() const = 0;
    virtual void SetShowMoreButton(bool value) = 0;
};

}
