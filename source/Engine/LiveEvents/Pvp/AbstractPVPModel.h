#pragma once

#include "Engine/LiveEvents/AbstractEventModel.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"

namespace Norvex {

class IPVPEventHolder {
public:
    virtual ~IPVPEventHolder() = default;
    virtual IPVPEvent *PvpEvent() const = 0;
};

// Plays out one competition: a designers' template, copied for each event that names its class. What it tells of the
// event it asks the controller for each time.
class AbstractPVPModel : public AbstractEventModel, public virtual IPVPModel, public IPVPEventHolder {
public:
    void Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) override;

    void GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) override;
    void GrantIntermediateRewards(const std::vector<IntermediateReward> &intermediateRewards) override;
    // All of them, with this model as their source. One that fails is logged: were the others to fail with it, those
    // before it would be granted again and again.
    void GrantReward(const RewardInfo &rewardInfo);

    bool IsActive() const override;
    IPVPEvent *PvpEvent() const override;
    IPVPGroup *PvpGroup() const override;
    // This player in the group, or none.
    virtual IPVPUser *User() const;
    int64_t TimeLeft() const override;

    static void Describe(TypeDescription<AbstractPVPModel> type);

protected:
    IPVPController &pvpController() const { return *controller; }
    PVPModelManager &pvpModelManager() const { return *models; }
    // Within Initialize. Derived classes call their base's.
    virtual void InitializeServices() {}
    // One that the backend is to hear of is granted only once, whatever becomes of the telling.
    void GrantOnce(const FinalReward *finalReward, bool ackReward, bool testing);
    // Once what was granted is on the disk. Else the next start grants it.
    void Acknowledge(bool ackReward, bool testing);

private:
    IPVPController *controller = nullptr;
    PVPModelManager *models = nullptr;
};

}
