#pragma once

#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"
#include "Game/LiveEvents/AskTheIsland/DizodoVazuQuestModels.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

using DizodoVazuPopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_DIZODO_VAZU_POPUP>;

// The survey's popup. DizodoVazuSurveyControl is its board with the answers. The animator defines the screens and their
// order; clips and buttons call the popup to go on.
class DizodoVazuPopup final : public BaseRecurringEventPopup<DizodoVazuPopupConfig> {
public:
    DizodoVazuPopup();

    // Called by clips and buttons. Each function raises a signal for the popup's parts.
    void SpinAnswer() { spinAnswer.Raise(); }
    void ShimmerAnswer(int32_t index) { shimmerAnswer.Raise(index); }
    void LoadNextSurvey();
    void AddBonusTickets() { addBonusTickets.Raise(); }
    void OnTicketsEarned() { onTicketsEarned.Raise(); }
    void ShowRewardBoxText() { showRewardBoxText.Raise(); }

    Signal<DizodoVazuPopup> spinAnswer, loadNextSurvey, addBonusTickets, onTicketsEarned, showRewardBoxText;
    Signal<DizodoVazuPopup, int32_t> shimmerAnswer;

    // Each of these leaves a screen for the next one, which depends on the survey's state.
    void HideWarning();
    void SetHasChoice();
    void ShowReward();
    void HideRewardBundle();
    void FinalClose();
    void ClosePopupWithPreLevelPopup();
    void OnTermsAndConButtonClicked();

    static constexpr std::string_view ShowTimeIsRunningOutHash() { return SHOW_TIME_IS_RUNNING_OUT; }
    // Whether the right answer is on the second button.
    bool RandomChoiceButton() const { return randomChoiceButton; }
    // Makes the popup close instead of showing its next screen.
    void TriggerCloseSurvey() { closeSurveyTriggered = true; }

    static void Describe(TypeDescription<DizodoVazuPopup> type);

protected:
    bool Setup() override;
    void SetupExtraModule() override { RefreshChoice(); }
    void UpdateDefaultState() override { showTriggerHash = SHOW_TRIGGER; }
    void UpdateLockedState() override { UpdateDefaultState(); }
    void UpdateRewardsGrantedState() override { showTriggerHash = SHOW_WAIT; }
    void UpdateInProgressState() override;
    void OnAndroidBackButton() override;

private:
    DizodoVazuEventQuestModel *Event() const { return dynamic_cast<DizodoVazuEventQuestModel *>(MainQuest()); }
    // Updates hasChoice: whether an attempt still waits for its answer.
    void RefreshChoice();
    void SetTrigger(std::string_view trigger);

    Norvex::Randomizer rnd;
    bool hasChoice = false;
    bool randomChoiceButton = false;
};

}
