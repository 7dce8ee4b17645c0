/*
 * Checks when a placement may show an advert and what the player has from it afterwards. The first
 * tests build a bare handler through Handler and set the clock and the records of views by hand,
 * which isolates the shared rules. The others go through the advert service with placements that
 * have conditions and rewards of their own, and follow a reward from the film to the wallet, the
 * level or a badge.
 */
#include "Game/Adverts/AdvertsFixture.h"
#include "Game/Adverts/PostLevelVideoAdRewardBadge.h"
#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"

#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Wallet/WendalInventory.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;

class PlacementHandlerTest : public AdvertsTest {
protected:
    // Returns a placement with only the rules that all placements share.
    OOPSPlacementHandler &Handler(std::string_view properties, VideoAdsConfigV2::GlobalLimit limit = {0, 100}) {
        // Each call puts a new handler into the field, so a test should use only the reference
        // from its latest call. "shop" is the key of the placement's own views, "reward" that of
        // the views which count for the global limit.
        handler = CreateAsset<OOPSPlacementHandler>();
        Instance::Of(*handler).Set("Placement", Value("shop"));
        Instance::Of(*handler).Set("VideoType", Value("reward"));
        VideoAdsConfigV2::Properties read;
        read.FromObject(Json::Parse(properties));
        handler->Initialize(read, &limit);
        return *handler;
    }

    Owned<OOPSPlacementHandler> handler;
};

TEST_F(PlacementHandlerTest, AnIntervalBeginsAnewWithEveryAdvert) {
    const auto &views = Record().AdViews();
    views.RecordAdView("shop", 1000, 1);
    views.RecordAdView("shop", 1500, 1);
    auto &shop = Handler(R"({"timeInterval": 600, "viewsPerInterval": 2})");
    // The interval runs from the latest advert, not from the first: 1500 + 600 = 2100, so one
    // second earlier is too soon. Counted from 1000, it would have been over at 1600.
    SetTime(2099);
    EXPECT_FALSE(shop.CanPlay());
    SetTime(2100);
    EXPECT_TRUE(shop.CanPlay());
    // CanPlay itself clears the count once the interval is over, so asking changes the record.
    EXPECT_EQ(views["shop"].Views(), 0);

    views.RecordAdView("shop", 2100, 1);
    EXPECT_FALSE(Handler("{}").CanPlay()) << "without an interval there is one advert";
}

TEST_F(PlacementHandlerTest, EachRuleCanSayNo) {
    SetTime(10000);
    Record().GlobalAdViews().RecordAdView("reward", 9500, 3);
    struct {
        std::string_view properties;
        VideoAdsConfigV2::GlobalLimit limit;
        bool canPlay;
    } const cases[] = {{"{}", {0, 1}, true},
                       {R"({"active": false})", {0, 1}, false},
                       {R"({"viewsPerInterval": -1})", {0, 1}, false},
                       {"{}", {0, -1}, false},
                       {"{}", {600, 4}, true},
                       {"{}", {600, 3}, false},
                       {R"({"probability": 0})", {0, 1}, false},
                       {R"({"probability": 1})", {0, 1}, true}};
    // The adverts were watched 500 seconds ago, so only an interval of 600 seconds counts them.
    for (const auto &[properties, limit, canPlay] : cases) {
        // CanPlay may write to a record of views, so every case starts from the same one.
        Record().GlobalAdViews()["reward"].SetViews(3);
        Record().GlobalAdViews()["reward"].SetTimestamp(9500);
        EXPECT_EQ(Handler(properties, limit).CanPlay(), canPlay) << properties << limit.ViewsPerInterval;
    }

    auto &off = Handler(R"({"active": false})");
    AbstractVideoAdPropertyHandler::ForceAdPlacement()["shop"] = true;
    EXPECT_TRUE(off.CanPlay());
    // The table is shared by all handlers, and the next one is for "shop" too. With the entry left
    // in place, it could play on the first session of the day as well.
    AbstractVideoAdPropertyHandler::ForceAdPlacement().clear();

    auto &first = Handler(R"({"allowOnFirstSessionOfTheDay": 0})");
    Player().Sessions().SetLastStartAt(0);
    // 86399 is the last second of the day that began at 0, so this session is the second of its
    // day. One second later a new day begins, and with it a first session.
    Player().Sessions().SetCurrentStartAt(86399);
    EXPECT_TRUE(first.CanPlay());
    Player().Sessions().SetCurrentStartAt(86400);
    EXPECT_FALSE(first.CanPlay());
}

TEST_F(PlacementHandlerTest, APlayerWithoutHeartsGetsOne) {
    const auto canPlay = [&] {
        adverts->SetPlacement("OOL", true);
        return adverts->CanPlay();
    };
    Hearts &hearts = Player().GetComponent<WendalInventory>()->hearts;
    EXPECT_FALSE(canPlay());
    hearts.Consume(hearts.Quantity());
    EXPECT_TRUE(canPlay());
    PlayAt("OOL");
    StepFor(6);
    EXPECT_THAT(answers, ElementsAre(true));
    EXPECT_EQ(hearts.Quantity(), 1);
    EXPECT_EQ(adverts->GetHandler<OOLPlacementHandler>("OOL")->GrantedRewards().size(), 1);
    EXPECT_FALSE(canPlay()) << "he has it already";
}

