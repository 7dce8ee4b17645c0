#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"
#include "LevelEditor/Board/PexlarGestures.h"

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

namespace Norvex {
class PexlarConsoleLogger;
class PexlarDataTable;
}

namespace LevelEditor {

// Plays a copy of the edited board, as a save would write it now. Meanwhile, its panel covers the editor's pages, so
// nothing can be edited.
class BoardPlay final : public BoardEditorPart {
public:
    void Begin() override;

    void DoPlayMode();
    void OnRestartPlaymode();
    // With delayGestureDispose the gestures live until the end of the frame, as one of them may be the caller.
    void KillPlayMode(bool delayGestureDispose);
    // Called when the edited board is gone.
    void Forget() { played.reset(); }
    void EndFrame() { formerGestures.clear(); }
    // Null while nothing is played.
    MatchGame::BoardController *playableBoardController() const;

    void HandleSwapGesture(const DualVector2 &cells);
    void ShuffleBoardPlayMode();
    // Lists how the move AI rates each possible move.
    void CalculateMoveQuality();
    void ShowRuntimeColorWeights(const MatchGame::BoardStateDefinition &state);

    static void Describe(TypeDescription<BoardPlay> type);

private:
    struct PlayedBoard;
    using Gestures = std::vector<std::unique_ptr<IPexlarGesture>>;
    static constexpr std::string_view DOUBLE_TAP_CONTEXT = "BoardInspectorController.DoPlayMode()[0]";
    static constexpr std::string_view ENTERING_CONTEXT = "BoardInspectorController.DoPlayMode()[1]";
    static constexpr std::string_view SINGLE_TAP_CONTEXT = "BoardInspectorController.DoPlayMode()[2]";
    static constexpr std::string_view SWAP_CONTEXT = "BoardInspectorController.HandleSwapGesture()";
    static constexpr std::string_view SHUFFLE_CONTEXT = "BoardInspectorController.ShuffleBoardPlayMode()";

    void CreateGestures();
    void SetBoardInputEnabled(bool enabled);
    void ResolvePlayed(std::string_view context, std::function<void()> onComplete = {});
    void LogToConsole(const std::string &text);

    Ref<Norvex::PexlarConsoleLogger> consoleLogger;
    Ref<Norvex::PexlarDataTable> aiDataTable;
    Ref<Norvex::PexlarDataTable> runtimeColorDataTable;

    std::shared_ptr<PlayedBoard> played;
    Gestures gestureDetectors;
    // Kept until the end of the frame, since one of these gestures may have ended the game and still be running.
    Gestures formerGestures;
    std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
};

}
