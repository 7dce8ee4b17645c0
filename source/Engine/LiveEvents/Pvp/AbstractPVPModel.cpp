/*
 * Connects a competition's model to the controller that keeps its data, and pays its rewards.
 * Event, group and user are looked up by id at each call rather than stored, because the backend's
 * next answer invalidates the pointers. A final reward is first granted and recorded, then saved,
 * and only then acknowledged.
 */
#include "Engine/LiveEvents/Pvp/AbstractPVPModel.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"

namespace Norvex {

void AbstractPVPModel::Initialize(const std::string &id, IPVPController &pvpController,
                                  PVPModelManager &pvpModelManager) {
    SetId(id);
    controller = &pvpController;
    models = &pvpModelManager;
    // Comes last, so that overrides can already use the id, the controller and the model manager.
    InitializeServices();
}

// Null until Initialize has set the controller, so IsActive is then false and TimeLeft 0.
IPVPEvent *AbstractPVPModel::PvpEvent() const { return controller ? controller->GetEvent(Id()) : nullptr; }
IPVPGroup *AbstractPVPModel::PvpGroup() const { return controller ? controller->GetGroup(Id()) : nullptr; }

IPVPUser *AbstractPVPModel::User() const {
    const IPVPGroup *group = PvpGroup();
    return group ? group->User() : nullptr;
}

bool AbstractPVPModel::IsActive() const {
    const IPVPEvent *event = PvpEvent();
    return event && event->IsActive();
}

int64_t AbstractPVPModel::TimeLeft() const {
    const IPVPEvent *event = PvpEvent();
    return event ? MillisecondsLeft(event->EndTime()) : 0;
}

void AbstractPVPModel::GrantReward(const RewardInfo &rewardInfo) {
    const auto &rewards = rewardInfo.Rewards();
    ServiceRef<IRewardService>()->ApplyAll(RewardModels(rewards.begin(), rewards.end()), RewardSource());
}

void AbstractPVPModel::GrantOnce(const FinalReward *finalReward, bool ackReward, bool testing) {
    // Only a grant that is acknowledged and isn't a test counts for good. Others are paid under an
    // id such as "race/test", apart from the real one, and leave no mark in GrantedFinalRewards.
    const bool isForGood = ackReward && !testing;
    if (isForGood && GrantedFinalRewards::Has(Id()))
        return;
    if (finalReward)
        PaidOnce::Pay(PaidOnce::RACE, isForGood ? Id() : Id() + "/test", [&] { GrantReward(*finalReward); });
    // Runs after the payment, and also when there was no reward to pay.
    if (isForGood)
        GrantedFinalRewards::Add(Id());
}

void AbstractPVPModel::Acknowledge(bool ackReward, bool testing) {
    // The checks come first, so a test or an unacknowledged grant doesn't trigger a save here.
    if (ackReward && !testing && WritePlayerState())
        pvpController().AckFinalReward(Id());
}

void AbstractPVPModel::GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) {
    // Returns early if the reward was granted before, yet the acknowledgement below is still sent,
    // which makes up for one that failed earlier.
    GrantOnce(finalReward, ackReward, testing);
    Acknowledge(ackReward, testing);
}

void AbstractPVPModel::GrantIntermediateRewards(const std::vector<IntermediateReward> &intermediateRewards) {
    // The server gives these rewards to this device only, so the id needn't be the same on others, just unique.
    PaidOnce::Pay(PaidOnce::RACE, Format("{0}/{1}", Id(), DateTimeUtil::GetUnixTimeInMilliseconds()), [&] {
        // The whole list is one payment under one id, not one payment per reward.
        for (const IntermediateReward &reward : intermediateRewards)
            GrantReward(reward);
    });
}

void AbstractPVPModel::Describe(TypeDescription<AbstractPVPModel> type) { type.Base<AbstractEventModel>(); }

}
