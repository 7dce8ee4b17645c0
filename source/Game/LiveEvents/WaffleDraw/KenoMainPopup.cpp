/*
 * Runs the screen on which a waffle is marked, handed in and replaced, while the model keeps
 * tickets, marks and treats. Button handlers change the model and then call UpdateUI, which reads
 * everything back from it. A submission sets swapAnimationPlaying, lets the treats fly to their
 * box, may show a guide, plays the swap clip and ends in FinishSwap, which clears the flag. Two
 * card views share this work: currentCard keeps showing the submitted waffle while swapCard shows
 * the next. A check each second notices the end of the event, and from then on Close leads to the
 * drawing.
 */
#include "Game/LiveEvents/WaffleDraw/KenoMainPopup.h"

#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Popups/GameGuides.h"
#include "Game/EventKit/Popups/SmallGameStandingView.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/LiveEvents/WaffleDraw/KenoMainPopupFtueController.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using KenoFtue = KenoGemModel::FTUE;

// --- Opening and closing ---

void KenoMainPopup::Initialize() {
    KenoGemModel &keno = *Keno();
    keno.StartPopupShown();
    for (const Ref<SimpleTooltip> &tooltip :
         {noBonusRewardsTooltip, ticketTooltip, cardNumberTooltip, selectedNumberTooltip, multiplierTooltip})
        tooltip->HideInstant();
    bonusRewardsTooltip->HideInstant();
    ftueController->Initialize();

    // The flag must be cleared before UpdateUI runs below, since a card that is already full when
    // the popup opens counts as ready to hand in only while no swap is under way.
    swapAnimationPlaying = false;
    cardSwapAnimation->Play(cardIdleAnimationClip->Name());
    bonusRewardChestAnimation->Stop();
    bonusRewardChestAnimation->Play(bonusRewardChestIdleAnimationClip->Name());
    SetupCard(currentCard, true);
    currentCard->GetTransform()->SetAsLastSibling();
    ShowKenoJackpotReward(keno, *jackpotReward);
    useTicketsTooltipText->SetText(
        Services::Translation()->Translate(USE_TICKETS_TOOLTIP_KEY, keno.FTUEStartingTokens()));
    testersButtons->SetActive(IsForTesters());

    UpdateUI();
    UpdateChestSprites();
    if (auto *coordinator = keno.ProgressCoordinator())
        multiplierBar->InitializeAndAnimateMep(*coordinator);
    // Follow comes before the direct call because OnSecond may leave the ticker at once, when the
    // time is already over. In the other order the popup would keep following. The direct call
    // also spares the player a wait for the first tick.
    SecondTicker::Follow({this, &KenoMainPopup::OnSecond});
    OnSecond();
}

// Both card views get the same callbacks here and differ only in allowInput: currentCard is set up
// with input, and swapCard without it, because it stands in only until FinishSwap.
void KenoMainPopup::SetupCard(const Ref<KenoCard> &card, bool allowInput) {
    card->Setup(*Keno(), Action(this, &KenoMainPopup::UpdateUI), Action(this, &KenoMainPopup::ShowCardNumberTooltip),
                Action(this, &KenoMainPopup::ShowSelectedNumberTooltip),
                {this, [this](std::string_view key) { PlayFloatText(key); }}, allowInput);
}

void KenoMainPopup::OnShowComplete() {
    KenoPopup::OnShowComplete();
    TryPlayFtue(KenoFtue::Card);
}

// Stops whatever could still act on the popup, then goes on to the drawing if the time is over.
// The continue button needs no code of its own for that, as it just calls Close.
void KenoMainPopup::Close() {
    CleanupTween();
    swapRoutine.Stop();
    ftueController->Cleanup();
    SecondTicker::Leave({this, &KenoMainPopup::OnSecond});
    if (Keno() && Keno()->ReadyForDrawing())
        GoOnTo<KenoDrawingPopupConfig>();
    KenoPopup::Close();
}

// Does nothing until the time is over or the model is gone. Then it leaves the ticker, so the rest
// runs once for each time the popup follows it. It doesn't close the popup: the player uses the
// continue button, or FinishSwap closes it after a running swap.
void KenoMainPopup::OnSecond() {
    if (Keno() && !Keno()->ReadyForDrawing())
        return;
    SecondTicker::Leave({this, &KenoMainPopup::OnSecond});
    UpdateSubmitButton();
    currentCard->DisableInput();
    // Ends the current guide, which may be waiting for a button that has just gone. During a swap the guide goes on,
    // since the swap may be waiting for it.
    if (!swapAnimationPlaying)
        ftueController->Cleanup();
}

