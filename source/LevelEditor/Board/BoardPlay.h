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

// Plays the edited board, on a copy as a save would write it now. Editing rests meanwhile: this panel covers the pages.
class BoardPlay final : public BoardEditorPart {
public:
    void Begin() override;

    void DoPlayMode();
    void OnRestartPlaymode();
    // The gestures may have to last a moment longer, as one of them may have led here.
    void KillPlayMode(bool delayGestureDispose);
    // The board that it is a copy of is gone.
    void Forget() { played.reset(); }
    void EndFrame() { formerGestures.clear(); }
    // None while nothing is played.
    MatchGame::BoardController *playableBoardController() const;

    void HandleSwapGesture(const DualVector2 &cells);
    void ShuffleBoardPlayMode();
    // Tells what the move AI thinks of each move that there is now.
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
    // One of them may have ended the game, and is still at work until the end of the frame.
    Gestures formerGestures;
    std::unique_ptr<MatchGame::IMovesHelper> availableBoardMovesHelper;
};

}
