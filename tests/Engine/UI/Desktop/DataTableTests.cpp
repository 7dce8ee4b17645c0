/*
 * Tests the lists and tables of the desktop tools: how search words match, how a filtered list
 * serves a job that works through its rows, and how tables sort, resize, copy and summarize. The
 * fixtures show a fresh list or table for each test and let a frame pass, because clicks and drags
 * are aimed at points calculated from the finished layout. The order of rows is read from the data
 * source, which sorting and filtering change.
 */
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/FilteredListView.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Hostside/Device/Device.h"

using namespace Norvex;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

// --- Searching ---

TEST(FilterWordsTest, AnyWordIsFoundWithinNamesButLongListsMeanWholeNames) {
    // Commas, spaces and line breaks separate words, and case is ignored. One matching word is
    // enough, and the names found keep the list's order rather than that of the words.
    struct {
        std::string search;
        std::vector<std::string> found;
    } const cases[] = {{"red, BLUE", {"SkyBlue", "red crate"}},
                       {"sky\nice", {"SkyBlue", "Ice"}},
                       {"none", {}},
                       {"", {"SkyBlue", "red crate", "Ice"}},
                       {" ,\r\n", {"SkyBlue", "red crate", "Ice"}}};
    const auto find = [](const std::string &search) {
        const FilterWords words(search);
        std::vector<std::string> found;
        for (const char *name : {"SkyBlue", "red crate", "Ice"}) {
            // A search without words, even one made of separators, filters nothing, so this is
            // asked first.
            if (words.IsEmpty() || words.Finds(name))
                found.emplace_back(name);
        }
        return found;
    };
    for (const auto &[search, found] : cases)
        EXPECT_EQ(find(search), found) << search;
    // These are 500 words, the most for which a part of a name is enough. With one more, "blue" no
    // longer finds "SkyBlue", while "ice" still matches the whole name "Ice".
    std::string pasted = "ice blue";
    for (int i = 0; i < 498; ++i)
        pasted += " word" + std::to_string(i);
    EXPECT_THAT(find(pasted), ElementsAre("SkyBlue", "Ice"));
    EXPECT_THAT(find(pasted + " one-more"), ElementsAre("Ice"));
}

class ToolListTest : public DesktopTest {
protected:
    void SetUp() override {
        helper = &Show<FilteredListViewHelper>(R"({"components": {"RectTransform": {},
                "FilteredListViewHelper": {"filteredListView": "List"}},
            "children": [
                {"name": "Search", "components": {"TextField": {"label": "Text"}},
                    "children": [{"name": "Text", "components": {"Label": {}}}]},
                {"name": "List", "template": "ui/desktop/lists/SearchableIcons", "selection": "Multiple",
                    "search": "Search"}]})");
        const auto items = std::make_shared<IconList>();
        for (int i = 0; i < 12; ++i)
            items->Add(std::make_shared<IconListItem>("level " + std::to_string(i)));
        helper->SetOriginalItems(items);
        Step();
    }
    // Reads what is left after filtering, not the full list.
    std::vector<std::string> Shown() const {
        std::vector<std::string> names;
        for (const auto &item : *helper->BaseListView()->DataSource())
            names.push_back(item->name);
        return names;
    }

    Ref<FilteredListViewHelper> helper;
};

TEST_F(ToolListTest, TypingNarrowsTheListAndNewItemsJoinIn) {
    Part<TextField>("Search").SetText("1");
    EXPECT_THAT(Shown(), ElementsAre("level 1", "level 10", "level 11"));
    // The search applies to items that are added later: "level 21" contains a 1 and appears,
    // "level 22" doesn't.
    helper->OriginalItems()->Add(std::make_shared<IconListItem>("level 21"));
    helper->OriginalItems()->Add(std::make_shared<IconListItem>("level 22"));
    EXPECT_THAT(Shown(), ElementsAre("level 1", "level 10", "level 11", "level 21"));
    // One item always stays selected.
    EXPECT_EQ(helper->SelectedIndex(), 0);
}

