#include "Game/EventKit/Gem/EventModelInstanceManager.h"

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

namespace Tarrowby {

using namespace Norvex;

// --- All families ---

EventModelInstanceManager::EventModelInstanceManager() {
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &EventModelInstanceManager::OnAppInitialized));
}

void EventModelInstanceManager::OnAppInitialized() {
    modelInstanceManagers.push_back(std::make_unique<GemModelInstanceManager>());
    // Only then does any event end. By the end of the frame all have settled what they had dated themselves.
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

// Signing in may take long, and without a connection it does. What is answered later takes their place.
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

// --- The events that came ---

// A model that fails must not keep the others from their events.
static bool Try(const std::function<void()> &step) {
    try {
        step();
        return true;
    } catch (...) {
        CaughtExceptionLogger::Error<GemModelInstanceManager>();
        return false;
    }
}

// It has ended before it began for the player, who sees nothing of it. Its state stays: he may have played it on
// another device.
static bool IsMissed(const Kelvane::GemSdk::GemUserEvent &event) {
    const auto &start = event.StartedAt, &end = event.EndsAt;
    return end && *end < ServersTime::Now() && !(start && *start < *end);
}

void GemModelInstanceManager::OnGetUserEventsReceived(const EventList &received) {
    using enum GemUserEventState;
    ServiceRef<GemServiceWrapper>()->SettleDebts(received);
    // The device's copy of an event may have gone further than the server's.
    EventList events;
    std::ranges::copy_if(received, std::back_inserter(events), [](const IGemModel::UserEvent &event) {
        return event->State != Rewarded && !IsMissed(*event);
    });
    const EventList keptOpen = WithThoseInPopups(events);
    hasModelsForPopups = keptOpen.size() > events.size();
    ModelManager().RemoveModelInstances(keptOpen);
    for (const GemUserEventState state : {Completed, InProgress, Ready, Upcoming})
        HandleGemUserEventStateEvents(state, events);

    const Models ready = ModelManager().GetModelInstancesInStates({Ready});
    const Models others = ModelManager().GetModelInstancesInStates({Upcoming, AwaitingGroup, InProgress, Completed});
    if (ready.empty())
        RefreshAndAnnounce(others);
    else if (startReadyModelsRoutine.IsOver())
        // One that still runs tells of its own models when it ends.
        startReadyModelsRoutine = Services::Async()->StartRoutine(
            StartAllReadyModels({ready.begin(), ready.end()}, {others.begin(), others.end()}));
}

// It still shows by itself what it has paid, and has not done so yet.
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

// What the popup has led to may be another one.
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

void GemModelInstanceManager::RefreshAndAnnounce(const Models &models) {
    GemModelsUpdatedEvent updated;
    for (IGemModel *model : models)
        if (Try([&] { model->Refresh(); }))
            updated.GemModelsUpdated.push_back(model);
    Services::Event()->Dispatch(updated);
}

// --- Those that are ready ---

Routine GemModelInstanceManager::StartAllReadyModels(ModelRefs ready, ModelRefs others) {
    started.clear();
    notStarted.clear();
    activated.clear();
    for (const Ref<IGemModel> &model : ready) {
        bool isStarting = false;
        Try([&] {
            isStarting = model->ValidateAndStart(Delegate(this, &GemModelInstanceManager::OnStartReadyModelSuccess),
                                                 Delegate(this, &GemModelInstanceManager::OnStartReadyModelFail));
        });
        if (!isStarting)
            notStarted.push_back(model);
        // Some don't wait for the answer, and the player may be in the middle of them when it comes.
        else if (model->GemUserEvent()->State == GemUserEventState::InProgress)
            Activate(*model);
    }

    const auto isAnswered = [this](const Ref<IGemModel> &model) {
        return !model || std::ranges::find(started, model) != started.end() ||
               std::ranges::find(notStarted, model) != notStarted.end();
    };
    const auto areAllAnswered = [&] { return std::ranges::all_of(ready, isAnswered); };
    co_await WaitUntil(areAllAnswered);

    // Some may have been removed meanwhile.
    Models present;
    for (const ModelRefs &models : {std::cref(started), std::cref(notStarted), std::cref(others)})
        for (const Ref<IGemModel> &model : models)
            if (model && ModelManager().TryGetModelByGemEvent(model->GemUserEvent()) == model.Get())
                present.push_back(model.Get());
    RefreshAndAnnounce(present);
}

void GemModelInstanceManager::OnStartReadyModelSuccess(IGemModel &model) {
    Services::GetLogger<GemModelInstanceManager>().Info(
        "GemModelInstanceManager start gem event success, id: {0} of type: {1}", model.GemUserEvent()->Id,
        GemUserEventExtensions::GetClassName(*model.GemUserEvent()).value_or(""));
    Activate(model);
    started.push_back(&model);
}

void GemModelInstanceManager::Activate(IGemModel &model) {
    if (std::ranges::count(activated, &model, &Ref<IGemModel>::Get) > 0)
        return;
    activated.emplace_back(&model);
    Try([&] { model.Activate(); });
}

void GemModelInstanceManager::OnStartReadyModelFail(IGemModel &model, const std::exception_ptr &failure) {
    // Without a connection it begins later, and without a failure it has done so already.
    const bool isExpected = !failure || NetworkOfflineExceptionHandler::IsNetworkOfflineException(failure);
    Services::GetLogger<GemModelInstanceManager>().Log(
        isExpected ? LogLevel::Info : LogLevel::Error,
        "GemModelInstanceManager start gem event failed due to exception {0}, id: {1} of type: {2}",
        failure ? MessageOf(failure) : "", model.GemUserEvent()->Id,
        GemUserEventExtensions::GetClassName(*model.GemUserEvent()).value_or(""));
    notStarted.push_back(&model);
}

}
