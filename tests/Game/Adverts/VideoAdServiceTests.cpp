#include "Game/Adverts/AdvertsFixture.h"
#include "Game/Adverts/MockVideoAdService.h"
#include "Game/Adverts/NullVideoAdService.h"
#include "Game/Adverts/SequentialAdsPopup.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/DailySpinner/DailySpinnerV2Manager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"

#include "Foundation/Text.h"
#include "StandIns/Phone/OwnersAge.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace Tarrowby {
namespace {

using StandIns::HouseAdverts;
using testing::ElementsAre;
using testing::IsEmpty;

class VideoAdServiceTest : public AdvertsTest {
protected:
    // Configures the placement "OOPS" with a default and no variations.
    void OpenShop(std::string_view data = "{}") {
        // A hundred views per interval keep the limit out of the way of tests that play several
        // adverts.
        Configure(Replace(R"({"placements": {"OOPS": {"active": true, "default": {"properties": {
            "viewsPerInterval": 100, "data": DATA}}}}})",
                          "DATA", data));
    }
    Button &ButtonNamed(std::string_view name) {
        return Require(SceneObject::Find(name)->GetComponent<Button>(), name);
    }
};

TEST_F(VideoAdServiceTest, AnAdvertIsWatchedPaidAndReportedOnceWhateverTheLibrarySaysTwice) {
    OpenShop();
    for (const HouseAdverts::Answer answer : {HouseAdverts::Answer::Right, HouseAdverts::Answer::Twice}) {
        // "load" is changed as well, since the service loads the next advert by itself after a
        // film.
        phone.answers["show"] = phone.answers["load"] = answer;
        PlayAt("OOPS");
        StepFor(4.5);
        EXPECT_TRUE(SceneObject::Find("HouseAdvert"));
        EXPECT_THAT(answers, IsEmpty());
        StepFor(2);
        EXPECT_FALSE(SceneObject::Find("HouseAdvert"));
        // The exchange empties the list for the second round. There, an answer or a reward given
        // twice would show as a second entry or a count of two.
        EXPECT_THAT(std::exchange(answers, {}), ElementsAre(true));
        EXPECT_EQ(std::exchange(rewards, 0), 1);
        EXPECT_EQ(adverts->TakeRewards("OOPS").size(), 1);
    }
    EXPECT_THAT(phone.shown, ElementsAre("OOPS", "OOPS"));
    EXPECT_EQ(Record().AdViews()["OOPS"].Views(), 2);
}

TEST_F(VideoAdServiceTest, WhoClosesItEarlyGetsNothingButMayWatchAnother) {
    // The setting forgives failed adverts at this placement. It is on here to show that a film
    // closed by the player isn't counted as such a failure.
    Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->grantRewardsForOOMAdWatchFail = true;
    Configure(R"({"placements": {"OOM": {"active": true, "default": {"properties": {"viewsPerInterval": 9, "data": {
        "sequence": {"enabled": true, "steps": [{"rewards": [{"key": "Coins", "quantity": 5}]}]}}}}}}})");
    PlayAt("OOM");
    StepFor(2);
    SceneObject::Find("HouseAdvert/Close")->GetComponent<Button>()->Click();
    // A closed film might still bring a reward, so the service answers "no" only when its time for
    // waiting is over.
    StepFor(MaxAdService::REWARD_LIMIT + 0.1);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(rewards, 0);
    StepFor(1);
    PlayAt("OOM");
    StepFor(6);
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_EQ(rewards, 1);
}

