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

// One of the boosters that the player can take into the next level. Each tap chooses one more; after the highest number
// the next tap chooses none. If the player has none left, a tap leads to the store. While the booster is free for a
// time, one is always chosen.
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
    // Shows and stores how many are chosen. numSelected includes the booster that is free for a time.
    void SetToggleState(int32_t numSelected);
    void SetStateAsLocked();
    int32_t SelectedTotal() const { return selectedTotal; }

    // If the suggested booster is this button's, an animation draws attention to it as long as none is chosen.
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
    // multiuseBar shows how many are chosen. Where only one can be, checkMark replaces it.
    Ref<SceneObject> multiuseBar;
    Ref<Label> multiUseNumber;
    Ref<SceneObject> checkMark;
    Ref<SceneObject> unlimitedTimeRibbonObjTop, unlimitedTimeRibbonObjBottom;
    Ref<Label> timeLeftTextTop, timeLeftTextBottom;
    Ref<Image> saleTagImageTop, saleTagImageBottom;
    // Must have the triggers "Show" and "Hide" for the button, and "Affirmative" and "Negative" to start and end the
    // suggestion.
    Ref<Animator> suggestAnimator;
    // Tells the player that he can't choose another: he has one free for a time already, and only one is allowed.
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
    // Whether the booster was unlimited at the last refresh.
    bool seenUnlimited = false;
};

// The button of a pet token. The inventory tells whether it is locked, not the level.
class PreGameBoosterButtonPetToken final : public PreGameBoosterButton {
public:
    bool IsBoosterLocked() const override;

    static void Describe(TypeDescription<PreGameBoosterButtonPetToken> type);
};

}
