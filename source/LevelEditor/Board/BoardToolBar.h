#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

class AbstractsLevelGenerator;
class LevelWinRate;
class SubInspectorContainer;

// What the bar over the board offers for the whole level: to find out how hard it is, and to make a family of it.
class BoardToolBar final : public BoardEditorPart {
public:
    void OnWinRate();
    // The level is another one now.
    void EndWinRate();
    void OnSoakTest();
    void OnGenerateLevels();
    // A family of levels is being made.
    bool IsAtWork() const;
    // Some buttons are only seen while the board is played, the rest only else.
    void ShowPlayButtons(bool isPlaying);

    static void Describe(TypeDescription<BoardToolBar> type);

private:
    Ref<SubInspectorContainer> soakTesterContainer;
    Ref<SceneObject> colorizeBoardBtn;
    Ref<SceneObject> soakTesterBtn;
    Ref<SceneObject> winRateBtn;
    Ref<SceneObject> restartPlaymodeBtn;
    // Only for levels with something to choose.
    Ref<SceneObject> generateLevelsBtn;
    Ref<LevelWinRate> winRate;
    WeakReference winRateSession;
    Ref<AbstractsLevelGenerator> abstractsLevelGenerator;
};

}
