#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Where the player stands with a tier of rewards.
enum class RewardTrackerItemState : int32_t { Current, Earned, Unearned };

// What the rows of reward tracks have in common: a numbered pip, marks for the states, and a look for the grand prize.
// A field of the row's component. Only the pip and its number have to be there.
struct RewardTrackerRowLook {
    // As for a reward of which nothing is known.
    void Reset() const;
    void SetNumber(int32_t number) const;
    // After a Reset.
    void SetState(RewardTrackerItemState state) const;
    void SetGrandPrize(bool is) const;

    static void Describe(TypeDescription<RewardTrackerRowLook> type);

private:
    Ref<Image> pipImage;
    Ref<Sprite> earnedPipSprite;
    Ref<Sprite> unearnedPipSprite;
    Ref<Label> numberText;
    Ref<Material> earnedTextMaterial;
    Ref<Material> unearnedTextMaterial;
    Ref<Image> checkmark;
    Ref<Image> locked;
    // Shown with the current one.
    std::vector<Ref<SceneObject>> VfxObjects;

    Ref<SceneObject> whiteBacking;
    Ref<SceneObject> grandPriceBacking;
    Ref<SceneObject> grandPriceBanner;
    Ref<Label> grandPriceText;
};

}
