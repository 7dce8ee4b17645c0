#pragma once

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/HarvestedBlockModelFactory.h"
#include "MatchGame/Commands/Queue.h"
#include "MatchGame/Mechanics/MechanicMap.h"
#include "MatchGame/Simulator/BoardServices.h"
#include "MatchGame/Simulator/Input.h"
#include "MatchGame/Simulator/SimulatorEvents.h"

namespace MatchGame {

class CreateBlock;

// Runs the turns of one board. A turn applies the board's mechanics in order, each again as long as it changes
// something, and the mechanics write what the player is to see into a queue. No view is touched.
//
// Whoever drives it sets an input and calls Resolve:
//
//     simulator.GetInput<SwapInput>()->SetValue({{2, 0}, {2, 1}});
//     do {
//         simulator.Resolve("Swap", queue, true);
//         // play the queue
//     } while (simulator.IsPaused());
//     simulator.ReleaseCommands();
//
// To look ahead, clone it and resolve the clone; one clone can be used again and again (CopyFrom), and threads may
// clone the same simulator while it rests.
class Simulator : public Target {
public:
    Simulator(std::unique_ptr<BoardModel> board, const BoardInit &init);
    // For CopyFrom.
    Simulator();
    ~Simulator() override;

    // Continues from the same state and draws the same numbers, but reaches nothing outside of itself.
    std::unique_ptr<Simulator> Clone() const;
    // The same in a simulator that was a clone before; what it had allocated serves again.
    void CopyFrom(const Simulator &source);
    bool IsClone() const { return isClone; }

    // Turns

    // Runs a turn, or goes on with a paused one: whether anything has changed in it so far. Without a queue nothing
    // is written; with one that counts it runs exactly as one that is shown.
    bool Resolve(std::string_view context, Queue *commandQueue = nullptr, bool allowBreakMechanicProcessing = false);
    // A queue for Resolve: one that is recorded and played, with commands of its own, or one that only counts.
    Queue &RecordingQueue();
    Queue &CountingQueue();
    // Grows with each call of Resolve. No queue of an earlier call may be written to.
    uint32_t ResolveCount() const { return resolveCount; }
    // The turn waits for its commands to be played. Call Resolve again then.
    bool IsPaused() const { return turn.resolving && turn.breakMechanicProcessing; }
    // For applying a single mechanic: opens a turn, which the next Resolve continues.
    void StartResolve(std::string_view context, Queue &queue);
    bool ResolveMechanic(Queue &queue, Mechanic &mechanic);
    void EndResolve(Queue &queue);
    bool IsResolving() const { return turn.resolving; }

    // For mechanics: asks to pause, which is granted where the driver allows it; or, by force, ends the turn.
    bool TryBreakMechanicProcessing(bool forceBreakResolve);
    bool BreakMechanicProcessing() const { return turn.breakMechanicProcessing; }
    void SetAllowBreakMechanicProcessing(bool allow);
    // No further mechanic is taken up: the turn ends after the current one.
    bool BreakResolveProcessing() const { return turn.breakResolveProcessing; }
    void SetBreakResolveProcessing(bool value) { turn.breakResolveProcessing = value; }
    // Blocks were broken since the post-process mechanic ran.
    bool ShouldRunPostProcessMechanic() const { return turn.shouldRunPostProcessing; }
    void RunPostProcessMechanic(Queue &queue);

    // At the start of the level.
    void Finalize(Queue *commandQueue = nullptr);
    void FinalizeVisual(Queue *commandQueue = nullptr);

    // A queue for nested commands, of the kind that the turn has. Enqueue it where it belongs when it isn't empty.
    Queue &NewQueue(Queue::Order order, uint32_t delay = 0);
    // Call this when a recording queue has been played: it and its commands may not be used afterwards. What another
    // turn has written stays. Without a queue everything is taken back.
    void ReleaseCommands(Queue &queue);
    void ReleaseCommands();
    CommandBatchManager &BatchManager() { return commands->batchManager; }
    CommandStore &Commands() { return *commands; }

    // Moves, cascades and score

