#pragma once

#include "BoardPowers/IPowerManager.h"

#include "Foundation/Geometry.h"
#include "MatchGame/Presentation/Executor.h"
#include "MatchGame/Simulator/Simulator.h"

namespace Hostside {
class Transform;
}
namespace MatchGame {
class BlockView;
class TileView;
}

namespace BoardPowers {

// The kind of board on which powers act: one on the screen, one without views, or a level of the second puzzle engine.
enum class PowerCommunicationMode : int32_t { LIVE, BLIND, LIVE_PUZZLE_GAME };

// The modules, or parts, that powers get on one board in addition to their own. The key is the supply that provides the
// power and decides whether it may be used.
class PowerCustomModuleMap {
public:
    // Returns null if there are none.
    const std::vector<Ref<PowerModuleDefinition>> *Get(const SupplyDefinition *supplyDefinition) const;
    void Add(const SupplyDefinition *supplyDefinition, const std::vector<Ref<PowerModuleDefinition>> &modules);
    void Set(const CustomModuleMap &source) { customModules = source; }

private:
    CustomModuleMap customModules;
};

// All access of powers to a board, so that the same power works on each kind of board. What a kind of board doesn't
// support returns null or does nothing.
class IPowersBoardCommunicator : public Target {
public:
    using ResolveCallback = Delegate<void(bool success)>;
    using BlockBreakCallback = Delegate<void(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &)>;

    // The simulator, the board and the goals may each be null. Board and goals are those of the simulator, unless
    // others are set.
    MatchGame::Simulator *Simulator() const { return simulator.Get(); }
    void SetSimulator(MatchGame::Simulator *newSimulator) { simulator = newSimulator; }
    MatchGame::BoardModel *BoardModel() const;
    void SetBoardModel(MatchGame::BoardModel *newBoard) { boardModel = newBoard; }
    const MatchGame::BlockGoalSet *BlockGoalSet() const;
    void SetBlockGoalSet(std::shared_ptr<MatchGame::BlockGoalSet> goals) { blockGoalSet = std::move(goals); }

    virtual BoardPowers::PowerCommunicationMode PowerCommunicationMode() const = 0;
    // How many turns are running or being shown.
    virtual int32_t ResolveCount() const = 0;
    // Whether actions that wait for events follow their setting onlyWhenInputIsValid on this kind of board.
    virtual bool OnlyWhenInputIsValid() const = 0;

    // Calls back when everything has been shown. Without a mechanic, a whole turn is resolved.
    virtual void ResolveMechanic(const ResolveCallback &onResolveComplete,
                                 const MatchGame::MechanicDefinition *mechanicDefinition, bool useCommandQueue) = 0;
    virtual void Resolve(const ResolveCallback &onResolveComplete, bool useCommandQueue) = 0;
    // Adds a callback for the end of every turn.
    virtual void AddOnResolve(const ResolveCallback &onResolve) = 0;
    virtual void RemoveOnResolve(const ResolveCallback &onResolve) = 0;
    virtual void AddOnPostBlockBreak(const BlockBreakCallback &onBlockBreak);
    virtual void RemoveOnPostBlockBreak(const BlockBreakCallback &onBlockBreak);

    // Returns the first input of this class or a subclass, if any.
    template <typename T>
    T *GetInput() const {
        for (const std::unique_ptr<MatchGame::Input> &input : Inputs()) {
            if (T *found = dynamic_cast<T *>(input.get()))
                return found;
        }
        return nullptr;
    }

    // Calls back for each command of exactly this class, before it is shown.
    template <typename T>
    void SubscribeToCommand(const Delegate<void(T &)> &onHandle) {
        if (MatchGame::Executor *commands = Commands("subscribe to", Type::Of<T>()))
            commands->Subscribe(onHandle);
    }
    template <typename T>
    void UnsubscribeFromCommand(const Delegate<void(T &)> &onHandle) {
        if (MatchGame::Executor *commands = Commands("unsubscribe from", Type::Of<T>()))
            commands->Unsubscribe(onHandle);
    }

    virtual MatchGame::BlockView *GetBlockView(int32_t key) const { return nullptr; }
    virtual void PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset, int32_t depthOffset,
                           bool rescale) = 0;
    virtual bool OwnsTileView(const MatchGame::TileView &tileView) const = 0;
    virtual Hostside::Transform *GetBoardViewTransform() const = 0;
    virtual Vector3 GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const = 0;
    virtual Vector3 GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t depth) const = 0;

    // Whether powers ignore this cell because it is empty.
    virtual bool SkipEmptyTile(const Vector2Int &gridKey, bool allowEmptyTile) const;

    // In levels of the second engine, an IPuzzleGameHelperObject that reports broken blocks; null in all others.
    virtual void SetHelperObject(std::shared_ptr<Target> helper) { helperObject = std::move(helper); }
    Target *GetHelperObject() const { return helperObject.get(); }

    PowerCustomModuleMap customModules;

protected:
    virtual std::span<const std::unique_ptr<MatchGame::Input>> Inputs() const;
    // Returns the executor that plays the commands; null if there is none. The parameters are for the log.
    virtual MatchGame::Executor *Commands(std::string_view purpose, const Type &command) = 0;

private:
    Ref<MatchGame::Simulator> simulator;
    MatchGame::BoardModel *boardModel = nullptr;
    std::shared_ptr<MatchGame::BlockGoalSet> blockGoalSet;
    std::shared_ptr<Target> helperObject;
};

}
