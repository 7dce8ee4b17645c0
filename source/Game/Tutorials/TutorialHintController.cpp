/*
 * Repeats a tutorial's hints on the played board. ShowTutorialBoardHint fills hintBlocks and
 * starts the RepeatHints routine, which sends these cells through TriggerHint round after round,
 * interval seconds apart. The next ResolveStart on a board of the level empties the list, stops
 * the routine and dispatches EnableBoardHints. The boards are subscribed to on LevelLoadComplete,
 * when PlayedLevel must already return a level.
 */
#include "Game/Tutorials/TutorialHintController.h"

#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

// In seconds.
static constexpr float firstHintDelay = 0.5f;

void TutorialHintController::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<LevelLoadComplete>(this, &TutorialHintController::OnLevelLoadComplete);
    events->AddEventHandler<LevelUnloadComplete>(this, &TutorialHintController::OnLevelUnloadComplete);
    events->AddEventHandler<Norvex::ShowTutorialBoardHint>(this, &TutorialHintController::OnShowTutorialBoardHint);
}

void TutorialHintController::OnLevelLoadComplete() {
    activeEffects.clear();
    for (BoardController *board : PlayedLevel()->Boards())
        board->Commands().Subscribe<ResolveStart>(Delegate(this, &TutorialHintController::OnResolveStart));
}

void TutorialHintController::OnShowTutorialBoardHint(Norvex::ShowTutorialBoardHint &event) {
    hintBlocks = event.TileGridKeys;
    Services::Event()->Dispatch<DisableBoardHints>();
    // A routine that still runs isn't started again. It reads hintBlocks in every round, so it
    // picks up the new cells by itself.
    if (hintTimer.IsOver())
        hintTimer = StartRoutine(RepeatHints());
}

void TutorialHintController::OnResolveStart(ResolveStart &) {
    if (hintBlocks.empty())
        return;
    // With the list empty, later turns return above, so one hint leads to one EnableBoardHints.
    hintBlocks.clear();
    hintTimer.Stop();
    Services::Event()->Dispatch<EnableBoardHints>();
}

Routine TutorialHintController::RepeatHints() {
    co_await WaitForSeconds(firstHintDelay);
    // Board and blocks are looked up again in each round, as they can change during the wait.
    // Without a played board the routine ends.
    while (const BoardController *board = PlayedBoard()) {
        for (const Vector2Int &cell : hintBlocks) {
            if (const BlockModel *block = board->Board().TryGetBlockModel(Vector3Int(cell, DepthOf(depthId)))) {
                StopHintAnimation(block->key);
                StartHintAnimation(block->key);
            }
        }
        co_await WaitForSeconds(interval);
    }
}

void TutorialHintController::TriggerHint(int32_t blockKey, bool start) {
    const BoardController *board = PlayedBoard();
    BlockView *block = board ? board->TryGetBlockView(blockKey) : nullptr;
    const Norvex::AnimatorViewParameter *animation = (start ? animWiggle : animIdle).Get();
    // A null parameter skips only the animation; the effect below is still handled. If the
    // animation is already active, the effect stays untouched, too.
    if (!block || (animation && block->IsAnimationActive(*animation)))
        return;
    if (animation)
        block->TriggerAnimation(animation);
    if (hintEffect && start)
        ShowEffect(blockKey, *block);
    else
        DiscardEffect(blockKey);
}

void TutorialHintController::ShowEffect(int32_t blockKey, const BlockView &block) {
    // For a new block, operator[] adds a null entry, and the reference stores the effect made
    // below in the map.
    Ref<Norvex::View> &effect = activeEffects[blockKey];
    if (effect)
        effect->Hide();
    else {
        effect = Instantiate(hintEffect, block.GetTransform());
        effect->SetLocalPosition(Vector3::Zero);
        effect->GetTransform()->SetLocalScale(Vector3::One);
    }
    effect->Show();
}

void TutorialHintController::DiscardEffect(int32_t blockKey) {
    // The entry leaves the map before the effect is discarded, so the next ShowEffect makes a new
    // one. For a block without an entry, extract returns an empty node and nothing happens.
    if (const auto entry = activeEffects.extract(blockKey); entry && entry.mapped())
        entry.mapped()->Discard();
}

void TutorialHintController::Describe(TypeDescription<TutorialHintController> type) {
    type.Base<Component>()
        .Fields<&TutorialHintController::depthId, &TutorialHintController::interval, &TutorialHintController::animIdle,
                &TutorialHintController::animWiggle, &TutorialHintController::hintEffect>();
}
DESCRIBED_TYPE(TutorialHintController, "Tarrowby.TutorialHintController")

}