    int32_t InitialMoveCount() const { return moves.initialMoveCount; }
    int32_t CurrentMoveCount() const { return moves.currentMoveCount; }
    void SetCurrentMoveCount(int32_t value) { moves.currentMoveCount = value; }
    // Moves made.
    int32_t IncrementMoveCount() const { return moves.incrementMoveCount; }
    // The move budget for a designed number of moves, after all tuning.
    int32_t GetMovesCount(int32_t designedMoveCount);
    // Counts a move of the player.
    void IncrementMove(Queue &queue);
    int32_t CascadesCount() const { return turn.cascadesCount; }
    // The next TryIncrementCascades counts a cascade, once.
    void ShouldIncrementCascades() { turn.shouldIncrementCascades = true; }
    bool TryIncrementCascades(Queue &queue);
    // Nobody hears of a 0. The simulator keeps no total.
    void IncrementScore(int32_t count, Queue &queue);
    int32_t InitialGoalCount() const { return initialGoalCount; }
    int32_t GoalCountWithBlockerHits() const { return goalCountWithBlockerHits; }
    // What is left now; by hits, where the board has a counter for them.
    int32_t TotalGoalCount(bool useHitCount) const;

    // Breaking

    // Hits a block: whether a layer went. Checks protection, the wanted property and the instigator; a hit that takes
    // no whole layer is spent on the block all the same.
    bool TryBreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    // Its steps, for rules that have something to do between them.
    void FillBreakContextTargetData(BreakContext &context);
    bool CanBreakBlock(BreakContext &context);
    void BreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    // Numbers the changes of views, so that they show in order.
    uint32_t GetViewOrderId() { return ++currentViewOrderId; }

    // Keeps a block from being hit again as often as its BreakCadence says. The offset is the hit cell within a large
    // block.
    void AddProtectedBlockKey(BlockModel &block, bool allowMulti, bool breakTag, const Vector2Int &offset = {});
    void AddProtectedBlockKeyInstigator(const BreakContext &context);
    void RemoveProtectedBlockKey(BlockModel &block);
    bool HasProtectedBlockKey(const BlockModel &block) const;
    // A tag is the cell within the block, and the block's key. One that was added twice is removed twice.
    void AddProtectedBreakTag(const Vector3Int &key) { protection.breakTag.push_back(key); }
    void RemoveProtectedBreakTag(const Vector3Int &key);
    bool HasProtectedBreakTag(const BlockModel &block) const;
    void ClearProtectedBlockKeys(BreakCadence cadence);
    void ClearProtectedBlockKeysInstigator() { protection.instigator.clear(); }

    // Breaks that the match mechanic performs on its next pass.
    void AddBlockToDeferredBreak(const BreakContext &context, bool top);
    std::optional<BreakContext> GetNextBlockToDeferredBreak();
    void RemoveBlockFromDeferredBreak(const BlockModel &block);
    void RemoveBlockFromDeferredBreak(int32_t blockKey);

    // Spawning

    struct SpawnedBlock {
        BlockModel *block;
        // Shows it; none where commands are only counted. Who changes the block changes this too.
        CreateBlock *command;
    };
    // Fills the tile's cell from its spawner: none when that has nothing to give.
    BlockModel *TrySpawnBlock(TileModel &tile, int distance, int depth, int offset,
                              const Norvex::AnimatorViewParameter *animation, Queue &queue);
    // What the current refill has spawned and is still on the board.
    const std::vector<SpawnedBlock> &GetSpawnedBlocks();
    void ClearSpawnedBlocks() { spawnedBlocks.clear(); }
    // Shows a new block, and lets goals count it. Every created block goes through this.
    struct CreateBlockOptions {
        std::optional<Vector2Int> offset;
        const Norvex::AnimatorViewParameter *animTrigger = nullptr;
        uint32_t delay = 0;
        bool waitForAnimComplete = false;
        bool ignoreForStats = false;
        bool fromMatch = false;
    };
    CreateBlock *ShowCreatedBlock(BlockModel &block, Queue &queue, bool parallel, const CreateBlockOptions &options);

    // What a factory needs to make a block like this one.
    BlockData ConvertToBlockData(const BlockModel &block) const;

    // Tiles that are refilled with the blocks of the board before, instead of by their spawners.
    std::vector<HarvestedBlockModelFactory> tileFactoryOverrides;

    // What the rules share

