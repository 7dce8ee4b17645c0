#pragma once

#include "Engine/LiveEvents/AbstractEventModel.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"

namespace Norvex {

class IPVPEventHolder {
public:
    virtual ~IPVPEventHolder() = default;
    virtual IPVPEvent *PvpEvent() const = 0;
};

// The game's side of one competition: a copy of a template by designers. The competition's "className" names the
// template's class. The IPVPController keeps the competition's data.
class AbstractPVPModel : public AbstractEventModel, public virtual IPVPModel, public IPVPEventHolder {
public:
    void Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) override;

    void GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) override;
    void GrantIntermediateRewards(const std::vector<IntermediateReward> &intermediateRewards) override;
    // Grants all of these rewards, with this model as their source. An error with one reward is only logged: if it were
    // thrown, the rewards before it would be granted again later.
    void GrantReward(const RewardInfo &rewardInfo);

    bool IsActive() const override;
    IPVPEvent *PvpEvent() const override;
    IPVPGroup *PvpGroup() const override;
    // Returns this player in the group, or null.
    virtual IPVPUser *User() const;
    int64_t TimeLeft() const override;

    static void Describe(TypeDescription<AbstractPVPModel> type);

protected:
    IPVPController &pvpController() const { return *controller; }
    PVPModelManager &pvpModelManager() const { return *models; }
    // Called by Initialize. Subclasses must call the base class's function.
    virtual void InitializeServices() {}
    // Grants the final reward. With ackReward, this event's reward is never granted twice, even if the backend isn't
    // told of it.
    void GrantOnce(const FinalReward *finalReward, bool ackReward, bool testing);
    // Tells the backend that the reward was granted, once the player's state is on the disk. If saving fails, the next
    // start grants the reward.
    void Acknowledge(bool ackReward, bool testing);

private:
    IPVPController *controller = nullptr;
    PVPModelManager *models = nullptr;
};

}
