#pragma once

#include "SecondEngine/Core/Block.h"

#include <vector>

namespace PuzzleGame {

// Two kinds of blocks that do something together when they are swapped.
class MatchCombo final : public DataAsset {
public:
    Ref<BlockDefinition> block0, block1;
    // Whether the player must drag block0 onto block1, and not the other way round.
    bool orderMatters = false;
    bool hasPrimary = false;

    // Whether the blocks are of these two kinds, in either order.
    bool IsCombo(const Block &first, const Block &second) const;
    bool IsCombo(const Block::Pair &pair) const { return IsCombo(pair.block0, pair.block1); }

    static void Describe(TypeDescription<MatchCombo> type);
};

// All combos of a board. If several fit the two swapped blocks, the first one counts.
class ComboSet {
public:
    void InitialSetup();
    bool IsCombo(const Block &first, const Block &second) const { return bool(Find(first, second)); }
    bool TryGetCombo(const Block &first, const Block &second, Ref<MatchCombo> &combo) const {
        return bool(combo = Find(first, second));
    }

    static void Describe(TypeDescription<ComboSet> type);

private:
    struct Entry {
        const BlockDefinition *first, *second;
        Ref<MatchCombo> combo;
    };

    Ref<MatchCombo> Find(const Block &first, const Block &second) const;
    void Add(const Ref<BlockDefinition> &first, const Ref<BlockDefinition> &second, const Ref<MatchCombo> &combo);

    // Both blocks need this trait.
    Ref<Trait> comboableTrait;
    std::vector<Ref<MatchCombo>> combos;
    std::vector<Entry> blocksToCombosMap;
};

}
