#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/LiveEvents/BiscuitClimb/ILevelStreakCompetitors.h"

#include "CommonSdk/Executor/Future.h"
#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class IBiscaneClimbQuestModel;

enum class BiscaneClimbSubQuestType : int32_t { Tiers, Champion };

// The ladder of the climb, tier by tier, or the champions' climb. Times are in milliseconds.
class IBiscaneClimbSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual BiscaneClimbSubQuestType SubQuestModelType() const = 0;
    // May be none.
    virtual IBiscaneClimbQuestModel *ParentQuestModel() const = 0;
    virtual int64_t StartTimeMs() const = 0;
    virtual int64_t EndTimeMs() const { return 0; }

    virtual void UpdateEventTaskSequencer() = 0;
    virtual EventTaskState CurrentModelTaskState() const = 0;
    // "streakBroken" after a lost level; else empty.
    virtual std::string LossReason() const { return {}; }
    // The key of its name.
    virtual std::string GetTitleKey() const { return {}; }
    virtual int32_t CurrentProgressInt() const = 0;
    virtual int32_t LastProgressInt() const = 0;
    // What the player has now been shown. The next opening shows it without any move.
    virtual void RefreshLastProgress() {}
    // A part of 1.
    virtual float Progress() const { return 0; }
    // The wins in a row that complete it.
    virtual int32_t WinStreakGoal() const { return 0; }
    virtual int32_t CurrentWinStreakCount() const { return 0; }
    // The tier, from 0, and whether the player has joined in the last one.
    virtual int32_t CurrentTierIndex() const { return 0; }
    virtual int32_t LastTierIndex() const { return 0; }
    virtual bool OptInTierIsMaxTier() const { return false; }
    // Golden keys have opened it, or it needs none.
    virtual bool Unlocked() const { return true; }
    virtual bool CanShowRewardsPopup() const = 0;
    virtual bool CanShowPostGamePopup() = 0;

    // --- What the player does ---

    // With true once he has rivals and the time runs. None where it can't be tried.
    virtual Kelvane::CommonSdk::FuturePtr<bool> OptIn() { return nullptr; }
    // Pays his share of a won tier, and leads to the next one.
    virtual void ClaimRewards() {}
    // He has seen that he lost.
    virtual void ConfirmLoss() {}

    // --- His rivals: those who are still in at a streak, him included or not ---

    virtual int32_t NumOtherCompetitors() const { return 0; }
    int32_t NumTotalCompetitors() const { return NumOtherCompetitors() + 1; }
    virtual int32_t GetNumCompetitorsCompeting(int32_t streak, bool includePlayer) { return 0; }
    // The same as a part of all.
    virtual float GetNumCompetitorsCompetingDecimal(int32_t streak, bool includePlayer) { return 0; }
    virtual LevelStreakCompetitors GetCompetitorsCompeting(int32_t streak) { return {}; }
    // Those who drop out there.
    virtual int32_t GetNumCompetitorsWhoHaveStreak(int32_t streak) { return 0; }
    virtual LevelStreakCompetitors GetCompetitorsWithStreakCount(int32_t streak) { return {}; }

    // --- Its prizes ---

    // Of the tier, for all who finish it, and his share if it were shared at that streak.
    virtual Norvex::RewardModels GetCurrentTaskRewards() const { return {}; }
    virtual Norvex::RewardModels GetRewardSplit(int32_t streak) { return {}; }
    // For those of the tier: the same whenever they are drawn.
    virtual int32_t TaskRewardSeed() const { return -1; }

    // --- Its windows ---

    // The length of the window in which the player may join, when the present one began, and how long after that
    // comes the reminder.
    virtual int64_t OptInVal() const = 0;
    virtual int64_t CurrentOptInStartedVal() const = 0;
    virtual int64_t OptInRemindTimeMs() const = 0;
    // The same for the window in which to win, and for the pause after a loss.
    virtual int64_t TaskVal() const { return 0; }
    virtual int64_t CurrentTaskStartedVal() const { return 0; }
    virtual int64_t LockedVal() const { return 0; }
    virtual int64_t CurrentLockedStartedVal() const { return 0; }
    // After a won tier the player may join again from here on.
    virtual int64_t OptInEndWonVal() const { return 0; }
    virtual bool AutoPopupOnTaskStart() const = 0;
    virtual bool AutoPopOnStartTaskSeen() const = 0;
    virtual bool AutoPopOnStartTaskOptInReminderSeen() const = 0;
    virtual void SetAutoPopOnStartTaskSeen() = 0;
    virtual void SetAutoPopOnStartTaskOptInReminderSeen() = 0;
    // The map has shown the player where its goal lies: this time, and since he joined.
    virtual void SetPlayedMapPanAnimation() = 0;
    virtual bool MapGoalSeen() const { return false; }
    virtual void SetMapGoalSeen() {}
    // The badge tells how many are left when no larger part of them is.
    virtual float MapBadgeSliderThreshold() const { return 0; }
};

class IBiscaneClimbQuestModel : public virtual Norvex::IEventModel {
public:
    // Both may be none.
    virtual IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const = 0;
    virtual IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType type) const = 0;
    // Whose tier the player has won last.
    virtual IBiscaneClimbSubQuestModel *TryGetPreviouslyWonSubQuestModel() const { return nullptr; }

    virtual int64_t EndTimeMs() const { return 0; }
    // Golden keys open the champions' climb: so many of them, and so many the player has.
    virtual bool GoldenKeysEnabled() const { return false; }
    virtual bool ChampionTierCurrencyUnlocked() const { return false; }
    virtual int32_t CurrencyRequirement() const { return 0; }
    virtual int32_t InventoryGoldenKeysQuantity() const { return 0; }
    // No window is left before the champions'.
    virtual bool ChampionClimbTimeIsNext() const { return false; }

    virtual bool SeenInfoPopup() const = 0;
    virtual void SetSeenInfoPopup() {}
    virtual bool SeenChampionPopupFlow() const = 0;
    virtual void SetSeenChampionPopupFlow() {}
    virtual bool Participated() const = 0;
    virtual bool ChampionClimbOnlyRunning() const = 0;
    // So many windows before the champions' climb, it is advertised.
    virtual int32_t ChampionAdAutoPopOffset() const = 0;
    virtual std::string GetHumanReadableChampionClimbArrivesInTime() const { return {}; }
    virtual bool ChampionAdAutoPopSeen() const = 0;
    virtual void SetChampionAdAutoPopSeen() = 0;
};

}
