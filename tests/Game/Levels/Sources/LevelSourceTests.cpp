/*
 * Follows a level from its choice on the map through loading, restart and exit, and checks what
 * ends up in the shared ILevelDataPayload and on the board. A test first shows the map for an
 * unlocked level, then Choose fills the payload, and Load builds the board from it. Between these
 * steps the tests change mappings, deltas, remaps or bound services, so the place of such a change
 * decides whether the next choice or load sees it. Errors that a test expects are taken out with
 * TakeErrors.
 */
#include "Game/BoardPieces.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/BoardRemaps.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Levels/LevelView.h"
#include "Game/Levels/PrototypeLevelDataPayload.h"
#include "Game/Levels/Scenery/SpriteSpotLight.h"
#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/Levels/Sources/IslandLevels.h"
#include "Game/Levels/Sources/LevelBlockGoalRemapDefinition.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Worlds/WorldProgressions.h"
#include "Game/Powers/FakePowers.h"

#include "Engine/Assets/AssetService.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

namespace {

using Norvex::Services;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// These tests choose and load levels themselves, as IslandTest switches off the game's flow.
struct LevelSourceTest : IslandTest {
    static ILevelDataPayload &Payload() { return *Norvex::ServiceRef<ILevelDataPayload>(); }
    // This is the live mapping of the configuration, not a copy: writing to it changes where
    // levels are looked for from then on.
    static LevelMappingConfig::Mapping &Mapping() {
        return Services::Config()->Get<LevelMappingConfig>()->DefaultProgression;
    }
    // The steps after the event give a level that is not cached yet time to load or to fail.
    void Choose() {
        Services::Event()->Dispatch<PlayLevel>();
        Step(10);
    }
    void Load() {
        // Loads the level's screen, which otherwise comes with the popup before a level.
        MakeLevelScreen();
        Levels().LoadLevel({});
        Step();
    }
    // The map has to come first, as PlayLevel carries no level number and takes the one the map
    // was shown for.
    void Enter(int32_t level) {
        ShowMap(level);
        Choose();
        Load();
    }
};

TEST_F(LevelSourceTest, TheIslandHoldsTheNextLevelAndTheHeadersOfItsPage) {
    ShowMap(101);
    Step(30);
    EXPECT_TRUE(Levels().AnyLevelsCached());
    const auto header = LevelHeaderDataUtil::GetLevelHeaderData(100);
    ASSERT_TRUE(header);
    // The expected numbers are read from the level's own file, so editing level 100 does not break
    // the test.
    const Dictionary level = Json::Parse(ReadFile("content/levels/100.json")).AsDictionary();
    const Dictionary settings = level.Find("modelPrototype")->AsDictionary();
    EXPECT_EQ(header->DifficultyIndicator, settings.Find("difficultyIndicator")->Get<int64_t>());
    EXPECT_EQ(header->Score3, settings.Find("scores")->AsList()[2].Get<int64_t>());
    // Level 90 belongs to the page before that of 101, so its header is not held.
    EXPECT_FALSE(LevelHeaderDataUtil::GetLevelHeaderData(90));

    // Dispatched directly and not through Choose, which would step: the definition has to be there
    // at once, from the cache.
    Services::Event()->Dispatch<PlayLevel>();
    EXPECT_EQ(Payload().GetLevelDefinition()->Identifier(), "levels/101") << "Without any loading";
}

TEST_F(LevelSourceTest, AMissingLevelHasASubstituteAndAfterAWinAnother) {
    ShowMap(7);
    Step(30);
    // The mapping for 8 leads to something that does not load as a level. It is changed after
    // level 7 has loaded, so that there is an older definition which could wrongly be left over.
    Mapping()["8"] = "board/Rules";
    Player().SetUnlockedLevel(8);
    Manager().StartRoutine(WorldLevels::Current()->LoadLevel(8));
    Step(10);
    // A failed load has to leave no definition at all. Were that of level 7 kept, the player would
    // get level 7 again under the number 8.
    EXPECT_FALSE(WorldLevels::Current()->HasLoadedLevelDefinition());

    Choose();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("Fallback used for a 8,")));
    // The substitute lends its board, but the level keeps its own number.
    EXPECT_EQ(Payload().CurrentLevel(), 8);
    const std::string substitute = Payload().GetLevelDefinition()->Identifier();
    EXPECT_NE(substitute, "levels/007") << "The one before is forgotten";

    Load();
    // The win moves the fallback offset on, so that a player who meets missing levels again does
    // not get the same substitute twice running.
    Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    Services::Event()->Dispatch<ExitingLevel>();
    Choose();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("FallbackLevelOffset incremented")));
    EXPECT_NE(Payload().GetLevelDefinition()->Identifier(), substitute);
}

