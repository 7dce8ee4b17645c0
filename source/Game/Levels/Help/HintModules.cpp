/*
 * Implements two kinds of hint: one makes the two blocks of a possible move blink, the other puts
 * sparkles on two neighbouring blocks that form a combo. The move hint is shown by the timer
 * through DoHint, which searches the board once and then goes through the results in turn. The
 * combo hint searches again whenever a board reports ResolveEnd. Both find their blocks in the
 * model by cell, and then use the block's key to get its view.
 */
#include "Game/Levels/Help/HintModules.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace MatchGame;

// --- The hint at a move ---

void MakeMoveHintModule::Reset() {
    // Makes the next DoHint search again. A key of -1 means that no block is animating.
    foundHintBlocks = false;
    hintIndex = 0;
    animatingBlockKey0 = animatingBlockKey1 = -1;
}

Routine MakeMoveHintModule::DoHint() {
    FindHintBlocks();
    if (hintBlocks.empty())
        co_return;
    // Each hint shows the next move and wraps around at the end: with three moves the order is 0,
    // 1, 2, 0. The moves are stored as cells, so KeyAt looks up the block that is there now.
    const MatchMaker::Move &move = hintBlocks[hintIndex++ % hintBlocks.size()];
    StopHintAnimation(KeyAt(move[0]), KeyAt(move[1]));
    StartHintAnimation(KeyAt(move[0]), KeyAt(move[1]));
    co_await NextFrame();
}

void MakeMoveHintModule::FindHintBlocks() {
    if (std::exchange(foundHintBlocks, true))
        return;
    // A new finder each time, as it keeps the shapes of the first board that it sees.
    hintBlocks = settings.availableBoardMovesHelperDefinition->Create()->FindBlocks(Board()->Board());
    // Shuffled once per search, so the hints don't follow the order in which the finder lists the
    // moves.
    randomizer.ShuffleList(hintBlocks);
}

int32_t MakeMoveHintModule::KeyAt(const Vector2Int &cell) const {
    const BlockModel *block = Board()->Board().TryGetBlockModel(Vector3Int(cell, DepthOf(settings.depthId)));
    return block ? block->key : -1;
}

void MakeMoveHintModule::StartHintAnimation(int32_t key0, int32_t key1) {
    animatingBlockKey0 = TriggerHint(key0, settings.animBlink.Get());
    animatingBlockKey1 = TriggerHint(key1, settings.animBlink.Get());
}

void MakeMoveHintModule::StopHintAnimation(int32_t key0, int32_t key1) {
    TriggerHint(key0, settings.animIdle.Get());
    TriggerHint(key1, settings.animIdle.Get());
    animatingBlockKey0 = animatingBlockKey1 = -1;
}

// Returns the key if the block has a view and -1 otherwise, so the stored keys name only blocks
// that can be animated. An animation that is already active isn't triggered again.
int32_t MakeMoveHintModule::TriggerHint(int32_t key, const Norvex::AnimatorViewParameter *animation) const {
    BlockView *view = Board() ? Board()->TryGetBlockView(key) : nullptr;
    if (view && animation && !view->IsAnimationActive(*animation))
        view->TriggerAnimation(animation);
    return view ? key : -1;
}

// --- The hint at a combo ---

void ComboSparklingHintModule::DoLevelLoadComplete() {
    // AbstractHintModule calls Reset before this, which removes the earlier subscriptions. Without
    // that, moving on to the next board would subscribe the handler twice.
    for (BoardController *board : levelManager.GetBoardController()->Boards())
        board->Commands().Subscribe(Delegate(this, &ComboSparklingHintModule::OnResolveEnd));
}

void ComboSparklingHintModule::Reset() {
    // The level may already be gone when the module is reset, and then there are no boards to
    // unsubscribe from.
    if (IBoardController *level = levelManager.GetBoardController()) {
        for (BoardController *board : level->Boards())
            board->Commands().Unsubscribe(Delegate(this, &ComboSparklingHintModule::OnResolveEnd));
    }
    DoStopHint();
}

