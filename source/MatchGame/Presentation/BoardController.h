#pragma once

#include "MatchGame/Presentation/Executor.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/Views/BoardView.h"
#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

class BlockGoalViewSet;
class LiquidController;

// The live board of a level: the simulator that knows the rules, the views that show it, and the executor that plays
// what the rules have written. A turn is one call of Resolve.
//
// HOW A COMMAND IS SHOWN. The rules write commands (see Commands/Queue.h); for each class of them a handler changes the
// views:
//
//     // Shakes a block.
//     class ShakeBlockHandler final : public Handler<ShakeBlock> {
//     public:
//         static void Describe(TypeDescription<ShakeBlockHandler> type) {
//             type.Fields<&ShakeBlockHandler::trigger>();
//         }
//
//     protected:
//         void Handle(ShakeBlock &command, BoardController &board, const Action &onComplete) override {
//             BlockView *view = board.GetBlockView(command.key);
//             if (!view)
//                 return onComplete();
//             view->TriggerAnimation(trigger.Get(), onComplete);
//         }
//
//     private:
//         Ref<Norvex::AnimatorViewParameter> trigger;
//     };
//     DESCRIBED_TYPE(HandlerDefinitionOf<ShakeBlockHandler>, "MatchGame.ShakeBlockHandlerDefinition")
//
// Call onComplete when the next command may follow, or pass it on to what takes time. It is always safe to call, and
// the turn goes on even if it is lost with a view. The command exists until onComplete is called; a lambda that runs
// later copies what it needs. Keep a view that you wait for as Ref<BlockView>. Each board has its own handler objects,
// so they may keep state. Commands that nobody has to show need no handler.
//
// Designers list the handlers in the board definition:
//
//     "commandHandlerDefinitions": ["board/handlers/Shake", "#create"],
//     "#create": { "type": "MatchGame.CreateBlockHandlerDefinition" }
//
// where content/board/handlers/Shake.json is
//
//     { "type": "MatchGame.ShakeBlockHandlerDefinition", "prototype": { "trigger": "board/blocks/triggers/Shake" } }
//
// HOW A VIEW IS MADE. Block and variant definitions name a template, whose root has the view as a component (see
// Engine/UI/Views/View.h and BlockView.h):
//
//     { "type": "Template", "object": { "components": { "BlockView": { "view": "Body" }, "Animator": { "controller":
//       "board/blocks/Block" } }, "children": [{ "name": "Body", "components": { "SpriteRenderer": { "sprite":
//       "pictures/pieces/tart" } } }] } }
//
// WHAT A FEATURE KEEPS FOR A BOARD is a class of its own that is made from the board controller: board.Part<T>().
//
// TESTS start from tests/MatchGame/PresentedBoard.h: a board from rows of letters with plain views, and commands that
// take a given time.
class BoardController final : public IBoardController, private RoutineOwner {
public:
    // The view must be as large as the simulator's board. The controller takes ownership of it.
    BoardController(std::shared_ptr<Simulator> simulator, BoardView &boardView);
    ~BoardController() override;
    // Makes simulator and view from a start position. The view's template is that of the board definition.
    static std::shared_ptr<BoardController> Create(const BoardStateDefinition &state, const BoardInit &init,
                                                   Transform *parent = nullptr);

    BoardController *CurrentBoard() override { return this; }
    std::vector<BoardController *> Boards() override { return {this}; }
    Simulator &GetSimulator() const { return *simulator; }
    BoardModel &Board() const { return simulator->Board(); }
    const BoardDefinition &Definition() const { return Board().Definition(); }
    BoardView &View() const { return *boardView; }

    // --- Turns ---

    void Resolve(std::string_view context, const ResolveCallback &onComplete = {},
                 bool useCommandQueue = true) override;
    // Plays a turn, and adds its commands to this queue. It must be one of the simulator's, and may hold commands
    // already. If it is null, nothing is shown.
    void Resolve(std::string_view context, const ResolveCallback &onComplete, Queue *queue);
    void ResolveMechanic(std::string_view context, const ResolveCallback &onComplete,
                         const MechanicDefinition &mechanic, bool useCommandQueue = true) override;
    // The number of turns and single mechanics that are being shown. No move may start while there are any.
    int32_t ResolveCount() const { return resolveCount; }
    // If set, turns change nothing, because another engine plays the level.
    bool forceSkipResolve = false;

