/*
 * Checks the tutorial lessons against the boards they are played on, using only the JSON content
 * files. LitCells collects the cells that a lesson lights, CellsOf collects the cells where a
 * block lies, and the test requires the first set to contain the second. Both count x from the
 * left and y from the bottom, which is what makes the sets comparable.
 */
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"

#include <gtest/gtest.h>

#include <set>

namespace Tarrowby {
namespace {

using Cells = std::set<std::pair<int32_t, int32_t>>;

std::vector<int32_t> Numbers(const Value &list) {
    std::vector<int32_t> numbers;
    for (const Value &number : list.AsList())
        numbers.push_back(Convert<int32_t>(number));
    return numbers;
}

// Each cutout lights a rectangle around its cell. Cell (3, 4) with padding 1, 0, 2, 0 covers x
// from 2 to 5 at y 4. Overlapping cutouts do no harm, as the set keeps a cell once.
Cells LitCells(const std::string &level) {
    const Dictionary lesson = Json::Parse(ReadFile("content/prototypes/tutorials/" + level + ".json")).AsDictionary();
    Cells lit;
    for (const Value &each : DictionaryAt(lesson, "#light")["tileCutouts"].AsList()) {
        const Dictionary cutout = each.AsDictionary();
        const std::vector<int32_t> cell = Numbers(cutout["gridKey"]);
        // How far the light reaches beyond the cell: left, down, right, up.
        const std::vector<int32_t> beyond =
            cutout.Has("padding") ? Numbers(cutout["padding"]) : std::vector<int32_t>(4);
        for (int32_t x = cell[0] - beyond[0]; x <= cell[0] + beyond[2]; ++x)
            for (int32_t y = cell[1] - beyond[1]; y <= cell[1] + beyond[3]; ++y)
                lit.emplace(x, y);
    }
    return lit;
}

// The rows are written from top to bottom while y grows upwards, so in a picture of nine rows row
// 0 becomes y 8. Letters are looked up in the legend one at a time, and the cells of all pictures
// end up in one set.
Cells CellsOf(const std::string &block, const std::string &level) {
    const Dictionary board = Json::Parse(ReadFile("content/minigames/" + level + ".json")).AsDictionary();
    Cells cells;
    for (const Value &picture : board["pictures"].AsList()) {
        const List rows = picture.AsDictionary()["rows"].AsList();
        for (size_t row = 0; row < rows.Count(); ++row) {
            const std::string_view letters = rows[row].AsText();
            for (size_t x = 0; x < letters.size(); ++x)
                if (Lenient<std::string>(DictionaryAt(DictionaryAt(board, "legend"), letters.substr(x, 1)), "block") ==
                    "prototypes/blocks/" + block)
                    cells.emplace(x, rows.Count() - 1 - row);
        }
    }
    return cells;
}

// If a lesson lit only some blocks of a kind, players would wonder what is different about the others.
TEST(BoardLessonsTest, ALessonLightsAllBlocksOfItsKind) {
    const std::pair<const char *, const char *> lessons[] = {
        {"040", "Liquorice"}, {"059", "Cream"}, {"074", "Egg"}, {"074", "Tray"}, {"089", "Tin"}};
    for (const auto &[level, block] : lessons) {
        const Cells lit = LitCells(level), cells = CellsOf(block, level);
        // An empty set is included in every other, so without this check a renamed block or a
        // changed level would pass unnoticed.
        EXPECT_FALSE(cells.empty()) << block << " in level " << level;
        // The algorithm needs both ranges sorted in the same order, which std::set provides.
        EXPECT_TRUE(std::ranges::includes(lit, cells)) << block << " in level " << level;
    }
}

}
}
