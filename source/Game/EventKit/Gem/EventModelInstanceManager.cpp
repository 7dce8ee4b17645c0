#include "Game/EventKit/Gem/EventModelInstanceManager.h"

#include "Game/EventKit/Gem/ConfiguredGemModel.h"
#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Popups/EventsInPopups.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/Launch/NetworkOfflineExceptionHandler.h"
#include "Game/Rewards/UnclaimedRewardsService.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// --- All event managers ---

EventModelInstanceManager::EventModelInstanceManager() {
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &EventModelInstanceManager::OnAppInitialized));
}

void EventModelInstanceManager::OnAppInitialized() {
    modelInstanceManagers.push_back(std::make_unique<GemModelInstanceManager>());
    // Events can only end once the servers' time is known, so they are refreshed then. Waiting for the end of the frame
    // lets them first correct the dates that they took from the device's clock.
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) {
                                        Services::Async()->AtEndOfFrame(Delegate(
                                            this, &EventModelInstanceManager::RefreshEventModelInstanceManagers));
                                    }});
    Services::Event()->AddEventHandler<ReactivationChanged>(
        this, &EventModelInstanceManager::RefreshEventModelInstanceManagers);
}

void EventModelInstanceManager::RefreshEventModelInstanceManagers() {
    for (const auto &manager : modelInstanceManagers)
        manager->RefreshModelInstances();
}

bool EventModelInstanceManager::AreEventsComing() const {
    return std::ranges::any_of(modelInstanceManagers, &IModelInstanceManager::AreEventsComing);
}

IComponentHolder *EventModelInstanceManager::GetModel(const Type &type) const {
    for (const auto &manager : modelInstanceManagers)
        if (IComponentHolder *model = manager->Get(type))
            return model;
    return nullptr;
}

void EventModelInstanceManager::Describe(TypeDescription<EventModelInstanceManager> type) {
    type.Interface<IEventModelInstanceManager>().Constructor<>();
}
DESCRIBED_TYPE(EventModelInstanceManager, "Tarrowby.EventModelInstanceManager")

// --- Fetching ---

GemModelInstanceManager::GemModelInstanceManager() {
    EventService &events = *Services::Event();
    events.AddEventHandler<PlayerIdChanged>(this, &GemModelInstanceManager::OnPlayerIdChanged);
    events.AddEventHandler<GemModelTerminatedEvent>(this, &GemModelInstanceManager::FetchEvents);
    events.AddEventHandler<FeatureService::FeatureStateChangeEvent>(this,
                                                                    &GemModelInstanceManager::HandleRefreshEvents);
    events.AddEventHandler<PopupClosedEvent>(this, &GemModelInstanceManager::OnPopupClosed);
    events.AddEventHandler<NetworkOnline>(this, &GemModelInstanceManager::RetryFailed);
    events.AddEventHandler<PlayerSignedIn>(this, &GemModelInstanceManager::RetryFailed);
}

TBGemModelManager &GemModelInstanceManager::ModelManager() { return *ServiceRef<TBGemModelManager>(); }

IComponentHolder *GemModelInstanceManager::Get(const Type &type) const {
    return ModelManager().TryGetModelByType(type);
}

void GemModelInstanceManager::OnPlayerIdChanged() {
    ++playerChanges;
    ServiceRef<GemServiceWrapper>()->RemoveAllOfflineEvents();
    ModelManager().RemoveModelInstances();
    FetchEvents();
}

static std::vector<GemUserEventState> StatesWithModel() {
    using enum GemUserEventState;
    return {Upcoming, Ready, AwaitingGroup, InProgress, Completed};
}

void GemModelInstanceManager::FetchEvents() {
    isAnswerComing = true;
    const auto receive = [this, asked = playerChanges](const EventList &events) {
        if (asked != playerChanges)
            return;
        OnAnswered(std::ranges::any_of(events, [](const auto &event) { return event->Offline; }));
        OnGetUserEventsReceived(events);
    };
    ServiceRef<GemServiceWrapper>()->GetUserEvents(StatesWithModel(), {this, receive},
                                                   {this, [this] { OnAnswered(true); }});
    if (!isAnswered && patience.IsOver())
        patience = Services::Async()->AfterDelay(PATIENCE, Delegate(this, &GemModelInstanceManager::TakeKeptEvents));
}

