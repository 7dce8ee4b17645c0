/*
 * Drives the looks of the word event's popup parts: it sets texts, plays clips and triggers, and
 * keeps a countdown up to date. The letter parts get their index, letter and transition from
 * outside and know no rules of the game; a tap on a board letter goes back out through its Click
 * signal. Only the time view reads the model, from Bind until Unbind. The Describe functions name
 * the object, asset and colour fields of each component, but not its run-time state.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsViewParts.h"

#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

using namespace Norvex;

// Only the shown text is in upper case. The stored letter keeps its case, so Letter() returns just
// what Setup or Refresh was given.
static std::string AsShown(char32_t letter) {
    const char32_t large = ToUpper(letter);
    return ToUtf8(std::u32string_view(&large, 1));
}

// --- The board's letters ---

void HintWordsLetterButton::OnEnabled() { letterButton->Clicked.Add(Action(this, &HintWordsLetterButton::OnClicked)); }
// Removes the handler that OnEnabled added, so that a button enabled again doesn't raise Click
// twice for one tap. The index and letter are lost here, so a reused button needs a new Setup.
void HintWordsLetterButton::OnDisabled() {
    letterButton->Clicked.Remove(Action(this, &HintWordsLetterButton::OnClicked));
    buttonIndex = 0;
    letter = U'0';
}

void HintWordsLetterButton::Setup(int32_t index, char32_t newLetter) {
    buttonIndex = index;
    letter = newLetter;
    letterText->SetText(AsShown(letter));
}

void HintWordsLetterButton::PlayLetterButtonTransition(LetterButtonTransition transition) {
    using enum LetterButtonTransition;
    // The transition isn't remembered for an inactive object; the caller must ask for it again
    // once the object is active.
    if (!Host()->IsActiveInHierarchy())
        return;
    // The last sibling is drawn on top, so the neighbours don't cover the moving button. The old
    // order isn't restored, so buttons must be told apart by ButtonIndex() and not by their place
    // among the siblings.
    if (transition == GuessCorrect || transition == GuessIncorrect)
        buttonRectTrans->SetAsLastSibling();
    if (transition == GuessIncorrect) {
        TweenSequence shake;
        shake.Append(TweenStep::Shake(buttonRectTrans.Get(), "position", Vector3(30, 30, 0), 0.3f));
    }
    // Must keep the order of LetterButtonTransition, whose value is the index: GuessCorrect is 3
    // and picks guessCorrect.
    const Ref<AnimationClip> clips[] = {active, inactiveCorrect, inactiveIncorrect, guessCorrect, guessIncorrect};
    animationComponent->Stop();
    animationComponent->Play(clips[size_t(transition)]->Name());
}

// --- The word's letters ---

void HintWordsLetterSlot::Refresh(int32_t index, char32_t newLetter) {
    slotIndex = index;
    letter = newLetter;
    letterText->SetText(AsShown(letter));
}

void HintWordsLetterSlot::PlayLetterTranstion(LetterWordTransition transition) {
    if (!Host()->IsActiveInHierarchy())
        return;
    // Must keep the order of LetterWordTransition: Win is 5 and picks the last clip. A new
    // transition needs its clip at the same place.
    const Ref<AnimationClip> clips[] = {hidden, activate, solved, unsolved, selected, win};
    animationComponent->Stop();
    animationComponent->Play(clips[size_t(transition)]->Name());
}

// --- Animations ---

void HintWordsBuzzAnimationView::PlayLater(NameHash trigger) {
    // The trigger is copied into the callback, because this call returns long before it is set.
    Services::Async()->AfterDelay(2, Action(this, [this, trigger] { buzzAnimator->SetTrigger(trigger); }));
}

// Idling is queued behind the new-word clip with a blend of 0.15 seconds, so the caller needn't
// follow up with PlayIdle.
void HintWordsBeeView::PlayNewWord() {
    anim->Stop();
    anim->Play(newWordClip->Name());
    anim->CrossFadeQueued(idleClip->Name(), 0.15f);
}
void HintWordsBeeView::PlayIdle() {
    anim->Stop();
    anim->Play(idleClip->Name());
}

void HintWordsHandView::Show() {
    anim->Stop();
    anim->Play(fadeInAnimationClip->Name());
    anim->CrossFadeQueued(pointAnimationClip->Name(), 0.25f);
    isDisplayed = true;
}
// The flag is tested and cleared in one step, so a second Hide, or one without a Show before it,
// doesn't play the fade-out on a hidden hand.
void HintWordsHandView::Hide() {
    if (std::exchange(isDisplayed, false))
        anim->CrossFade(fadeOutAnimationClip->Name(), 0.15f);
}
// Doesn't set isDisplayed, so a later Hide takes no notice of it. Play without a name starts the
// default clip, which is why that is set first.
void HintWordsHandView::FadeInAnimationClip() {
    anim->SetDefaultClip(fadeInAnimationClip.Get());
    anim->Play();
}

// --- The bonus ---

void HintWordsBonusView::Setup(int32_t newAmount, bool isEnabled) {
    // When disabled, the view is hidden and its amounts stay as they were until the next enabled
    // Setup.
    Host()->SetActive(isEnabled);
    if (!isEnabled)
        return;
    changedAmountObjectContainer->SetActive(newAmount != 1);
    unchangedAmountObjectContainer->SetActive(newAmount == 1);
    newAmountText->SetText(ToText(newAmount));
}

// --- Time left ---

void HintWordsTimeView::Bind(HintWordsQuestModel *questModel) {
    // A missing model is logged, but binding goes on: OnSecond then returns early and both time
    // getters give 0.
    hintWordsQuestModel = questModel;
    if (!questModel)
        Services::GetLogger<HintWordsTimeView>().Error(
            "HintWordsTimeView Bind could not get StandardizedEventLayer from quest ");
    // Taken only on the first Bind, before OnSecond can change the looks. On a later Bind the bar
    // may already have its low-time colour, which would then become the default.
    if (!defaultColor) {
        defaultColor = baseBarImage->Color();
        defaultMaterial = textUi->SharedMaterial();
    }
    // Called once by hand, so that the view is right at once and not only from the next tick.
    OnSecond();
    SecondTicker::Follow({this, &HintWordsTimeView::OnSecond});
}

// Ends what Bind began. The saved default looks are kept for the next Bind.
void HintWordsTimeView::Unbind() {
    hintWordsQuestModel = nullptr;
    SecondTicker::Leave({this, &HintWordsTimeView::OnSecond});
}

int64_t HintWordsTimeView::TaskTimeLeft() const {
    return hintWordsQuestModel ? hintWordsQuestModel->TaskTimeLeftMs() : 0;
}
int64_t HintWordsTimeView::TaskTotalTime() const {
    return hintWordsQuestModel ? hintWordsQuestModel->TaskTotalTimeMs() : 0;
}

void HintWordsTimeView::OnSecond() {
    if (!hintWordsQuestModel)
        return;
    // END outranks the time left. The low-time look needs at least 1 ms, so with 0 left and a
    // state other than END the default look is used.
    const int64_t timeLeft = TaskTimeLeft();
    if (hintWordsQuestModel->CurrentState() == PlayerFacingStates::END)
        SetEndTimeVisuals();
    else if (timeLeft >= 1 && BaseStandardizedQuestModel::IsOnLowTime(timeLeft, TaskTotalTime()))
        SetLowTimeVisuals();
    else
        SetDefaultTimeVisuals();
    // The text goes by the time alone, so an END state with time left shows the countdown in the
    // end colours.
    textUi->SetText(TimeFormat::HasEnded(timeLeft) ? EndedText(END_KEY)
                                                   : TimeFormat::MillisecondsToStandardizedHumanReadable(timeLeft));
}

void HintWordsTimeView::SetVisuals(const Color &color, const Ref<Material> &material) const {
    baseBarImage->SetColor(color);
    textUi->SetSharedMaterial(material.Get());
}

// --- Descriptions ---

void HintWordsLetterButton::Describe(TypeDescription<HintWordsLetterButton> type) {
    using Self = HintWordsLetterButton;
    // buttonIndex and letter are left out, as Setup supplies them.
    type.Base<Component>()
        .Fields<&Self::buttonRectTrans, &Self::letterButton, &Self::letterText, &Self::animationComponent,
                &Self::active, &Self::inactiveCorrect, &Self::inactiveIncorrect, &Self::guessCorrect,
                &Self::guessIncorrect>();
}
void HintWordsLetterSlot::Describe(TypeDescription<HintWordsLetterSlot> type) {
    using Self = HintWordsLetterSlot;
    type.Base<Component>()
        .Fields<&Self::letterText, &Self::animationComponent, &Self::hidden, &Self::activate, &Self::solved,
                &Self::unsolved, &Self::selected, &Self::win>();
}
void HintWordsBuzzAnimationView::Describe(TypeDescription<HintWordsBuzzAnimationView> type) {
    type.Base<Component>().Fields<&HintWordsBuzzAnimationView::buzzAnimator>();
}
void HintWordsBeeView::Describe(TypeDescription<HintWordsBeeView> type) {
    type.Base<Component>()
        .Fields<&HintWordsBeeView::anim, &HintWordsBeeView::newWordClip, &HintWordsBeeView::idleClip>();
}
void HintWordsHandView::Describe(TypeDescription<HintWordsHandView> type) {
    using Self = HintWordsHandView;
    type.Base<Component>()
        .Fields<&Self::anim, &Self::pointAnimationClip, &Self::fadeInAnimationClip, &Self::fadeOutAnimationClip>();
}
void HintWordsBonusView::Describe(TypeDescription<HintWordsBonusView> type) {
    using Self = HintWordsBonusView;
    type.Base<Component>()
        .Fields<&Self::changedAmountObjectContainer, &Self::unchangedAmountObjectContainer, &Self::newAmountText>();
}
void HintWordsTimeView::Describe(TypeDescription<HintWordsTimeView> type) {
    using Self = HintWordsTimeView;
    // The default looks and the model are left out, as Bind fills them in.
    type.Base<Component>()
        .Fields<&Self::textUi, &Self::baseBarImage, &Self::colorOnLowTime, &Self::materialOnLowTime,
                &Self::colorOnEndTime, &Self::materialOnEndTime>();
}
DESCRIBED_TYPE(HintWordsLetterButton, "Tarrowby.HintWordsLetterButton")
DESCRIBED_TYPE(HintWordsLetterSlot, "Tarrowby.HintWordsLetterSlot")
DESCRIBED_TYPE(HintWordsBuzzAnimationView, "Tarrowby.HintWordsBuzzAnimationView")
DESCRIBED_TYPE(HintWordsBeeView, "Tarrowby.HintWordsBeeView")
DESCRIBED_TYPE(HintWordsHandView, "Tarrowby.HintWordsHandView")
DESCRIBED_TYPE(HintWordsBonusView, "Tarrowby.HintWordsBonusView")
DESCRIBED_TYPE(HintWordsTimeView, "Tarrowby.HintWordsTimeView")

}
