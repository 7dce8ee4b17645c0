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

// The hive with the hidden word, the letters to guess from, the dog with the present, and the bee. It shows and tells;
// HintWordsMainPopup decides.
class HintWordsMainPopupView final : public Component {
public:
    static constexpr Color TransparentColor{1, 1, 1, 0};

    Signal<HintWordsMainPopupView, char32_t, int32_t> LetterClick;
    Signal<HintWordsMainPopupView> CloseClick, InfoClick, BonusButtonClick, SignPostClick;

    void Setup(HintWordsQuestModel &model);
    void Cleanup();
    void SetUpCloseButton(bool isVisible) { closeButtonObject->SetActive(isVisible); }

    // One of these shows a word. They call back when the player has seen it; letters can be tapped before.
    void DisplayFtueRound(Action done);
    void DisplayNewRound(Action done);
    void DisplayAlreadyPlayedRound(Action done);
    void PlayWinSequence(Action done);
    // Not once the player's state has been replaced by one with other letters.
    bool ShowsPresentWord() const;

    void ShowSolveLetter(int32_t buttonIndex, bool wasLastLetter);
    void ShowWrongLetterTry(int32_t buttonIndex);
    void ShowIdlePlayerHand();
    void DismissIdlePlayerHand() { hintWordsHandView->Hide(); }
    void DisplayPlayToGetMoreTriesToolTip();
    void DisplayLastChanceToolTip();

    // Of the present word; the chests of all words of the day.
    RewardContainerProvider::ContainerTier CurrentContainerTier() const { return currentContainerTier; }
    const std::vector<Ref<Sprite>> &GiftBoxes() const { return giftBoxes; }

    // --- What can be tapped ---

    void OnCloseClick() { CloseClick.Raise(); }
    void OnInfoClick() { InfoClick.Raise(); }
    void OnBonusButtonClick() { BonusButtonClick.Raise(); }
    void OnSignPostClick() { SignPostClick.Raise(); }
    void OnGiftBoxClick() { ShowRewardToolTip(0); }
    // What all words of the day bring.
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
    // How long the present is shown with a new word, and with the first one of all; and how long the hand points then.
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
    // For each word; the last one is gold. Too few are ignored.
    std::vector<ContainerTier> giftBoxTierByWord;
    Ref<RewardContainerProvider> containerProvider;
    std::vector<Ref<HintWordsLetterSlot>> letterSlots;
    // Before the first letter of a new word, and between two.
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
    // While a bonus runs; its tooltip says what that brings.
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
