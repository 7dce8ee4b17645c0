/*
 * Plays the clips of the sale's drinks, either one clip on their common container or a clip on
 * each drink in turn. The runs in turn go through buyOneStaggeredAnimationController, which gets
 * the caller's callback as onComplete. A single purchase joins both ways: it first hides the other
 * drinks, then plays the bought drink's sale clip on the container. RiraAnimationCompleteEvent
 * reports the end of a purchase animation.
 */
#include "Game/LiveEvents/Lemonade/RiraAnimationController.h"

#include "Game/Events/StorePopupEvents.h"
#include "Game/LiveEvents/Lemonade/RiraBuyOneProductBundle.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Purchases ---

void RiraAnimationController::PlaySaleClip(const AnimationClip *clip) const {
    // Without a clip, Play isn't called at all. If nothing starts, the event is sent at once, or a
    // listener would wait for an end that never comes.
    if (!clip || !childContainerAnimationComponent->Play(clip->Name()))
        Services::Event()->Dispatch<RiraAnimationCompleteEvent>();
}

void RiraAnimationController::PlayBuyAllAnimation() const { PlaySaleClip(buyAllSaleClip.Get()); }

void RiraAnimationController::PlayBuyOnePurchaseAnimation(const RiraBuyOneProductBundle &bundle) {
    // Bundles are matched by address, so an entry must refer to the very object that is passed in.
    const auto sale = std::ranges::find(buyOneBundleSaleClips, &bundle,
                                        [](const BuyOneBundleSaleClip &each) { return each.bundle.Get(); });
    if (sale == buyOneBundleSaleClips.end() || !sale->clip) {
        Services::GetLogger<RiraAnimationController>().Error(
            "No buy-one sale animation found for Rira Buy-One Bundle {0}", bundle.Name());
        // Null takes the path without a clip, so the purchase still ends with the event.
        return PlaySaleClip(nullptr);
    }
    // Works on a copy, so that taking out the bought drink leaves the member list whole. Of the
    // drinks A, B and C, buying B hides A and C.
    std::vector<Ref<ClipPlayer>> others = riraBuyOneAnimationComponents;
    std::erase_if(others, [&](const Ref<ClipPlayer> &each) { return each.Get() == bundle.AnimationComponent(); });
    // The sale clip starts only once the others are hidden. The callback holds its own reference
    // to the clip, so it doesn't need the iterator into buyOneBundleSaleClips to stay valid.
    buyOneStaggeredAnimationController->Play(
        {.animationClip = buyOneHideAnimationClip,
         .animationComponents = std::move(others),
         .onComplete = {this, [this, clip = sale->clip] { PlaySaleClip(clip.Get()); }}});
}

// --- Drinking ---

void RiraAnimationController::PlayDrinkAllAnimation(const Action &onComplete) {
    // Both drink clips are handed over, since one run covers drinks that have either of them.
    buyOneStaggeredAnimationController->Play({.animationClip = buyOneDrinkAnimationClip,
                                              .animationComponents = riraBuyOneAnimationComponents,
                                              .animationAltClip = buyOneDrinkLargeAnimationClip,
                                              .startWithCrossfade = true,
                                              .onComplete = onComplete});
}

// Plays on one drink directly, past the staggered controller, so it has to choose between the two
// drink clips itself. The bundle must have an AnimationComponent.
void RiraAnimationController::PlayBuyOneDrinkAnimation(const RiraBuyOneProductBundle &bundle) const {
    ClipPlayer &drink = *bundle.AnimationComponent();
    const std::string &name = buyOneDrinkAnimationClip->Name();
    drink.Play(drink.GetClip(name) ? name : buyOneDrinkLargeAnimationClip->Name());
}

// --- Showing and hiding ---

void RiraAnimationController::PlayShowAnimation(const Action &onComplete) {
    buyOneStaggeredAnimationController->Play({.animationClip = buyOneShowAnimationClip,
                                              .animationComponents = riraBuyOneAnimationComponents,
                                              .endCrossfadeClip = buyOneIdleAnimationClip,
                                              .onComplete = onComplete});
}

void RiraAnimationController::PlayHideAnimation(const Action &onComplete) {
    // The list is turned round, so the drinks leave in the reverse of the order in which they
    // came: A, B, C come in, and C, B, A go.
    buyOneStaggeredAnimationController->Play(
        {.animationClip = buyOneHideAnimationClip,
         .animationComponents = {riraBuyOneAnimationComponents.rbegin(), riraBuyOneAnimationComponents.rend()},
         .startWithCrossfade = true,
         .onComplete = onComplete});
}

void RiraAnimationController::ResetRiraDrinks() {
    // Cancelled first, or a run still under way could start its next clip over the initial one.
    buyOneStaggeredAnimationController->CancelAnimation();
    for (const Ref<ClipPlayer> &drink : riraBuyOneAnimationComponents)
        drink->Play(buyOneInitAnimationClip->Name());
}

void RiraAnimationController::BuyOneBundleSaleClip::Describe(TypeDescription<BuyOneBundleSaleClip> type) {
    type.Fields<&BuyOneBundleSaleClip::bundle, &BuyOneBundleSaleClip::clip>();
}
void RiraAnimationController::Describe(TypeDescription<RiraAnimationController> type) {
    using Self = RiraAnimationController;
    type.Base<Component>()
        .Fields<&Self::buyOneStaggeredAnimationController, &Self::buyOneInitAnimationClip,
                &Self::buyOneShowAnimationClip, &Self::buyOneHideAnimationClip, &Self::buyOneDrinkAnimationClip,
                &Self::buyOneDrinkLargeAnimationClip, &Self::buyOneIdleAnimationClip, &Self::buyAllSaleClip,
                &Self::buyOneBundleSaleClips, &Self::childContainerAnimationComponent,
                &Self::riraBuyOneAnimationComponents>()
        .Methods<&Self::PlayShowAllRira>();
}
DESCRIBED_TYPE(RiraAnimationController, "Tarrowby.RiraAnimationController")

}
