#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/MatchMaker.h"

namespace PuzzleGame {

class SpawnMechanic;

// Gives colours to the blocks of a new board that designers have drawn as "any colour", or as "a random colour" with a
// number: the same number means the same colour. Then avoids matches at the start and ensures a possible move, if the
// level asks for that.
class FinalizeMechanic final : public Mechanic, public IInitialSetup, public IFinalSetup {
public:
    // Raised once for each block, after the whole board has got its colours.
    OrderedEvent<Block> onFinalizedBlock;

    void InitialSetup() override;
    void FinalSetup() override;

    // The colours that spawners can bring.
    const std::vector<int32_t> &Colors();
    // Returns a random one of Colors(), or "any colour" if there are none.
    int32_t RandomColor();
    int32_t Depth() const { return depth ? depth->DefaultValue() : 0; }
    void ConvertBlock(const Block &block, int32_t color) const { block.SetTrait(colorTrait, color); }
    void SwitchCheckMatchShapes(const Ref<MatchShapesDefinition> &newShapes) { checkMatchShapes = newShapes; }

    static void Describe(TypeDescription<FinalizeMechanic> type);

private:
    void CleanUp();
    void Classify();
    void ShuffleColors();
    int32_t GetRandomColor();
    void PreventMatches();
    void PreventMatchAt(const Vector3Int &cell);
    void EnsureMatch();
    bool CanMakeMatchWithShape(const Vector3Int &root, const Shape &shape);
    bool FindSwap();
    bool PushAside();

    template <typename Visit>
    void ForEachCell(const Visit &visit) const;
    bool Has(const SlotList &cells, const Vector3Int &cell) const;

    Ref<Trait> movableTrait, matchableTrait, colorTrait;
    Ref<Trait> randomColorId;
    // A trait whose default value is the number of a layer. Only in this layer are matches prevented, and a possible
    // move ensured. Null stands for layer 0.
    Ref<Trait> depth;
    TraitValue anyColor, randomColor;
    Ref<MatchShapesDefinition> checkMatchShapes;
    bool allowMatchesOnStart = false;
    bool ensureMatchPossible = false;
    Ref<SpawnMechanic> spawnMechanic;
    MatchMaker matchMaker;

    std::vector<int32_t> colors;
    // Memory that is only used while a board is set up. The SlotLists hold cell numbers.
    SlotList group, locked, matchable, movable;
    std::vector<Block> randomBlocks, anyBlocks;
    std::vector<Vector3Int> canMakeMatch, testRoot, rootOffsets, matchedCells;
    std::vector<const Shape *> randomizedShapes;
    std::vector<int32_t> randomColors;
    Shape::BreadthFirstEnumerator shapeEnumerator;
};

}