TEST_F(LevelSourceTest, AMissingLevelOfAnEventDoesNotLeadOutOfIt) {
    struct Fair final : IFlexibleSideContentWorld {
        struct Stages final : QuestLevelProgression {
            int32_t Type() const override { return WorldType::FLEXIBLE_SIDE_CONTENT; }
            // Each stage maps to a bundle that does not exist, so any level chosen in this world
            // fails to load.
            std::string GetLevelBundleMapping(int32_t) const override { return "nothing"; }
            void ChooseQuest() override {}
        };
        std::string Uuid() const override { return "fair"; }
        std::shared_ptr<ILevelProgression> CreateProgression() override { return std::make_shared<Stages>(); }
    } fair;
    ShowMap(7);
    const Norvex::ServiceRef<IFlexibleSideContentTransitionFlowService> events;
    events->RegisterModel(fair);
    ILevelProgressionManager &progression = *Player().GetComponent<ILevelProgressionManager>();
    progression.SwitchToFlexibleSideContent("fair", true, false);
    // The failure ends in a message that must be answered. After it the progression still has to
    // be the event's, since falling back to a level of the main world would lead the player out of
    // the event.
    Choose();
    Answer(CanvasViewType::BASIC_MESSAGE);
    Step(30);
    EXPECT_EQ(progression.Type(), WorldType::FLEXIBLE_SIDE_CONTENT);
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("LevelDefinition is still null")));
    // The world is a local object registered by reference, so it has to be taken out before the
    // test returns.
    events->UnRegisterModel(fair);
}

TEST_F(LevelSourceTest, APageFetchesTheFiftyLevelsAfterIt) {
    std::vector<std::string> asked;
    // No bundle with a "far" name exists, so a request for one ends as a failed download, and the
    // failures tell which levels were asked for.
    Services::Asset()->OnBundleDownloadFailed.Add(
        [&](const std::string &bundle, const std::string &) { asked.push_back(bundle); });
    // Shows the map for the unlocked level with just the watched levels mapped to missing bundles,
    // and lets two minutes pass for the fetching. Afterwards it restores the mapping, drops the
    // errors of the failed downloads and returns the names, leaving the list empty for the next
    // call.
    const auto fetchedFrom = [&](int32_t unlockedLevel, std::initializer_list<int32_t> watched) {
        const LevelMappingConfig::Mapping shipped = Mapping();
        for (const int32_t level : watched)
            Mapping()[ToText(level)] = "far" + ToText(level);
        ShowMap(unlockedLevel);
        for (int second = 0; second < 120; ++second)
            StepSeconds(1);
        Mapping() = shipped;
        TakeErrors();
        return std::exchange(asked, {});
    };
    // The page of level 6 ends with 15, so the fifty after it are 16 to 65. Both ends are watched
    // together with a level outside: 5 lies on or before the page and 66 is one too far.
    EXPECT_THAT(fetchedFrom(6, {5, 16, 65, 66}), testing::UnorderedElementsAre("far16", "far65"));
    // Makes level 105 the last one.
    Services::Config()->Get<GameConfig>()->SetMaxEpisodes(8);
    // Fifty levels after 90 would reach 140, but the last episode cuts them off at 105, so 106 is
    // not asked for.
    EXPECT_THAT(fetchedFrom(76, {75, 91, 105, 106}), testing::UnorderedElementsAre("far91", "far105"));
    // Adds the ninth episode, which begins with level 106.
    Services::Config()->Get<GameConfig>()->SetMaxEpisodes(9);
    EXPECT_THAT(fetchedFrom(91, {106}), ElementsAre("far106"));
}

