/*
 * Turns a presentation state into what the main popup does: a page of the ranking is requested
 * from the rainbow scroll controller, and its future leads either to free browsing or to a crumble
 * followed by the reward overlay. PlayPresentation hides the buttons first, and the path taken
 * gives them back at its own moment. The shared done action, passed along through Browse or Judge,
 * completes the future that the caller holds. A page that fails to load leads through an error
 * popup back to the same action.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPresentationOrchestrator.h"

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemMainPopup.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRainbowScrollController.h"
#include "Game/UI/PopupConfigs.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using PresentationOrchestrator = BattleLeaderboardGemPresentationOrchestrator;

// Whether the popup is still open: the player may have closed it before an answer comes.
static bool IsLookedAt(const AbstractPopup &popup) { return popup.IsOpen() && !popup.Hiding(); }

void PresentationOrchestrator::Initialize(IBattleLeaderboardGemModel &model) const {
    rainbowScrollController->Initialize(model);
    rewardOverlay->Initialize(model);
}

void PresentationOrchestrator::Cleanup() const {
    rainbowScrollController->Cleanup();
    rewardOverlay->Cleanup();
}

BattleLeaderboardGemPresentationContext PresentationOrchestrator::ApplyDebugOverrides(PresentationContext context) {
    const IBattleLeaderboardGemModel *model = context.Model.Get();
    // Unknown serves as "no override" here, so a debug state can replace the real one but cannot
    // force Unknown.
    if (!model || model->DebugPresentationState() == BattleLeaderboardGemPresentationState::Unknown)
        return context;
    context.State = model->DebugPresentationState();
    const auto *record = model->DebugCustomRewardRecord();
    // Replaces the context's own record even when the model has no debug record, so a real reward
    // never mixes with a forced state.
    context.PresentationCustomRewardRecord = record ? std::optional(*record) : std::nullopt;
    context.IsDebugMode = true;
    return context;
}

// Gives the rank threshold of the step evaluated last, or 0 without a model or with a step outside
// the list. With thresholds {50, 20, 5}, step 1 gives 20, while steps -1 and 3 give 0. Debug mode
// takes index 1 whatever the model says.
int32_t PresentationOrchestrator::ThresholdOfLastStep(const PresentationContext &context) {
    if (!context.Model)
        return 0;
    const std::vector<int32_t> thresholds = context.Model->CustomData().EliminationRankThresholds;
    const int32_t step = context.IsDebugMode ? 1 : context.Model->LastEvaluatedEliminationStep();
    return step >= 0 && step < int32_t(thresholds.size()) ? thresholds[step] : 0;
}

Kelvane::CommonSdk::FuturePtr<bool> PresentationOrchestrator::PlayPresentation(PresentationContext context) {
    using enum BattleLeaderboardGemPresentationState;
    using Rainbow = BattleLeaderboardGemRainbowScrollController;
    context = ApplyDebugOverrides(std::move(context));
    // The done action holds the future as well, so it can still be completed by a callback that
    // runs long after this method has returned.
    const auto presented = Kelvane::CommonSdk::CommonInjector::Create()->Executor().Value()->CreateSettableFuture();
    const Action done = [presented] { presented->SetValue(true); };
    mainPopup->ToggleTopAndBottomPageButtons(false);
    mainPopup->ToggleInfoXPlayButtons(false);

    switch (context.State) {
    case Unknown:
        mainPopup->ToggleInfoXPlayButtons(true);
        done();
        break;
    case Locked:
        // Only a player who is really out gets the acknowledgement; Locked without an elimination
        // component, or with the player still in, just shows the top page.
        if (auto *elimination =
                context.Model ? context.Model->GetComponent<IBattleLeaderboardGemElimination>() : nullptr;
            elimination && context.Model->Eliminated())
            elimination->MarkEliminatedAcknowledged();
        Browse(rainbowScrollController->ShowTopPage(), context, done);
        break;
    case Normal:
        Browse(rainbowScrollController->ShowCurrentPage(), context, done);
        break;
    case EliminatedClaimable:
    case EliminatedNoClaimable:
        Judge(rainbowScrollController->ShowPastBottomPage(ThresholdOfLastStep(context)), context,
              &Rainbow::DoCrumbleHalfEliminationZoneAnimation,
              Delegate(this, &PresentationOrchestrator::EliminatedRewardOverlayComplete), done);
        break;
    case SurvivedClaimable:
    case SurvivedNoClaimable:
        Judge(rainbowScrollController->ShowPastBottomPage(ThresholdOfLastStep(context)), context,
              &Rainbow::DoCrumbleHalfEliminationZoneAnimation,
              Delegate(this, &PresentationOrchestrator::SurvivedRewardOverlayComplete), done);
        break;
    case FinalFirstPlaceReward:
    case FinalClaimable:
    case FinalNoClaimable:
        Judge(rainbowScrollController->ShowCurrentPage(), context, &Rainbow::DoCrumbleFullAnimation,
              {this, [this, context] { OnFinalShowOverlayComplete(context); }}, done);
        break;
    default:
        throw OutOfRangeError("There is no presentation state " + ToText(int32_t(context.State)));
    }
    return presented;
}

// Info and play work while the page is loading, but the top and bottom page buttons come back only
// after it has loaded. After a failure they stay hidden, and onDone waits for the error popup.
void PresentationOrchestrator::Browse(const PageLoaded &page, const PresentationContext &context, Action onDone) {
    mainPopup->ToggleInfoXPlayButtons(true);
    page->Then([self = Ref(this), onDone] {
        if (self)
            self->mainPopup->ToggleTopAndBottomPageButtons(true);
        onDone();
    });
    page->Catch({this, [this, context, onDone](const std::exception_ptr &error) {
                     ShowErrorMessagePopup(context, error, onDone);
                 }});
}

void PresentationOrchestrator::Judge(const PageLoaded &page, const PresentationContext &context, Crumble crumble,
                                     Action onOverlayComplete, Action onDone) {
    // Runs as the crumble's completion. It calls onDone as soon as the overlay has been asked to
    // show, while onOverlayComplete is left to the overlay for later.
    const Action showOverlay(this, [this, context, onOverlayComplete, onDone] {
        rewardOverlay->ShowOverlay(context, onOverlayComplete);
        onDone();
    });
    page->Then([self = Ref(this), crumble, showOverlay] {
        // The page can arrive after the popup was closed or began to hide, and then no crumble is
        // started.
        if (self && IsLookedAt(*self->mainPopup))
            (self->rainbowScrollController.Get()->*crumble)(showOverlay);
    });
    // The way on after a failed load: no crumble, since the page has no ranking to drop. The
    // overlay gets an empty completion, so the info and play buttons must be given back here
    // rather than by one of the overlay handlers.
    const Action showOverlayAlone(this, [this, context, onDone] {
        rewardOverlay->ShowOverlay(context, {});
        mainPopup->ToggleInfoXPlayButtons(true);
        onDone();
    });
    page->Catch({this, [this, context, showOverlayAlone](const std::exception_ptr &error) {
                     ShowErrorMessagePopup(context, error, showOverlayAlone);
                 }});
}

// --- When the player has seen the outcome ---

void PresentationOrchestrator::ShowAllButtons() const {
    mainPopup->ToggleTopAndBottomPageButtons(true);
    mainPopup->ToggleInfoXPlayButtons(true);
}
// The page requested here is not waited for; if it fails, the scroll controller has its fallback
// view and no error popup appears.
void PresentationOrchestrator::EliminatedRewardOverlayComplete() {
    ShowAllButtons();
    rainbowScrollController->ShowTopPage();
}
void PresentationOrchestrator::SurvivedRewardOverlayComplete() {
    ShowAllButtons();
    rainbowScrollController->ShowCurrentPage();
}
void PresentationOrchestrator::OnFinalShowOverlayComplete(const PresentationContext &context) const {
    if (!context.Model)
        return mainPopup->ToggleInfoXPlayButtons(true);
    // The reward is handled before the popup closes. Without a model there is nothing to handle,
    // so the popup stays open and gets its info and play buttons back.
    context.Model->HandleRewarded(false);
    mainPopup->Close();
}

// --- Failures ---

void PresentationOrchestrator::ShowErrorMessagePopup(const PresentationContext &context,
                                                     const std::exception_ptr &error, Action onComplete) const {
    // Logged before the check below, so a failure leaves a trace even when the popup is gone and
    // no message is shown.
    LogPresentationWarningMessage(context, MessageOf(error));
    if (!IsLookedAt(*mainPopup))
        return;
    // Time left means the server is at fault; a finished event, or no model at all, is reported as
    // unavailable.
    const bool isRunning = context.Model && context.Model->LeaderboardEventTimeLeft() > 0;
    const auto popup = BasicMessagePopupConfig::Trouble(isRunning ? "all_error_server" : "event_unavailable_body");
    // Closing and confirming carry the same action, so the presentation goes on whichever way the
    // player dismisses the message.
    popup->closeActions = popup->affirmativeActions = {std::move(onComplete)};
    Services::Popup()->DisplayImmediate(popup);
}

void PresentationOrchestrator::LogPresentationWarningMessage(const PresentationContext &context,
                                                             const std::string &message) {
    Services::GetLogger<PresentationOrchestrator>().Warn(
        "BattleLeaderboardGemPresentationOrchestrator PlayPresentation Warning: " + message +
        " with context: " + context.ToString());
}

void PresentationOrchestrator::Describe(TypeDescription<PresentationOrchestrator> type) {
    using Self = PresentationOrchestrator;
    type.Base<Component>().Fields<&Self::mainPopup, &Self::rainbowScrollController, &Self::rewardOverlay>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPresentationOrchestrator, "Tarrowby.BattleLeaderboardGemPresentationOrchestrator")

}
