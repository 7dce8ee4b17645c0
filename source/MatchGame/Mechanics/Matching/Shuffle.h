#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Mechanics/MechanicList.h"

namespace MatchGame {

// Blocks that no shuffle of the board moves.
class ShuffleConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<Ref<BlockDefinition>> noShuffleList;
    static void Describe(TypeDescription<ShuffleConfigDefinition> type);
};

struct ShuffleSettings : MechanicSettings, MatchRules {
    // The largest number of attempts to find another cell for blocks that would match at once.
    int32_t maxIterations = 500;
    // The delay in milliseconds before the shuffle is shown, and the effect that goes with it.
    uint32_t delay = 0;
    Ref<EffectorControllerDefinition> effectorViewDefinition;
    // Whether the board is also shuffled if the only moves left are blocks that break alone.
    bool shuffleSingles = false;
    static void Describe(TypeDescription<ShuffleSettings> type);
};

struct ShuffleState : ChosenShapes {
    int32_t count = 0;
};

// Rearranges the board when no move is left, or when it is told to, so that there is a move and nothing matches yet.
// Where no arrangement has a move the game is over.
class Shuffle final : public MechanicOf<ShuffleSettings, ShuffleState> {
public:
    explicit Shuffle(const Settings &settings)
        : MechanicOf(settings), matchMaker(Depth()), combos(settings.matchCombos) {}

    void Initialize() override { state.shapes = &settings.SelectShapes(Board()); }
    bool Apply(Queue &queue) override;
    // How often the board was shuffled in this game.
    int32_t Count() const { return state.count; }

private:
    // Blocks of one colour that may be moved.
    struct ColorBlocks {
        int32_t color;
        Blocks blocks;
    };
    struct Placement {
        BlockModel *block;
        Vector3Int cubeKey;
    };

    bool HasValidMove() { return matchMaker.HasValidMove(Board(), *state.shapes, combos, !settings.shuffleSingles); }
    void CollectPool();
    bool IsShuffleable(BlockModel &block) const;
    // Fills `placements` so that a swap can match blocks (FindMatch) or set off a combo (FindCombo).
    bool FindMove();
    bool FindMatch();
    bool FindShape(const ColorBlocks &color, const Vector3Int &cubeKey, const Vector3Int &anchor);
    bool FormsShape(const Vector3Int &anchor, int32_t color) const;
    bool HasShape(int32_t color, int32_t depth) const;
    bool MoveOneAside(std::vector<Vector3Int> &cells, int32_t color);
    bool FindCombo();
    void Place();
    void PlaceOthers();
    void PlaceElsewhere();

    // ColorAt returns the colour of a block that can match, freeCell for a cell that is still to be filled, or else
    // noBlock.
    static constexpr int32_t noBlock = std::numeric_limits<int32_t>::min();
    static constexpr int32_t freeCell = -1;
    int32_t ColorAt(const Vector3Int &cubeKey) const { return colors.HasKey(cubeKey) ? colors[cubeKey] : noBlock; }

    MatchMaker matchMaker;
    MatchCombos combos;
    std::array<Vector2Int, 4> sides;
    Cube<int32_t> colors;
    // The pool: blocks that are still to be placed, and cells that are still free.
    Blocks blocks;
    std::vector<Vector3Int> positions;
    std::vector<ColorBlocks> colorBlocks;
    // The cells of the shape that is being looked for.
    std::vector<Vector3Int> path;
    // Blocks with their new cells. `placements` make a move possible. `fallback` matches at once, and is used only if
    // nothing else works.
    std::vector<Placement> placements;
    std::vector<Placement> fallback;
    Blocks cleanBlocks;
    Blocks dirtyBlocks;
    std::vector<Vector3Int> freePositions;
    Blocks movedBlocks;
};

struct ShuffleLogicSettings : MechanicListSettings, MatchRules {
    bool shuffleSingles = false;
    static void Describe(TypeDescription<ShuffleLogicSettings> type);
};

// Runs the mechanics in its list when the board needs a shuffle while the level is still played.
class ShuffleLogic final : public MechanicOf<ShuffleLogicSettings, ChosenShapes, MechanicList> {
public:
    explicit ShuffleLogic(const Settings &settings)
        : MechanicOf(settings), matchMaker(Depth()), combos(settings.matchCombos) {}

    void Initialize() override { state.shapes = &settings.SelectShapes(Board()); }

protected:
    bool ShouldApply() override;

private:
    MatchMaker matchMaker;
    MatchCombos combos;
};

}
