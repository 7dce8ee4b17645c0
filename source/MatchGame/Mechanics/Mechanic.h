#pragma once

// How a mechanic is written
//
// A mechanic is one rule of a turn. It is a class with up to three kinds of data, and the difference matters, because
// boards are cloned by the thousand to look ahead:
//
//     // A block of this kind breaks when something lies on top of it.
//     struct BreakFromTopSettings : MechanicSettings {             // what designers set: shared by all, never changed
//         Ref<BlockDefinition> blockDefinition;
//         int32_t damage = 0;
//         static void Describe(TypeDescription<BreakFromTopSettings> type);
//     };
//     struct BreakFromTopState {                                   // what it remembers: copied with the board
//         BlockList activeTargets;
//         void Visit(KeptBlocks &kept) { kept(activeTargets); }
//     };
//     class BreakFromTop final : public MechanicOf<BreakFromTopSettings, BreakFromTopState>,
//                                public Mechanic::IDirtyBoardObserver {
//     public:
//         using MechanicOf::MechanicOf;
//         void Initialize() override { OnDirtyBoard(); }
//         bool Apply(Queue &queue) override;
//         void OnDirtyBoard() override;
//
//     private:
//         Blocks found;                                            // scratch: empty between calls, never copied
//     };
//
// and in the .cpp file
//
//     void BreakFromTopSettings::Describe(TypeDescription<BreakFromTopSettings> type) {
//         type.Base<MechanicSettings>()
//             .Fields<&BreakFromTopSettings::blockDefinition, &BreakFromTopSettings::damage>();
//     }
//     DESCRIBED_TYPE(MechanicDefinitionOf<BreakFromTop>, "MatchGame.BreakFromTopDefinition")
//
// Designers then write an asset like this, and name it among the mechanics of a board or a list:
//
//     {"type": "MatchGame.BreakFromTopDefinition", "name": "HoneyFromTop",
//      "prototype": {"depthId": "board/depths/pieces", "blockDefinition": "board/blocks/honey/Honey", "damage": 1}}
//
// - Use only the board, the simulator and the mechanic itself: no view, and nothing that other boards share.
//   Configuration and services come from simulator->Configuration() and simulator->Services().
// - Random numbers come from Board().random alone, in the order and number that the rule states.
// - Blocks are plain data in the board's memory. References to them are valid until the next turn starts. To keep one
//   longer, store a BlockList, a BlockId or a key. The state's Visit must name all lists, ids and BreakContexts that it
//   keeps, or their blocks are gone by then.
// - Keep the state small and in flat containers (std::vector): it is copied for every look-ahead. Clear scratch lists,
//   don't make new ones: a look-ahead must not allocate.
// - What the player sees is written to the queue: queue.Enqueue<PlayAudio>(InParallel, index, delay). The queue may be
//   one that only counts, so never let the board depend on a returned command, nor draw random numbers for a command
//   alone. simulator->NewQueue(order, delay) gives a queue for nested commands; enqueue it when it isn't empty.
// - Apply returns whether it changed anything; after true the rules before it run again. So never return true for
//   nothing.
// - Break blocks through the simulator (TryBreakBlock), place them through the board (SetBlockModel), and create them
//   with their definition (CreateModel) or a factory.

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Queue.h"

namespace MatchGame {

class MechanicDefinition;
class MechanicMap;

// Blocks that a mechanic's state refers to.
using BlockList = std::vector<BlockId>;

// Visits the blocks that a mechanic's state refers to. When a turn starts, this keeps them in memory. After cloning, it
// makes the clone's state refer to the clone's blocks.
class KeptBlocks {
public:
    // Makes a visitor that protects the blocks it visits from being freed at the start of a turn.
    explicit KeptBlocks(BoardModel &board) : board(board) {}
    // Makes a visitor that replaces the source's blocks by those of its clone.
    KeptBlocks(BoardModel &board, const BoardModel &source) : board(board), source(&source) {}

    // When a turn starts, keeps the blocks from being freed. After cloning, replaces each by the clone's block on the
    // same cell, or by BlockId() if there is none.
    void operator()(BlockList &list);
    // Keeps the blocks from being freed when a turn starts. Unlike operator(), this also works for blocks that are not
    // on their cell, such as flying ones.
    void Same(BlockId block);
    void Same(const BlockList &list);
    void operator()(BreakContext &context);
    void operator()(std::vector<BreakContext> &contexts);

