/*
 * Opens the reward popups from their scenes, lets the game step through the animations and looks
 * at what is shown. Configs are made from plain reward lists and displayed at once, and the popups
 * are then driven by taps, by Close or by waiting. Two counters follow the displayed and completed
 * events through a test, to show that a popup completes once even if it shows nothing or is closed
 * twice. The last test plays a minor reward without a popup.
 */
#include "Game/Events/PopupEvents.h"
#include "Game/GameFixture.h"
#include "Game/Rewards/Flows/MajorRewardFlowPopup.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/Flows/UnifiedRewardPopup.h"
#include "Game/ShownParts.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/UI/Screens/CanvasOverlay.h"

using namespace Tarrowby;
using Norvex::Services;

namespace {

struct RewardPopupTest : GameTest {
    using Level = Norvex::RewardSetData::VFXLevel;

    RewardPopupTest() {
        Services::Event()->AddEventHandler<UnifiedRewardPopupDisplayed>([this] { ++displayed; });
        Services::Event()->AddEventHandler<UnifiedRewardPopupCompleteEvent>([this] { ++completed; });
    }
    template <typename Config>
    static std::shared_ptr<Config> With(const Norvex::RewardModels &rewards) {
        Norvex::UnifiedRewardPopupConfig::RewardList list;
        for (const Norvex::RewardModel &reward : rewards)
            list.push_back(
                std::make_shared<Norvex::RewardFlowData>(std::make_shared<Norvex::RewardModel>(reward), nullptr));
        const auto config = std::make_shared<Config>();
        config->SetRewards(list);
        return config;
    }
    template <typename Popup>
    Popup &Open(const std::shared_ptr<Norvex::PopupConfig> &config) {
        Services::Popup()->DisplayImmediate(config);
        Step(50);
        // The cast throws if the popup is of another class than the caller expects.
        return dynamic_cast<Popup &>(Require(Services::Popup()->GetPopupOfType(config->type), "popup"));
    }
    MajorRewardFlowPopup &OpenChest(size_t count, const std::shared_ptr<Norvex::RewardSetData> &data) {
        Norvex::RewardModels rewards;
        for (const char *key : {"Coins", "Hearts", "SpoonBooster", "OvenMittBooster", "BombBreakerBooster",
                                "UnlimitedRow", "UnlimitedBomb", "UnlimitedLives", "UnlimitedBees", "UnlimitedCross"})
            rewards.emplace_back(key, 5);
        // Cuts the ten rewards to the first ones; a count above ten would append empty models.
        rewards.resize(count);
        const auto config = With<MajorRewardFlowPopupConfig>(rewards);
        config->SetRewardSetData(data);
        return Open<MajorRewardFlowPopup>(config);
    }
    // Gives the closing animation 120 steps and expects that no popup is left, so that the next
    // one opens on an empty screen.
    void Dismiss(Norvex::AbstractPopup &popup) {
        popup.Close();
        Step(120);
        EXPECT_FALSE(Services::Popup()->Showing());
    }

