#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "ProfanityFilterSdk/ProfanityFilterService.h"
#include "StandIns/Backend/Social/ProfanityFilter.h"

namespace Kelvane::ProfanityFilterSdk {
namespace {

using StandIns::Answer;
using StandIns::Fault;
using testing::FieldsAre;
using testing::ThrowsMessage;
using enum ValidationResultType;

class ProfanityFilterTest : public AccountTest {
protected:
    ProfanityFilterTest() { ProfanityFilterService::Init(); }
    static IProfanityFilterService &Filter() { return *ProfanityFilterService::Service(); }
    // Scripts the answer first and then makes the check that meets it. A failed check throws here,
    // out of Await.
    ValidationResult Answered(const Dictionary &body, int status = 200) {
        backend.AddFault("/profanity-filter/", Fault::Scripted(Answer::OfJson(body, status)));
        return Await(Filter().CheckUserName("Ann"));
    }

    // Members are set before the constructor's body runs, so the login is done before Init().
    const std::string me = LogIn();
};

TEST_F(ProfanityFilterTest, TheBackendChecksTextsAndKeepsReports) {
    EXPECT_THAT(Await(Filter().CheckUserName("Ann / Bo")), FieldsAre(Valid, "The name Ann / Bo valid"));
    EXPECT_THAT(Await(Filter().CheckGuildName("SoGGy buns")), FieldsAre(Invalid, "The name SoGGy buns it not valid"));
    EXPECT_THAT(Await(Filter().CheckGuildDescription("rancid")),
                FieldsAre(Invalid, "The description rancid it not valid"));
    // A single space isn't empty and is sent, hence the three spaces in the answer.
    EXPECT_THAT(Await(Filter().CheckChatMessage(" ")), FieldsAre(Valid, "The message   valid"));

    Await(Filter().ReportUsername("t", "r", "p"));
    Await(Filter().ReportGuildName("t", "r", "g"));
    Await(Filter().ReportGuildDescription("t", "r", "g"));
    Await(Filter().ReportChatMessage("t", "r", "m", "c", "p"));
    const std::vector<Dictionary> reports = backend.Steer<StandIns::ProfanityFilter>()->Reports();
    ASSERT_EQ(reports.size(), 4u);
    // The reporter is the player logged in; no argument names them.
    EXPECT_EQ(reports[3]["reporter"], Value(me));
    EXPECT_EQ(backend.Requests("/reports/chats").at(0).body,
              R"({"text":"t","reason":"r","channelId":"c","messageId":"m","playerId":"p"})");
}

TEST_F(ProfanityFilterTest, TheResultIsReadByNameOrNumberAndElseIsValid) {
    // Names are read whatever their case, and numbers also as text. An unknown name or null counts
    // as Valid.
    const std::pair<Value, ValidationResultType> kinds[] = {
        {"INVALID", Invalid}, {"fallback", Fallback}, {"2", Fallback}, {1, Invalid}, {"rude", Valid}, {nullptr, Valid}};
    for (const auto &[result, kind] : kinds)
        EXPECT_EQ(Answered({{"result", result}}).Result, kind);
    EXPECT_EQ(Answered({{"result", "Fallback"}, {"message", "Later"}}).Message, "Later");
    // A number outside the known ones throws, unlike an unknown name.
    EXPECT_THROW(Answered({{"result", "3"}}), OutOfRangeError);
    EXPECT_THROW(Answered({}, 403), CommonSdk::HttpServiceUnauthorizedException);
    // The body is good, but a status of 201 still counts as a failure.
    EXPECT_THAT([&] { Answered({{"result", "Valid"}}, 201); }, ThrowsMessage<Error>("Error while checking name"));
}

TEST_F(ProfanityFilterTest, WhatIsEmptyOrWouldChangeThePathIsNotSent) {
    // Empty text throws from the call itself, before there is a future to await.
    EXPECT_THAT([] { Filter().CheckGuildName(""); }, ThrowsMessage<Error>("Name cannot be null or empty"));
    EXPECT_THAT([] { Filter().ReportUsername("t", "", ""); }, ThrowsMessage<Error>("reason cannot be null or empty"));
    // The call returns here and the error comes only through the future. As a part of a path, ".."
    // would lead one level up.
    const auto dots = Filter().CheckUserName("..");
    EXPECT_THROW(Await(dots), ArgumentError);
    EXPECT_THAT(backend.Requests("/profanity-filter/"), testing::IsEmpty());
}

TEST_F(ProfanityFilterTest, EveryFutureEndsOnceWhateverTheBackendDoes) {
    for (const auto &[name, fault] : BadBackends()) {
        backend.AddFault("/profanity-filter/", fault, 100);
        int failedChecks = 0, endedReports = 0;
        for (const auto &check : {Filter().CheckUserName("Ann"), Filter().CheckChatMessage("Hi")})
            check->Catch([&](const std::exception_ptr &) { ++failedChecks; });
        CommonSdk::OnComplete(Filter().ReportUsername("t", "r", "p"), [&] { ++endedReports; });
        // Gives the futures 400 seconds of the test's time to end.
        Step(400, TimeSpan::FromSeconds(1));
        // A future that never ends makes a count too small, and one that ends twice makes it too
        // large.
        EXPECT_THAT(std::pair(failedChecks, endedReports), testing::Pair(2, 1)) << name;
        backend.ClearFaults();
    }
}

}
}