TEST_F(LevelSourceTest, TheChosenGoalsHaveTheDeltaAndThenTheRemaps) {
    // The delta replaces the goals of levels 7 to 7, pairing types and counts by position: 11 of
    // Lemon and 12 of Plum.
    Services::Config()->Get<LevelDeltasConfig>()->Apply(
        Json::Parse(R"({"dp":{"[7-7]":{"board":[{"oTy":["Lemon","Plum"],"oCt":[11,12]}]}}})"));
    const auto remap = CreateAsset<LevelBlockGoalRemapDefinition>();
    // The two pairs form a chain, Lemon to Apricot and Apricot to Strawberry. The expected
    // Strawberry shows that the second pair is applied to the result of the first.
    remap->blockDetectorRemapGroup.list = {{GoalNamed("Lemon"), GoalNamed("Apricot")},
                                           {GoalNamed("Apricot"), GoalNamed("Strawberry")}};
    Levels().AddLevelBlockGoalSetRemapDefinition(*remap);
    // The same definition is added twice on purpose: the single removal further down has to be
    // enough to bring the lemons back.
    Levels().AddLevelBlockGoalSetRemapDefinition(*remap);
    // Chooses the level anew on each call, as remaps take effect when the goals are put together
    // and not on a payload already filled.
    const auto chosenGoals = [&] {
        Choose();
        std::vector<std::string> goals;
        for (const MatchGame::BlockGoal &goal : Payload().GetBlockGoalSet()->Goals())
            goals.push_back(ToText(goal.count) + " " + goal.blockDetector->Name());
        return goals;
    };
    ShowMap(7);
    EXPECT_THAT(chosenGoals(), ElementsAre("11 Strawberry", "12 Plum"));
    Levels().RemoveLevelBlockGoalSetRemapDefinitions(*remap);
    EXPECT_THAT(chosenGoals(), ElementsAre("11 Lemon", "12 Plum"));

    Load();
    // With 3 of 12 plums left, 9 are done, which is 75 percent. Over both goals 11 + 3 = 14 of 11
    // + 12 = 23 remain.
    Board().GetSimulator().GetBlockGoalSet()->Goals()[1].count = 3;
    EXPECT_EQ(Levels().GoalRatio(1), 75.0f);
    EXPECT_EQ(LevelUtil::GetGoalsRemaining(), 14.0f / 23);
}

TEST_F(LevelSourceTest, AnOpenPortalChangesTheNextLevelAndNoFurtherOne) {
    // The event carries two kinds of remap, one for goals and one for blocks. The goals are seen
    // after choosing and the blocks only on a loaded board, hence the two helpers below.
    FakeEventModel event;
    auto goals = CreateAsset<LevelBlockGoalRemapDefinition>();
    goals->blockDetectorRemapGroup.list = {{GoalNamed("Strawberry"), GoalNamed("Crate")}};
    event.components.push_back(std::move(goals));
    auto blocks = CreateAsset<BlockRemappingDefinition>();
    FieldOf<MatchGame::BlockRemapGroup>(blocks.get(), "remapGroup").list = {
        {BlockNamed("Rainbow"), BlockNamed("Bomb")}};
    event.components.push_back(std::move(blocks));
    bool isOpen = true;
    // The condition is a delegate and not a value, so that flipping isOpen later changes the
    // outcome without building the remaps again.
    auto remaps = std::make_optional<BoardRemaps>(event, Delegate<bool()>([&isOpen] { return isOpen; }));
    const auto asksForCrates = [&] {
        Choose();
        return std::ranges::any_of(Payload().GetBlockGoalSet()->Goals(),
                                   [](const auto &goal) { return goal.blockDetector->Name() == "Crate"; });
    };
    // Loads the level chosen last, so it has to follow asksForCrates, which does the choosing.
    const auto makesBombs = [&] {
        Load();
        Step(2);
        return Board().Board().GetBlockDefinitionRemapping(*BlockNamed("Rainbow")) == BlockNamed("Bomb").Get();
    };
    ShowMap(7);
    EXPECT_TRUE(asksForCrates());
    EXPECT_TRUE(makesBombs());
    // Closing the portal must also undo what the open one had added. Otherwise the crates and
    // bombs would stay for the following levels.
    isOpen = false;
    EXPECT_FALSE(asksForCrates());
    EXPECT_FALSE(makesBombs());
    isOpen = true;
    EXPECT_TRUE(asksForCrates());
    // The portal is still open here, so it is the destruction of the remaps alone that has to
    // withdraw them.
    remaps.reset();
    EXPECT_FALSE(asksForCrates()) << "the event has gone";
}

