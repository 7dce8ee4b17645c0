/*
 * Judges single cells as targets by the state, traits, layer, kind or goals of what is there, or
 * by totals of trait values. Rules that need lists build them in FinalSetup, and Pass reads them
 * later. The totals take two rules working together: MaxValuesRuleData ranks the totals in
 * Precalculate and writes the limits into its AtLeastValueRules, whose Pass then calls back into
 * GridValue. So the order is FinalSetup, Precalculate, Pass.
 */
#include "SecondEngine/Breaking/TargetRules.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

// Clears the list first, so that a repeated setup doesn't add the layers twice. Each trait is
// dereferenced, so the list must not contain null.
static void ReadDepths(const std::vector<Ref<Trait>> &traits, std::vector<int32_t> &depths) {
    depths.clear();
    for (const Ref<Trait> &trait : traits)
        depths.push_back(trait->DefaultValue());
}

void ValidBlockTargetRule::Describe(TypeDescription<ValidBlockTargetRule> type) { type.Base<TargetRule>(); }
DESCRIBED_TYPE(ValidBlockTargetRule, "PuzzleGame.ValidBlockTargetRule")

bool ValidBlockTargetRule::Pass(const Vector3Int &cell) {
    const BoardSimulator &simulator = Simulator();
    const Block &block = simulator.BoardSpace().TryGetOccupant(cell);
    // The block is tested first, so the lock and movement checks aren't asked about an empty one.
    // Cells and blocks have separate locks, and either one rules the cell out.
    return block && !simulator.IsLocked(cell) && !simulator.IsLocked(block) && !simulator.IsMoving(block);
}

void TraitRule::Describe(TypeDescription<TraitRule> type) { type.Base<TargetRule>().Fields<&TraitRule::traitFilter>(); }
DESCRIBED_TYPE(TraitRule, "PuzzleGame.TraitRule")

bool TraitRule::Pass(const Vector3Int &cell) {
    const Block &block = Simulator().BoardSpace().TryGetOccupant(cell);
    // An empty cell fails before the filter is asked, even if the filter demands nothing.
    return block && traitFilter.DidPass(block);
}

void CellTraitRule::Describe(TypeDescription<CellTraitRule> type) {
    type.Base<TargetRule>().Fields<&CellTraitRule::traitFilter>();
}
DESCRIBED_TYPE(CellTraitRule, "PuzzleGame.CellTraitRule")

bool CellTraitRule::Pass(const Vector3Int &cell) {
    const TraitSet *traits = Simulator().CellTraits(cell);
    return !traits || traitFilter.DidPass(*traits);
}

void DepthRule::Describe(TypeDescription<DepthRule> type) { type.Base<TargetRule>().Fields<&DepthRule::depths>(); }
DESCRIBED_TYPE(DepthRule, "PuzzleGame.DepthRule")

void DepthRule::FinalSetup() { ReadDepths(depths, validDepths); }

// An empty list accepts no cell, and a layer listed twice makes no difference.
bool DepthRule::Pass(const Vector3Int &cell) { return std::ranges::count(validDepths, cell.z) > 0; }

// --- Goals ---

void GoalsRule::Describe(TypeDescription<GoalsRule> type) {
    type.Base<TargetRule>()
        .Fields<&GoalsRule::additionalDepths, &GoalsRule::goalControllers, &GoalsRule::setupGoalFromSimulator>();
}
DESCRIBED_TYPE(GoalsRule, "PuzzleGame.GoalsRule")

void GoalsRule::FinalSetup() {
    // Both branches fill blockGoals, the only list that CellPass reads. Taking the goals from the
    // board needs SetSimulator() to have been called before this.
    if (!setupGoalFromSimulator) {
        blockGoals = goalControllers;
        return;
    }
    blockGoals.clear();
    for (IBlockGoal *goal : Simulator().GetIBlockGoalList())
        blockGoals.push_back(goal);
}

bool GoalsRule::CellPass(const Vector3Int &cell) const {
    const Block block = Simulator().GetBlock(cell);
    // Null entries in the list of goals are skipped.
    return block && std::ranges::any_of(blockGoals,
                                        [&](const Ref<IBlockGoal> &goal) { return goal && goal->MatchesDef(block); });
}

bool GoalsRule::Pass(const Vector3Int &cell) {
    // The cell's own layer needs no block if another layer matches: for (2, 5, 0) and an
    // additional layer 1, a goal block at (2, 5, 1) is enough.
    return CellPass(cell) || std::ranges::any_of(additionalDepths, [&](const Ref<Trait> &depth) {
               return CellPass({cell.x, cell.y, depth->DefaultValue()});
           });
}

// --- Kinds of blocks ---