    int32_t GetCurrentMoveCount() const override { return simulator->CurrentMoveCount(); }
    void SetCurrentMoveCount(int32_t value) override { simulator->SetCurrentMoveCount(value); }
    bool IsGameOver() const override { return simulator->GetBoolData(Simulator::DataKey::GameOver); }
    bool HasNoLegalMoves() const { return simulator->GetBoolData(Simulator::DataKey::NoLegalMoves); }

    void FinalizeBoard(bool syncViews) override;

    // --- Commands ---

    // Plays the board's commands. Use it to listen to them, and to get at their handlers.
    Executor &Commands() { return executor; }
    // Plays a command that is not part of a turn: ExecuteCommand<PlayAudio>({}, soundIndex, 0u). The arguments after
    // onComplete are those of the command's function Set.
    template <typename T, typename... Arguments>
    void ExecuteCommand(const Action &onComplete, Arguments &&...arguments) {
        Queue &queue = simulator->RecordingQueue();
        queue.Enqueue<T>(InSeries, std::forward<Arguments>(arguments)...);
        ExecuteCommand(queue, onComplete);
    }
    // Plays commands that are not part of a turn. The queue has to come from the simulator's RecordingQueue().
    void ExecuteCommand(Queue &queue, const Action &onComplete = {}) { StartRoutine(PlayByItself(queue, onComplete)); }
    // Plays a sound of the board; -1 is none.
    void PlayAudio(int32_t audioIndex, const Action &onComplete = {});

    // --- Block views ---

    // Creates a view for the block, on its own cell or another one. With animTrigger it starts at a scale of 0, and the
    // animation must make it appear. Returns null if the block's kind has no view, but calls onComplete even then.
    BlockView *CreateBlockView(const BlockModel &block) { return CreateBlockView(block, block.cubeKey); }
    BlockView *CreateBlockView(const BlockModel &block, const Vector3Int &cubeKey,
                               const Norvex::AnimatorViewParameter *animTrigger = nullptr,
                               const Action &onComplete = {}, bool deparentChildrenInAnim = false);
    // Shows the block inside the view, and replaces what was shown there before.
    void AddContainedBlockPreview(BlockView &view, const BlockModel &block);
    // Throws a DuplicateKeyError if the key has a view already.
    void MapBlockView(int32_t blockKey, BlockView &view);
    // Takes the view off the board, and gives it to the caller.
    BlockView *UnmapBlockView(int32_t blockKey);
    bool HasBlockView(int32_t blockKey) const { return TryGetBlockView(blockKey) != nullptr; }
    BlockView *TryGetBlockView(int32_t blockKey) const;
    // Reports an error if the block has no view.
    BlockView *GetBlockView(int32_t blockKey) const;
    // In world coordinates.
    Vector3 GetBlockPosition(int32_t blockKey) const;
    void DiscardBlockView(int32_t blockKey);

    struct BreakOptions {
        // If false, the block has only lost a layer.
        bool completelyBroken = false;
        const Norvex::AnimatorViewParameter *animTrigger = nullptr;
        bool waitForAnims = false;
        // Whether only the break's sounds and effects are played. The block's view then stays on the board.
        bool effectsOnly = false;
        float speed = 1;
    };
    // Plays a break with its sounds and effects. Afterwards the view is gone.
    void BreakBlockView(int32_t blockKey, const BreakContext &context, const BreakOptions &options,
                        const Action &onComplete);
    void BreakBlockView(BlockView &view, const BreakContext &context, const BreakOptions &options,
                        const Action &onComplete);

