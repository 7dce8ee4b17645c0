#pragma once

#include "Game/Notifications/Kinds/BaseLocalNotification.h"

#include "Foundation/Describe.h"

#include <optional>

namespace Tarrowby {

// A notification that comes SecondsFromNow plus delayInSeconds after the player has left.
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
    // Returns the time that CanQueue has found, plus the delay. Without a call of CanQueue right before, the delay
    // counts from now.
    DateTime GetInitialQueueTime(const DateTime &now) final {
        return DelayNotification::GetInitialQueueTime(now) +
               TimeSpan::FromSeconds(std::exchange(seconds, std::nullopt).value_or(0));
    }

    static void Describe(TypeDescription<RuledNotification> type) { type.Base<DelayNotification>().Abstract(); }

protected:
    // The seconds until the thing happens that the reminder is about; nullopt if there is nothing to remind of.
    virtual Seconds SecondsFromNow() = 0;
    // Nullopt if the timebox isn't running.
    static Seconds SecondsLeftOf(std::string_view timebox);

    // The seconds until it is too late for the reminder; nullopt if it never is. Set by SecondsFromNow.
    Seconds secondsUntilOver;

private:
    Seconds seconds;
};

// Defines a reminder by its SecondsFromNow alone, which is enough for most:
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
