#pragma once

#include "SecondEngine/Core/BoardState.h"
#include "SecondEngine/Presentation/BlockController.h"
#include "SecondEngine/Presentation/IPuzzleGameBoardController.h"

#include <map>

namespace PuzzleGame {
class ConsumeRemainingMovesMechanic;
}

namespace PuzzleGame::Reference {

// The ground below a cell.
class TileView final : public Component {
public:
    Vector2Int GridKey;

    Transform *View() const { return view.Get(); }
    TileView &Clone(const Vector2Int &key) const;

    static void Describe(TypeDescription<TileView> type);

private:
    Ref<Transform> view;
};

// Shows a board: a tile for each cell, and a view for each block. Levels are loaded with its Load().
class BoardController final : public Component, public IPuzzleGameBoardController {
public:
    OrderedEvent<Vector2Int, Ref<TileView>> onTileViewAdded;
    OrderedEvent<> blockControllersCreated;
    // Raised with the state that is about to be loaded.
    OrderedEvent<Ref<BoardState>> initialSetup;
    OrderedEvent<Ref<BlockController>> createdBlockController, releaseBlockController;

    void Load(BoardState &boardState);
    // The two halves of a load: before and after the simulator gets its cells and blocks.
    void InitialSetup(BoardState &boardState);
    void FinalSetup();

    // Creates the view of a block that has come onto the board.
    void SpawnBlock(const Block &block);
    // Creates the view of a block. Returns null if the block's kind has none.
    BlockController *CreateBlockController(const Block &block, Transform *parent);
    // Creates the view of a block inside that of its container.
    void CreateContentController(const Block &container, const Block &block);
    void MoveBlockControllerInto(ContainerBlockController &container, BlockController &controller);
    // An overload that designers can connect to events. Does nothing unless `container` is a ContainerBlockController.
    void MoveBlockControllerInto(const Ref<BlockController> &container, const Ref<BlockController> &controller);
    void ReleaseBlockController(BlockController &controller);
    void AddTileView(const Vector3Int &cell);
    void RemoveTileView(const Vector3Int &cell);

    TileView *TryGetTileView(const Vector3Int &cell) const;
    BlockController *TryGetBlockController(const Block &block) const { return TryGetBlockController(block.Cell()); }
    BlockController *TryGetBlockController(const Vector3Int &cell) const;
    // The view of this very block, or null.
    BlockController *ControllerOf(const Block &block) const;
    // The views that show a block now.
    std::vector<BlockController *> ActiveBlockControllers() const;

    Transform *ViewParent() const override { return viewParent.Get(); }
    Vector3 GetWorldPosition(const Vector3Int &cell) const override;
    BoardSimulator &Simulator() const { return *boardSimulator; }
    // The prototypes of the blocks' views. If two are for one kind of blocks, the later one counts.
    const std::vector<Ref<BlockPrototype>> &BlockPrototypes() const { return blockControllerPrototypes; }
    // The lowest x and y of all cells with a tile, and the highest.
    const Vector2Int &VisibleTileMin() const { return visibleTileMin; }
    const Vector2Int &VisibleTileMax() const { return visibleTileMax; }
    // The size of the area with tiles, in cells. With fewer than two tiles, that of the whole board.
    Vector2Int VisibleSize() const;

    // Turns the moves that are left into specials, with consumeRemainingMovesMechanic. If that is null, the moves are
    // lost, and onComplete is called at once.
    void ConsumeRemainingMoves(int32_t remainingMoves,
                               const Delegate<void(int32_t, Transform *, const Action &)> &consumeMove,
                               const Action &onComplete);

    static void Describe(TypeDescription<BoardController> type);

protected:
    void OnEnabled() override { ShowBoard(true); }
    void OnDisabled() override { ShowBoard(false); }

private:
    using Pool = SceneObjectPool<BlockController>;

    void ShowBoard(bool isShown);
    void AddTileViewInit(const Vector3Int &cell);
    void CalculateVisibleTileBounds();
    Pool &PoolOf(const Ref<BlockController> &prototype);
    Transform *TransformOf(const Block &block) const;

    // Cells that don't pass this filter have no tile.
    TraitFilter visibleTileTraits;
    Ref<TileView> darkTilePrototype, lightTilePrototype;
    Ref<BoardSimulator> boardSimulator;
    // Further components whose InitialSetup is called before each load. The simulator's own are called anyway.
    std::vector<Ref<Component>> simulatorComponentList;
    // How long a view takes to catch up with its block, in seconds. With 0 it is always at the block's position.
    float blockSmoothTime = 0;
    Ref<Transform> viewParent;
    std::vector<Ref<BlockPrototype>> blockControllerPrototypes;
    bool enablePool = true;
    bool poolCollectionCheck = false;
    int32_t poolDefaultCapacity = 0;
    int32_t poolMaxSize = 0;
    Ref<ConsumeRemainingMovesMechanic> consumeRemainingMovesMechanic;

    struct Shown {
        Ref<BlockController> controller;
        Pool *pool;
    };

    // The views by the numbers of their blocks.
    std::vector<Shown> shown;
    std::vector<std::unique_ptr<Pool>> pools;
    std::map<std::pair<int32_t, int32_t>, Ref<TileView>> tileViews;
    Vector2Int visibleTileMin, visibleTileMax;
};

}
