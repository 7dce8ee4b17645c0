#pragma once

#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Foundation/Describe.h"

#include <optional>

namespace Tarrowby {

// Comes so long after something will happen, or after the player has left.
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
    // Only right after it could be queued is it more than the delay.
    DateTime GetInitialQueueTime(const DateTime &now) final {
        return DelayNotification::GetInitialQueueTime(now) +
               TimeSpan::FromSeconds(std::exchange(seconds, std::nullopt).value_or(0));
    }

    static void Describe(TypeDescription<RuledNotification> type) { type.Base<DelayNotification>().Abstract(); }

protected:
    // When that happens. None: it is not the time for this reminder.
    virtual Seconds SecondsFromNow() = 0;
    // While the timebox runs.
    static Seconds SecondsLeftOf(std::string_view timebox);

    // The rule says it where what the reminder tells of ends.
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