void ComboSparklingHintModule::DoStopHint() {
    showingHint = false;
    StopHintAnimation();
}

void ComboSparklingHintModule::OnResolveEnd(ResolveEnd &) {
    // After a turn that the player didn't make, the old sparkles are still there. TryShowHints leaves them if it finds
    // no new pair, so they are hidden first.
    DoStopHint();
    TryShowHints();
}

void ComboSparklingHintModule::TryShowHints() {
    // The flag is set even if no pair is found or the goals are complete, so the board isn't
    // searched again until DoStopHint clears it.
    if (std::exchange(showingHint, true))
        return;
    if (const BlockGoalSet *goals = Board()->GetSimulator().GetBlockGoalSet(); goals && goals->IsComplete())
        return;
    if (const auto keys = FindHintBlocks())
        StartHintAnimation(keys->first, keys->second);
}

std::optional<std::pair<int32_t, int32_t>> ComboSparklingHintModule::FindHintBlocks() const {
    const BoardModel &board = Board()->Board();
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        const Vector3Int place(cell, DepthOf(settings.depthId));
        BlockModel *block = board.TryGetBlockModel(place);
        // Looking only at the next cell in y and in x is enough to test each pair once. The pair
        // (2,3) and (2,4) is found from (2,3), and (2,4) doesn't look back. The first match in the
        // order of the cells is used.
        for (const Vector3Int &step : {Vector3Int(0, 1, 0), Vector3Int(1, 0, 0)}) {
            BlockModel *neighbor = board.TryGetBlockModel(place + step);
            if (block && neighbor && MatchMaker::MatchesAnyCombo(board, matchCombos, block, neighbor))
                return std::pair(block->key, neighbor->key);
        }
    }
    return {};
}

void ComboSparklingHintModule::StartHintAnimation(int32_t key0, int32_t key1) {
    StopHintAnimation();
    const BlockView *first = Board()->TryGetBlockView(key0);
    const BlockView *second = Board()->TryGetBlockView(key1);
    if (!first || !second)
        return;
    // Views may still be moving, so the larger distance decides whether the pair is upright.
    const Vector3 apart = second->GetTransform()->LocalPosition() - first->GetTransform()->LocalPosition();
    // Distances of 0.1 in x and 1 in y count as upright. Equal distances count as side by side.
    const bool isUpright = std::abs(apart.x) < std::abs(apart.y);
    sparkle1 = Instantiate(isUpright ? settings.sparkleTileTop : settings.sparkleTileLeft, first->GetTransform());
    sparkle2 = Instantiate(isUpright ? settings.sparkleTileBottom : settings.sparkleTileRight, second->GetTransform());
}

void ComboSparklingHintModule::StopHintAnimation() {
    // Both references are null afterwards, so a repeated call can't destroy the same sparkles
    // twice.
    Destroy(std::exchange(sparkle1, nullptr));
    Destroy(std::exchange(sparkle2, nullptr));
}

void MakeMoveHintModule::Settings::Describe(TypeDescription<Settings> type) {
    // The interval and the active inputs come from the base settings, which each module's own
    // settings extend.
    type.Base<AbstractHintModule::Settings>()
        .Fields<&Settings::depthId, &Settings::availableBoardMovesHelperDefinition, &Settings::animIdle,
                &Settings::animBlink>();
}
void ComboSparklingHintModule::Settings::Describe(TypeDescription<Settings> type) {
    type.Base<AbstractHintModule::Settings>()
        .Fields<&Settings::depthId, &Settings::matchCombosDefinition, &Settings::sparkleTileTop,
                &Settings::sparkleTileBottom, &Settings::sparkleTileLeft, &Settings::sparkleTileRight>();
}
DESCRIBED_TYPE(MakeMoveHintModuleDefinition, "Tarrowby.MakeMoveHintModuleDefinition")
DESCRIBED_TYPE(ComboSparklingHintModuleDefinition, "Tarrowby.ComboSparklingHintModuleDefinition")

}
