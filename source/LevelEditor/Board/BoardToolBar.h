#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

class IAbstractsLevelGenerator;
class ISoakTesterController;
class LevelWinRate;
class SubInspectorContainer;

// The toolbar over the board. Besides the tools, it has buttons for the whole level: to check it, to measure how hard
// it is, to choose its random colours, and to generate further levels from it.
class BoardToolBar final : public BoardEditorPart {
public:
    void OnWinRate();
    // Called when the level has changed, so that the measured win rate is marked as outdated.
    void EndWinRate();
    void OnSoakTest();
    // Plays the board here. OnEndPlay leads back to the page that was open before.
    void OnPlay();
    void OnEndPlay();
    // Starts the game beside the workbench, unless it runs, and opens the level there as it stands.
    void OnPlayInGame();
    void OnGenerateLevels();
    // Chooses the random looks and colours now, as the start of a game does.
    void OnPaintBoard();
    // Checks the level as it is now, and shows what is wrong with it.
    void OnCheck();
    void OnRestartPlaymode();
    // Whether levels are being generated.
    bool IsAtWork() const;
    // Some buttons are only seen while the board is played, the others only while it isn't.
    void ShowPlayButtons(bool isPlaying);

    static void Describe(TypeDescription<BoardToolBar> type);

private:
    // Opens the test beside the board, for this level. Null if the test has no tester.
    ISoakTesterController *OpenTest(SubInspectorContainer &panel, const WeakReference &session,
                                    const std::string &title);

    // Two panels in the same place. So whoever opens one keeps what goes on in the other.
    Ref<SubInspectorContainer> soakTesterContainer;
    Ref<SubInspectorContainer> playInGameContainer;
    Ref<SceneObject> colorizeBoardBtn;
    Ref<SceneObject> soakTesterBtn;
    Ref<SceneObject> winRateBtn;
    Ref<SceneObject> playBtn;
    Ref<SceneObject> playInGameBtn;
    Ref<SceneObject> restartPlaymodeBtn;
    Ref<SceneObject> endPlaymodeBtn;
    // Only visible if the level's file contains an AbstractsConfig or an AbstractsBlockerDefinition.
    Ref<SceneObject> generateLevelsBtn;
    // What the keys do that are held during a drag on the board.
    Ref<SceneObject> strokesHint;
    Ref<LevelWinRate> winRate;
    WeakReference winRateSession;
    WeakReference byHandSession;
    Ref<IAbstractsLevelGenerator> abstractsLevelGenerator;
};

}