    BoardModel &Board() const { return *board; }
    int32_t BoardIndex() const { return boardIndex; }
    bool LastBoard() const { return lastBoard; }
    BlockGoalSet *GetBlockGoalSet() const { return blockGoalSet.get(); }
    void UpdateBlockGoalSet(std::shared_ptr<BlockGoalSet> goals) { blockGoalSet = std::move(goals); }
    QuestGoalSet *GetQuestGoalSet() const { return questGoalSet.get(); }
    RuntimeColorInfo *GetRuntimeColorInfo() const { return runtimeColorInfo.get(); }
    bool SkipProcessForNewEngine() const { return skipProcessForNewEngine; }

    // The configuration as it was when the turn started.
    const BoardConfiguration &Configuration() const { return *configuration; }
    const BoardServices &Services() const { return *services; }

    // Small values by key. Further keys come behind these. Whoever lets a power act sets PowerActing for that time.
    enum class DataKey : int32_t { None, GameOver, NoLegalMoves, GameMode, FromUserInput, ForceShuffle, PowerActing };
    int32_t GetIntData(DataKey key, int32_t defaultValue = 0) const;
    bool GetBoolData(DataKey key, bool defaultValue = false) const { return GetIntData(key, defaultValue) != 0; }
    // Empty when it was never set.
    const std::string &GetStringData(DataKey key) const;
    void SetIntData(DataKey key, int32_t value);
    void SetBoolData(DataKey key, bool value) { SetIntData(key, value); }
    void SetStringData(DataKey key, std::string value);

    const std::vector<std::unique_ptr<Input>> &Inputs() const { return inputs; }
    // The first of the class or one derived from it; none when the board has no such input.
    template <typename T>
    T *GetInput() const {
        for (const std::unique_ptr<Input> &input : inputs) {
            if (T *found = dynamic_cast<T *>(input.get()))
                return found;
        }
        return nullptr;
    }
    Input *GetInput(const Type &type) const;
    // Does nothing where the board has no such input, or one for other values.
    template <typename T, typename Value>
    void InjectInput(std::string_view context, Value value) {
        if (auto *input = dynamic_cast<InputOf<Value> *>(GetInput<T>())) {
            input->SetValue(std::move(value));
            input->context = context;
        }
    }

    // The mechanic of that definition. One that the board doesn't have is made, but takes part in nothing by itself.
    Mechanic &GetMechanic(const MechanicDefinition &definition) { return mechanicsMap.GetOrCreate(definition); }
    template <typename T>
    T *GetMechanic() const {
        for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics()) {
            if (T *found = dynamic_cast<T *>(mechanic.get()))
                return found;
        }
        return nullptr;
    }
    // In the order in which they were made.
    template <typename T>
    std::vector<T *> GetMechanics() const {
        return AllOfKind<T>(mechanicsMap.Mechanics());
    }
    const MechanicMap &Mechanics() const { return mechanicsMap; }
    Mechanic *RuntimeColorWeightMechanic() const { return runtimeColorWeightMechanic; }

    // The first tuning record of the kind; none without one.
    template <typename T>
    T *GetTuningData() const {
        for (const std::shared_ptr<TuningData> &data : tuningData) {
            if (T *found = dynamic_cast<T *>(data.get()))
                return found;
        }
        return nullptr;
    }
    template <typename T>
    std::vector<T *> GetAllTuningData() const {
        return AllOfKind<T>(tuningData);
    }
    const std::vector<std::shared_ptr<TuningData>> &AllTuningData() const { return tuningData; }
    void AddTuningEnabled(const std::string &tuningKey);
    bool TuningEnabled(std::string_view name) const;
    // What the tools show about moves and difficulty.
    std::string GetTuningDetails() const;

    const SimulatorStateLogger &StateLogger() const { return stateLogger; }

    // Events. Rules raise them with the functions below.