TEST_F(PlacementHandlerTest, WhoHasFailedGetsABoosterThatTheLevelAllows) {
    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    const auto canPlay = [&] {
        adverts->SetPlacement("EAB", true);
        return adverts->CanPlay();
    };
    EXPECT_FALSE(canPlay());
    const auto &levels = *Player().GetComponent<ILevelProgressionManager>();
    // Two failures are what opens this placement: nothing else changes between the two questions.
    levels.Levels()[levels.CurrentLevel()].SetFailedAttemptsToWin(2);
    EXPECT_TRUE(canPlay());
    const IBooster &bombs = *Player().GetComponent<Inventory>()->Boosters()["BombBreakerBooster"];
    const int32_t before = bombs.Quantity();
    PlayAt("EAB");
    StepFor(6);
    const IPlacementHandler &handler = *adverts->GetHandler("EAB");
    ASSERT_EQ(handler.EarnedRewards().size(), 1);
    EXPECT_EQ(handler.EarnedRewards()[0].Key, "BombBreakerBooster");
    adverts->SetPlacement("EAB", true);
    EXPECT_EQ(handler.EarnedRewards().size(), 1) << "the player may open the card again before he plays";

    // Beginning the flow uses up the earned booster. The inventory ends with the quantity it had
    // before the video.
    PreGameInventoryBoosterUIFlow(nullptr).Begin({});
    EXPECT_TRUE(handler.EarnedRewards().empty()) << "the level has taken it";
    EXPECT_EQ(bombs.Quantity(), before);
}

TEST_F(PlacementHandlerTest, AWinPaysForAVideoAndTellsTheCardOfIt) {
    Configure(R"({"placements": {"WIN": {"active": true, "default": {"properties": {"data": {"rewards": [
        {"key": "Coins", "quantity": 15}, {"key": "CoinPool", "quantity": 1}]}}}}}})");
    adverts->SetPlacement("WIN", true);
    EXPECT_FALSE(adverts->CanPlay());
    Norvex::Services::Event()->Dispatch<MatchGame::LevelWinEvent>();
    EXPECT_TRUE(adverts->CanPlay());
    const int32_t coins = Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity();
    // CoinPool has already become a certain number of coins here. The amount is read before the
    // film, so that the sum below can prove that the player gets just what he was shown.
    const auto shown = adverts->GetHandler<WINPlacementHandler>()->RewardModels();
    ASSERT_EQ(shown.size(), 2);
    EXPECT_EQ(shown[1].Key, "Coins") << "a table is drawn from before the video";
    adverts->Play({});
    StepFor(6);
    EXPECT_EQ(Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(), coins + 15 + shown[1].Quantity);
    const auto timebox = Norvex::ServiceRef<Norvex::ITimeboxService>()->GetEvent(WINPlacementHandler::TIMEBOX);
    EXPECT_TRUE(timebox->IsActive());
    EXPECT_EQ(timebox->Data()["rewards"].AsList().Count(), 2);

    // Each of the two rewards has a badge that counts up to its amount. GenerateBadges returns only the first badge,
    // which creates the other.
    SceneObject &row = *SceneObject::New("Row");
    const Ref<EventProgressBadgeManager> badges =
        ContentLoader::Current().Load<EventProgressBadgeManager>("cards/ProgressBadges");
    EXPECT_FALSE(badges->HasBadgesToShow(ProgressBadgeContext::QUIT_LEVEL));
    ASSERT_TRUE(badges->HasBadgesToShow(ProgressBadgeContext::ACHIEVEMENTS));
    const auto made = badges->GenerateBadges(*row.GetTransform(), ProgressBadgeContext::ACHIEVEMENTS);
    ASSERT_EQ(made.size(), 1);
    auto &badge = dynamic_cast<PostLevelVideoAdRewardBadge &>(*made[0]);
    // Making the badges uses up the occasion: the same context has nothing more to show.
    EXPECT_FALSE(badges->HasBadgesToShow(ProgressBadgeContext::ACHIEVEMENTS));
    StepFor(0.2);
    EXPECT_FALSE(badge.HasFinishedAnimating());
    StepFor(2);
    EXPECT_TRUE(badge.HasFinishedAnimating());
    std::vector<std::string> amounts;
    for (const Label *label : row.GetComponentsInChildren<Label>())
        amounts.push_back(label->Text());
    EXPECT_THAT(amounts, ElementsAre("15", ToText(shown[1].Quantity)));
    // Removing the first badge must take the second one along, or the row would keep a child that
    // nobody holds.
    Destroy(badge.Host());
    Step(2);
    EXPECT_EQ(row.GetTransform()->ChildCount(), 0);
}

}
}
