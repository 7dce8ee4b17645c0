/*
 * Checks tutorial triggers by letting them end a real tutorial, and commands and validators by
 * what they do to the scene or answer. For a trigger, a tutorial of one step is shown, something
 * happens, and the manager is asked whether it is still running. Commands are executed directly,
 * always for a portrait screen. The assets live as long as the fixture, because steps and triggers
 * are handed around as plain pointers.
 */
#include "Game/GameFixture.h"
#include "Game/Tutorials/OverlayTutorialCommands.h"
#include "Game/Tutorials/TutorialCommands.h"
#include "Game/Tutorials/TutorialTriggers.h"
#include "Game/Tutorials/TutorialValidators.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"

#include "Engine/UI/Tutorials/TutorialCommands.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Engine/UI/Tutorials/TutorialOverlay.h"
#include "Engine/UI/Tutorials/TutorialValidators.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"

// The triggers, commands and validators that none of the game's tutorials uses yet.
namespace Tarrowby {

namespace {

using Norvex::ServiceRef;
using Norvex::Services;

struct TutorialStepTest : GameTest {
    TutorialStepTest() {
        Player().SetUnlockedLevel(3);
        // Recorded before the manager is enabled, so "Spoon" already counts as done when tutorials
        // can first be shown.
        Player().Tutorials().MarkCompleted("Spoon");
        Manager().SetEnabled(true);
    }

    static Norvex::ITutorialManager &Manager() { return *ServiceRef<Norvex::ITutorialManager>(); }
    template <typename T>
    T *Keep(std::string_view json = "{}") {
        Owned<T> asset = CreateAsset<T>();
        // A named copy keeps the fields alive through the loop; the parse result itself ends with
        // this line.
        const Dictionary fields = Json::Parse(json).AsDictionary();
        for (const auto &[name, value] : fields)
            SetField(asset.get(), name, value);
        // Taken before the owner moves into the list. When the list grows it moves the owners and
        // not the assets, so the pointer stays good until the fixture ends.
        T *kept = asset.get();
        assets.push_back(std::move(asset));
        return kept;
    }
    template <typename T>
    T *Trigger() {
        T *trigger = Keep<T>();
        trigger->Register(Manager());
        return trigger;
    }
    // Whether the happening ends a step that waits for the trigger.
    bool Fires(Norvex::BaseTutorialTrigger *trigger, const Action &happening, const std::string &context = {}) {
        const auto tutorial = Keep<Norvex::TutorialDefinition>();
        tutorial->context = context;
        // The step has no commands, only the trigger that can end it, and after it the tutorial is
        // over.
        tutorial->steps = {{{}, trigger}};
        Manager().ShowTutorial(tutorial);
        trigger->SetEnabled(true);
        happening();
        Step(30);
        // Switched off again because tests use one trigger several times, and it must not hear
        // what happens between two calls.
        trigger->SetEnabled(false);
        // A trigger that stayed silent leaves its tutorial running when this returns false.
        return !Manager().IsRunning();
    }
    template <typename Command, typename F>
    void Run(std::string_view field, const F &value) {
        Command *command = Keep<Command>();
        // Written as a typed value, for fields such as component ids that the tests do not spell
        // in JSON.
        FieldOf<F>(command, field) = value;
        Run(command);
    }
    void Run(Norvex::BaseTutorialCommand *command) {
        int completions = 0;
        command->Execute(&Manager(), Services::Event().Get(), ScreenOrientation::Portrait, [&] { ++completions; });
        // A command may need some frames to complete, so the count is read only after them.
        Step(5);
        EXPECT_EQ(completions, 1);
    }

