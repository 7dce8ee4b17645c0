/*
 * Picks cells of the board as targets, first by rules and then by chance. FinalSetup() collects
 * the cells that pass the exclusion rules, and OnCellAdded() and OnCellRemoved() keep that list
 * current afterwards. TrySelect() makes each selection by moving the chosen cells to the front of
 * a pool. For targetRules the pool is `cells` itself, so GetTarget() can read the result from its
 * first validIndex entries. Custom rules work on a copy, which leaves that result and the order of
 * `cells` alone.
 */
#include "SecondEngine/Breaking/TargetSelectMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void TargetSelectMechanic::Describe(TypeDescription<TargetSelectMechanic> type) {
    type.Base<Mechanic>().Fields<&TargetSelectMechanic::cellExclusionRules, &TargetSelectMechanic::targetRules>().Mark(
        Handlers<&TargetSelectMechanic::OnCellAdded, &TargetSelectMechanic::OnCellRemoved>());
}
DESCRIBED_TYPE(TargetSelectMechanic, "PuzzleGame.TargetSelectMechanic")

// --- The cells ---

void TargetSelectMechanic::InitialSetup() {
    isSetUp = false;
    cells.clear();
    validIndex = 0;
}

void TargetSelectMechanic::FinalSetup() {
    isSetUp = true;
    for (const Vector3Int &cell : Simulator().Cells())
        cells.push_back(cell);
    for (const Ref<TargetRule> &rule : targetRules)
        SetupRule(*rule);
    for (const Ref<TargetRule> &rule : cellExclusionRules) {
        SetupRule(*rule);
        // Goes from back to front, so that erasing a cell shifts only cells that this rule has
        // already checked.
        for (size_t i = cells.size(); i-- > 0;) {
            if (!rule->Pass(cells[i]))
                cells.erase(cells.begin() + ptrdiff_t(i));
        }
    }
}

void TargetSelectMechanic::SetupRule(TargetRule &rule) {
    rule.SetSimulator(Simulator());
    if (const auto prepared = dynamic_cast<IFinalSetup *>(&rule))
        prepared->FinalSetup();
}

bool TargetSelectMechanic::IsExcluded(const Vector3Int &cell) const {
    return std::ranges::any_of(cellExclusionRules, [&](const Ref<TargetRule> &rule) { return !rule->Pass(cell); });
}

void TargetSelectMechanic::OnCellAdded(const Vector3Int &cell) {
    // Before the setup no cell is added here, since FinalSetup() takes all cells of a new board.
    if (isSetUp && !IsExcluded(cell))
        cells.push_back(cell);
}

void TargetSelectMechanic::OnCellRemoved(const Vector3Int &cell) {
    const auto found = std::ranges::find(cells, cell);
    // Cells that the exclusion rules kept out were never in the list.
    if (found == cells.end())
        return;
    // The first validIndex cells are selected, so validIndex drops if this was one of them.
    validIndex -= found - cells.begin() < validIndex;
    cells.erase(found);
}

// --- Selection ---

bool TargetSelectMechanic::CalculateTargets(int32_t count) { return TrySelect(cells, targetRules, count, validIndex); }

bool TargetSelectMechanic::TryGetTarget(Vector3Int &target) {
    // The result isn't needed: if no cell was found, validIndex is 0, and GetTarget() returns
    // false.
    CalculateTarget();
    return GetTarget(target, 0);
}

bool TargetSelectMechanic::GetTarget(Vector3Int &cell, int32_t index) const {
    const bool isValid = index < validIndex;
    cell = isValid ? cells[size_t(index)] : Vector3Int::Zero;
    return isValid;
}

bool TargetSelectMechanic::TryGetTarget(Rules customRules, Vector3Int &target) {
    const bool isFound = TryGetTargets(customRules, 1, customTargetResults);
    target = isFound ? customTargetResults.front() : Vector3Int::Zero;
    return isFound;
}

bool TargetSelectMechanic::TryGetTargets(Rules customRules, int32_t count, std::vector<Vector3Int> &results) {
    for (const Ref<TargetRule> &rule : customRules)
        SetupRule(*rule);
    scratchCells = cells;
    int32_t selected = 0;
    const bool isFound = TrySelect(scratchCells, customRules, count, selected);
    // More than `count` cells can be selected, and fewer if the pool is too small.
    results.assign(scratchCells.begin(), scratchCells.begin() + std::min(selected, count));
    return isFound;
}

// Rules are preferences, so a cell that fails one can still be chosen. For example, with 10 cells
// and a count of 3, a first rule that 2 cells pass selects both. If 4 of the other 8 pass the
// second rule, `end` becomes 6, and the third target is drawn from indices 2 to 5.
bool TargetSelectMechanic::TrySelect(std::vector<Vector3Int> &pool, Rules rules, int32_t count,
                                     int32_t &selectedCount) {
    // The cells before `start` are selected, and those from `end` on are out.
    int32_t start = 0, end = int32_t(pool.size());
    for (const Ref<TargetRule> &rule : rules) {
        rule->Precalculate(pool, end, count);
        int32_t passed = start;
        // A failed cell trades places with the last unchecked one, which is then checked at the
        // same index.
        for (int32_t rest = end; passed < rest;) {
            if (rule->Pass(pool[size_t(passed)]))
                ++passed;
            else
                std::swap(pool[size_t(passed)], pool[size_t(--rest)]);
        }
        // If fewer than `count` cells passed, they are selected, and the next rule checks those that failed. Otherwise
        // the next rule checks only those that passed.
        (passed - start < count ? start : end) = passed;
    }
    selectedCount = start;
    // Fills the open places by a partial shuffle, so no cell is drawn twice. Nothing is drawn if
    // the rules selected enough.
    for (; selectedCount < count && selectedCount < end; ++selectedCount)
        std::swap(pool[size_t(Simulator().Randomizer().CreateInt(selectedCount, end))], pool[size_t(selectedCount)]);
    return selectedCount >= count;
}

}