TEST_F(LevelSourceTest, PowersAndCollectingEventsComeAlong) {
    struct Collection final : FakeEventModel, ICollectionEvent {
        FAKE_PROPERTY(std::string, ObjectType)
        FAKE_PROPERTY(std::string, Variant)
        FAKE_PROPERTY(int32_t, Amount)
        int32_t GetCount(bool) const override { return 0; }
        bool CanMakeProgressOnLevelWin() const override { return true; }
        void RefreshLastProgress() override { ++refreshes; }
        int refreshes = 0;
    };
    const auto powers = std::make_shared<FakePowers>();
    const auto events = std::make_shared<FakeEventModelManager>();
    // Both services are bound before Enter, because the level hands its board to the powers and
    // gathers the events' goals while it is being set up.
    Services::Container().BindInstance<IPowerManagerService>(powers);
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    const Collection &running = events->Add<Collection>("running");
    // An event that is not active must add no quest goal. The exact match on the goals below would
    // fail if it did.
    events->Add<Collection>("over").theIsActive = false;

    Enter(7);
    ASSERT_TRUE(powers->board);
    EXPECT_EQ(powers->board->Simulator(), &Board().GetSimulator());
    EXPECT_EQ(running.refreshes, 1);
    EXPECT_THAT(Board().GetSimulator().GetQuestGoalSet()->Goals(),
                ElementsAre(testing::Property(&MatchGame::QuestGoal::Id, "running")));
    Services::Event()->Dispatch<ExitingLevel>();
    // The powers have to let go of the board on exit, as it goes away with the level.
    EXPECT_FALSE(powers->board);
}

TEST_F(LevelSourceTest, NothingOfALevelOutlastsIt) {
    Enter(7);
    // A purchase flow is begun and never finished. After the restart it must not hold anything
    // back, so that running out of moves counts as lost at once.
    Services::Event()->Dispatch<DesperateBuyPurchaseFlowStartEvent>();
    Services::Event()->Dispatch<RestartLevel>();
    Step(3);
    Moves().SetValue(0);
    EXPECT_EQ(Levels().GetModule<LevelStateManager>()->CheckState(), MatchGame::LevelState::LOST);

    Services::Event()->Dispatch<RestartLevel>();
    // No step lies between restart and exit, so the restart is still pending when the level is
    // left. It must not build a new board afterwards.
    Services::Event()->Dispatch<ExitingLevel>();
    Step(3);
    EXPECT_FALSE(Levels().GetBoardController()) << "The restart that was under way";
}

