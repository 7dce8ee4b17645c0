#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/CandiedOrchard/IHarvestSeasonMainQuestModel.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

class SnoozableQuestFtue;

// The Candied Orchard: a tree whose fruit the player picks in the event's popup. The first fruit is ripe from the
// start. More grows when he plays the newest level of the map, won or lost, and ripens after a while. Enough fruit
// completes a task, and some harvests have a golden one.
//
// The model shows nothing itself: it keeps what has happened until the popup asks for it.
class HarvestSeasonMainQuestModel final : public BaseTBQuestModel,
                                          public IHarvestSeasonMainQuestModel,
                                          public ICanShowProgress {
public:
    struct HarvestFestivalPopupData {
        // True if this data must be shown, so that later data doesn't replace it.
        bool PriorityPopupState = false;
        TaskState CurrentState = TaskState::PlayLevel;
        bool FtueComplete = false;
        bool BonusRewardFtueComplete = false;
        // True if a level has just ended.
        bool LevelCompleted = false;
        int32_t NextHarvestTimestamp = 0;
        // How long fruit takes to ripen.
        int32_t GrowTimeSeconds = 0;
        int32_t TaskProgressNeeded = 0;
        int32_t PreviousProgress = 0;
        int32_t CurrentProgress = 0;
        // After a completed task: what the next task needs, and what it already has.
        int32_t NextTaskProgressNeeded = 0;
        int32_t OverflowTaskProgress = 0;
        int32_t ProgressEarnedPerHarvest = 0;
        bool HarvestContainsBonusReward = false;
        bool TaskComplete = false;
        bool FinalHarvest = false;
        bool FinalBar = false;
        bool LowTime = false;
        Norvex::RewardModels TaskCompleteRewards;
        std::optional<Norvex::RewardModel> BonusReward;
        // The ids under which the rewards were granted, and by which IRewardFlowManager finds them.
        std::string TaskRewardSource, BonusRewardSource;
        // Text keys of the fruit's names.
        std::string fruitTypeSingular, fruitTypePlural, fruitTypeCapital, fruitTypeCapitalPlural;
        bool Expired = false;
        int32_t CurrentTaskIndex = 0;
        int32_t TaskCount = 0;
        // In milliseconds.
        int64_t TimeLeft = 0;
        bool CanGiveRewardsAfterQuestEnd = false;
    };

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool HasProgressed() const override;
    bool CanMakeProgressOnLevelWin() const override { return HasShownQuestFtue(); }
    bool CanShowProgress() override;
    // Like CanShowProgress, but false if there is only a growing tree or a reminder of the guide to show, as these can
    // wait.
    bool HasNews();

    // --- Settings ---

    List Tasks() const { return ConfigData<List>("tasks", List()); }
    int32_t GrowTimeSeconds() const { return ConfigData<int32_t>("growTimeSeconds", 0); }
    // The harvests that are expected of a player on each day, and the number of days.
    int32_t MinimumSessions() const { return ConfigData<int32_t>("minimumSessions", 2); }
    int32_t SessionsMultiplier() const { return ConfigData<int32_t>("daysInEvent", 3); }
    int32_t MaxTargetValue() const { return ConfigData<int32_t>("maxTargetValue", 54); }
    // In milliseconds.
    int32_t LowTimeAmount() const { return ConfigData<int32_t>("lowTime", 0); }
    std::string BackgroundSpriteKey() const override { return ConfigData<std::string>("backgroundSpriteKey", ""); }
    std::string FruitTypeSingular() const { return ConfigData<std::string>("fruitTypeSingularKey", ""); }
    std::string FruitTypePlural() const { return ConfigData<std::string>("fruitTypePluralKey", ""); }
    std::string FruitTypeCapital() const { return ConfigData<std::string>("fruitTypeCapitalKey", ""); }
    std::string FruitTypeCapitalPlural() const { return ConfigData<std::string>("fruitTypeCapitalPluralKey", ""); }

    // --- Saved variables, which the definition has to name ---

#define HARVEST_VARIABLE(Name, key)                                                                                    \
    int32_t Name() const { return GetVarsData<int32_t>(key, 0); }                                                      \
    void Set##Name(int32_t value) { SetVarsData(key, value); }
    HARVEST_VARIABLE(TargetSessions, "targetSessions")
    // The fruit needed up to the end of the current task, and the fruit harvested so far.
    HARVEST_VARIABLE(TotalRequiredItems, "totalRequiredItems")
    HARVEST_VARIABLE(TotalHarvestedItems, "totalHarvestedItems")
    // In Unix seconds.
    HARVEST_VARIABLE(NextHarvestTime, "nextHarvestTime")
    // The number of harvests so far. NeededHarvests also counts the next harvest, while fruit from a played level is
    // growing or ripe.
    HARVEST_VARIABLE(TotalHarvests, "totalHarvests")
    HARVEST_VARIABLE(NeededHarvests, "neededHarvests")
    // How often golden fruit was harvested. NeededBonusItemsHarvested also counts golden fruit that is growing or ripe.
    HARVEST_VARIABLE(BonusItemsHarvested, "bonusItemHarvests")
    HARVEST_VARIABLE(NeededBonusItemsHarvested, "neededBonusHarvests")
    HARVEST_VARIABLE(BonusItemsAtStartOfCurrentTask, "bonusHarvestsAtStartOfCurrentTask")
    HARVEST_VARIABLE(SeenTimeLow, "seenLowTime")
    HARVEST_VARIABLE(SeenExpired, "seenExpired")
    HARVEST_VARIABLE(SeenLastPopup, "seenLastPopup")
#undef HARVEST_VARIABLE
    // An index of Tasks(), or the number of tasks when all are done.
    int32_t CurrentTaskIndex() const { return GetStateData<int32_t>("currentTaskIndex", 0); }
    void SetCurrentTaskIndex(int32_t index) { SetStateData("currentTaskIndex", index); }

    // --- Derived values ---

    // The current task, or the last one when all are done.
    Dictionary CurrentTask() const;
    float CurrentTaskSessionsPercent() const;
    int32_t ItemsNeededForCurrentTask() const { return ItemsNeededFor(CurrentTask()); }
    int32_t CurrentProgress() const {
        return ItemsNeededForCurrentTask() + TotalHarvestedItems() - TotalRequiredItems();
    }
    TaskState CurrentTaskState() const override;
    bool CurrentTaskComplete() const { return TotalHarvestedItems() >= TotalRequiredItems(); }
    bool HarvestContainsBonusItem() const { return NeededBonusItemsHarvested() > BonusItemsHarvested(); }
    bool CanSpawnBonusItem() const;
    Norvex::RewardModels CurrentTaskRewards() const { return RewardsIn(CurrentTask()); }
    Dictionary CurrentTaskBonusRewards() const;
    int32_t GetTotalItemsNeededForEvent() const;
    bool IsExpired() const { return State() == Norvex::QuestModelState::Expired; }
    // True on the newest level of the map, and in the rainbow run.
    bool IsInCorrectLevel() const override;
    SnoozableQuestFtue *QuestFtue() const;
    bool FtueCompleted() const;
    bool HasShownQuestFtue() const override;
    bool HasProgressedThisLevel() const override { return hasProgressedThisLevel; }
    void Snooze();

    // --- For the popup ---

    // Picks ripe fruit, and returns what the popup shows when it opens. Picks none before the event's guide: that would
    // mark the guide as seen, though the player may still put it off.
    HarvestFestivalPopupData OpeningPopupData();
    // Harvests ripe fruit, and returns what the popup shows next.
    HarvestFestivalPopupData GetOrGeneratePopupData();
    HarvestFestivalPopupData GeneratePopupData(bool levelCompleted, bool priorityState);
    void QueuePopupData(HarvestFestivalPopupData data);
    bool HasQueuedPopupData() const { return queuedPopupData.has_value(); }
    bool HasPriorityPopupData() const { return queuedPopupData && queuedPopupData->PriorityPopupState; }
    // Picks ripe fruit. Returns false if there is none to pick.
    bool HarvestReady(bool skipExpiredCheck);
    // True if the player has yet to be told that the event is over.
    bool HasExpiredEventState() const;
    // True if fruit that was ripe before the event's end may still be picked.
    bool HasHarvestAfterQuestEnd() const;

    static void Describe(TypeDescription<HarvestSeasonMainQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    static Norvex::RewardModels RewardsIn(const Dictionary &definition);
    int32_t ItemsNeededFor(const Dictionary &task) const;
    bool StartNextTask(bool eventStart);
    bool IsDone() const;
    bool IsRipe() const { return CurrentTaskState() == TaskState::CanHarvest && CurrentTask(); }
    bool HasUntoldEnd() const { return IsExpired() && SeenExpired() == 0; }
    void TellOfEnd();
    bool ShowLowTime();
    void HarvestBonusItem(HarvestFestivalPopupData &data);
    void CompleteTask(HarvestFestivalPopupData &data);
    // Pays the rewards, and returns the id of their source.
    std::string Grant(const Norvex::RewardModels &rewards, const std::string &name, int32_t number = 0);

    void OnLevelEnded();
    void OnLoadLevel();
    void OnLevelUnload() { isInLevel = false; }

    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};
    bool isInLevel = false;
    bool hasProgressedThisLevel = false;
    int32_t cachedUnlockedLevel = 0;
    std::optional<HarvestFestivalPopupData> queuedPopupData;
};

}
