/*
 * Keeps the score and moves counters of a level in step with their models. OnStart looks up
 * GameScore or GameMoves and makes it the observer's target; updates then arrive in
 * UpdateFromTarget, where NumberUpdater writes the number and the derived class adds visibility or
 * colour. The moves counter also reacts to events: its effects for consumed moves are wired in
 * OnCreated, its warning for the last five in Bind.
 */
#include "Game/Hud/MovesCounter.h"

#include "Game/Levels/GameMoves.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

template <typename Model>
Model *FindModel() {
    return Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<Model>();
}

}

// --- Numbers ---

void NumberUpdater::UpdateFromTarget(Norvex::Observable &observable) {
    // The cast isn't checked, so whatever is passed to SetTarget must be a TweenedValueModel.
    const int32_t value = static_cast<Norvex::TweenedValueModel &>(observable).GetUIValue();
    // shown is empty before the first update and so differs from any number; even a first 0 gets
    // written.
    if (shown == value)
        return;
    textComponent->SetText(std::to_string(value));
    Transform *place = textComponent->GetTransform();
    // The number may change again before a pop has ended. Without this, two tweens would work on
    // the same transform, and the new pop would start from a half-grown scale.
    KillTweens(place);
    place->SetLocalScale(Vector3::One);
    // Tests whether there was an earlier number, not whether it was nonzero: the first number
    // appears without a pop, but a change from 0 to 5 has one.
    if (std::exchange(shown, value))
        TweenSequence()
            .Append(TweenStep::Scale(place, Vector3::One * 1.15f, 0.06f).SetEase(EaseKind::OutQuad))
            .Append(TweenStep::Scale(place, Vector3::One, 0.14f).SetEase(EaseKind::OutQuad));
}

void BaseInLevelScoreUpdater::OnStart() { SetTarget(FindModel<GameScore>()); }

void BaseInLevelScoreUpdater::UpdateFromTarget(Norvex::Observable &observable) {
    NumberUpdater::UpdateFromTarget(observable);
    const auto type = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetLevelType();
    // Outside ORIGINAL levels, 0 points hide the counter and 1 shows it. This runs even if the
    // number is unchanged, as the early return in the base method ends just that method.
    Host()->SetActive(type == MatchGame::LevelType::ORIGINAL || static_cast<GameScore &>(observable).GetUIValue() > 0);
}

// --- Moves ---

void BaseInLevelMovesUpdater::OnCreated() {
    Services::Event()->AddEventHandler<ConsumeMovesTriggered>(this, &BaseInLevelMovesUpdater::OnConsumeMove);
    componentBinder = GetComponentInParent<Norvex::IComponentBinder>();
    // A counter without a binder among its parents is left unregistered.
    if (componentBinder)
        componentBinder->RegisterComponentToBind(*this);
}

// Leaves the binder before the base class cleans up, so the binder isn't left with a component
// that is gone.
void BaseInLevelMovesUpdater::OnDestroyed() {
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
    NumberUpdater::OnDestroyed();
}

void BaseInLevelMovesUpdater::Bind() {
    // Makes a repeated Bind harmless: the old handler goes before a new one is added, so the
    // warning isn't played twice. Unbind must therefore work on a counter that was never bound.
    Unbind();
    Norvex::ServiceRef<Norvex::TransformService>()->Register(TRANSFORM_USAGE, *GetTransform());
    handlers.Add<LastFiveMovesTriggered>(this, &BaseInLevelMovesUpdater::OnLastFiveMoves);
}

void BaseInLevelMovesUpdater::Unbind() {
    handlers.Remove();
    Norvex::ServiceRef<Norvex::TransformService>()->Unregister(TRANSFORM_USAGE, *GetTransform());
}

void BaseInLevelMovesUpdater::OnStart() { SetTarget(FindModel<GameMoves>()); }

void BaseInLevelMovesUpdater::UpdateFromTarget(Norvex::Observable &observable) {
    NumberUpdater::UpdateFromTarget(observable);
    // The limit itself counts as few. The colour is set at every update, so it returns to the
    // usual one when moves are added.
    const bool areFewLeft = static_cast<GameMoves &>(observable).GetUIValue() <= GameMoves::BLINK_AT_VALUE;
    textComponent->SetColor(areFewLeft ? warningColor : usualColor);
}

void BaseInLevelMovesUpdater::OnLastFiveMoves() {
    Services::Sound()->PlaySound(moveWarningSound.Get());
    moveWarningAnim->Play(moveWarningClip->Name());
}

void BaseInLevelMovesUpdater::OnConsumeMove() {
    if (consumeEffect.empty())
        return;
    // Takes the effects in turn: with three of them the indexes run 0, 1, 2, 0. An empty slot
    // still uses up its turn. The check for an empty list above also prevents a modulo by zero.
    if (const Ref<ParticleSystem> &effect = consumeEffect[consumeEffectIndex++ % consumeEffect.size()])
        effect->Play();
}

// --- Descriptions ---

void NumberUpdater::Describe(TypeDescription<NumberUpdater> type) {
    type.Base<Component>().Fields<&NumberUpdater::textComponent>();
}
void BaseInLevelScoreUpdater::Describe(TypeDescription<BaseInLevelScoreUpdater> type) { type.Base<NumberUpdater>(); }
// The effect index, the binder and the handlers are left out, as they are set up while the counter
// runs.
void BaseInLevelMovesUpdater::Describe(TypeDescription<BaseInLevelMovesUpdater> type) {
    type.Base<NumberUpdater>()
        .Fields<&BaseInLevelMovesUpdater::usualColor, &BaseInLevelMovesUpdater::warningColor,
                &BaseInLevelMovesUpdater::moveWarningAnim, &BaseInLevelMovesUpdater::moveWarningClip,
                &BaseInLevelMovesUpdater::moveWarningSound, &BaseInLevelMovesUpdater::consumeEffect>();
}
DESCRIBED_TYPE(NumberUpdater, "Tarrowby.UI.Components.NumberUpdater")
void InLevelScoreUpdater::Describe(TypeDescription<InLevelScoreUpdater> type) { type.Base<BaseInLevelScoreUpdater>(); }
DESCRIBED_TYPE(InLevelScoreUpdater, "Tarrowby.UI.Components.InLevelScoreUpdater")
void InLevelMovesUpdater::Describe(TypeDescription<InLevelMovesUpdater> type) { type.Base<BaseInLevelMovesUpdater>(); }
DESCRIBED_TYPE(InLevelMovesUpdater, "Tarrowby.UI.Components.InLevelMovesUpdater")

}
