/*
 * Plays the game on several devices against one backend and checks friendship by invite link, the
 * upload and reading of player profiles, and the import of friends from a social network. PlayAs
 * and PlayOn pick the device whose player the helpers speak for. Rename and EnterMap then set off
 * uploads and reads, SharedLink and Open carry an invite between devices, and AtBackend and Count
 * show what arrived and what it cost in requests. ForgetRequests starts that count anew.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/NetworkEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Friends/FacebookFriendImporter.h"
#include "Game/Friends/SocialHelper.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Hostside/Device/Device.h"
#include "StandIns/Backend/Social/Profiles.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {
namespace {

using StandIns::Fault;
using testing::ElementsAre;

// A social network whose user Robin has two friends. It answers at once.
struct RobinsNetwork final : Norvex::IFacebookProfileService {
    // One type serves as user and as friend list. The accessors return references to its members,
    // so what they give lasts only as long as the object that User or Friends made.
    struct Robin final : Norvex::IFacebookUser, Norvex::IFacebookFriends {
        void FromObject(const Value &) override {}
        const std::string &ID() const override { return id; }
        const std::string &FullName() const override { return name; }
        const std::string &FirstName() const override { return name; }
        const std::string &Email() const override { return name; }
        const Norvex::IFacebookPicture *Picture() const override { return nullptr; }
        const std::vector<Norvex::FacebookUserPtr> *Friends() const override { return nullptr; }
        const std::vector<std::string> &IDs() const override { return friends; }
        Norvex::FacebookUserPtr operator[](std::string_view) const override { return nullptr; }
        int64_t TotalNumberOfFriends() const override { return 2; }

        const std::string id = "901", name = "Robin";
        const std::vector<std::string> friends{"1001", "1002"};
    };
    bool IsFriendsInited() const override { return true; }
    void SetIsFriendsInited(bool) override {}
    Norvex::FacebookUserPtr User() const override { return std::make_shared<Robin>(); }
    std::shared_ptr<const Norvex::IFacebookFriends> Friends() const override { return std::make_shared<Robin>(); }
    void OnLoginComplete(const Norvex::LoginCompleteEvent &) override {}
    void OnLogout(const Norvex::LogoutEvent &) override {}
    void PopulateProfile(const Dictionary &) override {}
    void PopulateFriends(const Dictionary &) override {}
    std::vector<std::string> GetUserValues() override { return {}; }
};

class FriendsTest : public DeviceTest {
protected:
    std::string PlayAs(std::string_view device, const std::string &name, int32_t level = 1) {
        const std::string id = PlayOn(device, level);
        Rename(name);
        return id;
    }
    void Rename(const std::string &name) {
        Player().SetName(name);
        Norvex::Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
        Step(10, frame);
    }
    // Entering the map is what makes the game bring its profile and friends up to date, so this
    // sets off the uploads and reads that the tests count.
    void EnterMap() {
        EnterGameControllerState entered;
        entered.StateName = GameControllerState::MAP_ENTRY;
        Norvex::Services::Event()->Dispatch(entered);
        Step(10, frame);
    }
    std::string SharedLink() {
        DeepLinkInviteHelper::ShareInvite();
        StepUntil([] { return StandIns::PhoneSheet::Shown() == "ShareSheet"; });
        StandIns::PhoneSheet::Choose("Copy the link");
        Step(5, frame);
        return Device::Clipboard();
    }
    bool Open(const std::string &link) {
        // The flag is shared because the callback may come after these ten frames, when a local
        // would be gone. False means not accepted in that time.
        const auto isAccepted = std::make_shared<bool>(false);
        DeepLinkFriendHelper::TryAddFriendFromDeeplink(link, "deeplink_install", [isAccepted] { *isAccepted = true; });
        Step(10, frame);
        return *isAccepted;
    }

    static Texts FriendNames() {
        Texts names;
        for (const PlayerPtr &player : Norvex::ServiceRef<ISocialHelper>()->GetVisibleFriends())
            names.push_back(player->DisplayName);
        return names;
    }
    std::string AtBackend(const std::string &player, std::string_view key) {
        return Convert<std::string>(backend.Steer<StandIns::Profiles>()->ProfileOf(player)[key]);
    }
    size_t Count(std::string_view path) const { return backend.Requests(path).size(); }
    static WendalPlayerProfileWrapper &Profiles() { return *Norvex::ServiceRef<WendalPlayerProfileWrapper>(); }
    static WendalSmallFeatureConfig &Features() { return *Norvex::Services::Config()->Get<WendalSmallFeatureConfig>(); }
};

TEST_F(FriendsTest, AnInviteLinkMakesFriendsOfTwoDevices) {
    const std::string ada = PlayAs("phone", "Ada", 30);
    Features().useShortUrl = false;
    const std::string link = SharedLink();
    EXPECT_FALSE(Open(link)) << "Her own";

    const std::string bo = PlayAs("second", "Bo", 30);
    Hear<DeeplinkEvent, AcceptedDeepLinkFriendship, FriendsListUpdated>();
    EXPECT_FALSE(Open("http://a/?invid=" + ada));
    // An id of .. would change a request's path, so it is turned down with an error. Neither bad
    // link appears in what is heard below.
    EXPECT_FALSE(Open("http://a/?invid=..&id=1"));
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("A step of a path")));
    EXPECT_TRUE(Open(link));
    EXPECT_THAT(heard, ElementsAre("DeeplinkEvent", "AcceptedDeepLinkFriendship", "FriendsListUpdated"));
    EXPECT_THAT(FriendNames(), ElementsAre("Ada"));
    EXPECT_FALSE(Open(link)) << "A friend's";
    // Both parameters hold an encoded link. deep_link_id unpacks to b?invid=player-001&id=1 and
    // goes ahead of link, which names player-002. The channel is recorded as deeplink although
    // Open passes deeplink_install.
    EXPECT_TRUE(Open("http://a/?deep_link_id=b%3Finvid%3Dplayer-001%26id%3D1&link=c%3Finvid%3Dplayer-002"));
    EXPECT_EQ(OwnSocialRecord()->InvitesReceived.at("player-001").Channel, "deeplink");

    PlayOn("phone");
    EXPECT_THAT(FriendNames(), ElementsAre("Bo"));
    EXPECT_TRUE(SocialHelper::InstalledFromMyInvite(bo));

    // This friend comes without an invite, so he counts as unattributed and vanishes once the
    // feature hides such friends.
    SocialGraphClient()->AddFriend("player-003");
    Step(10, frame);
    EXPECT_EQ(FriendNames().size(), 2u);
    Features().hideUnattributedFriends = true;
    EXPECT_THAT(FriendNames(), ElementsAre("Bo"));
}

TEST_F(FriendsTest, TheLinkIsShortWhereThatIsWantedAndWorks) {
    PlayOn("phone");
    Features().useShortUrl = true;
    EXPECT_THAT(SharedLink(), testing::StartsWith(backend.Address() + "/s/"));
    // A failed shortening falls back to the long link. The id follows %3D, an encoded equals sign,
    // as the invite sits inside another link's parameter.
    backend.AddFault("/shorten", Fault::Status(503));
    EXPECT_THAT(SharedLink(), testing::HasSubstr("invid%3D" + PlayerId()));
}

TEST_F(FriendsTest, FiftyMembersCostOneRequestAndAreMadeUpForAfterAFailure) {
    PlayOn("phone");
    backend.ForgetRequests();
    backend.AddFault("/profiles", Fault::Status(503));
    std::map<std::string, std::string> shown;
    // All fifty are asked for before the next step, and so is the portrait, which lets them share
    // one request.
    for (int member = 1; member <= 50; ++member)
        Profiles().TryGetPlayer(Format("player-{0:000}", member))->AddListener([&](const PlayerPtr &player) {
            shown[player->Id] = PlayerProfileUtil::GetUIDisplayName(*player);
        });
    const auto portrait = Norvex::ServiceRef<FacebookProfileHelper>()->TryGetSpriteForPlayerId("player-007");
    Step(5, frame);
    EXPECT_EQ(Count("/profiles"), 1u);
    // The request failed, yet the listeners get a player, with a name made from the last six
    // characters of the id: player-050 gives er-050. TryGetPlayerInstant doesn't pass that off as
    // known.
    EXPECT_EQ(shown["player-050"], "Player er-050");
    EXPECT_FALSE(Profiles().TryGetPlayerInstant("player-050"));

    // Coming online makes up for the failed request. The second TryGetPlayer has no listener and
    // adds no request, so the real name in shown comes through the listener from the loop.
    Norvex::Services::Event()->Dispatch<NetworkOnline>();
    Step(10, frame);
    Profiles().TryGetPlayer("player-050");
    Step(5, frame);
    EXPECT_EQ(Count("/profiles"), 2u);
    EXPECT_EQ(shown["player-050"], AtBackend("player-050", "displayName"));
    ASSERT_TRUE(portrait->Data());
    EXPECT_EQ(portrait->Data()->Texture()->Width(), 128);
}

TEST_F(FriendsTest, OnlyWhatDiffersIsSentAndFriendsAreReadOnceAMinute) {
    const std::string me = PlayAs("phone", "Ada");
    SocialGraphClient()->AddFriend("player-001");
    Step(10, frame);
    Player().SetUnlockedLevel(5);
    backend.ForgetRequests();
    // The first entry sends the new level. The second finds nothing changed, so one update is all,
    // and the friends read shortly before aren't read again.
    EnterMap();
    EnterMap();
    EXPECT_EQ(AtBackend(me, "level") + AtBackend(me, "numFriends"), "51");
    EXPECT_EQ(Count("/playerprofile/v1/update"), 1u);
    EXPECT_EQ(Count("/socialgraph/") + Count("/profiles"), 0u);

    // Sixty steps of one second let the minute run out, and the next entry reads friends and
    // profiles once more.
    Step(60, TimeSpan::FromSeconds(1));
    EnterMap();
    EXPECT_EQ(Count("/socialgraph/v1/me"), 1u);
    EXPECT_EQ(Count("/profiles"), 1u);

    // An edit during an upload is sent after it.
    backend.AddFault("/update", Fault::Slow(TimeSpan::FromSeconds(1.5)));
    Rename("Ada L");
    Rename("Ada Lark");
    EXPECT_EQ(AtBackend(me, "displayName"), "Ada Lark");

    struct Child final : IAgeGateService {
        bool UnderAge() const override { return true; }
        bool UnderAgePermission(AgePermission) const override { return false; }
    };
    // Once the player is under age, the next entry to the map replaces the stored name with an
    // empty one.
    Norvex::Services::Container().BindInstance<IAgeGateService>(std::make_shared<Child>());
    EnterMap();
    EXPECT_EQ(AtBackend(me, "displayName"), "");
}

TEST_F(FriendsTest, AChangeOfPlayerLeavesNothingOfTheOldOne) {
    PlayAs("phone", "Ada");
    SocialGraphClient()->AddFriend("player-100");
    // The upload fails, so the name is still unsent when the account changes. It must not go out
    // later for the new player.
    backend.AddFault("/playerprofile/v1/update", Fault::Status(503));
    Rename("Unsent");
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("WendalPlayerProfile")));
    backend.ForgetRequests();

    Account().Login(NetworkAccount("902"));
    Outcome();
    Step(10, frame);
    EXPECT_EQ(PlayerProfileUtil::StoredProfile()->Id, "player-marlo");
    EXPECT_EQ(FriendNames().size(), 8u);
    // The loop demands no number of uploads, only that each carries the new player's name and
    // level.
    for (const Dictionary &upload : backend.Bodies("/playerprofile/v1/update")) {
        EXPECT_THAT(Convert<std::string>(upload["displayName"]), testing::StartsWith("Marlo"));
        EXPECT_EQ(Convert<int32_t>(upload["level"]), 40);
    }
}

TEST_F(FriendsTest, TheNetworksNameAndFriendsComeOnlyWithTheLink) {
    const std::string me = PlayOn("phone");
    Norvex::Services::Container().BindInstance<Norvex::IFacebookProfileService>(std::make_shared<RobinsNetwork>());
    // With no link yet, neither the import nor the map may take anything from the network, even
    // though it already has a user and friends to give.
    FacebookFriendImporter::SyncFacebookFriends();
    EnterMap();
    EXPECT_EQ(AtBackend(me, "displayName"), "");
    EXPECT_EQ(Count("/populate"), 0u);

    Account().Link(NetworkAccount("901"));
    Outcome();
    Step(10, frame);
    EXPECT_EQ(AtBackend(me, "displayName"), "Robin");
    // Imported friends count as attributed, so both stay visible with the feature on.
    Features().hideUnattributedFriends = true;
    EXPECT_EQ(FriendNames().size(), 2u);
}

TEST(FriendNamesTest, TheNamedComeFirstInTheOrderOfTheirCodes) {
    std::vector<PlayerProfile> friends{
        {.Id = "a-000002"}, {.Id = "1", .DisplayName = "ada"}, {.Id = "z-000001"}, {.Id = "2", .DisplayName = "Bo"}};
    // Bo comes before ada because capital letters have lower codes than small ones. The unnamed
    // follow by the end of the id, 000001 before 000002, though an order by whole ids would put
    // a-000002 first.
    std::ranges::sort(friends,
                      [](const auto &a, const auto &b) { return PlayerProfileUtil::CompareFriendNames(a, b) < 0; });
    EXPECT_EQ(friends[0].Id + friends[1].Id + friends[2].Id, "21z-000001");
}

}
}
