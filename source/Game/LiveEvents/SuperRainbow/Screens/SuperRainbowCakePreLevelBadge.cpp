/*
 * Shows the player's wins on the card before a level as a cake animation, a bar and a label.
 * Activation leads to RefreshView, which picks the cake's clip, moves the bar from the wins shown
 * before to the current wins, and then reports to the model. While a timed event runs, a check
 * each second waits for its end, then redraws the badge or asks for a new layout. The delayed
 * animations run as two routines, which are stopped before a restart and on deactivation.
 */
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakePopupConfigs.h"
#include "Game/LiveEvents/SuperRainbow/SuperRainbowCakeQuestModel.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Curve.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

// Shows on the card before a level how many wins the portal still needs, or that it is open. Animates what is new to
// the player, and tells the event that he has seen it. The card may still be hidden while the badge is set up.
class SuperRainbowCakePreLevelBadge final : public Norvex::AbstractModelBindableObject<SuperRainbowCakeQuestModel> {
    using Self = SuperRainbowCakePreLevelBadge;

public:
    static constexpr std::string_view NEW_KEY = "new";

    void Activate() override {
        AbstractModelBindableObject::Activate();
        // Clearing the handlers first keeps a repeated activation from registering the same
        // handler twice.
        handlers.Remove();
        // A finished tutorial can end the "new" state, so the redraw replaces the "new" label with
        // the count of wins.
        handlers.Add<Norvex::TutorialFinished>(this, &Self::RefreshView);
        RefreshView();
    }
    void Deactivate() override {
        // The model hears that the end was shown when the badge goes away, not while it is being
        // drawn.
        if (endBadgeShown && Model)
            Model->OnEndBadgeShown();
        handlers.Remove();
        filling.Stop();
        closing.Stop();
        Norvex::SecondTicker::Leave({this, &Self::CheckForEndedEvent});
        AbstractModelBindableObject::Deactivate();
    }

    void RefreshView() {
        // ShowWins divides by the required wins and clamps to them, so a requirement below 1 must
        // not get that far.
        if (!Model || Model->RequiredWins() < 1)
            return;
        // From here on the model's CurrentState gives PROGRESS instead of START for a running
        // event.
        Model->OnBadgeShown();
        Norvex::SecondTicker::Follow({this, &Self::CheckForEndedEvent}, Model->IsTimed() && Model->TimeLeft() > 0);
        const bool isNew = Model->HasTimeLeft() && Model->CanShowFtueOnPreLevelPopup();
        ShowCake(isNew);
        if (endedText)
            endedText->SetActive(false);
        ShowWins(isNew);
        // Comes last because ShowCake and ShowWins both need the previous wins to find out what
        // has changed.
        Model->OnProgressBarShown();
    }

    void OnBadgeClick() {
        if (!Model)
            return;
        Norvex::AppItemClickedEvent click;
        click.Identifier = "SRC_info_button";
        Services::Event()->Dispatch(click);
        const auto info = std::make_shared<SuperRainbowCakeInfoPopupConfig>();
        // The id ties the popup to this badge's event. Without it, the popup would show the first
        // super rainbow.
        info->ID = Model->Id();
        Services::Popup()->DisplayImmediate(info);
    }

    static void Describe(TypeDescription<SuperRainbowCakePreLevelBadge> type);

private:
    void Play(const Ref<AnimationClip> &clip) const {
        if (cakeAnimation && clip)
            cakeAnimation->Play(clip->Name());
    }

    // The cases are tried in order of precedence: an ended event, a new player, a portal that has
    // just closed, and last the plain closed or open portal.
    void ShowCake(bool isNew) {
        const bool isOpen = Model->IsPortalOpen();
        endBadgeShown = !Model->HasTimeLeft();
        if (endBadgeShown)
            return Play(isOpen ? cakeAnimPortalClose : cakeAnimProgress);
        if (isNew)
            return Play(cakeAnimFTUE);
        // Previous wins at or above the requirement mean that the player last saw a full bar. With
        // 3 required, 3 before and 0 now, the cake first closes and then returns to its progress
        // clip.
        if (Model->CanShowPortalCloseOnBadge() && Model->PreviousWins() >= Model->RequiredWins()) {
            closing.Stop();
            closing = Services::Async()->StartRoutine(PlayPortalCloseAnim());
            Model->OnPortalCloseShown();
        } else if (!isOpen)
            Play(Model->CurrentWins() < 1 ? cakeAnimStart : cakeAnimProgress);
        else if (Model->HasSeenPortalOpen())
            Play(cakeAnimActive);
        else {
            // SetCurrentWins forgets that the opening was seen when the portal closes, so a later
            // opening plays this clip again.
            Play(cakeAnimPortalOpen);
            Model->OnPortalOpenShown();
        }
    }
    // Waits as long as PlayProgressBarFill does, so that the portal closes just as the bar starts
    // to move. A missing clip adds no waiting time.
    Routine PlayPortalCloseAnim() {
        co_await WaitForSeconds(progressBarDelayTime);
        Play(cakeAnimPortalClose);
        co_await WaitForSeconds(cakeAnimPortalClose ? cakeAnimPortalClose->Length() : 0);
        Play(cakeAnimProgress);
    }

