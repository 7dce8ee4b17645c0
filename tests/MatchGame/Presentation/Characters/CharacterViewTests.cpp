/*
 * Plays a character that sits on a block and checks how its waves, idle breaks, glances and board
 * effects follow commands and time. Begin loads the look, starts the board and counts waves
 * through a callback; Animate sends a command whose completion is counted, and Run lets the frames
 * pass. What a test needs beyond that, such as another block, has to be defined before Begin,
 * because Begin calls Start.
 */
#include "MatchGame/Presentation/Characters/CharacterView.h"

#include "MatchGame/Commands/CharacterCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Effects/BreakEffectDefinition.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/PresentedBoard.h"

#include "Hostside/Scene/Template.h"

namespace MatchGame {

namespace {

// Red pieces carry a character that waves for 0.2 s.
struct CharacterTest : PresentedBoardTest {
    CharacterTest() {
        Write("Idle", R"({"type": "Norvex.TriggerAnimatorViewParameter"})");
        // The wave is over when its clip of 0.2 s ends, so completions are expected then and not
        // when the trigger is set.
        Write("States", R"({"type": "AnimatorController",
            "parameters": {"Wave": "trigger", "Glad": false, "eye_x": 0.0, "eye_y": 0.0},
            "states": [{"name": "Idle", "to": {"Wave": "Wave"}},
                       {"name": "Wave", "clip": "#wave", "to": {"Idle": "end"},
                        "behaviours": [{"type": "Norvex.TriggeredStateExitBehavior", "trigger": "Wave"}]}],
            "#wave": {"type": "AnimationClip", "animate": {".": {"scale": {"0": 2, "0.2": 1}}}}})");
        UseHandler("AnimateCharacter");
        UseHandler("LookTarget");
        UseHandler("TeleportBlock", R"({"animTeleportOutCharacter": "Wave"})");
    }
    // The fields are JSON members without braces, put in after a comma, so at least one is
    // expected. The character belongs to the view at (0, 0), which exists only after Start, so the
    // callback is set last.
    CharacterView &Begin(const std::string &fields) {
        const Template *look = Load<Template>("Mouse", R"({"type": "Template", "object": {
            "components": {"BlockView": {"characterView": "Mouse"}},
            "children": [{"name": "Mouse", "components": {"Animator": {"controller": "States"},
                                                          "CharacterView": {"idle": "Idle", )" +
                                                           fields + "}}}]}}");
        test.DefineBlock('M', "Mouse").baseView = look->Root()->GetComponent<BlockView>();
        Start({"MG"});
        CharacterView &character = *ViewAt(0, 0)->characterView;
        character.SetAnimationCallback(*wave, [this] { waves++; });
        return character;
    }
    // Counts 60 frames to a second and drops a fraction of a frame.
    void Run(double seconds) { Step(static_cast<int>(seconds * 60)); }
    void Animate(const Norvex::AnimatorViewParameter *parameter, const Norvex::AnimatorValue &value = {}) {
        board->ExecuteCommand<AnimateCharacter>([this] { completions++; }, *test.At(0, 0), 0u, parameter, value, true);
    }

    using Parameter = Norvex::AnimatorViewParameter;
    Parameter *wave = Load<Parameter>("Wave", R"({"type": "Norvex.TriggerAnimatorViewParameter"})");
    Parameter *glad = Load<Parameter>("Glad", R"({"type": "Norvex.BoolAnimatorViewParameter"})");
    int waves = 0;
    int completions = 0;
};

TEST_F(CharacterTest, WhoWaitsForAnAnimationIsToldOnce) {
    // Equal bounds fix the idle pause at 0.1 s, which is shorter than a wave, so idling falls into
    // the waits and must not complete them early or twice.
    CharacterView &character = Begin(R"("idleMinS": 0.1, "idleMaxS": 0.1)");
    character.TriggerCharacterAnimation(*wave, [this] { completions++; });
    Run(0.4);
    Animate(wave);
    // The second wave is halfway through, so the count is still 1.
    Run(0.1);
    EXPECT_EQ(completions, 1);
    Run(0.3);
    EXPECT_EQ(completions, 2);

    // The handler was given Wave as the animation for leaving, which makes this the third wave.
    board->ExecuteCommand<TeleportBlock>([this] { completions++; }, *test.At(0, 0), 0u, true, true);
    Run(0.4);
    EXPECT_EQ(std::pair(waves, completions), std::pair(3, 3));
}

// Glad goes off after 1 s and starts the idle pause of 2 s again, so the break is due at 3 s and
// not at 2 s. At 2.8 s there is no wave yet; by 4.3 s the three repeats of 0.2 s are through. With
// the loop off, 3 more seconds bring none.
TEST_F(CharacterTest, TakesBreaksAndSwitchesItselfBack) {
    CharacterView &character = Begin(R"("idleMinS": 2, "idleMaxS": 2,
        "idleBreaks": [{"animationParameter": "Wave", "minRepeats": 3, "maxRepeats": 3}],
        "selfToggleAnims": [{"animationParameter": "Glad", "time": 1}])");
    Animate(glad, true);
    Run(0.9);
    EXPECT_EQ(completions, 1);
    EXPECT_TRUE(character.Animator()->GetBool("Glad"));
    Run(1.9);
    EXPECT_FALSE(character.Animator()->GetBool("Glad"));
    EXPECT_EQ(waves, 0) << "Switching back has put the break off";
    Run(1.5);
    EXPECT_EQ(waves, 3);
    character.IdleLoopEnable(false);
    Run(3);
    EXPECT_EQ(waves, 3);
}

TEST_F(CharacterTest, ItsEyesGoAndComeBack) {
    // The eyes are set in the character's own frame: facing W, a direction (x, y) becomes (y, -x).
    // E is therefore (0, -1), and a target at (2, 3) gives (3, -2).
    CharacterView &character =
        Begin(R"("orientation": "W", "lookDirectionAnims": [{"animationParameter": "Wave", "direction": "E"}])");
    const auto eyes = [&] {
        return Vector2(character.Animator()->GetFloat("eye_x"), character.Animator()->GetFloat("eye_y"));
    };
    Animate(wave);
    Run(0.2);
    EXPECT_EQ(eyes().x, 0);
    EXPECT_LT(eyes().y, -0.8f);
    Run(0.4);
    EXPECT_LT(eyes().Magnitude(), 0.2f);

    board->ExecuteCommand<LookTarget>({}, *test.At(1, 0), 0u);
    // Only the view moves, not the block on the board, so the eyes must follow the view.
    ViewAt(1, 0)->GetTransform()->SetPosition({2, 3, 0});
    Run(1);
    EXPECT_EQ(eyes(), Vector2(3, -2));
    board->DiscardBlockView(test.At(1, 0)->key);
    Run(0.6);
    EXPECT_LT(eyes().Magnitude(), 0.5f);
}

// The effect hits the wall at (1, 0) once and takes it from 3 layers to 2. If each sync added
// another listener, a single wave would take more.
TEST_F(CharacterTest, ABoardEffectFiresOnceHoweverOftenTheBoardIsSynced) {
    Write("Kick", R"({"type": "MatchGame.ShapeEffectorDefinition", "effectDefinition": "#Hit",
        "shape": {"roots": [{"position": [1, 0]}]},
        "#Hit": {"type": "MatchGame.BreakEffectDefinition", "propertyCheck": "Breakable"}})");
    test.DefineBlock('G', "Wall", {{Properties::Key::Breakable, 1}}, 3).baseView = pieceView;
    Begin(R"("boardEffects": [{"animationParameter": "Wave", "boardEffect": "Kick"}])");
    board->SyncCharacterEffectsControllerWithModel();
    board->SyncCharacterEffectsControllerWithModel();
    Animate(wave);
    Run(0.5);
    EXPECT_EQ(test.At(1, 0)->GetHp(true), 2);
}

}

}