// A late reward is one that arrives after the game has stopped waiting for it.
TEST_F(VideoAdServiceTest, ALateRewardIsPaidAtOnceOrAtTheNextTap) {
    Configure(R"({"placements": {
        "EXS": {"active": true, "default": {"properties": {"data": {"reward": {"key": "Coins", "quantity": 5}}}}},
        "OOPS": {"active": true, "default": {"properties": {"viewsPerInterval": 1}}}}})");
    // The film ends after about 5 seconds and its reward comes at about 8. By 7.5 the service has
    // given up and said "no". At 8.5 the coins are there, but the callback isn't called a second
    // time.
    StandIns::SlowAnswers::Current().SetDelay("rewards", 3);
    const ICurrency &wallet = *Player().GetComponent<Inventory>()->GetCurrency("Coins");
    const int32_t coins = wallet.Quantity();
    PlayAt("EXS");
    StepFor(7.5);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(wallet.Quantity(), coins);
    StepFor(1);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(wallet.Quantity(), coins + 5);

    // At this placement, a late reward is kept until the player asks for the next advert: only the popup that offers
    // the advert knows what the reward is.
    PlayAt("OOPS");
    StepFor(8.5);
    adverts->SetPlacement("OOPS", true);
    // One view is the limit here and it is used up, yet the placement is open because a reward is
    // waiting. The tap is then answered at once and without a film, so the list of films stays at
    // two.
    EXPECT_TRUE(adverts->CanPlay());
    PlayAt("OOPS");
    EXPECT_THAT(answers, ElementsAre(false, false, true));
    EXPECT_EQ(rewards, 2);
    EXPECT_EQ(phone.shown.size(), 2);
    EXPECT_EQ(adverts->TakeRewards("OOPS").size(), 1);
    adverts->SetPlacement("OOPS", true);
    // With the kept reward gone, the limit of one view holds again.
    EXPECT_FALSE(adverts->CanPlay());
}

TEST_F(VideoAdServiceTest, OfTwoRewardsThatComeTogetherAtTheWheelOneSpinsItAtOnceAndTheOtherOneWithTheNextTap) {
    Configure(R"({"placements": {"EXS2": {"active": true, "default": {"properties": {"viewsPerInterval": 2}}}}})");
    const Norvex::ServiceRef<DailySpinnerV2Manager> wheel;
    const auto tap = [&] {
        return wheel->EligibleForRespin() &&
               wheel->TryRespin([&](bool success, int32_t, const auto &) { answers.push_back(success); });
    };
    // The first film ends at about 5 seconds and its reward takes 8 more, which makes 13. The
    // second film starts at 8, ends at about 13 and is paid without delay, so the two rewards
    // meet.
    for (const float delay : {8.f, 0.f}) {
        StandIns::SlowAnswers::Current().SetDelay("rewards", delay);
        EXPECT_TRUE(tap());
        StepFor(8);
    }
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_FALSE(tap()) << "each spin is repeated once";

    DailySpinnerV2Manager::Reward prize;
    wheel->Spin(true, prize);
    // A new spin makes a respin possible again, and the reward left over from the pair pays for
    // it: no third film is shown. After the next spin there is neither a reward nor a view left.
    EXPECT_TRUE(tap());
    EXPECT_THAT(answers, ElementsAre(false, true, true));
    EXPECT_EQ(phone.shown.size(), 2);
    wheel->Spin(true, prize);
    EXPECT_FALSE(tap());
}

TEST_F(VideoAdServiceTest, WhatAnEarlierVersionOwesIsPaidOnce) {
    OpenShop();
    Record().AdViews()["OOPS"].Set("owed", 2);
    // Two owed rewards answer the first two taps without a film. The third tap finds the debt
    // settled and shows one.
    for (const size_t shown : {0u, 0u, 1u}) {
        PlayAt("OOPS");
        StepFor(6);
        EXPECT_EQ(adverts->TakeRewards("OOPS").size(), 1);
        EXPECT_EQ(phone.shown.size(), shown);
    }
}

TEST_F(VideoAdServiceTest, ALateRewardIsForTheFilmAtItsPlaceWhateverRunsMeanwhile) {
    Configure(R"({"placements": {
        "EXS": {"active": true, "default": {"properties": {"data": {"reward": {"key": "Coins", "quantity": 5}}}}},
        "OOPS": {"active": true, "default": {"properties": {"viewsPerInterval": 9}}}}})");
    StandIns::SlowAnswers::Current().SetDelay("rewards", 5);
    const ICurrency &wallet = *Player().GetComponent<Inventory>()->GetCurrency("Coins");
    const int32_t coins = wallet.Quantity();
    PlayAt("EXS");
    StepFor(8);
    // The reward of the first film is due at about 10 seconds, while this second film runs from 8
    // to about 13. At 11 the coins of "EXS" must be there, and the film on the screen must have
    // neither ended nor been answered.
    PlayAt("OOPS");
    StepFor(3);
    EXPECT_TRUE(SceneObject::Find("HouseAdvert"));
    EXPECT_EQ(wallet.Quantity(), coins + 5);
    EXPECT_THAT(answers, ElementsAre(false));
}

