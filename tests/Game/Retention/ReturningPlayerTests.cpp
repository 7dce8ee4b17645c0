/*
 * Tests when the gifts for a returning player start, what each grant holds and when the next one
 * is due, for a newer and an older model. A test usually hears the server time, makes an
 * achievement from JSON and waits a second, as no gift is ready at the very start. Achievements
 * made under the same name share their saved progress, which the tests of cooldowns rely on; other
 * names begin afresh. StayAway counts back from the present, so it has to follow any long wait.
 */
#include "Game/GameFixture.h"

#include "Game/Achievements/MakeAchievement.h"
#include "Game/Player/KilledGame.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/Retention/LapsedPlayerV2AchievementModel.h"
#include "Game/Retention/LapsedUserAchievementModel.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/Strategies/CurrencyRewards.h"
#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Utilities/TimeFormat.h"
#include "GameServices/Client.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/servertime/ServerTime.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
constexpr int64_t day = 86400;

// Tests the gifts for a player who comes back after a long time and is online.
struct ReturningPlayerTest : GameTest, IConnectionService {
    ReturningPlayerTest() {
        // The container gets a pointer whose deleter does nothing, because the test framework owns
        // this object and would otherwise see it deleted twice.
        Services::Container().BindInstance<IConnectionService>(
            std::shared_ptr<IConnectionService>(this, [](IConnectionService *) {}));
        Player().SetUnlockedLevel(50);
        StayAway(14);
        // Keeps the grants in order, each with its source, so that a test can tell which gift paid
        // and not only how much.
        Services::Event()->AddEventHandler<RewardGrantedEvent>([this](RewardGrantedEvent &event) {
            granted.push_back(Format("{0} from {1}", event.Reward->Key, *event.Source->Id()));
        });
    }
    bool Connected() const override { return true; }
    void Ping(StatusCallback) override {}

    static int64_t Now() { return TimeFormat::NowCached(); }
    void Wait(int64_t seconds) {
        clock.Advance(TimeSpan::FromSeconds(double(seconds)));
        // Without this, Now() would go on returning the time cached before the wait.
        TimeFormat::ClearNow();
    }
    // Sets how long the player was away before this start of the game.
    void StayAway(int32_t days, int32_t starts = 5) {
        // Two starts are enough for an event and one is not, so the default of 5 keeps this
        // condition out of the way of the other tests.
        Sessions &sessions = Player().Sessions();
        sessions.SetSessionCount(starts);
        sessions.SetLastStartAt(Now() - days * day);
        sessions.SetCurrentStartAt(Now());
    }
    void HearServerTime() {
        // The message carries the test clock's own time, so server and device agree. Events stay
        // inactive until such a message has come.
        dynamic_cast<gs::oob::OOBSource &>(Services::Client()->ServerTime())
            .OobProcessResponse(Dictionary{{"ts", Clock::Current().UnixMilliseconds()}});
    }

    std::vector<std::string> granted;
};

using Gifts = LapsedPlayerV2AchievementModel;
using OlderGifts = LapsedUserAchievementModel;

// Returns the configuration of this many gifts: one coin, two coins, and so on.
std::string GiftsOf(int32_t count) {
    std::string gifts;
    for (int32_t number = 1; number <= count; ++number)
        gifts += Format(R"({0}{{"giftBox": "giftbox_gold", "rewards": [{{"key": "Coins", "quantity": {1}}}]}})",
                        number > 1 ? ", " : "", number);
    // Returns a member without braces around it, so that callers can put further settings beside
    // it. Doubled braces stand for single ones in the result.
    return Format(R"("rewardTracks": [{{"gifts": [{0}]}}])", gifts);
}

