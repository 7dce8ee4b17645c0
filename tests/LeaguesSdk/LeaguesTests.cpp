/*
 * Covers the leagues client in two halves. The signature tests work without a backend and pin the
 * headers of a request and the checks on a response. The others log a player in, call a simulated
 * backend and read back seasons, tiers, scores or the kind of refusal. PassAWeek ends the running
 * season, so points have to be sent before it to count there.
 */
#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "Foundation/Json.h"
#include "LeaguesSdk/HmacValidator.h"
#include "LeaguesSdk/LeaguesService.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Rankings/LeagueTables.h"

namespace Kelvane::LeaguesSdk {
namespace {

using StandIns::Answer;
using StandIns::Fault;
using StandIns::LeagueTables;
using testing::HasSubstr;
using testing::ThrowsMessage;

// Goes into the signature, so a change to it also changes the X-HMAC expected in the first test.
const LeaguePatchContainer FORTY_POINTS{{"score", Dictionary{{"score", 40}}}};

TEST(LeagueSignatureTest, ARequestIsSignedWithPlayerGameAndVersion) {
    auto builder = IValidator::RequestBuilder::Patch("http://leagues.example/");
    HmacValidator("isle", "1.0.0").AttachValidationHeaders(builder, FORTY_POINTS, "p1", "17");
    EXPECT_EQ(builder.Build()->Headers(),
              CommonSdk::HttpHeaders({{"X-HMAC", "bjUFKX8HLDRo3NHNjQyHACY1zOPjAxZg96yD1ed+0Xg="},
                                      {"X-DATE", "17"},
                                      {"X-GAME-VERSION", "1.0.0"}}));
}

TEST(LeagueSignatureTest, OnlyTheAnswerToThatRequestIsAccepted) {
    // The signature covers the body in compact form with the request's time stamp, 17, put after
    // it.
    const std::string hmac = ToBase64(HmacSha256(R"({"z":"é","a":1.5}17)", "17"));
    // Header names may differ in case and the body in its blanks, which parsing drops, but the
    // order of the fields counts: a before z fails. In the third case the HMAC fits stamp 17 and
    // only the date is wrong.
    const std::tuple<CommonSdk::HttpHeaders, const char *, std::string> cases[] = {
        {{{"x-hmac", hmac}, {"x-date", "17"}}, R"({ "z": "é", "a": 1.5 })", ""},
        {{{"X-HMAC", hmac}}, R"({"z":"é","a":1.5})", "Missing validation data"},
        {{{"X-HMAC", hmac}, {"X-DATE", "16"}}, R"({"z":"é","a":1.5})", "Request TS mismatch"},
        {{{"X-HMAC", hmac}, {"X-DATE", "17"}}, R"({"a":1.5,"z":"é"})", "HMAC mismatch"},
    };
    for (const auto &[headers, body, problem] : cases) {
        const auto response =
            CommonSdk::HttpResponseBuilder<Value>::Create(nullptr).Headers(headers).Body(Json::Parse(body)).Build();
        const auto validate = [&] { HmacValidator("isle", "1").ValidateResponse(*response, "17"); };
        if (problem.empty())
            EXPECT_NO_THROW(validate());
        else
            EXPECT_THAT(validate, ThrowsMessage<Error>(problem));
    }
}

class LeaguesTest : public AccountTest {
protected:
    LeaguesTest() : AccountTest("content/backend"), me(LogIn()) {
        LeaguesService::Init();
        leagues = LeaguesService::Service();
    }

    void Join(const std::string &team) {
        backend.Steer<StandIns::Clubs>()->Patch(me, team,
                                                List{Dictionary{{"operation", "Add"}, {"path", "/users/" + me}}});
    }
    UserSeasons Seasons() { return Await(leagues->GetUserSeasons("team-02", true, true, 10, " ", nullptr, true)); }
    std::string Running() { return Seasons().CurrentSeason.value().SeasonId; }
    // Returns the team's new total.
    int32_t Send(int32_t score) {
        // The score sent is the player's own; what returns is the whole group, from which the
        // team's sum is picked. The team must be in that group for find to give a valid element.
        const LeagueGroup group = Await(leagues->UpdateUserScore(Running(), "team-02", score));
        return std::ranges::find(group.Teams, "team-02", &SeasonTeam::TeamId)->TotalScore;
    }
    // Logs in again after the jump, so that later calls run in a fresh session. The returned id is
    // dropped, as me still names the player.
    void PassAWeek() {
        clock.Advance(TimeSpan::FromDays(7));
        LogIn();
    }
    // Gives the kind of a refusal, or -1 if the call went through. Exceptions of other types pass
    // on to the test.
    template <typename T>
    SubtypeEnum Refused(const FuturePtr<T> &future) {
        try {
            Await(future);
        } catch (const LeaguesException &refusal) {
            return refusal.Subtype();
        }
        return SubtypeEnum(-1);
    }

