/*
 * Feeds one list of rewards, which the description exposes as a field, to several widgets: rows, a
 * tooltip, icons that fly out, and a bar with chests. OnStart() binds the rows and sets the bar
 * and chests to fixed starting values. ShowContents() and Claim() are exposed as methods and work
 * on what OnStart() has set up.
 */
#include "Engine/UI/Motion/RewardTweenOrganizer.h"
#include "Foundation/Describe.h"
#include "Game/Rewards/GenericReward.h"
#include "Game/Rewards/RewardContainerTracker.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

// Shows rewards with the kit's widgets, as a popup would, but grants none.
class RewardsDemo final : public Component {
public:
    // The chest is a parameter, so one tooltip can serve several objects, as long as each has a
    // RectTransform.
    void ShowContents(SceneObject &chest) {
        tooltip
            ->UpdateViewData(rewards, chest.GetComponent<RectTransform>(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, 0)
            .Show();
    }
    void Claim() {
        for (const Norvex::RewardModel &reward : rewards) {
            // The reward's key selects the strategy that supplies the icon, so each key in the
            // list needs a strategy.
            const WeakReference icon = FindRewardStrategy(reward.Key)->GetAsset(RewardAssetKeys::ICON);
            flyOut->AddReward(ContentLoader::Current().Load<Sprite>(icon).Get(),
                              RewardFormatter::GetRewardAmount(reward, reward.Key != Store::Currencies::COINS, false));
        }
        // Comes after the loop, so that all rewards have been added before they are spawned.
        flyOut->SpawnRewards(true, true);
        bar->AnimateFill(goal, Delegate(chests.Get(), &RewardContainerTracker::OpenGift));
    }

    static void Describe(TypeDescription<RewardsDemo> type);

private:
    // Shared by OnStart() and Claim(): the bar starts at 3 of 10 and is then filled to 10.
    static constexpr int32_t goal = 10;

    void OnStart() override {
        rows->Bind(rewards);
        bar->SetInitialState(3, goal);
        chests->Setup(std::vector<IContainerTrackerRewardSetData::ContainerData>(3), 1);
    }

    std::vector<Norvex::RewardModel> rewards;
    Ref<GenericRewardTooltip> tooltip;
    Ref<GenericRewardMultiRowLayoutBinder> rows;
    Ref<Norvex::RewardTweenOrganizer> flyOut;
    Ref<ProgressBarWithFillAnimation> bar;
    Ref<RewardContainerTracker> chests;
};

void RewardsDemo::Describe(TypeDescription<RewardsDemo> type) {
    type.Base<Component>()
        .Fields<&RewardsDemo::rewards, &RewardsDemo::tooltip, &RewardsDemo::rows, &RewardsDemo::flyOut,
                &RewardsDemo::bar, &RewardsDemo::chests>()
        .Methods<&RewardsDemo::ShowContents, &RewardsDemo::Claim>();
}

}

DESCRIBED_TYPE(RewardsDemo, "Tarrowby.RewardsDemo")

}