// --- What the popup shows ---

void KenoMainPopup::UpdateUI() {
    const KenoGemModel *const keno = Keno();
    if (!keno)
        return;
    tokenAmountText->SetText(ToText(keno->Tokens()));
    if (standing)
        standing->Refresh();
    // Marking needs both a ticket and a free place. With 4 tickets and a full card the button
    // looks disabled, but it still takes presses, and OnAutoSelectButton then tells the reason.
    const bool canPick = keno->Tokens() > 0 && !keno->CardComplete();
    autoSelectButtonImage->SetSprite((canPick ? autoSelectButtonEnabledSprite : autoSelectButtonDisabledSprite).Get());
    // During a swap the button stays dim even if automatic marking has already filled the next
    // card. FinishSwap refreshes it afterwards.
    const bool canSubmit = keno->CardComplete() && !swapAnimationPlaying;
    const Color &first = canSubmit ? submitButtonEnabledColor1 : submitButtonDisabledColor1;
    const Color &second = canSubmit ? submitButtonEnabledColor2 : submitButtonDisabledColor2;
    // The frame gets the same two colors in reverse order, so its gradient runs against that of
    // the button.
    submitButtonGradient->SetColors(first, second);
    submitButtonFrameGradient->SetColors(second, first);
    if (canSubmit)
        TryPlayFtue(KenoFtue::Submit_Button);
    UpdateSubmitButton();
}

void KenoMainPopup::UpdateSubmitButton() const {
    // Without a model this counts as not ready, so the submit and automatic buttons stay and the
    // continue button is hidden.
    const bool isReady = Keno() && Keno()->ReadyForDrawing();
    continueButton->Host()->SetActive(isReady);
    submitButton->Host()->SetActive(!isReady);
    autoSelectButton->Host()->SetActive(!isReady);
}

// Called on opening and after the last treat has landed, but not on submission, so the box doesn't
// change its size while treats are still in the air.
void KenoMainPopup::UpdateChestSprites() const {
    if (!Keno())
        return;
    const auto size = Keno()->BonusRewardChestSize();
    bonusRewardChestOpenImage->SetSprite(chestSpriteProvider->GetChestOpenSprite(size));
    bonusRewardChestOpenBottomImage->SetSprite(chestSpriteProvider->GetChestOpenBottomSprite(size));
    bonusRewardChestClosedImage->SetSprite(chestSpriteProvider->GetChestClosedSprite(size));
}

void KenoMainPopup::PlayFloatText(std::string_view textKey, std::optional<int32_t> argument) const {
    const auto texts = Services::Translation();
    floatText->SetText(argument ? texts->Translate(textKey, *argument) : texts->Translate(textKey));
    // Stopping first makes the clip start again from the beginning when a second message comes
    // while the first is still showing.
    floatTextAnim->Stop();
    floatTextAnim->Play();
}

// --- Buttons ---

void KenoMainPopup::OnAutoSelectButton() {
    KenoGemModel *const keno = Keno();
    if (!keno)
        return;
    // A full card is reported before missing tickets, so a player with a full card and no tickets
    // is told that the card is complete.
    if (keno->CardComplete())
        return PlayFloatText(CARD_COMPLETED_TEXT_KEY);
    if (keno->Tokens() < 1)
        return PlayFloatText(KenoGemModel::NO_TOKENS_TEXT_KEY);
    // Automatic marking stays possible during a swap. The model is then already at the next card,
    // which swapCard shows, while currentCard still shows the one handed in. FinishSwap later sets
    // currentCard up from the model, so these marks carry over.
    const KenoGemModel::Indices marked = keno->AutoMarkNumbers();
    (swapAnimationPlaying ? swapCard : currentCard)->MarkNumbers(*keno, marked);
    autoSelectButtonPfx->Play();
    UpdateUI();
}

