#include "AuthSdk/AccountFixture.h"

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "StandIns/Backend/Accounts/Tokens.h"

#include <numeric>

namespace Kelvane::AuthSdk {
namespace {

using StandIns::Fault;
using Unauthorized = CommonSdk::HttpServiceUnauthorizedException;

class AuthServiceTest : public AccountTest {
protected:
    CredentialsPtr Person(const std::string &id) const {
        const std::string token = StandIns::ProviderToken("facebook", id, clock.UtcNow() + TimeSpan::FromHours(9));
        return std::make_shared<FacebookClassicCredentials>(token, id);
    }
    size_t Refreshes() const { return backend.Requests("/refresh").size(); }
    void Listen() {
        auth->OnAuthenticated.Add([this](const PlayerInfoPtr &) { told += "authenticated "; });
        auth->OnUnauthenticated.Add([this] { told += "unauthenticated "; });
        auth->OnRefreshExpired.Add([this] { told += "expired "; });
        auth->OnLinked.Add([this](const PlayerInfoPtr &) { told += "linked "; });
    }

    std::string told;
};

TEST_F(AuthServiceTest, AGuestIsSignedWithTheSharedSecret) {
    Bytes secret(64);
    std::iota(secret.begin(), secret.end(), 0);
    Start(AuthSettingsBuilder::Create(ToBase64(secret)));
    EXPECT_EQ(Await(auth->Login(std::make_shared<GuestCredentials>())).Status, LoginResultStatus::InvalidCredentials);
    EXPECT_EQ(
        backend.Requests("/auth/v1/auth/guest/login").at(0).body,
        R"({"deviceId":"guest-1","credential":"6DB1AC324F06DEB5CA9ACA8B39C8BA41B5617AE53E274B2B9C18D6992863CD93"})");
}

TEST_F(AuthServiceTest, ThePlayerIsKnownAfterARestartUntilALogout) {
    const std::string player = LogIn();
    EXPECT_THAT(ReadFile(folder / "token"), testing::Not(testing::HasSubstr("eyJhbGci")));
    Start();
    EXPECT_EQ(auth->PlayerInfo()->PlayerId(), player);
    EXPECT_FALSE(auth->PlayerInfo()->Authenticated());
    EXPECT_EQ(LogIn(), player);

    auth->Logout();
    EXPECT_FALSE(auth->PlayerInfo());
    EXPECT_THROW(Await(auth->LookupPlayer(player)), Unauthorized);
}

TEST_F(AuthServiceTest, OnlyAChangeOfPlayerIsAnnouncedAndLinksTheDevice) {
    Start(Settings().HttpServiceQueue(true));
    Listen();
    const auto early = auth->LookupPlayers({"nobody"});
    LogIn("ada");
    EXPECT_THAT(Await(early), testing::IsEmpty());
    EXPECT_EQ(told, "unauthenticated ");

    LogIn("bo");
    Step(5);
    EXPECT_EQ(told, "unauthenticated authenticated linked ");
    EXPECT_THAT(*auth->PlayerInfo()->Ostrels(), testing::ElementsAre(OstrelSdk::OstrelManager::GetOSTREL()));
}

TEST_F(AuthServiceTest, ATokenIsRefreshedThreeMinutesBeforeItsEnd) {
    LogIn();
    StepSeconds(3418);
    Step(3);
    EXPECT_EQ(Refreshes(), 0u);
    StepSeconds(2);
    Step(3);
    EXPECT_EQ(Refreshes(), 1u);
}

TEST_F(AuthServiceTest, RefusedRequestsShareOneRefreshAndGoOutOnceMore) {
    Start(Settings().QueryParallelRequests(3));
    const std::string player = LogIn();
    backend.AddFault("/mapping", Fault::Status(401), 3);
    for (const auto &lookup : {auth->LookupPlayer(player), auth->LookupPlayer(player), auth->LookupPlayer(player)})
        EXPECT_EQ(Await(lookup)->PlayerId(), player);
    EXPECT_EQ(Refreshes(), 1u);

    Listen();
    backend.Steer()->MoveClock(TimeSpan::FromDays(31));
    EXPECT_THROW(Await(auth->LookupPlayer(player)), Unauthorized);
    EXPECT_EQ(told, "expired unauthenticated ");
}

TEST_F(AuthServiceTest, ALateRefreshDoesNotBringTheOldPlayerBack) {
    const std::string old = LogIn("ada");
    backend.AddFault("/mapping", Fault::Status(401));
    backend.AddFault("/refresh", Fault::Slow(TimeSpan::FromSeconds(3)));
    const auto lookup = auth->LookupPlayer(old);
    Step(5);
    const std::string next = LogIn("bo");
    EXPECT_THROW(Await(lookup), Unauthorized);
    EXPECT_EQ(Await(auth->Authenticated())->PlayerId(), next);
}

TEST_F(AuthServiceTest, NorDoesALateLinkButOneThatWaitedForTheLoginCounts) {
    Start(Settings().HttpServiceQueue(true).Timeout(TimeSpan::FromSeconds(9)));
    const auto early = auth->Link(Person("76"));
    LogIn("ada");
    EXPECT_TRUE(Await(early).PlayerInfo);

    for (const bool logsOut : {false, true}) {
        backend.AddFault("/classic/link", Fault::Slow(TimeSpan::FromSeconds(3)));
        const auto link = auth->Link(Person(logsOut ? "77" : "78"));
        Step(5);
        const std::string next = logsOut ? (auth->Logout(), "") : LogIn("bo");
        EXPECT_THROW(Await(link), Unauthorized);
        EXPECT_EQ(auth->PlayerInfo() ? auth->PlayerInfo()->PlayerId() : "", next);
    }
}

TEST_F(AuthServiceTest, ALoginWithoutAGoodAnswerFailsAndLeavesNobodyLoggedIn) {
    Start();
    const Fault faults[] = {Fault::Status(503),
                            Fault::Silent(),
                            Fault::Malformed(),
                            Fault::Status(204),
                            Fault::Scripted(StandIns::Answer::OfJson(Dictionary())),
                            Fault::Scripted(StandIns::Answer::OfJson(Dictionary{{"accessToken", "a.b.c"}}))};
    for (const Fault &fault : faults) {
        backend.AddFault("/login", fault);
        const auto login = auth->Login(std::make_shared<GuestCredentials>(), false);
        EXPECT_THROW(Await(login), Error);
        EXPECT_TRUE(login->IsDone());
        EXPECT_FALSE(auth->PlayerInfo());
    }
    backend.AddFault("/login", Fault::Status(503), 4);
    EXPECT_NE(LogIn(), "");
}

TEST_F(AuthServiceTest, AnAccountBelongsToOnePlayerAndMovesOnlyByForce) {
    const std::string first = LogIn("ada");
    EXPECT_THAT(*Await(auth->Link(Person("77"))).PlayerInfo->FacebookIds(), testing::ElementsAre("77"));
    const std::string second = LogIn("bo");
    const LinkResult conflict = Await(auth->Link(Person("77")));
    EXPECT_EQ(conflict.Status, LinkResultStatus::AccountLinkedToAnotherPlayer);
    EXPECT_EQ(conflict.ConflictingPlayerId, first);
    EXPECT_FALSE(auth->PlayerInfo()->FacebookIds());
    EXPECT_FALSE(Await(auth->LookupPlayer(first))->GuestIds());
    EXPECT_EQ(Await(auth->UnlinkId(std::make_shared<FacebookClassicIdentity>("77"))).Status,
              UnlinkResultStatus::InvalidCredentials);

    const auto forged = std::make_shared<FacebookClassicCredentials>(Person("78")->Member("accessToken"), "77");
    EXPECT_EQ(Await(auth->Link(forged, true)).Status, LinkResultStatus::InvalidCredentials);
    EXPECT_EQ(Await(auth->Link(Person("77"), true)).Status, LinkResultStatus::Success);
    EXPECT_EQ(Await(auth->LookupAccount(AccountType::Facebook, "77")), second);

    LogIn("ada");
    Step(5);
    EXPECT_EQ(Await(auth->Unlink(std::make_shared<OstrelCredentials>())).Status, UnlinkResultStatus::Success);
    EXPECT_EQ(Await(auth->Unlink(std::make_shared<GuestCredentials>())).Status, UnlinkResultStatus::LastAccount);
}

TEST_F(AuthServiceTest, LongLookupsAreCutAndJoinedInOrder) {
    LogIn();
    std::vector<std::string> ids;
    for (int i = 0; i < 26; ++i)
        backend.Steer<StandIns::Accounts>()->Link("p" + ToText(i), "apple", ids.emplace_back("a&b " + ToText(i)));
    const std::vector<AccountMapping> found = Await(auth->LookupAccounts(AccountType::Apple, ids));
    ASSERT_EQ(found.size(), 26u);
    EXPECT_EQ(found.back().PlayerId, "p25");
    EXPECT_EQ(backend.Requests("/accountMapping").size(), 2u);

    backend.AddFault("/accountMapping", Fault::Status(500));
    EXPECT_THROW(Await(auth->LookupAccounts(AccountType::Apple, ids)), CommonSdk::HttpServiceException);
    EXPECT_THROW(Await(auth->LookupPlayer("nobody")), CommonSdk::HttpServiceNotFoundException);
}

TEST_F(AuthServiceTest, DamagedFilesCountAsMissing) {
    LogIn();
    std::string stored = ReadFile(folder / "token");
    stored.back() ^= 1;
    WriteFile(folder / "token", stored);
    Start();
    EXPECT_FALSE(auth->PlayerInfo());
    EXPECT_FALSE(std::filesystem::exists(folder / "token"));

    WriteFile(folder / "guest-id", "");
    EXPECT_EQ(Guest(folder).Id()->size(), 36u);
    EXPECT_EQ(Guest(folder).Id(), Guest(folder).Id());
}

}
}
