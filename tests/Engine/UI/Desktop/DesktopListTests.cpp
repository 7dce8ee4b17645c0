/*
 * Tests lists that keep row objects just for the visible part of their data, and trees built on
 * the same rows. The fixtures fill a list or tree and step a frame so that its rows exist; the
 * tests then click at points computed from a row height of 24, press keys or change the data
 * source. Selection is read back as indices, which move with the data, or as items, which don't.
 * Changes to data or scroll position reach the rows in a later frame, so a step comes before the
 * rows are read.
 */
#include "CountAllocations.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Engine/UI/Desktop/TreeView.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The number in each text equals its first index, so a test can tell from a text which item a row
// shows, even after items have moved.
std::vector<std::string> Numbers(int count) {
    std::vector<std::string> names;
    for (int i = 0; i < count; ++i)
        names.push_back("Item " + std::to_string(i));
    return names;
}

// Starts each test with 10,000 texts, far more than fit into view, and with a selection of several
// rows allowed.
class TextListTest : public DesktopTest {
protected:
    void SetUp() override {
        list = &Show<ListViewString>(R"({"template": "ui/desktop/lists/Texts", "selection": "Multiple"})");
        list->DataSource()->Replace(Numbers(10'000));
        Step();
    }
    // Returns the texts of the rows that are at least partly visible. Rows kept in reserve outside
    // the view exist too and would otherwise be counted.
    std::vector<std::string> Seen() {
        std::vector<std::string> texts;
        list->ForEachRow([&](DesktopRow &row) {
            const RectTransform &rect = *row.GetRectTransform();
            // Distance of the row from the upper edge of the view. A row is 24 high, so at -23 its
            // last unit still shows; the view is 198 high, which gives eight whole rows and part
            // of a ninth.
            const float top = -rect.AnchoredPosition().y - list->ScrollPosition();
            if (top > -24 && top < 198)
                texts.push_back(static_cast<ListViewStringItemComponent &>(row).Text()->Text());
        });
        return texts;
    }

    Ref<ListViewString> list;
};

// Jumps to far places in the list and checks that the number of row objects stays as it was, so
// rows are given new items rather than created.
TEST_F(TextListTest, OnlyTheRowsInViewExistAndAreUsedAgain) {
    EXPECT_EQ(Seen().front(), "Item 0");
    EXPECT_EQ(Seen().size(), 9u);
    const int rows = list->GetTransform()->Find("Viewport/Content")->ChildCount();
    EXPECT_LE(rows, 11);
    for (const int index : {5'000, 9'999, 17}) {
        list->ScrollTo(index);
        Step();
        EXPECT_THAT(Seen(), testing::Contains("Item " + std::to_string(index)));
        EXPECT_EQ(list->GetTransform()->Find("Viewport/Content")->ChildCount(), rows);
    }
    // The pointer must be over the list, since scrolling goes to what lies under it.
    Input::PostPointer(RowPoint(*list, 2));
    Input::PostScroll({0, -2});
    // Can still be read after the scroll was posted, because the input is handled in the next
    // step. Two notches then move the list by 144, which is six rows.
    const float before = list->ScrollPosition();
    Step(2);
    EXPECT_EQ(list->ScrollPosition(), before + 144);
    // The list may be emptied before it has scrolled to the row.
    list->ScrollTo(17);
    list->DataSource()->Clear();
    Step();
    EXPECT_THAT(Seen(), IsEmpty());
}

// Goes through plain, Shift and Control clicks and then the keys.
TEST_F(TextListTest, MouseAndKeysSelectLikeEverywhere) {
    Click(RowPoint(*list, 2));
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(2));
    Click(RowPoint(*list, 5), KeyCode::LeftShift);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(2, 3, 4, 5));
    Click(RowPoint(*list, 3), KeyCode::LeftControl);
    Click(RowPoint(*list, 0), KeyCode::LeftControl);
    // The indices come in the order of selection, not sorted: 3 was taken out of 2 to 5, and 0 was
    // added last.
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(2, 4, 5, 0));
    // A click on one of several selected rows deselects the others, unless it becomes a drag.
    Click(RowPoint(*list, 4));
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(4));
    Press(KeyCode::DownArrow);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(5));
    list->SetSelectedIndex(7);
    Press(KeyCode::DownArrow);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(8)) << "also from a row that the program has selected";
    // End selects the last item and also scrolls to it.
    Press(KeyCode::End);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(9'999));
    EXPECT_EQ(Seen().back(), "Item 9999");
}

