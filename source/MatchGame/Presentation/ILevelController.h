#pragma once

#include "MatchGame/Presentation/IBoardController.h"

namespace MatchGame {

// A level of several boards on the screen.
class ILevelController : public IBoardController {
public:
    Signal<ILevelController> onAdvanceNextBoard;

protected:
    void RaiseAdvanceNextBoard() { onAdvanceNextBoard.Raise(); }
};

}
