#pragma once

#include "Engine/Utilities/Multiplexer.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelController.h"
#include "MatchGame/Presentation/Views/BoardMask.h"

#include <deque>

namespace Norvex {
class ProgressImageView;
class TextView;
}

namespace MatchGame {

class BoardSetView;
class BorderView;
class CollectDoober;
class PathMoveCommand;

// A level in play: a controller for each of its boards, and the moves, score and goals of all together. Its definition
// creates it with boards and numbers; the owner adds the views:
//
//     const auto level = definition.CreateLevelController(seed, init);
//     level->Initialize(*boardSetView);
//     level->Initialize(*hud);            // a set of goal views, text views and progress bars
//     level->Assemble();
//     level->Preview(startToPlay);
//
// For blocks, views and inputs, use CurrentBoard(). The board set view is destroyed with the level controller.
class LevelController final : public ILevelController, public Norvex::IComponentSet, private RoutineOwner {
public:
    // In seconds.
    static constexpr float PREVIEW_WAIT_TIME = 0.75f;

    explicit LevelController(const LevelSettings &prototype) : settings(prototype) {}
    ~LevelController() override;

    LevelSettings settings;
    // The level's tuning. May contain a server's changes to the boards (Tuning::LevelDelta), which Assemble applies.
    std::vector<std::shared_ptr<TuningData>> TuningDatas;

    // --- Assembly ---

    // Adds a component. Boards are copied, and must have a simulator; the level only refers to everything else.
    void Initialize(Norvex::IComponent &initializer) override;
    // Adds a number that the level counts, such as its moves or its score. If it already has one with this bindingKey,
    // the new count is added to the old one.
    void Initialize(const IntGoal &goal);
    // Builds all boards, and selects none. Throws an InvalidOperationError if there is no board set view.
    void Assemble() override;
    std::vector<Norvex::IComponent *> Members() const override;

    // --- Boards ---

    BoardController *CurrentBoard() override { return boardControllerMux.Current().get(); }
    std::vector<BoardController *> Boards() override;
    BoardController *PriorBoardController() const override { return boardControllerMux.Prior().get(); }
    BoardSimulatorComponent *CurrentBoardSimulator() const override { return boardSimulatorMux.Current().get(); }
    BoardSimulatorComponent *PriorBoardSimulator() const override { return boardSimulatorMux.Prior().get(); }
    int32_t BoardCount() const override { return static_cast<int32_t>(boardSimulatorMux.Members().size()); }
    int32_t BoardIndex() const override { return std::max(boardSimulatorMux.CurrentIndex(), isAssembled ? -1 : 0); }
    bool Contiguous() const override { return settings.contiguous; }

    void Preview(const Action &onComplete = {}) override { StartRoutine(TryPreview(onComplete)); }
    bool PreviewCompleted() const override { return previewCompleted; }
    void SelectBoard(int32_t index, bool transitioning, const Action &onComplete = {}) override;

    // --- Turns ---

    void Resolve(std::string_view context, const ResolveCallback &onComplete = {}) {
        Resolve(context, onComplete, nullptr);
    }
    void Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue) override;
    void Resolve(std::string_view context, const ResolveCallback &onComplete, bool useCommandQueue) override;
    void ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                         const MechanicDefinition &mechanic, bool useCommandQueue = true) override;
    // The current board's input; null without one.
    template <typename T>
    T *TryGetInput() const {
        return CurrentBoardSimulator() ? CurrentBoardSimulator()->simulator->GetInput<T>() : nullptr;
    }

    int32_t GetCurrentMoveCount() const override;
    void SetCurrentMoveCount(int32_t value) override;
    // Both are only true if they are true for every single board.
    bool GoalsAreMet() const override;
    bool IsGameOver() const override;

    // --- The commands of all boards ---

    void SubscribeToCommandStream(const Delegate<void(Command &)> &onCommand);
    void UnsubscribeFromCommandStream(const Delegate<void(Command &)> &onCommand);
    template <typename T>
    void SubscribeToCommand(const Delegate<void(T &)> &onHandle) {
        for (BoardController *board : Boards())
            board->Commands().Subscribe<T>(onHandle);
    }
    template <typename T>
    void UnsubscribeFromCommand(const Delegate<void(T &)> &onHandle) {
        for (BoardController *board : AssembledBoards("UnsubscribeFromCommand"))
            board->Commands().Unsubscribe<T>(onHandle);
    }
    template <typename T>
    void SetCommandPreProcessor(const typename Handler<T>::PreProcessor &preProcessor) {
        for (BoardController *board : Boards())
            board->Commands().SetPreProcessor<T>(preProcessor);
    }
    template <typename T>
    void ClearCommandPreProcessor() {
        for (BoardController *board : AssembledBoards("ClearCommandPreProcessor"))
            board->Commands().SetPreProcessor<T>({});
    }

    // --- Views ---

    // Does nothing: Assemble has finalised the boards already.
    void FinalizeBoard(bool) override {}
    void MountBoardView(Transform &root) override;
    // Creates the tiles of all boards again, and a hidden border around all boards together.
    void SyncTileViewsWithModel();
    // Shows the border around all boards, or one around each. Only for a contiguous level.
    void ShowContiguousBorders(bool show);
    void SyncLiquidViewWithModel();
    void SetLiquidPosition(float level, bool animate, const Action &onComplete, float timeScale = 1);