// Each click switches its own row and leaves the others alone; row 4 is clicked twice and ends up
// off. The arrow then moves from row 4 to row 5 without selecting it, and the space key switches
// it on.
TEST_F(TextListTest, ClicksAndTheSpaceKeySwitchSingleRows) {
    list->SetSelectionMode(RowSelection::Toggled);
    for (const int row : {1, 4, 2, 4})
        Click(RowPoint(*list, float(row)));
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(1, 2));
    Press(KeyCode::DownArrow);
    Press(KeyCode::Space);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(1, 2, 5));
}

// Counts changes of the selected items, not of their indices.
TEST_F(TextListTest, TheSelectionGoesWithItsItems) {
    int changes = 0;
    list->SelectionChanged.Add([&] { ++changes; });
    list->SetSelectedIndices({3, 7});
    // "Item 3" and "Item 7" move up by one, but they are still the selected items, so no change is
    // reported.
    list->DataSource()->RemoveAt(0);
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(2, 6));
    EXPECT_EQ(changes, 1);
    // Index 2 is "Item 3" by now. Removing a selected item is a change.
    list->DataSource()->RemoveAt(2);
    EXPECT_THAT(list->SelectedItems(), ElementsAre("Item 7"));
    EXPECT_EQ(changes, 2);
    // Now one row has to stay selected. "Item 7" was at index 5, which the new data doesn't have,
    // so the last item "b" is taken. An empty list has no selection even so.
    list->SetSelectionForced(true);
    list->DataSource()->Replace({"a", "b"});
    EXPECT_THAT(list->SelectedItems(), ElementsAre("b"));
    list->DataSource()->Clear();
    EXPECT_THAT(list->SelectedItems(), IsEmpty());
}

// Two quick clicks on a row give a single DoubleClicked. The right button has no position of its
// own, so the pointer is moved first; the row under it is reported and also selected.
TEST_F(TextListTest, RightButtonAndDoubleClickTellOfTheirRow) {
    std::vector<int> doubled, asked;
    list->DoubleClicked.Add([&](int index) { doubled.push_back(index); });
    list->ContextClicked.Add([&](int index, const Vector2 &) { asked.push_back(index); });
    Click(RowPoint(*list, 1));
    Click(RowPoint(*list, 1));
    Input::PostPointer(RowPoint(*list, 3));
    Press(KeyCode::Mouse1);
    EXPECT_THAT(doubled, ElementsAre(1));
    EXPECT_THAT(asked, ElementsAre(3));
    EXPECT_THAT(list->SelectedIndices(), ElementsAre(3));
}

// The click and three frames come first, so that the work they cause is over before counting. The
// counter isn't limited to the list, so an allocation elsewhere in these frames would fail the
// test as well.
TEST_F(TextListTest, AnIdleListAllocatesNothing) {
    Click(RowPoint(*list, 2));
    Step(3);
    const int64_t before = allocations;
    Step(5);
    EXPECT_EQ(allocations - before, 0);
}

// --- Rows that are typed into ---

using Note = std::shared_ptr<std::string>;

// Edits strings that the test shares with the list, so a finished edit can be seen from outside
// through the same pointer.
class NoteRow final : public ListViewItem<Note> {
public:
    // Also runs when a reused row gets another item; showing a text must not look like a change
    // made by the user.
    void SetData(const Note &note) override { field->SetTextWithoutNotify(*note); }
    // Makes the field known by name, so that the template can connect it with its "Field" child.
    static void Describe(TypeDescription<NoteRow> type) { type.Base<DesktopRow>().Fields<&NoteRow::field>(); }

