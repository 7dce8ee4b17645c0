/*
 * Checks the bridge between boards and the running game: configuration, logging, events, modifiers
 * and tuning. The fixture binds the services, hands three configuration handlers to the cache and
 * resolves the board services, which from then on follow the events. A test pushes JSON through
 * the cache, announces the change and reads the result where boards read it, from the current
 * BoardServices. What matters is mostly when a value arrives: some take effect at once, some wait
 * for the level to be unloaded, and tuning waits for the app to be initialised.
 */
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Levels/LiveBoardServices.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Simulator/MatchGameConfig.h"
#include "MatchGame/TestBoard.h"

#include "Engine/EngineFixture.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

using namespace MatchGame;
using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A configuration root that holds sections for the engine, as the game has one.
struct SectionsConfig : AbstractConfigRoot, IGameplayConfigProvider, IEffectConfigProvider {
    // Makes new sections instead of altering the old ones, so whoever holds a pointer from before
    // keeps consistent values. Both results of Find are dereferenced, so JSON with this root has
    // to contain "gameplay" as well as "effect".
    void FromObject(const Value &value) override {
        gameplay = std::make_shared<GameplayConfig>();
        gameplay->FromObject(*ConfigReader(value).Find("gameplay"));
        effects = std::make_shared<EffectConfig>();
        effects->FromObject(*ConfigReader(value).Find("effect"));
    }
    std::shared_ptr<const GameplayConfig> GetGameplayConfig() const override { return gameplay; }
    std::shared_ptr<const EffectConfig> GetEffectConfig() const override { return effects; }
    // The mark names the JSON key of this root. The interfaces have to be described too, so that
    // the engine can find the two providers by type.
    static void Describe(TypeDescription<SectionsConfig> type) {
        type.Interface<IGameplayConfigProvider>().Interface<IEffectConfigProvider>().Mark(
            ConfigRootAttribute{"sections"});
    }

    std::shared_ptr<GameplayConfig> gameplay;
    std::shared_ptr<EffectConfig> effects;
};
DESCRIBED_TYPE(SectionsConfig, "Test.SectionsConfig")
struct SectionsHandler : ConfigRootHandler<SectionsConfig>,
                         IConfigRootHandler<IGameplayConfigProvider>,
                         IConfigRootHandler<IEffectConfigProvider> {
    // One override serves all three handler bases, which is possible because SectionsConfig
    // implements both providers. The qualified call runs the base version and doesn't come back
    // here.
    SectionsConfig *Data() const override { return ConfigRootHandler::Data(); }
};

struct LoadedLevelManager : ILevelManager {
    Hostside::SceneObject *LevelRoot() const override { return nullptr; }
    IBoardController *GetBoardController() const override { return nullptr; }
    LevelState LevelStatus() const override { return LevelState::PLAYING; }
    void LoadLevel(const Action &) override {}
    // Returning a level and not null is what makes a level count as loaded. The other answers can
    // stay empty.
    const AbstractLevelDefinition *LoadedLevel() const override { return &level; }
    static void Describe(TypeDescription<LoadedLevelManager> type) { type.Interface<ILevelManager>(); }

    MatchGame::LevelDefinition level;
};
DESCRIBED_TYPE(LoadedLevelManager, "Test.LoadedLevelManager")

struct OneAdapter : LevelTuningAdapterDefinition {
    struct Adapter : AbstractLevelTuningAdapter {
        // An empty delta is enough, since the test counts the deltas and doesn't look into them.
        // The level number plays no part.
        std::shared_ptr<TuningData> Apply(int32_t) override { return std::make_shared<Tuning::LevelDelta>(); }
    };
    std::unique_ptr<ILevelTuningAdapter> CreateAdapter() const override { return std::make_unique<Adapter>(); }
};

class LiveBoardServicesTest : public EngineTest {
protected:
    LiveBoardServicesTest() {
        services.Bind<ConfigRootCache>();
        services.Bind<IGameplayModifierService, GameplayModifierService>();
        services.Bind<BoardServices, LiveBoardServices>();
        // The cache takes plain pointers, and the members below keep the handlers alive. They are
        // initialised before this body runs, so they can be used here.
        services.Resolve<ConfigRootCache>()->Initialize({}, {board.get(), newGameplay.get(), sections.get()});
        // Nothing else asks for the services this early. Resolving them now lets them hear the
        // very first change.
        services.Resolve<BoardServices>();
    }
    // The cache has to be updated before the event goes out, because listeners read the new values
    // from it while they handle the event.
    void Configure(std::string_view json) {
        services.Resolve<ConfigRootCache>()->Update(Json::Parse(json).AsDictionary(), {});
        Services::Event()->Dispatch<ConfigChangeEvent>();
    }
    // Asks for the current configuration on each call. A reference kept by a test shows the state
    // at the time it was taken.
    static const BoardConfiguration &Configuration() { return *BoardServices::Current().Configuration(); }

