/*
 * Three implementations of one interface, which differ mainly in how a resolve ends. The live one
 * hands it to the level, and its callback may come later. The blind one simulates it within the
 * call and keeps its own count and signal for that. The one for the second engine resolves nothing
 * and reports success at once. Code that uses the interface must therefore cope with a callback
 * that runs before Resolve has returned.
 */
#pragma once

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "SecondEngine/Presentation/IPuzzleGameBoardController.h"

namespace MatchGame {
class IBoardController;
}

namespace BoardPowers {

// Connects powers with the board on the screen; in a level with several boards, with the current one.
class LivePowersBoardCommunicator final : public IPowersBoardCommunicator {
public:
    explicit LivePowersBoardCommunicator(MatchGame::IBoardController &level);

    BoardPowers::PowerCommunicationMode PowerCommunicationMode() const override {
        return BoardPowers::PowerCommunicationMode::LIVE;
    }
    int32_t ResolveCount() const override;
    // Only this kind of board answers true; on the other two, waiting actions disregard their
    // setting.
    bool OnlyWhenInputIsValid() const override { return true; }
    void ResolveMechanic(const ResolveCallback &onResolveComplete,
                         const MatchGame::MechanicDefinition *mechanicDefinition, bool useCommandQueue) override;
    // A null mechanic stands for a whole turn, so both methods share one path and one test for a
    // missing level. In the blind class it is the other way round: ResolveMechanic falls back on
    // Resolve.
    void Resolve(const ResolveCallback &onResolveComplete, bool useCommandQueue) override {
        ResolveMechanic(onResolveComplete, nullptr, useCommandQueue);
    }
    void AddOnResolve(const ResolveCallback &onResolve) override;
    void RemoveOnResolve(const ResolveCallback &onResolve) override;
    // The other two classes don't override this and inherit the null of the base, so callers must
    // expect no view.
    MatchGame::BlockView *GetBlockView(int32_t key) const override;
    void PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset, int32_t depthOffset,
                   bool rescale) override;
    bool OwnsTileView(const MatchGame::TileView &tileView) const override;
    Hostside::Transform *GetBoardViewTransform() const override;
    Vector3 GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const override;
    Vector3 GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t depth) const override;

protected:
    MatchGame::Executor *Commands(std::string_view purpose, const Type &command) override;

private:
    // Looked up at each call instead of stored, so that in a level with several boards the answers
    // follow the current one.
    MatchGame::BoardController *Board() const;

    // Can't be pointed at another level later: a new level needs a new communicator. The methods
    // still test it for null.
    const Ref<MatchGame::IBoardController> level;
};

// For a board without views, on which games are simulated. Resolve and ResolveMechanic are finished when they return.
class BlindPowersBoardCommunicator final : public IPowersBoardCommunicator {
public:
    // Resolve and ResolveMechanic use the simulator without a test, so it must not be set to null
    // afterwards.
    explicit BlindPowersBoardCommunicator(MatchGame::Simulator &simulator) { SetSimulator(&simulator); }

    // Never set, since boards without views have no controller.
    Ref<MatchGame::IBoardController> BoardController;

    BoardPowers::PowerCommunicationMode PowerCommunicationMode() const override {
        return BoardPowers::PowerCommunicationMode::BLIND;
    }
    int32_t ResolveCount() const override { return resolveCount; }
    // A count set from within a resolve callback is still lowered by one when Complete ends: 3
    // becomes 2.
    void SetResolveCount(int32_t count) { resolveCount = count; }
    bool OnlyWhenInputIsValid() const override { return false; }
    void ResolveMechanic(const ResolveCallback &onResolveComplete,
                         const MatchGame::MechanicDefinition *mechanicDefinition, bool useCommandQueue) override;
    void Resolve(const ResolveCallback &onResolveComplete, bool useCommandQueue) override;
    void AddOnResolve(const ResolveCallback &callback) override { onResolve.Add(callback); }
    void RemoveOnResolve(const ResolveCallback &callback) override { onResolve.Remove(callback); }
    void PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset, int32_t depthOffset,
                   bool rescale) override;
    // There is no board view to compare with, so a check for foreign tiles lets every tile view
    // pass.
    bool OwnsTileView(const MatchGame::TileView &) const override { return true; }
    Hostside::Transform *GetBoardViewTransform() const override;
    Vector3 GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const override;
    Vector3 GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t depth) const override;
    // The helper is dropped, so GetHelperObject stays null on this board.
    void SetHelperObject(std::shared_ptr<Target>) override {}

