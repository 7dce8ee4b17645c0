/*
 * Runs the timed visuals of the out-of-moves popup: an optional banner, the three areas of the
 * offer, the close button, the flight of bonus moves and the cutouts in the scrim. Methods set
 * animator triggers or start delayed routines, and the callbacks of effects and routines take the
 * next step. The flags in opening record how far the popup has come, so that a full-screen or
 * bundle effect plays once and the next animation waits for the one before. While such an effect
 * runs, the raycast blocker holds back touches, so a way out without an effect must still reach
 * OnPlusMovesShown.
 */
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/OutOfMoves/DesperateBuyAddXMoves.h"
#include "Game/Player/LevelUtil.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Renderer.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

// The animator's parameters for one area of the offer, and the getter for the delay before it is shown.
struct OfferArea {
    std::string_view show, reset, complete;
    float (IDesperateBuyManager::*delay)() const;
};
// The position of a row is the area's number in RevealArea, OnAreaShown and areaDelayRoutines.
// Reordering the rows changes which area a number means.
constexpr OfferArea OFFER_AREAS[] = {
    {"OOMCenterShow", "OOMCenterReset", "OOMCenterComplete", &IDesperateBuyManager::CenterDBAreaDelay},
    {"OOMTopShow", "OOMTopReset", "OOMTopComplete", &IDesperateBuyManager::TopDBAreaDelay},
    {"OOMBottomShow", "OOMBottomReset", "OOMBottomComplete", &IDesperateBuyManager::BottomDBAreaDelay},
};

// Each of these ends one kind of banner: the first the plain slider, the second the banner with
// goals.
constexpr std::string_view SLIDE_IN_END = "OOMSlideInEnd";
constexpr std::string_view SHOW_GOALS_END = "OOMShowGoalsEnd";

// Rounded down; 0 without a board or without goals.
int32_t PercentOfGoalsLeft() {
    MatchGame::IBoardController *boards = ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    if (!boards)
        return 0;
    MatchGame::Simulator &rules = boards->CurrentBoard()->GetSimulator();
    // Multiplying before dividing keeps the share in whole numbers: 3 of 40 goals left give 300 /
    // 40 = 7, while 3 / 40 would already be 0. The test for a count below 1 also prevents a
    // division by zero.
    return rules.InitialGoalCount() < 1 ? 0
                                        : rules.GetBlockGoalSet()->TotalGoalCount() * 100 / rules.InitialGoalCount();
}

}

// --- Banner before the offer ---

void DesperateBuyPopupV2::StartOOMFlow() {
    // Without the config, or with the banner switched off, the animator goes straight on and no
    // banner routine is started.
    const WendalSmallFeatureConfig *features = Services::Config()->Get<WendalSmallFeatureConfig>();
    if (!features || !features->oomBannerEnable)
        return PopupAnimator().SetTrigger("OOMControl");
    raycastBlocker->SetActive(false);
    const int32_t percent = PercentOfGoalsLeft();
    // Goals are shown only when few are left. With a limit of 20, 5 of 40 goals (12 percent)
    // qualify, but 10 of 40 (25 percent) don't. A result of 0 is ruled out because it can also
    // mean that there is no board. Players known to be under age get the slider.
    const bool showsGoals =
        !IAgeGateService::IsKnownToBeUnderAge() && percent >= 1 && percent <= features->oomGoalRemainBannerPercent;
    if (showsGoals)
        levelGoalsBannerComponent->SetupView(true);
    PopupAnimator().SetTrigger(showsGoals ? "OOMGoals" : "OOMSlider");
    // A routine from an earlier call would otherwise set its end trigger in the middle of the new
    // banner.
    OOMBannerRoutine.Stop();
    OOMBannerRoutine = StartRoutine(showsGoals ? StartOOMBannerRoutine(features->oomBannerGoalDelay, SHOW_GOALS_END)
                                               : StartOOMBannerRoutine(features->oomBannerOnlyDelay, SLIDE_IN_END));
}

// endTrigger is only a view and is read after the wait, so its text must outlive the routine, as
// the constants above do.
Routine DesperateBuyPopupV2::StartOOMBannerRoutine(int32_t milliseconds, std::string_view endTrigger) {
    // The config counts in milliseconds, the wait in seconds: 1500 becomes 1.5. The cast comes
    // before the division so that the fraction isn't lost.
    co_await WaitForSeconds(float(milliseconds) / 1000);
    PopupAnimator().SetTrigger(endTrigger);
}

