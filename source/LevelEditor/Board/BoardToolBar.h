#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

class IAbstractsLevelGenerator;
class LevelWinRate;
class SubInspectorContainer;

// The bar over the board. Beside the tool it has what concerns the whole level: to check it, to find out how hard it
// is, to paint it, and to make a family of it.
class BoardToolBar final : public BoardEditorPart {
public:
    void OnWinRate();
    // The level is another one now.
    void EndWinRate();
    void OnSoakTest();
    void OnGenerateLevels();
    // Settles what the start of a game leaves to chance.
    void OnPaintBoard();
    // Tells what is wrong with the level as it stands.
    void OnCheck();
    void OnRestartPlaymode();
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
    Ref<IAbstractsLevelGenerator> abstractsLevelGenerator;
};

}