TEST_F(ReturningPlayerTest, AnEventStartsForWhoWasAwayLongEnoughOnceTheTimeIsKnown) {
    // Made before the time is known, to show that the same object becomes active later and needn't
    // be made again.
    const Owned<Gifts> early = MakeAchievement<Gifts>("{" + GiftsOf(1) + "}", "early");
    EXPECT_FALSE(early->IsActive());
    HearServerTime();
    EXPECT_TRUE(early->IsActive());

    // Each row after the first changes one condition: 13 days are too few, and so is one start. A
    // turnoff at this very second still lets the newer gifts start but not the older ones; a
    // second earlier stops both.
    const struct {
        std::string more;
        int32_t level, daysAway, starts;
        bool newer, older;
    } cases[] = {{"", 50, 14, 2, true, true},
                 {"", 50, 13, 2, false, false},
                 {"", 49, 14, 2, false, false},
                 {"", 50, 14, 1, false, false},
                 {Format(R"("turnoffTimestampSeconds": {0},)", Now()), 50, 14, 2, true, false},
                 {Format(R"("turnoffTimestampSeconds": {0},)", Now() - 1), 50, 14, 2, false, false},
                 {Format(R"("turnoffTimestampSeconds": {0},)", Now() + 7 * day), 50, 14, 2, true, true}};
    for (const auto &[more, level, daysAway, starts, newer, older] : cases) {
        const std::string name = Format("{0} {1} {2} {3}", more, level, daysAway, starts);
        StayAway(daysAway, starts);
        // The player stays at level 50 and the required level moves instead: a row with 49 asks
        // for level 51, which the player hasn't reached.
        const std::string data = Format(R"({{{0} "unlockLevel": {1}, {2}}})", more, 100 - level, GiftsOf(3));
        EXPECT_EQ(MakeAchievement<Gifts>(data, name)->IsActive(), newer) << name;
        EXPECT_EQ(MakeAchievement<OlderGifts>(data, "older" + name)->IsActive(), older) << name;
    }
    TakeErrors();
}

TEST_F(ReturningPlayerTest, FiveGiftsInSevenDays) {
    HearServerTime();
    const Owned<Gifts> gifts = MakeAchievement<Gifts>("{" + GiftsOf(5) + "}");
    const int64_t start = Now();
    // Asks for the grant as well, since it has to refuse by itself and not rely on callers to
    // check first.
    EXPECT_FALSE(gifts->ReadyForReward() || gifts->TryGrantReward(nullptr));
    Wait(1);
    ASSERT_TRUE(gifts->ReadyForReward());
    EXPECT_EQ(gifts->MaxGiftsLeft(), 5);
    ASSERT_TRUE(gifts->TryGrantReward(nullptr));
    EXPECT_FALSE(gifts->TryGrantReward(nullptr));
    EXPECT_EQ(gifts->TimeUntilNextGiftSeconds(), day);
    Wait(day - 1);
    EXPECT_FALSE(gifts->ReadyForReward());
    Wait(1);
    EXPECT_EQ(Now(), start + day + 1);
    EXPECT_TRUE(gifts->ReadyForReward());

    // Goes to six and a half days after the start. The next gift would be due a day after this
    // one, past the seven days, so the second of five gifts is already the last.
    Wait(start + 6 * day + day / 2 - Now());
    const auto last = gifts->TryGrantReward(nullptr);
    ASSERT_TRUE(last);
    EXPECT_TRUE(gifts->LastGiftGranted());
    EXPECT_EQ(gifts->MaxGiftsLeft(), 0);
    EXPECT_EQ(last->rewardSetData->rewardsScreenSubtitleTextKey, "lapsedv2_rewardtext_finalreward");
    EXPECT_FALSE(gifts->IsActive());
    EXPECT_THAT(granted, ElementsAre("Coins from Lapsed_Player_V2_preMultiConfig_1",
                                     "Coins from Lapsed_Player_V2_preMultiConfig_2"));
    // Made under the same name, so it finds the saved start of the event above.
    EXPECT_FALSE(MakeAchievement<Gifts>("{" + GiftsOf(5) + "}")->IsActive()) << "It has to cool down";
}

