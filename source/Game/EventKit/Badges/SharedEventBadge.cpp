/*
 * Shows an event's state through a layout, a banner and, while the event runs, a radial bar.
 * Drawing and animation share shownProgress: Initialize sets it to the current progress,
 * UpdateProgress can only lower it, and PlayMapAnimations raises it to the real value as the bar
 * moves. The banner holds a fixed word in START, CLAIM and END, and the time in PROGRESS and
 * LOCKED. The notices come from one table, which the slider methods search by id.
 */
#include "Game/EventKit/Badges/SharedEventBadge.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// A row's name is the suffix of its slider's id: a badge with the id "race" has the sliders
// "race.started", "race.lastChance" and "race.claim".
const std::array<SharedEventBadge::Notice, 3> SharedEventBadge::notices{{
    {PlayerFacingStates::START, false, ".started", "badge_notice_started", BadgeSliderSkin::PURPLE},
    {PlayerFacingStates::PROGRESS, true, ".lastChance", "badge_notice_last_chance", BadgeSliderSkin::RED},
    {PlayerFacingStates::CLAIM, false, ".claim", "badge_notice_claim", BadgeSliderSkin::GREEN},
}};

std::optional<float> SharedEventBadge::Progress() const {
    // A quest's own progress comes first. Without an event both casts give null, so the result is
    // nullopt.
    if (const auto *quest = dynamic_cast<const IQuestModel *>(Event()))
        return quest->Progress();
    const auto *other = dynamic_cast<const IEventWithProgress *>(Event());
    return other ? std::optional(other->Progress()) : std::nullopt;
}

void SharedEventBadge::Initialize() {
    shownProgress = Progress().value_or(0);
    StandardEventModelBadge::Initialize();
}

void SharedEventBadge::UpdateProgress() {
    if (!Event())
        return;
    const PlayerFacingStates state = State();
    const bool isRunning = state == PlayerFacingStates::PROGRESS;
    view->SetLayout({.HasPip = state == PlayerFacingStates::START || state == PlayerFacingStates::CLAIM,
                     .HasRadialProgressBar = isRunning && Progress()});
    lock->SetActive(state == PlayerFacingStates::LOCKED);
    // Hides new progress until PlayMapAnimations lets it fly in.
    shownProgress = std::min(shownProgress, Progress().value_or(0));
    // With 0.4 shown and a real progress of 0.6, the bar stays at 0.4 and HasGained is true. If
    // the progress falls to 0.1, the bar follows at once.
    view->SetInnerRadialProgressBarProgress(shownProgress);

    const auto say = [this](std::string_view key, const Color &color) {
        ShowBanner(Services::Translation()->Translate(key), color);
    };
    if (state == PlayerFacingStates::START)
        say(START_KEY, startColor);
    else if (state == PlayerFacingStates::CLAIM)
        say(CLAIM_KEY, claimColor);
    else if (state == PlayerFacingStates::END)
        say(END_KEY, endColor);
    else
        UpdateTimer(GetEventTimeLeftToBeDisplayed());
}

void SharedEventBadge::UpdateTimer(int64_t timeLeft) {
    // In the other states the banner holds a word, which a tick of the timer must not replace with
    // the time.
    if (State() == PlayerFacingStates::PROGRESS || State() == PlayerFacingStates::LOCKED)
        ShowBanner(GetTimerText(timeLeft), IsOnLowTime() ? lowTimeColor : progressColor);
}

void SharedEventBadge::ShowBanner(const std::string &text, const Color &color) {
    view->SetBottomContainerText(text);
    view->SetBottomContainerImageTint(color);
}

void SharedEventBadge::PlayMapAnimations() {
    if (!HasGained() || State() != PlayerFacingStates::PROGRESS)
        return;
    // Relies on HasGained: without progress, that compares 0 with shownProgress, which is false as
    // long as shownProgress isn't negative.
    const float progress = *Progress();
    view->AnimateInnerRadialProgressBarProgress(shownProgress, progress, 1);
    shownProgress = progress;
    // Set before the trigger, so that ScoreDeltaToTween already returns the new gain when the
    // animation starts.
    scoreDelta = GainedScore();
    badgeAnimator->SetTrigger("GainStars");
}

void SharedEventBadge::Deactivate() {
    StandardEventModelBadge::Deactivate();
    sliderController->Cleanup();
    RemoveUpdateQuestBadgeTimer();
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
}

// --- Notices ---

std::vector<std::string> SharedEventBadge::SliderIds() const {
    std::vector<std::string> ids;
    for (const Notice &notice : notices)
        ids.push_back(SliderIdOf(notice));
    return ids;
}

const SharedEventBadge::Notice *SharedEventBadge::FindNotice(std::string_view sliderId) const {
    const auto found =
        std::ranges::find_if(notices, [&](const Notice &notice) { return SliderIdOf(notice) == sliderId; });
    return found == notices.end() ? nullptr : &*found;
}

bool SharedEventBadge::IsSliderPlayable(std::string_view sliderId) const {
    const Notice *notice = FindNotice(sliderId);
    return notice && Event() && State() == notice->state && (IsOnLowTime() || !notice->needsLowTime);
}

void SharedEventBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    // An unknown id still slides out, with an empty text and the purple skin, so onComplete is
    // handed on either way. Whether the notice fits the event's state is for IsSliderPlayable to
    // tell; it isn't checked here.
    const Notice *notice = FindNotice(sliderId);
    const std::string text = notice ? Services::Translation()->Translate(notice->textKey) : "";
    sliderController->SlideOut(text, notice ? notice->skin : BadgeSliderSkin::PURPLE, hudArea == HudArea::RIGHT,
                               std::move(onComplete));
}

void SharedEventBadge::Describe(TypeDescription<SharedEventBadge> type) {
    using Self = SharedEventBadge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::sliderController, &Self::badgeAnimator, &Self::tweenController,
                &Self::progressSprite, &Self::lock, &Self::startColor, &Self::progressColor, &Self::lowTimeColor,
                &Self::claimColor, &Self::endColor>();
}
DESCRIBED_TYPE(SharedEventBadge, "Tarrowby.SharedEventBadge")

}