void BlockPassTargetRule::BlockPass::Describe(TypeDescription<BlockPass> type) {
    type.Fields<&BlockPass::blockDefinition, &BlockPass::traitFilter, &BlockPass::failChancePercent>();
}

void BlockPassTargetRule::Describe(TypeDescription<BlockPassTargetRule> type) {
    type.Base<TargetRule>().Fields<&BlockPassTargetRule::blockPassList>();
}
DESCRIBED_TYPE(BlockPassTargetRule, "PuzzleGame.BlockPassTargetRule")

bool BlockPassTargetRule::Pass(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    return block && std::ranges::any_of(blockPassList, [&](const BlockPass &pass) {
               // The draw comes last, so a block that doesn't match uses up no random number;
               // another order would change the random sequence. With failChancePercent at 30,
               // draws from 0 to 30 reject and higher ones accept. If several entries match, each
               // gets its own draw until one accepts.
               return block.Definition() == pass.blockDefinition && pass.traitFilter.DidPass(block) &&
                      Simulator().Randomizer().CreateInt(0, RAND_BASE_NUMBER) > pass.failChancePercent;
           });
}

// --- Totals of trait values ---

void MaxValuesRuleData::Describe(TypeDescription<MaxValuesRuleData> type) {
    type.Base<TargetRule>()
        .Fields<&MaxValuesRuleData::atLeastValueRules, &MaxValuesRuleData::validDepths, &MaxValuesRuleData::trait>();
}
DESCRIBED_TYPE(MaxValuesRuleData, "PuzzleGame.MaxValuesRuleData")

void AtLeastValueRule::Describe(TypeDescription<AtLeastValueRule> type) {
    // Precalculate of the MaxValuesRuleData that lists this rule overwrites Value, so a configured
    // number lasts only until then.
    type.Base<TargetRule>().Fields<&AtLeastValueRule::maxValuesRuleData, &AtLeastValueRule::Value>();
}
DESCRIBED_TYPE(AtLeastValueRule, "PuzzleGame.AtLeastValueRule")

void MaxValuesRuleData::FinalSetup() { ReadDepths(validDepths, depths); }

int32_t MaxValuesRuleData::GetValue(const Vector3Int &cell) const {
    const Block &block = Simulator().BoardSpace().TryGetOccupant(cell);
    return block ? block.GetTraitValue(trait) : 0;
}

// Ignores the layer of the given cell, so all cells with the same x and y have the same total.
// Values of 2 and 3 on two listed layers give 5, and a layer without a block adds 0.
int32_t MaxValuesRuleData::GridValue(const Vector3Int &cell) const {
    int32_t total = 0;
    for (const int32_t depth : depths)
        total += GetValue({cell.x, cell.y, depth});
    return total;
}

// Keeps the list in descending order and at its length, so the lowest entry drops out. Inserting 5
// into 7, 4, 2 gives 7, 5, 4. Equal totals are kept side by side, and a value that isn't above the
// last entry is ignored.
void MaxValuesRuleData::InsertIntoList(int32_t value) {
    const auto place = std::ranges::find_if(maxValues, [value](int32_t other) { return other < value; });
    if (place == maxValues.end())
        return;
    std::shift_right(place, maxValues.end(), 1);
    *place = value;
}

void MaxValuesRuleData::Precalculate(std::span<const Vector3Int> cells, int32_t invalidIndex, int32_t count) {
    // The lowest possible number fills the list, so that negative totals can enter it, too. If
    // there are fewer cells than count, it remains as a limit that any total meets.
    maxValues.assign(size_t(std::max(count, 0)), INT32_MIN);
    for (const Vector3Int &cell : cells.first(size_t(invalidIndex)))
        InsertIntoList(GridValue(cell));
    // Totals of 3, 8 and 5 with a count of 2 give the limits 8 and 5. A third rule gets 0, so no
    // limit from an earlier selection stays behind.
    for (size_t i = 0; i < atLeastValueRules.size(); ++i)
        atLeastValueRules[i]->Value = i < maxValues.size() ? maxValues[i] : 0;
}

void TraitValueTotalTargetRule::BlockTraitSet::Describe(TypeDescription<BlockTraitSet> type) {
    type.Fields<&BlockTraitSet::BlockDefinition, &BlockTraitSet::traitList>();
}

void TraitValueTotalTargetRule::Describe(TypeDescription<TraitValueTotalTargetRule> type) {
    type.Base<TargetRule>()
        .Fields<&TraitValueTotalTargetRule::validDepthList, &TraitValueTotalTargetRule::blockTraitList,
                &TraitValueTotalTargetRule::blockTraitSetList>();
}
DESCRIBED_TYPE(TraitValueTotalTargetRule, "PuzzleGame.TraitValueTotalTargetRule")

}