    // Whether the memory for one turn must not be freed. True once a BreakContext was kept, as its lists are in that
    // memory.
    bool KeepsTurnData() const { return keepsTurnData; }

private:
    BoardModel &board;
    const BoardModel *source = nullptr;
    bool keepsTurnData = false;
};

// Settings that every mechanic has.
struct MechanicSettings {
    bool isEnabled = true;
    // Whether a MechanicList stops when this mechanic's Apply returns false.
    bool breakIfNoChanges = false;
    Ref<BoardDepthId> depthId;
    static void Describe(TypeDescription<MechanicSettings> type);
};

// How often a block can be hit.
enum class BreakCadence : int32_t { OncePerCascade, OncePerReduce, OncePerTurn };

class Mechanic {
public:
    explicit Mechanic(const MechanicSettings &settings)
        : isEnabled(settings.isEnabled), breakIfNoChanges(settings.breakIfNoChanges), depth(DepthOf(settings.depthId)) {
    }
    Mechanic(const Mechanic &) = delete;
    Mechanic &operator=(const Mechanic &) = delete;
    virtual ~Mechanic() = default;

    // A disabled mechanic is neither applied nor asked for spawns, but it still observes.
    bool isEnabled;
    bool breakIfNoChanges;

    // The name of the mechanic's definition.
    NameId Name() const { return name; }
    const MechanicDefinition &Definition() const { return *definition; }
    int Depth() const { return depth; }
    BoardModel &Board() const { return *board; }

    // Called once, on the new board. Clones copy the state instead.
    virtual void Initialize() {}
    // Called once at the start of the level: Finalize for the board, then FinalizeVisual for what is shown.
    virtual void Finalize(Queue &queue) {}
    virtual void FinalizeVisual(Queue &queue) {}
    // Does one step of the rule. Returns whether the board or the mechanic's state has changed.
    virtual bool Apply(Queue &queue) = 0;
    // Called for a spawner that may be overruled. Returns the block to spawn, or null. distance is how far the block
    // will fall.
    virtual BlockModel *TrySpawnBlock(TileModel &tile, int distance) { return nullptr; }
    // Called for every spawned block. Returns the block that is to replace it, or null.
    virtual BlockModel *TryReplaceSpawnBlock(BlockModel &block, Queue &queue) { return nullptr; }
    // The steps of the goal that this mechanic measures: how many there are, and how many are done.
    virtual int32_t TotalProgressIndex() const { return 0; }
    virtual int32_t CurrentProgressIndex() const { return 0; }
    // Tells developers how the mechanic tunes the level.
    virtual std::string TuningDetails() const { return {}; }

    // Copies the state of the same mechanic in the simulator that was cloned. MechanicOf does this for the declared
    // state.
    virtual void CopyState(const Mechanic &source);
    virtual void VisitState(KeptBlocks &kept) {}
    // Called when an error has ended the turn. Forgets all that was in progress.
    virtual void Abandon() {}

