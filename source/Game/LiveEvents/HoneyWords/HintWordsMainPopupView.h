#pragma once

#include "Game/LiveEvents/HoneyWords/HintWordsViewParts.h"
#include "Game/Rewards/RewardContainers.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Norvex {
class SoundDefinition;
class VibrationDefinition;
}

namespace Tarrowby {

class GenericRewardTooltip;
class GenericTooltip;
class SimpleTimer;
class SimpleTooltip;

// The hive with the hidden word, the letters to guess from, the dog with the present, and the bee. It only shows and
// reports taps; HintWordsMainPopup decides.
class HintWordsMainPopupView final : public Component {
public:
    static constexpr Color TransparentColor{1, 1, 1, 0};

    Signal<HintWordsMainPopupView, char32_t, int32_t> LetterClick;
    Signal<HintWordsMainPopupView> CloseClick, InfoClick, BonusButtonClick, SignPostClick;

    void Setup(HintWordsQuestModel &model);
    void Cleanup();
    void SetUpCloseButton(bool isVisible) { closeButtonObject->SetActive(isVisible); }

    // The next three functions show a word, and call back when the player has seen it. He can already tap letters
    // before that.
    void DisplayFtueRound(Action done);
    void DisplayNewRound(Action done);
    void DisplayAlreadyPlayedRound(Action done);
    void PlayWinSequence(Action done);
    // Whether the word on show is still the current one. It isn't if the player's state has been replaced by one with
    // other letters.
    bool ShowsPresentWord() const;

    void ShowSolveLetter(int32_t buttonIndex, bool wasLastLetter);
    void ShowWrongLetterTry(int32_t buttonIndex);
    void ShowIdlePlayerHand();
    void DismissIdlePlayerHand() { hintWordsHandView->Hide(); }
    void DisplayPlayToGetMoreTriesToolTip();
    void DisplayLastChanceToolTip();

    // The chest of the current word, and pictures of all the day's chests.
    RewardContainerProvider::ContainerTier CurrentContainerTier() const { return currentContainerTier; }
    const std::vector<Ref<Sprite>> &GiftBoxes() const { return giftBoxes; }

    // --- Called by the buttons ---

    void OnCloseClick() { CloseClick.Raise(); }
    void OnInfoClick() { InfoClick.Raise(); }
    void OnBonusButtonClick() { BonusButtonClick.Raise(); }
    void OnSignPostClick() { SignPostClick.Raise(); }
    void OnGiftBoxClick() { ShowRewardToolTip(0); }
    // Shows the rewards of all the day's words.
    void OnHiveClick();

    static void Describe(TypeDescription<HintWordsMainPopupView> type);

protected:
    void OnCreated() override;

private:
    using ContainerTier = RewardContainerProvider::ContainerTier;

    void BaseRoundSetup();
    void SetupGiftBoxes();
    static ContainerTier TierOf(int32_t word, int32_t words);
    void SetupHiveWordLetters(bool firstTime);
    void SetupLetterButtons();
    void ShowTries() const;
    void OnLetterButtonClicked(HintWordsLetterButton &button);

    void StartAnimation(const Routine &routine);
    Routine FirstTimeWordSequence(Action done);
    Routine FtueSequence(Action done);
    Routine ShowWordInitSequenceStep();
    Routine ShowSignToolTipInitSequenceStep(float duration);
    Routine ShowHand(float duration);
    Routine ShowWordWinSequence(Action done);
    void InternalToggleLetterButtons(bool enable, float delay);

    void ShowRewardToolTip(float duration);
    void ShowSignPostToolTip(const std::string &title);
    void BonusTooltipOnSecond();
    void StopBonusTooltipTimer();
    void CheckForBonusEnded();

    Ref<HintWordsBuzzAnimationView> hintWordsBuzzAnimationView;
    Ref<HintWordsHandView> hintWordsHandView;
    Ref<HintWordsBeeView> hintWordsBeeView;
    // How long the reward of a new word is shown. For the player's very first word, the "ftue" durations apply: the
    // reward is shown, then a hand points at the letters.
    float firstTimeRewardToolTipDurationInSeconds = 1;
    float ftueRewardToolTipDurationInSeconds = 2;
    float ftueHandDurationInSeconds = 3;
    Ref<Label> titleText, hintText, wordNumberText, languageText, moveCountText, bannerText;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<GenericRewardTooltip> rewardToolTip;
    Ref<RectTransform> signPostTooltipTarget;
    Ref<GenericTooltip> signPostTooltip;
    std::string highlightColor = "DD5BDC";
    Ref<Image> hiveGlow;
    Ref<Image> giftbox;
    // The chest for each word. The last chest is always gold. Ignored if the list has fewer entries than there are
    // words.
    std::vector<ContainerTier> giftBoxTierByWord;
    Ref<RewardContainerProvider> containerProvider;
    std::vector<Ref<HintWordsLetterSlot>> letterSlots;
    // Seconds before a new word's first letter, and between two letters.
    float letterInitDelay = 0.2f;
    float letterInitOffset = 0.06f;
    Ref<CanvasGroup> letterButtonsCanvasGroup;
    float letterButtonsDisabledAlpha = 0.5f;
    std::vector<Ref<HintWordsLetterButton>> letterButtons;
    Ref<Norvex::SoundDefinition> letterCorrectSoundDefinition, letterIncorrectSoundDefinition,
        lastLetterCorrectSoundDefinition;
    Ref<Norvex::VibrationDefinition> vibrateVibrationDefinition, peekVibrationDefinition, nopeVibrationDefinition;
    Ref<SceneObject> closeButtonObject;
    Ref<SceneObject> celebrationVfx;
    // Shown while a bonus runs; the tooltip says what the bonus brings.
    Ref<SceneObject> bonusUI;
    Ref<SimpleTooltip> bonusTooltip;
    Ref<HintWordsBonusView> firstAttemptBonusView, anyAttemptBonusView;
    Ref<SimpleTimer> bonusTooltipTimer;

    Ref<HintWordsQuestModel> hintWordsQuestModel;
    Routine currentAnimation;
    std::string shownLetters;
    ContainerTier currentContainerTier = ContainerTier::Default;
    std::vector<Ref<Sprite>> giftBoxes;
};

}
