/*
 * Drives widgets with values from the scene, in three sections that don't depend on each other.
 * The first copies an object per reward and gives its motion groups their destinations. The second
 * fills a carousel and writes its indexes to a label. The third keeps the data which the bar last
 * displayed and derives the collecting animations from it, so a setup method must run before a
 * collecting one. Most of the actions are exposed as methods, so that they can be triggered by
 * name.
 */
#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Game/LiveEvents/Collection/CollectionV2EventIslandProgressBarView.h"
#include "Game/UI/Carousel/CarouselScrollers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

#include "Engine/UI/Motion/MotionController.h"

// Components that try out single parts of the screen with made-up values: rewards that fly out, a carousel, and the bar
// of a collection.
namespace Tarrowby {

// --- Rewards that fly out ---

class RewardSpawnTest final : public Component {
public:
    // One row of the table `destinations`. It needs an entry for each reward of its spawn.
    struct Destinations {
        std::vector<Ref<Transform>> destination;

        static void Describe(TypeDescription<Destinations> type) { type.Fields<&Destinations::destination>(); }
    };

    // The upper bound is exclusive, so 1 to 4 rewards are spawned, and `destinations` needs four
    // rows.
    void SpawnRandomRewards() { SpawnRewards(SharedRandom().NextInt(1, 5)); }
    void SpawnRewards(int32_t rewardCount);

    static void Describe(TypeDescription<RewardSpawnTest> type) {
        using Self = RewardSpawnTest;
        type.Base<Component>()
            .Fields<&Self::rewardObject, &Self::rewards, &Self::destinations, &Self::destination>()
            .Methods<&Self::SpawnRandomRewards, &Self::SpawnRewards>();
    }

private:
    Ref<SceneObject> rewardObject;
    // The pictures from which one is chosen at random. The last one is never chosen, unless it is the only one.
    std::vector<Ref<Sprite>> rewards;
    // Where each reward stops on its way to `destination`: the first entry is for a single reward, the second for two
    // at once, and so on.
    std::vector<Destinations> destinations;
    Ref<Transform> destination;
};
DESCRIBED_TYPE(RewardSpawnTest, "Tarrowby.RewardSpawnTest")
DESCRIBED_TYPE(RewardSpawnTest::Destinations, "Tarrowby.RewardSpawnTest.Destinations")

void RewardSpawnTest::SpawnRewards(int32_t rewardCount) {
    // A count of zero or less spawns nothing.
    for (int32_t i = 0; i < rewardCount; ++i) {
        // The copies become siblings of this object, not its children.
        SceneObject &copy = *Instantiate(rewardObject, GetTransform()->Parent());
        // With four pictures the range is 0 to 2. With one, max() lifts the bound from 0 to 1, so
        // that 0 is drawn. An empty list also draws 0, and at() then throws.
        const int32_t drawn = SharedRandom().NextInt(0, std::max(1, int32_t(rewards.size()) - 1));
        copy.GetComponentInChildren<Image>(true)->SetSprite(rewards.at(size_t(drawn)).Get());
        // Each copy shows the size of the whole spawn, not its own number.
        copy.GetComponentInChildren<Label>(true)->SetText(ToText(rewardCount));
        std::vector<Norvex::MotionGroup> &groups = copy.GetComponent<Norvex::MotionController>()->motionGroups;
        // Of three rewards, the second one (i = 1) takes entry 1 of row 2. The copy needs at least
        // two motion groups: the first leads to this stop, the second to the place shared by all.
        // A missing row, entry or group makes at() throw.
        groups.at(0).groupDestination = destinations.at(size_t(rewardCount - 1)).destination.at(size_t(i));
        groups.at(1).groupDestination = destination;
        // Runs after both assignments, so that the groups are updated with their new destinations.
        std::ranges::for_each(groups, Norvex::MotionController::UpdateDestination);
    }
}

// --- A carousel ---

class CarouselTestItemBehaviour final : public Component {
public:
    void SetIndex(int32_t index) { GetComponentInChildren<Label>(true)->SetText(ToText(index)); }

