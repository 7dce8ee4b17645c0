/*
 * Fills a pooled list row from one daily task and carries a claim from the click to the final
 * check mark. SetupWithData stores the item, then the Setup methods and ShowState derive the view
 * from Row(). A click asks the model to pay. On success the reward is shown by the row's own
 * animation, by a popup that is already open or by a new popup, and these paths meet in
 * OnRewardFlowComplete, which reads the task's state again. Rows are reused, so late callbacks
 * must check Data() before they touch the view.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialTaskItemScrollObject.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Tables/PayoutTables.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using TaskState = DailySpecialTask::TaskState;

DailySpecialTaskItemScrollObjectData::DailySpecialTaskItemScrollObjectData(DailySpecialTaskPtr task,
                                                                           DailySpecialGemModel *model,
                                                                           GenericRewardTooltip *tooltip)
    : ScrollObjectData(ScrollObjectTypeEnum::DailySpecialsTaskRow), Task(std::move(task)), Model(model),
      RewardTooltip(tooltip) {}

// The static cast holds because SetupWithData turns away other item types before the base class
// gets the item. Data() must not be null here, so a caller that may run on an empty row has to
// check it first.
const DailySpecialTaskItemScrollObjectData &DailySpecialTaskItemScrollObject::Row() const {
    return static_cast<const DailySpecialTaskItemScrollObjectData &>(*Data());
}

void DailySpecialTaskItemScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    if (!dynamic_cast<const DailySpecialTaskItemScrollObjectData *>(item.get()))
        return;
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    SetAwaitingClaim(false);
    SetupRewards();
    SetupProgress();
    // Has to follow SetupRewards, because it hides the rewards again if the task is already
    // claimed.
    ShowState();
    SetupIcon();
    if (rewardHolderViewAbTester)
        rewardHolderViewAbTester->DisableVFX();
}

void DailySpecialTaskItemScrollObject::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // Drops a pending wait for a popup. Otherwise the popup's closing would run
    // OnRewardFlowComplete on a row that may show another task by then.
    handlers.Remove();
    if (Data())
        ShowState();
    TurnOffRewards();
    if (rewardHolderViewAbTester)
        rewardHolderViewAbTester->DisableVFX();
}

// --- Parts of the row ---

static bool IsBundle(const RewardModel &reward) {
    // A key without a strategy counts as a plain reward, since a dynamic_cast of null gives null.
    const IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    return dynamic_cast<const ListPayoutTable *>(strategy) || dynamic_cast<const WeightedPayoutTable *>(strategy);
}

void DailySpecialTaskItemScrollObject::SetupRewards() {
    TurnOffRewards();
    const RewardModels &rewards = Row().Task->Rewards;
    // A single payout table is treated like several rewards: the row shows just the anchor of the
    // tooltip. One plain reward goes on to the minor reward flow, and with no rewards both stay
    // hidden.
    if (rewards.size() > 1 || (rewards.size() == 1 && IsBundle(rewards[0])))
        return rewardTooltipAnchor->Host()->SetActive(true);
    if (rewards.empty())
        return;
    // The active host also serves as a mark: OnClaimSucceeded plays the row's own animation only
    // while it is active.
    minorRewardFlow->Host()->SetActive(true);
    minorRewardFlow->ResetImmediate();
    minorRewardFlow->UpdateViewData(rewards[0]);
    minorRewardFlow->Display();
}

void DailySpecialTaskItemScrollObject::TurnOffRewards() {
    if (minorRewardFlow->Host()->IsActiveSelf())
        minorRewardFlow->ResetImmediate();
    minorRewardFlow->Host()->SetActive(false);
    rewardTooltipAnchor->Host()->SetActive(false);
}

void DailySpecialTaskItemScrollObject::ShowRewardTooltip() {
    const DailySpecialTask &task = *Row().Task;
    // Needs the model as well as the tooltip, because the model derives the seed from the task's
    // reward ids.
    if (const auto tooltip = Row().RewardTooltip; tooltip && Row().Model)
        tooltip
            ->UpdateViewData(task.Rewards, rewardTooltipAnchor.Get(),
                             RewardHolderView::RewardTextFormat::RewardFormatter,
                             Row().Model->RewardSeed({task.GetRewardIDs()}))
            .Show();
}

void DailySpecialTaskItemScrollObject::SetupProgress() {
    const DailySpecialTask &task = *Row().Task;
    // Progress may run past the goal, so it is capped for display: 12 of 10 is shown as "10/10".
    progressText->SetText(Format("{0}/{1}", std::min(task.Progress, task.Goal), task.Goal));
    description->SetText(Services::Translation()->TranslatePlural(task.DescriptionKey, task.Goal, task.Goal));
    SetProgressValue(task.Fraction());
}

void DailySpecialTaskItemScrollObject::SetupIcon() {
    const DailySpecialTask &task = *Row().Task;
    // The picture for several pieces needs both a goal above 1 and a multiSprite. In other cases
    // the plain sprite is used.
    if (const DailySpecialTaskSprite *icon = taskSprites->TryGetValue(task.ScoreType))
        taskIcon->SetSprite((task.Goal > 1 && icon->multiSprite ? icon->multiSprite : icon->sprite).Get());
    if (!task.ScoreType.starts_with(BLOCK))
        return;
    const ServiceRef<ILevelDataPayload> levels;
    // The prefix is cut off to get the name that is looked up, so "BlockRed" asks for "Red". The
    // result replaces the picture from taskSprites.
    BlockSpriteUtility::GetThemedSpriteByBlock(levels ? levels->DefaultBoardDefinition() : nullptr, BLOCK,
                                               task.ScoreType.substr(BLOCK.size()),
                                               {this, [this, shown = Data()](Sprite *sprite) {
                                                    // The row may have been given another item since the
                                                    // request. Comparing with the item captured then
                                                    // keeps a late sprite off the wrong task.
                                                    if (sprite && Data() == shown)
                                                        taskIcon->SetSprite(sprite);
                                                }});
}

// Sets the whole view from the task's state, so it can be repeated whenever there is data. A task
// in progress has its description and bar, a completed one swaps the description for the claim
// button and effects, and a claimed one has the description again with check mark and overlay.
void DailySpecialTaskItemScrollObject::ShowState() {
    const TaskState state = Row().Task->CurrentState();
    const bool isOpen = state == TaskState::InProgress;
    const bool isClaimed = state == TaskState::RewardClaimed;
    description->Host()->SetActive(state != TaskState::Completed);
    progressBar->SetActive(isOpen);
    claimButton->Host()->SetActive(state == TaskState::Completed);
    checkMark->SetActive(isClaimed);
    blueOverlay->SetActive(isClaimed);
    if (lock)
        lock->SetActive(false);
    for (const Ref<SceneObject> &effect : effects)
        effect->SetActive(state == TaskState::Completed);
    if (isClaimed)
        TurnOffRewards();
}

// --- Claiming ---

void DailySpecialTaskItemScrollObject::SetAwaitingClaim(bool is) {
    awaitingClaim = is;
    claimButtonLabel->SetActive(!is);
    claimLoadingIcon->SetActive(is);
}

void DailySpecialTaskItemScrollObject::OnClaimClicked() {
    // The flag drops a second click that arrives while TryClaimTaskRewards is still running.
    // Data() is tested before Row() dereferences it.
    if (awaitingClaim || !Data() || Row().Task->RewardClaimed)
        return;
    SetAwaitingClaim(true);
    // A row without a model counts as a failed claim.
    const bool isClaimed = Row().Model && Row().Model->TryClaimTaskRewards(Row().Task.get());
    SetAwaitingClaim(false);
    isClaimed ? OnClaimSucceeded() : OnClaimFailed();
}

void DailySpecialTaskItemScrollObject::OnClaimSucceeded() {
    const ServiceRef<IRewardFlowManager> rewardFlow;
    DailySpecialGemModel *const model = Row().Model.Get();
    const size_t count = Row().Task->Rewards.size();
    if (count == 0)
        return OnRewardFlowComplete();
    // The row's own animation is used just for a single reward that the row already displays, if
    // the event data asks for it and HasDrawn is false for the model.
    if (count == 1 && model && minorRewardFlow->Host()->IsActiveSelf() &&
        model->GetGemEventData<DailySpecialGemCustomData>().UseMinorRewardFlow &&
        !RewardFlowDataUtil::HasDrawn(*model)) {
        // The row shows the reward, so no popup has to.
        if (rewardFlow)
            rewardFlow->RemoveRewards(*model);
        // ShowState runs only when the animation is complete, so the button is swapped for the
        // description here. Otherwise it would stay on screen during the animation.
        description->Host()->SetActive(true);
        claimButton->Host()->SetActive(false);
        return minorRewardFlow->PlayRewardAnimation(
            Delegate(this, &DailySpecialTaskItemScrollObject::OnRewardFlowComplete));
    }
    // A reward popup is already open, so the row waits for it to close instead of opening another.
    if (std::dynamic_pointer_cast<UnifiedRewardPopupConfig>(Services::Popup()->CurrentPopupConfig())) {
        handlers.Add<PopupClosedEvent>(this, &DailySpecialTaskItemScrollObject::OnPopupClosed);
        return;
    }
    // Without rewards held by the manager there is nothing to present, and the row finishes at
    // once.
    if (model && rewardFlow && rewardFlow->HasRewards({model}))
        return rewardFlow->ShowPopup(
            {model}, {.rewardSetData = rewardSetData,
                      .onComplete = Delegate(this, &DailySpecialTaskItemScrollObject::OnRewardFlowComplete)});
    OnRewardFlowComplete();
}

void DailySpecialTaskItemScrollObject::OnClaimFailed() const {
    std::string message = "DailySpecialTaskItemScrollObject OnClaimFailed, claiming rewards failed";
    // A missing model is one of the ways a claim fails, so the event's details are added only if
    // there is one.
    if (const DailySpecialGemModel *model = Row().Model.Get()) {
        const auto &event = *model->GemUserEvent();
        message += Format(" for event {0} {1} {2}", event.Id, event.Uuid, NameOf(event.State));
    }
    Services::GetLogger<DailySpecialTaskItemScrollObject>().Warn(message);
}

void DailySpecialTaskItemScrollObject::OnPopupClosed(PopupClosedEvent &) {
    // Removed first, so that later popups closing don't finish the row again.
    handlers.Remove();
    OnRewardFlowComplete();
}

void DailySpecialTaskItemScrollObject::OnRewardFlowComplete() {
    // The list may have closed meanwhile.
    if (!Data())
        return;
    // Activates the check mark of a claimed task before its animation is played.
    ShowState();
    if (checkMarkAnimation)
        checkMarkAnimation->Play();
}

void DailySpecialTaskItemScrollObject::Describe(TypeDescription<DailySpecialTaskItemScrollObject> type) {
    using Self = DailySpecialTaskItemScrollObject;
    type.Base<ScrollObjectV2>()
        .Fields<&Self::description, &Self::progressText, &Self::progressFill, &Self::progressBar, &Self::checkMark,
                &Self::checkMarkAnimation, &Self::lock, &Self::rewardTooltipAnchor, &Self::claimButton,
                &Self::claimButtonLabel, &Self::claimLoadingIcon, &Self::rewardSetData, &Self::taskIcon,
                &Self::taskSprites, &Self::blueOverlay, &Self::effects, &Self::minorRewardFlow,
                &Self::rewardHolderViewAbTester>()
        .Methods<&Self::OnClaimClicked>()
        .Method<&Self::ShowRewardTooltip>("ShowRewardTooltip");
}
DESCRIBED_TYPE(DailySpecialTaskItemScrollObject, "Tarrowby.DailySpecialTaskItemScrollObject")

}
