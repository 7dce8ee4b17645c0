#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

class IAbstractsLevelGenerator;
class LevelWinRate;
class SubInspectorContainer;

// The bar over the board. Beside the tools it has what concerns the whole level: checking it, finding out how hard it
// is, painting it, and making a family of levels from it.
class BoardToolBar final : public BoardEditorPart {
public:
    void OnWinRate();
    // Called when the level has changed.
    void EndWinRate();
    void OnSoakTest();
    void OnGenerateLevels();
    // Chooses the random looks and colours now, as the start of a game does.
    void OnPaintBoard();
    // Tells what is wrong with the level as it stands.
    void OnCheck();
    void OnRestartPlaymode();
    // Whether a family of levels is being made.
    bool IsAtWork() const;
    // Some buttons are only seen while the board is played, the others only while it isn't.
    void ShowPlayButtons(bool isPlaying);

    static void Describe(TypeDescription<BoardToolBar> type);

private:
    Ref<SubInspectorContainer> soakTesterContainer;
    Ref<SceneObject> colorizeBoardBtn;
    Ref<SceneObject> soakTesterBtn;
    Ref<SceneObject> winRateBtn;
    Ref<SceneObject> restartPlaymodeBtn;
    // Only seen for levels that can become a family.
    Ref<SceneObject> generateLevelsBtn;
    Ref<LevelWinRate> winRate;
    WeakReference winRateSession;
    Ref<IAbstractsLevelGenerator> abstractsLevelGenerator;
};

}