    static void Describe(TypeDescription<CarouselTestItemBehaviour> type) { type.Base<Component>(); }
};
DESCRIBED_TYPE(CarouselTestItemBehaviour, "Tarrowby.CarouselTestItemBehaviour")

class CarouselTestSceneBehaviour final : public Component {
public:
    static void Describe(TypeDescription<CarouselTestSceneBehaviour> type) {
        using Self = CarouselTestSceneBehaviour;
        type.Base<Component>().Fields<&Self::m_CarouselStartItem, &Self::m_StartItemCount, &Self::m_Carousel>();
    }

private:
    void OnStart() override {
        // With the default of 5, the items are labelled 0 to 4. Zero or less adds none.
        for (int32_t i = 0; i < m_StartItemCount; ++i) {
            SceneObject &item = *Instantiate(m_CarouselStartItem, GetTransform());
            // The label is set before the carousel receives the item.
            item.GetComponent<CarouselTestItemBehaviour>()->SetIndex(i);
            m_Carousel->AddItem(item, true);
        }
    }

    Ref<SceneObject> m_CarouselStartItem;
    int32_t m_StartItemCount = 5;
    Ref<Carousel> m_Carousel;
};
DESCRIBED_TYPE(CarouselTestSceneBehaviour, "Tarrowby.CarouselTestSceneBehaviour")

// Shows the index of the nearest page in grey, and that of the page on which the carousel has come to rest in white.
class CarouselIndexDebugScroller final : public CarouselScrollerBase {
public:
    static void Describe(TypeDescription<CarouselIndexDebugScroller> type) {
        type.Base<CarouselScrollerBase>().Fields<&CarouselIndexDebugScroller::m_ItemIndexDebugTextComponent>();
    }

protected:
    void HandleCarouselScrollValueChanged(float) override {
        // The scroll value itself isn't needed, since the carousel is asked for the index.
        Show(Carousel()->PreviewedItemIndex(), Color(0.5f, 0.5f, 0.5f));
    }
    void HandleCarouselFocusedItemIndexChanged(int index) override { Show(index, Color(1, 1, 1)); }

private:
    // Both handlers write to the same label, so it shows whichever event came last.
    void Show(int index, const Color &color) const {
        m_ItemIndexDebugTextComponent->SetText(ToText(index));
        m_ItemIndexDebugTextComponent->SetColor(color);
    }

    Ref<Label> m_ItemIndexDebugTextComponent;
};
DESCRIBED_TYPE(CarouselIndexDebugScroller, "Tarrowby.CarouselIndexDebugScroller")

// --- The bar of a collection ---

// Says that there are always a little under 28 hours left.
struct FakeTimeLeftProvider final : ITimeLeftProvider {
    // In milliseconds: 100,000 seconds, or about 27.8 hours. The value is constant, so a countdown
    // that asks for it doesn't advance.
    int64_t TimeLeft() const override { return 100'000'000; }
};

// Tests the bar's animations: CollectOnly() after SetupProgressBar(), and CollectWithRewards() after
// SetupProgressBarForRewards().
class DebugIslandProgressBarViewAnimations final : public Component {
public:
    using View = CollectionV2EventIslandProgressBarView;
    using BarData = CollectionV2EventProgressBarView::ViewData;
    struct RewardData {
        RewardHolderView::RewardType type = RewardHolderView::RewardType::Common;
        Ref<Sprite> sprite;
        // Shown only among the collected rewards. The bar's own data has "x" in its place.
        int32_t amount = 0;

        static void Describe(TypeDescription<RewardData> type) {
            type.Fields<&RewardData::type, &RewardData::sprite, &RewardData::amount>();
        }
    };

    void SetupProgressBar() {
        Setup(BuildFakeProgressBarData(singleReward, currentScore, targetScore, targetObjectSprite, rewardItemDataList),
              collectedAmount);
    }
    void SetupProgressBarForRewards() {
        // Score and target are the same value, so that the collected amount exactly completes the
        // tier.
        Setup(BuildFakeProgressBarData(singleReward, reward_targetScore, reward_targetScore,
                                       reward_targetObjectSpritePreReward, rewardItemDataList),
              reward_collectedAmount);
    }
    void CollectOnly();
    void CollectWithRewards();
    BarData BuildFakeProgressBarData(bool forceSingleReward, int32_t score, int32_t target, const Ref<Sprite> &piece,
                                     const std::vector<RewardData> &rewardList) const;

