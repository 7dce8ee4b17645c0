/*
 * Checks how HTTP messages are built, turned into text, bytes and JSON, and passed through service
 * wrappers. Builders make the messages, and the HttpJson tests mostly put a JsonHttpService before
 * the scripted transport `inner`, which keeps a request open until Answer is called. Those tests
 * send, then answer, then read the future with Get(0), since nothing is left to wait for. Logged
 * lines gather in `logged` until Take empties it.
 */
#include "CommonSdk/Http/HttpFutureExtensions.h"
#include "CommonSdk/Http/JsonHttpServiceExtensions.h"
#include "CommonSdk/Http/MultipartRequestBuilder.h"
#include "CommonSdk/Http/ScriptedHttp.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Greeting {
    static void Describe(TypeDescription<Greeting> type) {
        type.Field<&Greeting::name>("name").Field<&Greeting::title>("title");
    }
    std::string name;
    std::optional<std::string> title;
};

using HttpMessages = ScriptedHttpTest;
using HttpJson = ScriptedHttpTest;

}

// Header names match in any case: the second Content-Type replaces the first one's value but keeps
// its spelling and place. ToString masks the credentials and ToValue does not, so a stored request
// is as secret as its headers.
TEST_F(HttpMessages, ARequestIsLoggedWithoutItsSecretsAndStoredWithThem) {
    const auto request = HttpRequestBuilder<>::Post("http://example.com/a")
                             .Header("content-type", "a")
                             .Header("authorization", "Bearer 1")
                             .Header("X-API-Key", "2")
                             .Header("X-Publisher-Token", "3")
                             .Header("Content-Type", "text/plain")
                             .Body([] { return ByteView("abc").Copy(); })
                             .DisableLogging()
                             .Build();
    EXPECT_EQ(request->ToString(),
              "{Method:POST,Uri:http://example.com/a,Timeout:,IgnoreNetworkState:False,LoggingDisabled:True,"
              "Headers:{content-type:text/plain,authorization:***,X-API-Key:***,X-Publisher-Token:***},Body:abc}");

    const std::string stored = Json::Stringify(request->ToValue());
    EXPECT_EQ(
        stored,
        R"({"Headers":{"content-type":"text/plain","authorization":"Bearer 1","X-API-Key":"2",)"
        R"("X-Publisher-Token":"3"},"Body":"YWJj",)"
        R"("Method":1,"Uri":"http://example.com/a","Timeout":null,"IgnoreNetworkState":false,"LoggingDisabled":true})");
    // The body function cannot be stored, but its result is, as Base64: abc becomes YWJj. The
    // request read back has just the bytes.
    const HttpRequestPtr<> read = HttpRequest<>::FromValue(Json::Parse(stored));
    EXPECT_EQ(Json::Stringify(read->ToValue()), stored);
    EXPECT_FALSE(read->BodyFunc());
}

// The bytes C3 A9 are one character in UTF-8 and two in ISO-8859-1. Types that are not taken as
// text give Base64, and a type without a slash or an unknown charset throws.
TEST_F(HttpMessages, BytesReadAsTheirContentTypeSays) {
    const auto text = [](std::string_view type) {
        return HttpResponseBuilder<>::Create(nullptr)
            .AddHeader("Content-Type", type)
            .Body(Bytes{0xC3, 0xA9})
            .Build()
            ->BodyAsString();
    };
    EXPECT_EQ(text("application/json"), "é");
    EXPECT_EQ(text("text/plain; Charset=\"iso-8859-1\""), "Ã©");
    EXPECT_EQ(text("Application/Octet-Stream"), "w6k=");
    EXPECT_EQ(text("X-Custom/Data"), "w6k=");
    EXPECT_THROW(text("plain"), FormatError);
    EXPECT_THROW(text("text/plain; charset=runes"), ArgumentError);
}

TEST_F(HttpMessages, OnlySomeMethodsCarryABody) {
    auto builder = HttpRequestBuilder<Greeting>::Delete("http://example.com");
    builder.Build();
    EXPECT_THAT(logged.Take(), IsEmpty());
    EXPECT_FALSE(builder.Body(Greeting{"Ann"}).Build()->Body());
    EXPECT_THAT(logged.Take(), ElementsAre("Warn: DELETE HttpRequests cannot have a Body. The Body will be ignored."));

    // Build left Ann out of the DELETE, but the builder still has it. With a value and a function
    // both set, Body and ToValue use the value, Ann, and BodyAsString calls the function, which
    // gives Bo.
    const auto both = builder.Method(HttpRequestMethod::PUT).Body([] { return Greeting{"Bo"}; }).Build();
    EXPECT_EQ(both->Body()->name, "Ann");
    EXPECT_EQ(both->BodyAsString(), R"({"name":"Bo","title":null})");
    EXPECT_EQ(HttpRequest<Greeting>::FromValue(both->ToValue())->Body()->name, "Ann");
    EXPECT_FALSE(HttpRequestBuilder<>::From(*both).Build()->Body());
}

TEST_F(HttpMessages, GlobalsFillInWhatARequestLeavesOpen) {
    HttpGlobals globals;
    globals.SetTimeout(900);
    const auto request =
        HttpRequestBuilder<>::Get("http://example.com").Header("b", "1").Header("x", "2").Timeout(5).Build();
    // With its own timeout set and no global headers yet, there is nothing to fill in and the same
    // request comes back.
    EXPECT_EQ(WithGlobals(request, globals), request);
    EXPECT_EQ(WithGlobals(Get(), globals)->Timeout(), 900);
    globals.Headers().Set("X", "1");
    // X and x are one header: the global entry gives spelling and place, but the request's own
    // value 2 wins over 1.
    EXPECT_EQ(WithGlobals(request, globals)->Headers().ToString(), "{X:2,b:1}");
    EXPECT_EQ(WithGlobals(request, globals)->Timeout(), 5);
}

// Each piece is escaped by itself, so a slash, a parent step or an ampersand stays inside its
// piece. An empty optional adds no part, and a parameter without a value gets no equals sign.
TEST_F(HttpMessages, PiecesOfAnAddressCannotLeaveTheirPlace) {
    UriBuilder address("https://example.com/v1?a=1");
    AddPathParts(address, {"a/b", std::nullopt, "..", "c d"});
    AddQueryParam(AddQueryParam(address, "a b", "c&d"), "e");
    EXPECT_EQ(address.Uri().PathAndQuery(), "/v1/a%2Fb/%2E%2E/c%20d?a=1&a%20b=c%26d&e");
}

TEST_F(HttpMessages, AFormHasAPartForEachField) {
    MemoryStream file(ByteView("\r\n").Copy());
    auto form = FormDataMultipartRequestBuilder::Create("http://example.com");
    // Header applies to whatever was added last: the request before the first field, then the
    // newest part.
    form.Header("x-api-key", "1")
        .StringFormField("type", "x")
        .FormField("file", "image/png", file, "a\"\r\n.png")
        .Header("X-Part", "2");
    const HttpRequestPtr<> request = form.Build();

    const std::string type = *request->Headers().Find("Content-Type");
    ASSERT_THAT(type, testing::StartsWith("multipart/form-data; boundary="));
    EXPECT_EQ(request->Headers().Count(), 2u);
    // B replaces the boundary, which is new in each Build. The quote and line break in the file
    // name are escaped, as they would otherwise end the value or the header early. The file's
    // content is itself a line break, so four come before the last boundary.
    EXPECT_EQ(
        Replace(ByteView(*request->Body()).Text(), Split(type, '=')[1], "B"),
        "--B\r\nContent-Type: text/plain; charset=UTF-8\r\nContent-Disposition: form-data; name=\"type\"\r\n\r\nx\r\n"
        "--B\r\nContent-Type: image/png\r\nContent-Disposition: form-data; name=\"file\"; "
        "filename=\"a%22%0D%0A.png\"\r\n"
        "X-Part: 2\r\n\r\n\r\n\r\n--B--\r\n");
    EXPECT_NE(form.Build()->Headers().Find("Content-Type"), type);
    EXPECT_THROW(form.Header("X-Part", "a\r\nb"), ArgumentError);
    EXPECT_EQ(MixedMultipartRequestBuilder::Create("http://example.com").Build()->Body()->size(), 42u);
}

TEST_F(HttpMessages, EachStatusGoesToItsHandlers) {
    for (const auto &[status, expected] :
         {std::pair(299, "range "), {200, "range set "}, {300, "other "}, {404, "one "}}) {
        std::string heard;
        const auto note = [&](const char *name) {
            return [&heard, name](const HttpResponsePtr<> &) { heard += name; };
        };
        // The range is 200 to 299, its end excluded. Each OnStatus hands on whether a handler has
        // matched so far, so OnUnhandledStatus needs the last future of the chain. Handlers run in
        // the order added: 200 is heard as range, then set.
        HttpFuture<> future = OnStatus(inner->Request(Get()), 200, 300, note("range "));
        future = OnStatus(OnStatus(future, {200, 304}, note("set ")), HttpStatusCode::NotFound, note("one "));
        OnUnhandledStatus(future, note("other "));
        inner->Answer(status);
        EXPECT_EQ(heard, expected);
    }
}

TEST_F(HttpJson, ABodyIsWrittenWheneverItIsSentAndOnlyIfItWasSet) {
    JsonHttpService json(inner, {.omitsNulls = true});
    std::string name = "Ann";
    auto builder = HttpRequestBuilder<Greeting>::Post("http://example.com").Header("accept", "text/x");
    json.Request(builder.Build());
    // The function runs when the body is read, not at Request, so the later change of name to Bo
    // shows in the body.
    json.Request(builder.Body([&] { return Greeting{name}; }).Build());
    name = "Bo";

    EXPECT_FALSE(inner->sent[0]->Body());
    EXPECT_EQ(inner->sent[1]->BodyAsString(), R"({"name":"Bo","title":null})");
    EXPECT_EQ(inner->sent[1]->Headers().ToString(), "{accept:text/x,Content-Type:application/json}");
    json.Request<Greeting>(Get());
    EXPECT_EQ(inner->sent[2]->Headers().ToString(), "{Accept:application/json}");
}

TEST_F(HttpJson, OnlyGoodAnswersAreRead) {
    JsonHttpService json(inner);
    const auto ask = [&](int32_t status, std::string_view body) {
        const HttpFuture<Greeting> future = json.Request<Greeting>(Get());
        inner->Answer(status, body);
        return future;
    };
    EXPECT_EQ(ask(201, R"({"name":"Ann","age":7})")->Get(0)->Body()->name, "Ann");
    // A refused answer is not parsed, so it logs nothing, and its raw text is still there for
    // ToString.
    const HttpResponsePtr<Greeting> refused = ask(404, "<gone>")->Get(0);
    EXPECT_FALSE(refused->Body());
    EXPECT_EQ(refused->ToString(), "{StatusCode:404,Headers:{},Body:<gone>}");
    EXPECT_THAT(logged.Take(), IsEmpty());

    for (const std::string body : {"{\"name\":", "", "null", "[]"}) {
        EXPECT_THROW(ask(200, body)->Get(0), HttpServiceException) << body;
        EXPECT_THAT(logged.Take(), ElementsAre("Error: An error occurred deserializing JSON: " + body));
    }
    // An optional type accepts an empty body, which fails for plain Greeting above.
    const HttpFuture<Greeting> optional = json.Request<std::optional<Greeting>>(Get());
    inner->Answer(204);
    EXPECT_FALSE(optional->Get(0)->Body());

    const HttpFuture<bool> direct = JsonHttpServiceExtensions::Delete<bool>(*inner, Uri("http://example.com"));
    inner->Answer(200, "tru");
    EXPECT_THROW(direct->Get(0), JsonError);
}

TEST_F(HttpJson, TheAnswerToAQuietRequestIsNotLogged) {
    LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Debug);
    JsonHttpService json(inner);
    json.Request<int32_t>(HttpRequestBuilder<>::From(*Get()).DisableLogging().Build());
    json.Request<int32_t>(Get());
    // The oldest request is answered first, so 1 goes to the quiet one and leaves no line.
    inner->Answer(200, "1");
    inner->Answer(200, "2");
    EXPECT_THAT(logged.Take(), ElementsAre("Debug: Deserializing JSON: 2"));
    json.Request<int32_t>(HttpRequestBuilder<>::From(*Get()).DisableLogging().Build());
    // A quiet request still logs its parse error, with the body left out.
    inner->Answer(200, "{token");
    EXPECT_THAT(logged.Take(), ElementsAre("Error: An error occurred deserializing JSON: "));
}

}
