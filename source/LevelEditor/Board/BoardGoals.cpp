#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/ListViewBlockGoal.h"

// The list of the level's goals beside the board.
namespace LevelEditor {

using MatchGame::BlockGoal;

void BoardInspectorController::SetGoalsDataSource() {
    if (!blockGoalUISettings.blockGoalListView)
        return;
    std::vector<BlockGoalItem> goals;
    if (const MatchGame::BoardStateDefinition *const state = BoardState()) {
        for (const BlockGoal &goal : state->blockGoalSet.Goals())
            goals.push_back(std::make_shared<BlockGoal>(goal));
    }
    ListViewBlockGoal &list = *blockGoalUISettings.blockGoalListView;
    const int selected = std::min(list.SelectedIndex(), int(goals.size()) - 1);
    list.SetDataSource(std::make_shared<ListViewBlockGoal::Items>(std::move(goals)));
    list.SetSelectedIndex(selected);
}

void BoardInspectorController::SyncGoalsDataSourceToAsset() {
    std::vector<BlockGoal> goals;
    for (const BlockGoalItem &goal : *blockGoalUISettings.blockGoalListView->DataSource())
        goals.push_back(*goal);
    BoardState()->blockGoalSet.Goals() = std::move(goals);
    ShowGoalsOverBoard();
}

void BoardInspectorController::ShowGoalsOverBoard() {
    if (!boardController)
        return;
    boardController->GetSimulator().UpdateBlockGoalSet(BoardState()->CreateBlockGoalSet());
    boardViewer->UpdateBlockGoalViews(GetOverlayRedrawFlags(), true);
}

void BoardInspectorController::OnBlockGoalChanged(int32_t) {
    if (!BoardState())
        return;
    SyncGoalsDataSourceToAsset();
    SetDirty();
}

void BoardInspectorController::OnAddBlockGoalClicked() {
    if (!BoardState())
        return;
    const Norvex::IconList &choices = *ListViewBlockGoalComponent::BLOCK_DATA_PRIMARY_SRC();
    if (choices.IsEmpty()) {
        editorConfig->ShowNotifyAutohide("No block detectors found in project; Check editor config asset path");
        return;
    }
    ListViewBlockGoal &list = *blockGoalUISettings.blockGoalListView;
    const int place = list.SelectedIndex() < 0 ? list.ItemsCount() : list.SelectedIndex() + 1;
    list.DataSource()->Insert(place,
                              std::make_shared<BlockGoal>(choices[0]->DataAs<Ref<MatchGame::BlockDetector>>(), 1));
    list.SetSelectedIndex(place);
    list.ScrollTo(place);
    OnBlockGoalChanged(place);
}

void BoardInspectorController::OnDeleteBlockGoalClicked() {
    ListViewBlockGoal &list = *blockGoalUISettings.blockGoalListView;
    const int index = list.SelectedIndex();
    if (index < 0)
        return;
    list.DataSource()->RemoveAt(index);
    list.SetSelectedIndex(std::min(index, list.ItemsCount() - 1));
    OnBlockGoalChanged(index);
}

}
