#pragma once

#include "Game/LiveEvents/HoneyWords/HintWordsPopups.h"
#include "Game/Rewards/RewardContainers.h"

namespace Tarrowby {

class HintWordsMainPopupView;
class SmallGameStandingView;

// Tells once when the player has done nothing for some seconds.
class HintWordsNoInteractionCheck final : public Target {
public:
    Signal<HintWordsNoInteractionCheck> PlayerIsIdle;

    void Setup(int32_t newDelayToTriggerInSeconds) { delayToTriggerInSeconds = newDelayToTriggerInSeconds; }
    void Start();
    // He has done something.
    void Reset() { InternalReset(); }
    void Stop();

private:
    void OnSecond();
    void InternalReset();

    int32_t delayToTriggerInSeconds = 0;
    bool canTrigger = false;
    int32_t secondsPassed = 0;
};

// The game itself: each tap on a letter takes a guess, a found word is paid, and the next one comes.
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
    // Not before the beginner has tried a letter.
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
    // Won levels do, as long as they count for the present word.
    void TellWhatBringsTries();
    void OnDisplaySequenceAnimationOver() { hintWordsNoInteractionCheck.Start(); }

    // From the last letter to the next word, or to the end.
    void WinSequenceStart();
    void WinSequenceStartShowRewardPopup();
    void WinSequenceOnRewardPopupCompleted();
    void LoadNewWordAfterClaim(bool isLastChance);
    void PlayingLastChance();
    // Also when guesses are left over that can't find the word.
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
