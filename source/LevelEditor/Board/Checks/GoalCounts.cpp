/*
 * Picks a way of counting for each goal by the first block or modifier in its detector: by cells,
 * by starting points, by asking a simulated game, or by matching the detector against the board.
 * GetBoardGoalCounts gathers the results under the detectors' names, and UpdateGoalCounts writes
 * them into the goals that ask for everything. Both accept a null board, in which case one is
 * built from the level's state.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "MatchGame/Mechanics/Areas/SpreaderGoal.h"
#include "MatchGame/Simulator/Simulator.h"

// Counts how many blocks of each goal a board has.
namespace LevelEditor {

using namespace MatchGame;
using GoalEditing = PexlarProjectHelpers_LevelEditing;

namespace {

// Only the first entry is looked at, and its block definition goes before its modifier. An empty
// result makes the caller leave the goal out.
std::string KindOf(const BlockDetector &detector) {
    const BlockDetector::Block *const first = detector.blocks.empty() ? nullptr : &detector.blocks.front();
    if (first && first->definition)
        return first->definition->Name();
    return first && first->modifier ? first->modifier->Name() : "";
}

// Adds up the area of each matching block's first variant, so two blocks of 2 by 3 cells give 12.
// A block without variants or without a variant definition adds nothing.
int32_t CountCells(const BoardModel &board, std::string_view kind) {
    int32_t count = 0;
    board.ForEachBlock([&](const BlockModel &block) {
        const VariantDefinition *const look = block.variants.empty() ? nullptr : block.variants[0].Definition();
        if (block.name.Text() == kind && look)
            count += look->gridSize.x * look->gridSize.y;
    });
    return count;
}

// Only parts with an Origin value above 0 count, so the other parts of a long block add nothing.
int32_t CountOrigins(const BoardModel &board, std::string_view kind) {
    int32_t count = 0;
    board.ForEachBlock([&](const BlockModel &block) {
        count += block.name.Text() == kind && block.GetDataField(BlockDataField::Key::Origin, true) > 0;
    });
    return count;
}

// Counts the cells to which the player can still spread the goal's cover. Only SpreaderGoal knows them.
int32_t CountCoverable(const BoardStateDefinition &state, const BoardModel &board) {
    // The simulator is built just to reach its mechanic. If the level's game has no SpreaderGoal,
    // the count is 0.
    const std::unique_ptr<Simulator> game = state.CreateSimulator({.blockGoalSet = state.CreateBlockGoalSet()});
    const auto *const spreader = game->GetMechanic<SpreaderGoal>();
    // The const_cast is safe, as the mechanic doesn't change the board.
    return spreader ? spreader->NumSpreaderGoalsLeft(const_cast<BoardModel &>(board)) : 0;
}

int32_t CountDetected(const BoardModel &board, const BlockDetector &detector) {
    const Properties &properties = board.GetProperties();
    constexpr auto eachLayer = Properties::Key::CollectGoalEachStack;
    int32_t count = 0;
    board.ForEachBlock([&](const BlockModel &block) {
        // With the property set, a block with 3 hit points counts as 3, otherwise as 1.
        if (detector.Detect(block.name, block.VariantIndex())) {
            count += properties.GetBoolFromBlockName(block.name, eachLayer) ? block.GetHp(false) : 1;
            // Leaves only the lambda, so the walk goes on with the next block. The modifiers of a
            // block that was detected itself aren't counted on top.
            return;
        }
        // Each matching modifier counts by itself. One with 2 hit points and the property set, and
        // another without the property, add 2 + 1 = 3.
        for (const ModifierVariant &modifier : block.modifiers) {
            if (detector.DetectModifier(modifier.name))
                count += properties.GetBoolFromModifierName(modifier.name, eachLayer) ? modifier.variant.hp : 1;
        }
    });
    return count;
}

}

GoalEditing::GoalCounts GoalEditing::GetBoardGoalCounts(const BoardStateDefinition &state, const BoardModel *board,
                                                        std::string_view context) {
    // Holds the board built here, if there is one. It must live as long as the reference counted
    // below, which may point to it.
    const std::unique_ptr<BoardModel> own = board ? nullptr : CreateWholeBoard(state);
    const HouseRules::Names &names = HouseRules::Current().names;
    GoalCounts counts;
    if (!board && !own)
        return counts;
    const BoardModel &counted = board ? *board : *own;
    for (const BlockGoal &goal : state.blockGoalSet.Goals()) {
        const std::string kind = goal.blockDetector ? KindOf(*goal.blockDetector) : "";
        if (kind.empty())
            continue;
        // The first match decides, so a kind that is named as the cover is counted by cells even
        // if it is also among the long blocks.
        const int32_t count = kind == names.cover                ? CountCells(counted, kind)
                              : Includes(names.longBlocks, kind) ? CountOrigins(counted, kind)
                              : kind == names.spreadCover        ? CountCoverable(state, counted)
                                                                 : CountDetected(counted, *goal.blockDetector);
        // The counts are keyed by the detector's name. If two goals share a name, the first count
        // stays and the second is only logged.
        if (!counts.emplace(goal.blockDetector->Name(), count).second)
            Norvex::Services::GetLogger<GoalEditing>().Error("Duplicate block detector {0}: {1}", context,
                                                             goal.blockDetector->Name());
    }
    return counts;
}

bool GoalEditing::UpdateGoalCounts(BoardStateDefinition &state, const BoardModel *board) {
    // Returns before the costly part, as counting may build a board and a simulator.
    if (std::ranges::none_of(std::as_const(state.blockGoalSet).Goals(), &BlockGoal::collectAll))
        return false;
    bool hasChanged = false;
    const GoalCounts counts = GetBoardGoalCounts(state, board);
    for (BlockGoal &goal : state.blockGoalSet.Goals()) {
        // Goals that don't collect everything, or have no detector, get the end iterator and keep
        // the count they have.
        const auto count =
            goal.collectAll && goal.blockDetector ? counts.find(goal.blockDetector->Name()) : counts.end();
        // Stores the new count and compares the old one with it: 10 becoming 12 is a change, 12
        // staying 12 isn't. The |= doesn't stop at the first change, so the remaining goals are
        // updated too.
        if (count != counts.end())
            hasChanged |= std::exchange(goal.count, count->second) != count->second;
    }
    return hasChanged;
}

}
