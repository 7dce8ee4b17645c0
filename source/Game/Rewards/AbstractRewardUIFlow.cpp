/*
 * Queues one popup for the rewards of the flow's sources and removes those rewards once it closes.
 * AddRewardsView gets the configuration, fills it and enqueues it; OnPopupClosed recognises it by
 * its pointer. RewardPopupConfig must therefore return the same object at both times.
 */
#include "Game/Rewards/AbstractRewardUIFlow.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

AbstractPopupUIFlow::Config AbstractRewardUIFlow::RewardPopupConfigOverride() const {
    return rewardPopupConfigOverride ? rewardPopupConfigOverride->Config() : nullptr;
}

AbstractRewardUIFlow::RewardConfig AbstractRewardUIFlow::RewardPopupConfig() {
    // An override of another type makes the cast give null, and then HasRewardsToShow is false.
    if (rewardPopupConfigOverride)
        return std::dynamic_pointer_cast<UnifiedRewardPopupConfig>(RewardPopupConfigOverride());
    if (!rewardFlowManager ||
        (popupConfig && &Type::OfObject(*popupConfig) == &rewardFlowManager->DefaultRewardPopupConfigType()))
        return popupConfig;
    // The converted configuration replaces the designed one, so later calls find the right type
    // and return this object. Without a designed one, the new default is used as it comes.
    const RewardConfig designed = std::exchange(popupConfig, rewardFlowManager->NewDefaultRewardPopupConfig());
    if (designed)
        popupConfig->CopyFrom(*designed);
    return popupConfig;
}

bool AbstractRewardUIFlow::HasRewardsToShow() {
    return rewardFlowManager && RewardPopupConfig() && rewardFlowManager->HasRewards(RewardSources());
}

bool AbstractRewardUIFlow::AddRewardsView() {
    if (!HasRewardsToShow())
        return false;
    const RewardConfig config = RewardPopupConfig();
    const IRewardFlowManager::Sources sources = RewardSources();
    rewardFlowManager->SetPopupRewards(*config, sources);
    rewardFlowManager->SetPopupRewardSetData(*config, sources, RewardSetData);
    Enqueue(config);
    return true;
}

void AbstractRewardUIFlow::OnPopupClosed(PopupClosedEvent &event) {
    // Popups of other flows close too, and their rewards must not be touched here.
    if (const RewardConfig config = RewardPopupConfig(); config && config == event.PopupConfig)
        rewardFlowManager->RemoveRewards(*config);
    AbstractQueuedPopupUIFlow::OnPopupClosed(event);
}

void AbstractRewardUIFlow::Describe(TypeDescription<AbstractRewardUIFlow> type) {
    type.Base<AbstractQueuedPopupUIFlow>()
        .Fields<&AbstractRewardUIFlow::rewardPopupConfigOverride, &AbstractRewardUIFlow::popupConfig>();
}
DESCRIBED_TYPE(AbstractRewardUIFlow, "Tarrowby.AbstractRewardUIFlow")

}
