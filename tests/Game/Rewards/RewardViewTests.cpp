/*
 * Checks how rewards appear in tooltips, slots and sale items. Most tests set up a view from JSON,
 * let some steps pass so that pictures can load, and compare the text that Shown makes of the
 * visible views: the picture, then the name and text of the pip if there is one. The remaining
 * tests cover the parsing of container tiers, the kind a sale item chooses and the choice between
 * two effects.
 */
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/PieceFixture.h"
#include "Game/Configuration/RewardFlowConfig.h"
#include "Game/GameFixture.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Rewards/Strategies/AirshipRewards.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "Game/Rewards/TbSaleRewardItem.h"

namespace Tarrowby {
namespace {

using Norvex::RewardModel;

struct RewardViewTest : Norvex::PieceTest {
    RewardViewTest() {
        rewards.Add("Coins", "pictures/ui/coin");
        rewards.Add("Spoon", "pictures/ui/booster-spoon");
        rewards.Add<AirshipPastryPassReward>("Airship", "pictures/ui/heart");
        rewards.AddTable<ListPayoutTable>(
            "Bag", R"({"payouts": [{"key": "Spoon", "quantity": 1}, {"key": "Coins", "quantity": 5}]})");
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::AssetService>());
    }
    // The visible rewards, from left to right.
    std::string Shown() {
        // Pictures arrive some steps after a view is updated. Without this wait a sprite could
        // still be null when it is dereferenced below.
        Step(5);
        std::string shown;
        for (const RewardHolderView *view : piece->GetComponentsInChildren<RewardHolderView>()) {
            // Hidden pips aren't found, so this is null for a reward that shows neither of them.
            const Label *pip = view->GetComponentInChildren<Label>();
            shown += Ref(view->GetComponent<Image>()->Sprite())->Name() +
                     (pip ? " " + pip->Name() + " " + pip->Text() : "") + "; ";
        }
        return shown;
    }

    Norvex::TestRewards rewards;
    // Built before the constructor's body runs, so the strategies aren't added yet at that time.
    // The labels are named Count and Sum so that Shown reveals which of the two pip containers a
    // reward used.
    PooledRewardTooltip &tooltip = Make<PooledRewardTooltip>(
        R"({"components": {"PooledRewardTooltip": {"rewardViewContainer": ".", "rewardViewTemplate": "#view"}}})",
        R"("#view": {"type": "Template", "object": {"components": {"Image": {}, "RewardHolderView": {"rewardImage": ".",
        "commonPipContainer": {"pipContainer": "Count", "pipText": "Count"}, "coinPipContainer": {"pipContainer": "Sum", "pipText": "Sum"}}},
        "children": [{"name": "Count", "components": {"Label": {}}}, {"name": "Sum", "components": {"Label": {}}}]}})");
};

TEST_F(RewardViewTest, EachKindHasItsPipAndViewsAreUsedAgainInOrder) {
    const auto format = RewardHolderView::RewardTextFormat::RewardFormatter;
    // Coins use their own pip with the bare number, a booster the common one with an x, and the
    // airship none.
    tooltip.Setup({{"Coins", 250}, {"Spoon", 3}, {"Airship", 1}}, format);
    EXPECT_EQ(Shown(), "coin Sum 250; booster-spoon Count x3; heart; ");
    tooltip.Setup({{"Spoon", 1}}, format);
    // Grows again on the views already made. Unknown takes no view, so the coins move up to the
    // second, and there are still just the 3 views of the first call, the last one hidden.
    tooltip.Setup({{"Spoon", 2}, {"Unknown", 1}, {"Coins", 9}}, format);
    EXPECT_EQ(Shown(), "booster-spoon Count x2; coin Sum 9; ");
    EXPECT_EQ(tooltip.GetTransform()->ChildCount(), 3);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("'Unknown'")));
}

TEST_F(RewardViewTest, ALatePictureDoesNotLandInAViewThatShowsAnotherReward) {
    tooltip.Setup({{"Spoon", 1}}, RewardHolderView::RewardTextFormat::RewardFormatter);
    // Changes the view while the spoon's picture is still on its way. That earlier request may
    // finish during the wait in Shown, and must not overwrite the coin.
    piece->GetComponentInChildren<RewardHolderView>()->UpdateViewData(
        {RewardHolderView::RewardType::Coin, ContentLoader::Current().Load<Sprite>("pictures/ui/coin"), "5"});
    EXPECT_EQ(Shown(), "coin Sum 5; ");
}

