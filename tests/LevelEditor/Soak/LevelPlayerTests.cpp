/*
 * Runs LevelPlayer inside a running game and checks the edges of a run: when it begins, that it
 * reports its end, and that the player's progress and the tuning are afterwards as before.
 * SlowTuning and Progress serve as hooks. A test enters one in the workbench's configuration, the
 * player calls it during a run, and the test reads what it has recorded in static variables. Tests
 * that change a hook put the usual one back.
 */
#include "LevelEditor/Soak/LevelPlayer.h"

#include "Game/Configuration/Tuning/CascadesGeneratorConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/GameFixture.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Plugins/Hooks.h"

#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"

namespace LevelEditor {
namespace {

using SessionType = SoakTesterDefinition::SessionType;

// A tuning hook that doesn't call back until the test does so.
struct SlowTuning {
    // The hooks are static functions without an object, so what they record is kept in static
    // variables that the test can reach as well.
    static std::vector<LevelPlayer::TuningCallback> &Waiting() {
        static std::vector<LevelPlayer::TuningCallback> waiting;
        return waiting;
    }
    static std::vector<std::string> &On() {
        static std::vector<std::string> on;
        return on;
    }
    static void SetUp(MatchGame::ILevelTuningAdapter *adapter, std::shared_ptr<TuningAdaptorInfo> info,
                      LevelPlayer::TuningCallback onSetUp) {
        // Notes only the adapters that are switched on, but keeps the callback of each one, as the
        // player waits for them all.
        if (adapter->Enabled())
            On().push_back(info->itemId);
        Waiting().push_back(onSetUp);
    }
    // The test's {"SetUp", "Slow"} leads here in steps: the key Slow stands for the type
    // "Tests.SlowTuning", and in that type the function marked here is called.
    static void Describe(TypeDescription<SlowTuning> type) { type.Mark(Hooks<&SlowTuning::SetUp>()); }
};
DESCRIBED_TYPE(SlowTuning, "Tests.SlowTuning")

struct Progress {
    static int32_t &Unlocked() {
        static int32_t unlocked = 0;
        return unlocked;
    }
    static void Note(MatchGame::Simulator *, std::shared_ptr<PexlarError>) {
        // Reads the progress in the middle of the run, while the level is being set up. After the
        // run it would be too late to see it.
        Unlocked() = Norvex::ServiceRef<Tarrowby::User>()->UnlockedLevel();
    }
    static void Describe(TypeDescription<Progress> type) { type.Mark(Hooks<&Progress::Note>()); }
};
DESCRIBED_TYPE(Progress, "Tests.Progress")

// Plays levels without showing them, while the game itself is running.
struct LevelPlayerTest : Tarrowby::GameTest {
    LevelPlayerTest() { PexlarConfig::SetInstance(workbench.Get()); }

