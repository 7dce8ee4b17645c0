/*
 * Times the way from an HTTP body to a finished fetch, for a client that runs on and for one just
 * started. The answer is built once as JSON; the prepared HTTP service holds the request open
 * until Answer completes it, so the timed part begins exactly there. An untimed first fetch has to
 * come before the loop, as it leaves the copies that make the events of the later answers
 * unchanged ones.
 */
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Executor/MainThread.h"
#include "Foundation/ProcessState.h"
#include "GemSdk/GemService.h"

#include <benchmark/benchmark.h>

// Measures how long the main thread takes to turn an answer's bytes into a list of 40 unchanged events.
namespace Kelvane::GemSdk {
namespace {

constexpr int EVENTS = 40;

// Some 4 KB each, as events with ten rewards and a table of settings have.
std::string AnswerWithEvents(int count) {
    std::string events;
    for (int i = 0; i < count; ++i) {
        GemUserEvent evt;
        evt.Id = "event" + ToText(i);
        // 30 digits and the two of 10 to 49 make 32, the length of a UUID without dashes. From 90
        // events on it would be too long.
        evt.Uuid = "0123456789abcdef0123456789abcd" + ToText(10 + i);
        evt.State = GemUserEventState::InProgress;
        evt.EndsAt = DateTime::UtcNow().AddDays(2);
        evt.UpdatedAt = DateTime::UtcNow();
        evt.Event = std::make_shared<GemEvent>();
        evt.Event->EventCategory = GemEventCategory::Offline;
        evt.Event->Rewards = std::make_shared<GemEvent::RewardMap>();
        const Dictionary settings{{"className", "CollectionGemModel"}};
        for (int tier = 0; tier < 10; ++tier) {
            const std::string name = "tier" + ToText(tier);
            (*evt.Event->Rewards)[name] = {.AtScores = ScoreMap{{"pieces", 10 * tier}}, .Items = ItemMap{{"Coins", 5}}};
            (*evt.Rewards)[name];
            settings.Set(name, Dictionary{{"piece", "Strawberry"}, {"count", 10 * tier}, {"factors", List{1, 2.5, 4}}});
        }
        evt.Event->Data = settings;
        evt.SetData(Dictionary{{"tier", 3}, {"seen", List{1, 2, 3}}});
        events += (i ? "," : "") + evt.ToString();
    }
    return R"({"userEvents":[)" + events + "]}";
}

// Takes the server's copy whatever the others hold; the client needs some resolver to keep copies
// of events.
struct Resolver : IConflictResolver {
    GemUserEventPtr Merge(const GemUserEventPtr &, const GemUserEventPtr &, const GemUserEventPtr &online) override {
        return online;
    }
};

// Its requests are answered when Answer is called.
struct PreparedHttp : CommonSdk::ObsoleteHttpService {
    CommonSdk::HttpFuture<> Request(const CommonSdk::HttpRequestPtr<> &) override {
        // Only the newest request is kept. Answer needs one to be open, and a second request
        // before it would leave the first unanswered.
        return open = executor->CreateSettableFuture<CommonSdk::HttpResponsePtr<>>();
    }
    void Answer(const Bytes &body) {
        open->SetValue(CommonSdk::HttpResponseBuilder<>::Create(nullptr).StatusCode(200).Body(body).Build());
    }

    std::shared_ptr<CommonSdk::IExecutor> executor;
    CommonSdk::SettableFuturePtr<CommonSdk::HttpResponsePtr<>> open;
};

struct Client {
    Client() {
        // The HTTP service makes its futures with the executor, so it gets it before the first
        // request can be sent.
        http->executor = executor;
        Start();
    }
    ~Client() {
        // The service goes before the state it uses and the folder it writes to.
        service.reset();
        ResetProcessState();
        std::filesystem::remove_all(folder);
    }
    // Starts with the files of the last run.
    void Start() {
        const auto queue = std::make_shared<GemUserEventRequestQueue>(
            Uri("http://gem/v2"), [this] { return CommonSdk::CompletedFuture<std::string>(*executor, "p1"); }, executor,
            std::make_shared<CommonSdk::JsonHttpService>(http), 100, 3000);
        service = std::make_shared<GemService>(GemServiceParts{
            .queue = queue,
            .rewardClaimProvider = std::make_shared<RewardClaimProvider>(),
            .executor = executor,
            .commonContextProvider =
                [this] { return CommonSdk::CompletedFuture(*executor, CommonSdk::ReadOnlyDictionary<>()); },
            .timeFunctions = CommonSdk::TimeFunctions::Instance(),
            .offlineEventStorageTimeoutDays = 14,
            .persistentStoragePath = folder});
        service->OfflineModeConflictResolver(std::make_shared<Resolver>());
    }

    // The order of these members counts: the thread is built from app, and the executor from the
    // thread.
    CommonSdk::CommonAppBehavior app;
    std::shared_ptr<CommonSdk::MainThread> thread =
        std::make_shared<CommonSdk::MainThread>(app, CommonSdk::TimeFunctions::Instance(), 1);
    std::shared_ptr<CommonSdk::IExecutor> executor =
        std::make_shared<CommonSdk::MainThreadExecutor>(CommonSdk::TimeFunctions::Instance(), thread);
    std::shared_ptr<PreparedHttp> http = std::make_shared<PreparedHttp>();
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ToText(Uuid::Random());
    std::shared_ptr<GemService> service;
};

void AnswerToAFetch(benchmark::State &state, bool isFirstOfAStart) {
    Client client;
    const Bytes answer = ByteView(AnswerWithEvents(EVENTS)).Copy();
    client.service->GetUserEvents({});
    client.http->Answer(answer);
    for (auto _ : state) {
        state.PauseTiming();
        // The new service has nothing but the files that earlier fetches left in the folder.
        // Starting it and sending the request are left out of the time.
        if (isFirstOfAStart)
            client.Start();
        const auto fetched = client.service->GetUserEvents({});
        state.ResumeTiming();
        client.http->Answer(answer);
        // The list must be there as soon as Answer returns, so the work falls into the timed part.
        // A failed fetch would otherwise pass as a very fast one.
        if (fetched->Value().size() != EVENTS)
            state.SkipWithError("Events are missing");
    }
    state.counters["bytes"] = double(answer.size());
}
BENCHMARK_CAPTURE(AnswerToAFetch, later, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(AnswerToAFetch, firstOfAStart, true)->Unit(benchmark::kMillisecond);

}
}
