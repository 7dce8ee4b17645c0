/*
 * Checks the exact requests that the Tavro client sends and what it makes of the answers, with a
 * scripted HTTP layer in place of a network. A call on the client puts its request into the list
 * of sent ones at once, and the tests read the last entry from there. Where the result matters,
 * the test then answers or fails the waiting requests and looks at the futures. The rest covers
 * settings changed after the client was made, upload forms and the process-wide service.
 */
#include "CommonSdk/Http/ScriptedHttp.h"

#include "Foundation/Files.h"
#include "TavroSdk/HostsideTavroService.h"
#include "TavroSdk/TavroService.h"

namespace Kelvane::TavroSdk {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TavroServiceTest : public CommonSdk::ScriptedHttpTest {
protected:
    static TavroSettingsBuilder Settings(std::string_view endpoint = "http://tavro/api") {
        return TavroSettingsBuilder::Create().Endpoint(endpoint).SecurityToken("sesame").GameId("tarrowby");
    }
    std::shared_ptr<ITavroService> Client(std::string_view endpoint = "http://tavro/api") {
        return std::make_shared<TavroService>(Settings(endpoint).Build(), inner);
    }

    // A missing header and an empty one both give "", so a test that must tell them apart has to
    // ask the headers directly.
    static std::string HeaderOf(const CommonSdk::HttpRequestPtr<> &request, std::string_view name) {
        return request->Headers().Find(name).value_or("");
    }
    static std::string BodyOf(const CommonSdk::HttpRequestPtr<> &request) {
        return request->Body() ? std::string(ByteView(*request->Body()).Text()) : "";
    }
    // "METHOD path?query body" of the last request.
    std::string Sent() const {
        // At least one request must have been sent, as back() on an empty list is undefined. The
        // key and the Accept header are checked here, so each test that uses this text covers them
        // too.
        const auto &request = inner->sent.back();
        EXPECT_EQ(HeaderOf(request, "x-api-key"), "sesame");
        EXPECT_EQ(HeaderOf(request, "Accept"), "application/json");
        const std::string body = BodyOf(request);
        return NameOf(request->Method()) + " " + request->Uri().PathAndQuery() + (body.empty() ? "" : " " + body);
    }
};

// An id is all that the address needs; the other fields keep their defaults and show up in the
// body.
template <typename Resource>
Resource WithId(std::string id) {
    Resource resource;
    resource.Id = std::move(id);
    return resource;
}

TEST_F(TavroServiceTest, EachOperationHasItsAddress) {
    using Call = std::function<void(ITavroService &)>;
    // Ids are escaped as a single path segment: "a/b c" becomes a%2Fb%20c, so the slash can't
    // split the address. Parameters of nullopt give no query at all, while a default ParamsGet
    // gives offset 0 and limit 10.
    const std::pair<std::string, Call> cases[]{
        {"GET /api/apiKeys/me", [](ITavroService &client) { client.GetMe(); }},
        {"GET /api/actions?offset=0&limit=10", [](ITavroService &client) { client.GetActions(ParamsGet()); }},
        {"GET /api/actions/a%2Fb%20c", [](ITavroService &client) { client.GetAction({.query = "a/b c"}); }},
        {"DELETE /api/actions/a1", [](ITavroService &client) { client.DeleteAction("a1"); }},
        {"GET /api/modifications", [](ITavroService &client) { client.GetModifications(std::nullopt); }},
        {"GET /api/qa/modifications?offset=20&limit=10",
         [](ITavroService &client) { client.GetModifications(ParamsGet{.isQA = true, .offset = 20}); }},
        {"GET /api/qa/modifications/m1",
         [](ITavroService &client) { client.GetModification({.isQA = true, .query = "m1"}); }},
        {"PUT /api/modifications/m1/state {\"data\":{\"state\":\"live\"}}",
         [](ITavroService &client) { client.UpdateModificationState("m1", "live"); }},
        {"PUT /api/abtests/t1/state {\"data\":{\"state\":\"QA\"}}",
         [](ITavroService &client) { client.UpdateABTestState("t1", "QA"); }},
        {"DELETE /api/abtests/t1", [](ITavroService &client) { client.DeleteABTest("t1"); }},
        {"GET /api/deviceGroups?offset=0&limit=0&query=name%20%3D%20%27x%27&order=name",
         [](ITavroService &client) {
             // A limit of 0 is sent as it is and not replaced by the default of 10. The parameters
             // keep a fixed order, with the query before the order.
             client.GetDeviceGroups(ParamsGet{.query = "name = 'x'", .order = "name", .limit = 0});
         }},
        {"GET /api/subpopulations/s1", [](ITavroService &client) { client.GetSubcohort({.query = "s1"}); }},
        {"GET /api/cohorts/c1", [](ITavroService &client) { client.GetCohort({.query = "c1"}); }},
        {"GET /api/triggers?offset=0&limit=10", [](ITavroService &client) { client.GetTriggers(ParamsGet()); }},
        {"GET /api/crmActions", [](ITavroService &client) { client.GetCRMActions(); }},
        {"GET /api/config/fingerprints/f1", [](ITavroService &client) { client.GetFingerprint({.query = "f1"}); }},
        {"POST /api/games/tarrowby/changes/push {\"data\":{\"overrideObjects\":null,\"roots\":{}}}",
         [](ITavroService &client) {
             TavroPendingChanges changes;
             // Only the roots are set, so they are written as {} while the untouched
             // overrideObjects stay null.
             changes.roots = TavroPendingChanges::Roots();
             client.PushPendingChanges(changes);
         }},
        {"GET /api/assets/list?type=CRM&gameId=tarrowby", [](ITavroService &client) { client.List("CRM", ""); }},
        {"GET /api/assets/search?type=FS&gameId=tarrowby&path=a%2Fb",
         [](ITavroService &client) { client.Search("FS", "a/b"); }},
    };
    // Both spellings of the endpoint have to lead to the same addresses, without a doubled or a
    // missing slash.
    for (const std::string endpoint : {"http://tavro/api", "http://tavro/api/"}) {
        const auto client = Client(endpoint);
        for (const auto &[expected, call] : cases) {
            // The returned future is dropped and the request never answered, as only what was sent
            // matters here.
            call(*client);
            EXPECT_EQ(Sent(), expected);
        }
    }
    Client("http://tavro")->GetMe();
    EXPECT_EQ(Sent(), "GET /apiKeys/me");
    // A query that is part of the endpoint stays, in front of the call's own parameters, and the
    // path is put before it.
    Client("http://tavro/?env=x")->GetTriggers(ParamsGet());
    EXPECT_EQ(Sent(), "GET /triggers?env=x&offset=0&limit=10");
}

TEST_F(TavroServiceTest, AResourceIsSentWholeToTheAddressOfItsKind) {
    const auto client = Client();
    // Creating takes an empty id, as the address holds only the kind. Updates and patches put the
    // id into the address and need a real one.
    client->CreateSubcohort(WithId<TavroSubcohort>(""));
    EXPECT_THAT(Sent(), testing::StartsWith("POST /api/subpopulations {\"data\":{\"id\":\"\",\"gameId\":null,"));
    // The id is escaped in the address but not in the body: "t 1" becomes t%201 there and stays "t
    // 1" in the JSON.
    client->UpdateTrigger(WithId<TavroTrigger>("t 1"));
    EXPECT_THAT(Sent(), testing::StartsWith("PUT /api/triggers/t%201 {\"data\":{\"id\":\"t 1\","));
    client->PatchABTest(WithId<TavroABTest>("t"));
    EXPECT_THAT(Sent(), testing::StartsWith("PATCH /api/abtests/t {\"data\":"));
    EXPECT_EQ(HeaderOf(inner->sent.back(), "Content-Type"), "application/json");

    const size_t count = inner->sent.size();
    // None of these names a single resource. An empty id would leave the address of the whole
    // collection, and "." and ".." are path steps, so a delete of ".." could point above the
    // modifications. The call itself throws, before a request is made.
    for (const std::string id : {"", ".", ".."}) {
        EXPECT_THROW(client->UpdateCohort(WithId<TavroCohort>(id)), ArgumentError);
        EXPECT_THROW(client->DeleteModification(id), ArgumentError);
        EXPECT_THROW(client->GetDeviceGroup({.query = id}), ArgumentError);
    }
    EXPECT_EQ(inner->sent.size(), count);
}

TEST_F(TavroServiceTest, OwnChangesAreAskedForOnceTheKeysOwnerIsKnown) {
    const auto client = Client();
    ParamsGet p{.selfOnly = true};
    // The parameters are captured by reference, so a query set later in the test is used by the
    // next call.
    const auto filter = [&] {
        client->GetActions(p);
        const std::string sent = Sent();
        const size_t begin = sent.find("&query=");
        // The 7 skips "&query=". Taking the rest of the text works because the query is the last
        // parameter as long as no order is set.
        return begin == sent.npos ? "" : Uri::UnescapeDataString(sent.substr(begin + 7));
    };
    // As long as the owner is unknown, selfOnly adds nothing and the call returns everybody's
    // actions.
    EXPECT_EQ(filter(), "");
    client->SetMe(std::make_shared<TavroMe>(TavroMe{.Id = "K"}));
    EXPECT_EQ(filter(), "updated_by='apiKey:K'");
    p.query = "state IN ('live')";
    EXPECT_EQ(filter(), "updated_by='apiKey:K'%20AND%20state IN ('live')");

    // No values give an empty filter and not "id IN ()", which isn't valid in standard SQL. An
    // empty filter doesn't restrict anything, so callers with an empty list have to take care.
    EXPECT_EQ(ParamsGet::ToSqlQueryFindByColumn({}), "");
    // The column is id unless another is named. A quote within a value is doubled, so o'hara
    // becomes 'o''hara'.
    EXPECT_EQ(ParamsGet::ToSqlQueryFindByColumn({"m1", "o'hara"}), "id IN ('m1','o''hara')");
    EXPECT_EQ(ParamsGet::ToSqlQueryFindByState({"QA", "Setup"}), "state IN ('QA','Setup')");
}

TEST_F(TavroServiceTest, TheSettingsHoldForTheNextRequest) {
    TavroSettingsBuilder settings = TavroSettingsBuilder::Create();
    // The client is made before an endpoint is set and has to see each later change of the
    // builder, so the settings are shared and not copied.
    const std::shared_ptr<ITavroService> client = std::make_shared<TavroService>(settings.Build(), inner);
    try {
        client->GetMe();
        // Reached only when GetMe didn't throw. The try block is there because the text of the
        // error is checked as well.
        ADD_FAILURE();
    } catch (const Error &error) {
        EXPECT_STREQ(error.what(), "Endpoint is not specified");
    }
    // A malformed address is refused when it is set, not at the next request.
    EXPECT_THROW(settings.Endpoint("no address"), FormatError);
    settings.Endpoint("http://tavro");
    client->GetActions(std::nullopt);
    EXPECT_EQ(inner->sent.back()->Timeout(), 10000);
    // Without a token the header is left out altogether. HeaderOf would return "" for an empty
    // header too, so the key is looked up instead.
    EXPECT_FALSE(inner->sent.back()->Headers().ContainsKey("x-api-key"));
    settings.DefaultTimeout(500);
    // A timeout of 0 stands for the default, which is 500 by now. An explicit value such as the 1
    // below goes through unchanged.
    client->GetActions(ParamsGet{.timeout = 0});
    EXPECT_EQ(inner->sent.back()->Timeout(), 500);
    client->DeleteAction("a", 1);
    EXPECT_EQ(inner->sent.back()->Timeout(), 1);
    client->GetCRMActions();
    EXPECT_EQ(inner->sent.back()->Timeout(), std::nullopt);
}

TEST_F(TavroServiceTest, ARefusalIsNoFailure) {
    const auto client = Client();
    const auto refused = client->GetAction({.query = "a"});
    inner->Answer(404, "{}");
    // A refused read gives null and doesn't throw, so callers have to check the pointer before
    // they use it.
    EXPECT_EQ(refused->Get(), nullptr);
    // Both requests wait before the first answer is given. The answers go to them in the order of
    // sending: 404 to the first, 204 to the second. A delete hands back the response itself, so
    // its status tells a refusal from a success.
    const auto kept = client->DeleteAction("a"), deleted = client->DeleteAction("a");
    inner->Answer(404);
    inner->Answer(204);
    EXPECT_EQ(kept->Get()->StatusCode(), 404);
    EXPECT_FALSE(kept->Get()->Body());
    EXPECT_EQ(deleted->Get()->StatusCode(), 204);
    const auto searched = client->Search("FS", "");
    inner->Answer(200, R"({"a": [1]})");
    EXPECT_EQ(searched->Get()["a"].AsList().Count(), 1u);
    const auto read = client->GetAction({.query = "a"});
    inner->Answer(200, R"({"id": "a", "href": "/a", "data": {"name": "Bees"}})");
    EXPECT_EQ(read->Get()->Data->Name, "Bees");

    // A body that isn't JSON, although its status is 200, and a connection that fails both end in
    // the same exception when the result is fetched. The call that starts the request doesn't
    // throw.
    const auto broken = client->GetAction({.query = "a"}), unreachable = client->GetAction({.query = "a"});
    inner->Answer(200, "<html>");
    inner->Fail(CommonSdk::HttpServiceException("Gone"));
    EXPECT_THROW(broken->Get(), CommonSdk::HttpServiceException);
    EXPECT_THROW(unreachable->Get(), CommonSdk::HttpServiceException);
}

TEST_F(TavroServiceTest, AFileGoesUpAsAForm) {
    WriteFile(folder / "l1.json", "{\"a\": 1}\r\n");
    const auto client = Client();
    client->Upload("levels", folder / "l1.json", "a/b");
    const auto &request = inner->sent.back();
    EXPECT_EQ(request->Uri().AbsolutePath(), "/api/assets/upload");
    EXPECT_EQ(HeaderOf(request, "x-api-key"), "sesame");
    // The boundary isn't known beforehand, so it is read from the header and then used to build
    // the expected body.
    const std::string type = HeaderOf(request, "Content-Type"), prefix = "multipart/form-data; boundary=";
    ASSERT_TRUE(type.starts_with(prefix)) << type;
    // In the body each part starts with two dashes before the boundary, and the end of the form
    // has two more behind it.
    const std::string boundary = "--" + type.substr(prefix.size());
    const auto field = [&](std::string_view name, std::string_view text) {
        return Format("{0}\r\nContent-Type: text/plain; charset=UTF-8\r\nContent-Disposition: form-data; "
                      "name=\"{1}\"\r\n\r\n{2}\r\n",
                      boundary, name, text);
    };
    // The file's own \r\n is kept, and the form adds another before the closing boundary, hence
    // the two in a row.
    EXPECT_EQ(BodyOf(request), field("type", "levels") + field("path", "a/b") + field("gameId", "tarrowby") + boundary +
                                   "\r\nContent-Type: application/octet-stream\r\nContent-Disposition: form-data; "
                                   "name=\"file\"; filename=\"l1.json\"\r\n\r\n{\"a\": 1}\r\n\r\n" +
                                   boundary + "--\r\n");

    client->BatchUpload("levels", folder / "l1.json", "");
    EXPECT_EQ(inner->sent.back()->Uri().AbsolutePath(), "/api/assets/batchUpload");
    // The file is read during the call, so a missing one throws here and not from the future.
    EXPECT_THROW(client->Upload("levels", folder / "gone.json", ""), FileError);

    // This builder has a layout of its own: a line break comes before each boundary, none follows
    // the last one, and the disposition comes before the content type. The fixed boundary "B"
    // makes the text predictable.
    const auto form = [](const std::vector<std::string> &files, const Dictionary &fields) {
        return std::string(ByteView(TavroService::FormDataBody("B", files, fields)).Text());
    };
    // With neither files nor fields just the closing boundary is left, and a null dictionary
    // counts as empty.
    EXPECT_EQ(form({}, nullptr), "\r\n--B--");
    // The number 5 is written as text, and a null field keeps its part with an empty value instead
    // of being dropped.
    EXPECT_EQ(form({folder / "l1.json"}, {{"n", 5}, {"none", nullptr}}),
              "\r\n--B\r\nContent-Disposition: form-data; name=\"n\";\r\n\r\n5"
              "\r\n--B\r\nContent-Disposition: form-data; name=\"none\";\r\n\r\n"
              "\r\n--B\r\nContent-Disposition: form-data; name=\"file\"; filename=\"l1.json\"\r\n"
              "Content-Type: application/octet-stream\r\n\r\n{\"a\": 1}\r\n\r\n--B--");
}

TEST(HostsideTavro, OnlyTheFirstInitCounts) {
    // The service is shared by the whole process, so this holds only if nothing has called Init
    // before.
    EXPECT_THROW(HostsideTavroService::Service(), ArgumentError);
    HostsideTavroService::Init(TavroSettingsBuilder::Create().GameId("first").Build());
    // The second Init is ignored without an error, so the game id stays "first", and each call
    // returns the same instance.
    HostsideTavroService::Init(TavroSettingsBuilder::Create().GameId("second").Build());
    EXPECT_EQ(HostsideTavroService::Service()->GameId(), "first");
    EXPECT_EQ(HostsideTavroService::Service(), HostsideTavroService::Service());
}

}
}
