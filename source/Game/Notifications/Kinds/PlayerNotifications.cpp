/*
 * Works out when reminders that depend on the player's own progress, hearts or clock are due.
 * Those made with REMINDER return a wait in seconds, which the base class adds to its delay. The
 * two that derive from BaseLocalNotification compute a full date themselves in
 * GetInitialQueueTime.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/Player/User.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"

// Reminders for new players, about restored hearts, and at set times of day.
namespace Tarrowby {

using Norvex::DateTimeUtil;
using Norvex::ServiceRef;

static std::optional<int64_t> AtOnceIf(bool isWanted) { return isWanted ? std::optional<int64_t>(0) : std::nullopt; }

// --- New players ---

REMINDER(NuxCollectionReminderNotification) { return AtOnceIf(PlayersUnlockedLevel() < 23); }
// An unlocked episode of 2 still passes and 3 doesn't, while the next-day reminder below accepts 3
// as well.
REMINDER(NuxIntradayReminderNotification) { return AtOnceIf(ServiceRef<User>()->UnlockedEpisode() < 3); }
REMINDER(NuxNextDayReminderNotification) { return AtOnceIf(ServiceRef<User>()->UnlockedEpisode() < 4); }

class AfterInstallationNotification final : public BaseLocalNotification {
public:
    // A due time that has been reached is refused, so the reminder isn't queued for the past.
    bool CanQueue() override { return BaseLocalNotification::CanQueue() && Due() > DateTimeUtil::GetUnixTime(); }
    DateTime GetInitialQueueTime(const DateTime &now) override {
        // Only the span until the due time is taken from the server's clock. Adding it to now
        // keeps the result on the caller's clock, even if the two differ.
        return now + (DateTime::FromUnixSeconds(Due()) - ServersTime::Now());
    }
    static void Describe(TypeDescription<AfterInstallationNotification> type) {
        type.Base<BaseLocalNotification>().Fields<&AfterInstallationNotification::secondsAfterInstallation>();
    }

private:
    int64_t Due() const { return ServiceRef<User>()->Sessions().InstallDate() + secondsAfterInstallation; }

    int32_t secondsAfterInstallation = 0;
};
DESCRIBED_TYPE(AfterInstallationNotification, "Tarrowby.AfterInstallationNotification")

// --- Hearts ---

// Comes when all hearts are back and the time for one more has passed.
REMINDER(LivesRestoredNotification) {
    const Hearts &hearts = ServiceRef<User>()->GetComponent<WendalInventory>()->hearts;
    // With full hearts there is nothing to wait for. Otherwise, 3000 seconds until full and 1800
    // for each heart give 4800.
    if (!hearts.IsBelowSoftCap())
        return std::nullopt;
    return hearts.SecondsUntilFullHearts() + hearts.SecondsPerHeart();
}

// --- The time of the day ---

class TimeOfDayNotification final : public BaseLocalNotification {
public:
    DateTime GetInitialQueueTime(const DateTime &now) override {
        const DateTime today = now.Date() + TimeSpan::FromSeconds(secondsAfterMidnight);
        // For 68400, which is 19:00, a call at 18:00 gives today, but one at 19:00 sharp gives
        // tomorrow, since the time must lie strictly ahead.
        return today > now ? today : today.AddDays(1);
    }
    static void Describe(TypeDescription<TimeOfDayNotification> type) {
        type.Base<BaseLocalNotification>().Fields<&TimeOfDayNotification::secondsAfterMidnight>();
    }

private:
    int32_t secondsAfterMidnight = 0;
};
DESCRIBED_TYPE(TimeOfDayNotification, "Tarrowby.TimeOfDayNotification")

}