void KenoMainPopup::OnSubmitButton() {
    KenoGemModel *const keno = Keno();
    // Without the check for the swap, a next card that was filled automatically could be handed in
    // while the previous one is still being animated.
    if (!keno || swapAnimationPlaying)
        return;
    if (!keno->CardComplete()) {
        // With 10 choices and 7 marks, 3 are missing and the text gets that number. With 9 marks
        // the text for a single one is used. Having no tickets takes precedence over both.
        const int32_t missing = keno->NumChoices() - keno->NumSelected();
        return keno->Tokens() < 1 ? PlayFloatText(KenoGemModel::NO_TOKENS_TEXT_KEY)
               : missing == 1     ? PlayFloatText(ONE_LEFT_TEXT_KEY)
                                  : PlayFloatText(X_LEFT_TEXT_KEY, missing);
    }
    RewardModels rewards;
    KenoGemModel::Indices rolledNumbers;
    if (!keno->TrySubmitCard(rewards, rolledNumbers))
        return;
    // Has to follow the submission, because the view is set up from the model, which has now moved
    // on to the next card.
    SetupCard(swapCard, false);
    submitHaptics->Vibrate();
    currentCard->DisableInput();
    // Set before UpdateUI, which uses it to dim the submit button.
    swapAnimationPlaying = true;
    UpdateUI();
    cardSwapAnimation->Stop();
    // Without treats the swap starts right away. Otherwise it waits until all of them have landed
    // and the guide about them, if it plays, is over.
    if (rewards.empty())
        PlayCardSwapAnimation();
    else
        PlayBonusRewardTween(rewards, rolledNumbers, Action(this, &KenoMainPopup::OnBonusRewardTweenComplete));
}

void KenoMainPopup::OnInfoButtonClick() const { Services::Popup()->DisplayImmediate(ConfigFor<KenoInfoPopupConfig>()); }

void KenoMainPopup::ShowBonusRewardTooltip() const {
    const RewardModels rewards = Keno() ? Keno()->BonusRewards() : RewardModels();
    if (rewards.empty())
        return noBonusRewardsTooltip->Show();
    bonusRewardsTooltip->Setup(rewards, RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable);
    bonusRewardsTooltip->Show();
}

void KenoMainPopup::ShowForAWhile(const Ref<SimpleTooltip> &tooltip) const { tooltip->Show(true, true, 1.7f); }

void KenoMainPopup::ShowTicketTooltip(std::string_view textKey) const {
    ticketTooltipText->SetText(Services::Translation()->Translate(textKey));
    ticketTooltip->ShowSharedToolTipAtTarget(*tokenAmountText->GetTransform(), true, true, 1.7f);
}

bool KenoMainPopup::IsForTesters() const {
    const ServiceRef<IDebugService> debug;
    return debug && debug->Enabled();
}

void KenoMainPopup::OpenDrawingPopupButtonClick() {
    // The buttons are hidden from other players in Initialize, but each handler checks again by
    // itself.
    if (!IsForTesters())
        return;
    GoOnTo<KenoDrawingPopupConfig>();
    Close();
}

void KenoMainPopup::OpenResultsFlowButtonClick() {
    if (!IsForTesters())
        return;
    GoOnTo<KenoEventResultsPopupConfig>();
    Close();
}

void KenoMainPopup::OpenJackpotPopupButtonClick() {
    if (!Keno() || !IsForTesters())
        return;
    // Both answers of the leaderboard end here; a failure counts as an empty list. The player's
    // own jackpot opens the popup even then, and only without it does the text appear. The model
    // is checked again, since the answer may come later.
    const auto show = [this](const KenoGemModel::JackpotWinners &winners, std::string_view nobody) {
        const bool isOwn = Keno() && Keno()->GotJackpot();
        if (winners.empty() && !isOwn)
            return PlayFloatText(nobody);
        GoOnToJackpot(winners, isOwn);
        Close();
    };
    Keno()->GetJackpotWinners(
        {this, [show](const KenoGemModel::JackpotWinners &winners) { show(winners, "No jackpot winners!"); }},
        {this,
         [show](KenoGemModel::LeaderboardFailureType) { show({}, "No jackpot winners! (fail to get leaderboard)"); }});
}

// --- Bonus reward animation ---

