/*
 * Times the same request in two ways, so that the difference shows what the HTTP service and its
 * frames add. The first benchmark sets up a folder, the backend and the service, and clears them
 * away at the end; the second needs only the backend and a curl handle. Both count real time,
 * because other threads do part of the work.
 */
#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Web/ServerRoot.h"
#include "StandIns/Backend/Backend.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>

// Measure one small GET over loopback, from the call to the response: first through the HTTP service, while frames run
// without a pause, then with the underlying library alone.
namespace Kelvane::CommonSdk {

static std::string ProbeAddress() { return ServerRoot::Fill("{server}/crossdomain.xml"); }

static void RequestOverLoopback(benchmark::State &state) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ToText(Uuid::Random());
    Folders::SetRoot(folder);
    StandIns::Backend backend({});
    backend.Start();
    HostCommonService::Init(CommonSettingsBuilder::Create("game").Build());
    IHttpService &http = *HostCommonService::Service().RawHttpService();
    const std::string address = ProbeAddress();
    for (auto _ : state) {
        const HttpFuture<> future = http.Request(HttpRequestBuilder<>::Get(address).Build());
        while (!future->IsDone()) {
            FrameLoop::Current().Step(TimeSpan::FromMilliseconds(1));
            // The server's threads may need this core.
            std::this_thread::yield();
        }
        if (!future->Get()->IsSuccess())
            state.SkipWithError("The backend has refused");
    }
    // The state is reset before its folder is deleted, since it may still use files there.
    ResetProcessState();
    std::filesystem::remove_all(folder);
}
BENCHMARK(RequestOverLoopback)->UseRealTime()->Iterations(300);

static void BareRequestOverLoopback(benchmark::State &state) {
    StandIns::Backend backend({});
    backend.Start();
    const std::string address = ProbeAddress();
    // One handle serves all rounds, so curl can keep the connection open between them.
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> handle(curl_easy_init(), &curl_easy_cleanup);
    curl_easy_setopt(handle.get(), CURLOPT_URL, address.c_str());
    // Keeps a proxy set in the environment out of the measurement.
    curl_easy_setopt(handle.get(), CURLOPT_NOPROXY, "*");
    // Turns a status of 400 or above into an error; otherwise a refusal would count as CURLE_OK.
    curl_easy_setopt(handle.get(), CURLOPT_FAILONERROR, 1L);
    // Drops the body, which curl would otherwise print. It must return the full size, since curl
    // takes less as a failure. The plus makes the lambda a function pointer, which a variadic call
    // needs.
    curl_easy_setopt(
        handle.get(), CURLOPT_WRITEFUNCTION, +[](char *, size_t size, size_t count, void *) { return size * count; });
    for (auto _ : state) {
        if (curl_easy_perform(handle.get()) != CURLE_OK)
            state.SkipWithError("The backend has refused");
    }
}
BENCHMARK(BareRequestOverLoopback)->UseRealTime()->Iterations(300);

}
