/*
 * Puts HTTP decorators in front of a scripted service, where a test answers or fails the open
 * requests by hand and moves the time with Wait. What a decorator does shows in the future it
 * returns and in the list of requests that reached the scripted service. As no answer comes by
 * itself, a request has to be sent before its answer is given.
 */
#include "CommonSdk/Caches/FileSystemCache.h"
#include "CommonSdk/Http/Decorators/BackOffHttpService.h"
#include "CommonSdk/Http/Decorators/CachedHttpService.h"
#include "CommonSdk/Http/Decorators/PersistentHttpService.h"
#include "CommonSdk/Http/Decorators/QueuedHttpService.h"
#include "CommonSdk/Http/Decorators/RetryHttpService.h"
#include "CommonSdk/Http/ScriptedHttp.h"
#include "CommonSdk/Utils/BackOff.h"
#include "CommonSdk/Utils/StringUtils.h"

namespace Kelvane::CommonSdk {

namespace {

using HttpDecorators = ScriptedHttpTest;

class HttpCaching : public ScriptedHttpTest {
protected:
    CachedHttpService OnDisk() {
        return {inner, stepped.executor,
                std::make_shared<FileSystemCache<Uri, HttpCacheEntryPtr>>(
                    folder / "http", std::make_shared<HttpCachePersister>(), nullptr)};
    }
    HttpResponsePtr<> Fetch(IHttpService &service, int32_t status, std::string_view body, const HttpHeaders &headers) {
        const HttpFuture<> future = service.Request(Get());
        inner->Answer(status, body, headers);
        return future->Get(0);
    }
};

}

TEST_F(HttpDecorators, RetriesEndWithTheLastAnswer) {
    RetryHttpService retrying(inner, stepped.executor, 3, TimeSpan::FromMilliseconds(100));
    const HttpFuture<> future = retrying.Request(Get());
    // The retry is due after 100 ms, and at exactly 100 nothing has been sent yet. The third
    // attempt is the last, so its 503 is returned as an answer, not as an exception. A 404 is
    // final at once.
    inner->Fail(HttpServiceOfflineException());
    Wait(100);
    EXPECT_EQ(inner->sent.size(), 1u);
    Wait(1);
    inner->Answer(500);
    Wait(101);
    inner->Answer(503);
    EXPECT_EQ(future->Get(0)->StatusCode(), 503);

    const HttpFuture<> refused = retrying.Request(Get());
    inner->Answer(404);
    EXPECT_EQ(refused->Get(0)->StatusCode(), 404);
}

TEST_F(HttpDecorators, ASilentServerIsTriedOnceMore) {
    // The service is a temporary that is gone before the first failure, so the pending retry must
    // not depend on it. Five attempts are allowed, but a second timeout ends them.
    const HttpFuture<> future = RetryHttpService(inner, stepped.executor, 5, {}, true).Request(Get());
    inner->Fail(HttpServiceTimeoutException());
    Wait(1);
    inner->Fail(HttpServiceTimeoutException());
    Wait(1);
    EXPECT_EQ(MessageOf(future->Exception()), "The operation timed out");
    EXPECT_EQ(inner->sent.size(), 2u);
}

TEST_F(HttpDecorators, RetriesEndWithTheLastFailure) {
    const auto failure = [&](int32_t attempts, bool throwsLast, const auto &error) {
        const HttpFuture<> future = RetryHttpService(inner, stepped.executor, attempts, {}, throwsLast).Request(Get());
        inner->Fail(error);
        return MessageOf(future->Exception());
    };
    // The flag chooses between the last error and a general message once the attempts are used up.
    // An ArgumentError is not retried: it ends the request at the first of three attempts.
    EXPECT_EQ(failure(1, true, HttpServiceTimeoutException()), "The operation timed out");
    EXPECT_EQ(failure(1, false, HttpServiceTimeoutException()), "Maximum number of request attempts exceeded!");
    EXPECT_EQ(failure(3, true, ArgumentError("odd")), "An error occured processing a request!");
}

TEST_F(HttpDecorators, AnOverloadedServerIsLeftAlone) {
    BackOffHttpService service(inner, stepped.executor, TimeFunctions::Instance(),
                               std::make_shared<ExponentialBackOff>(1000, 60000, 0, 2));
    for (const int round : {1, 2}) {
        const HttpFuture<> overloaded = service.Request(Get());
        inner->Answer(503);
        EXPECT_THROW(overloaded->Get(0), HttpServiceOfflineException);
        Wait(999);
        EXPECT_THROW(service.Request(Get())->Get(0), HttpServiceOfflineException);
        // 999 + 2 ms lie just past the first delay of 1000. The 500 is passed on and resets the
        // delay; one that had grown would still refuse this request in round 2.
        Wait(2);
        const HttpFuture<> next = service.Request(Get());
        inner->Answer(500);
        EXPECT_EQ(next->Get(0)->StatusCode(), 500) << "The back-off starts anew in round " << round;
    }
}

TEST_F(HttpDecorators, AFailureTakesOnlyThoseAlongThatWaitBehindIt) {
    QueuedHttpService queue(inner, 2);
    std::vector<HttpFuture<>> futures;
    for (const char *path : {"/1", "/2", "/3", "/4"})
        futures.push_back(queue.Request(Get(path)));
    EXPECT_EQ(inner->sent.size(), 2u);
    // The failure hits /1 and takes /3 with it, which is never sent. /4 waits behind /2 and still
    // goes out.
    inner->Fail(HttpServiceTimeoutException());
    EXPECT_THROW(futures[2]->Get(0), HttpServiceTimeoutException);
    inner->Answer(200);
    queue.Request(Get("/5"));

    std::string paths;
    for (const HttpRequestPtr<> &request : inner->sent)
        paths += request->Uri().AbsolutePath();
    EXPECT_EQ(paths, "/1/2/4/5");
}

TEST_F(HttpDecorators, RequestsThatWereCutOffAreSentAgainInTheirOrder) {
    PersistentHttpService first(inner, folder);
    for (const char *body : {"a", "b", "c"})
        first.Post(Uri("http://example.com"), {}, std::make_shared<Bytes>(ByteView(body).Copy()), 5);
    inner->Fail(HttpServiceOfflineException());
    WriteFile(folder / "0", "{\"Method\":");
    // Forgetting the open requests leaves b and c without an answer, as if the process had ended.
    // a has already failed and is not sent again, and the broken record must not stop the others.
    inner->open.clear();
    inner->sent.clear();

    PersistentHttpService second(inner, folder);
    ASSERT_EQ(inner->sent.size(), 2u);
    EXPECT_EQ(inner->sent[0]->BodyAsString() + inner->sent[1]->BodyAsString(), "bc");
    inner->Answer(200);
    inner->Answer(500);
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

TEST_F(HttpCaching, AnAnswerIsServedWhileFreshAndThenRevalidated) {
    CachedHttpService before = OnDisk();
    const HttpFuture<> first = before.Get(Uri("http://example.com/"), {{"Authorization", "secret"}}, {});
    inner->Answer(200, "body",
                  {{"Cache-Control", "private, Max-Age = 60"}, {"ETag", "\"1\""}, {"Last-Modified", "then"}});
    EXPECT_FALSE(FromCache(*first->Get(0)));
    const std::string hash = StringUtils::ToMd5("http://example.com/");
    const std::filesystem::path place = folder / "http" / hash.substr(0, 2);
    EXPECT_THAT(ReadFile(place / hash), testing::Not(testing::HasSubstr("secret")));
    EXPECT_EQ(ReadFile(place / ('.' + hash + ".body")), "body");

    CachedHttpService service = OnDisk();
    Wait(60'000);
    EXPECT_TRUE(FromCache(*service.Request(Get())->Get(0)));
    // The answer is still fresh at exactly 60,000 ms and stale one later. The 404 is passed on but
    // leaves the stored entry alone, so the 304 after it can still be turned into a 200 with the
    // old body. Its max-age=5 makes the entry fresh again, and the next request needs no answer.
    Wait(1);
    EXPECT_EQ(Fetch(service, 404, "", {})->StatusCode(), 404);
    const HttpResponsePtr<> confirmed = Fetch(service, 304, "", {{"Cache-Control", "max-age=5"}});
    EXPECT_EQ(inner->sent.back()->Headers().ToString(), "{If-None-Match:\"1\",If-Modified-Since:then}");
    EXPECT_EQ(confirmed->StatusCode(), 200);
    EXPECT_EQ(confirmed->BodyAsString(), "body");
    EXPECT_TRUE(service.Request(Get())->IsDone());

    std::filesystem::remove(place / ('.' + hash + ".body"));
    EXPECT_EQ(Fetch(service, 200, "new", {})->BodyAsString(), "new");
}

TEST_F(HttpCaching, AnAnswerThatMayNotBeKeptDropsTheOlderOne) {
    CachedHttpService service(inner, stepped.executor);
    for (const HttpHeaders &headers :
         {HttpHeaders(), HttpHeaders{{"ETag", "2"}, {"Cache-Control", "max-age=9, NO-STORE"}}}) {
        // An answer with no-store, or without any caching headers, removes the entry it follows.
        // The third request therefore carries no If-None-Match, and its 304 goes to the caller as
        // it is.
        Fetch(service, 200, "", {{"ETag", "1"}});
        Fetch(service, 200, "", headers);
        EXPECT_EQ(inner->sent.back()->Headers().Find("If-None-Match"), "1");
        EXPECT_EQ(Fetch(service, 304, "", {})->ToString(), "{StatusCode:304,Headers:{X-KV-Cache:miss},Body:}");
        EXPECT_EQ(inner->sent.back()->Headers().Count(), 0u);
    }
    const HttpFuture<> posted = service.Post(Get()->Uri(), {}, nullptr, {});
    inner->Answer(200, "", {{"ETag", "3"}});
    EXPECT_FALSE(posted->Get(0)->Headers().ContainsKey("X-KV-Cache"));
}

}