TEST_F(VideoAdServiceTest, TwoLateRewardsThatArriveTogetherPayForAllFilmsThatWereSeenToTheirEnd) {
    Configure(R"({"placements": {"EXS": {"active": true, "default": {"properties": {"viewsPerInterval": 9, "data": {
        "reward": {"key": "Coins", "quantity": 5}}}}}}})");
    const ICurrency &wallet = *Player().GetComponent<Inventory>()->GetCurrency("Coins");
    for (const bool isClosed : {false, true}) {
        const int32_t coins = wallet.Quantity();
        StandIns::SlowAnswers::Current().SetDelay("rewards", 10);
        PlayAt("EXS");
        StepFor(2);
        if (isClosed)
            SceneObject::Find("HouseAdvert/Close")->GetComponent<Button>()->Click();
        // The second film starts at 8 seconds, ends at about 13 and has its reward at about 15.
        // That is also when the reward of a first film seen to its end arrives, after 5 + 10
        // seconds.
        StepFor(6);
        // After a closed film the library reports the second one twice. The number of reports
        // therefore can't decide the pay: only one film was seen to its end, which makes 5 coins
        // and not 10.
        phone.answers["show"] = isClosed ? HouseAdverts::Answer::Twice : HouseAdverts::Answer::Right;
        StandIns::SlowAnswers::Current().SetDelay("rewards", 2);
        PlayAt("EXS");
        StepFor(9);
        EXPECT_EQ(wallet.Quantity(), coins + (isClosed ? 5 : 10));
    }
}

TEST_F(VideoAdServiceTest, NobodyWaitsForAnAdvertThatDoesntComeAndHeReadsThat) {
    OpenShop();
    int messages = 0;
    Norvex::Services::Event()->AddEventHandler<NoVideoEvent>([&] { ++messages; });
    phone.answers["show"] = HouseAdverts::Answer::Failure;
    PlayAt("OOPS");
    StepFor(0.1);
    EXPECT_THAT(answers, ElementsAre(false));
    // The next advert loads by itself.
    StepFor(1);
    // The advert that has just been loaded gets no answer when it is shown, and its successor
    // never arrives. That leaves the third tap below without an advert.
    phone.answers["show"] = phone.answers["load"] = HouseAdverts::Answer::Missing;
    PlayAt("OOPS");
    // The service is still waiting after 9 seconds and has given up after 11.
    StepFor(9);
    EXPECT_EQ(answers.size(), 1);
    StepFor(2);
    EXPECT_THAT(answers, ElementsAre(false, false));
    EXPECT_EQ(TakeErrors().size(), 2) << "each failure is logged";

    PlayAt("OOPS");
    EXPECT_EQ(answers.size(), 3) << "without an advert the answer comes at once";
    EXPECT_EQ(messages, 3);
    EXPECT_EQ(rewards, 0);
}

TEST_F(VideoAdServiceTest, AFailureToLoadEndsNoAdvertOnTheScreenAndTakesNoneAway) {
    OpenShop();
    adverts->SetPlacement("OOPS", true);
    // The failure concerns another advert than the loaded one, so it may neither close the
    // placement nor, further down, end the running film.
    HouseAdverts::FailToLoad("another");
    EXPECT_TRUE(adverts->CanPlay());
    PlayAt("OOPS");
    StepFor(1);
    HouseAdverts::FailToLoad("another");
    EXPECT_THAT(answers, IsEmpty());
    StepFor(5);
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_EQ(rewards, 1);
}