    MechanicEvent<&Mechanic::IResolveStartObserver::OnResolveStart> onResolveStart;
    MechanicEvent<&Mechanic::IResolveEndObserver::OnResolveEnd> onResolveEnd;
    MechanicEvent<&Mechanic::IMoveIncrementObserver::OnMoveIncrement> onMoveIncrement;
    MechanicEvent<&Mechanic::IMoveCompleteObserver::OnMoveComplete> onMoveComplete;
    MechanicEvent<&Mechanic::ICreatedBlockObserver::OnCreatedBlock> onCreatedBlock;
    MechanicEvent<&Mechanic::IBreakBlockObserver::OnBreakBlock> onBreakBlock;
    MechanicEvent<&Mechanic::IPostBreakBlockObserver::OnPostBreakBlock> onPostBreakBlock;
    MechanicEvent<&Mechanic::IEmptyBreakObserver::OnEmptyBreak> onEmptyBreak;
    MechanicEvent<&Mechanic::ICreateBlockObserver::OnCreateBlock> onCreateBlock;
    MechanicEvent<&Mechanic::IUpdateBlockObserver::OnUpdateBlock> onUpdateBlock;
    MechanicEvent<&Mechanic::IPopulateObserver::OnPopulate> onPopulate;
    MechanicEvent<&Mechanic::IDirtyBoardObserver::OnDirtyBoard> onDirtyBoard;
    MechanicEvent<&Mechanic::IBoosterObserver::OnBooster> onBooster;
    MechanicEvent<&Mechanic::IMorphBlockObserver::OnMorphBlock> onMorphBlock;
    MechanicEvent<&Mechanic::IClearProtectionObserver::OnClearProtection> onClearProtection;
    MechanicEvent<&Mechanic::IRemoveProtectionObserver::OnRemoveProtection> onRemoveProtection;
    MechanicEvent<&Mechanic::IGravityChangedObserver::OnGravityChanged> onGravityChanged;
    MechanicEvent<&Mechanic::ISeekerTargetedObserver::OnSeekerTargeted> onSeekerTargeted;
    MechanicEvent<&Mechanic::IInvalidSwapObserver::OnInvalidSwap> onInvalidSwap;
    MechanicEvent<&Mechanic::ITransitionBoardObserver::OnTransitionBoardStart> onTransitionBoardStart;
    MechanicEvent<&Mechanic::ITransitionBoardObserver::OnTransitionBoardEnd> onTransitionBoardEnd;
    MechanicEvent<&Mechanic::ITuningEnabledObserver::OnTuningEnabled> onTuningEnabled;
    Signal<Simulator, int32_t, Queue &> onScoreDelta;
    Signal<Simulator, int32_t> onIncrementCascade;

    void InvokeOnMoveComplete();
    void InvokeOnCreatedBlockEvent(BlockModel &block, uint32_t delay, Queue &queue);
    void InvokeUpdateBlockEvent(BlockModel &block);
    void InvokeOnBreakBlockEvent(BreakContext &context, uint32_t delay, Queue &queue);
    // Then lets the goals collect the break, unless the game is over.
    void InvokeOnPostBreakBlockEvent(BreakContext &context, uint32_t delay, Queue &queue);
    void InvokeOnEmptyBreakEvent(BreakContext &context, uint32_t delay, Queue &queue);
    void InvokeOnMorphBlockEvent(BreakContext &context, uint32_t delay, Queue &queue);
    void InvokeOnPopulateEvent(Queue &queue);
    void InvokeOnBoosterEvent(Mechanic::BoosterContext &context, Queue &queue);
    void InvokeOnGravityChanged(Queue &queue);
    void InvokeOnSeekerTargeted(const Vector3Int &cubeKey);
    void InvokeOnInvalidSwap(const Vector2Int &gridKey0, const Vector2Int &gridKey1, Queue &queue);
    void InvokeOnTransitionBoardStart(int32_t newBoardIndex, Queue &queue);
    void InvokeOnTransitionBoardEnd(int32_t newBoardIndex, Queue &queue);

private:
    friend class MechanicList;

    // Plain data about the running turn.
    struct Turn {
        bool resolving = false;
        bool resolveDidChange = false;
        bool allowBreakMechanicProcessing = false;
        bool breakMechanicProcessing = false;
        bool breakResolveProcessing = false;
        bool shouldRunPostProcessing = false;
        bool shouldIncrementCascades = false;
        int32_t cascadesCount = 0;
        // The mechanic to apply next, in the order of the board; -1 for none.
        int32_t current = -1;
        int32_t repetitions = 0;
    };
    struct Moves {
        int32_t initialMoveCount = 0;
        int32_t currentMoveCount = 0;
        int32_t incrementMoveCount = 0;
        int32_t baseMoveCount = 0;
        int32_t finalMoveCount = 0;
    };
    // Protected cells: the cell within the block, and the block's key.
    using ProtectedKeys = std::vector<Vector3Int>;
    struct Protection {
        ProtectedKeys cascade;
        ProtectedKeys multiBreak;
        ProtectedKeys reduce;
        ProtectedKeys turn;
        ProtectedKeys breakTag;
        // Block, instigator and its type.
        ProtectedKeys instigator;
    };

