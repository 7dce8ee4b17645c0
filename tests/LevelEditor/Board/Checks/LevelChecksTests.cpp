/*
 * Runs the editor's checks, labels and save hooks on the game's own levels and compares what they
 * report with what is expected. EveryLevelTest puts a configuration in place that holds the house
 * rules and the board inspector, and its Check turns the result of ValidateAsset into a list of
 * lines. LevelChecksTest joins this with FrozenLevels. Several of its tests open a level as an
 * EditedFile, alter it in memory and hand its main asset to Check or to a hook. Limits are changed
 * in the rules object that the configuration holds, so a test has to set them before it calls
 * Check.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/FrozenLevels.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"

#include "Game/Levels/LevelDefinition.h"
#include "Game/Map/Island/IslandLayoutDefinitions.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Database = PexlarAssetDatabase;
using Level = Tarrowby::LevelDefinition;

// The game's own levels and rules. Nothing is saved.
struct EveryLevelTest : testing::Test {
    // The order in configDB matters: the rules stand at the front, and
    // RulesForParticularBlocksGoByTheirNames puts its own copy in that place. The instance is set
    // from the config member, so the fixture has to keep that member as long as anything is
    // checked.
    EveryLevelTest() {
        Folders::SetRoot(root);
        rules = ContentLoader::Current().Load<HouseRules>("pexlar/board/HouseRules");
        config->configDB = {rules, ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor")};
        PexlarConfig::SetInstance(config.get());
    }
    // remove_all reports no error if the folder doesn't exist, so a test that wrote nothing needs
    // no special case.
    ~EveryLevelTest() override { std::filesystem::remove_all(root); }

    // An empty list means that the checks were made and found nothing. An asset that has no checks
    // gives the one line "Unsupported" instead, so the two outcomes can't be confused.
    static std::vector<std::string> Check(const Ref<DataAsset> &asset) {
        const auto result = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
        PexlarProjectHelpers::ValidateAsset(asset, result, std::nullopt);
        if (result->errorType == PexlarError::ErrorType::Unsupported)
            return {"Unsupported"};
        std::vector<std::string> lines;
        // Errors and warnings get a prefix, other kinds of line get none. The expected findings
        // therefore fix the severity too: a line without a prefix is neither an error nor a
        // warning.
        for (const PexlarUtils::ValidationResultInfo &line : PexlarUtils::GetValidationResultAsList(*result, false))
            lines.push_back((line.resultType == Norvex::InfoType::Error     ? "Error: "
                             : line.resultType == Norvex::InfoType::Warning ? "Warning: "
                                                                            : "") +
                            line.result);
        return lines;
    }

    const std::filesystem::path root = testing::TempDir() + "LevelChecks";
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    // This is the object that configDB refers to, so a test that writes to it changes the limits
    // for its next Check.
    Ref<HouseRules> rules;
};
// Bases are made in the order given, so FrozenLevels is complete before the constructor of
// EveryLevelTest loads the rules, and it still exists when the destructor of EveryLevelTest runs.
struct LevelChecksTest : FrozenLevels, EveryLevelTest {};

// Puts hatches on the board of level 46: the inlets 1 and 2, the outlet 2, and an outlet with the given number.
void NumberHatches(Level &level, int32_t number) {
    MatchGame::StoredBoard &board = level.boardStateDefinition->boardModel;
    // Rows are listed from the top, while the findings count y from the bottom. The letter 6
    // stands in row 1 at column 6, and its finding names (6, 5), which fits a board of seven rows:
    // 7 - 1 - 1 = 5.
    board.layers[3] = {".........", ".....56..", ".........", ".........", ".........", "$%......."};
    // All four hatches get the variant index 0, so only the PortalId tells them apart. With the
    // number 1, the outlets 2 and 1 match the inlets 1 and 2, and nothing is found. With 3, there
    // are still two inlets and two outlets, but the outlet 3 has no inlet and is reported.
    const auto set = [&](const char *letter, const char *kind, int32_t id) {
        MatchGame::StoredBlock hatch;
        hatch.blockDefinition = ContentLoader::Current().Load<MatchGame::BlockDefinition>(kind);
        hatch.variants = {{.variantIndex = 0}};
        hatch.dataFields = {{MatchGame::BlockDataField::Key::PortalId, id}};
        // The letters 5 and 6 already stand for hatches in level 46, and lose that meaning here.
        board.blocks[letter] = hatch;
    };
    set("$", "board/blocks/hatch-in/HatchIn", 1);
    set("%", "board/blocks/hatch-in/HatchIn", 2);
    set("5", "board/blocks/hatch-out/HatchOut", 2);
    set("6", "board/blocks/hatch-out/HatchOut", number);
}

}

TEST_F(EveryLevelTest, AllLevelsKeepTheHouseRules) {
    const std::vector<std::string> levels =
        Database::FindAssets("t:LevelDefinition", {"content/levels", "content/events"});
    // Without a lower bound, a search that finds nothing would let the loop run zero times, and
    // the test would pass.
    EXPECT_GE(levels.size(), 135u);
    for (const std::string &guid : levels)
        EXPECT_THAT(Check(Database::LoadMainAssetAtPath(Database::GUIDToAssetPath(guid))), IsEmpty()) << guid;
}

TEST_F(LevelChecksTest, WhatIsWrongIsTold) {
    // An empty list of findings says that the change is allowed. Level 007 may have a single
    // pregame booster, for example, whereas level 057 is reported when it has none.
    const struct {
        std::string_view level;
        // A plain function pointer, so the lambdas in the table can't capture anything. They load
        // what they need or take it from the level.
        void (*change)(Level &level);
        // The list is complete and in order. One value can break two rules: the second score 850
        // is below the 900 before it, and it also lacks the needed gap of 600, so that case has
        // two findings, the one about the gap first.
        std::vector<std::string> findings;
    } cases[] = {
        {"057", [](Level &level) { level.modelPrototype.movesLeft = 11; }, {"(057) Not enough moves: 11, at least 12"}},
        {"057",
         [](Level &level) { level.modelPrototype.scores = {900, 850, 4000}; },
         {"(057) Cur score not high enough to prevent UI overlap; cur:850 needed gap:600",
          "(057) Cur score less than prev score: prev(900) cur(850)"}},
        {"057", [](Level &level) { level.modelPrototype.scores = {150, 300, 900}; }, {"(057) Score too low: 150"}},
        {"057", [](Level &level) { level.modelPrototype.scores = {200, 200, 200}; }, {"(057) Invalid scores"}},
        {"057",
         [](Level &level) {
             // Taking one booster away leaves three, and clearing the other list leaves none. The
             // messages give the number that is left. Of the three findings, only the one about
             // the pets is an error.
             level.modelPrototype.boosters.pop_back();
             level.modelPrototype.pregameBoosters.clear();
             level.modelPrototype.suggestedPets = {};
         },
         {"(057) Incorrect IGB #: 3", "(057) Incorrect PGB #: 0", "Error: (057) No suggested pets info set"}},
        {"007", [](Level &level) { level.modelPrototype.pregameBoosters = {"any"}; }, {}},
        {"057",
         [](Level &level) {
             std::vector<MatchGame::BlockGoal> &goals = level.boardStateDefinition->blockGoalSet.Goals();
             goals[0].count = 0;
             // Goal 1 asks for crates. With the two copies, three goals ask for them, yet the
             // duplicate is reported once.
             goals.push_back(goals[1]);
             goals.push_back(goals[1]);
         },
         {"Error: (057:board) Zero goal count", "(057:board) Duplicate goal: Crate"}},
        {"057",
         [](Level &level) {
             level.boardStateDefinition->blockGoalSet.Goals()[0].blockDetector =
                 ContentLoader::Current().Load<MatchGame::BlockDetector>("board/blocks/piece/goals/Apricot");
         },
         {"Error: (057:board) Goal block 4 has inadequate DCW"}},
        {"057",
         [](Level &level) {
             level.boardStateDefinition->colorFactory =
                 ContentLoader::Current().Load<MatchGame::BlockModelFactoryDefinition>("board/FiveColours");
         },
         {"(057:board) Not enough DWt under 15%: 0"}},
        {"057",
         [](Level &level) { level.boardStateDefinition->boardModel.layers[1].resize(2); },
         {"Warning: (057:board) Fewer than 12 Any blocks (10); Use pregameBoostersAtMove!",
          "(057:board) Crate: 8 asked for, 0 on the board"}},
        // The last definition spawns crackers. Without it, the board has fewer than the goal asks for.
        {"057",
         [](Level &level) { level.boardStateDefinition->definitions.pop_back(); },
         {"(057:board) Cracker: 14 asked for, 4 on the board", "(057:Crackers): Unreferenced Sub-Asset"}},
        // A spawner further down doesn't feed the cells above it.
        {"005",
         [](Level &level) { level.boardStateDefinition->boardModel.tileRows = {"v.vvvvvv", ".v......"}; },
         {"(005:board) Columns without a spawner run dry: 1"}},
        // Without a board definition, the checks that need no board are still made.
        {"057",
         [](Level &level) {
             level.boardStateDefinition->boardDefinition = nullptr;
             // This second fault shows that the checks go on. If the missing board definition
             // ended them, the zero count would not be among the findings.
             level.boardStateDefinition->blockGoalSet.Goals()[0].count = 0;
         },
         {"(057:board) Failed validation", "Error: (057:board) Zero goal count"}},
        // A null among the definitions stops no check.
        {"057",
         [](Level &level) {
             level.boardStateDefinition->definitions.push_back(nullptr);
             // The two rows that are left give the same warning and the same finding about crates
             // as the earlier case with this cut and no null. The null adds the line about the
             // failed validation, which comes first.
             level.boardStateDefinition->boardModel.layers[1].resize(2);
         },
         {"(057:board) Failed validation",
          "Warning: (057:board) Fewer than 12 Any blocks (10); Use pregameBoostersAtMove!",
          "(057:board) Crate: 8 asked for, 0 on the board"}},
        {"046",
         [](Level &level) { level.boardStateDefinition->boardModel.layers[3][1] = ".....567."; },
         {"(046:board): Portal Count Mismatch; In:4, Out:3"}},
        {"046", [](Level &level) { NumberHatches(level, 1); }, {}},
        {"046",
         [](Level &level) { NumberHatches(level, 3); },
         {"(046:board): Portal outlet doesn't have matching inlet id ((6, 5))"}},
        {"046",
         [](Level &level) { level.boardStateDefinition->boardModel.layers[3][1] = ".....5677"; },
         {"(046:board): Portal outlet ((8, 5)) doesn't have matching inlet variant idx (2)"}},
        // With collectAll, a goal must ask for exactly what the board has. Merging files as text can leave another
        // count.
        {"057",
         [](Level &level) {
             // The level asks for eight crates and has eight. Seven is one too few, so a crate
             // would be left over, which the rule for collectAll doesn't allow.
             MatchGame::BlockGoal &crates = level.boardStateDefinition->blockGoalSet.Goals()[1];
             crates.collectAll = true;
             crates.count = 7;
         },
         {"(057:board) Crate: 7 asked for, 8 on the board"}},
        // A missing configuration of blocks is reported, even if only spawners bring these blocks. So is a
        // configuration that no block needs.
        {"033",
         [](Level &level) { level.boardStateDefinition->definitions.pop_back(); },
         {"(033:board) Config mismatch potential error (AlternateShapeSetConfigDefinition): config#(0), # on "
          "board(5)"}},
        {"048",
         [](Level &level) { level.boardStateDefinition->boardModel.layers[1] = {"********", "********"}; },
         {"(048:board) Oven: 5 asked for, 0 on the board", "(048:board) No block needs the FactoriesConfigDefinition"}},
        // The level has four cake boxes. Each counts once, though it covers four cells.
        {"067",
         [](Level &) { PexlarConfigBoardInspector::Current()->FindBlockDefInfo("CakeBox")->maxAllowed = 3; },
         {"(067:board); Cake box max number exceeded (4, allowed: 3)"}},
    };
    // The case of the cake boxes changes the inspector's configuration and not the level, and the
    // loop doesn't put it back. It stands last in the table; a case added after it would run with
    // the limit 3.
    for (const auto &[name, change, findings] : cases) {
        // The file is opened again for each case, so the changes to level 057 don't add up from
        // one case to the next.
        EditedFile file("content/levels/" + std::string(name) + ".json");
        // The cast to a reference throws std::bad_cast if the main asset isn't a level, so a
        // change can't be applied to anything else.
        change(dynamic_cast<Level &>(*file.Main()));
        EXPECT_EQ(Check(file.Main()), findings);
    }
}

TEST_F(LevelChecksTest, ABoardThatCantBeMadeIsAFinding) {
    EditedFile file("content/levels/057.json");
    // One changed row is enough that no board can be made. Unlike the finding for a missing board
    // definition, this one goes on with a reason after the colon. The reason isn't compared, but
    // ElementsAre still demands that there is no second finding.
    dynamic_cast<Level &>(*file.Main()).boardStateDefinition->boardModel.layers[1][0] = "..*?**..";
    EXPECT_THAT(Check(file.Main()), ElementsAre(HasSubstr("(057:board) Failed validation: ")));
}

TEST_F(LevelChecksTest, RulesForParticularBlocksGoByTheirNames) {
    const struct {
        std::string_view level;
        // The change gets the rules as well as the level, because the rules say by name which
        // blocks are meant. Naming "Cracker" among the retired blocks is enough to have level 057
        // reported, with the level itself unchanged.
        void (*change)(HouseRules &rules, Level &level);
        std::vector<std::string> findings;
    } cases[] = {
        {"057",
         [](HouseRules &rules, Level &) { rules.names.retiredBlocks = {"Cracker"}; },
         {"(057:board) Cracker used"}},
        {"057",
         [](HouseRules &, Level &level) {
             level.boardStateDefinition->definitions.push_back(
                 ContentLoader::Current().Load<DataAsset>("board/ShapeSets#Squares"));
         },
         {"(057:board) No block needs the AlternateShapeSetConfigDefinition"}},
        {"068",
         [](HouseRules &rules, Level &level) {
             // Makes the turntable the block that covers, and layer 1 the layer that has to be
             // filled below it. The rows put a turntable at column 0 of the top row and empty the
             // cell under it. The top row is y 7 in the finding, as y counts from the bottom of
             // eight rows: 8 - 1 - 0 = 7.
             rules.names.cover = "Turntable";
             rules.names.coveredDepth = 1;
             level.boardStateDefinition->boardModel.layers[2] = {"(......."};
             level.boardStateDefinition->boardModel.layers[1][0] = ".*******";
         },
         {"(068:board) Turntable covers empty cell at 0, 7", "(068:board) Turntable used but no spawn zones defined"}},
        {"048",
         [](HouseRules &, Level &level) {
             MatchGame::StoredBlock oven;
             oven.blockDefinition = ContentLoader::Current().Load<MatchGame::BlockDefinition>("board/blocks/oven/Oven");
             oven.variants = {{.hp = 3}};
             // The number 9 belongs to no factory of the level, which is what the finding is
             // about.
             oven.dataFields = {{MatchGame::BlockDataField::Key::FactoryId, 9}};
             // The row only holds the letter. This entry makes it an oven, so both lines are
             // needed to get the block onto the board.
             level.boardStateDefinition->boardModel.blocks["?"] = oven;
             level.boardStateDefinition->boardModel.layers[1][4][4] = '?';
         },
         {"(048:board) Invalid factory id for oven or walnut: 9"}},
        {"057",
         [](HouseRules &rules, Level &level) {
             // This case needs the check of runtime colours, so the rule for it is switched on in
             // the copy. The text "five" isn't accepted as a ratio, and both messages about it
             // arrive as one warning, joined within the brackets.
             rules.boards.checksRuntimeColors = true;
             level.boardStateDefinition->runtimeColorInfo.baseColorRatio = "five";
         },
         {"Warning: (057:board) RuntimeColor: [Invalid baseColorRatio (five), RuntimeColorWeight: null baseColors or "
          "dcwColors; using fallback; base:five dcw: 3.5]"}},
    };
    for (const auto &[name, change, findings] : cases) {
        // A change is made to a copy of the rules, so a retired block or a switch from one case
        // can't reach the next. The copy has to stay alive until Check returns, because the
        // configuration finds the rules through it.
        const Owned<HouseRules> own = CopyOf(*rules);
        config->configDB.front() = own.get();
        EditedFile file("content/levels/" + std::string(name) + ".json");
        change(*own, dynamic_cast<Level &>(*file.Main()));
        EXPECT_EQ(Check(file.Main()), findings);
    }
}

TEST_F(LevelChecksTest, AnEpisodeIsCheckedAsAWhole) {
    const auto episode = CreateAsset<Tarrowby::EpisodeHeaderDefinition>("Header");
    episode->mapId = 1;
    // Episode 1 with the levels 1 to 5 meets the rules as they were loaded, so the findings
    // further down come from the changes that follow.
    episode->levelIds = {1, 2, 3, 4, 5};
    EXPECT_THAT(Check(episode.get()), IsEmpty());

    // Breaks the list in two ways at once: it has four levels instead of five, and the 6 lies
    // outside the range 1 to 5 of this episode.
    episode->levelIds = {1, 2, 3, 6};
    rules->episodes.hardLevels = 1;
    // The four levels satisfy the entry for the default mode, so only Decorating is reported, with
    // 0 of 8.
    rules->episodes.gameModes = {{"default", 4}, {"Decorating", 8}};
    // The cadence gives the expected difficulty by position, counted from 0. Position 1 holds
    // level 2, which has the difficulty 0 instead of 3. The other positions expect 0 and cause no
    // finding.
    rules->episodes.cadence = {0, 3, 0, 0};
    EXPECT_THAT(Check(episode.get()),
                ElementsAre("Incorrect cadence: levelIdx(1); difficulty(0); expected(3)",
                            "Error: Incorrect levelId: 6; expected between 1 to 5", "Error: Only 0 Hard indicators",
                            "Incorrect gameMode #: mode(Decorating); count(0); expected(8)",
                            "Error: Incorrect number of levels: 4; expected 5"));
    // If a level can't be loaded, the counts aren't checked.
    episode->levelIds = {1, 999};
    // The list is also too short, and position 1 still expects the difficulty 3, but the exception
    // is the one finding.
    EXPECT_THAT(Check(episode.get()), ElementsAre("EXCEPTION on Level (levelDefPath): There is no level levels/999"));
}

TEST_F(LevelChecksTest, FactoriesAreCheckedByThemselves) {
    using namespace MatchGame;
    const auto interval = CreateAsset<BlockModelFactoryDefinitionOf<IntervalBlockModelFactory>>("Rare");
    const auto spawner = CreateAsset<BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory>>("Spawner");
    // A copy, because its name and entries are changed below and the loaded table is shared
    // content.
    const auto colors = CopyOf(
        *ContentLoader::Current().Load<BlockModelFactoryDefinitionOf<RandomBlockModelFactory>>("board/SixColours"));
    // The entry breaks two rules: it has no block definition, and its smallest interval 5 is above
    // its largest 3. Both are reported, so the first finding doesn't end the check of the entry.
    interval->prototype.blocks = {{.intervalMin = 5, .intervalMax = 3}};
    EXPECT_THAT(Check(interval.get()), ElementsAre("(IntervalBMF: Rare) NULL block definition",
                                                   "(IntervalBMF: Rare) min interval is greater than max"));
    EXPECT_THAT(Check(spawner.get()), ElementsAre("(SpawnerBMF: Spawner) NULL fallbackFactoryDefinition"));
    const auto list = CreateAsset<BlockModelFactoryDefinitionOf<BlockModelFactoryList>>("List");
    list->prototype.factories = {interval.get(), spawner.get()};
    // Closes a ring: the list takes blocks from the spawner, and the spawner falls back on the
    // list. A check that followed the factories without noticing this would never end.
    spawner->prototype.fallbackFactoryDefinition = list.get();
    // The interval factory in the list still has its two faults, but the list reports the ring
    // alone.
    EXPECT_THAT(Check(list.get()), ElementsAre("(BMFList: List) takes its blocks from itself"));
    // The ring is found from this side too. The finding about the missing fallback is gone,
    // because there is one now.
    EXPECT_THAT(Check(spawner.get()), ElementsAre("(SpawnerBMF: Spawner) takes its blocks from itself"));

    // A table of all colours must list them in the standard order. Other blocks may follow.
    rules->boards.fewestColors = 6;
    colors->SetName("DefaultColorTable");
    std::vector<RandomBlockModelFactory::BlockWeight> &entries = colors->prototype.blocks;
    // The bee becomes entry 6, behind the colours in the entries 0 to 5.
    entries.push_back(
        {.block = {.blockDefinition = ContentLoader::Current().Load<BlockDefinition>("board/blocks/bee/Bee")}});
    EXPECT_THAT(Check(colors.get()), IsEmpty());
    // All six colours are still there, so the order is the one thing to report.
    std::swap(entries[4], entries[5]);
    EXPECT_THAT(Check(colors.get()), ElementsAre("(RandomBMF: DefaultColorTable) block color not in standard order"));
    // After the swap, entry 4 holds the colour that was in entry 5. Copying it back gives the
    // entries 4 and 5 the same colour, and the one that was first in entry 4 is lost. Five
    // different colours are left, which breaks the rule for the number as well as the order.
    entries[5] = entries[4];
    EXPECT_THAT(Check(colors.get()),
                ElementsAre("(RandomBMF: DefaultColorTable) ensure all 6 colors are set and enabled",
                            "(RandomBMF: DefaultColorTable) block color not in standard order"));
}

// A level's check also checks the level's parts. Those without checks, such as the milk of level 61, mustn't stop it
// from reporting what it finds.
TEST_F(LevelChecksTest, OnlyWhoBeganAResultEndsIt) {
    // The rule begins with the level given, that level included, so level 061 has something to
    // report.
    rules->levels.tagsFromLevel = 61;
    EditedFile file("content/levels/061.json");
    EXPECT_THAT(Check(file.Main()), ElementsAre("(061): Level Type Tag not set"));
    // Nothing is left of the result after the check, so the next one starts afresh.
    EXPECT_FALSE(PexlarProjectHelpers::VALIDATOR_RESULTS());
    // An asset without checks that is asked for by itself gives "Unsupported". That answer mustn't
    // come out when such an asset is a part of a level.
    EXPECT_THAT(Check(config.get()), ElementsAre("Unsupported"));
}

TEST_F(LevelChecksTest, LevelsAreFoundByWhatTheyHold) {
    const auto main = CreateAsset<PexlarConfigMain>();
    // The hook for the labels is given by name. The RPC holds a method and the key "Game", and the
    // list of namespaces leads from that key to the helpers, so the key must be the same in both
    // entries.
    main->namespaces.namespaceList = {{.key = "Game", .typeNamespace = "LevelEditor.PexlarProjectHelpers"}};
    main->assetTypes.emplace_back().assetType = "LevelDefinition";
    main->rpcDefs.setAssetSearchLabelRPC = {"SetAssetSearchLabels", "Game"};
    config->configDB.push_back(main.get());
    // Assets are identified by their path without the content folder and the extension:
    // content/levels/057.json is levels/057.
    EXPECT_THAT(Database::FindAssets("l:goal=Cracker$", {"content/levels"}),
                testing::AllOf(testing::Contains("levels/057"), testing::Not(testing::Contains("levels/061"))));
    const auto labelsOf = [](const std::string &name) {
        return Database::GetLabels(Database::LoadMainAssetAtPath("content/levels/" + name + ".json").Get());
    };
    // For this level the whole list is compared, with its order. For the other two it is enough
    // that the named labels are among theirs.
    EXPECT_THAT(labelsOf("057"),
                ElementsAre("diff=0$", "mode=default$", "bord=Crate$", "bord=Cracker$", "goal=Cracker$", "goal=Crate$",
                            "glst=2$", "clrw=5$", "blck=Crate$", "blck=Cracker$", "epid=5$"));
    EXPECT_THAT(labelsOf("023"), testing::IsSupersetOf({"bmft=list$", "bmft=objective$", "spwn=JamJar$"}));
    EXPECT_THAT(labelsOf("048"), testing::IsSupersetOf({"conf=factory$", "spwn=LineVertical$", "clrw=6$"}));

    // The level's own factory may take its blocks from a shared one.
    using List = MatchGame::BlockModelFactoryDefinitionOf<MatchGame::BlockModelFactoryList>;
    EditedFile file("content/levels/057.json");
    auto list = CreateAsset<List>();
    list->prototype.factories = {
        ContentLoader::Current().Load<MatchGame::BlockModelFactoryDefinition>("board/BeeSpawner")};
    // The list is moved into the file, so its factories have to be set before this line.
    file.Add(std::move(list), "List");
    NameSet blocks;
    std::set<int32_t> colors;
    // The call fills both sets. Bee isn't among the labels of level 057 above. It comes from the
    // shared BeeSpawner, by way of the list just added, so the search has to follow a list into
    // its factories.
    PexlarProjectHelpers_LevelEditing::GetSpawnerBlocks(dynamic_cast<Level &>(*file.Main()), blocks, colors);
    EXPECT_THAT(std::vector<std::string>(blocks.begin(), blocks.end()), ElementsAre("Bee"));
}

// Saving changes nothing in a level that is in order, so its file differs only by what the designer has edited.
TEST_F(EveryLevelTest, ASaveLeavesWhatIsInOrder) {
    for (const std::string &guid : Database::FindAssets("t:LevelDefinition", {"content/levels", "content/events"})) {
        const Ref<DataAsset> level = Database::LoadMainAssetAtPath(Database::GUIDToAssetPath(guid));
        const std::string status = Convert<std::string>(PexlarProjectHelpers::OnAssetPreSave(level));
        // The status holds the reports of several steps in one text, so phrases are looked for and
        // the whole isn't compared.
        EXPECT_THAT(status, testing::AllOf(HasSubstr("(SuggestedPets) No Changes"), HasSubstr("No Changes on")))
            << guid;
    }
    // For the house rules the hook gives an empty value and no status.
    EXPECT_EQ(PexlarProjectHelpers::OnAssetPreSave(rules), Value());
}

TEST_F(LevelChecksTest, PetsComeInTheDesignersOrderAndThenByTheirHelp) {
    EditedFile file("content/levels/057.json");
    // A reference into the asset, so what the hook writes can be read here without loading the
    // level again.
    Tarrowby::LevelModel &model = dynamic_cast<Level &>(*file.Main()).modelPrototype;
    model.petsOverride = {"Frog", "Owl"};
    // The hook raises the version to 10, so 9 gives it something to change.
    model.editorVersion = 9;
    EXPECT_EQ(PexlarProjectHelpers::OnAssetPreSave(file.Main()),
              Value("(SuggestedPets) Modified; Has Overrides\n(SetEditorVersion) Editor Version is Modified to 10"));
    std::vector<std::pair<std::string, float>> pets;
    for (const auto &pet : model.suggestedPets.suggested)
        pets.emplace_back(pet.definition->Name(), pet.score);
    // Ends the test if the number is wrong, because the lines below read up to pets[3].
    ASSERT_EQ(pets.size(), 4u);
    // The overrides keep their order and get scores that count down from 100: Frog 100, Owl 99.
    // The two places left go to other pets, the higher score first.
    EXPECT_EQ(pets[0], std::pair(std::string("Frog"), 100.0f));
    EXPECT_EQ(pets[1], std::pair(std::string("Owl"), 99.0f));
    EXPECT_GE(pets[2].second, pets[3].second);
}

TEST_F(LevelChecksTest, ThePlaceOfALevelStandsInItsName) {
    // Each pair is tried in both directions. The leading zero is dropped in lv57d and put back in
    // levels/057, and a suffix goes behind the d, as in lv50d-new.
    for (const auto &[file, delivered] : {std::pair("levels/057", "lv57d"), {"levels/050-new", "lv50d-new"}}) {
        EXPECT_EQ(PexlarProjectHelpers::OtherLevelName(file), delivered);
        EXPECT_EQ(PexlarProjectHelpers::OtherLevelName(delivered), file);
    }
    // A name without a number has no counterpart, which is told by an empty string.
    EXPECT_EQ(PexlarProjectHelpers::OtherLevelName("levels/new"), "");

    // This level is made in memory and has no file, so the number 345 can come only from its name.
    // Once the name has no digits, there is no place to give.
    const auto level = CreateAsset<Level>("Level345Definition");
    const auto place = PexlarProjectHelpers::GetLevelContainer(level.get(), false);
    EXPECT_EQ(place.levelIdx, 345);
    EXPECT_EQ(place.containerName, "21");
    level->SetName("Other");
    EXPECT_FALSE(PexlarProjectHelpers::GetLevelContainer(level.get(), false).HasData());
}

}
