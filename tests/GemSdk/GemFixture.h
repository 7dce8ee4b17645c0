/*
 * Gives the tests a client whose clock and HTTP are moved by hand: a test makes a call, looks at
 * what was sent, answers or fails it and then checks the future. Calling Start again drops the
 * service but keeps the folder, which is how a test plays a restart of the game. The other helpers
 * build events from JSON, wrap them as the server's answers and read back requests. Start must be
 * called first, as service is null until then.
 */
#pragma once

#include "CommonSdk/Http/ScriptedHttp.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GemSdk/GemExceptions.h"
#include "GemSdk/GemService.h"

namespace Kelvane::GemSdk {

// The client, with HTTP requests that the test answers. The player is "p1".
class GemTest : public CommonSdk::ScriptedHttpTest {
protected:
    // The service is let go first, so that it no longer holds on to the state and the folder
    // cleared after it.
    ~GemTest() override {
        service.reset();
        ResetProcessState();
        std::filesystem::remove_all(folder);
    }

    // Starts the client as the game does, with the files of the last run.
    void Start() {
        service = std::make_shared<GemService>(GemServiceParts{
            .queue = Queue(inner),
            .rewardClaimProvider = std::make_shared<RewardClaimProvider>(),
            .executor = stepped.executor,
            .commonContextProvider =
                [this] {
                    return CommonSdk::CompletedFuture(*stepped, CommonSdk::ReadOnlyDictionary<>({{"level", 7}}));
                },
            .timeFunctions = CommonSdk::TimeFunctions::Instance(),
            .offlineEventStorageTimeoutDays = 14,
            .persistentStoragePath = folder,
        });
    }
    std::shared_ptr<GemUserEventRequestQueue> Queue(std::shared_ptr<CommonSdk::IHttpService> http) {
        // Tests wait for 101 to get past the first number, and for 2900 and 200 more to pass the
        // second.
        return std::make_shared<GemUserEventRequestQueue>(
            Uri("http://gem/v2"), [this] { return CommonSdk::CompletedFuture<std::string>(*stepped, "p1"); },
            stepped.executor, std::make_shared<CommonSdk::JsonHttpService>(http), 100, 3000);
    }

    // Keeps the copy that was changed last.
    struct NewestWins : IConflictResolver {
        GemUserEventPtr Merge(const GemUserEventPtr &, const GemUserEventPtr &offline,
                              const GemUserEventPtr &online) override {
            // Both copies need an UpdatedAt. If the times are equal the online copy wins, so a
            // change must get a later time than the one before it.
            return *offline->UpdatedAt > *online->UpdatedAt ? offline : online;
        }
    };
    void StartWithOfflineMode() {
        Start();
        // A new service has no resolver, so it is set after every start.
        service->OfflineModeConflictResolver(std::make_shared<NewestWins>());
    }

    static GemUserEventPtr Event(std::string_view text) {
        return std::make_shared<GemUserEvent>(CommonSdk::FromJson<GemUserEvent>(text));
    }
    // An event of this category with two rewards, of which the first comes at 5 points. It ends in a day.
    GemUserEventPtr Running(GemEventCategory category, std::string uuid = "u1") const {
        // With 5 pies reward a is due and b is not; 9 make both due. The updatedAt of 1 is older
        // than a change made under the test's clock.
        const GemUserEventPtr evt = Event(
            R"({"eventId":"cakes","state":"InProgress","scores":{"pies":0},"rewards":{"a":{},"b":{}},"updatedAt":1,)"
            R"("event":{"eventId":"cakes","data":{},"rewards":{"a":{"atScores":{"pies":5},"items":{"Coin":10}},)"
            R"("b":{"atScores":{"pies":9},"items":{"Coin":20}}}}})");
        evt->Event->EventCategory = category;
        evt->Uuid = std::move(uuid);
        evt->EndsAt = stepped.clock.UtcNow().AddDays(1);
        return evt;
    }

    static std::string InEnvelope(const GemUserEvent &evt) { return R"({"userEvent":)" + evt.ToString() + "}"; }
    static std::string InEnvelope(const std::vector<GemUserEventPtr> &events) {
        std::string list;
        for (const GemUserEventPtr &evt : events)
            list += (list.empty() ? "" : ",") + evt->ToString();
        return R"({"userEvents":[)" + list + "]}";
    }
    // The last request as "PATCH /path?query body".
    std::string LastSent() const {
        // There has to have been a request, as back() of an empty list is undefined.
        const auto &request = *inner->sent.back();
        const auto body = request.Body();
        return NameOf(request.Method()) + " " + request.Uri().PathAndQuery() +
               (body ? " " + std::string(ByteView(*body).Text()) : "");
    }
    GemUserEvent LastSentEvent() const {
        return CommonSdk::FromJson<GemUserEvent>(ByteView(*inner->sent.back()->Body()).Text());
    }
    template <typename Future>
    static std::string FailureOf(const std::shared_ptr<Future> &future) {
        return future->Exception() ? MessageOf(future->Exception()) : "";
    }

    std::shared_ptr<GemService> service;
};

}
