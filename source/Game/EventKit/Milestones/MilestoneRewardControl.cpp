/*
 * Turns the player's tickets into a filled bar whose milestones are unevenly spaced. Setup finds
 * the main quest and its paying sub-quests, and places the markers. From then on SetupProgressBar
 * works out the last milestone reached and the filled share, which the icons, the ticket icon and
 * the tween read; so UpdateUI and OnTicketsEarned both call it first.
 */
#include "Game/EventKit/Milestones/MilestoneRewardControl.h"

#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasViewType.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

void MilestoneRewardControl::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    const ServiceRef<IQuestModelManager> quests;
    auto *event = dynamic_cast<BaseQuestModel *>(data);
    // A task names its main quest, whose tickets and sub-quests count here; an event without such
    // an id is used as it is.
    if (event && !event->MainQuestId().empty())
        event = dynamic_cast<BaseQuestModel *>(quests->GetById(event->MainQuestId()));
    // Casting null gives null, so a missing quest and one that counts no tickets both end in the
    // error below.
    tracker = dynamic_cast<IMilestoneRewardCurrencyTracker *>(event);
    if (!tracker)
        return Services::GetLogger<MilestoneRewardControl>().Error(
            "MilestoneRewardBundleControlError: main quest doesn't implement IMilestoneRewardCurrencyTracker");

    // The starting point for ticketAnimationText, which shows only what has come since.
    cachedTicketsEarned = tracker->MilestoneRewardCurrency();
    rewardQuests.clear();
    for (const std::string &id : event->SubQuestIds()) {
        IComponentHolder *const step = quests->GetById(id);
        if (auto *const milestone = dynamic_cast<IMilestoneRewardRewardQuest *>(step)) {
            const size_t i = rewardQuests.size();
            rewardQuests.emplace_back(milestone);
            // A milestone without a marker still stays in rewardQuests and counts towards the
            // goal, so the lists may differ in length.
            if (i < std::min(progressComponentDrivers.size(), earnedComponentDrivers.size())) {
                progressComponentDrivers[i]->SetupComponents(dynamic_cast<IBaseQuestModel *>(step));
                earnedComponentDrivers[i]->SetupComponents(dynamic_cast<IBaseQuestModel *>(step));
            }
        }
    }
    SetBundlePositions();
}

void MilestoneRewardControl::SetBundlePositions() {
    bundlePercentages.clear();
    const auto count = int32_t(rewardQuests.size());
    // Each gap is larger than the one before by step. With 4 milestones and a buffer of 5, step is
    // (100 - 20) / 10 = 8, and the milestones lie at 13, 34, 63 and 100 percent. Without
    // milestones, step is 0 to avoid dividing by zero.
    const float step = count ? (100 - minimumBufferPercent * float(count)) / float(AddSequence(count)) : 0;
    for (int32_t i = 0; i < std::ssize(progressComponentDrivers); ++i) {
        MilestoneRewardIconComponentDriver &driver = *progressComponentDrivers[size_t(i)];
        driver.Host()->SetActive(i < count);
        if (i >= count)
            continue;
        const float position = step * float(AddSequence(i + 1)) + minimumBufferPercent * float(i + 1);
        // Zero is the start of the bar here, whereas SetTicketProgress counts from its middle.
        driver.GetTransform()->SetLocalPosition({progressBarTransform->Rect().width * position / 100, 0, 0});
        bundlePercentages.push_back(position);
    }
}

void MilestoneRewardControl::UpdateUI() {
    SetupProgressBar(false);
    SetRewardIcons();
    SetTicketGoalText();
    SetTicketProgress();
}

void MilestoneRewardControl::OnTicketsEarned() {
    SetupProgressBar(true);
    SetRewardIcons();
    SetTicketGoalText();
    // Needs the prevProgress and nextProgress that SetupProgressBar has just set.
    PlayFillTween();
    SetTicketProgress();
}

void MilestoneRewardControl::SetupProgressBar(bool newProgressMade) {
    if (!tracker)
        return;
    const int32_t tickets = tracker->MilestoneRewardCurrency();
    const auto count = int32_t(rewardQuests.size());
    int32_t reached = 0, previous = 0;
    // Stops at the first threshold that isn't met, so the sub-quests must come in ascending order
    // of their thresholds. With 10, 30, 60 and 100, 45 tickets give reached 2 and previous 30.
    while (reached < count && tickets >= rewardQuests[size_t(reached)]->CurrencyThreshold())
        previous = rewardQuests[size_t(reached++)]->CurrencyThreshold();
    currentUnlockedMilestone = reached - 1;

    float fill = 0;
    if (!bundlePercentages.empty()) {
        const int32_t next = reached < count ? rewardQuests[size_t(reached)]->CurrencyThreshold() : previous;
        // Once all milestones are reached, next equals previous; the part is then 1 instead of a
        // division by zero.
        const float part = next == previous ? 1 : float(tickets - previous) / float(next - previous);
        const size_t last = bundlePercentages.size() - 1;
        const float low = reached > 0 ? bundlePercentages[std::min(size_t(reached - 1), last)] : 0;
        // Tickets fill the stretch between two markers evenly, however long it is. With 45
        // tickets, thresholds 30 and 60, and markers at 34 and 63, the part is 0.5 and the fill
        // 0.485. The indices are capped, since there may be fewer markers than quests.
        fill = (low + part * (bundlePercentages[std::min(size_t(reached), last)] - low)) / 100;
    }
    // New progress leaves the bar where it is, because TweenProgress moves it; the former goal
    // becomes the start.
    if (newProgressMade)
        prevProgress = nextProgress;
    else
        progressBar->SetFillAmount(fill);
    nextProgress = fill;
    ticketAnimationText->SetText(ToText(tickets - cachedTicketsEarned));
}