TEST_F(VideoAdServiceTest, AnAdvertThatTheProgramsEndHasCutShortIsReportedOnce) {
    OpenShop();
    PlayAt("OOPS");
    StepFor(1);
    EXPECT_THAT(Record().AdTracking().GetAllPendingAdUnits(), testing::SizeIs(1));
    // Makes up the gap that is expected below: one second of the film and these 100 give 101.
    clock.Advance(TimeSpan::FromSeconds(100));
    GameAdsEvent abandoned;
    Norvex::Services::Event()->AddEventHandler<GameAdsEvent>([&](GameAdsEvent &event) {
        if (event.AdEvent == "AdAbandoned")
            abandoned = event;
    });
    const auto handlers = MaxAdService::Config();
    told.clear();
    // Each new service stands for a new start of the program. The first one finds the pending
    // advert and reports it; the second must find nothing, or the count would be two.
    const MaxAdService next(handlers);
    const MaxAdService overnext(handlers);
    EXPECT_EQ(std::ranges::count(told, "AdAbandoned"), 1);
    EXPECT_EQ(Convert<int64_t>(abandoned.AdValue["session_gap"]), 101);
    EXPECT_EQ(abandoned.AdPlacement, "OOPS");
}

TEST_F(VideoAdServiceTest, AdvertsInARowArePaidStepByStep) {
    Play();
    Configure(R"({"placements": {"OOM": {"active": true, "default": {"properties": {"viewsPerInterval": 9, "data": {
        "sequence": {"enabled": true, "steps": [{"rewards": [{"key": "DbPlusXMovesBooster", "quantity": 3}]},
        {"rewards": [{"key": "Coins", "quantity": 5}]}, {"rewards": [{"key": "DbPlusXMovesBooster", "quantity": 1}]}]}}}}}}})");
    PlayAt("OOM");
    StepFor(6);
    auto *popup = dynamic_cast<SequentialAdsPopup *>(Await(CanvasViewType::SEQUENTIAL_VIDEO_AD));
    ASSERT_TRUE(popup);
    // The callback is held back until the whole row is over, though the first step has been paid
    // already.
    EXPECT_THAT(answers, IsEmpty());
    const auto *handler = adverts->GetHandler<OOMPlacementHandler>("OOM");
    EXPECT_EQ(handler->GrantedRewards().size(), 1);

    // From here on each film is reported twice. If a repeated report counted, one film would pay
    // for two steps.
    phone.answers["show"] = HouseAdverts::Answer::Twice;
    for (size_t watched = 2; watched <= 3; ++watched) {
        StepFor(1);
        ButtonNamed("Watch").Click();
        StepFor(5.5);
        EXPECT_EQ(handler->GrantedRewards().size(), watched);
    }
    StepFor(1);
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_EQ(rewards, 3);
    EXPECT_EQ(Record().AdViews()["OOM"].Views(), 1) << "a row is one view";
    EXPECT_FALSE(dynamic_cast<MaxAdService &>(*adverts).IsInSequence());
}

