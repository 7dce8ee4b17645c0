/*
 * Runs the real live-event client and the game's model manager against servers that live in
 * memory. A test adds templates and user events, then calls StartEvents, which binds the services
 * and does the first fetch. After that it changes the servers' events and calls Fetch, or sets
 * isSlow and isDown to delay or fail the answers. Unless isSlow is set, a request is answered
 * before it returns to the client.
 */
#pragma once

#include "Engine/Rewards/RewardsFixture.h"
#include "Game/EventKit/SetComponents.h"
#include "Game/Player/PlayerFixture.h"

#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/Gem/EventModelInstanceManager.h"
#include "Game/Levels/LevelDataPayload.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"
#include "GemSdk/GemInjector.h"
#include "GemSdk/GemService.h"

namespace Tarrowby {

// Fake live-event servers, with the user events that a test adds. They save all changes that the game sends.
class ScriptedGemServers final : public Kelvane::GemSdk::IRequestQueue {
    using GemUserEvent = Kelvane::GemSdk::GemUserEvent;
    using GemUserEventPtr = Kelvane::GemSdk::GemUserEventPtr;
    using GemUserEventFuture = Kelvane::GemSdk::GemUserEventFuture;
    template <typename T>
    using FuturePtr = Kelvane::CommonSdk::FuturePtr<T>;

public:
    // Runs posted work at once in the caller's stack, so no thread or pump is needed. Delayed work
    // is dropped: whatever the client plans that way does not happen in these tests.
    struct Executor final : Kelvane::CommonSdk::IExecutor {
        void Post(Action action) override { action(); }
        Action PostDelayed(int64_t, Action) override { return {}; }
    };

    // If true, answers wait until Answer() is called.
    bool isSlow = false;
    // Read when an answer is given and not when the request comes in, so a request that waits can
    // still be made to fail before Answer().
    bool isDown = false;
    std::vector<GemUserEventPtr> events;
    // The requests that the game has sent: "fetch", or the id, new state and new data of a changed event, as in "u1
    // InProgress {"wins":2}".
    std::vector<std::string> sent;
    const std::shared_ptr<Executor> executor = std::make_shared<Executor>();

    // Leaves the list empty, so a check sees only what was sent since the last call.
    std::vector<std::string> TakeSent() { return std::exchange(sent, {}); }
    // Adds a user event from relaxed JSON.
    GemUserEventPtr Add(std::string_view event) {
        events.push_back(
            std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(Json::ToStrict(event))));
        return events.back();
    }
    // The id must be in events, since the result of the search is dereferenced unchecked. The
    // reference outlives growth of the vector, which holds pointers.
    GemUserEvent &Event(std::string_view uuid) { return **std::ranges::find(events, uuid, &GemUserEvent::Uuid); }
    // Clears isSlow first, so that a request which one of these answers sets off is answered at
    // once and does not join the queue. The queue is moved out before the loop, so no answer is
    // given twice.
    void Answer() {
        isSlow = false;
        for (const Action &answer : std::exchange(waiting, {}))
            answer();
    }

    // The list is put together when the answer is given, so changes made to events while a slow
    // request waits do show up in it.
    FuturePtr<EventList> GetUserEvents(const Dictionary &, const States &states) override {
        sent.push_back("fetch");
        return Give<EventList>([=, this] {
            EventList found;
            // Copies keep the client's objects apart from those of the servers: a change in the
            // game gets here only through an update request.
            for (const GemUserEventPtr &event : events)
                if (std::ranges::find(states, event->State) != states.end())
                    found.push_back(event->DeepCopy());
            return found;
        });
    }
    GemUserEventFuture GetUserEvent(const Dictionary &, const std::string &uuid) override {
        sent.push_back("fetch " + uuid);
        return Give<GemUserEventPtr>([=, this] { return Event(uuid).DeepCopy(); });
    }
    // Notes the request at once but applies it only when it is answered, so with isDown the event
    // stays as it was. The change is copied because the reference may no longer be valid when a
    // slow answer runs.
    GemUserEventFuture UpdateUserEvent(const Dictionary &, const GemUserEvent &change) override {
        sent.push_back(change.Uuid + " " + NameOf(change.State) + " " +
                       (change.Data ? Json::Stringify(change.Data) : "null"));
        return Give<GemUserEventPtr>([this, changed = change.DeepCopy()] {
            GemUserEvent &event = Event(changed->Uuid);
            // The whole user event is overwritten next, so the servers' own definition of the
            // event is put into the change first. What the game sends in that field has no effect.
            changed->Event = event.Event;
            event = *changed;
            return event.DeepCopy();
        });
    }
    GemUserEventFuture UpdateUserEventOneshot(const Dictionary &context, const GemUserEvent &change) override {
        return UpdateUserEvent(context, change);
    }

    // Requests that no model sends.
    FuturePtr<bool> DeleteUserEvent(const Dictionary &, const std::string &) override { return nullptr; }
    FuturePtr<UserEvents> GetUserEvents(const std::string &, const std::vector<std::string> &) override {
        return nullptr;
    }
    FuturePtr<Kelvane::GemSdk::GemUserEventPvpGroup> PatchPvpUser(const Dictionary &, const std::string &,
                                                                  const std::string &, const std::string &,
                                                                  const Dictionary &) override {
        return nullptr;
    }
    FuturePtr<Kelvane::GemSdk::GemUserEventPvpGroup> AddFakePvpUser(const Dictionary &, const std::string &,
                                                                    const std::string &, const Dictionary &) override {
        return nullptr;
    }
    GemUserEventFuture PutGemUserEvent(const Dictionary &, const std::string &, const std::string &,
                                       const Dictionary &) override {
        return nullptr;
    }

private:
    // Makes the answer to a request. It holds the future itself, so it can be given after this
    // returns, and make runs only if the servers are up at that moment.
    template <typename T, typename F>
    FuturePtr<T> Give(F make) {
        const auto future = executor->CreateSettableFuture<T>();
        const auto answer = [this, future, make] {
            if (isDown)
                future->SetException(std::make_exception_ptr(Error("The servers are down")));
            else
                future->SetValue(make());
        };
        if (isSlow)
            waiting.push_back(answer);
        else
            answer();
        return future;
    }

