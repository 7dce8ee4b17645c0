#pragma once

#include "Game/Daily/DailyRewardJuniorExpression.h"
#include "Game/Daily/DailyRewardPopupAnimations.h"
#include "Game/Daily/DailyRewardPopupRewardSlotsPresentation.h"
#include "Game/Daily/DailyRewardTimeLeftView.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PlainPopupConfigs.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

struct CoinBalanceChanged;

// Shows a week of the daily reward and the player's streak. Claims today's reward as soon as it opens, so that the
// player can't lose it by quitting. Only the offer of a daily double or a missed day delays the claim.
class DailyRewardPopup final : public BasePopup<DailyRewardPopupConfig> {
public:
    void Display() override;
    void OnHideComplete() override;

    void OnClaimButtonClick();
    void OnContinueStreakButtonClick();
    void OnEndStreakButtonButtonClick();
    void OnDailyDoubleButtonClicked();
    void OnContinueButtonClicked();

    // Called by the popup's animation clips.
    void SwapToNextWeekRewards();
    void EndStreakSwapToNewRewards();
    void UpdateStreakCountText();

    static bool CanShowDailyDouble();
    // In seconds.
    static float CtaButtonDelay();

    static void Describe(TypeDescription<DailyRewardPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    void OnAndroidBackButton() override;

private:
    void UpdateUI(bool streakContinued);
    void ShowPendingClaim(bool streakContinued);
    void ShowAlreadyClaimed();
    void ShowMissedDay();
    void ShowKeepStreakCost();
    void ShowUnexpected();
    void ShowParts(bool isNormalDay, bool isMissedDay, bool hasCloseButton);

    void BindThemeData();
    void SetJuniorExpression();
    Sprite *PictureOf(DailyRewardJuniorExpression::Pose pose) const;
    void UpdateCoins();

    void TryClaim();
    void OnStreakContinued();
    void OnDailyDoublePurchased();

    // These act only while the popup is still open.
    void After(float seconds, Action action);
    Routine WaitAndDo(float seconds, Action action);
    void OfferClaim();

    Ref<Sprite> juniorReady, juniorSad, juniorMixing, juniorCelebrate;
    Ref<Image> characterImage;
    Ref<Label> characterText;
    Ref<RectTransform> bubbleTransform;

    Ref<SceneObject> normalDayContainer;
    Ref<SceneObject> missedDayContainer;
    Ref<SceneObject> missedDayCheck;
    Ref<SceneObject> regularClaimButtonsContainer;
    Ref<SceneObject> closeButtonObject;

    Ref<Button> toClaimButton;
    Ref<SceneObject> toClaimButtonObject;
    Ref<SceneObject> alreadyClaimedButtonObject;
    Ref<Button> continueStreakButton;
    Ref<Button> endStreakButtonButton;
    Ref<Button> dailyDoublePopupButton;
    Ref<Button> continueButton;
    Ref<Label> endButtonText;
    Ref<Label> keepStreakButtonText;
    Ref<Label> continueStreakText;
    Ref<Label> coinAmountText;

    Ref<Label> titleText;
    ThemedImage topBackgroundThemedImage;
    Ref<Image> baseRibbonImage;
    Ref<Image> lineRibbonImage;
    Ref<Label> streakTitleText;
    Ref<Label> streakCountText;
    Ref<Label> streakDayText;
    ThemedImage leftStreakRibbonThemedImage;
    ThemedImage rightStreakRibbonThemedImage;
    Ref<Image> rewardGroundBackgroundImage;

    Ref<DailyRewardTimeLeftView> dailyRewardTimeLeftView;
    Ref<DailyRewardPopupAnimations> dailyRewardPopupAnimations;
    Ref<DailyRewardPopupRewardSlotsPresentation> dailyRewardPopupRewardSlotsPresentation;

    // The template's colours, for themes that set none.
    Color defaultBaseRibbonImageColor, defaultLineRibbonImageColor, defaultRewardGroundBackgroundImageColor,
        defaultStreakTextColor;

    Norvex::ServiceRef<IDailyRewardService> dailyRewardService;
    std::optional<DailyRewardThemeDataAccessor> dailyRewardThemeDataAccessor;
    std::optional<DailyRewardJuniorExpression> dailyRewardJuniorExpression;
    // Whether next week's rewards have taken the place of this week's. The popup is reused, and still knows this when
    // it opens again.
    bool hasDisplayed7thRewardSwapAnimation = false;
    bool purchasedDailyDouble = false;
    int32_t shownKeepStreakCost = 0;
    Routine waiting;
    Norvex::BusHandlers handlers;
};

}
