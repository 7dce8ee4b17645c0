#pragma once

#include "Foundation/Asset.h"

// Assets that tell when to show a quest's guides and warnings. They keep their counts in the quest's state. Limits in
// the quest's definition override their own.
namespace Tarrowby {

class BaseQuestModel;

// Says how often the guide to a quest may be shown.
class QuestFtue : public DataAsset {
public:
    // Whether to show the guide; false for a null quest.
    virtual bool ShouldShow(BaseQuestModel *quest, bool incrementIfTrue) const;
    virtual void IncrementShown(BaseQuestModel &quest) const;

    int32_t MaxShowCount(const BaseQuestModel &quest) const;
    int32_t GetShownCount(const BaseQuestModel &quest) const;
    void SetShownCount(BaseQuestModel &quest, int32_t count) const;
    void ResetState(BaseQuestModel &quest) const { SetShownCount(quest, 0); }

    static void Describe(TypeDescription<QuestFtue> type);

private:
    std::string stateDataId = "ftue_shown";
    std::string showCountConfigOverride = "ftue_show_count";
    int32_t showCount = 1;
};

// A guide that the player may put off, but not for ever.
class SnoozableQuestFtue final : public QuestFtue {
public:
    bool ShouldShow(BaseQuestModel *quest, bool incrementIfTrue) const override;

    // In seconds.
    int64_t SnoozeTime(const BaseQuestModel &quest) const;
    int32_t MaxSnoozeCount(const BaseQuestModel &quest) const;
    int32_t SnoozeCount(const BaseQuestModel &quest) const;
    // In the functions below, the quest may be null.
    bool IsCompleted(const BaseQuestModel *quest) const;
    bool CanSnooze(const BaseQuestModel *quest) const;
    bool IsSnoozed(const BaseQuestModel *quest) const;
    void Snooze(BaseQuestModel *quest) const;

    static void Describe(TypeDescription<SnoozableQuestFtue> type);

private:
    std::string snoozeCountStateId = "ftue_snooze_count";
    // The key in the quest's state for the end of the snooze, in Unix seconds.
    std::string snoozeTimestampStateId = "ftue_snooze_until_seconds";
    std::string snoozeTimeConfigOverride = "ftueSnoozeTimeSeconds";
    std::string maxSnoozeCountConfigOverride = "ftueMaxSnoozeCount";
    int32_t maxSnoozeCount = 3;
    int32_t snoozeTimeSeconds = 86000;
};

// Says when to warn that a quest is about to end, and how often a popup may do it.
class QuestExpirationWarning final : public DataAsset {
public:
    int64_t GetExpireWarningSeconds(const BaseQuestModel &quest) const;
    bool ShouldShowWarning(const BaseQuestModel &quest) const;
    // Whether to show the popup that warns of the end of timeQuest. storageQuest keeps how often the popup was shown.
    bool ShouldShowWarningPopup(const BaseQuestModel &timeQuest, BaseQuestModel &storageQuest,
                                bool incrementIfTrue) const;
    bool ShouldShowWarningPopup(BaseQuestModel &quest, bool incrementIfTrue) const {
        return ShouldShowWarningPopup(quest, quest, incrementIfTrue);
    }
    void IncrementWarningPopupShown(BaseQuestModel &quest) const;
    // Does nothing for null.
    void ResetState(BaseQuestModel *quest) const;

    static void Describe(TypeDescription<QuestExpirationWarning> type);

private:
    std::string configId = "expireWarning";
    int32_t defaultWarningSeconds = 3600;
    std::string popupDisplayId = "expire_popup_warn_count";
    int32_t popupDisplayMax = 1;
};

}
