/*
 * Tests how reward tracks turn progress into tiers that are earned, available and collected. The
 * first test follows one track from its asset definition through changes of configuration and
 * player state, so its steps build on each other and can't be reordered. The second builds a track
 * around a seasonal model, and the last lets a controller build the tracks of a pass from JSON.
 * The two kinds of track read GetTierFromProgress differently: the first names the tier being
 * worked towards, the other the highest one reached.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/GameFixture.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTrackProgression.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Rewards/Roots/RewardTracksConfig.h"
#include "Game/Rewards/Tracks/ProgressRewardTracks.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

using RewardTrackTest = GameTest;

TEST_F(RewardTrackTest, ALiveTrackIsItsOwnAndKeepsWhatWasCollectedInTheState) {
    const auto definition = CreateAsset<RewardTrackDefinition>();
    definition->id = "season";
    // The tiers are listed out of order, but the track sorts them, so Tracks()[0] is tier 1, which
    // needs 10.
    definition->tracks = {{2, {}, {20}}, {1, {{"Coins", 5}}, {10}}, {3, {{"Coins", 9}}, {30}}};
    // Names and data belong together by position. Nothing can't be resolved and drops out with its
    // data, so berries becomes progression 0.
    definition->trackProgressions = {"Nothing", "Tarrowby.UserStateTrackProgression"};
    definition->progressionInitializationData = {"", "berries"};
    RewardTracksConfig &config = *Services::Config()->Get<RewardTracksConfig>();
    const auto read = [&](std::string_view text) { config.FromObject(Json::Parse(text)); };
    config.PopulateRewardTracks({definition.get()});
    const ServiceRef<IRewardTracksManager> manager;
    auto track = manager->GetRewardTrack("season");
    // The result is the first tier whose need is still above the progress, so 15 gives tier 2,
    // which needs 20. At exactly 20 the inclusive form stays at 2 and the other moves on to 3.
    // Past the last need of 30 it stays at the last tier.
    for (const auto &[progress, isInclusive, tier] :
         {std::tuple(0, false, 1), {15, false, 2}, {20, false, 3}, {20, true, 2}, {35, false, 3}})
        EXPECT_EQ(track->GetTierFromProgress(progress, -1, isInclusive, 0), tier) << progress;

    Player().StateData().Set("berries", 15);
    EXPECT_EQ(track->HighestTierEarned(), 2);
    EXPECT_THAT(track->TrackTierAvailableForReward(), ElementsAre(1));
    // Tier 2 counts as earned at 15, but can't be claimed before tier 1 is collected.
    EXPECT_FALSE(track->IsClaimable(*track->Tracks()[1]));
    track->Tracks()[0]->Collect();
    track->CollectTier(0);
    EXPECT_TRUE(track->IsClaimable(*track->Tracks()[1]));
    // 15 of the 20 that tier 2 needs, counted from 0 and not from the 10 of tier 1.
    EXPECT_EQ(track->GetCurrentProgress(0), 0.75f);

    // Both entries with the id season apply to the one track, and tiers are merged by number: tier
    // 2 now needs 12, so 15 berries earn tier 3, and tier 9 comes last although it is listed
    // first. The id new has no definition behind it and makes a track without tiers.
    read(R"({"a": {"id": "season", "trackTiers": [{"tier": 9, "progress": [0, 1]}, {"tier": 2, "progress": [12]}]},
        "b": {"id": "season", "trackProgression": ["Tarrowby.UserStateTrackProgression"], "progressionData": ["berries"]},
        "c": {"id": "new"}, "d": {}})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("does not have an id")));
    track = manager->GetRewardTrack("season");
    EXPECT_EQ(track->MaxTier(), 9);
    EXPECT_TRUE(track->Tracks()[2]->IsEarned() && track->Tracks()[0]->IsCollected());
    EXPECT_FALSE(track->Tracks()[3]->IsAvailable()) << "there is no second progression";
    EXPECT_EQ(manager->GetRewardTrack("new")->GetCurrentProgress(0), 0);

    read(R"({"a": {"id": "season", "trackProgression": [], "progressionData": []}})");
    // An empty configuration undoes the earlier ones: tier 2 needs 20 again, so 15 berries earn
    // tier 2 and not 3, and the track that only the JSON defined is gone.
    read("{}");
    EXPECT_EQ(manager->GetRewardTrack("season")->HighestTierEarned(), 2);
    EXPECT_FALSE(manager->GetRewardTrack("new"));

    track = manager->GetRewardTrack("season");
    EXPECT_EQ(track->HighestTierCollected(), 1);
    Player().StateData().Set("rewardTracksData", Json::Parse(R"({"season": {"highestTierCollected": 3}})"));
    // Hands the changed state to the records. The track fetched before this then reports 3, so it
    // looks the collected tier up instead of keeping a copy.
    Player().GetComponent<RewardTracksData>()->UpdateStateDictionary(Player().StateData());
    EXPECT_EQ(track->HighestTierCollected(), 3);
}

TEST_F(RewardTrackTest, ASeasonCountsWhatWasGatheredAndNotYetGranted) {
    struct Specials : FakeEventModel, IDailySpecialsV2MainQuestModel, ISeasonalQuestItems, Target {
        Dictionary ConfigTree() const override { return nullptr; }
        Dictionary Config() const override { return {}; }
        Dictionary StateObject() const override { return {}; }
        std::vector<std::string> SubQuestIds() const override { return {}; }
        QuestModelState State() const override { return QuestModelState::InProgress; }
        float Progress() const override { return 0; }
        bool PreviouslyCompleted() const override { return false; }
        bool PreviouslyExpired() const override { return false; }
        bool IsValid() const override { return isValid; }
        const ISeasonalQuestItems *SeasonalQuestModel() const override { return this; }
        int32_t SeasonalQuestItems() const override { return 12; }
        int32_t GrantedSeasonalQuestItems() const override { return 7; }
        bool isValid = true;
    };
    const auto specials = std::make_shared<Specials>();
    ProvideModel<IQuestModelManager>(specials);
    RewardTrack track({{1, {}, {20}}}, "season", {"Tarrowby.SeasonalRewardsTrackProgression"}, {"another"});
    auto &season = dynamic_cast<SeasonalRewardsTrackProgression &>(*track.RewardTrackProgressions().at(0));
    EXPECT_EQ(track.GetCurrentProgress(0), 0);
    // The progress is 0 until a model is set. Then 12 gathered less 7 granted leaves 5 of the 20
    // needed, which is 0.25.
    season.SetModel(season.DailySpecialsModel());
    EXPECT_EQ(track.GetCurrentProgress(0), 0.25f);

    track.Tracks()[0]->progressRequirement = {0};
    EXPECT_EQ(track.GetCurrentProgress(0), 0) << "a goal of 0 is not divided by";

    specials->isValid = false;
    season.SetModel(specials.get());
    EXPECT_EQ(season.CurrentProgress(), 0);
}

TEST(ProgressRewardTracks, APassAnswersForItsTiersAndItsAirships) {
    struct Pass : IBattlePassModel, ITrackTierModel {
        int32_t ProgressToken() const override { return 120; }
        int32_t PremiumProgressToken() const override { return 0; }
        bool HasClaimedReward(int32_t track, int32_t index) const override { return track == 1 && index == 0; }
        std::string GetRewardTrackId(int32_t index) const override { return index == 0 ? "free" : "paid"; }
        bool DoesPlayerOwnAirship(const std::string &id) const override { return id != "new"; }
        bool IsAirshipRewardedInThisEvent(const std::string &id) const override { return id == "won"; }
        void AddAirShipReward(int32_t, int32_t, const std::string &id) override { airships.push_back(id); }
        std::vector<std::string> airships;
    } pass;
    const auto controller = CreateAsset<ProgressRewardTracksController>();
    // The tracks follow the order of GetRewardTrackId, free before paid, whatever the order in the
    // JSON. List entries of the wrong type are skipped: the 5 among the requirements of paid and
    // the 7 among its tiers.
    controller->Initialize(
        pass,
        Json::Parse(R"([{"premiumProgress": 1}, {"tier": 1, "progress": 100}, {"tier": 2, "progress": 250}])").AsList(),
        Json::Parse(R"({"paid": {"ProgressRequirements": ["stars", 5, "gold"], "tiers": [{}, 7, {"tier": 8}]},
        "free": {"ProgressRequirements": ["stars"], "tiers": [{}, {"tier": 1, "rewards": [{"key": "A", "data": {"id": "new"}},
            {"key": "B", "data": {"id": "old", "fallbackRewards": [{"key": "C"}]}}, {"key": "D", "data": {"id": "won"}}]},
            {"tier": 2, "rewards": [{"key": "E"}]}]}})")
            .AsDictionary(),
        "stars", "gold");
    const IRewardTrack &free = *controller->RewardTracks().at(0), &paid = *controller->RewardTracks().at(1);
    EXPECT_EQ(controller->MaxProgress(), 250);
    // A need of exactly 100 is met only when inclusive; otherwise tier 0 is still the highest one
    // reached.
    for (const auto &[progress, isInclusive, tier] :
         {std::tuple(0, false, 0), {100, false, 0}, {100, true, 1}, {120, false, 1}})
        EXPECT_EQ(free.GetTierFromProgress(progress, -1, isInclusive, 0), tier) << progress;
    EXPECT_THAT(free.TrackTierAvailableForReward(), ElementsAre(1));
    const auto is = [](const char *key) { return testing::Field(&RewardModel::Key, key); };
    // An airship that the player lacks is kept, and so is one won in this event. The airship old
    // is owned and wasn't won here, so its fallback C takes its place and it isn't reported to the
    // pass.
    EXPECT_THAT(free.Tracks()[1]->rewards, ElementsAre(is("A"), is("C"), is("D")));
    EXPECT_THAT(pass.airships, ElementsAre("new", "won"));

    // The first paid tier asks for 1 gold and the pass has 0, so it isn't available although it
    // was claimed. Tier 8 lies past the scale and takes the needs of the last entry: 250 stars
    // and, with no premiumProgress there, 0 gold.
    const ITrackTier &first = *paid.Tracks().at(0), &offScale = *paid.Tracks().at(1);
    EXPECT_TRUE(first.IsEarned() && !first.IsAvailable() && first.IsCollected());
    EXPECT_TRUE(offScale.IsEarned() && offScale.IsAvailable() && !offScale.IsCollected());
    EXPECT_THAT(offScale.progressRequirement, ElementsAre(250, 0));
}

}
}
