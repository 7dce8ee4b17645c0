/*
 * Counts broken and created blocks against the goals of a level or of quests, and queues the
 * doobers that fly to the counters. A goal set passes a break or a creation to its goals; a block
 * goal's detector finds the matching entry and its doober, the goal lowers its count, and the set
 * writes CollectDoober commands and raises onCollect. Breaks and creations share this path but
 * reach different goals, as detectBlockCreate decides. Counts change at once, while the commands
 * carry the delays. Quest goals have no detector and match by kind and variant name; score goals
 * just compare numbers.
 */
#include "MatchGame/Levels/BlockGoal.h"

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Commands/Queue.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Each block adds all its layers, not just one: blocks with 3, 1 and 2 give 6. Without such blocks
// the sum is 0.
int32_t StackGoalProgress::Progress(const BoardModel &board) const {
    int32_t sum = 0;
    for (const BlockModel *block : board.GetBlocksWithName(IdOf(blockDefinition)))
        sum += block->GetHp(false);
    return sum;
}

// --- Detectors ---

const std::vector<BlockDetector::Block> &BlockDetector::BlocksWith(const SubstituteMap *substitutes) const {
    // A substitute list replaces the detector's own blocks entirely; the two are not merged. A
    // detector that isn't in the map keeps its own.
    if (substitutes) {
        const auto found = substitutes->find(Id());
        if (found != substitutes->end())
            return *found->second;
    }
    return blocks;
}

// The entry's own doober goes before the detector's. If both are null, the match converts to
// false, and the callers treat the block as not detected.
BlockDetector::Match BlockDetector::MatchOf(const Block &block) const {
    return {&block, block.dooberPrototype ? block.dooberPrototype.Get() : DooberPrototype()};
}

BlockDetector::Match BlockDetector::Detect(NameId name, int32_t variantIndex, const SubstituteMap *substitutes) const {
    // The first entry that fits decides, also about isSecondaryGoal, so an entry for one variant
    // has an effect only if it stands before one with anyVariant for the same block. An entry with
    // variantIndex 2 and without anyVariant fits variant 2 but not 0.
    for (const Block &block : BlocksWith(substitutes)) {
        if (block.definition && block.definition->Id() == name &&
            (block.anyVariant || block.variantIndex == variantIndex))
            return MatchOf(block);
    }
    return {};
}

BlockDetector::Match BlockDetector::DetectModifier(NameId name, const SubstituteMap *substitutes) const {
    for (const Block &block : BlocksWith(substitutes)) {
        if (block.modifier && block.modifier->Id() == name)
            return MatchOf(block);
    }
    return {};
}

bool BlockDetector::Detect(const BlockModel &block, NameId &detectedModifier, const SubstituteMap *substitutes) const {
    detectedModifier = {};
    // The block itself goes before its modifiers, so detectedModifier stays empty when both would
    // count.
    if (Detect(block.name, block.VariantIndex(), substitutes))
        return true;
    for (const ModifierVariant &modifier : block.modifiers) {
        if (modifier.variant.hp > 0 && DetectModifier(modifier.name, substitutes)) {
            detectedModifier = modifier.name;
            return true;
        }
    }
    return false;
}

void BlockDetector::GatherDepths(std::vector<int32_t> &depths, const SubstituteMap *substitutes) const {
    const std::vector<Block> &list = BlocksWith(substitutes);
    for (size_t i = 0; i < list.size(); i++) {
        // An entry for a modifier adds no depth. Only an entry with neither definition is logged,
        // and the number in the message is its index in this list.
        if (list[i].definition)
            AddDepth(depths, list[i].definition->DefaultDepth());
        else if (!list[i].modifier)
            BoardServices::Current().LogError("BlockDetector", "GatherDepths",
                                              "Null block detector block and modifier definitions for goal " +
                                                  std::to_string(i));
    }
}

// --- Goals ---

