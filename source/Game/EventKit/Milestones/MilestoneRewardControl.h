#pragma once

#include "Game/EventKit/Milestones/IMilestoneReward.h"
#include "Game/EventKit/Milestones/MilestoneRewardComponentDrivers.h"
#include "Game/EventKit/Popups/QuestPopupParts.h"

namespace Norvex {
class IRewardSource;
}

namespace Tarrowby {

// The milestone bar in the popup of a game-show event. The player's tickets fill it. The milestones lie further and
// further apart, the last one at the end. Setup takes the event or one of its tasks.
class MilestoneRewardControl : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override { UpdateUI(); }
    void Unbind() override {}

    void UpdateUI();
    // Called by the popup when the player has just earned tickets. Moves the bar.
    void OnTicketsEarned();
    // Called by the popup's clips: shows the rewards of all milestones that were reached.
    void GiveFinalRewards();

    void SetupProgressBar(bool newProgressMade);
    void SetRewardIcons();
    void SetTicketGoalText();
    void SetTicketProgress();
    // Fills the bar, now or as soon as it becomes visible.
    void PlayFillTween();
    Routine TweenProgress(float startPercentage, float endPercentage);
    // Returns 1 + 2 + … + n.
    static constexpr int32_t AddSequence(int32_t n) { return n * (n + 1) / 2; }

    static void Describe(TypeDescription<MilestoneRewardControl> type);

protected:
    // Called when the player has seen the rewards.
    virtual void OnFinalRewardComplete() {}
    void OnEnabled() override;

private:
    void SetBundlePositions();

    Ref<Label> finalTicketCountGoal;
    // The least distance between two milestones, in percent of the bar.
    float minimumBufferPercent = 0;
    Ref<RectTransform> progressBarTransform;
    Ref<Norvex::SlicedFilledImage> progressBar;
    Ref<SceneObject> ticketProgressIcon;
    Ref<Label> ticketProgressText;
    Ref<Label> ticketInventoryText;
    // The tickets that have come since the popup was opened.
    Ref<Label> ticketAnimationText;
    // Each time the bar fills further, this takes 1 / progressFillSpeed seconds.
    float progressFillSpeed = 1;
    std::vector<Ref<MilestoneRewardIconComponentDriver>> progressComponentDrivers;
    std::vector<Ref<MilestoneRewardComponentDriver>> earnedComponentDrivers;

    Ref<IMilestoneRewardCurrencyTracker> tracker;
    // The filled share of the bar before and after its animation, from 0 to 1.
    float prevProgress = 0;
    float nextProgress = 0;
    std::vector<Ref<IMilestoneRewardRewardQuest>> rewardQuests;
    std::vector<float> bundlePercentages;
    // The index of the last milestone that was reached; -1 before the first.
    int32_t currentUnlockedMilestone = -1;
    int32_t cachedTicketsEarned = 0;
    bool tweenOnEnable = false;
};

}
