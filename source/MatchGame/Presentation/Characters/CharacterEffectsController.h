#pragma once

#include "MatchGame/Board/BoardMemory.h"

#include "Foundation/Signal.h"

namespace MatchGame {

class BoardController;
class EffectorDefinition;

// Lets the characters that are on a board change it: as long as this lives, their board effects are fired when their
// animations end. That happens outside of any turn, and only on a board that is shown.
class CharacterEffectsController final : public Target {
public:
    explicit CharacterEffectsController(BoardController &boardController);

private:
    void Fire(const EffectorDefinition &effect, BlockId source);

    BoardController &boardController;
};

}
