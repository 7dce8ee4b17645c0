/*
 * Runs the two kinds of airship race from a player's first wins to the end of the race. The night
 * race comes as server data for a gem model, the day race from a competition's configuration, and
 * the trophies listed there per attempt decide whether it counts as day or night. In both, the
 * fixture puts the components together before the event starts, the wins arrive as dispatched
 * level events, and moving the clock ends the race.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/EventKit/Pvp/CompetitionFixture.h"

#include "Game/Accounts/IPlayerInfo.h"
#include "Game/EventKit/Components/FeaturePreWarmer.h"
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/Pvp/StandardizedPvpEventLayer.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpModel.h"
#include "Game/LiveEvents/AirshipChase/AirshipChasePVPModel.h"

#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;

struct NightAirshipsTest : GemModelsTest {
    NightAirshipsTest() {
        struct Account : IPlayerInfo {
            // This id has to equal the key "me" among the group's users below, since that is how
            // the player finds his own entry.
            std::string PlayerId() const override { return "me"; }
            bool HasConnectedWithFacebook() const override { return false; }
            bool HasConnectedWithAnyProvider() const override { return false; }
        };
        Services::Container().BindInstance<IPlayerInfo>(std::make_shared<Account>());
        auto *coordinator = &static_cast<BaseProgressCoordinatorComponent &>(*wins);
        // With this flag off, a bare win event counts, and the test need not set up a newest level
        // first.
        FieldOf<bool>(coordinator, "latestDefaultProgressionOnly") = false;
        // The selector gets a plain pointer to the coordinator, while the fixture's wins member
        // keeps it alive.
        FieldOf<std::vector<Ref<BaseProgressCoordinatorComponent>>>(
            &static_cast<ProgressCoordinatorSelectorComponent &>(*selector),
            "baseProgressCoordinatorComponents") = {coordinator};
        Add<AirshipChaseGemPvpModel>(true, {layer.get(), board.get(), selector.get()}).ManualRewarded = true;
        // Doubled braces are literal ones for Format, and {0} is the end, one hour of 3,600,000
        // milliseconds from now. The player starts without a score against one win of "a".
        servers->Add(
            Format(R"({{eventId: "ships", eventUUID: "u", state: "InProgress", endsAt: {0}, scores: {{levelWin: 0}},
            pvp: {{groupId: "g", groups: {{g: {{users: {{me: {{}}, a: {{scores: {{levelWin: 1}}}}}}}}}}}},
            event: {{eventId: "ships", eventCategory: "Offline", timing: {{duration: 3600000}},
                data: {{className: "AirshipChaseGemPvpModel", runType: "Night"}}}}}})",
                   clock.UnixMilliseconds() + 3'600'000));
        // Comes last, because the account, the model with its components and the server's data all
        // have to be in place when the events start.
        StartEvents();
    }
    static AirshipChaseGemPvpModel &Ships() { return Model<AirshipChaseGemPvpModel>("u"); }
    static PlayerFacingStates State() { return IStandardizedEventLayer::GetLayerFromModel(&Ships())->CurrentState(); }

    const Owned<DataAsset> layer = CreateAsset<AirshipChaseGemPvpStandardizedEventLayer>();
    const Owned<DataAsset> board = CreateAsset<AirshipChaseGemPvpLeaderboardComponent>();
    const Owned<DataAsset> selector = CreateAsset<ProgressCoordinatorSelectorComponent>();
    const Owned<DataAsset> wins = CreateAsset<SimpleLevelWinProgressCoordinator>();
};

TEST_F(NightAirshipsTest, EachWinCarriesHimOnAlsoIfHeNeverOpenedIt) {
    EXPECT_EQ(State(), START);
    // The start popup has not been shown. The wins alone have to take the player from START to
    // PROGRESS, and both must count though no step lies between them.
    for (int i = 0; i < 2; ++i)
        Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    Step();
    EXPECT_EQ(State(), PROGRESS);
    const auto own = Ships().Leaderboard()->GetLocalUserWrapperData();
    // Two wins against the one of "a" put the player first.
    EXPECT_EQ(std::tuple(own->prevData.rank, own->curData.rank, own->curData.progress), std::tuple(1, 1, 2));
    clock.Advance(TimeSpan::FromHours(1));
    // That hour is the whole race. No step follows the advance, so the state has to come from the
    // clock when it is asked for.
    EXPECT_EQ(State(), END);
}

struct DayAirshipsTest : CompetitionTest<AirshipChasePVPModel> {
    DayAirshipsTest() {
        // Mounts three small assets made on the spot, so that the validators are loaded by their
        // type names as content would be. The first is bound to the day race's model by its event
        // type.
        ContentLoader::Current().Mount(
            "airships", {{"Group.json", R"({"type": "DefaultPVPCheckGroupValidator",
            "EventType": "Tarrowby.AirshipChasePVPModel"})"},
                         {"Before.json", R"({"type": "DefaultCheckCompletePvpCreateModelValidator"})"},
                         {"With.json", R"({"type": "DefaultGetGroupCompletePvpCreateModelValidator"})"}});
        groupValidators.emplace_back(ContentLoader::Current().Load<AbstractPVPCheckGroupValidator>("airships/Group"));
        beforeItsGroup = ContentLoader::Current().Load<AbstractPvpCreateModelValidator>("airships/Before");
        withItsGroup = ContentLoader::Current().Load<AbstractPvpCreateModelValidator>("airships/With");
        SetComponents(*design, {layer.get(), preWarmer.get()});
    }
    // Takes the entries of the trophies list as JSON text and starts a competition with them, in
    // groups of three. The doubled braces around id leave a literal {id} in the expression, to be
    // filled in later and not by this Format.
    void Fly(std::string_view trophies) {
        Begin(Format(R"({{"length": 2, "competition": {{"className": "AirshipChasePVPModel", "groupSize": 3,
            "clientExpr": "pvp[\"{{id}}\"].trophies", "data": {{"std": true, "trophies": [{0}]}}}}}})",
                     trophies));
    }

    const Owned<StandardizedPvpEventLayer> layer = CreateAsset<StandardizedPvpEventLayer>();
    const Owned<FeaturePreWarmer> preWarmer = CreateAsset<FeaturePreWarmer>();
};

TEST_F(DayAirshipsTest, TheFirstTrophiesLetHimIn) {
    // The second attempt brings no trophies, and that makes it a day race: only the first attempt
    // is worth anything.
    Fly(R"({"attempt": 1, "trophies": 3, "crownType": "gold"}, {"attempt": 2, "trophies": 0})");
    ASSERT_TRUE(Model());
    EXPECT_EQ(Model()->RunType(), AirshipChaseRunType::Day);
    EXPECT_EQ(Model()->GetComponent<StandardizedPvpEventLayer>()->CurrentState(), START);
    // The win has to be one on the newest level, and the level has to be loaded before it is won,
    // so that it is known as a first attempt. That earns the entry of attempt 1, with 3 trophies
    // and the gold crown.
    const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
    ServiceRef<ILevelDataPayload>()->SetCurrentLevel(newest);
    Services::Event()->Dispatch<LevelLoadedPreAttemptIncrement>();
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(std::pair(Model()->LastTrophiesReceived(), Model()->LastCrownReceived()),
              std::pair(3, std::string("gold")));
    Wait();
    EXPECT_EQ(Model()->GetComponent<StandardizedPvpEventLayer>()->CurrentState(), PROGRESS);
    EXPECT_TRUE(Model()->CanMakeProgressOnLevelWin());
    // While the player waits for the run's result, a win brings no progress, so no popup promises any.
    clock.Advance(TimeSpan::FromDays(2));
    EXPECT_FALSE(Model()->CanMakeProgressOnLevelWin());
}

TEST_F(DayAirshipsTest, LaterAttemptsMakeItANightRun) {
    // A single trophy for the second attempt is enough to change the kind of race. The first
    // attempt's 3 are the same as above.
    Fly(R"({"attempt": 1, "trophies": 3}, {"attempt": 2, "trophies": 1})");
    EXPECT_EQ(Model()->RunType(), AirshipChaseRunType::Night);
}

}
}