TEST_F(VideoAdServiceTest, AFailedAdvertForMovesCanBeForgiven) {
    Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->grantRewardsForOOMAdWatchFail = true;
    Configure(R"({"placements": {"OOM": {"active": true, "default": {"properties": {"data": {
        "reward": {"key": "DbPlusXMovesBooster", "quantity": 3}}}}}}})");
    phone.answers["show"] = HouseAdverts::Answer::Failure;
    PlayAt("OOM");
    StepFor(0.1);
    // The failure comes from the library, not from the player, so the setting turns it into a
    // success with its reward. It is logged all the same.
    EXPECT_THAT(answers, ElementsAre(true));
    const auto *handler = adverts->GetHandler<OOMPlacementHandler>("OOM");
    EXPECT_TRUE(handler->RewardsGrantedOnAdWatchFail());
    EXPECT_EQ(handler->GrantedRewards().size(), 1);
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(VideoAdServiceTest, APlacementSuitsThePlayer) {
    clock.SetUtcNow(DateTime(2025, 1, 1));
    // One second short of two days, so the account's age counts as one day.
    Player().Sessions().SetInstallDate(Norvex::DateTimeUtil::GetUnixTime() - 2 * 86400 + 1);
    const auto &levels = *Player().GetComponent<ILevelProgressionManager>();
    levels.Levels()[levels.CurrentLevel()].SetAttempts(3);
    struct {
        std::string_view targeting;
        // The levels are exclusive bounds, so 19 and 21 admit level 20, but 20 on either side
        // doesn't. Ages and attempts are inclusive. A maxAge of 0 and a beforeLevel of -1 set no
        // bound: the account is one day old and still matches.
        std::string_view reason;
    } const cases[] = {{R"({"afterLevel": 19, "beforeLevel": 21, "minAge": 1, "maxAge": 1})", ""},
                       {R"({"minLevelAttempts": 3, "maxLevelAttempts": 3, "maxAge": 0, "beforeLevel": -1})", ""},
                       {R"({"afterLevel": 20})", "Level too low: need >20, current=20"},
                       {R"({"beforeLevel": 20})", "Level too high: need <20, current=20"},
                       {R"({"minAge": 2})", "Account too young: need >=2 days, current=1"},
                       {R"({"maxLevelAttempts": 2})", "Level attempts too high: need <=2, current=3"}};
    for (const auto &[targeting, reason] : cases) {
        Configure(
            Replace(R"({"placements": {"OOPS": {"active": true, "default": {"targeting": TARGET, "properties": {}}}}})",
                    "TARGET", targeting));
        adverts->SetPlacement("OOPS", true);
        EXPECT_EQ(adverts->IsUserEligible(), reason.empty()) << targeting;
        const auto info = dynamic_cast<MaxAdService &>(*adverts).GetTargetingDebugInfo("OOPS");
        EXPECT_EQ(info.DefaultMatches ? "" : info.Reasons.at("default").at(0), reason);
    }
    // Of the variations that match, the one with the highest order wins, even if the default doesn't match.
    Configure(
        R"({"placements": {"OOPS": {"active": true, "default": {"targeting": {"beforeLevel": 2}, "properties": {}},
        "variations": {"b": {"order": 2, "properties": {"timeInterval": 2}}, "a": {"order": 1, "properties": {
        "timeInterval": 1}}, "c": {"order": 3, "targeting": {"minAge": 9}, "properties": {"timeInterval": 3}}}}}})");
    adverts->SetPlacement("OOPS", true);
    const auto *handler = adverts->GetHandler<OOPSPlacementHandler>();
    ASSERT_TRUE(handler);
    // "c" has the highest order but wants an account of nine days, so "b" with order 2 wins over
    // "a".
    EXPECT_EQ(handler->Properties()->TimeInterval, 2);
    Configure(R"({"placements": {"OOPS": {"active": true, "default": {"properties": {"timeInterval": 5}}}}})");
    adverts->SetPlacement("OOPS", false);
    EXPECT_EQ(handler->Properties()->TimeInterval, 2) << "kept until a refresh";
    // The refresh gives new properties to the same handler, so the pointer from above remains
    // usable.
    adverts->SetPlacement("OOPS", true);
    EXPECT_EQ(handler->Properties()->TimeInterval, 5);
}

TEST_F(VideoAdServiceTest, AChildMeetsNoAdvert) {
    OpenShop();
    adverts->SetPlacement("OOPS", true);
    EXPECT_TRUE(adverts->CanPlay());
    // The age is shared only now, and the service made after it is the one that must heed it. The
    // second of waiting is as long as the fixture allows for loading.
    StandIns::OwnersAge::Share(9);
    const MaxAdService::Config none;
    MaxAdService forChild(none);
    StepFor(1);
    forChild.SetPlacement("OOPS", true);
    EXPECT_FALSE(forChild.CanPlay());
}

TEST_F(VideoAdServiceTest, TheOtherServicesAnswerToo) {
    NullVideoAdService none;
    none.Play([this](bool success) { answers.push_back(success); });
    EXPECT_THAT(answers, ElementsAre(false));
    OpenShop();
    adverts->SetPlacement("OOPS", true);
    // Skipping answers at once with a success and a reward, as if the film had been watched.
    adverts->SetDebugSkipAdEnabled(true);
    PlayAt("OOPS");
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_EQ(rewards, 1);
    MockVideoAdService mock({});
    mock.Play([this](bool success) { answers.push_back(success); });
    // The mock takes about a second to answer, so there is no third answer yet.
    EXPECT_EQ(answers.size(), 2);
    StepFor(1.1);
    EXPECT_THAT(answers, ElementsAre(false, true, true));
}

}
}
