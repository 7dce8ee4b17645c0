/*
 * Edits, saves and renames the game's levels and checks that the files change only where they
 * should. The fixture builds a temporary content folder from copies and links, so that tests can
 * write to it while the originals stay available for comparison. `Changes` then lists the lines of
 * a copied file that the original lacks. Edits are made on the loaded objects and reach the disk
 * through an EditedFile or through the asset database.
 */
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/FrozenLevels.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/BoardLegend.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

namespace fs = std::filesystem;
using Database = PexlarAssetDatabase;

// The game's own content, with copies of what the tests change.
struct RealContentTest : testing::Test {
    RealContentTest() {
        Folders::SetRoot(root / "editor");
        fs::create_directories(content);
        // Only these folders are copied, and the other entries are links into the original
        // content. A test that writes elsewhere has to add its folder here, or it would change the
        // original.
        const std::set<std::string> changed{"levels", "configuration", "backend"};
        for (const fs::directory_entry &entry : fs::directory_iterator(real)) {
            const fs::path own = content / entry.path().filename();
            if (changed.contains(own.filename().string()))
                fs::copy(entry, own, fs::copy_options::recursive);
            else
                fs::create_symlink(entry, own);
        }
        ContentLoader::SetFolder(content);
    }
    ~RealContentTest() override { fs::remove_all(root); }

    // Returns each line that is new or changed in the test's copy of the file, with its number: "40: text".
    std::vector<std::string> Changes(const fs::path &file) const {
        const std::vector<std::string> before = Split(ReadFile(real / file), "\n"),
                                       after = Split(ReadFile(content / file), "\n");
        // Lines are compared without regard to their position, and each old line can match just
        // once. If the old file has a line once and the new one twice, the second is reported.
        // Removed or moved lines are not.
        std::multiset<std::string> known(before.begin(), before.end());
        std::vector<std::string> changes;
        for (int line = 0; line < std::ssize(after); ++line) {
            const auto same = known.find(after[line]);
            if (same == known.end())
                changes.push_back(ToText(line + 1) + ": " + Trim(after[line]));
            else
                known.erase(same);
        }
        return changes;
    }

    const fs::path root = testing::TempDir() + "RealContent", content = root / "content";
    // Read while the members are set up, before the constructor's body points the loader at the
    // copy.
    const fs::path real = fs::absolute(ContentLoader::Current().Root());
};

// FrozenLevels stands first so that it is constructed before RealContentTest reads the loader's
// folder.
struct FrozenContentTest : FrozenLevels, RealContentTest {};

}

TEST_F(FrozenContentTest, ABoardStaysADrawingWhenItIsSaved) {
    EditedFile file("content/levels/057.json");
    const auto &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
    MatchGame::StoredBoard &board = level.boardStateDefinition->boardModel;
    MatchGame::StoredBoard legends;
    for (const Ref<DataAsset> &definition : level.boardStateDefinition->definitions) {
        if (const auto *legend = dynamic_cast<const MatchGame::BoardLegend *>(definition.Get()))
            legend->AddTo(legends);
    }
    board.SetBlock({2, 0, 1}, &legends.blocks.at("1"), &legends);
    ASSERT_EQ(file.Save().problem, "");
    EXPECT_THAT(Changes("levels/057.json"), testing::ElementsAre(R"(42: ".11**21.")"));

    MatchGame::StoredBlock strawberryUnderIce = legends.blocks.at("s");
    strawberryUnderIce.modifiers = legends.blocks.at("i").modifiers;
    board.SetBlock({3, 4, 1}, &strawberryUnderIce, &legends);
    ASSERT_EQ(file.Save().problem, "");
    EXPECT_THAT(Changes("levels/057.json"),
                testing::IsSupersetOf({R"(38: "***G****",)", R"(42: ".11**21.")",
                                       R"(59: "modifiers": [{ "modifierDefinition": "board/blocks/ice/Ice" }])"}));
}

