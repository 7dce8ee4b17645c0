/*
 * Plays a level and checks its HUD: arming and using boosters, the way to the store, a sale,
 * bursts on the moves counter, floating points, star announcements, a turned screen and the
 * settings menu. The fixture logs booster, store and star events as short texts, and Told hands
 * them over and empties the log. Tests act through taps, dispatched events or the services behind
 * the HUD, then compare that log with the state of the buttons. Models bound by a test reach the
 * HUD when it calls RefreshView.
 */
#include "Game/GameFixture.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Hud/LevelCanvasView.h"
#include "Game/Hud/LevelHudControls.h"
#include "Game/Hud/MovesHudComponent.h"
#include "Game/Hud/ScoreCounterBoardEffect.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/LiveEvents/StarBiscuits/IStarBiscaneQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Hostside/Window/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

namespace {

// A level with all boosters on an upright screen. Logs the events of the HUD.
class HudTest : public GameTest {
protected:
    HudTest() {
        // The size and the level are set before Play, so the HUD starts upright and on the wanted
        // level. The handlers come after it, which keeps the start of the level out of the log.
        Screen::SetSize({1080, 1920});
        Player().SetUnlockedLevel(6);
        Play();
        const auto events = Norvex::Services::Event();
        events->AddEventHandler<BoosterInputEnableEvent>(
            [this](BoosterInputEnableEvent &event) { told.push_back("armed " + event.BoosterId); });
        events->AddEventHandler<BoosterUseCanceledEvent>(
            [this](BoosterUseCanceledEvent &event) { told.push_back("put away " + event.BoosterId); });
        events->AddEventHandler<RequestStoreOpen>(
            [this](RequestStoreOpen &event) { told.push_back("store " + event.EntryPoint); });
        events->AddEventHandler<StarCountChanged>([this](StarCountChanged &event) {
            told.push_back(std::to_string(event.OldValue) + " to " + std::to_string(event.NewValue) + " stars");
        });
    }

