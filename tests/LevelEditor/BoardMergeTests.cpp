/*
 * Tests how two edited versions of a level are merged against the version that both began with.
 * Blocks refer to entries of a list by number, so when the merge moves entries it must also
 * renumber the blocks. The first test builds small files with letters for entries and follows two
 * blocks through the merge. The second one covers goal counts, which are either typed or counted
 * from the board, and the third one a list that one side has changed and the other has taken away.
 */
#include "LevelEditor/Files/BoardMerge.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

// Names the key under which a block keeps its entry number, the type of the list's asset, and the
// key of the list inside that asset.
struct Kind {
    std::string_view number, type, list;
};
// The kinds merge differently. When both sides add the same food, it becomes one entry, whereas
// two equal new spawners stay two, since each designer may go on to change their own.
constexpr Kind food{"GoalContainerId", "MatchGame.GoalContainerConfigDefinition", "goalDetectors"},
    spawner{"FactoryId", "MatchGame.FactoriesConfigDefinition", "factories"},
    turn{"SequenceId", "MatchGame.RotateBreakerConfigDefinition", "sequenceList"};

// A letter for each entry; "-" is one that was removed.
Value EntryOf(const Kind &kind, char letter) {
    const std::string name = letter == '-' ? "" : std::string(1, letter);
    // A turn is a record, so a removed one keeps its place as a record without name and steps. For
    // the other kinds, the place holds null.
    if (kind.number == turn.number)
        return Dictionary{{"name", name}, {"sequence", name.empty() ? List() : List{"N", name}}};
    return name.empty() ? Value() : Value(name);
}

// Both designers have a block, which begins with the first entry. Without letters there is no list yet.
Dictionary Level(const Kind &kind, std::string_view letters, int32_t mine, int32_t theirs) {
    Dictionary file;
    const auto add = [&](std::string_view key, int32_t place) {
        file.Set(key, Dictionary{{"dataFields", List{Dictionary{{"key", kind.number}, {"value", place}}}}});
    };
    // Each block stands for one designer's work, so that the test can check both references after
    // the merge.
    add("#Mine", mine);
    add("#Theirs", theirs);
    List entries;
    for (const char letter : letters)
        entries.Add(EntryOf(kind, letter));
    if (!letters.empty())
        file.Set("#List", Dictionary{{"type", kind.type}, {kind.list, entries}});
    return file;
}

}

