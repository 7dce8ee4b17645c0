#pragma once

#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sequences/PopupUIFlow.h"

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// A flow that shows what its sources have granted, if there is anything.
class AbstractRewardUIFlow : public AbstractQueuedPopupUIFlow {
public:
    using RewardConfig = std::shared_ptr<Norvex::UnifiedRewardPopupConfig>;

    // The designer's configuration if there is one, otherwise one of the game's default class. May be null.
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
    // Rewards that were skipped stay, to be shown another time.
    void OnPopupClosed(Norvex::PopupClosedEvent &event) override;

    Norvex::ServiceRef<Norvex::IRewardFlowManager> rewardFlowManager;

private:
    Ref<ScriptablePopupConfig<>> rewardPopupConfigOverride;
    RewardConfig popupConfig;
};

}
