/*
 * Clicks the sign-in buttons of the link and switch popups, with a simulated phone and backend
 * giving the answers. Open shows a popup, Choose picks an entry on the phone's sheet, and
 * AnswerPopup replies to the game's own question before an unlink. The events that follow gather
 * as texts in heard, which has to be emptied between steps so that each expectation sees only its
 * own events. Find and CaptionOf look into the current popup, so Open has to come first.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Accounts/AccountPopups.h"
#include "Game/Accounts/SignIn/AuthDeviceSocialLoginHelper.h"
#include "Game/Accounts/SignIn/SignInButtons.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Settings/AccountControls.h"

#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Text/Label.h"
#include "OstrelSdk/OstrelService.h"
#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Phone/GamePlatform.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using StandIns::PhoneSheet;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class SignInButtonsTest : public DeviceTest {
protected:
    template <typename Config>
    void Open() {
        Services::Popup()->ClearPopups();
        Step(20, frame);
        Services::Popup()->DisplayImmediate(std::make_shared<Config>());
        Step(5, frame);
        Services::Event()->AddEventHandler<AuthUnlinkResultEvent>(
            [this](AuthUnlinkResultEvent &event) { heard.push_back(event.Success ? "unlinked" : "not unlinked"); });
        Hear<GameSocialClickEvent>();
    }
    template <typename Button>
    static Button &Find() {
        // The argument true makes the search include inactive objects. The checks of the Apple
        // buttons rely on it, as they find buttons whose hosts are switched off. A popup that
        // holds a Button must be current, because the result is dereferenced at once.
        return *Services::Popup()->CurrentPopup()->GetComponentInChildren<Button>(true);
    }
    template <typename Button>
    static std::string CaptionOf() {
        return Find<Button>().template GetComponentInChildren<Label>(true)->Text();
    }
    void Choose(std::string_view choice) {
        // The sheet may appear some frames after the click, so this waits for an entry before
        // choosing.
        StepUntil([&] { return !PhoneSheet::Shown().empty(); });
        EXPECT_TRUE(PhoneSheet::Choose(choice));
        Step(3, frame);
    }
    void AnswerPopup(bool isYes) {
        Step(5, frame);
        auto *question = dynamic_cast<UnlinkConfirmationPopup *>(Services::Popup()->CurrentPopup());
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(question);
        isYes ? question->Affirmative() : question->Close();
        Step(10, frame);
    }
};

TEST_F(SignInButtonsTest, EachProviderLinksAndUnlinks) {
    PlayOn("phone", 7);
    // The tests that click the Play Games button set this, the others do without it.
    StandIns::GamePlatform::Current().isPresent = true;
    // The pointer only tells the lambda which Button to use. It is null and never read.
    const auto linkAndUnlink = [&]<typename Button>(Button *) {
        Open<LinkAccountPopupConfig>();
        const std::string caption = CaptionOf<Button>();
        Find<Button>().OnClicked();
        Choose("Robin Newcomb");
        StepUntil([&] { return !heard.empty() && heard.back() == "SocialConnectEnd"; });
        EXPECT_THAT(std::exchange(heard, {}), Contains("linked"));

        // Linking has closed the popup.
        Open<LinkAccountPopupConfig>();
        EXPECT_NE(CaptionOf<Button>(), caption);
        // The refusal comes first, as there must still be a link for the second round to remove.
        // After it the player is still connected, after the consent he isn't.
        for (const bool isYes : {false, true}) {
            Button &button = Find<Button>();
            button.OnClicked();
            // The second click comes before any frame has passed and must not lead to a second
            // question or unlink.
            button.OnClicked();
            AnswerPopup(isYes);
            EXPECT_EQ(PlayerInfoHelper::HasConnectedWithAnyProvider(), !isYes);
        }
        // One text for both rounds: the refusal sends no result, and the doubled click doesn't
        // double it.
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("unlinked"));
        EXPECT_EQ(CaptionOf<Button>(), caption);
    };
    linkAndUnlink(static_cast<GoogleSignInOutButton *>(nullptr));
    linkAndUnlink(static_cast<GooglePlayGamesSignInOutButton *>(nullptr));
    EXPECT_TRUE(Norvex::ServiceRef<AuthDeviceSocialLoginHelper>()->Unlinked());
    linkAndUnlink(static_cast<FacebookSignInOutButton *>(nullptr));
    EXPECT_FALSE(Services::Facebook()->LoggedIn());
    // The social network logs every logout as an error.
    EXPECT_THAT(std::exchange(errors, {}), testing::Each(testing::HasSubstr("LogOut")));

    EXPECT_FALSE(Find<AppleSignInOutButton>().Host()->IsActiveSelf());
    EXPECT_FALSE(Find<AppleGameCenterSignInOutButton>().Host()->IsActiveSelf());
}

TEST_F(SignInButtonsTest, AFailureIsToldAndCanBeTriedAgain) {
    PlayOn("phone", 7);
    Open<LinkAccountPopupConfig>();
    // A cancelled attempt ends without SocialConnectEnd. The popup isn't opened again between the
    // attempts, so the same button has to recover, also for the successful one after the loop.
    for (int attempt = 0; attempt < 2; ++attempt) {
        Find<FacebookSignInOutButton>().OnClicked();
        Choose("Cancel");
        EXPECT_THAT(std::exchange(heard, {}), ElementsAre("GameSocialClickEvent", "not linked"));
    }
    Find<FacebookSignInOutButton>().OnClicked();
    Choose("Robin Newcomb");
    EXPECT_THAT(Outcome(), ElementsAre("GameSocialClickEvent", "linked", "SocialConnectEnd"));

    Open<LinkAccountPopupConfig>();
    backend.AddFault("unlink", StandIns::Fault::Status(500), TestBackend::Always);
    Find<FacebookSignInOutButton>().OnClicked();
    AnswerPopup(true);
    StepUntil([&] { return !heard.empty(); });
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("not unlinked"));
    EXPECT_THAT(std::exchange(errors, {}), testing::Not(IsEmpty()));
}

TEST_F(SignInButtonsTest, WhoGetsNoAnswerFromThePhoneCanTryAgainAndIsLinkedOnce) {
    PlayOn("phone", 7);
    StandIns::GamePlatform::Current().isPresent = true;
    StandIns::SlowAnswers::Current().SetDelay("sign-in", 8);
    const auto tryTwice = [&]<typename Button>(Button *) {
        Open<LinkAccountPopupConfig>();
        for (int attempt = 0; attempt < 2; ++attempt) {
            Find<Button>().OnClicked();
            Choose("Robin Newcomb");
            Step(60, frame);
        }
        // Gives late answers to both attempts time to arrive. Counting earlier could miss a second
        // "linked".
        Step(200, frame);
        EXPECT_EQ(std::ranges::count(std::exchange(heard, {}), "linked"), 1);
    };
    tryTwice(static_cast<GoogleSignInOutButton *>(nullptr));
    tryTwice(static_cast<GooglePlayGamesSignInOutButton *>(nullptr));
}

TEST_F(SignInButtonsTest, SwitchingLeadsToTheOtherPlayerAlsoWhereThatOneIsBehind) {
    const std::string first = PlayOn("phone", 7);
    Open<SwitchAccountPopupConfig>();
    Find<GoogleSignInOutButton>().OnClicked();
    Choose("Robin Newcomb");
    EXPECT_THAT(Outcome(),
                ElementsAre("GameSocialClickEvent", "PlayerChanging", "PlayerIdChanged", "SocialConnectEnd"));
    EXPECT_NE(PlayerId(), first);
    Step(10, frame);
    // A dynamic_cast of null gives null, so this also holds when no popup is left.
    EXPECT_FALSE(dynamic_cast<SwitchAccountPopup *>(Services::Popup()->CurrentPopup()));
}

TEST_F(SignInButtonsTest, AfterACancelledLinkASwitchIsStillASwitch) {
    PlayOn("phone", 7);
    const auto cancelAndSwitch = [&]<typename Button>(Button *) {
        // Read anew in each round, because the first round has already changed the player.
        const std::string before = PlayerId();
        Open<LinkAccountPopupConfig>();
        Find<Button>().OnClicked();
        Choose("Cancel");
        Open<SwitchAccountPopupConfig>();
        // Drops what the cancelled link has sent, so that the outcome holds only the switch.
        heard.clear();
        Find<Button>().OnClicked();
        Choose("Robin Newcomb");
        EXPECT_THAT(Outcome(), testing::AllOf(Contains("PlayerIdChanged"), testing::Not(Contains("linked"))));
        EXPECT_NE(PlayerId(), before);
    };
    cancelAndSwitch(static_cast<FacebookSignInOutButton *>(nullptr));
    cancelAndSwitch(static_cast<GoogleSignInOutButton *>(nullptr));
}

TEST_F(SignInButtonsTest, DeletingTheAccountMakesTheDeviceANewOneWhateverTheServiceSays) {
    PlayOn("phone");
    const auto device = Kelvane::OstrelSdk::OstrelManager::GetOSTREL();
    bool isDone = false;
    backend.AddFault("unlink", StandIns::Fault::Status(500), TestBackend::Always);
    DeleteAppleAccountButton::UnlinkGuest([&] { isDone = true; });
    // No frame has passed since the call, so the new id must be set within UnlinkGuest itself and
    // can't depend on the backend's answer.
    EXPECT_NE(Kelvane::OstrelSdk::OstrelManager::GetOSTREL(), device);
    // The callback has to come although the unlink fails. Waiting for it also keeps isDone alive
    // as long as the callback refers to it.
    StepUntil([&] { return isDone; });
    errors.clear();
}

}
}
