/*
 * Passes binding on from the moves counter to its optional features, and plays the coin flip
 * celebration. After Bind the coin flip feature listens to two sources: an AddMoves event arms it
 * with a total, and changes of GameMoves then trigger a hit for each new highest number until the
 * total is reached. Outside such a count, changes of the moves are ignored. Unbind drops both
 * sources and the remaining effects.
 */
#include "Game/Hud/MovesHudComponent.h"

#include "Game/Levels/GameMoves.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

void MovesHudComponent::Bind() {
    // The list is rebuilt from the field, so a second Bind doesn't enter the feature twice.
    movesHudFeatures.clear();
    if (coinFlipMovesHudFeature)
        movesHudFeatures.emplace_back(coinFlipMovesHudFeature);
    for (const Ref<IMovesHudFeature> &feature : movesHudFeatures)
        feature->Bind(movesLabel.Get());
}

void MovesHudComponent::Unbind() {
    // The list is emptied before the loop, so a second Unbind finds no features.
    for (const Ref<IMovesHudFeature> &feature : std::exchange(movesHudFeatures, {}))
        feature->Unbind();
}

void CoinFlipMovesHudFeature::Bind(Label *label) {
    // Binding again must not add the listener or the handler a second time.
    Unbind();
    movesLabel = label;
    addMovesTotalAmount.reset();
    // Keeping the model ensures that Unbind removes the listener from the same object, even if the
    // level manager has another one by then.
    gameMovesObservable = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<GameMoves>();
    if (gameMovesObservable)
        gameMovesObservable->AddListener(Delegate(this, &CoinFlipMovesHudFeature::OnMovesChanged));
    handlers.Add<AddMoves>(this, &CoinFlipMovesHudFeature::OnAddMoves);
}

void CoinFlipMovesHudFeature::Unbind() {
    handlers.Remove();
    if (const Ref<GameMoves> moves = std::exchange(gameMovesObservable, nullptr))
        moves->RemoveListener(Delegate(this, &CoinFlipMovesHudFeature::OnMovesChanged));
    ClearVfx();
    movesLabel = nullptr;
}

// The total is a number to reach, as the counter is expected to run up from 0. A further coin flip
// starts the count anew and removes the bursts of the one before.
void CoinFlipMovesHudFeature::OnAddMoves(AddMoves &event) {
    if (event.Context != AddMovesContext::CoinFlip)
        return;
    addMovesTotalAmount = event.Value;
    addMovesPreviousValue = 0;
    ClearVfx();
}

// With a total of 3, the numbers 1, 2 and 3 give three hits, and the 3 ends the count. A jump from
// 1 to 3 gives one hit, and a repeated or lower number gives none.
void CoinFlipMovesHudFeature::OnMovesChanged(Norvex::Observable &) {
    // Reads the number from the model, as the label may be updated later.
    const int32_t shown = gameMovesObservable->GetUIValue();
    if (!addMovesTotalAmount || !movesLabel || shown <= addMovesPreviousValue)
        return;
    addMovesPreviousValue = shown;
    PlayHitAndBurstAnimations();
    if (shown < *addMovesTotalAmount)
        return;
    // Disarms the feature, so later changes of the moves aren't celebrated. The bursts are cleared
    // after a delay, which lets the last one be seen.
    addMovesTotalAmount.reset();
    Services::Async()->AfterDelay(1, Delegate(this, &CoinFlipMovesHudFeature::ClearVfx));
}

// The clip and the burst are independent, and either is skipped if its references aren't set.
// Rewinding lets a quick second hit start the clip from its beginning.
void CoinFlipMovesHudFeature::PlayHitAndBurstAnimations() {
    if (movesAnimationComponent && movesHudHitAnimationClip) {
        movesAnimationComponent->Rewind(movesHudHitAnimationClip->Name());
        movesAnimationComponent->SetDefaultClip(movesHudHitAnimationClip.Get());
        movesAnimationComponent->Play();
    }
    if (burstVfxTemplate && burstVfxContainer)
        instantiatedBurstVfxList.emplace_back(Instantiate(burstVfxTemplate, burstVfxContainer.Get()))->SetActive(true);
}

// Does nothing when there are no bursts, so the callers needn't check.
void CoinFlipMovesHudFeature::ClearVfx() {
    for (const Ref<SceneObject> &burst : std::exchange(instantiatedBurstVfxList, {}))
        Destroy(burst);
}

void CoinFlipMovesHudFeature::Describe(TypeDescription<CoinFlipMovesHudFeature> type) {
    type.Base<Component>()
        .Fields<&CoinFlipMovesHudFeature::burstVfxContainer, &CoinFlipMovesHudFeature::burstVfxTemplate,
                &CoinFlipMovesHudFeature::movesAnimationComponent,
                &CoinFlipMovesHudFeature::movesHudHitAnimationClip>();
}
DESCRIBED_TYPE(CoinFlipMovesHudFeature, "Tarrowby.UI.Components.CoinFlipMovesHudFeature")
void MovesHudComponent::Describe(TypeDescription<MovesHudComponent> type) {
    // movesHudFeatures is left out, as Bind fills it.
    type.Base<AbstractBindableComponent>()
        .Fields<&MovesHudComponent::movesTextRectTransform, &MovesHudComponent::movesLabel,
                &MovesHudComponent::coinFlipMovesHudFeature>();
}
DESCRIBED_TYPE(MovesHudComponent, "Tarrowby.UI.Components.MovesHudComponent")

}
