/*
 * Builds single parts of event popups from JSON and checks what they show: reward rows, tracker
 * tiers, countdowns, changing texts and flying coins. Each test makes its piece with Make, drives
 * it through its public methods or by letting time pass, and then looks at which objects are on
 * and which texts and pictures they have. Names in the JSON such as "Rewards/Box/Chest" are paths
 * below the piece, and "." is the piece itself.
 */
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/UI/PieceFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/EventKit/Popups/CoinParticleRewardCollect.h"
#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/EventKit/Popups/RewardTrackerItemScrollObject.h"
#include "Game/EventKit/Popups/SimpleRewardHolderViewsContainer.h"
#include "Game/EventKit/Popups/TimeLeftView.h"

#include "Foundation/Text.h"
#include "Foundation/Time.h"

namespace Tarrowby {
namespace {

// Writes keys in capitals, so a text that went through translation can be told from a raw key:
// "over" is shown as "OVER".
struct CapitalTexts final : KeysAsTexts {
    std::string Translate(std::string_view key) override { return ToUpper(key); }
};

struct EventPopupPartsTest : Norvex::PieceTest {
    EventPopupPartsTest() {
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::AssetService>());
        Norvex::Services::Container().BindInstance<Norvex::ITranslationService>(std::make_shared<CapitalTexts>());
    }
};

TEST_F(EventPopupPartsTest, ARowWithoutRoomOffersATooltip) {
    Norvex::TestRewards rewards;
    Norvex::RewardModels five;
    for (const char *key : {"A", "B", "C", "D", "E"}) {
        rewards.Add(key, "pictures/ui/coin");
        five.emplace_back(key, 1);
    }
    // The row has three views. Two rewards fit and use the first two. Five don't fit: with a
    // tooltip target the views are hidden and the box takes their place, and without one the first
    // three rewards are shown and the rest are left out.
    for (const bool hasTooltip : {true, false}) {
        auto &row = Make<SimpleRewardHolderViewsContainer>(
            Format(
                R"({{"components": {{"SimpleRewardHolderViewsContainer": {{"rewardHolderViews": ["1", "2", "3"] {0} }} }},
            "children": [{{"name": "1", "template": "#view"}}, {{"name": "2", "template": "#view"}},
                {{"name": "3", "template": "#view"}}, {{"name": "Box", "components": {{"RectTransform": {{}} }} }}]}})",
                hasTooltip ? R"(, "rewardToolTipTarget": "Box")" : ""),
            R"("#view": {"type": "Template", "object": {"components": {"Image": {}, "RewardHolderView": {"rewardImage": "."}}}})");
        // The tooltip gets all five rewards, not just those without a view. Without a target the
        // click isn't passed on, and this stays 0.
        size_t listed = 0;
        row.OnToolTipClick.Add([&](const Norvex::RewardModels &all, RectTransform *) { listed = all.size(); });
        const auto shown = [&] {
            return std::string(IsOn("1") ? "1" : "") + (IsOn("2") ? "2" : "") + (IsOn("3") ? "3" : "") +
                   (hasTooltip && IsOn("Box") ? " box" : "");
        };
        row.DisplayRewards({five[0], five[1]}, 0);
        EXPECT_EQ(shown(), "12");
        row.DisplayRewards(five, 0);
        EXPECT_EQ(shown(), hasTooltip ? " box" : "123");
        row.OnToolTipButtonClicked();
        EXPECT_EQ(listed, hasTooltip ? 5 : 0);
    }
}

TEST_F(EventPopupPartsTest, AnEarnedTierHasNoButtonForItsRewards) {
    auto &row = Make<RewardTrackerItemScrollObject>(R"({"components": {"RewardTrackerItemScrollObject": {
            "look": {"pipImage": "Pip", "numberText": "Number", "earnedTextMaterial": "fonts/Outlined",
                     "unearnedTextMaterial": "fonts/Outlined"},
            "topBar": "Up", "bottomBar": "Down", "giftBox": "Rewards/Box/Chest", "rewardViews": "Rewards"}},
        "children": [{"name": "Up"}, {"name": "Down"}, {"name": "Pip", "components": {"Image": {}}},
            {"name": "Number", "components": {"Label": {}}},
            {"name": "Rewards", "components": {"SimpleRewardHolderViewsContainer": {"rewardToolTipTarget": "Box"}},
             "children": [{"name": "Box", "components": {"Image": {}},
                           "children": [{"name": "Chest", "components": {"Image": {}}}]}]}]})");
    // The earned state comes first, so the second round also shows that a row that is used again
    // gets its box back.
    for (const auto state : {RewardTrackerItemState::Earned, RewardTrackerItemState::Current}) {
        row.Reset();
        row.SetState(state);
        EXPECT_EQ(IsOn("Rewards/Box"), state != RewardTrackerItemState::Earned);
    }
}

