#pragma once

#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {

// What the pets' powers see of such a board.
class IPuzzleGameBoardController {
public:
    virtual ~IPuzzleGameBoardController() = default;
    // Its views stand below this.
    virtual Transform *ViewParent() const = 0;
    virtual Vector3 GetWorldPosition(const Vector3Int &cell) const = 0;
};

// Tells of breaks, also those who ask before the level is loaded.
class IPuzzleGameHelperObject : public Target {
public:
    using BlockBreakCallback = Delegate<void(const Block &block)>;
    virtual void AddOnBlockBreak(const BlockBreakCallback &onBlockBreak) = 0;
    virtual void RemoveOnBlockBreak(const BlockBreakCallback &onBlockBreak) = 0;
};

class PuzzleGameHelperObject final : public IPuzzleGameHelperObject {
public:
    void SetBoardSimulatorGetter(Delegate<BoardSimulator *()> getter) { getBoardSimulator = std::move(getter); }
    // Until there is a board, the last one who asked is remembered.
    void AddOnBlockBreak(const BlockBreakCallback &onBlockBreak) override;
    void RemoveOnBlockBreak(const BlockBreakCallback &onBlockBreak) override;
    // The board is there now.
    void AddOnBlockBreakToCache();

private:
    BoardSimulator *Simulator() const { return getBoardSimulator ? getBoardSimulator() : nullptr; }

    Delegate<BoardSimulator *()> getBoardSimulator;
    BlockBreakCallback cachedOnBlockBreak;
};

}