    // The upright and the wide layout each have a button for the same booster, so the booster's
    // name alone doesn't identify one. The layout is the name of the canvas view above the button.
    InLevelBoosterButton &ButtonOf(std::string_view booster, std::string_view layout = "Portrait") {
        for (InLevelBoosterButton *button : Stage::Current().FindComponents<InLevelBoosterButton>()) {
            if (button->BoosterName() == booster &&
                button->GetComponentInParent<Norvex::CanvasView>()->Name() == layout)
                return *button;
        }
        throw MissingKeyError(std::string(booster));
    }
    void Tap(std::string_view booster, std::string_view layout = "Portrait") {
        ButtonOf(booster, layout).BoosterButton()->Click();
        Step();
    }
    LevelCanvasView &Hud() { return *Stage::Current().FindComponents<LevelCanvasView>().front(); }
    // Paths begin at the HUD itself, so their first part is the layout, such as "Portrait".
    SceneObject &Part(std::string_view path) { return *Hud().GetTransform()->Find(path)->Host(); }
    int ArmedButtons() {
        return static_cast<int>(std::ranges::count_if(Stage::Current().FindComponents<InLevelBoosterButton>(),
                                                      &InLevelBoosterButton::IsArmed));
    }
    IBooster &Stock(std::string_view booster) { return *Player().GetComponent<Inventory>()->Boosters()[booster]; }
    // Taking the log also empties it, so each check sees only what came after the last one. A bare
    // call drops what has been logged so far.
    std::vector<std::string> Told() { return std::exchange(told, {}); }

private:
    std::vector<std::string> told;
};

TEST_F(HudTest, OneBoosterIsArmedAtATimeAndItsUseTakesOneFromTheStock) {
    const int32_t spoons = Stock("SpoonBooster").Quantity();
    ASSERT_GT(spoons, 0);
    Tap("SpoonBooster");
    Tap("OvenMittBooster");
    EXPECT_THAT(Told(), ElementsAre("armed SpoonBooster")) << "The others don't react";
    // Tapping the armed booster again puts it away, which is the only tap that the HUD answers
    // while one is armed.
    Tap("SpoonBooster");
    EXPECT_THAT(Told(), ElementsAre("put away SpoonBooster"));
    Tap("OvenMittBooster");
    Tap("OvenMittBooster");
    EXPECT_THAT(Told(), ElementsAre("armed OvenMittBooster", "put away OvenMittBooster"));

    Tap("SpoonBooster");
    BoosterUseStartEvent use;
    use.BoosterId = "SpoonBooster";
    // Using the booster disarms it without a "put away" entry, which sets a use apart from a
    // cancellation. Only the use lowers the stock.
    Norvex::Services::Event()->Dispatch(use);
    EXPECT_THAT(Told(), ElementsAre("armed SpoonBooster"));
    EXPECT_EQ(ArmedButtons(), 0);
    EXPECT_EQ(Stock("SpoonBooster").Quantity(), spoons - 1);
    EXPECT_EQ(ButtonOf("SpoonBooster").GetTransform()->Find("Count/Number")->GetComponent<Label>()->Text(),
              std::to_string(spoons - 1));
}

TEST_F(HudTest, WithoutABoosterItsButtonLeadsToTheStore) {
    Stock("SpoonBooster").SetQuantity(0);
    const Transform *button = ButtonOf("SpoonBooster").GetTransform();
    // The plus sign takes the place of the count when the stock is 0.
    EXPECT_TRUE(button->Find("Plus")->Host()->IsActiveSelf());
    EXPECT_FALSE(button->Find("Count")->Host()->IsActiveSelf());
    Tap("SpoonBooster");
    EXPECT_THAT(Told(), ElementsAre("store SpoonBooster"));

    // The resolve is started by hand and never finished, so the board stays busy for both taps.
    // Neither the store nor the oven mitt, which is in stock, may react.
    Norvex::ServiceRef<InputControllerService>()->InputController().OnResolveStart();
    Tap("SpoonBooster");
    Tap("OvenMittBooster");
    EXPECT_THAT(Told(), IsEmpty()) << "The board is busy";
}

TEST_F(HudTest, ABoosterThatWasBoughtIsArmedWhenTheBoardTakesInputAgain) {
    auto &input = Norvex::ServiceRef<InputControllerService>()->InputController();
    PurchaseBoosterFromPopup purchase;
    purchase.BoosterName = "RollingPinBooster";
    Norvex::Services::Event()->Dispatch(purchase);
    Step();
    EXPECT_EQ(ArmedButtons(), 0) << "The store is still open";
    // The event that the store was waiting for comes while the board is resolving, so the purchase
    // has to be remembered. The booster is armed only after Resolve has run and the board takes
    // input again. A single entry in the log means that it wasn't armed once for each layout.
    input.OnResolveStart();
    Norvex::Services::Event()->Dispatch<ShowGameTutorials>();
    Step();
    EXPECT_EQ(ArmedButtons(), 0);
    Board().Resolve("test");
    Step(30);
    EXPECT_THAT(Told(), ElementsAre("armed RollingPinBooster")) << "in the layout that is seen";
}

TEST_F(HudTest, ASaleTakesThePlaceOfThePlusUntilItEnds) {
    // This helper reports a sale for the spoon only, and it goes on doing so for good. It also
    // makes RaiseHappyHourEnded callable, so the test can end the sale itself.
    struct Sale : IHappyHourHelper {
        bool IsHappyHourActive() const override { return true; }
        const std::vector<std::string> &SaleProductIds() const override { return products; }
        bool IsBoosterItemOnSale(std::string_view name) const override { return name == "SpoonBooster"; }
        bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &) const override { return false; }
        using IHappyHourHelper::RaiseHappyHourEnded;
        std::vector<std::string> products;
    };
    const auto sale = std::make_shared<Sale>();
    Norvex::Services::Container().BindInstance<IHappyHourHelper>(sale);
    Stock("SpoonBooster").SetQuantity(0);
    Hud().RefreshView();
    const Image &tag = *Part("Portrait/Content/Boosters/Spoon/Sale").GetComponent<Image>();
    const SceneObject &plus = Part("Portrait/Content/Boosters/Spoon/Plus");
    EXPECT_TRUE(tag.IsEnabled());
    EXPECT_FALSE(plus.IsActiveSelf());
    EXPECT_FALSE(Part("Portrait/Content/Boosters/Oven mitt/Sale").GetComponent<Image>()->IsEnabled());
    // The helper still says that the sale is on, so the tag can only disappear because the button
    // has heard this event.
    sale->RaiseHappyHourEnded();
    ButtonOf("SpoonBooster").Refresh();
    EXPECT_FALSE(tag.IsEnabled());
    EXPECT_TRUE(plus.IsActiveSelf());
}