    const std::string me;
    std::shared_ptr<ILeaguesService> leagues;
};

TEST_F(LeaguesTest, AScoreIsTheMembersTotalAndNeverFalls) {
    Join("team-02");
    const UserSeasons seasons = Seasons();
    EXPECT_EQ(backend.Requests("/leagues/").back().body,
              R"({"data":{"type":"context","attributes":{"currentTeamId":"team-02"}}})");
    EXPECT_EQ(seasons.CurrentSeason->LeagueGroup->Teams.size(), 10u);
    EXPECT_EQ(seasons.CurrentSeason->EndDateMs, seasons.NextSeason->StartDateMs);
    EXPECT_THAT(seasons.PreviousSeasons, testing::IsEmpty());

    const std::string mate = backend.Steer<StandIns::Clubs>()->MembersOf("team-02").front();
    backend.Steer<LeagueTables>()->SetScore("team-02", mate, 5);
    // The team's total is 40 from the player and 5 from the mate. A score replaces the player's
    // own only if it is higher, so the 30 sent next leaves 45. INT32_MAX then raises the total by
    // MaxPointsPerUpdate and no more.
    EXPECT_EQ(Send(40), 45);
    EXPECT_EQ(Send(30), 45);
    EXPECT_EQ(Send(INT32_MAX), 45 + LeagueTables::MaxPointsPerUpdate);

    EXPECT_TRUE(Await(leagues->SetUserData(Running(), {{"cheer", "Olé"}})));
    EXPECT_EQ(Await(leagues->GetSeason(Running())).Data["cheer"].AsText(), "Olé");
}

TEST_F(LeaguesTest, AtASeasonsEndTheTeamRisesStaysOrFalls) {
    Seasons();
    PassAWeek();
    Join("team-02");
    // The first week passed before the player joined, so it doesn't show up among the previous
    // seasons.
    EXPECT_THAT(Seasons().PreviousSeasons, testing::IsEmpty());

    // For each week the team's points, and its tier afterwards. To rise, it needs as many points as the third of its
    // rivals: 70 in tier 0, 87 in tier 1 and 105 in tier 2.
    const std::pair<int32_t, int32_t> weeks[] = {{0, 0}, {70, 1}, {95, 2}, {104, 2}, {46, 2}, {45, 1}, {0, 0}};
    // Each row starts from the tier that the row before it left, so their order matters. In tier
    // 1, 95 passes the 87 needed; in tier 2, 104 falls one short of 105 and the team stays. There
    // 46 still holds the tier and 45 loses it.
    for (const auto &[points, tier] : weeks) {
        const SeasonAttributes season = Seasons().CurrentSeason.value();
        Send(points);
        PassAWeek();
        EXPECT_EQ(Await(leagues->GetCurrentTier("team-02")).Tier, tier) << points;
        const UserSeasons after = Seasons();
        EXPECT_EQ(after.CurrentSeason->LeagueGroup->Tier, tier);
        EXPECT_EQ(after.PreviousSeasons.at(0).SeasonId, season.SeasonId);
    }
    // The only team with points rises. If no team has any, none rises.
    EXPECT_EQ(LeagueTables::Motion(1, {1, 0, 0}), 1);
    // -1 is a step down. In tier 0 a team without points stays where it is, as the first row
    // shows.
    EXPECT_EQ(LeagueTables::Motion(0, {0, 0, 0}), -1);
}

TEST_F(LeaguesTest, RefusalsTellTheirKind) {
    using enum SubtypeEnum;
    Join("team-02");
    const UserSeasons seasons = Seasons();
    const std::string running = seasons.CurrentSeason->SeasonId;
    EXPECT_EQ(Refused(leagues->UpdateUserScore(running, "team-03", 1)), BadRequestException);
    EXPECT_EQ(Refused(leagues->UpdateUserScore(running, "team-02", -1)), BadRequestException);
    EXPECT_EQ(Refused(leagues->UpdateUserScore(seasons.NextSeason->SeasonId, "team-02", 1)), SeasonNotStartedException);
    EXPECT_EQ(Refused(leagues->GetSeason("none")), NotFoundException);
    EXPECT_THROW(Await(leagues->GetSeason("..")), ArgumentError);
    // The service fills in currentTeamId itself from the team argument, so extra data that carries
    // the same key is refused.
    EXPECT_THROW(Await(leagues->GetUserSeasons("team-02", true, true, 1, "", {{"currentTeamId", "x"}}, true)), Error);
    PassAWeek();
    EXPECT_EQ(Refused(leagues->UpdateUserScore(running, "team-02", 1)), SeasonEndedException);
    // For user data an ended season gives a result of false, while a score for it fails with an
    // exception.
    EXPECT_FALSE(Await(leagues->SetUserData(running, {})));

    // The kind comes from the title in the answer, and an unknown title becomes Other. An answer
    // that isn't JSON gives its plain text as the message.
    backend.AddFault("/leagues/", Fault::Scripted(Answer::OfJson(Dictionary{{"title", "New"}}, 400)));
    EXPECT_EQ(Refused(leagues->GetSeason(running)), Other);
    backend.AddFault("/leagues/", Fault::Scripted({.status = 502, .body = "Bad gateway"}));
    EXPECT_THAT([&] { Await(leagues->GetSeason(running)); }, ThrowsMessage<LeaguesException>("Bad gateway"));
}

TEST_F(LeaguesTest, TheBackendChecksSignatureAndCallerAndSignsForBrowsersToo) {
    Join("team-02");
    const std::string seasons = backend.Address() + "/leagues/v1/users/";
    // Builds and signs the request by hand, past the service, so that game and player can be
    // wrong. A refusal returns as an ordinary response whose body can be read.
    const auto signedBy = [&](IValidator &&validator, const std::string &player) {
        auto builder =
            IValidator::RequestBuilder::Patch(seasons + player + "/seasons/" + Running() + "/teams/team-02/score");
        validator.AttachValidationHeaders(builder.Body(FORTY_POINTS), FORTY_POINTS, player, "17");
        return Await(CommonSdk::JsonHttpService(auth->HttpService()).Request<Value>(builder.Build()));
    };
    EXPECT_THAT(signedBy(HmacValidator("other", "1"), me)->BodyAsString(), HasSubstr("HmacInvalidException"));
    // The game is right here, but the request is made for player-002 while me is logged in.
    EXPECT_THAT(signedBy(HmacValidator("tarrowby", "1"), "player-002")->BodyAsString(),
                HasSubstr("UserIdMismatchException"));

    const auto answer = signedBy(WebGLHmacValidator("tarrowby", "1"), me);
    EXPECT_NO_THROW(WebGLHmacValidator("tarrowby", "1").ValidateResponse(*answer, "17"));
    EXPECT_THAT([&] { WebGLHmacValidator("tarrowby", "1").ValidateResponse(*answer, "18"); },
                ThrowsMessage<Error>("Request TS mismatch"));
}

TEST_F(LeaguesTest, EveryOperationEndsOnceWithABadBackendOrWithoutAPlayer) {
    Join("team-02");
    const std::string running = Running();
    const std::function<FuturePtr<>()> operations[] = {
        [&] { return leagues->GetCurrentTier("team-02"); },
        [&] { return leagues->GetSeason(running); },
        [&] { return leagues->UpdateUserScore(running, "team-02", 1); },
        [&] { return leagues->GetUserSeasons("team-02", true, true, 1, "", nullptr, true); },
        [&] {
            // A refusal arrives here as false, not as a failure, so it is turned into one to fit
            // the other operations.
            return leagues->SetUserData(running, {})->Then([](bool isStored) {
                if (!isStored)
                    throw Error("Refused");
            });
        },
    };
    // Catch counts its calls, because a future that failed twice would still satisfy the check for
    // an exception.
    const auto expectFailure = [&](const FuturePtr<> &future, const char *name) {
        int failures = 0;
        future->Catch([&](const std::exception_ptr &) { ++failures; });
        EXPECT_THROW(Await(future), Error) << name;
        EXPECT_EQ(failures, 1) << name;
    };
    for (const auto &[name, fault] : BadBackends()) {
        // Taken by reference, since SetUserData is recognised below by its address at index 4.
        for (const auto &operation : operations) {
            // Waits, since so many failures in a row would count as being offline.
            StepSeconds(11);
            // A 204 has no body that could be cut off.
            if (fault.kind == Fault::Kind::CutOff && &operation == &operations[4])
                continue;
            backend.AddFault("/leagues/", fault);
            expectFailure(operation(), name);
        }
    }
    // No fault is added from here on; the missing login alone must make the operations fail.
    Await(auth->Logout());
    for (const auto &operation : operations)
        expectFailure(operation(), "logged out");
}

}
}
