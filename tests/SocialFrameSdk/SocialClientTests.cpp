#include "AuthSdk/AccountFixture.h"

#include "Foundation/Describe.h"
#include "SocialFrameSdk/SocialInjector.h"

namespace Kelvane::SocialFrameSdk {
namespace {

using StandIns::Answer;
using StandIns::Fault;

// Serves both as the good answer and, through CheerRefusal, as the document that a refusal
// carries.
struct Cheer {
    std::string from;
    static void Describe(TypeDescription<Cheer> type) { type.Field<&Cheer::from>("from"); }
};
using CheerRefusal = GenericExceptionOf<Cheer>;

struct ICheers {
    virtual ~ICheers() = default;
    virtual FuturePtr<Cheer> Get(const std::string &id) = 0;
};
struct CheersSettings : SocialSettings {
    CheersSettings() : SocialSettings("cheers", "v1") {}
};
struct CheersInjector : SocialInjector<ICheers, CheersSettings> {
    using SocialInjector::SocialInjector;
    std::shared_ptr<ICheers> CreateService() override;
};
struct Cheers : ICheers, SocialClient, EntryPoints<CheersInjector> {
    explicit Cheers(ClientParts parts) : SocialClient(std::move(parts), "Tests.Cheers") {}
    FuturePtr<Cheer> Get(const std::string &id) override {
        // The lambda holds its own copy of the id, so it doesn't depend on the caller's string if
        // the request is built later.
        return Call<Cheer, CheerRefusal>(
            [=, this] { return CommonSdk::HttpRequestBuilder<>::Get(Address({"cheer", id})).Build(); });
    }
};
// Defined only here because it needs the complete Cheers, which in turn names the injector as its
// base's argument.
std::shared_ptr<ICheers> CheersInjector::CreateService() { return std::make_shared<Cheers>(Parts()); }

class SocialClientTest : public AccountTest {
protected:
    SocialClientTest() {
        Start();
        Cheers::Init();
    }
    Cheer Answered(const Fault &answer, const std::string &id = "1") {
        backend.AddFault("/cheers/", answer);
        return Await(Cheers::Service()->Get(id));
    }
};

TEST_F(SocialClientTest, ItSpeaksAsThePlayerAndOnlyToItsOwnPaths) {
    EXPECT_THROW(Await(Cheers::Service()->Get("1")), CommonSdk::HttpServiceUnauthorizedException);
    const std::string player = LogIn();
    EXPECT_THROW(Await(Cheers::Service()->Get("..")), ArgumentError);

    EXPECT_EQ(Answered(Fault::Scripted(Answer::OfJson(Dictionary{{"from", "bo"}})), "a/b c").from, "bo");
    const std::vector<StandIns::Request> sent = backend.Requests("/cheers/");
    // Only this call has reached the backend: neither the one before the login nor the one with
    // ".." was sent.
    ASSERT_EQ(sent.size(), 1u);
    // The slash and the space are escaped, so the id stays a single part of the path.
    EXPECT_EQ(sent[0].path, "/cheers/v1/cheer/a%2Fb%20c");
    EXPECT_EQ(backend.Steer<StandIns::Accounts>()->Caller(sent[0]), player);
}

TEST_F(SocialClientTest, ARefusalCarriesItsDocumentAndOnlyOtherFailuresAreLogged) {
    LogIn();
    TakeComplaints();
    // An unknown subtype such as 7 becomes Other, and fields that the document lacks are empty or
    // 0. A 201 counts as a refusal here too, and a body that isn't JSON is kept as text.
    const std::pair<Answer, std::string> refusals[] = {
        {Answer::OfJson(Dictionary{{"title", "No"}, {"statusCode", 404}, {"subtype", 7}}, 404),
         "ExceptionId: , Title: No, Detail: , StatusCode: 404, Subtype: Other, ServerErrorCode: 0"},
        {Answer::OfJson(Dictionary{{"from", "bo"}}, 201), "Subtype: UnknownServerError"},
        {{.status = 502, .body = "Bad gateway"}, "Bad gateway"},
    };
    for (const auto &[answer, text] : refusals) {
        try {
            Answered(Fault::Scripted(answer));
            ADD_FAILURE() << text;
        } catch (const CheerRefusal &refusal) {
            EXPECT_THAT(refusal.ToString() + refusal.what(), testing::HasSubstr(text));
        }
    }
    EXPECT_THAT(TakeComplaints(), testing::IsEmpty());

    // Silence is only worth warnings, whereas an answer that can't be read is logged as an error.
    EXPECT_THROW(Answered(Fault::Silent()), CommonSdk::HttpServiceTimeoutException);
    EXPECT_THAT(TakeComplaints(),
                testing::AllOf(testing::Not(testing::IsEmpty()), testing::Each(testing::StartsWith("Warn"))));
    EXPECT_THROW(Answered(Fault::Malformed()), CommonSdk::HttpServiceException);
    EXPECT_THAT(TakeComplaints(), testing::Contains(testing::StartsWith("Error")));
}

}
}
