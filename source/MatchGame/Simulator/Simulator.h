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
// something. They write commands for what the player will see into a queue; no view is touched.
//
// The caller sets an input and calls Resolve:
//
//     simulator.GetInput<SwapInput>()->SetValue({{2, 0}, {2, 1}});
//     do {
//         simulator.Resolve("Swap", queue, true);
//         // play the queue
//     } while (simulator.IsPaused());
//     simulator.ReleaseCommands();
//
// To look ahead, clone the simulator and resolve the clone. Several threads may clone the same simulator as long as it
// isn't resolving.
class Simulator : public Target {
public:
    Simulator(std::unique_ptr<BoardModel> board, const BoardInit &init);
    // An empty clone for CopyFrom.
    Simulator();
    ~Simulator() override;

    // The clone continues from the same state with the same random numbers, but has no effect outside of itself.
    std::unique_ptr<Simulator> Clone() const;
    // Like Clone, but reuses this clone and its memory.
    void CopyFrom(const Simulator &source);
    bool IsClone() const { return isClone; }

    // --- Turns ---

    // Runs a turn, or continues a paused one. Returns whether the turn has changed anything so far. To run a turn
    // unseen, pass CountingQueue(): without a queue, some mechanics act differently.
    bool Resolve(std::string_view context, Queue *commandQueue = nullptr, bool allowBreakMechanicProcessing = false);
    // Queues for Resolve: one records commands to be played, the other only counts them.
    Queue &RecordingQueue();
    Queue &CountingQueue();
    // Counts the calls of Resolve. Once the count has changed, mechanics may no longer write to a queue that they have
    // kept.
    uint32_t ResolveCount() const { return resolveCount; }
    // Whether the turn waits until its commands have been played. After that, call Resolve again.
    bool IsPaused() const { return turn.resolving && turn.breakMechanicProcessing; }
    // Starts a turn for applying single mechanics. The next Resolve continues it.
    void StartResolve(std::string_view context, Queue &queue);
    bool ResolveMechanic(Queue &queue, Mechanic &mechanic);
    void EndResolve(Queue &queue);
    bool IsResolving() const { return turn.resolving; }

    // For mechanics: pauses the turn if the caller of Resolve allows it; with forceBreakResolve, ends the turn.
    bool TryBreakMechanicProcessing(bool forceBreakResolve);
    bool BreakMechanicProcessing() const { return turn.breakMechanicProcessing; }
    void SetAllowBreakMechanicProcessing(bool allow);
    // If true, the turn ends after the current mechanic.
    bool BreakResolveProcessing() const { return turn.breakResolveProcessing; }
    void SetBreakResolveProcessing(bool value) { turn.breakResolveProcessing = value; }
    // Whether blocks were broken since the post-process mechanic last ran.
    bool ShouldRunPostProcessMechanic() const { return turn.shouldRunPostProcessing; }
    void RunPostProcessMechanic(Queue &queue);

    // Let the mechanics finalise the board, and what is shown of it. Called at the start of the level.
    void Finalize(Queue *commandQueue = nullptr);
    void FinalizeVisual(Queue *commandQueue = nullptr);

    // Creates a queue for nested commands. Once it is filled, enqueue it in the outer queue, unless it is empty. In a
    // turn that isn't recorded, it only notes whether any command was added.
    Queue &NewQueue(Queue::Order order, uint32_t delay = 0);
    // Call this when a recording queue has been played: neither the queue nor its commands may be used afterwards.
    // Without a queue, the commands of all turns are released.
    void ReleaseCommands(Queue &queue);
    void ReleaseCommands();
    CommandBatchManager &BatchManager() { return commands->batchManager; }
    CommandStore &Commands() { return *commands; }

    // --- Moves, cascades and score ---

    int32_t InitialMoveCount() const { return moves.initialMoveCount; }
    int32_t CurrentMoveCount() const { return moves.currentMoveCount; }
    void SetCurrentMoveCount(int32_t value) { moves.currentMoveCount = value; }
    // How many moves were made.
    int32_t IncrementMoveCount() const { return moves.incrementMoveCount; }
    // Returns the designed number of moves after all tuning.
    int32_t GetMovesCount(int32_t designedMoveCount);
    void IncrementMove(Queue &queue);
    int32_t CascadesCount() const { return turn.cascadesCount; }
    // Allows the next call of TryIncrementCascades to count one cascade.
    void ShouldIncrementCascades() { turn.shouldIncrementCascades = true; }
    bool TryIncrementCascades(Queue &queue);
    // Raises onScoreDelta, unless the count is 0. The simulator keeps no total.
    void IncrementScore(int32_t count, Queue &queue);
    int32_t InitialGoalCount() const { return initialGoalCount; }
    int32_t GoalCountWithBlockerHits() const { return goalCountWithBlockerHits; }
    // Returns how many blocks the goals still need. With useHitCount, returns how many hits that takes, if the board
    // has a hit counter.
    int32_t TotalGoalCount(bool useHitCount) const;

