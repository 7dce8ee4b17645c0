/*
 * Provides a transport that tests play by hand, and a fixture around it. Request records the
 * message and returns an unfinished future; Answer and Fail then settle the open futures, oldest
 * first. Clock and executor come from `stepped`, which a test moves on with Wait.
 */
#pragma once

#include "CommonSdk/Http/HttpService.h"
#include "CommonSdk/LoggedLines.h"
#include "CommonSdk/SteppedExecutor.h"

#include <gmock/gmock.h>

namespace Kelvane::CommonSdk {

// A service whose requests stay open until the test answers them.
class ScriptedHttp : public ObsoleteHttpService {
public:
    explicit ScriptedHttp(std::shared_ptr<IExecutor> executor) : executor(executor) {}

    HttpFuture<> Request(const HttpRequestPtr<> &request) override {
        sent.push_back(request);
        return open.emplace_back(executor.lock()->CreateSettableFuture<HttpResponsePtr<>>());
    }

    // Answers the oldest open request.
    void Answer(int32_t status, std::string_view body = "", const HttpHeaders &headers = {}) {
        // sent keeps answered requests too, so with 3 sent and 2 open the oldest open one is at 1.
        // This must be read before TakeOldest shrinks open; with nothing open, at throws.
        const HttpRequestPtr<> request = sent.at(sent.size() - open.size());
        TakeOldest()->SetValue(HttpResponseBuilder<>::Create(request)
                                   .StatusCode(status)
                                   .Headers(headers)
                                   .Body(ByteView(body).Copy())
                                   .Build());
    }
    void Fail(const auto &error) { TakeOldest()->SetException(std::make_exception_ptr(error)); }

    std::vector<HttpRequestPtr<>> sent;
    std::vector<SettableFuturePtr<HttpResponsePtr<>>> open;

private:
    SettableFuturePtr<HttpResponsePtr<>> TakeOldest() {
        const auto oldest = open.at(0);
        open.erase(open.begin());
        return oldest;
    }

    // Not an owner: Request needs the executor to be kept alive elsewhere.
    std::weak_ptr<IExecutor> executor;
};

// For tests of services that wrap a transport. Each test has an empty folder.
class ScriptedHttpTest : public testing::Test {
protected:
    // Others may still hold inner, so its open futures are dropped here, before stepped is
    // destroyed.
    ~ScriptedHttpTest() override { inner->open.clear(); }

    static HttpRequestPtr<> Get(std::string_view path = "/") {
        return HttpRequestBuilder<>::Get("http://example.com" + std::string(path)).Build();
    }
    void Wait(int64_t milliseconds) { stepped.StepAt(stepped.clock.UnixMilliseconds() + milliseconds); }

    SteppedExecutor stepped;
    LoggedLines logged;
    const std::shared_ptr<ScriptedHttp> inner = std::make_shared<ScriptedHttp>(stepped.executor);
    const std::filesystem::path folder = testing::TempDir() + ToText(Uuid::Random());
};

}