    template <typename T, typename Pointers>
    static std::vector<T *> AllOfKind(const Pointers &candidates) {
        std::vector<T *> all;
        for (const auto &candidate : candidates) {
            if (T *found = dynamic_cast<T *>(candidate.get()))
                all.push_back(found);
        }
        return all;
    }

    void ListenToBoard();
    void CreateMechanics();
    CommandStore &UnusedStore();
    // All that is written from now on belongs to the queue.
    void Record(Queue &queue);
    template <typename Visitor>
    void ForEachEvent(Visitor visit);
    void Observe(Mechanic &mechanic);
    void CopyMechanics(const Simulator &source);
    bool HasMechanicsOf(const Simulator &source) const;
    // On record.
    bool Apply(Mechanic &mechanic, Queue &queue);
    void SetNextMechanic();
    void ResolveMechanics(Queue &queue);
    void StopRunaway(const Mechanic &mechanic);
    void CloseAfterError();
    // Between two turns: gives back the blocks and lists that nothing refers to any more.
    void FreeBoard();
    void OnCreateBlock(BlockModel &block, bool addedToCube);
    void OnDirtyBoard();
    bool IsProtected(const BreakContext &context, const Vector3Int &hit) const;
    BlockModel *CreateSpawnedBlock(TileModel &tile, int distance);
    void PruneSpawnedBlocks();
    void ResetWeightsAfterGame();

    std::unique_ptr<BoardModel> board;
    bool isClone = false;
    const BoardServices *services;
    std::shared_ptr<const BoardConfiguration> configuration;

    MechanicMap mechanicsMap;
    std::vector<Mechanic *> mechanics;
    Mechanic *finalizeMechanic = nullptr;
    Mechanic *finalizeVisualMechanic = nullptr;
    Mechanic *spawnOverrideMechanic = nullptr;
    Mechanic *spawnReplaceMechanic = nullptr;
    Mechanic *postProcessMechanic = nullptr;
    Mechanic *runtimeColorWeightMechanic = nullptr;
    std::vector<std::unique_ptr<Input>> inputs;

    Turn turn;
    Moves moves;
    bool resolveLock = false;
    bool resolveMechanicLock = false;
    uint32_t resolveCount = 0;
    SimulatorStateLogger stateLogger;

    int32_t boardIndex = 0;
    bool lastBoard = true;
    bool skipProcessForNewEngine = false;
    int32_t initialGoalCount = 0;
    int32_t goalCountWithBlockerHits = 0;
    // What the board's hit counters remember of its start.
    std::vector<std::vector<Vector2Int>> hitCounterStarts;
    std::shared_ptr<BlockGoalSet> blockGoalSet;
    std::shared_ptr<QuestGoalSet> questGoalSet;
    std::shared_ptr<RuntimeColorInfo> runtimeColorInfo;
    std::vector<std::shared_ptr<TuningData>> tuningData;
    std::vector<std::string> tuningEnabledSet;
    std::vector<std::pair<DataKey, int32_t>> intData;
    std::vector<std::pair<DataKey, std::string>> stringData;

    Protection protection;
    std::vector<BreakContext> deferredBreak;
    uint32_t currentViewOrderId = 0;
    bool gameEndWeightsReset = false;
    std::vector<SpawnedBlock> spawnedBlocks;

    // One for each turn that is still being played, and the one that is written to.
    std::vector<std::unique_ptr<CommandStore>> stores;
    CommandStore *commands;
    // For turns that are not recorded. They are used again when the next turn starts.
    std::vector<std::unique_ptr<Queue>> countingQueues;
    size_t usedCountingQueues = 0;
    bool isRecording = false;
    Queue countingQueue{Queue::Sink::Counting};
    Queue noQueue{Queue::Sink::None};
};

}
