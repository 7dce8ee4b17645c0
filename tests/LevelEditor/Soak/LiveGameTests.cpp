/*
 * Plays levels of the whole game through LevelPlayer, frame by frame, and checks the statistics,
 * moves and state that come out. ConfigFor makes the settings of one game, Begin starts it, and
 * StepUntil drives the frames until a condition holds; Play joins the last two. PlayLevel returns
 * its Stats before the game is over, so final values may be read only after onComplete has set
 * isOver. The fixture's player, finder and workbench are shared by all games of a test, so
 * whatever one game changes there also holds for the next.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/GameFixture.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Player/Inventory.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Plugins/Hooks.h"
#include "LevelEditor/Soak/LevelPlayerLite.h"
#include "LevelEditor/Soak/SoakTesterPlayer.h"

#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Scene/ContentLoader.h"

namespace LevelEditor {
namespace {

using StatType = SoakGameStats::StatType;

// A power that never comes to its end.
struct EndlessPower {
    // Reports the power as active and calls no other handler, so whoever waits for its end would
    // wait for ever. The game has to give up by itself, which EndsWhateverGoesWrong checks.
    static void Try(SoakGameStats *, LevelPlayer::PowerStatusHandlers *handlers) { handlers->OnActive(); }
    static void Describe(TypeDescription<EndlessPower> type) { type.Mark(Hooks<&EndlessPower::Try>()); }
};
// This name must equal the typeNamespace that EndsWhateverGoesWrong registers under the key
// "Endless", or the hook "Try" would not be found there.
DESCRIBED_TYPE(EndlessPower, "Tests.EndlessPower")

// The whole game, played automatically.
struct LiveGameTest : Tarrowby::GameTest {
    // The members further down have initialisers, so workbench, finder and player already exist
    // when this body runs.
    LiveGameTest() {
        PexlarConfig::SetInstance(workbench.Get());
        player->moveAISettings = ContentLoader::Current().Load<MoveAISettings>("pexlar/move-ai/Settings");
        player->availableBoardMovesHelperDefinition = finder;
        // The handler stays on the player for all games of a test, so moves would grow from game
        // to game if Begin did not clear it. A line holds both cells, the board hash and the
        // score, which makes two games comparable move by move. The score has to stay last, as a
        // test looks at the end of the final line.
        player->madeMoveEvent.Add([this](const MoveEventInfo &move) {
            const auto &[from, to] = move.move.value();
            moves.push_back(
                Format("{0},{1} {2},{3} {4} {5}", from.x, from.y, to.x, to.y, move.boardHashInfo, move.score));
        });
    }

    // The level number is padded to three digits, so 2 gives "levels/002" and
    // "content/levels/002.json". Both seeds are fixed: two configurations of the same level differ
    // only in their mode, and a test that needs a certain course of the game gets it each time.
    std::shared_ptr<PlayConfig> ConfigFor(int32_t level, SoakTesterDefinition::PlayMode mode) {
        auto config = std::make_shared<PlayConfig>();
        config->levelDef =
            ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>(Format("levels/{0:000}", level));
        config->levelLoadInfo = SoakTesterLevelLoadInfo{.FullPath = Format("content/levels/{0:000}.json", level)};
        config->playMode = mode;
        config->seedOverride = 5;
        config->seedOverrideAI = 6;
        config->aiQuality = MoveAISettings::AIQuality::High;
        config->logMovesFlags = {SoakTesterDefinition::LogPerMoveFlags::BoardHash};
        // Both arguments are ignored on purpose: a game that was stopped or failed is over, too.
        // The handler refers to the fixture, which must therefore outlive the game.
        config->onComplete = [this](const LevelPlayer::Stats &, bool) { isOver = true; };
        return config;
    }
    // The flag and the moves are reset before PlayLevel, as a reset after it would wipe out
    // anything the new game had reported during that call.
    LevelPlayer::Stats Begin(const std::shared_ptr<PlayConfig> &config) {
        isOver = false;
        moves.clear();
        return player->PlayLevel(config);
    }
    // Gives up after 12,000 frames of 50 ms, which is ten minutes of game time, and then tells the
    // state of the flow and of the player. The condition is tested before each step, so nothing
    // moves if it already holds, and once more at the end, so it must not have side effects. A
    // failed ASSERT leaves only this function; the calling test goes on.
    template <typename Condition>
    void StepUntil(Condition condition) {
        for (int frame = 0; frame < 12'000 && !condition(); ++frame)
            Step(1, TimeSpan::FromMilliseconds(50));
        ASSERT_TRUE(condition()) << Flow().StateAnimator().CurrentState().name << " " << player->StatusString();
    }
    LevelPlayer::Stats Play(const std::shared_ptr<PlayConfig> &config) {
        const LevelPlayer::Stats stats = Begin(config);
        StepUntil([this] { return isOver; });
        return stats;
    }

    const Ref<PexlarConfig> workbench = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
    const Ref<MatchGame::AvailableBoardMovesHelperDefinition> finder =
        ContentLoader::Current().Load<MatchGame::AvailableBoardMovesHelperDefinition>("help/Moves#Finder");
    LevelPlayer *const player = SceneObject::New("Soak")->AddComponent<LevelPlayer>();
    std::vector<std::string> moves;
    bool isOver = false;
};

using enum SoakTesterDefinition::PlayMode;
using enum EControllerState;

}

// Plays the same level with the same seeds once live and once blind, and expects equal moves,
// board hashes and scores, not merely an equal result. A rule that only one of the two ways of
// playing follows shows up as the first line that differs.
TEST_F(LiveGameTest, GoesLikeABlindOneOfTheSameSeeds) {
    // The scenario with extra moves keeps the level's own colours, as other colours would make the level too easy.
    const SessionScenario longer{.extraMovesDB = 5, .useRuntimeColorGenerator = false},
        otherColors{.useRuntimeColorGenerator = true};
    SessionScenario boosted = longer;
    boosted.pregameBoosters = {PreGameBoosterInfo("PlusFiveMovesBooster")};
    // The first element spells out its type, from which the type of the list is deduced; the
    // others can then be written in braces.
    for (const auto &[level, scenario] : {std::pair(2, std::optional<SessionScenario>()),
                                          {20, std::nullopt},
                                          {16, longer},
                                          {16, boosted},
                                          {16, otherColors}}) {
        SCOPED_TRACE(level);
        const auto configFor = [&](SoakTesterDefinition::PlayMode mode) {
            auto config = ConfigFor(level, mode);
            config->scenario = scenario;
            // Six moves are meant to run out before the goals are reached, so that the extra moves
            // of the scenario come into play. The check of DB_EXTRA_MOVES_MADE below fails if they
            // don't.
            if (scenario)
                dynamic_cast<Tarrowby::LevelDefinition &>(*config->levelDef).modelPrototype.movesLeft = 6;
            return config;
        };
        const LevelPlayer::Stats live = Play(configFor(LiveModeAI));
        // Has to be a copy, because the blind game clears moves when it begins.
        const std::vector<std::string> liveMoves = moves;
        const LevelPlayer::Stats blind = Play(configFor(Blind));
        EXPECT_EQ(live->errorString + blind->errorString, "");
        EXPECT_FALSE(moves.empty());
        EXPECT_EQ(liveMoves, moves);
        for (const StatType stat :
             {StatType::GAME_WON, StatType::GAME_LOST, StatType::GAME_WON_DB, StatType::MOVES_MADE,
              StatType::DB_EXTRA_MOVES_MADE, StatType::MOVES_LEFT, StatType::SCORE, StatType::DB_SCORE,
              StatType::GOALS_LOSS, StatType::AVAIL_MATCHES, StatType::LEVEL_MOVES})
            EXPECT_EQ(live->GetStat(stat), blind->GetStat(stat)) << int(stat);
        // Extra moves must be made exactly when the scenario grants some: in the cases with
        // extraMovesDB 5, but not in those without a scenario.
        EXPECT_EQ(live->GetStat(StatType::DB_EXTRA_MOVES_MADE) > 0, scenario && scenario->extraMovesDB > 0);
        using Move = SoakMoveStats::StatType;
        // An ASSERT, since the loop below uses the index of one list for both.
        ASSERT_EQ(live->perMoveStats.size(), blind->perMoveStats.size());
        for (size_t move = 0; move < live->perMoveStats.size(); ++move) {
            for (const Move stat : {Move::GOALS_LEFT, Move::PIECES_BROKEN, Move::GOALS_1})
                EXPECT_EQ(live->perMoveStats[move].GetStat(stat), blind->perMoveStats[move].GetStat(stat)) << move;
        }
        // The last recorded move must end with the greater of the two scores, cut to a whole
        // number. The space in the pattern matters: without it, a score of 500 would also match a
        // line that ends in 1500.
        const float score = std::max(live->GetStat(StatType::SCORE), live->GetStat(StatType::DB_SCORE));
        EXPECT_THAT(liveMoves.back(), testing::EndsWith(Format(" {0}", static_cast<int32_t>(score))));
        EXPECT_TRUE(Flow().IsInState("Wait for Input"));
    }
}

// Reads several texts into the same object, so each step builds on what the previous one left.
// Values out of range are clamped, not refused: a timeScale of 25 becomes 10, and an extraWait of
// -3 becomes 0. A missing setting throws, but the values read before it stay, so a failed read can
// leave the object partly changed.
TEST(LevelPlayerLiteConfigTest, TakesAllOfItsSettingsOrSaysWhatIsMissing) {
    LevelPlayerLiteConfig config;
    const auto read = [&](std::string_view text) { config.FromObject(Json::Parse(text)); };
    read(R"({ "timeScale": 3 })");
    EXPECT_EQ(config.TimeScale, 1) << "Without the quality nothing is read";
    read(R"({ "autoStart": true, "aiQuality": "Low", "useStrategy": false, "autoFirePowers": false,
              "forceBypassTutorials": true, "timeScale": 25, "extraWait": -3 })");
    EXPECT_EQ(config.AiQuality, MoveAISettings::AIQuality::Low);
    EXPECT_EQ(config.TimeScale, 10);
    EXPECT_EQ(config.ExtraWait, 0);
    EXPECT_ANY_THROW(read(R"({ "autoStart": false, "aiQuality": "Medium", "useStrategy": true })"));
    EXPECT_EQ(config.AiQuality, MoveAISettings::AIQuality::Medium) << "What was read before stays";
    EXPECT_ANY_THROW(read(R"({ "autoStart": false, "aiQuality": "Best" })"));
}

TEST_F(LiveGameTest, GoesOnUntilTheLevelIsWonIfThatIsAsked) {
    const auto config = ConfigFor(16, LiveModeAI);
    dynamic_cast<Tarrowby::LevelDefinition &>(*config->levelDef).modelPrototype.movesLeft = 6;
    config->runType = SoakTesterDefinition::SessionType::RunUntilWin;
    // With this setting, the celebration waits for a tap.
    Norvex::Services::Config()->Get<Tarrowby::WendalSmallFeatureConfig>()->postFlowV2 = true;
    const LevelPlayer::Stats stats = Play(config);
    EXPECT_TRUE(stats->gameWon());
    // More moves than the six of the level prove that the game went on after they had run out, and
    // did not just win early.
    EXPECT_GT(stats->GetStat(StatType::MOVES_MADE), 6);
    EXPECT_FALSE(Levels().GetBoardController());
}

// A game that is only loaded counts as won although no move is made. The event shows that the
// level was really opened, as the statistics alone would not tell.
TEST_F(LiveGameTest, OnlyOpensTheLevelIfThatIsAsked) {
    const auto config = ConfigFor(3, LiveModeAI);
    config->runType = SoakTesterDefinition::SessionType::TestLoadOnly;
    bool wasShown = false;
    player->levelLoadedEvent.Add([&](const MatchGame::AbstractLevelDefinition &) { wasShown = true; });
    const LevelPlayer::Stats stats = Play(config);
    EXPECT_TRUE(wasShown && stats->gameWon());
    EXPECT_TRUE(moves.empty());
    EXPECT_FALSE(Levels().GetBoardController());
}

TEST_F(LiveGameTest, CanBeStoppedInEveryState) {
    std::optional<EControllerState> when;
    bool hasStopped = false;
    player->statusChangeEvent.Add([&](LevelPlayer &, EControllerState state) {
        // An empty optional equals no state, so after the reset the handler does nothing until the
        // next round. The reset comes before StopSession because stopping changes the state as
        // well, and the handler could otherwise be entered again and ask for a second stop.
        if (state == when) {
            when.reset();
            player->StopSession([&](bool stopped) { hasStopped = stopped; });
        }
    });
    for (const EControllerState state :
         {Startup, EControllerState::Idle, MakeMove, GetMoveAI, WaitForResolve, GameWon, Exit}) {
        SCOPED_TRACE(int(state));
        when = state;
        hasStopped = false;
        // If the game never came to the wanted state, it would end on its own and hasStopped would
        // stay false. The round for GameWon therefore depends on the fixed seeds of ConfigFor.
        const LevelPlayer::Stats stats = Play(ConfigFor(2, LiveModeAI));
        EXPECT_TRUE(hasStopped);
        EXPECT_TRUE(stats->gameComplete());
        EXPECT_FALSE(Levels().GetBoardController()) << "The map is back";
        EXPECT_TRUE(Tarrowby::SwapBlockController::ENABLE_DETECTION()) << "A person can play again";
    }
}

TEST_F(LiveGameTest, ASessionEndsOrGoesOnAfterAStoppedGame) {
    const Owned<SoakTesterDefinition> definition = CreateAsset<SoakTesterDefinition>("Watch");
    SoakSession session;
    auto *const runner = player->Host()->AddComponent<SoakTesterPlayer>();
    runner->Session = &session;
    runner->SoakSettings = definition.get();
    runner->LevelPlayer = player;
    int32_t begun = 0;
    bool hasEnded = false;
    runner->OnStartLevel = [&](bool) { ++begun; };
    runner->OnStopSessionEarly = [&] { hasEnded = true; };
    runner->SetLevelsToPlay({{.FullPath = "content/levels/002.json", .Name = "002"}});
    runner->StartTests();
    // The first round stops only the game, so the session begins another one and begun becomes 2.
    // The second round stops the session as well, which is reported by OnStopSessionEarly. Just
    // the first of the stopped games is counted as lost.
    for (const bool stopSession : {false, true}) {
        StepUntil([&] { return player->ControllerState() == WaitForResolve; });
        runner->StopTests(true, stopSession);
        StepUntil([&] { return stopSession ? hasEnded : begun == 2; });
    }
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(begun, 2);
    EXPECT_EQ(session.totalGamesLost, 1);
}

// Three kinds of failure must each end the game as lost instead of throwing into the test or
// hanging: an exception during play, a board on which no move is found, and a power that stays
// active.
TEST_F(LiveGameTest, EndsWhateverGoesWrong) {
    const auto elsewhere = CreateAsset<MatchGame::AvailableBoardMovesHelperDefinition>();
    // The settings are copied to an asset of the test's own, so that changing depthId below leaves
    // the loaded finder as it is.
    elsewhere->settings = finder->settings;
    player->availableBoardMovesHelperDefinition = elsewhere.get();
    elsewhere->settings.depthId = ContentLoader::Current().Load<MatchGame::BoardDepthId>("board/depths/Covers");
    const LevelPlayer::Stats broken = Play(ConfigFor(3, LiveModeAI));
    EXPECT_THAT(broken->errorString, testing::StartsWith("OutOfRangeError")) << "That board has no such layer";
    EXPECT_EQ(broken->GetStat(StatType::GAME_LOST), 1);
    elsewhere->settings.depthId = ContentLoader::Current().Load<MatchGame::BoardDepthId>("board/depths/Ground");
    const LevelPlayer::Stats stuck = Play(ConfigFor(3, LiveModeAI));
    EXPECT_TRUE(stuck->noValidMoveFound);
    EXPECT_EQ(stuck->GetStat(StatType::GAME_LOST), 1);
    // From here on the games need moves again, or the endless power would not be what ends the
    // next one.
    player->availableBoardMovesHelperDefinition = finder;

    auto &hooks = workbench->GetConfig<PexlarConfigSoakTester>()->rpcDefs;
    auto &known = workbench->MainConfig()->namespaces.namespaceList;
    known.push_back({.key = "Endless", .typeNamespace = "Tests.EndlessPower"});
    // Keeps the usual hook to put it back after the game. The workbench is a loaded asset, so the
    // hook and the added namespace are both taken back before the results are checked.
    const PexlarFuncRPC usual = std::exchange(hooks.tryPowerUseRPC, {"Try", "Endless"});
    const LevelPlayer::Stats endless = Play(ConfigFor(3, LiveModeAI));
    hooks.tryPowerUseRPC = usual;
    known.pop_back();
    EXPECT_THAT(endless->errorString, testing::HasSubstr("does not end"));
    EXPECT_EQ(endless->GetStat(StatType::GAME_LOST), 1);
    EXPECT_FALSE(endless->gameWon());
}

TEST_F(LiveGameTest, BeginsWithTheHelpOfItsScenario) {
    const auto config = ConfigFor(12, LiveModeAI);
    config->scenario.emplace().useRuntimeColorGenerator = false;
    config->scenario->powers = {PowersInfo("Fox")};
    config->scenario->pregameBoosters = {PreGameBoosterInfo("BombBreakerBooster")};
    EXPECT_THAT(PexlarConfigBoardInspector::PreGameBoosters(), testing::Contains("BombBreakerBooster"));
    const LevelPlayer::Stats stats = Begin(config);
    // By the first WaitForResolve the powers and boosters of the scenario have been applied, so
    // the board can be searched for the bomb.
    StepUntil([&] { return player->ControllerState() == WaitForResolve; });
    EXPECT_EQ(stats->powersRegistry.size(), 1);
    int32_t bombs = 0;
    Board().Board().ForEachBlock([&](const MatchGame::BlockModel &block) { bombs += block.name.Text() == "Bomb"; });
    EXPECT_GE(bombs, 1);
    // The game is still running here. It is stopped and stepped to its end, so that onComplete
    // does not come after the fixture is gone.
    player->StopSession();
    StepUntil([this] { return isOver; });
}

}
