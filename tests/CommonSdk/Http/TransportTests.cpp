/*
 * Runs the transports against a local test backend. The fixture sets up the common services with a
 * limit of two network failures, and a PATCH to /echo answers 409 with the id, the body and a
 * header taken from the global ones. Requests through the common services advance with Step, while
 * WebClientHttpService is simply waited for.
 */
#include "CommonSdk/Http/Transports/HostsideWebRequestHttpService.h"
#include "CommonSdk/Http/Transports/WebClientHttpService.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Platform/NetworkState.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Web/ServerRoot.h"
#include "StandIns/Backend/TestBackend.h"

namespace Kelvane::CommonSdk {

namespace {

using StandIns::Fault;

class HttpTransports : public StageTest {
protected:
    HttpTransports() {
        Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random()));
        HostCommonService::Init(CommonSettingsBuilder::Create("game").NetworkStateMaxFailures(2).Build());
        backend.Steer()->OnPath("PATCH", "/echo/{id}", [](const StandIns::Request &request) {
            return StandIns::Answer{
                409, {{"X-Seen", request.Header("X-Global")}}, request.arguments.at("id") + request.body};
        });
        Common().HttpGlobals()->Headers().Set("X-Global", "yes");
    }

    static ICommonService &Common() { return HostCommonService::Service(); }
    static HttpRequestBuilder<> Echo() {
        // The escaped slash stays inside one path segment and arrives as id a/b, so the echoed
        // text is a/b+body.
        return HttpRequestBuilder<>::Patch(ServerRoot::Fill("{server}/echo/a%2Fb")).Body(ByteView("+body").Copy());
    }

    TestBackend backend;
};

}

TEST_F(HttpTransports, AnyStatusIsAnAnswer) {
    const HttpFuture<> future = Common().HttpService()->Request(Echo().Build());
    // Get(0) does not wait, so the request has to be stepped to its end first.
    Step();
    const HttpResponsePtr<> response = future->Get(0);
    EXPECT_EQ(response->StatusCode(), 409);
    EXPECT_EQ(response->Headers().Find("x-seen"), "yes");
    EXPECT_EQ(ByteView(*response->Body()).Text(), "a/b+body");
}

TEST_F(HttpTransports, FailuresAddUpToBeingOffline) {
    IHttpService &http = *Common().RawHttpService();
    backend.AddFault("/echo", Fault::Slow(TimeSpan::FromSeconds(2)));
    const HttpFuture<> late = http.Request(Echo().Timeout(1000).Build());
    StepSeconds(1);
    EXPECT_FALSE(late->IsDone());
    // Three more frames of 0.9 seconds take the request well past its limit of 1000 milliseconds.
    // This is the first failure.
    Step(3, TimeSpan::FromSeconds(0.9));
    EXPECT_THROW(late->Get(0), HttpServiceTimeoutException);

    backend.AddFault("/echo", Fault::CutOff());
    const HttpFuture<> cutOff = http.Request(Echo().Build());
    Step();
    EXPECT_THROW(cutOff->Get(0), HttpServiceException);

    // The timeout and the cut connection make two failures, which is the limit, so this request
    // fails without a Step and never reaches the backend. That is why three requests, not four,
    // are counted below.
    EXPECT_THROW(http.Request(Echo().Build())->Get(0), HttpServiceOfflineException);
    const HttpFuture<> insistent = http.Request(Echo().IgnoreNetworkState().Build());
    Step();
    EXPECT_EQ(insistent->Get(0)->StatusCode(), 409);
    EXPECT_EQ(backend.Requests("/echo").size(), 3u);
}

TEST_F(HttpTransports, TheWebClientNeedsNoFrames) {
    WebClientHttpService http(Common().Executor(), Common().HttpGlobals(), Common().NetworkState());
    // Get(5000) blocks until the answer is there, with no Step. This transport leaves out the body
    // of the 409 and rewrites the date header from ISO form to HTTP form.
    const HttpResponsePtr<> refused =
        http.Request(Echo().Header("If-Modified-Since", "2024-01-31T18:05:00Z").Build())->Get(5000);
    EXPECT_EQ(refused->StatusCode(), 409);
    EXPECT_FALSE(refused->Body());
    EXPECT_EQ(backend.Requests("/echo").at(0).Header("If-Modified-Since"), "Wed, 31 Jan 2024 18:05:00 GMT");
    EXPECT_FALSE(http.Get(Uri(ServerRoot::Fill("{server}/crossdomain.xml")), {}, {})->Get(5000)->Body()->empty());

    EXPECT_THROW(http.Get(Uri("file:///etc/hostname"), {}, {})->Get(0), HttpServiceException);
    backend.Stop();
    EXPECT_THROW(http.Request(Echo().Build())->Get(5000), HttpServiceTimeoutException);
}

}
