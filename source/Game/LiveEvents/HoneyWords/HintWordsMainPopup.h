#pragma once

#include "Game/LiveEvents/HoneyWords/HintWordsPopups.h"
#include "Game/Rewards/RewardContainers.h"

namespace Tarrowby {

class HintWordsMainPopupView;
class SmallGameStandingView;

// Raises a signal once when the player has done nothing for some seconds.
class HintWordsNoInteractionCheck final : public Target {
public:
    Signal<HintWordsNoInteractionCheck> PlayerIsIdle;

    void Setup(int32_t newDelayToTriggerInSeconds) { delayToTriggerInSeconds = newDelayToTriggerInSeconds; }
    void Start();
    // Called when the player has done something.
    void Reset() { InternalReset(); }
    void Stop();

private:
    void OnSecond();
    void InternalReset();

    int32_t delayToTriggerInSeconds = 0;
    bool canTrigger = false;
    int32_t secondsPassed = 0;
};

// The popup in which the words are guessed. Each tap on a letter uses up a guess. A found word pays its rewards, and
// the next word follows.
class HintWordsMainPopup final : public HintWordsPopup<HintWordsMainPopupConfig> {
public:
    static constexpr int32_t IDLE_DELAY_IN_SECONDS = 7;

    void Display() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void BindComponents() override;
    void UnbindComponents() override;
    void Close() override;

    static void Describe(TypeDescription<HintWordsMainPopup> type);

protected:
    void Initialize() override;
    // Closes the popup if it has a close button. A first-time player gets that button only after trying a letter.
    void OnAndroidBackButton() override;

private:
    void SubscribeToView();
    void PresentWord();
    void UpdateCloseButton(bool hasCloseButton);

    void HintWordsMainPopupViewOnLetterClick(char32_t letter, int32_t buttonIndex);
    void HintWordsMainPopupViewOnCloseClick() { Close(); }
    void HintWordsMainPopupViewOnInfoClick();
    void HintWordsMainPopupViewOnBonusButtonClick();
    void OnPlayerIsIdle();
    // Shows how to get guesses, or the end popup if the time is up.
    void TellWhatBringsTries();
    void OnDisplaySequenceAnimationOver() { hintWordsNoInteractionCheck.Start(); }

    // These functions lead from a word's last letter to the next word, or to the end popup.
    void WinSequenceStart();
    void WinSequenceStartShowRewardPopup();
    void WinSequenceOnRewardPopupCompleted();
    void LoadNewWordAfterClaim(bool isLastChance);
    void PlayingLastChance();
    // Whether the time is up, and the player has no last chance to find the word with the guesses that are left.
    bool IsTimeUp() const;
    void InternalDisplayEndPopupAndClose();

    void RefreshStanding() const;

    Ref<HintWordsMainPopupView> hintWordsMainPopupView;
    Ref<HintWordsTimeView> hintWordsTimeView;
    Ref<RewardContainerProvider> containerProvider;
    Ref<SmallGameStandingView> standing;

    HintWordsNoInteractionCheck hintWordsNoInteractionCheck;
    bool canClose = false;
    bool playingLastChance = false;
};

}