    // --- Breaking ---

    // Hits a block, unless it is protected or lacks the property that the context asks for. Returns whether it lost a
    // layer; a hit too weak for that still reduces its hit points.
    bool TryBreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    // The steps of TryBreakBlock, for mechanics that do something between them.
    void FillBreakContextTargetData(BreakContext &context);
    bool CanBreakBlock(BreakContext &context);
    void BreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    // Returns a number for the next change of a view. A change that comes after one with a higher number isn't shown.
    uint32_t GetViewOrderId() { return ++currentViewOrderId; }

    // Protects a block from being hit more often than its BreakCadence allows. For a large block, `offset` tells which
    // of its cells was hit.
    void AddProtectedBlockKey(BlockModel &block, bool allowMulti, bool breakTag, const Vector2Int &offset = {});
    void AddProtectedBlockKeyInstigator(const BreakContext &context);
    void RemoveProtectedBlockKey(BlockModel &block);
    bool HasProtectedBlockKey(const BlockModel &block) const;
    // Tags a block: some effects can break it despite its protection. The key is the cell's x and y within the block,
    // and the block's key as z. If added twice, it must be removed twice.
    void AddProtectedBreakTag(const Vector3Int &key) { protection.breakTag.push_back(key); }
    void RemoveProtectedBreakTag(const Vector3Int &key);
    bool HasProtectedBreakTag(const BlockModel &block) const;
    void ClearProtectedBlockKeys(BreakCadence cadence);
    void ClearProtectedBlockKeysInstigator() { protection.instigator.clear(); }

    // Adds a break that the match mechanic performs in its next pass.
    void AddBlockToDeferredBreak(const BreakContext &context, bool top);
    std::optional<BreakContext> GetNextBlockToDeferredBreak();
    void RemoveBlockFromDeferredBreak(const BlockModel &block);
    void RemoveBlockFromDeferredBreak(int32_t blockKey);

    // --- Spawning ---

    struct SpawnedBlock {
        BlockModel *block;
        // The command that shows the block; null if commands are only counted. Code that changes the block must also
        // change the command.
        CreateBlock *command;
    };
    // Fills the tile's cell from its spawner. Returns null if that has no block.
    BlockModel *TrySpawnBlock(TileModel &tile, int distance, int depth, int offset,
                              const Norvex::AnimatorViewParameter *animation, Queue &queue);
    // The blocks that the current refill has spawned, and that are still on the board.
    const std::vector<SpawnedBlock> &GetSpawnedBlocks();
    void ClearSpawnedBlocks() { spawnedBlocks.clear(); }
    // Options of ShowCreatedBlock, which must be called for every created block: it displays the block and lets goals
    // count it.
    struct CreateBlockOptions {
        std::optional<Vector2Int> offset;
        const Norvex::AnimatorViewParameter *animTrigger = nullptr;
        uint32_t delay = 0;
        bool waitForAnimComplete = false;
        bool ignoreForStats = false;
        bool fromMatch = false;
    };
    CreateBlock *ShowCreatedBlock(BlockModel &block, Queue &queue, bool parallel, const CreateBlockOptions &options);

    // Returns the data from which a factory can create such a block.
    BlockData ConvertToBlockData(const BlockModel &block) const;

    // Tiles that are refilled with blocks of the level's previous board, instead of by their spawners.
    std::vector<HarvestedBlockModelFactory> tileFactoryOverrides;

    // --- Shared by all mechanics ---

    BoardModel &Board() const { return *board; }
    int32_t BoardIndex() const { return boardIndex; }
    bool LastBoard() const { return lastBoard; }
    BlockGoalSet *GetBlockGoalSet() const { return blockGoalSet.get(); }
    void UpdateBlockGoalSet(std::shared_ptr<BlockGoalSet> goals) { blockGoalSet = std::move(goals); }
    QuestGoalSet *GetQuestGoalSet() const { return questGoalSet.get(); }
    RuntimeColorInfo *GetRuntimeColorInfo() const { return runtimeColorInfo.get(); }
    bool SkipProcessForNewEngine() const { return skipProcessForNewEngine; }

    // The configuration at the start of the turn.
    const BoardConfiguration &Configuration() const { return *configuration; }
    const BoardServices &Services() const { return *services; }