    // Changes of one block can be played in another order than they were made in. This lets handlers skip one that
    // comes too late.
    bool IfViewAlreadyProcessedWithOrder(int32_t blockKey, uint32_t viewOrderId) const;
    void MarkProcessedWithOrder(int32_t blockKey, uint32_t viewOrderId) { processedViewOrders[blockKey] = viewOrderId; }
    void ClearProcessedViewOrderMap() { processedViewOrders.clear(); }

    // Makes all block views again, for the current board.
    void SyncBlockViewsWithModel();
    // Connects the characters in the current block views to their effects on the board (see
    // CharacterEffectsController). Call this after the views were made again.
    void SyncCharacterEffectsControllerWithModel();
    // Hides all blocks and tiles.
    void HideBoardView();
    // Changes the size of the board's view, and removes the block views. For tools that change the board.
    void Resize(const Vector2Int &gridSize);

    // --- Placing other views ---

    // The view lies `depthOffset - 0.5` layers above the block or cell. Offsets are in the board's units. With rescale
    // the view is scaled along with its new parent, otherwise it keeps its size on the screen.
    void PlaceView(Norvex::View &view, int32_t blockKey, const Vector2 &offset, int32_t depthOffset, bool rescale);
    void PlaceView(Norvex::View &view, const Vector3Int &cubeKey, const Vector2 &offset, int32_t depthOffset,
                   bool rescale);
    void PlaceViewCenter(Norvex::View &view, const Vector2 &offset, int32_t depthOffset, bool rescale);
    void PlaceViewInParent(Norvex::View &view, Transform &parent, const Vector2 &offset, bool rescale);

    void MountBoardView(Transform &root) override;

    // --- The liquid ---

    // Shows the liquid again, as high as it stands in the simulator.
    void SyncLiquidViewWithModel();
    // Returns null for a board without a liquid.
    LiquidController *GetLiquidController();

    // --- Goals ---

    std::vector<Ref<BlockGoalViewSet>> blockGoalViewSets;
    std::vector<Ref<BlockGoalViewSet>> questGoalViewSets;
    // Shows pictures and numbers for the level's goals. Called once the board has been finalised.
    void InitializeBlockGoalViews();
    void SyncGoalViewsWithModel();

    // --- What features keep for this board ---

    // Returns the board's only T, which the first call makes. It is destroyed with the board.
    template <typename T>
    T &Part() {
        std::shared_ptr<void> &part = parts[typeid(T)];
        if (!part)
            part = std::make_shared<T>(*this);
        return *static_cast<T *>(part.get());
    }

    void LogError(std::string_view context, const std::string &message) const;

private:
    Routine PlayTurn(std::string context, ResolveCallback onComplete, Queue *queue);
    Routine PlayMechanic(ResolveCallback onComplete, bool didChange, Queue &queue);
    Routine PlayByItself(Queue &queue, Action onComplete);
    Routine PlayFinalization(Queue &queue, Queue &visualQueue);
    std::string CountedContext(std::string_view context) const;
    bool RunSimulator(const std::string &context, Queue *queue);
    bool RunMechanic(const std::string &context, const MechanicDefinition &mechanic, Queue &queue);
    // Notifies the listeners, and then releases the commands of playedQueue, if there is one.
    void EndResolve(const ResolveCallback &onComplete, bool didChange, Queue *playedQueue);
    void DisableBlockViewAnimators();

    void PreBreak(BlockView &view, const BreakContext &context, bool completelyBroken);
    void Place(Norvex::View &view, Transform *parent, const Vector3 &position, bool rescale);
    Vector3 DepthStep(int32_t depthOffset) const;

    std::shared_ptr<Simulator> simulator;
    Ref<BoardView> boardView;
    Executor executor;
    int32_t resolveCount = 0;
    // The queue that is being played for ResolveMechanic, or null. Meanwhile, further calls of ResolveMechanic add to
    // it.
    Queue *currentPowersQueue = nullptr;
    std::unordered_map<int32_t, uint32_t> processedViewOrders;
    std::unordered_map<std::type_index, std::shared_ptr<void>> parts;
};

}
