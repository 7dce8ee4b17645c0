#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

class IBiscaneClimbQuestModel;

enum class BiscaneClimbSubQuestType : int32_t { Tiers, Champion };

// One tier of the climb. Times are in milliseconds.
class IBiscaneClimbSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual BiscaneClimbSubQuestType SubQuestModelType() const = 0;
    // May be none.
    virtual IBiscaneClimbQuestModel *ParentQuestModel() const = 0;
    virtual int64_t StartTimeMs() const = 0;
    virtual int64_t EndTimeMs() const { return 0; }

    virtual void UpdateEventTaskSequencer() = 0;
    virtual EventTaskState CurrentModelTaskState() const = 0;
    virtual int32_t CurrentProgressInt() const = 0;
    virtual int32_t LastProgressInt() const = 0;
    // The wins in a row that complete it.
    virtual int32_t WinStreakGoal() const { return 0; }
    virtual int32_t CurrentWinStreakCount() const { return 0; }
    virtual bool CanShowRewardsPopup() const = 0;
    virtual bool CanShowPostGamePopup() = 0;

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
    virtual bool AutoPopupOnTaskStart() const = 0;
    virtual bool AutoPopOnStartTaskSeen() const = 0;
    virtual bool AutoPopOnStartTaskOptInReminderSeen() const = 0;
    virtual void SetAutoPopOnStartTaskSeen() = 0;
    virtual void SetAutoPopOnStartTaskOptInReminderSeen() = 0;
    // The map has shown the player where its goal lies.
    virtual void SetPlayedMapPanAnimation() = 0;
};

class IBiscaneClimbQuestModel : public virtual Norvex::IEventModel {
public:
    // Both may be none.
    virtual IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const = 0;
    virtual IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType type) const = 0;

    virtual int64_t EndTimeMs() const { return 0; }
    // Golden keys open the champions' climb: so many of them, and so many the player has.
    virtual bool GoldenKeysEnabled() const { return false; }
    virtual bool ChampionTierCurrencyUnlocked() const { return false; }
    virtual int32_t CurrencyRequirement() const { return 0; }
    virtual int32_t InventoryGoldenKeysQuantity() const { return 0; }

    virtual bool SeenInfoPopup() const = 0;
    virtual bool SeenChampionPopupFlow() const = 0;
    virtual bool Participated() const = 0;
    virtual bool ChampionClimbOnlyRunning() const = 0;
    // So many windows before the champions' climb, it is advertised.
    virtual int32_t ChampionAdAutoPopOffset() const = 0;
    virtual std::string GetHumanReadableChampionClimbArrivesInTime() const { return {}; }
    virtual bool ChampionAdAutoPopSeen() const = 0;
    virtual void SetChampionAdAutoPopSeen() = 0;
};

// A component that shows the tiers of the climb.
class IBiscaneClimbTierProgress {
public:
    virtual ~IBiscaneClimbTierProgress() = default;
    virtual void Initialize(IBiscaneClimbQuestModel &model) = 0;
};

}