TEST_F(ToolListTest, AJobWorksThroughTheChosenRowsAndGivesAllBack) {
    helper->restoreCachedSelection = true;
    // Chosen out of order on purpose: the job gets the rows in the list's order, 2, 5, 9, and
    // starts at index 0.
    helper->SetSelectedIndices({5, 2, 9});
    EXPECT_EQ(helper->CacheSelection(), 0);
    EXPECT_THAT(Shown(), ElementsAre("level 2", "level 5", "level 9"));
    // While a job runs, the search field is disabled, so that typing can't change the rows under
    // it.
    helper->SetLocked(true);
    EXPECT_FALSE(Part<TextField>("Search").Interactable());
    std::vector<int> visited{helper->SelectedIndex()};
    // `GetNextIdx` reports through its argument that it has wrapped around. From 0 it gives 1, 2
    // and then 0 with `hasEnded` set, so the last entry in `visited` is the return to the start.
    for (bool hasEnded = false; !hasEnded;) {
        helper->SetSelectedIndex(helper->GetNextIdx(hasEnded));
        visited.push_back(helper->SelectedIndex());
    }
    EXPECT_THAT(visited, ElementsAre(0, 1, 2, 0));
    // Unlocking brings back all twelve rows and, because of `restoreCachedSelection`, the
    // selection made before the job, now in ascending order.
    EXPECT_TRUE(helper->SetLocked(false));
    EXPECT_THAT(Shown(), SizeIs(12));
    EXPECT_THAT(helper->SelectedIndices(), ElementsAre(2, 5, 9));

    // With true, the job gets just the first of the selected rows 2, 5 and 9.
    helper->CacheSelection(true);
    EXPECT_THAT(Shown(), ElementsAre("level 2"));
    helper->SetLocked(false);
    // A single selected row counts as no choice here, so the job gets all twelve rows.
    helper->SetSelectedIndex(3);
    // The last argument seeds the shuffling and is returned. The same seed gives the same order
    // again below, which makes a run repeatable.
    EXPECT_EQ(helper->CacheSelection(false, true, 42), 42);
    const std::vector<std::string> shuffled = Shown();
    EXPECT_THAT(shuffled, SizeIs(12));
    helper->SetLocked(false);
    helper->CacheSelection(false, true, 42);
    EXPECT_EQ(Shown(), shuffled);
    helper->SetLocked(false);
    // -1 asks for a new seed, and the result tells which one was used.
    EXPECT_NE(helper->CacheSelection(false, true, -1), -1);
}

// --- Tables ---

class DataTableTest : public DesktopTest {
protected:
    void SetUp() override {
        table = &Show<PexlarDataTable>(R"({"template": "ui/desktop/lists/Table"})");
        table->SetHeaderLabels({"Level", "Wins", "Notes"});
        // Two rows have 7 wins, to show what sorting does with equal values. The wins are numbers,
        // so 12 must come after 7, which a comparison of texts would get wrong.
        for (const auto &[name, wins] : {std::pair("b", 7), {"a", 12}, {"c", 3}, {"d", 7}}) {
            const auto row = std::make_shared<PexlarDataTableItem>();
            row->fields = {std::make_shared<GenericDataField<std::string>>(name),
                           std::make_shared<GenericDataField<int32_t>>(wins),
                           std::make_shared<GenericDataField<std::string>>("")};
            table->DataSource()->Add(row);
        }
        Step();
    }
    std::string Names() const {
        std::string names;
        for (const PexlarDataTableRow &row : *table->DataSource())
            names += row->fields[0]->ToString();
        return names;
    }
    // The center of a title, calculated at each call because columns can change their widths.
    Vector2 TitlePoint(int column) const {
        const RectTransform &cell = *table->Header()->Cell(column);
        return cell.TransformPoint(cell.Rect().Center()).XY();
    }

    Ref<PexlarDataTable> table;
};

TEST_F(DataTableTest, TitlesSortUpDownAndNotAtAll) {
    // Selects row "c". The selection must follow the item while its index changes with the order.
    table->SetSelectedIndex(2);
    // The first click sorts upwards: 3, 7, 7, 12. The second sorts downwards, with "b" still
    // before "d". The third ends sorting but leaves the rows where they are instead of restoring
    // "bacd", and the fourth begins again upwards.
    for (const char *order : {"cbda", "abdc", "abdc", "cbda"}) {
        Click(TitlePoint(1));
        EXPECT_EQ(Names(), order);
        EXPECT_EQ(table->SelectedItem()->fields[0]->ToString(), "c");
    }
    // Another column starts upwards, whatever the direction of the former one. Setting equal
    // titles afterwards keeps the sorting.
    Click(TitlePoint(0));
    EXPECT_EQ(Names(), "abcd");
    table->SetHeaderLabels({"Level", "Wins", "Notes"});
    EXPECT_EQ(table->CurrentSortDirection(), PexlarDataTable::SortDirection::Ascending);
    // With different titles, the rows are no longer sorted.
    table->SetHeaderLabels({"Name", "Wins", "Notes"});
    EXPECT_EQ(table->CurrentSortDirection(), PexlarDataTable::SortDirection::None);
    table->DataSource()->Move(3, 0);
    EXPECT_EQ(Names(), "dabc");
}