int32_t BlockGoal::Take(int32_t amount) {
    // Takes no more than is left: with count 3 and amount 5, it returns 3 and leaves 0. The amount
    // must not be negative, since that would raise the count; both callers clamp it.
    const int32_t taken = std::min(count, amount);
    count -= taken;
    // The goal reports only on the step that uses up its count. lockComplete holds back just this
    // report; IsComplete is true all the same.
    if (taken > 0 && IsComplete() && !lockComplete)
        Complete(true);
    return taken;
}

int32_t BlockGoal::Collect(const BreakContext &context, const Norvex::View *&doober) {
    if (count <= 0 || !blockDetector)
        return 0;
    const BlockDetector::Match match = blockDetector->Detect(context.target->name, context.target->VariantIndex());
    if (!match)
        return 0;
    // This is set before it's known how much is taken, so callers must go by the returned amount
    // and not by the doober.
    doober = match.doober;
    return Take(
        std::max(0, match.block->isSecondaryGoal ? context.numSecondaryGoalsToCollect : context.numGoalsToCollect));
}

int32_t BlockGoal::CollectModifier(NameId name, int32_t requested, const Norvex::View *&doober) {
    if (count <= 0 || !blockDetector)
        return 0;
    const BlockDetector::Match match = blockDetector->DetectModifier(name);
    if (!match)
        return 0;
    doober = match.doober;
    return Take(std::max(0, requested));
}

bool BlockGoal::Add(NameId name, int32_t variantIndex) {
    const bool isWanted = blockDetector && blockDetector->Detect(name, variantIndex);
    // Adds 1 or 0. A goal that was at 0 is open again after this, since IsComplete looks at
    // nothing but the count.
    count += isWanted;
    return isWanted;
}

bool BlockGoal::ContainsBreakContext(const BreakContext &context) const {
    if (!blockDetector)
        return false;
    // The target may be null here; then the modifiers alone decide.
    if (context.target && blockDetector->Detect(context.target->name, context.target->VariantIndex()))
        return true;
    return std::any_of(context.modifierGoalsToCollect.begin(), context.modifierGoalsToCollect.end(),
                       [&](const auto &goal) { return bool(blockDetector->DetectModifier(goal.name)); });
}

// --- Goal sets ---

void BlockGoalSet::CollectBreak(const BreakContext &context, uint32_t delay, Queue &queue) {
    Collect(false, context, delay, queue);
}

void BlockGoalSet::CollectCreate(BlockModel &block, uint32_t delay, Queue &queue) {
    if (!allowDetectCreate)
        return;
    // Presents the new block as a break with one goal to collect, so that Collect can serve both
    // cases. The doober starts from the block's own place.
    BreakContext context;
    context.target = &block;
    context.numGoalsToCollect = 1;
    context.dooberGridKey = block.GridKey();
    context.dooberGridSize = block.GridSize();
    Collect(true, context, delay, queue);
}

void BlockGoalSet::Collect(bool isCreation, const BreakContext &context, uint32_t delay, Queue &queue) {
    if (context.numGoalsToCollect < 1 && context.numSecondaryGoalsToCollect < 1 &&
        context.modifierGoalsToCollect.empty())
        return;
    bool anyDetectsCreation = false;
    for (size_t i = 0; i < Goals().size(); i++) {
        const bool detectsCreation = goals[i].blockDetector && goals[i].blockDetector->detectBlockCreate;
        anyDetectsCreation |= detectsCreation;
        if (detectsCreation != isCreation)
            continue;
        auto collect = [&](auto take) {
            // Starts at null for each call, so that a doober found for the block can't be
            // announced for a modifier.
            const Norvex::View *doober = nullptr;
            const int32_t amount = take(goals[i], doober);
            if (amount > 0)
                Announce(static_cast<int32_t>(i), amount, doober, context, delay, queue);
        };
        // One break can count several times for the same goal, for the block and for each
        // modifier, and each part is announced by itself. With count 5, a block worth 2 and a
        // modifier worth 1 give two announcements and leave 2.
        collect([&](BlockGoal &goal, const Norvex::View *&doober) { return goal.Collect(context, doober); });
        for (const BreakContext::ModifierGoalToCollect &modifier : context.modifierGoalsToCollect)
            collect([&](BlockGoal &goal, const Norvex::View *&doober) {
                return goal.CollectModifier(modifier.name, modifier.count, doober);
            });
    }
    // If no goal counts created blocks, CollectCreate needn't look at the goals again.
    allowDetectCreate = allowDetectCreate && anyDetectsCreation;
}