TEST(BoardMergeTest, BlocksKeepTheirEntriesWhateverTwoMakeOfTheList) {
    const struct {
        std::string_view what;
        Kind kind;
        std::string_view before, mine, theirs, merged;
        // What the designers have given to their blocks, which keep it.
        char myEntry, theirEntry;
        // Where mine stand in the file since an earlier save.
        ListPlaces places = {};
    } cases[]{
        {"both add one", spawner, "AB", "ABC", "ABD", "ABDC", 'C', 'D'},
        {"both create the list", food, "", "ABC", "ABD", "ABDC", 'C', 'D'},
        {"both create it for the same food", food, "", "ABC", "ABDC", "ABDC", 'C', 'C'},
        {"both add one food", food, "AB", "ABCD", "ABDE", "ABDEC", 'D', 'D'},
        {"they put a food in place of another, and the editor adds it", food, "AB", "ABC", "AC", "AC", 'C', 'C'},
        {"the same from the other side", food, "AB", "AC", "ABC", "AC-", 'C', 'C'},
        {"both add one spawner, which each may change", spawner, "AB", "ABC", "ABC", "ABCC", 'C', 'C'},
        {"a food is removed, and added anew", food, "AB", "A-B", "AB", "A-B", 'B', 'A'},
        {"both change one where it stands", spawner, "ABC", "ADC", "ABE", "ADE", 'D', 'E'},
        {"one removes what the other one gives to a block", spawner, "ABC", "A-C", "ABC", "ABC", 'C', 'B'},
        {"the same from the other side", turn, "ABC", "ABC", "A-C", "ABC", 'B', 'C'},
        {"both remove one", turn, "ABC", "-BC", "AB-", "-B-", 'B', 'B'},
        {"an empty place gets another one", food, "A-", "AB", "A-C", "ABC", 'B', 'C'},
        {"somebody has moved them in the text", spawner, "ABC", "ABCD", "CAB", "CABD", 'C', 'B'},
        {"somebody has shortened the list there", spawner, "ABC", "ABC", "AC", "ACB", 'B', 'C'},
        {"an empty place that stands behind others' entry there",
         food,
         "AB-",
         "ABC",
         "ABD-",
         "ABDC",
         'C',
         'D',
         {0, 1, 3}},
    };
    AssetLoader loader{testing::TempDir()};
    for (const auto &each : cases) {
        SCOPED_TRACE(each.what);
        // The letter's index in each version is the number that the block has before the merge.
        const auto my = int32_t(each.mine.find(each.myEntry)), their = int32_t(each.theirs.find(each.theirEntry));
        PlacesInFile places{{"#List", each.places}};
        std::vector<ContentConflict> conflicts;
        const Dictionary merged =
            MergeWithBoards(loader, Level(each.kind, each.before, 0, 0), Level(each.kind, each.mine, my, 0),
                            Level(each.kind, each.theirs, 0, their), places, conflicts, {});
        EXPECT_THAT(conflicts, testing::IsEmpty());
        List expected;
        for (const char letter : each.merged)
            expected.Add(EntryOf(each.kind, letter));
        const List entries = merged["#List"].AsDictionary()[each.kind.list].AsList();
        EXPECT_EQ(Value(entries), Value(expected));
        const auto entryOf = [&](std::string_view block) {
            const List fields = merged[block].AsDictionary()["dataFields"].AsList();
            // Follows the block's merged number into the merged list. The index may differ from
            // before, but the entry has to be the same.
            return entries[size_t(Convert<int32_t>(fields[0].AsDictionary()["value"]))];
        };
        EXPECT_EQ(entryOf("#Mine"), EntryOf(each.kind, each.myEntry));
        EXPECT_EQ(entryOf("#Theirs"), EntryOf(each.kind, each.theirEntry));
    }
}

TEST(BoardMergeTest, AGoalKeepsANumberThatSomebodyHasTypedAndCountsAllOthersAnew) {
    const auto level = [](std::string_view crates, bool isForAll, int32_t count) {
        const Dictionary goal{{"blockDetector", "Crate"}, {"collectAll", isForAll}, {"count", count}};
        const Dictionary board{
            {"tileRows", List()}, {"layers", List{List{crates}}}, {"tiles", Dictionary()}, {"blocks", Dictionary()}};
        return Dictionary{{"#board", Dictionary{{"boardModel", board},
                                                {"definitions", List()},
                                                {"blockGoalSet", Dictionary{{"goals", List{goal}}}}}}};
    };
    // Stands in for the game's own count, which the merge calls as a function. It counts the
    // crates, written "1", in the single row, and does so for goals that collect all.
    const auto count = [](const Dictionary &file) {
        const Dictionary board = file["#board"].AsDictionary(), drawing = board["boardModel"].AsDictionary();
        const std::string row(drawing["layers"].AsList()[0].AsList()[0].AsText());
        const Dictionary goal = board["blockGoalSet"].AsDictionary()["goals"].AsList()[0].AsDictionary();
        if (goal["collectAll"] == Value(true))
            goal.Set("count", int32_t(std::ranges::count(row, '1')));
        return file;
    };
    // The base has five crates. This side removes the last and mine the first, so three are left,
    // a number that neither side has stored.
    const Dictionary theirs = level("1111.", true, 4);
    const struct {
        std::string_view what;
        Dictionary mine, merged;
    } cases[]{
        {"both remove one", level(".1111", true, 4), level(".111.", true, 3)},
        {"a number is typed", level(".1111", false, 2), level(".111.", false, 2)},
        {"\"All\" is given up before one is removed", level(".1111", false, 5), level(".111.", false, 3)},
        {"\"All\" is given up once they are counted anew", level(".1111", false, 4), level(".111.", false, 3)},
    };
    AssetLoader loader{testing::TempDir()};
    for (const auto &each : cases) {
        SCOPED_TRACE(each.what);
        // The result must not depend on whose version is called mine.
        for (const auto &[mine, others] : {std::pair(each.mine, theirs), {theirs, each.mine}}) {
            PlacesInFile places;
            std::vector<ContentConflict> conflicts;
            const Dictionary merged =
                MergeWithBoards(loader, level("11111", true, 5), mine, others, places, conflicts, {}, count);
            EXPECT_EQ(Json::Stringify(merged), Json::Stringify(each.merged));
            EXPECT_THAT(conflicts, testing::IsEmpty());
        }
    }
}

