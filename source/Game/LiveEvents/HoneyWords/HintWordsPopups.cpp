/*
 * Fills the word event's popups from the model and turns their buttons into steps of the event.
 * The start popup begins the event and leads to the explanation or to the main popup; the
 * explanation leads on only if its configuration says so. Opening the bonus popup is what
 * activates a bonus, and the end popup records that the end has been shown. Where one popup leads
 * to another, the next is set before the present one closes.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsPopups.h"

#include "Game/Events/BindingEvents.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// --- Start popup ---

void HintWordsStartPopup::Initialize() {
    const HintWordsLocalization &texts = *Words()->Localization();
    titleText->SetText(texts.HintWordsTitle());
    signPostText->SetText(texts.StartPopupSignPostText());
    bodyText->SetText(texts.StartPopupBodyText());
    ctaText->SetText(texts.Continue());
    // The event begins as soon as this popup is set up, not when the player taps the button. The
    // flag below was set to false by the model's Activate.
    Words()->StartEvent();
    Words()->SetCanActivateBonus(true);
}

void HintWordsStartPopup::BindComponents() {
    HintWordsPopup::BindComponents();
    if (Words())
        hintWordsTimeView->Bind(Words());
}
void HintWordsStartPopup::UnbindComponents() {
    // Undoes BindComponents in reverse order. It runs even if there was no event to bind to.
    hintWordsTimeView->Unbind();
    HintWordsPopup::UnbindComponents();
}

void HintWordsStartPopup::OnShowComplete() {
    HintWordsPopup::OnShowComplete();
    // Waits until the popup is fully shown, since each hover takes its target from the bee's
    // position at that moment.
    BeeIdleTween();
}

void HintWordsStartPopup::BeeIdleTween() const {
    const auto hover = [](const Ref<RectTransform> &bee, float way, float duration) {
        // Ends an earlier hover, so that two endless tweens don't move the same bee.
        KillTweens(bee.Get());
        TweenSequence motion;
        motion.Append(TweenStep::Move(bee.Get(), bee->Position() + Vector3(0, way, 0), duration)
                          .SetEase(EaseKind::InOutSine)
                          .SetLoops(-1, true));
    };
    // Opposite directions and different durations keep the bees from moving in step.
    hover(beeRectTransform1, 0.05f, 1);
    hover(beeRectTransform2, -0.075f, 0.85f);
}

void HintWordsStartPopup::OnPlayClicked() {
    if (Words() && Words()->ShouldDisplayFtue()) {
        const auto info = OfThisEvent<HintWordsInfoPopupConfig>();
        // Without this flag the explanation would close and the player would not get to the main
        // popup.
        info->DisplayProgressPopupOnClose = true;
        Services::Popup()->SetNextPopup(info);
    } else {
        Services::Popup()->SetNextPopup(OfThisEvent<HintWordsMainPopupConfig>());
    }
    Close();
}

// --- The explanation ---

bool HintWordsInfoPopup::Setup() {
    // Nothing below may run if the base class refuses, since the texts are read through Words()
    // without a test.
    if (!HintWordsPopup::Setup())
        return false;
    const HintWordsLocalization &texts = *Words()->Localization();
    titleText->SetText(texts.HintWordsTitle());
    step1Text->SetText(texts.InfoPopupStep1());
    step2Text->SetText(texts.InfoPopupStep2());
    step3Text->SetText(texts.InfoPopupStep3());
    bottomStepText->SetText(texts.InfoPopupSolveWords());
    ctaText->SetText(texts.InfoPopupCta());
    if (!Words()->OnlyProgressOnFirstWin())
        flagImage->SetSprite(anyWinSprite.Get());
    return true;
}

void HintWordsInfoPopup::Close() {
    if (Words() && Config().DisplayProgressPopupOnClose)
        Services::Popup()->SetNextPopup(OfThisEvent<HintWordsMainPopupConfig>());
    HintWordsPopup::Close();
}

// --- The bonus ---

bool HintWordsBonusPopup::Setup() {
    // Reset on each setup, so that the play button works again if the popup is used a second time.
    affirmative = false;
    if (!HintWordsPopup::Setup())
        return false;
    HintWordsQuestModel &words = *Words();
    // If the popup is opened again during the same bonus, the bonus is already active and the play
    // button's icon needs no refresh.
    if (!words.BonusActivated()) {
        words.SetBonusActivated(true);
        RefreshModelBindableObjectManagerEvent refresh;
        refresh.Location = BindableObjectLocation::PLAY_BUTTON_ICON;
        Services::Event()->Dispatch(refresh);
    }
    // Later attempts count only if the event isn't limited to first wins. The first attempt counts
    // in either case.
    anyAttemptView->Setup(words.BonusAnyAttemptGuessAmount(), !words.OnlyProgressOnFirstWin());
    firstAttemptView->Setup(words.BonusFirstAttemptGuessAmount(), true);
    // Called once directly, so that the timer is right before the first tick.
    OnSecond();
    SecondTicker::Follow({this, &HintWordsBonusPopup::OnSecond});
    return true;
}

void HintWordsBonusPopup::OnSecond() {
    if (Words())
        timer->UpdateTimerS(Words()->BonusTimeLeftSeconds(), Words()->BonusDurationSeconds());
}

void HintWordsBonusPopup::OnPlayButton() {
    // std::exchange returns the former value, so only the first tap gets through. A second tap
    // while the popup closes would otherwise request the level popup again.
    if (std::exchange(affirmative, true))
        return;
    Affirmative();
    playLevelPopupComponent->RequestPlayLevelPopup();
}

void HintWordsBonusPopup::Close() {
    HintWordsPopup::Close();
    if (Words())
        Words()->ForceStateUpdate();
}

void HintWordsBonusPopup::OnHideComplete() {
    // Left only when the popup is completely hidden, so the timer keeps running while it
    // disappears.
    SecondTicker::Leave({this, &HintWordsBonusPopup::OnSecond});
    HintWordsPopup::OnHideComplete();
}

// --- The end of a day ---

void HintWordsEndPopup::Initialize() {
    // Clears panels that are already there. Counting down keeps the remaining indices valid even
    // if a child leaves the list at once.
    for (int i = panelTarget->ChildCount() - 1; i >= 0; --i)
        Destroy(panelTarget->Child(i)->Host());
    HintWordsQuestModel &words = *Words();
    const HintWordsLocalization &texts = *words.Localization();
    const bool hasAll = words.HasCompletedAllWords();
    descriptionText->SetText(hasAll ? texts.EndPopupCompleteAllWordsDescription()
                                    : texts.EndPopupOutOfTimeDescription());
    // The copy is activated explicitly, so that it shows even if its template is inactive.
    Instantiate((hasAll ? completePanel : endPanel).Get(), panelTarget.Get())->SetActive(true);
    // From now on MustPopOnDeactivate no longer asks for this popup.
    words.DisplayedEndPopup();
    timeText->SetText(texts.Ended());
    ctaText->SetText(texts.Continue());
}

// --- Descriptions ---

void HintWordsStartPopup::Describe(TypeDescription<HintWordsStartPopup> type) {
    using Self = HintWordsStartPopup;
    type.Base<HintWordsPopup>()
        .Fields<&Self::hintWordsTimeView, &Self::titleText, &Self::signPostText, &Self::bodyText, &Self::ctaText,
                &Self::beeRectTransform1, &Self::beeRectTransform2>()
        .Methods<&Self::OnPlayClicked, &Self::OnCloseClock>();
}
void HintWordsInfoPopup::Describe(TypeDescription<HintWordsInfoPopup> type) {
    using Self = HintWordsInfoPopup;
    type.Base<HintWordsPopup>()
        .Fields<&Self::titleText, &Self::step1Text, &Self::step2Text, &Self::step3Text, &Self::bottomStepText,
                &Self::ctaText, &Self::flagImage, &Self::anyWinSprite>();
}
void HintWordsBonusPopup::Describe(TypeDescription<HintWordsBonusPopup> type) {
    using Self = HintWordsBonusPopup;
    // 'affirmative' is left out, because Setup resets it.
    type.Base<HintWordsPopup>()
        .Fields<&Self::anyAttemptView, &Self::firstAttemptView, &Self::playLevelPopupComponent, &Self::timer>()
        .Methods<&Self::OnPlayButton>();
}
void HintWordsEndPopup::Describe(TypeDescription<HintWordsEndPopup> type) {
    using Self = HintWordsEndPopup;
    type.Base<HintWordsPopup>()
        .Fields<&Self::descriptionText, &Self::timeText, &Self::ctaText, &Self::panelTarget, &Self::endPanel,
                &Self::completePanel>()
        .Methods<&Self::ContinueClick, &Self::CloseClick>();
}
DESCRIBED_TYPE(HintWordsStartPopup, "Tarrowby.HintWordsStartPopup")
DESCRIBED_TYPE(HintWordsInfoPopup, "Tarrowby.HintWordsInfoPopup")
DESCRIBED_TYPE(HintWordsBonusPopup, "Tarrowby.HintWordsBonusPopup")
DESCRIBED_TYPE(HintWordsEndPopup, "Tarrowby.HintWordsEndPopup")

}