    static void Describe(TypeDescription<DebugIslandProgressBarViewAnimations> type);

private:
    void OnStart() override {
        // The view is bound before it is given anything to display.
        view->Bind();
        SetupProgressBar();
    }
    // Shows the bar as it was before `collected` was added.
    void Setup(const BarData &data, int32_t collected);
    // Reads the stored data without a check, so a setup must have run. The collecting methods
    // return early if none has.
    View::CollectedTierViewData Collected(int32_t from, int32_t to, int32_t target) const {
        return {targetObjectSprite, lastCollectionV2EventProgressBarViewData->MainReward, from, to, target};
    }
    void CollectOverflow();
    Routine DelayedAction(float delayInSeconds, Action action);
    void Log(std::string_view what) const { Console::Log("[DebugAnim] " + std::string(what)); }

    bool singleReward = false;
    Ref<Sprite> multipleRewardSprite;

    int32_t collectedAmount = 40;
    int32_t currentScore = 70;
    int32_t targetScore = 100;
    Ref<Sprite> targetObjectSprite;

    // Values for a progress that completes a tier and goes on in the next one.
    int32_t reward_collectedAmount = 70;
    // Should be no less than reward_collectedAmount, or the first step would start below zero.
    int32_t reward_targetScore = 100;
    int32_t reward_nextTargetScore = 150;
    int32_t reward_overflowScoreAmount = 50;
    float rewardCollectionFakeDelayInSeconds = 0;
    std::vector<RewardData> rewardItemDataList;
    std::vector<RewardData> nextRewardItemDataList;
    Ref<Sprite> reward_targetObjectSpritePreReward;
    Ref<Sprite> reward_nextTargetObjectSprite;