// A save sets the goal's count to the number of crates on the board, since a goal for more could never be reached.
TEST_F(FrozenContentTest, EachSaveOfALevelCountsItsGoals) {
    const auto settings = CreateAsset<PexlarConfigMain>();
    settings->namespaces.namespaceList = {{.key = "Game", .typeNamespace = "LevelEditor.PexlarProjectHelpers"}};
    settings->rpcDefs.assetPreSaveRPC = {"OnAssetPreSave", "Game"};
    const auto config = CreateAsset<PexlarConfig>();
    config->configDB = {settings.get(), ContentLoader::Current().Load<HouseRules>("pexlar/board/HouseRules"),
                        ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor")};
    PexlarConfig::SetInstance(config.get());
    const auto drawCrates = [](const Ref<DataAsset> &level, const std::string &row) {
        MatchGame::BoardStateDefinition &state =
            *dynamic_cast<Tarrowby::LevelDefinition &>(*level).boardStateDefinition;
        // In "1*****11" the three 1s are crates, and with four elsewhere on the board the count is
        // 7. The later row "1******1" has two, which gives 6.
        state.boardModel.layers[1][6] = row;
        state.blockGoalSet.Goals().back().collectAll = true;
    };
    const auto expectCrates = [&](int count) {
        EXPECT_THAT(ReadFile(content / "levels/057.json"),
                    testing::HasSubstr("\"count\": " + ToText(count) + ", \"collectAll\": true"));
    };
    EditedFile file("content/levels/057.json");
    drawCrates(file.Main(), "1*****11");
    ASSERT_EQ(file.Save().problem, "");
    expectCrates(7);
    // Tools change the loaded level, not a copy.
    const Ref<DataAsset> level = Database::LoadMainAssetAtPath("content/levels/057.json");
    drawCrates(level, "1******1");
    // The row was changed directly in the loaded object, so the level has to be marked for
    // SaveAssets.
    Database::SetAssetDirty(level.Get());
    EXPECT_THAT(Database::SaveAssets(), testing::IsEmpty());
    expectCrates(6);
}

TEST_F(FrozenContentTest, ALevelLivesOnWithoutASpawnerThatItsTilesUse) {
    EditedFile file("content/levels/023.json");
    MatchGame::BoardStateDefinition &state =
        *dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main()).boardStateDefinition;
    // Tile "d" uses this spawner. Its reference must be empty both in the level at hand and in the
    // one that the content loader returns after the save.
    file.Remove(*file.Find("Deliveries"));
    ASSERT_EQ(file.Save().problem, "");
    EXPECT_THAT(Database::FindProblems("content/levels/023.json"), testing::IsEmpty());
    EXPECT_FALSE(state.boardModel.tiles.at("d").spawnerFactory);
    const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/023");
    EXPECT_FALSE(level->boardStateDefinition->boardModel.tiles.at("d").spawnerFactory);
}

TEST_F(RealContentTest, ARenamedLevelIsKnownEverywhere) {
    ASSERT_EQ(Database::RenameAsset("content/levels/075.json", "875"), "");
    // The number 75 remains the key, and only the path it leads to changes. In the deltas the path
    // is itself the key.
    EXPECT_THAT(Changes("configuration/roots/levelMapping.json"), testing::ElementsAre(R"(77: "75": "levels/875",)"));
    EXPECT_THAT(Changes("backend/config/levelDeltas.json"),
                testing::ElementsAre(R"(1: { "dp": { "levels/875": { "moveAdjustment": 1 } } })"));
}

// A save changes only what was edited.
TEST_F(RealContentTest, EveryLevelCanBeSaved) {
    for (const std::string &guid : Database::FindAssets("t:LevelDefinition", {"content/levels"})) {
        EditedFile file(Database::GUIDToAssetPath(guid));
        ASSERT_TRUE(file.Main()) << guid;
        auto &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
        level.modelPrototype.movesLeft = 99;
        EXPECT_EQ(file.Save().problem, "") << guid;
        // The id is the path within the content without its ending, so adding ".json" gives the
        // file. Exactly one changed line is expected, so the save must keep the layout of the
        // rest.
        EXPECT_THAT(Changes(guid + ".json"), testing::ElementsAre(testing::HasSubstr(R"("movesLeft": 99)"))) << guid;
    }
}

}
