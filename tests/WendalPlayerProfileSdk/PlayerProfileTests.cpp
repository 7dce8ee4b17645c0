#include "AuthSdk/AccountFixture.h"
#include "SocialFrameSdk/BadBackends.h"

#include "WendalPlayerProfileSdk/PlayerProfileDirtyWatcher.h"
#include "WendalPlayerProfileSdk/WendalPlayerProfile.h"

namespace Kelvane::WendalPlayerProfileSdk {
namespace {

using StandIns::Fault;

class PlayerProfileTest : public AccountTest {
protected:
    PlayerProfileTest() : AccountTest("content/backend") { Restart(); }
    // Begins a new run of the client: Init must follow Start so that the service belongs to the
    // new run, while files such as the dirty marker stay on disk.
    void Restart() {
        Start();
        WendalPlayerProfile::Init();
    }
    static IWendalPlayerProfile &Client() { return *WendalPlayerProfile::Service(); }
    static PlayerPtr Named(std::string name) { return std::make_shared<Player>(Player{.DisplayName = name}); }
    // Has to name the place the client itself writes to, because a wrong path would let the checks
    // for a missing file pass unnoticed.
    static std::filesystem::path File(std::string_view name) {
        return std::filesystem::path(CommonSdk::CommonInjector::Create()->CommonSettings()->applicationDataPath) /
               KelvaneBuildInfo::Name / name;
    }
    // Counts requests that arrived, including those answered with a fault.
    size_t Uploads() { return backend.Requests("/playerprofile/v1/update").size(); }
};

TEST_F(PlayerProfileTest, OthersReadWhatAPlayerHasSentUntilHeDeletesIt) {
    const std::string ada = LogIn("ada");
    // The Id sent belongs to another player; the reply carries ada's, so the login decides whose
    // profile is written.
    const Player forged{.Id = "player-001", .DisplayName = "Ada", .Level = 12, .Data = {{"mood", "sunny"}}};
    EXPECT_EQ(Await(Client().UpdatePlayer(std::make_shared<Player>(forged)))->Id, ada);
    EXPECT_FALSE(Client().isDirty());

    LogIn("bo");
    // The unknown id is left out without failing the call, so three ids give two players.
    const std::vector<Player> players = Await(Client().GetPlayers({ada, "nobody", "player-001"})).Players;
    ASSERT_EQ(players.size(), 2u);
    EXPECT_EQ(players[0].Level, 12);
    EXPECT_EQ(players[0].Data["mood"].AsText(), "sunny");
    // Had the forged Id been honoured, player-001 would now be called Ada.
    EXPECT_THAT(players[1].DisplayName, testing::Not(testing::AnyOf("", "Ada")));
    EXPECT_EQ(Await(Client().GetPlayer(ada))->DisplayName, "Ada");

    LogIn("ada");
    EXPECT_TRUE(Await(Client().DeleteMyPlayer()));
    EXPECT_EQ(Client().MyPlayer()->Id, "");
    EXPECT_FALSE(exists(File("playerprofile")));
    EXPECT_THROW(Await(Client().GetPlayer(ada)), GenericException);
}

TEST_F(PlayerProfileTest, AnEditWithoutALoginIsSentByTheNextRunInPlaceOfReading) {
    EXPECT_EQ(Await(Client().UpdatePlayer(Named("Ada")))->DisplayName, "Ada");
    Restart();
    const std::string me = LogIn();
    EXPECT_TRUE(Client().isDirty());
    EXPECT_EQ(Await(Client().GetMyPlayer())->Id, me);
    EXPECT_FALSE(exists(File("dirty")));
    // Reading first would have replaced the unsent edit with the backend's profile.
    EXPECT_THAT(backend.Requests("/playerprofile/v1/me"), testing::IsEmpty());
    EXPECT_EQ(Await(Client().GetPlayer(me))->DisplayName, "Ada");
}

TEST_F(PlayerProfileTest, ABadDiskNeverPutsABlankProfileInItsPlace) {
    LogIn();
    Await(Client().UpdatePlayer(Named("Ada")));
    // Cut-off JSON beside a dirty marker: uploading what can be read from it would blank the good
    // profile on the backend.
    WriteFile(File("playerprofile"), std::string_view("{\"id\":"));
    TouchFile(File("dirty"));
    Restart();
    LogIn();
    EXPECT_EQ(Await(Client().GetMyPlayer())->DisplayName, "Ada");

    std::filesystem::remove(File("playerprofile"));
    // A directory that isn't empty blocks the file's path, and the 503 blocks the upload, so the
    // retry has only the copy in memory to send.
    std::filesystem::create_directories(File("playerprofile") / "obstacle");
    backend.AddFault("/update", Fault::Status(503));
    Await(Client().UpdatePlayer(Named("Ada Lark")));
    const std::string me = Await(Client().RetryUpdatePlayerFromLocal())->Id;
    EXPECT_EQ(Await(Client().GetPlayer(me))->DisplayName, "Ada Lark");
}

TEST_F(PlayerProfileTest, ALateAnswerDoesNotBringAForgottenPlayerBack) {
    LogIn();
    // The delay makes the forgetting fall between the request and its answer.
    backend.AddFault("/update", Fault::Slow(TimeSpan::FromSeconds(1)));
    const auto update = Client().UpdatePlayer(Named("Ada"));
    Step(2);
    Client().ForgetMyPlayer();
    EXPECT_FALSE(Client().isDirty());
    Await(update);
    EXPECT_EQ(Client().MyPlayer()->DisplayName, "");
}

TEST_F(PlayerProfileTest, TheWatcherTriesOnceInTenSecondsAndOnlyWhileDirty) {
    LogIn();
    backend.AddFault("/update", Fault::Status(503), 2);
    Await(Client().UpdatePlayer(Named("Ada")));
    // The direct update is upload 1 and uses up the first 503. Each pass lasts 60 * 100 ms = 6 s:
    // the check at 0 s fails as upload 2, the one at 6 s is too early, and the one at 12 s
    // succeeds as upload 3. By 24 s the ten seconds are over again, so only the clean state holds
    // the count at 3.
    for (const size_t uploads : {2, 2, 3, 3, 3}) {
        PlayerProfileDirtyWatcher::CheckIfDirtyAndUpdateIfNeeded();
        Step(60, TimeSpan::FromMilliseconds(100));
        EXPECT_EQ(Uploads(), uploads);
    }
}

TEST_F(PlayerProfileTest, WithABadBackendTheOwnProfileIsTheLocalOneAndAllElseFails) {
    LogIn();
    for (const auto &[name, fault] : BadBackends()) {
        SCOPED_TRACE(name);
        // Has to succeed, or the edit left dirty by the previous round would still be waiting.
        Await(Client().UpdatePlayer(Named("Ada")));
        // Five faults cover one read, one update and the three calls below.
        backend.AddFault("/playerprofile/", fault, 5);
        EXPECT_EQ(Await(Client().GetMyPlayer())->DisplayName, "Ada");
        EXPECT_EQ(Await(Client().UpdatePlayer(Named("Bo")))->DisplayName, "Bo");
        EXPECT_TRUE(Client().isDirty());
        const std::vector<FuturePtr<>> others{Client().GetPlayer("a"), Client().GetPlayers({"a"}),
                                              Client().DeleteMyPlayer()};
        for (const FuturePtr<> &future : others) {
            EXPECT_ANY_THROW(Await(future));
            EXPECT_TRUE(future->IsDone());
        }
        EXPECT_EQ(Client().MyPlayer()->DisplayName, "Bo");
        backend.ClearFaults();
    }
}

}
}
