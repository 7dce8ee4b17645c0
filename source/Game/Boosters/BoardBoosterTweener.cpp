#include "Game/Boosters/BoardBoosterTweener.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

// BoardBoosterEffect

void BoardBoosterEffect::SetBooster(MatchGame::BlockView &view) {
    constexpr int32_t overTheBoard = 34;
    view.GetTransform()->SetParent(boosterParent.Get(), false);
    view.SetLocalPosition({});
    view.SetSortingOrder(overTheBoard);
}

void BoardBoosterEffect::Burst() {
    boosterParent->Host()->SetActive(false);
    particleParent->SetActive(true);
}

// BoardBoosterTweener

void BoardBoosterTweener::Play(const MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                               const Action &onCompleted, std::string_view effectId) {
    MatchGame::BlockView *booster = MatchGame::CreateBlockView(board.Definition(), *command.newBlock);
    if (!booster)
        return onCompleted();
    const auto special = std::ranges::find(boosterEffectDefinitions, effectId, &BoardBoosterEffectDefinition::id);
    const Ref<BoardBoosterEffect> effect =
        Instantiate(special == boosterEffectDefinitions.end() ? boosterEffectPrototype : special->prototype,
                    Norvex::ServiceRef<MatchGame::ILevelManager>()->LevelRoot()->GetTransform());
    effect->SetBooster(*booster);
    effect->Host()->SetActive(false);
    StartRoutine(Fly(effect, board.GetBlockPosition(command.key), onCompleted));
}

Routine BoardBoosterTweener::Fly(Ref<BoardBoosterEffect> effect, Vector3 destination, Action onCompleted) {
    // The player sees the board first, and this has found its place on the screen by then.
    constexpr float pause = 0.15f;
    co_await WaitForSeconds(pause);
    if (!effect)
        co_return onCompleted();
    Norvex::TweenEvents events;
    events.onStart = Action(this, [this, effect] { OnStarted(effect); });
    events.onComplete = Action(this, [this, effect, onCompleted] { StartRoutine(Land(effect, onCompleted)); });
    tweener->Activate(*effect, GetTransform()->Position(), destination, events);
}

void BoardBoosterTweener::OnStarted(const Ref<BoardBoosterEffect> &effect) {
    if (effect)
        effect->Host()->SetActive(true);
    Services::Sound()->PlaySound(pieceFlySoundDefinition.Get());
}

Routine BoardBoosterTweener::Land(Ref<BoardBoosterEffect> effect, Action onCompleted) {
    co_await WaitForSeconds(spawnDelay);
    onCompleted();
    co_await WaitForSeconds(endEffectsDelay);
    Services::Sound()->PlaySound(pieceLandSoundDefinition.Get());
    if (!effect)
        co_return;
    effect->Burst();
    co_await WaitForSeconds(endEffectsDelay + 1);
    if (effect)
        Destroy(effect->Host());
}

void BoardBoosterEffect::Describe(TypeDescription<BoardBoosterEffect> type) {
    type.Base<Component>()
        .Field<&BoardBoosterEffect::boosterParent>("boosterParent")
        .Field<&BoardBoosterEffect::particleParent>("particleParent");
}
void BoardBoosterTweener::BoardBoosterEffectDefinition::Describe(TypeDescription<BoardBoosterEffectDefinition> type) {
    type.Field<&BoardBoosterEffectDefinition::id>("id").Field<&BoardBoosterEffectDefinition::prototype>("prototype");
}
void BoardBoosterTweener::Describe(TypeDescription<BoardBoosterTweener> type) {
    type.Base<Component>()
        .Field<&BoardBoosterTweener::tweener>("tweener")
        .Field<&BoardBoosterTweener::boosterEffectPrototype>("boosterEffectPrototype")
        .Field<&BoardBoosterTweener::boosterEffectDefinitions>("boosterEffectDefinitions")
        .Field<&BoardBoosterTweener::pieceFlySoundDefinition>("pieceFlySoundDefinition")
        .Field<&BoardBoosterTweener::pieceLandSoundDefinition>("pieceLandSoundDefinition")
        .Field<&BoardBoosterTweener::spawnDelay>("spawnDelay")
        .Field<&BoardBoosterTweener::endEffectsDelay>("endEffectsDelay");
}
DESCRIBED_TYPE(BoardBoosterEffect, "Tarrowby.BoardBoosterEffect")
DESCRIBED_TYPE(BoardBoosterTweener, "Tarrowby.BoardBoosterTweener")

}
