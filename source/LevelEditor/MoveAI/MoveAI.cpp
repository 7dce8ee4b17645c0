/*
 * Picks a move by playing the candidates on a copy of the board and keeping the one with the
 * highest total score. Setup must run first: it keeps a pointer to the real simulator, which has
 * to stay alive until Cleanup, and gathers the targets, goals and collectors. GetBestMove then
 * either draws a move at random or lets BeginSearch choose the candidates, which Try simulates and
 * rates one by one. With a callback the tries are spread over frames, otherwise they run at once.
 * Both ways write to the same members, so a new search or setup first stops the running one.
 */
#include "LevelEditor/MoveAI/MoveAI.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Random.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"

#include <numeric>

// The search for a move. MoveScoring.cpp rates what a move has done.
namespace LevelEditor {

using namespace MatchGame;

// Whether the move has two cells. A tap may have only one.
static bool HasTwoCells(const MoveAI::Move &move) { return move[1].x >= 0; }

float MoveAI::MoveQualityInfo::TotalQuality() const {
    // The start value must be a float: with an integer 0 the sum would be cut to a whole number at
    // each step.
    return std::accumulate(qualityValues.begin(), qualityValues.end(), 0.0F);
}

// Gives the used share of the moves, from 0 to 1. With a baseline of 20, a padding of 3 and 8
// moves left, 5 count as left, and the result is 1 - 5/20 = 0.75. With 28 left it would be -0.25,
// which is clamped to 0.
float MoveAI::LevelProgressInfo::GetMoveCompletePct() const {
    const auto left = static_cast<float>(std::max(currentMoveCount - extraMovesPadding, 0));
    return Math::Clamp01(1 - left / static_cast<float>(baselineLevelMoveCount));
}

MoveAI::MoveAI(const MoveAISettings *settings) : aiSettings(settings) {
    if (!settings)
        return;
    AiQuality = settings->defaultAiQuality;
    SingleTapBreakerTrigger = settings->singleTapBreakerTrigger;
    for (const TargetInfo &created : settings->createdBreakerQuality)
        createdBlockQualityMap.Add(IdOf(created.targetDefinition), created);
    const auto addCombo = [&](NameId first, NameId second, const MoveAISettings::ComboInfo &combo) {
        Combos *const found = bonusComboMap.Find(first);
        Combos &combos = found ? *found : bonusComboMap.Add(first, {});
        // A pair that is configured twice is an error in the settings and stops the construction,
        // instead of one entry quietly hiding the other.
        if (std::ranges::count(combos, second, &Combos::value_type::first))
            throw DuplicateKeyError(first.Text() + second.Text());
        combos.emplace_back(second, combo);
    };
    for (const MoveAISettings::ComboInfo &combo : settings->comboQuality) {
        const NameId first = IdOf(combo.breakerDefinition1), second = IdOf(combo.breakerDefinition2);
        addCombo(first, second, combo);
        // Combos are stored in both directions, so a lookup can start from either block. A combo
        // of two equal blocks is added once, as the second time would throw as a duplicate.
        if (first != second)
            addCombo(second, first, combo);
    }
}

MoveAI::~MoveAI() {
    EndLife();
    Cleanup();
}

void MoveAI::Cleanup() {
    // The search goes first, as its routine uses the simulators that are dropped below.
    search.Stop();
    goalListener = nullptr;
    boardSimulator = nullptr;
    originalSimulator = nullptr;
}

// The quality serves as an index into the configured levels. One without an entry gets
// default-constructed settings.
const MoveAISettings::AIQualitySettings &MoveAI::Level() const {
    static const MoveAISettings::AIQualitySettings allMoves;
    const auto &levels = aiSettings->aiQualitySettings;
    return size_t(AiQuality) < levels.size() ? levels[size_t(AiQuality)] : allMoves;
}

// --- The board ---

void MoveAI::CopyTargets(Simulator &simulator) {
    boardElementTargetMap.Clear();
    // An entry without a definition is the fallback for blocks and modifiers that have no entry of
    // their own. If there are several, the last one counts.
    const TargetInfo *usual = nullptr;
    for (const TargetInfo &target : aiSettings->boardElementTargets) {
        // The map gets clones, so changes made for one level don't reach the settings asset.
        if (target.targetDefinition)
            boardElementTargetMap.Add(IdOf(target.targetDefinition), target.Clone());
        else
            usual = &target;
    }
    const auto addUsual = [&](const auto &kinds) {
        for (const auto &kind : kinds) {
            if (usual && kind && !boardElementTargetMap.Find(kind->Id()))
                boardElementTargetMap.Add(kind->Id(), usual->Clone());
        }
    };
    addUsual(simulator.Board().Definition().blockDefinitions);
    addUsual(simulator.Board().Definition().modifierDefinitions);
    // This comes last, so the injected code receives a map that already contains the fallback
    // entries.
    if (aiSettings->injectTargetInfoOverrideRPC.IsValid()) {
        const auto param = std::make_shared<TargetInfoInjectParam>(boardElementTargetMap, simulator);
        aiSettings->injectTargetInfoOverrideRPC.ExecuteStatic({Value::Box(param)});
    }
}

void MoveAI::Setup(Simulator &simulator, int32_t seed) {
    search.Stop();
    // With -1 the seed is drawn from a copy of the board's generator, so the board's own random
    // sequence doesn't move on. The randomizer is set even without settings, as the random choice
    // needs it too.
    randomizer.emplace(seed == -1 ? int32_t(RandomGenerator(simulator.Board().random).NextWord()) : seed);
    if (!aiSettings)
        return;
    CopyTargets(simulator);
    unaffectedByBreakerList.clear();
    for (const TargetInfo &target : aiSettings->boardElementTargets) {
        if (!target.affectedByBreakers)
            unaffectedByBreakerList.push_back(IdOf(target.targetDefinition));
    }
    // A random choice uses none of what follows, and GetBestMove checks the quality again before
    // it evaluates.
    if (AiQuality == AIQuality::Random)
        return;

    originalSimulator = &simulator;
    const BoardModel &board = simulator.Board();
    defaultDepth = board.Definition().DefaultBoardDepth();
    goalListener = std::make_unique<Target>();
    hasRealGoalCompleted = false;
    if (BlockGoalSet *const goals = simulator.GetBlockGoalSet()) {
        for (BlockGoal &goal : goals->Goals())
            // The callback runs in the middle of a turn, so it only sets a flag. The next search then looks at the
            // goals.
            goal.onComplete.Append({goalListener.get(), [this](bool complete) { hasRealGoalCompleted |= complete; }});
    }
    if (!boardSimulator)
        boardSimulator = std::make_unique<Simulator>();
    SetupFixedPerBlockMultipliers();
    CollectCollectors(board);
    createdComboGlobalMultiplier = 1;
    numNonEmptyBoardTiles =
        static_cast<int32_t>(std::ranges::count_if(board.Tiles(), [](const TileModel &tile) { return !tile.isEmpty; }));
}

// Lists the blocks that may get their own multiplier. Collectors start with 2, portal inlets and
// conveyors with 1. The isCollector flag matters later, as FindClosestCollectors passes over the
// other two kinds.
void MoveAI::CollectCollectors(const BoardModel &board) {
    const MoveAISettings::PerBlockDefinitions &kinds = aiSettings->perBlockDefinitionHelpers;
    collectorList.clear();
    const auto add = [&](const Ref<BlockDefinition> &kind, float multiplier) {
        if (!kind)
            return;
        boardBlockList.clear();
        board.GetBlocksWithName(kind->Id(), boardBlockList);
        for (const BlockModel *block : boardBlockList)
            collectorList.push_back({.blockKey = block->key,
                                     .block = block->Id(),
                                     .gridKey = block->GridKey(),
                                     .isCollector = kind == kinds.collectorDefinition,
                                     .multiplier = multiplier,
                                     .cachedMultipler = multiplier});
    };
    add(kinds.collectorDefinition, 2);
    add(kinds.portalInletDefinition, 1);
    add(kinds.conveyorDefinition, 1);
}

// Looks in the layer that Setup took from the board's definition. A position outside the board
// gives null instead of a failed lookup, so callers must check the result.
BlockModel *MoveAI::BlockAt(const BoardModel &board, const Vector2Int &gridKey, bool direct) const {
    const Vector3Int cubeKey(gridKey, defaultDepth);
    return board.HasKey(cubeKey) ? board.GetBlockModel(cubeKey, direct) : nullptr;
}

// --- The search ---

const DualVector2 *MoveAI::GetBestMove(std::vector<Move> &possibleMoves, IBoardController &boardController,
                                       LevelProgressInfo &progressInfo, std::vector<MoveQualityInfo> *debugInfo,
                                       GetBestMoveCallback callback) {
    // The caller's progress info is updated here, as the strategy is chosen by the number of moves
    // left. Without a current board there is no definition, and the choice is made at random.
    progressInfo.currentMoveCount = boardController.GetCurrentMoveCount();
    BoardController *const board = boardController.CurrentBoard();
    return GetBestMove(possibleMoves, progressInfo, board ? &board->GetSimulator().Board().Definition() : nullptr,
                       debugInfo, std::move(callback));
}

const DualVector2 *MoveAI::GetBestMove(std::vector<Move> &possibleMoves, const LevelProgressInfo &progressInfo,
                                       const BoardDefinition *boardDef, std::vector<MoveQualityInfo> *debugInfo,
                                       GetBestMoveCallback callback) {
    // A running search writes to bestMove and the candidate list, which are about to be reused.
    search.Stop();
    if (possibleMoves.empty()) {
        if (callback)
            callback(nullptr, debugInfo);
        return nullptr;
    }
    bestMove = NO_MOVE;
    // Evaluating needs the settings, a simulator from Setup, a board definition and at least one
    // target. If one of them is missing, a move is still returned, but a random one.
    const bool mayEvaluate = aiSettings && originalSimulator && boardDef && AiQuality != AIQuality::Random &&
                             !boardElementTargetMap.IsEmpty();
    if (!mayEvaluate) {
        ChooseAtRandom(possibleMoves, debugInfo);
        if (callback)
            callback(&bestMove, debugInfo);
        return &bestMove;
    }
    BeginSearch(possibleMoves, progressInfo);
    if (callback) {
        search = TryOverFrames(debugInfo, std::move(callback));
        Norvex::Services::Async()->StartRoutine(search);
    } else {
        // Combos that depend on the direction of the swap are in the list both ways.
        for (const BasicMoveQualityInfo &candidate : possibleQualifiedMoves)
            Try(candidate.move, debugInfo);
    }
    // The pointer leads to a member that the next search overwrites. With a callback the search
    // may still be running at this point, so the move is final only when the callback comes, and
    // debugInfo must stay alive until then.
    return &bestMove;
}

Routine MoveAI::TryOverFrames(std::vector<MoveQualityInfo> *debugInfo, GetBestMoveCallback callback) {
    const int32_t batch = std::abs(aiSettings->asyncGetMoveBatchNum);
    int32_t moveNum = 0;
    for (size_t i = 0; i < possibleQualifiedMoves.size(); ++i) {
        const Move move = possibleQualifiedMoves[i].move;
        if (!HasTwoCells(move))
            continue;
        // The wait comes before the move that completes a batch: with 3, two moves are tried, then
        // three in each later frame. With 1 there is a wait before each move, and with 0 the whole
        // search runs without a pause.
        if (batch > 0 && ++moveNum % batch == 0)
            co_await NextFrame();
        Try(move, debugInfo);
    }
    callback(&bestMove, debugInfo);
}

// Works on the caller's own list, which is left shuffled and without the moves taken from its end.
void MoveAI::ChooseAtRandom(std::vector<Move> &possibleMoves, std::vector<MoveQualityInfo> *debugInfo) {
    if (randomizer)
        ShuffleList(possibleMoves, *randomizer);
    if (debugInfo) {
        for (const Move &move : possibleMoves) {
            if (HasTwoCells(move))
                debugInfo->push_back({.move = {move[0], move[1]}});
        }
    }
    // Moves with one cell are thrown away until one with two is found. If there is none, the list
    // ends up empty and bestMove stays NO_MOVE.
    while (!possibleMoves.empty() && bestMove == NO_MOVE) {
        if (HasTwoCells(possibleMoves.back()))
            bestMove = {possibleMoves.back()[0], possibleMoves.back()[1]};
        possibleMoves.pop_back();
    }
}

void MoveAI::BeginSearch(const std::vector<Move> &possibleMoves, const LevelProgressInfo &progressInfo) {
    const BoardModel &board = originalSimulator->Board();
    // Reads and clears the flag in one step. A completed goal changes what is worth hitting, so
    // the multipliers and targets are built again, but once per completion and not for each
    // search.
    if (std::exchange(hasRealGoalCompleted, false)) {
        SetupFixedPerBlockMultipliers();
        CopyTargets(*originalSimulator);
    }
    // A total has to be above this to be chosen. If no candidate gets there, bestMove stays
    // NO_MOVE.
    bestQuality = -1000;
    UpdatePerBlockMultipliers(board);
    UpdateCreatedComboGlobalMultiplier(board);

    possibleQualifiedMoves.clear();
    for (const Move &move : possibleMoves)
        possibleQualifiedMoves.push_back({.move = move});
    UpdatePossibleMoves();

    strategyMultipliers.reset();
    // Strategies depend on how far the level has progressed. Without one, strategyMultipliers
    // stays empty and createdComboGlobalMultiplier isn't applied here.
    const MoveAISettings::StrategyInfo *const strategy =
        UseStrategy ? Level().FindStrategy(progressInfo.GetMoveCompletePct()) : nullptr;
    if (strategy) {
        strategyMultipliers = strategy->GenerateMultiplierLookup();
        (*strategyMultipliers)[size_t(MoveQuality::CreatedCombos)] *= createdComboGlobalMultiplier;
    }
    FindClosestCollectors();
    // One seed for all moves, so that none is luckier than the others.
    searchSeed = randomizer->NextInt(0, std::numeric_limits<int32_t>::max());
}

void MoveAI::FindClosestCollectors() {
    // Cleared before the early return, so no collectibles of the previous search remain when there
    // is nothing to collect.
    originalCollectibleList.clear();
    const Ref<BlockDefinition> &kind = aiSettings->perBlockDefinitionHelpers.collectibleDefinition;
    if (!kind || collectorList.empty())
        return;
    const BoardModel &board = originalSimulator->Board();
    // Collectors may have moved, so their positions are updated.
    for (PerBlockMultiplierInfo &collector : collectorList) {
        // A collector that is no longer found keeps its last known position.
        if (const BlockModel *const block = board.Find(collector.block))
            collector.gridKey = block->GridKey();
    }
    boardBlockList.clear();
    board.GetBlocksWithName(kind->Id(), boardBlockList);
    for (const BlockModel *block : boardBlockList) {
        Collectible collectible{block->key, block->GridKey(), {}};
        // Distances are compared as squares, which saves the root: an offset of (3, 4) gives 25.
        // The start value also excludes collectors whose square is 1000 or more, so 31 cells in a
        // straight line (961) still count and 32 (1024) don't. Of two equally close collectors the
        // first one stays.
        int32_t closest = 1000;
        for (const PerBlockMultiplierInfo &collector : collectorList) {
            const Vector2Int way = collector.gridKey - collectible.gridKey;
            const int32_t distance = way.x * way.x + way.y * way.y;
            if (!collector.isCollector || distance >= closest)
                continue;
            closest = distance;
            collectible.closestCollector = collector.gridKey;
        }
        originalCollectibleList.push_back(collectible);
    }
}

// --- Candidates ---

void MoveAI::UpdatePossibleMoves() {
    const auto count = static_cast<int32_t>(possibleQualifiedMoves.size());
    // With 40 moves, a share of 0.25 and a minimum of 5, the limit is 10; a minimum of 12 would
    // raise it to 12. A limit of 0 means that no move is dropped.
    const int32_t limit =
        std::max(static_cast<int32_t>(Level().maxMovesPct * static_cast<float>(count)), Level().minMoves);
    if (limit > 0 && limit < count)
        Prune(limit);
    // Added after pruning, so the reversed moves aren't drawn away, and the list may become longer
    // than the limit.
    AddReversedCombos();
}

// Keeps the moves with the best specials. The remaining places are drawn by lot.
void MoveAI::Prune(int32_t limit) {
    const BoardModel &board = originalSimulator->Board();
    const auto worth = [&](const BlockModel *block) {
        const TargetInfo *const created = block ? createdBlockQualityMap.Find(block->name) : nullptr;
        return created ? created->baseWeight : 0;
    };
    for (BasicMoveQualityInfo &candidate : possibleQualifiedMoves) {
        const auto &[first, second] = candidate.move;
        if (first == second)
            continue;
        // The blocks found here are kept in the candidate, which spares AddReversedCombos a second
        // lookup.
        candidate.block1 = BlockAt(board, first, true);
        candidate.quality = worth(candidate.block1);
        if (HasTwoCells(candidate.move)) {
            candidate.block2 = BlockAt(board, second, true);
            candidate.quality += worth(candidate.block2);
        }
    }
    // Sorts by insertion, as the library's stable sort allocates memory.
    for (auto next = possibleQualifiedMoves.begin(); next != possibleQualifiedMoves.end(); ++next) {
        // The search returns the place behind entries of equal quality, so these keep their order.
        const auto place = std::upper_bound(possibleQualifiedMoves.begin(), next, *next,
                                            [](const auto &a, const auto &b) { return a.quality > b.quality; });
        std::rotate(place, next, next + 1);
    }
    // The list is sorted in descending order, so everything from here on has no special of
    // positive weight.
    const auto rest = std::ranges::find_if(
        possibleQualifiedMoves, [](const BasicMoveQualityInfo &candidate) { return candidate.quality <= 0; });
    // With qualities 3, 1, 0, 0 and a limit of 3, the first two are kept and the third place is
    // drawn from the two zeros. If no move has a positive quality, or if all have one, nothing is
    // kept in advance and all places are drawn.
    const bool areAllAlike = rest == possibleQualifiedMoves.begin() || rest == possibleQualifiedMoves.end();
    const int32_t kept = areAllAlike ? 0 : std::min(static_cast<int32_t>(rest - possibleQualifiedMoves.begin()), limit);
    if (kept < limit) {
        std::span others(possibleQualifiedMoves.begin() + kept, possibleQualifiedMoves.end());
        ShuffleList(others, *randomizer);
    }
    possibleQualifiedMoves.resize(size_t(limit));
}

void MoveAI::AddReversedCombos() {
    const BoardModel &board = originalSimulator->Board();
    // The count is taken beforehand, as the loop appends to the list and mustn't reverse the moves
    // it has just added.
    const size_t count = possibleQualifiedMoves.size();
    for (size_t i = 0; i < count; ++i) {
        // This has to be a copy: push_back below may move the list's memory, and references into
        // it would then dangle.
        const BasicMoveQualityInfo candidate = possibleQualifiedMoves[i];
        const auto &[first, second] = candidate.move;
        if (first == second || !HasTwoCells(candidate.move))
            continue;
        // The blocks are missing here if pruning wasn't needed, so they are looked up now.
        const BlockModel *const block1 = candidate.block1 ? candidate.block1 : BlockAt(board, first, true);
        const Combos *const combos = block1 ? bonusComboMap.Find(block1->name) : nullptr;
        if (!combos)
            continue;
        const BlockModel *const block2 = candidate.block2 ? candidate.block2 : BlockAt(board, second, true);
        const auto combo = std::ranges::find(*combos, block2 ? block2->name : NameId(), &Combos::value_type::first);
        // The other direction is worth a try of its own only if the combo behaves differently that
        // way.
        if (combo != combos->end() && combo->second.asymmetricalBehavior)
            possibleQualifiedMoves.push_back({.move = {second, first}});
    }
}

// --- Trying a move ---

void MoveAI::Try(const Move &move, std::vector<MoveQualityInfo> *debugInfo) {
    if (!HasTwoCells(move))
        return;
    moveQualityInfo.Reset();
    moveQualityInfo.move = {move[0], move[1]};
    // The simulation must come before the scoring below, which rates what it has left behind: the
    // broken blocks, the used combos and the changed board.
    SimulateMove(moveQualityInfo.move);
    const BlockGoalSet *const goals = boardSimulator->GetBlockGoalSet();
    if (goals && goals->IsComplete())
        moveQualityInfo.ApplyMultipier(MoveQuality::CollectedGoals, aiSettings->levelCompletionMultiplier);
    UpdateScoreFromBrokenBlocks();
    UpdateScoreFromCreatedCombos(moveQualityInfo.move);
    UpdateScoreFromBoardDifferential();
    if (debugInfo)
        debugInfo->push_back(moveQualityInfo);
    const float total = moveQualityInfo.TotalQuality();
    // Of several moves with the same total the first one tried wins, so the order of the
    // candidates matters.
    if (total > bestQuality) {
        bestQuality = total;
        bestMove = moveQualityInfo.move;
    }
}

void MoveAI::SimulateMove(const DualVector2 &move) {
    simulatedBrokenBlocks.clear();
    usedComboSet.clear();
    // The one simulator is overwritten for each try, so a move starts from the real board and not
    // from what the previous one left.
    boardSimulator->CopyFrom(*originalSimulator);
    // Seeded after the copy, so that the seed holds whatever state the copy has brought along.
    boardSimulator->Board().random.Seed(searchSeed);
    ListenToClone();
    // Has to be decided before the input is resolved, while the special is still on its cell. With
    // a cascadeBreakNum of 1, an ordinary move reaches the limit at cascade 1 and one with a
    // special at cascade 2.
    cascadeMinBreakNum = MovesSpecial(move) ? 2 : -1;
    using enum MoveAISettings::SingleTapBreakerTrigger;
    // Two different cells make a swap. A tap has the same cell twice and is sent as the input that
    // the trigger names, which may also be a swap of the cell with itself.
    if (move.vector0 != move.vector1 || SingleTapBreakerTrigger == SwapInput)
        boardSimulator->InjectInput<MatchGame::SwapInput>(SIMULATE_MOVE_CONTEXT, move);
    else if (SingleTapBreakerTrigger == SingleTapInput)
        boardSimulator->InjectInput<MatchGame::SingleTapInput>(SIMULATE_MOVE_CONTEXT, move.vector0);
    else
        boardSimulator->InjectInput<MatchGame::DoubleTapInput>(SIMULATE_MOVE_CONTEXT, move.vector0);
    boardSimulator->Resolve(SIMULATE_MOVE_CONTEXT, &boardSimulator->CountingQueue());
}

bool MoveAI::MovesSpecial(const DualVector2 &move) const {
    return std::ranges::any_of(std::array{move.vector0, move.vector1}, [&](const Vector2Int &gridKey) {
        const BlockModel *const block = BlockAt(boardSimulator->Board(), gridKey);
        return block && createdBlockQualityMap.Find(block->name);
    });
}

void MoveAI::OnIncrementCascades(int32_t newCascadeNum) {
    // The larger number decides, so the 2 for specials can raise a level's limit but not lower it;
    // the -1 of ordinary moves has no effect on a limit of zero or more.
    if (newCascadeNum >= std::max(cascadeMinBreakNum, Level().cascadeBreakNum))
        boardSimulator->TryBreakMechanicProcessing(true);
}

}
