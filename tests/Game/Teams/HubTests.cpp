/*
 * Walks the player through the teams page of the map: its views, the gifts in the chat, the
 * messages and the guide. The fixture creates the page, and GoTo moves between it and home;
 * arriving is what chooses the view, reports the visit and fetches the requests, and leaving is
 * what stops the updates. That is why many tests change something at home and then return.
 * Wrapper, stored team and config are those of the running game, so a change to them takes effect
 * without a restart. A simulated backend and clock supply the other members and the passing of
 * time.
 */
#include "Game/OnlineGameFixture.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Player/Inventory.h"
#include "Game/Teams/Chat/ClubChatBindable.h"
#include "Game/Teams/Guides/TeamsFTUEUiController.h"
#include "Game/Teams/Info/ClubInfoBindable.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"

using testing::ElementsAre;

namespace Tarrowby {
namespace {

using Norvex::DateTimeUtil;
using Norvex::ServiceRef;
using Norvex::Services;

// The teams page of the map, for a player who is old enough for it.
class HubTest : public OnlineGameTest {
protected:
    // The guide is off unless a test asks for it, and the player has exactly the level that teams
    // require, which is enough. The page does not exist until the event announces it.
    HubTest() {
        Config().ftueEnable = false;
        Player().SetUnlockedLevel(Config().minLevel);
        MakeMapPage page;
        page.PageId = "teams";
        Services::Event()->Dispatch(page);
    }

    ClubsConfig &Config() { return *Services::Config()->Get<ClubsConfig>(); }
    // Searches inactive parts too, because much of the page is switched off while it is out of
    // sight.
    template <typename T>
    T &OnMap() {
        return *Ref<T>(IslandPagination::Find()->GetComponentInChildren<T>(true));
    }
    ClubsBindable &Hub() { return OnMap<ClubsBindable>(); }
    ClubChatBindable &Chat() { return OnMap<ClubChatBindable>(); }
    ClubsServiceWrapper &Clubs() { return *ServiceRef<ClubsServiceWrapper>(); }
    Teams &Stored() { return *Player().GetComponent<Teams>(); }
    std::string View() { return std::string(OnMap<ClubsBindable>().GetComponent<Animator>()->CurrentState().name); }
    // Returns a reference to the label's own text. Copy it if it is to be compared with a later
    // state, or both sides will read the same label.
    const std::string &TextAt(std::string_view path) {
        const Ref<Transform> part = Hub().GetTransform()->Find(path);
        return Ref<Label>(part->GetComponent<Label>())->Text();
    }