    const std::shared_ptr<MatchGameConfigHandler> board = CreateAsset<MatchGameConfigHandler>();
    const std::shared_ptr<NewGameplayConfigHandler> newGameplay = CreateAsset<NewGameplayConfigHandler>();
    const std::shared_ptr<SectionsHandler> sections = CreateAsset<SectionsHandler>();
};

TEST_F(LiveBoardServicesTest, BoardsFollowTheConfiguration) {
    // Kept across the change on purpose: the old object must survive and still say 5 while new
    // callers get 8. The configuration is therefore replaced as a whole and not edited in place.
    const BoardConfiguration &first = Configuration();
    Configure(R"({
        "matchGame": {"moveCountRange": {"min": 8, "max": 30}},
        "sections": {"gameplay": {"dropGravityMultiplier": 2, "dropTerminalMultiplier": 0},
                     "effect": {"effectorSpeed": {"lineBreakerEffectorSpeed": 1.5}}}})");
    EXPECT_EQ(first.minMoveCount, 5) << "Whoever plays on another thread keeps what it has";
    EXPECT_EQ(Configuration().minMoveCount, 8);
    EXPECT_EQ(Configuration().gameplay.dropGravityMultiplier, 2);
    // A multiplier of 0 is refused and becomes 1, whereas the gravity of 2 next to it is accepted
    // as given.
    EXPECT_EQ(Configuration().gameplay.dropTerminalMultiplier, 1) << "Nothing would ever land";
    EXPECT_EQ(Configuration().effects.effectorSpeeds[size_t(EffectorSpeedFloatGetter::EffectorSpeedType::LINE_BREAKER)],
              1.5f);

    // Without the container there is no configuration to follow, and Current must still answer,
    // now with the default of 1 and not with the last known 2.
    services.ResetServicesContainer();
    EXPECT_EQ(Configuration().gameplay.dropGravityMultiplier, 1);
}

TEST_F(LiveBoardServicesTest, NewGameplayWaitsForTheEndOfTheLevel) {
    // The manager is bound after the services were resolved, so they have to look for it when a
    // change arrives and can't remember its absence.
    services.BindInstance<ILevelManager>(std::make_shared<LoadedLevelManager>());
    Configure(R"({"newGameplay": {"enabled": false}})");
    // The change has been announced but is held back, as switching in the middle of a level would
    // alter its rules. Unloading the level applies it without a second change event.
    EXPECT_TRUE(Configuration().enableNewGameplay);
    Services::Event()->Dispatch<LevelUnloadComplete>();
    EXPECT_FALSE(Configuration().enableNewGameplay);
}

TEST_F(LiveBoardServicesTest, BoardsReachTheServices) {
    const BoardServices &live = BoardServices::Current();
    // The warning comes first and must leave no trace: the single matcher below also demands that
    // no other entry is found.
    live.LogWarning("Simulator", "Resolve", "Only errors are on");
    live.LogError("Simulator", "Resolve", "No board");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Resolve: No board")));

    TestBoard test;
    test.Start({"RG"});
    std::vector<int32_t> reached;
    // Handlers get the effected blocks by key, and the keys are gathered to be compared with that
    // of the one block passed in, G at x = 1.
    Services::Event()->AddEventHandler<BoardEffectorComplete>([&](const BoardEffectorComplete &event) {
        for (const auto &[key, block] : event.effectedBlocks)
            reached.push_back(key);
    });
    BlockModel *block = test.Board().GetBlockModel({1, 0, 0});
    live.OnEffectorComplete(*block, nullptr, std::array{block});
    EXPECT_THAT(reached, ElementsAre(block->key));

    EXPECT_TRUE(live.MayLevelsEnableModifiers());
    // The answer isn't cached. The services obtained before this change must give the new one.
    services.Resolve<IGameplayModifierService>()->SetLevelsMayEnable(false);
    EXPECT_FALSE(live.MayLevelsEnableModifiers());
}

TEST_F(LiveBoardServicesTest, LevelsAreTunedOnceTheAppIsInitialised) {
    const auto adapter = CreateAsset<OneAdapter>();
    LevelTuningManager::LevelTuningManagerData data{{adapter.get()}};
    // Stands for an app that is still launching. It is added before the first Apply, which has to
    // return an empty list and must not run the adapter's delta.
    TypedBlockadeToken<BlockadeType> launching(nullptr, BlockadeType::AppInitialized);
    Services::Blockade()->Add(launching);
    LevelTuningManager tuning(data);
    EXPECT_TRUE(tuning.Apply(1).empty());
    // The same manager is asked again after the blockade is gone, so the early call must not have
    // settled the result. One adapter then gives one delta.
    Services::Blockade()->Remove(launching);
    EXPECT_EQ(tuning.Apply(1).size(), 1u);
}

}
