#include "ClubsSdk/ClubsFixture.h"

namespace Kelvane::ClubsSdk {
namespace {

using enum SubtypeEnum;
using testing::ElementsAre;

TEST_F(ClubsTest, TwoPlayersFoundJoinAskGiveRedeemAndBan) {
    const std::string ada = Become("ada");
    EXPECT_EQ(Refused(clubs->GetUser()), UserNotFoundError);
    const Club club = Found("Bakers");
    EXPECT_EQ(club.Users.at(ada).Rank, UserRank::Leader);
    EXPECT_EQ(club.MaxCapacity, 50);

    const std::string bo = Become("bo");
    // Names are compared without regard to case or the space at the end, so "BAKERS " counts as
    // "Bakers".
    EXPECT_EQ(Refused(clubs->Create(ClubAttributesArgsBuilder::Create("BAKERS ").Build())), ClubNameAlreadyExistsError);
    Await(clubs->Join(club.Id, Dictionary{{"ul", 12}}));
    EXPECT_THAT(backend.Steer<StandIns::Clubs>()->MembersOf(club.Id), ElementsAre(ada, bo));
    const ClubGiftRequest asked = Await(clubs->CreateGiftRequest(Hearts(5)));
    // A player may have one active request at a time. The request for one heart further down is
    // possible only because this one has been deleted by then.
    EXPECT_EQ(Refusal(clubs->CreateGiftRequest(Hearts(5))).Title(), "UserAlreadyHasAnActiveGiftRequestException");
    EXPECT_EQ(Refused(clubs->GrantGiftRequest(asked, 1)), UserCannotFulfillTheirOwnRequestError);

    Become("ada");
    const auto open = Await(clubs->GetGiftRequests({.State = "active"}, {}));
    ASSERT_EQ(open.size(), 1u);
    // Five hearts were asked for, so 6 is too many. The 2 given next leave the request open.
    EXPECT_EQ(Refused(clubs->GrantGiftRequest(open[0], 6)), FulfillAmountTooLargeError);
    EXPECT_EQ(Await(clubs->GrantGiftRequest(open[0], 2)).Attributes.GiftResponses.at(0).GiftedBy, ada);
    EXPECT_EQ(Refused(clubs->RedeemGiftRequest(asked)), InsufficientPermissionError);

    Become("bo");
    // The player who asked can redeem before the full amount has come in. With 2 of 5 the request
    // is closed, and a second attempt is refused.
    EXPECT_EQ(Await(clubs->RedeemGiftRequest(asked)).Attributes.GiftedAmount, 2);
    EXPECT_EQ(Refused(clubs->RedeemGiftRequest(asked)), GiftRequestHasAlreadyBeenCompletedError);
    EXPECT_TRUE(Await(clubs->DeleteGiftRequest(asked)));
    EXPECT_EQ(Refused(clubs->GetGiftRequest(asked.Id)), GiftRequestNotFoundError);
    const ClubGiftRequest small = Await(clubs->CreateGiftRequest(Hearts(1)));

    Become("ada");
    // One of one heart fills the request, so it becomes completed by the gift alone, without being
    // redeemed.
    EXPECT_EQ(Await(clubs->GrantGiftRequest(small, 1)).Attributes.State, "completed");
    EXPECT_EQ(Refused(clubs->GrantGiftRequest(small, 1)), GiftRequestHasAlreadyBeenCompletedError);
    EXPECT_THAT(Await(clubs->GetGiftRequests({.State = "active"}, {})), testing::IsEmpty());
    // A duration of 0 doesn't mean that the ban is over at once: the player finds it in place
    // below and can't join again.
    EXPECT_FALSE(Await(clubs->Ban(bo, 0)).Users.contains(bo));
    // The small request was never deleted. It disappears with the ban of the player who made it.
    EXPECT_THAT(Await(clubs->GetGiftRequests({}, {})), testing::IsEmpty());

    Become("bo");
    const ClubUser banned = Await(clubs->GetUser());
    EXPECT_FALSE(banned.CurrentClub);
    // The ban is stored with the player and carries a copy of the club's details, so its name can
    // be shown to someone who is no longer a member.
    EXPECT_EQ(banned.Bans.at(club.Id).ClubInfoAttributes.Name, "Bakers");
    EXPECT_EQ(Refusal(clubs->Join(club.Id)).Title(), "BannedUserJoinClubAttemptException");
}

TEST_F(ClubsTest, RanksSayWhoMayDoWhatAndAClubKeepsALeaderUntilItEnds) {
    const std::string ada = Become("ada");
    const Club club = Found("Bakers");
    const std::string cy = Become("cy");
    Await(clubs->Join(club.Id));
    const std::string bo = Become("bo");
    Await(clubs->Join(club.Id));
    // The reason depends on the call: joining the club one is already in is not refused in the
    // same way as founding a second one.
    EXPECT_EQ(Refused(clubs->Join(club.Id)), UserAlreadyConnectedError);
    EXPECT_EQ(Refused(clubs->Create(ClubAttributesArgsBuilder::Create("Others").Build())), UserInAnotherClubError);
    // A simple member may neither kick nor ban, but the two calls give different reasons.
    EXPECT_EQ(Refused(clubs->Kick(cy)), RemoveAnotherUserError);
    EXPECT_EQ(Refused(clubs->Ban(cy, 0)), InsufficientPermissionError);
    EXPECT_EQ(Refused(clubs->UpdateUserRank(bo, UserRank::Leader)), InsufficientPermissionError);

    Become("ada");
    // The only leader can't go while others remain. Later in this test the same call succeeds,
    // because there is a second leader by then.
    EXPECT_EQ(Refused(clubs->Leave()), ClubWithoutLeaderError);
    EXPECT_EQ(Refused(clubs->UpdateUserRank("nobody", UserRank::Leader)), MissingUserError);
    Await(clubs->UpdateUserRank(bo, UserRank::Admin));

    Become("bo");
    EXPECT_EQ(Refused(clubs->ChangeName("Mine")), InsufficientPermissionError);
    // An admin can act only on lower ranks, so the leader is out of reach while the simple member
    // can be banned. Nor can an admin give away a rank above their own.
    EXPECT_EQ(Refused(clubs->Ban(ada, 0)), ModificationOnSameOrHigherRankError);
    EXPECT_EQ(Refused(clubs->UpdateUserRank(cy, UserRank::SuperAdmin)), SetRankHigherThanOwnedError);
    Await(clubs->Ban(cy, 60));
    EXPECT_EQ(Refused(clubs->Ban(cy, 60)), UserAlreadyBannedError);
    // The ban lasts 60 seconds, so after 61 it has run out and there is nothing left to lift.
    backend.Steer()->MoveClock(TimeSpan::FromSeconds(61));
    EXPECT_EQ(Refused(clubs->Unban(cy)), MissingBanError);

    Become("ada");
    // Naming a second leader doesn't take the rank from the first. The two are then equals, so
    // neither may kick the other.
    EXPECT_EQ(Await(clubs->UpdateUserRank(bo, UserRank::Leader)).Users.at(ada).Rank, UserRank::Leader);
    EXPECT_EQ(Refused(clubs->Kick(bo)), ModificationOnSameOrHigherRankError);
    Await(clubs->Leave());
    Become("bo");
    // The club ends with its last member. Its name is free again, which founding it anew proves.
    Await(clubs->Leave());
    EXPECT_EQ(Refused(clubs->GetClub(club.Id)), ClubNotFoundError);
    EXPECT_EQ(Found("Bakers").Users.size(), 1u);
}

TEST_F(ClubsTest, AProtectedClubTakesThoseWhoAskedAndWereInvited) {
    Become("ada");
    const Club club = Found("Bakers", JoinPermissionType::Protected);
    const std::string bo = Become("bo");
    EXPECT_EQ(Refused(clubs->Join(club.Id)), AttemptToJoinNonPublicClubError);
    Await(clubs->RequestToJoin(club.Id, Dictionary{{"nested", List{1, 2}}}));
    EXPECT_EQ(Refused(clubs->RequestToJoin(club.Id)), RequestAlreadyExistsError);
    EXPECT_TRUE(Await(clubs->GetUser()).Requests.contains(club.Id));

    Become("ada");
    EXPECT_EQ(Refused(clubs->AcceptRequest("nobody")), MissingRequestError);
    // Accepting turns the request into an invite and doesn't make the player a member. They still
    // have to accept the invite themselves, and until then the club has one user.
    const Club accepted = Await(clubs->AcceptRequest(bo));
    EXPECT_THAT(accepted.Invites, ElementsAre(testing::Key(bo))) << "Half of the refused patch has stayed";
    EXPECT_THAT(accepted.Requests, testing::IsEmpty());
    EXPECT_EQ(Refused(clubs->Invite(bo)), UserAlreadyInvitedError);
    Await(clubs->Invite("cy"));

    Become("bo");
    EXPECT_EQ(Await(clubs->GetUser()).Invites.at(club.Id).ClubInfoAttributes.NumUsers, 1);
    EXPECT_TRUE(Await(clubs->AcceptInvite(club.Id)).Users.contains(bo));
    // A simple member may not take back an invite that was meant for someone else.
    EXPECT_EQ(Refused(clubs->UnInvite("cy")), AttemptToRemoveAnotherUserInviteError);
}

TEST_F(ClubsTest, TheDataOfAClubChangeOnlyForWhoHasSeenItsLatestState) {
    const Modifications level = ModificationsBuilder().Add("ml", 7).Build();
    const std::string ada = Become("ada");
    // There is no Await here: the client knows of no club yet, so the call itself throws before
    // there is a future.
    EXPECT_THROW(clubs->UpdateClubData(level), ClubException);
    const Club club = Found("Bakers");
    // This changes the club directly at the backend. The client of the current player isn't told
    // and still holds the older state.
    const auto join = [&](const std::string &player) {
        const List operations{Dictionary{{"operation", "Add"}, {"path", "/users/" + player}}};
        backend.Steer<StandIns::Clubs>()->Patch(player, club.Id, operations);
    };
    join("other");
    // The update is refused because "other" has joined since the client last saw the club. Reading
    // the user again brings the client up to date, and the same update then succeeds.
    EXPECT_EQ(Refused(clubs->UpdateClubData(level)), CasMismatchError);
    Await(clubs->GetUser());
    EXPECT_EQ(Json::Stringify(Await(clubs->UpdateClubData(level)).Data), R"({"ml":7})");

    // Replacing the root drops whatever was there, while a single entry is merged in. The user
    // data therefore end with both keys, and the club data, where the order is reversed, only with
    // "a".
    const Modifications whole = ModificationsBuilder().ReplaceRoot(Dictionary{{"a", 1}}).Build();
    Await(clubs->UpdateUserData(whole));
    const Club changed = Await(clubs->UpdateUserData(level));
    EXPECT_EQ(Json::Stringify(changed.Users.at(ada).Data), R"({"a":1,"ml":7})");
    EXPECT_EQ(Json::Stringify(Await(clubs->UpdateClubData(whole)).Data), R"({"a":1})");

    // The numbers 2 to 49 are 48 players. With "ada" and "other" the club has 50, its full
    // capacity.
    for (int i = 2; i < 50; ++i)
        join(ToText(i));
    Become("late");
    EXPECT_EQ(Refused(clubs->Join(club.Id)), UsersLimitReachedError);
}

TEST_F(ClubsTest, MembersChatAndEverybodyReadsBlobs) {
    const std::string ada = Become("ada");
    const Club club = Found("Bakers");
    const ChatMessage first = Await(clubs->SendChatMessage(club.Id, "hi"));
    Await(clubs->SendChatMessage(club.Id, "there"));
    EXPECT_EQ(first.UserId, ada);
    EXPECT_EQ(Await(clubs->GetChatMessages(club.Id)).at(0).Text, "hi");
    // The id given is that of the last message already known, so only later ones are returned.
    EXPECT_THAT(Await(clubs->GetChatMessages(club.Id, first.Id)),
                ElementsAre(testing::Field(&ChatMessage::Text, "there")));
    Await(clubs->UpdateUserDataBlob({{"level", "12"}}));

    const std::string bo = Become("bo");
    Found("Others");
    EXPECT_EQ(Refused(clubs->GetChatMessages(club.Id)), MissingUserError);
    // Anyone may read these blobs, in a club with the owner or not. The player who has saved none
    // is left out of the answer, though asked for first.
    EXPECT_THAT(Await(clubs->GetUsersDataBlob({bo, ada})),
                ElementsAre(testing::Field(&UserDataBlob::Data, TextMap{{"level", "12"}})));
}

TEST_F(ClubsTest, NobodyActsInAnothersName) {
    const std::string ada = Become("ada");
    const Club club = Found("Bakers");
    Become("bo");
    Await(clubs->Join(club.Id));
    // Requests are built by hand here, because the client offers no call that names another player
    // in the path. They are sent as "bo", who is a member of the club but not its leader.
    const auto statusOf = [&](CommonSdk::HttpRequestMethod method, const std::string &path, const std::string &body) {
        auto request = CommonSdk::HttpRequestBuilder<>::Patch(backend.Address() + "/clubs/v1/" + path).Method(method);
        return Await(auth->HttpService()->Request(request.Body(ByteView(body).Copy()).Build()))->StatusCode();
    };
    using enum CommonSdk::HttpRequestMethod;
    const std::string rename = R"([{"operation":"Replace","path":"/name","value":"Mine"}])";
    EXPECT_EQ(statusOf(GET, "users/" + ada, ""), 403);
    EXPECT_EQ(statusOf(PATCH, "users/" + ada + "/club", rename), 403);
    EXPECT_EQ(statusOf(PUT, "users/" + ada + "/data", R"({"data":{"attributes":{}}})"), 403);
    // A member may neither add someone else to the club nor write into another member's data.
    for (const std::string &path : {std::string("/users/other"), "/users/" + ada + "/data/ul"})
        EXPECT_EQ(statusOf(PATCH, "clubs/" + club.Id, R"([{"operation":"Add","value":{},"path":")" + path + "\"}]"),
                  403);
}

struct SeededClubsTest : ClubsTest {
    // The backend starts with the clubs from the content folder instead of none.
    SeededClubsTest() : ClubsTest(Folders::Content() / "backend") {}
};

TEST_F(SeededClubsTest, TheTeamsOfTheSeedAreFoundPageByPage) {
    EXPECT_EQ(backend.Steer<StandIns::Clubs>()->TeamOf("player-marlo"), "team-01");
    Become("ada");
    // This club fits the language and size asked for below, so its private visibility is what can
    // keep it out of the total.
    Await(clubs->Create(
        ClubAttributesArgsBuilder::Create("Hidden").Language("en").Visibility(Visibility::Private).Build()));

    const auto all = SearchArgsBuilder().Name("*").Language("en").NumUsers(RangeFilterBuilder().To(49).Build());
    const ClubSearchResult first =
        Await(clubs->Search(all.Build(), SortArgsBuilder().NumUsers(true).Build(), {.Limit = "20"}));
    // The total counts all the pages: 20 clubs on the first and 10 on the second make 30.
    EXPECT_EQ(first.TotalResult, 30);
    const ClubSearchResult second = Await(clubs->Search(first.Links.Next));
    ASSERT_EQ(second.Clubs.size(), 10u);
    EXPECT_GT(first.Clubs.at(0).InfoAttributes.NumUsers, second.Clubs.back().InfoAttributes.NumUsers);
    // The last page has no next link, and searching with the missing link throws from the call
    // itself.
    EXPECT_THROW(clubs->Search(second.Links.Next), ArgumentError);

    // Part of a name is enough and case doesn't matter: "coa clou" lies in the middle of "Cocoa
    // Clouds".
    EXPECT_EQ(Await(clubs->Search({.Name = "coa clou"}, {}, {})).Clubs.at(0).InfoAttributes.Name, "Cocoa Clouds");
    EXPECT_EQ(Await(clubs->Search({.Name = "*", .Language = "de"}, {}, {})).TotalResult, 0);
    // An unknown id is left out without an error, so three ids give two clubs.
    EXPECT_EQ(Await(clubs->GetClubsInfo({"team-03", "none", "team-02"})).size(), 2u);
}

}
}
