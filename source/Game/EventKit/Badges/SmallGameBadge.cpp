/*
 * Shows a game's event on the map, with its state, the time left and the play currency as a number
 * on a pip. UpdateProgress draws all of this, both when the game raises UpdateBadge and when the
 * time runs out, but leaves the latest gain out of the number. PlayMapAnimations then lets icons
 * fly in for that gain, while cachedPipCount keeps the number that the pip shows. Between draws,
 * UpdateTimer keeps the banner's time up to date.
 */
#include "Game/EventKit/Badges/SmallGameBadge.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

void SmallGameBadge::Initialize() {
    StandardizedEventBadge::Initialize();
    if (!Game())
        return;
    AddOnce(Game()->UpdateBadge, {this, &SmallGameBadge::UpdateProgress});
}

// --- Drawing ---

void SmallGameBadge::UpdateProgress() {
    // Comes first because landing icons raise cachedPipCount, which ShowCount is about to set
    // anew.
    progressTweenController->ResetTween();
    ShowExtras();
    const PlayerFacingStates state = State();
    const bool hasCurrency = Game() && Game()->PlayCurrency() > 0;
    view->SetLayout({.HasPip = state == START,
                     .HasRewardPip = state == CLAIM || (hasCurrency && (state == PROGRESS || state == END))});
    view->SetRewardPipSprite((state == CLAIM ? rewardPipSpriteClaim : rewardPipSpriteDefault).Get());

    const auto say = [this](std::string_view key, const Color &color) {
        view->SetBottomContainerText(Norvex::Services::Translation()->Translate(key));
        view->SetBottomContainerImageTint(color);
    };
    if (state == CLAIM) {
        say(CLAIM_KEY, claimBottomContainerColor);
        view->SetRewardPipCount(ClaimCount());
    } else if (state == END || state == LOCKED) {
        say(EndKey(), defaultBottomContainerColor);
        ShowCount();
    } else {
        view->SetBottomContainerImageTint(lowTime ? lowTimeBottomContainerColor : defaultBottomContainerColor);
        AddUpdateQuestBadgeTimer();
        ShowTime();
        if (state == PROGRESS)
            ShowCount();
    }
    PlayIdleClip(false);
}

// Shows the count without the new gains, which are still to fly in.
void SmallGameBadge::ShowCount() {
    // With a currency of 12 and a last progress of 3, the pip shows 9, and three landings bring it
    // to 12. The argument is false here and in GetAnimationTimeInternal; PlayMapAnimations passes
    // true.
    cachedPipCount = Game() ? Game()->PlayCurrency() - Game()->GetLastProgress(false) : 0;
    view->SetRewardPipCount(cachedPipCount);
}

void SmallGameBadge::ShowTime() const {
    const int64_t timeLeft = Game() ? GetEventTimeLeftToBeDisplayed() : 0;
    view->SetBottomContainerText(Game() ? GetTimerText(timeLeft) : "");
}

void SmallGameBadge::UpdateTimer(int64_t timeLeft) {
    if (timeLeft < 1) {
        // The game is told first, so that the redraw goes by the state it has after that. The
        // timer is removed last, because UpdateProgress adds it again in START and PROGRESS.
        if (Game())
            Game()->OnTimerComplete();
        UpdateProgress();
        return RemoveUpdateQuestBadgeTimer();
    }
    if (State() != START && State() != PROGRESS)
        return;
    // Changes the colour once, when time becomes short. Later draws read lowTime to keep it.
    if (!lowTime && IsOnLowTime()) {
        lowTime = true;
        view->SetBottomContainerImageTint(lowTimeBottomContainerColor);
    }
    ShowTime();
}

const Ref<AnimationClip> &SmallGameBadge::IdleClip() const {
    return State() == CLAIM ? claimAnimationClip : idleAnimationClip;
}

void SmallGameBadge::PlayIdleClip(bool isQueued) const {
    const Ref<AnimationClip> &clip = IdleClip();
    if (!clip)
        return;
    if (isQueued)
        badgeAnimation->PlayQueued(clip->Name());
    else
        badgeAnimation->Play(clip->Name());
}

StandardBadgeSliderController::OnOut SmallGameBadge::SlidesInLater() {
    return {this, [this](bool isShown) {
                // The way back in is started only if the slider was really shown.
                if (isShown)
                    slideIn = StartRoutine(SlideInLater());
            }};
}

Routine SmallGameBadge::SlideInLater() {
    co_await WaitForSeconds(2);
    sliderController->SlideIn({});
}

// --- Map animations ---

float SmallGameBadge::GetAnimationTimeInternal() const {
    return Game() && Game()->GetLastProgress(false) >= 1 ? 1.7f : 0;
}

void SmallGameBadge::PlayMapAnimations() {
    const int32_t gain = Game() ? Game()->GetLastProgress(true) : 0;
    if (gain < 1)
        return;
    const auto land = [this] {
        view->SetRewardPipCount(++cachedPipCount);
        OnIconLanded();
    };
    const auto end = [this] {
        // This runs after the flight, so the game is looked up again. Taking the number from the
        // currency makes up for any change while the icons were in the air.
        if (Game())
            view->SetRewardPipCount(cachedPipCount = Game()->PlayCurrency());
        OnAllLanded();
    };
    progressTweenController->TweenFlyOffs(gain, {this, land}, {this, end}, progressTweenIcon.Get());
}

void SmallGameBadge::Describe(TypeDescription<SmallGameBadge> type) {
    using Self = SmallGameBadge;
    type.Base<StandardizedEventBadge>()
        .Abstract()
        .Fields<&Self::view, &Self::progressTweenController, &Self::sliderController, &Self::progressTweenIcon,
                &Self::defaultBottomContainerColor, &Self::lowTimeBottomContainerColor,
                &Self::claimBottomContainerColor, &Self::rewardPipSpriteDefault, &Self::rewardPipSpriteClaim,
                &Self::badgeAnimation, &Self::idleAnimationClip, &Self::claimAnimationClip>();
}
void SmallGameBadgeWithNotices::Describe(TypeDescription<SmallGameBadgeWithNotices> type) {
    type.Base<SmallGameBadge>().Abstract();
}

}
