#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Popups/QuestComponentBinder.h"

#include "Engine/UI/Screens/PopupAnimatorStates.h"

namespace Hostside {
class Animator;
class Label;
}

namespace Tarrowby {

class DailySpecialsV2MainQuestModel;
class DailySpecialsV2QuestPanel;
class SeasonalRewardsPanel;

// The popup of two events: the tasks of the day and, on a second tab, the rewards of their season. The id of either
// event opens it. What it shows is a state of its animator.
class DailySpecialsV2MainPopup final : public BaseAutoRotatingEventPopup<EventPopupConfig>, public IPopUpDataSource {
    using Base = BaseAutoRotatingEventPopup<EventPopupConfig>;

public:
    // The popup opens with one of these triggers.
    static constexpr std::string_view SHOW_FTUE = "ftue_popup";
    static constexpr std::string_view SHOW_QUEST = "enter_quest";
    static constexpr std::string_view SHOW_REWARD = "enter_reward";
    // Leads on from the list of tasks.
    static constexpr std::string_view CHOOSE_TREAT = "claim_quest";
    // The animator's parameters about the season.
    static constexpr std::string_view SEASON_VISIBLE = "season_visible";
    static constexpr std::string_view SEASON_INPROGRESS = "season_in_progress";
    static constexpr std::string_view DAILY_TRACKING_NAME = "DailySpecials";
    static constexpr std::string_view SEASONAL_TRACKING_NAME = "SeasonalQuest";

    // Checks the quests and reports their progress to analytics, as after a level.
    static void CheckQuests();

    // Whether this opening of the popup has stored which task was shown last. That happens at most once, when a task is
    // first shown as unlocked or claimed.
    bool CurrentTaskIndexSet = false;
    void SetTrigger(std::string_view trigger) const;
    // Lets the player choose the treat of a completed task as soon as the list of tasks comes, without a tap on
    // "Claim".
    void OfferWaitingTreat() const;

    void Display() override;
    void ShowView() override;
    void Close() override;
    void BindComponents() override;
    void UnbindComponents() override;

    // --- Called by buttons and clips ---

    void SetTabIndex(int32_t index);
    void RefreshSeasonalQuests();
    void OnPressUnlockPremiumButton() { SetTrigger("show_unlock_deluxe"); }
    void ContinuePurchase();
    // With 1 the player can tap the popup, with any other value he can't.
    void SetActiveCanvasEnabled(int32_t value);
    void AnimateSeasonalQuestItemProgressBar();
    void SetPipDestination();

    std::string GetPopupCd(std::string_view value) const override;

    static void Describe(TypeDescription<DailySpecialsV2MainPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    void OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event) override;

private:
    void TrackTaskProgress() const;
    void ShowHats();
    void EnterSeason() const;
    void SwitchViewAnimators(bool isOn) const;
    void OnPurchaseComplete(bool success);
    void OnSecond();

    // Names the open page for analytics.
    Ref<Norvex::PopupAnimatorStateTracker> animatorState;
    Ref<Label> animatedHatTextV, animatedHatTextH;
    Ref<Label> priceText;
    // Shown on the season's tab while a reward waits there.
    Ref<SceneObject> seasonReward;
    std::vector<Ref<SeasonalRewardsPanel>> seasonalRewardsPanels;
    std::vector<Ref<DailySpecialsV2QuestPanel>> dailySpecialsV2QuestPanels;
    QuestComponentBinder componentBinder;

    // The animators of the two views; may be null.
    Ref<Animator> verticalAnimator, horizontalAnimator;
    Ref<DailySpecialsV2MainQuestModel> mainQuest;
    bool cachedActiveCanvasIsActive = true;
    bool hasSeasonTime = false;
    int32_t cachedCurrentTaskIndex = -1;
    int32_t cachedTabIndex = 0;
};

}
