#pragma once

#include "Game/LiveEvents/WaffleDraw/KenoCard.h"
#include "Game/LiveEvents/WaffleDraw/KenoPopups.h"

#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Selectable.h"

#include <deque>

namespace Norvex {
class VibrationDefinition;
}

namespace Tarrowby {

class KenoMainPopupFtueController;
class PooledRewardTooltip;
class SimpleTooltip;
class SmallGameStandingView;

// The stall where the player fills waffles with syrup and hands them in. When a full waffle's treats have flown into
// their box, the next waffle takes its place. Once the time is over, the popup leads to the drawing.
class KenoMainPopup final : public KenoPopup<KenoMainPopupConfig> {
public:
    static constexpr std::string_view TWEEN_ID = "kenoTween";
    static constexpr std::string_view CARD_COMPLETED_TEXT_KEY = "voridizevur_errorMessage_3";
    static constexpr std::string_view ONE_LEFT_TEXT_KEY = "voridizevur_errorMessage_1_1";
    static constexpr std::string_view X_LEFT_TEXT_KEY = "voridizevur_errorMessage_1_x";
    static constexpr std::string_view TICKET_TOOLTIP_KEY = "voridizevur_ticketToolip";
    static constexpr std::string_view USE_TICKETS_TOOLTIP_KEY = "voridizevur_ticketsFTUE";

    void OnShowComplete() override;
    void Close() override;
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_MainPopup"; }

    // --- Buttons ---

    void OnSubmitButton();
    void OnAutoSelectButton();
    void OnContinueButton() { Close(); }
    void OnInfoButtonClick() const;
    void ShowBonusRewardTooltip() const;
    void ShowTicketTooltip() const { ShowTicketTooltip(TICKET_TOOLTIP_KEY); }
    void ShowTicketTooltip(std::string_view textKey) const;
    void ShowMultiplierTooltip() const { ShowForAWhile(multiplierTooltip); }
    // For buttons that only testers have, since these popups give the numbers away.
    void OpenDrawingPopupButtonClick();
    void OpenResultsFlowButtonClick();
    void OpenJackpotPopupButtonClick();

    // Called by the clip in which a waffle makes way for the next.
    void OnCardSwapAnimComplete() { hasSwapped = true; }

    void PlayFloatText(std::string_view textKey) const { PlayFloatText(textKey, {}); }
    void PlayFloatText(std::string_view textKey, std::optional<int32_t> argument) const;
    void MarkFtueComplete(const std::string &ftueId) const { KenoGemModel::MarkFTUEComplete(ftueId, true); }

    static void Describe(TypeDescription<KenoMainPopup> type);

protected:
    void Initialize() override;

private:
    void UpdateUI();
    void UpdateChestSprites() const;
    void UpdateSubmitButton() const;
    void OnSecond();
    void ShowForAWhile(const Ref<SimpleTooltip> &tooltip) const;
    void ShowCardNumberTooltip() { ShowForAWhile(cardNumberTooltip); }
    void ShowSelectedNumberTooltip() { ShowForAWhile(selectedNumberTooltip); }
    void SetupCard(const Ref<KenoCard> &card, bool allowInput);
    bool IsForTesters() const;

    void PlayBonusRewardTween(const Norvex::RewardModels &rewards, const KenoGemModel::Indices &rolledNumbers,
                              Action onComplete);
    RewardHolderView &TakeRewardView();
    void OnRewardLanded(RewardHolderView &view, const Action &onComplete);
    void OnBonusRewardTweenComplete();
    void CleanupTween();
    void PlayCardSwapAnimation();
    Routine SwapCards();
    void FinishSwap();
    bool TryPlayFtue(std::string_view ftueId, Action onComplete = {});

    Ref<KenoCard> currentCard, swapCard;
    Ref<Label> tokenAmountText;
    Ref<SmallGameStandingView> standing;
    Ref<RewardHolderView> jackpotReward;
    Ref<Button> autoSelectButton;
    Ref<Image> autoSelectButtonImage;
    Ref<Sprite> autoSelectButtonEnabledSprite, autoSelectButtonDisabledSprite;
    Ref<ParticleSystem> autoSelectButtonPfx;
    Ref<Button> submitButton;
    Ref<TwoColorGradient> submitButtonGradient, submitButtonFrameGradient;
    Color submitButtonEnabledColor1, submitButtonEnabledColor2;
    Color submitButtonDisabledColor1, submitButtonDisabledColor2;
    Ref<ClipPlayer> cardSwapAnimation;
    Ref<AnimationClip> cardSwapAnimationClip, cardIdleAnimationClip;
    // The button that leads to the drawing.
    Ref<Button> continueButton;
    Ref<ClipPlayer> floatTextAnim;
    Ref<Label> floatText;
    Ref<StandardizedMultiplierProgressionBarView> multiplierBar;
    // The template of a flying treat, the parent of all flying treats, and their target.
    Ref<RewardHolderView> tweenObjectTemplate;
    Ref<Transform> tweenObjectContainer, rewardTweenTarget;
    Ref<Image> bonusRewardChestOpenImage, bonusRewardChestOpenBottomImage, bonusRewardChestClosedImage;
    Ref<KenoBonusRewardChestProvider> chestSpriteProvider;
    Ref<ClipPlayer> bonusRewardChestAnimation;
    Ref<AnimationClip> bonusRewardChestOpenAnimationClip, bonusRewardChestCloseAnimationClip;
    Ref<AnimationClip> bonusRewardChestIdleAnimationClip;
    Ref<ParticleSystem> bonusRewardChestPfx;
    Ref<PooledRewardTooltip> bonusRewardsTooltip;
    Ref<SimpleTooltip> noBonusRewardsTooltip, ticketTooltip;
    Ref<Label> ticketTooltipText;
    Ref<SimpleTooltip> cardNumberTooltip, selectedNumberTooltip, multiplierTooltip;
    Ref<KenoMainPopupFtueController> ftueController;
    Ref<Label> useTicketsTooltipText;
    Ref<Norvex::VibrationDefinition> submitHaptics;
    Ref<SceneObject> testersButtons;

    // True from a submission until the next waffle is in place.
    bool swapAnimationPlaying = false;
    bool hasSwapped = false;
    Routine swapRoutine;
    std::deque<Ref<RewardHolderView>> rewardTweenObjectPool;
    std::vector<Ref<RewardHolderView>> rewardTweenObjectsInUse;
};

}