protected:
    MatchGame::Executor *Commands(std::string_view purpose, const Type &command) override;

private:
    // Ends a resolve. Each call needs exactly one increment of resolveCount before it, or the
    // count drifts.
    void Complete(const ResolveCallback &onResolveComplete, bool didChange);

    // Above 0 while a resolve or its callbacks run. Nested resolves add up.
    int32_t resolveCount = 0;
    // Without a level to announce the end of turns, the communicator has its own signal, which
    // Complete raises.
    Signal<BlindPowersBoardCommunicator, bool> onResolve;
};

// For a level of the second puzzle engine. It has no turns to wait for, so Resolve calls back at once. Powers change
// the board only through the inputs that AddInput gets.
class LivePuzzleGamePowersBoardCommunicator final : public IPowersBoardCommunicator {
public:
    using TryGetTarget = Delegate<bool(Vector3Int &target)>;

    // The level sets both. They may return null.
    Delegate<PuzzleGame::IPuzzleGameBoardController *()> getBoardController;
    Delegate<PuzzleGame::BoardSimulator *()> getBoardSimulator;

    // Takes ownership. The order matters, since GetInput returns the first match: of two inputs of
    // the same class, the one added earlier wins. Pointers from GetInput stay valid when the list
    // grows, but a span from Inputs may not.
    void AddInput(std::unique_ptr<MatchGame::Input> input) { inputs.push_back(std::move(input)); }
    // Returns a function that finds cells with these rules, not the engine's own.
    TryGetTarget TryGetTargetWithCustomRules(std::vector<Ref<PuzzleGame::TargetRule>> targetRules);

    BoardPowers::PowerCommunicationMode PowerCommunicationMode() const override {
        return BoardPowers::PowerCommunicationMode::LIVE_PUZZLE_GAME;
    }
    // Code that waits until no turn is running can go on at once.
    int32_t ResolveCount() const override { return 0; }
    bool OnlyWhenInputIsValid() const override { return false; }
    void ResolveMechanic(const ResolveCallback &onResolveComplete, const MatchGame::MechanicDefinition *,
                         bool) override {
        // Reports success whatever the mechanic is, and before this method returns, so that a tree
        // of actions doesn't stop here.
        onResolveComplete(true);
    }
    void Resolve(const ResolveCallback &onResolveComplete, bool) override { onResolveComplete(true); }
    // The callback isn't kept, so an action must not rely on it to go on.
    void AddOnResolve(const ResolveCallback &) override {}
    void RemoveOnResolve(const ResolveCallback &) override {}
    // The base class would listen to a MatchGame simulator. Here broken blocks are reported
    // through the helper object instead.
    void AddOnPostBlockBreak(const BlockBreakCallback &) override {}
    void RemoveOnPostBlockBreak(const BlockBreakCallback &) override {}
    void PlaceView(Norvex::View &, const Vector3Int &, const Vector2 &, int32_t, bool) override {}
    bool OwnsTileView(const MatchGame::TileView &) const override { return false; }
    Hostside::Transform *GetBoardViewTransform() const override;
    Vector3 GetWorldPositionFromBoardView(const Vector3Int &cubeKey) const override;
    Vector3 GetLocalPositionFromBoardView(const Vector2Int &gridKey, int32_t depth) const override;
    // No cell is skipped, whatever allowEmptyTile says, so powers treat all cells alike here.
    bool SkipEmptyTile(const Vector2Int &, bool) const override { return false; }

protected:
    // Replaces the simulator's inputs with the added ones, which lets GetInput work without a
    // MatchGame simulator.
    std::span<const std::unique_ptr<MatchGame::Input>> Inputs() const override { return inputs; }
    // Subscriptions to commands do nothing here, and unlike in the blind class no warning is
    // logged.
    MatchGame::Executor *Commands(std::string_view, const Type &) override { return nullptr; }

private:
    std::vector<std::unique_ptr<MatchGame::Input>> inputs;
};

}
