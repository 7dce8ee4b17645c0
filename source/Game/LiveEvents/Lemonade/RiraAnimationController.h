#pragma once

#include "Game/UI/Motion/StaggeredLegacyAnimationController.h"

namespace Tarrowby {

class RiraBuyOneProductBundle;

// Animates the drinks of Rira's sale: they come and go in turn, and are bought and drunk. The clips are played by name,
// so the ClipPlayers must have clips of the same names.
class RiraAnimationController final : public Component {
public:
    struct BuyOneBundleSaleClip {
        Ref<RiraBuyOneProductBundle> bundle;
        Ref<AnimationClip> clip;

        static void Describe(TypeDescription<BuyOneBundleSaleClip> type);
    };

    // Both play a clip on the drinks' container, and send RiraAnimationCompleteEvent at its end, or at once if there is
    // no clip.
    void PlayBuyAllAnimation() const;
    void PlayBuyOnePurchaseAnimation(const RiraBuyOneProductBundle &bundle);

    void PlayDrinkAllAnimation(const Action &onComplete);
    void PlayBuyOneDrinkAnimation(const RiraBuyOneProductBundle &bundle) const;

    void PlayShowAnimation(const Action &onComplete);
    void PlayShowAllRira() { PlayShowAnimation({}); }
    void PlayHideAnimation(const Action &onComplete);
    // Puts the drinks back to where they are before they come in.
    void ResetRiraDrinks();

    static void Describe(TypeDescription<RiraAnimationController> type);

private:
    void PlaySaleClip(const AnimationClip *clip) const;

    Ref<StaggeredLegacyAnimationController> buyOneStaggeredAnimationController;
    Ref<AnimationClip> buyOneInitAnimationClip;
    Ref<AnimationClip> buyOneShowAnimationClip;
    Ref<AnimationClip> buyOneHideAnimationClip;
    Ref<AnimationClip> buyOneDrinkAnimationClip;
    // Played instead of buyOneDrinkAnimationClip by drinks whose ClipPlayer lacks that clip.
    Ref<AnimationClip> buyOneDrinkLargeAnimationClip;
    Ref<AnimationClip> buyOneIdleAnimationClip;
    Ref<AnimationClip> buyAllSaleClip;
    std::vector<BuyOneBundleSaleClip> buyOneBundleSaleClips;
    Ref<ClipPlayer> childContainerAnimationComponent;
    // In the order of the drinks on the screen.
    std::vector<Ref<ClipPlayer>> riraBuyOneAnimationComponents;
};

}
