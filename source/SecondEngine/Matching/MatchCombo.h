#pragma once

#include "SecondEngine/Core/Block.h"

#include <vector>

namespace PuzzleGame {

// Two kinds of blocks that do something together when they are swapped.
class MatchCombo final : public DataAsset {
public:
    Ref<BlockDefinition> block0, block1;
    // Only with the first kind first.
    bool orderMatters = false;
    bool hasPrimary = false;

    // In either order.
    bool IsCombo(const Block &first, const Block &second) const;
    bool IsCombo(const Block::Pair &pair) const { return IsCombo(pair.block0, pair.block1); }

    static void Describe(TypeDescription<MatchCombo> type);
};

// All combos of a board. Of several for two kinds the first counts.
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

    // Both blocks need it.
    Ref<Trait> comboableTrait;
    std::vector<Ref<MatchCombo>> combos;
    std::vector<Entry> blocksToCombosMap;
};

}
