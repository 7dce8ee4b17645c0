#pragma once

#include "Game/EventKit/Gem/BaseTBGemModel.h"
#include "Game/EventKit/StandardizedRecord.h"

namespace Tarrowby {

// A user event that is always in one of the PlayerFacingStates, such as START or CLAIM. Even when its time is over or
// nothing is left to do, it stays until it is terminated.
class BaseStandardizedGemModel : public BaseTBGemModel,
                                 public StandardizedRecord<BaseStandardizedGemModel>,
                                 public virtual Norvex::IStandardizedEventLayer,
                                 public IOptInReminder {
public:
    static constexpr int64_t defaultStartTime = 0;
    static constexpr int64_t defaultEndTime = 0;

    void Initialize(UserEvent userEvent) override;
    void Refresh() override;
    bool IsActive() const override { return IsRunning() && !IsTerminated() && FeatureServiceReady(); }

    // Whether nothing is left to do in the event.
    virtual bool EventComplete() const = 0;
    // Marks the event as terminated and announces that, once. All events are then fetched again.
    void TerminateEvent() override;

    int64_t EventDurationMs() const { return Duration(); }
    // In Unix milliseconds.
    int64_t EndTimeMs() const;
    virtual std::string TimerText() const { return StandardizedTimer::TimerText(TimeLeft()); }
    virtual Color TimerColor() const { return StandardizedTimer::TimerColor(IsOnLowTime()); }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), EventDurationMs()); }

    // --- Reminders to take part. Times are in seconds; OptInLastShown is a Unix time. ---

    bool OptInReminderEnabled() const { return ConfigData<bool>("optInReminderEnabled", false); }
    int64_t OptInReminderCooldown() const { return ConfigData<int64_t>("optInReminderCooldown", 86'400); }
    int64_t OptInLastShown() const { return GetStateData<int64_t>(OPT_IN_LAST_SHOWN, 0); }
    void SetOptInLastShown(int64_t value) { SetStateData(OPT_IN_LAST_SHOWN, value); }
    virtual bool CanOptIn() const { return CurrentState() == Norvex::PlayerFacingStates::START; }
    bool CanShowOptInReminder() const final;
    void OptInShown();

    static void Describe(TypeDescription<BaseStandardizedGemModel> type);

protected:
    void CleanupInProgressState() override;
    void CleanupCompletedState() override;
    void ResetStandardizedState();
};

class GemTerminationControl final : public StandardizedTerminationControl<BaseStandardizedGemModel> {
public:
    using StandardizedTerminationControl::StandardizedTerminationControl;

private:
    bool IsExpired() const override { return event.TimeLeft() < 1; }
};

}
