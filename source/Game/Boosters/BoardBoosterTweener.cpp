/*
 * Shows a booster flying to its place on the board and bursting there. Both forms of Play create a
 * hidden effect and hand it to Fly, the one for a MorphBlock after a short wait in FlyFromHere.
 * The tweener then reports the start, which shows the effect, and the end, which runs Land: the
 * callback first, the burst later. The effect can be destroyed during a wait or the flight, so it
 * is held by a Ref and tested before use; its loss doesn't keep onCompleted from being called.
 */
#include "Game/Boosters/BoardBoosterTweener.h"

#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

// --- The effect ---

void BoardBoosterEffect::SetBooster(MatchGame::BlockView &view) {
    constexpr int32_t overTheBoard = 34;
    view.GetTransform()->SetParent(boosterParent.Get(), false);
    // The position is relative to the parent, so this has to come after SetParent.
    view.SetLocalPosition({});
    view.SetSortingOrder(overTheBoard);
}

void BoardBoosterEffect::SetBoosterSprite(Sprite *sprite) {
    boosterSpriteRenderer->SetSprite(sprite);
    boosterSpriteRenderer->SetEnabled(true);
}

bool BoardBoosterEffect::TrySetBoosterWeakReferenceView(const Component &view) {
    const auto binder = view.GetComponent<BlockThemeBinder>();
    // Without a binder the field keeps its earlier value. Play can ignore the result, because it
    // sets a sprite in any case.
    if (binder)
        weakReference = binder->BindReference();
    return binder != nullptr;
}

void BoardBoosterEffect::ShowParticleEffect() {
    boosterParent->Host()->SetActive(false);
    // Switched off first, so that the object really goes from inactive to active, even if the
    // prototype had it on already.
    particleParent->SetActive(false);
    particleParent->SetActive(true);
}

void BoardBoosterEffect::ShowRibbonAnimation() {
    if (ribbonAnimation)
        ribbonAnimation->Play();
}

// --- The flight ---

void BoardBoosterTweener::Play(const MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                               const Action &onCompleted, std::string_view effectId) {
    MatchGame::BlockView *booster = MatchGame::CreateBlockView(board.Definition(), *command.newBlock);
    // Without a view there is nothing to fly, and the callback runs at once so that the command
    // isn't left waiting. The test comes before CreateEffect, as an effect made earlier would stay
    // behind unused.
    if (!booster)
        return onCompleted();
    BoardBoosterEffect &effect = CreateEffect(effectId);
    effect.SetBooster(*booster);
    StartRoutine(FlyFromHere(&effect, board.GetBlockPosition(command.key), onCompleted));
}

void BoardBoosterTweener::Play(const Vector3 &origin, const Vector3 &destination, Sprite *boosterSprite,
                               const Action &onCompleted, std::string_view effectId, const Component *referenceView) {
    BoardBoosterEffect &effect = CreateEffect(effectId);
    if (referenceView)
        effect.TrySetBoosterWeakReferenceView(*referenceView);
    effect.SetBoosterSprite(boosterSprite);
    Fly(effect, origin, destination, onCompleted);
}

// Creates an effect that stays hidden until its flight starts. It is destroyed with the board.
BoardBoosterEffect &BoardBoosterTweener::CreateEffect(std::string_view effectId) const {
    const auto special = std::ranges::find(boosterEffectDefinitions, effectId, &BoardBoosterEffectDefinition::id);
    // An empty or unknown id, or a definition without a prototype, falls back to the usual effect.
    // The comparison with end() has to come before the prototype is read.
    const bool isSpecial = !effectId.empty() && special != boosterEffectDefinitions.end() && special->prototype;
    const Component *parent = Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get(
        ScreenOrientation::Portrait, UIComponentRegistryKey::BoardParent);
    BoardBoosterEffect &effect = *Instantiate(isSpecial ? special->prototype : boosterEffectPrototype,
                                              parent ? parent->GetTransform() : nullptr);
    effect.Host()->SetActive(false);
    return effect;
}

// Takes its parameters by value, since references could dangle while the routine is suspended. The
// destination was computed before the pause; the origin is read after it.
Routine BoardBoosterTweener::FlyFromHere(Ref<BoardBoosterEffect> effect, Vector3 destination, Action onCompleted) {
    // Waits, so that the player sees the board first, and the tweener has found its place on the screen.
    constexpr float pause = 0.15f;
    co_await WaitForSeconds(pause);
    if (effect)
        Fly(*effect, GetTransform()->Position(), destination, onCompleted);
    else
        onCompleted();
}

void BoardBoosterTweener::Fly(BoardBoosterEffect &effect, const Vector3 &origin, const Vector3 &destination,
                              const Action &onCompleted) {
    const Ref<BoardBoosterEffect> flying = &effect;
    Norvex::TweenEvents events;
    events.onStart = Action(this, [this, flying] { OnStarted(flying); });
    events.onComplete = Action(this, [this, flying, onCompleted] { StartRoutine(Land(flying, onCompleted)); });
    tweener->Activate(effect, origin, destination, events);
}

void BoardBoosterTweener::OnStarted(const Ref<BoardBoosterEffect> &effect) {
    if (effect)
        effect->Host()->SetActive(true);
    Services::Sound()->PlaySound(pieceFlySoundDefinition.Get());
}

// With a spawnDelay of 0.2 and an endEffectsDelay of 0.5, the callback comes 0.2 seconds after the
// landing and the sound and burst at 0.7. The effect is destroyed 1.5 seconds after that, at 2.2.
Routine BoardBoosterTweener::Land(Ref<BoardBoosterEffect> effect, Action onCompleted) {
    co_await WaitForSeconds(spawnDelay);
    onCompleted();
    co_await WaitForSeconds(endEffectsDelay);
    Services::Sound()->PlaySound(pieceLandSoundDefinition.Get());
    if (!effect)
        co_return;
    effect->ShowParticleEffect();
    effect->ShowRibbonAnimation();
    // The delay leaves the burst and the ribbon time to be seen.
    Destroy(effect->Host(), endEffectsDelay + 1);
}

void BoardBoosterEffect::Describe(TypeDescription<BoardBoosterEffect> type) {
    type.Base<Component>()
        .Fields<&BoardBoosterEffect::boosterParent, &BoardBoosterEffect::boosterSpriteRenderer,
                &BoardBoosterEffect::particleParent, &BoardBoosterEffect::ribbonAnimation,
                &BoardBoosterEffect::weakReference>();
}
void BoardBoosterTweener::BoardBoosterEffectDefinition::Describe(TypeDescription<BoardBoosterEffectDefinition> type) {
    type.Fields<&BoardBoosterEffectDefinition::id, &BoardBoosterEffectDefinition::prototype>();
}
void BoardBoosterTweener::Describe(TypeDescription<BoardBoosterTweener> type) {
    type.Base<Component>()
        .Fields<&BoardBoosterTweener::tweener, &BoardBoosterTweener::boosterEffectPrototype,
                &BoardBoosterTweener::boosterEffectDefinitions, &BoardBoosterTweener::pieceFlySoundDefinition,
                &BoardBoosterTweener::pieceLandSoundDefinition, &BoardBoosterTweener::spawnDelay,
                &BoardBoosterTweener::endEffectsDelay>();
}
DESCRIBED_TYPE(BoardBoosterEffect, "Tarrowby.BoardBoosterEffect")
DESCRIBED_TYPE(BoardBoosterTweener, "Tarrowby.BoardBoosterTweener")

}