    Ref<TextField> field;

protected:
    // Subscribes once per row. Item() is asked when the edit ends and not captured here, because
    // the row shows different items in the course of its life.
    void OnCreated() override {
        field->EditEnded.Add(
            Delegate<void(const std::string &)>(this, [this](const std::string &text) { *Item() = text; }));
    }
};
DESCRIBED_TYPE(NoteRow, "Tests.NoteRow")

class NoteList final : public ListViewCustom<NoteRow, Note> {
public:
    // Adds nothing of its own: the row, viewport and content named in the template belong to the
    // described base.
    static void Describe(TypeDescription<NoteList> type) { type.Base<DesktopList>(); }
};
DESCRIBED_TYPE(NoteList, "Tests.NoteList")

TEST_F(DesktopTest, WhatIsTypedStaysWithItsItemWhenTheRowGoesOn) {
    // Types into row 1 and then scrolls it out of view. The edit has to end while the row still
    // belongs to item 1; otherwise "honey" would land in an item that the row shows next.
    Define("NoteRow", R"({"components": {"NoteRow": {"field": "Field"}}, "children": [{"name": "Field",
        "components": {"Image": {}, "TextField": {"label": "Text"}}, "children": [{"name": "Text", "components": {"Label": {}}}]}]})");
    NoteList &list = Show<NoteList>(R"({"template": "ui/desktop/lists/Frame", "components": {"NoteList":
        {"row": "NoteRow", "viewport": "Viewport", "content": "Content"}}})");
    // Kept beside the list. Both hold the same strings, but replacing item 3 in the list changes
    // just the list's pointer.
    std::vector<Note> notes;
    for (int i = 0; i < 100; ++i)
        notes.push_back(std::make_shared<std::string>(std::to_string(i)));
    list.DataSource()->Replace(notes);
    Step();
    // The reference stays usable after scrolling, because rows are used again and not destroyed.
    TextField &field = *list.GetItemComponent(1)->field;
    field.Activate();
    Step();
    // Editing a row selects it.
    EXPECT_EQ(list.SelectedIndex(), 1);
    field.SetText("honey");
    // The edited row isn't updated when others change.
    list.DataSource()->Set(3, std::make_shared<std::string>("ice"));
    Step();
    EXPECT_TRUE(field.IsFocused());
    list.ScrollTo(80);
    Step(2);
    EXPECT_FALSE(field.IsFocused());
    EXPECT_EQ(*notes[1], "honey");
    // Exactly one string may have changed, so the text was neither lost nor written twice.
    EXPECT_EQ(std::ranges::count(notes, "honey", [](const Note &note) { return *note; }), 1);
}

// --- Trees ---

struct Leaf : Target {
    explicit Leaf(std::string name) : name(std::move(name)) {}
    std::string name;
    // The tree doesn't know this member; it learns of children through the ItemExpanding handler
    // below.
    std::vector<std::shared_ptr<Leaf>> children;
};

