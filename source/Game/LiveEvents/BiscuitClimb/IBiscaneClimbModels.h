#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/LiveEvents/BiscuitClimb/ILevelStreakCompetitors.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class IBiscaneClimbQuestModel;

enum class BiscaneClimbSubQuestType : int32_t { Tiers, Champion };

// One of the event's two climbs: through the tiers, or the champions' climb. Times are in milliseconds.
class IBiscaneClimbSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual BiscaneClimbSubQuestType SubQuestModelType() const = 0;
    // May be null.
    virtual IBiscaneClimbQuestModel *ParentQuestModel() const = 0;
    virtual int64_t StartTimeMs() const = 0;
    virtual int64_t EndTimeMs() const { return 0; }

    virtual void UpdateEventTaskSequencer() = 0;
    virtual EventTaskState CurrentModelTaskState() const = 0;
    // "streakBroken" after a lost level; else empty.
    virtual std::string LossReason() const { return {}; }
    // The text key of the climb's name.
    virtual std::string GetTitleKey() const { return {}; }
    virtual int32_t CurrentProgressInt() const = 0;
    virtual int32_t LastProgressInt() const = 0;
    // Marks the current progress as seen: the next opening shows it without any movement.
    virtual void RefreshLastProgress() {}
    // From 0 to 1.
    virtual float Progress() const { return 0; }
    // The wins in a row that complete the tier.
    virtual int32_t WinStreakGoal() const { return 0; }
    virtual int32_t CurrentWinStreakCount() const { return 0; }
    // The last tier is the final one, not the previous one. OptInTierIsMaxTier tells whether the player has joined it.
    virtual int32_t CurrentTierIndex() const { return 0; }
    virtual int32_t LastTierIndex() const { return 0; }
    virtual bool OptInTierIsMaxTier() const { return false; }
    // True if golden keys have opened the climb, or if it needs none.
    virtual bool Unlocked() const { return true; }
    virtual bool CanShowRewardsPopup() const = 0;
    virtual bool CanShowPostGamePopup() = 0;

    // --- The player's actions ---

    // Joins the climb. The result is true once the player has rivals and his time runs; null where joining isn't
    // possible.
    virtual Kelvane::CommonSdk::FuturePtr<bool> OptIn() { return nullptr; }
    // Pays the player's share of a won tier, and leads to the next one.
    virtual void ClaimRewards() {}
    // Called when the player has seen that he lost.
    virtual void ConfirmLoss() {}

    // --- Rivals who are still in after a number of wins, with or without the player ---

    virtual int32_t NumOtherCompetitors() const { return 0; }
    int32_t NumTotalCompetitors() const { return NumOtherCompetitors() + 1; }
    virtual int32_t GetNumCompetitorsCompeting(int32_t streak, bool includePlayer) { return 0; }
    // The share of the competitors who are still in after 'streak' wins, from 0 to 1.
    virtual float GetNumCompetitorsCompetingDecimal(int32_t streak, bool includePlayer) { return 0; }
    virtual LevelStreakCompetitors GetCompetitorsCompeting(int32_t streak) { return {}; }
    // The rivals who drop out after exactly this number of wins.
    virtual int32_t GetNumCompetitorsWhoHaveStreak(int32_t streak) { return 0; }
    virtual LevelStreakCompetitors GetCompetitorsWithStreakCount(int32_t streak) { return {}; }

    // --- Prizes ---

    // The tier's prize, and the player's share if it is divided among all who are still in after 'streak' wins.
    virtual Norvex::RewardModels GetCurrentTaskRewards() const { return {}; }
    virtual Norvex::RewardModels GetRewardSplit(int32_t streak) { return {}; }
    // The seed for random rewards, so that the tier always gives the same ones.
    virtual int32_t TaskRewardSeed() const { return -1; }

    // --- Windows of time ---

    // The length of the window in which the player may join, when the current window began, and how long after that the
    // reminder comes.
    virtual int64_t OptInVal() const = 0;
    virtual int64_t CurrentOptInStartedVal() const = 0;
    virtual int64_t OptInRemindTimeMs() const = 0;
    // TaskVal is the length of the time in which to win, LockedVal that of the pause after a loss. The other two tell
    // when these began.
    virtual int64_t TaskVal() const { return 0; }
    virtual int64_t CurrentTaskStartedVal() const { return 0; }
    virtual int64_t LockedVal() const { return 0; }
    virtual int64_t CurrentLockedStartedVal() const { return 0; }
    // The time from which the player may join again after a won tier.
    virtual int64_t OptInEndWonVal() const { return 0; }
    virtual bool AutoPopupOnTaskStart() const = 0;
    virtual bool AutoPopOnStartTaskSeen() const = 0;
    virtual bool AutoPopOnStartTaskOptInReminderSeen() const = 0;
    virtual void SetAutoPopOnStartTaskSeen() = 0;
    virtual void SetAutoPopOnStartTaskOptInReminderSeen() = 0;
    // Called when the map has moved to the climb's goal. MapGoalSeen tells whether the player has seen the goal since
    // he joined.
    virtual void SetPlayedMapPanAnimation() = 0;
    virtual bool MapGoalSeen() const { return false; }
    virtual void SetMapGoalSeen() {}
    // The share of players left, from 0 to 1, at which the badge begins to tell how many they are.
    virtual float MapBadgeSliderThreshold() const { return 0; }
};

class IBiscaneClimbQuestModel : public virtual Norvex::IEventModel {
public:
    // Both may be null.
    virtual IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const = 0;
    virtual IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType type) const = 0;
    // The climb in which the player last won a tier, or null.
    virtual IBiscaneClimbSubQuestModel *TryGetPreviouslyWonSubQuestModel() const { return nullptr; }

    virtual int64_t EndTimeMs() const { return 0; }
    // Golden keys open the champions' climb. CurrencyRequirement is the number of keys that it needs,
    // InventoryGoldenKeysQuantity the player's number.
    virtual bool GoldenKeysEnabled() const { return false; }
    virtual bool ChampionTierCurrencyUnlocked() const { return false; }
    virtual int32_t CurrencyRequirement() const { return 0; }
    virtual int32_t InventoryGoldenKeysQuantity() const { return 0; }
    // Whether the champions' climb comes next, because the player has won a tier too late to join another.
    virtual bool ChampionClimbTimeIsNext() const { return false; }

    virtual bool SeenInfoPopup() const = 0;
    virtual void SetSeenInfoPopup() {}
    virtual bool SeenChampionPopupFlow() const = 0;
    virtual void SetSeenChampionPopupFlow() {}
    virtual bool Participated() const = 0;
    virtual bool ChampionClimbOnlyRunning() const = 0;
    // How early to advertise the champions' climb: when at most this many full joining periods (OptInVal) are left
    // until its start. 0 means never.
    virtual int32_t ChampionAdAutoPopOffset() const = 0;
    virtual std::string GetHumanReadableChampionClimbArrivesInTime() const { return {}; }
    virtual bool ChampionAdAutoPopSeen() const = 0;
    virtual void SetChampionAdAutoPopSeen() = 0;
};

}
