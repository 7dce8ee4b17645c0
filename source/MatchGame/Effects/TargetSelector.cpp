/*
 * Scores the cells of a board by configured rules and hands them out one at a time, best first.
 * The first request after a Reset makes GatherTargets visit the cells, collect block ids and
 * scores in two flat lists, and sort the cells. GetValidTarget then walks the sorted cells with
 * lastTarget as its cursor and checks each one against the board as it is now. Initialize or
 * CopyFrom must run before that, since they supply the scene and the rules. Rules are switched,
 * scored and compared only while gathering, so a change to one has no effect until the next Reset.
 */
#include "MatchGame/Effects/TargetSelector.h"

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace MatchGame {

using Key = Properties::Key;

// Without a simulator no block counts as protected, and in IsGameOver no game counts as over.
bool TargetScene::IsProtected(const BlockModel &block) const {
    return simulator && simulator->HasProtectedBlockKey(block);
}
bool TargetScene::IsGameOver() const { return simulator && simulator->GetBoolData(Simulator::DataKey::GameOver); }
bool TargetScene::HasBlock(const Vector2Int &gridKey, const BlockDefinition &kind) const {
    const BlockModel *block = BlockAt(gridKey, kind.DefaultDepth());
    return block && block->name == kind.Id();
}

// --- Target locations ---

bool TargetLocation::IsValid() const {
    // Looks the ids up afresh, because blocks may have gone since the search. One remaining block
    // on a cell with DisableTargeting rules out the whole location, while missing blocks are just
    // skipped. An empty list returns false without touching boardModel, which may be null then.
    bool hasTarget = false;
    for (const BlockId id : targets) {
        const BlockModel *block = boardModel->Find(id);
        if (block && boardModel->GetBoolFromTileModel(block->cubeKey, Key::DisableTargeting))
            return false;
        hasTarget |= block != nullptr;
    }
    return hasTarget;
}

std::string TargetLocation::ToString() const {
    std::vector<std::string> names;
    for (const BlockId id : targets) {
        if (const BlockModel *block = boardModel->Find(id))
            names.push_back(block->name.Text());
    }
    return CellText(gridKey) + ": targets: [" + Join(", ", names) + "]";
}

// --- Selecting targets ---

void TargetSelector::Initialize(const TargetScene &newScene) {
    // The scene has to be set before the rules are created. They are handed this member itself,
    // and those based on TargetRuleOf keep a reference to it.
    scene = newScene;
    rules.clear();
    CreateRules();
    hasGathered = false;
    lastTarget = -1;
}

// Puts the rules of all three settings lists into one vector and notes where each list begins and
// ends. Null entries are left out, so a range can be shorter than its list.
void TargetSelector::CreateRules() {
    auto create = [&](const std::vector<Ref<TargetRuleDefinition>> &definitions, RuleRange &range) {
        range.begin = rules.size();
        for (const Ref<TargetRuleDefinition> &definition : definitions) {
            if (definition)
                rules.push_back(definition->Create(scene));
        }
        range.end = rules.size();
    };
    create(settings.targetRules, targetRules);
    create(settings.primaryRules, primaryRules);
    create(settings.fallbackRules, fallbackRules);
    // Maps each rule to the first rule of the same name, so rules named A, B, A get the slots 0,
    // 1, 0. What A gives as a target rule thus also counts where A sorts as a primary rule.
    scoreOfRule.clear();
    for (const std::unique_ptr<TargetRule> &rule : rules) {
        const auto first =
            std::find_if(rules.begin(), rules.end(), [&](const auto &other) { return other->Name() == rule->Name(); });
        scoreOfRule.push_back(static_cast<uint16_t>(first - rules.begin()));
    }
}

// Both selectors must have the same settings: only the number of rules is compared, and their
// states are copied index by index. The cursor and the sorted cells come along, so the copy goes
// on where the source stands.
void TargetSelector::CopyFrom(const TargetSelector &source, const TargetScene &newScene) {
    scene = newScene;
    // This selector may still have its rules from an earlier call.
    if (rules.size() != source.rules.size()) {
        rules.clear();
        CreateRules();
    }
    for (size_t i = 0; i < rules.size(); i++)
        rules[i]->CopyState(*source.rules[i]);
    hasGathered = source.hasGathered;
    lastTarget = source.lastTarget;
    depths = source.depths;
    locations = source.locations;
    targets = source.targets;
    scores = source.scores;
}

// Of the gathered lists, only this one holds block ids.
void TargetSelector::Visit(KeptBlocks &kept) { kept(targets); }

void TargetSelector::Reset() {
    hasGathered = false;
    lastTarget = -1;
}

// Counts the cells after the cursor whether they are valid or not. So true doesn't promise that
// GetValidTarget will find one.
bool TargetSelector::HasMoreTargets() {
    if (!hasGathered)
        GatherTargets();
    return lastTarget < static_cast<int32_t>(locations.size()) - 1;
}

TargetLocation TargetSelector::GetValidTarget(int32_t total) {
    if (!hasGathered)
        GatherTargets();
    for (int32_t i = lastTarget + 1; i < static_cast<int32_t>(locations.size()); i++) {
        const TargetLocation location = LocationOf(locations[i]);
        const bool isValid = location.IsValid();
        // A target that was rejected at random doesn't move `lastTarget`. So the next call tries it again, unless a
        // later location has moved `lastTarget` past it.
        if (isValid && IsRejected(location, total))
            continue;
        // Moves past invalid cells, too, so they aren't checked again before the next search.
        lastTarget = i;
        if (isValid)
            return location;
    }
    return {};
}

// A location is rejected as soon as one of its blocks fails its draw. Numbers are drawn from the
// board's own generator, and only for blocks that have an entry in targetChances.
bool TargetSelector::IsRejected(const TargetLocation &location, int32_t total) const {
    for (const BlockId id : location.targets) {
        const BlockModel *block = settings.targetChances.empty() ? nullptr : scene.boardModel->Find(id);
        for (const BlockTargetChance &chance : settings.targetChances) {
            if (!block || IdOf(chance.block) != block->name)
                continue;
            // The threshold is the probability that all of `total` tries fail. With a chance of
            // 0.25 and a total of 2 it is 0.75 * 0.75 = 0.5625, so the block is turned down a
            // little more than half the time.
            float threshold = 1;
            for (int32_t i = 0; i < total; i++)
                threshold *= 1 - chance.chance;
            if (scene.boardModel->random.NextFloat() < threshold)
                return true;
            // Only the first entry for a kind of block counts.
            break;
        }
    }
    return false;
}

// Cuts the cell's part out of the flat list. With two depths each cell has room for 3 ids, so
// place 4 starts at index 12. It must be the place and not the position in `locations`, because
// sorting moves the locations but not their ids.
TargetLocation TargetSelector::LocationOf(const Location &location) const {
    const size_t room = depths.size() + 1;
    return {.boardModel = scene.boardModel,
            .gridKey = location.gridKey,
            .targets = std::span(targets).subspan(location.place * room, location.targetCount),
            .isPrimaryTarget = location.isPrimaryTarget};
}

// --- Gathering targets ---

void TargetSelector::GatherTargets() {
    hasGathered = true;
    lastTarget = -1;
    // The depths must be known first, since they decide how much room each cell gets in `targets`.
    GatherDepths();
    for (const std::unique_ptr<TargetRule> &rule : rules)
        rule->Reset();

    const Vector2Int size = scene.boardModel->GridSize();
    const size_t count = static_cast<size_t>(size.x) * size.y;
    locations.clear();
    targets.assign(count * (depths.size() + 1), BlockId());
    scores.assign(count * rules.size(), 0);
    for (int32_t y = 0; y < size.y; y++) {
        for (int32_t x = 0; x < size.x; x++) {
            Location &location = locations.emplace_back();
            location.gridKey = {x, y};
            // Fixed before the shuffle, as it ties the cell to its ids and scores. Being 16 bits
            // wide, it can tell 65536 cells apart.
            location.place = static_cast<uint16_t>(locations.size() - 1);
            if (GatherPrimary(location))
                GatherFallback(location);
            // Kept for the sorting only. GetValidTarget checks again.
            location.isValid = LocationOf(location).IsValid();
        }
    }
    // The shuffled position is stored as a tie-breaker before sorting. Drawing random numbers
    // inside the comparison would make it inconsistent, which std::sort doesn't allow.
    ShuffleList(locations, scene.boardModel->random);
    for (size_t i = 0; i < locations.size(); i++)
        locations[i].order = static_cast<uint16_t>(i);
    std::sort(locations.begin(), locations.end(), [&](const Location &a, const Location &b) { return IsBefore(a, b); });
}

void TargetSelector::GatherDepths() {
    depths.clear();
    // The default depth must stay at the front: GatherPrimary and GatherFallback find it with
    // depths.front().
    depths.push_back(DepthOf(settings.DefaultDepth));
    for (const std::unique_ptr<TargetRule> &rule : rules) {
        if (rule->enabled)
            rule->GatherDepths(depths);
    }
}

bool TargetSelector::GatherPrimary(Location &location) {
    const BoardModel &board = *scene.boardModel;
    for (const int32_t depth : depths) {
        const Vector3Int cubeKey(location.gridKey, depth);
        BlockModel *block = board.TryGetBlockModel(cubeKey);
        // A cell without a block at the default depth gets no primary target, whatever lies at the
        // other depths. The result is still true, so GatherFallback can look at the intercept
        // depth.
        if (!block && depth == depths.front())
            break;
        if (!block)
            continue;
        // One such block spoils the cell, so targets already found at earlier depths are dropped
        // as well.
        if (board.GetProperties().GetBoolFromBlockName(block->name, Key::DisableTargeting)) {
            Clear(location);
            location.isPrimaryTarget = false;
            return false;
        }
        // A block becomes a primary target if at least one target rule gives it something other
        // than 0. Protected blocks are skipped before they can add to the cell's scores.
        if (scene.IsProtected(*block) || !Score(targetRules, *block, cubeKey, location))
            continue;
        location.isPrimaryTarget = true;
        Add(location, *block);
        // Scores of several blocks on a cell add up in the same slots.
        Score(primaryRules, *block, cubeKey, location);
    }
    return true;
}

// Also runs for cells that already have primary targets, because the property checks apply to
// them, too.
void TargetSelector::GatherFallback(Location &location) {
    const BoardModel &board = *scene.boardModel;
    Vector3Int cubeKey(location.gridKey, depths.front());
    const int32_t interceptDepth = board.GetIntFromTileModel(cubeKey, Key::InterceptDepth, true);
    // A negative value means that no other depth takes the hit, so the default depth stays.
    if (interceptDepth >= 0)
        cubeKey.z = interceptDepth;
    BlockModel *block = board.TryGetBlockModel(cubeKey);
    if (!block || scene.IsProtected(*block) || board.GetBoolFromTileModel(cubeKey, Key::DisableTargeting))
        return;
    // Removes the primary targets as well. The cell is left without ids and is therefore invalid.
    if (!PassesChecks(*block))
        return Clear(location);
    const std::span<const BlockId> present = LocationOf(location).targets;
    if (std::find(present.begin(), present.end(), block->Id()) != present.end())
        return;
    // Unlike a primary target, a fallback block is added even if its rules give it 0. They only
    // affect its place in the order.
    Add(location, *block);
    Score(fallbackRules, *block, cubeKey, location);
}

// Can't run into the next cell's room: GatherPrimary adds at most one block per depth, and
// GatherFallback at most one more.
void TargetSelector::Add(Location &location, const BlockModel &block) {
    targets[location.place * (depths.size() + 1) + location.targetCount++] = block.Id();
}

// The old ids may stay behind the count, but the scores must go back to 0 because Score adds to
// them.
void TargetSelector::Clear(Location &location) {
    location.targetCount = 0;
    std::fill_n(scores.begin() + static_cast<ptrdiff_t>(location.place * rules.size()), rules.size(), 0.0f);
}

bool TargetSelector::Score(const RuleRange &range, BlockModel &block, const Vector3Int &cubeKey,
                           const Location &location) {
    bool hasScored = false;
    for (size_t i = range.begin; i < range.end; i++) {
        if (!rules[i]->enabled)
            continue;
        const int32_t value = rules[i]->GetComparisonValue(block, cubeKey);
        scores[location.place * rules.size() + scoreOfRule[i]] += static_cast<float>(value);
        // Negative values count as well. Looking at the sum instead would miss values that cancel
        // out, such as 5 and -5.
        hasScored |= value != 0;
    }
    return hasScored;
}

// An empty list of checks lets every block pass.
bool TargetSelector::PassesChecks(BlockModel &block) const {
    return std::all_of(
        settings.propertyChecks.begin(), settings.propertyChecks.end(),
        [&](const PropertyKeyValue &check) { return scene.boardModel->GetInt(block, check.key) == check.value; });
}

// Valid cells come first, then primary targets, then the rules decide in their listed order. A
// later rule matters only if the earlier ones tie: with higher scores first, 5 and 3 beats 5 and
// 2. Disabled rules count as ties.
bool TargetSelector::IsBefore(const Location &a, const Location &b) const {
    if (a.isValid != b.isValid)
        return a.isValid;
    if (a.isPrimaryTarget != b.isPrimaryTarget)
        return a.isPrimaryTarget;
    // Both cells are of the same sort here, so looking at one is enough to pick the rules.
    const RuleRange &range = a.isPrimaryTarget ? primaryRules : fallbackRules;
    for (size_t i = range.begin; i < range.end; i++) {
        const size_t score = scoreOfRule[i];
        const int32_t result = rules[i]->enabled ? rules[i]->CompareScore(scores[a.place * rules.size() + score],
                                                                          scores[b.place * rules.size() + score])
                                                 : 0;
        if (result != 0)
            return result < 0;
    }
    return a.order < b.order;
}

// Uses nothing but the settings, so it works before Initialize. Only the target rules count, not
// those that merely sort.
float TargetSelector::GetBoardRanking(const BlockerSet &blockerSet, const BlockGoalSet &blockGoalSet) const {
    float ranking = 0;
    for (const Ref<TargetRuleDefinition> &rule : settings.targetRules) {
        if (rule)
            ranking += rule->GetBoardRanking(blockerSet, blockGoalSet);
    }
    return ranking;
}

void BlockTargetChance::Describe(TypeDescription<BlockTargetChance> type) {
    type.Fields<&BlockTargetChance::block, &BlockTargetChance::chance>();
}

void TargetRuleDefinition::Describe(TypeDescription<TargetRuleDefinition> type) {
    type.Base<NamedAsset>()
        .Fields<&TargetRuleDefinition::rankingWeight, &TargetRuleDefinition::boardCountRankingWeight>();
}

void TargetSelector::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::targetChances, &Settings::propertyChecks, &Settings::targetRules, &Settings::primaryRules,
                &Settings::fallbackRules, &Settings::DefaultDepth>();
}

void TargetSelectorDefinition::Describe(TypeDescription<TargetSelectorDefinition> type) {
    type.Base<NamedAsset>().Fields<&TargetSelectorDefinition::prototype>();
}
DESCRIBED_TYPE(TargetSelectorDefinition, "MatchGame.TargetSelectorDefinition")

}
