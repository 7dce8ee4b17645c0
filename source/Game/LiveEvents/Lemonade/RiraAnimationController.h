#pragma once

#include "Game/UI/Motion/StaggeredLegacyAnimationController.h"

namespace Tarrowby {

class RiraBuyOneProductBundle;

// Moves the drinks of Rira's sale: they come and go one after another, the bought one steps forward and is drunk. The
// clips are played by their names.
class RiraAnimationController final : public Component {
public:
    struct BuyOneBundleSaleClip {
        Ref<RiraBuyOneProductBundle> bundle;
        Ref<AnimationClip> clip;

        static void Describe(TypeDescription<BuyOneBundleSaleClip> type);
    };

    // A purchase is shown on the drinks' container, whose clip says when that is over. Without a clip it is at once.
    void PlayBuyAllAnimation() const;
    void PlayBuyOnePurchaseAnimation(const RiraBuyOneProductBundle &bundle);

    void PlayDrinkAllAnimation(const Action &onComplete);
    void PlayBuyOneDrinkAnimation(const RiraBuyOneProductBundle &bundle) const;

    void PlayShowAnimation(const Action &onComplete);
    void PlayShowAllRira() { PlayShowAnimation({}); }
    void PlayHideAnimation(const Action &onComplete);
    // Back to where they begin.
    void ResetRiraDrinks();

    static void Describe(TypeDescription<RiraAnimationController> type);

private:
    void PlaySaleClip(const AnimationClip *clip) const;

    Ref<StaggeredLegacyAnimationController> buyOneStaggeredAnimationController;
    Ref<AnimationClip> buyOneInitAnimationClip;
    Ref<AnimationClip> buyOneShowAnimationClip;
    Ref<AnimationClip> buyOneHideAnimationClip;
    Ref<AnimationClip> buyOneDrinkAnimationClip;
    // For drinks that don't have the other one.
    Ref<AnimationClip> buyOneDrinkLargeAnimationClip;
    Ref<AnimationClip> buyOneIdleAnimationClip;
    Ref<AnimationClip> buyAllSaleClip;
    std::vector<BuyOneBundleSaleClip> buyOneBundleSaleClips;
    Ref<ClipPlayer> childContainerAnimationComponent;
    // In the order in which they stand.
    std::vector<Ref<ClipPlayer>> riraBuyOneAnimationComponents;
};

}
