/*
 * Keeps the list of block goals, the edited board's definition and the goals shown over the board
 * in step. SetGoalsDataSource fills the list with copies of the board's goals, so an edit in the
 * list doesn't reach the board by itself. Every change made here or in the list goes through
 * OnBlockGoalChanged, which writes the whole list back, updates the simulator and the view, and
 * then marks the asset as changed.
 */
#include "LevelEditor/Board/BoardGoals.h"

#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewBlockGoal.h"

namespace LevelEditor {

using MatchGame::BlockGoal;

void BoardGoals::Begin() { blockGoalListView->OnDataChanged.Add({this, &BoardGoals::OnBlockGoalChanged}); }

void BoardGoals::SetGoalsDataSource() {
    std::vector<BlockGoalItem> goals;
    if (const MatchGame::BoardStateDefinition *const state = inspector->BoardState()) {
        for (const BlockGoal &goal : state->blockGoalSet.Goals())
            goals.push_back(std::make_shared<BlockGoal>(goal));
    }
    ListViewBlockGoal &list = *blockGoalListView;
    // Keeps the selection where possible: with index 4 and only 3 goals left it becomes 2, and
    // with no goals -1, which means no selection.
    const int selected = std::min(list.SelectedIndex(), int(goals.size()) - 1);
    list.SetDataSource(std::make_shared<ListViewBlockGoal::Items>(std::move(goals)));
    list.SetSelectedIndex(selected);
}

// Needs a board and a list with a data source, as it checks neither.
void BoardGoals::SyncGoalsDataSourceToAsset() {
    std::vector<BlockGoal> goals;
    for (const BlockGoalItem &goal : *blockGoalListView->DataSource())
        goals.push_back(*goal);
    inspector->BoardState()->blockGoalSet.Goals() = std::move(goals);
    ShowGoalsOverBoard();
}

void BoardGoals::ShowGoalsOverBoard() {
    const MatchGame::BoardController *const edited = inspector->editorBoardController();
    if (!edited)
        return;
    // The goal set is created from the board's definition, so the list must have been written back
    // before.
    edited->GetSimulator().UpdateBlockGoalSet(inspector->BoardState()->CreateBlockGoalSet());
    inspector->Viewer().UpdateBlockGoalViews(inspector->GetOverlayRedrawFlags(), true);
}

// The index isn't needed, because all goals are written back each time.
void BoardGoals::OnBlockGoalChanged(int32_t) {
    if (!inspector->BoardState())
        return;
    SyncGoalsDataSourceToAsset();
    inspector->SetDirty();
}

void BoardGoals::OnAddBlockGoalClicked() {
    if (!inspector->BoardState())
        return;
    const Norvex::IconList &choices = *ListViewBlockGoalComponent::BLOCK_DATA_PRIMARY_SRC();
    if (choices.IsEmpty()) {
        editorConfig->ShowNotifyAutohide("No block detectors found in project; Check editor config asset path");
        return;
    }
    ListViewBlockGoal &list = *blockGoalListView;
    // A new goal goes below the selected one, or to the end if none is selected: with index 1 of 4
    // goals, it gets index 2.
    const int place = list.SelectedIndex() < 0 ? list.ItemsCount() : list.SelectedIndex() + 1;
    list.DataSource()->Insert(place,
                              std::make_shared<BlockGoal>(choices[0]->DataAs<Ref<MatchGame::BlockDetector>>(), 1));
    list.SetSelectedIndex(place);
    list.ScrollTo(place);
    OnBlockGoalChanged(place);
}

void BoardGoals::OnDeleteBlockGoalClicked() {
    ListViewBlockGoal &list = *blockGoalListView;
    const int index = list.SelectedIndex();
    if (index < 0)
        return;
    list.DataSource()->RemoveAt(index);
    // ItemsCount is already the reduced number here. After deleting index 2 of 3 goals, index 1 is
    // selected; after deleting the only goal, -1.
    list.SetSelectedIndex(std::min(index, list.ItemsCount() - 1));
    OnBlockGoalChanged(index);
}

void BoardGoals::Describe(TypeDescription<BoardGoals> type) {
    type.Base<Component>()
        .Fields<&BoardGoals::blockGoalListView>()
        .Methods<&BoardGoals::OnAddBlockGoalClicked, &BoardGoals::OnDeleteBlockGoalClicked>();
}
DESCRIBED_TYPE(BoardGoals, "LevelEditor.BoardGoals")

}
