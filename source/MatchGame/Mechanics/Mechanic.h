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
// Designers then write, and name it in a board's or a list's mechanics:
//
//     {"type": "MatchGame.BreakFromTopDefinition", "name": "HoneyFromTop",
//      "prototype": {"depthId": "board/depths/pieces", "blockDefinition": "board/blocks/honey/Honey", "damage": 1}}
//
// - Touch only the board, the simulator and yourself: nothing that is shared with other boards, no service, no view.
//   What the program around says comes from simulator->Configuration() and simulator->Services().
// - Chances come from Board().random alone, in the order and number that the rule states.
// - Blocks are plain data in the board's memory. References to them hold until the next turn starts. What is kept
//   longer is a BlockList, a BlockId, or a key; the state's Visit names them, and BreakContexts, or they are gone by
//   then.
// - Keep state small and in flat containers (std::vector): it is copied for every look-ahead. Clear scratch lists,
//   don't make new ones: a look-ahead must not allocate.
// - What the player sees is written to the queue: queue.Enqueue<PlayAudio>(InParallel, index, delay). The queue may
//   be one that only counts, so never let the board depend on a command that comes back, nor draw chances for a
//   command alone. simulator->NewQueue(order, delay) gives a queue for nested commands; enqueue it when it isn't
//   empty.
// - Apply tells whether it changed anything; true has the rules before it run again. So never answer true for nothing.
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

// Visits what a state keeps of the board: when a turn starts, so that it stays, and after cloning, so that it becomes
// what the clone has.
class KeptBlocks {
public:
    // For keeping.
    explicit KeptBlocks(BoardModel &board) : board(board) {}
    // For a clone.
    KeptBlocks(BoardModel &board, const BoardModel &source) : board(board), source(&source) {}

    // In a clone a listed block becomes whatever stands on its cell, or none.
    void operator()(BlockList &list);
    // The very block in a clone too: for what flies, or waits off the board.
    void Same(BlockId block);
    void Same(const BlockList &list);
    void operator()(BreakContext &context);
    void operator()(std::vector<BreakContext> &contexts);

    // Whether something was kept that the turn's data belongs to.
    bool KeepsTurnData() const { return keepsTurnData; }

private:
    BoardModel &board;
    const BoardModel *source = nullptr;
    bool keepsTurnData = false;
};

// What designers set on every mechanic.
struct MechanicSettings {
    bool isEnabled = true;
    // False from Apply then ends the pass of the list it is in.
    bool breakIfNoChanges = false;
    // The depth it works on.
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

    // A disabled one is neither applied nor asked for spawns, but it still observes.
    bool isEnabled;
    bool breakIfNoChanges;

    // That of its definition.
    NameId Name() const { return name; }
    const MechanicDefinition &Definition() const { return *definition; }
    int Depth() const { return depth; }
    BoardModel &Board() const { return *board; }

    // Once, on the fresh board. Clones copy the state instead.
    virtual void Initialize() {}
    // Once at the start of the level: on the board, then for what is shown.
    virtual void Finalize(Queue &queue) {}
    virtual void FinalizeVisual(Queue &queue) {}
    // One step of the rule: whether it changed the board or its own state.
    virtual bool Apply(Queue &queue) = 0;
    // Asked by a spawner that may be overruled: the block to spawn, or none. The distance is that of the way it will
    // fall.
    virtual BlockModel *TrySpawnBlock(TileModel &tile, int distance) { return nullptr; }
    // Asked about every spawned block: the one to take in its place, or none.
    virtual BlockModel *TryReplaceSpawnBlock(BlockModel &block, Queue &queue) { return nullptr; }
    // For goals that are measured by a mechanic.
    virtual int32_t TotalProgressIndex() const { return 0; }
    virtual int32_t CurrentProgressIndex() const { return 0; }
    // A line for the tools about how it tunes the level.
    virtual std::string TuningDetails() const { return {}; }

    // The source is the same mechanic of the simulator that was cloned. MechanicOf does this for the declared state.
    virtual void CopyState(const Mechanic &source);
    virtual void VisitState(KeptBlocks &kept) {}
    // An error has ended the turn: forget what was under way.
    virtual void Abandon() {}

    // What happens on the board. A mechanic that derives from one of these hears of it, in the order of the board's
    // mechanics. Delays are in milliseconds within the queue, to which it may write.
    class IResolveStartObserver {
    public:
        virtual void OnResolveStart() = 0;
    };
    class IResolveEndObserver {
    public:
        virtual void OnResolveEnd(Queue &queue, bool resolveDidChange) = 0;
    };
    // A move was counted.
    class IMoveIncrementObserver {
    public:
        virtual void OnMoveIncrement(Queue &queue) = 0;
    };
    // Everything that followed from a move is done.
    class IMoveCompleteObserver {
    public:
        virtual void OnMoveComplete() = 0;
    };
    // An effect has created and placed a block.
    class ICreatedBlockObserver {
    public:
        virtual void OnCreatedBlock(BlockModel &block, uint32_t delay, Queue &queue) = 0;
    };
    // A block is about to take damage. Changes to the context show in the break.
    class IBreakBlockObserver {
    public:
        virtual void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // It has taken it; goals are collected after this.
    class IPostBreakBlockObserver {
    public:
        virtual void OnPostBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // A cell without a block was hit: the context has no target.
    class IEmptyBreakObserver {
    public:
        virtual void OnEmptyBreak(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // A block is about to become another.
    class IMorphBlockObserver {
    public:
        virtual void OnMorphBlock(BreakContext &context, uint32_t delay, Queue &queue) = 0;
    };
    // A block got its key on the board.
    class ICreateBlockObserver {
    public:
        virtual void OnCreateBlock(BlockModel &block, bool addedToCube) = 0;
    };
    // A mechanic announces that a block's state changed.
    class IUpdateBlockObserver {
    public:
        virtual void OnUpdateBlock(BlockModel &block) = 0;
    };
    // The board is about to be refilled.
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
    // A seeker has chosen the cell it will fly to.
    class ISeekerTargetedObserver {
    public:
        virtual void OnSeekerTargeted(const Vector3Int &cubeKey) = 0;
    };
    // A swap came to nothing.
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

// The base of a mechanic with settings and state. One that extends another mechanic names it as the last argument; its
// settings then derive from those of that mechanic.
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

// Authors a mechanic.
class MechanicDefinition : public NamedAsset {
public:
    // The author's note.
    std::string description;

    // The map has the mechanics made before for the same simulator.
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