    // The keys of small values that mechanics share. Add new keys at the end. PowerActing must be set while a power
    // acts.
    enum class DataKey : int32_t { None, GameOver, NoLegalMoves, GameMode, FromUserInput, ForceShuffle, PowerActing };
    int32_t GetIntData(DataKey key, int32_t defaultValue = 0) const;
    bool GetBoolData(DataKey key, bool defaultValue = false) const { return GetIntData(key, defaultValue) != 0; }
    // Empty if it was never set.
    const std::string &GetStringData(DataKey key) const;
    void SetIntData(DataKey key, int32_t value);
    void SetBoolData(DataKey key, bool value) { SetIntData(key, value); }
    void SetStringData(DataKey key, std::string value);

    const std::vector<std::unique_ptr<Input>> &Inputs() const { return inputs; }
    // Returns the first input of this class or a subclass; null if there is none.
    template <typename T>
    T *GetInput() const {
        for (const std::unique_ptr<Input> &input : inputs) {
            if (T *found = dynamic_cast<T *>(input.get()))
                return found;
        }
        return nullptr;
    }
    Input *GetInput(const Type &type) const;
    // Sets the value of the board's input T. Does nothing if the board has no such input, or one for values of another
    // type.
    template <typename T, typename Value>
    void InjectInput(std::string_view context, Value value) {
        if (auto *input = dynamic_cast<InputOf<Value> *>(GetInput<T>())) {
            input->SetValue(std::move(value));
            input->context = context;
        }
    }

    // Returns the mechanic for the definition. If the board has none, one is created, but it takes part in no turn.
    Mechanic &GetMechanic(const MechanicDefinition &definition) { return mechanicsMap.GetOrCreate(definition); }
    template <typename T>
    T *GetMechanic() const {
        for (const std::unique_ptr<Mechanic> &mechanic : mechanicsMap.Mechanics()) {
            if (T *found = dynamic_cast<T *>(mechanic.get()))
                return found;
        }
        return nullptr;
    }
    // Returns all mechanics of this class, in the order of their creation.
    template <typename T>
    std::vector<T *> GetMechanics() const {
        return AllOfKind<T>(mechanicsMap.Mechanics());
    }
    const MechanicMap &Mechanics() const { return mechanicsMap; }
    Mechanic *RuntimeColorWeightMechanic() const { return runtimeColorWeightMechanic; }

    // Returns the first tuning record of this type; null without one.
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
    // A text about moves and difficulty for developer tools.
    std::string GetTuningDetails() const;

    const SimulatorStateLogger &StateLogger() const { return stateLogger; }

    // Events. Mechanics raise them with the functions below.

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
    // Raises the event, and then lets the goals count the break if the game isn't over.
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

    struct Turn {
        bool resolving = false;
        bool resolveDidChange = false;
        bool allowBreakMechanicProcessing = false;
        bool breakMechanicProcessing = false;
        bool breakResolveProcessing = false;
        bool shouldRunPostProcessing = false;
        bool shouldIncrementCascades = false;
        int32_t cascadesCount = 0;
        // The index of the mechanic that is being applied, in the board's order; -1 for none. A paused turn goes on
        // with it.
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
    // Protected cells: x and y are the cell's position within its block, z is the block's key.
    using ProtectedKeys = std::vector<Vector3Int>;
    struct Protection {
        ProtectedKeys cascade;
        ProtectedKeys multiBreak;
        ProtectedKeys reduce;
        ProtectedKeys turn;
        ProtectedKeys breakTag;
        // Blocks that the same instigator may not hit again. Each entry has the keys of the block and of the
        // instigator, and the instigator's type.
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
    // Decides whether the queues from NewQueue keep their commands: they do if `queue` does.
    void Record(Queue &queue);
    template <typename Visitor>
    void ForEachEvent(Visitor visit);
    void Observe(Mechanic &mechanic);
    void CopyMechanics(const Simulator &source);
    bool HasMechanicsOf(const Simulator &source) const;
    // Applies the mechanic. While it runs, the state logger names it in reports.
    bool Apply(Mechanic &mechanic, Queue &queue);
    void SetNextMechanic();
    void ResolveMechanics(Queue &queue);
    void StopRunaway(const Mechanic &mechanic);
    void CloseAfterError();
    // Called between two turns: frees blocks and lists that are no longer used.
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
    // For each hit counter, the cells that it remembers from the start of the level. With them it estimates how many
    // hits a goal still needs.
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

    // The commands of the turns that are still being played, and those of the current turn.
    std::vector<std::unique_ptr<CommandStore>> stores;
    CommandStore *commands;
    // What NewQueue returns while no commands are recorded: queues that only note whether anything was added. The next
    // turn reuses them.
    std::vector<std::unique_ptr<Queue>> countingQueues;
    size_t usedCountingQueues = 0;
    bool isRecording = false;
    Queue countingQueue{Queue::Sink::Counting};
    Queue noQueue{Queue::Sink::None};
};

}
