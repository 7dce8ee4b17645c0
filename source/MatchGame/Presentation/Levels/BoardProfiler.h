#pragma once

#include "Engine/Services/FrameProxy.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Input/Gestures.h"

namespace Hostside {
class Button;
class Label;
class TextField;
}

namespace MatchGame {

// A tool for developers: loads one board after the other to be played, and shows the frame rate.
class BoardProfiler final : public Norvex::FrameProxy {
public:
    void Load(const BoardStateDefinition &state);
    // These load a board from boardStates. After the last one comes the first again. Without any boards, they do
    // nothing.
    void Reload() { LoadAt(boardIndex); }
    void LoadNext() { LoadAt(boardIndex + 1); }
    void LoadPrevious() { LoadAt(boardIndex - 1); }
    // Null before a board is loaded.
    BoardController *Board() const { return boardController.get(); }

    // Resets the slowest frame rate and the count of those below the minimum.
    void Reset();

    static void Describe(TypeDescription<BoardProfiler> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    void LoadAt(int32_t index);
    void Unload();
    void OnSwap(const DualVector2 &cells);
    void Sample(float);
    // Lets the user change the number by typing a whole number into the text field.
    template <typename Number>
    void Edit(Number &number, TextField *field);

    Ref<Camera> cameraComponent;
    std::vector<Ref<BlockGoalViewSet>> blockGoalViewSets;
    Ref<Label> caption;
    // The frame rate is the average of this many frames; below the minimum it counts as a miss.
    int32_t sampleSize = 10;
    float minimumFramerate = 30;
    // How far a drag must go to swap two pieces, in pixels of the screen. With this default, any drag does.
    float reqMagnitudeForSwap = 0.075f;
    Ref<TextField> minFramerateField;
    Ref<TextField> sampleSizeField;
    Ref<Button> nextButton;
    Ref<Button> previousButton;
    Ref<Button> resetButton;
    Ref<Button> reloadButton;
    std::vector<Ref<BoardStateDefinition>> boardStates;

    std::shared_ptr<BoardController> boardController;
    int32_t boardIndex = 0;
    // Updates the gesture. Disabled during a turn, so that the player can't swap meanwhile.
    Ref<FrameProxy> inputProxy;
    std::unique_ptr<SwapBlocks> gesture;

    int32_t frameRateMissCount = 0;
    int32_t sampleCount = 0;
    float sampleDelta = 0;
    float slowestFrame = std::numeric_limits<float>::infinity();
};

}
