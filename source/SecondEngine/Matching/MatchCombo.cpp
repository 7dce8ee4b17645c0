/*
 * Finds the combo that two swapped blocks set off. InitialSetup turns the assets into a list of
 * ordered pairs, which Find searches from the front, so it has to run before any lookup.
 */
#include "SecondEngine/Matching/MatchCombo.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

void MatchCombo::Describe(TypeDescription<MatchCombo> type) {
    type.Base<DataAsset>()
        .Fields<&MatchCombo::block0, &MatchCombo::block1, &MatchCombo::orderMatters, &MatchCombo::hasPrimary>();
}
DESCRIBED_TYPE(MatchCombo, "PuzzleGame.MatchCombo")

bool MatchCombo::IsCombo(const Block &first, const Block &second) const {
    return (first.Definition() == block0 && second.Definition() == block1) ||
           (second.Definition() == block0 && first.Definition() == block1);
}

void ComboSet::Describe(TypeDescription<ComboSet> type) { type.Fields<&ComboSet::comboableTrait, &ComboSet::combos>(); }

void ComboSet::InitialSetup() {
    blocksToCombosMap.clear();
    for (const Ref<MatchCombo> &combo : combos) {
        if (!combo)
            continue;
        // Find compares in one order only, so a combo that works both ways needs two entries.
        Add(combo->block0, combo->block1, combo);
        if (!combo->orderMatters)
            Add(combo->block1, combo->block0, combo);
    }
}

void ComboSet::Add(const Ref<BlockDefinition> &first, const Ref<BlockDefinition> &second,
                   const Ref<MatchCombo> &combo) {
    const bool isKnown = std::ranges::any_of(blocksToCombosMap, [&](const Entry &entry) {
        return entry.first == first.Get() && entry.second == second.Get();
    });
    // A known pair keeps its earlier combo. This also drops the reversed entry of a combo whose
    // two kinds are the same.
    if (!isKnown)
        blocksToCombosMap.push_back({first.Get(), second.Get(), combo});
}

Ref<MatchCombo> ComboSet::Find(const Block &first, const Block &second) const {
    if (!first.GetTraitBool(comboableTrait) || !second.GetTraitBool(comboableTrait))
        return nullptr;
    // Kinds are compared by address: both blocks must share the very definition objects named in
    // the combo.
    for (const Entry &entry : blocksToCombosMap) {
        if (entry.first == first.Definition().Get() && entry.second == second.Definition().Get())
            return entry.combo;
    }
    return nullptr;
}

}