    int displayed = 0;
    int completed = 0;
};

TEST_F(RewardPopupTest, WithNothingToShowTheBoxClosesFullyAndAnswersItsCaller) {
    Dictionary hidden;
    hidden.Set("showRewards", false);
    const auto config = With<Norvex::UnifiedRewardPopupConfig>({{"Coins", 5, hidden}});
    bool closed = false;
    config->closeActions.push_back([&] { closed = true; });
    Services::Popup()->DisplayImmediate(config);
    Step(60);
    EXPECT_TRUE(closed);
    // The popup does not count as displayed, yet it completes and runs the close actions, so a
    // caller that waits for its end is not left hanging.
    EXPECT_EQ(std::pair(displayed, completed), std::pair(0, 1));
    EXPECT_FALSE(Services::Popup()->Showing());
    EXPECT_FALSE(Norvex::ServiceRef<Norvex::CanvasOverlay>()->IsActive());
}

TEST_F(RewardPopupTest, AnEventsBoxHoldsEvenOneRewardAndIsGoneTheNextTime) {
    struct OwnBox : Norvex::UnifiedRewardPopupConfig, IUnifiedRewardBoxOverrideConfig {
        bool AlwaysShowBox() const override { return true; }
        WeakReference OpenedBoxSprite() const override { return WeakReference("pictures/kit/chest-gold-open"); }
        WeakReference ClosedBoxSprite() const override { return WeakReference("pictures/kit/chest-gold"); }
    };
    auto &popup = Open<UnifiedRewardPopup>(With<OwnBox>({{"Coins", 5}}));
    EXPECT_EQ(PictureAt(popup, "Box/Closed"), PictureNamed("pictures/kit/chest-gold"));
    EXPECT_EQ(TextAt(popup, "Left/Number"), "0");
    EXPECT_TRUE(IsShown(popup, "Buttons/Open"));
    // With a box even a single reward takes two calls.
    popup.Next();
    popup.Next();
    Step(30);
    EXPECT_EQ(std::pair(displayed, completed), std::pair(1, 1));

    auto &plain = Open<UnifiedRewardPopup>(With<Norvex::UnifiedRewardPopupConfig>({{"Coins", 5}}));
    // The chest pictures of the earlier config must not linger: the usual gift is back, and a
    // single reward can be claimed without opening a box.
    EXPECT_EQ(PictureAt(plain, "Box/Closed"), PictureNamed("rewards/pictures/gift"));
    EXPECT_TRUE(IsShown(plain, "Buttons/Claim"));
}

TEST_F(RewardPopupTest, TheChestAndItsEffectGoByTheNumberOfRewards) {
    // One reward has no chest unless `always` asks for it, and the effect then changes from Single
    // to Tiny. Five rewards are still Small, six are Medium. `skip` drops the chest but keeps the
    // effect that fits the number, unless `forced` names another.
    const struct {
        size_t count;
        bool always, skip;
        Level forced;
        bool hasChest;
        std::string effect;
    } cases[] = {{1, false, false, Level::None, false, "Single"}, {1, true, false, Level::None, true, "Tiny"},
                 {5, false, false, Level::None, true, "Small"},   {6, false, false, Level::None, true, "Medium"},
                 {10, false, false, Level::None, true, "Large"},  {3, false, true, Level::None, false, "Small"},
                 {3, false, true, Level::Sale, false, "Sale"}};
    for (const auto &given : cases) {
        SCOPED_TRACE(given.effect);
        const auto data = std::make_shared<Norvex::RewardSetData>();
        data->alwaysUseContainer = given.always;
        data->forceSkipContainer = given.skip;
        data->vfxOverride = given.forced;
        auto &popup = OpenChest(given.count, data);
        EXPECT_EQ(IsShown(popup, "Chests/Chest"), given.hasChest);
        // Without a chest the rewards come out untapped.
        if (given.hasChest)
            popup.OnButtonTap();
        Step(30);
        EXPECT_THAT(ShownChildren(popup, "Effects"), testing::ElementsAre(given.effect));
        EXPECT_EQ(ShownChildren(popup, "Rewards").size(), given.count);
        // Dismiss closes the popup a second time, which must not complete it again.
        popup.Close();
        Dismiss(popup);
    }
    EXPECT_EQ(completed, std::ssize(cases)) << "once, however often it is closed";
}

TEST_F(RewardPopupTest, LeftAloneTheChestOpensAndClosesItselfAndTellsWhatWasReplaced) {
    const auto config = With<MajorRewardFlowPopupConfig>({{"Coins", 5}, {"Hearts", 1}});
    // Both rewards replace the same booster, so the disclaimer merges them into one row of 2 + 2 =
    // 4.
    for (const auto &entry : config->Rewards())
        entry->originalRewards = std::make_shared<Norvex::RewardModels>(Norvex::RewardModels{{"SpoonBooster", 2}});
    // The second showing uses the same config, and neither the rows nor the sum may grow.
    for (int showing = 1; showing <= 2; ++showing) {
        auto &popup = Open<MajorRewardFlowPopup>(config);
        EXPECT_FALSE(IsShown(popup, "Disclaimer"));
        // 604 steps of a quarter second make 151 seconds without a tap.
        Step(604, TimeSpan::FromSeconds(0.25));
        EXPECT_EQ(ShownChildren(popup, "Disclaimer").size(), 2u) << "the words, and one row";
        EXPECT_EQ(popup.GetComponentsInChildren<RewardItem>().back()->ValueText()->Text(), "x4");
        Step(610, TimeSpan::FromSeconds(0.25));
        EXPECT_EQ(completed, showing);
    }
}

TEST_F(RewardPopupTest, ASetsOwnChestAndEffectAreKeptOnlyWithAPoolingId) {
    const auto data = std::make_shared<Norvex::RewardSetData>();
    data->customContainerTemplate =
        ContentLoader::Current().Load<SceneObject>("rewards/Chest")->GetComponent<MajorRewardFlowContainer>();
    data->customVfxTemplate = ContentLoader::Current().Load<SceneObject>("ui/kit/effects/Rays");
    data->customVfxPoolingId = "rays";
    data->vfxOverride = Level::Custom;
    // In the first two rounds the set's own chest joins the usual one and is discarded on closing,
    // as it has no id. The third round creates one that is kept, the fourth reuses it, and the
    // last adds a new one: usual, kept and new make 3.
    for (const auto &[id, chests] : {std::pair("", 2), {"", 2}, {"kept", 2}, {"kept", 2}, {"", 3}}) {
        data->customContainerPoolingId = id;
        auto &popup = OpenChest(2, data);
        EXPECT_EQ(PartOf(popup, "Chests").ChildCount(), chests);
        EXPECT_THAT(ShownChildren(popup, "Behind"), testing::IsEmpty());
        popup.OnButtonTap();
        Step(30);
        EXPECT_EQ(ShownChildren(popup, "Behind").size(), 1u);
        // The effect has a pooling id throughout, so one instance serves all rounds.
        EXPECT_EQ(PartOf(popup, "Behind").ChildCount(), 1);
        Dismiss(popup);
    }
}

TEST_F(RewardPopupTest, AChestCanComeFlyingFromElsewhere) {
    auto &first = OpenChest(2, nullptr);
    const auto data = std::make_shared<Norvex::RewardSetData>();
    data->useContainerTween = true;
    data->containerTweenReferenceTransform = PartOf(first, "To Coins").GetComponent<RectTransform>();
    Dismiss(first);
    // The 50 steps in Open let the flight end, so the chest must have arrived at its normal
    // height, scale and width.
    const auto &chest = *PartOf(OpenChest(2, data), "Chest/Flyer").GetComponent<RectTransform>();
    EXPECT_NEAR(chest.AnchoredPosition().y, 0, 0.1f);
    EXPECT_FLOAT_EQ(chest.LocalScale().x, 1);
    EXPECT_NEAR(chest.Width(), 560, 0.1f);
}

TEST_F(RewardPopupTest, AMinorRewardPopsRisesAndTellsItsOwnerUnlessItIsReset) {
    auto &reward = *Instantiate(ContentLoader::Current().Load<SceneObject>("rewards/MinorReward"))
                        ->GetComponent<MinorRewardFlowContainer>();
    const Transform &flyer = PartOf(reward, "Flyer");
    int told = 0, reset = 0;
    reward.PlayRewardAnimation([&] { ++told; });
    Step(7);
    // Caught during the pop, while the reward is about a quarter larger than usual.
    EXPECT_NEAR(reward.GetTransform()->LocalScale().x, 1.25f, 0.03f);
    Step(30);
    EXPECT_EQ(told, 1);
    EXPECT_NEAR(flyer.LocalPosition().y, 160, 0.1f);

    reward.PlayTween();
    Step(5);
    // Interrupts the second rise after 5 steps. The callback of the first animation must not run
    // again, and the reset puts height and opacity back.
    reward.PlayRewardResetAnimation([&] { ++reset; });
    Step(30);
    EXPECT_EQ(std::pair(told, reset), std::pair(1, 1));
    EXPECT_EQ(flyer.LocalPosition().y, 0);
    EXPECT_EQ(reward.GetComponent<CanvasGroup>()->Alpha(), 1);
}

}