    // A mechanic can derive from the observers below, which are called in the order of the board's mechanics. What they
    // add to `queue` is shown to the player. `delay` is in milliseconds.
    class IResolveStartObserver {
    public:
        virtual void OnResolveStart() = 0;
    };
    class IResolveEndObserver {
    public:
        virtual void OnResolveEnd(Queue &queue, bool resolveDidChange) = 0;
    };
    // Called after a swap or tap that costs a move.
    class IMoveIncrementObserver {
    public:
        virtual void OnMoveIncrement(Queue &queue) = 0;
    };
    // Called when everything that followed from a move is done.
    class IMoveCompleteObserver {
    public:
        virtual void OnMoveComplete() = 0;
    };
    // Called when an effect has created and placed a block.
    class ICreatedBlockObserver {
    public:
        virtual void OnCreatedBlock(BlockModel &block, uint32_t delay, Queue &queue) = 0;
    };
    // Called before a block takes damage. Changes to the context have an effect on the break.
    class IBreakBlockObserver {
    public:
        virtual void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // Called when a block has taken damage, before goals are collected.
    class IPostBreakBlockObserver {
    public:
        virtual void OnPostBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // Called when a cell without a block was hit. The context has no target.
    class IEmptyBreakObserver {
    public:
        virtual void OnEmptyBreak(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // Called before a block becomes another.
    class IMorphBlockObserver {
    public:
        virtual void OnMorphBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // Called when a new block gets its first cell.
    class ICreateBlockObserver {
    public:
        virtual void OnCreateBlock(BlockModel &block, bool addedToCube) = 0;
    };
    // Called when a mechanic announces a change of a block's state.
    class IUpdateBlockObserver {
    public:
        virtual void OnUpdateBlock(BlockModel &block) = 0;
    };
    // Called before the board is refilled.
    class IPopulateObserver {
    public:
        virtual void OnPopulate(Queue &queue) = 0;
    };
    class IDirtyBoardObserver {
    public:
        virtual void OnDirtyBoard() = 0;
    };
    class BoosterContext;
    class IBoosterObserver {
    public:
        virtual void OnBooster(Queue &queue, BoosterContext &context) = 0;
    };
    class IClearProtectionObserver {
    public:
        virtual void OnClearProtection(BreakCadence cadence) = 0;
    };
    class IRemoveProtectionObserver {
    public:
        virtual void OnRemoveProtection(BlockModel &block) = 0;
    };
    class IGravityChangedObserver {
    public:
        virtual void OnGravityChanged(Queue &queue) = 0;
    };
    // Called when a seeker has chosen the cell to fly to.
    class ISeekerTargetedObserver {
    public:
        virtual void OnSeekerTargeted(const Vector3Int &cubeKey) = 0;
    };
    class IInvalidSwapObserver {
    public:
        virtual void OnInvalidSwap(const Vector2Int &gridKey0, const Vector2Int &gridKey1, Queue &queue) = 0;
    };
    class ITransitionBoardObserver {
    public:
        virtual void OnTransitionBoardStart(int32_t boardIndex, Queue &queue) = 0;
        virtual void OnTransitionBoardEnd(int32_t boardIndex, Queue &queue) = 0;
    };
    class ITuningEnabledObserver {
    public:
        virtual void OnTuningEnabled(const std::vector<std::string> &tuningEnabledSet) = 0;
    };

protected:
    Simulator *simulator = nullptr;

private:
    friend class MechanicMap;

    BoardModel *board = nullptr;
    const MechanicDefinition *definition = nullptr;
    NameId name;
    int depth;
};

// What an in-level booster is about to do.
class Mechanic::BoosterContext {
public:
    std::vector<Vector3Int> TargetCubeKeys;
    Blocks Targets;
    // For each target whether the booster breaks it.
    std::vector<bool> BreakBlocks;
    uint32_t InitialDelay = 0;
    uint32_t PerTargetDelay = 0;

    uint32_t TotalDelay(uint32_t targetIndex) const { return InitialDelay + targetIndex * PerTargetDelay; }
    bool BreaksAnyBlocks() const {
        return std::find(BreakBlocks.begin(), BreakBlocks.end(), true) != BreakBlocks.end();
    }
};

struct NoState {};

// The base of a mechanic with settings and state. To extend another mechanic, name it as the last argument; the
// settings must then derive from those of that mechanic.
template <typename SettingsType = MechanicSettings, typename StateType = NoState, typename Base = Mechanic>
class MechanicOf : public Base {
public:
    using Settings = SettingsType;
    explicit MechanicOf(const Settings &settings) : Base(settings), settings(settings) {}

    void CopyState(const Mechanic &source) override {
        Base::CopyState(source);
        state = static_cast<const MechanicOf &>(source).state;
    }
    void VisitState(KeptBlocks &kept) override {
        Base::VisitState(kept);
        if constexpr (requires { state.Visit(kept); })
            state.Visit(kept);
    }

protected:
    const Settings &settings;
    StateType state;
};

// The asset that designers write for a mechanic, and that creates it for a simulator.
class MechanicDefinition : public NamedAsset {
public:
    // The author's note.
    std::string description;

    // `mechanics` has the mechanics that were already created for the same simulator.
    virtual std::unique_ptr<Mechanic> CreateMechanic(MechanicMap &mechanics) const = 0;
    static void Describe(TypeDescription<MechanicDefinition> type);
};

template <typename M>
class MechanicDefinitionOf : public MechanicDefinition {
public:
    typename M::Settings prototype;

    std::unique_ptr<Mechanic> CreateMechanic(MechanicMap &) const override { return std::make_unique<M>(prototype); }
    static void Describe(TypeDescription<MechanicDefinitionOf> type) {
        type.template Base<MechanicDefinition>().template Field<&MechanicDefinitionOf::prototype>("prototype");
    }
};

}
