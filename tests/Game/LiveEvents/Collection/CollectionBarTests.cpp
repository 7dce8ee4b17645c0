/*
 * Checks the bar of a collection event in two halves. Begin builds an event from text, starts a
 * model with it and makes a builder, whose futures Wait steps until the view data is there. The
 * fill animation is tested without a model: it gets its steps and tier infos directly and reports
 * through signals, which the test writes to a log.
 */
#include "Game/LiveEvents/Collection/CollectionV2ViewDataBuilder.h"

#include "Game/GameFixture.h"
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using RewardType = RewardHolderView::RewardType;

struct CollectionBarTest : GameTest {
    // Begins an event of two hours, with a tier of 10 pieces for each of these rewards.
    CollectionV2GemModel &Begin(const std::vector<std::string> &rewards, int32_t score = 0,
                                const std::string &variant = "Lemon") {
        // Scores count from the start of the event, so the tiers end at 10, 20, 30 and so on. A
        // reward is the inner text of an items object and may hold several entries or none.
        std::string tiers;
        for (size_t i = 0; i < rewards.size(); ++i)
            tiers += (i ? ", t" : "t") + ToText(i) + ": {atScores: {piece: " + ToText(int32_t(i + 1) * 10) +
                     "}, items: {" + rewards[i] + R"(}, data: {blockName: "Piece", variantName: ")" + variant +
                     R"(", allowScoreOverflow: true}})";
        const std::string event = R"({eventId: "e", eventUUID: "u", state: "InProgress", scores: {piece: )" +
                                  ToText(score) + R"(}, rewards: {t0: {}},
            event: {eventCategory: "Offline", timing: {duration: 7200000}, rewards: {)" +
                                  tiers + R"(}, data: {
                className: "CollectionV2GemModel", popup_title_key: "t", popup_body_key: "b", popup_sprite_key: "s",
                popup_color_key: "c", welcome_banner_char_key: "w",
                tier_chest_sprite_map: [{tier: 1, reward_container_ordinal: 2}]}}})";
        using Kelvane::GemSdk::GemUserEvent;
        model = CopyOf(*ContentLoader::Current().Load<CollectionV2GemModel>("events/collection/Collection"));
        // The text leaves the quotes off its keys, so it has to be made strict before it can be
        // parsed.
        model->Initialize(
            std::make_shared<GemUserEvent>(Kelvane::CommonSdk::FromJson<GemUserEvent>(Json::ToStrict(event))));
        // The builder takes the chest map of this model, so it is made after Initialize and anew
        // for each event. Another Begin also replaces the model, so references from the last one
        // must not be used any more.
        builder = std::make_unique<CollectionV2ViewDataBuilder>(model->ClosedChestTierMap());
        return *model;
    }
    template <typename T>
    T Wait(const std::shared_ptr<Future<T>> &future) {
        // Pictures may take some frames to load. The limit of 60 keeps the loop from running
        // forever.
        for (int frame = 0; frame < 60 && !future->HasValue(); ++frame)
            Step();
        return future->Value();
    }

    std::shared_ptr<CollectionV2GemModel> model;
    std::unique_ptr<CollectionV2ViewDataBuilder> builder;
};

TEST_F(CollectionBarTest, ABarTellsWhatItsTierPays) {
    const struct {
        std::string reward;
        RewardType type;
        std::string text;
    } cases[] = {{"Coins: 250", RewardType::Coin, "250"},
                 {"SpoonBooster: 3", RewardType::Common, "x3"},
                 {"UnlimitedLives: 30", RewardType::Timed, "30m"},
                 {"SmallChest: 1", RewardType::NoValue, ""},
                 {"Coins: 5, SpoonBooster: 1", RewardType::NoValue, ""},
                 {"", RewardType::NoValue, ""}};
    for (const auto &[reward, type, text] : cases) {
        CollectionV2GemModel &collection = Begin({reward});
        const auto bar = Wait(builder->GetFutureProgressBarViewDataCurrentTier(collection));
        EXPECT_EQ(bar.MainReward.RewardType, type) << reward;
        EXPECT_EQ(bar.MainReward.ValueText, text) << reward;
        EXPECT_TRUE(bar.TargetObjectSprite);
        EXPECT_TRUE(bar.MainReward.RewardSprite);
        EXPECT_EQ(bar.TimeLeftViewData.TimeLeftToShowWarningInSeconds, 900);
    }
}

TEST_F(CollectionBarTest, ATierOfAnyPastryHasAPictureToo) {
    CollectionV2GemModel &collection = Begin({"Coins: 5"}, 0, "AnyVariant");
    const auto bar = Wait(builder->GetFutureProgressBarViewDataCurrentTier(collection));
    EXPECT_GT(bar.TargetObjectSprite->Rect().Size().x, 1) << "the dot for what is missing";
    EXPECT_TRUE(Wait(builder->GetItemRewardIcon("Nothing"))) << "no dot";
    TakeErrors();
}

// A full bar raises its signal in each frame until it is paused. The next tier waits for the end of the pause.
TEST_F(CollectionBarTest, TiersFillOneAfterTheOther) {
    auto &fill = *SceneObject::New("Bar")->AddComponent<CollectionV2ProgressBarFillAnimation>();
    std::vector<std::string> log;
    bool isOver = false;
    fill.UpdateProgressBarValues.Add([&](int32_t current, int32_t total) {
        const std::string text = ToText(current) + "/" + ToText(total);
        // The signal comes in many frames with the same numbers, so just the changes are logged.
        if (log.empty() || log.back() != text)
            log.push_back(text);
    });
    fill.OnProgressBarFull.Add([&](const CollectionV2CollectedStuffTierInfo &tier) {
        log.push_back("full " + ToText(tier.TierIndex));
        fill.TogglePauseProgressBarFill(true);
    });
    fill.ProgressBarAnimationOver.Add([&] { isOver = true; });
    // The steps and the tier infos below belong together by their order: 7 to 10 of 10 is tier 3,
    // and 0 to 2 of 20 is tier 4.
    fill.SetUpCollectAnimationData({{nullptr, {}, 7, 10, 10}, {nullptr, {}, 0, 2, 20}});
    fill.SetCollectionTierInfos({{.TierIndex = 3}, {.TierIndex = 4}});
    fill.tweenFillBar();
    Step(120);
    // The last 10/10 is no new step. The bar reports its numbers once more after the signal, and
    // the log then ends with "full 3", so they count as a change.
    EXPECT_THAT(log, ElementsAre("7/10", "8/10", "9/10", "10/10", "full 3", "10/10"));
    EXPECT_FALSE(isOver);
    log.clear();
    fill.TogglePauseProgressBarFill(false);
    Step(120);
    EXPECT_THAT(log, ElementsAre("0/20", "1/20", "2/20"));
    EXPECT_TRUE(isOver);

    isOver = false;
    fill.tweenFillBar();
    // Cancelling also keeps the signal for the end from being raised, so whoever waits for it has
    // to be released in another way.
    fill.CancelTweenAndUnpause();
    Step(120);
    EXPECT_FALSE(isOver);
}

TEST_F(CollectionBarTest, TheMapDoesNotWaitForABarThatIsNotThere) {
    bool isOver = false;
    ContentLoader::Current().Load<ScriptableSequencedTrigger>("events/collection/lists/mapTriggers#bar")->Execute([&] {
        isOver = true;
    });
    // No frame is stepped before this check, so the callback has to run within Execute itself.
    EXPECT_TRUE(isOver);
}

}
}