TEST_F(ReturningPlayerTest, TheFirstSequenceThatFitsHasATrackForWhatThePlayerHasPaid) {
    HearServerTime();
    // The entries 5 and 7 are no objects and are reported. The entry with only lapsedDaysRequired
    // is passed over, although 40 days would satisfy it.
    const std::string data = Format(
        R"({{"sequences": [5, {{"lapsedDaysRequired": 1}}, {{"id": "long", "lapsedDaysRequired": 30, {0}}},
            {{"id": "short", "rewardTracks": [7, {{"maxLifetimeDollarsSpent": 0, "gifts": [1]}}, {{"gifts": [1, 2]}}]}}]}})",
        GiftsOf(4));
    StayAway(40);
    // Each round builds on the one before: forcing the end of "long" makes "short" the first that
    // fits, and after that both are cooling down.
    for (const auto &[sequence, count, isActive] :
         {std::tuple("long", 4, true), std::tuple("short", 1, true), std::tuple("short", 1, false)}) {
        const Owned<Gifts> gifts = MakeAchievement<Gifts>(data);
        EXPECT_EQ(gifts->SequenceId(), sequence);
        EXPECT_EQ(gifts->NumRewards(), count);
        EXPECT_EQ(gifts->IsActive(), isActive) << "Both are cooling down";
        EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Invalid sequence config"),
                                              testing::HasSubstr("Invalid reward track")));
        gifts->DebugForceEnd();
    }
    // Twenty days are too few for "long", which wants 30, so "short" is chosen without any
    // cooldown. The name "payer" gives it progress of its own.
    StayAway(20);
    Player().GetComponent<Stats>()->Purchase().SetLifetimeDollarsSpent(0.5f);
    const Owned<Gifts> payer = MakeAchievement<Gifts>(data, "payer");
    // Half a dollar counts as 1. Cut down to 0, it would put the payer on the track for those who
    // have spent nothing, with one gift instead of two.
    EXPECT_EQ(payer->LifetimeDollarsSpentAtEventStart(), 1);
    EXPECT_EQ(payer->SequenceId(), "short");
    EXPECT_EQ(payer->NumRewards(), 2);
    Wait(1);
    TakeErrors();
    // The gift is the number 1 and not an object, so the grant comes without a reward set. Callers
    // have to check rewardSetData before they use it.
    const auto grant = payer->TryGrantReward(nullptr);
    ASSERT_TRUE(grant);
    EXPECT_FALSE(grant->rewardSetData);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Gift at index 0 is not an object. No rewards")));
    // The cooldown of 30 days runs from the start of the event, one second ago, and not from the
    // grant.
    EXPECT_EQ(payer->TimeUntilNextSequenceEligibleSeconds(), 30 * day - 1);
    Player().StateData().Set("unlockedLevel", 49);
    EXPECT_EQ(payer->TimeUntilNextSequenceEligibleSeconds(), 0) << "The gifts begin later on";
}

TEST_F(ReturningPlayerTest, WithoutATimerGiftsWaitUntilThePlayerStaysAwayAgain) {
    HearServerTime();
    const std::string data = R"({"useEventTimer": false, "eventCooldownDays": 20, )" + GiftsOf(3) + "}";
    // Without a timer the time left is the largest int32_t, not zero or a negative number.
    EXPECT_EQ(MakeAchievement<Gifts>(data)->EventTimeLeftSeconds(), 2147483647);
    Wait(15 * day);
    HearServerTime();
    // After 14 days away the first event still goes on, as a new one couldn't start within the
    // cooldown of 20 days. After 15 days away it has ended, and the cooldown bars the next until
    // day 20.
    StayAway(14);
    EXPECT_TRUE(MakeAchievement<Gifts>(data)->IsActive());
    StayAway(15);
    EXPECT_FALSE(MakeAchievement<Gifts>(data)->IsActive());
    Wait(5 * day);
    HearServerTime();
    EXPECT_TRUE(MakeAchievement<Gifts>(data)->IsActive());
}