// Shows two roots, "board" and "levels", with three children each, such as "board0". Both start
// closed.
class TreeTest : public DesktopTest {
protected:
    void SetUp() override {
        tree = &Show<TreeView>(R"({"template": "ui/desktop/lists/Tree"})");
        // Tells whether a branch has children without handing them over, so the arrow can be drawn
        // before the branch is opened.
        tree->ItemDataBinding.Add([](TreeItemDataBindingArgs &args) {
            const auto leaf = TreeView::As<Leaf>(args.item);
            args.row.SetText(leaf->name);
            args.hasChildren = !leaf->children.empty();
            args.canDrag = true;
        });
        // Asked when a branch opens. The pointers are copied and not the leaves, so tests can
        // compare the tree's items with their own.
        tree->ItemExpanding.Add([](TreeItemExpandingArgs &args) {
            const auto &children = TreeView::As<Leaf>(args.item)->children;
            args.children.assign(children.begin(), children.end());
        });
        for (const char *name : {"board", "levels"}) {
            roots.push_back(std::make_shared<Leaf>(name));
            for (int i = 0; i < 3; ++i)
                roots.back()->children.push_back(std::make_shared<Leaf>(name + std::to_string(i)));
        }
        tree->SetItems(roots);
        Step();
    }
    // Steps first, so that the rows have caught up with the last change. Rows aren't filtered by
    // position as in Seen, which works because the few items here fit into view.
    std::vector<std::string> Shown() {
        Step();
        std::vector<std::string> names;
        tree->ForEachRow([&](DesktopRow &row) { names.push_back(static_cast<TreeRow &>(row).Text()->Text()); });
        return names;
    }

    Ref<TreeView> tree;
    std::vector<std::shared_ptr<Leaf>> roots;
};

// Covers the arrow at the left edge, the methods and the left key.
TEST_F(TreeTest, ArrowsOpenAndCloseBranches) {
    EXPECT_THAT(Shown(), ElementsAre("board", "levels"));
    // At 11 from the left this hits the arrow: the branch opens, but the row isn't selected. The
    // later click in the default place selects "board1" in row 2.
    Click(RowPoint(*tree, 0, 11));
    EXPECT_THAT(Shown(), ElementsAre("board", "board0", "board1", "board2", "levels"));
    EXPECT_EQ(tree->SelectedItem(), nullptr);
    Click(RowPoint(*tree, 2));
    EXPECT_EQ(tree->SelectedItem(), roots[0]->children[1]);
    // An item stays selected while it is hidden.
    tree->Collapse(roots[0]);
    EXPECT_EQ(tree->SelectedItem(), roots[0]->children[1]);
    EXPECT_EQ(tree->SelectedIndex(), -1);
    tree->Expand(roots[0]);
    EXPECT_EQ(tree->SelectedIndex(), 2);
    // On an item without open children the key goes to the parent; on the open parent it closes
    // the branch.
    Press(KeyCode::LeftArrow);
    EXPECT_EQ(tree->SelectedItem(), roots[0]);
    Press(KeyCode::LeftArrow);
    EXPECT_THAT(Shown(), ElementsAre("board", "levels"));
}

// With "board" open the rows are board, board0, board1, board2 and levels, at 0 to 4. The handler
// records the action before it may cancel, so the record counts every drop that was offered.
TEST_F(TreeTest, WhatIsDroppedMovesUnlessSomebodyElseDoesIt) {
    tree->SetCanDrag(true);
    tree->ExpandAll(roots[0]);
    Step();
    std::vector<TreeDropAction> actions;
    bool cancels = true;
    tree->ItemBeginDrop.Add([&](TreeItemDropArgs &args) {
        actions.push_back(args.action);
        args.cancel = cancels;
    });
    // The middle of "levels" means dropping into it. The handler cancels, so "board0" keeps its
    // parent.
    Drag(RowPoint(*tree, 1), RowPoint(*tree, 4));
    EXPECT_THAT(actions, ElementsAre(TreeDropAction::SetLastChild));
    EXPECT_EQ(tree->Parent(roots[0]->children[0]), roots[0]);
    cancels = false;
    // 3.4 is 0.9 of the way down row 3, close to the lower edge of "board2", so the item goes
    // behind that row as its sibling.
    Drag(RowPoint(*tree, 1), RowPoint(*tree, 3.4f));
    EXPECT_THAT(Shown(), ElementsAre("board", "board1", "board2", "board0", "levels"));
    // An item can't be dropped into itself.
    Drag(RowPoint(*tree, 0), RowPoint(*tree, 2));
    EXPECT_EQ(actions.size(), 2u);
}

}
