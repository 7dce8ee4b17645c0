#include "Engine/Services/Services.h"
#include "Engine/UI/Motion/RewardTweenOrganizer.h"
#include "Foundation/Describe.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/GenericReward.h"
#include "Game/Rewards/ITimedReward.h"
#include "Game/Rewards/RewardContainerTracker.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

struct SampleStrategy : Norvex::IRewardStrategy {
    WeakReference GetAsset(std::string_view) const override { return icon; }
    Norvex::RewardModel Generate(int32_t count, bool) override { return {key, count}; }

    std::string key;
    WeakReference icon;
};

struct TimedSampleStrategy final : SampleStrategy, ITimedReward {
    int32_t MinLevel() const override { return 0; }
};

// Owns the pieces of the kit that show rewards, as a popup would. It is its own reward service, which grants nothing.
class RewardsDemo final : public Component, public Norvex::IRewardService {
public:
    Norvex::IRewardStrategy *GetReward(const std::string &key, bool, const std::string &) override {
        return strategies.contains(key) ? strategies[key].get() : nullptr;
    }
    void Apply(const Norvex::RewardModel &, Norvex::IRewardSource &, int32_t) override {}

    void ShowContents(SceneObject &chest) {
        tooltip
            ->UpdateViewData(rewards, chest.GetComponent<RectTransform>(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, 0)
            .Show();
    }
    void Claim() {
        for (const Norvex::RewardModel &reward : rewards)
            flyOut->AddReward(ContentLoader::Current().Load<Sprite>(icons[reward.Key]).Get(),
                              RewardFormatter::GetRewardAmount(reward, reward.Key != COINS_REWARD_KEY, false));
        flyOut->SpawnRewards(true, true);
        bar->AnimateFill(goal, Delegate(chests.Get(), &RewardContainerTracker::OpenGift));
    }

    static void Describe(TypeDescription<RewardsDemo> type);

private:
    static constexpr int32_t goal = 10;

    void OnStart() override {
        for (const auto &[key, icon] : icons) {
            strategies[key] = Boosters::IsUnlimitedRewardBooster(key) ? std::make_unique<TimedSampleStrategy>()
                                                                      : std::make_unique<SampleStrategy>();
            strategies[key]->key = key;
            strategies[key]->icon = icon;
        }
        Norvex::Services::Container().BindInstance<Norvex::IRewardService>(this);
        rows->Bind(rewards);
        bar->SetInitialState(3, goal);
        chests->Setup(std::vector<IContainerTrackerRewardSetData::ContainerData>(3), 1);
    }

    std::map<std::string, WeakReference> icons;
    std::vector<Norvex::RewardModel> rewards;
    Ref<GenericRewardTooltip> tooltip;
    Ref<GenericRewardMultiRowLayoutBinder> rows;
    Ref<Norvex::RewardTweenOrganizer> flyOut;
    Ref<ProgressBarWithFillAnimation> bar;
    Ref<RewardContainerTracker> chests;

    std::map<std::string, std::unique_ptr<SampleStrategy>> strategies;
};

void RewardsDemo::Describe(TypeDescription<RewardsDemo> type) {
    type.Base<Component>()
        .Interface<Norvex::IRewardService>()
        .Field<&RewardsDemo::icons>("icons")
        .Field<&RewardsDemo::rewards>("rewards")
        .Field<&RewardsDemo::tooltip>("tooltip")
        .Field<&RewardsDemo::rows>("rows")
        .Field<&RewardsDemo::flyOut>("flyOut")
        .Field<&RewardsDemo::bar>("bar")
        .Field<&RewardsDemo::chests>("chests")
        .Method<&RewardsDemo::ShowContents>("ShowContents")
        .Method<&RewardsDemo::Claim>("Claim");
}

}

DESCRIBED_TYPE(RewardsDemo, "Tarrowby.RewardsDemo")

}
