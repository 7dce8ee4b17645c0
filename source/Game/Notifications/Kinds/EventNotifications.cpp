/*
 * Defines reminders that come before a timebox or live event ends, and one that addresses the
 * player by name. TimeboxBeforeEndNotification asks the timebox service for the time left, whereas
 * the other two inherit the choice of an event model and the delay from
 * EventBeforeEndNotification, and change only the condition or the text.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Text/ITranslationService.h"

// Reminders that fit many kinds of events, and functions that other reminders use, too.
namespace Tarrowby {

// Takes the timer's TimeLeft as seconds, without the division by 1000 that event models need. An
// inactive timebox gives nullopt rather than 0.
RuledNotification::Seconds RuledNotification::SecondsLeftOf(std::string_view timebox) {
    const auto timer = Norvex::ServiceRef<Norvex::ITimeboxService>()->GetEvent(timebox);
    return timer->IsActive() ? Seconds(timer->TimeLeft()) : std::nullopt;
}

// Each step depends on the one before: the profile is only asked for while a network service
// exists and the player is logged in. If any part is absent, the name is empty.
std::string EventBeforeEndNotification::PlayersFirstName() {
    const auto *network = FindService<Norvex::IFacebookService>();
    const auto *profiles = FindService<Norvex::IFacebookProfileService>();
    const auto user = network && network->LoggedIn() && profiles ? profiles->User() : nullptr;
    return user ? user->FirstName() : "";
}

class TimeboxBeforeEndNotification final : public RuledNotification {
public:
    static void Describe(TypeDescription<TimeboxBeforeEndNotification> type) {
        type.Base<RuledNotification>()
            .Fields<&TimeboxBeforeEndNotification::timeInSeconds, &TimeboxBeforeEndNotification::timeboxEventType>();
    }

private:
    Seconds SecondsFromNow() override {
        // Also stores the time left when no reminder results, so no value from an earlier call
        // remains. With 5000 seconds left and timeInSeconds at 3600, the answer is 1400; with
        // exactly 3600 left it is nullopt.
        const Seconds left = secondsUntilOver = SecondsLeftOf(timeboxEventType);
        return left && timeInSeconds < *left ? Seconds(*left - timeInSeconds) : std::nullopt;
    }

    int64_t timeInSeconds = 0;
    std::string timeboxEventType;
};
DESCRIBED_TYPE(TimeboxBeforeEndNotification, "Tarrowby.TimeboxBeforeEndNotification")

class TimeboxModelBeforeEndNotification final : public EventBeforeEndNotification {
public:
    // Narrows the inherited search to one timebox. A model of another class makes the cast null
    // and is passed over, so CanQueue goes on to the next event.
    bool CheckConditions(Norvex::IEventModel &eventModel) const override {
        const auto *timebox = dynamic_cast<const Norvex::AbstractTimeboxModel *>(&eventModel);
        return timebox && timebox->Id() == timeboxEventType && EventBeforeEndNotification::CheckConditions(eventModel);
    }
    static void Describe(TypeDescription<TimeboxModelBeforeEndNotification> type) {
        type.Base<EventBeforeEndNotification>().Fields<&TimeboxModelBeforeEndNotification::timeboxEventType>();
    }

private:
    std::string timeboxEventType;
};
DESCRIBED_TYPE(TimeboxModelBeforeEndNotification, "Tarrowby.TimeboxModelBeforeEndNotification")

class UserNameEventEndNotification final : public EventBeforeEndNotification {
public:
    std::string Message() const override {
        // Read when the text is built, so the login state at that moment decides. A guest gets the
        // text whose key ends in "_guest", so each message key, for either platform, needs a
        // second entry in the translations.
        const std::string name = PlayersFirstName();
        const auto texts = Norvex::Services::Translation();
        return name.empty() ? texts->Translate(GetBaseMessage() + "_guest") : texts->Translate(GetBaseMessage(), name);
    }
    static void Describe(TypeDescription<UserNameEventEndNotification> type) {
        type.Base<EventBeforeEndNotification>();
    }
};
DESCRIBED_TYPE(UserNameEventEndNotification, "Tarrowby.UserNameEventEndNotification")

}
