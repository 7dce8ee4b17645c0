#pragma once

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/TBGemModelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeProfiler.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Keeps the models of one family of events in step with its server.
class IModelInstanceManager {
public:
    virtual ~IModelInstanceManager() = default;
    // The first model of exactly this class, or null.
    virtual Norvex::IComponentHolder *Get(const Type &type) const = 0;
    template <typename T>
    T *Get() const {
        return dynamic_cast<T *>(Get(Type::Of<T>()));
    }
    virtual void RefreshModelInstances() = 0;
    virtual bool AreEventsComing() const = 0;
};

// Brings the events of all families up to date: when the game comes to the map, and after an event's state has changed.
class EventModelInstanceManager final : public IEventModelInstanceManager, public Target {
public:
    // Creates no managers yet: modelInstanceManagers stays empty until the app is initialised.
    EventModelInstanceManager();

    void RefreshEventModelInstanceManagers() override;
    bool AreEventsComing() const override;
    // The first model of exactly this class, or null.
    Norvex::IComponentHolder *GetModel(const Type &type) const;
    template <typename T>
    T *GetModel() const {
        return dynamic_cast<T *>(GetModel(Type::Of<T>()));
    }
    template <std::derived_from<IModelInstanceManager> T>
    T *GetModelInstanceManager() const {
        for (const auto &manager : modelInstanceManagers)
            if (T *found = dynamic_cast<T *>(manager.get()))
                return found;
        return nullptr;
    }

    static void Describe(TypeDescription<EventModelInstanceManager> type);

private:
    void OnAppInitialized();

    std::vector<std::unique_ptr<IModelInstanceManager>> modelInstanceManagers;
};

// Fetches the player's user events, keeps their models up to date, starts those that are ready, and then raises a
// GemModelsUpdatedEvent. Requests soon after a fetch are combined into one later fetch. The model of an event that is
// over stays as long as one of its popups is open or next, or it has rewards to show.
class GemModelInstanceManager final : public IModelInstanceManager, public Target {
public:
    static constexpr int32_t refreshTimeMillis = 5000;
    // In seconds. If the servers take longer to answer, the player gets the device's copies of his events.
    static constexpr float PATIENCE = 3;

    GemModelInstanceManager();

    using IModelInstanceManager::Get;
    Norvex::IComponentHolder *Get(const Type &type) const override;
    template <std::derived_from<IGemModel> T>
    std::vector<T *> GetAll() const {
        return ModelManager().GetAllModelsByType<T>();
    }
    void RefreshModelInstances() override;
    bool AreEventsComing() const override { return isAnswerComing; }

    // Refreshes only this event. Fails if the model is null or isn't a T.
    template <typename T = IGemModel>
    void RefreshModelInstance(IGemModel *model, std::type_identity_t<Delegate<void(T &model)>> success = {},
                              Action fail = {}) {
        if (!model)
            return fail();
        Norvex::ServiceRef<GemServiceWrapper>()->GetUserEvent(
            *model,
            [success, fail](IGemModel &refreshed) {
                refreshed.Refresh();
                if (T *typed = dynamic_cast<T *>(&refreshed))
                    success(*typed);
                else
                    fail();
            },
            fail);
    }

private:
    using EventList = GemServiceWrapper::EventList;

    static TBGemModelManager &ModelManager();
    void FetchEvents();
    void OnAnswered(bool isFailure);
    void TakeKeptEvents();
    // Fetches the events again if the last request has failed. Called when the connection is back, or the player has
    // signed in.
    void RetryFailed();
    void OnPlayerIdChanged();
    bool PassesRefreshTimerCheck(bool isForced = false);
    void HandleRefreshEvents();
    Routine RefreshGemEventsLater();

    void OnGetUserEventsReceived(const EventList &received);
    // Adds events that are over, but whose popups or rewards still need their models.
    EventList WithThoseInPopups(const EventList &events) const;
    void OnPopupClosed();
    static void HandleGemUserEventStateEvents(GemUserEventState state, const EventList &events);
    Routine Announce();
    void RefreshAndAnnounce() const;
    void StartModel(IGemModel &model);
    bool IsStarting(const IGemModel &model) const;
    void OnStartReadyModelSuccess(IGemModel &model);
    void OnStartReadyModelFail(IGemModel &model, const std::exception_ptr &failure);
    void OnStartAnswered(const IGemModel &model);

    // nullopt before the first request.
    std::optional<Norvex::Stopwatch> refreshTimer;
    Routine refreshGemEventsRoutine;
    // Models whose start is not answered yet.
    std::vector<Ref<IGemModel>> starting;
    Routine announcement;
    bool hasModelsForPopups = false;
    // How often the player has changed. Answers for an earlier player are ignored.
    int32_t playerChanges = 0;
    // Whether the last request has no answer yet.
    bool isAnswerComing = false;
    // Whether the last request for events failed, or copies kept on the device had to be used.
    bool hasFailed = false;
    // Waits for the servers' first answer for this player. When the time is over, the device's copies of the events are
    // used.
    Routine patience;
    bool isAnswered = false;
};

}
