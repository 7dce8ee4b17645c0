/*
 * Connects the board effects of characters to the ends of their animations. The constructor walks
 * the board once and registers a callback for each entry that has both a parameter and an effect,
 * so a block added later gets none from this object. When the animator leaves the state, Fire
 * applies the effect to a recording queue and hands that queue to the board controller.
 */
#include "MatchGame/Presentation/Characters/CharacterEffectsController.h"

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Characters/CharacterView.h"

namespace MatchGame {

CharacterEffectsController::CharacterEffectsController(BoardController &boardController)
    : boardController(boardController) {
    // A block without a view is taken to mean that the board isn't shown: no further characters are looked for.
    bool isShown = true;
    boardController.Board().ForEachBlock([&](const BlockModel &block) {
        const BlockView *view = isShown ? boardController.TryGetBlockView(block.key) : nullptr;
        isShown = view != nullptr;
        if (!view || !view->characterView)
            return;
        for (const CharacterView::BoardEffect &entry : view->characterView->BoardEffects()) {
            if (!entry.animationParameter || !entry.boardEffect)
                continue;
            // Holds the block's id, not its address: the block may be gone when the animation
            // ends, and Fire then finds nothing and returns.
            const Action fire(this, [this, effect = entry.boardEffect.Get(), id = block.Id()] { Fire(*effect, id); });
            view->characterView->SetAnimationCallback(*entry.animationParameter, fire);
        }
    });
}

void CharacterEffectsController::Fire(const EffectorDefinition &effect, BlockId source) {
    BlockModel *block = boardController.Board().Find(source);
    if (!block)
        return;
    Simulator &simulator = boardController.GetSimulator();
    Queue &queue = simulator.RecordingQueue();
    effect.Apply(simulator, *block, queue, {.gridOffset = block->GridKey()});
    boardController.ExecuteCommand(queue);
}

}
