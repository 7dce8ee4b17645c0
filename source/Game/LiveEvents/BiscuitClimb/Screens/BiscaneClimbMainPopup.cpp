/*
 * Shows the player's progress along a tier's path and leads him back to the map. Setup compares
 * the last progress with the current one, and from that chooses a visual state for the whole
 * opening. The labels, the token jump and the tap prompt all follow this state. The jump starts
 * once the popup is fully shown. The first use of the X button minimises the popup and pans the
 * map to the goal, while later uses close it directly. Both ways end in Close, which also confirms
 * a loss.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbMainPopup.h"

#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Map/Pan/PanToMapViewComponent.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;
using enum BiscaneClimbVisualState;

// --- Opening ---

bool BiscaneClimbMainPopup::Setup() {
    if (!BiscaneClimbPopup::Setup() || !tier)
        return false;
    // Progress and state are read after this update, so that a change it makes still counts.
    tier->UpdateEventTaskSequencer();
    SetupParts();
    // Both values are copied here, before RefreshLastProgress at the end of Setup. The jump needs
    // the old value as its start.
    const int32_t last = tier->LastProgressInt(), current = tier->CurrentProgressInt();
    biscaneClimbVisualState = ChooseVisualState(last, current);
    titleLabel->SetText(Services::Translation()->Translate(tier->GetTitleKey()));
    if (biscaneClimbVisualState == Failure)
        ShowLoss();
    else
        ShowProgress(current);

    mainBiscaneClimbPlayerToken->InitializeMainPlayerToken();
    if (const Transform *path = TryFindParentPath(tier->WinStreakGoal()))
        playerTokensJumpController->Initialize(*tier, *path, biscaneClimbVisualState, last, current);
    panner->Setup();
    // The tap prompt is hidden again on each opening, because an earlier jump may have left it on.
    tapToContinueButtonObj->SetActive(false);
    tapToContinueTextObj->SetActive(false);
    isMinimizing = false;
    // Records the progress just once it has been handed to the jump. When merely inspecting, there
    // is no new step to record.
    if (biscaneClimbVisualState != Inspect)
        tier->RefreshLastProgress();
    return true;
}

// A difference between last and current means that there is a step to play. In progress, 2 and 3
// give Success, while 3 and 3 give Inspect. The pair -1 and 0 also gives Inspect, since standing
// at the start is no step. A loss gives Failure whatever the numbers are.
BiscaneClimbVisualState BiscaneClimbMainPopup::ChooseVisualState(int32_t last, int32_t current) const {
    const EventTaskState state = tier->CurrentModelTaskState();
    switch (state) {
    case EventTaskState::Lost:
        return Failure;
    case EventTaskState::Won:
        return last == current ? Inspect : Success;
    case EventTaskState::InProgress:
        return last == current || (last == -1 && current == 0) ? Inspect : Success;
    default:
        // An unexpected state is logged and shown as Inspect, which plays no jump and leaves the
        // last progress alone.
        Services::GetLogger<BiscaneClimbMainPopup>().Error("BiscaneClimbMainPopup Setup can't handle state {0}",
                                                           NameOf(state));
        return Inspect;
    }
}

void BiscaneClimbMainPopup::ShowProgress(int32_t current) {
    const auto texts = Services::Translation();
    const bool isChampion = tier->SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    SetTopUI(true);
    // These must be switched on explicitly, because ShowLoss may have hidden them on an earlier
    // opening.
    for (const Ref<SceneObject> &group : {currentWinStreakLevelProgressParentObj, numCompetitorsParentObj})
        group->SetActive(true);
    for (const Ref<SceneObject> &group : {tiersCurrentWinStreakProgressObj, tiersNumCompetitorsObj})
        group->SetActive(!isChampion);
    for (const Ref<SceneObject> &group : {championCurrentWinStreakProgressObj, championNumCompetitorsObj})
        group->SetActive(isChampion);
    // With a goal of 7 and a progress of 5 the label reads 5/7, and the text below names 2 levels
    // left. At 6 it takes the wording for one level. At 7 the first branch is taken, so a
    // remainder of 0 is never shown.
    const int32_t goal = tier->WinStreakGoal();
    currentWinStreakLevelProgressLabel->SetText(Format("{0}/{1}", current, goal));
    numCompetitorsLabel->SetText(
        Format("{0}/{1}", tier->GetNumCompetitorsCompeting(current, true), tier->NumTotalCompetitors()));

    // Also true when the player comes back for a prize that he has not taken yet.
    if (current == goal)
        upperUiLabel->SetText(texts->Translate("bclimb_mepCTAwinAllLevels"));
    else if (biscaneClimbVisualState == Success)
        upperUiLabel->SetText(texts->Translate("bclimb_mepProgPositiveCTA"));
    else
        upperUiLabel->SetText(
            texts->Translate(goal - current == 1 ? "bclimb_mepCTAwin1level" : "bclimb_mepCTAwinlevels",
                             currentWinStreakLeftColor.RgbDigits(), goal - current));
    SecondTicker::Follow({this, &BiscaneClimbMainPopup::HandleOnSecond});
    // Shows the time at once instead of after the first tick.
    HandleOnSecond();
}

void BiscaneClimbMainPopup::ShowLoss() {
    const auto texts = Services::Translation();
    SetTopUI(false);
    currentWinStreakLevelProgressParentObj->SetActive(false);
    numCompetitorsParentObj->SetActive(false);
    // Any reason other than a broken streak is told as running out of time.
    endUpperUiLabel->SetText(
        texts->Translate(tier->LossReason() == "streakBroken" ? "bclimb_mepProgNegCTA" : "all_outOfTime"));
    // This text is fixed. The ticker isn't followed here, since HandleOnSecond would overwrite the
    // same label.
    currentTaskTimeLeftLabel->SetText(texts->Translate("timerDoneES"));
}

// Swaps the two upper labels and fits the panel's height to them: 240 with the progress, 155 for a
// loss.
void BiscaneClimbMainPopup::SetTopUI(bool withInfo) {
    levelsProgressObject->SetActive(withInfo);
    upperUiLabel->Host()->SetActive(withInfo);
    endUpperUiLabel->Host()->SetActive(!withInfo);
    topTextUIComplete->SetSize(RectTransform::Axis::Vertical,
                               withInfo ? tallLevelCounterProgress : shortLevelCounterProgress);
}

const Transform *BiscaneClimbMainPopup::TryFindParentPath(int32_t winStreakGoal) const {
    const Transform *found = nullptr;
    // The loop runs on after a match in order to hide the remaining paths. With children of 5, 7
    // and 7 stones and a goal of 7, the second is shown and the third hidden. If none fits, all
    // are hidden.
    for (const Transform *path : stepsLevelsObj->Children()) {
        const bool fits = !found && path->ChildCount() == winStreakGoal;
        path->Host()->SetActive(fits);
        if (fits)
            found = path;
    }
    return found;
}

// Needs a tier, so callers check for one first.
int64_t BiscaneClimbMainPopup::TaskTimeLeft() const {
    return RemainingInClimb(tier->CurrentTaskStartedVal(), tier->TaskVal());
}
void BiscaneClimbMainPopup::HandleOnSecond() {
    if (tier)
        currentTaskTimeLeftLabel->SetText(TimeLeftInClimb(TaskTimeLeft()));
}

void BiscaneClimbMainPopup::OnShowComplete() {
    BiscaneClimbPopup::OnShowComplete();
    // Inspect has no step to play, so neither the jump nor the tap prompt is needed.
    if (biscaneClimbVisualState == Inspect)
        return;
    // The group is made transparent before the button goes on, and stays so until
    // OnPerformJumpComplete. The button is thus active during the jump, while the prompt isn't
    // visible yet.
    tapToContinueCanvasGroup->SetAlpha(0);
    tapToContinueButtonObj->SetActive(true);
    playerTokensJumpController->PerformJump(Delegate(this, &BiscaneClimbMainPopup::OnPerformJumpComplete));
}

void BiscaneClimbMainPopup::OnPerformJumpComplete() {
    tapToContinueCanvasGroup->SetAlpha(1);
    tapToContinueTextObj->SetActive(true);
}

// --- Closing ---

void BiscaneClimbMainPopup::OnXButton() {
    // Ignores further taps, and Android's back button, while the popup shrinks.
    if (isMinimizing)
        return;
    if (!tier || tier->MapGoalSeen())
        return Close();
    // Close makes this call and the next one again at the end of this path, so both have to bear
    // being repeated.
    SecondTicker::Leave({this, &BiscaneClimbMainPopup::HandleOnSecond});
    playerTokensJumpController->Cleanup();
    // From now on the X button closes the popup at once, without the clip and the pan.
    tier->SetMapGoalSeen();
    isMinimizing = true;
    StartRoutine(Minimize());
}

// Waits for the clip to call OnMinimizeComplete, which clears isMinimizing. If the wait ends with
// the flag still set, the call below finishes the job in the clip's place.
Routine BiscaneClimbMainPopup::Minimize() {
    static constexpr NameHash minimizeHash = "Minimize";
    if (auto *animator = GetComponent<Animator>())
        animator->SetTrigger(minimizeHash);
    const Delegate<bool()> isOver([this] { return !isMinimizing; });
    co_await WaitForContent(isOver, "the clip that minimises the climb's popup");
    OnMinimizeComplete();
}

void BiscaneClimbMainPopup::OnMinimizeComplete() {
    // Both the clip and the Minimize routine call this. The first call clears the flag, and the
    // second finds it cleared and returns.
    if (!std::exchange(isMinimizing, false))
        return;
    // Gives null both for a missing tier and for one that can't be panned to, so TaskTimeLeft
    // below has a tier whenever it is reached.
    auto *goal = dynamic_cast<IMapPanAnimationModel *>(tier.Get());
    if (!climb || !goal || TaskTimeLeft() <= 0)
        return Close();
    // The map also makes this call, but only if it can show the goal itself, not just the goal's island. If nobody made
    // it, the goal's flag would stay hidden.
    tier->SetPlayedMapPanAnimation();
    // The routine goes on even though this handle to it is dropped.
    const Routine panning = panner->Play(*goal, Delegate(this, &BiscaneClimbMainPopup::OnMapPanAnimationComplete));
}

void BiscaneClimbMainPopup::Close() {
    // Must be read before the base call, which starts the hiding. A repeated Close then stops at
    // the check below and doesn't confirm a loss twice.
    const bool isClosing = IsOpen() && !Hiding();
    BiscaneClimbPopup::Close();
    if (!isClosing)
        return;
    playerTokensJumpController->Cleanup();
    SecondTicker::Leave({this, &BiscaneClimbMainPopup::HandleOnSecond});
    if (tier && tier->CurrentModelTaskState() == EventTaskState::Lost)
        tier->ConfirmLoss();
}

void BiscaneClimbMainPopup::OnHideComplete() {
    // The second stage of the controller's cleanup. The first runs in Close, when the popup is
    // still visible.
    playerTokensJumpController->OnHideCompleteCleanup();
    panner->Cleanup();
    // Comes last, since the next popup may open within this call.
    BiscaneClimbPopup::OnHideComplete();
}

// --- Taps ---

void BiscaneClimbMainPopup::OnRewardPileButtonTap() {
    if (!tier)
        return;
    simpleRewardTooltip->Setup(tier->GetCurrentTaskRewards(),
                               RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable,
                               tier->TaskRewardSeed());
    simpleRewardTooltip->Show(true, true, 1.5f);
}

void BiscaneClimbMainPopup::OnMainPlayerTokenTap() {
    if (!tier)
        return;
    const int32_t current = tier->CurrentProgressInt();
    // At progress 0 nobody has advanced yet, so the text differs, though the number is found in
    // the same way.
    mainPlayerTokenTooltipLabel->SetText(
        Services::Translation()->Translate(current == 0 ? "bclimb_tooltipPlayersStart" : "bclimb_tooltipPlayersProg",
                                           tier->GetNumCompetitorsCompeting(current, true)));
    // The mask would cut off whatever part of the tooltip reaches beyond it.
    mainPlayerTokenRectMask->SetEnabled(false);
    mainPlayerTokenSimpleTooltip->SetTargetRectPosition(mainPlayerTokenTooltipTarget.Get());
    mainPlayerTokenSimpleTooltip->GetTransform()->SetPosition(mainPlayerTokenTooltipTarget->Position());
    mainPlayerTokenSimpleTooltip->Show(true, 1);
}
// Must run when the tooltip hides, or the mask stays off after the tap.
void BiscaneClimbMainPopup::OnOnMainPlayerTokenTooltipHide() { mainPlayerTokenRectMask->SetEnabled(true); }

void BiscaneClimbMainPopup::OnInfoButtonTap() {
    if (climb)
        ShowClimbPopup<BiscaneClimbInfoPopupConfig>(*climb);
}

void BiscaneClimbMainPopup::Describe(TypeDescription<BiscaneClimbMainPopup> type) {
    using Self = BiscaneClimbMainPopup;
    // The private handlers are registered by name so that buttons and clips can reach them;
    // OnMinimizeComplete, for one, is called by the minimise clip. The visual state and
    // isMinimizing are left out, since Setup sets them on each opening.
    type.Base<BiscaneClimbPopup>()
        .Fields<&Self::titleLabel, &Self::currentTaskTimeLeftLabel, &Self::currentWinStreakLevelProgressLabel,
                &Self::numCompetitorsLabel, &Self::upperUiLabel, &Self::endUpperUiLabel,
                &Self::mainPlayerTokenTooltipLabel, &Self::currentWinStreakLevelProgressParentObj,
                &Self::tiersCurrentWinStreakProgressObj, &Self::championCurrentWinStreakProgressObj,
                &Self::numCompetitorsParentObj, &Self::tiersNumCompetitorsObj, &Self::championNumCompetitorsObj,
                &Self::levelsProgressObject, &Self::topTextUIComplete, &Self::stepsLevelsObj,
                &Self::currentWinStreakLeftColor, &Self::playerTokensJumpController, &Self::mainBiscaneClimbPlayerToken,
                &Self::simpleRewardTooltip, &Self::mainPlayerTokenSimpleTooltip, &Self::mainPlayerTokenTooltipTarget,
                &Self::mainPlayerTokenRectMask, &Self::panner, &Self::tapToContinueCanvasGroup,
                &Self::tapToContinueButtonObj, &Self::tapToContinueTextObj>()
        .Methods<&Self::Close>()
        .Method<&Self::OnXButton>("OnXButton")
        .Method<&Self::OnMinimizeComplete>("OnMinimizeComplete")
        .Method<&Self::ClaimRewards>("ClaimRewards")
        .Method<&Self::OnRewardPileButtonTap>("OnRewardPileButtonTap")
        .Method<&Self::OnMainPlayerTokenTap>("OnMainPlayerTokenTap")
        .Method<&Self::OnOnMainPlayerTokenTooltipHide>("OnOnMainPlayerTokenTooltipHide")
        .Method<&Self::OnInfoButtonTap>("OnInfoButtonTap");
}
DESCRIBED_TYPE(BiscaneClimbMainPopup, "Tarrowby.BiscaneClimbMainPopup")

}
