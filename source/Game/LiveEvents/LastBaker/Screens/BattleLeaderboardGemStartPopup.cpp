/*
 * Fills the popup that invites the player to the event, with one view for each day. Setup checks
 * the model, marks the invitation as seen, and then fills the title bar, the days, the prize panel
 * and the description. The view of the last day gets a tooltip with the prizes as long as the last
 * step hasn't begun, and OnShowComplete opens it once the popup is visible. OnHideComplete ends
 * what the title bar started in Setup.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemStartPopup.h"

#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemUIFlow.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemGrandPrizePanel.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemTitleBar.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using StartPopup = BattleLeaderboardGemStartPopup;
using StepView = BattleLeaderboardGemStepView;

// --- Days ---

void StepView::Initialize(int32_t stepNumber, bool isCurrent, bool isCompleted, bool enableButton,
                          bool newIsCurrentlyLastStep, const IBattleLeaderboardGemModel &model) {
    // Tells whether the event is in its last step, not whether this view is the last one.
    // ShowGenericRewardTooltip reads it later.
    isCurrentlyLastStep = newIsCurrentlyLastStep;
    // Views can be set up again, so the mark of an earlier setup is cleared. Only SetupToolTip
    // sets it.
    tooltipDataSet = false;
    Host()->SetActive(true);
    highlightObj->SetActive(isCurrent);
    nameLabel->Host()->SetActive(!isCompleted);
    numberLabel->Host()->SetActive(!isCompleted);
    checkMarkObj->SetActive(isCompleted);
    button->SetInteractable(enableButton);
    // The special backing goes with the enabled button, so the last day loses it once the last
    // step has begun.
    backingImage->SetSprite((enableButton ? lastDayBacking : defaultDayBacking).Get());
    if (!isCompleted) {
        nameLabel->SetText(Services::Translation()->Translate("day"));
        numberLabel->SetText(ToText(stepNumber + 1));
    }
    genericRewardTooltip->HideInstant();
    // The view itself was activated above, so the last test fails only if one of its parents is
    // inactive.
    if (!isCurrentlyLastStep && enableButton && Host()->IsActiveInHierarchy())
        SetupToolTip(model);
}

// Without final prizes only the title is set and tooltipDataSet stays false, which keeps the
// tooltip closed. Otherwise the first range of ranks supplies the rewards.
void StepView::SetupToolTip(const IBattleLeaderboardGemModel &model) {
    genericRewardTooltip->SetTitle(Services::Translation()->Translate("battleLeaderboard_start_tooltip"));
    const std::vector<RangeReward> prizes = model.CustomData().FinalRankRewards;
    if (prizes.empty())
        return;
    genericRewardTooltip->UpdateViewData(prizes[0].Rewards, rectTransform.Get(),
                                         RewardHolderView::RewardTextFormat::RewardFormatter, -1);
    tooltipDataSet = true;
}

// Tests the state again, since it may be called long after the setup and on a view that never got
// tooltip data.
void StepView::ShowGenericRewardTooltip() const {
    if (!isCurrentlyLastStep && Host()->IsActiveInHierarchy() && tooltipDataSet)
        genericRewardTooltip->Show();
}

// --- The popup ---

bool StartPopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    // A missing model or one of another kind makes the setup fail here, before anything is marked
    // as seen.
    auto *model = dynamic_cast<IBattleLeaderboardGemModel *>(Model());
    if (!model)
        return false;
    model->SetFirstStartPopupSeen(true);
    // The second mark is set only during the last step, so seeing the popup earlier doesn't use up
    // the final invitation.
    if (model->IsLastStep())
        model->SetFinalStartPopupSeen(true);
    titleBar->Initialize(*model);
    ShowSteps(*model);
    grandPrizePanel->Initialize(*model);
    // The days and the prize panel exclude each other. The panel must be initialized first,
    // because its own active flag is read here.
    if (daysPanelObj)
        daysPanelObj->SetActive(!grandPrizePanel->Host()->IsActiveSelf());
    descriptionText->SetText(Services::Translation()->Translate(DescriptionKey(*model)));
    lockObj->SetActive(model->Eliminated());
    return true;
}

void StartPopup::ShowSteps(const IBattleLeaderboardGemModel &model) const {
    for (const Ref<StepView> &view : stepViews)
        view->Host()->SetActive(false);
    const int32_t current = model.CurrentStep(), last = model.LastStep();
    // With last = 4, current = 2 and seven views, days 0 and 1 are checked off, 2 is highlighted,
    // 4 gets the button and two views stay hidden. With three views the loop ends at 2. The size
    // is made signed before the subtraction, so an empty list gives -1 and no pass.
    for (int32_t step = 0; step <= std::min(last, int32_t(stepViews.size()) - 1); ++step)
        stepViews[step]->Initialize(step, step == current, step < current, step == last && !model.IsLastStep(),
                                    model.IsLastStep(), model);
}

// Elimination is tested first, so it wins over the last step. A player who is out without a
// submitted score is told that he missed the step.
std::string_view StartPopup::DescriptionKey(const IBattleLeaderboardGemModel &model) {
    if (model.Eliminated())
        return model.SubmittedScore() ? "battleLeaderboard_start_description_eliminated"
                                      : "battleLeaderboard_start_description_missed";
    return model.IsLastStep() ? "battleLeaderboard_start_tooltip" : "battleLeaderboard_start_description";
}

StepView *StartPopup::GetLastStepView() const {
    // The test comes before the decrement, so three views are visited as 2, 1, 0 without the
    // unsigned index wrapping. View 0 is returned even when inactive; null means that there are no
    // views.
    for (size_t i = stepViews.size(); i-- > 0;)
        if (i == 0 || stepViews[i]->Host()->IsActiveSelf())
            return stepViews[i].Get();
    return nullptr;
}

// The tooltip needs an active view, so it waits until the popup is shown.
void StartPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    if (const StepView *last = GetLastStepView())
        last->ShowGenericRewardTooltip();
}

void StartPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    titleBar->Cleanup();
}

// The main popup is added to the flow before this one closes. Closing happens even without a flow
// or when the config forbids adding.
void StartPopup::OnContinueButtonClicked() {
    auto *flow = Model() ? Model()->GetComponent<BattleLeaderboardGemUIFlow>() : nullptr;
    if (flow && Config().CanAddMainPopupToUiFlow)
        flow->AddMainPopupToUiFlow();
    Close();
}

void StepView::Describe(TypeDescription<StepView> type) {
    // The tooltip method is described with the fields, as no code here binds it to the button.
    type.Base<Component>()
        .Fields<&StepView::nameLabel, &StepView::numberLabel, &StepView::highlightObj, &StepView::checkMarkObj,
                &StepView::backingImage, &StepView::defaultDayBacking, &StepView::lastDayBacking, &StepView::button,
                &StepView::rectTransform, &StepView::genericRewardTooltip>()
        .Methods<&StepView::ShowGenericRewardTooltip>();
}
void StartPopup::Describe(TypeDescription<StartPopup> type) {
    type.Base<BasePopup>()
        .Fields<&StartPopup::titleBar, &StartPopup::stepViews, &StartPopup::grandPrizePanel, &StartPopup::daysPanelObj,
                &StartPopup::descriptionText, &StartPopup::lockObj>()
        .Methods<&StartPopup::OnContinueButtonClicked>();
}
DESCRIBED_TYPE(BattleLeaderboardGemStepView, "Tarrowby.BattleLeaderboardGemStepView")
DESCRIBED_TYPE(BattleLeaderboardGemStartPopup, "Tarrowby.BattleLeaderboardGemStartPopup")

}
