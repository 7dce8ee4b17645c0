/*
 * Runs the player's airship on the map: it loads the model, swaps it for another, and lands it on
 * a target. SetShip and SwapShip both go through RequestShip, which notes the wanted key and has
 * the service deliver the model to OnShipSet or OnShipSwapped. Both pass it to Accept, which turns
 * away outdated models and moves the current ship to LastShip. A plain change then destroys
 * LastShip at once, while an animated one keeps it until HandleSwapOutAnimationComplete.
 */
#include "Game/Map/Objects/IslandAirship.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Only requests the model. CurrentShip may still be null afterwards, until the model has arrived.
void IslandAirship::OnCreated() { SetShip(ServiceRef<IAirshipService>()->UserAirshipKey()); }

void IslandAirship::OnStart() { airshipBindingCanvasView->ShowView(); }

void IslandAirship::OnEnabled() {
    // Ends a swap that was cut short, or the new model would stay hidden for good.
    if (LastShip)
        HandleSwapOutAnimationComplete();
    // The player may have got another airship while the map was not to be seen.
    const std::string key = ServiceRef<IAirshipService>()->UserAirshipKey();
    // While a model is loading, its arrival will settle which ship is shown, so no second request
    // is made here.
    if (CurrentShip && !currentLoadingShipKey && CurrentShip->AirshipKey() != key)
        SetShip(key);
    if (CurrentWorld::Type() == WorldType::RAINBOW_RUN)
        rainbowRunParticleSystem->Play();
}

// --- Changing the ship ---

void IslandAirship::SetShip(const std::string &key) { RequestShip(key, &IslandAirship::OnShipSet); }

void IslandAirship::SwapShip(const std::string &key) {
    // An animated swap relies on the end of a clip to show the new model. On an inactive object
    // the model is therefore exchanged directly. The choice is made now, not when the model
    // arrives.
    RequestShip(key, Host()->IsActiveInHierarchy() ? &IslandAirship::OnShipSwapped : &IslandAirship::OnShipSet);
    if (const ServiceRef<ICrossPlayManager> platform; platform)
        platform->ChangeAirships();
}

void IslandAirship::RequestShip(const std::string &key, Arrival onArrival) {
    // Set before the service is called, so that a model delivered during the call already matches.
    // It also makes any earlier request outdated.
    currentLoadingShipKey = key;
    ServiceRef<IAirshipService>()->InstantiateAirship(key, {this, onArrival}, *shipAttachmentPoint);
}

void IslandAirship::OnShipSet(const std::string &key, SceneObject &instance) {
    if (Accept(key, instance))
        DestroyLastShip();
}

void IslandAirship::OnShipSwapped(const std::string &key, SceneObject &instance) {
    if (!Accept(key, instance))
        return;
    // The new model stays hidden while the old one leaves; HandleSwapOutAnimationComplete turns it
    // on.
    instance.SetActive(false);
    airshipContainerAnimator->Play(SwapOutAnimationHash);
}

bool IslandAirship::Accept(const std::string &key, SceneObject &instance) {
    // If "a" and then "b" are requested, "a" is destroyed on arrival, whichever comes first. If
    // "a" is requested twice, the first arrival clears the key, so the second no longer matches
    // and is destroyed too.
    if (key != currentLoadingShipKey) {
        Destroy(&instance);
        return false;
    }
    // An empty key tells OnEnabled that nothing is loading.
    currentLoadingShipKey.reset();
    // An earlier swap may still be under way; then its old model is still there.
    DestroyLastShip();
    // For the very first model, LastShip becomes null and there is nothing to remove later.
    LastShip = std::exchange(CurrentShip, instance.GetComponent<AirshipBehaviour>());
    // Stores the key that the model itself reports. OnEnabled later compares the stored key with
    // the one of CurrentShip.
    ServiceRef<IAirshipService>()->SetUserAirshipKey(CurrentShip->AirshipKey());

    const bool isVariant = LayoutConfig().airshipVfxABTest;
    // The effects of look A belong to this object and those of look B to the model, so B has to be
    // set again for each new model.
    Show(toggleVfxA, !isVariant);
    if (auto *tester = instance.GetComponent<AirshipABTester>())
        tester->ToggleIslandVfx(isVariant);
    return true;
}