private:
    struct LevelNumber final : IntGoal, Norvex::IComponent, Norvex::IBoundComponent {
        Ref<DataAsset> BindingKey() const override { return bindingKey; }
    };
    using BoardSimulatorMux = Norvex::Multiplexer<std::shared_ptr<BoardSimulatorComponent>>;
    using BoardControllerMux = Norvex::Multiplexer<std::shared_ptr<BoardController>>;

    // Functions for assembling the level. They are defined in LevelController.cpp.
    void ApplyLevelDelta(BoardSimulatorComponent &board, int32_t index) const;
    void AddBoardController(BoardSimulatorComponent &board, int32_t index);
    void AddBlockMask(const BoardModel &board, const BoardView &view, SpriteMask *spriteMask);
    void ListenTo(BoardSimulatorComponent &board);
    void JoinBoards();
    std::vector<BoardController *> AssembledBoards(std::string_view context);

    // Functions for numbers and goals. They are defined in LevelControllerGoals.cpp.
    IntGoal *FindIntGoal(const Ref<DataAsset> &bindingKey) const;
    void OnMoveConsumed(Queue &queue);
    void OnScoreDelta(int32_t points, Queue &queue);
    void ShowNumber(const Ref<DataAsset> &bindingKey, int32_t count);
    void OnBoardBreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    void OnPathMoveCommand(PathMoveCommand &command);
    void OnCollectDooberCommand(CollectDoober &command);
    // The goals of all boards together; equal ones are added up.
    BlockGoalSet MergeGoals() const;
    int32_t LevelGoalIndex(int32_t indexOnBoard) const;
    std::vector<BlockGoalViewSet *> LevelGoalViewSets() const;
    void SyncBlockGoalViews();

    // Functions for turns and changes of the board. They are defined in LevelControllerFlow.cpp.
    ResolveCallback ThenRaiseResolve(const ResolveCallback &onComplete);
    void EndResolve(uint32_t number, bool didChange);
    bool IsBoardComplete() const;
    bool IsBoardBusy();
    Routine TryAdvanceBoard(uint32_t number);
    Routine SwitchBoard(int32_t index, bool transitioning, Action onComplete);
    Routine PlayTransitionCommands(void (Simulator::*notify)(int32_t, Queue &), int32_t index);
    void CarryMovesOver(const Action &onComplete);
    Routine TryPreview(Action onComplete);
    void SetBlockMasksEnabled(bool isEnabled);

    static void LogError(std::string_view context, const std::string &message);

    std::vector<Ref<Norvex::IComponent>> members;
    std::vector<std::unique_ptr<LevelNumber>> intGoals;
    std::vector<Ref<Norvex::TextView>> intGoalViews;
    // The sets of goals that count what breaks on any of the boards.
    std::vector<Ref<BlockGoalSet>> blockGoalSets;
    std::vector<Ref<BlockGoalViewSet>> blockGoalViewSets;
    std::vector<Ref<Norvex::ProgressImageView>> boardProgressViews;
    Ref<BoardSetView> boardSetView;

    BoardSimulatorMux boardSimulatorMux;
    BoardControllerMux boardControllerMux;
    std::deque<BoardViewMask> blockMasks;
    std::vector<Ref<BorderView>> contiguousBorderViews;

    bool isAssembled = false;
    bool previewCompleted = false;
    // The latest turn, and the callback for its end.
    uint32_t resolveNumber = 0;
    OneShotAction<bool> onResolveOneShot;
};

}