void GemModelInstanceManager::OnAnswered(bool isFailure) {
    isAnswered = true;
    isAnswerComing = false;
    hasFailed = isFailure;
}

// Uses the device's copies of the events if the servers haven't answered yet, since signing in may take long. A later
// answer replaces the copies.
void GemModelInstanceManager::TakeKeptEvents() {
    const EventList kept =
        isAnswered ? EventList() : ServiceRef<GemServiceWrapper>()->KeptUserEvents(StatesWithModel());
    if (kept.empty())
        return;
    hasFailed = true;
    OnGetUserEventsReceived(kept);
}

void GemModelInstanceManager::RetryFailed() {
    if (hasFailed)
        HandleRefreshEvents();
}

bool GemModelInstanceManager::PassesRefreshTimerCheck(bool isForced) {
    if (!isForced && refreshTimer && refreshTimer->Elapsed() < TimeSpan::FromMilliseconds(refreshTimeMillis))
        return false;
    refreshTimer.emplace();
    return true;
}

void GemModelInstanceManager::RefreshModelInstances() { HandleRefreshEvents(); }

void GemModelInstanceManager::HandleRefreshEvents() {
    if (PassesRefreshTimerCheck())
        FetchEvents();
    else if (refreshGemEventsRoutine.IsOver())
        refreshGemEventsRoutine = Services::Async()->StartRoutine(RefreshGemEventsLater());
}

Routine GemModelInstanceManager::RefreshGemEventsLater() {
    co_await WaitForSeconds(refreshTimeMillis / 1000);
    FetchEvents();
}

// --- Received events ---

// Logs an exception and returns false, so that a model that fails doesn't stop the others.
static bool Try(const std::function<void()> &step) {
    try {
        step();
        return true;
    } catch (...) {
        CaughtExceptionLogger::Error<GemModelInstanceManager>();
        return false;
    }
}

// Whether the event has ended before the player has begun it, so that he sees nothing of it. The event's state isn't
// changed, since he may have played it on another device.
static bool IsMissed(const Kelvane::GemSdk::GemUserEvent &event) {
    const auto &start = event.StartedAt, &end = event.EndsAt;
    if (!end || (start && *start < *end))
        return false;
    // Offline, the event may only seem to be over, because the device's clock is ahead. So the time last heard from the
    // servers decides.
    const bool isOver =
        event.Offline ? LastHeardTime::MillisecondsLeft(end->UnixMilliseconds()) < 1 : *end < ServersTime::Now();
    return isOver && !GemUtil::HasWon(event) && !Lenient<bool>(event.Data, ConfiguredGemModel::PLAYED).value_or(false);
}

void GemModelInstanceManager::OnGetUserEventsReceived(const EventList &received) {
    using enum GemUserEventState;
    ServiceRef<GemServiceWrapper>()->SettleDebts(received);
    // Leaves out events that are over, even if the servers don't know that yet.
    EventList events;
    std::ranges::copy_if(received, std::back_inserter(events), [](const IGemModel::UserEvent &event) {
        return event->State != Rewarded && !IsMissed(*event);
    });
    const EventList keptOpen = WithThoseInPopups(events);
    hasModelsForPopups = keptOpen.size() > events.size();
    ModelManager().RemoveModelInstances(keptOpen);
    for (const GemUserEventState state : {Completed, InProgress, Ready, Upcoming})
        HandleGemUserEventStateEvents(state, events);

    for (const IGemModel::UserEvent &event : events)
        if (IGemModel *model = ModelManager().TryGetModelByGemEvent(event);
            model && event->State == Ready && !IsStarting(*model))
            StartModel(*model);
    announcement.Stop();
    announcement = Services::Async()->StartRoutine(Announce());
}

// Whether the model shows its rewards by itself, and still has some to show.
static bool HasRewardsToShow(IGemModel &model) {
    const ServiceRef<IRewardFlowManager> rewards;
    return rewards && dynamic_cast<const IShowsItsRewards *>(&model) && model.IsActive() &&
           rewards->HasRewards({model.RewardSource()});
}