// With numCloneCollect 2, delay 10 and cloneCollectDelay 5, the commands get the delays 10, 15 and
// 20, and the last one counts. With 0 clones there is just the one that counts. onCollect is
// raised once in either case, so its listeners don't count the copies.
void BlockGoalSet::Announce(int32_t index, int32_t amount, const Norvex::View *doober, const BreakContext &context,
                            uint32_t delay, Queue &queue) {
    // Writes a command for each copy that only flies, and then one for the doober that counts.
    for (int32_t i = 0; i <= context.numCloneCollect; i++)
        queue.Enqueue<CollectDoober>(InSeries, index, std::string(), context.dooberGridKey, context.dooberGridSize,
                                     amount, doober, delay + i * context.cloneCollectDelay, false, bindingKey,
                                     i < context.numCloneCollect);
    onCollect.Raise(index, amount);
}

bool BlockGoalSet::ContainsBreakContext(const BreakContext &context) const {
    return std::any_of(goals.begin(), goals.end(),
                       [&](const BlockGoal &goal) { return !goal.IsComplete() && goal.ContainsBreakContext(context); });
}

void BlockGoalSet::GatherDepths(std::vector<int32_t> &depths, const BlockDetector::SubstituteMap *substitutes) const {
    for (const BlockGoal &goal : goals) {
        if (!goal.IsComplete() && goal.blockDetector)
            goal.blockDetector->GatherDepths(depths, substitutes);
    }
}

// Goals that ask for the same block are added up: 4 and 3 give 7. Complete goals need no check,
// since their count is 0.
int32_t BlockGoalSet::GetGoalCount(NameId blockName, int32_t variantIndex) const {
    int32_t sum = 0;
    for (const BlockGoal &goal : goals) {
        if (goal.blockDetector && goal.blockDetector->Detect(blockName, variantIndex))
            sum += goal.count;
    }
    return sum;
}

int32_t BlockGoalSet::TotalGoalCount() const {
    int32_t sum = 0;
    for (const BlockGoal &goal : goals)
        sum += goal.count;
    return sum;
}

bool BlockGoalSet::WouldCollectBlock(NameId blockName, int32_t variantIndex) const {
    return std::any_of(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
        return goal.blockDetector && goal.blockDetector->Detect(blockName, variantIndex);
    });
}

bool BlockGoalSet::Contains(const BlockGoal &other) const {
    return std::any_of(goals.begin(), goals.end(),
                       [&](const BlockGoal &goal) { return goal.blockDetector == other.blockDetector; });
}

// If this set wants 5 of A and 2 of B, adding 3 of A and 1 of C gives 8, 2 and 1. For a shared
// detector only the count is taken over; this set's own collectAll and lockComplete stay.
void BlockGoalSet::UnionWith(const BlockGoalSet &other) {
    for (const BlockGoal &added : other.goals) {
        const auto same = std::find_if(goals.begin(), goals.end(), [&](const BlockGoal &goal) {
            return goal.blockDetector == added.blockDetector;
        });
        if (same == goals.end())
            Insert(added);
        else
            same->count += added.count;
    }
}

void ScoreGoal::OnScoreChanged(int32_t score) {
    // The target itself is enough: with 1000, a score of 999 is too low and 1000 completes the
    // goal. The result is worked out anew each time, so it doesn't stick if the score falls.
    isComplete = score >= targetScore;
    if (isComplete)
        Complete(true);
}

// --- Quests ---

