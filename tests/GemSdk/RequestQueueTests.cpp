/*
 * Checks what the request queue hands to the HTTP service below it, and when. The inner service
 * records requests and answers them only when a test says so, which makes the time between sending
 * and answering visible. The tests cover the joining of changes, their order relative to fetches,
 * the address and failures of each operation, and the signature that HmacHttpService adds.
 */
#include "GemSdk/GemFixture.h"

#include "GemSdk/HmacHttpService.h"

namespace Kelvane::GemSdk {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

struct RequestQueueTest : GemTest {
    std::shared_ptr<GemUserEventRequestQueue> queue = Queue(inner);
    const Dictionary context{{"level", 7}}, body{{"x", 1}};
};

TEST_F(RequestQueueTest, ChangesOfOneEventGoAsOne) {
    const GemUserEventPtr evt = Running(GemEventCategory::Solo);
    const auto first = queue->UpdateUserEvent(context, *evt);
    const auto other = queue->UpdateUserEvent(context, *Running(GemEventCategory::Solo, "u2"));
    Wait(50);
    (*evt->Scores)["pies"] = 3;
    const auto second = queue->UpdateUserEvent(context, *evt);
    Wait(50);
    // Both changes are still held back at 100 and have gone by 101. The one for u2 waits as long,
    // though it was asked for just once.
    EXPECT_TRUE(inner->sent.empty());
    Wait(1);
    ASSERT_EQ(inner->sent.size(), 2u);
    // The score of 3 was set after the first call, so the single request carries the latest
    // content.
    EXPECT_THAT(ByteView(*inner->sent[0]->Body()).Text(),
                R"({"state":"InProgress","scores":{"pies":3},"rewards":{"a":{"claimed":false},"b":{"claimed":false}},)"
                R"("endsAt":86401000})");
    inner->Answer(200, InEnvelope(*evt));
    // Both callers share the one answer and get the same event object. The request for u2 has had
    // no answer yet.
    EXPECT_EQ(first->Value(), second->Value());
    EXPECT_EQ(first->Value()->Uuid, "u1");
    EXPECT_FALSE(other->IsDone());
}

TEST_F(RequestQueueTest, AFetchNeverOvertakesAChange) {
    queue->UpdateUserEvent(context, *Running(GemEventCategory::Solo));
    queue->GetUserEvents(context, {GemUserEventState::Ready});
    // The fetch sends the waiting change ahead of itself at once, without any Wait. Otherwise its
    // answer could show the event as it was before the change.
    ASSERT_EQ(inner->sent.size(), 2u);
    EXPECT_EQ(inner->sent[0]->Method(), CommonSdk::HttpRequestMethod::PATCH);
    // Goes past the time at which the change would have been sent, to see that it is not sent
    // twice.
    Wait(200);
    EXPECT_EQ(inner->sent.size(), 2u);
}

TEST_F(RequestQueueTest, EachOperationHasItsAddressAndItsFailures) {
    // The slash in the id must be escaped to u%2F1, or it would split the path.
    const GemUserEventPtr evt = Event(R"({"eventUUID":"u/1"})");
    using States = IRequestQueue::States;
    const struct {
        std::function<FuturePtr<>()> send;
        // Only the beginning of the request is compared, so long bodies can be cut short here.
        std::string_view sent;
        // The method named in the failure message, which can differ from the one sent: fetching
        // the events of several users is a POST but is reported as GET.
        std::string_view verb;
        // Whether a 404 is reported as GemNotFoundException or as some other failure.
        bool knowsNotFound;
    } cases[] = {
        {[&] { return queue->GetUserEvent(context, "u 1"); }, "GET /v2/devices/p1/userEvents/u%201?includeConfig=true",
         "GET", true},
        {[&] { return queue->DeleteUserEvent(context, "u1"); }, "DELETE /v2/admin/devices/p1/userEvents/u1", "DELETE",
         false},
        {[&] {
             // Each state becomes a parameter of its own, and an empty list adds none.
             return queue->GetUserEvents(context, States{GemUserEventState::InProgress, GemUserEventState::Completed});
         },
         "POST /v2/devices/p1/userEvents?includeConfig=true&state=InProgress&state=Completed "
         R"({ "context": {"level":7} })",
         "POST", false},
        {[&] { return queue->GetUserEvents(context, States{}); },
         R"(POST /v2/devices/p1/userEvents?includeConfig=true { "context": {"level":7} })", "POST", false},
        {[&] { return queue->GetUserEvents("u1", {"ann", "bo"}); },
         R"(POST /v2/userEvents/u1 { "userIds": ["ann","bo"] })", "GET", false},
        {[&] { return queue->UpdateUserEventOneshot(context, *evt); },
         R"(PATCH /v2/devices/p1/userEvents/u%2F1?includeConfig=true {"eventId":"")", "PATCH", true},
        {[&] { return queue->PatchPvpUser(context, "e", "g", "bo", body); },
         R"(PATCH /v2/admin/events/e/groups/g/users/bo {"x":1})", "PATCH", true},
        {[&] { return queue->AddFakePvpUser(context, "e", "g", body); },
         R"(POST /v2/admin/events/e/groups/g/addFakeUser {"x":1})", "POST", true},
        {[&] { return queue->PutGemUserEvent(context, "bo", "u1", body); },
         R"(PUT /v2/admin/devices/bo/userEvents/u1 {"x":1})", "PUT", true},
    };
    for (const auto &operation : cases) {
        // Each operation is sent three times, for a wrong status, a 404 and a success whose body
        // breaks off.
        const FuturePtr<> refused = operation.send();
        EXPECT_THAT(LastSent(), StartsWith(operation.sent));
        EXPECT_EQ(inner->sent.back()->Timeout(), 3000);
        const std::string uri = inner->sent.back()->Uri().AbsoluteUri();
        // Only 200 is a success.
        inner->Answer(201, "no");
        EXPECT_EQ(FailureOf(refused),
                  Format("{0} request for {1} returned HTTP response 201: no", operation.verb, uri));
        const FuturePtr<> missing = operation.send();
        inner->Answer(404);
        EXPECT_EQ(CommonSdk::IsFailureOf<GemNotFoundException>(missing->Exception()), operation.knowsNotFound);
        const FuturePtr<> halved = operation.send();
        // A body that cannot be read must fail as an HttpServiceException, like other failed
        // requests, and not as a bare JSON error.
        inner->Answer(200, R"({"userEvent":{"eventId")");
        EXPECT_TRUE(CommonSdk::IsFailureOf<CommonSdk::HttpServiceException>(halved->Exception()));
    }
}

TEST_F(RequestQueueTest, RequestsAreSigned) {
    // The time is part of what is signed, so it has to be fixed for the signatures to be
    // comparable.
    stepped.clock.SetUtcNow(DateTime::FromUnixMilliseconds(1700000000000));
    HmacHttpService signing(inner, CommonSdk::TimeFunctions::Instance(), FromBase64("a2V5"));
    const auto ask = [&](auto builder) {
        signing.Request(builder.Build());
        return inner->sent.back()->Headers().Find("Authorization");
    };
    using Verbs = CommonSdk::HttpRequestBuilder<>;
    EXPECT_EQ(ask(Verbs::Patch("http://gem/v2/devices/p1/userEvents/u1?includeConfig=true")
                      .Body(ByteView(R"({"state":"InProgress"})").Copy())),
              "F0B5981BC1199A1872A5CC3F4E8C8395892A0CEBEF63717111989EBADCE9699F");
    EXPECT_EQ(inner->sent.back()->Headers().Find("X-Authorization-Timestamp"), "1700000000000");
    // Shows the signed text for a request without a body: method, path and time, each followed by
    // a line break. The query is left out, and the path stays escaped.
    EXPECT_EQ(ask(Verbs::Get("http://gem/a%20b?c")),
              ToHex(HmacSha256("GET\n/a%20b\n1700000000000\n", "key"), LetterCase::Upper));
}

}
}
