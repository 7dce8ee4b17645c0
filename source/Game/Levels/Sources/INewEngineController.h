#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

#include <memory>

// What the level manager knows of the second puzzle engine, which plays the levels that are prototypes. The usual board
// is built for these too, but stands still.
namespace BoardPowers {
class IPowerManager;
}
namespace MatchGame {
class BlockDetector;
}
namespace PuzzleGame {
class BlockDefinition;
class BoardState;
}

namespace Tarrowby {

class LevelView;
class PostWinBoardMechanics;

// A level of the second engine. Its destructor removes the board, and ends the connection to the game.
class IPrototypeLevel {
public:
    virtual ~IPrototypeLevel() = default;

    // Calls back when the board is there, or none could be made.
    virtual void Play(PuzzleGame::BoardState &boardState, const Action &onBoardLoaded) = 0;
    virtual bool HasBoard() const = 0;
    // Whether the player sees a tile at this cell. Cells have the same coordinates as on a board of MatchGame.
    virtual bool HasTileAt(const Vector2Int &cell) const = 0;
    virtual int32_t CountBlocks(std::string_view kind) const = 0;
    virtual void ActivatePowers(BoardPowers::IPowerManager &powers) = 0;
    // From here on, the level tells the game of its goals, its moves and its end.
    virtual void Attach(LevelView &view) = 0;
    // Lets the moves that are left after a win be spent on this level's board.
    virtual void LendBoardTo(PostWinBoardMechanics &postWin) = 0;
};

class INewEngineController {
public:
    virtual ~INewEngineController() = default;

    // These four routines must have ended before a prototype level is played.
    virtual Routine LoadBlockGoalSetMapping() = 0;
    virtual Routine LoadCustomModules() = 0;
    virtual Routine LoadPowerInputDefinitions() = 0;
    virtual Routine LoadGamePlayerTemplate() = 0;

    // Returns the detector that stands for this kind of block in the goals of MatchGame; null if there is none.
    virtual MatchGame::BlockDetector *
    GetMappedBlockDetector(const Ref<PuzzleGame::BlockDefinition> &blockDefinition) const = 0;
    // Null if something that the level needs is missing.
    virtual std::unique_ptr<IPrototypeLevel> CreateLevel() = 0;
};

}
