#pragma once

#include "SecondEngine/Breaking/TargetRule.h"

namespace PuzzleGame {

// Finds good cells to hit, for seekers, combos and powers. Each rule in turn narrows the choice, and chance decides
// among equals. Selecting may reorder `cells`. Don't restore the order: a replay's random choices depend on it.
class TargetSelectMechanic final : public Mechanic, public IInitialSetup, public IFinalSetup, public ITargetSelector {
public:
    using Rules = std::span<const Ref<TargetRule>>;

    void InitialSetup() override;
    void FinalSetup() override;
    void OnCellAdded(const Vector3Int &cell);
    void OnCellRemoved(const Vector3Int &cell);

    // The functions below return false if there are not enough targets.

    bool TryGetTarget(Vector3Int &target);
    bool CalculateTarget() { return CalculateTargets(1); }
    bool CalculateTargets(int32_t count);
    // Sets `cell` to one of the targets that were calculated last. Returns false if there is none with this index.
    bool GetTarget(Vector3Int &cell, int32_t index) const;

    // Select targets by customRules instead of targetRules.
    bool TryGetTarget(Rules customRules, Vector3Int &target) override;
    bool TryGetTargets(Rules customRules, int32_t count, std::vector<Vector3Int> &results);

    // Brings the selected cells to the front of the pool, and sets selectedCount to their number, which can exceed
    // `count`.
    bool TrySelect(std::vector<Vector3Int> &pool, Rules rules, int32_t count, int32_t &selectedCount);

    static void Describe(TypeDescription<TargetSelectMechanic> type);

private:
    void SetupRule(TargetRule &rule);
    bool IsExcluded(const Vector3Int &cell) const;

    // Only cells that pass all cellExclusionRules can become targets.
    std::vector<Ref<TargetRule>> cellExclusionRules, targetRules;

    std::vector<Vector3Int> cells;
    std::vector<Vector3Int> scratchCells, customTargetResults;
    int32_t validIndex = 0;
    bool isSetUp = false;
};

}