    std::vector<Owned<DataAsset>> assets;
};

TEST_F(TutorialStepTest, TriggersOfALevelHearOnlyWhatTheyWaitFor) {
    const auto tapped = Trigger<BlockTappedTrigger>();
    const auto seeker = Trigger<SeekerTappedTrigger>();
    const auto booster = Trigger<BoosterCompleteTrigger>();
    const Action cancel = [] { Services::Event()->Dispatch<BoosterUseCanceledEvent>(); };
    EXPECT_FALSE(Fires(booster, cancel));
    // The silent trigger has left its tutorial running, and that must be gone before the level
    // starts.
    Manager().Reset(true);
    Play();
    EXPECT_TRUE(Fires(booster, cancel));

    for (const bool isTap : {false, true}) {
        // The flag is added to the coordinate, 3 + 0 and then 3 + 1, so the second pass finds a
        // block that the first has not broken.
        const MatchGame::BlockModel &block = *Board().Board().TryGetBlockModel({3, 3 + isTap, 1});
        MatchGame::SeekerDetach detach;
        detach.key = block.key;
        detach.tapped = isTap;
        EXPECT_EQ(Fires(seeker, [&] { Board().Commands().Resolve(detach); }), isTap);
        MatchGame::BreakBlock broken;
        broken.block = &block;
        // Only this property tells a break by a tap from any other break of the block.
        if (isTap)
            broken.breakContext.propertyCheck = MatchGame::Properties::Key::BreakableTap;
        EXPECT_EQ(Fires(tapped, [&] { Board().Commands().Resolve(broken); }), isTap);
    }

    Leave();
    EXPECT_FALSE(Fires(booster, cancel));
}

TEST_F(TutorialStepTest, TriggersOfViewsHearOnlyTheViewOfTheTutorial) {
    ReloadMap();
    const Action openAndClose = [this] {
        ServiceRef<GameController>()->PlayLevel(Player().UnlockedLevel());
        Answer(CanvasViewType::PRE_LEVEL, false);
    };
    for (Norvex::BaseTutorialTrigger *trigger : std::initializer_list<Norvex::BaseTutorialTrigger *>{
             Trigger<PopupClosedTrigger>(), Trigger<CanvasViewHideCompleteTrigger>()}) {
        // The context names the view that the tutorial belongs to. Another view's name keeps the
        // trigger silent when the pre-level popup closes, while an empty context lets it fire.
        EXPECT_FALSE(Fires(trigger, openAndClose, "WinLevelPopup"));
        EXPECT_TRUE(Fires(trigger, openAndClose, "PreLevelPopup"));
        EXPECT_TRUE(Fires(trigger, openAndClose));
    }
}

TEST_F(TutorialStepTest, CommandsHideShowAndLightWhatTheyName) {
    Play();
    Norvex::AbstractTutorialComponent *goals = Manager().GetComponent("hud/GoalsCard");
    ASSERT_TRUE(goals);
    const Norvex::ComponentDataId id{WeakReference("hud/GoalsCard"), {}};
    // Run executes for a portrait screen, so the landscape id must have no effect and the card
    // stays.
    Run<Norvex::HideComponentTutorialCommand>("landscapeComponentId", id);
    EXPECT_TRUE(goals->Host()->IsActiveSelf());
    Run<Norvex::HideComponentTutorialCommand>("portraitComponentId", id);
    EXPECT_FALSE(goals->Host()->IsActiveSelf());
    Run<Norvex::ShowComponentTutorialCommand>("portraitComponentId", id);
    EXPECT_TRUE(goals->Host()->IsActiveSelf());

    Run(Keep<ShowOverlayTutorialCommand>());
    const auto &overlay = *SceneObject::Find("Shade")->GetComponent<Norvex::TutorialOverlay>();
    // The overlay has no cutout yet and refuses input at the card. Once the card is named as a
    // cutout, the same point is open.
    EXPECT_FALSE(overlay.AllowInput(goals->GetBoundingBox().Center()));
    Run<UpdateTutorialOverlayCutoutsCommand>("cutoutComponentsPortrait", std::vector{id});
    EXPECT_TRUE(overlay.AllowInput(goals->GetBoundingBox().Center()));

    Run(Keep<ExitPlayGameBehaviourTutorialCommand>());
    EXPECT_NE(State(), MatchGame::InputState::SWAP);
}

TEST_F(TutorialStepTest, ValidatorsKnowBoostersAndRunningTutorials) {
    // Without "isLocked" the validator asks for a booster that is unlocked. The second row asks
    // the opposite about the same booster and so must fail.
    const std::pair<std::string_view, bool> cases[] = {{R"({"boosterName": "SpoonBooster"})", true},
                                                       {R"({"boosterName": "SpoonBooster", "isLocked": true})", false},
                                                       {R"({"boosterName": "ForkBooster"})", false}};
    for (const auto &[json, holds] : cases)
        EXPECT_EQ(Keep<BoosterLockedTutorialValidator>(json)->IsValid(), holds) << json;

    const auto running = Keep<Norvex::TutorialRunningValidator>(R"({"isRunning": true})");
    EXPECT_FALSE(running->IsDataValid(nullptr));
    // Called for what it leaves behind: no power gets ready, so the tutorial is still running for
    // the next check.
    Fires(Trigger<PowerReadyTrigger>(), {});
    EXPECT_TRUE(running->IsDataValid(nullptr));
}

}

}