TEST_F(RewardViewTest, ASlotOfTheKitShowsNoOtherPictureBeforeItsOwnIsLoaded) {
    for (const char *part : {"ui/kit", "pictures/kit"})
        UseContent(part);
    auto &slot = Make<RewardHolderView>(R"({"template": "ui/kit/rewards/Slot"})");
    const RewardModel spoon("Spoon", 1);
    slot.UpdateViewData(&spoon, true);
    const auto &icon = Part<Image>("Icon");
    // The spoon isn't loaded yet, so the icon must be empty here instead of showing a picture that
    // came with the template.
    EXPECT_FALSE(icon.Sprite());
    Step(5);
    EXPECT_EQ(icon.Sprite()->Name(), "booster-spoon");
}

TEST(RewardContainers, OnlyNumbersOfTiersAreTiers) {
    using Tier = RewardContainerProvider::ContainerTier;
    // Reading the text as a number isn't enough: 3 and -2 are numbers but no tiers, and give an
    // empty result just like gold.
    const std::pair<std::string, std::optional<Tier>> cases[] = {
        {"-1", Tier::Default}, {"2", Tier::Bronze}, {"3", {}}, {"-2", {}}, {"gold", {}}};
    for (const auto &[text, tier] : cases)
        EXPECT_EQ(RewardContainerProvider::TryGetContainerTierFromString(text), tier) << text;
}

TEST_F(RewardViewTest, ATooltipWithFixedViewsDrawsThePayoutsAndDismissesTheRest) {
    auto &fixed = Make<SimpleRewardTooltip>(
        R"({"components": {"SimpleRewardTooltip": {"rewardViews": ["A", "B"]}}, "children": [
        {"name": "A", "components": {"Image": {}, "RewardHolderView": {"rewardImage": "."}}},
        {"name": "B", "components": {"Image": {}, "RewardHolderView": {"rewardImage": "."}}}]})");
    const auto format = RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable;
    // The bag is replaced by its two payouts, which fill both views, so the airship after it isn't
    // shown. The next Setup needs only A, and B must be hidden rather than keep the coin.
    fixed.Setup({{"Bag", 1}, {"Airship", 1}}, format, 1);
    EXPECT_EQ(Shown(), "booster-spoon; coin; ");
    fixed.Setup({{"Airship", 1}}, format, 1);
    EXPECT_EQ(Shown(), "heart; ");
}

TEST_F(RewardViewTest, ASaleShowsEachRewardAsItsKind) {
    // Joins the calls into one text, so the test also proves that each Setup picks exactly one
    // kind.
    struct Item : Component, IRewardItem {
        void Setup(const RewardModel &) override {}
        void UpdateView(bool, RewardHolderView::RewardTextFormat) override {}
        void SetAsCoinReward() override { kinds += "coin "; }
        void SetAsTimedReward() override { kinds += "timed "; }
        void SetAsNormalReward() override { kinds += "normal "; }
        std::string kinds;
    };
    auto &sale = *piece->AddComponent<TbSaleRewardItem>();
    Item *item = piece->AddComponent<Item>();
    sale.rewardView = item;
    for (const char *key : {"Coins", "UnlimitedLives", "SpoonBooster"})
        sale.Setup({key, 1});
    EXPECT_EQ(item->kinds, "coin timed normal ");
}

using RewardSparkleTest = GameTest;

TEST_F(RewardSparkleTest, ThatOfCoinsTakesThePlaceOfTheOtherWhereBothAreSwitchedOn) {
    SceneObject *plain = SceneObject::New("Plain"), *coin = SceneObject::New("Coin");
    auto &tester = *SceneObject::New("Slot")->AddComponent<RewardHolderViewABTester>();
    Instance::Of(tester).Set("rewardVFXObj", ToValue(plain));
    Instance::Of(tester).Set("coinRewardVFXObj", ToValue(coin));
    RewardFlowConfig &config = *Norvex::Services::Config()->Get<RewardFlowConfig>();
    // The coin effect replaces the plain one only if both switches are on and the reward is coins.
    // With the coin switch off, coins get the plain effect.
    const std::tuple<bool, bool, bool, SceneObject *> cases[] = {{false, false, true, nullptr},
                                                                 {true, false, true, plain},
                                                                 {true, true, false, plain},
                                                                 {true, true, true, coin}};
    for (const auto &[hasPlain, hasCoin, isCoin, shown] : cases) {
        config.rewardFlowVfx = hasPlain;
        config.coinRewardFlowVfx = hasCoin;
        // Clears what the previous case left active, since the same two objects serve all cases.
        tester.DisableVFX();
        tester.ToggleRewardVFX(true, isCoin);
        for (const SceneObject *effect : {plain, coin})
            EXPECT_EQ(effect->IsActiveSelf(), effect == shown) << effect->Name();
    }
}

}
}
