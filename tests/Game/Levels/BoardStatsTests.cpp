/*
 * Checks what is counted during a level and which of those counts are kept with the player when
 * the level ends. The fixture starts a level and shows single commands on its board, so the counts
 * rise without real moves being made. Counts then gives the numbers of the running level, and
 * Saved reads those that a win or a loss has moved into the player's stats. Whether anything moves
 * depends on the end event, on the live events that are running and on the world being played.
 */
#include "Game/BoardPieces.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Stats.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Hostside/Scene/ContentLoader.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;

namespace {

struct BoardStatsTest : GameTest {
    BoardStatsTest() { Play(); }

    IBoardStatsCollector &Counts() { return *Norvex::ServiceRef<IBoardStatsCollector>(); }
    int32_t Broken(std::string_view block, std::string_view variant = IBoardStatsCollector::AnyVariant) {
        return Counts().GetBlocksCollectedByName(block, variant);
    }
    // Breaks one block of the kind, and has it counted as this amount.
    void Break(int32_t amount, Properties::Key cause = Properties::Key::Breakable, std::string_view kind = "Piece") {
        // The search doesn't stop at a match, so the last block of the kind is taken. The name of
        // its first variant is kept in color, with which the tests then ask for counts by variant.
        // The next Break overwrites it.
        const BlockModel *found = nullptr;
        Board().Board().ForEachBlock([&](const BlockModel &block) {
            if (block.name.Text() == kind)
                found = &block;
        });
        ASSERT_TRUE(found);
        color = found->variants[0].name.Text();
        BreakContext context;
        context.propertyCheck = cause;
        context.numStatsToAdd = amount;
        context.targetDefinition = BlockNamed(kind).Get();
        Board().ExecuteCommand<BreakBlock>({}, *found, context, 0u, false);
    }
    void MakeCombo(std::string_view first, std::string_view second) {
        Combo combo;
        combo.block0 = BlockNamed(first);
        combo.block1 = BlockNamed(second);
        Board().ExecuteCommand<MadeCombo>({}, DualVector2(), combo, 0u);
    }
    void Match(std::string shape) {
        Board().ExecuteCommand<MatchedBlocks>({}, MatchBlockData{.matchType = std::move(shape)}, nullptr, 0u);
    }
    // A name that was never saved reads as 0, so tests can't tell a missing entry from a zero.
    int32_t Saved(std::string_view group, std::string_view name) {
        return Lenient<int32_t>(DictionaryAt(Player().GetComponent<Stats>()->Board(), group), name).value_or(0);
    }

