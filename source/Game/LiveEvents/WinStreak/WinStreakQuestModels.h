#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/SugarRush/ISugarStreakQuestModel.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"
#include "Game/LiveEvents/WinStreak/IBaseWinStreakQuestModel.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"
#include "Game/LiveEvents/WinStreak/IWinStreakQuestModel.h"

namespace Tarrowby {

// Wins in a row on new levels raise the tier, which brings boosters into the next level:
//
//     "loseMode": "one", "selectMode": "auto",
//     "tiers": [{ "requiredWins": 3, "boosters": ["SpoonBooster"] }, …]
//
// Ending the game during a level counts as a loss.
class BaseWinStreakQuestModel : public BaseTBQuestModel,
                                public virtual IWinStreakEventModel,
                                public IBaseWinStreakQuestModel,
                                public IWinStreakQuestModel {
public:
    struct WinStreakType {
        static constexpr std::string_view SurfStreak = "SurfStreak";
        static constexpr std::string_view SugarStreak = "SugarStreak";
        static constexpr std::string_view BlastOff = "BlastOff";
        static constexpr std::string_view PiratesBooty = "PiratesBooty";
    };
    // What a loss costs: all tiers, or one. With any other value it costs only the wins, and the tier stays.
    static constexpr std::string_view LOSE_ALL = "all";
    static constexpr std::string_view LOSE_ONE = "one";
    // With "auto" the boosters are those of the tier; with "manual" the player chooses them.
    static constexpr std::string_view SELECT_AUTO = "auto";
    static constexpr std::string_view SELECT_MANUAL = "manual";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool IsActive() const override;
    // Whether the last win has raised the tier, or the highest tier was already reached.
    bool HasProgressed() const override { return hasProgressed; }
    bool MilestoneReached() const override { return hasProgressed; }

    std::string StreakType() const override;
    std::string LoseMode() const override { return ConfigData<std::string>("loseMode", ""); }
    std::string SelectMode() const override { return ConfigData<std::string>("selectMode", ""); }
    // Null if the settings have no valid tiers.
    List Tiers() const override;
    // Whether the boosters also come into levels that don't count for the streak.
    bool AllowCompletedLevels() const { return ConfigData<bool>("allowCompletedLevels", false); }

    // Counts from 1; 0 before the first tier, and -1 without saved data. During a level this is the tier at the level's
    // beginning.
    int32_t CurrentTier() const override;
    void SetCurrentTier(int32_t value) override { Keep("currentTier", value); }
    int32_t WinCount() const override;
    void SetWinCount(int32_t value) override { Keep("winCount", value); }
    bool ReachedMaxTier() const override;
    void SetReachedMaxTier(bool value) override { Keep("reachedMaxTier", value); }
    int32_t MaxWinCount() const override;
    int32_t GetRequiredWinsForTier(int32_t tier) const override;
    // Null if nothing was saved.
    Dictionary Data() const { return DictionaryAt(StateObject(), DATA_PATH); }
    void SetData(const Dictionary &data);

    std::vector<std::string> GetBoostersForTier(int32_t tier) const override;
    List SelectedBoosters() const override;
    // The first `tier` of the selected boosters; null if there are fewer.
    List GetSelectedBoostersForTier(int32_t tier) const;
    List UserSelectedBoosters() const;
    void SetUserSelectedBoosters(const List &boosters) { Keep("selectedBoosters", boosters); }

    // --- The streak when the level began ---

    void TakeSnapshotOfData() { currentDataSnapshot = Streak(); }
    int32_t SnapshotTier() const override { return FromSnapshot("currentTier", CurrentTier()); }
    int32_t SnapshotWinCount() const override { return FromSnapshot("winCount", WinCount()); }
    // Like SnapshotTier and SnapshotWinCount, but 0 while there is no snapshot.
    int32_t PureSnapshotTier() const { return currentDataSnapshot ? SnapshotTier() : 0; }
    int32_t PureSnapshotWinCount() const { return currentDataSnapshot ? SnapshotWinCount() : 0; }
    List GetSnapshotBoosters() const;

    bool CanApplyOnLevel() const override;
    // Any loss costs part of the streak, even on a level that was won before.
    bool CanLoseProgress() const override { return IsActive(); }
    void IncrementWinCount(int32_t count) override;
    void ReduceWinCount() override;

    static void Describe(TypeDescription<BaseWinStreakQuestModel> type);

protected:
    void AddEventListeners() override;
    void OnFinishUserStateChangeEvent() override;

private:
    // The values of the streak. While another device plays a level, those from before that level.
    Dictionary Streak() const;
    void ReturnToSnapshot();
    void Keep(std::string_view name, const Value &value);
    int32_t FromSnapshot(std::string_view name, int32_t ifMissing) const;
    Dictionary TierAt(int32_t tier) const;

    void OnLevelLoaded();
    void OnLevelPreWin();
    void OnLevelLost();

    Dictionary currentDataSnapshot = nullptr;
    // The streak as it was saved at the beginning of the last level.
    Dictionary streakInLevel = nullptr;
    bool useCurrentTierSnapshot = false;
    bool hasProgressed = false;
};

// The model of the Sugar Rush event.
class SugarStreakQuestModel final : public BaseWinStreakQuestModel, public ISugarStreakQuestModel {
public:
    int32_t WinCount() const override { return BaseWinStreakQuestModel::WinCount(); }
    int32_t MaxWinCount() const override { return BaseWinStreakQuestModel::MaxWinCount(); }

    static void Describe(TypeDescription<SugarStreakQuestModel> type);
};

// The model of the Syrup Surf event.
class SurfStreakQuestModel final : public BaseWinStreakQuestModel, public ISurfStreakQuestModel {
public:
    // Whether a separate UI flow shows the progress after a level. Otherwise banners in the level popups show it.
    bool EventProgressUIFlowsEnabled() const override { return ConfigData<bool>("eventProgressUIFlowsEnabled", true); }
    bool ShowTimerFlag() const { return ConfigData<bool>("showTimerUI", true); }
    bool SkipSlider() const override { return ConfigData<bool>("skipSlider", false); }
    bool ShowInfoButton() const { return ConfigData<bool>("showInfoButton", true); }
    // "1h 5m": two units at most.
    std::string GetTimeRemainingFormattedString() const;

    bool FeatureServiceReady() const override { return BaseWinStreakQuestModel::FeatureServiceReady(); }
    bool CanLoseProgress() const override { return BaseWinStreakQuestModel::CanLoseProgress(); }
    int32_t CurrentTier() const override { return BaseWinStreakQuestModel::CurrentTier(); }
    List Tiers() const override { return BaseWinStreakQuestModel::Tiers(); }
    int32_t PureSnapshotTier() const override { return BaseWinStreakQuestModel::PureSnapshotTier(); }
    List GetSnapshotBoosters() const override { return BaseWinStreakQuestModel::GetSnapshotBoosters(); }

    static void Describe(TypeDescription<SurfStreakQuestModel> type);
};

}
