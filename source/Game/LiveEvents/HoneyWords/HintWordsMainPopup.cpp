/*
 * Runs the word popup from opening to closing and stands between the quest model and the view.
 * Opening loads a round and presents it, and each letter tap becomes a guess in the model whose
 * result the view then shows. The last letter of a word starts a chain of callbacks: claim, win
 * animation, reward popup, then the next round or the end popup. Since time passes between these
 * steps, they ask for the model again instead of keeping a pointer. The idle timer runs only
 * between the end of a presentation and the win or the hiding of the popup.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsMainPopup.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/EventKit/Popups/SmallGameStandingView.h"
#include "Game/LiveEvents/HoneyWords/HintWordsMainPopupView.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Idle players ---

void HintWordsNoInteractionCheck::InternalReset() {
    // Clears the count and arms the signal again, so a player who was already prompted once can be
    // prompted again after the next pause.
    secondsPassed = 0;
    canTrigger = true;
}
void HintWordsNoInteractionCheck::Start() {
    InternalReset();
    SecondTicker::Follow({this, &HintWordsNoInteractionCheck::OnSecond});
}
void HintWordsNoInteractionCheck::Stop() {
    SecondTicker::Leave({this, &HintWordsNoInteractionCheck::OnSecond});
    canTrigger = false;
}
void HintWordsNoInteractionCheck::OnSecond() {
    // The count must exceed the delay: with a delay of 7, ticks 1 to 7 pass and tick 8 raises the
    // signal. The exchange comes second, so the flag is cleared only when the delay is over, and
    // later ticks stay silent until a reset.
    if (++secondsPassed > delayToTriggerInSeconds && std::exchange(canTrigger, false))
        PlayerIsIdle.Raise();
}

// --- Opening and closing ---

void HintWordsMainPopup::Initialize() {
    HintWordsQuestModel &words = *Words();
    playingLastChance = false;
    // Loads the next word, since the popup may have been closed right after the last one was found.
    words.LoadNextRound();
    hintWordsMainPopupView->Setup(words);
    hintWordsNoInteractionCheck.Setup(IDLE_DELAY_IN_SECONDS);
    SubscribeToView();
    words.SetCanActivateBonus(true);
    UpdateCloseButton(!words.ShouldDisplayFtue());
}

// The word is presented only now, since its animations need an active popup.
void HintWordsMainPopup::Display() {
    HintWordsPopup::Display();
    // Without a round nothing is presented here, and OnShowComplete() closes the popup.
    if (Words() && Words()->CurrentRoundInfo())
        PresentWord();
}

void HintWordsMainPopup::PresentWord() {
    HintWordsQuestModel &words = *Words();
    // The idle timer starts when the view reports the end of its presentation, so the animation
    // doesn't count as idle time.
    const Action done(this, &HintWordsMainPopup::OnDisplaySequenceAnimationOver);
    if (words.ShouldDisplayFtue()) {
        words.DisplayedFtue();
        hintWordsMainPopupView->DisplayFtueRound(done);
    } else if (words.CurrentRoundInfo()->PendingDisplayNewWordUnlocked) {
        hintWordsMainPopupView->DisplayNewRound(done);
    } else {
        hintWordsMainPopupView->DisplayAlreadyPlayedRound(done);
    }
    // Comes after the branch above, which has to read the round's pending flag before the model
    // hears that the word was displayed.
    words.DisplayedWord();
    RefreshStanding();
}

void HintWordsMainPopup::SubscribeToView() {
    using Self = HintWordsMainPopup;
    HintWordsMainPopupView &view = *hintWordsMainPopupView;
    AddOnce(view.LetterClick, {this, &Self::HintWordsMainPopupViewOnLetterClick});
    AddOnce(view.CloseClick, {this, &Self::HintWordsMainPopupViewOnCloseClick});
    AddOnce(view.InfoClick, {this, &Self::HintWordsMainPopupViewOnInfoClick});
    AddOnce(view.BonusButtonClick, {this, &Self::HintWordsMainPopupViewOnBonusButtonClick});
    // A tap on the sign post gets the same answer as a letter tap without guesses.
    AddOnce(view.SignPostClick, {this, &Self::TellWhatBringsTries});
    AddOnce(hintWordsNoInteractionCheck.PlayerIsIdle, {this, &Self::OnPlayerIsIdle});
}

void HintWordsMainPopup::BindComponents() {
    HintWordsPopup::BindComponents();
    if (Words())
        hintWordsTimeView->Bind(Words());
}
void HintWordsMainPopup::UnbindComponents() {
    hintWordsTimeView->Unbind();
    HintWordsPopup::UnbindComponents();
}

void HintWordsMainPopup::OnShowComplete() {
    HintWordsPopup::OnShowComplete();
    if (!Words() || !Words()->CurrentRoundInfo())
        return Close();
    if (Words()->HasLastChance() && !Words()->ShouldDisplayFtue())
        PlayingLastChance();
}

void HintWordsMainPopup::OnHideComplete() {
    // Stops the ticks first. Cleanup() then ends a running presentation, whose completion would
    // otherwise start the timer again on a hidden popup.
    hintWordsNoInteractionCheck.Stop();
    if (Words())
        Words()->ClosedLastChanceInteraction();
    hintWordsMainPopupView->Cleanup();
    HintWordsPopup::OnHideComplete();
}

void HintWordsMainPopup::Close() {
    // The model brings its state up to date before the popup starts to close.
    if (Words())
        Words()->ForceStateUpdate();
    HintWordsPopup::Close();
}

void HintWordsMainPopup::OnAndroidBackButton() {
    if (canClose)
        HintWordsPopup::OnAndroidBackButton();
}

void HintWordsMainPopup::UpdateCloseButton(bool hasCloseButton) {
    // The flag guards the Android back button and the view shows the close button, so both must
    // change together.
    canClose = hasCloseButton;
    hintWordsMainPopupView->SetUpCloseButton(hasCloseButton);
}

void HintWordsMainPopup::RefreshStanding() const {
    // The standing view is optional.
    if (standing)
        standing->Refresh();
}

// --- Taps ---

void HintWordsMainPopup::HintWordsMainPopupViewOnLetterClick(char32_t letter, int32_t buttonIndex) {
    // The hand goes away on any tap, even one that is then ignored. Taps after the last letter are
    // dropped, so a win can't be started twice for one round.
    HintWordsQuestModel *const words = Words();
    hintWordsMainPopupView->DismissIdlePlayerHand();
    if (!words || !words->CurrentRoundInfo() || words->CurrentRoundInfo()->HasWonRound())
        return;
    // The model may have moved to another word since the buttons were drawn. Such a tap was meant
    // for the old letters, so it presents the new word and costs no guess.
    if (!hintWordsMainPopupView->ShowsPresentWord())
        return PresentWord();
    if (words->TryAmount() < 1)
        return TellWhatBringsTries();
    if (words->TryLetter(letter)) {
        // Read after TryLetter(), because that guess may have completed the word.
        const bool hasWon = words->CurrentRoundInfo()->HasWonRound();
        hintWordsMainPopupView->ShowSolveLetter(buttonIndex, hasWon);
        if (hasWon) {
            if (const ServiceRef<CrossPlayManager> platform; platform)
                platform->HintwordSolveWord();
            // No idle hint may appear during the win sequence. The timer starts again once the
            // next word has been presented.
            hintWordsNoInteractionCheck.Stop();
            WinSequenceStart();
        } else {
            hintWordsNoInteractionCheck.Reset();
        }
    } else {
        hintWordsMainPopupView->ShowWrongLetterTry(buttonIndex);
    }
    UpdateCloseButton(true);
    RefreshStanding();
}

void HintWordsMainPopup::HintWordsMainPopupViewOnInfoClick() {
    hintWordsNoInteractionCheck.Reset();
    Services::Popup()->DisplayImmediate(OfThisEvent<HintWordsInfoPopupConfig>());
}

void HintWordsMainPopup::HintWordsMainPopupViewOnBonusButtonClick() {
    const auto bonus = OfThisEvent<HintWordsBonusPopupConfig>();
    bonus->usePooling = false;
    // Agreeing in the bonus popup closes this popup too, through Close(), so the model's state
    // update isn't skipped.
    bonus->affirmativeActions = {Action(this, &HintWordsMainPopup::Close)};
    Services::Popup()->DisplayImmediate(bonus);
}

void HintWordsMainPopup::OnPlayerIsIdle() {
    if (!Words() || !IsOpen())
        return;
    // A pointing hand would be useless without guesses, so such a player is told how to get more.
    if (Words()->TryAmount() < 1)
        TellWhatBringsTries();
    else
        hintWordsMainPopupView->ShowIdlePlayerHand();
}

void HintWordsMainPopup::TellWhatBringsTries() {
    if (!Words())
        return;
    if (IsTimeUp())
        InternalDisplayEndPopupAndClose();
    else
        hintWordsMainPopupView->DisplayPlayToGetMoreTriesToolTip();
}

// --- A found word ---

void HintWordsMainPopup::WinSequenceStart() {
    // The claim is made before the animation, so it doesn't depend on the callbacks that follow.
    // The next step looks for the rewards under the same source.
    Words()->ClaimCurrentRoundReward();
    Words()->IncrementBuzzCountStat();
    hintWordsMainPopupView->PlayWinSequence(Action(this, &HintWordsMainPopup::WinSequenceStartShowRewardPopup));
}

void HintWordsMainPopup::WinSequenceStartShowRewardPopup() {
    const ServiceRef<IRewardFlowManager> flow;
    // With nothing to show the popup closes. The next round is then loaded by Initialize() when
    // the popup opens again.
    if (!Words() || !flow->HasRewards({Words()->RewardSource()}))
        return Close();
    const auto look = std::make_shared<RewardSetData>();
    look->rewardsScreenTitleTextKey = look->containerScreenTitleTextKey =
        Words()->Localization()->RewardPopupTitleKey();
    // Uses the tier of the word just found, so it must run before DisplayNewRound() works out the
    // tier of the next one.
    containerProvider->SetContainerSprites(*look, hintWordsMainPopupView->CurrentContainerTier());
    flow->ShowPopup(
        {Words()->RewardSource()},
        {.rewardSetData = look, .onComplete = Action(this, &HintWordsMainPopup::WinSequenceOnRewardPopupCompleted)});
}

void HintWordsMainPopup::WinSequenceOnRewardPopupCompleted() {
    HintWordsQuestModel *const words = Words();
    if (!words)
        return Close();
    // Loaded before the checks below, so that they judge the state after the found word.
    words->LoadNextRound();
    // If the time left is 0 but a last chance remains, IsTimeUp() is false, and the next word is
    // loaded with isLastChance set to true.
    if (words->HasCompletedAllWords() || IsTimeUp())
        InternalDisplayEndPopupAndClose();
    else
        LoadNewWordAfterClaim(words->TaskTimeLeftMs() < 1);
}

bool HintWordsMainPopup::IsTimeUp() const {
    const HintWordsQuestModel &words = *Words();
    // A last chance that was already announced still counts while the model allows it: with 0 ms
    // left, HasLastChance() false, playingLastChance true and
    // CanKeepPlayingLastChanceOnMainPopup() true, the time isn't up yet.
    return words.TaskTimeLeftMs() < 1 && !words.HasLastChance() &&
           !(playingLastChance && words.CanKeepPlayingLastChanceOnMainPopup());
}

void HintWordsMainPopup::LoadNewWordAfterClaim(bool isLastChance) {
    hintWordsMainPopupView->DisplayNewRound(Action(this, &HintWordsMainPopup::OnDisplaySequenceAnimationOver));
    Words()->DisplayedWord();
    RefreshStanding();
    if (isLastChance)
        PlayingLastChance();
}

void HintWordsMainPopup::PlayingLastChance() {
    // Stays set across further words until Initialize() clears it, because IsTimeUp() depends on
    // it.
    playingLastChance = true;
    hintWordsMainPopupView->DisplayLastChanceToolTip();
    Words()->DisplayedLastChance();
}

void HintWordsMainPopup::InternalDisplayEndPopupAndClose() {
    // The end popup is lined up before this one closes, so that it can follow directly.
    Services::Popup()->SetNextPopup(OfThisEvent<HintWordsEndPopupConfig>());
    Close();
}

void HintWordsMainPopup::Describe(TypeDescription<HintWordsMainPopup> type) {
    using Self = HintWordsMainPopup;
    // Lists the component references only. Run-time state such as canClose is left out, and
    // Initialize() sets it.
    type.Base<HintWordsPopup>()
        .Fields<&Self::hintWordsMainPopupView, &Self::hintWordsTimeView, &Self::containerProvider, &Self::standing>();
}
DESCRIBED_TYPE(HintWordsMainPopup, "Tarrowby.HintWordsMainPopup")

}