// Also called by OnEnabled to finish an interrupted swap. The new model is active before the view
// is refreshed and the clip that brings it in starts.
void IslandAirship::HandleSwapOutAnimationComplete() {
    DestroyLastShip();
    CurrentShip->Host()->SetActive(true);
    airshipBindingCanvasView->RefreshView();
    airshipContainerAnimator->Play(SwapInAnimationHash);
}

void IslandAirship::DestroyLastShip() {
    // Clears the field as it destroys the model, so a second call does nothing. The whole scene
    // object goes, not just the component.
    if (LastShip)
        Destroy(std::exchange(LastShip, nullptr)->Host());
}

// --- Position and flights ---

void IslandAirship::SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale,
                                        float angle) {
    // The win streak service and its tier sprite may both be missing. The arrow then keeps its
    // sprite, and the position is set all the same.
    const ServiceRef<IWinStreakManager> streak;
    if (const auto tier = streak ? streak->GetCurrentTierSprite() : nullptr)
        tier->WithValue({this, [this](const Ref<Sprite> &sprite) { airshipArrow->SetSprite(sprite.Get()); }});
    IslandObject::SetIslandObjectData(identifier, position, scale, angle);
}

void IslandAirship::SetAirshipHeight(float height) {
    // Only the height changes; the width is read back and kept.
    rootTransform->SetSizeDelta({rootTransform->SizeDelta().x, height});
}

Routine IslandAirship::LandAirship(Ref<IslandObject> target) {
    // Builds callbacks that keep one flag true while a tween runs. The flags are captured by
    // reference, so they have to be members rather than locals of the routine.
    const auto tracking = [this](bool &isActive) {
        return Norvex::TweenEvents{.onStart = {this, [&isActive] { isActive = true; }},
                                   .onComplete = {this, [&isActive] { isActive = false; }}};
    };
    // The target's position is local, so it fits only if it is measured in the same space as the
    // airship's own.
    landingTweener->Activate(*this, target->GetTransform()->LocalPosition(), tracking(translateTweenerIsActive));
    scaleTweener->Activate(*scaleTweener, Vector3::Zero, tracking(scaleTweenerIsActive));
    // Move and shrink run side by side, and the routine ends when the slower one is done. The
    // flags are checked right after both Activate calls, so onStart has to have run by then.
    while (translateTweenerIsActive || scaleTweenerIsActive)
        co_await Norvex::Yielders::YieldNull();
}

void IslandAirship::AirshipToRainbowRun() { airshipContainerAnimator->SetTrigger(AIRSHIP_TO_RAINBOW_RUN); }

void IslandAirship::AirshipFromRainbowRun() { airshipContainerAnimator->SetTrigger(AIRSHIP_FROM_RAINBOW_RUN); }

void IslandAirship::Describe(TypeDescription<IslandAirship> type) {
    // The ships, the key being loaded and the tween flags are left out, being state of the running
    // game. HandleSwapOutAnimationComplete is listed as a method because the animation clip calls
    // it.
    type.Base<IslandObject>()
        .Fields<&IslandAirship::airshipArrow, &IslandAirship::landingTweener, &IslandAirship::scaleTweener,
                &IslandAirship::airshipContainerAnimator, &IslandAirship::airshipBindingCanvasView,
                &IslandAirship::shipAttachmentPoint, &IslandAirship::rainbowRunParticleSystem,
                &IslandAirship::rootTransform, &IslandAirship::toggleVfxA>()
        .Methods<&IslandAirship::HandleSwapOutAnimationComplete>();
}
DESCRIBED_TYPE(IslandAirship, "Tarrowby.IslandAirship")

}