RewardHolderView &KenoMainPopup::TakeRewardView() {
    // A view is created only when the pool is empty, so there are never more than the largest
    // number in flight at once. If 3 treats flew before and 2 fly now, nothing new is created.
    // Each view is in exactly one of the two lists.
    if (rewardTweenObjectPool.empty())
        rewardTweenObjectPool.emplace_back(Instantiate(tweenObjectTemplate, tweenObjectContainer.Get()));
    rewardTweenObjectsInUse.push_back(rewardTweenObjectPool.front());
    rewardTweenObjectPool.pop_front();
    return *rewardTweenObjectsInUse.back();
}

void KenoMainPopup::PlayBonusRewardTween(const RewardModels &rewards, const KenoGemModel::Indices &rolledNumbers,
                                         Action onComplete) {
    bonusRewardChestAnimation->Stop();
    bonusRewardChestAnimation->Play(bonusRewardChestOpenAnimationClip->Name());
    const Vector3 target = tweenObjectContainer->InverseTransformPoint(rewardTweenTarget->Position());
    // Reward i belongs to rolled number i, and the shorter list sets the limit.
    for (size_t i = 0; i < std::min(rewards.size(), rolledNumbers.size()); ++i) {
        RewardHolderView &view = TakeRewardView();
        view.Display();
        view.UpdateViewData(&rewards[i], true);
        // The submitted waffle is still on currentCard, so its numbers are where the treats start.
        // If a number isn't found, the treat starts from the card itself and without the particle
        // effect.
        const KenoNumber *number = currentCard->TryGetNumber(rolledNumbers[i]);
        Transform *const flying = view.GetTransform();
        flying->SetPosition((number ? number->RewardTweenOrigin() : currentCard->GetTransform())->Position());
        flying->SetLocalScale(Vector3::Zero);
        if (number)
            number->TweenStartPfx()->Play();
        const auto land = [this, landed = Ref(&view), onComplete] {
            if (landed)
                OnRewardLanded(*landed, onComplete);
        };
        // Growing, punch and pause take 0.125 + 0.25 + 0.5 = 0.875. Then both axes start together,
        // but x takes 0.4 and y 0.5, so a treat is above or below its target before it lands at
        // 1.375. The shared id lets CleanupTween end all flights at once.
        TweenSequence flight;
        flight.SetId(TWEEN_ID)
            .LinkTo(Host())
            .Append(TweenStep::Scale(flying, Vector3::One, 0.125f))
            .Append(TweenStep::Punch(flying, "scale", Vector3::One * 0.5f, 0.25f, 5))
            .AppendInterval(0.5f)
            .Append(TweenStep::Change(flying, "position.x", target.x, 0.4f))
            .Join(TweenStep::Change(flying, "position.y", target.y, 0.5f))
            .OnComplete({this, land});
    }
}

void KenoMainPopup::OnRewardLanded(RewardHolderView &view, const Action &onComplete) {
    bonusRewardChestPfx->Play();
    std::erase(rewardTweenObjectsInUse, Ref(&view));
    rewardTweenObjectPool.emplace_back(&view);
    view.Dismiss();
    // Only the last treat gets past this point, so with 3 treats two landings return here and the
    // third closes the box and calls onComplete once.
    if (!rewardTweenObjectsInUse.empty())
        return;
    bonusRewardChestAnimation->Stop();
    bonusRewardChestAnimation->Play(bonusRewardChestCloseAnimationClip->Name());
    UpdateChestSprites();
    onComplete();
}

void KenoMainPopup::CleanupTween() {
    // The flights are ended before their views go back to the pool, so that no later landing
    // returns the same view a second time.
    KillTweens(TWEEN_ID);
    for (const Ref<RewardHolderView> &view : std::exchange(rewardTweenObjectsInUse, {})) {
        view->Dismiss();
        rewardTweenObjectPool.push_back(view);
    }
}

// The swap starts when the guide is over, or at once if no guide plays. This is why OnSecond
// leaves a guide alone during a swap: ending it there could lose the call that brings the next
// waffle.
void KenoMainPopup::OnBonusRewardTweenComplete() {
    const Action swap(this, &KenoMainPopup::PlayCardSwapAnimation);
    if (!TryPlayFtue(KenoFtue::Bonus_Rewards, swap))
        swap();
}

// --- Changing cards ---

void KenoMainPopup::PlayCardSwapAnimation() {
    // Reset before the clip starts, since the clip sets it at its end. A value left from the
    // previous swap would end the wait in SwapCards at once.
    hasSwapped = false;
    cardSwapAnimation->Play(cardSwapAnimationClip->Name());
    swapRoutine = StartRoutine(SwapCards());
}

