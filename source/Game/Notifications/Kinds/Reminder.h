#pragma once

#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Foundation/Describe.h"

#include <optional>

namespace Tarrowby {

// Comes delayInSeconds after something will happen, or after the player has left.
class RuledNotification : public DelayNotification {
public:
    using Seconds = std::optional<int64_t>;

    bool CanQueue() final {
        secondsUntilOver.reset();
        seconds = DelayNotification::CanQueue() ? SecondsFromNow() : std::nullopt;
        return seconds.has_value();
    }
    std::optional<DateTime> GetEndTime(const DateTime &now) final {
        return secondsUntilOver ? std::optional(now + TimeSpan::FromSeconds(*secondsUntilOver)) : std::nullopt;
    }
    // Without a call of CanQueue right before, only the delay counts.
    DateTime GetInitialQueueTime(const DateTime &now) final {
        return DelayNotification::GetInitialQueueTime(now) +
               TimeSpan::FromSeconds(std::exchange(seconds, std::nullopt).value_or(0));
    }

    static void Describe(TypeDescription<RuledNotification> type) { type.Base<DelayNotification>().Abstract(); }

protected:
    // The seconds until the thing happens; nullopt if it is not the time for this reminder.
    virtual Seconds SecondsFromNow() = 0;
    // Nullopt if the timebox isn't running.
    static Seconds SecondsLeftOf(std::string_view timebox);

    // Set by a rule if the reminder's subject ends.
    Seconds secondsUntilOver;

private:
    Seconds seconds;
};

// Most reminders are only such a rule:
//
//     REMINDER(FomoBoxReadyNotification) { return SecondsUntilReady(); }
#define REMINDER(Name)                                                                                                 \
    struct Name final : RuledNotification {                                                                            \
        Seconds SecondsFromNow() override;                                                                             \
        static void Describe(TypeDescription<Name> type) { type.Base<RuledNotification>(); }                           \
    };                                                                                                                 \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)                                                                            \
    RuledNotification::Seconds Name::SecondsFromNow()

}
