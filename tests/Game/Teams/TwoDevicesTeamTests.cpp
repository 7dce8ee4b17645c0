/*
 * Plays one story about a team on two devices in turn: one player founds it and asks for a gift,
 * the other joins, gives and is banned, and then finds another team. PlayOn switches between them,
 * so each sees what the other has done only through the backend. The steps build on one another
 * and can't be reordered.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Map/Screen/IslandCanvasPaging.h"
#include "Game/Map/Screen/IslandPagination.h"
#include "Game/Teams/ClubsBindable.h"

#include "ClubsSdk/Operations/ChangeBuilders.h"
#include "Engine/Services/Configuration/ConfigService.h"

namespace Tarrowby {
namespace {

class TwoDevicesTeamTest : public DeviceTest {
protected:
    // Steps frames until the answer is there and then takes it. A refused request surfaces here as
    // an exception, which the attempt to join after the ban relies on.
    template <typename Future>
    typename Future::Result Answered(const std::shared_ptr<Future> &future) {
        StepUntil([&] { return future->IsDone(); });
        return future->Get(0);
    }
    // Looks the service up on each call instead of keeping it, so that a call after PlayOn gets
    // the one then in place.
    static ClubsServiceWrapper &Clubs() {
        ClubsServiceWrapper &clubs = *Norvex::ServiceRef<ClubsServiceWrapper>();
        clubs.ErrorGetUserTooEarly = false;
        return clubs;
    }
    static std::string StoredTeam() { return Player().GetComponent<Teams>()->ClubId().value_or(""); }
};

TEST_F(TwoDevicesTeamTest, FoundJoinAskGiveRedeemAndBan) {
    using namespace ClubsSdk;
    PlayOn("phone");
    const std::string team = Answered(Clubs().Create(ClubAttributesArgsBuilder::Create("Bakers").Build())).Id;
    const auto metadata =
        GiftRequestAnalyticsDataBuilder::Create(GiftResourceClassType::Consumable, GiftResourceUsageType::Immediate);
    // Kept for later: the phone redeems this very request after the other player has given to it.
    const ClubGiftRequest asked = Answered(
        Clubs().CreateGiftRequest(GiftRequestAttributesBuilder::Create("Hearts", 5, metadata.Build()).Build()));

    // The second player starts at just the level that teams require, whatever the configuration
    // says.
    const int32_t level = Norvex::Services::Config()->Get<ClubsConfig>()->minLevel;
    const std::string member = PlayOn("member", level);
    EXPECT_EQ(Answered(Clubs().Join(team)).Users.size(), 2u);
    EXPECT_TRUE(Player().GetComponent<Teams>()->GetTeamInfo().HasClub());
    // The inner request is answered before the outer one is sent. Two of the five hearts are
    // given, and the phone later redeems exactly those two.
    Answered(Clubs().GrantGiftRequest(Answered(Clubs().GetGiftRequests({}, {})).at(0), 2));

    PlayOn("phone");
    EXPECT_EQ(Answered(Clubs().CurrentClubUser()).CurrentClub.value().Id, team);
    EXPECT_EQ(Answered(Clubs().RedeemGiftRequest(asked)).Attributes.GiftedAmount, 2);
    Answered(Clubs().Ban(member, 0));

    PlayOn("member");
    EXPECT_TRUE(Answered(Clubs().CurrentClubUser()).Bans.contains(team));
    EXPECT_EQ(StoredTeam(), "");
    // The ban has removed the player and also keeps him from coming back.
    EXPECT_THROW(Answered(Clubs().Join(team)), ClubException);

    // Goes to the teams page on the map, which now shows the search for another team.
    StepUntil([] { return IslandPagination::Find(); });
    // Find may give nothing until the map is there, so it is dereferenced only after the wait
    // above.
    const IslandPagination &map = *IslandPagination::Find();
    map.GetComponentInChildren<IslandCanvasViewV2PageScrollerManager>(true)->ScrollToLocation("teams");
    const Animator &views = *map.GetComponentInChildren<ClubsBindable>(true)->GetComponent<Animator>();
    StepUntil([&] { return views.CurrentState().name == "SearchList_Show"; });
    EXPECT_EQ(Answered(Clubs().Join("team-02")).Id, "team-02");
}

}
}
