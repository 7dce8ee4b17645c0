/*
 * Plays the notices of ranking badges and gets the final ranking once an event is over. A notice
 * starts with BeginNotice, slides out with its text and trigger, and goes back with PlaySlideIn;
 * the animator's clips report the end of each move, which releases the stored callback. For the
 * final ranking, BeginRefresh resets the tooltip state and FetchFinalEvent asks for the event. The
 * answer leads to a redrawn badge, to another try by timer, or to a tooltip.
 */
#include "Game/EventKit/Contests/RankingBadge.h"

#include "Game/EventKit/Contests/FinalUserEvent.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "GemSdk/FinalPlace.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

// --- Notices ---

void BadgeWithRankingNotices::ResetAnimator() const {
    badgeAnimator->Rebind();
    badgeAnimator->Play(DEFAULT_IDLE_STATE);
    // Advancing by 0 lets no time pass; it has the idle state take effect now rather than at the
    // animator's next update.
    badgeAnimator->Advance(0);
}

// Clears triggers left over from an earlier notice, which could otherwise start a move in the
// middle of the next one. Parameters of other types keep their values.
void BadgeWithRankingNotices::ResetTriggers() const {
    for (const AnimatorParameter &parameter : badgeAnimator->Parameters())
        if (parameter.type == AnimatorParameterType::Trigger)
            badgeAnimator->ResetTrigger(parameter.hash);
}

void BadgeWithRankingNotices::Trigger(std::string_view trigger) const { badgeAnimator->SetTrigger(trigger); }

void BadgeWithRankingNotices::FlyIn(int32_t points) {
    // Stored before the trigger, since ScoreDeltaToTween hands out this number once the animation
    // runs.
    scoreDeltaToTween = points;
    Trigger(GAIN_STARS_TRIGGER);
}

void BadgeWithRankingNotices::BeginNotice(Delegate<void(bool isShown)> onComplete) {
    ResetTriggers();
    // Replaces a callback that is still waiting, without calling it.
    onSliderShowComplete = std::move(onComplete);
}

void BadgeWithRankingNotices::SlideOut(std::string_view textKey, const Ref<Material> &material,
                                       std::string_view trigger) const {
    rankChangeLabel->SetText(Services::Translation()->Translate(textKey));
    rankChangeLabel->SetSharedMaterial(material.Get());
    Trigger(trigger);
}

void BadgeWithRankingNotices::PlaySlideIn(Action onComplete) {
    ResetTriggers();
    onSliderHideComplete = std::move(onComplete);
    Trigger(HIDE_SLIDER_TRIGGER);
}

// Empties the member before the call, so the callback can begin the next notice without having its
// new delegate wiped afterwards.
void BadgeWithRankingNotices::OnSliderShowComplete() { std::exchange(onSliderShowComplete, {})(true); }

void BadgeWithRankingNotices::OnSliderHideComplete() {
    // OnSliderShowComplete has already emptied this delegate if the notice came out fully. So
    // false reaches only a notice that went back before that.
    std::exchange(onSliderShowComplete, {})(false);
    std::exchange(onSliderHideComplete, {})();
}

// Drops both callbacks without calling them, so nobody who waits for a notice hears of its end.
void BadgeWithRankingNotices::CleanupSlider() {
    onSliderShowComplete = {};
    onSliderHideComplete = {};
}

std::string BadgeWithRankingNotices::DebugInfoString() const {
    const std::string state(badgeAnimator->CurrentState().name);
    return state.empty() ? "" : "CurrentState is " + state + ".";
}

// --- The event's end ---

void ServerRankingBadge::Deactivate() {
    StandardizedEventBadge::Deactivate();
    RemoveUpdateHandlers();
    RemoveUpdateQuestBadgeTimer();
    RemoveStandardizedEventLayerOnStateChanged();
    RemoveStandardizedEventLayerOnTerminated();
}

// Allows the connection tooltip, and with it MustFetchFinalEvent, once more for this refresh.
void ServerRankingBadge::BeginRefresh() {
    canAnimateInMapProgress = false;
    cachedPlayerFacingState = State();
    simpleTooltip->HideInstant();
    connectionTooltipShown = false;
    canShowConnectionTooltip = true;
}

void ServerRankingBadge::FetchFinalEvent(IGemModel &model) {
    FetchFinalUserEvent(model, Delegate(this, &ServerRankingBadge::OnGetUserEventSuccess),
                        Delegate(this, &ServerRankingBadge::OnGetUserEventFail));
}

void ServerRankingBadge::OnGetUserEventSuccess(IGemModel &model) {
    // The place isn't final yet, so the hook for derived badges isn't called and the timer is
    // started instead.
    if (model.GemUserEvent()->Offline || Kelvane::GemSdk::AwaitsPlace(*model.GemUserEvent())) {
        AddUpdateQuestBadgeTimer();
        return ShowInternetTooltip();
    }
    // Runs before SetupView, so a derived badge can store the ranking that it then draws. Without
    // a layer, the hook has run but nothing is redrawn.
    OnFinalEventFetched(model);
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(&model);
    if (!layer)
        return Warn("OnGetUserEventSuccess standardizedEventLayer failed");
    cachedPlayerFacingState = layer->CurrentState();
    SetupView(false);
}

void ServerRankingBadge::OnGetUserEventFail() {
    Warn("OnGetUserEventFail failed");
    ShowTooltip("all_error_server_tooltip");
}

// Shows nothing while there is a connection: then the servers are only slow.
void ServerRankingBadge::ShowInternetTooltip() {
    // The flag is only set when there is no connection, because the first test ends the condition
    // otherwise.
    if (ServiceRef<IConnectionService>()->Connected() || std::exchange(connectionTooltipShown, true))
        return;
    // Makes MustFetchFinalEvent return false until the next BeginRefresh.
    canShowConnectionTooltip = false;
    ShowTooltip("all_error_internet_tooltip");
}

void ServerRankingBadge::ShowTooltip(std::string_view textKey) const {
    simpleTooltipLabel->SetText(Services::Translation()->Translate(textKey));
    simpleTooltip->Show(true, true, 5);
}

void ServerRankingBadge::ShowBanner(const std::string &text, const Color &color) const {
    view->SetBottomContainerText(text);
    view->SetBottomContainerImageTint(color);
}

void ServerRankingBadge::Warn(std::string_view what) const {
    // Takes the type from the object, so that a derived badge logs under its own name.
    const Type &type = Type::OfObject(*this);
    Services::GetLogger(type).Warn("{0} {1}", type.Name(), what);
}

void ServerRankingBadge::Describe(TypeDescription<ServerRankingBadge> type) {
    using Self = ServerRankingBadge;
    // Abstract, because SetupView is left to derived badges.
    type.Base<StandardizedEventBadge>()
        .Abstract()
        .Fields<&Self::view, &Self::startBottomContainerColor, &Self::progressBottomContainerColor,
                &Self::progressBottomContainerColorOnLowTime, &Self::claimBottomContainerColor,
                &Self::endBottomContainerColor, &Self::simpleTooltip, &Self::simpleTooltipLabel>();
}

}