    std::string color;
};

TEST_F(BoardStatsTest, CountsWhatHappensOnTheBoard) {
    EXPECT_GT(Counts().GetBlocksSpawnedByName("Piece", IBoardStatsCollector::AnyVariant), 40);
    // The amounts add up to 2 + 0 + 1 = 3. A block broken by a tap counts as broken and as tapped.
    Break(2);
    Break(0);
    Break(1, Properties::Key::BreakableTap);
    EXPECT_EQ(Broken("Piece"), 3);
    EXPECT_EQ(Broken("Piece", color), 3);
    EXPECT_EQ(Counts().GetBlocksTappedByName("Piece", color), 1);
    EXPECT_EQ(Counts().TappablesTapped(), 1);
    Services::Event()->Dispatch<Norvex::TutorialFinished>();
    EXPECT_EQ(Counts().TutorialsShown(), 1);

    // Row4 is the one match of four and Column5 the one of five, while TeeN and CornerES both go
    // to the T and L count. Row3 only adds to the total of 5.
    for (const char *shape : {"Row4", "Column5", "TeeN", "CornerES", "Row3"})
        Match(shape);
    EXPECT_EQ(Counts().MatchesMade(), 5);
    EXPECT_EQ(Counts().Match4sMade(), 1);
    EXPECT_EQ(Counts().Match5sMade(), 1);
    EXPECT_EQ(Counts().MatchTLsMade(), 2);

    // The key does not depend on who was moved onto whom.
    MakeCombo("LineVertical", "Bomb");
    MakeCombo("Bomb", "LineVertical");
    EXPECT_EQ(Counts().GetCombosByName("BombLineVertical"), 2);
    EXPECT_EQ(Counts().CombosMade(), 2);
}

TEST_F(BoardStatsTest, TheRulesKnowHowExplosiveALevelIs) {
    AddBoosterToBoard bomb;
    bomb.BoosterName = "BombBreakerBooster";
    Services::Event()->Dispatch(bomb);
    // The bomb needs time to reach the board. Without one there, Break would find no block of that
    // kind and fail.
    Step(60);
    Break(3);
    // The bomb adds its 1 to the 3 pieces broken before.
    Break(1, Properties::Key::Breakable, "Bomb");
    EXPECT_EQ(Board().GetSimulator().Services().Explosiveness(), 4);
    EXPECT_EQ(Broken("Piece"), 4) << "A coloured bomb counts as a piece, as it does for the goals of a level";
}

TEST_F(BoardStatsTest, OnlyAFirstWinIsKeptForEver) {
    // Holds whether the level was won, then whether the player moved up.
    std::vector<std::pair<bool, bool>> saved;
    Services::Event()->AddEventHandler<BoardStatsSaved>(
        [&](BoardStatsSaved &event) { saved.emplace_back(event.wonLevel, event.levelingUp); });
    Break(2);
    MakeCombo("Bomb", "Rainbow");
    Counts().OnPower("Whisk");
    LevelPreWinEvent win;
    win.isLevelingUp = true;
    Services::Event()->Dispatch(win);
    EXPECT_EQ(Saved("Piece", color), 2);
    EXPECT_EQ(Saved("CombosInfo", "BombRainbow"), 1);
    EXPECT_EQ(Saved("PowersInfo", "Whisk"), 1);

    // The win has closed the counts, so Broken stays at 2 however much the board still breaks.
    Break(5);
    EXPECT_EQ(Broken("Piece"), 2) << "What follows a win doesn't count";
    win.isLevelingUp = false;
    // The second win doesn't move the player up. It is still announced, as the pair of true and
    // false shows, but the saved 2 stays as it is.
    Services::Event()->Dispatch(win);
    EXPECT_EQ(Saved("Piece", color), 2);
    EXPECT_EQ(saved, (std::vector<std::pair<bool, bool>>{{true, true}, {true, false}}));
}

TEST_F(BoardStatsTest, CollectionsMayCountReplaysAndLosses) {
    // An event model with the interfaces that let it ask for lost and replayed levels. The flags
    // set below decide which of the two it really wants.
    struct Collection : FakeEventModel, IBaseCollectionEvent, ICanProgressOnLoss, ICanProgressOnAlreadyBeatenLevels {
        FAKE_PROPERTY(std::string, ObjectType)
        FAKE_PROPERTY(std::string, Variant)
        FAKE_PROPERTY(int32_t, Amount)
        FAKE_PROPERTY(bool, CanMakeProgressOnLevelWin)
        FAKE_PROPERTY(bool, CanProgressOnLoss)
        FAKE_PROPERTY(bool, CanProgressOnAlreadyBeatenLevels)
        int32_t GetCount(bool) const override { return 0; }
    };
    const auto events = std::make_shared<FakeEventModelManager>();
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    Break(3);
    // Two events want the same pieces, so that a sum made per event would show up as 6 in place of
    // 3.
    for (const char *id : {"one", "other"}) {
        auto &event = events->Add<Collection>(id);
        event.theObjectType = "Piece";
        event.theVariant = color;
        event.theCanProgressOnLoss = true;
    }
    // This win counts as a replay, which neither event has asked for yet.
    Services::Event()->Dispatch<LevelPreWinEvent>();
    EXPECT_EQ(Saved("Piece", color), 0) << "They count lost levels only";

    LevelLoseEvent loss;
    loss.levelNumber = Player().UnlockedLevel();
    Services::Event()->Dispatch(loss);
    EXPECT_EQ(Saved("Piece", color), 3) << "Once, though two events want them";
    // The pieces are saved under their own variant, not under the one that stands for all.
    EXPECT_EQ(Saved("Piece", IBoardStatsCollector::AnyVariant), 0);

    // One event that wants replays is enough. The 3 pieces are then saved again on top of the 3
    // from the loss.
    dynamic_cast<Collection *>(events->AllEvents().front())->theCanProgressOnAlreadyBeatenLevels = true;
    Services::Event()->Dispatch<LevelPreWinEvent>();
    EXPECT_EQ(Saved("Piece", color), 6);
}

TEST_F(BoardStatsTest, LevelsInTheWorldOfAnEventDontCount) {
    LevelPreWinEvent win;
    win.isLevelingUp = true;
    // A normal win comes first, so the counter is in the state that a finished level leaves
    // behind. The handler is added only afterwards and doesn't see this one.
    Services::Event()->Dispatch(win);

    int saved = 0;
    Services::Event()->AddEventHandler<BoardStatsSaved>([&] { ++saved; });
    Norvex::ServiceRef<ILevelProgressionManager>()->SwitchModel(WorldType::TIER_CHALLENGE, true, false);
    // The world is switched before the level is reported as loaded, so that the new level begins
    // in the world of the event.
    Services::Event()->Dispatch<LevelLoadComplete>();
    Break(2);
    Services::Event()->Dispatch(win);
    LevelLoseEvent loss;
    loss.levelNumber = Player().UnlockedLevel();
    Services::Event()->Dispatch(loss);
    // None of the three can be below zero, so a sum of 0 means that each of them is 0.
    EXPECT_EQ(Broken("Piece") + Saved("Piece", color) + saved, 0);
}

}
