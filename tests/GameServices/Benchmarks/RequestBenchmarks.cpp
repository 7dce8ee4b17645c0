// Measures requests to the backend over loopback: with the client's queue, and without the client.

#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GameServices/GS.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/di/DefaultInjector.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "StandIns/Backend/TestBackend.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>

namespace {

// Times one request after another from Post to its callback, so the result includes the frames
// that the client needs to deliver the answer.
void RequestThroughTheQueue(benchmark::State &state) {
    const auto folder = std::filesystem::temp_directory_path() / "RequestBenchmark";
    Folders::SetRoot(folder);
    TestBackend backend;
    gs::GS::Init(Json::Parse(R"({"gameId": "bench", "version": 2, "platform": "android", "appVersion": "1",
        "locale": "en", "store": "android", "di": {"gs.store.Store": "gs.store.MemoryStore",
        "gs.crm.CustomerRelationshipManager": "gs.crm.NullCustomerRelationshipManager",
        "gs.state.StateManager": "gs.state.NullStateManager", "gs.log.LogManager": "gs.log.TraceLogManager"}})")
                     .AsDictionary(),
                 [] {});
    auto &connection = gs::GS::GetInjector()->GetService<gs::connection::Connection>();
    for (auto _ : state) {
        std::optional<bool> succeeded;
        // The callback writes to a local of this round by reference, so the round must not end
        // before it has run. Empty means still waiting, false means an answer without "params".
        connection.Post("nop", {}, [&](const Dictionary &envelope) { succeeded = envelope.Has("params"); }, 0, true);
        while (!succeeded)
            FrameLoop::Current().Step(TimeSpan::FromMilliseconds(1));
        if (!*succeeded)
            state.SkipWithError("A request has failed");
    }
    ResetProcessState();
    std::filesystem::remove_all(folder);
}
// Real time counts here, since the CPU time of this thread would leave out the waiting.
BENCHMARK(RequestThroughTheQueue)->UseRealTime();

// The baseline: one handle serves all rounds, so curl can keep its connection open between them.
void RequestWithBareCurl(benchmark::State &state) {
    TestBackend backend;
    curl_slist *headers = curl_slist_append(nullptr, "Content-Type: application/json");
    headers = curl_slist_append(headers, "X-GS-DeviceId: bench");
    CURL *curl = curl_easy_init();
    // Curl copies this string, so the temporary may go. It doesn't copy the POST body below, which
    // is a literal and lasts.
    curl_easy_setopt(curl, CURLOPT_URL, (backend.Address() + "/gs/bench/nop").c_str());
    curl_easy_setopt(curl, CURLOPT_NOPROXY, "*");
    // Without this, a status of 400 or above would still count as CURLE_OK.
    curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, "{}");
    // Drops the body. Returning less than count would make curl abort the transfer, and the plus
    // turns the lambda into the plain function pointer that a variadic call needs.
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, +[](char *, size_t, size_t count, void *) { return count; });
    for (auto _ : state) {
        if (curl_easy_perform(curl) != CURLE_OK)
            state.SkipWithError("A request has failed");
    }
    // The handle refers to the header list without copying it, so the list is freed last.
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
}
BENCHMARK(RequestWithBareCurl)->UseRealTime();

}
