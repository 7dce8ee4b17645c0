#pragma once

#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "LevelEditor/MoveAI/NameMap.h"

#include "Hostside/Frames/Routine.h"
#include "MatchGame/Mechanics/Matching/MatchMaker.h"
#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {
class IBoardController;
}

namespace LevelEditor {

using MatchGame::DualVector2;

// Chooses moves in place of a person. It tries them on a clone of the board, and takes the best:
//
//     const std::unique_ptr<MoveAI> ai = settings->Create();
//     ai->AiQuality = MoveAISettings::AIQuality::High;
//     ai->Setup(board, seed);
//     const DualVector2 *move = ai->GetBestMove(moves, progress, &board.Board().Definition());
//
// The clone has random numbers of its own, since a player can't know what falls next. An AI that shares nothing with
// others may be set up and play on any thread.
class MoveAI final : public Target {
public:
    using Simulator = MatchGame::Simulator;
    using BoardModel = MatchGame::BoardModel;
    using BlockModel = MatchGame::BlockModel;
    using NameId = MatchGame::NameId;
    using Move = MatchGame::MatchMaker::Move;
    using TargetInfo = MoveAISettings::TargetInfo;
    using AIQuality = MoveAISettings::AIQuality;

    static constexpr int32_t DEFAULT_BASELINE_MOVES = 30;
    static constexpr std::string_view SIMULATE_MOVE_CONTEXT = "MoveAI.SimulateMove()";
    static constexpr DualVector2 NO_MOVE{{-100, -100}, {-100, -100}};

    // What one move was found to be worth.
    struct MoveQualityInfo {
        using QualityType = MoveQuality;

        DualVector2 move;
        MoveQualities qualityValues{};

        void AddQuality(QualityType qualityType, float value, const MoveQualities *multiplierLookup = nullptr) {
            const auto index = size_t(qualityType);
            qualityValues[index] += value * (multiplierLookup ? (*multiplierLookup)[index] : 1);
        }
        void ApplyMultipier(QualityType qualityType, float multiplier) {
            qualityValues[size_t(qualityType)] *= multiplier;
        }
        float GetQuality(QualityType qualityType) const { return qualityValues[size_t(qualityType)]; }
        float TotalQuality() const;
        void Reset() { *this = {}; }
        MoveQualityInfo Clone() const { return *this; }
    };

    // How far the game has come.
    struct LevelProgressInfo {
        // The moves that are left.
        int32_t currentMoveCount = 0;
        int32_t baselineLevelMoveCount = DEFAULT_BASELINE_MOVES;
        // How many moves the player gets on top of the level's own, such as in a game that is played until it is won.
        // currentMoveCount includes them.
        int32_t extraMovesPadding = 0;

        // The share of the moves that have been used.
        float GetMoveCompletePct() const;
        void Clear() { *this = {}; }
    };

    // How much one block on the board is worth to the AI. Entries are made for blocks that create others, and for those
    // that take or carry collectibles.
    struct PerBlockMultiplierInfo {
        int32_t blockKey = 0;
        MatchGame::BlockId block;
        Vector2Int gridKey;
        bool isCollector = false;
        float multiplier = 0;
        float cachedMultipler = 0;
        // The index of the goal that counts what this block creates; -1 if there is none.
        int32_t goalIndex = -1;
    };

    // The argument of the hook that may change the targets.
    struct TargetInfoInjectParam {
        NameMap<TargetInfo> &boardElementTargetMap;
        Simulator &simulator;
    };

    // moveResult is null if there is no move at all.
    using GetBestMoveCallback =
        Delegate<void(const DualVector2 *moveResult, const std::vector<MoveQualityInfo> *debugInfo)>;

    // Without settings the AI always moves at random.
    explicit MoveAI(const MoveAISettings *settings = nullptr);
    ~MoveAI() override;
    static std::unique_ptr<MoveAI> CreateRandomAI() { return std::make_unique<MoveAI>(); }

    // Set these two before the search.
    AIQuality AiQuality = AIQuality::Random;
    bool UseStrategy = true;
    MoveAISettings::SingleTapBreakerTrigger SingleTapBreakerTrigger =
        MoveAISettings::SingleTapBreakerTrigger::SwapInput;

    // Called once for each board. With seed -1 the board's own random numbers decide, so equal boards give equal moves.
    void Setup(Simulator &simulator, int32_t seed);

    // Returns the best move: null if possibleMoves is empty, NO_MOVE if none could be rated. It is valid until the next
    // search. May shorten and reorder possibleMoves. debugInfo gets the rating of each move.
    //
    // With a callback, the search may take several frames, in which the board must not change.
    const DualVector2 *GetBestMove(std::vector<Move> &possibleMoves, const LevelProgressInfo &progressInfo,
                                   const MatchGame::BoardDefinition *boardDef,
                                   std::vector<MoveQualityInfo> *debugInfo = nullptr,
                                   GetBestMoveCallback callback = {});
    // Does the same for the board of boardController, and stores the number of moves that the player has left in
    // progressInfo.
    const DualVector2 *GetBestMove(std::vector<Move> &possibleMoves, MatchGame::IBoardController &boardController,
                                   LevelProgressInfo &progressInfo, std::vector<MoveQualityInfo> *debugInfo = nullptr,
                                   GetBestMoveCallback callback = {});

