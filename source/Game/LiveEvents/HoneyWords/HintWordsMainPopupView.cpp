/*
 * Draws a round of the word popup and reports taps back as signals. Setup() has to come first,
 * since it stores the model that the other methods read. A Display method then fills texts,
 * chests, slots and buttons, and either runs a timed routine or shows the finished state at once.
 * The routines share one handle, so a new one replaces the old, and each calls its done action at
 * the end to hand control back to the popup. Guesses are judged outside the view, which is only
 * told how to show the result. Cleanup() ends the routine and the ticks.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsMainPopupView.h"

#include "Game/EventKit/Popups/RewardTrackerPopup.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

using namespace Norvex;
using ButtonTransition = HintWordsLetterButton::LetterButtonTransition;
using SlotTransition = HintWordsLetterSlot::LetterWordTransition;

static void Feel(const Ref<VibrationDefinition> &vibration, const Ref<SoundDefinition> &sound) {
    // A missing vibration is skipped, and the sound is still requested.
    if (vibration)
        vibration->Vibrate();
    Services::Sound()->PlaySound(sound.Get(), 0.5f);
}

void HintWordsMainPopupView::OnCreated() {
    // The handlers are added once. Each captures its button, and the letter is read at the time of
    // the tap, so a new word can relabel the buttons without new handlers.
    for (const Ref<HintWordsLetterButton> &button : letterButtons)
        button->Click.Add(Action(this, [this, button] { OnLetterButtonClicked(*button); }));
}

void HintWordsMainPopupView::Setup(HintWordsQuestModel &model) {
    hintWordsQuestModel = &model;
    titleText->SetText(model.Localization()->HintWordsTitle());
    bonusUI->SetActive(model.BonusActivated());
    // The bonus can run out while the popup is open, so the ticks keep checking it.
    SecondTicker::Follow({this, &HintWordsMainPopupView::CheckForBonusEnded}, model.BonusActivated());
    bonusTooltip->HideInstant();
}

void HintWordsMainPopupView::Cleanup() {
    // A stopped routine doesn't reach its done action, so the popup isn't called back after it has
    // been hidden.
    currentAnimation.Stop();
    bonusTooltip->HideInstant();
    // Ends the countdown directly, without relying on the tooltip's OnHide to do it.
    StopBonusTooltipTimer();
    SecondTicker::Leave({this, &HintWordsMainPopupView::CheckForBonusEnded});
}

void HintWordsMainPopupView::CheckForBonusEnded() {
    if (hintWordsQuestModel && hintWordsQuestModel->BonusActivated())
        return;
    // Leaves the ticker once the bonus is over. The bonus display then stays hidden until the next
    // Setup().
    SecondTicker::Leave({this, &HintWordsMainPopupView::CheckForBonusEnded});
    bonusUI->SetActive(false);
}

// --- Showing a word ---

void HintWordsMainPopupView::BaseRoundSetup() {
    // Clears what the previous word may have left behind: open tooltips, the celebration effect
    // and the glow that the win sequence faded in.
    rewardToolTip->HideInstant();
    signPostTooltip->HideInstant();
    celebrationVfx->SetActive(false);
    hiveGlow->SetColor(TransparentColor);
    const HintWordsLocalization &texts = *hintWordsQuestModel->Localization();
    bannerText->SetText(texts.MainPopupPickALetter());
    languageText->SetText(texts.MainPopupWordInEnglish());
    wordNumberText->SetText(texts.CurrentWordNumberOfTotalWordCount());
    // The default hint uses the same key as HintWordsLocalization::INFO_POPUP_STEP_2, so renaming
    // that key means changing it here too.
    hintText->SetText(Services::Translation()->Translate(
        hintWordsQuestModel->UseDefaultHint() ? "bw_info2"
                                              : hintWordsQuestModel->CurrentRoundInfo()->WordHintLocalizationKey));
    ShowTries();
    SetupGiftBoxes();
}

void HintWordsMainPopupView::ShowTries() const {
    moveCountText->SetText("x" + ToText(hintWordsQuestModel->TryAmount()));
}

// Plain chests come first, then bronze and silver; the last one is gold.
RewardContainerProvider::ContainerTier HintWordsMainPopupView::TierOf(int32_t word, int32_t words) {
    // Integer division does the sharing. With 7 words, plain is 8 / 3 + 1 = 3 and bronze is 7 / 3
    // = 2, so words 0 to 2 are plain, 3 and 4 bronze, 5 silver and 6 gold. With 3 words the
    // correction takes bronze from 1 to 0, which gives two plain and one gold. Up to 6 words there
    // is no silver.
    const int32_t plain = (words + 1) / 3 + (words > 2), bronze = words / 3 - (words == 3);
    // The last word is tested first, so a single word gets gold.
    return word == words - 1       ? ContainerTier::Gold
           : word < plain          ? ContainerTier::Default
           : word < plain + bronze ? ContainerTier::Bronze
                                   : ContainerTier::Silver;
}

void HintWordsMainPopupView::SetupGiftBoxes() {
    const RoundInfo &round = *hintWordsQuestModel->CurrentRoundInfo();
    const int32_t words = round.TotalRound;
    giftBoxes.clear();
    for (int32_t i = 0; i < words; ++i) {
        // The configured list counts only if it covers all the words, and even then not for the
        // last one, which TierOf() makes gold. With 5 words, a list of 4 is ignored as a whole,
        // while a list of 5 supplies the first four tiers.
        const bool isListed = int32_t(giftBoxTierByWord.size()) >= words && i < words - 1;
        const ContainerTier tier = isListed ? giftBoxTierByWord[size_t(i)] : TierOf(i, words);
        giftBoxes.emplace_back(containerProvider->GetContainerClosedSprite(tier));
        // Remembered for the reward popup, which shows the same container as this word's chest.
        if (i == round.RoundIndex)
            currentContainerTier = tier;
    }
    giftbox->SetSprite(containerProvider->GetContainerClosedSprite(currentContainerTier));
}

void HintWordsMainPopupView::SetupHiveWordLetters(bool firstTime) {
    const RoundInfo &round = *hintWordsQuestModel->CurrentRoundInfo();
    // Converted so that one element is one character. Indexing the UTF-8 text would split letters
    // outside ASCII over several slots.
    const std::u32string word = ToUtf32(round.HiddenWord);
    for (size_t i = 0; i < letterSlots.size(); ++i) {
        HintWordsLetterSlot &slot = *letterSlots[i];
        // Slots beyond the word are switched off: a word of 5 letters on 8 slots leaves slots 5 to
        // 7 inactive.
        slot.Host()->SetActive(i < word.size());
        if (i >= word.size())
            continue;
        slot.Refresh(int32_t(i), word[i]);
        // A new word starts with hidden slots, which ShowWordInitSequenceStep() brings in one by
        // one. A word seen before goes straight to its state, with the letters already tried shown
        // as solved.
        slot.PlayLetterTranstion(firstTime                                           ? SlotTransition::Hidden
                                 : round.FindControl->TriedLetters.contains(word[i]) ? SlotTransition::Solved
                                                                                     : SlotTransition::Unsolved);
    }
}

void HintWordsMainPopupView::SetupLetterButtons() {
    const RoundInfo &round = *hintWordsQuestModel->CurrentRoundInfo();
    // Kept so that ShowsPresentWord() can tell whether the buttons still belong to the model's
    // current round.
    shownLetters = round.AllLettersInDisplaySequence;
    const std::u32string letters = ToUtf32(shownLetters);
    for (size_t i = 0; i < letterButtons.size() && i < letters.size(); ++i) {
        const char32_t letter = letters[i];
        letterButtons[i]->Setup(int32_t(i), letter);
        // The found letters are checked first. Correct guesses are among the tried letters as
        // well, so the reverse order would mark them as incorrect.
        letterButtons[i]->PlayLetterButtonTransition(
            std::ranges::count(round.FindControl->CorrectlyFoundLetters, letter) ? ButtonTransition::InactiveCorrect
            : round.FindControl->TriedLetters.contains(letter)                   ? ButtonTransition::InactiveIncorrect
                                                                                 : ButtonTransition::Active);
    }
}

bool HintWordsMainPopupView::ShowsPresentWord() const {
    const RoundInfo *const round = hintWordsQuestModel->CurrentRoundInfo();
    // False without a round, or when the round's letters differ from those last put on the
    // buttons.
    return round && round->AllLettersInDisplaySequence == shownLetters;
}

void HintWordsMainPopupView::DisplayFtueRound(Action done) {
    BaseRoundSetup();
    SetupHiveWordLetters(true);
    SetupLetterButtons();
    // Taps are off from the start. The first step of the sequence turns them on again.
    InternalToggleLetterButtons(false, 0);
    StartAnimation(FtueSequence(std::move(done)));
    hintWordsBuzzAnimationView->PlayNewWordFTUE();
    hintWordsBeeView->PlayNewWord();
}

void HintWordsMainPopupView::DisplayNewRound(Action done) {
    BaseRoundSetup();
    SetupHiveWordLetters(true);
    SetupLetterButtons();
    InternalToggleLetterButtons(false, 0);
    // Differs from the first-time version in its sequence, which has no pointing hand, and in the
    // buzz animation.
    StartAnimation(FirstTimeWordSequence(std::move(done)));
    hintWordsBuzzAnimationView->PlayNewWord();
    hintWordsBeeView->PlayNewWord();
}

void HintWordsMainPopupView::DisplayAlreadyPlayedRound(Action done) {
    BaseRoundSetup();
    SetupHiveWordLetters(false);
    SetupLetterButtons();
    // A fade still running would go on changing the alpha that is set below.
    KillTweens(letterButtonsCanvasGroup.Get());
    letterButtonsCanvasGroup->SetBlocksRaycasts(true);
    letterButtonsCanvasGroup->SetAlpha(1);
    // Runs before this method returns, since there is no sequence to wait for. The popup's idle
    // timer therefore starts at once.
    done();
    hintWordsBuzzAnimationView->PlayIdle();
    hintWordsBeeView->PlayIdle();
}

// --- Sequences ---

void HintWordsMainPopupView::StartAnimation(const Routine &routine) {
    // The old routine is cut off without calling its done action, so only the latest sequence
    // reports back.
    currentAnimation.Stop();
    currentAnimation = StartRoutine(routine);
}

Routine HintWordsMainPopupView::FirstTimeWordSequence(Action done) {
    // The buttons come back during this step, so the player can already guess while the reward
    // tooltip is showing. The done action follows only after the tooltip's time.
    co_await ShowWordInitSequenceStep();
    co_await ShowSignToolTipInitSequenceStep(firstTimeRewardToolTipDurationInSeconds);
    done();
}

Routine HintWordsMainPopupView::FtueSequence(Action done) {
    co_await ShowWordInitSequenceStep();
    co_await ShowSignToolTipInitSequenceStep(ftueRewardToolTipDurationInSeconds);
    co_await ShowHand(ftueHandDurationInSeconds);
    done();
}

Routine HintWordsMainPopupView::ShowWordInitSequenceStep() {
    co_await WaitForSeconds(letterInitDelay);
    // The buttons fade in while the letters appear. They take taps only after the 0.4 second fade,
    // not from this call on.
    InternalToggleLetterButtons(true, 0);
    // Goes through all slots, including those switched off for a short word, so the step lasts
    // equally long for any word length.
    for (size_t i = 0; i < letterSlots.size(); ++i) {
        letterSlots[i]->PlayLetterTranstion(SlotTransition::Activate);
        co_await WaitForSeconds(letterInitOffset);
    }
    co_await WaitForSeconds(0.25f);
}

Routine HintWordsMainPopupView::ShowSignToolTipInitSequenceStep(float duration) {
    ShowRewardToolTip(duration);
    // Waits 0.75 seconds longer than the tooltip's own duration, so that it is gone before the
    // next step.
    co_await WaitForSeconds(duration + 0.75f);
}

Routine HintWordsMainPopupView::ShowHand(float duration) {
    hintWordsHandView->Show();
    co_await WaitForSeconds(duration);
    hintWordsHandView->Hide();
}

void HintWordsMainPopupView::PlayWinSequence(Action done) {
    // A quick player can find the word while the tooltip from the presentation is still open.
    rewardToolTip->HideInstant();
    // Also cuts off a presentation that is still running. Its done action would start the idle
    // timer in the middle of the win.
    StartAnimation(ShowWordWinSequence(std::move(done)));
}

Routine HintWordsMainPopupView::ShowWordWinSequence(Action done) {
    hintWordsBuzzAnimationView->PlayClaimReward();
    celebrationVfx->SetActive(true);
    // Blocks taps at once, although the fade takes half a second.
    InternalToggleLetterButtons(false, 0);
    co_await WaitForSeconds(0.5f);
    TweenSequence glow;
    // The glow remains after the sequence, until BaseRoundSetup() makes it transparent for the
    // next word.
    glow.Append(TweenStep::Change(hiveGlow.Get(), "color.a", 1, 0.4f));
    for (size_t i = 0; i < letterSlots.size(); ++i) {
        letterSlots[i]->PlayLetterTranstion(SlotTransition::Win);
        co_await WaitForSeconds(letterInitOffset);
    }
    co_await WaitForSeconds(0.5f);
    done();
}

void HintWordsMainPopupView::InternalToggleLetterButtons(bool enable, float delay) {
    CanvasGroup *const group = letterButtonsCanvasGroup.Get();
    // An earlier fade must end first. Otherwise a fade-in could finish after a call that disables
    // the buttons and let taps through again.
    KillTweens(group);
    if (!enable)
        group->SetBlocksRaycasts(false);
    TweenSequence fade;
    fade.Append(TweenStep::Change(group, "alpha", enable ? 1 : letterButtonsDisabledAlpha, enable ? 0.4f : 0.5f)
                    .SetDelay(delay));
    // Disabling blocks taps immediately, but enabling waits for the end of the fade, so
    // half-visible buttons can't be tapped.
    if (enable)
        fade.OnComplete(Action(this, [group] { group->SetBlocksRaycasts(true); }));
}

// --- Letters ---

void HintWordsMainPopupView::OnLetterButtonClicked(HintWordsLetterButton &button) {
    Transform *const tries = moveCountText->GetTransform();
    KillTweens(tries);
    // A punch killed halfway leaves the text scaled. Without this reset, quick taps would add up
    // to a wrong size.
    tries->SetLocalScale(Vector3::One);
    TweenSequence punch;
    punch.Append(TweenStep::Punch(tries, "scale", Vector3(0.2f, 0.2f, 0), 0.5f, 0, 0));
    // Raised after the counter's punch has been set up, so the counter reacts even if the popup
    // then refuses the tap, for example when no guesses are left.
    LetterClick.Raise(button.Letter(), button.ButtonIndex());
}

void HintWordsMainPopupView::ShowSolveLetter(int32_t buttonIndex, bool wasLastLetter) {
    HintWordsLetterButton &button = *letterButtons.at(size_t(buttonIndex));
    button.PlayLetterButtonTransition(ButtonTransition::GuessCorrect);
    // One guess fills each slot with that letter: an E in BEE selects two slots.
    for (const Ref<HintWordsLetterSlot> &slot : letterSlots)
        if (slot->Letter() == button.Letter())
            slot->PlayLetterTranstion(SlotTransition::Selected);
    if (wasLastLetter) {
        hintWordsBuzzAnimationView->PlayCorrectLastLetter();
        Feel(vibrateVibrationDefinition, lastLetterCorrectSoundDefinition);
    } else {
        // For a correct letter that isn't the last, the feedback uses nopeVibrationDefinition,
        // while a wrong letter uses peekVibrationDefinition.
        hintWordsBuzzAnimationView->PlayCorrectLetter();
        Feel(nopeVibrationDefinition, letterCorrectSoundDefinition);
    }
    // The model has already counted the guess when the popup calls this method, so the number
    // shown is the new one.
    ShowTries();
    bannerText->SetText(hintWordsQuestModel->Localization()->MainPopupGoodJob());
}

void HintWordsMainPopupView::ShowWrongLetterTry(int32_t buttonIndex) {
    letterButtons.at(size_t(buttonIndex))->PlayLetterButtonTransition(ButtonTransition::GuessIncorrect);
    // A wrong guess is used up as well, so the counter is drawn again here too.
    ShowTries();
    bannerText->SetText(hintWordsQuestModel->Localization()->MainPopupOhNo());
    hintWordsBuzzAnimationView->PlayWrongLetter();
    Feel(peekVibrationDefinition, letterIncorrectSoundDefinition);
}

void HintWordsMainPopupView::ShowIdlePlayerHand() {
    hintWordsHandView->Show();
    // Replaces the praise or regret left by the last guess with the request to pick a letter.
    bannerText->SetText(hintWordsQuestModel->Localization()->MainPopupPickALetter());
}

// --- Tooltips ---

void HintWordsMainPopupView::DisplayPlayToGetMoreTriesToolTip() {
    const HintWordsQuestModel &model = *hintWordsQuestModel;
    // Without a bonus a plain text is enough. With one, the player sees the guesses that the bonus
    // brings and how long it lasts.
    if (!model.BonusActivated())
        return ShowSignPostToolTip(model.Localization()->MainPopupSignPostToolTipNoMoreGuesses(highlightColor));
    // Ties the countdown to the tooltip, so the ticks end when it hides.
    bonusTooltip->OnHide.Set(Action(this, &HintWordsMainPopupView::StopBonusTooltipTimer));
    // Called once directly, since the first tick comes later and the timer would show an old value
    // until then.
    BonusTooltipOnSecond();
    SecondTicker::Follow({this, &HintWordsMainPopupView::BonusTooltipOnSecond});
    // If only first-try wins count, the any-attempt view gets false, while the first-attempt view
    // gets true in both cases.
    anyAttemptBonusView->Setup(model.BonusAnyAttemptGuessAmount(), !model.OnlyProgressOnFirstWin());
    firstAttemptBonusView->Setup(model.BonusFirstAttemptGuessAmount(), true);
    bonusTooltip->Show();
}

void HintWordsMainPopupView::DisplayLastChanceToolTip() {
    ShowSignPostToolTip(hintWordsQuestModel->Localization()->MainPopupSignPostToolTipLastChance());
}

void HintWordsMainPopupView::ShowSignPostToolTip(const std::string &title) {
    // The tooltip is shared by the no-guesses and last-chance messages, so place and title are set
    // anew before each showing.
    signPostTooltip->SetTargetRectPosition(signPostTooltipTarget.Get());
    signPostTooltip->SetTitle(title);
    signPostTooltip->Show();
}

void HintWordsMainPopupView::BonusTooltipOnSecond() {
    if (hintWordsQuestModel)
        bonusTooltipTimer->UpdateTimerS(hintWordsQuestModel->BonusTimeLeftSeconds(),
                                        hintWordsQuestModel->BonusDurationSeconds());
}
void HintWordsMainPopupView::StopBonusTooltipTimer() {
    SecondTicker::Leave({this, &HintWordsMainPopupView::BonusTooltipOnSecond});
}

void HintWordsMainPopupView::ShowRewardToolTip(float duration) {
    const RoundInfo *const round = hintWordsQuestModel->CurrentRoundInfo();
    if (!round)
        return;
    rewardToolTip->UpdateViewData(round->Rewards, rewardToolTipTarget.Get(),
                                  RewardHolderView::RewardTextFormat::RewardFormatter, IRewardService::UNSEEDED);
    // A duration of 0 or less shows the tooltip without passing a time limit.
    if (duration > 0)
        rewardToolTip->Show(false, duration);
    else
        rewardToolTip->Show();
}

void HintWordsMainPopupView::OnHiveClick() {
    const RoundInfo *const round = hintWordsQuestModel->CurrentRoundInfo();
    if (!round)
        return;
    const auto config = std::make_shared<RewardTrackerPopupConfig>();
    config->title = hintWordsQuestModel->Localization()->HintWordsTitle();
    config->rewards = hintWordsQuestModel->GetCurrentTaskRewards();
    // The chest sprites come from SetupGiftBoxes(), one per word in word order, so RoundIndex
    // points at the chest of the current word.
    config->giftboxes = giftBoxes;
    config->currentRewardIndex = round->RoundIndex;
    Services::Popup()->DisplayImmediate(config);
}

void HintWordsMainPopupView::Describe(TypeDescription<HintWordsMainPopupView> type) {
    using Self = HintWordsMainPopupView;
    // A new component reference or click handler has to be added here to become part of the
    // described type. State built at run time, such as giftBoxes, shownLetters and
    // currentAnimation, is left out.
    type.Base<Component>()
        .Fields<&Self::hintWordsBuzzAnimationView, &Self::hintWordsHandView, &Self::hintWordsBeeView,
                &Self::firstTimeRewardToolTipDurationInSeconds, &Self::ftueRewardToolTipDurationInSeconds,
                &Self::ftueHandDurationInSeconds, &Self::titleText, &Self::hintText, &Self::wordNumberText,
                &Self::languageText, &Self::moveCountText, &Self::bannerText, &Self::rewardToolTipTarget,
                &Self::rewardToolTip, &Self::signPostTooltipTarget, &Self::signPostTooltip, &Self::hiveGlow,
                &Self::giftbox, &Self::giftBoxTierByWord, &Self::containerProvider, &Self::letterSlots>()
        .Fields<&Self::letterInitDelay, &Self::letterInitOffset, &Self::letterButtonsCanvasGroup,
                &Self::letterButtonsDisabledAlpha, &Self::letterButtons, &Self::letterCorrectSoundDefinition,
                &Self::letterIncorrectSoundDefinition, &Self::lastLetterCorrectSoundDefinition,
                &Self::vibrateVibrationDefinition, &Self::peekVibrationDefinition, &Self::nopeVibrationDefinition,
                &Self::closeButtonObject, &Self::celebrationVfx, &Self::bonusUI, &Self::bonusTooltip,
                &Self::firstAttemptBonusView, &Self::anyAttemptBonusView, &Self::bonusTooltipTimer>()
        .Methods<&Self::OnCloseClick, &Self::OnInfoClick, &Self::OnBonusButtonClick, &Self::OnSignPostClick,
                 &Self::OnGiftBoxClick, &Self::OnHiveClick>();
}
DESCRIBED_TYPE(HintWordsMainPopupView, "Tarrowby.HintWordsMainPopupView")

}
