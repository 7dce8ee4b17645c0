#include "Game/GameFixture.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Hud/LevelCanvasView.h"
#include "Game/Hud/LevelHudControls.h"
#include "Game/Player/Inventory.h"
#include "Hostside/Window/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Tarrowby {

namespace {

// A level with all boosters on an upright screen. What the HUD tells is written down.
class HudTest : public GameTest {
protected:
    HudTest() {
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
    int ArmedButtons() {
        return static_cast<int>(std::ranges::count_if(Stage::Current().FindComponents<InLevelBoosterButton>(),
                                                      &InLevelBoosterButton::IsArmed));
    }
    IBooster &Stock(std::string_view booster) { return *Player().GetComponent<Inventory>()->Boosters()[booster]; }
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
    Tap("SpoonBooster");
    EXPECT_THAT(Told(), ElementsAre("put away SpoonBooster"));
    Tap("OvenMittBooster");
    Tap("OvenMittBooster");
    EXPECT_THAT(Told(), ElementsAre("armed OvenMittBooster", "put away OvenMittBooster"));

    Tap("SpoonBooster");
    BoosterUseStartEvent use;
    use.BoosterId = "SpoonBooster";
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
    EXPECT_TRUE(button->Find("Plus")->Host()->IsActiveSelf());
    EXPECT_FALSE(button->Find("Count")->Host()->IsActiveSelf());
    Tap("SpoonBooster");
    EXPECT_THAT(Told(), ElementsAre("store SpoonBooster"));
    EXPECT_TRUE(button->Find("Picture")->GetComponent<ClipPlayer>()->IsPlaying()) << "It shakes";

    Norvex::ServiceRef<InputControllerService>()->InputController().OnResolveStart();
    Tap("SpoonBooster");
    Tap("OvenMittBooster");
    EXPECT_THAT(Told(), IsEmpty()) << "The board is busy";
}

TEST_F(HudTest, TurningTheScreenKeepsTheBoosterArmed) {
    Tap("RollingPinBooster");
    const int32_t state = State();
    Told();
    Screen::SetUnsafeMargins({96, 0, 0, 0});
    Screen::SetSize({1920, 1080});
    Step(2);
    EXPECT_THAT(Told(), IsEmpty());
    const auto *layout = ButtonOf("RollingPinBooster", "Landscape").GetComponentInParent<Norvex::CanvasView>();
    EXPECT_EQ(layout->GetComponent<RectTransform>()->AnchorMin(), Vector2(0.05f, 0)) << "beside the camera";
    EXPECT_EQ(State(), state);
    EXPECT_EQ(ArmedButtons(), 1);
    Tap("SpoonBooster", "Landscape");
    Tap("RollingPinBooster", "Landscape");
    EXPECT_THAT(Told(), ElementsAre("put away RollingPinBooster"));
    EXPECT_EQ(State(), MatchGame::InputState::SWAP);
}

TEST_F(HudTest, AStarIsAnnouncedWhenTheShownScoreReachesIt) {
    const std::vector<int32_t> scores =
        Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype.scores;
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
    LevelCanvasView &hud = *Stage::Current().FindComponents<LevelCanvasView>().front();
    const auto openMenus = [] {
        return std::ranges::count_if(Stage::Current().FindComponents<InLevelSettingsMenu>(),
                                     &InLevelSettingsMenu::IsOpen);
    };
    Animator &flow = Flow().StateAnimator();
    Tap("SpoonBooster");
    hud.ToggleSettingsMenu();
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED));
    EXPECT_EQ(ArmedButtons(), 0);
    Screen::SetSize({1920, 1080});
    Step(30);
    EXPECT_EQ(openMenus(), 1);
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED));
    hud.ToggleSettingsMenu();
    EXPECT_TRUE(flow.GetBool(GameControllerState::PAUSED)) << "Until it has moved out";
    Step(30);
    EXPECT_FALSE(flow.GetBool(GameControllerState::PAUSED));

    hud.ToggleSettingsMenu();
    hud.OnQuitLevelButtonClick();
    EXPECT_TRUE(Flow().IsInState(GameControllerState::PLAY_GAME_STATE));
    Step(30);
    EXPECT_FALSE(Flow().IsInState(GameControllerState::PLAY_GAME_STATE));
}

}

}