    std::shared_ptr<PlayConfig> ConfigFor(const Ref<MatchGame::AbstractLevelDefinition> &level) {
        auto config = std::make_shared<PlayConfig>();
        config->levelDef = level;
        config->playMode = SoakTesterDefinition::PlayMode::Blind;
        config->onComplete = [this](const LevelPlayer::Stats &, bool) { isOver = true; };
        return config;
    }
    static Ref<MatchGame::AbstractLevelDefinition> Level(const std::string &name) {
        return ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>("levels/" + name);
    }
    LevelPlayer::Stats Play(const std::shared_ptr<PlayConfig> &config) {
        // Has to come before PlayLevel, so that an end reported within that call isn't lost.
        isOver = false;
        // These statistics are filled in while the run goes on, so they are complete only after
        // the loop.
        const LevelPlayer::Stats stats = player->PlayLevel(config);
        for (int frame = 0; frame < 60'000 && !isOver; ++frame) {
            Step();
            // Gives work on other threads real time to finish. With 60,000 frames, the loop waits
            // for at least a minute before it gives up.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(isOver);
        return stats;
    }

    const Ref<PexlarConfig> workbench = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
    LevelPlayer *const player = SceneObject::New("Soak")->AddComponent<LevelPlayer>();
    bool isOver = false;
};

}

TEST_F(LevelPlayerTest, BeginsWhenAllTuningIsSetUp) {
    auto &hook = workbench->GetConfig<PexlarConfigSoakTester>()->rpcDefs.setupTuningAdaptor;
    auto &known = workbench->MainConfig()->namespaces.namespaceList;
    known.push_back({.key = "Slow", .typeNamespace = "Tests.SlowTuning"});
    const PexlarFuncRPC usual = std::exchange(hook, {"SetUp", "Slow"});
    const auto config = ConfigFor(Level("002"));
    // The second adapter is switched off. It must not show up in On, but its callback is waited
    // for like the others.
    config->scenario.emplace().tuningAdaptors = {TuningAdaptorInfo("colours"), TuningAdaptorInfo("moves", false)};
    player->PlayLevel(config);
    // The hook has been called for each adapter by now. The configuration is put back before the
    // checks, because a failing ASSERT leaves the test at once and would skip this.
    hook = usual;
    known.pop_back();
    EXPECT_THAT(std::exchange(SlowTuning::On(), {}), testing::ElementsAre("colours"));
    const auto waiting = std::exchange(SlowTuning::Waiting(), {});
    // One call for each type of adapter that the player knows, not just for the two in the
    // scenario.
    ASSERT_EQ(waiting.size(), player->ValidTuningAdapterTypes().size());
    // Calls all callbacks but the last, each of them twice. The second calls must not count.
    for (size_t i = 0; i + 1 < waiting.size(); ++i) {
        waiting[i]({});
        waiting[i]({});
    }
    Step(5);
    EXPECT_EQ(player->ControllerState(), EControllerState::Idle);
    waiting.back()({});
    // The last callback starts the run directly, without another frame.
    EXPECT_EQ(player->ControllerState(), EControllerState::Startup);
}

// A level without a board must report its end, too, as a session waits for the end of each game.
TEST_F(LevelPlayerTest, EndsAlsoWithoutABoard) {
    const Owned<Tarrowby::LevelDefinition> empty = CreateAsset<Tarrowby::LevelDefinition>("Empty");
    for (const SessionType type : {SessionType::Standard, SessionType::TestLoadOnly, SessionType::ValidateOnly,
                                   SessionType::BlockUsageHistogram}) {
        // Covers a level that is played at once as well as one that is prepared ahead of its turn.
        for (const int32_t gamesAhead : {0, 1}) {
            SCOPED_TRACE(int(type));
            const auto config = ConfigFor(empty.get());
            config->runType = type;
            config->gamesAhead = gamesAhead;
            const LevelPlayer::Stats stats = Play(config);
            EXPECT_FALSE(stats->gameWon());
            // A missing board is an error only for the types that play. Those that merely process
            // a level end without one.
            EXPECT_EQ(stats->errorString.empty(), SoakTesterDefinition::IsProcessingOnly(type));
            // Only a validation delivers results here, and they must contain an error.
            EXPECT_EQ(stats->validateResults && !stats->validateResults->NoError(), type == SessionType::ValidateOnly);
        }
    }
}

// The player's progress is set to the level only while the level is being set up. Afterwards it must be as before, so
// that the player can go on.
TEST_F(LevelPlayerTest, TakesThePlayerAlongOnlyToSetUp) {
    auto &hook = workbench->GetConfig<PexlarConfigSoakTester>()->rpcDefs.validateSimulator;
    auto &known = workbench->MainConfig()->namespaces.namespaceList;
    known.push_back({.key = "Progress", .typeNamespace = "Tests.Progress"});
    const PexlarFuncRPC usual = std::exchange(hook, {"Note", "Progress"});
    Player().SetUnlockedLevel(8);
    const auto progress = [this] { return std::pair(Player().UnlockedLevel(), Player().MaxLevel()); };
    const auto before = progress();
    // One level above the unlocked 8 and one below it, so progress has to be raised in one run and
    // lowered in the other, and restored in both.
    for (const int32_t level : {57, 3}) {
        // The levels' names have three digits: 57 becomes "057" and 3 becomes "003".
        const auto config = ConfigFor(Level(Format("{0:000}", level)));
        config->runType = SessionType::TestLoadOnly;
        Play(config);
        // Sets the record back to 0, so the second run can't pass with the value of the first.
        EXPECT_EQ(std::exchange(Progress::Unlocked(), 0), level);
        EXPECT_EQ(progress(), before);
    }
    hook = usual;
    known.pop_back();
}

TEST_F(LevelPlayerTest, LeavesTheTuningOfTheRunningGameAsItWas) {
    const Norvex::ServiceRef<MatchGame::ILevelTuningManager> tuning;
    auto &colors = *tuning->GetAdapter<Tarrowby::DynamicColorWeightsTuningAdapter>();
    // A value that the run has to bring back if its own tuning changes it.
    colors.overrides.RATIO_OVERRIDE = 3;
    const auto config = Norvex::Services::Config();
    std::vector<Tarrowby::CascadesGeneratorEntry> &cascades =
        config->Get<Tarrowby::CascadesGeneratorConfig>()->configSet;
    // One entry is off and one is on, so the test notices a run that leaves all of them on as well
    // as one that leaves them all off.
    cascades.resize(2);
    cascades[0].enabled = false;
    cascades[1].enabled = true;
    const auto &deltas = config->Get<Tarrowby::LevelDeltasConfig>()->DefaultProgressionLevelDeltas;
    // Nothing is reset between the two runs, so the second also starts from what the first has
    // left.
    for (const SessionType type : {SessionType::TestLoadOnly, SessionType::ValidateOnly}) {
        const auto played = ConfigFor(Level("002"));
        played->runType = type;
        played->scenario.emplace().tuningAdaptors = {TuningAdaptorInfo("colours")};
        Play(played);
        for (const auto &definition : player->ValidTuningAdapterTypes()) {
            using Base = MatchGame::AbstractLevelTuningAdapter;
            // Created only to learn the type under which the running game may have an adapter of
            // its own.
            const auto alike = definition->CreateAdapter();
            const auto *const adapter = dynamic_cast<const Base *>(tuning->GetAdapter(typeid(*alike)));
            // The qualified call goes past any override and asks the base class itself. A type for
            // which the game has no adapter passes.
            EXPECT_TRUE(!adapter || adapter->Base::Enabled()) << definition->Name();
        }
        EXPECT_EQ(colors.overrides.RATIO_OVERRIDE, 3);
        EXPECT_FALSE(cascades[0].enabled);
        EXPECT_TRUE(cascades[1].enabled);
        // The level that was played must not leave an entry of its own among the game's deltas.
        EXPECT_FALSE(deltas.contains("levels/002"));
    }
}

}
