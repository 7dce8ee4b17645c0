/*
 * Plays a short effect on the board when a match or a single break removes pieces that the
 * collection wants. Bus events for loading and unloading a level start and stop the work: loading
 * subscribes to the commands of each board, and unloading or Dispose gives these subscriptions
 * back. Both command handlers look up the piece's definition and variant, ask IsWanted, and leave
 * the display to ShowVisualEffect. A flag set by the win flow silences the handlers until the next
 * level that is subscribed to.
 */
#include "Game/LiveEvents/Collection/CollectionV2BoardCommandListener.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/LiveEvents/Collection/CollectionV2GemModel.h"
#include "Game/Themes/BlockThemeBinders.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- The effect ---

void CollectionV2GameBoardEffect::SetUI(const ViewData &viewData) {
    blockImage->SetSprite(viewData.blockSprite);
    scoreLabel->SetText(viewData.scoreString);
}

void CollectionV2GameBoardEffect::Describe(TypeDescription<CollectionV2GameBoardEffect> type) {
    type.Base<AnimatorView>()
        .Fields<&CollectionV2GameBoardEffect::blockImage, &CollectionV2GameBoardEffect::scoreLabel>();
}
DESCRIBED_TYPE(CollectionV2GameBoardEffect, "Tarrowby.CollectionV2GameBoardEffect")

// --- Levels ---

CollectionV2BoardCommandListener::CollectionV2BoardCommandListener(CollectionV2GameBoardEffect *breakViewTemplate,
                                                                   CollectionV2GemModel &model)
    : breakViewTemplate(breakViewTemplate), model(model) {
    // These two handlers stay for the life of the listener, whereas boardHandlers and boards hold
    // only what belongs to the current level.
    handlers.Add<MatchGame::LevelLoadComplete>(this, &CollectionV2BoardCommandListener::SubscribeToBoardEvents);
    handlers.Add<MatchGame::LevelUnloadComplete>(this, &CollectionV2BoardCommandListener::UnsubscribeBoardEvents);
}

void CollectionV2BoardCommandListener::Dispose() {
    // The level handlers go first, so that no further level load can subscribe to boards after
    // they have been released. The destructor calls Dispose again after an explicit call; by then
    // the list of boards is already empty.
    handlers.Remove();
    UnsubscribeBoardEvents();
}

void CollectionV2BoardCommandListener::SubscribeToBoardEvents() {
    // Drops what an earlier level left behind. Without this, two loads with no unload between them
    // would leave the old subscriptions in place beside the new ones. It runs before the checks,
    // so a level that fails them ends up with no subscriptions.
    UnsubscribeBoardEvents();
    const ServiceRef<MatchGame::ILevelManager> levels;
    MatchGame::IBoardController *level = levels ? levels->GetBoardController() : nullptr;
    // The model is asked once per load. If the event becomes active or starts to allow progress
    // during a level, effects appear only from the next load on.
    if (!breakViewTemplate || !level || !model.IsActive() || !model.CanMakeProgressOnLevelWin())
        return;
    // The flag stays set after a win, so it has to be cleared here or the next level would show no
    // effects.
    isOnPostLevelFlow = false;
    boardHandlers.Add<PostWinLevelFlow>(this, &CollectionV2BoardCommandListener::OnPostLevelFlow);
    for (MatchGame::BoardController *board : level->Boards()) {
        MatchGame::Executor &commands = board->Commands();
        // The executor is stored with both connections because each board has its own, and
        // unsubscribing needs the matching pair. The handlers capture the plain board pointer, so
        // they must be removed before the board goes away.
        boards.push_back(
            {&commands,
             commands.Subscribe<MatchGame::MatchedBlocks>(
                 {this, [this, board](MatchGame::MatchedBlocks &command) { OnMatchedBlocks(*board, command); }}),
             commands.Subscribe<MatchGame::BreakBlock>(
                 {this, [this, board](MatchGame::BreakBlock &command) { OnBreakBlock(*board, command); }})});
    }
}

