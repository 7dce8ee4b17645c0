/*
 * Checks the copy of the club user that the wrapper keeps between the game and the clubs service.
 * It is fetched once, follows the player's own changes without another fetch, and is dropped when
 * the service refuses a request or the player changes. The stored team and the listening widgets
 * must agree with that copy, so the tests compare them after each step and count the requests that
 * reached the backend.
 */
#include "Game/OnlineGameFixture.h"

#include "Game/Events/AccountEvents.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsActions.h"

#include "StandIns/Backend/Clubs/Clubs.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;

struct JoiningWidget final : ClubsAction {
    void ClubUserSet(const ClubUserWrapper &user) override { team = user.CurrentClub->Name; }
    Request Run() override { return ClubsServiceWrapper().Join("team-02"); }
    std::string team;
};

class ClubsWrapperTest : public OnlineGameTest {
protected:
    template <typename Future>
    typename Future::Result Answered(const std::shared_ptr<Future> &future) {
        // Steps at most 120 frames. Get(0) then waits no longer, and rethrows the failure of a
        // request that was refused.
        for (int frame = 0; frame < 120 && !future->IsDone(); ++frame)
            Step();
        return future->Get(0);
    }
    Teams &Stored() { return *Player().GetComponent<Teams>(); }
    size_t UserRequests() {
        return size_t(std::ranges::count(backend.Requests("/clubs/v1/users/"), "GET", &StandIns::Request::method));
    }

    ServiceRef<ClubsServiceWrapper> clubs;
};

TEST_F(ClubsWrapperTest, TheUserIsAskedForOnceAndFollowsChangesUntilARefusalShowsItStale) {
    ASSERT_TRUE(ServiceRef<IClubsService>()->Initialized());
    clubs->ErrorGetUserTooEarly = false;
    EXPECT_THROW(Answered(clubs->CurrentClubUser()), ClubsSdk::ClubException);
    EXPECT_THROW(Answered(clubs->ChangeClubMinLevel(3)), ClubsSdk::ClubException);

    // The user is read inside the continuation without waiting, so joining must have updated the
    // copy before its future completes.
    const auto joined = clubs->Join("team-02")->Then([&] { return clubs->CurrentClubUser()->Get(0); });
    const ClubUserWrapper user = Answered(joined);
    const ClubsSdk::Club team = user.CurrentClub.value();
    EXPECT_EQ(Stored().ClubId(), "team-02");
    EXPECT_EQ(Stored().ClubSize(), int32_t(team.Users.size()));
    clubs->RefreshUserData();
    Step(5);
    const Dictionary told = clubs->CurrentClubUser()->Get(0).CurrentClub->Users.at(user.UserId).Data;
    EXPECT_EQ(Convert<int32_t>(told["ul"]), Player().UnlockedLevel());
    EXPECT_EQ(UserRequests(), 1u);

    // The founder removes the player directly at the service, and the game is not told. The
    // refusal of the next request is what shows the copy to be stale.
    backend.Steer<StandIns::Clubs>()->Patch(
        team.CreatedBy, team.Id, List{Dictionary{{"operation", "Remove"}, {"path", "/users/" + user.UserId}}});
    EXPECT_THROW(Answered(clubs->GetGiftRequests({}, {})), ClubsSdk::ClubException);
    EXPECT_FALSE(Answered(clubs->CurrentClubUser()).CurrentClub);
    EXPECT_EQ(Stored().ClubId(), "");

    Norvex::Services::Event()->Dispatch<PlayerChanging>();
    Answered(clubs->CurrentClubUser());
    // One fetch at the start, one after the refusal and one after the change of player make three.
    EXPECT_EQ(UserRequests(), 3u);
}

TEST_F(ClubsWrapperTest, ALateAnswerDoesNotUndoAChangeAndWidgetsHearOfIt) {
    Norvex::Services::Event()->Dispatch<PlayerChanging>();
    // The answer to this first question is held back for a second. It was asked before the player
    // joined, so taking it over when it arrives would put him out of the team again.
    backend.AddFault("/clubs/v1/users/", StandIns::Fault::Slow(TimeSpan::FromSeconds(1)));
    const auto waiting = clubs->CurrentClubUser();
    Step(3);
    JoiningWidget &widget = *SceneObject::New("Teams")->AddComponent<JoiningWidget>();
    widget.GetComponent<ClubsUserSet>()->Initialize();
    widget.ExecuteAction();
    Step(120);
    EXPECT_EQ(waiting->Get(0).CurrentClub.value().Id, "team-02");
    EXPECT_EQ(Stored().ClubId(), "team-02");
    EXPECT_EQ(widget.team, "Cocoa Clouds");

    // The service refuses a second joining, and the widget shows the reason as its status.
    widget.ExecuteAction();
    Step(5);
    EXPECT_EQ(widget.Status(), "Failure: The player is a member already");
    EXPECT_EQ(TakeErrors().size(), 1u);
}

}
}