    Ref<View> view;
    // What Setup() displayed last, with the score before the collection. Empty until the first
    // setup.
    std::optional<BarData> lastCollectionV2EventProgressBarViewData;
    // Kept as a member so that a waiting step can be stopped when a newer one replaces it.
    Routine delayedStep;
};
DESCRIBED_TYPE(DebugIslandProgressBarViewAnimations, "Tarrowby.DebugIslandProgressBarViewAnimations")
DESCRIBED_TYPE(DebugIslandProgressBarViewAnimations::RewardData,
               "Tarrowby.DebugIslandProgressBarViewAnimations.RewardData")

DebugIslandProgressBarViewAnimations::BarData
DebugIslandProgressBarViewAnimations::BuildFakeProgressBarData(bool forceSingleReward, int32_t score, int32_t target,
                                                               const Ref<Sprite> &piece,
                                                               const std::vector<RewardData> &rewardList) const {
    BarData data{.CurrentScore = score, .TargetScore = target, .TargetObjectSprite = piece};
    // Fills the list of ids and the map together, so that each listed id has its data. The list
    // must come first, because the map's key takes the id by move.
    const auto add = [&data](std::string id, const RewardData &reward) {
        data.ItemIdsInOrder.push_back(id);
        data.RewardDataByItemId[std::move(id)] = {reward.type, reward.sprite, "x"};
    };
    // A forced single reward uses only the first entry of the list, under an id of its own.
    if (forceSingleReward)
        add("reward_unique", rewardList.at(0));
    else
        for (size_t i = 0; i < rewardList.size(); ++i)
            add(Format("reward_{0}", i), rewardList[i]);
    // Two or more entries are represented by one common picture, a single entry by its own. The
    // list must not be empty, as at(0) would throw.
    if (rewardList.size() >= 2)
        data.MainReward = {RewardHolderView::RewardType::NoValue, multipleRewardSprite, "x"};
    else
        data.MainReward = {rewardList.at(0).type, rewardList.at(0).sprite, "x"};
    data.TimeLeftViewData = {std::make_shared<FakeTimeLeftProvider>(), 1800};
    return data;
}

void DebugIslandProgressBarViewAnimations::Setup(const BarData &data, int32_t collected) {
    lastCollectionV2EventProgressBarViewData = data;
    // Only the stored copy is lowered. With the defaults, SetupProgressBar() shows 70 - 40 = 30 of
    // 100, and SetupProgressBarForRewards() shows 100 - 70 = 30 of 100. The collecting animations
    // start from these scores.
    lastCollectionV2EventProgressBarViewData->CurrentScore -= collected;
    view->DisplayProgressBar(*lastCollectionV2EventProgressBarViewData);
}

void DebugIslandProgressBarViewAnimations::CollectOnly() {
    if (!lastCollectionV2EventProgressBarViewData)
        return;
    // By default this goes from 30 to 70 of 100. The start is computed from the same fields as in
    // SetupProgressBar(), so it matches the displayed bar unless they were changed in between.
    view->SetupCollectedObjectsAnimationData(collectedAmount,
                                             {Collected(currentScore - collectedAmount, currentScore, targetScore)});
    view->DisplayCollectedItem(false, {this, [this] { Log("DONE - CollectOnly"); }});
}

void DebugIslandProgressBarViewAnimations::CollectWithRewards() {
    if (!lastCollectionV2EventProgressBarViewData)
        return;
    // The first step fills the tier, by default from 30 to 100 of 100. CollectOverflow() follows
    // as the second step.
    view->SetupCollectedObjectsAnimationData(
        reward_collectedAmount,
        {Collected(reward_targetScore - reward_collectedAmount, reward_targetScore, reward_targetScore)});
    View::CollectedRewardItemAnimationData collected;
    // With singleReward, only the first entry passes, because the list is no longer empty after
    // it.
    for (const RewardData &reward : rewardItemDataList)
        if (!singleReward || collected.CollectedRewardItemsViewData.empty())
            collected.CollectedRewardItemsViewData.push_back({reward.type, reward.sprite, ToText(reward.amount)});
    // The next tier starts at 0, and by default its target is 150. The overflow is left to
    // CollectOverflow().
    collected.NextTierProgressBarViewData = BuildFakeProgressBarData(
        singleReward, 0, reward_nextTargetScore, reward_nextTargetObjectSprite, nextRewardItemDataList);
    // Handed over before the first animation starts, so that it is in place when CollectOverflow()
    // displays the rewards.
    view->SetupCollectedRewardItemAnimationData(collected, {});
    // If several animations run at once, only the last one starts the next step.
    const auto goOn = [this] {
        // With a delay of 1 second and calls at 0 and 0.5 seconds, the first wait is stopped and
        // CollectOverflow() runs once, at 1.5 seconds.
        delayedStep.Stop();
        delayedStep = DelayedAction(rewardCollectionFakeDelayInSeconds,
                                    Delegate(this, &DebugIslandProgressBarViewAnimations::CollectOverflow));
        StartRoutine(delayedStep);
    };
    view->DisplayCollectedItem(false, {this, goOn});
}

void DebugIslandProgressBarViewAnimations::CollectOverflow() {
    // By default from 0 to 50 of 150, in the tier that CollectWithRewards() has prepared. The data
    // must be set before the display call, as in the first step.
    view->SetupCollectedObjectsAnimationData(reward_overflowScoreAmount,
                                             {Collected(0, reward_overflowScoreAmount, reward_nextTargetScore)});
    view->DisplayRewardCollection({this, [this] { Log("Reward Collection animation finished"); }});
}

// Takes the action by value, since the routine calls it after the caller has returned.
Routine DebugIslandProgressBarViewAnimations::DelayedAction(float delayInSeconds, Action action) {
    co_await WaitForSeconds(delayInSeconds);
    action();
}

void DebugIslandProgressBarViewAnimations::Describe(TypeDescription<DebugIslandProgressBarViewAnimations> type) {
    using Self = DebugIslandProgressBarViewAnimations;
    // The last displayed data and the delayed step aren't listed, as they only arise while the
    // demo runs.
    type.Base<Component>()
        .Fields<&Self::singleReward, &Self::multipleRewardSprite, &Self::collectedAmount, &Self::currentScore,
                &Self::targetScore, &Self::targetObjectSprite, &Self::reward_collectedAmount, &Self::reward_targetScore,
                &Self::reward_nextTargetScore, &Self::reward_overflowScoreAmount,
                &Self::rewardCollectionFakeDelayInSeconds, &Self::rewardItemDataList, &Self::nextRewardItemDataList,
                &Self::reward_targetObjectSpritePreReward, &Self::reward_nextTargetObjectSprite, &Self::view>()
        .Methods<&Self::SetupProgressBar, &Self::SetupProgressBarForRewards, &Self::CollectOnly,
                 &Self::CollectWithRewards>();
}

}
