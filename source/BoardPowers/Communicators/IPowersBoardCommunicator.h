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

// On which board powers act: one that is shown, one without views, or a level of the second puzzle engine.
enum class PowerCommunicationMode : int32_t { LIVE, BLIND, LIVE_PUZZLE_GAME };

// Further modules for the powers of a supply, on one board.
class PowerCustomModuleMap {
public:
    // None where there are none.
    const std::vector<Ref<PowerModuleDefinition>> *Get(const SupplyDefinition *supplyDefinition) const;
    void Add(const SupplyDefinition *supplyDefinition, const std::vector<Ref<PowerModuleDefinition>> &modules);
    // In place of all that was there.
    void Set(const CustomModuleMap &source) { customModules = source; }

private:
    CustomModuleMap customModules;
};

// The one way in which powers reach a board, so that the same power works on each kind of it. What a kind of board
// doesn't have answers with nothing.
class IPowersBoardCommunicator : public Target {
public:
    using ResolveCallback = Delegate<void(bool success)>;
    using BlockBreakCallback = Delegate<void(MatchGame::BreakContext &context, uint32_t delay, MatchGame::Queue &)>;

    // What is played; each may be none. Board and goals are those of the simulator unless others are set.
    MatchGame::Simulator *Simulator() const { return simulator.Get(); }
    void SetSimulator(MatchGame::Simulator *newSimulator) { simulator = newSimulator; }
    MatchGame::BoardModel *BoardModel() const;
    void SetBoardModel(MatchGame::BoardModel *newBoard) { boardModel = newBoard; }
    const MatchGame::BlockGoalSet *BlockGoalSet() const;
    void SetBlockGoalSet(std::shared_ptr<MatchGame::BlockGoalSet> goals) { blockGoalSet = std::move(goals); }

    virtual BoardPowers::PowerCommunicationMode PowerCommunicationMode() const = 0;
    // Turns that are running or being shown.
    virtual int32_t ResolveCount() const = 0;
    // Whether taps on a power count only while the player may move.
    virtual bool OnlyWhenInputIsValid() const = 0;

    // The callback comes when everything has been shown. Without a definition this is a whole turn.
    virtual void ResolveMechanic(const ResolveCallback &onResolveComplete,
                                 const MatchGame::MechanicDefinition *mechanicDefinition, bool useCommandQueue) = 0;
    virtual void Resolve(const ResolveCallback &onResolveComplete, bool useCommandQueue) = 0;
    // After each of them.
    virtual void AddOnResolve(const ResolveCallback &onResolve) = 0;
    virtual void RemoveOnResolve(const ResolveCallback &onResolve) = 0;
    virtual void AddOnPostBlockBreak(const BlockBreakCallback &onBlockBreak);
    virtual void RemoveOnPostBlockBreak(const BlockBreakCallback &onBlockBreak);

    // The first input of the class or one derived from it.
    template <typename T>
    T *GetInput() const {
        for (const std::unique_ptr<MatchGame::Input> &input : Inputs()) {
            if (T *found = dynamic_cast<T *>(input.get()))
                return found;
        }
        return nullptr;
    }

    // Commands of exactly the class, before they are shown.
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

    // Whether powers pass over the cell.
    virtual bool SkipEmptyTile(const Vector2Int &gridKey, bool allowEmptyTile) const;

    // Something of the level that its actions know.
    virtual void SetHelperObject(std::shared_ptr<Target> helper) { helperObject = std::move(helper); }
    Target *GetHelperObject() const { return helperObject.get(); }

    PowerCustomModuleMap customModules;

protected:
    virtual std::span<const std::unique_ptr<MatchGame::Input>> Inputs() const;
    // What plays the commands, for somebody who wants to do this with one of the class.
    virtual MatchGame::Executor *Commands(std::string_view purpose, const Type &command) = 0;

private:
    Ref<MatchGame::Simulator> simulator;
    MatchGame::BoardModel *boardModel = nullptr;
    std::shared_ptr<MatchGame::BlockGoalSet> blockGoalSet;
    std::shared_ptr<Target> helperObject;
};

}
