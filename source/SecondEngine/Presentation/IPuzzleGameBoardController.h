#pragma once

#include "SecondEngine/Core/BoardSimulator.h"

namespace PuzzleGame {

// The board's interface for the pets' powers.
class IPuzzleGameBoardController {
public:
    virtual ~IPuzzleGameBoardController() = default;
    // The parent of the scene objects that show blocks and tiles.
    virtual Transform *ViewParent() const = 0;
    virtual Vector3 GetWorldPosition(const Vector3Int &cell) const = 0;
};

// Reports blocks that break. Listeners can be added before the level is loaded.
class IPuzzleGameHelperObject : public Target {
public:
    using BlockBreakCallback = Delegate<void(const Block &block)>;
    virtual void AddOnBlockBreak(const BlockBreakCallback &onBlockBreak) = 0;
    virtual void RemoveOnBlockBreak(const BlockBreakCallback &onBlockBreak) = 0;
};

class PuzzleGameHelperObject final : public IPuzzleGameHelperObject {
public:
    void SetBoardSimulatorGetter(Delegate<BoardSimulator *()> getter) { getBoardSimulator = std::move(getter); }
    // Until there is a board, only the last callback is kept.
    void AddOnBlockBreak(const BlockBreakCallback &onBlockBreak) override;
    void RemoveOnBlockBreak(const BlockBreakCallback &onBlockBreak) override;
    // Gives the board the callback that was added before the board existed. Call this once it exists.
    void AddOnBlockBreakToCache();

private:
    BoardSimulator *Simulator() const { return getBoardSimulator ? getBoardSimulator() : nullptr; }

    Delegate<BoardSimulator *()> getBoardSimulator;
    BlockBreakCallback cachedOnBlockBreak;
};

}