    std::vector<Action> waiting;
};

// Tests the game's models of user events with the real client. The models are copies of the templates that a test adds
// before StartEvents.
struct GemModelsTest : PlayerTest {
    GemModelsTest() {
        ServersTime::Hear(clock.UtcNow());
        using namespace Kelvane;
        struct Injector : GemSdk::GemInjector {
            explicit Injector(GemModelsTest &test)
                : GemInjector(GemSdk::GemSettingsBuilder::Create().Build()), test(test) {}
            std::shared_ptr<GemSdk::IGemService> CreateGemService() override {
                return std::make_shared<GemSdk::GemService>(GemSdk::GemServiceParts{
                    .queue = test.servers,
                    .rewardClaimProvider = std::make_shared<GemSdk::RewardClaimProvider>(),
                    .executor = test.servers->executor,
                    .commonContextProvider =
                        [executor = test.servers->executor] {
                            return CommonSdk::CompletedFuture(*executor, CommonSdk::ReadOnlyDictionary<>());
                        },
                    .timeFunctions = CommonSdk::TimeFunctions::Instance(),
                    .offlineEventStorageTimeoutDays = 14,
                    .persistentStoragePath = test.data,
                });
            }
            // The injector reaches the servers and the data path through the test, so it must not
            // be used after the test is gone.
            GemModelsTest &test;
        };
        // Replaces the game's own client, which would need a backend.
        CommonSdk::InjectorScope::ResetDefaultScope();
        // Comes after the reset, so that the service is registered in the new scope.
        CommonSdk::ScopedService::InitService<GemSdk::IGemService>([this](const CommonSdk::ScopePtr &scope) {
            scope->GetInjector<CommonSdk::IServiceInjector<GemSdk::IGemService>>(
                [this] { return std::make_shared<Injector>(*this); });
        });
    }

    // Gives the player an event of the category Offline. Its settings and its other fields are relaxed JSON.
    void Give(std::string_view uuid, std::string_view state, std::string_view settings, std::string_view rest = "") {
        const std::string event =
            R"({eventId: "pies", eventCategory: "Offline", data: {)" + std::string(settings) + "}}";
        // The text of rest goes in unchanged between state and event, so unless it is empty it
        // must end with a comma, as in "data: {old: 1},".
        servers->Add(R"({eventId: "pies", eventUUID: ")" + std::string(uuid) + R"(", state: ")" + std::string(state) +
                     "\", " + std::string(rest) + " event: " + event + "}");
    }
    // Adds a model's template. With startsByItself, it gets a start validator, so that the event begins by itself.
    template <typename T>
    GemModelTemplate &Add(bool startsByItself = true, std::vector<DataAsset *> components = {}) {
        assets.push_back(CreateAsset<T>());
        // Refers to the asset and not to its slot in the vector, so it stays valid when the
        // validator is pushed below.
        T &model = static_cast<T &>(*assets.back());
        if (startsByItself) {
            assets.push_back(CreateAsset<ScriptableStartGemModelValidator>());
            components.push_back(assets.back().get());
        }
        SetComponents(model, {components.begin(), components.end()});
        // The reference points into a vector. Set the template's fields right away, because the
        // next Add may move it.
        return templates.emplace_back(GemModelTemplate{.modelTemplate = &model});
    }
    // Creates the services, and fetches the events for the first time.
    void StartEvents() {
        using namespace Norvex;
        Services &services = Services::Container();
        services.BindInstance<ILevelDataPayload>(
            std::make_shared<LevelDataPayload>(LevelDataPayload::Config{}, Player()));
        services.Bind<GemServiceWrapper>();
        services.Bind<TBGemModelManager>();
        services.Bind<IGemModelManager, TBGemModelManager>();
        services.SetServiceConfigurationObject<TBGemModelManager>(
            std::make_shared<TBGemModelManager::Config>(TBGemModelManager::Config{templates, {}}));
        // The templates must all be there by now, as they went into the configuration above.
        manager = std::make_unique<GemModelInstanceManager>();
        manager->RefreshModelInstances();
        Step();
    }
    // Fetches the events again, as the game does when an event has ended.
    void Fetch() {
        // Tests call this right after StartEvents and count on the fetch going out without a wait,
        // unlike RefreshModelInstances, which may be put off shortly after a fetch.
        Norvex::Services::Event()->Dispatch<Norvex::GemModelTerminatedEvent>();
        Step();
    }
    static TBGemModelManager &Models() { return *Norvex::ServiceRef<TBGemModelManager>(); }
    template <typename T>
    static T &Model(std::string_view uuid) {
        // Dereferences the lookup, so use it only for an id that has a model of type T.
        return *Models().GetById<T>(uuid);
    }

    const std::shared_ptr<ScriptedGemServers> servers = std::make_shared<ScriptedGemServers>();
    // Owns the models and validators that the templates only point to. Members are destroyed in
    // reverse order, so the manager goes first, then the templates, and the assets after them.
    std::vector<Owned<DataAsset>> assets;
    std::vector<GemModelTemplate> templates;
    std::unique_ptr<GemModelInstanceManager> manager;
};

}
