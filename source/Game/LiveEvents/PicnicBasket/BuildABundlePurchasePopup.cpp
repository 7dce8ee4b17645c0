/*
 * Fills a fixed row of reward views from the configuration when the popup is set up, and starts a
 * timer that closes it. The timer runs on the async service, outside the popup, so Setup and
 * OnDestroyed both have to stop it.
 */
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/PicnicBasket/BuildABundlePopupConfigs.h"
#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Shows what was in the bundle, and closes by itself.
class BuildABundlePurchasePopup final : public BasePopup<BuildABundlePurchasePopupConfig> {
public:
    static void Describe(TypeDescription<BuildABundlePurchasePopup> type);

protected:
    bool Setup() override;
    void OnDestroyed() override;

private:
    Routine CloseSoon();

    float timeUntilPopupClose = 2.5f;
    std::vector<Ref<RewardItem>> rewardItems;

    Routine closing;
};

bool BuildABundlePurchasePopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    const RewardModels &rewards = Config().Rewards;
    // Views without a reward are hidden: with 4 views and 3 rewards, the last goes dark. Rewards
    // beyond the number of views aren't shown.
    for (size_t i = 0; i < rewardItems.size(); ++i) {
        rewardItems[i]->Host()->SetActive(i < rewards.size());
        if (i >= rewards.size())
            continue;
        rewardItems[i]->SetupAndAutoDetectRewardType(rewards[i]);
        rewardItems[i]->UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    }
    closing.Stop();
    // The popup is still inactive, so it can't run the routine itself.
    closing = Services::Async()->StartRoutine(CloseSoon());
    return true;
}

Routine BuildABundlePurchasePopup::CloseSoon() {
    co_await WaitForSeconds(timeUntilPopupClose);
    // Sent before the test below, so badges are told even if the popup was closed early.
    Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
    // The player may already have closed the popup.
    if (IsOpen())
        Close();
    co_await NextFrame();
}

// The routine uses this object's members, so it must end before the object does.
void BuildABundlePurchasePopup::OnDestroyed() {
    closing.Stop();
    BasePopup::OnDestroyed();
}

void BuildABundlePurchasePopup::Describe(TypeDescription<BuildABundlePurchasePopup> type) {
    using Self = BuildABundlePurchasePopup;
    type.Base<BasePopup<BuildABundlePurchasePopupConfig>>().Fields<&Self::timeUntilPopupClose, &Self::rewardItems>();
}
DESCRIBED_TYPE(BuildABundlePurchasePopup, "Tarrowby.BuildABundlePurchasePopup")

}
