#pragma once

#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sequences/PopupUIFlow.h"

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// A flow that shows what its sources have granted, if there is anything.
class AbstractRewardUIFlow : public AbstractQueuedPopupUIFlow {
public:
    using RewardConfig = std::shared_ptr<Norvex::UnifiedRewardPopupConfig>;

    // The designer's, if there is one; else one of the class that the game shows rewards with. May be none.
    virtual RewardConfig RewardPopupConfig();
    Config RewardPopupConfigOverride() const;
    bool HasRewardsToShow();
    // Whether there was anything to append.
    virtual bool AddRewardsView();

    static void Describe(TypeDescription<AbstractRewardUIFlow> type);

    // May be none.
    std::shared_ptr<Norvex::RewardSetData> RewardSetData;

protected:
    void CreateQueue() override { AddRewardsView(); }
    // Those that there are now: events come and go while the flow stays.
    virtual Norvex::IRewardFlowManager::Sources RewardSources() const { return {}; }
    // What was skipped stays, to be shown another time.
    void OnPopupClosed(Norvex::PopupClosedEvent &event) override;

    Norvex::ServiceRef<Norvex::IRewardFlowManager> rewardFlowManager;

private:
    Ref<ScriptablePopupConfig<>> rewardPopupConfigOverride;
    RewardConfig popupConfig;
};

}
