/*
 * Plays sign-ins on a phone from the tapped sheet to the account linked at the backend. Events and
 * callbacks append to the fixture's `heard` list, whose order the tests compare and which they
 * empty between phases with std::exchange. Answers arrive only as the game is stepped, so a choice
 * or call is followed by some frames before anything is checked. Starting the same device again
 * ends the running game and launches it on the same data folder, which shows what survives a
 * launch. Expected errors must be taken out of `errors`, since the fixture's destructor fails on
 * any left there.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Accounts/FacebookConfig.h"
#include "Game/Accounts/SignIn/AuthDeviceSocialLoginHelper.h"
#include "Game/Configuration/SmallFeatureConfig.h"

#include "Engine/Native/NativeShare.h"
#include "Engine/Native/SignInPlugins.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/GooglePlayGames.h"
#include "Hostside/Device/Device.h"
#include "StandIns/Phone/GamePlatform.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

using Norvex::CrossPlay;
using Norvex::ServiceRef;
using Norvex::Services;
using StandIns::GamePlatform;
using StandIns::PhoneSheet;
using testing::ElementsAre;

class PhoneSignInTest : public DeviceTest {
protected:
    // Passed to Start, which runs it after the old game is closed and before the first scene
    // loads, so the launch already finds the platform.
    static void GivePlatform() { GamePlatform::Current().isPresent = true; }
    void Choose(std::string_view choice) {
        // A sheet may take some frames to open, or may wait behind another one. The frames stepped
        // after the choice let its answer reach the game.
        StepUntil([&] { return !PhoneSheet::Shown().empty(); });
        EXPECT_TRUE(PhoneSheet::Choose(choice));
        Step(3, frame);
    }
    // Adds both parts of the balance, so a reward counts whichever part it goes to.
    int64_t Coins() {
        const Dictionary coins = Player().StateData()["wallet"].AsDictionary()["Coins"].AsDictionary();
        return Convert<int64_t>(coins["soft"]) + Convert<int64_t>(coins["hard"]);
    }
};

TEST_F(PhoneSignInTest, TheSocialNetworkTellsEveryStepAndThanksOnce) {
    using namespace Norvex;
    PlayOn("phone");
    IFacebookService &network = *Services::Facebook();
    Services::Config()->Get<FacebookConfig>()->mobileConnectionReward = RewardModel("Coins", 25);
    const int64_t before = Coins();
    Hear<LoginStartEvent, LoginFailureEvent, LoginCompleteEvent, LogoutEvent, TokenExpiredEvent, FirstTimeLoginEvent>();

    network.LoginWithReadPermissions([&](bool isLoggedIn) { heard.push_back(isLoggedIn ? "yes" : "no"); });
    Choose("Cancel");
    // Without automatic login, an expired token is only reported and answered with "no". Once the
    // setting below is on, the same call opens the login sheet again.
    network.ExpireAccessToken([&](bool hasWorked) { heard.push_back(hasWorked ? "yes" : "no"); });
    Step(2, frame);
    EXPECT_THAT(std::exchange(heard, {}),
                ElementsAre("LoginStartEvent", "LoginFailureEvent", "no", "TokenExpiredEvent", "no"));
    EXPECT_EQ(network.ID(), std::nullopt);
    Services::Config()->Get<SmallFeatureConfig>()->fbAutoLoginOnOAuthException = true;
    network.ExpireAccessToken();
    Choose("Cancel");
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("TokenExpiredEvent", "LoginStartEvent", "LoginFailureEvent"));

    // The same account logs in and links twice. The first-time event comes only in the first
    // round, and the balance is 25 above the start after both, so the reward is not paid again.
    for (int login = 0; login < 2; ++login) {
        network.LoginWithReadPermissions();
        Choose("Robin Newcomb");
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("LoginStartEvent", "LoginCompleteEvent"));
        Account().Link(std::make_shared<Kelvane::AuthSdk::FacebookClassicCredentials>(network.Token(), *network.ID()));
        const Texts outcome = Outcome();
        EXPECT_EQ(outcome.front(), "linked");
        EXPECT_EQ(std::ranges::count(outcome, "FirstTimeLoginEvent"), login == 0);
        EXPECT_EQ(Coins(), before + 25);
    }

    Start("phone");
    std::optional<std::string> referrer;
    Services::Event()->AddEventHandler<LoginCompleteEvent>(
        [&](LoginCompleteEvent &event) { referrer = event.SocialReferrer; });
    // An unset optional differs from an empty text, so this waits for the event itself. No sheet
    // is answered here: the login comes back from the earlier launch.
    StepUntil([&] { return referrer == ""; });
    Services::Facebook()->LogOut();
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("LogOut")));
    // Another launch shows that the logout was stored and not just applied to the running game.
    Start("phone");
    EXPECT_FALSE(Services::Facebook()->LoggedIn());
}

TEST_F(PhoneSignInTest, TheLaunchLinksThePlatformsPlayerUnlessThatWasRefusedOrUndone) {
    const ServiceRef<AuthDeviceSocialLoginHelper> helper;
    Start("phone", GivePlatform);
    // The attempt at launch ends without showing a sheet, and resetting the counter makes the
    // helper active again.
    StepUntil([&] { return !helper->IsActive(); });
    EXPECT_EQ(PhoneSheet::Shown(), "") << "Nobody is signed in there, and nobody has asked to be";
    helper->ResetAttemptsCounter();
    EXPECT_TRUE(helper->IsActive());
    ServiceRef<CrossPlayManager>()->Authenticate();
    Choose("Sol Averill");
    // Marks the link as undone by the player. The next launch must then leave the helper inactive,
    // although somebody is signed in on the platform.
    helper->SetUnlinked(true);
    Start("phone", GivePlatform);
    EXPECT_FALSE(helper->IsActive());
    // Lifts that mark for the launch that follows.
    helper->ResetAttemptsCounter();

    Start("phone", GivePlatform);
    StepUntil([&] { return !heard.empty(); });
    Step(5, frame);
    // `heard` has not been emptied since the test began, so this single entry also shows that none
    // of the earlier launches linked an account.
    EXPECT_THAT(heard, ElementsAre("linked"));
    EXPECT_EQ(PlayerInfoHelper::GetConnectedAccountType(), "google_play_games");

    Start("phone", GivePlatform);
    StepUntil([&] { return ServiceRef<CrossPlayManager>()->IsSignedIn(); });
    EXPECT_EQ(PhoneSheet::Shown(), "");
}

TEST_F(PhoneSignInTest, AchievementsAndScoresCountOnlyWhileSignedIn) {
    const ServiceRef<CrossPlayManager> manager;
    // Returns the achievements with any progress, then the score. The callbacks write into a local
    // list by reference, so the two frames must bring both answers before the function returns.
    const auto achieved = [&] {
        Texts found;
        CrossPlay::LoadAchievements([&](const std::optional<std::vector<Norvex::Achievement>> &all) {
            for (const Norvex::Achievement &each : *all)
                if (each.PercentCompleted > 0)
                    found.push_back(Format("{0} {1:0}", each.Id, each.PercentCompleted));
        });
        CrossPlay::LoadScoreForLocalPlayer("points", [&](bool valid, const std::string &, int64_t score) {
            found.push_back(valid ? ToText(score) : "no score");
        });
        Step(2, frame);
        return found;
    };
    Start("phone", GivePlatform);
    // Done before anybody is signed in, so it must leave no trace in the first result below.
    manager->ChangeAirships();
    manager->Authenticate();
    Choose("Sol Averill");
    EXPECT_THAT(achieved(), ElementsAre("no score"));
    manager->SendLife();
    manager->UseCoins(500);
    // 500 coins make 10 percent. After the next launch 250 more make 15, so progress adds up
    // across launches and does not start again from zero.
    EXPECT_THAT(achieved(), ElementsAre("send_life 100", "spend_coins 10", "5000"));
    // A list is no valid parameter for a stats event. The refused event must not show up among the
    // uploads checked below.
    EXPECT_THROW(Norvex::GooglePlayGames::RecordGameStatsEvent("odd", {{"list", List()}}), ArgumentError);
    manager->UploadGameStats();
    EXPECT_THAT(GamePlatform::Current().uploadedEvents, ElementsAre(R"(progressUpdate {"currentProgress":1})"));

    Start("phone", GivePlatform);
    StepUntil([&] { return manager->IsSignedIn(); });
    Step(2, frame);
    manager->UseCoins(250);
    EXPECT_THAT(achieved(), ElementsAre("send_life 100", "spend_coins 15", "5000"));
}

TEST_F(PhoneSignInTest, SheetsComeInTurnAndEveryCallerIsAnswered) {
    using Norvex::GoogleSignIn, Norvex::SignInWithApple;
    PlayOn("phone");
    // The share sheet is requested first and the account sheet second, so the choices further down
    // have to come in that order.
    Norvex::NativeShare::Share("Play with me", "https://example.org/i", [&](bool) { heard.push_back("shared"); });
    GoogleSignIn::SignIn(
        [&](const GoogleSignIn::UserInfo &user) {
            // The token is a credential, and a text made for display or logging must not contain
            // it.
            EXPECT_THAT(user.ToString(), testing::Not(testing::HasSubstr(user.IdToken)));
            Account().Link(std::make_shared<Kelvane::AuthSdk::GoogleSignInCredentials>(user.IdToken));
        },
        *Services::Async()->Dispatcher());
    for (int call = 0; call < 2; ++call)
        SignInWithApple::QuickLogin(
            [&](const SignInWithApple::UserInfo &user) { heard.push_back(user.DidSucceed() ? "yes" : "no"); });
    // One frame lets the second of the overlapping calls be reported as an error, which is then
    // taken out.
    Step();
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("Aborting 2nd call")));

    Choose("Copy the link");
    Choose("Robin Newcomb");
    // The "no" comes first because that answer does not wait for the two sheets. "linked" follows
    // "shared" because linking starts in the callback of the second sheet.
    EXPECT_THAT(Outcome(), ElementsAre("no", "shared", "linked", "SocialConnectEnd"));
    EXPECT_EQ(Device::Clipboard(), "https://example.org/i");
}

}
}
