/*
 * Follows the game's own tutorials from the moment they are asked for until the level, the map or
 * the player's progress has its answer. Tests drive them with events and then step frames, since
 * showing a tutorial, closing a popup and entering a level take time. Loaded content is shared
 * with the game: a test that changes a tutorial or a level changes what the game will read, so it
 * does this before play or the map asks for it. Jumping to an episode serves as the way to end a
 * running tutorial.
 */
#include "Game/Debug/LevelShortcut.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Tutorials/BoardTilesTutorialCutout.h"
#include "Game/Tutorials/TutorialPlacements.h"
#include "Game/Tutorials/TutorialPopupManager.h"
#include "Game/Tutorials/TutorialValidators.h"
#include "Game/Tutorials/WendalTutorialManager.h"
#include "Game/UI/BasicMessagePopup.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/UI/Tutorials/TutorialManager.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

namespace {

using Norvex::ServiceRef;
using Norvex::Services;

struct TutorialTest : GameTest {
    // Tests that want a level without its tutorials switch them off again before they play.
    TutorialTest() { Tutorials().SetEnabled(true); }

    static WendalTutorialManager &Tutorials() {
        // The cast is unchecked and relies on this class being the one bound to the interface.
        return static_cast<WendalTutorialManager &>(*ServiceRef<Norvex::ITutorialManager>());
    }
    static Norvex::TutorialDefinition *Tutorial(const std::string &name) {
        return ContentLoader::Current().Load<Norvex::TutorialDefinition>("tutorials/" + name).Get();
    }
    // The overlay's object exists only while a tutorial shades the screen, so finding it is the
    // sign that one is shown.
    static bool IsShaded() { return SceneObject::Find("Shade") != nullptr; }
    bool IsPlaying() { return Flow().IsInState(GameControllerState::PLAY_GAME_STATE); }
    static void PressNext() { Services::Event()->Dispatch<Norvex::NextTutorialStep>(); }
    template <typename T>
    static Owned<T> Make(std::string_view json) {
        Owned<T> asset = CreateAsset<T>();
        const Dictionary fields = Json::Parse(json).AsDictionary();
        for (const auto &[name, value] : fields)
            SetField(asset.get(), name, value);
        return asset;
    }
};

TEST_F(TutorialTest, BubblesArePlacedByTheirAnchors) {
    struct Box final : Norvex::ITutorialCutout, Target {
        void Apply(std::span<Color32>, int32_t, int32_t, Color32) override {}
        bool AllowInput(const Vector2 &) const override { return false; }
        // The box spans 300 to 700 across and 600 to 1100 upwards.
        Rect GetBoundingBox() override { return {300, 600, 400, 500}; }
    } box;
    using H = Norvex::TutorialPopupData::PopupAnchorH;
    using V = Norvex::TutorialPopupData::PopupAnchorV;
    // The offset of 0.05 is a share of the screen: 0.05 * 1920 = 96 upwards. With the box, "left"
    // is halfway between the edge and the box, 300 / 2 = 150, and "top" is (1100 + 1920) / 2 + 96
    // = 1606. Without a box the middle of the screen takes its place, so "left" is 540 / 2 = 270
    // and "top" is 1440 + 96 = 1536. The board tile case gets no offset.
    const struct {
        bool hasBox;
        H h;
        V v;
        Vector2 point;
    } cases[] = {{false, H::LeftBetweenCutouts, V::TopBetweenCutouts, {270, 1536}},
                 {false, H::Manual, V::Bottom, {0, 576}},
                 {false, H::TargetComponent, V::TargetComponent, {540, 1056}},
                 {false, H::TargetBoardTile, V::TargetBoardTile, {540, 960}},
                 {true, H::LeftBetweenCutouts, V::TopBetweenCutouts, {150, 1606}},
                 {true, H::RightBetweenCutouts, V::BottomBetweenCutouts, {890, 396}}};
    Screen::SetSize({1080, 1920});
    for (const auto &[hasBox, h, v, point] : cases) {
        // Dispatched even when empty, so that each case replaces the cutouts of the one before.
        Norvex::ShowTutorialOverlay overlay;
        if (hasBox)
            overlay.cutouts.emplace_back(&box);
        Services::Event()->Dispatch(overlay);
        Norvex::TutorialPopupData data;
        data.anchorH = h;
        data.anchorV = v;
        data.anchorOffset = {0, 0.05f};
        EXPECT_EQ(ServiceRef<TutorialPopupManager>()->GetScreenPos(data), point);
    }
}

TEST_F(TutorialTest, TheBoardIsOpenWhereTheLatestCutoutsSay) {
    // The level's own tutorials would bring cutouts of their own.
    Tutorials().SetEnabled(false);
    Play();
    TutorialInputLock lock;
    // The lock learns of cutouts from the events, so it has to listen before the first one is
    // sent.
    lock.Initialize();
    BoardTilesTutorialCutout tile({{{2, 2}, {}, true}});
    // The second tile lies off the board and must not widen the box.
    BoardTilesTutorialCutout padded({{{4, 4}, {0.25f, 0, 0.25f, 0.5f}, true}, {{99, 0}, {}, true}});
    Norvex::ShowTutorialOverlay show;
    show.cutouts = {&tile};
    Services::Event()->Dispatch(show);
    Norvex::UpdateTutorialOverlayCutouts update;
    update.NewCutouts = {&padded};
    Services::Event()->Dispatch(update);
    Step(2);
    const Rect one = tile.GetBoundingBox(), other = padded.GetBoundingBox();
    // The paddings are shares of a tile: the height is 1 + 0 + 0.5 = 1.5 tiles. The left edge lies
    // two columns further on, less the padding of 0.25, which makes 1.75 tiles.
    EXPECT_NEAR(other.height, 1.5f * one.height, 0.1f);
    EXPECT_NEAR(other.x - one.x, 1.75f * one.width, 0.1f);
    EXPECT_TRUE(lock.Allows(one.Min()) && lock.Allows(other.Center()));
    // The lower corner belongs to the cutout and the upper one does not. The first tile is still
    // open because the update did not ask to clear older cutouts.
    EXPECT_FALSE(lock.Allows(one.Max()));

    update.ClearOlderCutouts = true;
    Services::Event()->Dispatch(update);
    EXPECT_FALSE(lock.Allows(one.Center()));
    // The second reset finds nothing left to clear and must change nothing.
    for (int turn = 0; turn < 2; ++turn)
        Services::Event()->Dispatch(Norvex::ResetTutorialComponents(true));
    EXPECT_FALSE(lock.Allows(other.Center()));
}

TEST_F(TutorialTest, ACommandWaitsUntilAMessageHasGone) {
    const std::function<void(Norvex::AbstractPopup &)> ways[] = {
        &Norvex::AbstractPopup::Affirmative, &Norvex::AbstractPopup::Close,
        // The next two clear all popups, as a link into the game does.
        [](Norvex::AbstractPopup &) { Services::Popup()->ClearPopups(); },
        [](Norvex::AbstractPopup &) { Services::Popup()->ClearPopups([] {}); }};
    for (const auto &leave : ways) {
        Services::Popup()->SetNextPopup(std::make_shared<BasicMessagePopupConfig>());
        Step(30);
        // Asked for while the message is up. The screen may be shaded only once the message has
        // gone, whichever way it went.
        Tutorials().ShowTutorial(Tutorial("Bomb"));
        Step(5);
        EXPECT_FALSE(IsShaded());
        leave(*Services::Popup()->CurrentPopup());
        Step(20);
        EXPECT_TRUE(IsShaded());
        // Ends the tutorial, so that the next way starts with an unshaded screen.
        Services::Event()->Dispatch<JumpToEpisode>();
        Step();
    }
}

TEST_F(TutorialTest, ALevelsOwnTutorialIsTheOnlyOneAndItsStepsAreReported) {
    std::vector<int32_t> steps;
    Services::Event()->AddEventHandler<GameTutorialStepEvent>([&](GameTutorialStepEvent &event) {
        steps.push_back(event.stepNumber);
        EXPECT_EQ(event.TutorialType, "Ribbon");
    });
    // Without validators the tutorial can be shown whatever the player has done so far.
    Tutorial("Ribbon")->validators.clear();
    ContentLoader::Current().Load<LevelDefinition>("levels/001")->tutorialDefinition = Tutorial("Ribbon");
    Play();
    PressNext();
    Step(60);
    EXPECT_TRUE(IsPlaying());
    EXPECT_EQ(steps, (std::vector{700, 701, 702, 703}));

    Leave();
    // The level still names its tutorial, but with tutorials off it must not hold up play.
    Tutorials().SetEnabled(false);
    Play();
    EXPECT_TRUE(IsPlaying());
}

TEST_F(TutorialTest, ALevelWaitsForATutorialOfAnotherPlacement) {
    Tutorials().SetLastCompletedTutorialLevel(2);
    // Nothing was marked by name here: completion follows from the level that was set, and "Spoon"
    // is not covered by it.
    EXPECT_TRUE(Tutorials().HasCompleted("Line") && Tutorials().HasCompleted("FTUE_ISLANDCANVAS_V2LAYOUT"));
    EXPECT_FALSE(Tutorials().HasCompleted("Spoon"));
    // Started just as the entrance is shown, so it runs while the level is about to begin.
    Services::Event()->OnNextDispatch<ShowGameEntrance>([] { Tutorials().ShowTutorial(Tutorial("Bomb")); });
    ChooseToPlay();
    Answer(CanvasViewType::PRE_LEVEL);
    // Far more frames than an entrance needs, so only the tutorial can be what keeps the level
    // waiting.
    Step(200);
    EXPECT_FALSE(IsPlaying());
    PressNext();
    StepUntilReady();
    EXPECT_TRUE(IsPlaying());
}

TEST_F(TutorialTest, TheMapIsAnsweredWhenItsTutorialsAreOver) {
    const auto map = Make<MapTutorialPlacement>(R"({"completedTrigger": "MapDone"})");
    // Named "Level", the placement shows the tutorials that were made for levels.
    map->SetName("Level");
    map->Register(Tutorials());
    int answers = 0;
    // The comparison counts as 1 or 0, so only the placement's own trigger is added up.
    Services::Event()->AddEventHandler<StateMachineTrigger>(
        [&](StateMachineTrigger &event) { answers += event.Trigger == "MapDone"; });
    Tutorial("Ribbon")->validators.clear();
    Services::Event()->Dispatch<CheckMapTutorials>();
    // Asking again while the tutorial runs must not earn a second answer: there is none until it
    // ends, and then just one.
    Services::Event()->Dispatch<CheckMapTutorials>();
    Step(30);
    EXPECT_EQ(answers, 0);
    Services::Event()->Dispatch<JumpToEpisode>();
    EXPECT_EQ(answers, 1);
    // With no steps there is nothing to wait for, and the answer comes during the dispatch itself.
    Tutorial("Ribbon")->steps.clear();
    Services::Event()->Dispatch<CheckMapTutorials>();
    EXPECT_EQ(answers, 2);
}

TEST_F(TutorialTest, LevelsAreComparedWhileAnOlderOneIsPlayedAgain) {
    Player().SetUnlockedLevel(5);
    ChooseAnyLevel(3);
    // The chosen level is 3 and the unlocked one is 5. Thus 3 > 3 fails, and 5 > 3 holds when the
    // unlocked level is compared. The last row fails although 3 and 5 are both below 9, because
    // the level being played is not the unlocked one.
    const std::pair<std::string_view, bool> cases[] = {
        {R"({"level": 3, "validLevelBundles": ["003"]})", true},
        {R"({"level": 3, "validLevelBundles": ["004"]})", false},
        {R"({"level": 3, "op": "GreaterThan"})", false},
        {R"({"level": 3, "op": "GreaterThan", "levelType": "UnlockedLevel"})", true},
        {R"({"level": 9, "op": "LessThan", "levelType": "CurrentAndUnlockedLevelPlayed"})", false}};
    for (const auto &[json, holds] : cases)
        EXPECT_EQ(Make<LevelTutorialValidator>(json)->IsValid(), holds) << json;
    Player().GetComponent<ILevelProgressionManager>()->SwitchModel(WorldType::RAINBOW_RUN, false, false);
    EXPECT_FALSE(Make<LevelTutorialValidator>(R"({"level": 3})")->IsValid()) << "it numbers its levels anew";
}

TEST_F(TutorialTest, ACardShowsUntilItsButtonWasPressedAndPaysOnce) {
    Norvex::TutorialConfig::TutorialData card;
    card.id = "Welcome";
    card.level = 4;
    card.asset = WeakReference("tutorials/Card");
    card.text = "tutorial_next";
    card.rewards = {{"SpoonBooster", 2}};
    // The cards are put into the shared config before the manager that reads it is made.
    ContentLoader::Current().Load<Norvex::TutorialConfig>("tutorials/Cards")->tutorials = {card};
    Norvex::TutorialManager cards(Player(), *Services::Event(), *Services::Asset(),
                                  Services::GetLogger<Norvex::TutorialManager>(), WeakReference("tutorials/Cards"));
    // Frames pass before the event as well as after it, so an earlier card can go before the new
    // one is looked for. Returns null when no card is shown.
    const auto buttonAtLevel = [&](int64_t level) {
        Step(5);
        Norvex::TutorialProgressEvent progress;
        progress.level = level;
        Services::Event()->Dispatch(progress);
        Step(5);
        return SceneObject::Find("Done");
    };
    const ICurrency &spoons = *Player().GetComponent<Inventory>()->GetCurrency("SpoonBooster");
    const int32_t before = spoons.Quantity();
    EXPECT_FALSE(buttonAtLevel(3));
    const SceneObject *button = buttonAtLevel(4);
    ASSERT_TRUE(button);
    button->GetComponent<Button>()->Click();
    EXPECT_FALSE(buttonAtLevel(4));

    // As if the game had ended before the tutorial was saved as completed.
    Player().Tutorials().ResetCompletion(card.id);
    EXPECT_TRUE(buttonAtLevel(4));
    // The card was shown twice but the reward was paid once: 2 more than before, not 4.
    EXPECT_EQ(spoons.Quantity(), before + 2);
}

}

}