    void GoTo(const std::string &page) {
        OnMap<IslandCanvasViewV2PageScrollerManager>().ScrollToLocation(page);
        // The frames cover the scrolling as well as the requests that arriving sets off.
        Step(60);
    }
    void JoinATeam() {
        Clubs().Join("team-02");
        Step(10);
    }
    std::vector<ClubChatGiftingItem *> Items() { return Hub().GetComponentsInChildren<ClubChatGiftingItem>(true); }
    Button &ButtonOf(const ClubChatGiftingItem &item, std::string_view name) {
        return *Ref<Button>(item.GetTransform()->Find(name)->GetComponent<Button>());
    }
};

TEST_F(HubTest, TheViewGoesByLevelAndTeamAndIsOffWhileNobodySeesIt) {
    const Ref<Transform> views = Hub().GetTransform()->Find("Views");
    EXPECT_FALSE(views->Host()->IsActiveInHierarchy());
    // One level above the player's own is enough to close the teams to him.
    Config().minLevel = Player().UnlockedLevel() + 1;
    GoTo("teams");
    EXPECT_EQ(View(), "ComingSoon_Show");
    EXPECT_TRUE(views->Host()->IsActiveInHierarchy());

    GoTo("home");
    EXPECT_FALSE(views->Host()->IsActiveInHierarchy());
    // Changed while the page is out of sight, so the view has to be chosen anew on arrival.
    Config().minLevel = 1;
    GoTo("teams");
    EXPECT_EQ(View(), "SearchList_Show");
    JoinATeam();
    Hub().ShowChat(false);
    Step(10);
    EXPECT_EQ(View(), "Chat_Show");
    EXPECT_EQ(TextAt("Views/Chat/Gifts/Parts/Team/Head/Team name"), "Cocoa Clouds");
    EXPECT_EQ(Stored().GetTeamInfo().Name(), "Cocoa Clouds");
    EXPECT_EQ(Stored().GetTeamInfo().Users().Count(), size_t(Stored().ClubSize()));
    EXPECT_EQ(Items().size(), 2u);
    EXPECT_EQ(Clubs().ChatNotifications(), 2);

    // The team is told of the visit.
    GoTo("home");
    GoTo("teams");
    const ClubUserWrapper user = Clubs().CurrentClubUser()->Get(0);
    const Dictionary told = user.CurrentClub->Users.at(user.UserId).Data;
    // The last visit is kept in days, so the tolerance of 0.01 is a little over 14 minutes.
    EXPECT_NEAR(Convert<double>(told["ll"]), DateTimeUtil::GetUnixTimeSpan().TotalDays(), 0.01);
    EXPECT_EQ(Convert<int32_t>(told["ul"]), Player().UnlockedLevel());

    // No visit is reported while teams are switched off for the player, as they are if he is too young.
    Config().enabled = false;
    GoTo("home");
    // Forgets what went out before, so that the requests checked below belong to this visit alone.
    backend.ForgetRequests();
    GoTo("teams");
    EXPECT_THAT(backend.Requests("/clubs/"), testing::IsEmpty());
}

TEST_F(HubTest, ATeamThatWasJoinedOnAnotherDeviceIsThereWithTheStateOfThatOne) {
    GoTo("teams");
    EXPECT_EQ(View(), "SearchList_Show");
    GoTo("home");
    // Joins at the service directly, past the wrapper, whose copy of the user therefore still has
    // no team.
    ServiceRef<ClubsSdk::IClubsService>()->Join("team-02");
    Step(10);
    // Puts the stored team in place as a state loaded from the other device would, and the event
    // then says that the state has changed.
    Stored().SetClubId("team-02");
    Stored().GetTeamInfo().SetId("team-02");
    Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>();
    GoTo("teams");
    EXPECT_EQ(View(), "Chat_Show");
    EXPECT_EQ(Items().size(), 2u);
}

TEST_F(HubTest, TheTabsPipGoesOutWithTheLastRequestForAGift) {
    // A value that no count can have, so a callback that never came would be noticed.
    int32_t shown = -1;
    Clubs().OnNotificationPipUpdate.Add([&] { shown = Clubs().ChatNotifications(); });
    JoinATeam();
    GoTo("teams");
    EXPECT_EQ(shown, 2);
    GoTo("home");
    backend.AddFault("/clubs/v1/requests",
                     StandIns::Fault::Scripted(StandIns::Answer::OfJson(Dictionary{{"data", List()}})));
    GoTo("teams");
    EXPECT_EQ(shown, 0);
}

TEST_F(HubTest, MembersGiveToEachOtherAndNothingIsPaidTwice) {
    ICurrency &hearts = *Player().GetComponent<Inventory>()->GetCurrency("Hearts");
    // Hearts are paid up to five, so this number decides below whether a gift fits.
    hearts.SetQuantity(1);
    JoinATeam();
    GoTo("teams");

    const auto others = Items();
    ButtonOf(*others[0], "Give").Click();
    ButtonOf(*others[1], "Give").Click();
    Step(10);
    for (const ClubChatGiftingItem *other : others) {
        EXPECT_EQ(other->Request().Attributes.GiftedAmount, 1);
        EXPECT_EQ(other->AlreadyHelped(), 1);
    }
    EXPECT_EQ(Clubs().ChatNotifications(), 0);

    // The second press comes before the first is answered and must not send another request.
    Chat().OnButtonRequestGift();
    Chat().OnButtonRequestGift();
    Step(10);
    EXPECT_EQ(std::ranges::count(backend.Requests("/clubs/v1/requests"), "POST", &StandIns::Request::method), 1);
    // The wait is 14400 seconds long, of which a few may have passed by now.
    EXPECT_GT(Chat().GetGiftRequestCooldownSeconds(), 14390);
    EXPECT_TRUE(Chat().IsMyGiftRequestActive());

    // The other members give one heart a minute, so three have arrived by the time of the visit.
    clock.Advance(TimeSpan::FromMinutes(3));
    GoTo("home");
    hearts.SetQuantity(2);
    GoTo("teams");
    Ref<ClubChatGiftingItem> own = Items().back();
    ASSERT_EQ(own->Request().Attributes.GiftedAmount, 3);
    // A fourth heart is given while the player looks at the chat, but he has room for only three.
    clock.Advance(TimeSpan::FromMinutes(1));
    ButtonOf(*own, "Take").Click();
    Step(10);
    // The request now shows the fourth heart. 2 and 4 would make 6, so none is taken and the gift
    // stays whole.
    EXPECT_EQ(own->Request().Attributes.GiftedAmount, 4);
    EXPECT_EQ(hearts.Quantity(), 2);

    GoTo("home");
    // With one heart there is room for exactly four.
    hearts.SetQuantity(1);
    GoTo("teams");
    own = Items().back();
    // The service has handed the hearts out, but its answer is lost, and then a heart has grown back.
    backend.ForgetRequests();
    backend.AddFault("/clubs/v1/requests/", StandIns::Fault::Lost());
    ButtonOf(*own, "Take").Click();
    ButtonOf(*own, "Take").Click();
    // Waits until the request has gone out before the stock changes. Raising it earlier would make
    // the game refuse the gift instead of sending for it.
    for (int frame = 0; frame < 60 && backend.Requests("/clubs/v1/requests/").empty(); ++frame)
        Step();
    hearts.SetQuantity(2);
    Step(60);
    EXPECT_FALSE(TakeErrors().empty());
    EXPECT_FALSE(Chat().IsMyGiftRequestActive());
    // The player's own request is gone and those of the two others remain.
    EXPECT_EQ(Items().size(), 2u);
    // The four hearts that the player was given wait until he has room for all of them.
    for (const auto &[before, after] : {std::pair(2, 2), {1, 5}, {1, 1}}) {
        // With 2 hearts the four would make 6, so they wait. With 1 they fit and make 5. The third
        // round starts from 1 again and must stay there, since the gift has been paid.
        GoTo("home");
        hearts.SetQuantity(before);
        GoTo("teams");
        EXPECT_EQ(hearts.Quantity(), after);
    }
}

TEST_F(HubTest, AGiftThatWasTakenOnAnotherDeviceIsNotPaidAgain) {
    ICurrency &hearts = *Player().GetComponent<Inventory>()->GetCurrency("Hearts");
    hearts.SetQuantity(1);
    JoinATeam();
    GoTo("teams");
    Chat().OnButtonRequestGift();
    Step(10);
    clock.Advance(TimeSpan::FromMinutes(3));
    GoTo("home");
    GoTo("teams");
    const ClubChatGiftingItem &own = *Items().back();
    const std::string id = own.Request().Id;
    // Redeems the gift past the wrapper, as another device would.
    ServiceRef<ClubsSdk::IClubsService>()->RedeemGiftRequest(own.Request());
    // Records the gift as paid without paying anything, so the id alone has to keep the game from
    // paying it here.
    Norvex::PaidOnce::Pay(Norvex::PaidOnce::PRESENT, id, [] {});
    Step(10);
    ButtonOf(own, "Take").Click();
    Step(10);
    EXPECT_FALSE(TakeErrors().empty());
    GoTo("home");
    GoTo("teams");
    EXPECT_EQ(hearts.Quantity(), 1);
    // Nothing may be left waiting either, or the hearts would be paid on a later visit.
    EXPECT_FALSE(Stored().TakenGifts().Has(id));
}

TEST_F(HubTest, AFoundedTeamGainsAMemberEveryTwoMinutesUpToFive) {
    Clubs().Create(ClubsSdk::ClubAttributesArgsBuilder::Create("Night Bakers").Build());
    Step(10);
    const std::string team = Stored().ClubId().value_or("");
    for (const auto &[minutes, members] : {std::pair(0, 1u), {3, 2u}, {3, 4u}, {60, 6u}}) {
        // The minutes add up: 0, 3, 6 and 66 since the founding. A member joins for every full
        // two, so 3 minutes bring one and 6 bring three. After 66 it is five, which with the
        // founder makes 6.
        clock.Advance(TimeSpan::FromMinutes(minutes));
        const auto club = Clubs().GetClub(team);
        Step(10);
        EXPECT_EQ(club->Get(0).Users.size(), members);
    }
}

TEST_F(HubTest, TheWaitForTheNextWishIsCountedDown) {
    JoinATeam();
    GoTo("teams");
    // The seconds since the request, and how the countdown then reads.
    for (const auto &[seconds, text] : {std::pair(10'675, "1hr 2m 5s "),
                                        {14'339, "1m 1s "},
                                        {14'340, "1m 0s "},
                                        {14'395, "5s "},
                                        {14'400, ""},
                                        {20'000, ""}}) {
        // The stored time is in milliseconds. The text shows what is left of 14400 seconds: after
        // 10675 it is 3725, or 1 hour, 2 minutes and 5 seconds. Leading units that are zero are
        // left out, and from 14400 on the text is empty.
        Stored().SetGiftRequestTS(DateTimeUtil::GetUnixTimeInMilliseconds() - seconds * 1000);
        Chat().RefreshGiftRequestButtons();
        EXPECT_EQ(TextAt("Views/Chat/Gifts/Parts/Team/Left"), text);
    }

    // The countdown stops while nobody sees it.
    Stored().SetGiftRequestTS(DateTimeUtil::GetUnixTimeInMilliseconds());
    Chat().RefreshGiftRequestButtons();
    GoTo("home");
    Step(60);
    // A copy, taken after the page has come to rest, so that the label can be compared with it
    // later.
    const std::string resting = TextAt("Views/Chat/Gifts/Parts/Team/Left");
    Step(120);
    EXPECT_EQ(TextAt("Views/Chat/Gifts/Parts/Team/Left"), resting);
    GoTo("teams");
    Step(60);
    EXPECT_NE(TextAt("Views/Chat/Gifts/Parts/Team/Left"), resting);
}

TEST_F(HubTest, ATeamIsAsActiveAsThoseWhoseVisitsAreKnown) {
    const double today = DateTimeUtil::GetUnixTimeSpan().TotalDays();
    ClubsSdk::Club team;
    team.Id = "bakers";
    for (int member = 0; member < 10; ++member) {
        // Members 0 to 5 came within the last five days, 6 and 7 a month ago, and 8 and 9 have no
        // visit on record. Six of the eight known visits are recent.
        const std::string visit = ToText(today - (member < 6 ? member : 30));
        team.Users[ToText(member)].Data =
            member < 8 ? Dictionary{{ClubsServiceWrapper::LastLoginKey, visit}} : Dictionary();
    }
    Hub().ClubToTeamInfo(team, "0");
    OnMap<ClubInfoBindable>().Setup(Hub().GetClubToTeamInfo());
    EXPECT_EQ(TextAt("Views/Info/Below the tabs/Panel/About/Facts/Activity/Fact"), "Medium");
}

TEST_F(HubTest, OfSeveralWishesOfAMemberTheOldestIsListed) {
    const auto wish = [](std::string id, std::string asker, int64_t time, std::string state) {
        ClubsSdk::ClubGiftRequest gift;
        gift.Id = std::move(id);
        gift.Meta.CreatedBy = std::move(asker);
        gift.Meta.CreatedAt = time;
        gift.Attributes.State = std::move(state);
        return gift;
    };
    ClubChatBindable::Gifts gifts{wish("late", "ada", 9, "active"),   wish("first", "ada", 3, "active"),
                                  wish("same", "bo", 5, "active"),    wish("same 2", "bo", 5, "active"),
                                  wish("full", "bo", 1, "completed"), wish("late 2", "ada", 4, "active")};
    // Among active wishes the smallest time wins, so ada keeps the one from 3. Both of bo's are
    // from 5, and the later in the list stays. His completed one is not counted against them, and
    // the order of the list is kept.
    Chat().OnlyOneGiftRequestPerUserFilter(gifts);
    std::vector<std::string> ids;
    for (const auto &gift : gifts)
        ids.push_back(gift.Id);
    EXPECT_THAT(ids, ElementsAre("first", "same 2", "full"));
}

TEST_F(HubTest, WithoutTheServiceTheStoredTeamIsShownAndAskedForEveryHalfMinute) {
    JoinATeam();
    const auto asked = [&] { return backend.Requests("/clubs/v1/users/").size(); };
    // Makes the wrapper forget the user, so that the page has to ask a service that now fails.
    Services::Event()->Dispatch<PlayerChanging>();
    backend.AddFault("/clubs/v1/users/", StandIns::Fault::Status(500), 100);
    const size_t before = asked();
    GoTo("teams");
    EXPECT_EQ(View(), "Chat_Show");
    // The question is repeated soon after the first failure, before the slower rhythm begins.
    EXPECT_GE(asked(), before + 2);
    const size_t soon = asked();
    // Each round of 60 frames stands for a second, so 33 rounds hold at least one of the
    // half-minute attempts. The upper limit shows that the page does not ask all the time.
    for (int second = 0; second < 33; ++second)
        Step(60);
    EXPECT_GE(asked(), soon + 1);
    EXPECT_LE(asked(), soon + 4);

    GoTo("home");
    const size_t hidden = asked();
    // Longer than half a minute, so an attempt that went on behind a hidden page would be counted.
    for (int second = 0; second < 40; ++second)
        Step(60);
    EXPECT_EQ(asked(), hidden);
    TakeErrors();
}

TEST_F(HubTest, OneMessageAtATimeRisesAndGoes) {
    GoTo("teams");
    const Transform &strip = *Hub().GetTransform()->Find("Messages/Message");
    const Label &message = *Ref<Label>(strip.GetComponentInChildren<Label>(true));
    // Remembered before anything moves, since the strip has to return to exactly this height.
    const float resting = strip.LocalPosition().y;
    Hub().ShowMessage("first", 1, false);
    // Comes while the first is still up and is dropped, not queued.
    Hub().ShowMessage("second", 1, false);
    Step(30);
    EXPECT_EQ(message.Text(), "first");
    EXPECT_GT(strip.LocalPosition().y, resting + 60);
    // Takes the message away at once, which makes room for the third without waiting.
    Hub().CancelMessage();
    EXPECT_FALSE(message.IsActiveAndEnabled());
    Hub().ShowMessage("third", 0.5f, false);
    EXPECT_EQ(message.Text(), "third");
    Step(60);
    EXPECT_FALSE(message.IsActiveAndEnabled());
    EXPECT_EQ(strip.LocalPosition().y, resting);

    // The map is hidden while a message is shown.
    Hub().ShowMessage("fourth", 1, false);
    // Switching the page off has to end the message for good. If it were still held to be running,
    // the fifth would be turned away like the second.
    Hub().Host()->SetActive(false);
    Hub().Host()->SetActive(true);
    EXPECT_FALSE(message.IsActiveAndEnabled());
    Hub().ShowMessage("fifth", 1, false);
    EXPECT_EQ(message.Text(), "fifth");
}

TEST_F(HubTest, TheGuideLeadsFromJoiningThroughTheTeam) {
    Config().ftueEnable = true;
    auto &guide = OnMap<TeamsFTUEUiController>();
    const auto isShown = [&](std::string_view step) {
        return Hub().GetTransform()->Find(Format("Guide/{0}", step))->Host()->IsActiveInHierarchy();
    };
    GoTo("teams");
    // The guide begins when its popup has closed with the wish to go to the teams.
    TeamsFTUEPopupCloseEvent closed;
    closed.ShouldScrollToTeams = true;
    Services::Event()->Dispatch(closed);
    EXPECT_TRUE(isShown("Guide to joining"));
    // Leaves the stored progress at the part inside a team, where the guide goes on once the
    // player has joined.
    guide.Continue();
    EXPECT_EQ(Stored().FTUEProcessTrackNumber(), TeamsFTUEUiController::PROCESS_IN_TEAM);

    JoinATeam();
    Hub().ShowChat(false);
    Step(10);
    for (const std::string_view step :
         {"Guide to the team", "Guide to lives", "Guide to its page", "Guide to friends"}) {
        EXPECT_TRUE(isShown(step)) << step;
        guide.Continue();
    }
    // At its end the guide stores the number from the config and goes back to the first stage. It
    // becomes valid again when the config carries a higher number, as with 2 below.
    EXPECT_EQ(Stored().FTUERequestTrackNumber(), Config().ftueRequestTrackNumber);
    EXPECT_EQ(Stored().FTUEProcessTrackNumber(), TeamsFTUEUiController::PROCESS_POPUP);
    EXPECT_FALSE(TeamsFTUEUiController::IsFTUERequestValid(Stored(), Config(), 2));
    Config().ftueRequestTrackNumber = 2;
    EXPECT_TRUE(TeamsFTUEUiController::IsFTUERequestValid(Stored(), Config(), 2));
    // The first call skips the part about joining and stores that, so the second has nothing left
    // to skip.
    EXPECT_TRUE(TeamsFTUEUiController::TrySkipFTUE(Stored(), Config())) << "a member needs no guide to joining";
    EXPECT_FALSE(TeamsFTUEUiController::TrySkipFTUE(Stored(), Config()));
}

TEST_F(HubTest, AForcedPlayerIsFreeAgainOnceInATeam) {
    Config().ftueEnable = Config().ftueForceJoinEnable = true;
    auto &pages = OnMap<IslandCanvasViewV2PageScrollerManager>();
    GoTo("teams");
    TeamsFTUEPopupCloseEvent closed;
    closed.ShouldScrollToTeams = true;
    Services::Event()->Dispatch(closed);
    // The guide holds the player on the teams page, so this attempt to leave ends where it began.
    GoTo("home");
    EXPECT_TRUE(pages.IsCurrentLocation("teams"));
    OnMap<TeamsFTUEUiController>().Continue();

    JoinATeam();
    Hub().ShowChat(false);
    Step(10);
    // Being in a team lifts the hold, so the pages scroll freely and going home works.
    EXPECT_FALSE(pages.OnScrollToPageCustomControlProcess());
    GoTo("home");
    EXPECT_TRUE(pages.IsCurrentLocation("home"));
}

}
}
