/*
 * Generates levels from an abstract one and also checks parts of that work separately: the
 * combinations of blocks and the turning and mirroring of boards and display flags. The fixture
 * builds a content folder that links to the real one but holds a true copy of the families, points
 * the loader at it and installs the config. The generator works over several frames, so its
 * results are looked up after Step. The destructor removes the folder again, so the next test
 * starts from unchanged families.
 */
#include "Game/BoardPieces.h"
#include "LevelEditor/Board/BlockTransformators.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Generators/AbstractsLevelGenerator.h"

#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/StageFixture.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {
namespace {

namespace fs = std::filesystem;
using namespace MatchGame;
using Database = PexlarAssetDatabase;
using Generator = AbstractsLevelGenerator;
using testing::ElementsAre;

// The game's own content, with a copy of the level families, which tests may change.
struct LevelFamilyTest : StageTest {
    LevelFamilyTest() {
        Folders::SetRoot(root / "editor");
        // This folder is a real one and not a link, because a link would lead into the game's own
        // content, where the families couldn't be replaced by a copy. The two calls of link below
        // each leave out the one entry that is made separately.
        fs::create_directories(content / "pexlar");
        const auto link = [](const fs::path &from, const fs::path &to, std::string_view copied) {
            for (const fs::directory_entry &entry : fs::directory_iterator(from)) {
                const fs::path name = entry.path().filename();
                if (name != copied)
                    fs::create_symlink(entry, to / name);
            }
        };
        link(real, content, "pexlar");
        link(real / "pexlar", content / "pexlar", "families");
        fs::copy(real / "pexlar/families", content / "pexlar/families", fs::copy_options::recursive);
        ContentLoader::SetFolder(content);
        services.emplace();
        config->configDB = {ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor").Get()};
        config->configDB[0]->Initialize();
        PexlarConfig::SetInstance(config.get());
    }
    // The config is destroyed after this body, so the instance is reset first and never points to
    // a dead object. Removing the folder deletes the links in it but not what they lead to.
    ~LevelFamilyTest() override {
        PexlarConfig::SetInstance(nullptr);
        fs::remove_all(root);
    }

    PexlarConfigBoardInspector &Board() { return *PexlarConfigBoardInspector::Current(); }
    std::vector<std::string> Generate(int frames = 40) {
        const auto level = Database::LoadAssetAtPath<AbstractLevelDefinition>("content/pexlar/families/Pantry.json");
        SceneObject::New("Generator")->AddComponent<Generator>()->GenerateLevels(*level);
        Step(frames);
        std::vector<std::string> names;
        for (const std::string &guid : Database::FindAssets("t:LevelDefinition", {"content/pexlar/families"})) {
            // The abstract level lies in the searched folder too and isn't a result.
            if (guid != "pexlar/families/Pantry")
                names.push_back(guid);
        }
        return names;
    }
    // The file holds this config beside the level. A test that changes it relies on the generator
    // being given the same object afterwards, since nothing is saved.
    static Ref<AbstractsConfig> ConfigOfLevel() {
        return Database::LoadAssetAtPath<AbstractsConfig>("content/pexlar/families/Pantry.json");
    }

    const fs::path root = testing::TempDir() + "LevelFamily", content = root / "content";
    // Taken before the constructor's body switches the loader to the new folder. It has to be
    // absolute because a link with a relative target is resolved from the place of the link.
    const fs::path real = fs::absolute(ContentLoader::Current().Root());
    // Optional so that the services are built after the loader's folder is set, and not together
    // with the other members.
    std::optional<BaseBoardServices> services;
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
};

// The blocks that the state lays out, with their variants and cells: "Belt/Up 3,4".
std::vector<std::string> BlocksOn(BoardStateDefinition &state, PexlarConfigBoardInspector &config) {
    std::vector<std::string> blocks;
    // The board is built anew from the state on each call, so it shows whatever was last done to
    // the state. Every block needs at least one variant here.
    WorkingBoard(state, config).Board().ForEachBlock([&](const BlockModel &block) {
        blocks.push_back(block.name.Text() + "/" + block.variants[0].name.Text() + " " +
                         std::to_string(block.cubeKey.x) + "," + std::to_string(block.cubeKey.y));
    });
    return blocks;
}

TEST_F(LevelFamilyTest, EachChoiceAndItsMirroredCopyCanBeWon) {
    const std::vector<std::string> names = Generate();
    // Stops the test if the number is wrong, as the next lines use the first two names.
    ASSERT_EQ(names.size(), 12u);
    EXPECT_EQ(names[0], "pexlar/families/Pantry_generated/Pantry_Cookie_Crate_1");
    EXPECT_EQ(names[1], names[0] + "_Mirrored_Horizontal");
    for (const std::string &name : names) {
        const std::string path = Database::GUIDToAssetPath(name);
        EXPECT_THAT(Database::FindProblems(path), testing::IsEmpty()) << name;
        const auto level = Database::LoadAssetAtPath<Tarrowby::LevelDefinition>(path);
        ASSERT_TRUE(level) << name;
        EXPECT_FALSE(Generator::IsAbstractsRelated(level.Get())) << name;
        // Every placeholder of the abstract level must have been replaced by a real block.
        for (const std::string &block : BlocksOn(*level->boardStateDefinition, Board()))
            EXPECT_FALSE(block.starts_with("Abstracts")) << name;
        EXPECT_GT(PlayGames(*level, MatchGame::SimplePlayer::Greedy, 10, 1).wins, 0) << name;
    }
}

TEST_F(LevelFamilyTest, TheLimitHoldsAndAFailureLeavesNothingHalfMade) {
    Board().abstractsLevelsSettings.maxGeneratedLevels = 2;
    ConfigOfLevel()->rotate90 = true;
    // The limit of 2 gives six levels, so it doesn't count the turned and mirrored copies.
    EXPECT_EQ(Generate().size(), 6u);
    Board().abstractsLevelsSettings.maxGeneratedLevels = 500;
    // Removes the generated levels, then destroys a generator while it works: it must not leave its temporary level
    // behind.
    Database::MoveAssetToTrash("content/pexlar/families/Pantry_generated");
    const auto level = Database::LoadAssetAtPath<AbstractLevelDefinition>("content/pexlar/families/Pantry.json");
    SceneObject *const host = SceneObject::New("Generator");
    host->AddComponent<Generator>()->GenerateLevels(*level);
    Step(2);
    // Destroys the generator at once, so no later frame is left for tidying up: the temporary
    // level has to go as part of the destruction.
    DestroyImmediate(host);
    const std::vector<std::string> left = Database::FindAssets("Stripped", {"content/pexlar/families"});
    EXPECT_THAT(left, testing::IsEmpty());
}

TEST_F(LevelFamilyTest, PartialCombosComeOneByOne) {
    const auto blocker = [](std::vector<const char *> blocks) {
        auto definition = CreateAsset<AbstractsBlockerDefinition>();
        for (const char *const block : blocks)
            definition->possibleBlockInfo.emplace_back().blockData.blockDefinition = Tarrowby::BlockNamed(block);
        return definition;
    };
    const auto one = blocker({"Crate", "Cookie"}), three = blocker({"Stone"}), four = blocker({});
    // Holds plain pointers, so the three owners above must outlive the definitions and the combos
    // made from them.
    const BlockCombos::Definitions definitions{{1, one.get()}, {3, three.get()}, {4, four.get()}};
    const auto list = [&](bool partial) {
        BlockCombos combos(definitions, partial);
        std::vector<std::string> texts;
        while (const auto combo = combos.Next()) {
            std::string &text = texts.emplace_back();
            // The second letter is used because Crate and Cookie begin alike: "1r" is Crate for
            // definition 1, "1o" is Cookie.
            for (const AbstractsBlockInfo &form : *combo)
                text += std::to_string(form.abdOwnerId) + form.blockData.blockDefinition->Name()[1];
        }
        EXPECT_EQ(combos.Count(), int64_t(texts.size()));
        return texts;
    };
    // Definition 4 offers no blocks and is left out, where a plain product would have become
    // empty.
    EXPECT_THAT(list(false), ElementsAre("1r3t", "1o3t"));
    // Goes through the non-empty selections of the three definitions: 1, 3, 1 with 3, then 4 alone
    // and 4 with each of those. Since 4 adds nothing, it gives one empty combo and then repeats
    // the first five, which makes 5 + 1 + 5 = 11.
    EXPECT_THAT(list(true), ElementsAre("1r", "1o", "3t", "1r3t", "1o3t", "", "1r", "1o", "3t", "1r3t", "1o3t"));
    // Each of the 70 definitions is either absent or one of two blocks, so there are 3^70 - 1
    // combos. That is far more than 64 bits hold, and the count must stop at the maximum instead
    // of wrapping round.
    const BlockCombos::Definitions many(70, {1, one.get()});
    EXPECT_EQ(BlockCombos(many, true).Count(), std::numeric_limits<int64_t>::max());
}

TEST_F(LevelFamilyTest, BoardsTurnWithAllThatStandsOnThem) {
    const auto state = CreateAsset<BoardStateDefinition>();
    AssetLoader &assets = ContentLoader::Current();
    state->boardDefinition = assets.Load<BoardDefinition>("board/Rules");
    state->colorFactory = assets.Load<BlockModelFactoryDefinition>("board/FourColours");
    state->definitions = {assets.Load<DataAsset>("board/legends/Belts"), assets.Load<DataAsset>("board/Legend")};
    const auto draw = [&] {
        // Eight wide and six high: a cake box at (1,4), a roller, belts and a turntable.
        state->boardModel = {};
        state->boardModel.layers = {
            {"........"}, {"........", ".V...-.."}, {"........", "........", "......>}", "...)...."}};
        state->boardModel.tileRows = {"_vvvvvvv", "........", "........", "........", "........", "........"};
    };
    const auto turned = [&](int32_t degrees) {
        // Turning changes the state in place, so each case starts from a fresh drawing.
        draw();
        Generator::RotateBoard(*state, degrees, Board());
        return BlocksOn(*state, Board());
    };
    // A clockwise turn takes the cell (x, y) to (y, 7 - x): the belt at (6,3) goes to (3,1) and
    // now points down. Larger blocks are named by their upper left cell, which is a different one
    // after the turn: the cake box goes from (1,4) to (3,6).
    EXPECT_THAT(turned(90), ElementsAre("Turntable/Clockwise 1,4", "Belt/LeftUp 3,0", "Belt/Down 3,1",
                                        "CakeBox/Layers 3,6", "LineVertical/Strawberry 4,2"));
    EXPECT_EQ(state->boardModel.Size().XY(), Vector2Int(6, 8));
    // Spawners don't turn with the board, or they would end up along its right side. They are set
    // again at the top of each column, and below the gap where the corner is missing.
    EXPECT_EQ(state->boardModel.tileRows[0], "vvvvv_");
    EXPECT_EQ(state->boardModel.tileRows[1], ".....v");
    const std::vector<std::string> half = turned(180);
    turned(90);
    Generator::RotateBoard(*state, 90, Board());
    EXPECT_EQ(BlocksOn(*state, Board()), half);
    Generator::RotateBoard(*state, 180, Board());
    const std::vector<std::string> whole = BlocksOn(*state, Board());
    draw();
    EXPECT_EQ(BlocksOn(*state, Board()), whole);

    Generator::MirrorBoard(*state, Generator::Mirror::Horizontal, Board());
    // The turntable is two cells wide, so in a board of eight columns 3 and 4 swap and it stays at
    // 3, while its direction is reversed. The belt goes from column 6 to 1.
    EXPECT_THAT(BlocksOn(*state, Board()), testing::IsSupersetOf({"Turntable/Counterclockwise 3,2", "Belt/Left 1,3"}));
    EXPECT_EQ(state->boardModel.tileRows[0], "vvvvvvv_");
}

TEST_F(LevelFamilyTest, DisplayFlagsAreDirectionsOrSides) {
    using Eight = DisplayFlagsTransformationIncrementalEncoding;
    using Mirror = AbstractsConfig::Mirror;
    BoardModel board;
    BlockModel &block = board.CreateBlock();
    const auto nozzle = ContentLoader::Current().Load<BlockDefinition>("board/blocks/nozzle/Nozzle");
    Variant &variant = block.AddVariant(*nozzle->variants[0], {});
    const auto flag = [&](BlockTransformator &by, uint64_t before, auto turn) {
        // Set anew for each check, so that no result builds on the one before.
        variant.displayFlag = before;
        turn(by);
        return variant.displayFlag;
    };
    const auto by = [&](int32_t degrees) {
        // The degrees are captured by value because the parameter no longer exists when the
        // returned function runs.
        return [&, degrees](BlockTransformator &kind) { kind.Rotate(board, block, degrees); };
    };
    const auto in = [&](Mirror mirror) {
        return [&, mirror](BlockTransformator &kind) { kind.Mirror(board, block, mirror); };
    };
    const auto eight = CreateAsset<Eight>();
    EXPECT_EQ(flag(*eight, 16, by(90)), 64u);
    EXPECT_EQ(flag(*eight, 16, in(Mirror::Vertical)), 64u);
    EXPECT_EQ(flag(*eight, 16, in(Mirror::Horizontal)), 32u);
    const auto sides = CreateAsset<DisplayFlagsTransformatorBinaryEncoding>();
    // Only the lowest four bits are sides, so the 16 is dropped. In the checks below, the
    // horizontal mirror exchanges 4 for 8 and keeps 1 (5 becomes 9), the vertical one exchanges 1
    // for 2 and keeps 4 (5 becomes 6), and half a turn does both (5 becomes 10).
    EXPECT_EQ(flag(*sides, 5 | 16, by(90)), 6u);
    EXPECT_EQ(flag(*sides, 5, by(180)), 10u);
    EXPECT_EQ(flag(*sides, 5, in(Mirror::Horizontal)), 9u);
    EXPECT_EQ(flag(*sides, 5, in(Mirror::Vertical)), 6u);
    // No turn, a full turn and anything between quarter turns are refused.
    for (const int32_t degrees : {0, 45, 360})
        EXPECT_THROW(sides->Rotate(board, block, degrees), OutOfRangeError) << degrees;
}

}
}
