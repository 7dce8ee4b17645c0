#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Where the player stands with a tier of rewards.
enum class RewardTrackerItemState : int32_t { Current, Earned, Unearned };

// The common parts of the rows in reward tracks: a numbered pip, marks for the states, and a look for the grand prize.
// It is a field of the row's component. All parts but the pip and its number may be null.
struct RewardTrackerRowLook {
    // Shows the row as not earned, without marks.
    void Reset() const;
    void SetNumber(int32_t number) const;
    // To be called after Reset.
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
    // Shown for the current tier.
    std::vector<Ref<SceneObject>> VfxObjects;

    Ref<SceneObject> whiteBacking;
    Ref<SceneObject> grandPriceBacking;
    Ref<SceneObject> grandPriceBanner;
    Ref<Label> grandPriceText;
};

}
