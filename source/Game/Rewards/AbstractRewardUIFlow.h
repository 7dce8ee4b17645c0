#pragma once

#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sequences/PopupUIFlow.h"

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// A flow that shows what its sources have granted, if there is anything.
class AbstractRewardUIFlow : public AbstractQueuedPopupUIFlow {
public:
    using RewardConfig = std::shared_ptr<Norvex::UnifiedRewardPopupConfig>;

    // Returns the configuration of the popup that shows the rewards: RewardPopupConfigOverride if that is set,
    // otherwise the flow's own, converted to the DefaultRewardPopupConfigType. May be null.
    virtual RewardConfig RewardPopupConfig();
    Config RewardPopupConfigOverride() const;
    bool HasRewardsToShow();
    // Appends the popup with the rewards, and returns whether there are any.
    virtual bool AddRewardsView();

    static void Describe(TypeDescription<AbstractRewardUIFlow> type);

    // May be null.
    std::shared_ptr<Norvex::RewardSetData> RewardSetData;

protected:
    void CreateQueue() override { AddRewardsView(); }
    // The sources whose rewards are shown. Asked for each time, because events come and go while the flow stays.
    virtual Norvex::IRewardFlowManager::Sources RewardSources() const { return {}; }
    // Removes the rewards that the closed popup has shown. All others stay, to be shown another time.
    void OnPopupClosed(Norvex::PopupClosedEvent &event) override;

    Norvex::ServiceRef<Norvex::IRewardFlowManager> rewardFlowManager;

private:
    Ref<ScriptablePopupConfig<>> rewardPopupConfigOverride;
    RewardConfig popupConfig;
};

}
