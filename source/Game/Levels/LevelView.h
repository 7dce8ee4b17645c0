#pragma once

#include "Game/Levels/CameraToBoundsFitter.h"

namespace MatchGame {
class BoardController;
}

namespace Tarrowby {

// The board, what lies behind it and the camera. The rest of the screen is the LevelCanvasView.
class LevelView final : public Component {
public:
    void Show(MatchGame::BoardController &board);

    static void Describe(TypeDescription<LevelView> type);

private:
    Ref<Transform> boardParent;
    Ref<CameraToBoundsFitter> fitter;
};

}
