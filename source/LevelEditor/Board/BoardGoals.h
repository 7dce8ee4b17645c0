#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

class ListViewBlockGoal;

// The list of the level's goals, which are also seen over the board.
class BoardGoals final : public BoardEditorPart {
public:
    void Begin() override;
    void SetGoalsDataSource();
    void SyncGoalsDataSourceToAsset();
    void ShowGoalsOverBoard();
    void OnBlockGoalChanged(int32_t index);
    void OnAddBlockGoalClicked();
    void OnDeleteBlockGoalClicked();

    static void Describe(TypeDescription<BoardGoals> type);

private:
    Ref<ListViewBlockGoal> blockGoalListView;
};

}