int32_t QuestGoal::Collect(const BreakContext &context, const Norvex::View *&doober) {
    const BlockDefinition *kind = context.targetDefinition;
    const VariantDefinition *variant = context.targetVariant;
    if (!kind || !variant || !variant->Doober() || context.numStatsToAdd == 0)
        return 0;
    // ANY_VARIANT lets each variant of the kind count; otherwise the variant's name must be equal.
    if (!kind->CountsAs(objectType) ||
        (variantType != VariantDefinition::ANY_VARIANT && variantType != variant->Name()))
        return 0;
    doober = variant->Doober();
    // Reports each break that counts. IsComplete stays false, so the goal goes on counting, and
    // there is no remaining count that could limit the amount.
    Complete(true);
    return context.numStatsToAdd;
}

void QuestGoalSet::Collect(const BreakContext &context, uint32_t delay, Queue &queue) {
    if (context.numStatsToAdd < 1)
        return;
    // One break can count for several quests, and each gets its own commands. Unlike those of
    // block goals, they carry the quest's id and start from the target's own place, so the context
    // needs a target here.
    for (size_t i = 0; i < goals.size(); i++) {
        const Norvex::View *doober = nullptr;
        const int32_t amount = goals[i].Collect(context, doober);
        if (amount < 1)
            continue;
        const auto index = static_cast<int32_t>(i);
        for (int32_t copy = 0; copy <= context.numCloneCollect; copy++)
            queue.Enqueue<CollectDoober>(
                InSeries, index, goals[i].Id(), context.target->GridKey(), context.target->GridSize(), amount, doober,
                delay + copy * context.cloneCollectDelay, true, nullptr, copy < context.numCloneCollect);
        onCollect.Raise(index, amount);
    }
}

void StackGoalProgress::Describe(TypeDescription<StackGoalProgress> type) {
    type.Base<NamedAsset>().Fields<&StackGoalProgress::blockDefinition>();
}
DESCRIBED_TYPE(StackGoalProgress, "MatchGame.StackGoalProgress")

void BlockDetector::Block::Describe(TypeDescription<Block> type) {
    type.Fields<&Block::definition, &Block::modifier, &Block::variantIndex, &Block::anyVariant, &Block::isSecondaryGoal,
                &Block::rcwCountAllVariants, &Block::dooberPrototype>();
}
void BlockDetector::Substitute::Describe(TypeDescription<Substitute> type) {
    type.Fields<&Substitute::blockDetectors, &Substitute::blocks>();
}
void BlockDetector::BlockOptionReference::Describe(TypeDescription<BlockOptionReference> type) {
    using Self = BlockOptionReference;
    type.Fields<&Self::icon, &Self::dooberPrototype, &Self::legacyDooberPrototype>();
}
void BlockDetector::Describe(TypeDescription<BlockDetector> type) {
    using Self = BlockDetector;
    // loadedDoober is not among the fields, since LoadDoober sets it while the program runs.
    type.Base<NamedAsset>()
        .Fields<&Self::icon, &Self::blocks, &Self::dooberPrototype, &Self::legacyDooberPrototype, &Self::hideCountInHud,
                &Self::detectBlockCreate, &Self::editorNameOverride, &Self::gameModeIndicator, &Self::customProgress,
                &Self::mechanicProgress, &Self::variantBlockOptions>();
}
DESCRIBED_TYPE(BlockDetector, "MatchGame.BlockDetector")

void BlockGoal::Describe(TypeDescription<BlockGoal> type) {
    type.Fields<&BlockGoal::blockDetector, &BlockGoal::count, &BlockGoal::collectAll, &BlockGoal::lockComplete>();
}
DESCRIBED_TYPE(GoalDefinitionOf<BlockGoal>, "MatchGame.BlockGoalDefinition")

void BlockGoalSet::Describe(TypeDescription<BlockGoalSet> type) {
    // allowDetectCreate is left out: it starts as true, and Collect works it out from the goals.
    type.Fields<&BlockGoalSet::goals, &BlockGoalSet::bindingKey>();
}
DESCRIBED_TYPE(GoalDefinitionOf<BlockGoalSet>, "MatchGame.BlockGoalSetDefinition")

void ScoreGoal::Describe(TypeDescription<ScoreGoal> type) { type.Fields<&ScoreGoal::targetScore>(); }
DESCRIBED_TYPE(GoalDefinitionOf<ScoreGoal>, "MatchGame.ScoreGoalDefinition")

}
