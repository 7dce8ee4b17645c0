/*
 * Links, logs in and restarts simulated devices against a simulated backend, and compares the
 * player and level on both sides. PlayOn and Start run the game on a named device, whose files
 * last from one run to the next, so a test can leave a device and return to it. Link and Login
 * begin an exchange, and Outcome yields the events it led to, in order. Where a guest links an
 * account that already has a player, the level decides: a guest who is behind becomes that player,
 * one who is ahead keeps his game and gains the link.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/Events/NetworkEvents.h"

#include "AuthSdk/AuthService.h"
#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "StandIns/Backend/Accounts/Accounts.h"

namespace Tarrowby {
namespace {

using Kelvane::AuthSdk::AccountType;
using Kelvane::AuthSdk::AuthService;
using StandIns::Fault;
using testing::ElementsAre;

// Ids of accounts in the backend's seed. Marlo plays at level 40, the others have never played.
constexpr std::string_view robin = "901", marlo = "902", sol = "903";

class SignInTest : public DeviceTest {
protected:
    // Deletes the game's files on the device, but keeps those of the simulated phone.
    void LoseFiles(std::string_view device) {
        // The game has to be closed first, or it could go on using and writing the files that are
        // deleted here.
        Close();
        for (const auto &entry : std::filesystem::directory_iterator(devices / device / "data"))
            if (entry.path().filename() != "phone")
                std::filesystem::remove_all(entry);
        std::filesystem::remove_all(devices / device / "settings");
    }

    const Texts linked{"linked", "SocialConnectEnd"};
    const Texts failed{"not linked", "SocialConnectEnd"};
    // The player changes before the link is reported, so whoever hears "linked" already has the
    // new player.
    const Texts restored{"PlayerChanging", "PlayerIdChanged", "linked", "SocialConnectEnd"};
};

TEST_F(SignInTest, AGuestAtLevel12BecomesThePersonAtLevel40) {
    const std::string guest = PlayOn("phone", 12);
    Norvex::Services::Event()->AddEventHandler<PlayerIdChanged>([&](PlayerIdChanged &event) {
        // Runs while the event is being sent, so level 40 must already be in place when others
        // learn of the new player.
        EXPECT_EQ(event.OldPlayerId + " " + event.NewPlayerId, guest + " player-marlo");
        EXPECT_EQ(Player().UnlockedLevel(), 40);
    });
    Account().Link(NetworkAccount(marlo));
    // Comes while the first link is still under way and must be without effect: the outcome is a
    // single sequence of events, and the player is Marlo's.
    Account().Link(NetworkAccount(robin));
    EXPECT_EQ(Outcome(), restored);

    // No level is given here, so the restart has to find the player and his level by itself.
    EXPECT_EQ(PlayOn("phone"), "player-marlo");
    EXPECT_EQ(Player().UnlockedLevel(), 40);
    EXPECT_EQ(PlayerInfoHelper::GetLegacySocialIdFromPlayerInfo(), "fb902");
}

TEST_F(SignInTest, WhatTheGuestHasDoneOfflineIsStillHisAfterASwitch) {
    const std::string guest = PlayOn("phone", 12);
    // Keeps level 13 from reaching the backend, so the guest has unsent progress when he links.
    backend.AddFault("/dsu", Fault::Status(503), TestBackend::Always);
    Player().SetUnlockedLevel(13);
    Player().ApplyChanges();
    // After these ten minutes, the attempts to send the state are minutes apart.
    Step(600, TimeSpan::FromSeconds(1));
    // Level 14 is set without ApplyChanges and must still reach the backend under the guest's id
    // before the player changes.
    Player().SetUnlockedLevel(14);
    backend.ClearFaults();
    Account().Link(NetworkAccount(marlo));
    const DateTime begin = clock.UtcNow();
    EXPECT_EQ(Outcome(), restored);
    // Shorter than the wait between two attempts, so the switch can't just have waited for the
    // next regular one.
    EXPECT_LT(clock.UtcNow() - begin, TimeSpan::FromSeconds(10));
    EXPECT_EQ(Player().UnlockedLevel(), 40);
    EXPECT_EQ(LevelAtBackend(guest), 14);
    EXPECT_EQ(LevelAtBackend("player-marlo"), 40);
}

TEST_F(SignInTest, RequestsTellWhoAsks) {
    PlayOn("phone", 7);
    const auto context = Kelvane::CommonSdk::HostCommonService::Service().CommonContext()->GetContextFuture();
    StepUntil([&] { return context->IsDone(); });
    EXPECT_EQ(context->Get()["currentLevel"], Value(7));
    EXPECT_EQ(context->Get()["clientId"], Value(backend.Player()));
}

TEST_F(SignInTest, AGuestAtLevel41KeepsLevelAndIdAndGainsTheLink) {
    const std::string guest = PlayOn("phone", 41);
    EXPECT_FALSE(PlayerInfoHelper::HasConnectedWithAnyProvider());
    // Marlo is at 40, so being a single level ahead is enough to keep the guest's game.
    Account().Link(NetworkAccount(marlo));
    EXPECT_EQ(Outcome(), linked);
    EXPECT_EQ(PlayerId(), guest);
    EXPECT_EQ(Player().UnlockedLevel(), 41);
    EXPECT_EQ(PlayerInfoHelper::GetConnectedAccountType(), "fb");
    EXPECT_FALSE(PlayerInfoHelper::HasConnectedWith(AccountType::GooglePlay));
}

TEST_F(SignInTest, NoGameIsGivenUpUnasked) {
    // The levels lie on both sides of Marlo's 40, so neither the lower nor the higher game may
    // give way without consent. Each level has a device of its own, "at 12" and "at 41", and so
    // starts with a new guest.
    for (const int32_t level : {12, 41}) {
        const std::string guest = PlayOn("at " + ToText(level), level);
        Account().Link(NetworkAccount(marlo));
        EXPECT_THAT(Outcome(false), ElementsAre("AuthAlreadyLinkToAnotherPlayerEvent", "SocialConnectEnd"));
        // Empty until the callback has run, which tells a refusal from an answer that is still to
        // come.
        std::optional<bool> isLinked;
        Account().LinkAutomatically(NetworkAccount(marlo), [&](bool is) { isLinked = is; });
        StepUntil([&] { return isLinked.has_value(); });
        EXPECT_FALSE(*isLinked);
        heard.clear();
        EXPECT_EQ(PlayerId(), guest);
        EXPECT_EQ(Player().UnlockedLevel(), level);
        // The account must still belong to its old player at the backend, not just look unchanged
        // on the device.
        EXPECT_EQ(backend.Steer<StandIns::Accounts>()->PlayerOf("facebook", marlo), "player-marlo");
    }
}

TEST_F(SignInTest, TwoDevicesLinkConflictSwitchAndRestart) {
    const std::string first = PlayOn("phone", 7);
    Account().Link(NetworkAccount(robin));
    EXPECT_EQ(Outcome(), linked);

    const std::string second = PlayOn("second", 9);
    ASSERT_NE(second, first);
    Account().Link(NetworkAccount(sol));
    EXPECT_EQ(Outcome(), linked);
    // This player already has Sol's account, so Robin's is refused and nothing is switched, unlike
    // with a guest who has no link yet.
    Account().Link(NetworkAccount(robin));
    EXPECT_THAT(Outcome(), ElementsAre("AuthAlreadyLinkToAnotherPlayerEvent", "SocialConnectEnd"));
    // A login to the account that is already in use leaves the player as he is, but still ends
    // with SocialConnectEnd.
    Account().Login(NetworkAccount(sol));
    EXPECT_THAT(Outcome(), ElementsAre("PlayerIdNotChanged", "SocialConnectEnd"));

    // A login to another player's account switches to him, even if he is behind.
    Account().Login(NetworkAccount(robin));
    EXPECT_THAT(Outcome(), ElementsAre("PlayerChanging", "PlayerIdChanged", "SocialConnectEnd"));
    EXPECT_EQ(Player().UnlockedLevel(), 7);
    // The restart must come back as the first player, who then moves from 7 to 8 on this device.
    EXPECT_EQ(PlayOn("second", 8), first);

    Account().Login(NetworkAccount(sol));
    Outcome();
    // The way back leads to the second player at his own level 9. The 8 reached in between belongs
    // to the first player alone.
    EXPECT_EQ(PlayerId(), second);
    EXPECT_EQ(Player().UnlockedLevel(), 9);
    EXPECT_EQ(LevelAtBackend(first), 8);
    EXPECT_EQ(PlayOn("phone"), first);
}

TEST_F(SignInTest, ALinkThatFailsAtAnyStepChangesNothing) {
    const std::string guest = PlayOn("phone", 12);
    // Each pair is a request on the way to the link and how it fails. Without a fault this link
    // would switch to level 40, so a step that wrongly took effect would show in the id or the
    // level.
    const std::pair<std::string, Fault> cases[] = {{"facebook/classic/link", Fault::Status(400)},
                                                   {"facebook/classic/link", Fault::Silent()},
                                                   {"/aOp", Fault::Status(500)},
                                                   {"/aOp", Fault::Malformed()},
                                                   {"facebook/classic/login", Fault::Malformed()},
                                                   {"guest/link", Fault::Status(500)},
                                                   {"guest/link", Fault::Status(401)}};
    // All cases use the same running guest, so each failure must also leave the device fit for the
    // next attempt.
    for (const auto &[path, fault] : cases) {
        SCOPED_TRACE(path);
        backend.AddFault(path, fault, TestBackend::Always);
        Account().Link(NetworkAccount(marlo));
        EXPECT_EQ(Outcome(), failed);
        backend.ClearFaults();
        // The faults are gone by now, so a device that lost its sign-in through the failure can
        // regain it before the id is compared.
        StepUntil([&] { return IsSignedIn(); });
        EXPECT_EQ(PlayerId(), guest);
        EXPECT_EQ(Player().UnlockedLevel(), 12);
    }
    EXPECT_EQ(backend.Steer<StandIns::Accounts>()->PlayerOf("facebook", marlo), "player-marlo");
}

TEST_F(SignInTest, ASwitchThatIsCutShortIsCompletedByTheNextStart) {
    PlayOn("phone", 12);
    // Holds the answer back for an hour, so the game is restarted in the middle of the switch.
    backend.AddFault("guest/link", Fault::Slow(TimeSpan::FromHours(1)));
    Account().Link(NetworkAccount(marlo));
    // Outcome would wait for an end that doesn't come, so the question is answered here until the
    // request has reached the backend.
    StepUntil([&] {
        AnswerWhichProgress(true);
        return !backend.Requests("guest/link").empty();
    });

    Start("phone");
    StepUntil([&] { return IsSignedIn() && Player().UnlockedLevel() == 40; });
    // More frames, in which the old level 12 could still be sent and overwrite the 40.
    Step(20, frame);
    EXPECT_EQ(LevelAtBackend("player-marlo"), 40);
}

TEST_F(SignInTest, ADeviceThatHasLostItsFilesGoesOnWithTheHigherLevel) {
    const std::string guest = PlayOn("phone", 12);
    LoseFiles("phone");
    // The guest is recognised because LoseFiles spares the phone's own files.
    EXPECT_EQ(PlayOn("phone"), guest);
    EXPECT_EQ(Player().UnlockedLevel(), 12);
    EXPECT_EQ(LevelAtBackend(guest), 12);

    // The backend holds 12. Offline level 3 gives way to it, while offline level 20 is higher and
    // replaces it on both sides.
    for (const auto &[offline, expected] : {std::pair(3, 12), {20, 20}}) {
        LoseFiles("phone");
        backend.Stop();
        Start("phone");
        Player().SetUnlockedLevel(offline);
        Player().ApplyChanges();
        backend.Start();
        // The wait below counts requests, so those from before the restart must not be among them.
        backend.ForgetRequests();
        StepUntil([&] { return IsSignedIn() && backend.Requests("/dsu").size() > 1; });
        Step(20, frame);
        EXPECT_EQ(Player().UnlockedLevel(), expected);
        EXPECT_EQ(LevelAtBackend(guest), expected);
    }
}

TEST_F(SignInTest, OfTwoDevicesOfOnePlayerTheOneThatIsBehindCatchesUp) {
    const std::string player = PlayOn("phone", 7);
    Account().Link(NetworkAccount(robin));
    EXPECT_EQ(Outcome(), linked);
    PlayOn("second");
    Account().Link(NetworkAccount(robin));
    EXPECT_EQ(Outcome(), restored);
    EXPECT_EQ(PlayOn("second", 15), player);

    // A device may have progress that the backend hasn't heard of. The higher level counts.
    for (const auto &[device, ownLevel, expected] :
         {std::tuple("phone", 0, 15), {"phone", 9, 15}, {"second", 21, 21}, {"phone", 0, 21}}) {
        // In turn: the phone rises from 7 to the other device's 15, its own 9 changes nothing, the
        // second device brings 21, and the phone follows to 21.
        SCOPED_TRACE(expected);
        // The device must start from its own files, without hearing of the other's level.
        backend.Stop();
        Start(device);
        // The larger value is taken so that a row never lowers the device's level; 0 stands for no
        // new progress.
        Player().SetUnlockedLevel(std::max(ownLevel, Player().UnlockedLevel()));
        Player().ApplyChanges();
        Step(20, frame);
        backend.Start();
        StepUntil(
            [&] { return IsSignedIn() && Player().UnlockedLevel() == expected && LevelAtBackend(player) == expected; });
        // Both sides must stay at this level, also after anything that was still on its way.
        Step(30, frame);
        EXPECT_EQ(Player().UnlockedLevel(), expected);
        EXPECT_EQ(LevelAtBackend(player), expected);
    }
}

TEST_F(SignInTest, AfterAFailedLoginNobodyWaitsAndTheBackendIsNotPressed) {
    backend.AddFault("guest/login", Fault::Status(400), TestBackend::Always);
    Start("tablet");
    const auto waiting = AuthService::Service()->Authenticated();
    // Whoever waits for the sign-in must get an exception instead of waiting forever.
    StepUntil([&] { return waiting->Exception() != nullptr; });
    backend.ForgetRequests();
    for (int count = 0; count < 120; ++count) {
        AuthService::Service()->Authenticated();
        Step(1, frame);
    }
    // 120 questions in as many frames may cause only two more requests.
    EXPECT_EQ(backend.Requests("guest/login").size(), 2u);

    backend.ClearFaults();
    // Coming online is the signal for a new attempt, and three frames must be enough for it.
    Norvex::Services::Event()->Dispatch<NetworkOnline>();
    Step(3, frame);
    EXPECT_TRUE(IsSignedIn());
    EXPECT_THAT(heard, testing::IsEmpty());
}

TEST_F(SignInTest, TheServersTimeIsAskedForAgainAndDoesNotFollowTheDevice) {
    PlayOn("phone");
    const ServerTimeService &time = *Norvex::ServiceRef<ServerTimeService>();
    // Seconds by which the server's time is ahead of the device's clock.
    const auto lead = [&] { return time.GetServerTimestamp() - clock.UtcNow().UnixSeconds(); };
    ASSERT_TRUE(time.Initialized());
    Step(30, TimeSpan::FromSeconds(1));
    // Failed updates of the state must not delay the request for the server's time.
    backend.AddFault("/dsu", Fault::Status(503), TestBackend::Always);
    Player().ApplyChanges();
    Step(30, TimeSpan::FromSeconds(1));
    backend.Steer()->MoveClock(TimeSpan::FromSeconds(600));
    Norvex::Services::Event()->Dispatch<NetworkOnline>();
    Step(10, frame);
    EXPECT_NEAR(lead(), 600, 2);
    // Only the device's clock jumps. The server's time must stay where it was, so the lead shrinks
    // from 600 to 500.
    clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromSeconds(100));
    EXPECT_NEAR(lead(), 500, 2);
}

}
}