TEST_F(ReturningPlayerTest, AGiftComesInItsBoxWithWhatIsStillToCome) {
    HearServerTime();
    const Owned<Gifts> gifts = MakeAchievement<Gifts>("{" + GiftsOf(3) + "}");
    Wait(1);
    const auto boxes = ContentLoader::Current().Load<RewardContainerProvider>("retention/GiftBoxes");
    const auto grant = gifts->TryGrantReward(boxes.Get());
    ASSERT_TRUE(grant);
    const auto &data = dynamic_cast<ContainerTrackerRewardSetData &>(*grant->rewardSetData);
    // The set shows the boxes of all three gifts, not just the one granted now, and the subtitle's
    // argument is the 2 still to come.
    EXPECT_EQ(data.RewardContainerData().size(), 3u);
    EXPECT_EQ(data.containerClosedSprite.Get(),
              boxes->GetContainerClosedSprite(RewardContainerProvider::ContainerTier::Gold));
    EXPECT_EQ(data.rewardsScreenSubtitleTextKey, "lapsedv2_rewardtext_reward");
    EXPECT_EQ(Json::Stringify(data.RewardsScreenSubtitleArgs.at(0)), "2");

    RewardSetData other;
    // A single gift is also the last one, but gets its own text; the third of three gets the text
    // for the final gift.
    Gifts::SetSubtitleData(other, 0, 1, 0);
    EXPECT_EQ(other.containerScreenSubtitleTextKey, "lapsedv2_rewardtext_singlereward");
    Gifts::SetSubtitleData(other, 2, 3, 0);
    EXPECT_EQ(other.containerScreenSubtitleTextKey, "lapsedv2_rewardtext_finalreward");
}

TEST_F(ReturningPlayerTest, HardLevelsGiveMoreMovesForAWhile) {
    HearServerTime();
    const std::string data = Format(
        R"({{"numGifts": 3, "difficultyAdjustments": [
            {{"maxEventTimeDays": 2, "adjustments": [{{"difficulty": 1, "bonusMovesPercent": 10}}, 8]}}, 9,
            {{"maxEventTimeDays": 5, "adjustments": [{{"difficulty": 2, "bonusMovesPercent": 20}}]}}], {0}}})",
        GiftsOf(3));
    const Owned<Gifts> newer = MakeAchievement<Gifts>(data);
    const Owned<OlderGifts> older = MakeAchievement<OlderGifts>(data, "older");
    TakeErrors();
    using Moves = std::optional<int32_t>;
    // The bonus is a percentage of the level's moves, rounded up: 10% of 23 is 2.3 and gives 3,
    // 20% is 4.6 and gives 5.
    EXPECT_EQ(newer->TryGetBonusMoves(1, 23), Moves(3));
    EXPECT_EQ(older->TryGetBonusMoves(1, 23), Moves(3));
    // The newer gifts look through all periods that haven't ended for one with this difficulty, so
    // the second period already counts on the first day.
    EXPECT_EQ(newer->TryGetBonusMoves(2, 23), Moves(5));
    EXPECT_EQ(older->TryGetBonusMoves(2, 23), Moves()) << "Only the first period counts";
    // A period ends exactly at its limit. From then on the older gifts use the second period,
    // which has nothing for difficulty 1.
    Wait(2 * day);
    EXPECT_EQ(newer->TryGetBonusMoves(1, 23), Moves());
    EXPECT_EQ(older->TryGetBonusMoves(1, 23), Moves());
    EXPECT_EQ(older->TryGetBonusMoves(2, 23), Moves(5));
    Wait(3 * day);
    EXPECT_EQ(newer->TryGetBonusMoves(2, 23), Moves());
}