    // Forgets the board, and stops listening to it.
    void Cleanup();

private:
    // A move that the search may try.
    struct BasicMoveQualityInfo {
        Move move;
        // The value of the specials that the move moves.
        float quality = 0;
        BlockModel *block1 = nullptr;
        BlockModel *block2 = nullptr;
    };
    struct BrokenBlock {
        // Identifies the break, so that OnPostBreakBlock finds this entry again. Never dereferenced.
        const MatchGame::BreakContext *context;
        NameId definition;
        int32_t key;
        int32_t variantIndex;
        bool collectsGoals;
        MatchGame::TurnList<MatchGame::BreakContext::ModifierGoalToCollect> modifierGoals;
    };
    struct Collectible {
        int32_t key;
        Vector2Int gridKey;
        std::optional<Vector2Int> closestCollector;
    };
    struct ColumnPath {
        float collector = 0;
        float difficulty = 0;
    };
    using Combos = std::vector<std::pair<NameId, MoveAISettings::ComboInfo>>;

    const MoveAISettings::AIQualitySettings &Level() const;

    // --- The search ---
    void CopyTargets(Simulator &simulator);
    void CollectCollectors(const BoardModel &board);
    void BeginSearch(const std::vector<Move> &possibleMoves, const LevelProgressInfo &progressInfo);
    void Try(const Move &move, std::vector<MoveQualityInfo> *debugInfo);
    Routine TryOverFrames(std::vector<MoveQualityInfo> *debugInfo, GetBestMoveCallback callback);
    void ChooseAtRandom(std::vector<Move> &possibleMoves, std::vector<MoveQualityInfo> *debugInfo);
    void UpdatePossibleMoves();
    void Prune(int32_t limit);
    void AddReversedCombos();
    void FindClosestCollectors();
    void SimulateMove(const DualVector2 &move);
    bool MovesSpecial(const DualVector2 &move) const;
    BlockModel *BlockAt(const BoardModel &board, const Vector2Int &gridKey, bool direct = false) const;
    void Add(MoveQuality quality, float value) {
        moveQualityInfo.AddQuality(quality, value, strategyMultipliers ? &*strategyMultipliers : nullptr);
    }

    // --- Events in the simulation ---
    void ListenToClone();
    void OnCreateBlock(BlockModel &block, bool addedToCube);
    void OnCollectGoal(int32_t goalIndex, int32_t count);
    void OnBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
    void OnPostBreakBlock(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &queue);
    void OnIncrementCascades(int32_t newCascadeNum);
    void RecordDependentBlocks(NameId name, const Vector3Int &cubeKey);

    // --- Rating ---
    void SetupFixedPerBlockMultipliers();
    void UpdatePerBlockMultipliers(const BoardModel &board);
    void UpdateCreatedComboGlobalMultiplier(const BoardModel &board);
    bool IsHitOnOpenGoal(const BrokenBlock &broken) const;
    void UpdateScoreFromBrokenBlocks();
    void UpdateScoreFromCreatedCombos(const DualVector2 &move);
    void CheckCreatedCombos(const BlockModel &origin);
    void UpdateScoreFromBoardDifferential();
    float BoardDifferentialOf(const Collectible &collectible, const BlockModel &moved) const;
    ColumnPath HasCollectorInColumn(const BoardModel &board, const Vector2Int &gridKey) const;

    const MoveAISettings *const aiSettings;
    // Copies of the settings, as designers may change these while a game goes on.
    NameMap<TargetInfo> createdBlockQualityMap;
    NameMap<Combos> bonusComboMap;

    // --- The board ---
    Simulator *originalSimulator = nullptr;
    // Copies of the settings, which a hook may change for each board.
    NameMap<TargetInfo> boardElementTargetMap;
    std::vector<NameId> unaffectedByBreakerList;
    std::vector<PerBlockMultiplierInfo> perBlockMultipliersFixed;
    std::vector<PerBlockMultiplierInfo> collectorList;
    int32_t defaultDepth = 4;
    int32_t numNonEmptyBoardTiles = 0;
    std::optional<RandomGenerator> randomizer;
    // The callbacks on the board's goals are bound to it, so they end when it is destroyed.
    std::unique_ptr<Target> goalListener;
    bool hasRealGoalCompleted = false;

    // --- The search. The clone and the lists are reused ---
    std::unique_ptr<Simulator> boardSimulator;
    std::vector<BasicMoveQualityInfo> possibleQualifiedMoves;
    std::optional<MoveQualities> strategyMultipliers;
    float createdComboGlobalMultiplier = 1;
    std::vector<Collectible> originalCollectibleList;
    int32_t searchSeed = 0;
    float bestQuality = 0;
    DualVector2 bestMove;
    Routine search;

    // --- Move being tried ---
    MoveQualityInfo moveQualityInfo;
    std::vector<BrokenBlock> simulatedBrokenBlocks;
    std::vector<uint64_t> usedComboSet;
    int32_t cascadeMinBreakNum = -1;

    mutable MatchGame::Blocks boardBlockList;
};

}