void CollectionV2BoardCommandListener::UnsubscribeBoardEvents() {
    boardHandlers.Remove();
    // The exchange empties the member before the loop starts, so a repeated call finds no boards
    // and does nothing to them.
    for (const Board &board : std::exchange(boards, {})) {
        if (!board.commands)
            continue;
        board.commands->Unsubscribe<MatchGame::MatchedBlocks>(board.matched);
        board.commands->Unsubscribe<MatchGame::BreakBlock>(board.broken);
    }
}

// --- Pieces ---

bool CollectionV2BoardCommandListener::IsWanted(const MatchGame::BlockDefinition &block,
                                                std::string_view variant) const {
    // The flag covers pieces that still break after the level is won; they get no effect.
    if (isOnPostLevelFlow || !block.CountsAs(model.ObjectType()))
        return false;
    const std::string wanted = model.Variant();
    // If the model's variant is "GreenVariant", only pieces of that name pass; if it is
    // AnyVariant, the name of the piece doesn't matter.
    return variant == wanted || wanted == MatchGame::IBoardStatsCollector::AnyVariant;
}

void CollectionV2BoardCommandListener::OnMatchedBlocks(MatchGame::BoardController &board,
                                                       const MatchGame::MatchedBlocks &command) {
    const MatchGame::MatchBlockData &match = command.matchBlockData;
    if (match.brokenBlocks.empty())
        return;
    // The first block stands for the whole match: its name finds the definition, while the variant
    // comes from the match itself. The list must not be empty here, which the check above ensures.
    const MatchGame::BlockModel &first = *match.brokenBlocks.front();
    const MatchGame::BlockDefinition *definition = board.Definition().FindBlock(first.name);
    const MatchGame::VariantDefinition *variant = definition ? definition->TryGetVariant(match.variantIndex) : nullptr;
    if (!variant || !IsWanted(*definition, variant->Id().Text()))
        return;
    // A match gives one effect, not one for each block: four broken blocks show a single "+4",
    // placed at the cube's cell and shifted by the centre of the shape. If the first block has no
    // view, nothing is shown.
    if (const MatchGame::BlockView *view = board.TryGetBlockView(first.key))
        ShowVisualEffect(
            *view, board.View().GetLocalPosition(match.cubeKey) + Vector3(match.shapeCenter.x, match.shapeCenter.y, 0),
            MatchGame::GetBlockSprite(board.Definition(), first.name, match.variantIndex),
            int32_t(match.brokenBlocks.size()));
}

void CollectionV2BoardCommandListener::OnBreakBlock(const MatchGame::BoardController &board,
                                                    const MatchGame::BreakBlock &command) {
    const MatchGame::BlockDefinition *definition = board.Definition().FindBlock(command.block->name);
    const MatchGame::Variant *variant = command.block->TryGetPrimaryVariant();
    // Skips blocks that break in a match, since OnMatchedBlocks shows them together.
    if (!definition || !variant || command.breakContext.type == MatchGame::BreakContext::Type::Match ||
        !IsWanted(*definition, variant->name.Text()))
        return;
    if (const MatchGame::BlockView *view = board.TryGetBlockView(command.block->key)) {
        // The picture can sit off the block's own origin, so the offset of the inner view is
        // added; without an inner view the offset is zero.
        const Vector3 inner = view->view ? view->view->LocalPosition() : Vector3();
        ShowVisualEffect(*view, view->GetTransform()->LocalPosition() + inner, view->Sprite(), 1);
    }
}

void CollectionV2BoardCommandListener::ShowVisualEffect(const MatchGame::BlockView &block, const Vector3 &position,
                                                        Sprite *picture, int32_t count) {
    const auto binder = block.GetComponent<AbstractBlockThemeBinder>();
    Sprite *themed = binder ? binder->ThemedBlockSprite() : nullptr;
    // The effect becomes a sibling of the block, not its child, so the position is relative to the
    // block's parent.
    CollectionV2GameBoardEffect *effect = Instantiate(breakViewTemplate, block.GetTransform()->Parent());
    effect->GetTransform()->SetLocalScale(Vector3::One);
    effect->SetLocalPosition(position);
    // Set before the effect starts, so that each copy discards itself once hidden. Otherwise every
    // gathered piece would leave an object on the board.
    effect->OnHidden().Set(Delegate(effect, &View::Discard));
    effect->SetUI({themed ? themed : picture, Format("+{0}", count)});
    effect->ShowThenHide();
}

}
