#pragma once

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// Parts of the word event's popups.
namespace Tarrowby {

class HintWordsQuestModel;

// One letter of the board. Once it has been tried, its animation clips must disable the button, or further taps would
// waste guesses.
class HintWordsLetterButton final : public Component {
public:
    enum class LetterButtonTransition : int32_t {
        Active,
        InactiveCorrect,
        InactiveIncorrect,
        GuessCorrect,
        GuessIncorrect
    };

    Signal<HintWordsLetterButton> Click;

    void Setup(int32_t index, char32_t newLetter);
    void PlayLetterButtonTransition(LetterButtonTransition transition);
    char32_t Letter() const { return letter; }
    int32_t ButtonIndex() const { return buttonIndex; }

    static void Describe(TypeDescription<HintWordsLetterButton> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnClicked() { Click.Raise(); }

    Ref<RectTransform> buttonRectTrans;
    Ref<Button> letterButton;
    Ref<Label> letterText;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> active, inactiveCorrect, inactiveIncorrect, guessCorrect, guessIncorrect;

    int32_t buttonIndex = 0;
    char32_t letter = U'0';
};

// One letter of the hidden word.
class HintWordsLetterSlot final : public Component {
public:
    enum class LetterWordTransition : int32_t { Hidden, Activate, Solved, Unsolved, Selected, Win };

    void Refresh(int32_t index, char32_t newLetter);
    void PlayLetterTranstion(LetterWordTransition transition);
    char32_t Letter() const { return letter; }
    int32_t SlotIndex() const { return slotIndex; }

    static void Describe(TypeDescription<HintWordsLetterSlot> type);

private:
    Ref<Label> letterText;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> hidden, activate, solved, unsolved, selected, win;

    int32_t slotIndex = 0;
    char32_t letter = U'0';
};

// The dog, who fetches the gift box when the hidden word is found.
class HintWordsBuzzAnimationView final : public Component {
public:
    static constexpr NameHash NewWord = "new_word";
    static constexpr NameHash NewWordFTUE = "new_word_ftue";
    static constexpr NameHash LetterFound = "letter_found";
    static constexpr NameHash LastLetterFound = "last_letter_found";
    static constexpr NameHash IncorrectLetterFound = "incorrect_letter_found";
    static constexpr NameHash DogFetch = "dog_fetch";
    static constexpr NameHash Idle = "idle";

    void PlayNewWord() { buzzAnimator->SetTrigger(NewWord); }
    void PlayNewWordFTUE() { buzzAnimator->SetTrigger(NewWordFTUE); }
    void PlayCorrectLetter() { buzzAnimator->SetTrigger(LetterFound); }
    void PlayCorrectLastLetter() { buzzAnimator->SetTrigger(LastLetterFound); }
    void PlayWrongLetter() { buzzAnimator->SetTrigger(IncorrectLetterFound); }
    void PlayClaimReward() { buzzAnimator->SetTrigger(DogFetch); }
    void PlayIdle() { buzzAnimator->SetTrigger(Idle); }

    // For testers: the same animations after two seconds.
    void DebugPlayNewWord() { PlayLater(NewWord); }
    void DebugPlayNewWordFTUE() { PlayLater(NewWordFTUE); }
    void DebugPlayCorrectLetter() { PlayLater(LetterFound); }
    void DebugPlayCorrectLastLetter() { PlayLater(LastLetterFound); }
    void DebugPlayWrongLetter() { PlayLater(IncorrectLetterFound); }
    void DebugPlayClaimReward() { PlayLater(DogFetch); }
    void DebugPlayIdle() { PlayLater(Idle); }

    static void Describe(TypeDescription<HintWordsBuzzAnimationView> type);

private:
    void PlayLater(NameHash trigger);

    Ref<Animator> buzzAnimator;
};

class HintWordsBeeView final : public Component {
public:
    void PlayNewWord();
    void PlayIdle();

    static void Describe(TypeDescription<HintWordsBeeView> type);

private:
    Ref<ClipPlayer> anim;
    Ref<AnimationClip> newWordClip, idleClip;
};

// A hand that points at the letters.
class HintWordsHandView final : public Component {
public:
    void Show();
    void Hide();

    void PointAnimationClip() { anim->CrossFade(pointAnimationClip->Name(), 0.25f); }
    void FadeInAnimationClip();
    void FadeOutAnimationClip() { anim->CrossFade(fadeOutAnimationClip->Name(), 0.25f); }

    static void Describe(TypeDescription<HintWordsHandView> type);

private:
    Ref<ClipPlayer> anim;
    Ref<AnimationClip> pointAnimationClip, fadeInAnimationClip, fadeOutAnimationClip;

    bool isDisplayed = false;
};

// Shows how many guesses a win brings while a bonus runs.
class HintWordsBonusView final : public Component {
public:
    void Setup(int32_t newAmount, bool isEnabled);

    static void Describe(TypeDescription<HintWordsBonusView> type);

private:
    // One of the two is shown: the first if the bonus changes the number of guesses from the usual 1, otherwise the
    // second.
    Ref<SceneObject> changedAmountObjectContainer, unchangedAmountObjectContainer;
    Ref<Label> newAmountText;
};

// Shows the time left for the day's words.
class HintWordsTimeView final : public Component {
public:
    static constexpr std::string_view END_KEY = "Badge_end";

    void Bind(HintWordsQuestModel *questModel);
    void Unbind();

    int64_t TaskTimeLeft() const;
    int64_t TaskTotalTime() const;

    static void Describe(TypeDescription<HintWordsTimeView> type);

private:
    void OnSecond();
    void SetDefaultTimeVisuals() const { SetVisuals(*defaultColor, defaultMaterial); }
    void SetLowTimeVisuals() const { SetVisuals(colorOnLowTime, materialOnLowTime); }
    void SetEndTimeVisuals() const { SetVisuals(colorOnEndTime, materialOnEndTime); }
    void SetVisuals(const Color &color, const Ref<Material> &material) const;

    Ref<Label> textUi;
    Ref<Image> baseBarImage;
    Color colorOnLowTime = Color::White;
    Ref<Material> materialOnLowTime;
    Color colorOnEndTime = Color::White;
    Ref<Material> materialOnEndTime;

    // The original looks of the bar and the label.
    std::optional<Color> defaultColor;
    Ref<Material> defaultMaterial;
    Ref<HintWordsQuestModel> hintWordsQuestModel;
};

}