// Sets the end triggers of both banners, so the caller needn't know which one is playing.
void DesperateBuyPopupV2::SkipOOMBannerFlow() {
    PopupAnimator().SetTrigger(SLIDE_IN_END);
    PopupAnimator().SetTrigger(SHOW_GOALS_END);
}

// Reports one tap per enabling. The component is disabled after the callback, so a listener that
// enables it from within the callback has no lasting effect.
void DesperateBuyPopupV2TapToSkip::OnPointerClick(PointerEvent &) {
    if (!IsEnabled())
        return;
    onTapToSkip.Invoke();
    SetEnabled(false);
}

// --- Showing the offer ---

void DesperateBuyPopupV2::ShowStartAnim() {
    for (size_t i = 0; i < std::size(OFFER_AREAS); ++i) {
        const OfferArea &area = OFFER_AREAS[i];
        // Clears what an earlier showing may have left. A trigger that was set but not used up
        // would show or reset the area at the wrong moment.
        PopupAnimator().SetBool(area.complete, false);
        PopupAnimator().ResetTrigger(area.reset);
        PopupAnimator().ResetTrigger(area.show);
        // The delays run side by side, not one after another: with 0, 0.5 and 1 second the areas
        // appear at just those times. Each routine is kept in the slot of its area until
        // OnAreaShown empties it.
        areaDelayRoutines[i] = StartRoutine(RevealArea(i, (*manager.*area.delay)()));
    }
    purchaseDisclaimer->SetActive(childView->IsShowingBundle());
    BringInCloseButton();
}

Routine DesperateBuyPopupV2::RevealArea(size_t area, float delay) {
    co_await WaitForSeconds(delay);
    PopupAnimator().SetTrigger(OFFER_AREAS[area].show);
}

// at() comes first on purpose: it throws for a number outside the array, before the unchecked
// access to OFFER_AREAS. A negative number becomes a huge one through the cast and is refused as
// well.
void DesperateBuyPopupV2::OnAreaShown(int32_t area) {
    areaDelayRoutines.at(size_t(area)) = {};
    PopupAnimator().SetBool(OFFER_AREAS[area].complete, true);
}

// Resets the areas together when the animator leaves this state. ShowStartAnim clears these
// triggers again before the next showing.
void DesperateBuyPopupV2ShowStateBehavior::OnStateExited(Animator &animator, const AnimatorStateInfo &) {
    for (const OfferArea &area : OFFER_AREAS)
        animator.SetTrigger(area.reset);
}

void DesperateBuyPopupV2::BringInCloseButton() {
    // A tween that is still running would go on changing the scale that is set below.
    closeButtonTween.Kill();
    // The late entrance belongs to the short sequence for bonus moves and can be switched off by
    // itself. In all other cases the button has its full size at once.
    if (!childView->CanShowAddMovesAnim() || !manager->UseShortDBAddSequence() || !manager->UseShortDBDelayXButton())
        return closeButton->SetLocalScale(Vector3::One);
    closeButton->SetLocalScale({0, 0, 1});
    // punchTiming splits tweenDuration between the two steps: with 0.6 and 0.5 seconds, scaling to
    // scaleIntro takes 0.3 seconds and settling at full size 0.2. The delay includes the length of
    // the popup's own clip, so the button comes in after it.
    closeButtonTween.AppendInterval(0.01f)
        .Append(TweenStep::Scale(closeButton.Get(), Vector3::One * scaleIntro, punchTiming * tweenDuration))
        .Insert(1 - punchTiming, TweenStep::Scale(closeButton.Get(), Vector3::One, (1 - punchTiming) * tweenDuration))
        .SetDelay(manager->ShortDBXButtonDelayTime() + popupAnimationClip->Length());
}

void DesperateBuyPopupV2::TriggerBackButton(std::string_view trigger) const {
    if (BackButtonEnabled())
        backButtonAnimator->SetTrigger(trigger);
}

// --- Bonus moves ---

void DesperateBuyPopupV2::TryPlayPlusMovesAnimation() {
    if (opening.seenPlusMovesAnimation)
        return;
    // Bonus moves in the long sequence fill the screen. Without bonus moves, those of a bundle may
    // fly to it instead. In the short sequence neither effect runs, and the next animation has to
    // wait until the moves are counted up, when OnShortDbAnimComplete may start it.
    const bool hasAddition = childView->CanShowAddMovesAnim();
    const bool fillsScreen = hasAddition && !manager->UseShortDBAddSequence();
    const bool fliesToBundle = !hasAddition && childView->Bundle() && manager->MovesInBundleIntegrationActive();
    addXMovesEffect->Host()->SetActive(fillsScreen);
    // Stays false if neither effect runs, so a later call can still get past the check at the top.
    opening.seenPlusMovesAnimation = fillsScreen || fliesToBundle;
    raycastBlocker->SetActive(opening.seenPlusMovesAnimation);
    if (fillsScreen)
        RunDBAdditionsPlusXMovesAnimation();
    else if (fliesToBundle)
        RunBundlePluXMovesAnimation();
    else if (!hasAddition || opening.hasCountedUp)
        TryPlayFtueFreeMovesAnimation();
}

