/*
 * Decides when to remind the player of live events, and with which words. The simple reminders
 * look up their model through FirstEvent or FirstActiveQuest and return a wait in seconds, or
 * nullopt for none. The classes further down build on EventNotification or
 * EventBeforeEndNotification instead: they narrow the base class's conditions or replace its
 * message, and leave the rest to it. Models differ in their units, so times in milliseconds are
 * converted before they are returned.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/LiveEvents/ColorScramble/IColorScrambleGemModel.h"
#include "Game/LiveEvents/HintWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/Keno/IKenoGemModel.h"
#include "Game/LiveEvents/PiggyBank/IPiggyBankQuestModel.h"
#include "Game/LiveEvents/TierChallenge/ITierChallengeModels.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Text/ITranslationService.h"

// Reminders of live events.
namespace Tarrowby {

using Seconds = std::optional<int64_t>;

// Doesn't itself ask whether the event is active, unlike what FirstActiveQuest requests. A
// reminder that depends on this must check the model, as the ones for Keno and the piggy bank do.
// Without a manager the result is null.
template <typename T>
static T *FirstEvent() {
    const auto *events = FindService<Norvex::IEventModelManager>();
    return events ? events->GetFirstEventByType<T>() : nullptr;
}
template <typename T>
static T *FirstActiveQuest() {
    const auto *quests = FindService<Norvex::IQuestModelManager>();
    return quests ? quests->GetFirstActiveQuest<T>() : nullptr;
}

// --- Words ---

REMINDER(HintWordsBonusStartNotification) {
    const auto *words = FirstActiveQuest<IHintWordsQuestModel>();
    // A bonus that is already available needs no announcement, even if another one is coming up.
    const bool isAhead = words && !words->BonusAvailable() && words->HasUpcomingBonus();
    return isAhead ? Seconds(words->SecondsUntilUpcomingBonus()) : std::nullopt;
}
REMINDER(HintWordsBonusEndNotification) {
    const auto *words = FirstActiveQuest<IHintWordsQuestModel>();
    // The wait is the bonus's whole remaining time, so the reminder is due no earlier than its
    // end. ColorScrambleBonusEndNotification, by contrast, comes while some time is still left.
    return words && words->BonusActivated() ? Seconds(words->BonusTimeLeftSeconds()) : std::nullopt;
}

// --- Colours ---

static const MultiTimedEventBonusComponent *ColorScrambleBonuses() {
    const auto *colors = FirstEvent<IColorScrambleGemModel>();
    // The null of a missing event is passed on, so that both reminders below need to check just
    // one pointer.
    return colors ? colors->TimedBonuses() : nullptr;
}

REMINDER(ColorScrambleBonusStartNotification) {
    const MultiTimedEventBonusComponent *bonuses = ColorScrambleBonuses();
    // The optional is returned as it is: if the component finds no next bonus, there is no
    // reminder.
    return bonuses ? bonuses->TryGetShortestTimeUntilNextBonus() : std::nullopt;
}
// Its time runs low.
REMINDER(ColorScrambleBonusEndNotification) {
    const MultiTimedEventBonusComponent *bonuses = ColorScrambleBonuses();
    const auto time = bonuses ? bonuses->TryGetActivatedBonusTimeInfo() : std::nullopt;
    // ILowTimeProvider reckons in milliseconds, the bonus in seconds, hence the factor of 1000. If
    // the time is low already, the moment for this reminder has passed.
    if (!time || Norvex::ILowTimeProvider::IsOnLowTime(time->secondsLeft * 1000, time->durationSeconds * 1000))
        return std::nullopt;
    const int64_t threshold = Norvex::ILowTimeProvider::LowTimeThreshold(time->durationSeconds * 1000);
    // Waits until the low time begins. With 3600 seconds left and a threshold of 600000
    // milliseconds, the result is 3600 - 600 = 3000 seconds. The lower bound of 0 keeps the
    // reminder from being dated back.
    return std::max<int64_t>(0, time->secondsLeft - threshold / 1000);
}

// --- Numbers ---

REMINDER(KenoDrawingNotification) {
    const auto *keno = FirstEvent<IKenoGemModel>();
    const bool isAwaited = keno && keno->IsActiveWithTimeLeft() && keno->HasSubmittedCard();
    // TimeLeft is in milliseconds here, and the division drops the fraction: 90500 becomes 90
    // seconds. Without a submitted card the player has no stake in the drawing, so there is no
    // reminder.
    return isAwaited ? Seconds(keno->TimeLeft() / 1000) : std::nullopt;
}

// --- Others, which name the class of their event ---

class PiggyBankFullNotification final : public EventNotification {
public:
    bool CanQueue() override {
        // The general conditions of the base class come first; a full bank can't override them.
        if (!EventNotification::CanQueue())
            return false;
        const auto *bank = FirstEvent<IPiggyBankQuestModel>();
        return bank && bank->IsActive() && bank->HasMetMaxCoins();
    }
    static void Describe(TypeDescription<PiggyBankFullNotification> type) { type.Base<EventNotification>(); }
};
DESCRIBED_TYPE(PiggyBankFullNotification, "Tarrowby.PiggyBankFullNotification")

// To a player who hasn't joined the challenge. It is queued once for each.
class BakingChallengeStartNoOptInNotification final : public EventNotification {
public:
    bool CanQueue() override {
        // The current event is looked at only after the base class has agreed. The cast gives null
        // for an event without an opt-in, and the check below then refuses it together with a null
        // model.
        auto *challenge =
            EventNotification::CanQueue() ? dynamic_cast<ITierChallengeOptInQuestModel *>(currentEventModel) : nullptr;
        if (!challenge || challenge->OptedIn() || challenge->StartNotificationSent())
            return false;
        // CanQueue has a lasting effect here: it marks the challenge as announced when it agrees,
        // not when the notification is shown. A second call for the same challenge returns false,
        // so don't call it just to find out whether the reminder is possible.
        challenge->SetStartNotificationSent(true);
        Norvex::ServiceRef<User>()->ApplyChanges();
        return true;
    }
    static void Describe(TypeDescription<BakingChallengeStartNoOptInNotification> type) {
        type.Base<EventNotification>();
    }
};
DESCRIBED_TYPE(BakingChallengeStartNoOptInNotification, "Tarrowby.BakingChallengeStartNoOptInNotification")

class TimeboxModelBeforeEndNotification final : public EventBeforeEndNotification {
public:
    bool CheckConditions(Norvex::IEventModel &eventModel) const override {
        const auto *timebox = dynamic_cast<const Norvex::AbstractTimeboxModel *>(&eventModel);
        // An event that isn't a timebox gives null in the cast and is refused. The Id must match
        // exactly before the base class's conditions are tested, so one notification covers one
        // kind of timebox.
        return timebox && timebox->Id() == timeboxEventType && EventBeforeEndNotification::CheckConditions(eventModel);
    }
    static void Describe(TypeDescription<TimeboxModelBeforeEndNotification> type) {
        type.Base<EventBeforeEndNotification>().Field<&TimeboxModelBeforeEndNotification::timeboxEventType>(
            "timeboxEventType");
    }

private:
    // The Id of the timebox that this notification is about. It is set through the description
    // above.
    std::string timeboxEventType;
};
DESCRIBED_TYPE(TimeboxModelBeforeEndNotification, "Tarrowby.TimeboxModelBeforeEndNotification")

// --- Those that address the player by his first name ---

// As the social network knows it; empty for a guest.
static std::string PlayersFirstName() {
    const auto *network = FindService<Norvex::IFacebookService>();
    const auto *profiles = FindService<Norvex::IFacebookProfileService>();
    // The profile is asked for only if both services are there and the player is logged in. A
    // logged-in player without a profile ends up with an empty name too, and so gets the guest's
    // text.
    const auto user = network && network->LoggedIn() && profiles ? profiles->User() : nullptr;
    return user ? user->FirstName() : "";
}

// Picks between two texts by whether the name is known. With a base message of "ends", a known
// player gets the text "ends" with his name filled in, and a guest gets "ends_guest". Both keys
// must have a translation.
class UserNameEventEndNotification final : public EventBeforeEndNotification {
public:
    std::string Message() const override {
        const std::string name = PlayersFirstName();
        const auto texts = Norvex::Services::Translation();
        return name.empty() ? texts->Translate(GetBaseMessage() + "_guest") : texts->Translate(GetBaseMessage(), name);
    }
    static void Describe(TypeDescription<UserNameEventEndNotification> type) {
        type.Base<EventBeforeEndNotification>();
    }
};
DESCRIBED_TYPE(UserNameEventEndNotification, "Tarrowby.UserNameEventEndNotification")

class TeamworkTreasureEndNotification final : public EventBeforeEndNotification {
public:
    std::string Message() const override {
        const std::string name = PlayersFirstName();
        const auto texts = Norvex::Services::Translation();
        // The name is passed even when it is empty, so the event's name remains the second
        // argument in both texts. It is translated first, because the outer text takes it as
        // finished words and not as a key.
        return texts->Translate(GetBaseMessage() + (name.empty() ? "_guest" : ""), name,
                                texts->Translate(eventStringName));
    }
    static void Describe(TypeDescription<TeamworkTreasureEndNotification> type) {
        type.Base<EventBeforeEndNotification>().Field<&TeamworkTreasureEndNotification::eventStringName>(
            "eventStringName");
    }

private:
    // The key of the event's name.
    std::string eventStringName;
};
DESCRIBED_TYPE(TeamworkTreasureEndNotification, "Tarrowby.TeamworkTreasureEndNotification")

}
