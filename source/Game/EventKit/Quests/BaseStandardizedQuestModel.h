#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/StandardizedRecord.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// The base of quests with a StandardizedRecord. Such a quest stays after its end until it is terminated, so that the
// player can still claim a prize, or see how it ended.
class BaseStandardizedQuestModel : public BaseTBQuestModel,
                                   public StandardizedRecord<BaseStandardizedQuestModel>,
                                   public virtual Norvex::IStandardizedEventLayer {
public:
    ~BaseStandardizedQuestModel() override;

    static constexpr std::string_view endAtKey = "endAt";
    static constexpr std::string_view altStartTimeKey = "startAt";

    // Whether nothing is left to do in the quest.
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

    static void Describe(TypeDescription<BaseStandardizedQuestModel> type);

protected:
    // Counts another run of the quest, for testers who begin it anew: all its prizes can then be won again.
    void CountRun();
    void OnFinishUserStateChangeEvent() override;
};

class QuestTerminationControl final : public StandardizedTerminationControl<BaseStandardizedQuestModel> {
public:
    using StandardizedTerminationControl::StandardizedTerminationControl;

private:
    // Whether the quest's time is over, even if the quest lives on for players who have a prize to claim.
    bool IsExpired() const override {
        return event.State() == Norvex::QuestModelState::Expired || event.TimeLeft() < 1;
    }
};

}