TEST_F(LevelSourceTest, APrototypeHasLoadedWhenItsOwnBoardHas) {
    // Stands in for the other engine. Playing a level finishes nothing by itself: the callbacks
    // are collected in loads, and the test runs them when it wants a board to count as loaded. The
    // two flags make it fail in different places, canPlay by giving no level and hasBoard by
    // giving one without a board.
    struct Engine final : INewEngineController {
        struct Level final : IPrototypeLevel {
            explicit Level(Engine &engine) : engine(engine) {}
            void Play(PuzzleGame::BoardState &, const Action &onBoardLoaded) override {
                engine.loads.push_back(onBoardLoaded);
            }
            bool HasBoard() const override { return engine.hasBoard; }
            bool HasTileAt(const Vector2Int &) const override { return false; }
            int32_t CountBlocks(std::string_view) const override { return 0; }
            void ActivatePowers(BoardPowers::IPowerManager &) override {}
            void Attach(LevelView &) override { ++engine.attached; }
            void LendBoardTo(PostWinBoardMechanics &) override {}
            Engine &engine;
        };
        Routine LoadBlockGoalSetMapping() override { co_return; }
        Routine LoadCustomModules() override { co_return; }
        Routine LoadPowerInputDefinitions() override { co_return; }
        Routine LoadGamePlayerTemplate() override { co_return; }
        MatchGame::BlockDetector *GetMappedBlockDetector(const Ref<PuzzleGame::BlockDefinition> &) const override {
            return GoalNamed("Sugar").Get();
        }
        std::unique_ptr<IPrototypeLevel> CreateLevel() override {
            return canPlay ? std::make_unique<Level>(*this) : nullptr;
        }
        bool canPlay = true, hasBoard = true;
        std::vector<Action> loads;
        int attached = 0;
    };
    const auto engine = std::make_shared<Engine>();
    Services::Container().BindInstance<INewEngineController>(engine);
    auto &config = *Services::Config()->Get<MiniGameConfig>();
    config.Enabled = true;
    // Sends level 7 to a prototype, which is why its goals are the mapped Sugar and not those of
    // the usual level.
    config.DefaultProgression["7"] = "029";
    Enter(7);
    const auto goalNames = [] {
        std::vector<std::string> names;
        const auto goals = Payload().GetBlockGoalSet();
        for (const MatchGame::BlockGoal &goal : goals->Goals())
            names.push_back(goal.blockDetector->Name());
        return names;
    };
    EXPECT_THAT(goalNames(), ElementsAre(GoalNamed("Sugar")->Name()));
    Services::Event()->Dispatch<RestartLevel>();
    Step(2);
    // The first try and the restart have each asked for a board, and neither has been told that it
    // is loaded.
    ASSERT_EQ(engine->loads.size(), 2);
    engine->loads[0]();
    EXPECT_EQ(Levels().LevelStatus(), MatchGame::LevelState::UNLOADED) << "That of the first try comes too late";
    engine->loads[1]();
    EXPECT_EQ(Levels().LevelStatus(), MatchGame::LevelState::PLAYING);
    EXPECT_EQ(Levels().GetLevelType(), MatchGame::LevelType::NEW_ENGINE);
    EXPECT_TRUE(Board().forceSkipResolve);
    EXPECT_EQ(engine->attached, 1);

    auto &prototype = dynamic_cast<PrototypeLevelDataPayload &>(Payload());
    // Taken while the prototype still works, so that it can be put back before each of the failing
    // passes.
    const Ref<PuzzleGame::BoardState> state = prototype.GetMatch3BoardState<PuzzleGame::BoardState>();
    // The flags are not raised again. In the first pass a level is played but has no board, in the
    // second no level is created at all. Both have to end on the usual board.
    for (bool *works : {&engine->hasBoard, &engine->canPlay}) {
        *works = false;
        prototype.SetMatch3BoardState(state.Get());
        Services::Event()->Dispatch<RestartLevel>();
        Step(2);
        // In the second pass nothing was played, so the last callback would be the one already
        // used in the pass before.
        if (engine->canPlay)
            engine->loads.back()();
        EXPECT_EQ(Levels().GetLevelType(), MatchGame::LevelType::ORIGINAL);
        EXPECT_EQ(Levels().LevelStatus(), MatchGame::LevelState::PLAYING);
        EXPECT_THAT(goalNames(), testing::Not(Contains(GoalNamed("Sugar")->Name())))
            << "The usual board has its own goals";
    }
}

TEST_F(LevelSourceTest, TheViewBoundsTheBoardAndTheSpotlightFallsOnIt) {
    Enter(7);
    Step(2);
    LevelView &view = *Levels().LevelRoot()->GetComponentInChildren<LevelView>();
    const Bounds board = SpriteSpotLight::BoardViewBounds();
    EXPECT_EQ(view.CalculateBounds().center.XY(), board.center.XY());
    EXPECT_EQ(view.CalculateBounds().extents, board.extents);

    Camera &camera = *view.GetComponentInChildren<Camera>();
    auto &light = *Instantiate(ContentLoader::Current().Load<SpriteSpotLight>("hud/SpotLight"), camera.GetTransform());
    const SpriteRenderer &overlay = *light.GetComponent<SpriteRenderer>();
    light.SetSpotlightStates(true, true);
    // The orthographic size is half the height of what the camera sees, so it compares with the
    // extent and not with the full size: the overlay has to cover the screen exactly.
    EXPECT_NEAR(overlay.Bounds().extents.y, camera.OrthographicSize(), 1e-3);
    // The material works in fractions of the overlay: the centre is a viewport coordinate, and the
    // width is the board's half width divided by the overlay's.
    EXPECT_NEAR(overlay.SharedMaterial()->GetFloat("_CenterY"), camera.WorldToViewportPoint(board.center).y, 1e-3);
    EXPECT_NEAR(overlay.SharedMaterial()->GetFloat("_Width"), board.extents.x / overlay.Bounds().extents.x, 1e-3);
    light.SetSpotlightStates(true, false);
    EXPECT_EQ(overlay.SharedMaterial()->GetFloat("_Width"), 0);

    Instance::Of(view).Set("boundSizeOffset", List{1, 2, 0});
    Instance::Of(view).Set("minBoundSize", List{20, 1, 0});
    // The minimum is applied before the offset. For a board narrower than 20 the width is 20 + 1 =
    // 21, where the other order would give 20. The height is above its minimum of 1 and just grows
    // by 2.
    EXPECT_EQ(view.CalculateBounds().Size(), Vector3(21, board.Size().y + 2, 0));
}

}

}
