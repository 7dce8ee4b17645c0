/*
 * Slides a text or a picture out of a badge and back by setting parameters of an animator. A slide
 * stores its callback first and then sets the triggers; the matching completion method later
 * passes the result on. Describe lists those methods by name, which lets them be called from
 * outside this class. One callback is kept for each direction, so a new slide replaces one that is
 * still waiting.
 */
#include "Game/Map/Badges/StandardBadgeSliderController.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void StandardBadgeSliderController::SlideOut(const std::string &text, int32_t skin, bool slideLeft, OnOut onComplete) {
    if (text.empty())
        return onComplete(false);
    sliderText->SetText(text);
    StartSlideOut(skin, slideLeft, IMAGE_OFF_ANIMATOR_NAME, std::move(onComplete));
    SetBadgeHintSize(text);
}

void StandardBadgeSliderController::SlideOut(Sprite *sprite, int32_t skin, bool slideLeft, OnOut onComplete) {
    if (!sliderImage)
        return onComplete(false);
    sliderImage->SetSprite(sprite);
    StartSlideOut(skin, slideLeft, IMAGE_ON_ANIMATOR_NAME, std::move(onComplete));
}

void StandardBadgeSliderController::StartSlideOut(int32_t skin, bool slideLeft, std::string_view imageTrigger,
                                                  OnOut onComplete) {
    onSlideOutComplete = std::move(onComplete);
    sliderAnimator->SetInteger(SKIN_INDEX_ANIMATOR_NAME, skin);
    sliderAnimator->SetBool(SIDE_ANIMATOR_NAME, slideLeft);
    sliderAnimator->SetTrigger(imageTrigger);
    sliderAnimator->SetTrigger(SHOW_ANIMATOR_NAME);
}

void StandardBadgeSliderController::SetBadgeHintSize(const std::string &text) {
    // Counts UTF-16 units, so a character outside the Basic Multilingual Plane counts as two. A
    // text of exactly the threshold's length is already long.
    sliderAnimator->SetBool(SIZE_ANIMATOR_NAME, Utf16Length(text) >= LONG_TEXT_THRESHOLD);
}

void StandardBadgeSliderController::SlideIn(Action onComplete) {
    onSlideInComplete = std::move(onComplete);
    sliderAnimator->SetTrigger(HIDE_ANIMATOR_NAME);
    sliderAnimator->SetTrigger(IMAGE_OFF_ANIMATOR_NAME);
}

void StandardBadgeSliderController::QuickHide() {
    sliderAnimator->SetTrigger(QUICK_HIDE_ANIMATOR_NAME);
    sliderAnimator->SetTrigger(IMAGE_OFF_ANIMATOR_NAME);
}

// Empties the member before the call, so that a callback that starts the next slide can store a
// new one without losing it.
void StandardBadgeSliderController::OnSlideOutComplete() { std::exchange(onSlideOutComplete, {})(true); }
void StandardBadgeSliderController::OnSlideInComplete() { std::exchange(onSlideInComplete, {})(); }
void StandardBadgeSliderController::OnQuickHideComplete() {
    // A quick hide ends both waits: a pending slide-out is told that its notice wasn't shown, and
    // a pending slide-in that it is done.
    onSlideOutComplete(false);
    onSlideInComplete();
}

void StandardBadgeSliderController::Cleanup() {
    onSlideOutComplete = {};
    onSlideInComplete = {};
}

std::string StandardBadgeSliderController::DebugInfoString() const {
    const std::string state(sliderAnimator ? sliderAnimator->CurrentState().name : "");
    // The state Hide gives "CurrentState is Hide."; a state not listed here, or a missing
    // animator, gives an empty string.
    for (const std::string_view known : {"Show", "Hide", "Hidden"})
        if (state == known)
            return "CurrentState is " + state + ".";
    return "";
}

void StandardBadgeSliderController::Describe(TypeDescription<StandardBadgeSliderController> type) {
    using Self = StandardBadgeSliderController;
    type.Base<Component>()
        .Fields<&Self::sliderAnimator, &Self::sliderText, &Self::sliderImage>()
        .Method<&Self::OnSlideOutComplete>("OnSlideOutComplete")
        .Method<&Self::OnSlideInComplete>("OnSlideInComplete")
        .Method<&Self::OnQuickHideComplete>("OnQuickHideComplete");
}
DESCRIBED_TYPE(StandardBadgeSliderController, "Tarrowby.StandardBadgeSliderController")

}
