#pragma once

#include "Game/LiveEvents/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/StandardizedRecord.h"
#include "Game/LiveEvents/TerminationControl.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class QuestTerminationControl;

// The base of quests that show the player one of the standardized states. Such a quest goes on when its time is over,
// until it is terminated: it still has something to claim, or to show how it ended.
//
// An event that wants to be terminated makes itself a TerminationChecker, and calls MarkDeactivated at its end.
class BaseStandardizedQuestModel : public BaseTBQuestModel,
                                   public StandardizedRecord<BaseStandardizedQuestModel>,
                                   public virtual Norvex::IStandardizedEventLayer {
public:
    static constexpr std::string_view endAtKey = "endAt";
    static constexpr std::string_view altStartTimeKey = "startAt";
    static constexpr std::string_view completedAtTimestampKey = "completedAtTimestamp";
    static constexpr int64_t defaultEventCompletionTimestamp = 0;

    // Nothing is left to do in it.
    virtual bool EventComplete() const = 0;

    bool IsActive() const override;
    // In Unix milliseconds.
    int64_t StartTime() const override;
    int64_t EndTime() const override;
    int64_t StartTimeMs() const { return StartTime(); }
    int64_t EndTimeMs() const { return EndTime(); }
    int64_t TimeLeft() const override;
    virtual std::string TimerText() const { return StandardizedTimer::TimerText(TimeLeft()); }
    Color TimerColor() const { return StandardizedTimer::TimerColor(IsOnLowTime()); }
    bool IsOnLowTime() const override;
    static bool IsOnLowTime(int64_t timeLeft, int64_t totalDuration);

    bool AutoPopupOnTaskStart() const { return ConfigData<bool>("autoPopOnTaskStart", false); }
    // In Unix seconds; 0 until it has ended.
    int64_t EventCompletionTimestamp() const {
        return GetStateData<int64_t>(completedAtTimestampKey, defaultEventCompletionTimestamp);
    }
    void SetEventCompletionTimestamp(int64_t value) { SetStateData(completedAtTimestampKey, value); }

    static void Describe(TypeDescription<BaseStandardizedQuestModel> type);

protected:
    void MarkDeactivated();
    // For its next round. Writes only what differs.
    void ResetStandardizedState();

    std::unique_ptr<QuestTerminationControl> TerminationChecker;
};

// Counts from when the quest was completed, if that came before its end.
class QuestTerminationControl final : public TerminationControl {
public:
    explicit QuestTerminationControl(BaseStandardizedQuestModel &quest)
        : TerminationControl(quest, quest, quest, &quest), quest(quest) {}

private:
    bool IsEventOnDeactivatedState() const override {
        return TerminationControl::IsEventOnDeactivatedState() || quest.EventComplete();
    }
    bool IsExpired() const override { return quest.State() == Norvex::QuestModelState::Expired; }
    int64_t GetEndTime() const override {
        const int64_t completedAt = quest.EventComplete() ? quest.EventCompletionTimestamp() : 0;
        return completedAt ? completedAt * 1000 : quest.EndTime();
    }

    BaseStandardizedQuestModel &quest;
};

}
