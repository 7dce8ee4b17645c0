/*
 * Turns events about timeboxes and about lives sent between friends into the events that analytics
 * report. Two of the handlers subscribe in Initialize, after calling that of the base class, and
 * dispatch their results through the same eventService that brought the original event. Neither
 * keeps state between events, so each report depends only on the event at hand and the model or
 * message it carries. The third handler takes part in none of this.
 */
#include "Game/Analytics/AnalyticsEventsHandler.h"
#include "Game/Analytics/AnalyticsUtil.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/Inbox/InboxMessageTypes.h"
#include "Game/Player/Records/Inbox.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Math.h"

namespace Tarrowby {

using namespace Norvex;

// Reports timeboxes, such as unlimited hearts or a sale, as tasks.
class TimeboxAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // Marks names that have no mapping: an ID of "hearts" becomes "timed_hearts".
    static constexpr std::string_view TIMED = "timed_";

    void Initialize() override {
        AbstractAnalyticsEventsHandler::Initialize();
        using Self = TimeboxAnalyticsEventsHandler;
        eventService->AddEventHandler<TimeboxEventStartedEvent>(this, &Self::OnTimeboxEventStarted);
        eventService->AddEventHandler<TimeboxEventUpdatedEvent>(this, &Self::OnTimeboxEventUpdated);
    }
    static void Describe(TypeDescription<TimeboxAnalyticsEventsHandler> type) {
        type.Base<AbstractAnalyticsEventsHandler>();
    }

private:
    static std::string NameOf(const ITimeboxEventModel &timebox) {
        return AnalyticsUtil::GetMapping(AnalyticsMapping::TimedRewards, timebox.Id())
            .value_or(std::string(TIMED) + timebox.Id());
    }
    void OnTimeboxEventStarted(TimeboxEventStartedEvent &started) {
        TimeboxStartEvent event;
        event.EventId = NameOf(*started.Model);
        // At the start, the whole time left is the goal of the task, and no progress is set yet.
        event.TaskRequiredQuantity = int32_t(started.Model->TimeLeft());
        eventService->Dispatch(event);
    }
    // Reports the duration that was added last, "d". The time left may be longer, since it includes what was left
    // before.
    void OnTimeboxEventUpdated(TimeboxEventUpdatedEvent &updated) {
        // A missing or unreadable "d" counts as 0 and so sends no event. The check also keeps zero
        // from being the divisor below.
        const int32_t duration = Lenient<int32_t>(updated.Model->Data(), "d").value_or(0);
        if (duration < 1)
            return;
        TimeboxUpdateEvent event;
        event.EventId = NameOf(*updated.Model);
        event.TaskRequiredQuantity = duration;
        // With a duration of 3600 and 2700 left, 900 has passed. With 5000 left, the difference is
        // -1400 and is raised to 0.
        event.TaskCurrentQuantity = std::max(0, duration - int32_t(updated.Model->TimeLeft()));
        // The casts avoid whole-number division, in which 900 / 3600 would be 0. As it is, 0.25 *
        // 100 gives 25.
        event.CompletionRate = Math::RoundToInt(float(*event.TaskCurrentQuantity) / float(duration) * 100);
        eventService->Dispatch(event);
    }
};
DESCRIBED_TYPE(TimeboxAnalyticsEventsHandler, "Tarrowby.TimeboxAnalyticsEventsHandler")

// Reports lives that the player and his friends ask for or send each other, with one analytics event for each friend.
class SocialGiftEventHandler final : public AbstractAnalyticsEventsHandler {
public:
    void Initialize() override {
        AbstractAnalyticsEventsHandler::Initialize();
        eventService->AddEventHandler<SocialEventSent>(this, &SocialGiftEventHandler::OnSocialEventSent);
        eventService->AddEventHandler<SocialEventReceived>(this, &SocialGiftEventHandler::OnSocialEventReceived);
    }
    static void Describe(TypeDescription<SocialGiftEventHandler> type) { type.Base<AbstractAnalyticsEventsHandler>(); }

private:
    using Types = WendalInboxMessageType;

    // Two message types count as a request. An event without a message is neither a request nor a
    // gift, so both handlers below ignore it.
    static bool IsRequest(const SocialEventBase &event) {
        return event.Message &&
               (event.Message->type == Types::REQUEST_LIFE || event.Message->type == Types::REQUEST_LIFE_V3);
    }
    static bool IsGift(const SocialEventBase &event) {
        return event.Message && (event.Message->type == Types::LIFE || event.Message->type == Types::SEND_LIFE_V3);
    }

    // Messages of other types end here without an analytics event.
    void OnSocialEventSent(SocialEventSent &event) {
        if (IsRequest(event))
            TellEachFriend<SentSocialGiftRequestEvent>(event);
        else if (IsGift(event))
            TellEachFriend<SentSocialGiftEvent>(event);
    }
    // Requests and gifts need the same fields, so one template fills either event. Three friends
    // give three events with the same RequestId and an amount of 1 each; an empty list gives none.
    template <typename Event>
    void TellEachFriend(const SocialEventSent &sent) {
        for (const std::string &recipient : sent.FriendIds) {
            Event event;
            event.RequestId = sent.RequestId;
            event.Currency = Store::Currencies::HEARTS;
            event.GiftId = sent.GiftId;
            event.RecipientId = recipient;
            event.Amount = 1;
            eventService->Dispatch(event);
        }
    }
    void OnSocialEventReceived(SocialEventReceived &received) {
        // Requests and gifts lead to the same event here. Its amount is taken from the received
        // event, not fixed at 1 as for sent ones.
        if (!IsRequest(received) && !IsGift(received))
            return;
        ReceivedSocialGiftEvent event;
        event.Sender = received.Sender;
        event.GiftId = received.GiftId;
        event.Currency = Store::Currencies::HEARTS;
        event.Amount = received.Amount;
        eventService->Dispatch(event);
    }
};
DESCRIBED_TYPE(SocialGiftEventHandler, "Tarrowby.SocialGiftEventHandler")

// Reports nothing, since SocialConnectTracker does.
class SocialAnalyticsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // Leaves out the Initialize of the base class, which the other handlers here call, and adds no
    // event handlers.
    void Initialize() override {}
    void OnAnalyticsReady() {}
    static void Describe(TypeDescription<SocialAnalyticsEventsHandler> type) {
        type.Base<AbstractAnalyticsEventsHandler>();
    }
};
DESCRIBED_TYPE(SocialAnalyticsEventsHandler, "Tarrowby.SocialAnalyticsEventsHandler")

}