Routine KenoMainPopup::SwapCards() {
    // A named local lives in the coroutine's frame and so outlasts the wait that uses it.
    const Delegate<bool()> isDone(this, [this] { return hasSwapped; });
    co_await WaitForContent(isDone, "the next waffle");
    FinishSwap();
}

void KenoMainPopup::FinishSwap() {
    // Cleared before UpdateUI, so that a next card that is already full lights the submit button
    // and can bring up its guide.
    swapAnimationPlaying = false;
    if (!Keno())
        return Close();
    UpdateUI();
    // currentCard takes over the next waffle with its marks and accepts input again, and the idle
    // clip ends the swap, so the following submission starts from the same arrangement.
    SetupCard(currentCard, true);
    cardSwapAnimation->Play(cardIdleAnimationClip->Name());
    // If the time ran out during the swap, OnSecond has already left the ticker and won't run
    // again, and the setup above has just enabled input. Closing here takes the player to the
    // drawing.
    if (Keno()->ReadyForDrawing())
        Close();
    else
        TryPlayFtue(KenoFtue::Previously_Marked);
}

// --- Guides ---

bool KenoMainPopup::TryPlayFtue(std::string_view ftueId, Action onComplete) {
    // The result tells whether the guide plays. When it is false, a caller that passed onComplete
    // has to carry on by itself, as OnBonusRewardTweenComplete does.
    return TryPlayGuide(*this, Keno(), *ftueController, ftueId, std::move(onComplete));
}

void KenoMainPopup::Describe(TypeDescription<KenoMainPopup> type) {
    using Self = KenoMainPopup;
    // ShowTicketTooltip has two overloads, so a cast picks the one without arguments, and its name
    // is given by hand.
    type.Base<KenoPopup>()
        .Fields<&Self::currentCard, &Self::swapCard, &Self::tokenAmountText, &Self::standing, &Self::jackpotReward,
                &Self::autoSelectButton, &Self::autoSelectButtonImage, &Self::autoSelectButtonEnabledSprite,
                &Self::autoSelectButtonDisabledSprite, &Self::autoSelectButtonPfx, &Self::submitButton,
                &Self::submitButtonGradient, &Self::submitButtonFrameGradient, &Self::submitButtonEnabledColor1,
                &Self::submitButtonEnabledColor2, &Self::submitButtonDisabledColor1, &Self::submitButtonDisabledColor2,
                &Self::cardSwapAnimation, &Self::cardSwapAnimationClip, &Self::cardIdleAnimationClip,
                &Self::continueButton, &Self::floatTextAnim, &Self::floatText, &Self::multiplierBar,
                &Self::tweenObjectTemplate, &Self::tweenObjectContainer, &Self::rewardTweenTarget,
                &Self::bonusRewardChestOpenImage, &Self::bonusRewardChestOpenBottomImage,
                &Self::bonusRewardChestClosedImage, &Self::chestSpriteProvider, &Self::bonusRewardChestAnimation,
                &Self::bonusRewardChestOpenAnimationClip, &Self::bonusRewardChestCloseAnimationClip,
                &Self::bonusRewardChestIdleAnimationClip, &Self::bonusRewardChestPfx, &Self::bonusRewardsTooltip,
                &Self::noBonusRewardsTooltip, &Self::ticketTooltip, &Self::ticketTooltipText, &Self::cardNumberTooltip,
                &Self::selectedNumberTooltip, &Self::multiplierTooltip, &Self::ftueController,
                &Self::useTicketsTooltipText, &Self::submitHaptics, &Self::testersButtons>()
        .Methods<&Self::OnSubmitButton, &Self::OnAutoSelectButton, &Self::OnContinueButton, &Self::OnInfoButtonClick,
                 &Self::ShowBonusRewardTooltip>()
        .Method<static_cast<void (Self::*)() const>(&Self::ShowTicketTooltip)>("ShowTicketTooltip")
        .Methods<&Self::ShowMultiplierTooltip, &Self::OpenDrawingPopupButtonClick, &Self::OpenResultsFlowButtonClick,
                 &Self::OpenJackpotPopupButtonClick, &Self::OnCardSwapAnimComplete>();
}
DESCRIBED_TYPE(KenoMainPopup, "Tarrowby.KenoMainPopup")

}
