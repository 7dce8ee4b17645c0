#pragma once

#include "Game/EventKit/Milestones/IMilestoneReward.h"
#include "Game/EventKit/Milestones/MilestoneRewardComponentDrivers.h"
#include "Game/EventKit/Popups/QuestPopupParts.h"

namespace Norvex {
class IRewardSource;
}

namespace Tarrowby {

// The bar along which tickets lead to an event's milestones, in the popups of game shows. The milestones stand ever
// further apart, and the last one at the end. It is given the event or its task.
class MilestoneRewardControl : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override { UpdateUI(); }
    void Unbind() override {}

    void UpdateUI();
    // For the popup: the player has just earned some. The bar moves there.
    void OnTicketsEarned();
    // For the popup's clips: shows what the milestones have paid.
    void GiveFinalRewards();

    void SetupProgressBar(bool newProgressMade);
    void SetRewardIcons();
    void SetTicketGoalText();
    void SetTicketProgress();
    // As soon as it can be seen.
    void PlayFillTween();
    Routine TweenProgress(float startPercentage, float endPercentage);
    // 1 + 2 + … + n.
    static constexpr int32_t AddSequence(int32_t n) { return n * (n + 1) / 2; }

    static void Describe(TypeDescription<MilestoneRewardControl> type);

protected:
    // The player has seen them.
    virtual void OnFinalRewardComplete() {}
    void OnEnabled() override;

private:
    void SetBundlePositions();

    Ref<Label> finalTicketCountGoal;
    // In percent of the bar: so far apart are the milestones at least.
    float minimumBufferPercent = 0;
    Ref<RectTransform> progressBarTransform;
    Ref<Norvex::SlicedFilledImage> progressBar;
    Ref<SceneObject> ticketProgressIcon;
    Ref<Label> ticketProgressText;
    Ref<Label> ticketInventoryText;
    // Those that have come since the popup was opened.
    Ref<Label> ticketAnimationText;
    // How often it could go the whole way in a second.
    float progressFillSpeed = 1;
    std::vector<Ref<MilestoneRewardIconComponentDriver>> progressComponentDrivers;
    std::vector<Ref<MilestoneRewardComponentDriver>> earnedComponentDrivers;

    Ref<IMilestoneRewardCurrencyTracker> tracker;
    // From 0 to 1.
    float prevProgress = 0;
    float nextProgress = 0;
    std::vector<Ref<IMilestoneRewardRewardQuest>> rewardQuests;
    std::vector<float> bundlePercentages;
    // -1 before the first.
    int32_t currentUnlockedMilestone = -1;
    int32_t cachedTicketsEarned = 0;
    bool tweenOnEnable = false;
};

}