void DesperateBuyPopupV2::RunDBAdditionsPlusXMovesAnimation() {
    // With no piece to fly to, the end is reported at once. Otherwise the blocker that
    // TryPlayPlusMovesAnimation has just switched on would stay.
    const Ref<DesperateBuyUIGamePiece> piece = childView->DBPlusMovesGamePiece();
    if (!piece)
        return OnPlusMovesShown();
    const IDesperateBuyManager::RewardData data = manager->GetRewardData(
        LevelAttemptsHelper::GetCurrentLevelAttemptsForDb(), DesperateBuyBoosterHelper::PlusMovesAmount);
    const Action showTotal(piece.Get(), [piece] { piece->SetQuantityString(piece->RewardModel()->Quantity); });
    const bool isPortrait = UIComponentRegistry::ToSimpleOrientation(Screen::Orientation()) !=
                            UIComponentRegistry::SimpleOrientation::Landscape;
    addXMovesEffect->ShowPlusXMoves(*piece->GetTransform(), data.BonusMovesTotal, isPortrait, showTotal,
                                    Delegate(this, &DesperateBuyPopupV2::OnPlusMovesShown));
}

void DesperateBuyPopupV2::RunBundlePluXMovesAnimation() {
    const IDesperateBuyBundle &bundle = *childView->Bundle();
    // These exits also report the end, for the same reason as above: an unknown product, no target
    // piece, or no moves among the rewards.
    const auto item = FindBundleItem(bundle.ProductId());
    if (!item || !bundle.PlusMovesObject())
        return OnPlusMovesShown();
    const auto moves = std::ranges::find(item->Rewards, DesperateBuyBoosterHelper::PLUS_X_MOVES, &RewardModel::Key);
    if (moves == item->Rewards.end() || moves->Quantity == 0)
        return OnPlusMovesShown();
    bundleTargetRoutine.Stop();
    bundleTargetRoutine = StartRoutine(FlyToBundle(bundle.PlusMovesObject(), moves->Quantity));
}

// Flies the moves to their piece in the bundle, once the bundle has reached its place.
Routine DesperateBuyPopupV2::FlyToBundle(Ref<DesperateBuyUIGamePiece> piece, int32_t moves) {
    co_await WaitForSeconds(bundleAnimTargetDelay);
    // The piece was there when the routine started, but may have gone during the wait.
    if (!piece)
        co_return OnPlusMovesShown();
    addXMovesEffectsBundle->Host()->SetActive(true);
    addXMovesEffectsBundle->ShowPlusXMoves(*piece->GetTransform(), moves, true, {},
                                           Delegate(this, &DesperateBuyPopupV2::OnPlusMovesShown));
}

void DesperateBuyPopupV2::OnPlusMovesShown() {
    // An effect can end after closing has begun. It must not start another animation then.
    if (opening.isClosing)
        return;
    raycastBlocker->SetActive(false);
    TryPlayFtueFreeMovesAnimation();
}

// Called once the bonus moves have been counted up. If the offer is still coming in, as with a long banner, the next
// animation waits for that.
void DesperateBuyPopupV2::OnShortDbAnimComplete() {
    opening.hasCountedUp = true;
    // TryPlayPlusMovesAnimation makes the matching check of hasCountedUp, which covers a count-up
    // that ends before the offer has come in.
    if (opening.hasComeIn)
        TryPlayFtueFreeMovesAnimation();
}

void DesperateBuyPopupV2::BundleAnim() {
    // These are the conditions under which TryPlayPlusMovesAnimation lets moves fly to the bundle.
    // Both clips are queued, so the idle one follows the shift.
    const IDesperateBuyBundle *bundle = childView->Bundle();
    if (!bundle || !bundle->Animation() || childView->CanShowAddMovesAnim() ||
        !manager->MovesInBundleIntegrationActive())
        return;
    bundle->Animation()->PlayQueued("DesperateBuy_Ani_BundleShift");
    bundle->Animation()->PlayQueued("DesperateBuy_Ani_Move_Idle");
}