void MilestoneRewardControl::SetRewardIcons() {
    const size_t count =
        std::min({rewardQuests.size(), progressComponentDrivers.size(), earnedComponentDrivers.size()});
    for (size_t i = 0; i < count; ++i) {
        // The index is compared as a signed number, since currentUnlockedMilestone is -1 before
        // the first milestone.
        const bool isReached = currentUnlockedMilestone >= int32_t(i);
        progressComponentDrivers[i]->SetReached(isReached);
        progressComponentDrivers[i]->SetIcons(isReached);
        progressComponentDrivers[i]->SetTicketCountText(rewardQuests[i]->CurrencyThreshold());
        earnedComponentDrivers[i]->Host()->SetActive(isReached);
    }
}

void MilestoneRewardControl::SetTicketGoalText() {
    if (!rewardQuests.empty())
        finalTicketCountGoal->SetText(ToText(rewardQuests.back()->CurrencyThreshold()));
}

void MilestoneRewardControl::SetTicketProgress() {
    if (!tracker)
        return;
    const float width = progressBarTransform->Rect().width;
    // A bar 400 wide and a quarter full puts the icon at -100. It goes to the new place at once,
    // without waiting for the tween.
    ticketProgressIcon->GetTransform()->SetLocalPosition({width * nextProgress - width / 2, 0, 0});
    for (const Ref<Label> &label : {ticketProgressText, ticketInventoryText})
        label->SetText(ToText(tracker->MilestoneRewardCurrency()));
}

// --- Filling the bar ---

void MilestoneRewardControl::PlayFillTween() {
    // While the bar is hidden, only a flag is set, and OnEnabled starts the tween later.
    if (Host()->IsActiveInHierarchy())
        StartRoutine(TweenProgress(prevProgress, nextProgress));
    else
        tweenOnEnable = true;
}

void MilestoneRewardControl::OnEnabled() {
    QuestBindableComponent::OnEnabled();
    if (tweenOnEnable)
        PlayFillTween();
}

Routine MilestoneRewardControl::TweenProgress(float startPercentage, float endPercentage) {
    co_await WaitForSeconds(0.5f);
    progressBar->SetFillAmount(prevProgress);
    for (float t = 0; progressBar->FillAmount() < endPercentage && t < 1;) {
        t = std::min(1.0f, t + progressFillSpeed * FrameTime::Delta());
        // The last step sets the exact end, free of rounding errors.
        progressBar->SetFillAmount(t < 1 ? startPercentage + (endPercentage - startPercentage) * t : endPercentage);
        co_await NextFrame();
    }
    // Cleared only at the end: until then, another OnEnabled starts the tween again.
    tweenOnEnable = false;
}

// --- Rewards ---

void MilestoneRewardControl::GiveFinalRewards() {
    // Keeps a second call from stacking another reward popup on the first.
    if (Services::Popup()->HasPopupConfigTypeOnStack(UI::CanvasViewType::UNIFIED_REWARD))
        return;
    IRewardFlowManager::Sources sources;
    // Runs zero times if currentUnlockedMilestone is -1.
    for (int32_t i = 0; i <= currentUnlockedMilestone; ++i)
        if (auto *const source = dynamic_cast<IRewardSource *>(rewardQuests[size_t(i)].Get()))
            sources.push_back(source);
    RewardShowOptions options;
    options.onComplete = Delegate(this, &MilestoneRewardControl::OnFinalRewardComplete);
    ServiceRef<IRewardFlowManager>()->ShowPopup(sources, std::move(options));
}

void MilestoneRewardControl::Describe(TypeDescription<MilestoneRewardControl> type) {
    using Self = MilestoneRewardControl;
    type.Base<QuestBindableComponent>()
        .Fields<&Self::finalTicketCountGoal, &Self::minimumBufferPercent, &Self::progressBarTransform,
                &Self::progressBar, &Self::ticketProgressIcon, &Self::ticketProgressText, &Self::ticketInventoryText,
                &Self::ticketAnimationText, &Self::progressFillSpeed, &Self::progressComponentDrivers,
                &Self::earnedComponentDrivers>()
        .Methods<&Self::OnTicketsEarned, &Self::GiveFinalRewards>();
}
DESCRIBED_TYPE(MilestoneRewardControl, "Tarrowby.MilestoneRewardControl")

}
