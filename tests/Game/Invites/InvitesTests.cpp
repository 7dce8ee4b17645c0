#include "Game/Accounts/DeviceFixture.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Friends/FriendsPanelComponent.h"
#include "Game/Friends/SocialGraphClient.h"
#include "Game/Friends/SocialHelper.h"
#include "Game/Invites/InviteFlowModel.h"
#include "Game/Invites/InviteFlowProgressBar.h"
#include "Game/Profile/PlayerProfileUIComponent.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "StandIns/Phone/OpenedLink.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

class InvitesTest : public DeviceTest {
protected:
    // Shares an invite and answers the phone's sheet. The choice can be made once the sheet is up,
    // hence the wait before it, and the frames after it let the game handle the answer.
    void Invite(std::string_view choice = "Cancel") {
        DeepLinkInviteHelper::ShareInvite();
        StepUntil([] { return StandIns::PhoneSheet::Shown() == "ShareSheet"; });
        StandIns::PhoneSheet::Choose(choice);
        Step(5, frame);
    }
    // The clock moves before the event is sent, so that whatever the map entry starts sees the new
    // time. The frames afterwards leave room for the requests and their answers.
    void ComeToMapAfter(TimeSpan time) {
        clock.Advance(time);
        EnterGameControllerState entered;
        entered.StateName = GameControllerState::MAP_ENTRY;
        Norvex::Services::Event()->Dispatch(entered);
        Step(20, frame);
    }
    static InviteFlowModel &Track() {
        return *Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<InviteFlowModel>();
    }
    static size_t VisibleFriends() { return Norvex::ServiceRef<ISocialHelper>()->GetVisibleFriends().size(); }
};

TEST_F(InvitesTest, FriendsCountFromTheirLevelOnAndFullTiersPayOneAfterTheOther) {
    PlayOn("phone", 26);
    Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->friendsTabEnabled = true;
    EXPECT_FALSE(Track().CanShowWelcomeOnMapEntry());
    // Level 27 is the first that opens the invite track: at 26, the welcome was still refused.
    Player().SetUnlockedLevel(27);
    EXPECT_TRUE(Track().CanShowWelcomeOnMapEntry());
    Track().MarkWelcomePopupSeen();
    EXPECT_FALSE(Track().CanShowWelcomeOnMapEntry()) << "Not for forty sessions";
    EXPECT_TRUE(Track().CanShowWelcomeOnOOL());

    // The share sheet is cancelled each time, and still four friends are expected below.
    for (int count = 0; count < 4; ++count)
        Invite();
    ComeToMapAfter(TimeSpan::FromMinutes(3));
    EXPECT_EQ(SocialHelper::GetAllFriends().size(), 4u);
    EXPECT_EQ(VisibleFriends(), 0u);
    EXPECT_EQ(Track().FulfilledInvites(), 0);
    // It is now 23 hours and 3 minutes since the invites, which is still too early. The next step
    // makes it 25 hours and 3 minutes, so the friends become visible somewhere between the two.
    ComeToMapAfter(TimeSpan::FromHours(23));
    EXPECT_EQ(Track().FulfilledInvites(), 0);
    ComeToMapAfter(TimeSpan::FromHours(2));
    EXPECT_EQ(VisibleFriends(), 4u);
    EXPECT_EQ(Track().FulfilledInvites(), 4);
    EXPECT_TRUE(Track().CanShowProfilePip() && Track().CanShowInviteReceivedOnMapEntry());

    // Four friends have come: one for the first tier, two for the second, and one who counts towards the third.
    const auto bar = Instantiate(ContentLoader::Current().Load<SceneObject>("invites/ProgressBar"))
                         ->GetComponent<InviteFlowProgressBar>();
    bar->Bind();
    // Each tier takes its friends away from the count: 4 - 1 leaves 3 for the second tier, and 3 -
    // 2 leaves 1 for the third. The tier has already moved on while the reward still waits to be
    // shown.
    bar->TryShowRewards();
    EXPECT_EQ(Track().CurrentTier(), 2);
    EXPECT_TRUE(Norvex::ServiceRef<Norvex::IRewardFlowManager>()->HasRewards({Track().RewardSource()}));
    bar->TryShowRewards();
    // The one friend left doesn't fill the third tier, so the track stays there however often the
    // bar is asked.
    bar->TryShowRewards();
    EXPECT_EQ(Track().CurrentTier(), 3);
    EXPECT_EQ(Track().FulfilledInvites(), 1);

    // The same phone starts again, so the friends are loaded anew and must be recognised as
    // already counted.
    Start("phone");
    StepUntil([] { return IsSignedIn(); });
    ComeToMapAfter(TimeSpan::FromMinutes(2));
    EXPECT_EQ(Track().FulfilledInvites(), 1) << "Nobody counts twice";
    EXPECT_EQ(Track().CurrentTier(), 3);
}

// The second tap comes before the popup covers the button.
TEST_F(InvitesTest, ASecondTapOpensNoSecondPopup) {
    PlayOn("phone", 27);
    const auto bar = Instantiate(ContentLoader::Current().Load<SceneObject>("invites/ProgressBar"))
                         ->GetComponent<InviteFlowProgressBar>();
    bar->Bind();
    const auto card = Instantiate(ContentLoader::Current().Load<SceneObject>("profile/Card"))
                          ->GetComponentInChildren<PlayerProfileUIComponent>(true);
    const auto invite = SceneObject::New("Invite")->AddComponent<InviteButtonComponent>();
    // No frame runs between the taps of a pair, so the second one reaches the handler before
    // anything on the screen has changed.
    for (int tap = 0; tap < 2; ++tap)
        bar->OnInfoButtonClicked();
    for (int tap = 0; tap < 2; ++tap)
        card->OnEditButtonClicked();
    for (int tap = 0; tap < 2; ++tap)
        invite->OnButtonClicked();
    // The sheet has to be answered twice before the popup that confirms the invite is awaited.
    for (int answer = 0; answer < 2; ++answer) {
        StepUntil([] { return StandIns::PhoneSheet::Shown() == "ShareSheet"; });
        StandIns::PhoneSheet::Choose("Copy the link");
    }
    StepUntil([] {
        return Norvex::Services::Popup()->GetPopupOfType(CanvasViewType::INVITE_FLOW_INVITE_SENT_POPUP) != nullptr;
    });
}

TEST_F(InvitesTest, ALinkThatBringsSomebodyToTheGameIsAcceptedAsSoonAsThatWorks) {
    const std::string inviter = PlayOn("phone");
    Invite("Copy the link");
    const std::string link = Device::Clipboard();

    // The fault stays until it is cleared, so that repeated requests of the second device fail as
    // well.
    backend.AddFault("/socialgraph/v1/invite", StandIns::Fault::Status(503), StandIns::Backend::Always);
    Start("second", [&] { StandIns::OpenedLink::Open(link); });
    StepUntil([] { return IsSignedIn(); });
    Step(50, frame);
    // The errors so far come from the time when the backend refused the invite.
    errors.clear();
    EXPECT_TRUE(OwnSocialRecord()->InvitesReceived.empty());
    backend.ClearFaults();
    // This start gets no link. The invite can therefore come only from what the device has kept
    // since its first start.
    Start("second");
    StepUntil([&] { return OwnSocialRecord()->InvitesReceived.contains(inviter); });
    EXPECT_EQ(OwnSocialRecord()->InvitesReceived.at(inviter).Channel, "deeplink_install");
    EXPECT_EQ(VisibleFriends(), 0u) << "Until the second has come far enough";
}

}
}