// As in the tables of a soak test, some rows have numbers, others words or nothing.
TEST_F(DataTableTest, AColumnMayHoldAllKindsOfCells) {
    table->DataSource()->Clear();
    // The field's type follows the argument, so texts are passed as std::string; a plain literal
    // would make a field of pointers.
    const auto add = [&](auto value) {
        const auto row = std::make_shared<PexlarDataTableItem>();
        row->fields = {std::make_shared<GenericDataField<decltype(value)>>(value)};
        table->DataSource()->Add(row);
    };
    using namespace std::string_literals;
    add("b"s);
    add(100);
    add(""s);
    add("12*"s);
    add("1,500 (3%)"s);
    add(9.5F);
    add(std::nanf(""));
    add("a"s);
    const auto order = [&] {
        std::string names;
        for (const PexlarDataTableRow &row : *table->DataSource())
            names += row->fields[0]->ToString() + "|";
        return names;
    };
    Click(TitlePoint(0));
    // Texts that begin with a number are sorted by it, so "12*" counts as 12 and "1,500 (3%)" as
    // 1500. Words follow the numbers, then come the empty cell and NaN. Only the start is
    // compared, which leaves open how NaN is written.
    EXPECT_THAT(order(), testing::StartsWith("9.50|12*|100|1,500 (3%)|a|b||"));
    // Rows that are added later are sorted too.
    add(13);
    Click(TitlePoint(0));
    // Downwards, words and numbers are reversed, but the empty cell and NaN stay at the end.
    EXPECT_THAT(order(), testing::StartsWith("b|a|1,500 (3%)|100|13|12*|9.50||"));
}

TEST_F(DataTableTest, LinesBetweenTitlesChangeTheWidthsOfAllRows) {
    const float width = table->Header()->ColumnWidth(0);
    // Half a width to the right of the title's center is the line between the first two columns.
    const Vector2 line = TitlePoint(0) + Vector2(width / 2, 0);
    // The pointer rests on the line for a frame before the drag presses it.
    Input::PostPointer(line);
    Step();
    Drag(line, line + Vector2(40, 0));
    EXPECT_EQ(table->Header()->ColumnWidth(0), width + 40);
    EXPECT_EQ(table->GetItemComponent(1)->ObjectsToResize()[0]->Width(), width + 40);
    // -1 means that no column is sorted: dragging a line must not count as a click on a title.
    EXPECT_EQ(table->CurrentSortColumn(), -1);
}

TEST_F(DataTableTest, CopiesTheSelectedRowsInTheirOrder) {
    // Row 3 is "d" and row 1 is "a", and they are copied in the order of selection, not of the
    // table. The empty notes at the end of a row leave no tab behind.
    table->SetSelectedIndices({3, 1});
    table->CopyToClipboard();
    EXPECT_EQ(Device::Clipboard(), "Level\tWins\tNotes\nd\t7\na\t12\n");
    int column = -1;
    table->rowDoubleClickAction = [&](PexlarDataTable &, int, int clicked) { column = clicked; };
    // Takes x from the title and y from the row, which gives a point in the second column. The two
    // clicks follow without a frame of waiting, so they count as a double click.
    const Vector2 cell(TitlePoint(1).x, RowPoint(*table, 2).y);
    Click(cell);
    Click(cell);
    EXPECT_EQ(column, 1);
}

TEST_F(DesktopTest, RowsGrowWithTheirLinesUpToALimit) {
    // The row's template must be defined before the table that names it is shown.
    Define(
        "HighRow",
        R"({"template": "ui/desktop/lists/TableRow", "components": {"PexlarDataTableComponent": {"maxLinesToShow": 3}}})");
    PexlarDataTable &table = Show<PexlarDataTable>(
        R"({"template": "ui/desktop/lists/Table", "components": {"PexlarDataTable": {"row": "HighRow"}}})");
    table.SetHeaderLabels({"Notes"});
    for (const char *text : {"a", "a\nb\nc\nd\ne", "a\nb", "a"}) {
        const auto row = std::make_shared<PexlarDataTableItem>();
        row->fields = {std::make_shared<GenericDataField<std::string>>(text)};
        table.DataSource()->Add(row);
    }
    Step();
    std::vector<float> heights;
    table.ForEachRow([&](DesktopRow &row) { heights.push_back(row.GetRectTransform()->Height()); });
    // A line takes 24. Five lines are cut to the limit of three, hence 72, and two give 48. Below
    // the header, the first two rows take 96 and the third the next 48, so a click must be matched
    // by the real heights.
    EXPECT_THAT(heights, ElementsAre(24, 72, 48, 24));
    // The point is counted from the upper edge of the table, so the header's height is included.
    Click(RowPoint(table, 6.1f));
    EXPECT_EQ(table.SelectedIndex(), 2);
}

TEST_F(DesktopTest, SummariesLeaveOutWhatDoesNotApply) {
    PexlarSummaryDataTable &table = Show<PexlarSummaryDataTable>(R"({"template": "ui/desktop/lists/SummaryTable"})");
    const auto row = std::make_shared<PexlarDataTableItem>();
    for (const char *text : {"50", "level 7", "N/A", "12"})
        row->fields.push_back(std::make_shared<GenericDataField<std::string>>(text));
    table.DataSource()->Add(row);
    // Entries with false take no field, so the four texts belong to Games, Level, Wins and Moves.
    // Level comes first and without its title, "N/A" drops Wins entirely, and lines after the
    // first begin with a tab.
    table.SetSummaryModeDef({{true, "Games"}, {false, "Seed"}, {true, "Level", 2}, {true, "Wins"}, {true, "Moves"}});
    EXPECT_EQ(table.CopySingleToClipboard(), "level 7\tGames: 50\n\tMoves: 12\n\n");
}

}