void DesperateBuyPopupV2::TryPlayFtueFreeMovesAnimation() {
    const AnimatorStateInfo state = PopupAnimator().CurrentState();
    if (FtueFreeMovesAvailable()) {
        // Only these two states take the trigger. In any other state the error is logged and the
        // code falls through to the call at the end.
        if (state.Is("Show Start") || state.Is("Show Start Complete"))
            return PopupAnimator().SetTrigger("FTUE");
        Services::GetLogger<DesperateBuyPopupV2>().Error(
            "DesperateBuyPopupV2 TryPlayFtueFreeMovesAnimation is not in ShowStart state!");
    }
    // Nothing is animated, so no clip will enable touches again.
    childView->OnFtueAnimationComplete();
}

// --- Preview of the board ---

void DesperateBuyPopupV2::TogglePreview() {
    // Has to be read before the trigger is set, because the direction depends on where the popup
    // was.
    const bool wasMinimized = PopupAnimator().CurrentState().Is("Minimize");
    raycastBlocker->SetActive(true);
    PopupAnimator().SetTrigger(wasMinimized ? "Maximize" : "Minimize");
    if (currentPopupState != PopupState::LossAversion)
        return;
    if (wasMinimized)
        childView->ShowLossAversionView();
    else
        childView->HideLossAversionView();
}

void DesperateBuyPopupV2::SetSpotlightStates(bool overlay, bool spotlight) {
    // The old cutout goes first on each call, so repeated calls don't pile up cutouts for the
    // board.
    if (const Ref<Transform> board = std::exchange(spotlightHolder, {}))
        cutoutScrimBinding->RemoveCutout(board.Get());
    spotLightIsShown = spotlight;
    // Reads spotLightIsShown, so the flag must already have its new value.
    RefreshUICutouts();
    // The scrim is told only about changes: two calls in a row with overlay set show it once.
    if (std::exchange(isScrimVisible, overlay) != overlay) {
        if (overlay)
            cutoutScrimBinding->Show(scrimSortingLayerName);
        else
            cutoutScrimBinding->Hide();
    }
    if (!overlay || !spotlight)
        return;
    const UIComponentRegistry &registry = ServiceRef<IUserInterfaceService>()->ComponentRegistry();
    if (const auto board = registry.Get<MatchGame::BoardView>(UIComponentRegistryKey::BoardView)) {
        const std::vector<Renderer *> rim = board->BorderRenderers();
        spotlightHolder = board->GetTransform();
        cutoutScrimBinding->AddCutout(spotlightHolder.Get(), boardSpotlightImage.Get(),
                                      std::vector<Ref<Renderer>>(rim.begin(), rim.end()));
    }
}

void DesperateBuyPopupV2::RefreshUICutouts() {
    // Builds the list anew: earlier cutouts are removed, skipping images that are gone, and the
    // enabled images of the goals display are added. It has to be called again when those images
    // change.
    for (const Ref<Image> &image : std::exchange(cutoutImages, {})) {
        if (image)
            cutoutScrimBinding->RemoveCutout(image.Get());
    }
    if (!spotLightIsShown)
        return;
    const Component *goals =
        ServiceRef<IUserInterfaceService>()->ComponentRegistry().Get(UIComponentRegistryKey::GoalsHud);
    for (Image *image : goals ? goals->GetComponentsInChildren<Image>() : std::vector<Image *>()) {
        if (!image->IsEnabled())
            continue;
        cutoutScrimBinding->AddCutout(image);
        cutoutImages.emplace_back(image);
    }
}

void DesperateBuyPopupV2TapToSkip::Describe(TypeDescription<DesperateBuyPopupV2TapToSkip> type) {
    using Self = DesperateBuyPopupV2TapToSkip;
    type.Base<Component>().Fields<&Self::onTapToSkip>().Methods<&Self::Setup>();
}
void DesperateBuyPopupV2ShowStateBehavior::Describe(TypeDescription<DesperateBuyPopupV2ShowStateBehavior> type) {
    type.Base<AnimatorBehaviour>();
}
// These names are plain text and don't follow when a class is renamed.
DESCRIBED_TYPE(DesperateBuyPopupV2TapToSkip, "Tarrowby.DesperateBuyPopupV2TapToSkip")
DESCRIBED_TYPE(DesperateBuyPopupV2ShowStateBehavior, "Tarrowby.DesperateBuyPopupV2ShowStateBehavior")

}
