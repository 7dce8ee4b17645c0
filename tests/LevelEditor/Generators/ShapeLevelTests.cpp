/*
 * Checks how pictures turn into board shapes, where a black pixel removes a cell. The pictures
 * come from rows of text or from randomly drawn shapes, and the tests follow them through carving,
 * decoding and hashing, and compare the hash with what is cut out of a flat array of numbers.
 * Throughout, a picture's y counts from the bottom, while rows of text and of the stored board run
 * from the top.
 */
#include "LevelEditor/Generators/GanLevelGenerator.h"
#include "LevelEditor/Generators/GanLevelGeneratorInspector.h"

#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Drawing/LayoutShapes.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {
namespace {

using MatchGame::StoredBoard;
using testing::ElementsAre;

// Drawn from the top down: "#" is black, "." transparent, and all else white.
Owned<Texture2D> PictureOf(const std::vector<std::string> &rows) {
    // The width is that of the first row, so there must be one and no other may be shorter.
    Owned<Texture2D> picture = Texture2D::Create(int(rows[0].size()), int(rows.size()));
    for (int y = 0; y < picture->Height(); y++) {
        for (int x = 0; x < picture->Width(); x++) {
            const char sign = rows[rows.size() - 1 - size_t(y)][size_t(x)];
            picture->SetPixel(x, y, sign == '#' ? Color(0, 0, 0) : sign == '.' ? Color(0, 0, 0, 0) : Color::White);
        }
    }
    return picture;
}

TEST(ShapeLevelTest, ABoardIsCutToItsPicture) {
    const MatchGame::BaseBoardServices services;
    const auto config = ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor");
    config->Initialize();
    const auto source = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/002")->boardStateDefinition;
    const Owned<MatchGame::BoardStateDefinition> state = CopyOf(*source);
    // Returns a reference to the state's one board, so the next call overwrites what an earlier
    // result shows. Each result has to be checked before carving again.
    const auto carve = [&](const std::vector<std::string> &rows) -> const StoredBoard & {
        state->boardModel = StoredBoard::Empty({7, 7, 2});
        state->boardModel.tileRows[0] = "vvv....";
        state->boardModel.layers[1].assign(7, "ssssssb");
        GanLevelGenerator::Carve(*state, *PictureOf(rows), *config);
        return state->boardModel;
    };
    // The picture's black edges, at the top and the left, make the board smaller. Each column gets a spawner in its
    // highest cell that is left. The picture further below is too small for a board, so the size stays.
    const StoredBoard &cut = carve({"#######", "#ooo#oo", "#oooooo", "#o.oooo", "#oooooo", "#oooooo", "#oooooo"});
    // Without its black edges the picture is 6x6, and the black pixel left in the top row becomes
    // the gap in the fourth column, whose spawner moves down a row. The transparent pixel removes
    // nothing.
    EXPECT_THAT(cut.tileRows, ElementsAre("vvv_vv", "...v..", "......", "......", "......", "......"));
    // The row "ssssssb" loses its first block to the smaller board and its fourth remaining one to
    // the gap.
    EXPECT_EQ(cut.layers[1][0], "sss.sb");
    EXPECT_EQ(carve({"ooo", "ooo"}).Size().XY(), Vector2Int(7, 7));
    // A picture larger than the board enlarges the board.
    const StoredBoard &larger = carve({"####o####", "ooooooooo", "ooooooooo", "ooooooooo", "ooooooooo", "ooooooooo",
                                       "ooooooooo", "ooooooooo", "#ooooooo#"});
    EXPECT_THAT(larger.tileRows, ElementsAre("____v____", "vvvv.vvvv", ".........", ".........", ".........",
                                             ".........", ".........", ".........", "_......._"));
    EXPECT_EQ(larger.layers[1][0], "....s....");
    // The two new columns repeat the last block of the row: "ssssssb" becomes "ssssssbbb".
    EXPECT_EQ(larger.layers[1][1], "ssssssbbb");
    // A board that would get too small keeps its size.
    const StoredBoard &empty = carve(std::vector<std::string>(7, "#######"));
    EXPECT_THAT(empty.tileRows, testing::Each("_______"));
}

TEST(ShapeLevelTest, ShapesAreMirroredAndInOnePieceWithoutNecks) {
    // A fixed seed, so that a failure can be repeated with the same shapes.
    RandomGenerator random(3);
    std::set<std::string> different;
    for (int i = 0; i < 200; i++) {
        const Hostside::LayoutShape shape = Hostside::LayoutShape::Draw(random);
        const Owned<Texture2D> picture = Texture2D::Decode(shape.ToPng());
        const auto isCell = [&](int x, int y) {
            return x >= 0 && y >= 0 && x < 9 && y < 9 && !GanLevelGenerator::IsBlank(picture->GetPixel(x, y));
        };
        // Moves a square of 2x2 cells through the shape. Cells that the square doesn't reach lie behind a neck that is
        // too narrow.
        std::set<std::pair<int, int>> reached, open;
        // Looks for the first full square, named by its lower left cell, as the place to start
        // from. That cell can be at most 7, since the square also covers the next column and row.
        for (int x = 0; x < 8 && open.empty(); x++) {
            for (int y = 0; y < 8 && open.empty(); y++) {
                if (isCell(x, y) && isCell(x + 1, y) && isCell(x, y + 1) && isCell(x + 1, y + 1))
                    open.emplace(x, y);
            }
        }
        std::set<std::pair<int, int>> cells;
        while (!open.empty()) {
            const auto [x, y] = open.extract(open.begin()).value();
            reached.emplace(x, y);
            for (const auto &[dx, dy] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}})
                cells.emplace(x + dx, y + dy);
            for (const auto &[nx, ny] : {std::pair(x + 1, y), {x - 1, y}, {x, y + 1}, {x, y - 1}}) {
                if (isCell(nx, ny) && isCell(nx + 1, ny) && isCell(nx, ny + 1) && isCell(nx + 1, ny + 1) &&
                    !reached.contains({nx, ny}))
                    open.emplace(nx, ny);
            }
        }
        // A second piece, or cells behind a narrow neck, would be missing from the cells covered
        // and make this count too small.
        EXPECT_EQ(int(cells.size()), shape.Count());
        for (const auto &[x, y] : cells)
            EXPECT_TRUE(isCell(8 - x, y));
        different.insert(GanLevelGeneratorInspector::HashFrom9x9Texture(*picture));
    }
    EXPECT_GT(different.size(), 100u);
}

TEST(ShapeLevelTest, HashesAndCropsMeanTheSameCells) {
    std::vector<std::string> rows(9, "#########");
    // The last row is the bottom one, so this is the pixel (0, 0), the only one that isn't black.
    rows[8][0] = 'o';
    const std::string hash = GanLevelGeneratorInspector::HashFrom9x9Texture(*PictureOf(rows));
    EXPECT_EQ(hash.size(), 256u);
    EXPECT_EQ(hash.find('1'), 67u);
    std::vector<float> output(512);
    // An image takes 256 values, so this is cell 67 of the second one, the cell that the hash
    // above marks. Its 0.5 counts as set in the hash, while the 9x9 crop keeps the number itself,
    // at index 0 for the pixel (0, 0).
    output[256 + 67] = 0.5f;
    const auto [crops, hashes] = GanLevelGeneratorInspector::SeparateAndCropImages(2, output);
    EXPECT_EQ(hashes[1], hash);
    EXPECT_EQ(crops[1][0], 0.5f);
    EXPECT_EQ(crops[1].size(), 81u);
}

}
}