    // Shows the wins on the bar. If the event is over, the bar empties.
    void ShowWins(bool isNew) {
        filling.Stop();
        if (progressBarVfx)
            progressBarVfx->Host()->SetActive(false);
        const int32_t required = Model->RequiredWins();
        // Clamping keeps the bar between empty and full: 5 wins of 3 count as 3.
        const int32_t before = std::clamp(Model->PreviousWins(), 0, required);
        const int32_t now = std::clamp(Model->CurrentWins(), 0, required);
        const bool isLive = Model->HasTimeLeft();
        // With 3 required, 1 before and 2 now, the bar starts at 1/3 and then grows to 2/3 with
        // the effect. Going from 2 to 0 shrinks it without the effect. An ended event starts at
        // its current wins and runs down to 0. For a new player the bar stands still at the
        // current wins.
        const bool moves = !isLive || (!isNew && before != now);
        const int32_t shown = isLive ? before : now;
        if (isNew)
            progressBarLabel->SetText(Services::Translation()->Translate(NEW_KEY));
        else
            progressBarLabel->SetText(CountText(shown, required));
        progressBarFill->SetFillAmount(float(moves ? shown : now) / float(required));
        if (moves)
            filling = Services::Async()->StartRoutine(PlayProgressBarFill(
                isLive ? float(now) / float(required) : 0, isLive && before < now, CountText(now, required)));
    }
    // Once the event is over, wins no longer bring anything into the level, and the card says so from the start.
    std::string CountText(int32_t wins, int32_t required) const {
        return Model->HasTimeLeft() ? Format("{0}/{1}", wins, required)
                                    : Services::Translation()->Translate("multiple_events_expired");
    }
    // Starts from the fill that ShowWins has just set. The label changes only after the delay,
    // together with the first movement of the bar.
    Routine PlayProgressBarFill(float to, bool showsEffect, std::string count) {
        const float from = progressBarFill->FillAmount();
        co_await WaitForSeconds(progressBarDelayTime);
        for (float elapsed = 0; elapsed < fillBarTime;) {
            elapsed += FrameTime::Delta();
            // The last frame can take the elapsed time past the fill time, and a curve can
            // overshoot. The clamp keeps the bar between its start and its target.
            const float part = Math::Clamp01(fillTweenCurve.Evaluate(elapsed / fillBarTime));
            progressBarFill->SetFillAmount(from + (to - from) * part);
            progressBarLabel->SetText(count);
            if (progressBarVfx && showsEffect)
                progressBarVfx->Host()->SetActive(true);
            co_await NextFrame();
        }
        // Sets the label even if a fill time of 0 skips the loop.
        progressBarLabel->SetText(count);
        // The model is checked again because it may have gone during the waits.
        if (Model && !Model->HasTimeLeft())
            Play(cakeAnimEnd);
    }

    void CheckForEndedEvent() {
        if (Model && Model->IsTimed() && Model->TimeLeft() >= 1)
            return;
        // Leaves the ticker before acting, so that the end is handled once and not every second.
        Norvex::SecondTicker::Leave({this, &Self::CheckForEndedEvent});
        if (!Model || !Model->IsTimed())
            return;
        Model->TryTrackExpiration();
        if (Model->CanShowPreLevelBadge())
            RefreshView();
        else
            RequestLayoutUpdate();
    }

    Ref<ClipPlayer> cakeAnimation;
    Ref<AnimationClip> cakeAnimFTUE, cakeAnimStart, cakeAnimProgress, cakeAnimPortalOpen, cakeAnimPortalClose,
        cakeAnimActive, cakeAnimEnd;
    Ref<Label> progressBarLabel;
    Ref<Image> progressBarFill;
    Ref<Component> progressBarVfx;
    // In seconds.
    float fillBarTime = 0;
    float progressBarDelayTime = 1;
    AnimationCurve fillTweenCurve;
    Ref<SceneObject> endedText;

    Norvex::BusHandlers handlers;
    Routine filling;
    Routine closing;
    // Whether the player has been shown that the event is over.
    bool endBadgeShown = false;
};

// Lists what is set up from outside. The routines, the handlers and endBadgeShown are running
// state and stay out of it.
void SuperRainbowCakePreLevelBadge::Describe(TypeDescription<SuperRainbowCakePreLevelBadge> type) {
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&Self::cakeAnimation, &Self::cakeAnimFTUE, &Self::cakeAnimStart, &Self::cakeAnimProgress,
                &Self::cakeAnimPortalOpen, &Self::cakeAnimPortalClose, &Self::cakeAnimActive, &Self::cakeAnimEnd,
                &Self::progressBarLabel, &Self::progressBarFill, &Self::progressBarVfx, &Self::fillBarTime,
                &Self::progressBarDelayTime, &Self::fillTweenCurve, &Self::endedText>()
        .Methods<&Self::OnBadgeClick>();
}
DESCRIBED_TYPE(SuperRainbowCakePreLevelBadge, "Tarrowby.SuperRainbowCakePreLevelBadge")

}