// The game knows the lists of a board by its definitions.
TEST(BoardMergeTest, AListThatOnlyOneOfTwoHasTakenAwayIsOnTheBoardOrGone) {
    const auto board = [](std::string_view entries, const List &definitions) {
        const Dictionary file = Level(food, entries, 0, 0);
        // The neighbours on both sides show whether a list returns to its old place among the
        // definitions.
        for (const std::string_view other : {"#First", "#Last"})
            file.Set(other, Dictionary());
        file.Set("#board", Dictionary{{"boardModel", Dictionary{{"tileRows", List()}, {"layers", List()}}},
                                      {"definitions", definitions}});
        return file;
    };
    const Dictionary before = board("AB", {"#First", "#List", "#Last"}),
                     changed = board("AC", {"#First", "#List", "#Last"}), without = board("", {"#First", "#Last"}),
                     renamed = board("", {"#First", "#Lists", "#Last"});
    // The same list under another key, so to the merge "#List" is gone here too.
    renamed.Set("#Lists", before["#List"]);
    const struct {
        Dictionary mine, theirs;
        bool isMineChanged;
    } cases[]{{changed, without, true}, {changed, renamed, true}, {without, changed, false}};
    AssetLoader loader{testing::TempDir()};
    // Another one that came in its place stays there as well.
    const Dictionary replaced = board("", {"#First", "#Turns", "#Last"});
    replaced.Set("#Turns", Dictionary{{"type", turn.type}});
    PlacesInFile none;
    std::vector<ContentConflict> asked;
    const Dictionary both = MergeWithBoards(loader, before, changed, replaced, none, asked, ConflictWinner::Wanted);
    // My changed list returns between its old neighbours, and the one that came in its place
    // follows it.
    EXPECT_EQ(both["#board"].AsDictionary()["definitions"], Value(List{"#First", "#List", "#Turns", "#Last"}));
    for (const auto &each : cases) {
        for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
            PlacesInFile places;
            std::vector<ContentConflict> conflicts;
            const Dictionary merged =
                MergeWithBoards(loader, before, each.mine, each.theirs, places, conflicts, winner);
            // Changing a list against removing it cannot be settled without a choice, so it is
            // reported once, whoever wins.
            ASSERT_EQ(conflicts.size(), 1);
            EXPECT_EQ(conflicts[0].place, "#List");
            // Wanted prefers mine and Found prefers theirs. The list therefore stays if mine is
            // the changed version and Wanted wins, or if mine lacks it and Found wins.
            const bool isKept = each.isMineChanged == (winner == ConflictWinner::Wanted);
            const Dictionary &expected = isKept ? changed : each.isMineChanged ? each.theirs : without;
            EXPECT_EQ(Json::Stringify(merged["#board"]), Json::Stringify(expected["#board"]));
            // The list and its name among the definitions stay or go together. One without the
            // other would leave a dangling name or a list that the game does not know.
            EXPECT_EQ(merged.Has("#List"), isKept);
            if (isKept) {
                EXPECT_EQ(merged["#List"], changed["#List"]);
            }
        }
    }
}

}
