#pragma once

#include "Game/Boosters/BoosterSaleTag.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Animator;
class Button;
class ClipPlayer;
class Label;
}

namespace Norvex {
class AbstractTutorialComponent;
}

namespace Tarrowby {

class BoosterSpriteDictionary;
class ButtonStateController;
struct PurchaseBoosterFromPopup;

// One of the boosters that the player can take into the next level. Each tap takes one more, and the tap after the last
// one takes none; without any left it leads to the store. While the booster is free for a time, one is always taken.
//
// The popup calls Setup for each showing, and ResetUiState and Cleanup when it has gone.
class PreGameBoosterButton : public Component, public Norvex::IButtonIdOverrider {
public:
    // With willPlayShowAnimation the button is hidden until PlayShowAnimation.
    void Setup(const std::string &pgbBoosterName, const BoosterSpriteDictionary &spriteDictionary, int32_t maxUses,
               bool willPlayShowAnimation);
    void Disable();
    void PlayShowAnimation() const;
    // Shows what the player owns by now. What he has chosen stays chosen as long as he has it.
    void Refresh();
    void ResetUiState();
    void Cleanup();

    void OnClicked();
    // The number includes the booster that is free for a time.
    void SetToggleState(int32_t numSelected);
    void SetStateAsLocked();
    int32_t SelectedTotal() const { return selectedTotal; }

    // If this is the button's booster, the button draws the eye as long as none is chosen.
    void TryToSuggest(const std::string &suggestedName);
    void Suggest(bool suggest);

    bool IsActive() const { return IsActiveAndEnabled(); }
    bool IsMultiUse() const { return maximumMultiUseBooster > 1; }
    int32_t GetBoosterQuantity() const;
    // 1 while the booster is free for a time, otherwise 0.
    int32_t GetUnlimitedBoosterQuantity() const;
    int32_t GetBoosterTotalQuantity() const { return GetBoosterQuantity() + GetUnlimitedBoosterQuantity(); }
    // Whether the level forbids this booster.
    virtual bool IsBoosterLocked() const;
    std::optional<std::string> IdOverride() const override;

    static void Describe(TypeDescription<PreGameBoosterButton> type);

protected:
    void OnCreated() override;

    std::string boosterName;

private:
    // If several boosters can be chosen, the time is shown at the top, which leaves room for the chosen number.
    SceneObject &UnlimitedBoosterTimerBanner() const;
    Label &UnlimitedBoosterTimeLeftText() const { return IsMultiUse() ? *timeLeftTextTop : *timeLeftTextBottom; }
    Image *SaleTagImage() const { return (IsMultiUse() ? saleTagImageBottom : saleTagImageTop).Get(); }

    void ShowLock(bool isLocked) const;
    void RunTimer(bool runs);
    void HandleOnSecond();
    // The number of chosen boosters, without the one that is free for a time.
    int32_t ChosenOfOwned() const;
    void StoreSelection(int32_t count) const;
    void OnPurchaseBoosterFromPopup(PurchaseBoosterFromPopup &event);

    Ref<Image> backgroundImage;
    Ref<Sprite> defaultSprite;
    Ref<Sprite> selectedSprite;
    Ref<Sprite> lockedSprite;
    Ref<Image> boosterImage;
    Ref<Image> lockedIconImage;
    // How many the player has.
    Ref<SceneObject> itemCount;
    Ref<Label> itemCountText;
    // Shown instead of the number when none is left.
    Ref<SceneObject> plusObj;
    // How many are chosen, or a plain mark where there can be only one.
    Ref<SceneObject> multiuseBar;
    Ref<Label> multiUseNumber;
    Ref<SceneObject> checkMark;
    Ref<SceneObject> unlimitedTimeRibbonObjTop, unlimitedTimeRibbonObjBottom;
    Ref<Label> timeLeftTextTop, timeLeftTextBottom;
    Ref<Image> saleTagImageTop, saleTagImageBottom;
    // Must have the triggers "Show" and "Hide", and for the suggestion "Affirmative" and "Negative".
    Ref<Animator> suggestAnimator;
    // Played at a tap when only the free booster can be taken.
    Ref<ClipPlayer> maxTextAnimation;
    Ref<Norvex::AbstractTutorialComponent> tutorialComponent;

    Ref<Button> boosterButton;
    Ref<ButtonStateController> boosterButtonStateController;
    Vector3 originalScale = Vector3::One;
    Quaternion originalRotation;
    BoosterSaleTag saleTag;
    int32_t maximumMultiUseBooster = 1;
    int32_t selectedTotal = 0;
    bool shouldSuggest = false;
    // Whether the booster was free for a time at the last refresh.
    bool seenUnlimited = false;
};

// The token of a pet. It is locked when the wallet says so, not when the level forbids it.
class PreGameBoosterButtonPetToken final : public PreGameBoosterButton {
public:
    bool IsBoosterLocked() const override;

    static void Describe(TypeDescription<PreGameBoosterButtonPetToken> type);
};

}