GemModelInstanceManager::EventList GemModelInstanceManager::WithThoseInPopups(const EventList &events) const {
    EventList all = events;
    for (const auto &[uuid, model] : ModelManager().Models())
        if (std::ranges::count(events, uuid, [](const auto &event) { return event->Uuid; }) == 0 &&
            (EventsInPopups::Has(uuid) || HasRewardsToShow(dynamic_cast<IGemModel &>(*model))))
            all.push_back(dynamic_cast<const IGemModel &>(*model).GemUserEvent());
    return all;
}

// Waits for the end of the frame, since the closed popup may have led to another one.
void GemModelInstanceManager::OnPopupClosed() {
    if (hasModelsForPopups)
        Services::Async()->AtEndOfFrame(Delegate(this, &GemModelInstanceManager::HandleRefreshEvents));
}

void GemModelInstanceManager::HandleGemUserEventStateEvents(GemUserEventState state, const EventList &events) {
    for (const IGemModel::UserEvent &event : events) {
        if (event->State != state)
            continue;
        IGemModel *model = ModelManager().TryGetModelByGemEvent(event);
        if (!model)
            model = ModelManager().TryCreateModelInstance(event);
        if (model)
            Try([&] { model->SetGemUserEvent(event); });
    }
}

// Announces the events once all have started. Contests need the servers for that, so after a while the others are
// announced without them.
Routine GemModelInstanceManager::Announce() {
    const auto isWhole = [this] {
        return std::ranges::none_of(starting, [](const Ref<IGemModel> &model) { return bool(model); });
    };
    for (float seconds = 0; seconds < PATIENCE && !isWhole(); seconds += FrameTime::Delta())
        co_await NextFrame();
    if (!isWhole()) {
        RefreshAndAnnounce();
        co_await WaitUntil(isWhole);
    }
    RefreshAndAnnounce();
}

void GemModelInstanceManager::RefreshAndAnnounce() const {
    using enum GemUserEventState;
    GemModelsUpdatedEvent updated;
    for (IGemModel *model :
         ModelManager().GetModelInstancesInStates({Upcoming, Ready, AwaitingGroup, InProgress, Completed}))
        if (!IsStarting(*model) && Try([&] { model->Refresh(); }))
            updated.GemModelsUpdated.push_back(model);
    Services::Event()->Dispatch(updated);
}

// --- Starting events ---

bool GemModelInstanceManager::IsStarting(const IGemModel &model) const {
    return std::ranges::count(starting, &model, &Ref<IGemModel>::Get) > 0;
}

void GemModelInstanceManager::StartModel(IGemModel &model) {
    starting.emplace_back(&model);
    bool isStarting = false;
    Try([&] {
        isStarting = model.ValidateAndStart(Delegate(this, &GemModelInstanceManager::OnStartReadyModelSuccess),
                                            Delegate(this, &GemModelInstanceManager::OnStartReadyModelFail));
    });
    if (!isStarting)
        OnStartAnswered(model);
}

void GemModelInstanceManager::OnStartAnswered(const IGemModel &model) {
    std::erase_if(starting, [&](const Ref<IGemModel> &other) { return !other || other.Get() == &model; });
}

void GemModelInstanceManager::OnStartReadyModelSuccess(IGemModel &model) {
    Services::GetLogger<GemModelInstanceManager>().Info(
        "GemModelInstanceManager start gem event success, id: {0} of type: {1}", model.GemUserEvent()->Id,
        GemUserEventExtensions::GetClassName(*model.GemUserEvent()).value_or(""));
    Try([&] { model.Activate(); });
    OnStartAnswered(model);
}

void GemModelInstanceManager::OnStartReadyModelFail(IGemModel &model, const std::exception_ptr &failure) {
    // Two cases aren't logged as errors: without a connection, the event begins later; and if "failure" is null, it has
    // begun already.
    const bool isExpected = !failure || NetworkOfflineExceptionHandler::IsNetworkOfflineException(failure);
    Services::GetLogger<GemModelInstanceManager>().Log(
        isExpected ? LogLevel::Info : LogLevel::Error,
        "GemModelInstanceManager start gem event failed due to exception {0}, id: {1} of type: {2}",
        failure ? MessageOf(failure) : "", model.GemUserEvent()->Id,
        GemUserEventExtensions::GetClassName(*model.GemUserEvent()).value_or(""));
    OnStartAnswered(model);
}

}
