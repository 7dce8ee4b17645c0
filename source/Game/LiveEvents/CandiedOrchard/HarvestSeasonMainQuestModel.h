#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/CandiedOrchard/IHarvestSeasonMainQuestModel.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

class SnoozableQuestFtue;

// The Candied Orchard: a tree of fruit. Each level that is finished on the newest place of the map plants some, won or
// lost; after a while it is ripe, and the player picks it in the event's popup. Enough fruit completes a task, and
// sometimes a golden one is among them. The first harvest is ripe from the start.
//
// The model shows nothing itself. It notes what has happened for the popup, which asks for it.
class HarvestSeasonMainQuestModel final : public BaseTBQuestModel,
                                          public IHarvestSeasonMainQuestModel,
                                          public ICanShowProgress {
public:
    struct HarvestFestivalPopupData {
        // Must be seen: nothing else takes its place.
        bool PriorityPopupState = false;
        TaskState CurrentState = TaskState::PlayLevel;
        bool FtueComplete = false;
        bool BonusRewardFtueComplete = false;
        // A level has just ended.
        bool LevelCompleted = false;
        int32_t NextHarvestTimestamp = 0;
        int32_t TaskProgressNeeded = 0;
        int32_t PreviousProgress = 0;
        int32_t CurrentProgress = 0;
        // Of the task that follows a completed one.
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
        // Ids of the sources that have paid them.
        std::string TaskRewardSource, BonusRewardSource;
        // Keys of the fruit's names.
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
    // The same, but neither a reminder of the guide nor a tree that has just been watered: those can wait.
    bool HasNews();

    // --- Settings ---

    List Tasks() const { return ConfigData<List>("tasks", List()); }
    int32_t GrowTimeSeconds() const { return ConfigData<int32_t>("growTimeSeconds", 0); }
    // A player is expected to harvest so often a day, on so many days.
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

    // --- What is kept. The definition has to name these variables ---

#define HARVEST_VARIABLE(Name, key)                                                                                    \
    int32_t Name() const { return GetVarsData<int32_t>(key, 0); }                                                      \
    void Set##Name(int32_t value) { SetVarsData(key, value); }
    HARVEST_VARIABLE(TargetSessions, "targetSessions")
    // Up to the end of the current task, and harvested so far.
    HARVEST_VARIABLE(TotalRequiredItems, "totalRequiredItems")
    HARVEST_VARIABLE(TotalHarvestedItems, "totalHarvestedItems")
    // In Unix seconds.
    HARVEST_VARIABLE(NextHarvestTime, "nextHarvestTime")
    // Times that were harvested, and planted.
    HARVEST_VARIABLE(TotalHarvests, "totalHarvests")
    HARVEST_VARIABLE(NeededHarvests, "neededHarvests")
    // The same for golden fruit.
    HARVEST_VARIABLE(BonusItemsHarvested, "bonusItemHarvests")
    HARVEST_VARIABLE(NeededBonusItemsHarvested, "neededBonusHarvests")
    HARVEST_VARIABLE(BonusItemsAtStartOfCurrentTask, "bonusHarvestsAtStartOfCurrentTask")
    HARVEST_VARIABLE(SeenTimeLow, "seenLowTime")
    HARVEST_VARIABLE(SeenExpired, "seenExpired")
    HARVEST_VARIABLE(SeenLastPopup, "seenLastPopup")
#undef HARVEST_VARIABLE
    // Behind the last one when all are done.
    int32_t CurrentTaskIndex() const { return GetStateData<int32_t>("currentTaskIndex", 0); }
    void SetCurrentTaskIndex(int32_t index) { SetStateData("currentTaskIndex", index); }

    // --- What follows from that ---

    // The last one stays.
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
    // On the newest level of the map, or in the rainbow run.
    bool IsInCorrectLevel() const override;
    SnoozableQuestFtue *QuestFtue() const;
    bool FtueCompleted() const;
    bool HasShownQuestFtue() const override;
    void Snooze();

    // --- For its popup ---

    // Picks what is ripe, but nothing behind the guide, which the player may put off.
    HarvestFestivalPopupData OpeningPopupData();
    // Picks what is ripe.
    HarvestFestivalPopupData GetOrGeneratePopupData();
    HarvestFestivalPopupData GeneratePopupData(bool levelCompleted, bool priorityState);
    void QueuePopupData(HarvestFestivalPopupData data);
    bool HasQueuedPopupData() const { return queuedPopupData.has_value(); }
    bool HasPriorityPopupData() const { return queuedPopupData && queuedPopupData->PriorityPopupState; }
    // Picks what is ripe.
    bool HarvestReady(bool skipExpiredCheck);
    // The player has yet to be told that it is over.
    bool HasExpiredEventState() const;
    // What was ripe before the end may still be picked.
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
    // The id of their source.
    std::string Grant(const Norvex::RewardModels &rewards, const std::string &name, int32_t number = 0);

    void OnLevelEnded();
    void OnLoadLevel();
    void OnLevelUnload() { isInLevel = false; }

    Norvex::Randomizer random{Norvex::Randomizer::RandomSeed()};
    bool isInLevel = false;
    int32_t cachedUnlockedLevel = 0;
    std::optional<HarvestFestivalPopupData> queuedPopupData;
};

}