TEST_F(EventPopupPartsTest, ACountdownWarnsOnlyBeforeTheEnd) {
    ServersTime::Hear(DateTime::UtcNow());
    // The provider tells the time left in milliseconds, while the cases below are in seconds.
    struct Clock final : ITimeLeftProvider {
        int64_t TimeLeft() const override { return seconds * 1000; }
        int64_t seconds = 0;
    };
    auto &view = Make<TimeLeftView>(R"({"components": {"Label": {}, "Image": {}, "TimeLeftView": {"textUi": ".",
        "backgroundImage": ".", "normalBackground": "pictures/ui/heart", "warningBackground": "pictures/ui/coin",
        "eventEndedTextKey": "over"}}})");
    const auto clock = std::make_shared<Clock>();
    // The warning begins below 900 seconds: 901 still has the normal background and 899 the
    // warning one. At 0 the text for the end replaces the time, and the normal background returns.
    const std::tuple<int64_t, std::string_view, std::string_view> cases[] = {
        {901, "15:01", "heart"}, {899, "14:59", "coin"}, {1, "00:01", "coin"}, {0, "OVER", "heart"}};
    for (const auto &[seconds, text, background] : cases) {
        clock->seconds = seconds;
        view.UpdateViewData({clock, 900}, false);
        EXPECT_EQ(view.GetComponent<Label>()->Text(), text);
        EXPECT_EQ(view.GetComponent<Image>()->Sprite()->Name(), background);
    }
}

TEST_F(EventPopupPartsTest, TextsTakeTurnsFromTheSecondOn) {
    auto &picker = Make<TextKeyPicker>(
        R"({"components": {"Label": {}, "TextKeyPicker": {"textKeys": ["a", "b", "c"], "text": "."}}})");
    std::string texts;
    // The text is read before each call of PickText, so the first "B" is what the picker chose by
    // itself. After the last key it goes on with the first: b, c, a, b, c.
    for (int i = 0; i < 5; ++i, picker.PickText())
        texts += picker.GetComponent<Label>()->Text();
    EXPECT_EQ(texts, "BCABC");
}

TEST_F(EventPopupPartsTest, CoinsFlyOneAfterTheOtherAndAreUsedAgain) {
    auto &stream = Make<CoinParticleRewardCollect>(
        R"({"components": {"CoinParticleRewardCollect": {"coin": "Coin", "destinationTransform": "Purse", "coinPoolAmmount": 2}},
        "children": [{"name": "Coin"}, {"name": "Purse", "position": [300, 0, 0]}]})");
    bool isOver = false;
    stream.StartCoinCollectRoutine([&] { isOver = true; });
    int flights = 0;
    bool wasFlying[2] = {};
    // The limit of 400 frames, 4 seconds in all, makes a stream that never ends fail the test
    // instead of hanging it.
    for (int frame = 0; frame < 400 && !isOver; ++frame) {
        Pass(0.01);
        for (int i = 0; i < 2; ++i) {
            // Children 0 and 1 are the coin and the purse from the JSON, so the two pooled coins
            // are children 2 and 3.
            const bool isFlying = stream.GetTransform()->Child(2 + i)->Host()->IsActiveSelf();
            // Counts a flight only when a coin turns from inactive to active. For an inactive coin
            // the exchange isn't reached, so the next line has to clear the flag, or a second
            // flight of the same coin would be missed.
            flights += isFlying && !std::exchange(wasFlying[i], isFlying);
            wasFlying[i] = isFlying;
        }
    }
    EXPECT_TRUE(isOver);
    // Four flights with two coins mean that coins are used again.
    EXPECT_EQ(flights, 4);
}

}
}