TEST_F(ReturningPlayerTest, TheOlderGiftsAreTheTiersOfATrack) {
    HearServerTime();
    // Spending 11 rules out the track limited to 10, so the track without a limit is used. It has
    // three tiers for the four gifts configured, which is reported when the achievement is made.
    Player().GetComponent<Stats>()->Purchase().SetLifetimeDollarsSpent(11);
    const Owned<OlderGifts> gifts = MakeAchievement<OlderGifts>(
        R"({"numGifts": 4, "rewardTracks": [{"rewardTrackId": "LapsedUserRewardTrack2"}, 5,
            {"maxLifetimeDollarsSpent": 10, "rewardTrackId": "unknown"}]})");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("will not properly give rewards after gift 3")));
    Wait(1);
    // This isn't bounded by the number of gifts, of which there are four.
    EXPECT_EQ(gifts->MaxClaimsLeft(), 6);
    for (int count = 0; count < 4; ++count) {
        EXPECT_FALSE(gifts->RewardEarnedToday());
        gifts->GrantReward();
        Wait(day + 30);
        // An overdue gift gives a negative time, here 30 seconds past the day, and isn't cut off
        // at zero.
        EXPECT_EQ(gifts->TimeUntilNextGift(), -30);
    }
    // The fourth grant finds no tier and pays nothing, but still counts as a claim, so the event
    // ends and the source remains that of the third gift.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Index 3 too high on GrantReward()")));
    EXPECT_FALSE(gifts->IsActive());
    EXPECT_EQ(*gifts->RewardSource()->Id(), "Lapsed_User_System_Gift_3");
    EXPECT_THAT(granted, testing::Contains(testing::HasSubstr("from Lapsed_User_System_Gift_3")));
    // The first call uses up the answer, so the popup is asked for just once.
    EXPECT_TRUE(gifts->ShouldShowTimeInvalidPopup());
    EXPECT_FALSE(gifts->ShouldShowTimeInvalidPopup());

    // The loop above took 4 days and 121 seconds from the start. Another 80 days make about 84,
    // too few for a new event; 6 more pass the ninety.
    for (const int64_t days : {80, 6}) {
        Wait(days * day);
        HearServerTime();
        StayAway(30);
        EXPECT_EQ(MakeAchievement<OlderGifts>("{}")->IsActive(), days == 6) << "Ninety days from start to start";
    }
}

// Tests OlderGifts without the rest of the game. The first of three gifts holds five coins.
struct OlderGiftTest : KilledGameTest, IRewardTracksManager {
    // Returns the same track for any id, so the test needs no reward content.
    std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view) const override {
        const auto track = std::make_shared<RewardTrack>();
        track->FromObject(Json::Parse(R"({"trackTiers": [{"tier": 1, "rewards": [{"key": "Purse", "quantity": 5}]},
                                                         {"tier": 2}, {"tier": 3}]})"));
        return track;
    }
    Owned<OlderGifts> Gifts() {
        // Binds before making the achievement, so that each start of the game in the test gets its
        // track from here.
        Services::Container().BindInstance<IRewardTracksManager>(
            std::shared_ptr<IRewardTracksManager>(this, [](IRewardTracksManager *) {}));
        return MakeAchievement<OlderGifts>(R"({"numGifts": 3})");
    }
};

TEST_F(OlderGiftTest, ComesOnceThoughTheGameIsKilled) {
    // Starts the event without an absence and lets it pass its first seconds, in which no gift is
    // ready yet. Achievements made later by Gifts() continue this event.
    Gifts()->ForceStart();
    StepSeconds(2);
    ExpectOnePayment(5, [&] {
        TestRewards().Add<CoinsReward>("Purse");
        const Owned<OlderGifts> gifts = Gifts();
        // After a restart this tells whether the gift was already taken. Without the check, a
        // second run could claim again and the purse would hold more than 5.
        if (!gifts->RewardEarnedToday())
            gifts->GrantReward();
    });
}

}
}