TEST_F(HudTest, OnlyTheMovesOfACoinFlipBurstOnTheCounter) {
    const Transform *counter = Norvex::ServiceRef<Norvex::TransformService>()->Get(6);
    ASSERT_EQ(counter, Part("Portrait/Content/Cards/Moves/Counter").GetTransform());
    // Bursts are extra children of the counter, so they are counted against what it holds at rest.
    const auto atRest = counter->ChildCount();
    for (const auto &[context, bursts] :
         {std::pair(AddMovesContext::DesperateBuy, 0), {AddMovesContext::CoinFlip, 3}}) {
        // Both the real and the shown value go back to 0, so the two rounds start alike. Each then
        // adds 3 moves: bought ones give no burst, those of a coin flip give 3, and another 70
        // frames later the bursts are gone.
        Moves().SetValue(0);
        Moves().SetUIValue(0);
        AddMoves event;
        event.Value = 3;
        event.Context = context;
        Norvex::Services::Event()->Dispatch(event);
        Step(70);
        EXPECT_EQ(counter->ChildCount() - atRest, bursts);
        Step(70);
        EXPECT_EQ(counter->ChildCount(), atRest);
    }
}

TEST_F(HudTest, PointsCountUpOverTheirBlockAndGo) {
    const auto spawner =
        Norvex::Services::Asset()->LoadSync<ScoreCounterBoardEffectSpawner>(WeakReference("hud/ScoreCounter"));
    const auto shown = [] {
        std::vector<std::string> texts;
        for (const auto *counter : Stage::Current().FindComponents<BaseScoreCounterBoardEffect>())
            texts.push_back(counter->GetComponentInChildren<Label>()->Text());
        return texts;
    };
    spawner->Initialize(10, -1);
    spawner->AddScoreFromBlock(1, 5, {});
    EXPECT_THAT(shown(), IsEmpty()) << "Its template is on its way";
    Step(5);
    // Block 1 adds up to 15 + 5 = 20, so the 5 given before the template had loaded isn't part of
    // it. Block 2 shows its final 5 and not the 8 that was added. Block 3 shows the added 10
    // first, and its final 12 once the others are gone.
    spawner->AddScoreFromBlock(1, 15, {});
    spawner->AddScoreFromBlock(1, 5, {});
    spawner->SetFinalScoreFromBlock(2, 5, {});
    spawner->AddScoreFromBlock(2, 8, {});
    spawner->SetFinalScoreFromBlock(3, 12, {});
    spawner->AddScoreFromBlock(3, 10, {});
    Step(70);
    EXPECT_THAT(shown(), testing::UnorderedElementsAre("+20", "+5", "+10"));
    EXPECT_FLOAT_EQ(Stage::Current().FindComponents<BaseScoreCounterBoardEffect>()[0]->GetTransform()->LocalScale().x,
                    2.5f);
    Step(120);
    EXPECT_THAT(shown(), ElementsAre("+12"));
    Step(60);
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(HudTest, TurningTheScreenKeepsTheBoosterArmed) {
    Tap("RollingPinBooster");
    const int32_t state = State();
    // With the "armed" entry dropped, an empty log after the turn means that the booster was
    // neither put away nor armed anew.
    Told();
    // The margin of 96 on a screen 1920 wide is 96 / 1920 = 0.05, the left anchor expected below.
    Screen::SetUnsafeMargins({96, 0, 0, 0});
    Screen::SetSize({1920, 1080});
    Step(2);
    EXPECT_THAT(Told(), IsEmpty());
    const auto *layout = ButtonOf("RollingPinBooster", "Landscape").GetComponentInParent<Norvex::CanvasView>();
    EXPECT_EQ(layout->GetComponent<RectTransform>()->AnchorMin(), Vector2(0.05f, 0)) << "beside the camera";
    EXPECT_EQ(State(), state);
    EXPECT_EQ(ArmedButtons(), 1);
    // The spoon must not react, because the rolling pin is still armed in the new layout. The
    // second tap puts the rolling pin away, and the board takes swaps again.
    Tap("SpoonBooster", "Landscape");
    Tap("RollingPinBooster", "Landscape");
    EXPECT_THAT(Told(), ElementsAre("put away RollingPinBooster"));
    EXPECT_EQ(State(), MatchGame::InputState::SWAP);
}

TEST_F(HudTest, InTheTierChallengeAStarIsAnnouncedWhenTheShownScoreReachesIt) {
    struct Stars : FakeEventModel, IStarBiscaneQuestModel {};
    struct Quests : Norvex::IQuestModelManager {
        const ModelMap &Models() const override { return models; }
        ModelMap models{{"stars", std::make_shared<Stars>()}};
    };
    Norvex::Services::Container().BindInstance<Norvex::IQuestModelManager>(std::make_shared<Quests>());
    Hud().RefreshView();
    // Outside the tier challenge even a huge score announces no star. It goes back to 0 so that
    // the steps below start without stars.
    Score().SetUIValue(1000000);
    Score().SetUIValue(0);
    EXPECT_THAT(Told(), IsEmpty());
    EXPECT_FALSE(Part("Portrait/Content/Events/Stars").IsActiveSelf());

    Norvex::ServiceRef<ILevelProgressionManager>()->SwitchModel(WorldType::TIER_CHALLENGE, true, false);
    Hud().RefreshView();
    EXPECT_TRUE(Part("Portrait/Content/Events/Stars").IsActiveSelf());
    // The limits come from the level being played, so the steps hold whatever its scores are, as
    // long as there are three in rising order.
    const std::vector<int32_t> scores =
        Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype.scores;
    // Jumping to the second limit gives one event, "0 to 2 stars", and not one for each star.
    // Falling back to the first limit is silent but still counts, since the next rise is told as
    // "1 to 3 stars". More points beyond the last limit tell nothing.
    const struct {
        int32_t score;
        std::vector<std::string> told;
    } steps[] = {
        {scores[0] - 1, {}}, {scores[1], {"0 to 2 stars"}}, {scores[0], {}}, {scores[2] + 1, {"1 to 3 stars"}},
        {scores[2] + 2, {}},
    };
    for (const auto &[score, expected] : steps) {
        Score().SetUIValue(score);
        EXPECT_EQ(Told(), expected) << score;
    }
}

TEST_F(HudTest, TheGameIsPausedWhileTheMenuIsOpen) {
    LevelCanvasView &hud = Hud();
    const auto openMenus = [] {
        return std::ranges::count_if(Stage::Current().FindComponents<InLevelSettingsMenu>(),
                                     &InLevelSettingsMenu::IsOpen);
    };
    Animator &flow = Flow().StateAnimator();
    Tap("SpoonBooster");
    hud.ToggleSettingsMenu();
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED));
    // Opening the menu also puts the armed booster away.
    EXPECT_EQ(ArmedButtons(), 0);
    // The screen turns before a frame has passed since the toggle. Exactly one menu may be open
    // afterwards, and the pause has to last through the change of layout.
    Screen::SetSize({1920, 1080});
    Step(30);
    EXPECT_EQ(openMenus(), 1);
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED));
    hud.ToggleSettingsMenu();
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED)) << "Until it has moved out";
    Step(30);
    EXPECT_FALSE(flow.GetBool(GameControllerState::PAUSED));

    hud.ToggleSettingsMenu();
    Step(30);
    hud.ToggleSettingsMenu();
    // Switching the HUD off interrupts the menu on its way out. The pause normally ends when the
    // menu has left, so it has to be lifted here although that movement was cut short.
    hud.Host()->SetActive(false);
    hud.Host()->SetActive(true);
    Step(30);
    EXPECT_FALSE(flow.GetBool(GameControllerState::PAUSED)) << "It was on its way out";

    hud.ToggleSettingsMenu();
    hud.OnQuitLevelButtonClick();
    // Quitting from the open menu doesn't act at once: the game is still in its play state after
    // the click and leaves it within the next 30 frames.
    EXPECT_TRUE(Flow().IsInState(GameControllerState::PLAY_GAME_STATE));
    Step(30);
    EXPECT_FALSE(Flow().IsInState(GameControllerState::PLAY_GAME_STATE));
}

}

}
